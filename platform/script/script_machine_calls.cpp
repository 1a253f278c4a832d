/*
 * Carries out the instructions that read, store, call and create values through names, members and
 * indices. Arguments wait as pointers on a stack, and the top `count` of them belong to the
 * current instruction. A name is resolved to a link, which decides the path: built-in function,
 * host object, script procedure or plain value. Script procedures and instances of script classes
 * continue in Enter, while other objects are reached through Invoke. FindName and FindElement
 * leave an address in found_ for a later instruction.
 */
#include <QVarLengthArray>
#include <typeinfo>

#include "platform/script/regular_expression.h"
#include "platform/script/script_array.h"
#include "platform/script/script_dictionary.h"
#include "platform/script/script_machine.h"

using Detail = ScriptInstruction;

ScriptArguments ScriptMachine::Arguments(size_t count) const { return {arguments_, arguments_.size() - count}; }

// Tells whether a changed argument may be written back. The two placeholders don't count as
// variables, nor do entries of the program's constant table, since a write would change the
// constant for later uses.
bool ScriptMachine::IsVariable(const Variant* argument) const {
    if (argument == &missing_ || argument == &temporary_) return false;
    if (!frame_) return true;
    const std::vector<Variant>& constants = frame_->program->program->constants;
    return argument < constants.data() || argument >= constants.data() + constants.size();
}

// Converts the top arguments in the order in which they were pushed, so (1, 2) becomes {1, 2}. The
// conversion may run script code, so callers check afterwards that the container is still an
// array.
std::vector<int> ScriptMachine::PopIndices(size_t count) {
    std::vector<int> indices;
    for (size_t i = 0; i < count; ++i) indices.push_back(ToLong(*arguments_[arguments_.size() - count + i]));
    DropArguments(count);
    return indices;
}

// Returns the script's name for the value that lies at `place` when the instruction `user` runs.
QString ScriptMachine::NameOf(ValueLocation place, const ScriptInstruction& user) const {
    constexpr int reach = 100;  // how many instructions before the failed one are searched
    const ScriptProgram& program = *frame_->program->program;
    if (place.kind == ValueLocation::Global) return program.names[place.index].text;
    for (const ScriptProcedure::VisibleName& visible : frame_->procedure->visible)
        if (visible.place == place) return visible.name;
    // An intermediate result has no name itself, so the message names what it was read from shortly before.
    for (int at = int(&user - code_) - 1; at >= std::max(frame_->next - reach, 0); --at) {
        const ScriptInstruction& before = code_[at];
        // FindName writes to found_ and not to its place a, so it is accepted separately when an
        // element is looked for.
        if (before.a != place && !(before.op == ScriptOp::FindName && place.kind == ValueLocation::Element)) continue;
        // SubjectOf may come back to NameOf, but with an earlier instruction as the new start, so
        // the search ends.
        return SubjectOf(before);
    }
    return {};
}

QString ScriptMachine::SubjectOf(const ScriptInstruction& i) const {
    const ScriptProgram& program = *frame_->program->program;
    switch (i.op) {
        case ScriptOp::PushName:
        case ScriptOp::LoadName:
        case ScriptOp::CallName:
        case ScriptOp::StoreName:
        case ScriptOp::RefuseAssignment:
        case ScriptOp::FindName:
        case ScriptOp::New: return program.names[size_t(i.number)].text;
        case ScriptOp::GetMember:
        case ScriptOp::PutMember: return program.members[size_t(i.number)];
        case ScriptOp::CallValue:
        case ScriptOp::FindElement:
        case ScriptOp::EachStart: return NameOf(i.b, i);
        case ScriptOp::Let:
        case ScriptOp::SetObject:
        case ScriptOp::StoreElement:
        case ScriptOp::ForStart:
        case ScriptOp::ReDim: return NameOf(i.a, i);
        default: return {};
    }
}

// `next` already points behind the running instruction, hence the subtraction. A frame must exist.
void ScriptMachine::Fail(ScriptFault fault) const { RaiseFault(fault, SubjectOf(code_[frame_->next - 1])); }

namespace {

// Prepares a value for an assignment without Set. The copy of a fixed array loses its mark,
// because Assign would otherwise refuse to replace the variable that receives it.
Variant ToLetValue(const Variant& value) {
    if (!value.IsArray() || !value.Array().isFixed) return PlainValue(value);
    Variant copy = value;
    copy.UnsharedArray().isFixed = false;
    return copy;
}

bool IsInstance(const AutomationObject& object) { return typeid(object) == typeid(ScriptInstance); }

}  // namespace

