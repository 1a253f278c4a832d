/*
 * Translates the statements of a procedure into instructions. Each kind of statement has a method
 * that evaluates its expressions, emits its instructions and fills in forward jumps once their
 * targets are known. The methods share two counters: nextFreeSlot_ is where the next temporary
 * value goes, and objectSlotsEnd_ bounds the slots that must be cleared after the statement. Marks
 * are where On Error Resume Next continues, so their place among the jumps decides what runs after
 * an error. loops_ and withObjects_ are stacks of the constructs that are open around the current
 * statement.
 */
#include "platform/script/procedure_compiler.h"
#include "platform/script/script_operators.h"

void ProcedureCompiler::CompileBlock(const ScriptBlock& block) {
    for (const ScriptStatement& statement : block) CompileStatement(statement);
}

void ProcedureCompiler::CompileStatement(const ScriptStatement& statement) {
    using K = ScriptStatement::Kind;
    const int firstFreeSlot = nextFreeSlot_;
    // Equal counters mean that there is nothing to release. If firstFreeSlot is 3 and
    // objectSlotsEnd_ is 5 after the switch, the Clear below empties slots 3 and 4.
    objectSlotsEnd_ = firstFreeSlot;
    MarkStatement(statement.place);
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
            // The search runs from the innermost loop outward, so Exit For inside a Do loop finds
            // the For around it. An open loop with that word must exist, because the result is
            // used without a test.
            const auto loop = std::find_if(loops_.rbegin(), loops_.rend(),
                                           [&](const Loop& open) { return open.word == statement.exits; });
            // The end of the loop isn't known yet. The method that compiles the loop fills in this
            // jump later.
            loop->exits.push_back(Emit(ScriptOp::Jump));
            break;
        }
        case K::ExitProcedure: Emit(ScriptOp::Leave); break;
        case K::OnErrorResume: Emit(ScriptOp::OnErrorResume); break;
        case K::OnErrorStop: Emit(ScriptOp::OnErrorStop); break;
    }
    // Objects are released at the end of the statement that created them, unless a variable holds them.
    if (objectSlotsEnd_ > firstFreeSlot)
        Emit(ScriptOp::Clear, {ValueLocation::Slot, quint32(firstFreeSlot)}, {}, {}, 0,
             size_t(objectSlotsEnd_ - firstFreeSlot));
    // Nested statements and loops may have moved both counters. Restoring them lets the next
    // statement reuse the same slots.
    nextFreeSlot_ = firstFreeSlot;
    objectSlotsEnd_ = firstFreeSlot;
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
    const ValueLocation variable = target.kind == ScriptExpression::Kind::Name ? Find(target.name) : ValueLocation();
    // Assigning to a constant doesn't stop the compilation. It becomes an instruction, and the
    // right side isn't evaluated at all.
    if (variable.kind == ValueLocation::Constant) {
        EmitNumbered(ScriptOp::RefuseAssignment, names_.Name(target.name));
        return;
    }
    const int firstFreeSlot = nextFreeSlot_;
    // For Let, Evaluate is offered the variable as the place for the result, which can save a
    // copy. For Set it gets no place, and the value goes through SetObject.
    const ValueLocation value = Evaluate(*statement.value, detail ? ValueLocation() : variable);
    if (variable) {
        if (value == variable) return;
        // Nothing else uses an intermediate value, so the instruction may move it out of its slot
        // instead of copying it.
        const bool movesValue = IsIntermediate(value);
        Emit(detail ? ScriptOp::SetObject : ScriptOp::Let, variable, value, {},
             movesValue ? ScriptInstruction::MovesValue : 0);
        // If the moved value was in the only slot to release, no Clear is needed. With
        // firstFreeSlot at 4, an end of 5 drops back to 4, but an end of 6 stays, since another
        // slot may still hold an object.
        if (movesValue && objectSlotsEnd_ == firstFreeSlot + 1) objectSlotsEnd_ = firstFreeSlot;
        return;
    }
    const bool isCall = target.kind == ScriptExpression::Kind::Call;
    const ScriptExpression& callee = isCall ? *target.left : target;
    // A variable that Find knows hides a class member of the same name.
    const bool isOwnMember =
        callee.kind == ScriptExpression::Kind::Name && IsClassMember(FoldName(callee.name)) && !Find(callee.name);
    if (callee.kind == ScriptExpression::Kind::Member || isOwnMember) {
        // The right side has been evaluated already, so in "x.Item(i) = F()" F runs before x and i
        // are evaluated.
        const ValueLocation object = isOwnMember ? MeSlot : Evaluate(*callee.left);
        const Places indices = isCall ? EvaluateAll(target.arguments) : Places();
        Push(indices);
        EmitNumbered(ScriptOp::PutMember, names_.Member(callee.name), object, value,
                     detail | (object == MeSlot ? ScriptInstruction::FromInsideClass : 0), indices.size());
    } else if (isCall) {
        StoreElement(target, value, detail);
    } else {
        // The name has no place known to the compiler, so the instruction carries the name itself.
        EmitNumbered(ScriptOp::StoreName, names_.Name(target.name), value, FindUndeclared(target.name), detail);
    }
}

