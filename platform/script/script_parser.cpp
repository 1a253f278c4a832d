/*
 * Turns script text into a tree by recursive descent. ReadScript loops over the statements,
 * ReadStatement picks a reader by the next token, and that reader consumes its tokens and calls
 * back into ReadBlock for nested bodies. All of them share the position at_, which Skip moves
 * forward and ReadCallOrAssignment may set back. openBlocks_ and procedure_ describe what
 * surrounds the current statement, which decides whether an Exit is allowed and how a dot is read.
 * An error is thrown by Fail and ends the parse without a tree.
 */
#include "platform/script/script_parser.h"

#include "platform/script/script_limits.h"

// Each call gets a parser of its own, because ReadScript moves the tree out and leaves nothing for
// a second run.
ScriptTree ParseScript(QStringView source) { return ScriptParser(source).ReadScript(); }
ScriptExpressionPtr ParseScriptExpression(QStringView source) { return ScriptParser(source).ReadOnlyExpression(); }

// Stops at the last token, so Next() remains valid however often this is called. A token with a
// fault raises its error when it becomes the next one, so an earlier syntax error is reported
// first.
void ScriptParser::Skip() {
    CountScriptStep();
    if (at_ + 1 < tokens_.size()) ++at_;
    if (Is(Kind::Fault)) Fail(Next().fault);
}

// Without a match the position doesn't change, so callers can try one alternative after another.
bool ScriptParser::Accept(Kind kind) {
    if (!Is(kind)) return false;
    Skip();
    return true;
}

bool ScriptParser::Accept(Word word) {
    if (!Is(word)) return false;
    Skip();
    return true;
}

// For words such as Step, Explicit or Preserve, which arrive as ordinary names and have a special
// meaning only in certain places.
bool ScriptParser::AcceptName(QStringView name) {
    if (!IsName(name)) return false;
    Skip();
    return true;
}

void ScriptParser::Expect(Kind kind, ScriptFault fault) {
    if (!Accept(kind)) Fail(fault);
}

void ScriptParser::Expect(Word word, ScriptFault fault) {
    if (!Accept(word)) Fail(fault);
}

const ScriptToken& ScriptParser::ReadName() {
    if (!Is(Kind::Name)) Fail(ScriptFault::ExpectedIdentifier);
    // The reference outlives the Skip, which moves the position but leaves the tokens alone.
    const ScriptToken& name = Next();
    Skip();
    return name;
}

// In a one-line If, a statement also ends before Else and End.
bool ScriptParser::AtEndOfStatement() const {
    // Only looks and consumes nothing. Outside an If, a stray Else also passes here, but then
    // ReadStatement rejects it as the start of the next statement.
    return Is(Kind::NewLine) || Is(Kind::Colon) || Is(Kind::End) || Is(Word::Else) || Is(Word::ElseIf) || Is(Word::End);
}

// Leaves the separator in place; the loop of the caller skips it.
void ScriptParser::ExpectEndOfStatement() {
    if (!AtEndOfStatement()) Fail(ScriptFault::ExpectedEndOfStatement);
}

void ScriptParser::SkipSeparators() {
    while (Is(Kind::NewLine) || Is(Kind::Colon)) Skip();
}

// Reports the place of the next token, so call it before that token is skipped, or pass an earlier
// place.
void ScriptParser::Fail(ScriptFault fault) const { Fail(fault, Next().place); }

// Always throws, so code after a call can rely on the condition that was checked.
void ScriptParser::Fail(ScriptFault fault, ScriptPosition place) {
    EScriptError error(fault);
    error.Line = place.line;
    error.Column = place.column;
    throw error;
}

ScriptTree ScriptParser::ReadScript() {
    // Skip checks only the tokens it moves to, so the first one needs its own check.
    if (Is(Kind::Fault)) Fail(Next().fault);
    SkipSeparators();
    // Accepted only before the first statement. Later, Option falls to the default case of
    // ReadWordStatement and is an error.
    if (Accept(Word::Option)) {
        if (!AcceptName(u"Explicit")) Fail(ScriptFault::Syntax);
        tree_.isExplicit = true;
        ExpectEndOfStatement();
    }
    for (SkipSeparators(); !Is(Kind::End); SkipSeparators()) {
        // Only what runs lands in the main body: ReadDeclaration isn't given the block.
        ReadStatement(tree_.main.body);
        ExpectEndOfStatement();
    }
    tree_.main.end = Next().place;
    // A member isn't moved implicitly on return, hence the explicit move.
    return std::move(tree_);
}

