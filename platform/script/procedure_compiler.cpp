#include "platform/script/procedure_compiler.h"

#include "platform/script/intrinsics.h"
#include "platform/script/script_operators.h"

void ProgramTables::Declare(const ProcedureTree& main) {
    for (const VariableTree& variable : main.variables) {
        Assume(variable.name);
        program_.names.back().isDeclared = true;
    }
    for (const ConstantTree& constant : main.constants) known_[FoldName(constant.name)] = Constant(constant.value);
    for (const QString& name : main.reDimmed)
        if (!Find(FoldName(name))) Assume(name);
}

void ProgramTables::Assume(const QString& variable) {
    const int name = Name(variable);
    program_.names[size_t(name)].isAssumed = true;
    known_[program_.names[size_t(name)].folded] = {ScriptPlace::Global, quint32(name)};
}

ScriptPlace ProgramTables::Find(const QString& folded) const {
    const auto found = known_.find(folded);
    return found == known_.end() ? ScriptPlace() : found->second;
}

int ProgramTables::Name(const QString& text) {
    const QString folded = FoldName(text);
    const auto [entry, isNew] = names_.emplace(folded, int(program_.names.size()));
    if (isNew) program_.names.push_back({text, folded});
    return entry->second;
}

int ProgramTables::Member(const QString& text) {
    const auto [entry, isNew] = members_.emplace(FoldName(text), int(program_.members.size()));
    if (isNew) program_.members.push_back(text);
    return entry->second;
}

ScriptPlace ProgramTables::Constant(const Variant& value) {
    ScriptStep();
    for (size_t i = 0; i < program_.constants.size(); ++i)
        if (program_.constants[i] == value) return {ScriptPlace::Constant, quint32(i)};
    program_.constants.push_back(value);
    return {ScriptPlace::Constant, quint32(program_.constants.size() - 1)};
}

ProcedureCompiler::ProcedureCompiler(ProgramTables& names, const ProcedureTree& declaration, ProcedureScope scope)
    : names_(names), declaration_(declaration), scope_(scope) {
    procedure_.kind = declaration.kind;
    procedure_.name = declaration.name;
    procedure_.isPrivate = declaration.isPrivate;
    procedure_.isExplicit = scope.isExplicit;
    procedure_.parameters = declaration.parameters;
    if (scope.owner)
        for (size_t i = 0; i < scope.owner->fields.size(); ++i)
            Declare(scope.owner->fields[i].name, {ScriptPlace::Field, quint32(i)});
    if (scope.around) DeclareAround();
    if (!scope.isMain) DeclareLocals();
}

ScriptProcedure ProcedureCompiler::Compile() {
    AddOwnVariables();
    free_ = variables_;
    procedure_.slots = variables_;
    CompileArrays();
    CompileBlock(declaration_.body);
    Mark(declaration_.end);
    Emit(ScriptOp::Return);
    ListVisible();
    return std::move(procedure_);
}

ScriptProcedure ProcedureCompiler::CompileExpression(const ScriptExpression& expression) {
    procedure_.slots = variables_;
    Mark(expression.place);
    Emit(ScriptOp::Copy, ResultSlot, Evaluate(expression));
    Emit(ScriptOp::Return);
    ListVisible();
    return std::move(procedure_);
}

// The variables of the procedure that evaluates this text come as parameters.
void ProcedureCompiler::DeclareAround() {
    for (const ScriptProcedure::Visible& visible : scope_.around->visible) {
        const ScriptPlace place{ScriptPlace::Parameter, quint32(procedure_.parameters.size())};
        const bool isConstant = visible.place.kind == ScriptPlace::Constant;
        (visible.isOwn ? own_ : known_)[FoldName(visible.name)] = {
            isConstant ? names_.Constant(visible.constant) : place, visible.name};
        procedure_.parameters.push_back({visible.name});
    }
}

