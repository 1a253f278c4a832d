/*
 * Checks that moving an employee from one company to another neither loses nor doubles wage days,
 * tax bases, exemptions, premium excess, leave or debts. The tests prepare the tables with SQL,
 * run the transfer through its window with scripted answers or directly on a TBordroTransferObj,
 * and then compare table rows or recalculated pay. Company 01 is the one the session works in and
 * the usual origin; company 02 is the usual destination. Order matters in them: amounts of the old
 * card are read while its month is still open, and ReloadCompanyPeriod follows when company 01 has
 * changed its month behind the session's back.
 */
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/entry/puantaj_giris.h"
#include "module/period/month_move.h"
#include "module/period/period_pointer.h"
#include "module/period/tests/period_desktop.h"
#include "module/period/within_month.h"
#include "module/utilities/difference_merge.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/dialog_answers.h"
#include "tests/support/locked_cards.h"

namespace {

class EmployeeTransfer : public PeriodDesktop {
protected:
    // Puts a company into another month without closing one. The WHERE clause names only the
    // company, so rows of all its months get the same year and month; call it while the tables
    // hold a single month per card, or rows of different months fall together. When the session's
    // own company is moved, ReloadCompanyPeriod has to follow.
    void MoveCompanyTo(const QString& company, int year, int month) {
        for (const QString& table : u"TBLHESAP TBLHESAPDET TBLSICILAY TBLPUANTAJ"_s.split(u' '))
            Change(Sql(u"UPDATE %1 SET YIL = %2, AY = %3 WHERE ISYERI = %4", Raw(table), year, month, company));
        // The leave period moves along with the payroll period: %1 and %2 are each used twice, so
        // both pairs of columns get the same year and month.
        Change(Sql(u"UPDATE TBLSIRKET SET SIMDIKIYIL = %1, SIMDIKIAY = %2, IZINYIL = %1, IZINAY = %2 WHERE ISYERI = %3",
                   year, month, company));
    }
    // Builds the way back from a transfer already made. The argument is a copy, so the caller's
    // object keeps its direction. Entry is the day after the exit: an exit on 20 January gives an
    // entry on 21 January.
    static TBordroTransferObj PrepareReturn(TBordroTransferObj transfer, TDateTime exit) {
        std::swap(transfer.EskiIsyeri, transfer.YeniIsyeri);
        std::swap(transfer.EskiSicil, transfer.YeniSicil);
        transfer.CikisTarihi = exit;
        transfer.GirisTarihi = exit + 1;
        return transfer;
    }
    void MoveOtherCompanyTo(int year, int month) { MoveCompanyTo(u"02"_s, year, month); }
    // Turns card 1002 of company 02 into that of someone who left on 30 June 2024. The exit has to
    // stand both on the card and in the entry and exit list, and the monthly rows go, since a
    // leaver of last year has none for the current month. Only such a closed card can be the
    // target of a transfer; an open one is refused.
    void SetEarlierExitOfNewCard() {
        for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
            Change(
                u"UPDATE %1 SET CIKISTAR = '2024-06-30', AYRILIS_KODU = '03' WHERE ISYERI = '02' AND SICILNO = '1002'"_s
                    .arg(table));
        Do("DELETE FROM TBLSICILAY WHERE ISYERI = '02' AND SICILNO = '1002'");
    }
};

}  // namespace

// The exit is on 15 January and the entry on the 16th, so the 31 days split into 15 and 16. The
// test then goes through the tables that hold something about the employee and checks what is
// copied, what is left behind and what is linked.
TEST_F(EmployeeTransfer, MidMonthTransferSplitsDaysBetweenCompanies) {
    BecomeHeadOffice();
    Do("UPDATE TBLSICILAY SET GV_MAT = 60000, TERSBAKIYE = 100 WHERE ISYERI = '01' AND SICILNO = '1001'");
    Do("INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, TOPBORCTUTAR) VALUES ('01', '1001', 1, 900)");
    // KOD joins company and card number with an underscore, so the document has to turn up under
    // 02_2001 after the transfer.
    Do("INSERT INTO EVRAK (KOD, DOSYAADI) VALUES ('01_1001', 'DİPLOMA')");
    // Company 02 has a card 1001 of its own. Its rows are compared before and after, which catches
    // a statement that selects by card number and forgets the company.
    const QString namesake = u"ISYERI = '02' AND SICILNO = '1001'"_s,
                  tables = u"TBLSICIL TBLSICILAY TBLPUANTAJ TBLGIRCIK"_s;
    const QStringList before = Tables(tables, namesake);
    // The answers are used up in order: Yes to the question, then OK to the closing message, which
    // is the last text shown.
    TransferByWindow(u"1001"_s, u"2001"_s, {mrYes, mrOk});

    EXPECT_EQ(User.Shown.last(), u"Personel transferi tamamlandı.");
    EXPECT_THAT(
        Select("SELECT SIRA_NO, DEGER, TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 1 "
               "AND (DEGER <> 0 OR TUTAR <> 0)"),
        ElementsAre(u"1|15|21000"_s));
    EXPECT_EQ(Number("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE SICILNO = '2001' AND TIP = 1"), 16);
    EXPECT_EQ(Number("SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE SICILNO = '2001' AND TIP > 1"), 0) << "the old month's";
    const puantaj_record old = Pay(u"1001"_s);
    // With a base of zero the next check would pass even if January's base were not added to the
    // 60,000 from before.
    ASSERT_GT(old.gv_mat_hes, 0);
    EXPECT_NEAR(Number("SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '2001'"), 60000 + old.gv_mat_hes, 0.001);
    EXPECT_NEAR(Number("SELECT ASGGV_IND FROM TBLSICILAY WHERE SICILNO = '2001'"), old.ASGUCRGV_IND, 0.001);
    EXPECT_EQ(Number("SELECT TERSBAKIYE FROM TBLSICILAY WHERE SICILNO = '2001'"), 0) << "the old month deducts it";
    // Both cards carry the first company and number, 01 and 1001, in ILKISYERI and ILKSICILNO.
    // This pair finds the whole career in one query, and the old row must be closed with code 16
    // while the new one stays open.
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s, u"TBLSICILGECMIS"_s})
        EXPECT_THAT(
            Rows(u"SELECT ISYERI, DAY(GIRISTAR), DAY(CIKISTAR), AYRILIS_KODU FROM %1 WHERE ILKISYERI = '01' AND "
                 "ILKSICILNO = '1001' ORDER BY 1"_s.arg(table)),
            ElementsAre(u"01|1|15|16"_s, u"02|16|NULL|NULL"_s))
            << table.toStdString();
    EXPECT_EQ(One("SELECT ESKI_ISYERI, ESKI_SICILNO FROM TBLGIRCIK WHERE SICILNO = '2001'"), u"01|1001");
    EXPECT_EQ(Number("SELECT COUNT(*) FROM ES_COCUK WHERE SICILNO = '2001'"), 3);
    EXPECT_EQ(Number("SELECT TOPBORCTUTAR FROM TBLBORCTAKIP WHERE SICILNO = '2001'"), 900);
    EXPECT_EQ(Number("SELECT SUM(TUTAR) FROM TBLKIDEMPUA WHERE SICILNO = '2001' AND TIP = 2"), 12 * 6250);
    EXPECT_EQ(One("SELECT DOSYAADI FROM EVRAK WHERE KOD = '02_2001'"), u"DİPLOMA");
    EXPECT_EQ(One("SELECT ISYERI, ISGUNU, NEDENKODU FROM TBLSICIZIN WHERE SICILNO = '2001'"), u"02|11|D");
    EXPECT_EQ(Tables(tables, namesake), before);
}

