#pragma once

#include "framework/data/user_rights.h"
#include "module/common/months.h"
#include "platform/runtime/date_time.h"

// The user's rights in the running program, whatever the date.

constexpr int RunningProgramNumber = -1;  // module and program number that stand for the running program

inline bool UserMay(UserOperation operation) {
    return CheckUserRight(RunningProgramNumber, RunningProgramNumber, operation, EmptyDate, false, false, {});
}
inline bool CheckRightWithMessage(UserOperation operation) {
    return CheckUserRight(RunningProgramNumber, RunningProgramNumber, operation, EmptyDate, true, false, {});
}

// The right that a run or a save needs: one right, or either of two.
struct NeededRight {
    constexpr NeededRight(UserOperation one) : NeededRight(one, one) {}
    constexpr NeededRight(UserOperation one, UserOperation other) : one(one), other(other) {}
    UserOperation one, other;
};
constexpr NeededRight InsertOrEdit{InsertOperation, EditOperation};

// Checks a right by the same rule for all companies. In another company than the session's, the user also needs the
// right there, and the dates of his account there apply. See CheckUserRightInBranch.
bool CheckRightInCompany(const QString& company, int module, int program, UserOperation operation, TDateTime date,
                         QString& refusal);

// Whether the user has the needed right in that month.
bool UserMayWorkIn(const CompanyMonth& month, NeededRight needed);
// An SQL condition on `column`, for the companies in which the user may open that program. Empty when he may open it in
// all companies that the session shows.
QString CompaniesOpenToUser(int program, const QString& column);
// Why the user may not work in the company's current month; empty when he may. Runs check this for each company.
QString WhyUserMayNotWorkIn(const QString& company, NeededRight needed);
void DemandRightToWorkIn(const QString& company, NeededRight needed);
