/*
 * Cuts a batch into tokens and provides the small reading steps from which the grammar methods are
 * built. The constructor reads the tokens at once, and tokenIndex_ then marks the next unread one.
 * The Is methods only test, the Skip methods move on if they find what was asked for, and the
 * Expect and Read methods raise an error otherwise.
 */
#include "platform/data/dialect/sql_parser.h"

#include "platform/data/dialect/sql_errors.h"

// Literals and parameters are counted apart and other tokens get -1, so valueIndexes_ runs in step
// with tokens_. In A = 5 AND B = 'x', the 5 gets 0 and 'x' gets 1. The End token is stored too,
// since Peek returns it for a position past the end.
SqlParser::SqlParser(QStringView text) : text_(text) {
    int literals = 0;
    int parameters = 0;
    SqlToken token;
    do {
        token = NextSqlToken(text, token.to);
        tokens_.push_back(token);
        valueIndexes_.push_back(token.IsLiteral()                       ? literals++
                                : token.kind == SqlTokenKind::Parameter ? parameters++
                                                                        : -1);
    } while (token.kind != SqlTokenKind::End);
}

bool SqlParser::IsOneOf(QStringView word, Words words) {
    return std::any_of(words.begin(), words.end(),
                       [&](const char16_t* each) { return SameName(word, QStringView(each)); });
}

// A quoted name has a kind of its own, so it never counts as a keyword.
bool SqlParser::IsWord(QStringView word, int ahead) const {
    return Peek(ahead).kind == SqlTokenKind::Word && SameName(TextOf(Peek(ahead)), word);
}

bool SqlParser::IsSign(QStringView sign, int ahead) const {
    return Peek(ahead).kind == SqlTokenKind::Sign && TextOf(Peek(ahead)) == sign;
}

bool SqlParser::SkipWord(QStringView word) {
    if (!IsWord(word)) return false;
    ++tokenIndex_;
    return true;
}

// Moves on only once every word has matched, so a caller can try LEFT JOIN and then LEFT OUTER
// JOIN from the same position.
bool SqlParser::SkipWords(Words words) {
    int ahead = 0;
    for (const char16_t* word : words)
        if (!IsWord(word, ahead++)) return false;
    tokenIndex_ += words.size();
    return true;
}

bool SqlParser::SkipSign(QStringView sign) {
    if (!IsSign(sign)) return false;
    ++tokenIndex_;
    return true;
}

void SqlParser::ExpectWord(QStringView word) {
    if (!SkipWord(word)) Refuse();
}

void SqlParser::ExpectSign(QStringView sign) {
    if (!SkipSign(sign)) Refuse();
}

// Words that end an expression or a table list, so they can't be names.
bool SqlParser::IsReserved(QStringView word) {
    // ParseAlias accepts a name without AS. Without WHERE in this list, FROM T WHERE would make
    // WHERE the alias of T.
    return IsOneOf(
        word,
        {u"SELECT",    u"FROM",   u"WHERE",  u"GROUP",  u"HAVING", u"ORDER",  u"BY",       u"UNION",   u"EXCEPT",
         u"INTERSECT", u"ON",     u"INNER",  u"LEFT",   u"RIGHT",  u"FULL",   u"CROSS",    u"OUTER",   u"JOIN",
         u"WITH",      u"AS",     u"AND",    u"OR",     u"NOT",    u"IN",     u"LIKE",     u"BETWEEN", u"IS",
         u"NULL",      u"EXISTS", u"CASE",   u"WHEN",   u"THEN",   u"ELSE",   u"END",      u"BEGIN",   u"IF",
         u"INSERT",    u"INTO",   u"VALUES", u"UPDATE", u"SET",    u"DELETE", u"EXEC",     u"EXECUTE", u"DISTINCT",
         u"TOP",       u"ALL",    u"CREATE", u"TABLE",  u"DROP",   u"ALTER",  u"TRUNCATE", u"DBCC",    u"DECLARE",
         u"COLLATE",   u"ESCAPE", u"OVER",   u"ASC",    u"DESC",   u"FOR",    u"OPTION",   u"WHILE",   u"PRINT",
         u"RETURN",    u"MERGE",  u"USE",    u"GO"});
}

bool SqlParser::IsName() const {
    const SqlToken& token = Peek();
    return token.kind == SqlTokenKind::QuotedName || (token.kind == SqlTokenKind::Word && !IsReserved(TextOf(token)));
}

QString SqlParser::ReadName() {
    if (!IsName()) Refuse();
    return ReadAnyName();
}

QString SqlParser::ReadAnyName() {
    const SqlToken& token = Peek();
    if (token.kind != SqlTokenKind::Word && token.kind != SqlTokenKind::QuotedName) Refuse();
    // The reference points into tokens_, so it still means the name just read after the index has
    // moved.
    ++tokenIndex_;
    return token.kind == SqlTokenKind::Word ? TextOf(token).toString() : RemoveSqlQuotes(TextOf(token));
}

int SqlParser::ReadFixedInteger() {
    const bool negative = SkipSign(u"-");
    if (Peek().kind != SqlTokenKind::Integer) Refuse();
    // The literal's number is taken while the index still points to it. A minus is a token of its
    // own and isn't recorded.
    fixedLiterals_.push_back(valueIndexes_[tokenIndex_]);
    bool fits = false;
    const int value = TextOf(Peek()).toInt(&fits);
    if (!fits) Refuse();
    ++tokenIndex_;
    return negative ? -value : value;
}

void SqlParser::Refuse() const {
    const SqlToken& token = Peek();
    // This call doesn't return, so the message below is only for text that goes on. That one shows
    // at most 40 characters of the token.
    if (token.kind == SqlTokenKind::End) Refuse(SqlSyntax, u"İfade yarım kalmış"_s, token.from);
    Refuse(
        SqlSyntax,
        u"'%1' yakınında hatalı sözdizimi"_s.arg(TextOf(token).first(std::min<qsizetype>(40, token.to - token.from))),
        token.from);
}

void SqlParser::Refuse(int error, const QString& why, qsizetype place) const {
    RaiseSqlError(error, u"%1 (%2)."_s.arg(why, QuoteSqlPlace(text_, place, 1)));
}
