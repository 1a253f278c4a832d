// These tests run without SQL Server: a database file takes its place. The functions below record the driver's calls to
// the ODBC library, and return the errors of a real server where a test asks for them.

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <sql.h>
#include <sqlext.h>
#include <sqlucode.h>

#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <algorithm>
#include <map>
#include <thread>

#include "platform/data/ado.h"
#include "platform/runtime/string_list.h"

namespace {

// The state of the pretended server. The replaced functions below pass their calls through Answer
// under a short name or the statement's text, and tests set the other fields to choose what goes
// wrong.
struct Server {
    QStringList calls;
    std::map<QString, int> refusals;  // the error number that each of these calls returns
    int unreadError = 0;              // error number that the driver hasn't read yet
    bool hasRestarted = false;        // then the old connection is lost
    int answerDelay = 0;              // milliseconds before each answer
    qint64 statementTimeout = 0;      // time limit of the last statement, in seconds

    // The call is recorded first, so failed calls are counted too. A lost connection comes before
    // a refusal, and a refused call never reaches the library, so SQLite's own transaction stays
    // as it was. A refusal isn't used up: it applies until the test changes the map.
    SQLRETURN Answer(const QString& call, auto callLibrary) {
        calls.append(call);
        std::this_thread::sleep_for(std::chrono::milliseconds(answerDelay));
        if (hasRestarted) return unreadError = 10054, SQL_ERROR;
        const auto refusal = refusals.find(call);
        if (refusal == refusals.end()) return callLibrary();
        unreadError = refusal->second;
        return SQL_ERROR;
    }
};
// While this is null, the functions below just hand their calls to the library.
Server* server = nullptr;

template <class Function>
Function* FindInLibrary(Function*, const char* name) {
    // RTLD_NEXT finds the next definition after the one in this program, which is that of the ODBC
    // library. Calling the function by its plain name would call the replacement again, without
    // end.
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

}  // namespace

// The address is passed for its type alone, so that the result can be called with the right
// arguments.
#define LIBRARY(name) FindInLibrary(&name, #name)

extern "C" {

SQLRETURN SQLEndTran(SQLSMALLINT type, SQLHANDLE handle, SQLSMALLINT how) {
    const auto callLibrary = [&] { return LIBRARY(SQLEndTran)(type, handle, how); };
    return server ? server->Answer(how == SQL_COMMIT ? u"commit"_s : u"rollback"_s, callLibrary) : callLibrary();
}

// ODBC passes number attributes in the pointer itself. SQL_AUTOCOMMIT_OFF is 0, so a null value
// means that a transaction begins.
SQLRETURN SQLSetConnectAttr(SQLHDBC handle, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER length) {
    const auto callLibrary = [&] { return LIBRARY(SQLSetConnectAttr)(handle, attribute, value, length); };
    if (!server || attribute != SQL_ATTR_AUTOCOMMIT) return callLibrary();
    return server->Answer(value ? u"autocommit"_s : u"begin"_s, callLibrary);
}

// The question whether the connection is dead is answered from hasRestarted, because the database
// file behind it can't be lost. It isn't recorded as a call.
SQLRETURN SQLGetConnectAttr(SQLHDBC handle, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER room,
                            SQLINTEGER* length) {
    if (!server || attribute != SQL_ATTR_CONNECTION_DEAD)
        return LIBRARY(SQLGetConnectAttr)(handle, attribute, value, room, length);
    *static_cast<SQLUINTEGER*>(value) = server->hasRestarted ? SQL_CD_TRUE : SQL_CD_FALSE;
    return SQL_SUCCESS;
}

SQLRETURN SQLDriverConnectW(SQLHDBC handle, SQLHWND window, SQLWCHAR* text, SQLSMALLINT length, SQLWCHAR* whole,
                            SQLSMALLINT room, SQLSMALLINT* wholeLength, SQLUSMALLINT completion) {
    // A new connection reaches the restarted server, so calls succeed again from here on.
    if (server) server->hasRestarted = false;
    return LIBRARY(SQLDriverConnectW)(handle, window, text, length, whole, room, wholeLength, completion);
}

SQLRETURN SQLSetStmtAttr(SQLHSTMT handle, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER length) {
    if (server && attribute == SQL_ATTR_QUERY_TIMEOUT) server->statementTimeout = qint64(value);
    return LIBRARY(SQLSetStmtAttr)(handle, attribute, value, length);
}

// A statement is recorded under its full text, so a test can refuse it by using that text as the
// key.
SQLRETURN SQLExecDirectW(SQLHSTMT handle, SQLWCHAR* text, SQLINTEGER length) {
    const auto callLibrary = [&] { return LIBRARY(SQLExecDirectW)(handle, text, length); };
    return server ? server->Answer(QString::fromUtf16(reinterpret_cast<char16_t*>(text), length), callLibrary)
                  : callLibrary();
}

// Records the SQL type and the length in bytes, such as "-9 2". The length is read at binding
// time, so the driver must have filled it in before this call.
SQLRETURN SQLBindParameter(SQLHSTMT handle, SQLUSMALLINT number, SQLSMALLINT direction, SQLSMALLINT cType,
                           SQLSMALLINT type, SQLULEN size, SQLSMALLINT decimals, SQLPOINTER value, SQLLEN room,
                           SQLLEN* length) {
    if (server)
        server->calls.append(u"%1 %2"_s.arg(type).arg(*length == SQL_NULL_DATA ? u"null"_s : QString::number(*length)));
    return LIBRARY(SQLBindParameter)(handle, number, direction, cType, type, size, decimals, value, room, length);
}

// The pretended error is given out once and then cleared. When the driver asks for a further
// record, the library answers, so the list of errors comes to an end.
SQLRETURN SQLGetDiagRecW(SQLSMALLINT type, SQLHANDLE handle, SQLSMALLINT record, SQLWCHAR* state, SQLINTEGER* number,
                         SQLWCHAR* message, SQLSMALLINT room, SQLSMALLINT* length) {
    if (!server || !server->unreadError)
        return LIBRARY(SQLGetDiagRecW)(type, handle, record, state, number, message, room, length);
    // The literal has six elements, so its closing zero is copied as well.
    std::ranges::copy(u"42000", state);
    *number = std::exchange(server->unreadError, 0);
    *length = 0;
    return SQL_SUCCESS;
}

}  // extern "C"

namespace {

class OdbcServer : public testing::Test {
protected:
    // The table is created before server is set, which keeps this statement out of the recorded
    // calls.
    OdbcServer() {
        connection_.ConnectionString = u"Provider=Odbc;Driver=SQLite3;Database="_s + folder_.filePath(u"test.db"_s);
        connection_.Execute(u"CREATE TABLE T (AD varchar(30), RESIM blob)"_s);
        server = &server_;
    }
    // server_ is declared after connection_ and so is destroyed before it. Clearing the pointer
    // here lets the connection close through the library without touching a destroyed object.
    ~OdbcServer() override { server = nullptr; }

