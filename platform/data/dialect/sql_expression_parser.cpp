/*
 * Recursive descent over the token list turns SQL conditions and values into a tree of SqlNode.
 * Each level of precedence parses its operands through the next tighter one: OR, AND, NOT,
 * predicates, sums, products, signs, COLLATE and simple values, and brackets lead back to the
 * loosest level. The methods share tokenIndex_ and leave it behind what they consumed, so each one
 * starts where the previous one stopped. Input that fits no rule ends in Refuse, not in a partial
 * tree.
 */
#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"

void SqlParser::RefuseDepth() const { Refuse(SqlNestedTooDeeply, u"İfade çok derin iç içe"_s, Peek().from); }

// The place is that of the current token, so callers create the node before they step over its
// keyword or sign.
SqlNodePtr SqlParser::NewNode(SqlNodeKind kind) const {
    auto node = std::make_unique<SqlNode>(kind);
    node->place = Peek().from;
    return node;
}

// A lone operand is returned unwrapped. Only a following OR creates a Chain, and further ones
// extend it, so `a OR b OR c` gives one flat node with three parts.
SqlNodePtr SqlParser::ParseCondition() {
    const Depth depth(*this);
    SqlNodePtr first = ParseAndChain();
    if (!IsWord(u"OR")) return first;
    SqlNodePtr any = NewNode(SqlNodeKind::Chain);
    any->word = u"OR"_s;
    any->parts.push_back(std::move(first));
    while (SkipWord(u"OR")) any->parts.push_back(ParseAndChain());
    return any;
}

// AND binds tighter than OR because ParseCondition gets its operands here: `a OR b AND c` becomes
// an OR chain whose second part is an AND chain.
SqlNodePtr SqlParser::ParseAndChain() {
    SqlNodePtr first = ParseNegation();
    if (!IsWord(u"AND")) return first;
    SqlNodePtr all = NewNode(SqlNodeKind::Chain);
    all->word = u"AND"_s;
    all->parts.push_back(std::move(first));
    while (SkipWord(u"AND")) all->parts.push_back(ParseNegation());
    return all;
}

// NOT covers the whole predicate behind it, so `NOT a = b` negates the comparison and not a. The
// method calls itself, so `NOT NOT a` gives two nested nodes.
SqlNodePtr SqlParser::ParseNegation() {
    const Depth depth(*this);
    if (!IsWord(u"NOT")) return ParsePredicate();
    SqlNodePtr negation = NewNode(SqlNodeKind::Not);
    ++tokenIndex_;
    negation->parts.push_back(ParseNegation());
    return negation;
}

// When no predicate follows the value, the bare value is returned. ParseBrackets relies on this to
// read both `(a + b)` and `(a = b)` through ParseCondition.
SqlNodePtr SqlParser::ParsePredicate() {
    if (IsWord(u"EXISTS")) {
        SqlNodePtr exists = NewNode(SqlNodeKind::Exists);
        ++tokenIndex_;
        ExpectSign(u"(");
        exists->select = ParseSelect();
        ExpectSign(u")");
        return exists;
    }
    SqlNodePtr left = ParseValue();
    // This moves `left` away, so a branch that calls it must return its node and never reach the
    // `return left` at the end.
    const auto newNodeWithLeft = [&](SqlNodeKind kind) {
        SqlNodePtr node = NewNode(kind);
        node->parts.push_back(std::move(left));
        return node;
    };

    for (const char16_t* sign : {u"=", u"<>", u"!=", u"<=", u">=", u"<", u">", u"!<", u"!>"}) {
        if (!IsSign(sign)) continue;
        SqlNodePtr comparison = newNodeWithLeft(SqlNodeKind::Operation);
        ++tokenIndex_;
        comparison->word = QString::fromUtf16(sign);
        // The other spellings are folded here, so comparison nodes carry only six operators: `a !<
        // 5` is stored as `a >= 5`.
        if (comparison->word == u"!=") comparison->word = u"<>"_s;
        if (comparison->word == u"!<") comparison->word = u">="_s;
        if (comparison->word == u"!>") comparison->word = u"<="_s;
        comparison->parts.push_back(ParseValue());
        return comparison;
    }
    if (IsWord(u"IS")) {
        SqlNodePtr test = newNodeWithLeft(SqlNodeKind::IsNull);
        ++tokenIndex_;
        test->negated = SkipWord(u"NOT");
        ExpectWord(u"NULL");
        return test;
    }

    // The flag doubles as the look-ahead distance: with NOT, the word after it is tested, and 1 +
    // 1 tokens are then skipped instead of 1. If none of the three words follows, NOT stays
    // unread.
    const bool negated = IsWord(u"NOT");
    if (IsWord(u"BETWEEN", negated)) {
        SqlNodePtr range = newNodeWithLeft(SqlNodeKind::Between);
        tokenIndex_ += 1 + size_t(negated);
        range->negated = negated;
        // The bounds are read as values, not as conditions, so the AND between them is left for
        // ExpectWord. In `x BETWEEN 1 AND 5 AND y = 2`, the second AND goes back to ParseAndChain.
        // The parts are value, lower bound, upper bound.
        range->parts.push_back(ParseValue());
        ExpectWord(u"AND");
        range->parts.push_back(ParseValue());
        return range;
    }
    if (IsWord(u"LIKE", negated)) {
        SqlNodePtr like = newNodeWithLeft(SqlNodeKind::Like);
        tokenIndex_ += 1 + size_t(negated);
        like->negated = negated;
        like->parts.push_back(ParseValue());
        // A third part exists only when an escape character is given.
        if (SkipWord(u"ESCAPE")) like->parts.push_back(ParseValue());
        return like;
    }
    if (IsWord(u"IN", negated)) {
        SqlNodePtr in = newNodeWithLeft(SqlNodeKind::In);
        tokenIndex_ += 1 + size_t(negated);
        in->negated = negated;
        ExpectSign(u"(");
        // A list of values may start with a bracket too, as in `IN ((1 + 2) * 3, 4)`, so the token
        // behind the bracket decides.
        if (IsWord(u"SELECT") || (IsSign(u"(") && IsWord(u"SELECT", 1))) {
            in->select = ParseSelect();
        } else {
            for (SqlNodePtr& value : ParseValueList()) in->parts.push_back(std::move(value));
        }
        ExpectSign(u")");
        return in;
    }
    return left;
}

