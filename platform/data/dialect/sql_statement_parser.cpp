/*
 * Turns the tokens of a batch into statement trees by recursive descent, choosing the kind of
 * statement from its first words. The methods share the token index and `rowLimit_`, which SET
 * ROWCOUNT changes and NewStatement copies into the statements after it. NewStatement has to run
 * before the keyword is consumed, because it takes the statement's place from the current token.
 * Statements are added to the caller's list, so one call may add none, one or several.
 */
#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"

// ParseStatement either consumes at least one token or refuses the batch, which is what lets this
// loop end. An empty batch gives an empty list.
std::vector<SqlStatementPtr> SqlParser::ParseBatch() {
    std::vector<SqlStatementPtr> statements;
    while (Peek().kind != SqlTokenKind::End) ParseStatement(statements);
    return statements;
}

SqlStatementPtr SqlParser::NewStatement(SqlStatementKind kind) const {
    auto statement = std::make_unique<SqlStatement>();
    statement->kind = kind;
    statement->place = Peek().from;
    statement->rowLimit = rowLimit_;
    return statement;
}

// Parses one statement. There need be no separator before the next one.
void SqlParser::ParseStatement(std::vector<SqlStatementPtr>& statements) {
    // A lone semicolon is an empty statement. This also consumes the semicolon that ParseIf leaves
    // behind when no ELSE follows.
    if (SkipSign(u";")) return;
    if (IsWord(u"SELECT") || IsSign(u"(")) {
        SqlStatementPtr statement = NewStatement(SqlStatementKind::Select);
        statement->select = ParseSelect();
        statements.push_back(std::move(statement));
    } else if (IsWord(u"INSERT")) {
        statements.push_back(ParseInsert());
    } else if (IsWord(u"UPDATE")) {
        statements.push_back(ParseUpdate());
    } else if (IsWord(u"DELETE")) {
        statements.push_back(ParseDelete());
    } else if (IsWord(u"EXEC") || IsWord(u"EXECUTE")) {
        statements.push_back(ParseExecute());
    } else if (IsWord(u"BEGIN")) {
        // A block has no node of its own: BEGIN a b END adds a and b to this list, which may be a
        // branch of an IF.
        ParseBlock(statements);
    } else if (IsWord(u"SET")) {
        ParseSet(statements);
    } else if (IsWord(u"IF")) {
        statements.push_back(ParseIf());
    } else if (IsWord(u"CREATE") && IsWord(u"TABLE", 1)) {
        statements.push_back(ParseCreateTable());
    } else if (SkipWord(u"DBCC")) {  // maintains pages and indexes, which the engine does by itself
        // The command is read to its end so that the next statement starts at the right token, but
        // nothing is added to the list.
        ReadName();
        ParseHints();
        if (SkipSign(u"(")) {
            ParseValueList();
            ExpectSign(u")");
        }
    } else if (IsName() && IsSign(u"(", 1)) {
        statements.push_back(ParseCallWithBrackets());
    } else {
        Refuse();
    }
}

void SqlParser::ParseBlock(std::vector<SqlStatementPtr>& statements) {
    const Depth depth(*this);
    ExpectWord(u"BEGIN");
    while (!SkipWord(u"END")) {
        if (Peek().kind == SqlTokenKind::End) Refuse();
        ParseStatement(statements);
    }
}

void SqlParser::ParseSet(std::vector<SqlStatementPtr>& statements) {
    const qsizetype place = Peek().from;
    ExpectWord(u"SET");
    if (SkipWord(u"ROWCOUNT")) {
        // Takes effect while parsing: after SET ROWCOUNT 10, the statements created from here on
        // carry the limit 10. A negative number counts as 0, which removes the limit.
        rowLimit_ = std::max(0, ReadFixedInteger());
    } else if (SkipWord(u"LOCK_TIMEOUT")) {  // ignored, because the connection has its own time-out
        ReadFixedInteger();
    } else if (IsWord(u"DATEFORMAT")) {
        // This option becomes a statement, so that it runs in its place among the others. SET
        // DATEFORMAT dmy turns into a Call with the single argument dmy.
        SqlStatementPtr statement = NewStatement(SqlStatementKind::Call);
        statement->procedure = u"SET DATEFORMAT"_s;
        ++tokenIndex_;
        statement->arguments.push_back(ParseArgument());
        statements.push_back(std::move(statement));
    } else if (IsOneOf(TextOf(Peek()), {u"NOCOUNT", u"XACT_ABORT", u"ANSI_NULLS", u"ANSI_WARNINGS", u"ANSI_PADDING",
                                        u"QUOTED_IDENTIFIER", u"ARITHABORT", u"CONCAT_NULL_YIELDS_NULL"})) {
        ++tokenIndex_;
        if (!SkipWord(u"ON") && !SkipWord(u"OFF")) Refuse();
    } else {
        Refuse(SqlNotUnderstood, u"Bu SET seçeneği desteklenmiyor"_s, place);
    }
}

// `name` holds the latest part read, and moves to `database` when another part follows. For db..T,
// db becomes the database, the empty middle part becomes DBO, and T replaces it. DBO itself is not
// taken for a database, so dbo.T leaves `database` empty.
std::unique_ptr<SqlSource> SqlParser::ParseTableName() {
    auto target = std::make_unique<SqlSource>();
    target->place = Peek().from;
    target->name = ReadName();
    while (SkipSign(u".")) {  // reads db..T, db.dbo.T or dbo.T
        if (!SameName(target->name, u"DBO")) target->database = target->name;
        target->name = IsSign(u".") ? QString(u"DBO"_s) : ReadAnyName();
    }
    return target;
}