    // The calls that were recorded since this function was last used.
    QStringList NewCalls() { return std::exchange(server_.calls, {}); }
    // Returns the number of the first error, or 0 if the work succeeded. Other exceptions pass
    // through.
    int ErrorOf(auto&& work) {
        try {
            work();
        } catch (const ESqlError& error) {
            return error.Errors().front().nativeError;
        }
        return 0;
    }

    QTemporaryDir folder_;
    TADOConnection connection_;
    Server server_;
    const QString insert_ = u"INSERT INTO T (AD) VALUES ('A')"_s;
};

}  // namespace

TEST_F(OdbcServer, ReceivesBytesAndTheirNullAsBinary) {
    const QString update = u"UPDATE T SET AD=?, RESIM=?"_s;
    const Variant bytes[] = {u"Ş"_s, QByteArray("a\0", 2)};
    connection_.Execute(update, bytes);
    // -9 is SQL_WVARCHAR, where Ş takes 2 bytes, and -3 is SQL_VARBINARY, where the zero byte
    // counts towards the length.
    EXPECT_EQ(NewCalls(), QStringList({u"-9 2"_s, u"-3 2"_s, update}));
    // A null QByteArray must still be bound as binary and not as text, although it has no bytes
    // that show its type.
    const Variant none[] = {u"Ş"_s, QByteArray()};
    connection_.Execute(update, none);
    EXPECT_EQ(NewCalls(), QStringList({u"-9 2"_s, u"-3 null"_s, update}));
}

TEST_F(OdbcServer, AutocommitIsRestoredWhenServerEndsTransaction) {
    for (const int number : {1205, 3609}) {
        connection_.BeginTrans();
        // The server has already ended the transaction, so the driver's own rollback is refused
        // with 3903. The driver must take this as done and still turn autocommit on.
        server_.refusals = {{insert_, number}, {u"rollback"_s, 3903}};
        EXPECT_EQ(ErrorOf([&] { connection_.Execute(insert_); }), number);
        server_.refusals = {};
        EXPECT_EQ(NewCalls(), QStringList({u"begin"_s, insert_, u"rollback"_s, u"autocommit"_s}));
        // The next statement belonged to the lost transaction, so it must not be stored alone.
        EXPECT_THROW(connection_.Execute(insert_), ESqlError);
        // Neither the refused insert nor this rollback reaches the library, but the rollback ends
        // the lost transaction for the caller, so that the next BeginTrans works.
        connection_.RollbackTrans();
        EXPECT_EQ(NewCalls(), QStringList());
    }
    // When the server ends a transaction without reporting it, the commit shows that.
    connection_.BeginTrans();
    server_.refusals = {{u"commit"_s, 3902}};
    EXPECT_EQ(ErrorOf([&] { connection_.CommitTrans(); }), 3902);
    connection_.RollbackTrans();
    // After error 3902 no rollback is sent, as there is nothing left to undo.
    EXPECT_EQ(NewCalls(), QStringList({u"begin"_s, u"commit"_s, u"autocommit"_s}));
}

TEST_F(OdbcServer, ConnectionClosesWhenTransactionCannotEnd) {
    connection_.BeginTrans();
    connection_.Execute(insert_);
    // With error 1 for both calls, the driver can't tell whether the transaction is still open.
    server_.refusals = {{u"commit"_s, 1}, {u"rollback"_s, 1}};
    EXPECT_EQ(ErrorOf([&] { connection_.CommitTrans(); }), 1);
    EXPECT_FALSE(connection_.Connected());
    // In ODBC, turning autocommit on commits an open transaction. That would store the insert
    // whose commit has just failed, so the connection is closed instead.
    EXPECT_FALSE(NewCalls().contains(u"autocommit"_s));
    connection_.RollbackTrans();
}

TEST_F(OdbcServer, ConnectionClosesWhenAutocommitStaysOff) {
    connection_.BeginTrans();
    // The transaction is over, but the connection stays in manual commit mode. Later statements
    // would wait for a commit that nobody sends, so this connection must not be used further.
    server_.refusals = {{insert_, 1205}, {u"rollback"_s, 3903}, {u"autocommit"_s, 3903}};
    EXPECT_THROW(connection_.Execute(insert_), ESqlError);
    EXPECT_FALSE(connection_.Connected());
    connection_.RollbackTrans();
}

TEST_F(OdbcServer, OnlySelectsAreRepeatedAfterARestart) {
    const QString select = u"SELECT AD FROM T"_s;
    // The number says how often the text is sent: 2 means that it is repeated on a new connection
    // after the failure. A text that might write is sent once, because the server may have carried
    // it out before the connection was lost. The word SELECT alone proves nothing: it can come
    // before an UPDATE without a semicolon, write through INTO, or stand in a comment.
    const std::pair<QString, int> cases[] = {
        {select, 2},
        {u"SET ROWCOUNT 250\r\nSELECT * FROM T With(NoLock) \r\nSET ROWCOUNT 0"_s, 2},
        {insert_, 1},
        {select + u"; "_s + insert_, 1},
        {select + u" UPDATE T SET AD='B'"_s, 1},
        {u"SELECT AD INTO U FROM T"_s, 1},
        {u"EXEC ZSP_YAZ -- SELECT"_s, 1},
    };
    TADOQuery query;
    query.SetConnection(&connection_);
    const auto timesAsked = [&](const QString& text) {
        // The connection must be open before hasRestarted is set, because connecting clears it.
        connection_.SetConnected(true);
        server_.hasRestarted = true;
        query.SQL().SetText(text);
        try {
            query.Open();
        } catch (const ESqlError&) {
            EXPECT_NE(text, select);  // SQLite can't run the other texts
        }
        // Counts the text as the query holds it, since its line ends may differ from those that
        // were given.
        return NewCalls().count(query.SQL().Text());
    };
    for (const auto& [text, times] : cases) EXPECT_EQ(timesAsked(text), times) << text.toStdString();

    query.SQL().SetText(select);
    // Inside a transaction even a SELECT is sent just once, because a new connection wouldn't have
    // the earlier work of that transaction.
    connection_.BeginTrans();
    server_.hasRestarted = true;
    for (const int times : {1, 0}) {  // after the first error, nothing more of the lost transaction is sent
        EXPECT_THROW(query.Open(), ESqlError);
        EXPECT_EQ(NewCalls().count(query.SQL().Text()), times);
    }
    connection_.RollbackTrans();
}

// One driver closes the connection when a statement has timed out.
TEST_F(OdbcServer, TimeOutIsNotReportedAsLostConnection) {
    const QString select = u"SELECT AD FROM T"_s;
    server_.hasRestarted = true;
    // The connection fails after 1.1 seconds of a 2 second limit. Without the delay, as in the
    // test above, the same SELECT would be repeated. Here the driver must report error 1222, close
    // the connection and not send the statement again.
    server_.answerDelay = 1100;
    EXPECT_EQ(ErrorOf([&] { connection_.Execute(select, {}, 2); }), 1222);
    EXPECT_FALSE(connection_.Connected());
    EXPECT_EQ(NewCalls().count(select), 1) << "another user's run may go on for long";
}

TEST_F(OdbcServer, StatementTimeoutIsTheRestOfTheDeadline) {
    // These rows are opened before there is a deadline, so the later Next shows that reading
    // checks the deadline too and not just Execute.
    const auto rows = connection_.Driver().Execute(u"SELECT 1"_s);
    EXPECT_EQ(server_.statementTimeout, 30);
    // The deadline is shared state outside the connection, so the old value must come back at the
    // end of the test.
    const QScopedValueRollback deadline(StatementDeadline(),
                                        std::chrono::steady_clock::now() + std::chrono::seconds(8));
    connection_.Driver().Execute(u"SELECT 1"_s);
    // Slightly less than 8 seconds are left by now, so the rest is rounded up to whole seconds.
    EXPECT_EQ(server_.statementTimeout, 8);
    // The deadline now lies in the past. The rest would be 0 or less, and ODBC takes 0 as no
    // limit, so the driver sends at least 1.
    StatementDeadline() -= std::chrono::seconds(8);
    EXPECT_THROW(rows->Next(), ESqlError) << "they would come for ever";
    connection_.Driver().Execute(u"SELECT 1"_s);
    EXPECT_EQ(server_.statementTimeout, 1) << "none would be for ever";
}
