/*
 * Runs transactions, single statements and log entries on a database connection. The free
 * transaction functions replace a null connection by the session's own and tell by their result
 * whether there was one. ConnTransaction builds on them but looks the connection up once, so that
 * its begin, commit and rollback use the same one, and it raises an error when there is none.
 */
#include "framework/data/conn_transactions.h"

#include "framework/data/connection_helpers.h"
#include "framework/data/connection_table.h"
#include "framework/data/statement_text.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"

namespace {
TADOConnection* ConnectionOrDefault(TADOConnection* connection) {
    // May still be null, so the callers test the result.
    return connection ? connection : FindLoggedConnection(SessionLogin());
}
}  // namespace

bool BeginConnTransaction(TADOConnection* connection) {
    connection = ConnectionOrDefault(connection);
    if (connection) connection->BeginTrans();
    return connection != nullptr;
}

bool CommitConnTransaction(TADOConnection* connection) {
    connection = ConnectionOrDefault(connection);
    // An error of the commit reaches the caller, unlike one of a rollback.
    if (connection) connection->CommitTrans();
    return connection != nullptr;
}

bool RollbackConnTransaction(TADOConnection* connection) {
    connection = ConnectionOrDefault(connection);
    try {
        if (connection) connection->RollbackTrans();
    } catch (const Exception&) {
        // The caller reports the error that made it roll back, so an error of the rollback itself is ignored.
    }
    return connection != nullptr;
}

bool IsInConnTransaction(TADOConnection* connection) {
    connection = ConnectionOrDefault(connection);
    return connection && connection->InTransaction();
}

ConnTransaction::ConnTransaction(TADOConnection* connection) : connection_(ConnectionOrDefault(connection)) {
    // When a constructor raises, the destructor does not run, so nothing is rolled back that was
    // never begun.
    if (!BeginConnTransaction(connection_))
        throw EDatabaseError(u"Veritabanına bağlantı yok; işlem yapılmadı. Programı kapatıp yeniden açınız."_s);
}

ConnTransaction::~ConnTransaction() {
    // This may run while another exception is unwinding the stack, where a second one would end
    // the program.
    if (open_) RollbackConnTransaction(connection_);
}

void ConnTransaction::Commit() {
    CommitConnTransaction(connection_);
    // Reached only if the commit succeeded; after a failed one the destructor still rolls back.
    open_ = false;
}

void ExecSQLOnConnection(TADOConnection& connection, const QString& text) {
    // Comes first, so a refused statement never reaches the connection.
    RefuseWhenReadOnly(text);
    connection.Execute(PrepareSQLText(false, Session().DataBaseType(), UpperCaseSQLOutsideQuotes(text)));
}

bool WriteInternalLog(const QString& LogKind, const QString& LogText) {
    if (Session().Log_Tutulacak() != u'E') return false;
    // A CDATA section ends at "]]>", so a text that contains it is continued in another section.
    const QString document = u"<ZELVAR_LOG><INFO><![CDATA["_s +
                             QString(LogText).replace(u"]]>"_s, u"]]]]><![CDATA[>"_s) + u"]]></INFO></ZELVAR_LOG>"_s;
    const QString info = Session().GetExecutedSQLInfo(true);
    const QString lineBreak = u"\r\n"_s;
    const QString kind = QuotedSQLStr(LogKind) + u",'O',"_s;
    // Oracle gets the call in a BEGIN and END block with its documents wrapped in XMLTYPE, other
    // databases an EXEC with quoted texts.
    const QString call = Session().DataBaseType() == dtOracle
                             ? u"BEGIN"_s + lineBreak + u"ZSP_INTERNALLOGISLE("_s + kind + u"XMLTYPE("_s +
                                   QuotedSQLStr(document) + u"),NULL,XMLTYPE("_s + QuotedSQLStr(info) + u"));"_s +
                                   lineBreak + u"END;"_s
                             : u"EXEC "_s + lineBreak + u" ZSP_INTERNALLOGISLE "_s + kind + QuotedSQLStr(document) +
                                   u",NULL,"_s + QuotedSQLStr(info) + u' ';
    TXQuery query(nullptr);
    // Logging is off for this query, as its statement itself writes a log entry.
    query.SetLog(false);
    query.DDLStatement = true;
    query.Execute(call);
    return true;
}
