#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"

namespace {

bool IsOneOf(QStringView word, std::initializer_list<const char16_t*> words) {
    for (const char16_t* each : words)
        if (SameName(word, QStringView(each))) return true;
    return false;
}

// Words that end an expression or a table instead of naming something.
bool IsReserved(QStringView word) {
    return IsOneOf(word, {u"SELECT", u"FROM",   u"WHERE",  u"GROUP",  u"HAVING",  u"ORDER",   u"BY",      u"UNION",
                          u"EXCEPT", u"INTERSECT", u"ON",  u"INNER",  u"LEFT",    u"RIGHT",   u"FULL",    u"CROSS",
                          u"OUTER",  u"JOIN",   u"WITH",   u"AS",     u"AND",     u"OR",      u"NOT",     u"IN",
                          u"LIKE",   u"BETWEEN", u"IS",    u"NULL",   u"EXISTS",  u"CASE",    u"WHEN",    u"THEN",
                          u"ELSE",   u"END",    u"BEGIN",  u"IF",     u"INSERT",  u"INTO",    u"VALUES",  u"UPDATE",
                          u"SET",    u"DELETE", u"EXEC",   u"EXECUTE", u"DISTINCT", u"TOP",   u"ALL",     u"CREATE",
                          u"TABLE",  u"DROP",   u"ALTER",  u"TRUNCATE", u"DBCC",  u"DECLARE", u"COLLATE", u"ESCAPE",
                          u"OVER",   u"ASC",    u"DESC",   u"FOR",    u"OPTION",  u"WHILE",   u"PRINT",   u"RETURN",
                          u"MERGE",  u"USE",    u"GO"});
}

bool IsHint(QStringView word) {
    return IsOneOf(word, {u"NOLOCK", u"UPDLOCK", u"ROWLOCK", u"HOLDLOCK", u"TABLOCK", u"TABLOCKX", u"XLOCK",
                          u"READPAST", u"READUNCOMMITTED", u"READCOMMITTED", u"PAGLOCK", u"INDEX"});
}

}  // namespace

SqlParser::SqlParser(QStringView text) : text_(text) {
    int literals = 0;
    int parameters = 0;
    SqlToken token;
    do {
        token = NextSqlToken(text, token.to);
        tokens_.push_back(token);
        numbers_.push_back(token.IsLiteral()                          ? literals++
                           : token.kind == SqlTokenKind::Parameter ? parameters++
                                                                      : -1);
    } while (token.kind != SqlTokenKind::End);
}

// ---- Tokens

bool SqlParser::IsWord(QStringView word, int ahead) const {
    return Peek(ahead).kind == SqlTokenKind::Word && SameName(TextOf(Peek(ahead)), word);
}

bool SqlParser::IsSign(QStringView sign, int ahead) const {
    return Peek(ahead).kind == SqlTokenKind::Sign && TextOf(Peek(ahead)) == sign;
}

bool SqlParser::TakeWord(QStringView word) {
    if (!IsWord(word)) return false;
    ++at_;
    return true;
}

bool SqlParser::TakeWords(Words words) {
    int ahead = 0;
    for (const char16_t* word : words)
        if (!IsWord(word, ahead++)) return false;
    at_ += words.size();
    return true;
}

bool SqlParser::TakeSign(QStringView sign) {
    if (!IsSign(sign)) return false;
    ++at_;
    return true;
}

void SqlParser::ExpectWord(QStringView word) {
    if (!TakeWord(word)) Refuse();
}

void SqlParser::ExpectSign(QStringView sign) {
    if (!TakeSign(sign)) Refuse();
}

bool SqlParser::IsName(int ahead) const {
    const SqlToken& token = Peek(ahead);
    return token.kind == SqlTokenKind::QuotedName || (token.kind == SqlTokenKind::Word && !IsReserved(TextOf(token)));
}

QString SqlParser::TakeName() {
    if (!IsName()) Refuse();
    return TakeAnyName();
}

QString SqlParser::TakeAnyName() {
    const SqlToken& token = Peek();
    if (token.kind != SqlTokenKind::Word && token.kind != SqlTokenKind::QuotedName) Refuse();
    ++at_;
    return token.kind == SqlTokenKind::Word ? TextOf(token).toString() : UnquotedSql(TextOf(token));
}

int SqlParser::TakeFixedInteger() {
    const bool negative = TakeSign(u"-");
    if (Peek().kind != SqlTokenKind::Integer) Refuse();
    fixed_.push_back(numbers_[at_]);
    bool fits = false;
    const int value = TextOf(Peek()).toInt(&fits);
    if (!fits) Refuse();
    ++at_;
    return negative ? -value : value;
}

void SqlParser::Refuse() const {
    const SqlToken& token = Peek();
    if (token.kind == SqlTokenKind::End)
        Refuse(SqlSyntax, u"İfade yarım kalmış"_s, token.from);
    Refuse(SqlSyntax, u"'%1' yakınında hatalı sözdizimi"_s.arg(TextOf(token).first(std::min<qsizetype>(40, token.to - token.from))),
           token.from);
}

