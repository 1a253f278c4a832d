/*
 * Spans one transaction over a query's post or delete and the statements around it. BeginSave
 * opens it and checks the period, the query's own statement runs, and CompleteSave commits, or
 * rolls back and aborts. ZelTransac links these steps: while it is true, a transaction still has
 * to be ended.
 */
#include "module/shell/save_transaction.h"

#include <QScopedValueRollback>

#include "framework/data/conn_transactions.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "module/shell/moved_period.h"

namespace {

// Rolls the transaction back, unless the query did so itself when its own statement failed.
void Undo(TXQuery& query) {
    // The flag is cleared along with the test, so a second call does nothing.
    if (std::exchange(query.ZelTransac, false)) RollbackConnTransaction(query.DataBase());
}

void Commit(TXQuery& query) {
    // If the commit throws, the flag is still true and Undo can roll back.
    CommitConnTransaction(query.DataBase());
    query.ZelTransac = false;
}

// A query gets its input back only when its own post ends with an exception. So each companion posts the next one, and
// the last one commits, before its own post has ended.
void PostCompanions(std::span<TXQuery* const> companions, const std::function<void()>& commit) {
    if (companions.empty()) return commit();
    TXQuery& query = *companions.front();
    bool isDone = false;
    const auto goOn = [&] {
        isDone = true;
        PostCompanions(companions.subspan(1), commit);
    };
    {
        // The companion's wrapped handlers see the flag and don't begin a transaction of their
        // own.
        const QScopedValueRollback inTransaction(query.ZelTransac, true);
        const QScopedValueRollback ownEvent(query.AfterPost);
        // With companions A and B, A's AfterPost posts B, and B's AfterPost commits. A failed
        // commit thus ends both posts with an exception.
        query.AfterPost = [&, own = query.AfterPost](TObject* sender) {
            own(sender);
            goOn();
        };
        query.Post();
    }
    if (!isDone) goOn();  // the query had nothing to store
}

void FinishSave(TXQuery& query, const std::function<void()>& rest, const std::function<void()>& afterRollback) {
    if (!query.ZelTransac) return;
    try {
        rest();
    } catch (const Exception& error) {
        // The rollback precedes the message box, so the transaction isn't held open while the user
        // reads.
        Undo(query);
        if (afterRollback) afterRollback();
        if (!dynamic_cast<const EAbort*>(&error)) ShowMessageBox(error.Message(), InformationMessage);
        Abort();
    } catch (...) {
        Undo(query);
        throw;
    }
}

}  // namespace

void BeginSave(TXQuery& query, const std::function<void()>& before) {
    // If this returns false, neither CompleteSave nor Undo will end a transaction.
    query.ZelTransac = BeginConnTransaction(query.DataBase());
    try {
        DemandUnmovedPeriod();
        if (before) before();
    } catch (...) {
        Undo(query);
        throw;
    }
}

void CompleteSave(TXQuery& query, const std::function<void()>& after, const std::function<void()>& afterRollback) {
    const auto rest = [&] {
        if (after) after();
        Commit(query);
    };
    FinishSave(query, rest, afterRollback);
}

void CompleteSave(TXQuery& query, std::span<TXQuery* const> companions) {
    FinishSave(query, [&] { PostCompanions(companions, [&] { Commit(query); }); }, {});
}

void WrapSavesInTransaction(TXQuery& query) {
    // Shared by the before and after handlers, so that only a transaction begun by this wrapper is
    // completed by it.
    const auto isOurs = std::make_shared<bool>(false);
    for (TNotifyEvent* before : {&query.BeforePost, &query.BeforeDelete})
        *before = [&query, isOurs, own = *before](TObject* sender) {
            // The query's own handler goes first: if it has called BeginSave, ZelTransac is
            // already true and the wrapper stays out.
            own(sender);
            *isOurs = !query.ZelTransac;
            if (*isOurs) BeginSave(query);
        };
    for (TNotifyEvent* after : {&query.AfterPost, &query.AfterDelete})
        *after = [&query, isOurs, own = *after](TObject* sender) {
            if (std::exchange(*isOurs, false)) CompleteSave(query);
            own(sender);
        };
}