// The loop makes operators of equal rank group from the left: `a - b - c` becomes `(a - b) - c`.
SqlNodePtr SqlParser::ParseValue() {
    const Depth depth(*this);
    SqlNodePtr left = ParseProduct();
    for (int terms = 1; IsSign(u"+") || IsSign(u"-") || IsSign(u"||") || IsSign(u"&") || IsSign(u"|"); ++terms) {
        // The loop doesn't recurse, but each round pushes the earlier terms one level deeper into
        // the tree. This limit bounds that depth for code that walks the tree recursively;
        // operator number MaxTerms + 1 is refused.
        if (terms > MaxTerms) RefuseDepth();
        left = ParseOperation(std::move(left), &SqlParser::ParseProduct);
    }
    return left;
}

SqlNodePtr SqlParser::ParseProduct() {
    SqlNodePtr left = ParseSignedValue();
    for (int terms = 1; IsSign(u"*") || IsSign(u"/") || IsSign(u"%"); ++terms) {
        if (terms > MaxTerms) RefuseDepth();
        left = ParseOperation(std::move(left), &SqlParser::ParseSignedValue);
    }
    return left;
}

// The current token must be the operator. `next` reads the right operand one level tighter than
// the caller, which leaves a further operator of the same rank to the caller's loop.
SqlNodePtr SqlParser::ParseOperation(SqlNodePtr left, SqlNodePtr (SqlParser::*next)()) {
    SqlNodePtr operation = NewNode(SqlNodeKind::Operation);
    operation->word = TextOf(tokens_[tokenIndex_++]).toString();
    operation->parts.push_back(std::move(left));
    operation->parts.push_back((this->*next)());
    return operation;
}

SqlNodePtr SqlParser::ParseSignedValue() {
    const Depth depth(*this);
    // A plus sign leaves no node. A minus is kept as a Sign node around its operand, so -5 is a
    // Sign over the literal 5.
    if (SkipSign(u"+")) return ParseSignedValue();
    if (!IsSign(u"-") && !IsSign(u"~")) return ParseCollatedValue();
    SqlNodePtr sign = NewNode(SqlNodeKind::Sign);
    sign->word = TextOf(tokens_[tokenIndex_++]).toString();
    sign->parts.push_back(ParseSignedValue());
    return sign;
}

SqlNodePtr SqlParser::ParseCollatedValue() {
    SqlNodePtr value = ParseSimpleValue();
    while (SkipWord(u"COLLATE")) {  // the engine has only one collation
        const qsizetype place = Peek().from;
        const QString name = UpperAscii(ReadName());
        // The prefix test admits names such as Turkish_CI_AS. An accepted clause leaves nothing in
        // the tree.
        if (name != u"TRSQL" && name != u"DATABASE_DEFAULT" && !name.startsWith(u"TURKISH_CI"))
            Refuse(SqlNotUnderstood, u"Bu sıralama düzeni desteklenmiyor"_s, place);
    }
    return value;
}