void ProcedureCompiler::DeclareLocals() {
    for (size_t i = 0; i < declaration_.parameters.size(); ++i)
        Declare(declaration_.parameters[i].name, {ScriptPlace::Parameter, quint32(i)});
    if (declaration_.HasResult()) Declare(declaration_.name, ResultSlot);
    for (const VariableTree& variable : declaration_.variables)
        Declare(variable.name, {ScriptPlace::Slot, quint32(variables_++)});
    for (const ConstantTree& constant : declaration_.constants) Declare(constant.name, names_.Constant(constant.value));
}

// A name that is declared nowhere may be the host's, another text's, or a variable of this procedure alone.
void ProcedureCompiler::AddOwnVariables() {
    if (scope_.isMain) return;
    if (scope_.isExplicit)
        for (const QString& name : declaration_.reDimmed) AddOwnVariable(name);
    else
        VisitNames(declaration_.body, [this](const QString& name, bool) { AddOwnVariable(name); });
}

void ProcedureCompiler::AddOwnVariable(const QString& name) {
    const QString folded = FoldName(name);
    if (Find(name) || IsClassMember(folded) || own_.contains(folded) || IsIntrinsic(folded)) return;
    own_[folded] = {{ScriptPlace::Slot, quint32(variables_++)}, name};
}

void ProcedureCompiler::ListVisible() {
    for (const auto& [folded, known] : known_) {
        const bool isConstant = known.place.kind == ScriptPlace::Constant;
        procedure_.visible.push_back(
            {known.name, known.place, false, isConstant ? names_.ValueOf(known.place) : Variant()});
    }
    for (const auto& [folded, own] : own_) procedure_.visible.push_back({own.name, own.place, true});
}

ScriptPlace ProcedureCompiler::Find(const QString& name) const {
    ScriptStep();
    const QString folded = FoldName(name);
    const auto found = known_.find(folded);
    if (found != known_.end()) return found->second.place;
    if (IsClassMember(folded)) return {};
    if (const ScriptPlace place = names_.Find(folded)) return place;
    const Variant* constant = FindIntrinsicConstant(folded);
    return constant ? names_.Constant(*constant) : ScriptPlace();
}

ScriptPlace ProcedureCompiler::FindOwn(const QString& name) const {
    const auto found = own_.find(FoldName(name));
    return found == own_.end() ? ScriptPlace() : found->second.place;
}

// Inside a function its name is its result; with arguments it calls the function again.
bool ProcedureCompiler::IsOwnName(const QString& name) const {
    if (scope_.around && SameScriptName(name, scope_.around->name)) return true;
    return declaration_.HasResult() && SameScriptName(name, declaration_.name);
}

bool ProcedureCompiler::IsClassMember(const QString& folded) const {
    if (!scope_.owner) return false;
    for (const ProcedureTree& procedure : scope_.owner->procedures)
        if (SameScriptName(procedure.name, folded)) return true;
    return false;
}

int ProcedureCompiler::Emit(ScriptOp op, ScriptPlace a, ScriptPlace b, ScriptPlace c, quint8 detail, size_t count) {
    ScriptStep();
    if (count > USHRT_MAX) RaiseFault(ScriptFault::TextTooDeep);
    procedure_.code.push_back({.op = op, .detail = detail, .count = quint16(count), .a = a, .b = b, .c = c});
    return Here() - 1;
}

int ProcedureCompiler::EmitNumbered(ScriptOp op, int number, ScriptPlace a, ScriptPlace b, quint8 detail,
                                    size_t count) {
    const int at = Emit(op, a, b, {}, detail, count);
    procedure_.code.back().number = number;
    return at;
}

void ProcedureCompiler::Mark(ScriptPosition place) { procedure_.marks.push_back({Here(), place}); }

ScriptPlace ProcedureCompiler::NewSlot() {
    const ScriptPlace slot{ScriptPlace::Slot, quint32(free_++)};
    procedure_.slots = std::max(procedure_.slots, free_);
    return slot;
}

