/*
 * Runs the three travel programs through their windows against a test database and checks the
 * payroll lines that come out. A test first stores exempt amounts and trips, then lets program 202
 * write the allowance, and reads the lines back as days or quantity, gross and net. The month
 * worked on is January 2025, and the employee paid is 1001. The last two tests type into programs
 * 190 and 201 and check the rows they save.
 */
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/inputs/tests/inputs_desktop.h"
#include "module/inputs/travel/harcirah_form.h"
#include "module/inputs/travel/harcirah_giris_form.h"
#include "module/inputs/travel/harcirah_olustur_form.h"

using testing::HasSubstr;

namespace {

class Travel : public InputsDesktop {
protected:
    // Each test starts without exempt amounts, so a test that needs them calls SetRates before it
    // writes allowances.
    Travel() { Write(u"DELETE FROM HARCIRAH"); }

    // Stores two wage bands for each country. The amounts expected below come from the second
    // band: five days at 60 give the 300 that is free of tax. Calling it again replaces the rows,
    // so a test can change the exempt amount halfway.
    void SetRates(double exemptAtHome = 60) {
        Change(
            Sql(u"DELETE FROM HARCIRAH; INSERT INTO HARCIRAH (ISYERI, YIL, AY, ULKE, DOVTIP, DILIM1, DEGER1, DILIM2, "
                u"DEGER2) VALUES "
                "('01',2025,1,'TR',0,30000,1,9999999999999,%1), ('01',2025,1,'DE',20,30000,1,9999999999999,60)",
                exemptAtHome));
    }
    void AddTrip(QStringView start, QStringView end, int days, QStringView country = u"TR", char inCurrency = 'H') {
        Change(Sql(u"INSERT INTO TBLHARCTRA VALUES ('01','1001',%1,%2,%3,%4,NULL,100,%5)", start, end, days, country,
                   inCurrency));
    }
    // Runs program 202 for a single country, or for all of them if the text is empty. The
    // allowance goes to item 5. The exempt part goes to exemption 1 with a gross allowance, but to
    // allowance 2 with a net one, because its kind follows NetBrut.
    void WriteAllowances(QStringView country = u"TR", bool isNet = false) {
        auto& form = Open<THarcOlusFrm>(202);
        form.Ulke__1->SetText(country.toString());
        form.ulke__2->SetText(country.toString());
        form.NetBrut->SetItemIndex(isNet);
        form.SiraNo->SetText(u"5"_s);
        form.MuafSira->SetText(isNet ? u"2"_s : u"1"_s);
        form.KurTarihi->SetText(u"15.01.2025"_s);
        TurnToOptions(form);
        Confirm(*form.RaporBtn1);
    }
    std::string Lines() { return Line(u"1001", Bonus) + " " + Line(u"1001", Exemption); }
};

// Five days at 100 make 500, of which 5 x 60 = 300 is exempt. The second run must leave the same
// amounts and not add to them.
TEST_F(Travel, TripPaysAllowanceAndItsTaxExemptPart) {
    AddTrip(u"2025-01-06", u"2025-01-10", 5);
    SetRates();
    WriteAllowances();
    WriteAllowances();
    EXPECT_EQ(Lines(), "5|500|0 0|300|0");
    // An exempt amount of 150 a day is more than the 100 paid, so the exemption stops at the
    // allowance itself. Of the new trips, the first has three days in January (1 to 3) and the
    // second has two (30 and 31). With the five days from before that makes 10 days and 1000. The
    // February trip adds nothing.
    SetRates(150);
    AddTrip(u"2024-12-28", u"2025-01-03", 7);
    AddTrip(u"2025-01-30", u"2025-02-04", 6);
    AddTrip(u"2025-02-10", u"2025-02-11", 2);
    WriteAllowances();
    EXPECT_EQ(Lines(), "10|1000|0 0|1000|0");
    EXPECT_EQ(Line(u"1001", Bonus, u"02"_s), "0|0|0");
}

// After the first part is closed, the month's total is still worked out from all its trips, and
// what the closed part paid is taken off. With no new trip nothing is left. Two more days bring
// the month to 7 days, 700 and 420, so 2, 200 and 120 remain.
TEST_F(Travel, TripIsPaidOnceInMonthPaidInParts) {
    SetRates();
    for (const bool isNet : {false, true}) {
        Write(u"DELETE FROM TBLHARCTRA; UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0, NETI = 0 WHERE TIP IN (2, 4)");
        AddTrip(u"2025-01-06", u"2025-01-10", 5);
        WriteAllowances(u"TR", isNet);
        ClosePart();
        WriteAllowances(u"TR", isNet);
        EXPECT_EQ(Lines() + " " + Line(u"1001", Fares), "0|0|0 0|0|0 0|0|0") << isNet;
        AddTrip(u"2025-01-20", u"2025-01-21", 2);
        WriteAllowances(u"TR", isNet);
        EXPECT_THAT(Lines(), testing::StartsWith(isNet ? "2|" : "2|200|0 0|120|0"));
        // With a net allowance the taxable net is 700 - 420 = 280, less the 200 already paid, and
        // the exempt net is 420 - 300 = 120. The gross depends on the employee's taxes, so only
        // the ends of the lines are compared.
        if (isNet) EXPECT_THAT(Line(u"1001", Bonus) + " " + Line(u"1001", Fares), testing::MatchesRegex(".*80 .*120"));
        // Removes the lines of the later part, so that the net pass can split the month again.
        Write(u"DELETE FROM TBLPUANTAJ WHERE AYICI > 0");
    }
}

TEST_F(Travel, OnlyTripsToTheChosenCountriesArePaid) {
    SetRates();
    // Rates are quoted for 100 units here, so 3250 means 32.5 liras for one unit.
    Write(u"INSERT INTO KUR (SIRA, ISIM, BIRIM) VALUES (20, 'AVRO', 100)");
    Write(
        u"INSERT INTO YTLDOVIZ (SIRA, TARIH, DOV_ALIS) VALUES (20, '2025-01-02', 3000), (20, '2025-01-14', 3250), (20, "
        u"'2025-01-16', 4000)");
    AddTrip(u"2025-01-06", u"2025-01-10", 5);
    AddTrip(u"2025-01-13", u"2025-01-17", 5, u"DE", 'E');
    WriteAllowances(u"TR");
    EXPECT_EQ(Lines(), "5|500|0 0|300|0");
    // On 15 January the rate of the 14th applies: 5 x 100 x 32.5 = 16250, and 5 x 60 x 32.5 = 9750
    // is exempt. The run replaces what the one for TR wrote.
    WriteAllowances(u"DE");
    EXPECT_EQ(Lines(), "5|16250|0 0|9750|0");
    WriteAllowances(u"");
    EXPECT_EQ(Lines(), "10|16750|0 0|10050|0");
    // Leaves only the rate of 16 January, which is later than the rate date. At 40 liras the
    // German trip gives 20000 and 12000, to which the trip at home adds 500 and 300.
    Write(u"DELETE FROM YTLDOVIZ WHERE DOV_ALIS < 4000");
    WriteAllowances(u"");
    EXPECT_EQ(Lines(), "10|20500|0 0|12300|0") << "the first rate after that day";
}

TEST_F(Travel, MissingExchangeRateWritesNothing) {
    SetRates();
    // An amount other than zero in the line shows whether a failed run has cleared it.
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 77 WHERE TIP = 2 AND SIRA_NO = 5 AND SICILNO = '1001'");
    const std::string before = AllLines();
    AddTrip(u"2025-01-06", u"2025-01-10", 5, u"FR", 'E');
    WriteAllowances(u"FR");
    EXPECT_THAT(LastMessage(), HasSubstr("FR ülkesi tanımlı değil"));
    // DE has a currency in the table, but no rate is stored for it, so the run now stops at the
    // second check.
    Write(u"UPDATE TBLHARCTRA SET ULKE = 'DE'");
    WriteAllowances(u"DE");
    EXPECT_THAT(LastMessage(), HasSubstr("kur bulunamadı"));
    EXPECT_EQ(AllLines(), before);

    // The table of exchange rates is filled by another program of the suite. Without it, the clerk enters the trip and
    // its country in liras.
    Write(u"UPDATE HARCIRAH SET DOVTIP = 0, DEGER2 = DEGER2 * 50.25 WHERE ULKE = 'DE'");
    // Both amounts are converted by hand at 50.25: 100 becomes 5025 and 60 becomes 3015, which
    // gives 25125 and 15075 for five days.
    Write(u"UPDATE TBLHARCTRA SET DOVIZLI = 'H', GUNLUKTUT = 5025 WHERE ULKE = 'DE'");
    WriteAllowances(u"DE");
    EXPECT_EQ(Lines(), "5|25125|0 0|15075|0");
}

TEST_F(Travel, NetAllowanceRaisesNetPayExactly) {
    SetRates();
    // Frees allowance 2 from all deductions, so its gross must equal its net of 300. Its amount is
    // cleared so that the pay measured before does not contain it.
    Write(
        u"UPDATE TBLHESAPDET SET SSK = 'H', GV = 'H', DV = 'H' WHERE TIP = 2 AND SIRA_NO = 2; UPDATE TBLPUANTAJ SET "
        u"TUTAR = 0 WHERE TIP = 2 AND SIRA_NO = 2");
    const double before = CalculatePay(u"1001").net_ucret;
    AddTrip(u"2025-01-06", u"2025-01-10", 5);
    WriteAllowances(u"TR", true);
    WriteAllowances(u"TR", true);
    EXPECT_EQ(Line(u"1001", Fares), "0|300|300");
    EXPECT_THAT(Line(u"1001", Bonus), testing::EndsWith("|200"));
    EXPECT_NEAR(CalculatePay(u"1001").net_ucret, before + 500, 0.001);
}

TEST_F(Travel, RunNeedsRateTableAndItsLastBandHasNoLimit) {
    User.Box(mrOk);
    PayrollDesktop::Run(202);
    EXPECT_THAT(LastMessage(), HasSubstr("Harcırah tanımları bulunamadı"));
    EXPECT_TRUE(MirMainForm->OpenFormList().empty());

    // The first save has limits of 10000 and 20000, so the third band is opened upwards. The
    // second save adds its exempt amount and must not open a fourth band.
    auto& form = Open<Tf_harc>(190);
    form.Dilim1->SetFocus();
    Fill({u"10000", u"50", u"20000", u"60"});
    Press("F5");
    form.Ulke->SetFocus();
    Fill({u"TR"});
    form.deger3->SetFocus();
    Fill({u"70"});
    EXPECT_EQ(form.Aralik3->AsFloat(), 20000);
    KeepPicture(form, "190");
    Press("F5");
    EXPECT_EQ(Read(u"SELECT ISYERI, YIL, AY, ULKE, DILIM2, DILIM3, DEGER3, ISNULL(DILIM4, 0) FROM HARCIRAH"),
              "01|2025|1|TR|20000|9999999999999|70|0");
}

TEST_F(Travel, EndOfTripFollowsItsDays) {
    const auto trips = [&] {
        return Read(u"SELECT SICILNO, DAY(BASTARIH), DAY(BITTARIH), GUNSAYISI, ULKE FROM TBLHARCTRA ORDER BY 1");
    };
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '1900-01-01' WHERE SICILNO = '1001'");  // on some servers: she hasn't left
    auto& form = Open<THarcTraFrm>(201);
    // The number 1014 is refused and the cursor stays in the field, so the text must be selected
    // before another number is typed over it.
    Fill({u"1014"});
    EXPECT_EQ(form.ActiveControl(), form.SicilNo);
    form.SicilNo->SelectAll();
    Fill({u"1001", u"10012025", u"14012025"});
    Press("F5");
    EXPECT_EQ(trips(), "1001|10|14|5|TR");
    // Without an end date the days decide: three days from the 10th end on the 12th.
    Fill({u"10012025", u"", u"3"});
    Press("F5");
    EXPECT_EQ(trips(), "1001|10|12|3|TR");
    KeepPicture(form, "201");

    form.SicilNo->SetFocus();
    // Zero days are refused, and the row stays open for correction. One day then ends the trip on
    // the day it starts.
    Fill({u"1007", u"10012025", u"", u"0"});
    User.Box(mrOk);
    Press("F5");
    form.GunSay->SelectAll();
    Fill({u"1"});
    Press("F5");
    EXPECT_EQ(trips(), "1001|10|12|3|TR 1007|10|10|1|TR");
}

}  // namespace
