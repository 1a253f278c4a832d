#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"

std::unique_ptr<SqlSelect> SqlParser::Select() {
    const Depth depth(*this);
    std::unique_ptr<SqlSelect> select = SelectCore();
    for (;;) {
        QString word = UpperAscii(TextOf(Peek()).toString());
        if (Peek().kind != SqlTokenKind::Word || !IsOneOf(word, {u"UNION", u"EXCEPT", u"INTERSECT"})) break;
        ++at_;
        if (TakeWord(u"ALL")) word += u" ALL";
        if (!select->order.empty()) Refuse();
        select->unions.emplace_back(word, SelectCore());
    }
    if (TakeWords({u"ORDER", u"BY"})) select->order = Order();
    if (!select->top && TakeWord(u"LIMIT")) select->top = Value();  // the engine's TOP, in the texts of its views
    if (TakeWord(u"OPTION")) {
        ExpectSign(u"(");
        while (!TakeSign(u")")) {
            if (Peek().kind == SqlTokenKind::End) Refuse();
            ++at_;
        }
    }
    return select;
}

std::unique_ptr<SqlSelect> SqlParser::SelectCore() {
    if (TakeSign(u"(")) {
        std::unique_ptr<SqlSelect> select = Select();
        ExpectSign(u")");
        return select;
    }
    auto select = std::make_unique<SqlSelect>();
    select->place = Peek().from;
    ExpectWord(u"SELECT");
    TakeWord(u"ALL");
    select->distinct = TakeWord(u"DISTINCT");
    if (TakeWord(u"TOP")) select->top = Top();
    if (TakeWord(u"DISTINCT")) select->distinct = true;
    do select->items.push_back(Item());
    while (TakeSign(u","));
    if (TakeWord(u"FROM")) select->sources = Sources();
    if (TakeWord(u"WHERE")) select->where = Condition();
    if (TakeWords({u"GROUP", u"BY"})) select->group = ValueList();
    if (TakeWord(u"HAVING")) select->having = Condition();
    return select;
}

SqlNodePtr SqlParser::Top() {
    SqlNodePtr top;
    if (TakeSign(u"(")) {
        top = Value();
        ExpectSign(u")");
    } else {
        if (Peek().kind != SqlTokenKind::Integer && Peek().kind != SqlTokenKind::Parameter) Refuse();
        top = Primary();
    }
    if (IsWord(u"PERCENT") || (IsWord(u"WITH") && IsWord(u"TIES", 1)))
        Refuse(SqlNotUnderstood, u"TOP yalnız satır sayısıyla kullanılabilir"_s, Peek().from);
    return top;
}

SqlItem SqlParser::Item() {
    SqlItem item;
    if (IsSign(u"*")) {
        item.value = NewNode(SqlNodeKind::Star);
        ++at_;
        return item;
    }
    item.value = Value();
    if (item.value->kind == SqlNodeKind::Column && item.value->qualifier.isEmpty() && TakeSign(u"=")) {  // NAME = value
        item.alias = item.value->word;
        item.value = Value();
    } else if (item.value->kind != SqlNodeKind::Star) {
        item.alias = Alias(true);
    }
    return item;
}

// With or without AS; empty when there is none.
QString SqlParser::Alias(bool texts) {
    const bool announced = TakeWord(u"AS");
    if (texts && Peek().kind == SqlTokenKind::Text) {
        fixed_.push_back(numbers_[at_]);
        return UnquotedSql(TextOf(tokens_[at_++]));
    }
    if (announced) return TakeName();
    return IsName() ? TakeName() : QString();
}

std::vector<std::unique_ptr<SqlSource>> SqlParser::Sources() {
    std::vector<std::unique_ptr<SqlSource>> sources;
    sources.push_back(Source());
    for (;;) {
        SqlJoin join = SqlJoin::Comma;
        if (TakeSign(u","))
            join = SqlJoin::Comma;
        else if (TakeWord(u"JOIN") || TakeWords({u"INNER", u"JOIN"}))
            join = SqlJoin::Inner;
        else if (TakeWords({u"LEFT", u"JOIN"}) || TakeWords({u"LEFT", u"OUTER", u"JOIN"}))
            join = SqlJoin::Left;
        else if (TakeWords({u"RIGHT", u"JOIN"}) || TakeWords({u"RIGHT", u"OUTER", u"JOIN"}))
            join = SqlJoin::Right;
        else if (TakeWords({u"FULL", u"JOIN"}) || TakeWords({u"FULL", u"OUTER", u"JOIN"}))
            join = SqlJoin::Full;
        else if (TakeWords({u"CROSS", u"JOIN"}))
            join = SqlJoin::Cross;
        else
            return sources;

        std::unique_ptr<SqlSource> source = Source();
        source->join = join;
        if (join != SqlJoin::Comma && join != SqlJoin::Cross) {
            ExpectWord(u"ON");
            source->on = Condition();
            Hints();  // a hint put behind a whole table list falls here
        }
        sources.push_back(std::move(source));
    }
}

std::unique_ptr<SqlSource> SqlParser::Source() {
    if (IsSign(u"(")) {
        auto source = std::make_unique<SqlSource>();
        source->place = Peek().from;
        ++at_;
        source->select = Select();
        ExpectSign(u")");
        source->alias = Alias(false);
        if (source->alias.isEmpty()) Refuse();
        return source;
    }
    std::unique_ptr<SqlSource> source = Target();
    source->isLocked = Hints();
    if (TakeSign(u"(")) {
        source->call = Call(source->name, source->place);
        Hints();
    }
    source->alias = Alias(false);
    source->isLocked |= Hints();
    return source;
}

bool SqlParser::IsHint(QStringView word) {
    return IsOneOf(word, {u"NOLOCK", u"UPDLOCK", u"ROWLOCK", u"HOLDLOCK", u"TABLOCK", u"TABLOCKX", u"XLOCK",
                          u"READPAST", u"READUNCOMMITTED", u"READCOMMITTED", u"PAGLOCK", u"INDEX"});
}

// WITH (NOLOCK), (UPDLOCK) …: readers never wait, so only the locks that a writer takes mean something.
bool SqlParser::Hints() {
    const int bracket = IsWord(u"WITH") ? 1 : 0;
    if (!IsSign(u"(", bracket) || !IsHint(TextOf(Peek(bracket + 1)))) return false;
    at_ += size_t(bracket) + 1;
    bool locks = false;
    for (int open = 1; open > 0; ++at_) {
        if (Peek().kind == SqlTokenKind::End) Refuse();
        locks |= IsOneOf(TextOf(Peek()), {u"UPDLOCK", u"XLOCK", u"TABLOCKX"});
        if (IsSign(u"(")) ++open;
        if (IsSign(u")")) --open;
    }
    return locks;
}

std::vector<SqlOrderTerm> SqlParser::Order() {
    std::vector<SqlOrderTerm> terms;
    do {
        SqlOrderTerm term;
        if (Peek().kind == SqlTokenKind::Integer)
            term.position = TakeFixedInteger();
        else
            term.value = Value();
        term.descending = TakeWord(u"DESC");
        if (!term.descending) TakeWord(u"ASC");
        terms.push_back(std::move(term));
    } while (TakeSign(u","));
    return terms;
}
