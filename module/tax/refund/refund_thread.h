#pragma once

#include "module/engine/results/month_results.h"
#include "module/tax/refund/refund_ledger.h"
#include "module/tax/tax_report_thread.h"

// An employee whose turn it is in a list of refunds.
struct RefundEmployee {
    const TXQuery& row;  // of SICILAYOTR
    const MonthResults& payroll;
    RefundAccount account;

    QString Number() const { return Text(row, u"SICILNO"); }
    TDateTime Exit() const { return row.FieldByName(u"CIKISTARIHI")->AsDateTime(); }
    bool IsEmployed() const { return Exit() >= payroll.month.FirstDay(); }  // on any day of the month
    bool HasLeft() const { return Exit() <= payroll.month.LastDay(); }      // by its end

    double Refund() const { return payroll.RefundOf(Number(), account.receipts); }  // of the whole year
    puantaj_record Calculate() const { return payroll.OpenPart(Number()); }
    double StampTaxOn(double refund) const;
};

// The lists of the refund for private expenses: a company's heading, a row for each employee, and the totals.
class TRefundThread : public TTaxReportThread {
public:
    // Without a company the list is of all that the user has selected.
    TRefundThread(TRaporForm& form, QString company) : TTaxReportThread(form), company_(std::move(company)) {}

protected:
    virtual void BeginList(const MonthResults& payroll) = 0;  // below the company's heading
    virtual void WriteEmployeeRow(const RefundEmployee& employee) = 0;

    void WriteTitleAt(int col, const QString& title);
    // The columns of number and name, and amounts under those titles.
    static std::vector<ReportColumn> EmployeeColumns(const QStringList& amounts);
    static QString LastYearOf(YearMonth month);  // "01/01/2003-31/12/2003"

    // The two payrolls: they have the whole number of the workplace, and the label of their totals below the names.
    bool isPayroll_ = false;

private:
    void BuildReport() override;
    void WriteCompanyHeading(const MonthResults& payroll);

    const QString company_;
};
