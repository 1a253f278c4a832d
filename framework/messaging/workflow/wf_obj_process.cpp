/*
 * Acts on waiting workflow steps without their users: it passes on overdue ones and sends records
 * back when a path changes. WaitingSteps reads the steps, CreateTheOpBehavior decides where a
 * record goes and who gets mail, and ObjProcess carries out the action and sends the mail.
 * ProcessRecords connects the three for both jobs. Further methods answer questions about paths
 * and their users, and UpgradeSystemForObjProcess fills the operator settings from the columns of
 * the paths themselves.
 */
#include "framework/messaging/workflow/wf_obj_process.h"

#include <QScopeGuard>
#include <cmath>
#include <set>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/workflow/approval_mail.h"
#include "platform/runtime/clock.h"

namespace {

constexpr int DelegationFailedText = 202;
constexpr double MinutesPerDay = 24 * 60;

// The outer join keeps steps whose user is no longer on the path. The columns of P are then empty,
// which GetTheOrderOfPathCreator uses to recognize such a user.
constexpr QStringView StepsJoinedWithPath =
    u"TBLWORKFLOWTRA W LEFT OUTER JOIN TBLWORKPATHTRA P ON "
    "(W.SUBE_KODU=P.SUBE_KODU AND W.PATHKODU=P.PATHKODU AND W.KULLANICINO=P.KULLANICINO)";

int NumberOf(const TXQuery& row, QStringView column) { return int(row.FieldByName(column)->AsInteger()); }
QString TextOf(const TXQuery& row, QStringView column) { return row.FieldByName(column)->AsString(); }

// Fills only what the waiting row holds. State, process type, behavior and closing user are set by
// ObjProcess.
TWorkFlowTra ReadStep(const TXQuery& row) {
    TWorkFlowTra step;
    step.PATHKODU = TextOf(row, u"PATHKODU");
    step.ONAYNUMARASI = NumberOf(row, u"ONAYNUMARASI");
    step.MODULNO = NumberOf(row, u"MODULNO");
    step.PROGRAMNO = NumberOf(row, u"PROGRAMNO");
    step.INCKEYNO = NumberOf(row, u"INCKEYNO");
    step.GIRISZAMANI = row.FieldByName(u"GIRISZAMANI")->AsDateTime();
    step.ACIKLAMA = TextOf(row, u"ACIKLAMA");
    step.KULLANICINO = NumberOf(row, u"KULLANICINO");
    step.DBOPTYPE = StrToWFDBOpType(TextOf(row, u"DBOPTYPE"));
    step.ILKACIKLAMA = TextOf(row, u"ILKACIKLAMA");
    step.WFONTABLES = TextOf(row, u"WFONTABLES");
    step.S_YEDEK1 = TextOf(row, u"S_YEDEK1");
    step.S_YEDEK2 = TextOf(row, u"S_YEDEK2");
    return step;
}

// Gives the state to store and the process to report. wfDImzaliOnay is handled like wfDOnaylanmis,
// and a state not listed results in no action.
std::pair<TWFDurum, TWFProcessType> ActionFor(TWFDurum state) {
    switch (state) {
        case wfDOnaylanmis:
        case wfDImzaliOnay: return {wfDOnaylanmis, wfProOnay};
        case wfDRed: return {wfDRed, wfProRed};
        case wfDDelayed: return {wfDDelayed, wfProDelayed};
        case wfPathTreeChanged: return {wfPathTreeChanged, wfProBackAssignment};
        default: return {wfDNone, wfProNone};
    }
}

// Acting on one step also closes the steps of users with the same order, so each record is processed only once.
void ProcessRecords(const std::vector<WaitingStep>& steps, TWFDurum state, WfObjProcessCaller caller) {
    // With steps of the records 5, 5 and 8, the second insert reports a repeat and ObjProcess runs
    // twice. The steps come sorted by INCKEYNO, so the earliest one acts for its record.
    std::set<int> moved;
    for (const WaitingStep& waiting : steps)
        if (moved.insert(waiting.Step.ONAYNUMARASI).second)
            WFObjProcess::ObjProcess(state, waiting, WFObjProcess::CreateTheOpBehavior(caller, waiting));
}

// An approval number of 0 stands for all waiting records of the path.
void SendBackToCreator(const QString& path, int approvalNumber) {
    ProcessRecords(WFObjProcess::WaitingSteps(wfCallPathChange, path, approvalNumber), wfPathTreeChanged,
                   wfCallPathChange);
}

std::set<TDateTime> ReadHolidays() {
    std::set<TDateTime> days;
    // The time of day is cut off because DeadlineOf looks up whole days.
    for (const TXQuery& row : Rows(Sql(u"SELECT TARIH FROM %1", Raw(GetCrossDBTableName(u"ZELVAR"_s, u"TAKVIMTRA"_s)))))
        days.insert(std::floor(row.Field(0)->AsDateTime()));
    return days;
}

TDateTime DeadlineOf(const WaitingStep& waiting, const std::set<TDateTime>& holidays) {
    // TDateTime counts in days, so 720 minutes add 0.5. A step from 100.75 is then due at 101.25;
    // if day 101 is a holiday, the deadline moves to 102.0, the midnight that starts the next day,
    // and further if that is a holiday too. Holidays before the day of the deadline don't extend
    // it.
    TDateTime deadline = waiting.Step.GIRISZAMANI + waiting.MinutesUntilOverdue / MinutesPerDay;
    while (waiting.SkipsHolidays && holidays.contains(std::floor(deadline))) deadline = std::floor(deadline) + 1;
    return deadline;
}

void WriteSettings(int branch, const QString& path, int user, bool mails, TWFMailType type) {
    // Approval and rejection have separate rows, and both get the same settings.
    for (const TWFDurum state : {wfDOnaylanmis, wfDRed}) {
        TOperationalBehavior settings(WFDurumLetter(state));
        settings.MasPathCode = path;
        settings.MasUsercode = user;
        settings.Email = mails;
        settings.EmailType = type;
        settings.InsertForBranch(branch);
    }
}

}  // namespace

