#pragma once

#include <QSet>

#include "module/common/employments.h"
#include "module/engine/results/month_results.h"
#include "module/sgk_online/premium/premium_options.h"

// The data of a company and its month that a premium document needs, read once for all employees.
class DeclaredCompany {
public:
    DeclaredCompany(const QString& code, const PremiumOptions& options);

    const CompanyMonth Month;
    const MonthResults Results;
    const TDataSet& Row() const { return row_; }
    const TISYERIData& Workplace() const { return workplace_; }
    bool IsDifference() const { return options_.isDifference; }
    int PartCountOfMonth() const;
    // Whether paid leave counts among the days for which premiums are remitted.
    bool CountsActualLeave() const { return countsActualLeave_; }

    Employments EmploymentsOf(const QString& employee) const { return Employments::Of(Month.Employee(employee)); }
    bool HasUnpaidLeave(const QString& employee) const { return withUnpaidLeave_.contains(employee); }
    // The sum of the employee's difference payrolls whose taxes are declared with this month.
    puantaj_record SumOfChosenDifferences(const QString& employee) const;

private:
    const PremiumOptions& options_;
    TXQuery row_{nullptr};
    TISYERIData workplace_;
    bool countsActualLeave_;
    QSet<QString> withUnpaidLeave_;
};
