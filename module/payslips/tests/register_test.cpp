/*
 * Checks the payroll register, a table with one row per employee and a total row, and compares it
 * with payslips, summaries, stored totals and the monthly payroll window. Tests of Register use a
 * company whose only employee earns a known wage in January 2023, so whole rows can be written out
 * as literals. Tests of SampleRegister use the sample company of January 2025. Most tests tick the
 * columns they need, run the report and read its rows, where the first employee is at index 7.
 * Tests of a difference first call OweDifference and then enter the past month in f_yil and f_ay.
 */
#include <gmock/gmock.h>

#include <QTemporaryDir>
#include <QRegularExpression>

#include "framework/foundation/messages.h"
#include "framework/data/sql.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/reports/rapor_yapisi.h"
#include "framework/reports/templates/template_run.h"
#include "module/entry/puan_bil_form.h"
#include "module/engine/incentives/laws.h"
#include "module/engine/results/puan_r.h"
#include "module/payslips/bordro_zarfi.h"
#include "module/payslips/register_figures.h"
#include "module/payslips/yatay_bordro.h"
#include "module/period/within_month.h"
#include "platform/services/text_file.h"
#include "platform/services/whole_file.h"
#include "tests/support/large_company.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"
#include "tests/support/report_user.h"
#include "tests/support/template_user.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::StartsWith;

namespace {

// Ticks only these columns, which stay in the order of the list.
void Choose(TYatay_bordro& form, std::initializer_list<TYatayBrdAlanTip> kinds) {
    // Clears the columns that the form ticks by itself. Without this, they would appear between
    // the chosen ones and shift the fields of each row.
    form.BitBtn2->Click();
    for (const TYatayBrdAlanTip kind : kinds) form.cblbAlanlar->SetChecked(kind, true);
}

// 1001 earns 30,000 in January 2023.
class Register : public testing::Test, protected PayrollDesktop {
protected:
    Register() : PayrollDesktop([](SqlDriver& driver) { CreateTestCompany(driver, 2023, 1); }) {}

    // Moves the company to February, and adds a difference of 6,000 for January.
    void OweDifference() {
        // January is calculated and stored while its data is still that of the current month. The
        // difference is later measured against these totals.
        puantaj_record january;
        CalculateBrut2Net(january, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = u"1001"_s});
        StoreTotals(Driver(), u"1001"_s, 2023, 1, january);
        // February starts as a copy of January. Rows that already exist for it are deleted first,
        // so that none are there twice.
        for (const QString& table : {u"TBLSICILAY"_s, u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"TBLGLOB"_s}) {
            Change(Sql(u"DELETE FROM %1 WHERE AY = 2", Raw(table)));
            CopyRows(Driver(), table, u"AY"_s, u"2"_s, u"AY = 1"_s);
        }
        Change(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2"_s);
        // The wage rises from 30,000 to 36,000. The tax base brought forward is 25,500, which is
        // 30,000 less the premiums of 4,200 and 300, and 2,548.98 is the income tax of January.
        Change(u"UPDATE TBLSICILAY SET UCRETI = 36000, GV_MAT = 25500, GV_KUM = 2548.98 WHERE AY = 2"_s);
        Change(
            u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
            "('01', '1001', 2023, 1, 0, 1, 1, 0, 6000)"_s);
        MirMainForm->CallWhenFormCreated();
    }
};

// All columns of the register on one page would be too small to read.
TEST_F(Register, ScheduledRegisterSpreadsColumnsOverPages) {
    const QTemporaryDir folder;
    const int report = SaveTemplate(Open<TYatay_bordro>(140), User, u"Aylık bordro"_s);
    const QString pdf = RaporTaslagiCalistir(*MirMainForm, report, PdfOutput, folder.filePath(u"bordro.pdf"_s));
    // Each page of the PDF has its own MediaBox, so counting them counts the pages.
    EXPECT_GT(ReadWholeFile(pdf).count("/MediaBox"), 1);
}

TEST_F(Register, HasAHeaderRowsTotalsAndThePremiums) {
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tSicNo, tNG, tNSaat, tTopBrut, tSSKPrim, tIssizIsci, tGVTutar, tDVTutar, tNetOde});
    form.kisisay->SetChecked(true);
    const QStringList rows = RowsOf(RunReport(form));
    ASSERT_GE(rows.size(), 12);
    EXPECT_EQ(rows[4], u"Dönemi : |1 / 2023");
    EXPECT_THAT(rows[6].toStdString(), StartsWith("Sicil No|"));
    // The net follows from the other figures: 30,000 less 4,200, 300, 2,548.98 and 151.74 is
    // 22,799.28. With a single employee the total row has the same figures.
    const QString figures = u"|30,00|225,00|30.000,00|4.200,00|300,00|2.548,98|151,74|22.799,28"_s;
    EXPECT_EQ(rows[7], u"1001"_s + figures);
    EXPECT_EQ(rows[8], u"Toplam"_s + figures);
    EXPECT_EQ(rows[11], u"SGK İŞVR.MAT.|30.000,00");
    // The employer's 6,150 is 20.5 percent of 30,000. Together with the employee's 4,200 and the
    // 900 for unemployment it makes the 11,250 of the total.
    const auto premiums = IsSupersetOf({u"TOP.SGK İŞVR.|6.150,00"_s, u"TOP.İŞSİZLİK PRİM|900,00"_s,
                                        u"GENEL PRİM TOPLAMI|11.250,00"_s, u"KİŞİ SAYISI|1"_s});
    EXPECT_THAT(rows, premiums);
    form.TabanHesapla->SetChecked(true);
    EXPECT_THAT(RowsOf(RunReport(form)), premiums) << "he earns more than the floor";
}

