#pragma once

#include "platform/runtime/text.h"

class TADOConnection;

// Begin, commit or roll back a transaction around several statements. Without a `connection` they use the one that the
// calling thread has open for its session's login. If there is none, they return false and the statements run without a
// transaction.
bool BeginConnTransaction(TADOConnection* connection = nullptr);
bool CommitConnTransaction(TADOConnection* connection = nullptr);
bool RollbackConnTransaction(TADOConnection* connection = nullptr);  // never raises
bool IsInConnTransaction(TADOConnection* connection = nullptr);

// A transaction that is rolled back when this object is destroyed, unless Commit was called.
class ConnTransaction {
public:
    explicit ConnTransaction(TADOConnection* connection = nullptr);
    ~ConnTransaction();
    ConnTransaction(const ConnTransaction&) = delete;
    ConnTransaction& operator=(const ConnTransaction&) = delete;
    void Commit();

private:
    TADOConnection* connection_;
    bool open_ = true;
};

// Runs a statement that returns no rows.
void ExecSQLOnConnection(TADOConnection& connection, const QString& text);

// Writes an entry to the operation log if the session keeps one. `LogKind` names the operation, for example "TRANSFER"
// or "SICIL".
bool WriteInternalLog(const QString& LogKind, const QString& LogText);