SqlStatementPtr SqlParser::ParseInsert() {
    SqlStatementPtr statement = NewStatement(SqlStatementKind::Insert);
    ExpectWord(u"INSERT");
    SkipWord(u"INTO");
    statement->target = ParseTableName();
    ParseHints();
    // An opening bracket may also start a select, as in INSERT T (SELECT …), so the token after it
    // has to show that this is a column list.
    if (IsSign(u"(") && !IsWord(u"SELECT", 1) && !IsSign(u"(", 1)) {
        ++tokenIndex_;
        do {
            QString name = ReadName();
            while (SkipSign(u".")) name = ReadAnyName();
            statement->columns.push_back(name);
        } while (SkipSign(u","));
        ExpectSign(u")");
    }
    if (SkipWord(u"VALUES")) {
        do {
            ExpectSign(u"(");
            statement->rows.push_back(ParseValueList());
            ExpectSign(u")");
        } while (SkipSign(u","));
    } else if (!SkipWords({u"DEFAULT", u"VALUES"})) {
        statement->select = ParseSelect();
    }
    return statement;
}

SqlStatementPtr SqlParser::ParseUpdate() {
    SqlStatementPtr statement = NewStatement(SqlStatementKind::Update);
    ExpectWord(u"UPDATE");
    statement->target = ParseTableName();
    ParseHints();
    ExpectWord(u"SET");
    do {
        SqlAssignment assignment;
        assignment.place = Peek().from;
        assignment.column = ReadName();
        while (SkipSign(u".")) assignment.column = ReadAnyName();
        ExpectSign(u"=");
        assignment.value = ParseValue();
        statement->assignments.push_back(std::move(assignment));
    } while (SkipSign(u","));
    if (SkipWord(u"FROM")) statement->sources = ParseSources();
    if (SkipWord(u"WHERE")) statement->condition = ParseCondition();
    return statement;
}

SqlStatementPtr SqlParser::ParseDelete() {
    SqlStatementPtr statement = NewStatement(SqlStatementKind::Delete);
    ExpectWord(u"DELETE");
    SkipWord(u"FROM");
    statement->target = ParseTableName();
    ParseHints();
    if (SkipWord(u"FROM")) statement->sources = ParseSources();
    if (SkipWord(u"WHERE")) statement->condition = ParseCondition();
    return statement;
}

SqlNodePtr SqlParser::ParseArgument() {
    if (!IsName()) return ParseSignedValue();
    SqlNodePtr word = NewNode(SqlNodeKind::Constant);  // a word without quotes counts as a text
    word->type = {ftString};
    word->word = ReadName();
    return word;
}

SqlStatementPtr SqlParser::ParseExecute() {
    SqlStatementPtr statement = NewStatement(SqlStatementKind::Call);
    ++tokenIndex_;
    // The parts before the last point are read but dropped, so db..P and dbo.P both call P.
    statement->procedure = ParseTableName()->name;
    const SqlToken& next = Peek();
    // The arguments have no brackets and the statement needs no separator, so the next token
    // decides whether there are any.
    const bool hasArguments =
        next.IsLiteral() || next.kind == SqlTokenKind::Parameter || IsSign(u"-") || IsWord(u"NULL") || IsName();
    if (!hasArguments) return statement;
    do statement->arguments.push_back(ParseArgument());
    while (SkipSign(u","));
    return statement;
}

// Parses the call of a procedure as Oracle writes it in a block: name(a, b).
SqlStatementPtr SqlParser::ParseCallWithBrackets() {
    SqlStatementPtr statement = NewStatement(SqlStatementKind::Call);
    statement->procedure = ReadName();
    ExpectSign(u"(");
    // An empty list has to be caught here, because the loop below reads at least one argument.
    if (SkipSign(u")")) return statement;
    do statement->arguments.push_back(ParseArgument());
    while (SkipSign(u","));
    ExpectSign(u")");
    return statement;
}

SqlStatementPtr SqlParser::ParseIf() {
    const Depth depth(*this);
    SqlStatementPtr statement = NewStatement(SqlStatementKind::If);
    ExpectWord(u"IF");
    statement->condition = ParseCondition();
    ParseStatement(statement->then);
    // A semicolon may stand between the first branch and ELSE. If no ELSE follows it, stepping
    // back leaves it for the caller, as if it had not been read.
    const size_t before = tokenIndex_;
    SkipSign(u";");
    if (SkipWord(u"ELSE"))
        ParseStatement(statement->otherwise);
    else
        tokenIndex_ = before;
    return statement;
}

SqlStatementPtr SqlParser::ParseCreateTable() {
    SqlStatementPtr statement = NewStatement(SqlStatementKind::CreateTable);
    tokenIndex_ += 2;
    statement->target = ParseTableName();
    ExpectSign(u"(");
    do {
        SqlColumn column;
        column.name = ReadName();
        const SqlType type = ParseDeclaredType();
        column.type = type.field;
        column.size = type.size;
        if (SkipWords({u"NOT", u"NULL"})) column.nullable = false;
        // A lone NULL is consumed without effect, since `nullable` changes only for NOT NULL.
        SkipWord(u"NULL");
        statement->definitions.push_back(column);
    } while (SkipSign(u","));
    ExpectSign(u")");
    return statement;
}