// The exempt part of the month's tax is 22,104.675 * 0.15 = 3,315.70. What the old company has
// granted reduces what the new one may grant, and the new month must begin with nothing used.
TEST_F(EmployeeTransfer, MinimumWageIsExemptOnceForTwoCompanies) {
    constexpr double base = 22104.675, exemption = base * 0.15;
    BecomeHeadOffice();
    ASSERT_TRUE(PrepareTransfer(u"1001"_s, u"2001"_s).Transfer(true));
    // The third argument is the exit day in January, the 15th if it is left out. With 31, employee
    // 1004 finishes the month in company 01 and starts on 1 February.
    ASSERT_TRUE(PrepareTransfer(u"1004"_s, u"2004"_s, 31).Transfer(true));
    const double old = Pay(u"1001"_s).ASGUCRGV_IND;
    // The result must be the same under both values of this setting, so only the setting changes
    // between the two calculations.
    for (const char* method : {"UPDATE TBLKODPRM SET VESMARGV = 'E'", "UPDATE TBLKODPRM SET VESMARGV = 'H'"}) {
        Do(method);
        const puantaj_record rest = Pay(u"2001"_s, u"02"_s);
        // Tax is 15 percent of the new company's base less the unused rest of the exemption. If
        // the old company granted 2,000, only 1,315.70 would be left here.
        EXPECT_NEAR(rest.gv_tut, rest.gv_mat_hes * 0.15 - (exemption - old), 0.02) << method;
    }
    BatchRun opening({});
    // Pays the remaining days before 1008 is transferred. Her old company has then used up the
    // exemption, so the new card must record the full 3,315.70 as already granted.
    ClosePartOfMonth(opening, RestOfMonth::RemainingDays);
    ReloadCompanyPeriod();
    ASSERT_TRUE(PrepareTransfer(u"1008"_s, u"2008"_s, 30).Transfer(true));
    EXPECT_NEAR(Number("SELECT ASGGV_IND FROM TBLSICILAY WHERE SICILNO = '2008'"), exemption, 0.01);

    BatchRun run(MonthTransferJob());
    const InCompany visit(u"02"_s);
    // Closes January in company 02. The used exemption is a monthly figure and has to be back at
    // zero in February, while the exempt base adds up over the year.
    SirketDevret(run, CompanyMonth::Current(u"02"_s), NewLines::ThirtyDays, GirisCikisAyri());
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLSICILAY WHERE AY = 2 AND ASGGV_IND > 0"), 0);
    // One month's base is expected, although two companies paid 2001 and 2008 in January. A sum of
    // both companies' shares without the limit would be higher.
    for (const QString& number : {u"2001"_s, u"2004"_s, u"2008"_s})
        EXPECT_NEAR(ReadNumber(Sql(u"SELECT ASGKUMGV_MAT FROM TBLSICILAY WHERE AY = 2 AND SICILNO = %1", number)), base,
                    0.01)
            << number.toStdString();
}

// By law, an amount above the premium ceiling may count in the next two months if there is room.
TEST_F(EmployeeTransfer, ExcessOverPremiumCeilingIsCarriedToNewCompany) {
    BecomeHeadOffice();
    Do("UPDATE TBLHESAPDET SET UCRETEDAHIL = 'H' WHERE TIP = 1 AND SIRA_NO = 6");
    // 200,000 on top of the wage lifts both employees above the ceiling, so that there is an
    // excess to carry.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 200000 WHERE ISYERI = '01' AND SICILNO IN ('1001', '1004') AND TIP = 2 AND "
       "SIRA_NO = 5");
    // The excess is read before anything is transferred or closed, because afterwards the old
    // cards no longer show January as their current month.
    const QMap<QString, double> excess = {{u"2001"_s, Pay(u"1001"_s).K5510M80_SARKAN_TUTAR},
                                          {u"2004"_s, Pay(u"1004"_s).K5510M80_SARKAN_TUTAR}};
    // Employee 1001 is transferred while January is open in both companies, 1004 only after both
    // have closed it. The excess reaches the new card by different ways, and both must give the
    // same amount as last month's excess.
    ASSERT_TRUE(PrepareTransfer(u"1001"_s, u"2001"_s, 31).Transfer(true));
    CloseMonth(u"01"_s);
    CloseMonth(u"02"_s);
    ReloadCompanyPeriod();
    ASSERT_TRUE(PrepareTransfer(u"1004"_s, u"2004"_s, 31).Transfer(true));
    for (const auto& [number, amount] : excess.asKeyValueRange()) {
        // An excess of zero would make the comparison below pass without proving that anything was
        // carried.
        EXPECT_GT(amount, 0);
        EXPECT_NEAR(Pay(number, u"02"_s).K5510M80_BIRONCEKIAY_SARKAN_TUTAR, amount, 0.001) << number.toStdString();
    }
}

// Employee 1007 left on 15 January. Then he got a bonus of 300,000 for that month.
TEST_F(EmployeeTransfer, ExcessOfMergedDifferenceIsCarriedToNewCompany) {
    BecomeHeadOffice();
    Do("UPDATE TBLHESAPDET SET UCRETEDAHIL = 'H' WHERE TIP = 1 AND SIRA_NO = 6");
    // January has to be closed first: the bonus is a difference for a past month, which is entered
    // in TBLFPUANTAJ and only then merged.
    CloseMonth(u"01"_s);
    CloseMonth(u"02"_s);
    ReloadCompanyPeriod();
    Do("INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES ('01', '1007', 2025, 1, "
       "0, 2, 5, 300000)");
    BatchRun run({});
    MergeDifference(run, CompanyMonth{{2025, 1}, u"01"_s});
    // The excess arises from the merged difference, so it is read from the difference payroll and
    // not from the ordinary pay of January.
    const double excess = Number("SELECT TK5510M80_SARKAN FROM TBLFPUAN WHERE SICILNO = '1007'");
    ASSERT_GT(excess, 100000);
    TBordroTransferObj transfer = PrepareTransfer(u"1007"_s, u"2007"_s);
    // The prepared entry date would lie in January. With 1 February there is a gap of 16 days
    // after the exit, and the excess still has to be found.
    transfer.GirisTarihi = EncodeDate(2025, 2, 1);
    ASSERT_TRUE(transfer.Transfer(true));
    EXPECT_NEAR(Pay(u"2007"_s, u"02"_s).K5510M80_BIRONCEKIAY_SARKAN_TUTAR, excess, 0.001);
}