ScriptExpressionPtr ScriptParser::ReadOnlyExpression() {
    if (Is(Kind::Fault)) Fail(Next().fault);
    SkipSeparators();
    ScriptExpressionPtr expression = ReadExpression();
    SkipSeparators();
    // Line breaks and colons may surround the expression, but a second one after it is an error.
    if (!Is(Kind::End)) Fail(ScriptFault::ExpectedEndOfStatement);
    return expression;
}

// Takes the place of the next token, so call it before the first Skip of a statement.
ScriptStatement ScriptParser::MakeStatement(ScriptStatement::Kind kind) const {
    return {.kind = kind, .place = Next().place};
}

// Reads statements up to a word that closes or continues the block, such as End or Else.
ScriptBlock ScriptParser::ReadBlock() {
    // Lives as long as the block is being read, so each enclosing block holds a Nesting of its
    // own.
    const Nesting nesting(*this);
    ScriptBlock block;
    for (SkipSeparators(); !Is(Kind::End); SkipSeparators()) {
        // Any closing word ends the block, even one of another kind. The caller then demands its
        // own word, so a Loop inside an open If is reported there as a missing End. The end of the
        // text is handled the same way.
        const bool isOver = Is(Word::End) || Is(Word::Else) || Is(Word::ElseIf) || Is(Word::Case) || Is(Word::Next) ||
                            Is(Word::Loop) || Is(Word::Wend);
        if (isOver) break;
        ReadStatement(block);
        ExpectEndOfStatement();
    }
    return block;
}

// The two faults tell a missing End from an End that closes something else.
void ScriptParser::ReadEnd(Word word, ScriptFault fault) {
    Expect(Word::End, ScriptFault::ExpectedEnd);
    Expect(word, fault);
}

// Gets the block instead of returning a statement, because the number varies: "ReDim a(1), b(2)"
// adds two.
void ScriptParser::ReadStatement(ScriptBlock& block) {
    if (Is(Kind::Word))
        ReadWordStatement(block);
    else if (Is(Kind::Name) || Is(Kind::Dot))
        block.push_back(ReadCallOrAssignment());
    else
        Fail(ScriptFault::ExpectedStatement);
}

void ScriptParser::ReadWordStatement(ScriptBlock& block) {
    switch (Next().word) {
        case Word::Me: return block.push_back(ReadCallOrAssignment());
        case Word::Call: return block.push_back(ReadCall());
        case Word::Set: return block.push_back(ReadSet());
        case Word::If: return block.push_back(ReadIf());
        case Word::Select: return block.push_back(ReadSelect());
        case Word::For: return block.push_back(ReadFor());
        case Word::Do: return block.push_back(ReadDo());
        case Word::While: return block.push_back(ReadWhile());
        case Word::With: return block.push_back(ReadWith());
        case Word::Exit: return block.push_back(ReadExit());
        case Word::On: return block.push_back(ReadOnError());
        case Word::ReDim: return ReadReDim(block);
        case Word::Dim:
        case Word::Const:
        case Word::Private:
        case Word::Public:
        case Word::Sub:
        case Word::Function:
        case Word::Class: return ReadDeclaration();
        default: Fail(ScriptFault::ExpectedStatement);
    }
}

// A statement must call or assign something that can be named, so a literal or a bracketed
// expression fails here, at its own place.
void ScriptParser::CheckAssignable(const ScriptExpression& target) {
    const bool isPath = target.kind == ScriptExpression::Kind::Name || target.kind == ScriptExpression::Kind::Member ||
                        target.kind == ScriptExpression::Kind::Call;
    if (!isPath) Fail(ScriptFault::ExpectedStatement, target.place);
}

