#include "module/shell/save_transaction.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "module/shell/moved_period.h"

namespace {

// A query whose own statement fails has done so itself.
void Undo(TXQuery& query) {
    if (std::exchange(query.ZelTransac, false)) RollbackConnTransaction(query.DataBase());
}

}  // namespace

void BeginSave(TXQuery& query, const std::function<void()>& before) {
    query.ZelTransac = BeginConnTransaction(query.DataBase());
    try {
        if (before) before();
    } catch (...) {
        Undo(query);
        throw;
    }
}

void CompleteSave(TXQuery& query, const std::function<void()>& after, const std::function<void()>& undone) {
    if (!query.ZelTransac) return;
    try {
        // After the write, which has waited for a transfer that was under way.
        DemandUnmovedPeriod();
        if (after) after();
        CommitConnTransaction(query.DataBase());
        query.ZelTransac = false;
    } catch (const Exception& error) {
        Undo(query);
        if (undone) undone();
        if (!dynamic_cast<const EAbort*>(&error)) ShowMessageBox(error.Message(), InformationMessage);
        Abort();
    } catch (...) {
        Undo(query);
        throw;
    }
}
