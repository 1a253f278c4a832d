#include "framework/data/connection_table.h"

#include <QElapsedTimer>
#include <array>
#include <mutex>
#include <thread>

#include "framework/data/keyed_table_provider.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"

namespace {

struct Entry {
    int useCount = 0;
    std::thread::id thread;
    TConnParam login;
    std::unique_ptr<TADOConnection> connection;
};

struct Table {
    std::mutex mutex;
    std::array<Entry, 256> entries;
};
Table& Connections() {
    static Table* table = new Table;  // never deleted, because queries may still use it at exit
    return *table;
}

// On Oracle the user determines the database, so the database names are not compared.
bool IsSameLogin(const TConnParam& a, const TConnParam& b) {
    return a.DBType == b.DBType && a.DBHostName == b.DBHostName && a.DBUserName == b.DBUserName &&
           a.DBPassWord == b.DBPassWord && a.APPName == b.APPName && (a.DBType == dtOracle || a.DBName == b.DBName);
}

Entry* Find(const TConnParam& login) {
    for (Entry& entry : Connections().entries)
        if (entry.useCount > 0 && entry.thread == std::this_thread::get_id() && IsSameLogin(entry.login, login))
            return &entry;
    return nullptr;
}

void RunInstructions(TADOConnection& connection, const QString& text, const SessionInstructions& instructions) {
    if (text.trimmed().isEmpty()) return;
    TADOCommand command;
    command.SetConnection(&connection);
    command.SetCommandText(text);
    for (const auto& parameter : instructions.parameters)
        if (TParameter* place = command.Parameters.FindParam(parameter.name.mid(parameter.name.startsWith(u':'))))
            place->Value = parameter.value;
    command.Execute();
}

// Runs the session's instructions on a new connection. If the session uses row-level security, also tells the server
// its user, group and branch.
void PrepareConnection(TADOConnection& connection, const TConnParam& login) {
    const TBasisClass& session = Session();
    const SessionInstructions package = session.GetSessInitPckInstructionSet();
    const QString instructions =
        CallGetSessInitInstructionSet(login.DBType, login.APPName, package.text, session.ZelvarPrg());
    try {
        RunInstructions(connection, instructions, package);
        if (session.AdminMi() || !session.SatBazGuvenlik() || session.DataBaseType() != dtMsSQL ||
            session.ZelvarPrg() == npMirvalen)
            return;
        const auto set = [](QStringView key, const QString& value) {
            return u" exec sp_set_session_context "_s + QuotedSQLStr(key) + u", "_s + QuotedSQLStr(value);
        };
        RunInstructions(connection,
                        u"BEGIN"_s + set(u"ZELVAR_USER_ID", QString::number(session.Zelvar_User())) +
                            set(u"ZELVAR_GROUP_ID", QString::number(session.Zelvar_UserGrp())) +
                            set(u"ZELVAR_BRANCH_ID", session.GetValue()) + u" END;"_s,
                        package);
    } catch (const Exception& error) {
        RaiseWarning(u"OnAfterConnect:\r\n"_s + error.Message());
    }
}

}  // namespace

TConnParam SessionLogin() {
    const TBasisClass& session = Session();
    TConnParam login = ConnParamFromSession();
    login.DBPassWord = session.CalcNPDBPassWord(session.DataBaseType(), session.ZelvarPrg(), session.DB_PassWord(),
                                                session.DB_UserName());
    if (IsBridgeActive()) login.APPName = session.QvAppName();
    return login;
}

TADOConnection* FindLoggedConnection(const TConnParam& login) {
    const std::lock_guard lock(Connections().mutex);
    const Entry* entry = Find(login);
    return entry ? entry->connection.get() : nullptr;
}

LoggedConnection AcquireConnection(const TConnParam& login) {
    Table& table = Connections();
    const std::lock_guard lock(table.mutex);
    Entry* entry = Find(login);
    if (!entry) {
        entry = std::ranges::find_if(table.entries, [](const Entry& candidate) { return candidate.useCount == 0; });
        if (entry == table.entries.end()) throw EZelDataBaseError(u"Total database count exceeded"_s);
        auto connection = CreateDBXConnection(false, login);
        connection->AfterConnect = [login](TObject* sender) {
            PrepareConnection(*static_cast<TADOConnection*>(sender), login);
        };
        *entry = {0, std::this_thread::get_id(), login, std::move(connection)};
    }
    ++entry->useCount;
    return {entry->connection.get(), int(entry - table.entries.data())};
}

void ReleaseConnection(int id) {
    std::unique_ptr<TADOConnection> closing;  // closed after the lock is released, because closing may take long
    Table& table = Connections();
    const std::lock_guard lock(table.mutex);
    Entry& entry = table.entries[size_t(id)];
    if (entry.useCount > 0 && --entry.useCount > 0) return;
    closing = std::move(entry.connection);
    entry = {};
}

