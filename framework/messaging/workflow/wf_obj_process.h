#pragma once

#include "framework/messaging/workflow/work_flow_tra.h"

enum WfObjProcessCaller { wfCallDefault, wfCallRedelegate, wfCallPathChange };
enum WfBLType { wfBLSystemUpgrade, wfBLRedelegate };

// A step that waits, with what the path says of its user.
struct WaitingStep {
    TWorkFlowTra Step;
    int MinutesUntilOverdue = 0;
    bool SkipsHolidays = false;
    bool GoesToAdministrator = false;  // when it is overdue
    bool BelongsToAdministrator = false;
};

// What is done to waiting steps from outside a record's own program.
class WFObjProcess {
public:
    WFObjProcess() = delete;

    // Those of the branch: all, those that can be overdue, or those of a path and, unless it is 0, of one record.
    static QString GetSQLText(WfObjProcessCaller caller, const QString& path = {}, int approvalNumber = 0);
    static std::vector<WaitingStep> WaitingSteps(WfObjProcessCaller caller, const QString& path = {},
                                                 int approvalNumber = 0);
    static TOperationalBehavior CreateTheOpBehavior(WfObjProcessCaller caller, const WaitingStep& waiting);
    static int GetTheOrderOfPathCreator(int step);  // of the user with whom its chain began
    static int PreviusInckeyno(int step);
    // For a rejection he must have somebody before him.
    static bool IsCurrentUserInTheWorkPath(const QString& path, TWFProcessType action);

    // Acts as if the step's user had, and mails those who shall know. True when the record is approved.
    static bool ObjProcess(TWFDurum state, const WaitingStep& waiting,
                           std::optional<TOperationalBehavior> behavior = {});
    static void DelegateExpiredWorks();  // shows the first error, and ends there
    static void DelegateBackToCreators(const QString& path);
    // The path on which a record waits, and its first user. What isn't found stays as it is.
    static bool PrepareUserWorkPath(int approvalNumber, int& firstUser, QString& currentPath);
    // True when the record may stay where it is; otherwise it goes back to its creator, on the new path.
    static bool CheckAndUpdatePath(const QString& newPath, int approvalNumber, int user, const QString& currentPath);
    // Makes settings for each user of the mail options that older paths had as a whole, unless there are some.
    static void UpgradeSystemForObjProcess();
    // One of the two long jobs, in a window that asks for patience.
    static void DoStartWfBL(WfBLType job);
};