TEST_F(Register, PremiumOfLowWageCanBeCalculatedFromWage) {
    // The wage and the amount already entered for the month have to change together, otherwise the
    // register would still be based on the old earnings.
    for (const QString& wage : {u"TBLSICILAY SET UCRETI"_s, u"TBLPUANTAJ SET TUTAR"_s})
        Change(u"UPDATE "_s + wage + u" = 5000"_s);
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tSicNo, tNG});
    form.TabanHesapla->SetChecked(true);
    // 20.5 percent of 5,000 is 1,025, so the premium comes from the wage itself and not from the
    // higher floor.
    EXPECT_THAT(RowsOf(RunReport(form)), Contains(u"TOP.SGK İŞVR.|1.025,00"_s));
    form.SpreadSheet1Click(nullptr);
    AwaitReports();
    const QTemporaryDir folder;
    // The exported list is written as text with tabs between the columns. It must show the same
    // premium as the report on screen.
    const QString list = form.ActiveRaporForm()->RaporBook->Write(folder.filePath(u"a.txt"_s), IRaporBook::TextFile);
    EXPECT_TRUE(ReadTextFile(list).contains(u"TOP.SGK İŞVR.\t1.025,00"));
}

TEST_F(Register, AddsClosedPartsOnlyWhenTicked) {
    CopyRows(Driver(), u"TBLSICILAY"_s, u"AYICI"_s, u"1"_s, u"AYICI = 0"_s);
    // The closed part has a stamp tax of 7.59 and a net of 700. Once the box is ticked, 151.74
    // becomes 159.33 and 22,799.28 becomes 23,499.28.
    StoreTotals(Driver(), u"1001"_s, 2023, 1, {.dv_tut = 7.59, .net_ucret = 700}, 1);
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tDVTutar, tNetOde});
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"151,74|22.799,28");
    form.ayici->SetChecked(true);
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"159,33|23.499,28");
}

// The employee's new wage code didn't exist yet when the first part of the month was closed.
TEST_F(Register, IncludesDaysPaidUnderEarlierWageCode) {
    // 12 days go into the closed part, which leaves 18 of the 30 for the rest of the month. The
    // register shows 18 alone and 30 with the closed part.
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 12 WHERE TIP = 1"_s);
    BatchRun run({.movesPeriod = true});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    // The new wage code is copied only for the open part. The register must therefore find the 12
    // days through the code that was valid in the closed part.
    for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s})
        CopyRows(Driver(), table, u"HESAPKODU"_s, u"'YENİ'"_s, u"AYICI = 0"_s);
    Change(u"UPDATE TBLSICILAY SET HESAPKODU = 'YENİ' WHERE AYICI = 0"_s);
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tSicNo, tNG});
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"1001|18,00");
    form.ayici->SetChecked(true);
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"1001|30,00");
}