// a(1) = value, and arrays in arrays: a(1)(2) = value
void ProcedureCompiler::StoreElement(const ScriptExpression& target, ValueLocation value, quint8 detail) {
    // The levels run from the last index list to the first: for a(1)(2), levels[0] holds 2 and
    // levels[1] holds 1. The loop below therefore counts down, finding a(1) first, and leaves
    // levels[0] for the final store.
    std::vector<const ScriptExpression*> levels{&target};
    while (levels.back()->left->kind == ScriptExpression::Kind::Call) levels.push_back(levels.back()->left.get());
    const ScriptExpression& container = *levels.back()->left;

    const bool isName = container.kind == ScriptExpression::Kind::Name;
    ValueLocation array = !isName ? Evaluate(container) : Find(container.name);
    std::vector<Places> indices;
    // All indices are evaluated before the first element is looked up. Element is a single place
    // without a slot number, and code that an index runs could replace what it refers to.
    for (const ScriptExpression* level : levels) indices.push_back(EvaluateAll(level->arguments));
    // With one index list, an unknown name may be an indexed property of the host instead of an
    // array, so StoreName gets the indices along with the name.
    if (!array && levels.size() == 1) {
        Push(indices[0]);
        EmitNumbered(ScriptOp::StoreName, names_.Name(container.name), value, FindUndeclared(container.name), detail,
                     indices[0].size());
        return;
    }
    if (!array) array = FindVariable(container.name);
    for (size_t level = levels.size() - 1; level > 0; --level) {
        Push(indices[level]);
        Emit(ScriptOp::FindElement, {}, array, {}, 0, indices[level].size());
        // Each step starts from the element that the previous one found.
        array = {ValueLocation::Element};
    }
    Push(indices[0]);
    Emit(ScriptOp::StoreElement, array, value, {}, detail, indices[0].size());
}

ValueLocation ProcedureCompiler::FindVariable(const QString& name, quint8 detail) {
    // A known variable costs no instruction. Otherwise FindName is emitted and its result is in
    // Element, so the instruction that uses it must follow before anything else looks up an
    // element.
    if (const ValueLocation place = Find(name)) return place;
    EmitNumbered(ScriptOp::FindName, names_.Name(name), {}, FindUndeclared(name), detail);
    return {ValueLocation::Element};
}

// Creates the declared arrays before the first statement runs.
void ProcedureCompiler::CompileArrays() {
    for (const VariableTree& variable : declaration_.variables) {
        if (!variable.isArray) continue;
        MarkStatement(variable.place);
        for (const int bound : variable.bounds) Emit(ScriptOp::Push, {}, names_.Constant(bound));
        const ValueLocation array = FindVariable(variable.name);
        // Dim a() has no bounds, so nothing is pushed and the count is 0.
        Emit(ScriptOp::ReDim, array, {}, {}, ScriptInstruction::Declares, variable.bounds.size());
    }
}

void ProcedureCompiler::CompileReDim(const ScriptStatement& statement) {
    const Places bounds = EvaluateAll(statement.value->arguments);
    Push(bounds);
    // The lookup comes after the bounds, because evaluating them may itself use the Element place.
    const ValueLocation array = FindVariable(statement.target->name);
    Emit(ScriptOp::ReDim, array, {}, {}, statement.preserve ? ScriptInstruction::Preserves : 0, bounds.size());
}

// After a failed statement, On Error Resume Next continues at the next mark. So each branch ends with a mark, and a
// failed condition continues inside its branch.
void ProcedureCompiler::CompileIf(const ScriptStatement& statement) {
    const int firstFreeSlot = nextFreeSlot_;
    std::vector<int> ends;
    for (const ScriptBranch& branch : statement.branches) {
        int skip = -1;
        if (!branch.conditions.empty()) {
            // CompileStatement has already marked the If line, which covers the first condition.
            // Each ElseIf needs a mark of its own.
            if (&branch != &statement.branches.front()) MarkStatement(branch.place);
            skip = EmitNumbered(ScriptOp::JumpUnless, 0, {}, Evaluate(*branch.conditions[0]));
            // The jump has used the condition by now, so the body can reuse its temporary slots.
            nextFreeSlot_ = firstFreeSlot;
        }
        CompileBlock(branch.body);
        // The last branch needs no jump, because it runs straight into the end.
        if (&branch != &statement.branches.back()) {
            MarkStatement(statement.end);
            ends.push_back(Emit(ScriptOp::Jump));
        }
        // The target lies behind the jump to the end, so a false condition arrives at the next
        // branch, or after the statement if there is none.
        if (skip >= 0) SetJumpTargetHere(skip);
    }
    for (const int end : ends) SetJumpTargetHere(end);
    // Zero is never greater than the first free slot, so CompileStatement emits no Clear for the
    // If as a whole.
    objectSlotsEnd_ = 0;
}

