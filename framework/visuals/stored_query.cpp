/*
 * Rebuilds a stored query as a complete SELECT, checks it and opens it. StoredSelect copies the
 * text token by token and raises a warning unless the result passes IsClosedExpression. The
 * StoredQuery constructor calls it before it chooses a connection, so a rejected text never
 * reaches a database.
 */
#include "framework/visuals/stored_query.h"

#include "framework/data/connection_helpers.h"
#include "framework/foundation/messages.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/data/dialect/sql_token.h"
#include "platform/runtime/string_list.h"

QString StoredSelect(const QString& stored) {
    QString statement = u"SELECT "_s;
    SqlToken last;
    for (SqlToken token = NextSqlToken(stored, 0); token.kind != SqlTokenKind::End;
         last = std::exchange(token, NextSqlToken(stored, token.to))) {
        const QString text = stored.sliced(token.from, token.to - token.from);
        // Drops a semicolon at the very end. One with more text after it stays in and reaches the
        // check below.
        if (text == u";" && NextSqlToken(stored, token.to).kind == SqlTokenKind::End) break;
        // Puts a blank between a number and the next word, because databases separate them in different ways.
        const bool followsNumber = last.IsLiteral() && token.kind == SqlTokenKind::Word;
        if (last.kind != SqlTokenKind::End && (token.from > last.to || followsNumber)) statement += u' ';
        // The N of N'abc' lies in the gap before the text token, so it must be put back here.
        const bool isUnicode =
            token.kind == SqlTokenKind::Text && token.from > last.to && stored[token.from - 1].toUpper() == u'N';
        statement += isUnicode ? u'N' + text : text;
    }
    if (!IsClosedExpression(statement))
        RaiseWarning(
            u"Görselin bilgileri okunmadı: sorgusu yalnız veri okuyan tek bir sorgu olmalı. Sistem "
            "yöneticinize başvurunuz."_s);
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
    // Without ParamCheck a colon in the statement doesn't start a parameter.
    rows_.ParamCheck = rows_.EnableBCD = false;
    rows_.CursorLocation = TCursorLocation::Client;
    rows_.SQL().SetText(statement);
    OpenADOQueryLogged(rows_);
}