// The wage is 1,000 dollars at a rate of 30 in January, and 1,200 dollars at a rate of 35 in February.
TEST_F(Register, DifferenceIsCalculatedUntilTotalsAreStored) {
    OweDifference();
    Change(u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 800 + 200 * AY"_s);
    Change(u"UPDATE TBLSICILAY SET UCRETI = 42000 WHERE AY = 2"_s);
    auto& form = Open<TYatay_bordro>(112);
    Choose(form, {tUcreti, tNG, tTopBrut, tNetOde});
    form.f_yil->SetText(u"2023"_s);
    // Month 13 is refused with a message. The field is on a tab that is hidden when the button is
    // pressed, so the form has to switch back to it to give it the focus.
    form.f_ay->SetText(u"13"_s);
    User.Box(mrOk);
    form.OnSorguPCont->SetActivePage(form.genel_kisit);
    form.RaporBtn1->SetFocus();
    Press("Space");
    EXPECT_EQ(form.ActiveControl(), form.f_ay);

    form.f_ay->SetText(u"1"_s);
    form.OnSorguPCont->SetActivePage(form.OnSorgu);
    // The net is 6,000 minus 900 for premiums, 765 for income tax and 45.54 for stamp tax.
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"6.000,00|0,00|6.000,00|4.289,46");

    Change(u"INSERT INTO FARKDEVIR (ISYERI, YIL, AY, FARKVERGI) VALUES ('01', 2023, 1, 1)"_s);
    // The stored net of 3,500 is deliberately not the calculated 4,289.46, so the row shows which
    // of the two was used. The 30 days come from the normal month, as ticked below.
    Change(
        u"INSERT INTO FPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TAYNAKBRUT, TNORMAL_KAZANC, TTOP_KAZANC, TNET_UCRET) "
        "VALUES ('01', '1001', 2023, 1, 0, 6000, 6000, 6000, 3500)"_s);
    form.cbFarkNormalGunden->SetChecked(true);
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"6.000,00|30,00|6.000,00|3.500,00");
}

TEST_F(Register, DifferenceAgreesWithPayslipAndSummary) {
    OweDifference();
    // This amount belongs to February alone. It must not appear on a payslip or summary for
    // January, which is checked at the end of the loop.
    Change(u"UPDATE TBLSICILAY SET TERSBAKIYE = 123 WHERE AY = 2"_s);
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILAY"_s})  // 1002 was hired in February
        CopyRows(Driver(), table, u"SICILNO"_s, u"'1002'"_s, table == u"TBLSICIL" ? u"1 = 1"_s : u"AY = 2"_s);
    auto& list = Open<TYatay_bordro>(112);
    Choose(list, {tSicNo, tNetOde});
    list.f_yil->SetText(u"2023"_s);
    list.f_ay->SetText(u"1"_s);
    // 1002 has no row for January, so 1001 is followed directly by the total, and the total is his
    // net alone.
    EXPECT_THAT(RowsOf(RunReport(list)).mid(7, 2), ElementsAre(u"1001|4.289,46"_s, u"Toplam|4.289,46"_s));
    for (const int program : {113, 114}) {
        auto& form = Open<TBordroZarfi>(program);
        form.basimtip->SetItemIndex(int(PayslipFormat::A4));
        form.f_yil->SetText(u"2023"_s);
        form.f_ay->SetText(u"1"_s);
        const QStringList rows = RowsOf(RunReport(form));
        // Exactly one line may have the label of the net, both on the payslip and in the summary,
        // and it must show the amount of the register.
        EXPECT_THAT(rows.filter(TurkishToOemChars(GetTextById(629, 301))),
                    ElementsAre(testing::Truly([](const QString& row) { return row.contains(u" 4.289,46"); })));
        EXPECT_THAT(rows.filter(u"123,00"_s), testing::IsEmpty());
    }
}

