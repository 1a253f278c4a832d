#pragma once

#include "platform/runtime/text.h"

class TXQuery;

// A statement that a script wrote may mean any row. It is undone, and a warning raised, when it has changed or deleted
// a record that is locked against the current user, or the lock.
void ExecuteForScript(TXQuery& query, const QString& statement);
bool RecSQLForScript(TXQuery& query, const QString& statement);
void SetActiveForScript(TXQuery& query, bool active);
void PostForScript(TXQuery& query);
void DeleteForScript(TXQuery& query);

// While it exists, these columns of another table count as part of the master's records. The master's key is among
// them.
struct LockedDetail {
    LockedDetail(QString master, QString table, QString columns);
    ~LockedDetail();
    LockedDetail(const LockedDetail&) = delete;

    const QString master, table, columns;
};