// --- Reading steps and paths ---

QString WFObjProcess::GetSQLText(WfObjProcessCaller caller, const QString& path, int approvalNumber) {
    QString select =
        Sql(u"SELECT W.*,W.PATHKODU PATHCODE,W.KULLANICINO USERCODE,P.SIRA THEORDER,P.SURE DELAYTIME,P.TAKVIMEBAKILSIN,"
            "P.OVERDUETIPI ADMINORNEXT,P.C_YEDEK1 ISADMIN FROM %1 WHERE W.DURUMU='B' AND W.SUBE_KODU=%2",
            Raw(StepsJoinedWithPath.toString()), WorkflowBranch());
    // Steps without a time limit can't become overdue. Users who are no longer on the path drop
    // out here as well, since a comparison with their empty columns is not true.
    if (caller == wfCallRedelegate) select += Sql(u" AND P.SURE>0 AND P.SIRA<%1", AdministrativeOrder);
    if (caller == wfCallPathChange) select += Sql(u" AND W.PATHKODU=%1", path);
    if (caller == wfCallPathChange && approvalNumber != 0) select += Sql(u" AND W.ONAYNUMARASI=%1", approvalNumber);
    return select;
}

std::vector<WaitingStep> WFObjProcess::WaitingSteps(WfObjProcessCaller caller, const QString& path,
                                                    int approvalNumber) {
    std::vector<WaitingStep> steps;
    // GetSQLText leaves the sorting open so that it can be added here.
    for (const TXQuery& row : Rows(GetSQLText(caller, path, approvalNumber) + u" ORDER BY W.INCKEYNO"_s))
        steps.push_back({.Step = ReadStep(row),
                         .MinutesUntilOverdue = NumberOf(row, u"DELAYTIME"),
                         .SkipsHolidays = TextOf(row, u"TAKVIMEBAKILSIN") == u"E",
                         .GoesToAdministrator = TextOf(row, u"ADMINORNEXT") == u"Y",
                         .BelongsToAdministrator = TextOf(row, u"ISADMIN") == u"E"});
    return steps;
}

TOperationalBehavior WFObjProcess::CreateTheOpBehavior(WfObjProcessCaller caller, const WaitingStep& waiting) {
    const QString approval = WFDurumLetter(wfDOnaylanmis);
    // The settings for approval are read whatever the caller, because the new behavior is also
    // created with the approval letter.
    const TOperationalBehavior stored(waiting.Step.PATHKODU, approval, waiting.Step.KULLANICINO);
    TOperationalBehavior behavior(approval);
    if (caller == wfCallDefault) return behavior;
    // Only identity, design and the mail switch are taken over. Delegation and mail type depend on
    // the caller and are chosen below.
    behavior.MasPathCode = stored.MasPathCode;
    behavior.MasUsercode = stored.MasUsercode;
    behavior.EmailDesign = stored.EmailDesign;
    behavior.EmailDesignID = stored.EmailDesignID;
    behavior.Email = stored.Email;
    if (caller == wfCallPathChange) {
        behavior.DelegationType = wfDelegateToDefine;
        behavior.DelegatedUser = GetTheOrderOfPathCreator(waiting.Step.INCKEYNO);
        // The record returns to its start, so those who stand before the closing user on the path
        // are told.
        behavior.EmailType = wfmailPreEveryone;
    } else if (waiting.GoesToAdministrator) {
        behavior.DelegationType = wfDelegateToDefine;
        // The same order is the target of the record and the receiver of the mail, because
        // wfmailDefine compares the receiver with the members' order. Mail is switched on even if
        // the user's own settings have it off.
        behavior.DelegatedUser = behavior.EmailReceiver = AdministrativeOrder;
        behavior.Email = true;
        behavior.EmailType = wfmailDefine;
    } else {
        behavior.EmailType = wfmailNext;
    }
    return behavior;
}

