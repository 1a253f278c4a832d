#pragma once

#include "platform/script/script_namespace.h"

class ScriptMachine;

// An object that a script has created and fills itself. Two of them may refer to each other, so a reset makes all of
// them release their values.
class ScriptOwnedObject : public AutomationObject {
public:
    virtual void ReleaseHeldValues() = 0;

protected:
    explicit ScriptOwnedObject(ScriptMachine& machine);
    ~ScriptOwnedObject() override;

    std::weak_ptr<ScriptMachine> machine_;
};

// An object of a class that a script defines. Its methods need the machine of that script and fail without it.
class ScriptInstance final : public ScriptOwnedObject {
public:
    static std::shared_ptr<ScriptInstance> Create(ScriptMachine& machine, LoadedProgram& program,
                                                  const ScriptClass& type);

    QString TypeName() const override { return type_.name; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

    LoadedProgram& Program() const { return *program_; }
    const ScriptClass& Class() const { return type_; }
    Variant* Fields() { return fields_.data(); }
    void ReleaseHeldValues() override;

private:
    // Runs Class_Terminate before it deletes the object. The object stays alive if that procedure stores it somewhere.
    struct ObjectDeleter {
        bool isTerminated = false;
        void operator()(ScriptInstance* instance) const;
    };

    ScriptInstance(ScriptMachine& machine, LoadedProgram& program, const ScriptClass& type);
    ~ScriptInstance() override;

    std::shared_ptr<LoadedProgram> program_;
    const ScriptClass& type_;
    std::vector<Variant> fields_;
};

// The result of GetRef: a reference to a procedure, which the script or the host can call later.
class ProcedureReference final : public AutomationObject {
public:
    ProcedureReference(ScriptMachine& machine, const ScriptSymbol& procedure);

    QString TypeName() const override { return u"Object"_s; }
    int FindMember(QStringView) const override { return NoMember; }
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

    LoadedProgram& Program() const { return *program_; }
    const ScriptProcedure& Procedure() const { return procedure_; }

private:
    std::weak_ptr<ScriptMachine> machine_;
    std::shared_ptr<LoadedProgram> program_;
    const ScriptProcedure& procedure_;
};

// The object Err, from which a script reads its last error.
class ScriptErrorObject final : public AutomationObject {
public:
    QString TypeName() const override { return u"Object"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

    void Set(const EScriptError& error);
    void Clear();

private:
    [[noreturn]] void RaiseFromArguments(std::span<const Variant> arguments);

    int number_ = 0;
    QString description_;
    QString source_;
    QString helpFile_;
    int helpContext_ = 0;
};
