#pragma once

#include <QString>
#include <vector>

enum class SqlTokenKind {
    End,
    Word,        // a keyword or name: SELECT, PERSON, #KEY1, ##VISITORS, @@identity
    QuotedName,  // "x" or [x]
    Text,        // 'x', its quotes doubled inside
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

// The token at or behind `position`; blanks and comments are passed over. A number ends where a word begins:
// 2023AND is two tokens. Raises ESqlError for an unfinished literal or comment and for signs that no statement has.
SqlToken NextSqlToken(QStringView text, qsizetype position);

// What a literal or quoted name says, without its quotes.
QString RemoveSqlQuotes(QStringView token);

// A statement without the values of its literals: texts that differ in nothing else share one translation.
struct SqlShape {
    QString key;
    std::vector<SqlToken> literals;  // in the order of the text

    void Scan(QStringView text);
};