// A creator who was removed from the path has no order. A record sent back to nobody would count as approved, so it
// goes to the beginning of the path.
int WFObjProcess::GetTheOrderOfPathCreator(int step) {
    TXQuery row(nullptr);
    // Follows ONCEKIINCKEYNO back to the record's first step. If step 9 names 4 and step 4 names
    // 0, the second round returns the order of the user of step 4.
    while (row.RecSQL(
        Sql(u"SELECT W.ONCEKIINCKEYNO,W.PATHKODU,P.SIRA,P.KULLANICINO FROM %1 WHERE W.INCKEYNO=%2 AND W.SUBE_KODU=%3",
            Raw(StepsJoinedWithPath.toString()), step, WorkflowBranch()))) {
        const int before = NumberOf(row, u"ONCEKIINCKEYNO");
        // A predecessor must have a smaller number than its step. Treating any other value as the
        // start of the chain guarantees that the loop ends.
        if (before == 0 || before >= step)
            return NumberOf(row, u"KULLANICINO") == 0 ? WorkPath(TextOf(row, u"PATHKODU")).FirstOrder().value_or(1)
                                                      : NumberOf(row, u"SIRA");
        step = before;
    }
    // Reached if a step of the chain does not exist in this branch; the record then goes to the
    // first order.
    return 1;
}

int WFObjProcess::PreviusInckeyno(int step) {
    return int(
        ReadNumber(Sql(u"SELECT ONCEKIINCKEYNO FROM TBLWORKFLOWTRA WHERE INCKEYNO=%1 AND %2", step, InBranch())));
}

bool WFObjProcess::IsCurrentUserInTheWorkPath(const QString& path, TWFProcessType action) {
    const std::optional<int> order = WorkPath(path).OrderOf(Session().Zelvar_User());
    // A user who is not on the path may do nothing, and one with order 1 may do everything except
    // reject.
    return order && (action != wfProRed || order != 1);
}

// The waiting step with the highest INCKEYNO determines the path. If none waits, currentPath keeps
// the caller's value, and firstUser stays unchanged for a path without members. The result is true
// in each case.
bool WFObjProcess::PrepareUserWorkPath(int approvalNumber, int& firstUser, QString& currentPath) {
    currentPath =
        ReadText(Sql(u"SELECT PATHKODU FROM TBLWORKFLOWTRA WHERE %1 AND ONAYNUMARASI=%2 AND DURUMU='B' ORDER BY "
                     "INCKEYNO DESC",
                     InBranch(), approvalNumber))
            .value_or(currentPath);
    if (const WorkPath path(currentPath); !path.Members.empty()) firstUser = path.Members.front().user;
    return true;
}

// --- Processing steps and changing paths ---

bool WFObjProcess::ObjProcess(TWFDurum state, const WaitingStep& waiting,
                              std::optional<TOperationalBehavior> behavior) {
    TWorkFlowTra step = waiting.Step;
    std::tie(step.DURUMU, step.WFPROCESSTYPE) = ActionFor(state);
    // Without a given behavior, the settings stored for this user and state apply.
    step.OpBehavior =
        behavior ? *behavior : TOperationalBehavior(step.PATHKODU, WFDurumLetter(state), step.KULLANICINO);
    // Printed before the step is processed, so the attachment shows the record as it stood while
    // waiting. If this gives no path, ApprovalMail tries once more.
    const QString pdf = RecordPdfPath(step);
    const bool isApproved = step.ExecMainProcess(wfProNone);
    // Must be set before the mail, because ApprovalMail leaves this user out and measures the
    // orders of the others against his.
    step.KAPKULLANICINO = step.KULLANICINO;
    if (step.WantsMail())
        ApprovalMail(step, {.process = step.WFPROCESSTYPE,
                            .type = step.OpBehavior->EmailType,
                            .receiver = step.OpBehavior->EmailReceiver,
                            .isCompleted = isApproved,
                            .attachment = pdf,
                            .approval = step.CreateLinksForMail()});
    return isApproved;
}

