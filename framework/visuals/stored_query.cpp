#include "framework/visuals/stored_query.h"

#include "framework/data/connection_helpers.h"
#include "framework/foundation/messages.h"
#include "platform/data/dialect/sql_token.h"
#include "platform/runtime/string_list.h"

namespace {

// SQL Server needs no semicolon between two statements, so each word that can begin one counts. All are reserved, and
// no column is called so without quotes.
bool IsForbidden(const QString& word) {
    static const QStringList words =
        u"ALTER BACKUP BEGIN BULK CHECKPOINT CLOSE COMMIT CREATE DBCC DEALLOCATE DECLARE DELETE DENY DROP EXEC EXECUTE "
        "GOTO GRANT IF INSERT INTO KILL MERGE OPEN OPENDATASOURCE OPENQUERY OPENROWSET PRINT RAISERROR RECONFIGURE "
        "RESTORE REVERT REVOKE ROLLBACK SAVE SET SETUSER SHUTDOWN TRIGGER TRUNCATE UPDATE UPDATETEXT USE WAITFOR WHILE "
        "WRITETEXT"_s.split(u' ');
    return words.contains(word);
}

bool JoinsSelects(const QString& word) {
    return word == u"UNION" || word == u"ALL" || word == u"EXCEPT" || word == u"INTERSECT" || word == u"MINUS";
}

}  // namespace

QString StoredSelect(const QString& stored) {
    QString statement = u"SELECT "_s, before;
    int depth = 0;
    SqlToken last;
    for (SqlToken token = NextSqlToken(stored, 0); token.kind != SqlTokenKind::End;
         last = std::exchange(token, NextSqlToken(stored, token.to))) {
        const QString text = stored.sliced(token.from, token.to - token.from), word = UpperAscii(text);
        if (text == u";" && NextSqlToken(stored, token.to).kind == SqlTokenKind::End) break;
        depth += (text == u"(") - (text == u")");
        if (text == u";" || IsForbidden(word) || (word == u"SELECT" && depth <= 0 && !JoinsSelects(before)))
            RaiseWarning(u"Sorgu çalıştırılmadı: yalnızca veri okuyan tek bir sorgu olabilir."_s);
        // Databases disagree on where a number ends and a word begins.
        const bool followsNumber = last.IsLiteral() && token.kind == SqlTokenKind::Word;
        if (last.kind != SqlTokenKind::End && (token.from > last.to || followsNumber)) statement += u' ';
        const bool isUnicode =
            token.kind == SqlTokenKind::Text && token.from > last.to && stored[token.from - 1].toUpper() == u'N';
        statement += isUnicode ? u'N' + text : text;
        before = word;
    }
    return statement;
}

StoredQuery::StoredQuery(const QString& stored, const QString& connectionString) {
    const QString statement = StoredSelect(stored);
    if (connectionString.isEmpty()) {
        session_.SQL()->SetText(u"--SELECT"_s);
        session_.OpenForTestConnection();
        BindADOQuery(rows_, session_.DataBase());
    } else {
        outside_.ConnectionString = connectionString;
        rows_.SetConnection(&outside_);
    }
    rows_.ParamCheck = rows_.EnableBCD = false;
    rows_.CursorLocation = TCursorLocation::Client;
    rows_.SQL().SetText(statement);
    OpenADOQueryLogged(rows_);
}
