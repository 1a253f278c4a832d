#pragma once

#include <optional>

#include "module/engine/days/leave_days.h"
#include "module/engine/results/month_results.h"

// Premium days and earnings of one month. An exit is declared with those of the employee's last two months.
struct PremiumMonth {
    double days = 0;
    double total = 0;
    double wage = 0;  // the rest of `total` is bonus
    MissingDays missing;
};

// Reads a closed month from the employee's ledger card; returns nothing if there is no card for it.
std::optional<PremiumMonth> ReadClosedPremiumMonth(const EmployeeMonth& month);

// Returns the kind of SGK document for the month. If the month has none, returns the kind on the employee's card.
QString DocumentKindOf(const EmployeeMonth& month);

// Calculates the current month with all its parts; returns nothing for an employee without payroll in it. SGK's service
// and its portal count different amounts as wage.
enum class WageRule { OfService, OfPortal };
std::optional<PremiumMonth> CalculatePremiumMonth(const MonthResults& month, const QString& employee, WageRule rule);
