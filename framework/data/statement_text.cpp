#include "framework/data/statement_text.h"

#include <span>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/sql_quotes.h"
#include "platform/data/western_letters.h"

namespace {

bool IsOnSqlServer() { return ThreadSession && ThreadSession->DataBaseType() == dtMsSQL; }

constexpr std::array<std::array<QStringView, 6>, 4> Keywords = {{
    {u"SELECT ", u" FROM ", u" WHERE ", u" GROUP ", u" HAVING ", u" ORDER "},
    {u"INSERT ", u" INTO ", u" VALUES "},
    {u"UPDATE ", u" SET ", u" WHERE "},
    {u"DELETE ", u" FROM ", u" WHERE "},
}};

// Returns the statement in capital letters, with blanks for comments and control characters, and underscores for the
// contents of quotes. Every character keeps its position.
QString ToUpperCaseCode(QString statement) {
    statement = MaskTextsAndComments(std::move(statement));
    // Has no branches, so that the compiler can convert many letters in one step.
    for (char16_t& c : std::span(reinterpret_cast<char16_t*>(statement.data()), size_t(statement.size())))
        c = c < u' ' ? u' ' : c >= u'a' && c <= u'z' ? char16_t(c - (u'a' - u'A')) : c;
    return statement;
}

TQueryResult FindPart(const QString& statement, const QString& upperCaseCode, TQueryType type, int part) {
    const auto& words = Keywords[type];
    if (part < 1 || part > 6 || words[size_t(part - 1)].isEmpty()) return {};
    const qsizetype keyword = upperCaseCode.indexOf(words[size_t(part - 1)]);
    if (keyword < 0) return {};

    qsizetype start = upperCaseCode.indexOf(u' ', keyword + 1);
    while (start < upperCaseCode.size() && upperCaseCode[start] == u' ') ++start;
    qsizetype end = upperCaseCode.size();
    for (size_t next = size_t(part); next < words.size() && !words[next].isEmpty(); ++next) {
        // The search begins at the part itself, so that the same word in an earlier part is not found.
        const qsizetype at = upperCaseCode.indexOf(words[next], std::max<qsizetype>(start - 1, 0));
        if (at < 0) continue;
        end = at;
        break;
    }
    QStringView code = QStringView(upperCaseCode).sliced(start, std::max<qsizetype>(end - start, 0));
    if (const qsizetype hint = code.indexOf(u" WITH (NOLOCK)"); hint >= 0) code.truncate(hint);
    // Leaves out a comment at the end of the part, because it would also comment out any text that is appended.
    return {int(start) + 1, statement.sliced(start, code.trimmed().size())};
}

}  // namespace

TQueryResult QueryParse(const QString& statement, TQueryType type, int part) {
    return FindPart(statement, ToUpperCaseCode(statement), type, part);
}

QString GetNoLockHint() { return IsOnSqlServer() ? u" WITH (NOLOCK) "_s : u" "_s; }

namespace {

// Returns the positions behind the tables of a FROM list, where a hint belongs. A hint may not follow the condition of
// a join.
std::vector<qsizetype> FindTableEnds(QStringView tables) {
    std::vector<qsizetype> ends;
    qsizetype tableEnd = 0;
    int depth = 0;
    bool expectsTable = true;
    for (qsizetype i = 0; i < tables.size();) {
        const QChar c = tables[i];
        if (c.isSpace()) {
            ++i;
            continue;
        }
        qsizetype end = i + 1;
        if (c.isLetterOrNumber() || c == u'_' || c == u'#' || c == u'[')
            while (end < tables.size() && !tables[end].isSpace() && !u"(),"_s.contains(tables[end])) ++end;
        const QString word = UpperAscii(tables.sliced(i, end - i).toString());
        i = end;
        if (word == u"(" && depth++ == 0) {  // a subselect, a function or an existing hint gets no hint
            tableEnd = 0;
            expectsTable = false;
        }
        if (word == u")") --depth;
        if (depth > 0 || word == u")") continue;

        // Only a comma and JOIN are followed by a table. LEFT and RIGHT may also be functions.
        const bool joins = word == u"," || word == u"JOIN";
        if (joins || word == u"ON" || word == u"INNER" || word == u"LEFT" || word == u"RIGHT" || word == u"FULL" ||
            word == u"CROSS" || word == u"OUTER") {
            if (tableEnd > 0) ends.push_back(std::exchange(tableEnd, 0));
            expectsTable = joins;
        } else if (expectsTable) {
            tableEnd = end;  // behind the name, then behind its alias
        }
    }
    if (tableEnd > 0) ends.push_back(tableEnd);
    return ends;
}

}  // namespace