ScriptPlace ProcedureCompiler::NewObjectSlot() {
    const ScriptPlace slot = NewSlot();
    objects_ = std::max(objects_, free_);
    return slot;
}

ScriptPlace ProcedureCompiler::Stable(ScriptPlace place) {
    if (!place || place.kind == ScriptPlace::Constant || IsIntermediate(place)) return place;
    const ScriptPlace copy = NewObjectSlot();
    Emit(ScriptOp::Copy, copy, place);
    return copy;
}

// Whether evaluating it can change a variable.
bool ProcedureCompiler::MayRunCode(const ScriptExpression& expression) const {
    ScriptStep();
    switch (expression.kind) {
        case ScriptExpression::Kind::Name: return !Find(expression.name);
        case ScriptExpression::Kind::Call:
        case ScriptExpression::Kind::Member:
        case ScriptExpression::Kind::New: return true;
        default: break;
    }
    const auto runs = [this](const ScriptExpressionPtr& part) { return part && MayRunCode(*part); };
    return runs(expression.left) || runs(expression.right) ||
           std::any_of(expression.arguments.begin(), expression.arguments.end(), runs);
}

ScriptPlace ProcedureCompiler::Evaluate(const ScriptExpression& expression, ScriptPlace wanted) {
    switch (expression.kind) {
        case ScriptExpression::Kind::Literal: return names_.Constant(expression.value);
        case ScriptExpression::Kind::Name: return EvaluateName(expression);
        case ScriptExpression::Kind::Me: return MeSlot;
        case ScriptExpression::Kind::WithObject: return withs_.back();
        case ScriptExpression::Kind::Member: return EvaluateCall(expression, {});
        case ScriptExpression::Kind::Call: return EvaluateCall(*expression.left, expression.arguments);
        case ScriptExpression::Kind::Group: return Evaluate(*expression.left, wanted);
        case ScriptExpression::Kind::Unary: return EvaluateUnary(expression, wanted);
        case ScriptExpression::Kind::Binary: return EvaluateBinary(expression, wanted);
        case ScriptExpression::Kind::Join: return EvaluateJoin(expression, wanted);
        case ScriptExpression::Kind::New: break;
    }
    const ScriptPlace object = NewObjectSlot();
    EmitNumbered(ScriptOp::New, names_.Name(expression.name), object);
    return object;
}

ScriptPlace ProcedureCompiler::EvaluateName(const ScriptExpression& expression) {
    if (const ScriptPlace place = Find(expression.name)) return place;
    if (IsClassMember(FoldName(expression.name))) return EvaluateCall(expression, {});
    const ScriptPlace value = NewObjectSlot();
    EmitNumbered(ScriptOp::LoadName, names_.Name(expression.name), value, FindOwn(expression.name));
    return value;
}

namespace {

// -5 is a calculation, although the parser has done it already.
bool IsLiteral(const ScriptExpression& expression) {
    if (expression.kind == ScriptExpression::Kind::Group) return IsLiteral(*expression.left);
    return expression.kind == ScriptExpression::Kind::Literal && expression.op != ScriptOperator::Negate;
}

std::pair<ScriptOp, quint8> OperationOf(ScriptOperator op) {
    const auto combine = [](BitOperator bits) { return std::pair(ScriptOp::Combine, quint8(bits)); };
    switch (op) {
        case ScriptOperator::Add: return {ScriptOp::Add, 0};
        case ScriptOperator::Subtract: return {ScriptOp::Subtract, 0};
        case ScriptOperator::Multiply: return {ScriptOp::Multiply, 0};
        case ScriptOperator::Divide: return {ScriptOp::Divide, 0};
        case ScriptOperator::DivideWhole: return {ScriptOp::DivideWhole, 0};
        case ScriptOperator::Modulo: return {ScriptOp::Modulo, 0};
        case ScriptOperator::Power: return {ScriptOp::Power, 0};
        case ScriptOperator::Is: return {ScriptOp::Is, 0};
        case ScriptOperator::And: return combine(BitOperator::And);
        case ScriptOperator::Or: return combine(BitOperator::Or);
        case ScriptOperator::Xor: return combine(BitOperator::Xor);
        case ScriptOperator::Eqv: return combine(BitOperator::Eqv);
        case ScriptOperator::Imp: return combine(BitOperator::Imp);
        default: return {ScriptOp::Compare, quint8(op)};
    }
}

}  // namespace

