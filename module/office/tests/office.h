#pragma once

#include <QTemporaryDir>

#include "module/office/tests/clerk.h"
#include "module/office/tests/outputs.h"
#include "platform/data/driver.h"

// A new database with its accounting books. Company 01 begins in the month `first`, company 02 and the head office 00
// in the month `others`.
class Office {
public:
    explicit Office(YearMonth first = {2024, 1}, YearMonth others = {2024, 8});
    virtual ~Office();

    // Hires, pays and closes month by month. Every output must agree with program 24, and program 24 with the law.
    void PassYear();

    void SetUpCompany();
    void Hire(const QString& employee, const QString& card, const QString& wage);
    // Pays, declares, books and closes the month. Returns what program 24 showed.
    Payroll FinishMonth();

    // Does a step that changes the database. Derived classes add something of their own to each such step.
    virtual void Do(const Step& step) { User().Do(step); }
    Clerk& User() { return *clerk_; }
    void LogIn(const QString& company);
    void LogOut() { clerk_.reset(); }
    const QString& Company() const { return company_; }

    QString Path(const QString& name) const { return folder_.filePath(name); }
    std::unique_ptr<SqlDriver> Connect(const QString& file) const;

    static inline const QString PayrollFile = u"company.db"_s, BooksFile = u"books.db"_s, BankFile = u"maas.txt"_s;
    static inline const Step BankRun{78, u"ne=0; tamambn"_s}, Voucher{234, u"Bordro=1; TamamBn"_s},
        MonthTransfer{49, u"Tamambn"_s};

protected:
    // Returns what program 24, or 111 for a difference payroll, shows for each employee of the month.
    Payroll Shown(int program, YearMonth month);
    // Returns what it has paid.
    Payroll PayPartOfMonth();
    Payroll PayDifference(YearMonth month);
    // Opens the month again that was finished last and has paid `paid`, so that it can be finished once more.
    void OpenAgain(const Payroll& paid);

    TDataBaseType Dialect = dtMsSQL;

private:
    void EnterMonth(int month);
    void HireFirstEmployees();
    void PayRaiseFor(YearMonth month);
    void PayAdvances();
    void DismissVeteran();
    void ExpectLegalAmounts(YearMonth month, const Payroll& paid);

    void ExpectSheets(int payslips, int list, const QString& options, const Payroll& paid);
    void ExpectBankFile(const Step& run, const Payroll& paid, const QString& figure = u"net"_s);
    void ExpectDeclaration(int program, const QString& options, const Payroll& paid);
    void ExpectBooks(const Step& voucher, const Payroll& paid);

    const QTemporaryDir folder_;
    QString company_;
    std::optional<Clerk> clerk_;
    Payroll earlierParts_;  // what closed parts of the open month have paid
    Payroll closedParts_;   // the same for the month before
    bool isInParts_ = false;
    Payroll booked_;
    Payroll year_;  // all that was paid since January
};