QString SQLWithNoLock(const QString& statement) {
    if (!IsOnSqlServer()) return statement;
    const QString upperCaseCode = ToUpperCaseCode(statement);
    if (!upperCaseCode.contains(u"SELECT")) return statement;
    const TQueryResult tables = FindPart(statement, upperCaseCode, qtSelect, 2);
    if (tables.Query.isEmpty()) return statement;
    const qsizetype start = tables.Index - 1;
    const QStringView list = QStringView(upperCaseCode).sliced(start, tables.Query.size());
    const bool joined = list.contains(u" JOIN ") || list.contains(u" JOIN(") || list.contains(u")JOIN");
    const std::vector<qsizetype> ends = joined ? FindTableEnds(list) : std::vector{list.size()};
    QString result = statement;
    for (auto end = ends.rbegin(); end != ends.rend(); ++end)
        if (!QStringView(upperCaseCode).sliced(start + *end).trimmed().startsWith(u"WITH (NOLOCK)"))
            result.insert(start + *end, GetNoLockHint());
    return result;
}

QString AddWorkplaceSQLPrefix(bool isWorkPlace, TDataBaseType database, const QString& statement) {
    static const QString marker = u"/* ZELVAR_WORKPLACE_SYSTEM */"_s;
    static const QString wait = u"SET LOCK_TIMEOUT 1000000;\r\n"_s;
    const bool isMarked = statement.contains(u'/') && statement.contains(marker);
    if ((!isWorkPlace && !isMarked) || statement.contains(wait)) return statement;
    if (database == dtMsSQL) return wait + statement + u"\r\nSET LOCK_TIMEOUT -1;\r\n"_s;
    return statement.startsWith(marker) ? statement : marker + u"\r\n"_s + statement;
}

QString SubstituteParams(const QString& statement, const TZelParams& params) {
    if (!statement.contains(u'$') && !statement.contains(u'#')) return statement;
    QString result;
    const QString code = MaskTextsAndComments(statement);
    for (qsizetype i = 0; i < statement.size(); ++i) {
        const QChar c = statement[i];
        const bool marker =
            (code[i] == u'$' || code[i] == u'#') && i + 1 < code.size() && code[i + 1] >= u'0' && code[i + 1] <= u'9';
        if (!marker) {
            result += c;
            continue;
        }
        const QString& value = params[size_t(statement[++i].unicode() - u'0')];
        result += c == u'$' ? QuotedSQLStr(value) : value;
    }
    return result;
}

QString RedirectCurrencyTableName(const QString& table) {
    const bool redirected = Session().YTLSirket() && SameName(QStringView(table).trimmed(), u"DOVIZ");
    return redirected ? u"YTLDOVIZ"_s : table;
}

QString RedirectCurrencyTable(const QString& statement, TDataBaseType database) {
    if (!ThreadSession || !ThreadSession->YTLSirket()) return statement;
    const TQueryResult tables = QueryParse(statement, qtSelect, 2);
    const QString upper = ToUpperCaseCode(tables.Query);
    const auto isPart = [&upper](qsizetype at) { return at < 0 || at >= upper.size() || u" ,."_s.contains(upper[at]); };
    const QString word = u"DOVIZ"_s;
    for (qsizetype at = upper.indexOf(word); at >= 0; at = upper.indexOf(word, at + 1)) {
        if (!isPart(at - 1) || !isPart(at + word.size())) continue;
        // The alias keeps the old name, so that the rest of the statement can still use it.
        const QString replacement = database == dtOracle ? u"YTLDOVIZ DOVIZ"_s : u"YTLDOVIZ AS DOVIZ"_s;
        return QString(statement).replace(tables.Index - 1 + at, word.size(), replacement);
    }
    return statement;
}

QString PrepareSQLText(bool isWorkPlace, TDataBaseType database, const QString& statement) {
    const QString text = AddWorkplaceSQLPrefix(isWorkPlace, database, statement);
    return database == dtMsSQL ? MapTurkishLetters(text) : text.trimmed();
}

QString MapTurkishLetters(const QString& statement) {
    QString text = statement.trimmed();
    if (ThreadSession) {
        const TZelvarCulture culture = ThreadSession->ZelvarCulture();
        if (ThreadSession->AutoTranslateChar() || culture == ncRussian || culture == ncUkrayna) return text;
    }
    return WithWesternLetters(text);
}
