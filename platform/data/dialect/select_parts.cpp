#include "platform/data/dialect/select_parts.h"

#include <QStringList>
#include <algorithm>
#include <utility>

#include "platform/data/dialect/sql_token.h"
#include "platform/data/driver.h"
#include "platform/runtime/text.h"

namespace {

bool IsOneOf(QStringView word, std::initializer_list<QStringView> words) {
    return std::ranges::any_of(words, [word](QStringView other) { return SameName(word, other); });
}

// Reads the words and signs of a statement, and skips what stands in brackets.
class OuterTokens {
public:
    explicit OuterTokens(QStringView text) : text_(text) { Next(); }

    void Next() {
        endOfPrevious_ = token_.to;
        do {
            token_ = NextSqlToken(text_, token_.to);
            const QChar sign = token_.kind == SqlTokenKind::Sign ? text_[token_.from] : QChar();
            depth_ += sign == u'(' ? 1 : sign == u')' ? -1 : 0;
        } while (depth_ > 0 && !AtEnd());
    }
    bool AtEnd() const { return token_.kind == SqlTokenKind::End; }
    QStringView Text() const { return text_.sliced(token_.from, token_.to - token_.from); }
    qsizetype To() const { return token_.to; }
    qsizetype EndOfPrevious() const { return endOfPrevious_; }  // where the token before this one ends

private:
    QStringView text_;
    SqlToken token_;
    qsizetype endOfPrevious_ = 0;
    int depth_ = 0;
};

// Whether a name is no variable, no link to another server, and no marker that is replaced before a statement is sent.
// A marker that is replaced by nothing could turn the signs around it into a comment.
bool IsOrdinaryName(QStringView name) {
    constexpr QStringView signsOfCaptions = u"_ %()./";
    return std::ranges::all_of(name, [&](QChar c) { return c.isLetterOrNumber() || signsOfCaptions.contains(c); });
}

bool IsReadOnlyWord(QStringView word, QStringView behind) {
    // After these prefixes, Oracle accepts any sign as the quote, so a text may end elsewhere than it seems to.
    if (IsOneOf(word, {u"Q", u"NQ"}) && behind.startsWith(u'\'')) return false;
    if (SameName(word, u"NEXT") && behind.trimmed().startsWith(u"VALUE", Qt::CaseInsensitive)) return false;
    return !IsOneOf(word, {u"INTO", u"INSERT", u"UPDATE", u"DELETE", u"MERGE", u"EXEC", u"EXECUTE", u"CREATE", u"ALTER",
                           u"DROP", u"TRUNCATE", u"GRANT", u"OPENROWSET", u"OPENQUERY", u"OPENDATASOURCE", u"NEXTVAL"});
}

// SQL Server needs no semicolon between two statements, so any word that can begin one may do so. All these words are
// reserved: a column can only have such a name in quotes.
bool CanBeginStatement(QStringView word, QStringView before, int depth) {
    if (SameName(word, u"SELECT"))
        return depth == 0 && !before.isEmpty() &&
               !IsOneOf(before, {u"UNION", u"ALL", u"EXCEPT", u"INTERSECT", u"MINUS"});
    static const QStringList words =
        u"BACKUP BEGIN BULK CHECKPOINT CLOSE COMMIT DBCC DEALLOCATE DECLARE DENY GOTO IF KILL OPEN PRINT RAISERROR "
        "RECONFIGURE RESTORE REVERT REVOKE ROLLBACK SAVE SET SETUSER SHUTDOWN TRIGGER UPDATETEXT USE WAITFOR WHILE "
        "WRITETEXT"_s.split(u' ');
    return words.contains(word, Qt::CaseInsensitive);
}

bool MayStandInExpression(QStringView text, const SqlToken& token) {
    const QStringView written = text.sliced(token.from, token.to - token.from);
    switch (token.kind) {
        case SqlTokenKind::Word: return IsOrdinaryName(written) && IsReadOnlyWord(written, text.sliced(token.to));
        case SqlTokenKind::QuotedName: return IsOrdinaryName(written.sliced(1, written.size() - 2));
        case SqlTokenKind::Parameter: return false;
        default: return written != u";";
    }
}

}  // namespace

std::optional<SelectParts> SplitSelect(const QString& statement) {
    OuterTokens token(statement);
    if (token.AtEnd() || !SameName(token.Text(), u"SELECT")) return std::nullopt;
    const qsizetype columns = token.To();
    while (!token.AtEnd() && !SameName(token.Text(), u"FROM")) token.Next();
    if (token.AtEnd()) return std::nullopt;
    const qsizetype from = token.EndOfPrevious();
    const qsizetype tables = token.To();
    const auto endsListOfRows = [&token] {
        return IsOneOf(token.Text(),
                       {u"GROUP", u"HAVING", u"ORDER", u"UNION", u"EXCEPT", u"INTERSECT", u"OPTION", u";"});
    };
    while (!token.AtEnd() && !SameName(token.Text(), u"WHERE") && !endsListOfRows()) token.Next();

    SelectParts parts;
    parts.columns = statement.sliced(columns, from - columns).trimmed();
    parts.tables = statement.sliced(tables, token.EndOfPrevious() - tables).trimmed();
    parts.rest = statement.sliced(token.EndOfPrevious());
    for (; !token.AtEnd(); token.Next()) {
        if (endsListOfRows()) parts.isListOfRows = false;
        if (SameName(token.Text(), u"GROUP")) parts.isGrouped = true;
    }
    return parts;
}

bool IsClosedExpression(QStringView text) {
    try {
        int depth = 0;
        qsizetype end = 0;
        QStringView before;
        for (SqlToken token = NextSqlToken(text, 0);; token = NextSqlToken(text, end)) {
            const bool isEnd = token.kind == SqlTokenKind::End;
            // Between two tokens there can only be blanks, the N of a Unicode text, or a comment, which is refused.
            const QStringView between = text.sliced(end, token.from - end).trimmed();
            if (!between.isEmpty() && !(token.kind == SqlTokenKind::Text && SameName(between, u"N"))) return false;
            if (isEnd) return depth == 0 && end > 0;
            const QChar sign = token.kind == SqlTokenKind::Sign ? text[token.from] : QChar();
            depth += sign == u'(' ? 1 : sign == u')' ? -1 : 0;
            if (depth < 0 || !MayStandInExpression(text, token)) return false;
            const QStringView written = text.sliced(token.from, token.to - token.from);
            if (CanBeginStatement(written, std::exchange(before, written), depth)) return false;
            end = token.to;
        }
    } catch (const ESqlError&) {
        return false;
    }
}
