#pragma once

#include <QSet>

#include "module/common/employments.h"
#include "module/engine/results/month_results.h"
#include "module/sgk_online/premium/premium_options.h"

// What the premium document needs of a company in its month, read once for all its employees.
class DeclaredCompany {
public:
    DeclaredCompany(const QString& code, const PremiumOptions& options);

    const CompanyMonth Month;
    const MonthResults Results;
    const TDataSet& Row() const { return row_; }
    const TISYERIData& Workplace() const { return workplace_; }
    bool IsDifference() const { return options_.isDifference; }
    int PartCountOfMonth() const;
    // Paid leave counts among the days of a remission.
    bool CountsActualLeave() const { return countsActualLeave_; }

    Employments EmploymentsOf(const QString& employee) const { return Employments::Of(Month.Employee(employee)); }
    bool HasUnpaidLeave(const QString& employee) const { return withUnpaidLeave_.contains(employee); }
    // Whose taxes are declared with the month.
    puantaj_record SumOfChosenDifferences(const QString& employee) const;

private:
    const PremiumOptions& options_;
    TXQuery row_{nullptr};
    TISYERIData workplace_;
    bool countsActualLeave_;
    QSet<QString> withUnpaidLeave_;
};