// SetsObject demands an object and stores it as it is, KeepsObjects stores the value unchanged,
// and without either flag it is converted first. The checks come before the move, so a failed one
// leaves the target unwritten.
void ScriptMachine::Assign(Variant& target, Variant value, quint8 detail) {
    if (detail & Detail::SetsObject) {
        if (!value.IsObject()) Fail(ScriptFault::ObjectRequired);
    } else if (!(detail & Detail::KeepsObjects)) {
        value = ToLetValue(value);
        if (target.IsArray() && target.Array().isFixed) Fail(ScriptFault::TypeMismatch);
    }
    target = std::move(value);
}

// Returns the variable for a name that nothing outside the procedure has. `creates` adds it if it is missing.
Variant* ScriptMachine::FindUndeclared(const ScriptInstruction& i, bool creates) {
    if (i.b) return &At(i.b);
    const ScriptProgram::Name& name = frame_->program->program->names[size_t(i.number)];
    if (frame_->createdVariables) {
        if (const auto found = frame_->createdVariables->find(name.folded); found != frame_->createdVariables->end())
            return &found->second;
    }
    if (frame_->procedure->isExplicit) RaiseFault(ScriptFault::UndefinedVariable, name.text);
    // Null lets a reader treat the name as empty without adding a variable.
    if (!creates) return nullptr;
    return frame_->createdVariables ? &(*frame_->createdVariables)[name.folded] : &Names.AddVariable(name.folded).value;
}

// Pushes the address of a variable, so that the called code can change it. A constant is first
// copied to the place a, so a change affects the copy alone.
void ScriptMachine::PushName(const ScriptInstruction& i) {
    const Link& link = Names.Link(*frame_->program, i.number);
    if (link.symbol && link.symbol->kind == ScriptSymbol::Kind::Variable)
        arguments_.push_back(&link.symbol->value);
    else if (!link.IsKnown())
        arguments_.push_back(FindUndeclared(i, true));
    else {
        arguments_.push_back(&At(i.a));
        CallName(i);
    }
}

// Evaluates a name. It may be a variable, a constant, a built-in function, a procedure or a member of a host object.
void ScriptMachine::CallName(const ScriptInstruction& i) {
    // This is a copy, because code that runs during the call may cause the same entry to be
    // resolved anew.
    const Link link = Names.Link(*frame_->program, i.number);
    Variant& result = At(i.a);
    const bool isRead = i.op != ScriptOp::CallName;
    if (link.intrinsic) {
        CallIntrinsic(*link.intrinsic, i.count, result);
    } else if (link.object) {
        // This reference keeps the host object alive even if the call clears the namespace.
        const std::shared_ptr<AutomationObject> object = link.object->shared_from_this();
        CallObject(*object, link.member, i.count, result, i.detail);
    } else if (link.symbol && link.symbol->kind == ScriptSymbol::Kind::Procedure) {
        Enter(*link.symbol->program, *link.symbol->procedure, i.count, &result);
    } else {
        const Variant* const value = link.symbol ? &link.symbol->value : FindUndeclared(i, false);
        const Variant nothing;
        if (isRead)
            result = value ? *value : nothing;
        else
            CallValue(value ? *value : nothing, i.count, result, i.detail);
    }
}

void ScriptMachine::StoreName(const ScriptInstruction& i) {
    const Link link = Names.Link(*frame_->program, i.number);
    Variant value = At(i.a);
    if (link.object) {
        const std::shared_ptr<AutomationObject> object = link.object->shared_from_this();
        return PutObject(*object, link.member, i.count, std::move(value), i.detail);
    }
    const bool isVariable = !link.IsKnown() || (link.symbol && link.symbol->kind == ScriptSymbol::Kind::Variable);
    // A constant can hold an object, as those from AddObject do. Then obj(1) = 5 is passed to the
    // object, whereas obj = 5 is an illegal assignment.
    const bool isObject = link.symbol && link.symbol->value.IsObject() && i.count > 0;
    if (!isVariable && !isObject) Fail(ScriptFault::IllegalAssignment);
    Variant& target = link.symbol ? link.symbol->value : *FindUndeclared(i, true);
    if (i.count > 0)
        StoreElement(target, i.count, std::move(value), i.detail);
    else
        Assign(target, std::move(value), i.detail);
}

