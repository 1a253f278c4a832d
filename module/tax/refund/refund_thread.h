#pragma once

#include "module/engine/results/month_results.h"
#include "module/tax/refund/refund_ledger.h"
#include "module/tax/tax_report_thread.h"

// The data for an employee's row in a list of refunds.
struct RefundEmployee {
    const TXQuery& row;  // of SICILAYOTR
    const MonthResults& payroll;
    RefundAccount account;

    QString Number() const { return Text(row, u"SICILNO"); }
    TDateTime Exit() const { return row.FieldByName(u"CIKISTARIHI")->AsDateTime(); }
    bool IsEmployed() const { return Exit() >= payroll.month.FirstDay(); }  // on any day of the month
    bool HasLeft() const { return Exit() <= payroll.month.LastDay(); }      // has left by the end of the month

    double Refund() const { return payroll.RefundOf(Number(), account.receipts); }  // of the whole year
    puantaj_record Calculate() const { return payroll.OpenPart(Number()); }
    double StampTaxOn(double refund) const;
};

// The lists of the refund for private expenses: a company's heading, a row for each employee, and the totals.
class TRefundThread : public TTaxReportThread {
public:
    // If `company` is empty, the list has all employees that the user has selected, in whatever company.
    TRefundThread(TRaporForm& form, QString company) : TTaxReportThread(form), company_(std::move(company)) {}

protected:
    virtual void BeginList(const MonthResults& payroll) = 0;  // writes the titles below the company's heading
    virtual void WriteEmployeeRow(const RefundEmployee& employee) = 0;

    void WriteTitleAt(int col, const QString& title);
    // Returns columns for the employee's number and name, and an amount column for each title.
    static std::vector<ReportColumn> EmployeeColumns(const QStringList& amounts);
    static QString LastYearOf(YearMonth month);  // "01/01/2003-31/12/2003"

    // Set for the two payrolls. They print the workplace's complete SGK number, and the label of the totals stands
    // below the names.
    bool isPayroll_ = false;

private:
    void BuildReport() override;
    void WriteCompanyHeading(const MonthResults& payroll);

    const QString company_;
};
