/*
 * Cuts the text of a statement into tokens, one per call of NextSqlToken, which needs only the
 * text and the position where the last token ended. Tokens hold offsets into the text, not copies,
 * so the text must outlive their use. SqlShape::Scan runs through all tokens and separates the
 * literals from the rest of the statement. Unclosed quotes and comments and unexpected characters
 * raise an SQL error.
 */
#include <array>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_token.h"

namespace {

// The order matters: NextSqlToken tests for `>= Digit` to accept both digits and letters inside a
// word.
enum CharacterClass : quint8 { Other, Blank, Digit, Letter };

constexpr auto CharacterClasses = [] {
    std::array<quint8, 128> classes{};
    for (const char c : {' ', '\t', '\n', '\r', '\v', '\f'}) classes[size_t(c)] = Blank;
    for (char c = '0'; c <= '9'; ++c) classes[size_t(c)] = Digit;
    for (char c = 'a'; c <= 'z'; ++c) classes[size_t(c)] = classes[size_t(c - 32)] = Letter;
    // These characters may start a word, so `#temp` and `@x` are single tokens.
    for (const char c : {'_', '#', '@', '$'}) classes[size_t(c)] = Letter;
    return classes;
}();

CharacterClass ClassOf(QChar c) {
    if (c.unicode() < 128) return CharacterClass(CharacterClasses[c.unicode()]);
    // Letters beyond ASCII, such as ş, may stand in names without quotes.
    if (c.isLetter()) return Letter;
    return c.isSpace() ? Blank : Other;
}

[[noreturn]] void RaiseUnclosed(int number, const QString& what, QStringView text, qsizetype from) {
    RaiseSqlError(number, u"%1 kapatılmamış (%2)."_s.arg(what, QuoteSqlPlace(text, from, text.size())));
}

// Returns the position behind the closing quote. A doubled quote stands for one character of the
// content and is stepped over: in `'a''b'` the search finds 2, sees another quote at 3, goes on
// from 4, finds 5 and returns 6.
qsizetype FindClosingQuote(QStringView text, qsizetype from, QChar closing) {
    for (qsizetype i = from + 1;; i += 2) {
        i = text.indexOf(closing, i);
        if (i < 0) RaiseUnclosed(SqlUnclosedQuote, u"Tırnak"_s, text, from);
        if (i + 1 == text.size() || text[i + 1] != closing) return i + 1;
    }
}

qsizetype FindEndOfComment(QStringView text, qsizetype from) {
    int open = 0;
    for (qsizetype i = from; i + 1 < text.size();) {
        if (text[i] == u'/' && text[i + 1] == u'*') {
            ++open;
            i += 2;
        } else if (text[i] == u'*' && text[i + 1] == u'/') {
            i += 2;
            if (--open == 0) return i;
        } else {
            ++i;
        }
    }
    RaiseUnclosed(SqlUnclosedComment, u"Açıklama"_s, text, from);
}

qsizetype SkipDigits(QStringView text, qsizetype i) {
    while (i < text.size() && ClassOf(text[i]) == Digit) ++i;
    return i;
}

SqlToken ReadNumber(QStringView text, qsizetype from) {
    SqlToken token{SqlTokenKind::Integer, from, SkipDigits(text, from)};
    if (token.to < text.size() && text[token.to] == u'.') {
        token.kind = SqlTokenKind::Decimal;
        token.to = SkipDigits(text, token.to + 1);
    }
    // An exponent needs a digit, so 5ELSE is the number 5 and the word ELSE.
    if (token.to < text.size() && (text[token.to] == u'e' || text[token.to] == u'E')) {
        qsizetype digits = token.to + 1;
        if (digits < text.size() && (text[digits] == u'+' || text[digits] == u'-')) ++digits;
        // The exponent is taken only once a digit is certain: `1e-3` is one decimal, while `1e-`
        // ends the number after 1.
        if (digits < text.size() && ClassOf(text[digits]) == Digit) {
            token.kind = SqlTokenKind::Decimal;
            token.to = SkipDigits(text, digits);
        }
    }
    // The number read so far must be exactly the digit 0, so `10x` isn't caught here.
    const bool hexadecimal = token.to == from + 1 && text[from] == u'0' && token.to < text.size() &&
                             (text[token.to] == u'x' || text[token.to] == u'X');
    if (hexadecimal)
        RaiseSqlError(SqlNotUnderstood, u"İkili sabitler desteklenmiyor (%1)."_s.arg(QuoteSqlPlace(text, from, 2)));
    return token;
}

// Gives a null character beyond the end, so callers can look ahead without testing the length.
QChar CharacterAt(QStringView text, qsizetype i) { return i < text.size() ? text[i] : QChar(); }

qsizetype FindEndOfSign(QStringView text, qsizetype from) {
    const char16_t first = text[from].unicode();
    const char16_t second = CharacterAt(text, from + 1).unicode();
    const bool compares = first == u'<' || first == u'>' || first == u'!';
    // Signs of two characters are tried first; otherwise `<=` would be split into `<` and `=`.
    if (compares && (second == u'=' || (first == u'<' && second == u'>'))) return from + 2;
    if (first == u'!' && (second == u'<' || second == u'>')) return from + 2;
    if (first == u'|' && second == u'|') return from + 2;
    static constexpr auto isSign = [] {
        std::array<bool, 128> signs{};
        // The exclamation mark isn't in the list, so it is accepted only as part of `!=`, `!<` or
        // `!>`.
        for (const char c : std::string_view("()+-*/%=<>,.;&|^~")) signs[size_t(c)] = true;
        return signs;
    }();
    if (first < isSign.size() && isSign[first]) return from + 1;
    RaiseSqlError(SqlSyntax, u"Beklenmeyen karakter (%1)."_s.arg(QuoteSqlPlace(text, from, 1)));
}

}  // namespace

