#pragma once

#include "platform/runtime/text.h"

class TXQuery;

// A statement that a script wrote may mean any row. It is undone, and a warning raised, when it has changed or deleted
// a record that is locked against the current user, or the lock.
void ExecuteForScript(TXQuery& query, const QString& statement);
bool RecSQLForScript(TXQuery& query, const QString& statement);
void SetActiveForScript(TXQuery& query, bool active);