SqlNodePtr SqlParser::ParseSimpleValue() {
    const SqlToken& token = Peek();
    if (token.IsLiteral() || token.kind == SqlTokenKind::Parameter) {
        SqlNodePtr value = NewNode(token.IsLiteral() ? SqlNodeKind::Literal : SqlNodeKind::Parameter);
        // valueIndexes_ is addressed by token position, so it must be read before tokenIndex_
        // advances. The node keeps this index and a type, not the literal's text; a parameter gets
        // no type here.
        value->index = valueIndexes_[tokenIndex_];
        if (token.kind == SqlTokenKind::Text) value->type = {ftString};
        if (token.kind == SqlTokenKind::Integer) value->type = {ftInteger};
        if (token.kind == SqlTokenKind::Decimal) value->type = {ftFloat};
        ++tokenIndex_;
        return value;
    }
    if (IsSign(u"(")) return ParseBrackets();
    if (IsWord(u"NULL")) {
        SqlNodePtr null = NewNode(SqlNodeKind::Null);
        ++tokenIndex_;
        return null;
    }
    if (IsWord(u"CASE")) return ParseCase();
    const bool isCall = IsSign(u"(", 1);
    if (isCall && IsWord(u"CAST")) return ParseCast();
    if (isCall && IsWord(u"CONVERT")) return ParseConvert();
    // LEFT and RIGHT are reserved for joins, but also names of functions.
    if (IsName() || (isCall && (IsWord(u"LEFT") || IsWord(u"RIGHT")))) return ParseNameOrCall();
    Refuse();
}

SqlNodePtr SqlParser::ParseBrackets() {
    // Created before the bracket is consumed, so that a subselect's place is its opening bracket.
    // Brackets around a condition or value leave no node, because the shape of the tree already
    // expresses the grouping.
    SqlNodePtr subselect = NewNode(SqlNodeKind::Subselect);
    ExpectSign(u"(");
    SqlNodePtr inner;
    if (IsWord(u"SELECT")) {
        subselect->select = ParseSelect();
        inner = std::move(subselect);
    } else {
        inner = ParseCondition();
    }
    ExpectSign(u")");
    return inner;
}

SqlNodePtr SqlParser::ParseCase() {
    SqlNodePtr choice = NewNode(SqlNodeKind::Case);
    ExpectWord(u"CASE");
    // The first part is the compared value, or null for `CASE WHEN`. Pairs of WHEN and THEN
    // follow, then the optional ELSE, so an even count means that there is an ELSE: `CASE WHEN a
    // THEN 1 ELSE 2 END` gives null, a, 1, 2.
    choice->parts.push_back(IsWord(u"WHEN") ? nullptr : ParseValue());
    while (SkipWord(u"WHEN")) {
        choice->parts.push_back(ParseCondition());
        ExpectWord(u"THEN");
        choice->parts.push_back(ParseValue());
    }
    // Only the first part is there, so the CASE has no WHEN.
    if (choice->parts.size() == 1) Refuse();
    if (SkipWord(u"ELSE")) choice->parts.push_back(ParseValue());
    ExpectWord(u"END");
    return choice;
}

// Reads one of SQL Server's type names, and returns the type that the embedded engine uses for it.
SqlType SqlParser::ParseDeclaredType(QString* declared) {
    const qsizetype place = Peek().from;
    const QString word = UpperAscii(ReadName());
    // Several server types share one engine type, such as TINYINT and BIT, so the caller can keep
    // the declared name to tell them apart.
    if (declared) *declared = word;
    int size = 0;
    int decimals = -1;
    if (SkipSign(u"(")) {
        // MAX leaves the size at 0, the same as a type without a length.
        if (!SkipWord(u"MAX")) size = ReadFixedInteger();
        if (SkipSign(u",")) decimals = ReadFixedInteger();
        ExpectSign(u")");
    }
    if (IsOneOf(word, {u"CHAR", u"VARCHAR", u"NCHAR", u"NVARCHAR"})) return {ftString, size};
    if (IsOneOf(word, {u"TEXT", u"NTEXT"})) return {ftMemo};
    if (IsOneOf(word, {u"INT", u"INTEGER", u"BIGINT"})) return {ftInteger};
    if (IsOneOf(word, {u"SMALLINT", u"TINYINT", u"BIT"})) return {ftSmallint};
    if (IsOneOf(word, {u"FLOAT", u"REAL"})) return {ftFloat};
    if (IsOneOf(word, {u"MONEY", u"SMALLMONEY"})) return {ftFloat, 4};
    // `DECIMAL(10, 2)` yields 2 decimals. Without a scale, the initial -1 is raised to 0.
    if (IsOneOf(word, {u"DECIMAL", u"NUMERIC"})) return {ftFloat, std::max(0, decimals)};
    if (IsOneOf(word, {u"DATETIME", u"SMALLDATETIME", u"DATETIME2"})) return {ftDateTime};
    if (IsOneOf(word, {u"DATE"})) return {ftDate};
    if (IsOneOf(word, {u"IMAGE", u"BINARY", u"VARBINARY", u"BLOB"})) return {ftBlob};
    Refuse(SqlNotUnderstood, u"'%1' türü desteklenmiyor"_s.arg(word), place);
}

