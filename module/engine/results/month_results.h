#pragma once

#include <QHash>
#include <map>
#include <optional>

#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/engine/results/report_routines.h"

// Adds up an employee's rows of PUAN or FPUAN, in whole cents.
puantaj_record SumOfTotals(const RowsOf& totals);

// The results of a month's normal or difference payroll, for programs that print, pay, book or declare it. Use it only
// in the thread that created it.
class MonthResults {
public:
    explicit MonthResults(const QString& company) : MonthResults(CompanyMonth::Current(company)) {}
    explicit MonthResults(const CompanyMonth& of, bool isDifference = false);

    const CompanyMonth month;
    const TBordroGlobalQueries queries;
    const TDataSet& Row() const { return queries.xqPerGenel(); }
    // The month's legal parameters. A difference that is paid in a later year is taxed by the brackets of the year in
    // which it is paid.
    PayrollParameters Parameters() const;
    // Whether this is a merged difference payroll, so that its employees' carried tax values already include it.
    bool IsMerged() const { return isDifference_ && isStored_; }

    // The month without its closed parts. For a closed month or a merged difference, these are the stored results.
    // Refuses an employee whose difference lines have changed since the merge. All values are 0 for an employee without
    // lines.
    puantaj_record OpenPart(const QString& employee, Brut2NetInputs* inputs = nullptr) const;
    // The sum of the month's closed parts, in whole cents. In a difference payroll these are the differences that were
    // settled in earlier months.
    puantaj_record ClosedParts(const QString& employee) const;
    puantaj_record Of(const QString& employee) const;  // closed parts and open part together
    // The open part calculated from its current lines, also when they have changed since the merge. For the window in
    // which the lines are entered.
    puantaj_record OpenPartAsEntered(const QString& employee) const;
    // Always calculates the open part anew, while OpenPartAsEntered may return stored results.
    puantaj_record OpenPartCalculatedAgain(const QString& employee) const {
        return Calculate(employee, nullptr, false);
    }

    // Sets the year's tax refund, which an employee who leaves gets with his last wage.
    void AddRefundAtExit(const QString& employee, puantaj_record& pj) const;
    double RefundOf(const QString& employee, const RefundReceipts& receipts) const;
    // The income tax on `base` by the company's method, when `priorBase` has already been taxed in the year. No
    // exemption is subtracted.
    double TaxOn(double priorBase, double base) const;

private:
    puantaj_record Calculate(const QString& employee, Brut2NetInputs* inputs, bool isAsStored) const;

    const bool isDifference_;
    const CompanyMonth paidIn_;
    const bool isStored_;
    const Raw totals_;  // table PUAN or FPUAN
    std::optional<TBordroGlobalQueries> ofPayment_;
    mutable std::optional<QStringList> changed_;  // employees with lines changed since the merge
};

// Creates and keeps the results of each company that a report's employees belong to. The payroll must not change while
// this object exists.
template <std::derived_from<MonthResults> Results>
class ResultsByCompany {
public:
    ResultsByCompany() = default;
    explicit ResultsByCompany(TXQuery& employees) : unchanged_(employees) {}  // the caller steps through these rows

    Results& Of(const QString& company) { return companies_.try_emplace(company, company).first->second; }
    Results& Of(const TDataSet& row) { return Of(Text(row, u"ISYERI")); }

private:
    UnchangedPayroll unchanged_;
    std::map<QString, Results> companies_;
};
using ResultsOfCompanies = ResultsByCompany<MonthResults>;