// Of a difference of 3,000 for January, 2,550 remain after premiums. They are taxed at 15 percent in either company.
TEST_F(EmployeeTransfer, DifferencePayrollGrantsNoExemptionUsedByOtherCompany) {
    BecomeHeadOffice();
    // Five days of January fall to company 01 and 26 to company 02, so both have already granted
    // exemption for this month in their ordinary payrolls.
    ASSERT_TRUE(PrepareTransfer(u"1001"_s, u"2001"_s, 5).Transfer(true));
    // Both companies get their difference before either is calculated, so each calculation below
    // runs with the other company's data in place. The rows are added after the month has been
    // closed, because they are meant for a January that is already past.
    for (const auto& [company, employee] : {std::pair{u"01"_s, u"1001"_s}, {u"02"_s, u"2001"_s}}) {
        const InCompany visit(company);
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(company), NewLines::ThirtyDays, GirisCikisAyri());
        Change(
            Sql(u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES (%1, %2, "
                "2025, 1, 0, 1, 1, 3000)",
                company, employee));
    }
    for (const auto& [company, employee] : {std::pair{u"01"_s, u"1001"_s}, {u"02"_s, u"2001"_s}}) {
        const InCompany visit(company);
        const TBordroGlobalQueries parameters(CompanyMonth::Current(company));
        puantaj_record Pj;
        CalculateBrut2Net(Pj, parameters.Parameters(),
                          {.SicilNo = employee, .Fark = true, .FarkYil = 2025, .FarkAy = 1});
        // 2,550 * 0.15 = 382.50 is the tax with no exemption taken off. The 22.77 below is 7.59
        // per thousand of the full 3,000, so nothing is exempt there either.
        EXPECT_EQ(Pj.gv_tut, 382.5) << company.toStdString();
        EXPECT_EQ(Pj.dv_tut, 22.77) << company.toStdString();
    }
}

// All three are disabled and work in both companies in January. The transfer of 1001 is entered in January, the others
// when company 01 has closed it. The exit of 1008 had been recorded before.
TEST_F(EmployeeTransfer, MonthlyExemptionsAreGrantedOnceForTwoCompanies) {
    BecomeHeadOffice();
    Do("UPDATE TBLHESAP SET INDIRIM_CINSI = 'A'; UPDATE TBLSICILAY SET SAKATLIK_DRC = 3, IND_DILEK = 'E'");
    // Adds what the old company granted to what the new card gets: together they must make
    // 3,315.70 of income tax and 2,400 of disability allowance. The new card has the old number
    // with a 2 in front, 21001 for 1001.
    const auto expectOneExemption = [](const QString& employee, double incomeTax, double disability) {
        const puantaj_record rest = Pay(u'2' + employee, u"02"_s);
        // The new company must have a taxable wage; otherwise it could grant nothing and the sums
        // would say little.
        EXPECT_GT(rest.gv_mat_hes, 0);
        EXPECT_NEAR(incomeTax + rest.ASGUCRGV_IND, 3315.70, 0.01) << employee.toStdString();
        EXPECT_EQ(disability + rest.sak_indirim, 2400) << employee.toStdString();
    };
    TransferByWindow(u"1001"_s, u"21001"_s, {mrYes, mrOk});
    const puantaj_record old = Pay(u"1001"_s);
    expectOneExemption(u"1001"_s, old.ASGUCRGV_IND, old.sak_indirim);

    CloseMonth(u"01"_s);
    ReloadCompanyPeriod();
    // The exit of 1008 is written after January was closed, so the closed payroll knows nothing of
    // it. The window then asks one more question than for 1006, hence the second Yes below.
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(u"UPDATE %1 SET CIKISTAR = '2025-01-15' WHERE ISYERI = '01' AND SICILNO = '1008'"_s.arg(table));
    TransferByWindow(u"1006"_s, u"21006"_s, {mrYes, mrOk});
    TransferByWindow(u"1008"_s, u"21008"_s, {mrYes, mrYes, mrOk});
    for (const QString& employee : {u"1006"_s, u"1008"_s}) {
        // Company 01 is in February by now, so January's amounts come from the stored payroll and
        // not from a new calculation of the current month.
        const QString paid = u"SELECT %1 FROM TBLPUAN WHERE AY = 1 AND SICILNO = '%2'"_s;
        expectOneExemption(employee, ReadNumber(paid.arg(u"TASGUCRGV_IND", employee)),
                           ReadNumber(paid.arg(u"TSAK_INDIRIM", employee)));
    }
}

// Employee 1001 works 16 days of January in company 02, whose first payment of the month leaves them out. It pays the
// whole month to 1002, who isn't insured there, so no premium days are stored for her.
TEST_F(EmployeeTransfer, SecondPartPaysOnlyDaysThatFirstPartLeftOut) {
    BecomeHeadOffice();
    ASSERT_TRUE(PrepareTransfer(u"1001"_s, u"2001"_s).Transfer(true));
    // Imitates a first payment that left out the days of 2001: her rows exist but hold no days and
    // no money.
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE SICILNO = '2001'");
    Do("UPDATE TBLHESAP SET SSK = 'H' WHERE ISYERI = '02'");
    const InCompany visit(u"02"_s);
    BatchRun run({});
    // The rest of the month is worked out from days not yet paid. 1002 has been paid in full, and
    // the lack of premium days must not make her look unpaid, so only the 16 days of 2001 may
    // appear.
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    EXPECT_THAT(Rows(u"SELECT SICILNO, SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '02' AND SICILNO IN ('1002', '2001') "
                     "AND AYICI = 0 AND TIP = 1 AND DEGER <> 0 GROUP BY SICILNO"_s),
                ElementsAre(u"2001|16"_s));
}

// The allowance for one month is shared between the companies by their parts. February 2021 has 28
// days, 12 of them in the old company and 16 in the new one, and the parts must add up to what a
// single company would have given.
TEST_F(EmployeeTransfer, LivingAllowanceIsGivenOnceForTwoCompanies) {
    BecomeHeadOffice();
    Do("UPDATE TBLSICIL SET GECINDORAN = 50; UPDATE TBLSICILAY SET GECINDORAN = 50");
    for (const QString& company : {u"01"_s, u"02"_s}) MoveCompanyTo(company, 2021, 2);
    ReloadCompanyPeriod();
    // Read before the transfer, since afterwards the old card has only its twelve days.
    const double whole = Pay(u"1012"_s).vi_mat;
    ASSERT_GT(whole, 268);
    TBordroTransferObj transfer = PrepareTransfer(u"1012"_s, u"2012"_s);
    // The prepared dates lie in January 2025, so both must be moved into the month the companies
    // are now in.
    transfer.CikisTarihi = EncodeDate(2021, 2, 12);
    transfer.GirisTarihi = transfer.CikisTarihi + 1;
    ASSERT_TRUE(transfer.Transfer(true));
    EXPECT_NEAR(Pay(u"1012"_s).vi_mat + Pay(u"2012"_s, u"02"_s).vi_mat, whole, 0.01);
}