SqlNodePtr SqlParser::ParseCast() {
    SqlNodePtr cast = NewNode(SqlNodeKind::Cast);
    // Skips the word and its bracket; ParseSimpleValue has already checked both.
    tokenIndex_ += 2;
    cast->parts.push_back(ParseValue());
    ExpectWord(u"AS");
    cast->type = ParseDeclaredType(&cast->word);
    ExpectSign(u")");
    return cast;
}

// CONVERT(type, value [, style]): a CAST whose second part is the style.
SqlNodePtr SqlParser::ParseConvert() {
    SqlNodePtr cast = NewNode(SqlNodeKind::Cast);
    tokenIndex_ += 2;
    cast->type = ParseDeclaredType(&cast->word);
    ExpectSign(u",");
    cast->parts.push_back(ParseValue());
    if (SkipSign(u",")) cast->parts.push_back(ParseValue());
    ExpectSign(u")");
    return cast;
}

SqlNodePtr SqlParser::ParseNameOrCall() {
    SqlNodePtr column = NewNode(SqlNodeKind::Column);
    column->word = ReadAnyName();
    // Only the last two parts of a long name survive: `db.dbo.T.C` ends with T as the qualifier
    // and C as the word.
    while (SkipSign(u".")) {
        if (IsSign(u"*")) {
            ++tokenIndex_;
            column->kind = SqlNodeKind::Star;
            column->qualifier = column->word;
            column->word.clear();
            return column;
        }
        // The loop condition consumes the second dot, and the qualifier is set once the next name
        // is read.
        if (IsSign(u".")) continue;  // as in db..TABLE.COLUMN
        column->qualifier = column->word;
        column->word = ReadAnyName();
    }
    if (!SkipSign(u"(")) return column;
    // Only the last part is passed on, so `dbo.F(1)` is read as `F(1)`.
    return ParseCall(column->word, column->place);
}

// Reads a call whose opening bracket has already been read.
SqlNodePtr SqlParser::ParseCall(const QString& name, qsizetype place) {
    SqlNodePtr call = NewNode(SqlNodeKind::Call);
    // NewNode took the position behind the bracket; the call should be located at its name.
    call->place = place;
    call->word = name;
    call->distinct = SkipWord(u"DISTINCT");
    // ALL is the default, so it leaves no mark in the node.
    SkipWord(u"ALL");
    if (IsSign(u"*")) {
        call->parts.push_back(NewNode(SqlNodeKind::Star));
        ++tokenIndex_;
    } else if (!IsSign(u")")) {
        call->parts = ParseValueList();
    }
    ExpectSign(u")");
    if (SkipWord(u"OVER")) call->window = ParseWindow();
    return call;
}

// `OVER ()` still returns a window with both lists empty, so a non-null pointer tells a window
// call from a plain one.
std::unique_ptr<SqlWindow> SqlParser::ParseWindow() {
    auto window = std::make_unique<SqlWindow>();
    ExpectSign(u"(");
    if (SkipWords({u"PARTITION", u"BY"})) window->partition = ParseValueList();
    if (SkipWords({u"ORDER", u"BY"})) window->order = ParseOrder();
    ExpectSign(u")");
    return window;
}

// Reads at least one value, so a caller that allows an empty list must test for the closing
// bracket first, as ParseCall does.
std::vector<SqlNodePtr> SqlParser::ParseValueList() {
    std::vector<SqlNodePtr> values;
    do values.push_back(ParseValue());
    while (SkipSign(u","));
    return values;
}