void ScriptMachine::FindName(const ScriptInstruction& i) {
    const Link link = Names.Link(*frame_->program, i.number);
    const bool isVariable = !link.IsKnown() || (link.symbol && link.symbol->kind == ScriptSymbol::Kind::Variable);
    if (!isVariable && !(i.detail & Detail::OnlyIfVariable)) Fail(ScriptFault::IllegalAssignment);
    // For a name that isn't a variable the address is that of missing_, which IsVariable rejects
    // later. The second part is null because there is no array to hold.
    found_ = {!isVariable ? &missing_ : link.symbol ? &link.symbol->value : FindUndeclared(i, true), nullptr};
}

// Indexes an array or invokes an object's default member. An array without indices is a type
// mismatch, and so is a(1) used as a statement.
void ScriptMachine::CallValue(const Variant& value, size_t count, Variant& result, quint8 detail) {
    if (value.IsArray() && count > 0 && !(detail & Detail::IsStatement)) {
        const std::vector<int> indices = PopIndices(count);
        if (!value.IsArray()) Fail(ScriptFault::TypeMismatch);  // evaluating an index may have changed the variable
        // The temporary copy keeps the element intact if `result` is the variable that holds the
        // array.
        result = Variant(value.Array().items[IndexOf(value.Array(), indices)]);
        return;
    }
    if (!value.IsObject()) Fail(ScriptFault::TypeMismatch);
    const std::shared_ptr<AutomationObject> object = value.ToObject();
    if (!object) Fail(ScriptFault::ObjectNotSet);
    // Both kinds of script code are entered directly in this machine instead of through their
    // Invoke, which would start a nested Call.
    if (IsInstance(*object))
        CallInstance(static_cast<ScriptInstance&>(*object), {}, count, result, detail);
    else if (const auto* procedure = dynamic_cast<const ProcedureReference*>(object.get()))
        Enter(procedure->Program(), procedure->Procedure(), count, &result);
    else
        CallObject(*object, AutomationObject::DefaultMember, count, result, detail);
}

void ScriptMachine::CallIntrinsic(const Intrinsic& intrinsic, size_t count, Variant& result) {
    if (int(count) < intrinsic.minArguments || int(count) > intrinsic.maxArguments)
        RaiseFault(ScriptFault::WrongArguments, intrinsic.name);
    try {
        Variant value = intrinsic.function(*this, Arguments(count));
        // The arguments are dropped after the function has run, since it reads them through a view
        // of the stack. `result` is written last, so it keeps its old value if the function
        // throws.
        DropArguments(count);
        result = std::move(value);
    } catch (const EScriptError& error) {
        // The message names the function instead of the value, so that the user sees which conversion of a long formula
        // has failed.
        const bool isAboutValue = error.Subject().isEmpty() || error.Subject().startsWith(u'[');
        // An error passes unchanged if it already has a line, if its number lies outside 1 to
        // 1000, or if its subject is neither empty nor bracketed. So number 1000 about a bracketed
        // value is renamed, and 1001 is not.
        if (error.Line != 0 || error.Number() <= 0 || error.Number() > 1000 || !isAboutValue) throw;
        throw EScriptError(ScriptFault(error.Number()), intrinsic.name);
    }
}

// Hands copies of the arguments to the object and then writes changed ones back. The stack must be
// as high after Invoke as before it, because the pointers are looked up again from its top.
void ScriptMachine::CallObject(AutomationObject& object, int member, size_t count, Variant& result, quint8 detail) {
    const ScriptArguments given = Arguments(count);
    QVarLengthArray<Variant, 4> values;
    for (int i = 0; i < given.Count(); ++i) values.push_back(given[i]);
    // The second copy shows which values the object has changed. Unchanged ones aren't written, so
    // they can't overwrite what the variable received in another way during the call.
    const QVarLengthArray<Variant, 4> before = values;
    const Access access = detail & Detail::IsStatement ? Access::Call : Access::Get;
    Variant value = ToScriptType(object.Invoke(member, access, std::span(values.data(), count)));
    for (size_t i = 0; i < count; ++i) {
        Variant* const variable = arguments_[arguments_.size() - count + i];
        // If the object changes both arguments of f(x, 2), x gets its new value and the constant 2
        // stays.
        if (IsVariable(variable) && !(values[qsizetype(i)] == before[qsizetype(i)])) *variable = values[qsizetype(i)];
    }
    DropArguments(count);
    result = std::move(value);
}