// The gross wage on the old card was calculated with the taxes of the old company's month, so it doesn't fit the next
// month.
TEST_F(EmployeeTransfer, AgreedNetIsPaidWhenNewCompanyIsAMonthAhead) {
    BecomeHeadOffice();
    MoveOtherCompanyTo(2025, 2);
    Do("UPDATE TBLSICILAY SET GV_MAT = 700000 WHERE ISYERI = '01' AND SICILNO = '1003'");
    TBordroTransferObj transfer = PrepareTransfer(u"1003"_s, u"2003"_s, 31);
    // Without this the transfer would stop with a warning, because the companies are in different
    // months.
    transfer.AylarFarkliysaIslemiDurdur = false;
    ASSERT_TRUE(transfer.Transfer(true));
    // The net must come out at 35,000, so the new card needs a gross worked out anew. The
    // tolerance leaves room for one hundredth lost in rounding.
    EXPECT_NEAR(Pay(u"2003"_s, u"02"_s).net_ucret, 35000, 0.011);
}

// Here the last monthly row of the old card is from December 2024, with the gross that gave the
// agreed net then. In January 2025 the taxes are different, so copying 51,308.92 would miss the
// net of 35,000.
TEST_F(EmployeeTransfer, AgreedNetIsPaidAfterEarlierExit) {
    BecomeHeadOffice();
    for (const char* table : {"TBLSICIL", "TBLGIRCIK"})
        Change(u"UPDATE %1 SET CIKISTAR = '2024-12-20' WHERE ISYERI = '01' AND SICILNO = '1003'"_s.arg(
            QString::fromUtf8(table)));
    Do("UPDATE TBLSICILAY SET YIL = 2024, AY = 12, UCRETI = 51308.92 WHERE ISYERI = '01' AND SICILNO = '1003'");
    TBordroTransferObj transfer = PrepareTransfer(u"1003"_s, u"2003"_s);
    transfer.GirisTarihi = EncodeDate(2025, 1, 1);
    ASSERT_TRUE(transfer.Transfer(true));
    EXPECT_NEAR(Pay(u"2003"_s, u"02"_s).net_ucret, 35000, 0.011);
}

// Hours follow the days of employment at 7.5 a day. From 6 to 15 January there are 10 days, which
// makes 75 hours in company 01; the 16 days up to the 31st make 120 in company 02.
TEST_F(EmployeeTransfer, HourlyEmployeeGetsHoursOfEmployedDays) {
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(u"UPDATE %1 SET GIRISTAR = '2025-01-06' WHERE ISYERI = '01' AND SICILNO = '1002'"_s.arg(table));
    // Company 02 now lacks the account code of the old card. The new card must get one that exists
    // there, AYLIK, or its pay would refer to a missing account.
    Do("DELETE FROM TBLHESAP WHERE ISYERI = '02' AND HESAPKODU = 'ISCI'");
    ASSERT_TRUE(PrepareTransfer(u"1002"_s, u"2002"_s).Transfer(true));
    EXPECT_EQ(
        Number(
            "SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1002' AND TIP = 1 AND SIRA_NO <= 4"),
        75);
    EXPECT_EQ(One("SELECT HESAPKODU FROM TBLSICILAY WHERE SICILNO = '2002'"), u"AYLIK");
    EXPECT_EQ(Number("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE SICILNO = '2002' AND TIP = 1"), 120);
    EXPECT_EQ(One("SELECT DISTINCT ISYERI FROM SICIL"), u"01") << "the session is back in its company";
}

// Sums that run through the year follow the employee into a later month of the same year, but not
// into the next year. The same transfer object serves for both cases, with company 02 first in
// February 2025 and then in January 2026.
TEST_F(EmployeeTransfer, YearSumsAreCarriedOnlyWithinTheYear) {
    Do("UPDATE TBLHESAPDET SET UCRETEDAHIL = 'H' WHERE TIP = 1 AND SIRA_NO = 6");
    Do("UPDATE TBLPUANTAJ SET TUTAR = 200000 WHERE ISYERI = '01' AND SICILNO = '1004' AND TIP = 2 AND SIRA_NO = 5");
    const puantaj_record old = Pay(u"1004"_s);
    ASSERT_GT(old.K5510M80_SARKAN_TUTAR, 0);
    MoveOtherCompanyTo(2025, 2);
    TBordroTransferObj transfer = PrepareTransfer(u"1004"_s, u"2004"_s, 31);
    // Different months are refused as long as the flag has its prepared value; switching it off is
    // a deliberate choice of the caller.
    EXPECT_THROW((void)transfer.Transfer(true), EZelvarWarning);
    transfer.AylarFarkliysaIslemiDurdur = false;
    ASSERT_TRUE(transfer.Transfer(true));
    EXPECT_EQ(Pay(u"1004"_s).brut, old.brut) << "he worked the whole month";
    // The condition ASGGV_IND = 0 belongs to the check: January's exemption must not count as used
    // in February.
    EXPECT_NEAR(Number("SELECT GV_KUM FROM TBLSICILAY WHERE SICILNO = '2004' AND AY = 2 AND ASGGV_IND = 0"), old.gv_tut,
                0.001);
    // The excess is stored under the month it comes from, January, so that the time in which it
    // may still be used is counted from there.
    EXPECT_NEAR(Number("SELECT TUTAR FROM TBLK5510M80SARKAN WHERE ISYERI = '02' AND SICILNO = '2004' AND REFAY = 1"),
                old.K5510M80_SARKAN_TUTAR, 0.001);

    EXPECT_EQ(Number("SELECT TUTAR FROM TBLPUANTAJ WHERE SICILNO = '2004' AND AY = 2 AND TIP = 2 AND SIRA_NO = 2"),
              1500)
        << "fares are due in each month";

    // Company 02 jumps to a new year, so the card of 1007 has to start with zero tax sums.
    MoveOtherCompanyTo(2026, 1);
    transfer.EskiSicil = u"1007"_s;
    transfer.YeniSicil = u"2007"_s;
    ASSERT_TRUE(transfer.Transfer(true));
    EXPECT_EQ(One("SELECT YIL, GV_MAT, GV_KUM, ASGKUMGV_MAT FROM TBLSICILAY WHERE SICILNO = '2007'"), u"2026|0|0|0");
    // The transfer object still names 31 January as the exit, but 1007 had already left on the
    // 15th. The recorded date is kept, and the new card has no exit.
    EXPECT_THAT(Select("SELECT DAY(CIKISTAR) FROM TBLSICIL WHERE SICILNO IN ('1007', '2007') ORDER BY SICILNO"),
                ElementsAre(u"15"_s, u"NULL"_s));
}

// Someone who left in January has no February row to copy from, so the tax base must come from the
// last month in which he was paid.
TEST_F(EmployeeTransfer, EarlierLeaverKeepsTaxBaseOfLastMonth) {
    const double base = Pay(u"1007"_s).gv_mat_hes;
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
    ReloadCompanyPeriod();
    MoveOtherCompanyTo(2025, 2);
    ASSERT_TRUE(PrepareTransfer(u"1007"_s, u"2007"_s, 31).Transfer(true));
    EXPECT_NEAR(Number("SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '2007' AND AY = 2"), base, 0.001);

    ASSERT_TRUE(PrepareTransfer(u"1014"_s, u"2014"_s, 31).Transfer(true))
        << "he left before the company had this system";
    // For 1014 there is no month to take values from. He still gets a complete row, with the
    // account code AYLIK and a tax base of zero.
    EXPECT_EQ(One("SELECT HESAPKODU, GV_MAT, S_YEDEK2 FROM TBLSICILAY WHERE SICILNO = '2014'"), u"AYLIK|0|E");
}

