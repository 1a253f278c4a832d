#include "platform/script/procedure_compiler.h"
#include "platform/script/script_operators.h"

void ProcedureCompiler::CompileBlock(const ScriptBlock& block) {
    for (const ScriptStatement& statement : block) CompileStatement(statement);
}

void ProcedureCompiler::CompileStatement(const ScriptStatement& statement) {
    using K = ScriptStatement::Kind;
    const int before = free_;
    objects_ = before;
    Mark(statement.place);
    switch (statement.kind) {
        case K::Call: CompileCall(*statement.value); break;
        case K::Let:
        case K::Set: CompileAssignment(statement); break;
        case K::ReDim: CompileReDim(statement); break;
        case K::If: CompileIf(statement); break;
        case K::Select: CompileSelect(statement); break;
        case K::For: CompileFor(statement); break;
        case K::ForEach: CompileForEach(statement); break;
        case K::DoWhile:
        case K::DoUntil:
        case K::LoopWhile:
        case K::LoopUntil:
        case K::While: CompileDo(statement); break;
        case K::With: CompileWith(statement); break;
        case K::ExitLoop: {
            const auto loop = std::find_if(loops_.rbegin(), loops_.rend(),
                                           [&](const Loop& open) { return open.word == statement.exits; });
            loop->exits.push_back(Emit(ScriptOp::Jump));
            break;
        }
        case K::ExitProcedure: Emit(ScriptOp::Leave); break;
        case K::OnErrorResume: Emit(ScriptOp::OnErrorResume); break;
        case K::OnErrorStop: Emit(ScriptOp::OnErrorStop); break;
    }
    // Objects end with the statement that made them, unless a variable keeps them.
    if (objects_ > before)
        Emit(ScriptOp::Clear, {ScriptPlace::Slot, quint32(before)}, {}, {}, 0, size_t(objects_ - before));
    free_ = before;
    objects_ = before;
}

void ProcedureCompiler::CompileCall(const ScriptExpression& call) {
    if (call.kind == ScriptExpression::Kind::Call)
        EvaluateCall(*call.left, call.arguments, ScriptInstruction::IsStatement);
    else
        EvaluateCall(call, {}, ScriptInstruction::IsStatement);
}

void ProcedureCompiler::CompileAssignment(const ScriptStatement& statement) {
    const ScriptExpression& target = *statement.target;
    const quint8 detail = statement.kind == ScriptStatement::Kind::Set ? ScriptInstruction::SetsObject : 0;
    const ScriptPlace variable = target.kind == ScriptExpression::Kind::Name ? Find(target.name) : ScriptPlace();
    if (variable.kind == ScriptPlace::Constant) {
        EmitNumbered(ScriptOp::Refuse, names_.Name(target.name));
        return;
    }
    const int before = free_;
    const ScriptPlace value = Evaluate(*statement.value, detail ? ScriptPlace() : variable);
    if (variable) {
        if (value == variable) return;
        const bool takes = IsIntermediate(value);
        Emit(detail ? ScriptOp::SetObject : ScriptOp::Let, variable, value, {}, takes ? ScriptInstruction::Takes : 0);
        if (takes && objects_ == before + 1) objects_ = before;
        return;
    }
    const bool isCall = target.kind == ScriptExpression::Kind::Call;
    const ScriptExpression& callee = isCall ? *target.left : target;
    const bool isOwnMember =
        callee.kind == ScriptExpression::Kind::Name && IsClassMember(FoldName(callee.name)) && !Find(callee.name);
    if (callee.kind == ScriptExpression::Kind::Member || isOwnMember) {
        const ScriptPlace object = isOwnMember ? MeSlot : Evaluate(*callee.left);
        const Places indices = isCall ? EvaluateAll(target.arguments) : Places();
        Push(indices);
        EmitNumbered(ScriptOp::PutMember, names_.Member(callee.name), object, value,
                     detail | (object == MeSlot ? ScriptInstruction::FromInside : 0), indices.size());
    } else if (isCall) {
        StoreElement(target, value, detail);
    } else {
        EmitNumbered(ScriptOp::StoreName, names_.Name(target.name), value, FindOwn(target.name), detail);
    }
}