void SqlParser::Refuse(int error, const QString& why, qsizetype place) const {
    RaiseSqlError(error, u"%1 (%2)."_s.arg(why, QuoteSqlPlace(text_, place, 1)));
}

// ---- Statements

std::vector<SqlStatementPtr> SqlParser::Batch() {
    std::vector<SqlStatementPtr> statements;
    while (Peek().kind != SqlTokenKind::End) StatementInto(statements);
    return statements;
}

SqlNodePtr SqlParser::Expression() {
    SqlNodePtr condition = Condition();
    if (Peek().kind != SqlTokenKind::End) Refuse();
    return condition;
}

SqlStatementPtr SqlParser::New(SqlStatementKind kind) const {
    auto statement = std::make_unique<SqlStatement>();
    statement->kind = kind;
    statement->place = Peek().from;
    statement->rowLimit = rowLimit_;
    return statement;
}

// Statements need nothing between them: one ends where the next begins.
void SqlParser::StatementInto(std::vector<SqlStatementPtr>& statements) {
    if (TakeSign(u";")) return;
    if (IsWord(u"SELECT") || IsSign(u"(")) {
        SqlStatementPtr statement = New(SqlStatementKind::Select);
        statement->select = Select();
        statements.push_back(std::move(statement));
    } else if (IsWord(u"INSERT")) {
        statements.push_back(Insert());
    } else if (IsWord(u"UPDATE")) {
        statements.push_back(Update());
    } else if (IsWord(u"DELETE")) {
        statements.push_back(Delete());
    } else if (IsWord(u"EXEC") || IsWord(u"EXECUTE")) {
        statements.push_back(Execute());
    } else if (IsWord(u"BEGIN")) {
        Block(statements);
    } else if (IsWord(u"SET")) {
        Set(statements);
    } else if (IsWord(u"IF")) {
        statements.push_back(If());
    } else if (IsWord(u"CREATE") && IsWord(u"TABLE", 1)) {
        statements.push_back(CreateTable());
    } else if (TakeWord(u"DBCC")) {  // care of pages and indexes that the engine does itself
        TakeName();
        Hints();
        if (TakeSign(u"(")) {
            ValueList();
            ExpectSign(u")");
        }
    } else if (IsName() && IsSign(u"(", 1)) {
        statements.push_back(CallInBrackets());
    } else {
        Refuse();
    }
}

void SqlParser::Block(std::vector<SqlStatementPtr>& statements) {
    const Depth depth(*this);
    ExpectWord(u"BEGIN");
    while (!TakeWord(u"END")) {
        if (Peek().kind == SqlTokenKind::End) Refuse();
        StatementInto(statements);
    }
}

void SqlParser::Set(std::vector<SqlStatementPtr>& statements) {
    const qsizetype place = Peek().from;
    ExpectWord(u"SET");
    if (TakeWord(u"ROWCOUNT")) {
        rowLimit_ = std::max(0, TakeFixedInteger());
    } else if (TakeWord(u"LOCK_TIMEOUT")) {  // the connection's own time-out holds
        TakeFixedInteger();
    } else if (IsWord(u"DATEFORMAT")) {
        SqlStatementPtr statement = New(SqlStatementKind::Call);
        statement->procedure = u"SET DATEFORMAT"_s;
        ++at_;
        statement->arguments.push_back(Argument());
        statements.push_back(std::move(statement));
    } else if (IsOneOf(TextOf(Peek()), {u"NOCOUNT", u"XACT_ABORT", u"ANSI_NULLS", u"ANSI_WARNINGS", u"ANSI_PADDING",
                                        u"QUOTED_IDENTIFIER", u"ARITHABORT", u"CONCAT_NULL_YIELDS_NULL"})) {
        ++at_;
        if (!TakeWord(u"ON") && !TakeWord(u"OFF")) Refuse();
    } else {
        Refuse(SqlNotUnderstood, u"Bu SET seçeneği desteklenmiyor"_s, place);
    }
}

std::unique_ptr<SqlSource> SqlParser::Target() {
    auto target = std::make_unique<SqlSource>();
    target->place = Peek().from;
    target->name = TakeName();
    while (TakeSign(u".")) {  // db..T, db.dbo.T, dbo.T
        if (!SameName(target->name, u"DBO")) target->database = target->name;
        target->name = IsSign(u".") ? QString(u"DBO"_s) : TakeAnyName();
    }
    return target;
}

SqlStatementPtr SqlParser::Insert() {
    SqlStatementPtr statement = New(SqlStatementKind::Insert);
    ExpectWord(u"INSERT");
    TakeWord(u"INTO");
    statement->target = Target();
    Hints();
    if (IsSign(u"(") && !IsWord(u"SELECT", 1) && !IsSign(u"(", 1)) {
        ++at_;
        do {
            QString name = TakeName();
            while (TakeSign(u".")) name = TakeAnyName();
            statement->columns.push_back(name);
        } while (TakeSign(u","));
        ExpectSign(u")");
    }
    if (TakeWord(u"VALUES")) {
        do {
            ExpectSign(u"(");
            statement->rows.push_back(ValueList());
            ExpectSign(u")");
        } while (TakeSign(u","));
    } else if (!TakeWords({u"DEFAULT", u"VALUES"})) {
        statement->select = Select();
    }
    return statement;
}