// Employee 1001 changed companies on 1 February. Both companies have already opened February when the transfer is
// entered.
TEST_F(EmployeeTransfer, LateEnteredExitLeavesNewMonthToNewCompany) {
    BecomeHeadOffice();
    // Read while January is open. After the change of month the same call would return February's
    // base.
    const double base = Pay(u"1001"_s).gv_mat_hes;
    for (const QString& company : {u"01"_s, u"02"_s}) {
        const InCompany visit(company);
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(company), NewLines::ThirtyDays, GirisCikisAyri());
    }
    ReloadCompanyPeriod();
    Do("UPDATE TBLSICILAY SET UCRETI = 50000 WHERE ISYERI = '01' AND SICILNO = '1001' AND AY = 2");
    ASSERT_TRUE(PrepareTransfer(u"1001"_s, u"2001"_s, 31).Transfer(true));
    EXPECT_NEAR(Number("SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '2001'"), base, 0.001);
    // Exactly one month of exempt base is carried over, and the check after it shows that nothing
    // of February's exemption counts as used.
    EXPECT_NEAR(Number("SELECT ASGKUMGV_MAT FROM TBLSICILAY WHERE SICILNO = '2001'"), 22104.675, 0.001);
    EXPECT_EQ(Number("SELECT ASGGV_IND FROM TBLSICILAY WHERE SICILNO = '2001'"), 0);
    // Company and number are joined in the condition because company 02 has its own card 1001,
    // which the number alone would pick up too.
    const char* paid =
        "SELECT SICILNO, SUM(TUTAR) FROM TBLPUANTAJ WHERE AY = 2 AND TIP < 3 AND ISYERI || SICILNO IN ('011001', "
        "'022001') GROUP BY SICILNO ORDER BY SICILNO";
    // February's wage leaves the old card altogether and is paid by the new company at the raised
    // rate.
    EXPECT_THAT(Select(paid), ElementsAre(u"1001|0"_s, u"2001|52500"_s));
}

// Goes from refusal to consent: another person's card is refused without a question, the same
// person's is reused only after Yes, and then the card's own data are mixed with those of the old
// card in a fixed way.
TEST_F(EmployeeTransfer, ClosedCardIsReusedOnlyAfterYesForSamePerson) {
    SetEarlierExitOfNewCard();
    QStringList before = Everything();
    TransferByWindow(u"1001"_s, u"1002"_s, {mrOk});
    EXPECT_TRUE(User.Shown.last().contains(u"GÜLŞEN IRMAK")) << User.Shown.last().toStdString();
    EXPECT_EQ(Everything(), before);

    // Employee 1001 is a foreigner now.
    Do("UPDATE TBLSICIL SET MERNISNO = '', YABANCIKIMLIKNO = '99000000110' WHERE ISYERI = '01' AND SICILNO = '1001'");
    // Only one of the two cards has the foreigner's number so far, so they still count as
    // different people.
    TransferByWindow(u"1001"_s, u"1002"_s, {mrOk});
    EXPECT_TRUE(User.Shown.last().contains(u"GÜLŞEN IRMAK")) << User.Shown.last().toStdString();

    // Both cards now carry the same foreigner's number and belong to one person, so the refusal
    // gives way to a question.
    Do("UPDATE TBLSICIL SET MERNISNO = '', YABANCIKIMLIKNO = '99000000110' WHERE ISYERI = '02' AND SICILNO = '1002'");
    before = Everything();
    TransferByWindow(u"1001"_s, u"1002"_s, {mrNo, mrOk});
    EXPECT_EQ(User.Shown.last(), u"\"Hayır\" dediğiniz için transfer yapılmadı; hiçbir kayıt değişmedi.");
    EXPECT_EQ(Everything(), before);

    Do("UPDATE TBLSICIL SET IBAN_1 = 'TR01' WHERE ISYERI = '01'; UPDATE TBLSICIL SET IBAN_1 = 'TR02' WHERE ISYERI = "
       "'02'; DELETE FROM TBLSABITKYK; INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
       "('01', '1001', 3, 2, 900, 0), ('02', '1002', 3, 1, 700, 0)");
    Do("UPDATE TBLSICIL SET IHBAR_VAR = 'H' WHERE ISYERI = '02'");
    // This time a second question follows the first Yes and is answered with No.
    TransferByWindow(u"1001"_s, u"1002"_s, {mrYes, mrNo, mrOk});
    // Name, entry date and IHBAR_VAR are new, and the earlier exit with its reason is cleared. The
    // bank account TR02 stays, because it was entered on this card itself.
    EXPECT_EQ(One("SELECT ADI, IBAN_1, DAY(GIRISTAR), CIKISTAR, AYRILIS_KODU, IHBAR_VAR FROM TBLSICIL WHERE ISYERI = "
                  "'02' AND SICILNO = '1002'"),
              u"GÜLŞEN|TR02|16|NULL|NULL|E");
    // The fixed deductions of the reused card stay as they were; those of the old card are not
    // added to them.
    EXPECT_THAT(Select("SELECT SIRA_NO, DEGER FROM TBLSABITKYK WHERE ISYERI = '02'"), ElementsAre(u"1|700"_s));
    // The employment of 2022 to 2024 keeps its own row. Reusing the card adds a period and must
    // not overwrite the earlier one.
    EXPECT_THAT(Select("SELECT YEAR(GIRISTAR), YEAR(CIKISTAR), AYRILIS_KODU FROM TBLGIRCIK WHERE ISYERI = '02' AND "
                       "SICILNO = '1002' ORDER BY GIRISTAR"),
                ElementsAre(u"2022|2024|03"_s, u"2025|NULL|NULL"_s));
    // After the No, the old card still has its 30 days of January, where the first test finds 15.
    EXPECT_EQ(Number("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 1"), 30);
}

// Of a debt of 5,000, employee 1001 had repaid 1,000. January's pay in the old company deducts another 1,000.
TEST_F(EmployeeTransfer, ADebtIsCollectedOnce) {
    BecomeHeadOffice();
    Do("DELETE FROM TBLBORCTAKIP; DELETE FROM TBLBORCTAKIPPH; INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, YIL, "
       "AY, TOPBORCTUTAR, ODEMEORTUT, BORCTAK, BORCFAIZ, ONCELIK) VALUES ('01', '1001', 2, 2024, 12, 5000, 'T', 1000, "
       "0, 0)");
    Do("INSERT INTO TBLBORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, BORCTUT, ALACAKTUT) VALUES ('01', '1001', 2, 5000, "
       "1000)");
    // A second kind of debt, kept on the monthly row: 800 are owed and January deducts 500, which
    // leaves 300. The next instalment may not exceed that rest, so the last check expects 300 for
    // both.
    Do("UPDATE TBLHESAPDET SET CARPAN = 'T' WHERE TIP = 3 AND SIRA_NO = 4; UPDATE TBLSICILAY SET BORCU = 800, BORCTAK "
       "= "
       "500 WHERE SICILNO = '1001'; UPDATE TBLPUANTAJ SET TUTAR = 500 WHERE SICILNO = '1001' AND TIP = 3 AND SIRA_NO = "
       "4");
    // Calculates the deductions of 1001 anew and returns the instalment. It runs before and after
    // the transfer, and an exit that called in the whole remaining debt would show as 4,000
    // instead of 1,000.
    const auto deducted = [this] {
        TPuantajGiris entry;
        entry.SicilNo = u"1001"_s;
        entry.KesintiHesapla(TBordroGlobalQueries(CompanyMonth::Current()), {}, {}, false);
        return Number(
            "SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 3 AND SIRA_NO = 2");
    };
    ASSERT_EQ(deducted(), 1000);
    ASSERT_TRUE(PrepareTransfer(u"1001"_s, u"2001"_s).Transfer(true));
    EXPECT_EQ(deducted(), 1000) << "he doesn't leave the group";
    EXPECT_EQ(One("SELECT YIL, AY FROM TBLBORCTAKIP WHERE SICILNO = '2001'"), u"2025|2") << "one instalment a month";
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
    // 5,000 less the 1,000 repaid before and January's 1,000 leaves 3,000. All of it is now owed
    // in company 02 and nothing in company 01.
    EXPECT_THAT(Select("SELECT BORCTUT - ALACAKTUT FROM TBLBORCTAKIPPH ORDER BY ISYERI"), ElementsAre(u"0", u"3000"));
    EXPECT_EQ(One("SELECT BORCU, BORCTAK FROM TBLSICILAY WHERE SICILNO = '2001'"), u"300|300");
}

