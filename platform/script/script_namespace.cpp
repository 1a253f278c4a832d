#include "platform/script/script_namespace.h"

#include <utility>

void ScriptNamespace::AddObject(const QString& name, std::shared_ptr<AutomationObject> object, bool addMembers) {
    if (addMembers && object) objects_.push_back(object);
    Add(FoldName(name), ScriptThing::Kind::Constant).value = std::move(object);
}

ScriptThing* ScriptNamespace::Find(const QString& name) const {
    const auto found = things_.find(name);
    return found == things_.end() ? nullptr : found->second.get();
}

ScriptThing& ScriptNamespace::Add(const QString& foldedName, ScriptThing::Kind kind) {
    std::unique_ptr<ScriptThing>& thing = things_[foldedName];
    if (!thing) thing = std::make_unique<ScriptThing>();
    thing->kind = kind;
    thing->procedure = nullptr;
    thing->type = nullptr;
    ++version_;
    return *thing;
}

bool ScriptNamespace::IsMember(const ScriptProgram::Name& name) const {
    return std::any_of(objects_.begin(), objects_.end(), [&](const std::shared_ptr<AutomationObject>& object) {
        return object->FindMember(name.text) != AutomationObject::NoMember;
    });
}

void ScriptNamespace::Resolve(LoadedProgram::Link& link, const ScriptProgram::Name& name) {
    link = {.version = version_, .thing = Find(name.folded)};
    if (link.thing) return;
    for (const std::shared_ptr<AutomationObject>& object : objects_) {
        link.member = object->FindMember(name.text);
        if (link.member == AutomationObject::NoMember) continue;
        link.object = object.get();
        return;
    }
    link.intrinsic = FindIntrinsic(name.folded);
}

std::shared_ptr<LoadedProgram> ScriptNamespace::Load(std::shared_ptr<const ScriptProgram> program) {
    for (const ScriptProgram::Name& name : program->names) {
        if (!name.isAssumed || name.isDeclared) continue;
        const ScriptThing* const thing = Find(name.folded);
        if (thing ? thing->kind != ScriptThing::Kind::Variable : IsMember(name)) return nullptr;
    }
    const auto loaded = std::make_shared<LoadedProgram>();
    std::vector<Variant> displaced;  // may run code when they die, so they wait until the program is whole
    const auto define = [&](const QString& name, ScriptThing::Kind kind) -> ScriptThing& {
        ScriptThing& thing = Add(FoldName(name), kind);
        displaced.push_back(std::exchange(thing.value, {}));
        return thing;
    };
    for (const ScriptProgram::Name& name : program->names) {
        if (!name.isAssumed) continue;
        const ScriptThing* const thing = Find(name.folded);
        if (!thing)
            AddVariable(name.folded);
        else if (thing->kind != ScriptThing::Kind::Variable)
            define(name.text, ScriptThing::Kind::Variable);
    }
    for (const ConstantTree& constant : program->publicConstants)
        define(constant.name, ScriptThing::Kind::Constant).value = constant.value;
    for (const ScriptProcedure& procedure : program->procedures) {
        ScriptThing& thing = define(procedure.name, ScriptThing::Kind::Procedure);
        thing.program = loaded.get();
        thing.procedure = &procedure;
    }
    for (const ScriptClass& type : program->classes) {
        ScriptThing& thing = define(type.name, ScriptThing::Kind::Class);
        thing.program = loaded.get();
        thing.type = &type;
    }
    loaded->links.resize(program->names.size());
    loaded->members.resize(program->members.size());
    loaded->program = std::move(program);
    for (size_t i = 0; i < loaded->links.size(); ++i)
        if (loaded->program->names[i].isAssumed) Link(*loaded, int(i));
    return loaded;
}

std::vector<QString> ScriptNamespace::ProceduresAndVariables() const {
    std::vector<QString> names;
    for (const auto& [name, thing] : things_)
        if (thing->kind == ScriptThing::Kind::Procedure || thing->kind == ScriptThing::Kind::Variable)
            names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

void ScriptNamespace::EmptyVariables() {
    std::vector<ScriptThing*> variables;
    for (const auto& [name, thing] : things_) variables.push_back(thing.get());
    // The script's objects go first: their last words may need its other variables and the objects of the host.
    std::partition(variables.begin(), variables.end(), [](const ScriptThing* thing) {
        return thing->kind == ScriptThing::Kind::Variable && (thing->value.IsObject() || thing->value.IsArray());
    });
    for (ScriptThing* const variable : variables) variable->value = Variant();
}

void ScriptNamespace::Clear() {
    things_.clear();
    objects_.clear();
    ++version_;
}
