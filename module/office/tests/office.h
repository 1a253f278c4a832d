#pragma once

#include <QTemporaryDir>

#include "module/office/tests/clerk.h"
#include "module/office/tests/outputs.h"
#include "platform/data/driver.h"

// A new database with its books. Company 01 begins in the first month; 02 and the head office 00 open later.
class Office {
public:
    explicit Office(YearMonth first = {2024, 1}, YearMonth others = {2024, 8});
    virtual ~Office();

    // Hires, pays and closes month by month, and holds every output against program 24 and that against the law.
    void PassYear();

    void SetUpCompany();
    void Hire(const QString& employee, const QString& card, const QString& wage);
    // Pays, declares, books and closes the month. Answers with what program 24 showed.
    Payroll FinishMonth();

    // Of what changes the database.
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
    // What program 24, or 111 for a difference, shows of everybody in the month.
    Payroll Shown(int program, YearMonth month);
    // Answers with what it has paid.
    Payroll PayPartOfMonth();
    Payroll PayDifference(YearMonth month);
    // The month that was just finished, and has paid that, is to be finished once more.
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
    Payroll earlierParts_;  // of the month that is open
    Payroll closedParts_;   // of the one before
    bool isInParts_ = false;
    Payroll booked_;
    Payroll year_;  // all that was paid since January
};