// a(1) = value, and arrays in arrays: a(1)(2) = value
void ProcedureCompiler::StoreElement(const ScriptExpression& target, ScriptPlace value, quint8 detail) {
    std::vector<const ScriptExpression*> levels{&target};
    while (levels.back()->left->kind == ScriptExpression::Kind::Call) levels.push_back(levels.back()->left.get());
    const ScriptExpression& container = *levels.back()->left;

    const bool isName = container.kind == ScriptExpression::Kind::Name;
    ScriptPlace array = !isName ? Evaluate(container) : Find(container.name);
    std::vector<Places> indices;
    for (const ScriptExpression* level : levels) indices.push_back(EvaluateAll(level->arguments));
    if (!array && levels.size() == 1) {
        Push(indices[0]);
        EmitNumbered(ScriptOp::StoreName, names_.Name(container.name), value, FindOwn(container.name), detail,
                     indices[0].size());
        return;
    }
    if (!array) array = FindVariable(container.name);
    for (size_t level = levels.size() - 1; level > 0; --level) {
        Push(indices[level]);
        Emit(ScriptOp::FindElement, {}, array, {}, 0, indices[level].size());
        array = {ScriptPlace::Element};
    }
    Push(indices[0]);
    Emit(ScriptOp::StoreElement, array, value, {}, detail, indices[0].size());
}

ScriptPlace ProcedureCompiler::FindVariable(const QString& name, quint8 detail) {
    if (const ScriptPlace place = Find(name)) return place;
    EmitNumbered(ScriptOp::FindName, names_.Name(name), {}, FindOwn(name), detail);
    return {ScriptPlace::Element};
}

// Arrays with bounds are there before the first statement runs.
void ProcedureCompiler::CompileArrays() {
    for (const VariableTree& variable : declaration_.variables) {
        if (!variable.isArray) continue;
        Mark(variable.place);
        for (const int bound : variable.bounds) Emit(ScriptOp::Push, {}, names_.Constant(bound));
        const ScriptPlace array = FindVariable(variable.name);
        Emit(ScriptOp::ReDim, array, {}, {}, ScriptInstruction::Declares, variable.bounds.size());
    }
}

void ProcedureCompiler::CompileReDim(const ScriptStatement& statement) {
    const Places bounds = EvaluateAll(statement.value->arguments);
    Push(bounds);
    const ScriptPlace array = FindVariable(statement.target->name);
    Emit(ScriptOp::ReDim, array, {}, {}, statement.preserve ? ScriptInstruction::Preserves : 0, bounds.size());
}

// Where a statement fails that is to be passed over, the next mark is where the script goes on. So each branch ends
// with one, and a failing condition leads into its branch.
void ProcedureCompiler::CompileIf(const ScriptStatement& statement) {
    const int before = free_;
    std::vector<int> ends;
    for (const ScriptBranch& branch : statement.branches) {
        int skip = -1;
        if (!branch.conditions.empty()) {
            if (&branch != &statement.branches.front()) Mark(branch.place);
            skip = EmitNumbered(ScriptOp::JumpUnless, 0, {}, Evaluate(*branch.conditions[0]));
            free_ = before;
        }
        CompileBlock(branch.body);
        if (&branch != &statement.branches.back()) {
            Mark(statement.end);
            ends.push_back(Emit(ScriptOp::Jump));
        }
        if (skip >= 0) JumpHere(skip);
    }
    for (const int end : ends) JumpHere(end);
    objects_ = 0;
}

void ProcedureCompiler::CompileSelect(const ScriptStatement& statement) {
    const ScriptPlace chosen = NewSlot();
    const int before = free_;
    Emit(ScriptOp::Clear, chosen, {}, {}, 0, 1);
    Emit(ScriptOp::Let, chosen, Evaluate(*statement.value));
    free_ = before;
    // A subject that fails takes no branch.
    const int toBranches = Emit(ScriptOp::Jump);
    Mark(statement.end);
    std::vector<int> ends{Emit(ScriptOp::Jump)};
    JumpHere(toBranches);
    for (const ScriptBranch& branch : statement.branches) {
        std::vector<int> matches;
        Mark(branch.place);
        for (const ScriptExpressionPtr& condition : branch.conditions) {
            const ScriptPlace value = Evaluate(*condition);
            const bool isLiteral = condition->kind == ScriptExpression::Kind::Literal;
            const ScriptPlace isEqual = NewSlot();
            Emit(ScriptOp::Compare, isEqual, chosen, value, quint8(ScriptOperator::Equal),
                 size_t(isLiteral ? LiteralSide::Case : LiteralSide::None));
            matches.push_back(EmitNumbered(ScriptOp::JumpIf, 0, {}, isEqual));
            free_ = before;
        }
        const int skip = branch.conditions.empty() ? -1 : Emit(ScriptOp::Jump);
        for (const int match : matches) JumpHere(match);
        CompileBlock(branch.body);
        Mark(statement.end);
        ends.push_back(Emit(ScriptOp::Jump));
        if (skip >= 0) JumpHere(skip);
    }
    for (const int end : ends) JumpHere(end);
    objects_ = 0;
}

