#pragma once

#include "framework/messaging/workflow/work_flow_tra.h"

enum WfObjProcessCaller { wfCallDefault, wfCallRedelegate, wfCallPathChange };
enum WfBLType { wfBLSystemUpgrade, wfBLRedelegate };

// A waiting step, with the path's settings for its user.
struct WaitingStep {
    TWorkFlowTra Step;
    int MinutesUntilOverdue = 0;
    bool SkipsHolidays = false;
    bool GoesToAdministrator = false;  // when it is overdue
    bool BelongsToAdministrator = false;
};

// Acts on waiting steps from outside the record's own program.
class WFObjProcess {
public:
    WFObjProcess() = delete;

    // Returns the SELECT of the branch's waiting steps: all, those that can be overdue, or those of a path. Of a path,
    // an `approvalNumber` other than 0 selects only the steps of that record.
    static QString GetSQLText(WfObjProcessCaller caller, const QString& path = {}, int approvalNumber = 0);
    static std::vector<WaitingStep> WaitingSteps(WfObjProcessCaller caller, const QString& path = {},
                                                 int approvalNumber = 0);
    static TOperationalBehavior CreateTheOpBehavior(WfObjProcessCaller caller, const WaitingStep& waiting);
    static int GetTheOrderOfPathCreator(int step);  // order of the user with whom the step's chain began
    static int PreviusInckeyno(int step);
    // Whether the session's user is on the path; for a rejection he must not be the first one on it.
    static bool IsCurrentUserInTheWorkPath(const QString& path, TWFProcessType action);

    // Acts in place of the step's user, and sends the mails about it. Returns true when the record is approved.
    static bool ObjProcess(TWFDurum state, const WaitingStep& waiting,
                           std::optional<TOperationalBehavior> behavior = {});
    static void DelegateExpiredWorks();  // stops at the first error and shows it
    static void DelegateBackToCreators(const QString& path);
    // Finds the path on which a record waits, and its first user. A parameter whose value isn't found stays unchanged.
    static bool PrepareUserWorkPath(int approvalNumber, int& firstUser, QString& currentPath);
    // Returns true when the record may stay where it is. Otherwise it goes back to its creator on the new path, unless
    // that is empty.
    static bool CheckAndUpdatePath(const QString& newPath, int approvalNumber, int user, const QString& currentPath);
    // Creates settings for each user from the mail options that older paths had as a whole. Does nothing if there are
    // any settings.
    static void UpgradeSystemForObjProcess();
    // Runs one of the two long jobs while a window asks the user to wait.
    static void DoStartWfBL(WfBLType job);
};
