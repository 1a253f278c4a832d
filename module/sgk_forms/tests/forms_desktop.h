/*
 * Gives tests of the form programs a small database with one registered workplace, helpers that
 * change it, and access to what a form printed or exported. The constructor passes Fill() to
 * TransferDesktop as the step that prepares the data. A test then hires employees, sets their
 * employment, pay and leave, opens a program and calls Print(), which returns the captured pages.
 * Hire() has to come before the other changes to an employee because it replaces his rows.
 * ExportTo() has to come before Print(), and Cells() after it.
 */
#pragma once

#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/basis_class.h"
#include "module/period/tests/transfer_desktop.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "platform/controls/standard.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/printed_forms.h"
#include "tests/support/report_user.h"

// A workplace that is registered with SGK. Its employee 1001, ALİ VELİ, earns 30,000 for 30 days.
class FormsDesktop : public testing::Test, protected TransferDesktop {
protected:
    enum Item { Wage = 1, Bonus, PaidLeave, Underground, Hours };

    explicit FormsDesktop(int year = 2024, int month = 3)
        : TransferDesktop([=](SqlDriver& driver) { Fill(driver, year, month); }) {}

    // Adds a copy of employee 1001 without payroll lines. `card` sets columns of his card.
    void Hire(const QString& number, const QString& card = {}) {
        for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLGIRCIK"_s}) {
            // Deleting first allows hiring the same number again. Payroll lines are not deleted,
            // so those of an earlier Pay() would remain.
            Change(Sql(u"DELETE FROM %1 WHERE ISYERI = '01' AND SICILNO = %2", Raw(table), number));
            // Copies 1001 as he is now, so changes made to him earlier in the test carry over.
            CopyRows(Driver(), table, u"SICILNO"_s, Sql(u"%1", number), u"ISYERI = '01' AND SICILNO = '1001'"_s);
        }
        // The number becomes the surname, which is why tests look for names such as "ALİ 1002".
        Set(u"TBLSICIL", number, Sql(u"SOYADI = %1", number) + (card.isEmpty() ? card : u", "_s + card));
        // Otherwise the copy would keep the ILKSICILNO of employee 1001.
        for (const QStringView table : {u"TBLSICIL ", u"TBLGIRCIK"}) Set(table, number, u"ILKSICILNO = SICILNO"_s);
    }
    void Set(QStringView table, const QString& number, const QString& columns) {
        Change(
            Sql(u"UPDATE %1 SET %2 WHERE ISYERI = '01' AND SICILNO = %3", Raw(table.toString()), Raw(columns), number));
    }
    // Replaces the item's line in the company's current month, so a test can call it again with
    // other days. Zero days still leave a line.
    void Pay(const QString& number, Item item, double days, double amount) {
        Change(
            Sql(u"DELETE FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = %1 AND SIRA_NO = %2 AND %5; "
                "INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) SELECT '01', %1, "
                "SIMDIKIYIL, SIMDIKIAY, 0, 1, %2, %3, %4 FROM TBLSIRKET WHERE ISYERI = '01'",
                number, int(item), days, amount, CompanyMonth::Current().Condition()));
    }
    // An empty `exit` is stored as NULL, which means still employed. This overwrites all of the
    // employee's rows in TBLGIRCIK, so a test that needs an earlier employment inserts it
    // afterwards.
    void SetEmployment(const QString& number, const QString& entry, const QString& exit = {},
                       const QString& reason = {}) {
        const QString dates = Sql(u"GIRISTAR = %1, CIKISTAR = NULLIF(%2, ''), AYRILIS_KODU = %3", entry, exit, reason);
        for (const QStringView table : {u"TBLSICIL ", u"TBLGIRCIK"}) Set(table, number, dates);
    }
    // `back` is the first day after the leave: from 4 March to 7 March is 3 days. `days` is stored
    // as given, so it has to agree with the dates.
    void AddUnpaidLeave(const QString& number, const QString& from, const QString& back, int days,
                        const QString& reason) {
        Change(
            Sql(u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) "
                "VALUES ('01', %1, %2, %3, %4, 'E', %5)",
                number, from, back, days, reason));
    }
    // `columns` and `values` go into the statement as they are, so they need the same order and
    // the values must be valid SQL.
    void AddCard(const QString& number, YearMonth month, const QString& columns, const QString& values,
                 const QString& company = u"01"_s) {
        Change(Sql(u"INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, %1) VALUES (%2, %3, %4, %5, %6)", Raw(columns),
                   company, number, month.year, month.month, Raw(values)));
    }
    // Adds company 02, a copy of 01 in which employee 1001 earns 40,000.
    void AddCompany() {
        // Leave and ledger cards are not in this list, so tests add them for company 02
        // themselves. Employees hired before this call are copied too, those hired later are only
        // in 01.
        for (const QString& table :
             u"TBLSIRKET TBLKODPRM TBLGLOB TBLGELIR TBLHESAP TBLHESAPDET TBLSICIL TBLSICILEK "
             "TBLSICILAY TBLGIRCIK TBLPUANTAJ"_s.split(u' ')) {
            Change(Sql(u"DELETE FROM %1 WHERE ISYERI = '02'", Raw(table)));
            CopyRows(Driver(), table, u"ISYERI"_s, u"'02'"_s, u"ISYERI = '01'"_s);
        }
        Write(
            u"UPDATE TBLSIRKET SET UNVAN = 'İKİNCİ A.Ş.', SSK_DOSYANO = '7654321' WHERE ISYERI = '02'; "
            "UPDATE TBLPUANTAJ SET TUTAR = 40000 WHERE ISYERI = '02' AND SICILNO = '1001'");
    }
    // The form needs a `sirket2` field, the end of its range of companies. AddCompany() has to be
    // called separately.
    template <class Form>
    Form& OpenForBothCompanies(int program) {
        BeHeadOffice();
        Form& form = Open<Form>(program);
        form.sirket2->SetText(u"02"_s);
        return form;
    }
    void UseDatabaseVersion2() { Company->OnayliVer().SetMajor(2); }

    // The result refers to Printed.Pages itself, so a later Print() also changes what an earlier
    // result shows.
    const std::vector<PrintedForms::SentPage>& Print(TOnSorguForm& form, const char* picture = nullptr) {
        ClickOn(*form.RaporBtn1);
        Settle();
        if (picture) Printed.Keep(picture);
        return Printed.Pages;
    }
    static void ExpectValues(const PrintedForms::SentPage& page,
                             std::initializer_list<std::pair<const char*, const char*>> values) {
        // Trimmed because amounts are padded on the left.
        for (const auto& [name, value] : values) EXPECT_EQ(page[name].trimmed().toStdString(), value) << name;
    }
    static QString TextInBoxes(const PrintedForms::SentPage& page, const std::string& name, int count) {
        QString text;
        // An empty box counts as a space, so the characters after it keep their positions.
        for (int i = 1; i <= count; ++i) text += page[(name + std::to_string(i)).c_str()].leftJustified(1);
        return text;
    }

    QString Path(const QString& name) const {
        // Files go to the folder named by FORM_PICTURES if it is set. Otherwise they go to a
        // temporary folder that disappears with the fixture.
        return QDir(qEnvironmentVariable("FORM_PICTURES", folder_.path())).filePath(name);
    }
    void ExportTo(TOnSorguForm& form, const QString& name) {
        form.ExcelDosya->SetText(exported_ = Path(name + u".xlsx"_s));
    }
    // Returns cells of the exported spreadsheet, given as row and column from 1.
    QStringList Cells(std::initializer_list<std::pair<int, int>> cells) const {
        Workbook book;
        ReadWorkbook(exported_, book);
        QStringList texts;
        // The workbook counts rows and columns from 0.
        for (const auto& [row, column] : cells) texts += book.Sheet(0).Value({row - 1, column - 1}).AsText().trimmed();
        return texts;
    }

    PrintedForms Printed;

