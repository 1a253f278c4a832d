#pragma once

#include <QTemporaryDir>

#include "tests/support/payroll_desktop.h"

// The test company as a head office that is registered with SGK. Employee 1001 earns 30,000 and is declared under the
// five-points law.
class DeclaringCompany : public testing::Test, protected PayrollDesktop {
protected:
    enum Item { Wage = 1, Bonus, PaidLeave, Underground, Research, Notional };

    explicit DeclaringCompany(int year = 2023, int month = 3);

    // Adds a copy of employee 1001 who earns 1,000 a day. `month` sets columns of his month in TBLSICILAY.
    void Hire(const QString& number, const QString& month = {}, int days = 30);
    void Pay(const QString& number, Item item, double days, double amount);
    void SetEmployment(const QString& number, const QString& entry, const QString& exit = {},
                       const QString& reason = {});
    void AddUnpaidLeave(const QString& number, const QString& from, const QString& back, int days,
                        const QString& reason);
    void AddCompany();  // adds company 02 with an employee 1001 who earns 40,000
    void CloseMonth();
    void GiveCredentials(const QString& company, QString words);
    static void SetInstallationSetting(const QString& setting, const QString& value);

    QString Path(const QString& name) const { return folder_.filePath(name); }

private:
    QTemporaryDir folder_;
};
