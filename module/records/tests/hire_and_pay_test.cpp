// From the card of a new employee to his first wage, with the keyboard only.

#include <gmock/gmock.h>

#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/sicil_no_ad_soyad.h"
#include "framework/controls/zel_edit.h"
#include "framework/database/sample_company.h"
#include "module/records/mir_sabit_form.h"
#include "module/entry/puan_bil_form.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/printers.h"

using testing::ElementsAre;

namespace {

// Deletes all rows of the five tables, so the queries of the first test need no WHERE: whatever
// they return was written by the windows during the test.
void CreateCompanyWithoutEmployees(SqlDriver& driver) {
    CreateTestCompany(driver, 2023, 1);
    for (const QString& table : {u"TBLPUANTAJ"_s, u"TBLSICILAY"_s, u"TBLSICILEK"_s, u"TBLGIRCIK"_s, u"TBLSICIL"_s})
        driver.Execute(u"DELETE FROM "_s + table);
    driver.Execute(u"UPDATE TBLHESAPDET SET CARPAN='G'"_s);
}

}  // namespace

// Follows one employee through both windows. The database is read after each window's input, so
// the test checks what was stored and not just what is displayed.
TEST(HireAndPay, NewEmployeeGetsFirstWage) {
    PayrollDesktop desktop(CreateCompanyWithoutEmployees);
    auto& card = desktop.Open<TMirSabitForm>(22);
    Type(u"2001"_s);
    Press("Tab");
    card.adi->SetFocus();
    Type(u"ŞÜKRÜ"_s);
    Press("Tab");
    Type(u"D'IŞIK"_s);
    Press("F5");
    // Each row comes back as one text with its columns joined by a bar, so ElementsAre with a
    // single text also proves that there is exactly one row.
    const auto rows = [&](const QString& select) { return desktop.Company.Database.Rows(select); };
    // The quote in the surname has to survive the SQL. No date was typed: GIRISTAR is the first
    // day of the company's month, January 2023.
    EXPECT_THAT(rows(u"SELECT ISYERI,SICILNO,ADI,SOYADI,GIRISTAR FROM TBLSICIL"_s),
                ElementsAre(u"01|2001|ŞÜKRÜ|D'IŞIK|2023-01-01"_s));
    EXPECT_THAT(rows(u"SELECT SICILNO,YIL,AY,HESAPKODU FROM TBLSICILAY"_s), ElementsAre(u"2001|2023|1|AYLIK"_s));
    EXPECT_THAT(rows(u"SELECT SICILNO,ISTIHDAM FROM TBLSICILEK"_s), ElementsAre(u"2001|D"_s));
    EXPECT_THAT(rows(u"SELECT SICILNO,GIRISTAR FROM TBLGIRCIK"_s), ElementsAre(u"2001|2023-01-01"_s));
    // This line exists before the payroll window has been opened, so saving the card also creates
    // the first payroll line, with 25 in DEGER.
    EXPECT_THAT(rows(u"SELECT TIP,SIRA_NO,DEGER FROM TBLPUANTAJ"_s), ElementsAre(u"1|1|25"_s));
    KeepPicture(card, "program_22_new");
    Press("Escape");

    auto& month = desktop.Open<TPuanBilForm>(24);
    Type(u"2001"_s);
    Press("Tab");
    Press("Tab");  // the first line is shown
    // Replaces the 25 that came with the card; the 10008 typed next goes into TUTAR.
    Type(u"30"_s);
    Press("Tab");
    Type(u"10008"_s);
    Press("Tab");
    KeepPicture(month, "program_24_new");
    month.puantaj_sayfa->SetActivePage(month.bilgi1);
    Settle();
    // 10008 * 0.85 = 8506.80: on this wage 15 percent is deducted and nothing else.
    EXPECT_EQ(month.odenecek->Text(), u"8.506,80");
    KeepPicture(month, "program_24_totals");
    // Still one row: the line made by the card was changed, not joined by a second one.
    EXPECT_THAT(rows(u"SELECT TIP,SIRA_NO,DEGER,TUTAR FROM TBLPUANTAJ"_s), ElementsAre(u"1|1|30|10008"_s));
}

// "%1" is also the placeholder that Sql() fills, and a quote ends an SQL text. A statement that
// pasted the number in unescaped, or filled placeholders twice, would break on it.
TEST(HireAndPay, EmployeeNumberMayHavePercentSignAndQuote) {
    PayrollDesktop desktop(CreateSampleCompany);
    const QString number = u"A%1'2"_s;
    auto& card = desktop.Open<TMirSabitForm>(22);
    Type(number);
    Press("Tab");
    card.adi->SetFocus();
    Type(u"ŞÜKRÜ"_s);
    Press("Tab");
    Type(u"IŞIK"_s);
    Press("F5");
    Press("Escape");

    auto& month = desktop.Open<TPuanBilForm>(24);
    Type(number);
    Press("Tab");
    month.tutar->SetFocus();
    // Typed with a decimal comma, but expected from the database as 26005.5.
    Type(u"26005,50"_s);
    Press("F5");
    month.KYKM_tur->SetItemIndex(1);
    month.Neti->SetFocus();
    Type(u"3000"_s);
    // Works out the gross amount for the net 3000; it is expected in the row with TIP 2, beside
    // the wage in TIP 1.
    month.NettenBrute->Click();
    // Nothing above the minimum wage is exempt, so the gross is 3000 / (0.85 * 0.85 - 0.00759).
    EXPECT_THAT(
        desktop.Company.Database.Rows(
            Sql(u"SELECT TIP,SIRA_NO,TUTAR FROM TBLPUANTAJ WHERE SICILNO = %1 AND SIRA_NO = 1 AND TIP < 3 ORDER BY 1",
                number)),
        ElementsAre(u"1|1|26005.5"_s, u"2|1|4196.33"_s));
}

TEST(HireAndPay, CardAndPayrollWindowShowSampleEmployee) {
    PayrollDesktop desktop(CreateSampleCompany);
    const auto keepAll = [](TForm& form, TPageControl& pages, const QString& name) {
        for (int i = 0; i < pages.PageCount(); ++i) {
            // Hidden pages are skipped but still counted, so a picture's number is the page's
            // position and the numbers can have gaps.
            if (!pages.Page(i)->TabVisible()) continue;
            pages.SetActivePageIndex(i);
            Settle();
            KeepPicture(form, (name + QString::number(i + 1)).toLatin1());
        }
    };
    auto& card = desktop.Open<TMirSabitForm>(22);
    Type(u"1008"_s);
    Press("Tab");
    keepAll(card, *card.sayfalama, u"program_22_"_s);
    // Number and name are read from two different controls, so both must have followed the number
    // that was typed.
    EXPECT_EQ(card.MirSicilNo->sicil_no_edt->Text() + u' ' + card.NufSicilNo->ad_soyad_edt->Text(),
              u"1008 NUR DAĞDELEN");
    Press("Escape");
    auto& month = desktop.Open<TPuanBilForm>(24);
    Type(u"1008"_s);
    Press("Tab");
    keepAll(month, *month.puantaj_sayfa, u"program_24_"_s);
    EXPECT_EQ(month.ad->Text(), u"NUR DAĞDELEN");
    EXPECT_EQ(month.odenecek->Text(), u"25.574,61");
}
