#pragma once

#include <gmock/gmock.h>

#include <QDir>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "module/period/tests/transfer_desktop.h"
#include "module/period/within_month.h"
#include "platform/controls/standard.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Company 01 with employee 1001, AYŞE ÇAĞ, who earns 30,000. In January 2023 her tax base is 25,500. After the minimum
// wage's exemption she pays 2,548.98 of 3,825 income tax, and 151.74 of 227.70 stamp tax.
class TaxDesktop : public testing::Test, protected TransferDesktop {
protected:
    explicit TaxDesktop(YearMonth month = {2023, 1}, const QString& prepare = {}, Connections connections = Direct)
        : TransferDesktop(
              [=](SqlDriver& driver) {
                  Small(month.year, month.month)(driver);
                  driver.Execute(u"UPDATE TBLSICIL SET ADI = 'AYŞE', SOYADI = 'ÇAĞ'"_s);
                  if (!prepare.isEmpty()) driver.Execute(prepare);
              },
              connections) {}

    // Adds company 02 with copies of company 01's employees, parameters and stored payroll.
    void AddSecondCompany() {
        for (const QString& table :
             u"TBLSIRKET TBLSIRKETAY TBLKODPRM TBLAYORTASI TBLGLOB TBLGELIR TBLOZGELIR "
             "TBLVERGIIADE TBLHESAP TBLHESAPDET TBLSICIL TBLSICILEK TBLSICILAY "
             "TBLPUANTAJ TBLPUAN TBLKARTX"_s.split(u' '))
            CopyRows(Driver(), table, u"ISYERI"_s, u"'02'"_s, u"ISYERI = '01'"_s);
        Write(u"UPDATE TBLSIRKET SET UNVAN = 'İKİNCİ LTD.' WHERE ISYERI = '02'");
        BeHeadOffice();
    }
    // Closes the month and enters 30 paid days in the new one. The transfer doesn't do that, because the wage code has
    // no item for days of rest.
    void NextMonth() {
        Transfer();
        Change(Sql(u"UPDATE TBLPUANTAJ SET DEGER = 30, TUTAR = 30000 WHERE %1 AND TIP = 1 AND SIRA_NO = 1",
                   CompanyMonth::Current().Condition()));
    }
    void ClosePart() {
        BatchRun run({});
        ClosePartOfMonth(run, RestOfMonth::Nothing);
        ReloadCompanyPeriod();
    }

    // Returns the rows of the report. With a name, the report is also saved as a PDF in the folder FORM_PICTURES, to be
    // looked at.
    static QStringList Report(TOnSorguForm& form, const char* name = nullptr) {
        form.Show();
        if (name) KeepPicture(form, name);
        TRaporForm& report = RunReport(form);
        if (const QString folder = qEnvironmentVariable("FORM_PICTURES"); name && !folder.isEmpty())
            report.RaporBook->Write(QDir(folder).filePath(QString::fromUtf8(name) + u".pdf"_s), IRaporBook::PdfFile);
        return RowsOf(report);
    }
    static void Keep(const QString& file, const char* name) {
        if (const QString folder = qEnvironmentVariable("FORM_PICTURES"); !folder.isEmpty())
            QFile::copy(file, QDir(folder).filePath(QString::fromUtf8(name)));
    }
    static testing::Matcher<QStringList> EqualRows(const QStringList& rows) { return testing::ElementsAreArray(rows); }
};
