#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"

std::vector<SqlStatementPtr> SqlParser::Batch() {
    std::vector<SqlStatementPtr> statements;
    while (Peek().kind != SqlTokenKind::End) StatementInto(statements);
    return statements;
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
    const bool hasArguments =
        next.IsLiteral() || next.kind == SqlTokenKind::Parameter || IsSign(u"-") || IsWord(u"NULL") || IsName();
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
