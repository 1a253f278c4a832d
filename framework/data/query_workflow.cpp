/*
 * Starts an approval for a row that is about to be posted and keeps the approval and the post in
 * one transaction. DoWorkPlaceBeforePost opens the transaction and sets ZelTransac on the query;
 * DoWorkPlaceAfterPost commits only when it finds that flag. The workflow itself is reached
 * through the functions registered in Workflow(), which must be filled before a call, since an
 * empty std::function throws.
 */
#include "framework/data/query_workflow.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

namespace {

bool IsApproved(const TXQuery& query) {
    const QString state = query.FieldByName(u"OnayTipi")->AsString();
    return state.isEmpty() || state.startsWith(u'A');
}

void ChangePolicy(const WorkflowEntries::Policy& change, const QString& table) {
    TXQuery query(nullptr);
    query.DDLStatement = true;
    change(table, query, u"ZDIWFPLC_"_s);
}

}  // namespace

WorkflowEntries& Workflow() {
    static WorkflowEntries entries;
    return entries;
}

void DoWorkPlaceBeforePost(TXQuery& query, const QString& Description, int ModuleNo, int ProgramNo) {
    if (!Session().WorkPlaceVarMi()) return;
    const bool inserts = query.State() == TDataSetState::Insert;
    if (!inserts && (query.State() != TDataSetState::Edit || !IsApproved(query))) return;
    const QString path = CallWorkFlowDll({.userNo = Session().Zelvar_User(),
                                          .moduleNo = ModuleNo,
                                          .programNo = ProgramNo,
                                          .recordState = quint8(query.State()),
                                          .query = &query,
                                          .table = query.TableName,
                                          .flags = {true, false, false}});
    if (path.trimmed().isEmpty()) return;

    // This stands outside the try block, so a transaction that didn't begin isn't rolled back.
    if (!BeginConnTransaction(query.DataBase())) Abort();
    try {
        query.ZelTransac = true;
        TField& number = *query.FieldByName(u"OnayNum");
        const int earlierNumber = inserts ? 0 : std::max(0, int(number.AsInteger()));
        const int step = Workflow().start({path, earlierNumber, ModuleNo, ProgramNo, inserts ? wfOpInsert : wfOpUpdate,
                                           Description, query.TableName});
        // A row approved before keeps its number: with 57 stored, 57 stays, while 0, null or a
        // negative number is replaced by the new step.
        if (earlierNumber == 0) number.SetAsInteger(step);
        query.FieldByName(u"OnayTipi")->SetAsString(inserts ? u"I"_s : u"U"_s);
    } catch (const Exception&) {
        // Cleared so that a later DoWorkPlaceAfterPost doesn't commit a transaction that is
        // already rolled back.
        query.ZelTransac = false;
        RollbackConnTransaction(query.DataBase());
        throw;
    }
}

void DoWorkPlaceAfterPost(TXQuery& query) {
    if (Session().WorkPlaceVarMi() && std::exchange(query.ZelTransac, false)) CommitConnTransaction(query.DataBase());
}

void AddWorkplacePolicy(const QString& TableName) {
    DropWorkplacePolicy(TableName);
    ChangePolicy(Workflow().addPolicy, TableName);
}

void DropWorkplacePolicy(const QString& TableName) { ChangePolicy(Workflow().dropPolicy, TableName); }
