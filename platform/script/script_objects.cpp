/*
 * Implements the objects that a script creates: instances of its classes and references to its
 * procedures. Both know their machine through a weak pointer, so they may outlive it, and Invoke
 * then raises ObjectNotSet. A member number from FindMember is what an instance's Invoke expects,
 * and procedures run through the machine's Call. An instance from Create is released through
 * ObjectDeleter, which first runs Class_Terminate if the class has one and the machine still
 * exists.
 */
#include "platform/script/script_objects.h"

#include "platform/script/script_array.h"
#include "platform/script/script_machine.h"
#include "platform/script/script_token.h"

ScriptOwnedObject::ScriptOwnedObject(ScriptMachine& machine) : machine_(machine.weak_from_this()) {
    machine.OwnedObjects.insert(this);
}

ScriptOwnedObject::~ScriptOwnedObject() {
    if (const std::shared_ptr<ScriptMachine> machine = machine_.lock()) machine->OwnedObjects.erase(this);
}

ScriptInstance::ScriptInstance(ScriptMachine& machine, LoadedProgram& program, const ScriptClass& type)
    : ScriptOwnedObject(machine), program_(program.shared_from_this()), type_(type) {
    // fields_ has the order of type.fields, so an index found with FindField fits both.
    for (const ScriptClass::Field& field : type.fields)
        fields_.push_back(field.isArray ? MakeArray(field.bounds, true) : Variant());
}

ScriptInstance::~ScriptInstance() { ReleaseValues(std::move(fields_)); }

std::shared_ptr<ScriptInstance> ScriptInstance::Create(ScriptMachine& machine, LoadedProgram& program,
                                                       const ScriptClass& type) {
    return std::shared_ptr<ScriptInstance>(new ScriptInstance(machine, program, type), ObjectDeleter{});
}

// Runs when the last reference is gone. Class_Terminate needs a living object, so a second shared
// pointer takes over the instance, marked as terminated. If the script stores a new reference
// meanwhile, the object lives on, and its next release deletes it without a second
// Class_Terminate.
void ScriptInstance::ObjectDeleter::operator()(ScriptInstance* instance) const {
    const std::shared_ptr<ScriptMachine> machine = instance->machine_.lock();
    const ScriptProcedure* const terminate =
        isTerminated || !machine ? nullptr : instance->type_.Find(u"Class_Terminate", ProcedureTree::Kind::Sub);
    if (!terminate) {
        delete instance;
        return;
    }
    const ScriptWatch::Run run(machine->Watch);  // the objects that are deleted with this one share its time limit
    const std::shared_ptr<ScriptInstance> revived(instance, ObjectDeleter{true});
    try {
        machine->Call(*instance->program_, *terminate, {}, revived);
    } catch (const std::exception&) {
        // An error in Class_Terminate must not reach the code that happened to release the object.
    }
}

// The fields are emptied but not removed, because member numbers index them.
void ScriptInstance::ReleaseHeldValues() {
    for (Variant& field : fields_) field = Variant();
}

// Fields have the numbers from 1 on, and procedures follow. Get, Let and Set of a property share the number of the
// first of them.
int ScriptInstance::FindMember(QStringView name) const {
    const int field = type_.FindField(name);
    if (field >= 0) return type_.fields[size_t(field)].isPrivate ? NoMember : field + 1;
    // With two fields, the first procedure has number 3. A private procedure can get a number as
    // well, and Invoke refuses it.
    for (size_t i = 0; i < type_.procedures.size(); ++i)
        if (SameScriptName(type_.procedures[i].name, name)) return int(type_.fields.size() + i) + 1;
    return NoMember;
}

Variant ScriptInstance::Invoke(int member, Access access, std::span<Variant> arguments) {
    const std::shared_ptr<ScriptMachine> machine = machine_.lock();
    if (!machine) RaiseFault(ScriptFault::ObjectNotSet);
    // With two fields, member 2 gives -1 and thus fields_[1], while member 4 gives 1, the second
    // procedure.
    const int number = member == DefaultMember ? type_.defaultProcedure : member - 1 - int(type_.fields.size());
    if (member != DefaultMember && number < 0) {
        Variant& field = fields_[size_t(member - 1)];
        if (access == Access::Put || access == Access::PutObject) field = arguments.back();
        return field;
    }
    if (number < 0) RaiseFault(ScriptFault::MemberNotSupported);
    // The number leads to the first procedure of that name, and the access then selects the Let,
    // Set or callable one.
    const QString& name = type_.procedures[size_t(number)].name;
    using K = ProcedureTree::Kind;
    const ScriptProcedure* const procedure = access == Access::Put         ? type_.Find(name, K::Let)
                                             : access == Access::PutObject ? type_.Find(name, K::Set)
                                                                           : type_.FindCallable(name);
    if (!procedure || procedure->isPrivate) RaiseFault(ScriptFault::MemberNotSupported, name);
    return machine->Call(*program_, *procedure, arguments,
                         std::static_pointer_cast<ScriptInstance>(shared_from_this()));
}

ProcedureReference::ProcedureReference(ScriptMachine& machine, const ScriptSymbol& procedure)
    : machine_(machine.weak_from_this()),
      program_(procedure.program->shared_from_this()),
      procedure_(*procedure.procedure) {}

Variant ProcedureReference::Invoke(int member, Access, std::span<Variant> arguments) {
    const std::shared_ptr<ScriptMachine> machine = machine_.lock();
    if (!machine) RaiseFault(ScriptFault::ObjectNotSet);
    if (member != DefaultMember) RaiseFault(ScriptFault::MemberNotSupported);
    return machine->Call(*program_, procedure_, arguments);
}
