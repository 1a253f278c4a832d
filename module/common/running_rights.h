#pragma once

#include "framework/data/user_rights.h"
#include "module/common/months.h"
#include "platform/runtime/date_time.h"

// The user's rights in the program that runs, whatever the date.

constexpr int RunningProgram = -1;  // as module and as program

inline bool UserMay(UserOperation operation) {
    return CheckUserRight(RunningProgram, RunningProgram, operation, EmptyDate, false, false, {});
}
inline bool UserMayOrIsTold(UserOperation operation) {
    return CheckUserRight(RunningProgram, RunningProgram, operation, EmptyDate, true, false, {});
}

// Whether that month lies in the user's dates. In another company those of his account there count, and without one he
// couldn't log in there, so he writes nothing there from here either, nor where he may only look. An administrator
// comes everywhere.
bool UserMayWorkIn(const CompanyMonth& month);
// Why he may write nothing in the month that the company works in; empty when he may. Runs ask for each company, and
// windows for records that have no date of their own.
QString WhyNoWorkIn(const QString& company);
void DemandWorkIn(const QString& company);