void ProcedureCompiler::CompileSelect(const ScriptStatement& statement) {
    const ValueLocation chosen = NewSlot();
    // This is read after `chosen` got its slot, so resetting the counter between the cases never
    // gives that slot away.
    const int firstFreeSlot = nextFreeSlot_;
    Emit(ScriptOp::Clear, chosen, {}, {}, 0, 1);
    Emit(ScriptOp::Let, chosen, Evaluate(*statement.value));
    nextFreeSlot_ = firstFreeSlot;
    // If the value after Select Case can't be evaluated, On Error Resume Next skips all branches.
    const int toBranches = Emit(ScriptOp::Jump);
    MarkStatement(statement.end);
    // Normal flow skips this jump through toBranches. An evaluation that failed continues at the
    // mark above and leaves the statement from here.
    std::vector<int> ends{Emit(ScriptOp::Jump)};
    SetJumpTargetHere(toBranches);
    for (const ScriptBranch& branch : statement.branches) {
        std::vector<int> matches;
        MarkStatement(branch.place);
        for (const ScriptExpressionPtr& condition : branch.conditions) {
            const ValueLocation value = Evaluate(*condition);
            const bool isLiteral = condition->kind == ScriptExpression::Kind::Literal;
            const ValueLocation isEqual = NewSlot();
            Emit(ScriptOp::Compare, isEqual, chosen, value, quint8(ScriptOperator::Equal),
                 size_t(isLiteral ? LiteralSide::Case : LiteralSide::None));
            matches.push_back(EmitNumbered(ScriptOp::JumpIf, 0, {}, isEqual));
            nextFreeSlot_ = firstFreeSlot;
        }
        // Reached when no condition matched. For "Case 1, 2" and the value 2, the first JumpIf
        // falls through and the second jumps past this instruction into the body. Case Else has no
        // conditions and no skip, so it always enters its body.
        const int skip = branch.conditions.empty() ? -1 : Emit(ScriptOp::Jump);
        for (const int match : matches) SetJumpTargetHere(match);
        CompileBlock(branch.body);
        // Without this mark, an error in the last statement of the body would continue at the next
        // Case instead of leaving the Select.
        MarkStatement(statement.end);
        ends.push_back(Emit(ScriptOp::Jump));
        if (skip >= 0) SetJumpTargetHere(skip);
    }
    for (const int end : ends) SetJumpTargetHere(end);
    objectSlotsEnd_ = 0;
}

void ProcedureCompiler::CompileBody(const ScriptStatement& statement, ScriptToken::Word exits) {
    // The entry stays on the stack when this method returns. The caller must emit the end of the
    // loop, fill in the collected exits and then remove the entry.
    loops_.push_back({exits, {}});
    CompileBlock(statement.body);
}

void ProcedureCompiler::CompileFor(const ScriptStatement& statement) {
    const QString& name = statement.target->name;
    // The two slots must be neighbours in this order: ForStart, ForNext and ForTest are given only
    // the limit and have to find the step next to it.
    const ValueLocation limit = NewSlot();
    const ValueLocation step = NewSlot();
    const int firstFreeSlot = nextFreeSlot_;
    // If the loop's start fails, the limit stays empty, and ForNext raises an error.
    Emit(ScriptOp::Clear, limit, {}, {}, 0, 1);
    // Evaluating the limit or the step may change the variable that holds the start, as in "For i
    // = a To F()" where F assigns to a.
    const ValueLocation start = CopyIfChangeable(Evaluate(*statement.value));
    const ValueLocation last = Evaluate(*statement.limit);
    const ValueLocation stride = statement.step ? Evaluate(*statement.step) : names_.Constant(Variant::SmallInt(1));
    Emit(ScriptOp::Copy, step, stride);
    // The limit is filled after the step, so once it isn't empty, both are set.
    Emit(ScriptOp::Copy, limit, last);
    Emit(ScriptOp::ForStart, FindVariable(name), start, limit);
    nextFreeSlot_ = firstFreeSlot;

    // The test stands at the bottom, and the first pass jumps straight to it, so a loop whose
    // start is past its limit never runs its body. For "i = 1 To 3" the test passes with 1, 2 and
    // 3; then ForNext makes i 4 and the test ends the loop.
    const int toTest = Emit(ScriptOp::Jump);
    const int top = NextInstruction();
    CompileBody(statement, ScriptToken::Word::For);
    MarkStatement(statement.end);
    Emit(ScriptOp::ForNext, FindVariable(name), limit);
    SetJumpTargetHere(toTest);
    EmitNumbered(ScriptOp::ForTest, top, FindVariable(name), limit);
    for (const int exit : loops_.back().exits) SetJumpTargetHere(exit);
    loops_.pop_back();
    objectSlotsEnd_ = 0;
}