TEST_F(EmployeeTransfer, LeaveBalanceFollowsTransferThereAndBack) {
    BecomeHeadOffice();
    const auto balances = [this] {
        return Select(
            "SELECT SICILNO, SUM(ISGUNU) FROM TBLSICIZIN WHERE ISYERI || SICILNO IN ('011001', '022001') GROUP BY "
            "SICILNO ORDER BY SICILNO");
    };
    TBordroTransferObj away = PrepareTransfer(u"1001"_s, u"2001"_s);
    away.HakEdilenIzinAktar = true;
    // Runs on a copy, so that away keeps its values for the two return journeys built from it.
    ASSERT_TRUE(TBordroTransferObj(away).Transfer(true));
    EXPECT_THAT(balances(), ElementsAre(u"1001|0", u"2001|11")) << "it would be paid to a leaver";
    // The exit would be on 20 January and the entry into company 01 on the 21st, in a month that
    // company has already paid up to the 15th.
    EXPECT_THROW((void)PrepareReturn(away, EncodeDate(2025, 1, 20)).Transfer(true), EZelvarWarning)
        << "a month has one wage";

    CloseMonth(u"01"_s);
    CloseMonth(u"02"_s);
    ReloadCompanyPeriod();
    ASSERT_TRUE(PrepareReturn(away, EncodeDate(2025, 2, 15)).Transfer(true));
    EXPECT_THAT(balances(), ElementsAre(u"1001|11", u"2001|0"));
}

// Each of the four employees has 20 days of leave, earns 14 more on 3 February, and has booked 10 February off.
TEST_F(EmployeeTransfer, LateEnteredTransferGivesSameLeave) {
    BecomeHeadOffice();
    Do("DELETE FROM TBLSICIZIN");
    for (const QString& employee : {u"1001"_s, u"1004"_s, u"1006"_s, u"1008"_s})
        Change(
            Sql(u"UPDATE TBLSICIL SET BUNYE_GIRTAR = '2020-02-03' WHERE ISYERI = '01' AND SICILNO = %1; INSERT INTO "
                "TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU) VALUES ('01', %1, '2024-02-03', "
                "'2024-02-03', 20, 'H'), ('01', %1, '2025-02-10', '2025-02-11', -1, 'I')",
                employee));
    // Exit is on 31 January for all four. The months are allowed to differ because some of these
    // transfers are entered when only one of the companies is in January.
    const auto transfer = [this](const QString& employee, bool withLeave = true) {
        TBordroTransferObj late = PrepareTransfer(employee, u'2' + employee, 31);
        late.HakEdilenIzinAktar = withLeave;
        late.AylarFarkliysaIslemiDurdur = false;
        EXPECT_TRUE(late.Transfer(true));
    };
    transfer(u"1001"_s);
    // Only 1004 and 1008 have their exit on record when January is closed; the close then writes
    // off their leave with a K row each, which a later transfer has to take into account.
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(
            u"UPDATE %1 SET CIKISTAR = '2025-01-31' WHERE ISYERI = '01' AND SICILNO IN ('1004', '1008')"_s.arg(table));
    CloseMonth(u"01"_s);
    CloseMonth(u"02"_s);
    ReloadCompanyPeriod();
    ASSERT_EQ(Number("SELECT COUNT(*) FROM TBLSICIZIN WHERE SICILNO IN ('1004', '1008') AND NEDENKODU = 'K'"), 2);
    transfer(u"1004"_s);
    transfer(u"1008"_s, false);
    // Puts company 01 back into January although its February has been opened. The second close
    // further down therefore asks a question, for which Yes is laid ready.
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1 WHERE ISYERI = '01'");
    ReloadCompanyPeriod();
    transfer(u"1006"_s);
    User.Box(mrYes);
    CloseMonth(u"01"_s);
    // Numbers are compared as text, so > '2' selects the new cards. 20 + 14 - 1 = 33 days arrive
    // whatever the order of transfer and close; 1008 takes nothing along and has only the 14
    // earned in the new company.
    EXPECT_THAT(Select("SELECT SICILNO, SUM(ISGUNU) FROM TBLSICIZIN WHERE SICILNO > '2' GROUP BY SICILNO ORDER BY 1"),
                ElementsAre(u"21001|33"_s, u"21004|33"_s, u"21006|33"_s, u"21008|14"_s));
    EXPECT_THAT(Select("SELECT SUM(ISGUNU) FROM TBLSICIZIN WHERE SICILNO IN ('1001', '1004', '1006') GROUP BY SICILNO"),
                ElementsAre(u"0"_s, u"0"_s, u"0"_s));
}

// Employee 1001 has eleven days of leave, of which four are booked for the week after the transfer. All of them go
// along to the new company.
TEST_F(EmployeeTransfer, ClosingMonthSkipsTransferredLeave) {
    BecomeHeadOffice();
    Do("INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU) VALUES ('01', '1001', "
       "'2025-01-20', '2025-01-24', -4, 'I'), ('01', '1007', '2024-05-02', '2024-05-02', 5, 'H')");
    TBordroTransferObj transfer = PrepareTransfer(u"1001"_s, u"2001"_s);
    transfer.HakEdilenIzinAktar = true;
    ASSERT_TRUE(transfer.Transfer(true));
    CloseMonth(u"01"_s);
    // Closing January writes off the five days of 1007, who left on the 15th. A row for 1001 would
    // take away leave that now belongs to company 02.
    EXPECT_EQ(One("SELECT SICILNO, ISGUNU FROM TBLSICIZIN WHERE ISYERI = '01' AND NEDENKODU = 'K'"), u"1007|-5");
}