TEST_F(Register, FormerEmployeeIsListedWithHisDifference) {
    OweDifference();
    // He has no row in the paying month, so the wage, tax base and tax carried forward have to
    // come from the card, where they are set to the same values.
    Change(u"DELETE FROM TBLSICILAY WHERE AY = 2"_s);
    Change(u"UPDATE TBLSICIL SET CIKISTAR = '2023-01-31', SICUCRETI = 36000, SICGV_MAT = 25500, SICGV_KUM = 2548.98"_s);
    auto& form = Open<TYatay_bordro>(112);
    Choose(form, {tSicNo, tUcreti, tTopBrut, tNetOde});
    form.f_yil->SetText(u"2023"_s);
    form.f_ay->SetText(u"1"_s);
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"1001|6.000,00|6.000,00|4.289,46");
    // If the card has no wage or still his first one, that must not count as a pay cut.
    for (const QString& wage : {u"NULL"_s, u"20000"_s}) {
        Change(u"UPDATE TBLSICIL SET SICUCRETI = "_s + wage);
        // Measured against the 30,000 of January, a card wage of 20,000 would give minus 10,000.
        // The wage column shows 0,00 instead, while the difference that was entered is still paid
        // in full.
        EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"1001|0,00|6.000,00|4.289,46");
    }

    auto& payslips = Open<TBordroZarfi>(113);
    payslips.basimtip->SetItemIndex(int(PayslipFormat::Plain));
    payslips.f_yil->SetText(u"2023"_s);
    payslips.f_ay->SetText(u"1"_s);
    // The rows are in the printer's code page, so the dot in the pattern stands for the Ö.
    EXPECT_EQ(RowsOf(RunReport(payslips)).filter(QRegularExpression(uR"(NET .DE +4\.289,46)"_s)).size(), 1);
}

// 1001 left at the end of January and was hired again in February, the month that pays the difference.
TEST_F(Register, DifferenceShowsDatesOfPaidEmployment) {
    OweDifference();
    Change(
        u"DELETE FROM TBLGIRCIK; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1001', "
        "'2020-01-06', '2023-01-31'), ('01', '1001', '2023-02-06', NULL); UPDATE TBLSICIL SET GIRISTAR = '2023-02-06'"_s);
    auto& form = Open<TYatay_bordro>(112);
    Choose(form, {tSicNo, tGirTar, tCikTar});
    form.f_yil->SetText(u"2023"_s);
    form.f_ay->SetText(u"1"_s);
    // The dates must be those of the employment that covers January, although the card and the
    // latest employment start in February.
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"1001|06.01.2020|31.01.2023");

    auto& payslips = Open<TBordroZarfi>(113);
    payslips.basimtip->SetItemIndex(int(PayslipFormat::A4));
    payslips.cbGircikTarBas->SetChecked(true);
    payslips.f_yil->SetText(u"2023"_s);
    payslips.f_ay->SetText(u"1"_s);
    const QString slip = RowsOf(RunReport(payslips)).join(u'\n');
    EXPECT_TRUE(slip.contains(u"06.01.2020") && !slip.contains(u"06.02.2023")) << slip.toStdString();

    // The first employment now ends before January and the second begins after it. Neither covers
    // the month, so he must vanish from the register and the payslips.
    Change(u"UPDATE TBLGIRCIK SET CIKISTAR = '2022-12-30' WHERE CIKISTAR IS NOT NULL"_s);
    for (const QStringList& rows : {RowsOf(RunReport(form)), RowsOf(RunReport(payslips))})
        EXPECT_THAT(rows.filter(u"1001"_s), testing::IsEmpty()) << "he didn't work in January";
}

// The stored totals and the register each list the remissions of the laws in an order of their own.
TEST_F(Register, RemissionOfEachLawIsStoredAndHasColumn) {
    RegisterEmployee paid;
    // Each remission gets a different amount, 1, 2, 3 and so on. Two that were swapped on the way
    // to the table or to a column would therefore show up.
    for (double amount = 1; const Remission& remission : Remissions) paid.pj.*remission.amount = amount++;
    PuanR totals;
    // The global Rows returns records with named fields, unlike the method of the same name in the
    // fixture, which returns texts. Part number 5 marks the record so that it can be found again
    // below.
    for (const TXQuery& month : ::Rows(u"SELECT * FROM SICILAY WHERE SICILNO = '1001'"_s))
        PuantajBilgileriHazirla(totals, month, paid.pj, 5);
    ExecuteSql(PuanKaydiEkle(totals, false, false));
    puantaj_record stored;
    for (const TXQuery& row : ::Rows(u"SELECT * FROM PUAN WHERE AYICI = 5"_s)) {
        ReadPuanTotals(stored, row);
        for (const Remission& remission : Remissions)
            EXPECT_EQ(Amount(row, remission.total), paid.pj.*remission.amount) << remission.name;
    }
    for (const Remission& remission : Remissions) {
        // The stored record is checked twice: above by the name of its column, and here after
        // ReadPuanTotals has turned it back into a payroll record.
        EXPECT_EQ(stored.*remission.amount, paid.pj.*remission.amount) << remission.name;
        // The column is looked up by its text id, because its position differs from that of the
        // law. The assertion keeps the next line from using the end of the list.
        const auto column = std::ranges::find(RegisterColumns(), remission.name, &RegisterColumn::textId);
        ASSERT_NE(column, RegisterColumns().end()) << remission.name;
        EXPECT_EQ(column->value(paid, paid.pj).ToDouble(), paid.pj.*remission.amount) << remission.name;
    }
}

