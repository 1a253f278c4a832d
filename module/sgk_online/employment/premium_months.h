#pragma once

#include <optional>

#include "module/engine/days/leave_days.h"
#include "module/engine/results/month_results.h"

// What one who leaves has earned in his last two months.
struct PremiumMonth {
    double days = 0;
    double total = 0;
    double wage = 0;  // the rest of the total is bonus
    MissingDays missing;
};

// A closed month, by its card; none without one.
std::optional<PremiumMonth> ReadClosedPremiumMonth(const EmployeeMonth& month);

// The month with all its parts; none without payroll. The institution's service and its portal differ in what they take
// for the wage.
enum class WageRule { OfService, OfPortal };
std::optional<PremiumMonth> CalculatePremiumMonth(const MonthResults& month, const QString& employee, WageRule rule);