// The beginning of "f (a) + 1, b" looks like an array element. Only the text after the bracket shows that it is a call.
ScriptStatement ScriptParser::ReadCallOrAssignment() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::Call);
    ScriptExpressionPtr path = ReadPrimary();
    size_t bracket = 0;  // where the last arguments begin, if the path ends with arguments
    // Follows the path as far as it goes. A dot with a blank before it but none after it starts an
    // argument inside With, unless the path is still the bare With object: an indented ".Name = 1"
    // has the same blanks and must go on to its member.
    while (true) {
        // Inside With, "Show .Name" calls Show with a member of the With object.
        const bool isArgument = openBlocks_.withs > 0 && Next().blankBefore && !Ahead().blankBefore &&
                                path->kind != ScriptExpression::Kind::WithObject;
        if (Is(Kind::Open)) {
            // Each new bracket replaces the last, so in "a(1)(2)" only "(2)" can be undone later.
            // 0 can mean "none" because the path has taken at least one token before a bracket.
            bracket = at_;
            path = ReadCallArguments(std::move(path));
        } else if (Is(Kind::Dot) && !isArgument) {
            // In "a(1).b" the path no longer ends with arguments.
            bracket = 0;
            path = ReadMember(std::move(path));
        } else {
            break;
        }
    }
    CheckAssignable(*path);
    // After a path, "=" always assigns here, so "a(1) = 2" is a Let with a(1) as its target.
    if (Accept(Kind::Equal)) {
        statement.kind = ScriptStatement::Kind::Let;
        statement.target = std::move(path);
        statement.value = ReadExpression();
        return statement;
    }
    if (!AtEndOfStatement()) {
        if (bracket) {
            // For "f (a) + 1, b" the loop has read f(a) and stopped at "+". The position returns
            // to the bracket and the path shrinks to f, so that ReadArguments can read "(a) + 1"
            // and "b".
            at_ = bracket;
            path = std::move(path->left);
        }
        // Copied first, because the next line moves the path away and C++ doesn't fix the order in
        // which arguments are evaluated.
        const ScriptPosition place = path->place;
        path = Make(ScriptExpression::Kind::Call, place, std::move(path));
        ReadArguments(*path);
    } else if (bracket && path->arguments.size() > 1) {
        // "f(a, b)" needs the word Call; without it the arguments stand without brackets, as in "f
        // a, b".
        Fail(ScriptFault::BracketsAroundArguments);
    } else if (bracket && !path->arguments.empty() && path->arguments[0]) {
        // A single argument in brackets is passed as a copy, so the called procedure can't change the variable.
        const ScriptPosition place = path->arguments[0]->place;
        path->arguments[0] = Make(ScriptExpression::Kind::Group, place, std::move(path->arguments[0]));
    }
    // A bare "f" leaves here as a Name or Member without a Call node around it, though the kind of
    // the statement is Call.
    statement.value = std::move(path);
    return statement;
}

ScriptStatement ScriptParser::ReadCall() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::Call);
    Skip();
    // Here the brackets belong to the call, so a single argument isn't wrapped in a Group as in
    // ReadCallOrAssignment. "Call f a" fails when the caller expects the end of the statement.
    statement.value = ReadOperand();
    CheckAssignable(*statement.value);
    return statement;
}

ScriptStatement ScriptParser::ReadSet() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::Set);
    Skip();
    // In an expression "=" would compare, so the target is read as an operand, which ends before
    // it.
    statement.target = ReadOperand();
    CheckAssignable(*statement.target);
    Expect(Kind::Equal, ScriptFault::ExpectedEqual);
    statement.value = ReadExpression();
    return statement;
}

ScriptStatement ScriptParser::ReadIf() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::If);
    const auto readCondition = [&] {
        // The reference holds only until the next branch is added, which may move the branches in
        // memory.
        ScriptBranch& branch = statement.branches.emplace_back();
        branch.place = Next().place;
        Skip();
        branch.conditions.push_back(ReadExpression());
        Expect(Word::Then, ScriptFault::ExpectedThen);
    };
    readCondition();
    // What follows Then decides the form once for the whole statement, including its ElseIf and
    // Else parts. A colon after Then makes it the one-line form.
    const bool isBlock = Is(Kind::NewLine) || Is(Kind::End);
    const auto readBody = [&] { statement.branches.back().body = isBlock ? ReadBlock() : ReadInlineBlock(); };
    readBody();
    while (Is(Word::ElseIf)) {
        readCondition();
        readBody();
    }
    if (Is(Word::Else)) {
        // A branch without conditions is the Else branch; ReadSelect marks Case Else the same way.
        statement.branches.emplace_back().place = Next().place;
        Skip();
        readBody();
    }
    statement.end = Next().place;
    // In the one-line form End If is optional. An End before another word belongs to the
    // surrounding code, as in "If a Then b: End Sub", and is left for it.
    if (isBlock || (Is(Word::End) && Ahead().word == Word::If)) ReadEnd(Word::If, ScriptFault::ExpectedIf);
    return statement;
}