void WFObjProcess::DelegateExpiredWorks() {
    // The flag belongs to the session and outlives this method, so its former value must return on
    // every way out.
    const QScopeGuard restore([was = Session().AdminMi()] { Session().SetAdminMi(was); });
    Session().SetAdminMi(true);
    try {
        const std::set<TDateTime> holidays = ReadHolidays();
        std::vector<WaitingStep> overdue = WaitingSteps(wfCallRedelegate);
        // The time is taken once, so all steps are measured against the same moment. A step
        // exactly at its deadline is not overdue yet, and steps that belong to an administrator
        // are not passed on.
        std::erase_if(overdue, [&, now = Now()](const WaitingStep& waiting) {
            return waiting.BelongsToAdministrator || now <= DeadlineOf(waiting, holidays);
        });
        ProcessRecords(overdue, wfDDelayed, wfCallRedelegate);
    } catch (const Exception& error) {
        ShowMessageBox(GetTextById(DelegationFailedText, WorkflowTexts) + error.Message(), ErrorMessage);
    }
}

void WFObjProcess::DelegateBackToCreators(const QString& path) { SendBackToCreator(path, 0); }

// True means that the record can go on as it is: either it has no path yet, or the path is the
// same and the same job may continue. Otherwise the record goes back to its creator and the result
// is false.
bool WFObjProcess::CheckAndUpdatePath(const QString& newPath, int approvalNumber, int user,
                                      const QString& currentPath) {
    if (newPath.isEmpty()) return false;
    if (currentPath.isEmpty()) return true;
    const bool isSame = CompareTextDB(newPath, currentPath) == 0;
    if (isSame && IsWorkflowContinueSameJob()) return true;
    // Must come before the update, because the waiting steps are looked up under the current path.
    SendBackToCreator(currentPath, approvalNumber);
    if (!isSame)
        ExecuteSql(
            Sql(u"UPDATE TBLWORKFLOWTRA SET PATHKODU=%1 WHERE PATHKODU=%2 AND %3 AND KULLANICINO=%4 AND "
                "ONAYNUMARASI=%5 AND DURUMU='B'",
                newPath, currentPath, InBranch(), user, approvalNumber));
    return false;
}

void WFObjProcess::UpgradeSystemForObjProcess() {
    // The values are those stored in GONDERIMSEKLI, so AtTheEnd must stay 1.
    enum OldMailKind { AfterEachStep, AtTheEnd };
    // A single row means that the settings have been written, so a further start changes nothing.
    if (HasRow(u"SELECT STATUS FROM TBLWORKPATHOPERATOR"_s)) return;
    TXQuery rows(nullptr);
    // The outer join also delivers paths without users, which still need the settings of their
    // creator.
    rows.RecSQL(
        u"SELECT M.SUBE_KODU,M.PATHKODU,M.GONDERIMSEKLI,M.C_YEDEK1,P.SIRA,P.KULLANICINO,"
        "(SELECT MAX(L.SIRA) FROM TBLWORKPATHTRA L WHERE L.SUBE_KODU=M.SUBE_KODU AND L.PATHKODU=M.PATHKODU) MAXORDER "
        "FROM TBLWORKPATH M LEFT OUTER JOIN TBLWORKPATHTRA P ON (P.SUBE_KODU=M.SUBE_KODU AND P.PATHKODU=M.PATHKODU) "
        "ORDER BY M.SUBE_KODU,M.PATHKODU,P.SIRA"_s);
    // All settings are written or none. A partial result would make the check above take the job
    // for done at the next start.
    ConnTransaction transaction(rows.DataBase());
    std::set<std::pair<int, QString>> paths;
    for (const TXQuery& row : Rows(rows)) {
        const int branch = NumberOf(row, u"SUBE_KODU");
        const QString path = TextOf(row, u"PATHKODU");
        const bool mails = TextOf(row, u"C_YEDEK1") == u"E";
        const bool atTheEnd = NumberOf(row, u"GONDERIMSEKLI") == AtTheEnd;
        // A path comes once for each of its users, but the creator's settings may be written only
        // the first time.
        if (paths.emplace(branch, path).second)
            WriteSettings(branch, path, PathCreator, mails, atTheEnd ? wfmailLast : wfmailEveryone);
        if (NumberOf(row, u"KULLANICINO") == 0) continue;  // a path without users
        // Several users can share the highest order, and all of them count as last.
        const bool isLast = NumberOf(row, u"SIRA") == NumberOf(row, u"MAXORDER");
        // With orders 1, 2 and 3 and mail at the end, only the user of order 3 gets mail, with
        // wfmailLast. With mail after each step all three get it, with wfmailEveryone. If the path
        // has mail off, it is off for all.
        WriteSettings(branch, path, NumberOf(row, u"KULLANICINO"), mails && (!atTheEnd || isLast),
                      mails && atTheEnd && isLast ? wfmailLast : wfmailEveryone);
    }
    transaction.Commit();
}
