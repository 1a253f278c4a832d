/*
 * Builds the tree of a select by recursive descent. ParseSelect reads the parts joined by UNION,
 * EXCEPT or INTERSECT and then the ORDER BY for the whole, while ParseSelectWithoutOrder reads one
 * part, clause by clause. Brackets and derived tables lead back to ParseSelect. The methods share
 * tokenIndex_, and each goes on where the one before it stopped, so clauses are tried in the order
 * in which SQL writes them.
 */
#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"

std::unique_ptr<SqlSelect> SqlParser::ParseSelect() {
    // Every nested select passes through here, so this one guard limits their depth.
    const Depth depth(*this);
    std::unique_ptr<SqlSelect> select = ParseSelectWithoutOrder();
    for (;;) {
        QString word = UpperAscii(TextOf(Peek()).toString());
        if (Peek().kind != SqlTokenKind::Word || !IsOneOf(word, {u"UNION", u"EXCEPT", u"INTERSECT"})) break;
        ++tokenIndex_;
        if (SkipWord(u"ALL")) word += u" ALL";
        // The first part's node stands for the whole union. If that part came in brackets with its
        // own ORDER BY, the order would wrongly apply to the whole result.
        if (!select->order.empty()) Refuse();
        select->unions.emplace_back(word, ParseSelectWithoutOrder());
    }
    if (SkipWords({u"ORDER", u"BY"})) select->order = ParseOrder();
    if (!select->top && SkipWord(u"LIMIT"))
        select->top = ParseValue();  // the engine's word for TOP, which its views use
    if (SkipWord(u"OPTION")) {
        ExpectSign(u"(");
        while (!SkipSign(u")")) {
            // Peek returns the End token again and again, so without this check unfinished text
            // would keep the loop running.
            if (Peek().kind == SqlTokenKind::End) Refuse();
            ++tokenIndex_;
        }
    }
    return select;
}

std::unique_ptr<SqlSelect> SqlParser::ParseSelectWithoutOrder() {
    if (SkipSign(u"(")) {
        // A part in brackets may have its own unions and ORDER BY, so it is read as a whole
        // select.
        std::unique_ptr<SqlSelect> select = ParseSelect();
        ExpectSign(u")");
        return select;
    }
    auto select = std::make_unique<SqlSelect>();
    select->place = Peek().from;
    ExpectWord(u"SELECT");
    SkipWord(u"ALL");
    select->distinct = SkipWord(u"DISTINCT");
    if (SkipWord(u"TOP")) select->top = ParseTop();
    if (SkipWord(u"DISTINCT")) select->distinct = true;
    do select->items.push_back(ParseItem());
    while (SkipSign(u","));
    if (SkipWord(u"FROM")) select->sources = ParseSources();
    if (SkipWord(u"WHERE")) select->where = ParseCondition();
    if (SkipWords({u"GROUP", u"BY"})) select->group = ParseValueList();
    if (SkipWord(u"HAVING")) select->having = ParseCondition();
    return select;
}

SqlNodePtr SqlParser::ParseTop() {
    SqlNodePtr top;
    if (SkipSign(u"(")) {
        top = ParseValue();
        ExpectSign(u")");
    } else {
        if (Peek().kind != SqlTokenKind::Integer && Peek().kind != SqlTokenKind::Parameter) Refuse();
        // Without brackets only a single value is read. In TOP 5 * FROM T, ParseValue would take
        // the star for a multiplication sign.
        top = ParseCollatedValue();
    }
    if (IsWord(u"PERCENT") || (IsWord(u"WITH") && IsWord(u"TIES", 1)))
        Refuse(SqlNotUnderstood, u"TOP yalnız satır sayısıyla kullanılabilir"_s, Peek().from);
    return top;
}

SqlItem SqlParser::ParseItem() {
    SqlItem item;
    if (IsSign(u"*")) {
        item.value = NewNode(SqlNodeKind::Star);
        ++tokenIndex_;
        return item;
    }
    item.value = ParseValue();
    // ParseValue stops at the equals sign, so in TOTAL = PRICE * 2 it first reads TOTAL as a
    // column. That name then becomes the alias of the value that follows.
    if (item.value->kind == SqlNodeKind::Column && item.value->qualifier.isEmpty() && SkipSign(u"=")) {  // NAME = value
        item.alias = item.value->word;
        item.value = ParseValue();
    } else if (item.value->kind != SqlNodeKind::Star) {
        item.alias = ParseAlias(true);
    }
    return item;
}

// Reads an alias with or without AS. Returns an empty text when there is none.
QString SqlParser::ParseAlias(bool texts) {
    const bool hasAs = SkipWord(u"AS");
    if (texts && Peek().kind == SqlTokenKind::Text) {
        // The text becomes a name in the tree, so its literal counts as fixed.
        fixedLiterals_.push_back(valueIndexes_[tokenIndex_]);
        return RemoveSqlQuotes(TextOf(tokens_[tokenIndex_++]));
    }
    // After AS a name is required. Without AS, a reserved word such as FROM means that there is no
    // alias.
    if (hasAs) return ReadName();
    return IsName() ? ReadName() : QString();
}

