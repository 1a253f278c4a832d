#pragma once

#include "framework/foundation/session_types.h"
#include "platform/data/ado.h"

EXCEPTION_CLASS(EZelvarDataBaseException, Exception);
EXCEPTION_CLASS(EZelvarADOLayerException, EZelvarDataBaseException);

// The database and the user of a login.
struct TConnParam {
    TDataBaseType DBType = dtMsSQL;
    QString DBName;
    QString DBHostName;
    QString DBUserName;
    QString DBPassWord;
    QString APPName;

    bool operator==(const TConnParam&) const = default;
};
// The session's own login.
TConnParam ConnParamFromSession();

// Creates a closed connection for the login `param`, with the settings of the suite's connection library.
std::unique_ptr<TADOConnection> CreateDBXConnection(bool oracleBlob, const TConnParam& param);
void ConfigureDBXConnection(const QString& extra, bool oracleBlob, TADOConnection& connection, const TConnParam& param);
// Returns the SQL that a new connection runs first, or an empty text if there is none.
QString CallGetSessInitInstructionSet(TDataBaseType kind, const QString& sessionId, const QString& packageText,
                                      TZelvarProgram line);

// The functions that the connection library exports, and the settings that the first one returns.
struct DbxSettings {
    int Attributes = 0;
    int CommandTimeout = 30;
    QString ConnectionString;
    int ConnectionTimeout = 15;
    int ConnectOptions = 0;
    TCursorLocation CursorLocation = TCursorLocation::Client;
    QString DefaultDatabase;
    int IsolationLevel = 4096;
    bool KeepConnection = true;
    bool LoginPrompt = false;
    int Mode = 0;
    QString Provider;
};
using GetZelvarDbxExport = DbxSettings(TDataBaseType kind, QString extra, QString database, QString host, QString user,
                                       QString password, QString application);
using GetSessInitExport = QString(TDataBaseType kind, QString sessionId, QString packageText, TZelvarProgram line);

std::unique_ptr<TADOQuery> CreateADOQuery(TADOConnection* connection);
void BindADOQuery(TADOQuery& query, TADOConnection* connection);

// Converts a to z outside quoted texts to capital letters. Turkish letters stay unchanged.
QString UpperCaseSQLOutsideQuotes(const QString& sql);
// Whether the session is read-only and the statement would change data.
bool IsReadOnlyBlockedSQL(const QString& sql, bool readOnly);
void RefuseWhenReadOnly(const QString& sql);

// These functions run a statement and write it, with its duration, to the SQL trace. They raise database errors through
// RaiseADOErrors.
void ExecADOQueryLogged(TADOQuery& query);
void OpenADOQueryLogged(TADOQuery& query);
bool RecADOSQL(TADOQuery& query, const QString& sql);  // whether there is a row
void ExecADOCommandLogged(TADOCommand& command);

// Return the parameters' values, one on each line.
QString GetADOQueryParamsText(const TADOQuery& query);
QString GetADOCommandParamsText(const TADOCommand& command);

// Raises all `errors` as one exception. Each text ends with a mark such as "(ZelvarMS-23000,547)", by which
// IsDBErrorKind recognises the kind of error.
[[noreturn]] void RaiseADOErrors(const Exception& error, const std::vector<SqlError>& errors);

// The suite distinguishes 28 kinds of database errors, numbered 0 to 27. Only these have a name.
enum DBErrorKind {
    ForeignKeyChildError = 0,
    ForeignKeyParentError = 1,
    RowSecurityError = 11,
    ValidationError = 12,
    DuplicateKeyError = 20,
};
bool IsDBErrorKind(int kind, const QString& text);
