#pragma once

#include "module/common/months.h"

// The employment that had begun by that day, from the history: who has come back since has another one on his card. Its
// end counts only up to there.
struct EmploymentDates {
    TDateTime entry = 0, exit = 0;
};
EmploymentDates EmploymentUntil(const EmployeeMonth& employee, TDateTime day);
// Which one the month pays: that of the card, unless the month is opened again and he has come back since.
EmploymentDates EmploymentOf(const EmployeeMonth& month, const TDataSet& card);
// Whether he leaves in the month and doesn't come back in it.
bool LeavesIn(const EmployeeMonth& month);