void ProcedureCompiler::CompileForEach(const ScriptStatement& statement) {
    const ValueLocation items = NewSlot();
    NewSlot();  // for the position in the items
    const int firstFreeSlot = nextFreeSlot_;
    Emit(ScriptOp::Clear, items, {}, {}, 0, 1);
    Emit(ScriptOp::EachStart, items, Evaluate(*statement.value));
    nextFreeSlot_ = firstFreeSlot;

    // EachNext both fetches the next item and decides whether to repeat. Going there first means
    // that an empty collection never enters the body.
    const int toTest = Emit(ScriptOp::Jump);
    const int top = NextInstruction();
    CompileBody(statement, ScriptToken::Word::For);
    MarkStatement(statement.end);
    SetJumpTargetHere(toTest);
    EmitNumbered(ScriptOp::EachNext, top, items, FindVariable(statement.target->name));
    for (const int exit : loops_.back().exits) SetJumpTargetHere(exit);
    loops_.pop_back();
    // Both slots lie below firstFreeSlot, so a loop that began at slot 3 has slots 3 and 4
    // cleared. Exit For lands before that Clear and releases them too.
    objectSlotsEnd_ = firstFreeSlot;  // releases the items after the loop
}

void ProcedureCompiler::CompileDo(const ScriptStatement& statement) {
    using K = ScriptStatement::Kind;
    const int firstFreeSlot = nextFreeSlot_;
    // A Do without any condition counts as not testing first. It gets a plain jump back to the top
    // and ends only through an exit.
    const bool testsFirst =
        statement.value && (statement.kind == K::DoWhile || statement.kind == K::DoUntil || statement.kind == K::While);
    // Until reverses the jumps: at the top a true condition leaves the loop, and at the bottom a
    // false one repeats it.
    const bool isUntil = statement.kind == K::DoUntil || statement.kind == K::LoopUntil;
    // The top lies before the condition, so each pass evaluates it again.
    const int top = NextInstruction();
    // As with If, a failed condition continues inside the body.
    const int leave =
        testsFirst ? EmitNumbered(isUntil ? ScriptOp::JumpIf : ScriptOp::JumpUnless, 0, {}, Evaluate(*statement.value))
                   : -1;
    nextFreeSlot_ = firstFreeSlot;
    // While ... Wend gets its own word, so Exit Do inside it passes over it and leaves the Do loop
    // around it.
    CompileBody(statement, statement.kind == K::While ? ScriptToken::Word::While : ScriptToken::Word::Do);
    MarkStatement(statement.end);
    if (statement.value && !testsFirst)
        EmitNumbered(isUntil ? ScriptOp::JumpUnless : ScriptOp::JumpIf, top, {}, Evaluate(*statement.value));
    else
        EmitNumbered(ScriptOp::Jump, top);
    nextFreeSlot_ = firstFreeSlot;
    if (testsFirst) SetJumpTargetHere(leave);
    for (const int exit : loops_.back().exits) SetJumpTargetHere(exit);
    loops_.pop_back();
    objectSlotsEnd_ = 0;
}

void ProcedureCompiler::CompileWith(const ScriptStatement& statement) {
    const ValueLocation object = NewSlot();
    const int firstFreeSlot = nextFreeSlot_;
    // If the object can't be evaluated and the script goes on, the block finds an empty slot, not
    // a value left there by earlier code.
    Emit(ScriptOp::Clear, object, {}, {}, 0, 1);
    Emit(ScriptOp::Copy, object, Evaluate(*statement.value));
    nextFreeSlot_ = firstFreeSlot;
    // The object is added only after its expression was compiled, so in a nested "With .Child" the
    // dot still refers to the outer object.
    withObjects_.push_back(object);
    CompileBlock(statement.body);
    withObjects_.pop_back();
    objectSlotsEnd_ = firstFreeSlot;  // releases the object after the block
}