// Unlike CallObject, this removes the arguments before Invoke and writes none back.
void ScriptMachine::PutObject(AutomationObject& object, int member, size_t count, Variant value, quint8 detail) {
    const ScriptArguments given = Arguments(count);
    QVarLengthArray<Variant, 4> values;
    for (int i = 0; i < given.Count(); ++i) values.push_back(given[i]);
    DropArguments(count);
    const bool isObject = detail & Detail::SetsObject;
    if (isObject && !value.IsObject()) Fail(ScriptFault::ObjectRequired);
    // The new value follows the indices: obj(1) = 5 passes {1, 5}, hence count + 1 below.
    values.push_back(isObject ? std::move(value) : ToLetValue(value));
    object.Invoke(member, isObject ? Access::PutObject : Access::Put, std::span(values.data(), count + 1));
}

// An empty `member` means the default member.
void ScriptMachine::CallInstance(ScriptInstance& instance, QStringView member, size_t count, Variant& result,
                                 quint8 detail) {
    const ScriptClass& type = instance.Class();
    const int field = member.isEmpty() ? -1 : type.FindField(member);
    const bool isInside = detail & Detail::FromInsideClass;
    if (field >= 0 && (isInside || !type.fields[size_t(field)].isPrivate)) {
        // The copy stays valid while the indices are evaluated, even if that code replaces the
        // field. With indices, obj.list(2) reads the field first and then its element 2.
        const Variant value = instance.Fields()[field];
        return count ? CallValue(value, count, result, detail) : void(result = value);
    }
    const ScriptProcedure* const procedure = !member.isEmpty() ? type.FindCallable(member)
                                             : type.defaultProcedure >= 0
                                                 ? &type.procedures[size_t(type.defaultProcedure)]
                                                 : nullptr;
    if (!procedure || (procedure->isPrivate && !isInside)) Fail(ScriptFault::MemberNotSupported);
    Enter(instance.Program(), *procedure, count, &result, &instance);
}

// Stores into a visible field, or else runs the property procedure that matches the assignment:
// Set with SetsObject, Let without it. An empty name stands for the default procedure's name.
void ScriptMachine::PutInstance(ScriptInstance& instance, QStringView member, size_t count, Variant value,
                                quint8 detail) {
    const ScriptClass& type = instance.Class();
    const int field = member.isEmpty() ? -1 : type.FindField(member);
    const bool isInside = detail & Detail::FromInsideClass;
    if (field >= 0 && (isInside || !type.fields[size_t(field)].isPrivate)) {
        Variant& target = instance.Fields()[field];
        return count ? StoreElement(target, count, std::move(value), detail) : Assign(target, std::move(value), detail);
    }
    using K = ProcedureTree::Kind;
    const QString name = !member.isEmpty()            ? member.toString()
                         : type.defaultProcedure >= 0 ? type.procedures[size_t(type.defaultProcedure)].name
                                                      : QString();
    const ScriptProcedure* const procedure = type.Find(name, detail & Detail::SetsObject ? K::Set : K::Let);
    if (!procedure || (procedure->isPrivate && !isInside)) Fail(ScriptFault::MemberNotSupported);
    if (!(detail & Detail::SetsObject)) value = ToLetValue(value);
    // The stack holds pointers, so the value needs a place of its own. It is pushed behind the
    // indices: obj.Item(3) = 7 calls the procedure with 3 and 7.
    temporary_ = std::move(value);
    arguments_.push_back(&temporary_);
    Enter(instance.Program(), *procedure, count + 1, &temporary_, &instance);
}

// Returns an owning pointer, so that the object survives a call that overwrites its variable. A
// value that is no object and a null object raise different faults.
std::shared_ptr<AutomationObject> ScriptMachine::ObjectAt(ValueLocation place) const {
    const Variant& value = At(place);
    const ScriptInstruction& user = code_[frame_->next - 1];
    if (!value.IsObject())
        RaiseFault(ScriptFault::ObjectRequired, value.IsNothing() ? NameOf(place, user) : DescribeValue(value));
    if (!value.Object()) RaiseFault(ScriptFault::ObjectNotSet, NameOf(place, user));
    return value.ToObject();
}

// Remembers one number for each member name of the program. Objects with the same key share it, so
// a loop over 1000 such objects needs one lookup. A null key forces a new lookup.
int ScriptMachine::FindMember(const AutomationObject& object, int member) const {
    LoadedProgram::Member& known = frame_->program->members[size_t(member)];
    const void* const key = object.MemberTableKey();
    if (!key || known.key != key) known = {key, object.FindMember(frame_->program->program->members[size_t(member)])};
    if (known.number == AutomationObject::NoMember) Fail(ScriptFault::MemberNotSupported);
    return known.number;
}