// Reads up to the end of the line, Else, ElseIf or End, and consumes none of them. In "If a Then
// If b Then c Else d" the inner If therefore takes the Else. An empty block is allowed.
ScriptBlock ScriptParser::ReadInlineBlock() {
    const Nesting nesting(*this);
    ScriptBlock block;
    while (true) {
        while (Accept(Kind::Colon)) continue;
        if (AtEndOfStatement()) return block;
        ReadStatement(block);
        ExpectEndOfStatement();
    }
}

ScriptStatement ScriptParser::ReadSelect() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::Select);
    Skip();
    Expect(Word::Case, ScriptFault::ExpectedCase);
    statement.value = ReadExpression();
    ExpectEndOfStatement();
    SkipSeparators();
    // A statement between Select Case and the first Case ends this loop at once and fails in
    // ReadEnd.
    while (Is(Word::Case)) {
        ScriptBranch& branch = statement.branches.emplace_back();
        branch.place = Next().place;
        Skip();
        // For Case Else the conditions stay empty.
        if (!Accept(Word::Else)) {
            do branch.conditions.push_back(ReadExpression());
            while (Accept(Kind::Comma));
        }
        branch.body = ReadBlock();
    }
    statement.end = Next().place;
    ReadEnd(Word::Select, ScriptFault::ExpectedSelect);
    return statement;
}

// `counter` names the count to raise, for loops or With. It is raised only while the body is read,
// so the header doesn't count as inside.
ScriptBlock ScriptParser::ReadLoopBody(int OpenBlocks::*counter) {
    ExpectEndOfStatement();
    ++(openBlocks_.*counter);
    ScriptBlock body = ReadBlock();
    --(openBlocks_.*counter);
    return body;
}

ScriptStatement ScriptParser::ReadFor() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::For);
    Skip();
    if (Accept(Word::Each)) statement.kind = ScriptStatement::Kind::ForEach;
    statement.target = MakeNamed(ScriptExpression::Kind::Name, ReadName());
    // The loop variable must be a simple name. This gives "For a(0) = 1" a more exact fault than a
    // missing "=".
    if (Is(Kind::Dot) || Is(Kind::Open)) Fail(ScriptFault::InvalidLoopVariable);
    if (statement.kind == ScriptStatement::Kind::ForEach) {
        Expect(Word::In, ScriptFault::ExpectedIn);
        statement.value = ReadExpression();
    } else {
        Expect(Kind::Equal, ScriptFault::ExpectedEqual);
        statement.value = ReadExpression();
        Expect(Word::To, ScriptFault::ExpectedTo);
        statement.limit = ReadExpression();
        // Without Step, statement.step stays null.
        if (AcceptName(u"Step")) statement.step = ReadExpression();
    }
    statement.body = ReadLoopBody(&OpenBlocks::forLoops);
    statement.end = Next().place;
    // No name may follow: in "Next i" the i fails as a missing end of statement.
    Expect(Word::Next, ScriptFault::ExpectedNext);
    return statement;
}

// Changes the statement only if a condition is present, and returns whether it was.
bool ScriptParser::ReadLoopCondition(ScriptStatement& statement, ScriptStatement::Kind whileKind,
                                     ScriptStatement::Kind untilKind) {
    if (Accept(Word::While))
        statement.kind = whileKind;
    else if (Accept(Word::Until))
        statement.kind = untilKind;
    else
        return false;
    statement.value = ReadExpression();
    return true;
}

ScriptStatement ScriptParser::ReadDo() {
    // A loop without a condition keeps this kind and a null value, which is how an endless loop
    // can be recognised.
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::DoWhile);
    Skip();
    const bool isTested = ReadLoopCondition(statement, ScriptStatement::Kind::DoWhile, ScriptStatement::Kind::DoUntil);
    statement.body = ReadLoopBody(&OpenBlocks::doLoops);
    statement.end = Next().place;
    Expect(Word::Loop, ScriptFault::ExpectedLoop);
    // A loop tested at the top can't be tested again: in "Do While a" with "Loop Until b", Until
    // is left over and fails as a missing end of statement.
    if (!isTested) ReadLoopCondition(statement, ScriptStatement::Kind::LoopWhile, ScriptStatement::Kind::LoopUntil);
    return statement;
}