SqlStatementPtr SqlParser::Update() {
    SqlStatementPtr statement = New(SqlStatementKind::Update);
    ExpectWord(u"UPDATE");
    statement->target = Target();
    Hints();
    ExpectWord(u"SET");
    do {
        SqlAssignment assignment;
        assignment.place = Peek().from;
        assignment.column = TakeName();
        while (TakeSign(u".")) assignment.column = TakeAnyName();
        ExpectSign(u"=");
        assignment.value = Value();
        statement->assignments.push_back(std::move(assignment));
    } while (TakeSign(u","));
    if (TakeWord(u"FROM")) statement->sources = Sources();
    if (TakeWord(u"WHERE")) statement->condition = Condition();
    return statement;
}

SqlStatementPtr SqlParser::Delete() {
    SqlStatementPtr statement = New(SqlStatementKind::Delete);
    ExpectWord(u"DELETE");
    TakeWord(u"FROM");
    statement->target = Target();
    Hints();
    if (TakeWord(u"FROM")) statement->sources = Sources();
    if (TakeWord(u"WHERE")) statement->condition = Condition();
    return statement;
}

SqlNodePtr SqlParser::Argument() {
    if (!IsName()) return Signed();
    SqlNodePtr word = NewNode(SqlNodeKind::Constant);  // a bare word is a text
    word->type = {ftString};
    word->word = TakeName();
    return word;
}

SqlStatementPtr SqlParser::Execute() {
    SqlStatementPtr statement = New(SqlStatementKind::Call);
    ++at_;
    statement->procedure = Target()->name;
    const SqlToken& next = Peek();
    const bool hasArguments = next.IsLiteral() || next.kind == SqlTokenKind::Parameter || IsSign(u"-") ||
                              IsWord(u"NULL") || IsName();
    if (!hasArguments) return statement;
    do statement->arguments.push_back(Argument());
    while (TakeSign(u","));
    return statement;
}

// name(a, b): how a call is written in a block of the other server.
SqlStatementPtr SqlParser::CallInBrackets() {
    SqlStatementPtr statement = New(SqlStatementKind::Call);
    statement->procedure = TakeName();
    ExpectSign(u"(");
    if (TakeSign(u")")) return statement;
    do statement->arguments.push_back(Argument());
    while (TakeSign(u","));
    ExpectSign(u")");
    return statement;
}

SqlStatementPtr SqlParser::If() {
    const Depth depth(*this);
    SqlStatementPtr statement = New(SqlStatementKind::If);
    ExpectWord(u"IF");
    statement->condition = Condition();
    StatementInto(statement->then);
    const size_t before = at_;
    TakeSign(u";");
    if (TakeWord(u"ELSE"))
        StatementInto(statement->otherwise);
    else
        at_ = before;
    return statement;
}

SqlStatementPtr SqlParser::CreateTable() {
    SqlStatementPtr statement = New(SqlStatementKind::CreateTable);
    at_ += 2;
    statement->target = Target();
    ExpectSign(u"(");
    do {
        SqlColumn column;
        column.name = TakeName();
        const SqlType type = DeclaredType();
        column.type = type.field;
        column.size = type.size;
        if (TakeWords({u"NOT", u"NULL"})) column.nullable = false;
        TakeWord(u"NULL");
        statement->definitions.push_back(column);
    } while (TakeSign(u","));
    ExpectSign(u")");
    return statement;
}

// ---- Selects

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
        if (TakeSign(u",")) join = SqlJoin::Comma;
        else if (TakeWord(u"JOIN") || TakeWords({u"INNER", u"JOIN"})) join = SqlJoin::Inner;
        else if (TakeWords({u"LEFT", u"JOIN"}) || TakeWords({u"LEFT", u"OUTER", u"JOIN"})) join = SqlJoin::Left;
        else if (TakeWords({u"RIGHT", u"JOIN"}) || TakeWords({u"RIGHT", u"OUTER", u"JOIN"})) join = SqlJoin::Right;
        else if (TakeWords({u"FULL", u"JOIN"}) || TakeWords({u"FULL", u"OUTER", u"JOIN"})) join = SqlJoin::Full;
        else if (TakeWords({u"CROSS", u"JOIN"})) join = SqlJoin::Cross;
        else return sources;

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
    Hints();
    if (TakeSign(u"(")) {
        source->call = Call(source->name, source->place);
        Hints();
    }
    source->alias = Alias(false);
    Hints();
    return source;
}

// WITH (NOLOCK), (UPDLOCK) …: there is one writer at a time, and readers never wait.
void SqlParser::Hints() {
    const int bracket = IsWord(u"WITH") ? 1 : 0;
    if (!IsSign(u"(", bracket) || !IsHint(TextOf(Peek(bracket + 1)))) return;
    at_ += size_t(bracket) + 1;
    for (int open = 1; open > 0; ++at_) {
        if (Peek().kind == SqlTokenKind::End) Refuse();
        if (IsSign(u"(")) ++open;
        if (IsSign(u")")) --open;
    }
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
