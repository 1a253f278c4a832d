// Payroll lines that are entered without a window, and private insurance.

#include <gmock/gmock.h>

#include "framework/controls/zel_edit.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/messages.h"
#include "module/entry/insurance_gross_up.h"
#include "module/entry/puantaj_giris.h"
#include "module/entry/sigorta_brut_frm.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

using testing::DoubleNear;
using testing::ElementsAre;

// Checks payroll work done without the window of lines: single lines, private insurance and the
// yearly tables. A test sets up a month, fills the fields of a TPuantajGiris or names the items of
// an insurance gross-up, runs it for one year and month, and reads the tables back. TutarHesaplat
// changes only the object; PuantajSakla, or a gross-up told to store, writes the row. Tests of a
// later part of the month calculate and close the first part before setting new lines, because the
// exemptions used up there affect the result.
TEST(PuantajGiris, CalculatesStoresAndGrossesUpOneLine) {
    PayrollMonth month;
    month.Set(u"TBLSIRKET"_s, u"HESAPLANACAK"_s, 1);
    month.SetItem(2, 5, u"CARPAN"_s, u"M"_s);
    month.SetItem(2, 5, u"ISCI"_s, 150);
    month.SetItem(2, 5, u"SSK_GUN"_s, u"H"_s);
    const TBordroGlobalQueries queries(2023, 1);
    // Returns an empty text if nothing is thrown, so a missing refusal fails the comparison;
    // exceptions of an unrelated type escape and fail the test.
    const auto message = [](const auto& call) {
        try {
            call();
        } catch (const EZelvarWarning& warning) {
            return warning.Message();
        }
        return QString();
    };

    // One object is filled step by step, and each call stops at the next thing missing: a number
    // made of blanks, a line number not set, an employee who doesn't exist, a deduction without
    // calculation details.
    TPuantajGiris line;
    line.SicilNo = u"  "_s;
    EXPECT_EQ(message([&] { line.TutarHesaplat(queries); }), u"TPuantajGiris.SicilNo değeri geçersiz");
    line.SicilNo = u"1001"_s;
    EXPECT_EQ(message([&] { line.PuantajSakla(queries.xqPerGenel()); }), u"TPuantajGiris.SiraNo değeri geçersiz");
    line.SicilNo = u"7"_s;
    line.SiraNo = 5;
    EXPECT_EQ(message([&] { line.TutarHesaplat(queries); }), u"Sicil bilgilerine ulaşılamadı. İş yeri: 01 Sicil: 7");
    line.SicilNo = u"1001"_s;
    line.Tip = pgtKesinti;
    EXPECT_EQ(message([&] { line.TutarHesaplat(queries); }),
              u"Ücret Hesaplama detay bilgilerine ulaşılamadı.HesapKodu:AYLIK Sıra No:5");
    EXPECT_EQ(line.TekBrutlestir(queries, true), 0);

    month.Session.Database.Driver().Execute(u"DELETE FROM TBLPUANTAJ WHERE TIP=2"_s);
    const auto stored = [&] {
        return month.Session.Database.Rows(u"SELECT ISYERI,AYICI,DEGER,TUTAR FROM TBLPUANTAJ WHERE TIP=2"_s);
    };
    line.Tip = pgtYardim;
    line.Deger = 4;
    // 4 at the ISCI rate of 150 make 600, so far only in the object: the table stays empty until
    // PuantajSakla.
    line.TutarHesaplat(queries);
    EXPECT_EQ(line.Tutar, 600);
    EXPECT_THAT(stored(), ElementsAre());
    line.PuantajSakla(queries.xqPerGenel());
    EXPECT_THAT(stored(), ElementsAre(u"01|0|4|600"_s));

    line.NetTutar = 1000;
    // The second argument decides whether the gross is stored. With false the row keeps 600; with
    // true the same gross is returned and written.
    const double gross = line.TekBrutlestir(queries, false);
    EXPECT_GT(gross, 1000);
    EXPECT_THAT(stored(), ElementsAre(u"01|0|4|600"_s));
    EXPECT_EQ(line.TekBrutlestir(queries, true), gross);
    EXPECT_EQ(month.Session.Database.Value(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP=2"_s).ToDouble(), gross);
}

namespace {

// Creates an employee with a wage of 20,000, an insurance premium, and the allowances through which he gets it back.
void CreateCompanyWithInsurancePremium(SqlDriver& driver, double premium) {
    CreateTestCompany(driver);
    driver.Execute(u"UPDATE TBLPUANTAJ SET TUTAR=20000"_s);
    driver.Execute(u"UPDATE TBLGLOB SET MUAFASUCRET=17002"_s);
    for (const auto& [type, number] : {std::pair{2, 1}, {2, 2}, {2, 3}, {3, 1}}) {
        const std::vector<Variant> key{type, number};
        driver.Execute(
            u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, ISCI, MEMUR, SSK_GUN, "
            "SSK, GV, DV, TAS, NAKDI, GV_MUAF, YARDIMAYI) SELECT ISYERI, HESAPKODU, YIL, AY, AYICI, ?, ?, 'B', 1, 1, "
            "'H', 'H', 'E', 'E', 'H', 'E', 0, 0 FROM TBLHESAPDET WHERE TIP = 1"_s,
            key);
        driver.Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (?, ?, 'KALEM')"_s, key);
        driver.Execute(
            u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR, NETI) SELECT "
            u"ISYERI, "
            "SICILNO, YIL, AY, AYICI, ?, ?, 0, 0, 0 FROM TBLPUANTAJ WHERE TIP = 1"_s,
            key);
    }
    // Follows the loop because that creates the rows of kind 3. The 10 is a percentage: a wage of
    // 20,000 exempts up to 2,000, so a premium of 3,000 splits into 2,000 and 1,000, and one of
    // 500 is exempt in full.
    driver.Execute(u"UPDATE TBLHESAPDET SET FYEDEK2=10 WHERE TIP=3"_s);
    driver.Execute(u"UPDATE TBLPUANTAJ SET TUTAR=? WHERE TIP=3"_s, std::vector<Variant>{premium});
}

}  // namespace

TEST(PrivateInsurance, IsExemptFromTaxUpToItsLimit) {
    struct Case {
        double premium;
        double exempt;
        double taxed;
    };
    for (const Case& c : {Case{3000, 2000, 1000}, Case{500, 500, 0}}) {
        SCOPED_TRACE(c.premium);
        PayrollDesktop desktop([&](SqlDriver& driver) { CreateCompanyWithInsurancePremium(driver, c.premium); });
        desktop.Open<TForm>(24);
        const std::unique_ptr<TSigortaBrutFrm> dialog(CreateComponent<TSigortaBrutFrm>(MirMainForm, -1, 24));
        dialog->SicilNo = u"1001"_s;
        dialog->SiraNo1->SetText(u"1"_s);
        dialog->SiraNo2->SetText(u"1"_s);
        dialog->nedtYardBrut->SetText(u"3"_s);
        // Sorted by kind and number, so entries 0 to 2 are the three allowances and entry 3 is the
        // premium itself, whose NETI takes the exempt part.
        const auto nets = [&] {
            return desktop.Company.Database.Rows(u"SELECT NETI FROM TBLPUANTAJ WHERE TIP>1 ORDER BY TIP,SIRA_NO"_s);
        };
        desktop.User.Box(mrOk);
        EXPECT_THROW(dialog->tamamClick(nullptr), EAbort);
        EXPECT_THAT(nets(), ElementsAre(u"0"_s, u"0"_s, u"0"_s, u"0"_s)) << "two parts cannot have one item";
        dialog->SiraNo2->SetText(u"2"_s);
        dialog->tamamClick(nullptr);
        const QStringList written = nets();
        EXPECT_EQ(written[0].toDouble(), c.exempt);
        EXPECT_EQ(written[1].toDouble(), c.taxed);
        EXPECT_EQ(written[3].toDouble(), c.exempt);
        EXPECT_EQ(
            desktop.Company.Database.Value(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP=2 AND SIRA_NO=1"_s).ToDouble(),
            c.exempt);
    }
}

TEST(GlobalQueries, AYearWithoutTaxTablesGetsThemOnce) {
    PayrollMonth month;
    // The first bundle adds the year's rows and the second has to find them; the counts of 1 below
    // would be 2 if both added their own.
    for (int i = 0; i < 2; ++i) {
        const TBordroGlobalQueries bundle(2099, 2);
        EXPECT_EQ(bundle.Gelir().FieldByName(u"YIL")->AsInteger(), 2099);
    }
    for (const QString& table : {u"TBLGELIR"_s, u"TBLOZGELIR"_s, u"TBLVERGIIADE"_s})
        EXPECT_EQ(month.Session.Database.Value(u"SELECT COUNT(*) FROM %1 WHERE YIL=2099"_s.arg(table)).ToInt(), 1)
            << table.toStdString();

    // Only the text of the query is checked, so no such employee is needed. The apostrophe has to
    // be doubled, or it would end the SQL string early.
    const auto employee = TBordroSicilAy::YeniSicilAyQuery(TBordroGlobalQueries(2023, 1), u"A'1"_s, u"00000001"_s);
    EXPECT_EQ(employee->SQL()->Text().trimmed(),
              u"SELECT * FROM SICILAYEKR  WHERE  ISYERI = '00000001' AND YIL = 2023 AND AY = 1 AND AYICI = 0 AND "
              "SICILNO = 'A''1'");
}

// The first part of the month has used up the minimum wage's exemptions, so 10,000 in the second part pay 7,149.10 net.
// The debt takes 10 % of that.
TEST(PuantajGiris, DebtPercentageAppliesToNetPayOfLaterPart) {
    PayrollMonth month;
    month.SetLine(3, 1, u"TUTAR"_s, 0);
    month.Session.Database.Driver().Execute(
        u"INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, YIL, AY, TOPBORCTUTAR, ODEMEORTUT, BORCTAK, ONCELIK) "
        u"VALUES "
        "('01', '1001', 1, 2023, 1, 5000, 'O', 10, 0); INSERT INTO TBLBORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, BORCTUT, "
        "ALACAKTUT) VALUES ('01', '1001', 1, 5000, 0)"_s);
    month.Calculate();
    month.ClosePart();
    month.SetLine(1, 1, u"DEGER"_s, 0);
    month.SetLine(1, 1, u"TUTAR"_s, 10000);
    TPuantajGiris line;
    line.SicilNo = u"1001"_s;
    line.KesintiHesapla(TBordroGlobalQueries(2023, 1), {}, {}, false);
    // The debt was entered with 10 in BORCTAK; taken as an amount instead of a percentage, it
    // would give 10 here.
    EXPECT_EQ(month.Session.Database.Value(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP=3 AND AYICI=0"_s).ToDouble(),
              714.91);
}

TEST(PrivateInsurance, CostsTheEmployeeNothingInLaterPartOfMonth) {
    PayrollMonth month;
    for (const int allowance : {1, 2, 3}) {
        month.SetItem(2, allowance, u"SSK"_s, u"H"_s);
        month.SetItem(2, allowance, u"SSK_GUN"_s, u"H"_s);
    }
    month.SetItem(3, 1, u"FYEDEK2"_s, 10);
    month.Calculate();
    month.ClosePart();
    month.SetLine(1, 1, u"DEGER"_s, 0);
    month.SetLine(1, 1, u"TUTAR"_s, 3000);
    month.SetLine(3, 1, u"TUTAR"_s, 300);
    // The gross-up writes NETI in kind 3 too, so this row beside the premium has to show that only
    // the premium's own is touched.
    month.SetLine(3, 2, u"NETI"_s, 0.03);  // the rate of a pension contribution
    const TBordroGlobalQueries queries(2023, 1);
    const auto employee = TBordroSicilAy::YeniSicilAyQuery(queries, u"1001"_s, u"01"_s);
    InsuranceGrossUp(*employee, queries, {.exempt = 1, .taxed = 2, .gross = 3}).Run(false);
    // A wage of 3,000 alone leaves 3,000 × 0.71491 = 2,144.73. Reaching the same net with the
    // premium of 300 deducted means that the allowances give back the premium and whatever tax
    // they cause.
    EXPECT_NEAR(month.Calculate().net_ucret, 2144.73, 0.001);
    EXPECT_EQ(
        month.Session.Database.Value(u"SELECT NETI FROM TBLPUANTAJ WHERE TIP=3 AND SIRA_NO=2 AND AYICI=0"_s).ToDouble(),
        0.03);
}
