#include "platform/script/procedure_compiler.h"

#include "platform/script/intrinsics.h"
#include "platform/script/script_operators.h"

void ProgramTables::Declare(const ProcedureTree& main) {
    for (const VariableTree& variable : main.variables) {
        AssumeVariable(variable.name);
        program_.names.back().isDeclared = true;
    }
    for (const ConstantTree& constant : main.constants) known_[FoldName(constant.name)] = Constant(constant.value);
    for (const QString& name : main.reDimVariables)
        if (!Find(FoldName(name))) AssumeVariable(name);
}

void ProgramTables::AssumeVariable(const QString& variable) {
    const int name = Name(variable);
    program_.names[size_t(name)].isAssumedVariable = true;
    known_[program_.names[size_t(name)].folded] = {ValueLocation::Global, quint32(name)};
}

ValueLocation ProgramTables::Find(const QString& folded) const {
    const auto found = known_.find(folded);
    return found == known_.end() ? ValueLocation() : found->second;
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

ValueLocation ProgramTables::Constant(const Variant& value) {
    CountScriptStep();
    for (size_t i = 0; i < program_.constants.size(); ++i)
        if (program_.constants[i] == value) return {ValueLocation::Constant, quint32(i)};
    program_.constants.push_back(value);
    return {ValueLocation::Constant, quint32(program_.constants.size() - 1)};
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
            Declare(scope.owner->fields[i].name, {ValueLocation::Field, quint32(i)});
    if (scope.outerProcedure) DeclareOuterVariables();
    if (!scope.isMain) DeclareLocals();
}

ScriptProcedure ProcedureCompiler::Compile() {
    AddUndeclaredVariables();
    nextFreeSlot_ = variableCount_;
    procedure_.slots = variableCount_;
    CompileArrays();
    CompileBlock(declaration_.body);
    MarkStatement(declaration_.end);
    Emit(ScriptOp::Return);
    ListVisibleNames();
    return std::move(procedure_);
}

ScriptProcedure ProcedureCompiler::CompileExpression(const ScriptExpression& expression) {
    procedure_.slots = variableCount_;
    MarkStatement(expression.place);
    Emit(ScriptOp::Copy, ResultSlot, Evaluate(expression));
    Emit(ScriptOp::Return);
    ListVisibleNames();
    return std::move(procedure_);
}

// The text is evaluated inside the outer procedure, whose variables it gets as parameters.
void ProcedureCompiler::DeclareOuterVariables() {
    for (const ScriptProcedure::VisibleName& visible : scope_.outerProcedure->visible) {
        const ValueLocation place{ValueLocation::Parameter, quint32(procedure_.parameters.size())};
        const bool isConstant = visible.place.kind == ValueLocation::Constant;
        (visible.isUndeclared ? undeclared_ : known_)[FoldName(visible.name)] = {
            isConstant ? names_.Constant(visible.constant) : place, visible.name};
        procedure_.parameters.push_back({visible.name});
    }
}

void ProcedureCompiler::DeclareLocals() {
    for (size_t i = 0; i < declaration_.parameters.size(); ++i)
        Declare(declaration_.parameters[i].name, {ValueLocation::Parameter, quint32(i)});
    if (declaration_.HasResult()) Declare(declaration_.name, ResultSlot);
    for (const VariableTree& variable : declaration_.variables)
        Declare(variable.name, {ValueLocation::Slot, quint32(variableCount_++)});
    for (const ConstantTree& constant : declaration_.constants) Declare(constant.name, names_.Constant(constant.value));
}

// An undeclared name may belong to the host or to another text of the script. Otherwise it is a variable of this
// procedure alone.
void ProcedureCompiler::AddUndeclaredVariables() {
    if (scope_.isMain) return;
    if (scope_.isExplicit)
        for (const QString& name : declaration_.reDimVariables) AddUndeclaredVariable(name);
    else
        VisitNames(declaration_.body, [this](const QString& name, bool) { AddUndeclaredVariable(name); });
}

void ProcedureCompiler::AddUndeclaredVariable(const QString& name) {
    const QString folded = FoldName(name);
    if (Find(name) || IsClassMember(folded) || undeclared_.contains(folded) || IsIntrinsic(folded)) return;
    undeclared_[folded] = {{ValueLocation::Slot, quint32(variableCount_++)}, name};
}

void ProcedureCompiler::ListVisibleNames() {
    for (const auto& [folded, known] : known_) {
        const bool isConstant = known.place.kind == ValueLocation::Constant;
        procedure_.visible.push_back(
            {known.name, known.place, false, isConstant ? names_.ValueOf(known.place) : Variant()});
    }
    for (const auto& [folded, own] : undeclared_) procedure_.visible.push_back({own.name, own.place, true});
}

ValueLocation ProcedureCompiler::Find(const QString& name) const {
    CountScriptStep();
    const QString folded = FoldName(name);
    const auto found = known_.find(folded);
    if (found != known_.end()) return found->second.place;
    if (IsClassMember(folded)) return {};
    if (const ValueLocation place = names_.Find(folded)) return place;
    const Variant* constant = FindIntrinsicConstant(folded);
    return constant ? names_.Constant(*constant) : ValueLocation();
}

ValueLocation ProcedureCompiler::FindUndeclared(const QString& name) const {
    const auto found = undeclared_.find(FoldName(name));
    return found == undeclared_.end() ? ValueLocation() : found->second.place;
}

// Inside a function, its name means its result. But with arguments, the name calls the function again.
bool ProcedureCompiler::IsCurrentFunction(const QString& name) const {
    if (scope_.outerProcedure && SameScriptName(name, scope_.outerProcedure->name)) return true;
    return declaration_.HasResult() && SameScriptName(name, declaration_.name);
}

bool ProcedureCompiler::IsClassMember(const QString& folded) const {
    if (!scope_.owner) return false;
    for (const ProcedureTree& procedure : scope_.owner->procedures)
        if (SameScriptName(procedure.name, folded)) return true;
    return false;
}

int ProcedureCompiler::Emit(ScriptOp op, ValueLocation a, ValueLocation b, ValueLocation c, quint8 detail,
                            size_t count) {
    CountScriptStep();
    if (count > USHRT_MAX) RaiseFault(ScriptFault::TextTooDeep);
    procedure_.code.push_back({.op = op, .detail = detail, .count = quint16(count), .a = a, .b = b, .c = c});
    return NextInstruction() - 1;
}

int ProcedureCompiler::EmitNumbered(ScriptOp op, int number, ValueLocation a, ValueLocation b, quint8 detail,
                                    size_t count) {
    const int at = Emit(op, a, b, {}, detail, count);
    procedure_.code.back().number = number;
    return at;
}

void ProcedureCompiler::MarkStatement(ScriptPosition place) { procedure_.marks.push_back({NextInstruction(), place}); }

ValueLocation ProcedureCompiler::NewSlot() {
    const ValueLocation slot{ValueLocation::Slot, quint32(nextFreeSlot_++)};
    procedure_.slots = std::max(procedure_.slots, nextFreeSlot_);
    return slot;
}

ValueLocation ProcedureCompiler::NewObjectSlot() {
    const ValueLocation slot = NewSlot();
    objectSlotsEnd_ = std::max(objectSlotsEnd_, nextFreeSlot_);
    return slot;
}

ValueLocation ProcedureCompiler::CopyIfChangeable(ValueLocation place) {
    if (!place || place.kind == ValueLocation::Constant || IsIntermediate(place)) return place;
    const ValueLocation copy = NewObjectSlot();
    Emit(ScriptOp::Copy, copy, place);
    return copy;
}

// Whether evaluating the expression may run code that changes a variable.
bool ProcedureCompiler::MayRunCode(const ScriptExpression& expression) const {
    CountScriptStep();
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

ValueLocation ProcedureCompiler::Evaluate(const ScriptExpression& expression, ValueLocation wanted) {
    switch (expression.kind) {
        case ScriptExpression::Kind::Literal: return names_.Constant(expression.value);
        case ScriptExpression::Kind::Name: return EvaluateName(expression);
        case ScriptExpression::Kind::Me: return MeSlot;
        case ScriptExpression::Kind::WithObject: return withObjects_.back();
        case ScriptExpression::Kind::Member: return EvaluateCall(expression, {});
        case ScriptExpression::Kind::Call: return EvaluateCall(*expression.left, expression.arguments);
        case ScriptExpression::Kind::Group: return Evaluate(*expression.left, wanted);
        case ScriptExpression::Kind::Unary: return EvaluateUnary(expression, wanted);
        case ScriptExpression::Kind::Binary: return EvaluateBinary(expression, wanted);
        case ScriptExpression::Kind::Join: return EvaluateJoin(expression, wanted);
        case ScriptExpression::Kind::New: break;
    }
    const ValueLocation object = NewObjectSlot();
    EmitNumbered(ScriptOp::New, names_.Name(expression.name), object);
    return object;
}

ValueLocation ProcedureCompiler::EvaluateName(const ScriptExpression& expression) {
    if (const ValueLocation place = Find(expression.name)) return place;
    if (IsClassMember(FoldName(expression.name))) return EvaluateCall(expression, {});
    const ValueLocation value = NewObjectSlot();
    EmitNumbered(ScriptOp::LoadName, names_.Name(expression.name), value, FindUndeclared(expression.name));
    return value;
}

namespace {

// -5 counts as a calculation and not as a literal, although the parser has already computed it.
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
        case ScriptOperator::IntegerDivide: return {ScriptOp::IntegerDivide, 0};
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

ValueLocation ProcedureCompiler::EvaluateBinary(const ScriptExpression& expression, ValueLocation wanted) {
    const int firstFreeSlot = nextFreeSlot_;
    ValueLocation left = Evaluate(*expression.left);
    if (MayRunCode(*expression.right)) left = CopyIfChangeable(left);
    const ValueLocation right = Evaluate(*expression.right);
    nextFreeSlot_ = firstFreeSlot;
    const ValueLocation result = wanted ? wanted : NewSlot();
    const auto [op, detail] = OperationOf(expression.op);
    const int literals =
        IsLiteral(*expression.left) * int(LiteralSide::Left) + IsLiteral(*expression.right) * int(LiteralSide::Right);
    Emit(op, result, left, right, detail, size_t(literals));
    return result;
}

ValueLocation ProcedureCompiler::EvaluateJoin(const ScriptExpression& expression, ValueLocation wanted) {
    const int firstFreeSlot = nextFreeSlot_;
    const Places parts = EvaluateAll(expression.arguments);
    Push(parts);
    nextFreeSlot_ = firstFreeSlot;
    const ValueLocation result = wanted ? wanted : NewSlot();
    Emit(ScriptOp::Join, result, {}, {}, 0, parts.size());
    return result;
}

ValueLocation ProcedureCompiler::EvaluateUnary(const ScriptExpression& expression, ValueLocation wanted) {
    const int firstFreeSlot = nextFreeSlot_;
    const ValueLocation operand = Evaluate(*expression.left);
    nextFreeSlot_ = firstFreeSlot;
    const ValueLocation result = wanted ? wanted : NewSlot();
    Emit(expression.op == ScriptOperator::Not ? ScriptOp::Not : ScriptOp::Negate, result, operand);
    return result;
}

// `callee` may be a procedure, a member, an array or an object. Often this is known only at run time.
ValueLocation ProcedureCompiler::EvaluateCall(const ScriptExpression& callee,
                                              const std::vector<ScriptExpressionPtr>& arguments, quint8 detail) {
    const int firstFreeSlot = nextFreeSlot_;
    const bool isName = callee.kind == ScriptExpression::Kind::Name;
    const ValueLocation variable = isName && !IsCurrentFunction(callee.name) ? Find(callee.name) : ValueLocation();
    const bool isOwnMember = isName && !variable && IsClassMember(FoldName(callee.name));
    const bool isMember = callee.kind == ScriptExpression::Kind::Member || isOwnMember;
    const ValueLocation object = isOwnMember ? MeSlot
                                 : isMember  ? Evaluate(*callee.left)
                                 : isName    ? variable
                                             : Evaluate(callee);

    std::vector<ElementArgument> elementArguments;
    const bool mayChangeArguments = !(isName && !variable && IsIntrinsic(FoldName(callee.name)));
    PushArguments(arguments, mayChangeArguments ? &elementArguments : nullptr);

    if (elementArguments.empty()) nextFreeSlot_ = firstFreeSlot;
    ValueLocation result = NewObjectSlot();
    if (isMember)
        EmitNumbered(ScriptOp::GetMember, names_.Member(callee.name), result, object,
                     detail | (object == MeSlot ? ScriptInstruction::FromInsideClass : 0), arguments.size());
    else if (object)
        Emit(ScriptOp::CallValue, result, object, {}, detail, arguments.size());
    else
        EmitNumbered(ScriptOp::CallName, names_.Name(callee.name), result,
                     IsCurrentFunction(callee.name) ? ValueLocation() : FindUndeclared(callee.name), detail,
                     arguments.size());
    if (elementArguments.empty()) return result;

    WriteElementsBack(elementArguments);
    nextFreeSlot_ = firstFreeSlot;
    const ValueLocation kept = NewObjectSlot();
    if (kept != result) Emit(ScriptOp::Copy, kept, result);
    return kept;
}

bool ProcedureCompiler::IsElement(const ScriptExpression& argument) const {
    if (argument.kind != ScriptExpression::Kind::Call || argument.left->kind != ScriptExpression::Kind::Name)
        return false;
    const QString& name = argument.left->name;
    const QString folded = FoldName(name);
    if (IsCurrentFunction(name) || argument.arguments.empty()) return false;
    return Find(name) || !(IsClassMember(folded) || IsIntrinsic(folded));
}

void ProcedureCompiler::PushArguments(const std::vector<ScriptExpressionPtr>& arguments,
                                      std::vector<ElementArgument>* elementArguments) {
    for (const ScriptExpressionPtr& argument : arguments) {
        if (argument)
            PushArgument(*argument, elementArguments);
        else
            Emit(ScriptOp::PushMissing);
    }
}

void ProcedureCompiler::PushArgument(const ScriptExpression& argument, std::vector<ElementArgument>* elementArguments) {
    if (argument.kind == ScriptExpression::Kind::Group) {
        Emit(ScriptOp::Push, {}, CopyIfChangeable(Evaluate(*argument.left)));
    } else if (argument.kind == ScriptExpression::Kind::Name && !Find(argument.name) &&
               !IsClassMember(FoldName(argument.name))) {
        EmitNumbered(ScriptOp::PushName, names_.Name(argument.name), NewObjectSlot(), FindUndeclared(argument.name));
    } else if (elementArguments && IsElement(argument)) {
        elementArguments->push_back(PushElement(argument));
    } else {
        Emit(ScriptOp::Push, {}, Evaluate(argument));
    }
}

// What looks like an array element may turn out to be a call that changes its arguments. So the indices are passed as
// variables, and copies of them remember where the element lies.
ProcedureCompiler::ElementArgument ProcedureCompiler::PushElement(const ScriptExpression& element) {
    const QString& array = element.left->name;
    std::vector<ElementArgument> inner;
    PushArguments(element.arguments, &inner);
    Places indices(element.arguments.size());
    for (ValueLocation& index : indices) index = NewObjectSlot();
    Emit(ScriptOp::CopyArguments, indices.front(), {}, {}, 0, indices.size());

    const ValueLocation value = NewObjectSlot();
    if (const ValueLocation variable = Find(array))
        Emit(ScriptOp::CallValue, value, variable, {}, 0, indices.size());
    else
        EmitNumbered(ScriptOp::CallName, names_.Name(array), value, FindUndeclared(array), 0, indices.size());
    WriteElementsBack(inner);
    const ValueLocation before = NewObjectSlot();
    Emit(ScriptOp::Copy, before, value);
    Emit(ScriptOp::Push, {}, value);
    return {array, std::move(indices), value, before};
}

void ProcedureCompiler::WriteElementsBack(const std::vector<ElementArgument>& elementArguments) {
    for (const ElementArgument& element : elementArguments) {
        Push(element.indices);
        const ValueLocation array = FindVariable(element.array, ScriptInstruction::OnlyIfVariable);
        Emit(ScriptOp::WriteElementBack, array, element.value, element.before, 0, element.indices.size());
    }
}

// Evaluates all arguments. A value that evaluating a later argument could change is copied first.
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
        const ValueLocation place = Evaluate(*arguments[i]);
        places.push_back(mayChange ? CopyIfChangeable(place) : place);
    }
    return places;
}

void ProcedureCompiler::Push(const Places& places) {
    for (const ValueLocation place : places) {
        if (place)
            Emit(ScriptOp::Push, {}, place);
        else
            Emit(ScriptOp::PushMissing);
    }
}
