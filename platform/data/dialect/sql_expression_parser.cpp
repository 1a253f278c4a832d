#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"

void SqlParser::RefuseDepth() const { Refuse(SqlNestedTooDeeply, u"İfade çok derin iç içe"_s, Peek().from); }

SqlNodePtr SqlParser::NewNode(SqlNodeKind kind) const {
    auto node = std::make_unique<SqlNode>(kind);
    node->place = Peek().from;
    return node;
}

SqlNodePtr SqlParser::Condition() {
    const Depth depth(*this);
    SqlNodePtr first = AllOf();
    if (!IsWord(u"OR")) return first;
    SqlNodePtr any = NewNode(SqlNodeKind::Chain);
    any->word = u"OR"_s;
    any->parts.push_back(std::move(first));
    while (TakeWord(u"OR")) any->parts.push_back(AllOf());
    return any;
}

SqlNodePtr SqlParser::AllOf() {
    SqlNodePtr first = Negation();
    if (!IsWord(u"AND")) return first;
    SqlNodePtr all = NewNode(SqlNodeKind::Chain);
    all->word = u"AND"_s;
    all->parts.push_back(std::move(first));
    while (TakeWord(u"AND")) all->parts.push_back(Negation());
    return all;
}

SqlNodePtr SqlParser::Negation() {
    const Depth depth(*this);
    if (!IsWord(u"NOT")) return Predicate();
    SqlNodePtr negation = NewNode(SqlNodeKind::Not);
    ++at_;
    negation->parts.push_back(Negation());
    return negation;
}

SqlNodePtr SqlParser::Predicate() {
    if (IsWord(u"EXISTS")) {
        SqlNodePtr exists = NewNode(SqlNodeKind::Exists);
        ++at_;
        ExpectSign(u"(");
        exists->select = Select();
        ExpectSign(u")");
        return exists;
    }
    SqlNodePtr left = Value();
    const auto about = [&](SqlNodeKind kind) {
        SqlNodePtr node = NewNode(kind);
        node->parts.push_back(std::move(left));
        return node;
    };

    for (const char16_t* sign : {u"=", u"<>", u"!=", u"<=", u">=", u"<", u">", u"!<", u"!>"}) {
        if (!IsSign(sign)) continue;
        SqlNodePtr comparison = about(SqlNodeKind::Operation);
        ++at_;
        comparison->word = QString::fromUtf16(sign);
        if (comparison->word == u"!=") comparison->word = u"<>"_s;
        if (comparison->word == u"!<") comparison->word = u">="_s;
        if (comparison->word == u"!>") comparison->word = u"<="_s;
        comparison->parts.push_back(Value());
        return comparison;
    }
    if (IsWord(u"IS")) {
        SqlNodePtr test = about(SqlNodeKind::IsNull);
        ++at_;
        test->negated = TakeWord(u"NOT");
        ExpectWord(u"NULL");
        return test;
    }

    const bool negated = IsWord(u"NOT");
    if (IsWord(u"BETWEEN", negated)) {
        SqlNodePtr range = about(SqlNodeKind::Between);
        at_ += 1 + size_t(negated);
        range->negated = negated;
        range->parts.push_back(Value());
        ExpectWord(u"AND");
        range->parts.push_back(Value());
        return range;
    }
    if (IsWord(u"LIKE", negated)) {
        SqlNodePtr like = about(SqlNodeKind::Like);
        at_ += 1 + size_t(negated);
        like->negated = negated;
        like->parts.push_back(Value());
        if (TakeWord(u"ESCAPE")) like->parts.push_back(Value());
        return like;
    }
    if (IsWord(u"IN", negated)) {
        SqlNodePtr in = about(SqlNodeKind::In);
        at_ += 1 + size_t(negated);
        in->negated = negated;
        ExpectSign(u"(");
        if (IsWord(u"SELECT") || (IsSign(u"(") && IsWord(u"SELECT", 1))) {
            in->select = Select();
        } else {
            for (SqlNodePtr& value : ValueList()) in->parts.push_back(std::move(value));
        }
        ExpectSign(u")");
        return in;
    }
    return left;
}