void ProcedureCompiler::CompileBody(const ScriptStatement& statement, ScriptToken::Word exits) {
    loops_.push_back({exits, {}});
    CompileBlock(statement.body);
}

void ProcedureCompiler::CompileFor(const ScriptStatement& statement) {
    const QString& name = statement.target->name;
    const ScriptPlace limit = NewSlot();
    const ScriptPlace step = NewSlot();
    const int before = free_;
    // A loop whose start failed is known by its empty limit.
    Emit(ScriptOp::Clear, limit, {}, {}, 0, 1);
    const ScriptPlace start = Stable(Evaluate(*statement.value));
    const ScriptPlace last = Evaluate(*statement.limit);
    const ScriptPlace stride = statement.step ? Evaluate(*statement.step) : names_.Constant(Variant::SmallInt(1));
    Emit(ScriptOp::Copy, step, stride);
    Emit(ScriptOp::Copy, limit, last);
    Emit(ScriptOp::ForStart, FindVariable(name), start, limit);
    free_ = before;

    const int toTest = Emit(ScriptOp::Jump);
    const int top = Here();
    CompileBody(statement, ScriptToken::Word::For);
    Mark(statement.end);
    Emit(ScriptOp::ForNext, FindVariable(name), limit);
    JumpHere(toTest);
    EmitNumbered(ScriptOp::ForTest, top, FindVariable(name), limit);
    for (const int exit : loops_.back().exits) JumpHere(exit);
    loops_.pop_back();
    objects_ = 0;
}

void ProcedureCompiler::CompileForEach(const ScriptStatement& statement) {
    const ScriptPlace items = NewSlot();
    NewSlot();  // the position
    const int before = free_;
    Emit(ScriptOp::Clear, items, {}, {}, 0, 1);
    Emit(ScriptOp::EachStart, items, Evaluate(*statement.value));
    free_ = before;

    const int toTest = Emit(ScriptOp::Jump);
    const int top = Here();
    CompileBody(statement, ScriptToken::Word::For);
    Mark(statement.end);
    JumpHere(toTest);
    EmitNumbered(ScriptOp::EachNext, top, items, FindVariable(statement.target->name));
    for (const int exit : loops_.back().exits) JumpHere(exit);
    loops_.pop_back();
    objects_ = before;  // the items
}

void ProcedureCompiler::CompileDo(const ScriptStatement& statement) {
    using K = ScriptStatement::Kind;
    const int before = free_;
    const bool testsFirst =
        statement.value && (statement.kind == K::DoWhile || statement.kind == K::DoUntil || statement.kind == K::While);
    const bool isUntil = statement.kind == K::DoUntil || statement.kind == K::LoopUntil;
    const int top = Here();
    // As with If, a condition that fails leads into the body.
    const int leave =
        testsFirst ? EmitNumbered(isUntil ? ScriptOp::JumpIf : ScriptOp::JumpUnless, 0, {}, Evaluate(*statement.value))
                   : -1;
    free_ = before;
    CompileBody(statement, statement.kind == K::While ? ScriptToken::Word::While : ScriptToken::Word::Do);
    Mark(statement.end);
    if (statement.value && !testsFirst)
        EmitNumbered(isUntil ? ScriptOp::JumpUnless : ScriptOp::JumpIf, top, {}, Evaluate(*statement.value));
    else
        EmitNumbered(ScriptOp::Jump, top);
    free_ = before;
    if (testsFirst) JumpHere(leave);
    for (const int exit : loops_.back().exits) JumpHere(exit);
    loops_.pop_back();
    objects_ = 0;
}

void ProcedureCompiler::CompileWith(const ScriptStatement& statement) {
    const ScriptPlace object = NewSlot();
    const int before = free_;
    Emit(ScriptOp::Clear, object, {}, {}, 0, 1);
    Emit(ScriptOp::Copy, object, Evaluate(*statement.value));
    free_ = before;
    withs_.push_back(object);
    CompileBlock(statement.body);
    withs_.pop_back();
    objects_ = before;  // the object
}
