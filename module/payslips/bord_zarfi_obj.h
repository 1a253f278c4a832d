#pragma once

#include "module/payslips/payslip_figures.h"

class ReportSelection;

// Goes through the chosen employees and months, and hands on each payslip, and each summary when its group has ended.
class TBordZarfiObj {
public:
    using PayslipHandler = std::function<bool(const Payslip&)>;  // false ends the run

    TBordZarfiObj(const PayslipOptions& options, const ReportSelection& selection)
        : options_(options), selection_(selection) {}
    void InternalExecute(const PayslipHandler& handlePayslip);
    const QStringList& SkippedCompanies() const { return skippedCompanies_; }  // companies that were left out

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
