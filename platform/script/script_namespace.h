#pragma once

#include <unordered_map>

#include "platform/script/intrinsics.h"
#include "platform/script/script_program.h"

struct LoadedProgram;

// A name of a script with its meaning. Its address stays the same until the script is reset.
struct ScriptSymbol {
    enum class Kind { Variable, Constant, Procedure, Class };
    Kind kind = Kind::Variable;
    Variant value;
    LoadedProgram* program = nullptr;  // contains the procedure or class
    const ScriptProcedure* procedure = nullptr;
    const ScriptClass* type = nullptr;
};

// A program that one script has loaded, with the meaning of its names in that script.
struct LoadedProgram : std::enable_shared_from_this<LoadedProgram> {
    struct Link {
        int version = -1;  // version of the namespace when the name was looked up
        ScriptSymbol* symbol = nullptr;
        AutomationObject* object = nullptr;  // the host's object that has the name as a member
        int member = AutomationObject::NoMember;
        const Intrinsic* intrinsic = nullptr;

        bool IsKnown() const { return symbol || object || intrinsic; }
    };
    struct Member {  // the known number of a member, valid for objects with the same MemberTableKey
        const void* key = nullptr;
        int number = AutomationObject::NoMember;
    };

    std::shared_ptr<const ScriptProgram> program;
    std::vector<Link> links;
    std::vector<Member> members;
    bool isUnloaded = false;  // the script was reset, so the program's code may no longer run
};

// The names of one script. A name is looked up among the script's own names first, then among the members of the host's
// objects, then among the built-in functions.
class ScriptNamespace {
public:
    void AddObject(const QString& name, std::shared_ptr<AutomationObject> object, bool addMembers);
    // Returns null if a name that the program uses as a variable without declaring it means something else in this
    // script.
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
    std::vector<std::shared_ptr<AutomationObject>> objects_;  // host objects whose members need no object name
    int version_ = 0;
};
