#pragma once

#include "module/payslips/payslip_figures.h"

class ReportSelection;

// Creates the payslips of the selected employees and months, and the summaries of their groups. Each one is passed to a
// handler as soon as it is complete.
class TBordZarfiObj {
public:
    using PayslipHandler = std::function<bool(const Payslip&)>;  // false ends the run

    TBordZarfiObj(const PayslipOptions& options, const ReportSelection& selection)
        : options_(options), selection_(selection) {}
    void InternalExecute(const PayslipHandler& handlePayslip);
    const QStringList& SkippedCompanies() const { return skippedCompanies_; }  // they are in another month

private:
    bool RunMonth(YearMonth month, const PayslipHandler& handlePayslip);
    PayslipFigures::Support SupportSharing() const;
    std::vector<int> GroupingFields() const;
    Payslip NewSummary(const Payslip& first, const TDataSet& row) const;
    Payslip::GroupField FieldOf(int field, const TDataSet& row, const CompanyMonth& month) const;

    const PayslipOptions& options_;
    const ReportSelection& selection_;
    QStringList skippedCompanies_;
};