std::vector<std::unique_ptr<SqlSource>> SqlParser::ParseSources() {
    std::vector<std::unique_ptr<SqlSource>> sources;
    sources.push_back(ParseSource());
    for (;;) {
        SqlJoin join = SqlJoin::Comma;
        if (SkipSign(u","))
            join = SqlJoin::Comma;
        else if (SkipWord(u"JOIN") || SkipWords({u"INNER", u"JOIN"}))
            join = SqlJoin::Inner;
        else if (SkipWords({u"LEFT", u"JOIN"}) || SkipWords({u"LEFT", u"OUTER", u"JOIN"}))
            join = SqlJoin::Left;
        else if (SkipWords({u"RIGHT", u"JOIN"}) || SkipWords({u"RIGHT", u"OUTER", u"JOIN"}))
            join = SqlJoin::Right;
        else if (SkipWords({u"FULL", u"JOIN"}) || SkipWords({u"FULL", u"OUTER", u"JOIN"}))
            join = SqlJoin::Full;
        else if (SkipWords({u"CROSS", u"JOIN"}))
            join = SqlJoin::Cross;
        else
            return sources;

        std::unique_ptr<SqlSource> source = ParseSource();
        source->join = join;
        if (join != SqlJoin::Comma && join != SqlJoin::Cross) {
            ExpectWord(u"ON");
            source->on = ParseCondition();
            ParseHints();  // skips a hint that was written after the whole table list
        }
        sources.push_back(std::move(source));
    }
}

std::unique_ptr<SqlSource> SqlParser::ParseSource() {
    // A bracket here always opens a derived table, which must have an alias.
    if (IsSign(u"(")) {
        auto source = std::make_unique<SqlSource>();
        source->place = Peek().from;
        ++tokenIndex_;
        source->select = ParseSelect();
        ExpectSign(u")");
        source->alias = ParseAlias(false);
        if (source->alias.isEmpty()) Refuse();
        return source;
    }
    std::unique_ptr<SqlSource> source = ParseTableName();
    // Hints are tried before the call, since both open with a bracket. In T (NOLOCK) the bracket
    // is used up here, and any other bracket holds the arguments of a table function.
    source->isLocked = ParseHints();
    if (SkipSign(u"(")) {
        source->call = ParseCall(source->name, source->place);
        ParseHints();
    }
    source->alias = ParseAlias(false);
    // Hints may stand before or after the alias, and a lock asked for in either place counts.
    source->isLocked |= ParseHints();
    return source;
}

bool SqlParser::IsHint(QStringView word) {
    return IsOneOf(word, {u"NOLOCK", u"UPDLOCK", u"ROWLOCK", u"HOLDLOCK", u"TABLOCK", u"TABLOCKX", u"XLOCK",
                          u"READPAST", u"READUNCOMMITTED", u"READCOMMITTED", u"PAGLOCK", u"INDEX"});
}

// Reads hints such as WITH (NOLOCK) or (UPDLOCK). Readers never wait in the embedded engine, so only hints that ask for
// a write lock have an effect.
bool SqlParser::ParseHints() {
    const int bracket = IsWord(u"WITH") ? 1 : 0;
    // Nothing has been read so far, so a bracket or WITH that has another meaning is left to the
    // caller.
    if (!IsSign(u"(", bracket) || !IsHint(TextOf(Peek(bracket + 1)))) return false;
    // For WITH (UPDLOCK) this skips two tokens and lands on UPDLOCK, with one bracket open.
    tokenIndex_ += size_t(bracket) + 1;
    bool locks = false;
    // Counting the brackets lets a hint have arguments of its own, such as INDEX(1). The last step
    // of the loop moves past the closing bracket.
    for (int open = 1; open > 0; ++tokenIndex_) {
        if (Peek().kind == SqlTokenKind::End) Refuse();
        locks |= IsOneOf(TextOf(Peek()), {u"UPDLOCK", u"XLOCK", u"TABLOCKX"});
        if (IsSign(u"(")) ++open;
        if (IsSign(u")")) --open;
    }
    return locks;
}

std::vector<SqlOrderTerm> SqlParser::ParseOrder() {
    std::vector<SqlOrderTerm> terms;
    do {
        SqlOrderTerm term;
        // A term holds either a position or a value. For ORDER BY 2 DESC the position is 2, and
        // its literal counts as fixed because the number is part of the tree.
        if (Peek().kind == SqlTokenKind::Integer)
            term.position = ReadFixedInteger();
        else
            term.value = ParseValue();
        term.descending = SkipWord(u"DESC");
        if (!term.descending) SkipWord(u"ASC");
        terms.push_back(std::move(term));
    } while (SkipSign(u","));
    return terms;
}
