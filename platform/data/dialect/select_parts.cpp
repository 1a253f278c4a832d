#include "platform/data/dialect/select_parts.h"

#include <algorithm>

#include "platform/data/dialect/sql_token.h"
#include "platform/data/driver.h"
#include "platform/runtime/text.h"

namespace {

bool IsOneOf(QStringView word, std::initializer_list<QStringView> words) {
    return std::ranges::any_of(words, [word](QStringView other) { return SameName(word, other); });
}

// Goes over the words and signs of a statement that stand in no brackets.
class OuterTokens {
public:
    explicit OuterTokens(QStringView text) : text_(text) { Next(); }

    void Next() {
        do {
            token_ = NextSqlToken(text_, token_.to);
            const QChar sign = token_.kind == SqlTokenKind::Sign ? text_[token_.from] : QChar();
            depth_ += sign == u'(' ? 1 : sign == u')' ? -1 : 0;
        } while (depth_ > 0 && !AtEnd());
    }
    bool AtEnd() const { return token_.kind == SqlTokenKind::End; }
    QStringView Text() const { return text_.sliced(token_.from, token_.to - token_.from); }
    qsizetype From() const { return AtEnd() ? text_.size() : token_.from; }
    qsizetype To() const { return token_.to; }

private:
    QStringView text_;
    SqlToken token_;
    int depth_ = 0;
};

}  // namespace

std::optional<SelectParts> TakeSelectApart(const QString& statement) {
    OuterTokens token(statement);
    if (token.AtEnd() || !SameName(token.Text(), u"SELECT")) return std::nullopt;
    const qsizetype columns = token.To();
    while (!token.AtEnd() && !SameName(token.Text(), u"FROM")) token.Next();
    if (token.AtEnd()) return std::nullopt;
    const qsizetype from = token.From();
    const qsizetype tables = token.To();
    const auto endsRows = [&token] {
        return IsOneOf(token.Text(),
                       {u"GROUP", u"HAVING", u"ORDER", u"UNION", u"EXCEPT", u"INTERSECT", u"OPTION", u";"});
    };
    while (!token.AtEnd() && !SameName(token.Text(), u"WHERE") && !endsRows()) token.Next();

    SelectParts parts;
    parts.columns = statement.sliced(columns, from - columns).trimmed();
    const QStringView tableText = QStringView(statement).sliced(tables, token.From() - tables);
    parts.tables = tableText.trimmed().toString();
    const qsizetype blanks = tableText.size() - (tableText.trimmed().end() - tableText.begin());
    parts.rest = statement.sliced(token.From() - blanks);
    while (!token.AtEnd() && !endsRows()) token.Next();
    parts.isListOfRows = token.AtEnd();
    return parts;
}

bool IsClosedExpression(QStringView text) {
    try {
        int depth = 0;
        qsizetype end = 0;
        for (SqlToken token = NextSqlToken(text, 0);; token = NextSqlToken(text, end)) {
            const bool isEnd = token.kind == SqlTokenKind::End;
            // Between two tokens stand blanks, or a comment.
            const qsizetype next = isEnd ? text.size() : token.from;
            if (!text.sliced(end, next - end).trimmed().isEmpty()) return false;
            if (isEnd) return depth == 0 && end > 0;
            const QChar sign = token.kind == SqlTokenKind::Sign ? text[token.from] : QChar();
            depth += sign == u'(' ? 1 : sign == u')' ? -1 : 0;
            if (depth < 0 || sign == u';') return false;
            end = token.to;
        }
    } catch (const ESqlError&) {
        return false;
    }
}