ScriptPlace ProcedureCompiler::EvaluateBinary(const ScriptExpression& expression, ScriptPlace wanted) {
    const int before = free_;
    ScriptPlace left = Evaluate(*expression.left);
    if (MayRunCode(*expression.right)) left = Stable(left);
    const ScriptPlace right = Evaluate(*expression.right);
    free_ = before;
    const ScriptPlace result = wanted ? wanted : NewSlot();
    const auto [op, detail] = OperationOf(expression.op);
    const int literals =
        IsLiteral(*expression.left) * int(LiteralSide::Left) + IsLiteral(*expression.right) * int(LiteralSide::Right);
    Emit(op, result, left, right, detail, size_t(literals));
    return result;
}

ScriptPlace ProcedureCompiler::EvaluateJoin(const ScriptExpression& expression, ScriptPlace wanted) {
    const int before = free_;
    const Places parts = EvaluateAll(expression.arguments);
    Push(parts);
    free_ = before;
    const ScriptPlace result = wanted ? wanted : NewSlot();
    Emit(ScriptOp::Join, result, {}, {}, 0, parts.size());
    return result;
}

ScriptPlace ProcedureCompiler::EvaluateUnary(const ScriptExpression& expression, ScriptPlace wanted) {
    const int before = free_;
    const ScriptPlace operand = Evaluate(*expression.left);
    free_ = before;
    const ScriptPlace result = wanted ? wanted : NewSlot();
    Emit(expression.op == ScriptOperator::Not ? ScriptOp::Not : ScriptOp::Negate, result, operand);
    return result;
}

// What is called may be a procedure, a member, an array or an object: often only the host can tell.
ScriptPlace ProcedureCompiler::EvaluateCall(const ScriptExpression& callee,
                                            const std::vector<ScriptExpressionPtr>& arguments, quint8 detail) {
    const int before = free_;
    const bool isName = callee.kind == ScriptExpression::Kind::Name;
    const ScriptPlace variable = isName && !IsOwnName(callee.name) ? Find(callee.name) : ScriptPlace();
    const bool isOwnMember = isName && !variable && IsClassMember(FoldName(callee.name));
    const bool isMember = callee.kind == ScriptExpression::Kind::Member || isOwnMember;
    const ScriptPlace object = isOwnMember ? MeSlot
                               : isMember  ? Evaluate(*callee.left)
                               : isName    ? variable
                                           : Evaluate(callee);

    std::vector<Lent> lent;
    const bool mayChangeArguments = !(isName && !variable && IsIntrinsic(FoldName(callee.name)));
    PushArguments(arguments, mayChangeArguments ? &lent : nullptr);

    if (lent.empty()) free_ = before;
    ScriptPlace result = NewObjectSlot();
    if (isMember)
        EmitNumbered(ScriptOp::GetMember, names_.Member(callee.name), result, object,
                     detail | (object == MeSlot ? ScriptInstruction::FromInside : 0), arguments.size());
    else if (object)
        Emit(ScriptOp::CallValue, result, object, {}, detail, arguments.size());
    else
        EmitNumbered(ScriptOp::CallName, names_.Name(callee.name), result,
                     IsOwnName(callee.name) ? ScriptPlace() : FindOwn(callee.name), detail, arguments.size());
    if (lent.empty()) return result;

    TakeBack(lent);
    free_ = before;
    const ScriptPlace kept = NewObjectSlot();
    if (kept != result) Emit(ScriptOp::Copy, kept, result);
    return kept;
}