// --- The query's own login ---

namespace {

// Keeps a thread logged in to the server's shared database after it has read a table there. Each look at the holidays,
// for example, is a new query, and logging in takes a quarter of a second. After a pause of a minute the thread logs in
// again, because the network may have dropped the unused connection.
class SharedLogin {
public:
    ~SharedLogin() { Release(); }
    void StayLoggedIn(const TConnParam& login) {
        constexpr int longestPause = 60'000;
        if (id_ < 0 || !IsSameLogin(login, login_) || sinceUse_.hasExpired(longestPause)) {
            Release();
            id_ = AcquireConnection(login).id;
            login_ = login;
        }
        sinceUse_.start();
    }

private:
    void Release() {
        if (id_ >= 0) ReleaseConnection(std::exchange(id_, -1));
    }

    int id_ = -1;
    TConnParam login_;
    QElapsedTimer sinceUse_;
};

}  // namespace

void TXQuery::LogIn() {
    if (connectionId_ >= 0) return;
    TConnParam login{DataBaseType(), DataBaseName(), DBHostName(), UserName(), ConnectionPassword(), IPSSessionId()};
    if (login.DBType == dtMsSQL && !login.DBHostName.isEmpty() && login.DBName == u"ZELVAR") {
        static thread_local SharedLogin shared;
        shared.StayLoggedIn(login);
    }
    const LoggedConnection logged = AcquireConnection(login);
    connection_ = logged.connection;
    connectionId_ = logged.id;
}

void TXQuery::LogOff() {
    if (connectionId_ < 0) return;
    if (rows_) rows_->Set_xqADOConnection(nullptr);
    if (table_) table_->Set_xqADOConnection(nullptr);
    if (supplement_) supplement_->Set_xqADOConnection(nullptr);
    connection_ = nullptr;
    ReleaseConnection(std::exchange(connectionId_, -1));
}

QString TXQuery::ConnectionPassword() const {
    return Session().CalcNPDBPassWord(DataBaseType(), ZelvarProgram(), PassWord(), UserName());
}

void TXQuery::SwitchMultiLogin(TZelvarProgram program, TDataBaseType type, const QString& host, const QString& name,
                               const QString& user, const QString& password) {
    Close();
    DefaultDataBase = false;
    ownDatabase_.clear();
    SetDataBaseType(type);
    SetZelvarProgram(program);
    SetDBHostName(host);
    SetDataBaseName(name);
    SetUserName(user);
    SetPassWord(password);
    SetIPSSessionId({});
}

void TXQuery::SwitchMultiLogin(TZelvarProgram program, TDataBaseType type, const QString& name, const QString& user,
                               const QString& password) {
    SwitchMultiLogin(program, type, Session().DB_HostName(), name, user, password);
}

void TXQuery::SwitchMultiLogin(const QString& SirketIsmi) {
    Close();
    const TBasisClass& session = Session();
    const bool oracle = session.DataBaseType() == dtOracle;
    DefaultDataBase =
        SirketIsmi.isEmpty() || !SameName(oracle ? session.DB_UserName() : session.DataBaseName(), SirketIsmi);
    if (DefaultDataBase) return;
    if (oracle)
        SwitchMultiLogin(session.ZelvarPrg(), dtOracle, session.DataBaseName(), SirketIsmi, SirketIsmi);
    else
        SwitchMultiLogin(session.ZelvarPrg(), session.DataBaseType(), SirketIsmi, session.DB_UserName(),
                         session.DB_PassWord());
}

void TXQuery::SwitchIPS(TZelvarProgram program, TDataBaseType type, const QString& host, const QString& name,
                        const QString& user, const QString& password, const QString& sessionId) {
    SwitchMultiLogin(program, type, host, name, user, password);
    SetIPSSessionId(sessionId);
}

void TXQuery::SwitchIPS(TZelvarProgram program, TDataBaseType type, const QString& name, const QString& user,
                        const QString& password, const QString& sessionId) {
    SwitchIPS(program, type, Session().DB_HostName(), name, user, password, sessionId);
}

void TXQuery::SwitchIPS(const QString& SirketIsmi, const QString& sessionId) {
    SwitchMultiLogin(SirketIsmi);
    SetIPSSessionId(sessionId);
}

std::unique_ptr<TADOConnection> TXQuery::CreateNewBlobConnection(bool OpenForTest) {
    if (OpenForTest) OpenForTestConnection();
    // A query copies the session's login only when it opens. Before that, SessionLogin returns it.
    if (DefaultDataBase && DataBaseName().isEmpty()) return CreateDBXConnection(true, SessionLogin());
    return CreateDBXConnection(
        true, {DataBaseType(), DataBaseName(), DBHostName(), UserName(), ConnectionPassword(), IPSSessionId()});
}