SqlNodePtr SqlParser::Value() {
    const Depth depth(*this);
    SqlNodePtr left = Product();
    for (int terms = 1; IsSign(u"+") || IsSign(u"-") || IsSign(u"||") || IsSign(u"&") || IsSign(u"|"); ++terms) {
        if (terms > MostTerms) RefuseDepth();
        left = Joined(std::move(left), &SqlParser::Product);
    }
    return left;
}

SqlNodePtr SqlParser::Product() {
    SqlNodePtr left = Signed();
    for (int terms = 1; IsSign(u"*") || IsSign(u"/") || IsSign(u"%"); ++terms) {
        if (terms > MostTerms) RefuseDepth();
        left = Joined(std::move(left), &SqlParser::Signed);
    }
    return left;
}

SqlNodePtr SqlParser::Joined(SqlNodePtr left, SqlNodePtr (SqlParser::*next)()) {
    SqlNodePtr operation = NewNode(SqlNodeKind::Operation);
    operation->word = TextOf(tokens_[at_++]).toString();
    operation->parts.push_back(std::move(left));
    operation->parts.push_back((this->*next)());
    return operation;
}

SqlNodePtr SqlParser::Signed() {
    const Depth depth(*this);
    if (TakeSign(u"+")) return Signed();
    if (!IsSign(u"-") && !IsSign(u"~")) return Primary();
    SqlNodePtr sign = NewNode(SqlNodeKind::Sign);
    sign->word = TextOf(tokens_[at_++]).toString();
    sign->parts.push_back(Signed());
    return sign;
}

SqlNodePtr SqlParser::Primary() {
    SqlNodePtr value = Atom();
    while (TakeWord(u"COLLATE")) {  // there is one collation
        const qsizetype place = Peek().from;
        const QString name = UpperAscii(TakeName());
        if (name != u"TRSQL" && name != u"DATABASE_DEFAULT" && !name.startsWith(u"TURKISH_CI"))
            Refuse(SqlNotUnderstood, u"Bu sıralama düzeni desteklenmiyor"_s, place);
    }
    return value;
}

SqlNodePtr SqlParser::Atom() {
    const SqlToken& token = Peek();
    if (token.IsLiteral() || token.kind == SqlTokenKind::Parameter) {
        SqlNodePtr value = NewNode(token.IsLiteral() ? SqlNodeKind::Literal : SqlNodeKind::Parameter);
        value->index = numbers_[at_];
        if (token.kind == SqlTokenKind::Text) value->type = {ftString};
        if (token.kind == SqlTokenKind::Integer) value->type = {ftInteger};
        if (token.kind == SqlTokenKind::Decimal) value->type = {ftFloat};
        ++at_;
        return value;
    }
    if (IsSign(u"(")) return Bracketed();
    if (IsWord(u"NULL")) {
        SqlNodePtr null = NewNode(SqlNodeKind::Null);
        ++at_;
        return null;
    }
    if (IsWord(u"CASE")) return Case();
    const bool calls = IsSign(u"(", 1);
    if (calls && IsWord(u"CAST")) return Cast();
    if (calls && IsWord(u"CONVERT")) return Convert();
    // LEFT and RIGHT are words of a join, too.
    if (IsName() || (calls && (IsWord(u"LEFT") || IsWord(u"RIGHT")))) return NameOrCall();
    Refuse();
}

SqlNodePtr SqlParser::Bracketed() {
    SqlNodePtr subselect = NewNode(SqlNodeKind::Subselect);
    ExpectSign(u"(");
    SqlNodePtr inner;
    if (IsWord(u"SELECT")) {
        subselect->select = Select();
        inner = std::move(subselect);
    } else {
        inner = Condition();
    }
    ExpectSign(u")");
    return inner;
}

SqlNodePtr SqlParser::Case() {
    SqlNodePtr choice = NewNode(SqlNodeKind::Case);
    ExpectWord(u"CASE");
    choice->parts.push_back(IsWord(u"WHEN") ? nullptr : Value());
    while (TakeWord(u"WHEN")) {
        choice->parts.push_back(Condition());
        ExpectWord(u"THEN");
        choice->parts.push_back(Value());
    }
    if (choice->parts.size() == 1) Refuse();
    if (TakeWord(u"ELSE")) choice->parts.push_back(Value());
    ExpectWord(u"END");
    return choice;
}

