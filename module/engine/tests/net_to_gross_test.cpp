/*
 * Checks the search for the gross amount that yields a wanted net, and the payroll steps that
 * depend on its figures: pension contributions, minimum wage support, the premium document and the
 * report routines. Most tests change a few columns or lines of a PayrollMonth, open its
 * parameters, run one calculation and compare the result with hand-computed amounts. The
 * net-to-gross tests close the loop where they can: the gross that was found goes back into the
 * payroll and must reproduce the net. Settings have to be stored before OpenParameters or
 * Calculate is called, and closing a month moves the payroll on to the next one.
 */
#include "tests/support/net_to_gross.h"

#include <gtest/gtest.h>

#include "module/engine/incentives/minimum_wage_support.h"
#include "module/engine/lines/pension_contributions.h"
#include "module/engine/results/premium_document.h"
#include "module/engine/results/report_routines.h"
#include "platform/runtime/rounding.h"

namespace {

// The fixed sort order lets two snapshots be compared as plain lists, so a difference means that a
// stored line has changed and not that rows came back in another order.
QStringList Lines(PayrollMonth& month) {
    return month.Session.Database.Rows(u"SELECT TIP, SIRA_NO, TUTAR, NETI FROM TBLPUANTAJ ORDER BY TIP, SIRA_NO"_s);
}

TEST(AmountSearch, FindsTheNearestAmountOrTellsThatThereIsNone) {
    // The second value of a Probe is the slope, here 0.7 where the true one is 0.715, so a single
    // step can't land exactly. Zero can still be reached: 1,398.60 * 0.715 = 999.999, which rounds
    // to 1,000.
    const auto rounded = [](double amount) { return Probe{RoundHalfAway(amount * 0.715, 2) - 1000, 0.7}; };
    const FoundAmount found = FindAmount(5000, 2, rounded);
    EXPECT_EQ(found.difference, 0);
    EXPECT_LE(found.runs, 5);

    // The difference jumps from -2 to 1, so no amount makes it 0.
    const FoundAmount nearest = FindAmount(0, 2, [](double amount) {
        return Probe{amount < 70 ? amount - 72 : amount - 69, 1};
    });
    // Just below 70 the difference is about -2, and at 70 it is 1, so 70 is the nearer side of the
    // jump.
    EXPECT_EQ(nearest.amount, 70);
    EXPECT_EQ(nearest.difference, 1);

    // A constant difference with slope 0 gives no direction to move in. The search must notice
    // this itself and stop before it has used up MaxRuns.
    const FoundAmount none = FindAmount(100, 2, [](double) { return Probe{-50, 0}; });
    EXPECT_FALSE(none.hasInfluence);
    EXPECT_LT(none.runs, MaxRuns);
}

TEST(NetToGrossSearch, ErrorNamesTheLineThatDoesNotChangeTheNet) {
    PayrollMonth month;
    month.SetItem(2, 5, u"NAKDI"_s, u"H"_s);
    for (const QString& liability : {u"SSK"_s, u"GV"_s, u"DV"_s}) month.SetItem(2, 5, liability, u"H"_s);
    month.SetLine(2, 5, u"TUTAR"_s, 100);
    const PayrollParameters parameters = month.OpenParameters();
    TXQuery employeeMonth(nullptr);
    employeeMonth.RecSQL(u"SELECT * FROM SICILAY"_s);
    Brut2NetInputs inputs;
    ASSERT_TRUE(LoadBrut2NetInputs(inputs, *parameters.Sirket, {.SicilNo = u"1001"_s}));
    Net2BrutRates rates;
    try {
        SearchLineAmountForNet(employeeMonth, parameters, inputs, {.tip = 2, .sira_no = 5}, 100, 30000, rates);
        // FAIL records the failure and returns from the test. It throws nothing, so the catch
        // below can't hide it.
        FAIL();
    } catch (const ELineHasNoEffect& error) {
        EXPECT_TRUE(error.Message().contains(u"2/5"_s)) << qPrintable(error.Message());
    }
}

TEST(NetToGrossSearch, HourlyWageMissesTheNetOnlyByItsRounding) {
    PayrollMonth month;
    month.Set(u"SICILAY"_s, u"UCRET_NEVI"_s, u"S"_s);
    month.SetItem(1, 1, u"CARPAN"_s, u"S"_s);
    month.SetLine(1, 1, u"DEGER"_s, 225);
    NetToGross wages(month);
    // The hourly gross is rounded to 2 decimals, so it can be off by 0.005. Over 225 hours this
    // makes 225 * 0.005 = 1.125, which is the tolerance.
    for (int net = 50; net < 150; ++net)
        EXPECT_NEAR(wages.NetOf(RoundHalfAway(wages.Find(net).Brut * 225, 2)), net * 225, 1.125) << net;
}

TEST(NetToGrossSearch, PartOfAMonthNeedsTheSameWageAsTheWholeMonth) {
    PayrollMonth month;
    month.Set(u"SICILAY"_s, u"NETTENGIT"_s, u"E"_s);
    const auto wage = [&](double days, double net) {
        // Days and amount change together, so the daily wage stays at 1,000: 12,000 for 12 days
        // and 30,000 for 30. The wage found for a net must not depend on which of the two is
        // stored.
        month.SetLine(1, 1, u"DEGER"_s, days);
        month.SetLine(1, 1, u"TUTAR"_s, 1000 * days);
        return NetToGross(month).Find(net).Brut;
    };
    for (const double net : {8506.80, 15000.0, 25000.0, 40000.0}) EXPECT_NEAR(wage(12, net), wage(30, net), 1) << net;
}

TEST(NetToGrossSearch, GrossesUpTheRaiseOfAPastMonth) {
    PayrollMonth month;
    // January has to be closed first, because a difference is calculated for a month that is
    // already past.
    month.Close();
    SqlDriver& driver = month.Session.Database.Driver();
    driver.Execute(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01', '1001', "
        "2023, 1, 0, 1, 1, 0, 500)"_s);
    const PayrollParameters parameters = month.OpenParameters();
    TXQuery employeeMonth(nullptr);
    // After the close there is a row for February too, so the January row must be chosen
    // explicitly.
    employeeMonth.RecSQL(u"SELECT * FROM SICILAY WHERE AY = 1"_s);
    const Net2BrutResult found =
        CalculateNet2Brut(employeeMonth, parameters, {.Net = 1000, .Fark = true, .FarkYil = 2023, .FarkAy = 1});
    EXPECT_GT(found.Brut, 1000);

    // The found gross replaces the 500 stored above. Calculating the same difference forwards must
    // then give the 1,000 that was asked for, which proves the search against the ordinary
    // calculation.
    driver.Execute(u"UPDATE TBLFPUANTAJ SET TUTAR = ?"_s, std::vector<Variant>{found.Brut});
    puantaj_record Pj;
    CalculateBrut2Net(Pj, parameters, {.SicilNo = u"1001"_s, .Fark = true, .FarkYil = 2023, .FarkAy = 1});
    EXPECT_NEAR(Pj.istihkak, 1000, 0.001);
}

TEST(NetToGrossSearch, SetsTheGrossOfALineThatAFormEdits) {
    PayrollMonth month;
    month.SetLine(2, 5, u"NETI"_s, 1000);
    const PayrollParameters parameters = month.OpenParameters();
    TXQuery employeeMonth(nullptr);
    employeeMonth.RecSQL(u"SELECT * FROM SICILAY"_s);
    TXQuery line(nullptr);
    line.RecSQL(u"SELECT * FROM PUANTAJ WHERE TIP = 2"_s);
    const QStringList before = Lines(month);
    GrossUpKYKLine(line, employeeMonth, parameters);
    EXPECT_EQ(Lines(month), before);  // storing the gross is up to the form
    const double gross = Amount(line, u"TUTAR");
    line.FieldByName(u"SIRA_NO")->SetAsInteger(6);
    EXPECT_THROW(GrossUpKYKLine(line, employeeMonth, parameters), EListError);

    month.SetLine(2, 5, u"TUTAR"_s, gross);
    // The wage of 30,000 alone leaves 22,799.28 after 4,500 of premiums, 2,548.98 of income tax
    // and 151.74 of stamp tax. The grossed-up line must add exactly its net of 1,000.
    EXPECT_NEAR(month.Calculate().net_ucret, 23799.28, 0.001);
}

TEST(NetToGrossSearch, FailureChangesNeitherLinesNorOpenRows) {
    PayrollMonth month;
    month.Set(u"TBLSIRKET"_s, u"YUVARLAMABAZI"_s, 1);
    month.SetLine(2, 5, u"NETI"_s, 1000);
    month.SetLine(2, 5, u"TUTAR"_s, 1400);
    const QStringList before = Lines(month);
    PayrollParameters parameters = month.OpenParameters();
    TXQuery employeeMonth(nullptr);
    employeeMonth.RecSQL(u"SELECT * FROM SICILAY"_s);
    TXQuery withoutBrackets(nullptr);
    withoutBrackets.RecSQL(u"SELECT ISYERI FROM TBLGELIR"_s);
    // These rows carry only ISYERI, so the calculation finds no bracket values and throws. The
    // query is a local that parameters merely points to, so it must outlive the call.
    parameters.Gelir = &withoutBrackets;
    EXPECT_THROW(GrossUpAllKYKLines(employeeMonth, parameters), Exception);
    EXPECT_EQ(Lines(month), before);
    // The open company row is shared by whatever uses these parameters later, so it too must hold
    // its old value after the exception, not just the stored lines.
    EXPECT_EQ(Amount(*parameters.Sirket, u"YUVARLAMABAZI"), 1);
}

TEST(PensionContributions, ContributionIsAtLeastTheLegalRate) {
    // Kind 0 chooses a percentage and kind 1 an amount; both are raised to at least 3 percent of
    // the base. Fractions are dropped, so 450.99 becomes 450, and what item 8 already deducts is
    // subtracted, but not below 0: 900 - 300 = 600. In the last case the share is taken of 10,008,
    // while the deduction stops at the 850 that a wage of 1,000 leaves after premiums.
    const struct {
        int kind;
        double chosen, base, other, expected, share;
    } cases[] = {
        {0, 2, 30000, 0, 900, 0.03},   {0, 5, 30000, 0, 1500, 0.05},
        {1, 100, 30000, 0, 900, 0.03}, {1, 1200, 30000, 0, 1200, 0.04},
        {0, 3, 15033, 0, 450, 0.03},   {0, 3, 30000, 300, 600, 0.03},
        {0, 3, 30000, 2000, 0, 0.03},  {0, 3, 28531, 461.93, 394, 0.03},
        {1, 1200, 0, 0, 0, 0},         {1, 1200, 1000, 0, 850, 1200 / 10008.0},
    };
    for (const auto& row : cases) {
        PayrollMonth month;
        month.Set(u"TBLGLOB"_s, u"BEMORAN"_s, 3);
        month.SetLine(1, 1, u"TUTAR"_s, row.base);
        // The days must go as well. With 30 days left, a low wage would still count with a base of
        // 10,008, as the last case shows.
        if (row.base == 0) month.SetLine(1, 1, u"DEGER"_s, 0);
        // An old amount of 55 stands in the line, so the expected zeros prove that the calculation
        // overwrites it.
        month.SetLine(3, 7, u"TUTAR"_s, 55);
        month.SetLine(3, 8, u"TUTAR"_s, row.other);
        for (const int item : {7, 8})
            for (const QString& liability : {u"SSK"_s, u"GV"_s, u"DV"_s}) month.SetItem(3, item, liability, u"E"_s);
        month.Session.Database.Driver().Execute(
            u"INSERT INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH, TAHBASYIL, KATKITIPI, DEGERI) VALUES ('01', "
            u"'1001', "
            "'2022-05-01', 2024, ?, ?)"_s,
            std::vector<Variant>{row.kind, row.chosen});
        CalculateBEMContributions(
            month.OpenParameters(),
            {.Isyeri = u"01"_s, .Yil = 2023, .Ay = 1, .KesintiNo = 7, .OncekiKesintiler = {u"8-ESKİ BES"_s}});
        const auto value = [&](const QString& column) {
            return month.Session.Database
                .Value(u"SELECT %1 FROM TBLPUANTAJ WHERE TIP = 3 AND SIRA_NO = 7"_s.arg(column))
                .ToDouble();
        };
        EXPECT_DOUBLE_EQ(value(u"TUTAR"_s), row.expected);
        EXPECT_NEAR(value(u"NETI"_s), row.share, 1e-9);
        // Only the number in front of the dash identifies an earlier deduction. Text that doesn't
        // convert to a number must end the call with an error and not become part of a query.
        EXPECT_THROW(
            CalculateBEMContributions(month.OpenParameters(),
                                      {.Isyeri = u"01"_s, .Yil = 2023, .Ay = 1, .OncekiKesintiler = {u"8) OR (1=1"_s}}),
            EConvertError);
    }
}

TEST(MinimumWageSupport, PaysForTheDaysOfThePreviousMonthUpToItsPremium) {
    PayrollMonth month;
    month.Close();
    // The parameters are opened anew on each call, so that changes made between the calls take
    // effect. February is asked for, and January's days are counted.
    const auto support = [&] { return CalculateMinimumWageSupport(month.OpenParameters(), 2023, 2, true); };
    EXPECT_EQ(support().Gun, 0);

    month.Set(u"TBLKODPRM"_s, u"ASGARIUCRETBAZYIL"_s, 2023);
    month.Set(u"TBLKODPRM"_s, u"ASGARIUCRETBAZAY"_s, 1);
    month.Set(u"TBLKODPRM"_s, u"YEDEK16"_s, 13.33);
    EXPECT_EQ(support().Gun, 30);
    // 30 days at 13.33 make 399.90, and the employer's premium of 30,000 * 0.205 = 6,150 is well
    // above that.
    EXPECT_DOUBLE_EQ(support().Tutar, 399.9);
    EXPECT_NEAR(support().IsverenPrimi, 6150, 0.01);
    // Now both premiums on the minimum wage of 10,008 are remitted, but only the employer's 20.5 percent are
    // subtracted.
    for (const QString& party : {u"ISVEREN"_s, u"ISCI"_s})
        month.Set(u"TBLSICILAY"_s, u"K6322_TERKIN_"_s + party, u"E"_s);
    // 10,008 * 0.205 = 2,051.64, and 6,150 - 2,051.64 = 4,098.36.
    EXPECT_NEAR(support().IsverenPrimi, 4098.36, 0.01);

    month.Set(u"TBLPUAN"_s, u"TSSK_ISVR"_s, 800);
    month.Set(u"TBLPUAN"_s, u"YEDEK13"_s, 0);
    // The rate now gives 30 days * 33.33... = 1,000, more than the premium of 800, so the support
    // stops at 800. The 900 set below exceeds that premium, and the result must be 0, not
    // negative.
    month.Set(u"TBLKODPRM"_s, u"YEDEK16"_s, 1000.0 / 30);
    EXPECT_DOUBLE_EQ(support().Tutar, 800);
    month.Set(u"TBLPUAN"_s, u"TK4447_GM26_SGK_TUTAR"_s, 900);
    EXPECT_EQ(support().Tutar, 0);
}

TEST(MinimumWageSupport, PaysForNoMoreDaysThanInTheYearBefore) {
    PayrollMonth month(2022, 12);
    // Two closes lead from December 2022 to February 2023, so that January is the month supported
    // and December the one it is compared with.
    month.Close();
    month.Close();
    month.Session.Database.Driver().Execute(
        u"UPDATE TBLPUAN SET TSSK_NORM_GUN = 10, TMADEN_GUN = 10, TSSK_ISVR_MAT_HES = 15000 "
        "WHERE YIL = 2022"_s);
    month.Set(u"TBLKODPRM"_s, u"ASGARIUCRETBAZYIL"_s, 2022);
    month.Set(u"TBLKODPRM"_s, u"ASGARIUCRETBAZAY"_s, 12);
    month.Set(u"TBLKODPRM"_s, u"YEDEK16"_s, 1);
    const auto days = [&](double limit) {
        month.Set(u"TBLKODPRM"_s, u"YEDEK15"_s, limit);
        return CalculateMinimumWageSupport(month.OpenParameters(), 2023, 2, false).Gun;
    };
    // A base of 15,000 over 10 days is 1,500 a day. A limit just below it counts no days; a limit
    // equal to it does, but only the 10 days of December and not January's 30.
    EXPECT_EQ(days(1499.99), 0);
    EXPECT_EQ(days(1500), 10);
    month.Set(u"TBLSIRKET"_s, u"SSK_MESLEK"_s, u"0510"_s);
    month.Set(u"TBLSICIL"_s, u"TAS_HESNO"_s, u"35"_s);
    // With these two codes the limit counts double, so 750 already admits a daily wage of 1,500,
    // and 15 days are paid instead of 10.
    EXPECT_EQ(days(750), 15);
    EXPECT_EQ(days(1500), 15);
    // Two raises for December 2022 were paid later, each with a premium base of 10.
    month.Session.Database.Driver().Execute(
        u"INSERT INTO TBLFPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TSSK_ISVR_MAT_HES) SELECT ISYERI, SICILNO, YIL, AY, "
        "P.PART, 10 FROM TBLPUAN, (SELECT 0 PART UNION ALL SELECT 1) P WHERE YIL = 2022"_s);
    // The base is now 15,020, or 1,502 a day, which needs a limit of 751. If only one raise were
    // added, 750.50 would do and 750.99 would wrongly pass.
    EXPECT_EQ(days(750.99), 0);
    EXPECT_EQ(days(751), 15);
}

TEST(PremiumDocument, AddsEmployeeMonthsToTotalsAndBranches) {
    PayrollMonth month;
    month.SetItem(1, 2, u"SSK_GUN"_s, u"I"_s);
    month.SetItem(1, 2, u"CARPAN"_s, u"G"_s);
    month.SetLine(1, 1, u"DEGER"_s, 27);
    month.SetLine(1, 1, u"TUTAR"_s, 27000);
    month.SetLine(1, 2, u"DEGER"_s, 3);
    month.SetLine(1, 2, u"TUTAR"_s, 3000);
    puantaj_record Pj = month.Calculate();
    const PayrollParameters parameters = month.OpenParameters();
    TXQuery employeeMonth(nullptr);
    employeeMonth.RecSQL(u"SELECT * FROM SICILAY"_s);

    PremiumDocBuffers buffers;
    const PremiumDocEmployee employee{.SicilAy = employeeMonth, .Cinsiyet = 'K', .GirisTar = EncodeDate(2023, 1, 1)};
    const rap_rec line = FillPremiumDocRecord(buffers, parameters, employee, Pj, 'H');
    EXPECT_EQ(line.giren, 1);
    EXPECT_EQ(line.once, 0);
    EXPECT_EQ(line.topgun, 30);
    EXPECT_DOUBLE_EQ(line.topmat, 30000);
    EXPECT_DOUBLE_EQ(line.toppri, Pj.ssk_isci + Pj.ssk_isvr);
    // These totals take the whole month of 27 worked and 3 leave days, while total 7 takes only
    // the leave.
    for (const size_t total : {0, 3, 5, 6}) EXPECT_EQ(buffers.mats[total].topgun, 30) << total;
    EXPECT_EQ(buffers.mats[1].topgun, 0);
    EXPECT_EQ(buffers.mats[7].topgun, 3);
    EXPECT_DOUBLE_EQ(buffers.mats[7].topmat, Pj.ssk_isci_izin_hes);

    ReadSGKPremiumRates(buffers, parameters, 'H', u"N", u"01", false);
    // The premium worked out from the collected bases and rates must equal the sum of the
    // employee's own premiums, so the record has to be filled before the rates are read.
    EXPECT_NEAR(buffers.sskpri[7], line.toppri, 0.01);

    // The branches' rounding differences go to the old-age branch.
    ClearPremiumDocBuffers(buffers);
    month.Set(u"TBLSIRKET"_s, u"SINIF_ORAN"_s, u""_s);
    month.Set(u"TBLSIRKET"_s, u"SINIF"_s, 4);
    for (const QString& rate : {u"ANA"_s, u"HAS"_s, u"MAL"_s})
        month.Set(u"TBLGLOB"_s, u"ISCI_"_s + rate + u"_NOR"_s, 3),
            month.Set(u"TBLGLOB"_s, u"ISVR_"_s + rate + u"_NOR"_s, 0);
    month.Set(u"TBLGLOB"_s, u"ISCI_HAS_CIR"_s, 3);
    month.Set(u"TBLGLOB"_s, u"ISVR_HAS_CIR"_s, 0);
    // At 3 percent each branch owes 1.004, rounded to 1.00. The five make 5.02 together but only
    // 5.00 when rounded singly, so the last branch gets 1.02.
    for (size_t branch = 0; branch < 5; ++branch) buffers.sskmat[branch] = 1.004 / 0.03;
    ReadSGKPremiumRates(buffers, month.OpenParameters(), 'H', u"N", u"01", false);
    EXPECT_EQ(buffers.sskora[0], 3);
    EXPECT_DOUBLE_EQ(buffers.sskpri[0], 1);
    EXPECT_DOUBLE_EQ(buffers.sskpri[7], 5.02);
    EXPECT_NEAR(buffers.sskpri[4], 1.02, 1e-9);
}

TEST(ReportRoutines, CountLeaveAsResearchOnlyWhenAllDaysAre) {
    puantaj_record Pj;
    EXPECT_EQ(AddIfFullTimeArge(Pj, 20, 3), 20);
    // Without full-time research the 3 leave days are not research days: 30 - 20 = 10 remain. With
    // it they are: 30 - (27 + 3) = 0.
    EXPECT_EQ(SubtractArgePart(Pj, 20, 3, 30), 10);
    Pj.IsFullTimeArge = true;
    EXPECT_EQ(AddIfFullTimeArge(Pj, 27, 3), 30);
    EXPECT_EQ(SubtractArgePart(Pj, 27, 3, 30), 0);
}

TEST(ReportRoutines, SplitAMonthIntoItsLeaveAndTheRest) {
    puantaj_record Pj;
    Pj.ssk_norm_gun = 27;
    Pj.ssk_izin_gun = 3;
    Pj.ssk_isci_mat_hes = Pj.ssk_isci_ucret_hes = 30000;
    Pj.ssk_isci_izin_hes = 3000;
    puantaj_record saved;
    SaveDayAndBaseFields(Pj, saved);
    KeepLeavePartOnly(Pj);
    EXPECT_EQ(Pj.ssk_norm_gun, 0);
    EXPECT_EQ(Pj.ssk_izin_gun, 3);
    EXPECT_EQ(Pj.ssk_isci_mat_hes, 3000);
    // KeepLeavePartOnly has cleared the worked days and cut the base, so the saved fields must be
    // put back before the other part can be split off.
    RestoreDayAndBaseFields(Pj, saved);
    RemoveLeavePart(Pj);
    EXPECT_EQ(Pj.ssk_norm_gun, 27);
    EXPECT_EQ(Pj.ssk_izin_gun, 0);
    EXPECT_EQ(Pj.ssk_isci_ucret_hes, 27000);
    EXPECT_EQ(Pj.ssk_isci_izin_hes, 0);
}

}  // namespace
