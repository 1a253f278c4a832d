#pragma once

#include <unordered_map>

#include "platform/script/intrinsics.h"
#include "platform/script/script_program.h"

struct LoadedProgram;

// What a name of a script stands for. It stays where it is until the script is reset.
struct ScriptSymbol {
    enum class Kind { Variable, Constant, Procedure, Class };
    Kind kind = Kind::Variable;
    Variant value;
    LoadedProgram* program = nullptr;  // of the procedure or class
    const ScriptProcedure* procedure = nullptr;
    const ScriptClass* type = nullptr;
};

// A program in the hands of one script: what its names mean there.
struct LoadedProgram : std::enable_shared_from_this<LoadedProgram> {
    struct Link {
        int version = -1;  // of the names when it was made
        ScriptSymbol* symbol = nullptr;
        AutomationObject* object = nullptr;  // has the name as a member
        int member = AutomationObject::NoMember;
        const Intrinsic* intrinsic = nullptr;

        bool IsKnown() const { return symbol || object || intrinsic; }
    };
    struct Member {  // the number that was found for a member, for objects of one kind
        const void* key = nullptr;
        int number = AutomationObject::NoMember;
    };

    std::shared_ptr<const ScriptProgram> program;
    std::vector<Link> links;
    std::vector<Member> members;
    bool isUnloaded = false;  // the script was reset: nothing of it may run any more
};

// The names of one script: its own things first, then members of the host's objects, then the language's functions.
class ScriptNamespace {
public:
    void AddObject(const QString& name, std::shared_ptr<AutomationObject> object, bool addMembers);
    // Nothing when a name that the program uses as a variable is something else here.
    std::shared_ptr<LoadedProgram> Load(std::shared_ptr<const ScriptProgram> program);

    LoadedProgram::Link& Link(LoadedProgram& loaded, int name) {
        LoadedProgram::Link& link = loaded.links[size_t(name)];
        if (link.version != version_) Resolve(link, loaded.program->names[size_t(name)]);
        return link;
    }
    ScriptSymbol* Find(const QString& name) const;
    ScriptSymbol& AddVariable(const QString& foldedName) { return Add(foldedName, ScriptSymbol::Kind::Variable); }
    std::vector<QString> ProceduresAndVariables() const;
    void EmptyVariables();
    void Clear();

private:
    ScriptSymbol& Add(const QString& foldedName, ScriptSymbol::Kind kind);
    void Resolve(LoadedProgram::Link& link, const ScriptProgram::Name& name);
    bool IsMember(const ScriptProgram::Name& name) const;

    std::unordered_map<QString, std::unique_ptr<ScriptSymbol>> symbols_;
    std::vector<std::shared_ptr<AutomationObject>> objects_;  // whose members are names
    int version_ = 0;
};