bool ProcedureCompiler::IsElement(const ScriptExpression& argument) const {
    if (argument.kind != ScriptExpression::Kind::Call || argument.left->kind != ScriptExpression::Kind::Name)
        return false;
    const QString& name = argument.left->name;
    const QString folded = FoldName(name);
    if (IsOwnName(name) || argument.arguments.empty()) return false;
    return Find(name) || !(IsClassMember(folded) || IsIntrinsic(folded));
}

void ProcedureCompiler::PushArguments(const std::vector<ScriptExpressionPtr>& arguments, std::vector<Lent>* lent) {
    for (const ScriptExpressionPtr& argument : arguments) {
        if (argument)
            PushArgument(*argument, lent);
        else
            Emit(ScriptOp::PushMissing);
    }
}

void ProcedureCompiler::PushArgument(const ScriptExpression& argument, std::vector<Lent>* lent) {
    if (argument.kind == ScriptExpression::Kind::Group) {
        Emit(ScriptOp::Push, {}, Stable(Evaluate(*argument.left)));
    } else if (argument.kind == ScriptExpression::Kind::Name && !Find(argument.name) &&
               !IsClassMember(FoldName(argument.name))) {
        EmitNumbered(ScriptOp::PushName, names_.Name(argument.name), NewObjectSlot(), FindOwn(argument.name));
    } else if (lent && IsElement(argument)) {
        lent->push_back(PushElement(argument));
    } else {
        Emit(ScriptOp::Push, {}, Evaluate(argument));
    }
}

// What looks like an element may turn out to be a call, which can change its arguments. So these go as variables, and
// copies of them tell where the element lay.
ProcedureCompiler::Lent ProcedureCompiler::PushElement(const ScriptExpression& element) {
    const QString& array = element.left->name;
    std::vector<Lent> inner;
    PushArguments(element.arguments, &inner);
    Places indices(element.arguments.size());
    for (ScriptPlace& index : indices) index = NewObjectSlot();
    Emit(ScriptOp::KeepArguments, indices.front(), {}, {}, 0, indices.size());

    const ScriptPlace value = NewObjectSlot();
    if (const ScriptPlace variable = Find(array))
        Emit(ScriptOp::CallValue, value, variable, {}, 0, indices.size());
    else
        EmitNumbered(ScriptOp::CallName, names_.Name(array), value, FindOwn(array), 0, indices.size());
    TakeBack(inner);
    const ScriptPlace before = NewObjectSlot();
    Emit(ScriptOp::Copy, before, value);
    Emit(ScriptOp::Push, {}, value);
    return {array, std::move(indices), value, before};
}

void ProcedureCompiler::TakeBack(const std::vector<Lent>& lent) {
    for (const Lent& element : lent) {
        Push(element.indices);
        const ScriptPlace array = FindVariable(element.array, ScriptInstruction::IfVariable);
        Emit(ScriptOp::ReturnElement, array, element.value, element.before, 0, element.indices.size());
    }
}

// All values at once: none can change while the others are evaluated.
ProcedureCompiler::Places ProcedureCompiler::EvaluateAll(const std::vector<ScriptExpressionPtr>& arguments) {
    Places places;
    for (size_t i = 0; i < arguments.size(); ++i) {
        if (!arguments[i]) {
            places.push_back({});
            continue;
        }
        const bool mayChange =
            std::any_of(arguments.begin() + qsizetype(i) + 1, arguments.end(),
                        [this](const ScriptExpressionPtr& later) { return later && MayRunCode(*later); });
        const ScriptPlace place = Evaluate(*arguments[i]);
        places.push_back(mayChange ? Stable(place) : place);
    }
    return places;
}

void ProcedureCompiler::Push(const Places& places) {
    for (const ScriptPlace place : places) {
        if (place)
            Emit(ScriptOp::Push, {}, place);
        else
            Emit(ScriptOp::PushMissing);
    }
}
