#pragma once

#include "framework/foundation/custom_prm.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "tests/support/payroll_desktop.h"

// The sample company in January 2025, or another test company, with helpers for tests of the month transfer.
class TransferDesktop : public PayrollDesktop {
public:
    using PayrollDesktop::PayrollDesktop;

    static auto Small(int year, int month) {
        return [=](SqlDriver& driver) {
            CreateTestCompany(driver, year, month);
            driver.Execute(u"UPDATE TBLSIRKET SET IZINYIL = SIMDIKIYIL, IZINAY = SIMDIKIAY"_s);
        };
    }

    void Transfer(NewLines lines = NewLines::ThirtyDays) {
        BatchRun run(MonthTransferJob());
        ASSERT_TRUE(SirketDevret(run, CompanyMonth::Current(u"01"_s), lines, GirisCikisAyri()));
        ReloadCompanyPeriod();
    }
    void BackTo(YearMonth month) {
        Change(
            Sql(u"UPDATE TBLSIRKET SET SIMDIKIYIL = %1, SIMDIKIAY = %2, IZINYIL = %1, IZINAY = %2 WHERE ISYERI = '01'",
                month.year, month.month));
        ReloadCompanyPeriod();
    }
    void TurnOn(const QString& setting, const QString& value = {}) {
        Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, setting, value);
    }
    void BeHeadOffice() {
        Company->MerkezMi = true;
        Company->ZelSessionAyarla(true);
    }

    // The rows of a SELECT in one line, separated by blanks.
    QString Read(QStringView select) { return Rows(select.toString()).join(u' '); }
    void Write(QStringView statement) { Change(statement.toString()); }

    // All rows of the company in the tables that a transfer may change.
    QStringList Everything(const QString& company = u"01"_s) {
        QStringList all;
        for (const QString& table :
             u"TBLSIRKET TBLSIRKETAY TBLSICIL TBLSICILAY TBLPUANTAJ TBLPUAN TBLKARTX TBLSICILGECMIS TBLK5510M80SARKAN "
             "TBLHESAP TBLHESAPDET UCRETSKALA HESAPCALSURE TBLGLOB HARCIRAH TBLGELIR TBLOZGELIR TBLVERGIIADE AYCALGUN "
             "TBLGUNDEVAM TBLSICIZIN TBLKIDEMPUA"_s.split(u' '))
            for (const QString& row : Rows(Sql(u"SELECT * FROM %1 WHERE ISYERI = %2", Raw(table), company)))
                all.append(table + u' ' + row);
        all.sort();
        return all;
    }
    // Returns an empty text when both lists are the same.
    static QString FirstDifference(const QStringList& a, const QStringList& b) {
        const auto [x, y] = std::ranges::mismatch(a, b);
        if (x == a.end() && y == b.end()) return {};
        return (x == a.end() ? QString() : *x) + u'\n' + (y == b.end() ? QString() : *y);
    }
};