// The server's words for types, and what of them this engine keeps apart.
SqlType SqlParser::DeclaredType(QString* declared) {
    const qsizetype place = Peek().from;
    const QString word = UpperAscii(TakeName());
    if (declared) *declared = word;
    int size = 0;
    int decimals = -1;
    if (TakeSign(u"(")) {
        if (!TakeWord(u"MAX")) size = TakeFixedInteger();
        if (TakeSign(u",")) decimals = TakeFixedInteger();
        ExpectSign(u")");
    }
    if (IsOneOf(word, {u"CHAR", u"VARCHAR", u"NCHAR", u"NVARCHAR"})) return {ftString, size};
    if (IsOneOf(word, {u"TEXT", u"NTEXT"})) return {ftMemo};
    if (IsOneOf(word, {u"INT", u"INTEGER", u"BIGINT"})) return {ftInteger};
    if (IsOneOf(word, {u"SMALLINT", u"TINYINT", u"BIT"})) return {ftSmallint};
    if (IsOneOf(word, {u"FLOAT", u"REAL"})) return {ftFloat};
    if (IsOneOf(word, {u"MONEY", u"SMALLMONEY"})) return {ftFloat, 4};
    if (IsOneOf(word, {u"DECIMAL", u"NUMERIC"})) return {ftFloat, std::max(0, decimals)};
    if (IsOneOf(word, {u"DATETIME", u"SMALLDATETIME", u"DATETIME2"})) return {ftDateTime};
    if (IsOneOf(word, {u"DATE"})) return {ftDate};
    if (IsOneOf(word, {u"IMAGE", u"BINARY", u"VARBINARY", u"BLOB"})) return {ftBlob};
    Refuse(SqlNotUnderstood, u"'%1' türü desteklenmiyor"_s.arg(word), place);
}

SqlNodePtr SqlParser::Cast() {
    SqlNodePtr cast = NewNode(SqlNodeKind::Cast);
    at_ += 2;
    cast->parts.push_back(Value());
    ExpectWord(u"AS");
    cast->type = DeclaredType(&cast->word);
    ExpectSign(u")");
    return cast;
}

// CONVERT(type, value [, style]): a CAST whose second part is the style.
SqlNodePtr SqlParser::Convert() {
    SqlNodePtr cast = NewNode(SqlNodeKind::Cast);
    at_ += 2;
    cast->type = DeclaredType(&cast->word);
    ExpectSign(u",");
    cast->parts.push_back(Value());
    if (TakeSign(u",")) cast->parts.push_back(Value());
    ExpectSign(u")");
    return cast;
}

SqlNodePtr SqlParser::NameOrCall() {
    SqlNodePtr column = NewNode(SqlNodeKind::Column);
    column->word = TakeAnyName();
    while (TakeSign(u".")) {
        if (IsSign(u"*")) {
            ++at_;
            column->kind = SqlNodeKind::Star;
            column->qualifier = column->word;
            column->word.clear();
            return column;
        }
        if (IsSign(u".")) continue;  // db..TABLE.COLUMN
        column->qualifier = column->word;
        column->word = TakeAnyName();
    }
    if (!TakeSign(u"(")) return column;
    return Call(column->word, column->place);
}

// Behind the opening bracket.
SqlNodePtr SqlParser::Call(const QString& name, qsizetype place) {
    SqlNodePtr call = NewNode(SqlNodeKind::Call);
    call->place = place;
    call->word = name;
    call->distinct = TakeWord(u"DISTINCT");
    TakeWord(u"ALL");
    if (IsSign(u"*")) {
        call->parts.push_back(NewNode(SqlNodeKind::Star));
        ++at_;
    } else if (!IsSign(u")")) {
        call->parts = ValueList();
    }
    ExpectSign(u")");
    if (TakeWord(u"OVER")) call->window = Window();
    return call;
}

std::unique_ptr<SqlWindow> SqlParser::Window() {
    auto window = std::make_unique<SqlWindow>();
    ExpectSign(u"(");
    if (TakeWords({u"PARTITION", u"BY"})) window->partition = ValueList();
    if (TakeWords({u"ORDER", u"BY"})) window->order = Order();
    ExpectSign(u")");
    return window;
}

std::vector<SqlNodePtr> SqlParser::ValueList() {
    std::vector<SqlNodePtr> values;
    do values.push_back(Value());
    while (TakeSign(u","));
    return values;
}
