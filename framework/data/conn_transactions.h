#pragma once

#include "platform/runtime/text.h"

class TADOConnection;

// Transactions around several statements. Without a connection they hold for the one that the calling thread has open
// for its session's login. False when there is none: then nothing is protected.
bool BeginConnTransaction(TADOConnection* connection = nullptr);
bool CommitConnTransaction(TADOConnection* connection = nullptr);
bool RollbackConnTransaction(TADOConnection* connection = nullptr);  // never raises
bool IsInConnTransaction(TADOConnection* connection = nullptr);

// While one exists its statements stand or fall together: unless Commit is called they are undone.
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

// Runs a text without a result.
void ExecSQLOnConnection(TADOConnection& connection, const QString& text);

// One entry of the operation log, while the session keeps one. The key names the operation: "TRANSFER", "SICIL".
bool WriteInternalLog(const QString& LogKind, const QString& LogText);