TEST_F(Register, MovedColumnChangesOrderInReport) {
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tSicNo, tAdi, tNetOde});
    form.cblbAlanlar->SetItemIndex(tSicNo);
    // The point -5, -5 lies outside the list. Dropping the selected column there moves it to the
    // end, so the employee number becomes the last field.
    form.cblbAlanlar->OnDragDrop(form.cblbAlanlar, form.cblbAlanlar, -5, -5);
    EXPECT_EQ(RowsOf(RunReport(form)).value(7), u"ŞÜKRÜ D'IŞIK|22.799,28|1001");
}

// Uses the default data of PayrollDesktop with its several employees and companies, unlike
// Register, which creates a company of its own.
class SampleRegister : public testing::Test, protected PayrollDesktop {};

TEST_F(SampleRegister, TemplateWithMonthWorksInAnotherCompany) {
    // Open forms are closed first, since they belong to the previous company. The parameters are
    // read again at the end, when login and workplace both point to the new one.
    const auto workIn = [this](const QString& company) {
        MirMainForm->CloseOpenedForm();
        Company.Database.LogIn(company, true);
        Company->MerkezMi = true;
        Company->SetIsYeri(company);
        MirMainForm->ReadParametersAgain();
    };
    workIn(u"01"_s);
    // A pointer is used because the form is closed when the company changes and another one is
    // opened afterwards.
    auto* form = &Open<TYatay_bordro>(112);
    form->f_yil->SetText(u"2024"_s);
    form->f_ay->SetText(u"12"_s);
    const int number = SaveTemplate(*form, User, u"Aralık farkı"_s);
    workIn(u"02"_s);
    form = &Open<TYatay_bordro>(112);
    form->TaslakIDForRaporCalistir(number);
    // The template keeps month 12, which was entered by hand, but takes on company 02. The same
    // must hold for the restriction that selects the data.
    EXPECT_EQ(form->sirket1->Text() + form->f_ay->Text(), u"0212");
    EXPECT_EQ(form->GetSelectInfoDetail(0), u"'02' AND '02'");
}

TEST_F(SampleRegister, NetsMatchMonthlyPayrollWindow) {
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tSicNo, tNetOde});
    const QStringList rows = RowsOf(RunReport(form));
    const QStringList employees =
        Rows(u"SELECT SICILNO FROM TBLSICILAY WHERE ISYERI = '01' AND YIL = 2025 AND AY = 1 AND AYICI = 0"_s);
    auto& month = Open<TPuanBilForm>(24);
    for (const QString& number : employees) {
        month.SicNo->SetFocus();
        Press("Ctrl+A");
        Type(number);
        // Leaving the field with Tab makes the window show the employee whose number was typed.
        // Only then is the net read.
        Press("Tab");
        EXPECT_THAT(rows, Contains(number + u'|' + month.odenecek->Text()));
    }
    // The total follows right after the last employee, so the register has no row beyond those in
    // the query.
    EXPECT_THAT(rows.value(7 + employees.size()).toStdString(), StartsWith("Toplam|"));
}

TEST_F(SampleRegister, HourColumnsAreFilledWithoutConversionToDays) {
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tSicNo, tNSaat, tTopSaat});
    // The box that converts hours to days must have no effect on columns that show hours, so both
    // runs expect the same row.
    for (const bool asDays : {true, false}) {
        form.saatgun->SetChecked(asDays);
        EXPECT_THAT(RowsOf(RunReport(form)), Contains(u"1002|187,50|225,00"_s));
    }
}

