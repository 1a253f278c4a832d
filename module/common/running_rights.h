#pragma once

#include "framework/data/user_rights.h"
#include "platform/runtime/date_time.h"

// The user's rights in the program that runs, whatever the date.

constexpr int RunningProgram = -1;  // as module and as program

inline bool UserMay(UserOperation operation) {
    return CheckUserRight(RunningProgram, RunningProgram, operation, EmptyDate, false, false, {});
}
inline bool UserMayOrIsTold(UserOperation operation) {
    return CheckUserRight(RunningProgram, RunningProgram, operation, EmptyDate, true, false, {});
}
