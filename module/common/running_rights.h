#pragma once

#include "framework/data/user_rights.h"
#include "module/common/months.h"
#include "platform/runtime/date_time.h"

// The user's rights in the program that runs, whatever the date.

constexpr int RunningProgramNumber = -1;  // as module and as program

inline bool UserMay(UserOperation operation) {
    return CheckUserRight(RunningProgramNumber, RunningProgramNumber, operation, EmptyDate, false, false, {});
}
inline bool CheckRightWithMessage(UserOperation operation) {
    return CheckUserRight(RunningProgramNumber, RunningProgramNumber, operation, EmptyDate, true, false, {});
}

// What a run or a save needs: one right, or either of two.
struct NeededRight {
    constexpr NeededRight(UserOperation one) : NeededRight(one, one) {}
    constexpr NeededRight(UserOperation one, UserOperation other) : one(one), other(other) {}
    UserOperation one, other;
};
constexpr NeededRight InsertOrEdit{InsertOperation, EditOperation};

// By the one rule for all companies: in another one he needs the right there as well, with the dates of his account
// there. See CheckUserRightInBranch.
bool CheckRightInCompany(const QString& company, int module, int program, UserOperation operation, TDateTime date,
                         QString& refusal);

// Whether the user may do that in the month.
bool UserMayWorkIn(const CompanyMonth& month, NeededRight needed);
// The companies in which he may open that program, as a condition on their column; empty for all that the session sees.
QString CompaniesOpenToUser(int program, const QString& column);
// Why he may not in the month that the company works in; empty when he may. Runs ask for each company.
QString WhyUserMayNotWorkIn(const QString& company, NeededRight needed);
void DemandRightToWorkIn(const QString& company, NeededRight needed);