void ScriptMachine::GetMember(const ScriptInstruction& i) {
    const std::shared_ptr<AutomationObject> object = ObjectAt(i.b);
    Variant& result = At(i.a);
    if (IsInstance(*object))
        CallInstance(static_cast<ScriptInstance&>(*object), frame_->program->program->members[size_t(i.number)],
                     i.count, result, i.detail);
    else
        CallObject(*object, FindMember(*object, i.number), i.count, result, i.detail);
}

void ScriptMachine::PutMember(const ScriptInstruction& i) {
    const std::shared_ptr<AutomationObject> object = ObjectAt(i.a);
    if (IsInstance(*object))
        PutInstance(static_cast<ScriptInstance&>(*object), frame_->program->program->members[size_t(i.number)], i.count,
                    At(i.b), i.detail);
    else
        PutObject(*object, FindMember(*object, i.number), i.count, At(i.b), i.detail);
}

void ScriptMachine::StoreElement(Variant& container, size_t count, Variant value, quint8 detail) {
    if (container.IsArray()) {
        if (!(detail & (Detail::SetsObject | Detail::KeepsObjects))) value = ToLetValue(value);
        const std::vector<int> indices = PopIndices(count);
        if (!container.IsArray()) Fail(ScriptFault::TypeMismatch);
        const size_t at = IndexOf(container.Array(), indices);
        // KeepsObjects stops Assign from converting a second time and from refusing an element
        // that is a fixed array. An object demanded by SetsObject is still checked.
        return Assign(container.UnsharedArray().items[at], std::move(value), detail | Detail::KeepsObjects);
    }
    if (!container.IsObject()) Fail(ScriptFault::TypeMismatch);
    const std::shared_ptr<AutomationObject> object = container.ToObject();
    if (!object) Fail(ScriptFault::ObjectNotSet);
    if (IsInstance(*object))
        PutInstance(static_cast<ScriptInstance&>(*object), {}, count, std::move(value), detail);
    else
        PutObject(*object, AutomationObject::DefaultMember, count, std::move(value), detail);
}

// For arrays in arrays: a(1)(2) = value
void ScriptMachine::FindElement(const ScriptInstruction& i) {
    Variant& container = At(i.b);
    if (container.IsArray()) {
        const std::vector<int> indices = PopIndices(i.count);
        if (!container.IsArray()) Fail(ScriptFault::TypeMismatch);
        const size_t at = IndexOf(container.Array(), indices);
        // found_ may still hold this array from an earlier statement, so it is released before
        // UnsharedArray. If the container was itself reached through found_, it must stay.
        if (i.b.kind != ValueLocation::Element) found_ = {};
        Variant& element = container.UnsharedArray().items[at];
        // The array is held along with the address, which would dangle once the array was freed.
        // This comes after unsharing, so that the array with the element is the one held.
        found_ = {&element, container.ToArray()};
        return;
    }
    if (!container.IsObject() || !container.Object()) Fail(ScriptFault::TypeMismatch);
    const std::shared_ptr<AutomationObject> object = container.ToObject();
    const ScriptArguments given = Arguments(i.count);
    std::vector<Variant> values;
    for (int at = 0; at < given.Count(); ++at) values.push_back(given[at]);
    DropArguments(i.count);
    // temporary_ gives the result an address. Invoke is used for script instances too, as the
    // value is needed at once.
    temporary_ = ToScriptType(object->Invoke(AutomationObject::DefaultMember, Access::Get, values));
    found_ = {&temporary_, nullptr};
}

void ScriptMachine::CreateInstance(const ScriptInstruction& i) {
    const Link link = Names.Link(*frame_->program, i.number);
    Variant& result = At(i.a);
    const QString& name = frame_->program->program->names[size_t(i.number)].text;
    if (!link.symbol && SameName(name, u"RegExp")) {
        result = std::shared_ptr<AutomationObject>(std::make_shared<RegularExpression>());
        return;
    }
    if (!link.symbol || !link.symbol->type) RaiseFault(ScriptFault::ClassNotDefined, name);
    const std::shared_ptr<ScriptInstance> instance =
        ScriptInstance::Create(*this, *link.symbol->program, *link.symbol->type);
    const ScriptProcedure* const initialize = instance->Class().Find(u"Class_Initialize", ProcedureTree::Kind::Sub);
    // Call finishes Class_Initialize before `result` is written. If it throws, `result` isn't
    // assigned and the new instance is released.
    if (initialize) Call(instance->Program(), *initialize, {}, instance);
    result = std::shared_ptr<AutomationObject>(instance);
}
