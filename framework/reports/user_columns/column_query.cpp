#include "framework/reports/user_columns/column_query.h"

#include <QRegularExpression>
#include <QSet>

#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/data/dialect/sql_token.h"
#include "platform/data/embedded/definition.h"

namespace {

// Returns all tables, views and functions of the suite, except the tables of codes and the views that show only the
// user's own companies.
QSet<QString> ForbiddenNames() {
    static const QRegularExpression declared(uR"(CREATE\s+(?:TABLE|VIEW)\s+(\w+)([^;]*))"_s);
    QSet<QString> closed;
    for (const QStringView file : {u"company", u"family"}) {
        const DatabaseDefinition& database = *FindDatabaseDefinition(file);
        const QString statements = database.tables + database.derived;
        for (const QRegularExpressionMatch& match : declared.globalMatch(statements))
            if (!match.captured(2).contains(u"ZELMERKEZ()")) closed += UpperAscii(match.captured(1));
        for (const SqlFunction& function : database.functions) closed += UpperAscii(function.name);
    }
    for (const QStringView name : QStringView(CodeListTables).split(u' ')) closed.remove(name.toString());
    return closed;
}

// Also forbids tables that only a server has, and its system catalogue.
bool IsForbidden(const QString& name) {
    static const QSet<QString> closed = ForbiddenNames();
    static const QRegularExpression others(
        uR"(^(TBL|##|SQLITE_|PRAGMA_|DBA_|ALL_|USER_|DBMS_|UTL_|FN_|(SYS\w*|INFORMATION_SCHEMA|MASTER|ZELVAR)$))"_s);
    return closed.contains(name) || name.contains(others) || IsSecretColumn(name);
}

// A server may read ı as i, and a wide or accented letter as the plain one. So names are compared without these
// differences.
QString ToPlainCapitals(const QString& name) {
    return name.normalized(QString::NormalizationForm_KD).removeIf([](QChar c) { return c.isMark(); }).toUpper();
}

struct Word {
    QString text;  // in capitals, without quotes; empty for a literal
    int depth;
};

std::vector<Word> WordsOf(const QString& query) {
    std::vector<Word> words;
    int depth = 0;
    for (SqlToken token = NextSqlToken(query, 0); token.kind != SqlTokenKind::End;
         token = NextSqlToken(query, token.to)) {
        const QString text = token.IsLiteral() ? QString() : query.sliced(token.from, token.to - token.from);
        depth += text == u"(" ? 1 : text == u")" ? -1 : 0;
        words.push_back(
            {ToPlainCapitals(token.kind == SqlTokenKind::QuotedName ? RemoveSqlQuotes(text).trimmed() : text), depth});
    }
    return words;
}

}  // namespace

QString KeyColumn(const QString& name) { return (IsSqlServer() ? u'#' : u'X') + name; }

bool IsSecretColumn(const QString& name) {
    // Some views call the portals' passwords YEDEK2, and a column that is selected twice gets a number behind its name.
    static const QRegularExpression secret(uR"(SIFRE|PASSWORD|PWD|^(KODPRM)?YEDEK2(_\d+)*$)"_s);
    return ToPlainCapitals(name).contains(secret);
}

QString ObjectionTo(const QString& query) {
    const QString notOneSelect =
        u"Sorgu yalnız okuyan tek bir SELECT olmalı; WHERE, sıralama ve yorum içermemelidir."_s;
    // Only these names may begin with "#". Elsewhere, a "#" before a digit is removed when the statement is sent, which
    // could form a forbidden name.
    static const QRegularExpression keyPrefix(u"#(?=ANAHTAR|SATIRNO|SHEETNUM|SESSIONID)"_s,
                                              QRegularExpression::CaseInsensitiveOption);
    if (!IsClosedExpression(QString(query).replace(keyPrefix, u"_"_s))) return notOneSelect;
    const auto parts = SplitSelect(query);
    if (!parts || !parts->rest.trimmed().isEmpty()) return notOneSelect;

    const std::vector<Word> words = WordsOf(query);
    bool hasKeys = false;
    for (size_t i = 1; i < words.size(); ++i) {
        const auto& [text, depth] = words[i];
        if (depth == 0 && text == u"SELECT") return notOneSelect;
        const QString& before = words[i - 1].text;
        const QString next = i + 1 < words.size() ? words[i + 1].text : QString();
        // A name with two dots refers to another database.
        if (text == u"." && (before == u"." || (i > 1 && words[i - 2].text == u".")))
            return u"Sorgu başka bir veritabanını okuyamaz."_s;
        // A UNION takes its column names from the first SELECT. So with a * in a subquery, a password could get a
        // harmless name.
        if (depth > 0 && text == u"*" && (before == u"." || next == u"," || next == u"FROM"))
            return u"Parantez içindeki SELECT'te * yerine alanların adlarını yazınız."_s;
        // The key table may be used only once, because a second use could show the reports of other users.
        const bool isKeys = text == KeyTable && depth == 0 && before == u"FROM" && next == u"A";
        if (isKeys && !std::exchange(hasKeys, true)) continue;
        if (IsForbidden(text))
            return u"Sorguda %1 kullanılamaz: başka işyerlerinin ya da kullanıcıların bilgilerini gösterebilir."_s.arg(
                text);
    }
    constexpr int noKeyTableText = -7211;
    return hasKeys ? QString() : GetIdText(noKeyTableText);
}

QString BuildKeyedSelect(const QString& query, const QString& sessionId) {
    if (const QString objection = ObjectionTo(query); !objection.isEmpty()) RaiseWarning(objection);
    return Sql(u"SELECT A.%1,A.%2, %3\r\nWHERE A.%4=%5", Raw(KeyColumn(u"SHEETNUM"_s)), Raw(KeyColumn(u"SATIRNO"_s)),
               Raw(query.sliced(NextSqlToken(query, 0).to)), Raw(KeyColumn(u"SESSIONID"_s)), sessionId);
}