SqlToken NextSqlToken(QStringView text, qsizetype i) {
    // Blanks and comments may alternate, so this repeats until neither is found. A line comment
    // stops at its line break, which the next round skips as a blank.
    for (;;) {
        while (i < text.size() && ClassOf(text[i]) == Blank) ++i;
        if (CharacterAt(text, i) == u'-' && CharacterAt(text, i + 1) == u'-') {
            const qsizetype end = text.indexOf(u'\n', i);
            i = end < 0 ? text.size() : end;
        } else if (CharacterAt(text, i) == u'/' && CharacterAt(text, i + 1) == u'*') {
            i = FindEndOfComment(text, i);
        } else {
            break;
        }
    }
    if (i == text.size()) return {SqlTokenKind::End, i, i};

    const QChar c = text[i];
    const QChar next = CharacterAt(text, i + 1);
    switch (ClassOf(c)) {
        case Letter: {
            // In N'abc' the token begins at the quote, not at the N, so that RemoveSqlQuotes finds
            // a quote at both ends.
            if ((c == u'N' || c == u'n') && next == u'\'')
                return {SqlTokenKind::Text, i + 1, FindClosingQuote(text, i + 1, u'\'')};
            qsizetype end = i + 1;
            while (end < text.size() && ClassOf(text[end]) >= Digit) ++end;
            return {SqlTokenKind::Word, i, end};
        }
        case Digit: return ReadNumber(text, i);
        default: break;
    }
    if (c == u'\'') return {SqlTokenKind::Text, i, FindClosingQuote(text, i, u'\'')};
    if (c == u'"') return {SqlTokenKind::QuotedName, i, FindClosingQuote(text, i, u'"')};
    if (c == u'[') return {SqlTokenKind::QuotedName, i, FindClosingQuote(text, i, u']')};
    if (c == u'?') return {SqlTokenKind::Parameter, i, i + 1};
    if (c == u'.' && ClassOf(next) == Digit) return {SqlTokenKind::Decimal, i, SkipDigits(text, i + 1)};
    return {SqlTokenKind::Sign, i, FindEndOfSign(text, i)};
}

// Expects a token with both its quotes. The last character tells which one was doubled inside:
// `[a]]b]` becomes `a]b`.
QString RemoveSqlQuotes(QStringView token) {
    const QChar closing = token.back();
    QString value = token.sliced(1, token.size() - 2).toString();
    if (value.contains(closing)) value.replace(QString(2, closing), QString(closing));
    return value;
}

// Builds a key in which each literal is replaced by its kind. `A = 5` and `A = 7` share a key, but
// `A = 'x'` has another one. Blanks and comments are copied unchanged, so they do make keys
// differ.
void SqlShape::Scan(QStringView text) {
    key.resize(0);
    key.reserve(text.size());
    literals.clear();
    qsizetype copied = 0;
    for (SqlToken token = NextSqlToken(text, 0); token.kind != SqlTokenKind::End;
         token = NextSqlToken(text, token.to)) {
        if (!token.IsLiteral()) continue;
        key += text.sliced(copied, token.from - copied);
        key += QChar(ushort(token.kind));  // a control character, which no statement contains
        copied = token.to;
        literals.push_back(token);
    }
    key += text.sliced(copied);
}
