/*
 * Keeps the meaning of the names of one script and binds them to the programs it loads. Add
 * creates or redefines a symbol and raises version_, which makes the stored links of loaded
 * programs stale; Link then calls Resolve at the next use. Load checks the program's undeclared
 * names, defines its symbols and finally fills the tables of the loaded program. The symbols point
 * into that program without owning it, so it has to live as long as they are used.
 */
#include "platform/script/script_namespace.h"

#include <utility>

void ScriptNamespace::AddObject(const QString& name, std::shared_ptr<AutomationObject> object, bool addMembers) {
    // The pointer is copied here, before the next line moves it away. A null object gets its name
    // but no members.
    if (addMembers && object) objects_.push_back(object);
    Add(FoldName(name), ScriptSymbol::Kind::Constant).value = std::move(object);
}

ScriptSymbol* ScriptNamespace::Find(const QString& name) const {
    const auto found = symbols_.find(name);
    return found == symbols_.end() ? nullptr : found->second.get();
}

// An existing symbol is reused, so pointers to it stay valid. Its old value stays as well, and
// callers that redefine a name replace it.
ScriptSymbol& ScriptNamespace::Add(const QString& foldedName, ScriptSymbol::Kind kind) {
    std::unique_ptr<ScriptSymbol>& symbol = symbols_[foldedName];
    if (!symbol) symbol = std::make_unique<ScriptSymbol>();
    symbol->kind = kind;
    symbol->procedure = nullptr;
    symbol->type = nullptr;
    ++version_;
    return *symbol;
}

bool ScriptNamespace::IsMember(const ScriptProgram::Name& name) const {
    return std::any_of(objects_.begin(), objects_.end(), [&](const std::shared_ptr<AutomationObject>& object) {
        return object->FindMember(name.text) != AutomationObject::NoMember;
    });
}

void ScriptNamespace::Resolve(LoadedProgram::Link& link, const ScriptProgram::Name& name) {
    // The version is set even if nothing is found below, so an unknown name isn't searched again
    // until version_ changes.
    link = {.version = version_, .symbol = Find(name.folded)};
    if (link.symbol) return;
    for (const std::shared_ptr<AutomationObject>& object : objects_) {
        link.member = object->FindMember(name.text);
        if (link.member == AutomationObject::NoMember) continue;
        link.object = object.get();
        return;
    }
    link.intrinsic = FindIntrinsic(name.folded);
}

std::shared_ptr<LoadedProgram> ScriptNamespace::Load(std::shared_ptr<const ScriptProgram> program) {
    // This pass changes nothing yet, so a conflict returns null with the script's names left as
    // they were.
    for (const ScriptProgram::Name& name : program->names) {
        if (!name.isAssumedVariable || name.isDeclared) continue;
        const ScriptSymbol* const symbol = Find(name.folded);
        if (symbol ? symbol->kind != ScriptSymbol::Kind::Variable : IsMember(name)) return nullptr;
    }
    const auto loaded = std::make_shared<LoadedProgram>();
    std::vector<Variant> displaced;  // deleted only when the program is complete, because deleting them may run code
    const auto define = [&](const QString& name, ScriptSymbol::Kind kind) -> ScriptSymbol& {
        ScriptSymbol& symbol = Add(FoldName(name), kind);
        displaced.push_back(std::exchange(symbol.value, {}));
        return symbol;
    };
    for (const ScriptProgram::Name& name : program->names) {
        if (!name.isAssumedVariable) continue;
        // An existing variable keeps its value, so a second program continues with what the first
        // has stored.
        const ScriptSymbol* const symbol = Find(name.folded);
        if (!symbol)
            AddVariable(name.folded);
        else if (symbol->kind != ScriptSymbol::Kind::Variable)
            define(name.text, ScriptSymbol::Kind::Variable);
    }
    for (const ConstantTree& constant : program->publicConstants)
        define(constant.name, ScriptSymbol::Kind::Constant).value = constant.value;
    for (const ScriptProcedure& procedure : program->procedures) {
        ScriptSymbol& symbol = define(procedure.name, ScriptSymbol::Kind::Procedure);
        symbol.program = loaded.get();
        symbol.procedure = &procedure;
    }
    for (const ScriptClass& type : program->classes) {
        ScriptSymbol& symbol = define(type.name, ScriptSymbol::Kind::Class);
        symbol.program = loaded.get();
        symbol.type = &type;
    }
    loaded->links.resize(program->names.size());
    loaded->members.resize(program->members.size());
    loaded->program = std::move(program);
    for (size_t i = 0; i < loaded->links.size(); ++i)
        if (loaded->program->names[i].isAssumedVariable) Link(*loaded, int(i));
    return loaded;
}

std::vector<QString> ScriptNamespace::ProceduresAndVariables() const {
    std::vector<QString> names;
    for (const auto& [name, symbol] : symbols_)
        if (symbol->kind == ScriptSymbol::Kind::Procedure || symbol->kind == ScriptSymbol::Kind::Variable)
            names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

void ScriptNamespace::EmptyVariables() {
    // The symbols are collected first, because emptying a value may run code that adds names and
    // would disturb a loop over the map.
    std::vector<ScriptSymbol*> variables;
    for (const auto& [name, symbol] : symbols_) variables.push_back(symbol.get());
    // Variables with objects are emptied first, because the Class_Terminate of an object may use the other variables
    // and the objects of the host.
    std::partition(variables.begin(), variables.end(), [](const ScriptSymbol* symbol) {
        return symbol->kind == ScriptSymbol::Kind::Variable && (symbol->value.IsObject() || symbol->value.IsArray());
    });
    for (ScriptSymbol* const variable : variables) variable->value = Variant();
}

void ScriptNamespace::Clear() {
    symbols_.clear();
    objects_.clear();
    // Loaded programs may still have links to the deleted symbols, and the new version keeps Link
    // from using them.
    ++version_;
}
