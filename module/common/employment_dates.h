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
// The same for a statement over cards, by the name that they have there: whether one that the card doesn't tell of any
// more had begun by `last` and goes on to `first` at least.
Raw HadEmployment(const QString& cards, TDateTime first, TDateTime last);
Raw HadEmployment(const QString& cards, const Raw& first, const Raw& last);  // days as they stand in SQL
// Whether he leaves in the month and doesn't come back in it.
bool LeavesIn(const EmployeeMonth& month);