// 1004, 1006 and 1008 have 20 days of leave and take ten of them from 13 January on. They leave on 15 January, after
// three days. 1006 enters company 02 only when the leave is over. 1008 takes no earned leave along, so company 01 still
// owes it.
TEST_F(EmployeeTransfer, LeaveGoesOnInNewCompany) {
    BecomeHeadOffice();
    Do("DELETE FROM TBLSICIZIN");
    // Three of the ten days fall before the exit. 1004 takes 20 - 10 = 10 along. 1006 starts after
    // the leave has ended, so only three days are used and 17 remain. For 1008 company 01 keeps 20
    // - 3 = 17, and the other seven days put company 02 at -7.
    const struct {
        QString employee;
        TDateTime entry;
        bool takesEarnedLeave;
        QStringList balances;  // in companies 01 and 02
    } cases[] = {
        {u"1004"_s, EncodeDate(2025, 1, 16), true, {u"0"_s, u"10"_s}},
        {u"1006"_s, EncodeDate(2025, 1, 27), true, {u"0"_s, u"17"_s}},
        {u"1008"_s, EncodeDate(2025, 1, 16), false, {u"17"_s, u"-7"_s}},
    };
    for (const auto& [employee, entry, takesEarnedLeave, balances] : cases) {
        // BITTAR is the first day back at work: 13 to 23 January are eleven days, less the one
        // Sunday in HAFTATATILI gives ten.
        Change(
            Sql(u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, HAFTATATILI, NEDENKODU) VALUES "
                "('01', %1, '2024-02-03', '2024-02-03', 20, 0, 'H'), ('01', %1, '2025-01-13', '2025-01-24', -10, 1, "
                "'I')",
                employee));
        TBordroTransferObj transfer = PrepareTransfer(employee, u'2' + employee);
        transfer.GirisTarihi = entry;
        transfer.HakEdilenIzinAktar = takesEarnedLeave;
        ASSERT_TRUE(transfer.Transfer(true));
        EXPECT_EQ(Rows(Sql(u"SELECT BAKIYEIZIN FROM IZINBAKIYE WHERE SICILNO IN (%1, %2) ORDER BY ISYERI", employee,
                           QString(u'2' + employee))),
                  balances)
            << employee.toStdString();
    }
}

// In a five-day week, two Saturdays come off the 14 days that employee 1004 has earned. One of them lies between his
// exit on Friday and his entry on Monday.
TEST_F(EmployeeTransfer, SaturdayBeforeEntryComesOffLeaveInNewCompany) {
    BecomeHeadOffice();
    Do("DELETE FROM TBLSICIZIN; UPDATE TBLKODPRM SET YEDEK7 = 1; INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, "
       "BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES ('01', '1004', '2025-01-13', NULL, 14, 'H', NULL), ('01', "
       "'1004', '2025-01-18', '2025-01-19', -1, 'I', 'CMT'), ('01', '1004', '2025-01-25', '2025-01-26', -1, 'I', "
       "'CMT')");
    TBordroTransferObj transfer = PrepareTransfer(u"1004"_s, u"2004"_s, 17);
    transfer.GirisTarihi = EncodeDate(2025, 1, 20);
    transfer.HakEdilenIzinAktar = true;
    ASSERT_TRUE(transfer.Transfer(true));
    // 14 - 1 - 1 = 12. Saturday 18 January lies in neither employment, yet it must still come off,
    // or the gap over the weekend would give the employee a day.
    EXPECT_THAT(Select("SELECT BAKIYEIZIN FROM IZINBAKIYE WHERE SICILNO IN ('1004', '2004') ORDER BY ISYERI"),
                ElementsAre(u"0"_s, u"12"_s));
}

// Employee 1001 earns 14 days on 20 January. By then she works in company 02, so only that company gives them to her.
TEST_F(EmployeeTransfer, LeaveEarnedInOtherCompanyCountsOnceOnReturn) {
    BecomeHeadOffice();
    // The 14 days stand in company 01 in advance, dated after the exit on the 15th. They must not
    // remain there and be earned again in company 02, or the return would bring 28.
    Do("DELETE FROM TBLSICIZIN; UPDATE TBLSICIL SET BUNYE_GIRTAR = '2020-01-20' WHERE ISYERI = '01' AND SICILNO = "
       "'1001'; INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU) VALUES ('01', '1001', "
       "'2025-01-20', 14, 'H')");
    const TBordroTransferObj away = PrepareTransfer(u"1001"_s, u"2001"_s);
    ASSERT_TRUE(TBordroTransferObj(away).Transfer(true));
    CloseMonth(u"01"_s);
    CloseMonth(u"02"_s);
    ReloadCompanyPeriod();
    TBordroTransferObj back = PrepareReturn(away, EncodeDate(2025, 2, 15));
    back.HakEdilenIzinAktar = true;
    ASSERT_TRUE(back.Transfer(true));
    EXPECT_EQ(One("SELECT BAKIYEIZIN FROM IZINBAKIYE WHERE ISYERI = '01' AND SICILNO = '1001'"), u"14");
}

// Employee 1001 had worked in the other company years before. Between the wrong transfer and the right one the exit
// date is corrected.
TEST_F(EmployeeTransfer, SecondTransferGetsLeaveAndDebtsOfDeletedOne) {
    BecomeHeadOffice();
    // This old entry also names company 01 and card 1001 as its origin. The second transfer
    // therefore can't recognise the deleted one by its origin alone and must not take this row for
    // it.
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, ESKI_ISYERI, ESKI_SICILNO) VALUES ('02', '1901', "
       "'2014-01-01', '2014-06-30', '01', '1001')");
    Do("DELETE FROM TBLBORCTAKIP; DELETE FROM TBLBORCTAKIPPH; INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, YIL, "
       "AY, TOPBORCTUTAR, BORCTAK, BORCFAIZ) VALUES ('01', '1001', 2, 2025, 2, 5500, 1000, 0); INSERT INTO "
       "TBLBORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, BORCTUT, ALACAKTUT) VALUES ('01', '1001', 2, 5500, 0)");
    TBordroTransferObj transfer = PrepareTransfer(u"1001"_s, u"2001"_s);
    transfer.HakEdilenIzinAktar = true;
    ASSERT_TRUE(TBordroTransferObj(transfer).Transfer(true));
    // The test deletes just the card, while leave and debts had already been moved to 2001. The
    // second transfer has to fetch them from there, since card 1001 no longer has them.
    Do("DELETE FROM TBLSICIL WHERE SICILNO = '2001'");
    for (const char* table : {"TBLSICIL", "TBLGIRCIK"})
        Change(u"UPDATE %1 SET CIKISTAR = '2025-01-14' WHERE ISYERI = '01' AND SICILNO = '1001'"_s.arg(
            QString::fromUtf8(table)));
    transfer.YeniSicil = u"2002"_s;
    ASSERT_TRUE(transfer.Transfer(true));
    EXPECT_EQ(Number("SELECT SUM(ISGUNU) FROM TBLSICIZIN WHERE SICILNO = '2002'"), 11);
    EXPECT_EQ(Number("SELECT BORCTUT - ALACAKTUT FROM TBLBORCTAKIPPH WHERE SICILNO = '2002'"), 5500);
}