private:
    static void Fill(SqlDriver& driver, int year, int month) {
        Small(year, month)(driver);
        // For these years the parameter rows of January 2023 are moved to the requested month, and
        // the TBLGELIR rows of 2023 to its year.
        if (year < 2021)
            driver.Execute(
                Sql(u"UPDATE TBLGLOB SET YIL = %1, AY = %2 WHERE YIL = 2023 AND AY = 1; "
                    "UPDATE TBLGELIR SET YIL = %1 WHERE YIL = 2023",
                    year, month));
        driver.Execute(
            u"UPDATE TBLSIRKET SET SSK_SEKTOR = '2', SSK_MESLEK = '4711', SSK_SUBE = '0102', SSK_DOSYANO = '1234567', "
            "SSK_IL = '034', SSK_ILCE = '16', SSK_NO = '89', V_HESAPNO = '6340000019', BOLGE_SSK = '1471100123434', "
            "CADDE = 'ANA CADDE', SOKAK = 'ARA SOKAK', KAPINO = '5', ILCE = 'KARTAL', IL = 'İSTANBUL', POSTAKODU = "
            "'34870', "
            "UNVAN = 'DENEME GIDA VE İHTİYAÇ MADDELERİ SANAYİ VE TİCARET A.Ş.'; "
            "UPDATE TBLSICIL SET ADI = 'ALİ', SOYADI = 'VELİ', SSK_NO = '  3401234567890', GIRISTAR = '2005-09-01', "
            "UYRUGU = 'T.C.', BABAADI = 'HASAN', DOG_YERI = 'BURSA', NUFUS_MAH = 'ÇEKİRGE', NUFUS_KOY = 'MERKEZ', "
            "GOREVI = 'FIRINCI', ADRES = 'CUMHURİYET MAHALLESİ ÇINAR CADDESİ NO 12 DAİRE 5 KARTAL İSTANBUL'; "
            "UPDATE TBLGIRCIK SET GIRISTAR = '2005-09-01'"_s);
        for (const QStringView item :
             std::initializer_list<QStringView>{u"2, 'B', 'H', 'H', 'H'", u"3, 'G', 'I', 'H', 'E'",
                                                u"4, 'G', 'N', 'E', 'E'", u"5, 'S', 'N', 'H', 'E'"}) {
            CopyRows(driver, u"TBLHESAPDET"_s, u"SIRA_NO,CARPAN,SSK_GUN,MADEN,UCRETEDAHIL"_s, item.toString(),
                     u"SIRA_NO = 1"_s);
            // Takes the number from the first character, so it only works for one digit.
            driver.Execute(
                Sql(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (1, %1, 'KALEM')", item.left(1).toInt()));
        }
    }

    QTemporaryDir folder_;
    QString exported_;
};
