#pragma once

#include "framework/foundation/session_types.h"
#include "platform/data/ado.h"

EXCEPTION_CLASS(EZelvarDataBaseException, Exception);
EXCEPTION_CLASS(EZelvarADOLayerException, EZelvarDataBaseException);

// Who logs in where.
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

// A closed connection for that login, set up by the suite's connection library.
std::unique_ptr<TADOConnection> CreateDBXConnection(bool oracleBlob, const TConnParam& param);
void ConfigureDBXConnection(const QString& extra, bool oracleBlob, TADOConnection& connection, const TConnParam& param);
// What a new connection runs first. Empty when the connection library has nothing to say.
QString CallGetSessInitInstructionSet(TDataBaseType kind, const QString& sessionId, const QString& packageText,
                                      TZelvarProgram line);

// The connection library's exports.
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

// Capital letters outside quoted texts; a Turkish letter stays as it is.
QString UpperCaseSQLOutsideQuotes(const QString& sql);
// Whether a read-only session must not run the statement: it writes into the database.
bool IsReadOnlyBlockedSQL(const QString& sql, bool readOnly);
void RefuseWhenReadOnly(const QString& sql);

// These tell the trace what they ran and how long it took, and raise what went wrong in the words of RaiseADOErrors.
void ExecADOQueryLogged(TADOQuery& query);
void OpenADOQueryLogged(TADOQuery& query);
bool RecADOSQL(TADOQuery& query, const QString& sql);  // whether there is a row
void ExecADOCommandLogged(TADOCommand& command);

// One value on each line.
QString GetADOQueryParamsText(const TADOQuery& query);
QString GetADOCommandParamsText(const TADOCommand& command);

// Every error of the database with its mark, by which the suite knows its kind.
[[noreturn]] void RaiseADOErrors(const Exception& error, const std::vector<SqlError>& errors);

// Kinds of error that the suite tells apart, 0 to 27.
enum DBErrorKind {
    ForeignKeyChildError = 0,
    ForeignKeyParentError = 1,
    RowSecurityError = 11,
    ValidationError = 12,
    DuplicateKeyError = 20,
};
bool IsDBErrorKind(int kind, const QString& text);
