#include "framework/data/connection_helpers.h"

#include "framework/data/sql_trace.h"
#include "framework/data/statement_kind.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/variant_routines.h"
#include "platform/data/sql_quotes.h"
#include "platform/runtime/string_list.h"

namespace {

QString LibraryPath() { return CommonLibraryPath(u"ZelDBXC.DLL"_s); }

// Runs `call` on the connection and raises database errors through RaiseADOErrors.
template <class Call>
void CallDatabase(const TADOConnection* connection, Call call) {
    try {
        call();
    } catch (const Exception& error) {
        RaiseADOErrors(error, connection ? connection->Errors() : std::vector<SqlError>());
    }
}

template <class Literal>
QString Lines(const TParameters& parameters, Literal literal) {
    QString text;
    for (int i = 0; i < parameters.Count(); ++i) text += literal(parameters[i].Value) + u"\r\n"_s;
    return text;
}

}  // namespace

TConnParam ConnParamFromSession() {
    const TBasisClass& session = Session();
    return {session.DataBaseType(), session.DataBaseName(), session.DB_HostName(),
            session.DB_UserName(),  session.DB_PassWord(),  QString::number(session.MainFormHandle())};
}

std::unique_ptr<TADOConnection> CreateDBXConnection(bool oracleBlob, const TConnParam& param) {
    auto connection = std::make_unique<TADOConnection>();
    ConfigureDBXConnection({}, oracleBlob, *connection, param);
    return connection;
}

void ConfigureDBXConnection(const QString& extra, bool oracleBlob, TADOConnection& connection,
                            const TConnParam& param) {
    const LibraryHandle library = LibraryInSlot(ConnectionLibrarySlot, LibraryPath());
    const auto getSettings = FindExport<GetZelvarDbxExport>(library, "GetZelvarDBX");
    if (!getSettings) throw EZelvarDataBaseException(LibraryPath() + u" is invalid!..."_s);

    QString options = extra;
    if (Session().AutoTranslateChar()) options += u"{DONTCONVERT}"_s;
    if (oracleBlob) options += u"{ORACLEBLOBCONNECTION}"_s;
    const DbxSettings settings = CallLibrary(library, [&] {
        return getSettings(param.DBType, options, param.DBName, param.DBHostName, param.DBUserName, param.DBPassWord,
                           param.APPName);
    });
    connection.Attributes = settings.Attributes;
    connection.CommandTimeout = settings.CommandTimeout;
    connection.ConnectionString = settings.ConnectionString;
    connection.ConnectionTimeout = settings.ConnectionTimeout;
    connection.ConnectOptions = settings.ConnectOptions;
    connection.CursorLocation = settings.CursorLocation;
    connection.DefaultDatabase = settings.DefaultDatabase;
    connection.IsolationLevel = settings.IsolationLevel;
    connection.KeepConnection = settings.KeepConnection;
    connection.LoginPrompt = settings.LoginPrompt;
    connection.Mode = settings.Mode;
    connection.Provider = settings.Provider;
}

QString CallGetSessInitInstructionSet(TDataBaseType kind, const QString& sessionId, const QString& packageText,
                                      TZelvarProgram line) {
    const LibraryHandle library = LibraryInSlot(ConnectionLibrarySlot, LibraryPath());
    const auto getInstructions = FindExport<GetSessInitExport>(library, "GetSessInitInstructionSet");
    if (!getInstructions) return {};
    return CallLibrary(library, [&] { return getInstructions(kind, sessionId, packageText, line); });
}

std::unique_ptr<TADOQuery> CreateADOQuery(TADOConnection* connection) {
    auto query = std::make_unique<TADOQuery>();
    BindADOQuery(*query, connection);
    return query;
}

void BindADOQuery(TADOQuery& query, TADOConnection* connection) {
    query.SetConnection(connection);
    if (connection) query.CommandTimeout = connection->CommandTimeout;
}

QString UpperCaseSQLOutsideQuotes(const QString& sql) {
    if (sql.contains(u"sp_helpfile"_s)) return sql;
    QString upper = sql;
    char16_t* const letters = reinterpret_cast<char16_t*>(upper.data());
    const QString code = MaskTextsAndComments(sql);
    bool quoted = false;
    for (qsizetype i = 0; i < sql.size(); ++i) {
        quoted ^= code[i] == u'\'';
        letters[i] -= !quoted && letters[i] >= u'a' && letters[i] <= u'z' ? u'a' - u'A' : 0;
    }
    return upper;
}

bool IsReadOnlyBlockedSQL(const QString& sql, bool readOnly) { return readOnly && ChangesData(sql); }

void RefuseWhenReadOnly(const QString& sql) {
    if (IsReadOnlyBlockedSQL(sql, ThreadSession && ThreadSession->DBReadOnly()))
        throw EZelvarDataBaseException(
            u"Değişiklik kaydedilmedi: veritabanı değişikliğe kapalı. Sistem yöneticinize başvurunuz."_s);
}

void ExecADOQueryLogged(TADOQuery& query) {
    RefuseWhenReadOnly(query.SQL().Text());
    CallDatabase(query.Connection(), [&] {
        const SqlTrace trace(
            u"[Exec]"_s, [&] { return query.SQL().Text(); }, [&] { return GetADOQueryParamsText(query); });
        query.ExecSQL();
    });
}

void OpenADOQueryLogged(TADOQuery& query) {
    if (ThreadSession && ThreadSession->DBReadOnly()) RefuseWhenReadOnly(query.SQL().Text());
    CallDatabase(query.Connection(), [&] {
        const SqlTrace trace(
            u"[SQL]"_s, [&] { return query.SQL().Text(); }, [&] { return GetADOQueryParamsText(query); });
        query.Open();
    });
}

bool RecADOSQL(TADOQuery& query, const QString& sql) {
    query.Close();
    query.SQL().SetText(sql);
    OpenADOQueryLogged(query);
    return !query.IsEmpty();
}

void ExecADOCommandLogged(TADOCommand& command) {
    RefuseWhenReadOnly(command.CommandText());
    CallDatabase(command.Connection(), [&] {
        const SqlTrace trace(
            u"[SQL]"_s, [&] { return command.CommandText(); }, [&] { return GetADOCommandParamsText(command); });
        command.Execute();
    });
}

QString GetADOQueryParamsText(const TADOQuery& query) { return Lines(query.Parameters, VariantToText); }

QString GetADOCommandParamsText(const TADOCommand& command) {
    return Lines(command.Parameters, [](const Variant& value) {
        try {
            return QuotedSQLStr(value.ToText());
        } catch (const Exception&) {
            return QuotedSQLStr(u"NULL");
        }
    });
}