// February's tax exemption of 3,315.70 is granted only once, although employee 1001 works in both companies that month.
TEST_F(EmployeeTransfer, CompanyAMonthBehindExemptsOnlyUnusedRest) {
    BecomeHeadOffice();
    CloseMonth(u"01"_s);
    ReloadCompanyPeriod();
    TBordroTransferObj transfer = PrepareTransfer(u"1001"_s, u"2001"_s);
    transfer.CikisTarihi = EncodeDate(2025, 2, 10);
    transfer.GirisTarihi = transfer.CikisTarihi + 1;
    transfer.AylarFarkliysaIslemiDurdur = false;
    ASSERT_TRUE(transfer.Transfer(true));
    // Company 02 closes January only now, so its February pay is calculated when the part used by
    // company 01 is already known.
    CloseMonth(u"02"_s);
    const puantaj_record old = Pay(u"1001"_s), rest = Pay(u"2001"_s, u"02"_s);
    // If the old company had used none of the exemption, the formula below would also hold for one
    // granted in full and would prove nothing.
    ASSERT_GT(old.ASGUCRGV_IND, 0);
    EXPECT_NEAR(rest.gv_tut, rest.gv_mat_hes * 0.15 - (3315.70 - old.ASGUCRGV_IND), 0.02);
}

// Tries the reasons for refusal one after another, then failures in the middle of writing, then
// missing rights. One snapshot taken at the start is compared at the end, so a trace left by any
// attempt fails the test.
TEST_F(EmployeeTransfer, RefusedOrFailedTransferChangesNothing) {
    Do("UPDATE TBLSICIL SET CIKISTAR = '2025-02-01' WHERE ISYERI = '01' AND SICILNO = '1008'");
    const QStringList before = Everything();
    // Takes the transfer by value and returns the message as text, so one attempt can't influence
    // the next. The two plain results stand for a transfer that ended without an exception.
    const auto refusalOf = [](TBordroTransferObj transfer) {
        try {
            return transfer.Transfer(true) ? u"done"_s : u"not done"_s;
        } catch (const Exception& error) {
            return error.Message();
        }
    };
    TBordroTransferObj nowhere = PrepareTransfer(u"1001"_s, u"2001"_s);
    nowhere.EskiIsyeri.clear();
    EXPECT_EQ(refusalOf(nowhere), u"TBordroTransfer.EskiIsyeri bulunamadı.");
    EXPECT_EQ(refusalOf(PrepareTransfer(u"9999"_s, u"2001"_s)),
              u"Transfer edilecek personel bulunamadı. Sicil numarasını kontrol ediniz.");
    EXPECT_TRUE(refusalOf(PrepareTransfer(u"1001"_s, u"1002"_s)).startsWith(u"Transfer yapılacak personel mevcut"));
    // An exit on 1 February is refused while the old company is in January: February's tax base would reach neither
    // company. That of employee 1008 has been recorded before.
    EXPECT_TRUE(refusalOf(PrepareTransfer(u"1001"_s, u"2001"_s, 32)).startsWith(u"Çıkış tarihi, eski işyerinin"));
    EXPECT_TRUE(refusalOf(PrepareTransfer(u"1008"_s, u"2008"_s, 32)).startsWith(u"Çıkış tarihi, eski işyerinin"));
    Break(u"INSERT INTO TBLSICILGECMIS"_s);
    EXPECT_TRUE(refusalOf(PrepareTransfer(u"1001"_s, u"2001"_s)).contains(u"Disk dolu"));
    // This statement fails at another point than the one before, so undoing is tested for
    // different amounts of work already done.
    Break(u"insert into puantaj"_s);
    EXPECT_TRUE(refusalOf(PrepareTransfer(u"1001"_s, u"2001"_s)).contains(u"Disk dolu"));
    // The transfer visits the other company while it works. After a failure the session must be
    // back in company 01, both in the program's object and in what the database view shows.
    EXPECT_EQ(Company->IsYeri(), u"01");
    EXPECT_EQ(One("SELECT DISTINCT ISYERI FROM SICIL"), u"01");
    Allow(131, {.view = u'E'});
    EXPECT_EQ(refusalOf(PrepareTransfer(u"1001"_s, u"2001"_s)), u"Bu işlem için yetkiniz yoktur.");
    Allow(131, {.view = u'E', .insert = u'E', .edit = u'E'});
    // The user still has the rights for the transfer itself but none in company 02. The message
    // has to name that company, because the session is in the other one.
    Do("DELETE FROM TBLKULLANP WHERE ISYERI = '02' AND KULLANICI_NO = 1");
    EXPECT_EQ(refusalOf(PrepareTransfer(u"1001"_s, u"2001"_s)),
              u"İşyeri 02: Değişiklik kaydedilmedi. Kayıt düzeltme yetkiniz yok!");
    EXPECT_EQ(Everything(), before);
}

// Without the refusal, the month of employee 1001 would be in no ledger, and the next month would have no row for her.
TEST_F(EmployeeTransfer, IsRefusedWhenAColleagueClosesAMonthDuringItsQuestions) {
    struct Closes : DialogAnswers {
        // Stands for a colleague: while the question is open the month of the named company is
        // closed, and only then comes the Yes. What the transfer checked before asking is out of
        // date by that time.
        TModalResult MessageBox(const QString&, TApplication::TMessageButtons) override {
            // With no company named, the question is simply answered, which lets the last attempt
            // go through.
            if (!company.isEmpty()) CloseMonth(company);
            return mrYes;
        }
        bool Execute(TCommonDialog&) override { return false; }
        void ShowModal(TForm&) override {}
        QString company;
    } question;
    BecomeHeadOffice();
    TBordroTransferObj transfer = PrepareTransfer(u"1001"_s, u"2001"_s);
    // Without this no question is asked, and the month would never be closed in between.
    transfer.KullaniciOnayIste = true;
    for (const QString& company : {u"01"_s, u"02"_s}) {
        question.company = company;
        EXPECT_THROW((void)TBordroTransferObj(transfer).Transfer(true), EZelvarWarning) << company.toStdString();
        // The close has carried 1001 into February as an employee who stays, and the refused
        // transfer must leave that row alone.
        EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLSICILAY WHERE SICILNO = '1001' AND ISYERI = '01' AND AY = 2"), 1);
        EXPECT_EQ(One("SELECT SICILNO FROM TBLSICIL WHERE SICILNO = '2001'"), QString());
    }
    question.company.clear();
    EXPECT_TRUE(transfer.Transfer(true));
}

// Either card can stop the transfer: the first attempt fails on the locked old card, the second on
// the locked card that would be reused. In both cases a single message appears, with no question
// before it.
TEST_F(EmployeeTransfer, IsRefusedWhenItWouldChangeALockedCard) {
    BecomeHeadOffice();
    SetEarlierExitOfNewCard();
    LockCard(u"01"_s, u"1001"_s);
    LockCard(u"02"_s, u"1002"_s);
    const QStringList before = Everything();
    TransferByWindow(u"1001"_s, u"2001"_s, {mrOk});
    EXPECT_TRUE(User.Shown.last().contains(LockedCardText(u"01"_s, u"1001"_s)));
    TransferByWindow(u"1003"_s, u"1002"_s, {mrOk});
    EXPECT_TRUE(User.Shown.last().contains(LockedCardText(u"02"_s, u"1002"_s)));
    EXPECT_EQ(Everything(), before);
}
