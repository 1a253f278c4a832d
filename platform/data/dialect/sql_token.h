#pragma once

#include <QString>
#include <vector>

enum class SqlTokenKind {
    End,
    Word,        // a keyword or name: SELECT, PERSON, #KEY1, ##VISITORS, @@identity
    QuotedName,  // "x" or [x]
    Text,        // 'x'; a quote inside is doubled
    Integer,
    Decimal,
    Parameter,  // ?
    Sign,
};

struct SqlToken {
    SqlTokenKind kind = SqlTokenKind::End;
    qsizetype from = 0;
    qsizetype to = 0;

    bool IsLiteral() const {
        return kind == SqlTokenKind::Text || kind == SqlTokenKind::Integer || kind == SqlTokenKind::Decimal;
    }
};

// Returns the next token from `position` on, without blanks and comments. A number ends where a word begins, so 2023AND
// is two tokens. Raises ESqlError for an unfinished literal or comment, and for a character that no statement contains.
SqlToken NextSqlToken(QStringView text, qsizetype position);

// Returns the content of a text literal or quoted name.
QString RemoveSqlQuotes(QStringView token);

// A statement without the values of its literals. Statements that differ only in these values have the same key, and
// share one translation.
struct SqlShape {
    QString key;
    std::vector<SqlToken> literals;  // in the order of the text

    void Scan(QStringView text);
};