ScriptStatement ScriptParser::ReadWhile() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::While);
    Skip();
    statement.value = ReadExpression();
    ExpectEndOfStatement();
    // Calls ReadBlock directly and raises no count, because Exit has no form for While. An Exit Do
    // inside it leaves a surrounding Do.
    statement.body = ReadBlock();
    statement.end = Next().place;
    Expect(Word::Wend, ScriptFault::ExpectedWend);
    return statement;
}

ScriptStatement ScriptParser::ReadWith() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::With);
    Skip();
    statement.value = ReadExpression();
    // Not a loop, but ReadCallOrAssignment needs the count to recognise a dot that begins an
    // argument.
    statement.body = ReadLoopBody(&OpenBlocks::withs);
    statement.end = Next().place;
    ReadEnd(Word::With, ScriptFault::ExpectedWith);
    return statement;
}

ScriptStatement ScriptParser::ReadExit() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::ExitProcedure);
    Skip();
    using P = ProcedureTree::Kind;
    const P kind = procedure_->kind;
    // The main code is held as a procedure too, but Exit Sub and its kin aren't allowed there.
    const bool inProcedure = procedure_ != &tree_.main;
    // The loop needn't be the innermost: Exit For is valid in a Do inside a For.
    const bool isLoop = (Is(Word::For) && openBlocks_.forLoops > 0) || (Is(Word::Do) && openBlocks_.doLoops > 0);
    // Property stands for every kind that is neither Sub nor Function. It is tested as a name,
    // because it isn't a reserved word.
    const bool isProcedure =
        inProcedure && ((Is(Word::Sub) && kind == P::Sub) || (Is(Word::Function) && kind == P::Function) ||
                        (IsName(u"Property") && kind != P::Sub && kind != P::Function));
    if (!isLoop && !isProcedure) Fail(ScriptFault::InvalidExit);
    if (isLoop) statement.kind = ScriptStatement::Kind::ExitLoop;
    // Keeps For or Do, since ExitLoop alone doesn't say which of several nested loops to leave.
    statement.exits = Next().word;
    Skip();
    return statement;
}

ScriptStatement ScriptParser::ReadOnError() {
    ScriptStatement statement = MakeStatement(ScriptStatement::Kind::OnErrorResume);
    Skip();
    if (!AcceptName(u"Error")) Fail(ScriptFault::Syntax);
    if (Accept(Word::Resume)) {
        Expect(Word::Next, ScriptFault::ExpectedNext);
        return statement;
    }
    statement.kind = ScriptStatement::Kind::OnErrorStop;
    Expect(Word::GoTo, ScriptFault::Syntax);
    // 0 is the only target allowed; a label or another number is a syntax error.
    if (!Is(Kind::Literal) || Next().value != Variant::SmallInt(0)) Fail(ScriptFault::Syntax);
    Skip();
    return statement;
}

void ScriptParser::ReadReDim(ScriptBlock& block) {
    // Every array in the list gets the place of the word ReDim.
    const ScriptPosition place = Next().place;
    Skip();
    // Preserve can also be the name of an array. In "ReDim Preserve a(5)" a name follows, so it is
    // the option; in "ReDim Preserve(5)" a bracket follows, so it is the array.
    const bool preserve = IsName(u"Preserve") && Ahead().kind == Kind::Name && AcceptName(u"Preserve");
    do {
        ScriptStatement statement{.kind = ScriptStatement::Kind::ReDim, .place = place, .preserve = preserve};
        statement.target = MakeNamed(ScriptExpression::Kind::Name, ReadName());
        // Also collected on the current procedure, which is the main code outside any other.
        procedure_->reDimVariables.push_back(statement.target->name);
        if (!Is(Kind::Open)) Fail(ScriptFault::ExpectedOpen);
        // The sizes are stored as the arguments of a call without a callee. At least one is
        // required, so "ReDim a()" fails.
        statement.value = ReadCallArguments(nullptr);
        if (statement.value->arguments.empty()) Fail(ScriptFault::Syntax);
        block.push_back(std::move(statement));
    } while (Accept(Kind::Comma));
}
