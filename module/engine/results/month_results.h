#pragma once

#include <QHash>
#include <map>
#include <optional>

#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/engine/results/report_routines.h"

// Of an employee's rows of PUAN or FPUAN, in whole cents.
puantaj_record SumOfTotals(const RowsOf& totals);

// What a month or a difference payroll came to, for whoever prints, pays, books or declares it. For the thread that
// made it.
class MonthResults {
public:
    explicit MonthResults(const QString& company) : MonthResults(CompanyMonth::Current(company)) {}
    explicit MonthResults(const CompanyMonth& of, bool isDifference = false);

    const CompanyMonth month;
    const TBordroGlobalQueries queries;
    const TDataSet& Row() const { return queries.xqPerGenel(); }
    // The law of the month; a difference is taxed when it is paid.
    PayrollParameters Parameters() const;
    // Of a difference: what its employees have carried into their month holds it already.
    bool IsMerged() const { return isDifference_ && isStored_; }

    // Without the closed parts. A closed month and a merged difference are as they were then, and one who has got other
    // lines since the merge is refused. All zero for an employee without lines.
    puantaj_record OpenPart(const QString& employee, Brut2NetInputs* inputs = nullptr) const;
    // In whole cents. Of a difference, those that were settled in earlier months.
    puantaj_record ClosedParts(const QString& employee) const;
    puantaj_record Of(const QString& employee) const;  // both
    // The open part by its lines, whether they are merged yet or not: for the window that they are entered in.
    puantaj_record OpenPartAsEntered(const QString& employee) const;

    // A leaver gets the year's refund of tax with his last wage.
    void AddRefundAtExit(const QString& employee, puantaj_record& pj) const;
    double RefundOf(const QString& employee, const RefundReceipts& receipts) const;
    // By the brackets of the year and the company's method, before any exemption.
    double TaxOn(double priorBase, double base) const;

private:
    puantaj_record Calculate(const QString& employee, Brut2NetInputs* inputs, bool isAsStored) const;

    const bool isDifference_;
    const CompanyMonth paidIn_;
    const bool isStored_;
    const Raw totals_;  // the table
    std::optional<TBordroGlobalQueries> ofPayment_;
    mutable std::optional<QStringList> changed_;  // since the merge
};

// The companies of a report's employees. Nothing may change the payroll while it lives.
template <std::derived_from<MonthResults> Results>
class ResultsByCompany {
public:
    ResultsByCompany() = default;
    explicit ResultsByCompany(TXQuery& employees) : unchanged_(employees) {}  // goes through these rows

    Results& Of(const QString& company) { return companies_.try_emplace(company, company).first->second; }
    Results& Of(const TDataSet& row) { return Of(Text(row, u"ISYERI")); }

private:
    UnchangedPayroll unchanged_;
    std::map<QString, Results> companies_;
};
using ResultsOfCompanies = ResultsByCompany<MonthResults>;