TEST_F(SampleRegister, EachPageOfUsualColumnsNamesEmployee) {
    IRaporBook& book = *RunReport(Open<TYatay_bordro>(140)).RaporBook;
    EXPECT_TRUE(book.PrintLandscape());
    EXPECT_GE(book.PageCount(), 2);
    // The first two columns are repeated as print titles. Without them, the second page would have
    // figures but no employee.
    EXPECT_THAT(book.PrintTitles().toStdString(), testing::HasSubstr("A1:B"));
}

TEST_F(SampleRegister, EachCompanyHasItsOwnBlockUnlessCombined) {
    Company.Database.LogIn(u"01"_s, true);
    Company->MerkezMi = true;
    auto& form = Open<TYatay_bordro>(140);
    Choose(form, {tSicNo, tTopBrut});
    form.sirket2->SetText(u"02"_s);
    form.kisisay->SetChecked(true);
    // The pattern is anchored and includes the separator, so the row "Toplam Kişi Sayısı|" is not
    // taken for a total.
    const auto gross = [](const QStringList& rows) {
        std::vector<double> totals;
        for (const QString& row : rows.filter(QRegularExpression(u"^Toplam\\|"_s)))
            totals.push_back(row.section(u'|', 1).remove(u'.').replace(u',', u'.').toDouble());
        return totals;
    };
    const QStringList apart = RowsOf(RunReport(form));
    const std::vector<double> totals = gross(apart);
    ASSERT_EQ(totals.size(), 2u);
    EXPECT_THAT(apart.last().toStdString(), StartsWith("Toplam Kişi Sayısı|"));

    // Sorted by first name, the employees of the two companies alternate.
    SortBy(form, {{u"Adı"_s}});
    // Sorting applies inside each company. If it went across both, the blocks would break up and
    // the totals would change.
    EXPECT_EQ(gross(RowsOf(RunReport(form))), totals);
    auto& summaries = Open<TBordroZarfi>(142);
    summaries.basimtip->SetItemIndex(int(PayslipFormat::A4));
    summaries.sirket2->SetText(u"02"_s);
    SortBy(summaries, {{u"Adı"_s}});
    EXPECT_EQ(RunReport(summaries).RaporBook->PageCount(), 2);

    form.sirkum->SetChecked(true);
    // Without the company heading, the report begins directly with the column titles.
    form.CBSirKumBaslikYaz->SetChecked(false);
    const QStringList together = RowsOf(RunReport(form));
    EXPECT_THAT(together.first().toStdString(), StartsWith("Sicil No|"));
    EXPECT_THAT(gross(together), ElementsAre(testing::DoubleNear(totals[0] + totals[1], 0.001)));
    EXPECT_THAT(together.last().toStdString(), StartsWith("Toplam|"));

    // Company 02 is set back to December 2024, along with its data. Its month no longer matches
    // that of company 01, so it must be left out of the combined register and named in the status
    // line.
    Change(u"UPDATE TBLSIRKET SET SIMDIKIYIL = 2024, SIMDIKIAY = 12 WHERE ISYERI = '02'"_s);
    for (const QString& table : {u"TBLHESAP"_s, u"TBLSICILAY"_s})
        Change(Sql(u"UPDATE %1 SET YIL = 2024, AY = 12 WHERE ISYERI = '02'", Raw(table)));
    TRaporForm& without = RunReport(form);
    EXPECT_THAT(gross(RowsOf(without)), ElementsAre(testing::DoubleNear(totals[0], 0.001)));
    EXPECT_TRUE(without.RaporStatus->SimpleText().endsWith(u"alınmayan işyeri: 02"));
    for (const auto& [program, format] : {std::pair{141, PayslipFormat::A4}, {142, PayslipFormat::Design}}) {
        auto& envelopes = Open<TBordroZarfi>(program);
        envelopes.basimtip->SetItemIndex(int(format));
        envelopes.sirket2->SetText(u"02"_s);
        // Messages of the previous round are removed, so value(0) is the first one of this run.
        User.Shown.clear();
        User.Box(mrOk);
        // Only the designed summary opens a preview, which has to be closed before the run can
        // end.
        if (format == PayslipFormat::Design) User.Form([](TForm& preview) { preview.Close(); });
        ClickOn(*envelopes.RaporBtn1);
        AwaitReports();
        EXPECT_TRUE(User.Shown.value(0).endsWith(u"alınmayan işyeri: 02")) << program;
    }
}

}  // namespace
