#pragma once

#include <map>
#include <unordered_set>

#include "platform/script/script_compiler.h"
#include "platform/script/script_host.h"
#include "platform/script/script_objects.h"
#include "platform/script/slot_stack.h"

// Runs the programs of one script, which share its names. Works in one thread only.
class ScriptMachine final : public ScriptServices, public std::enable_shared_from_this<ScriptMachine> {
public:
    Variant Run(const QString& text, ScriptKind kind);
    // Where the procedure changes a parameter that isn't ByVal, the item of `arguments` changes, too.
    Variant Call(LoadedProgram& program, const ScriptProcedure& procedure, std::span<Variant> arguments,
                 const std::shared_ptr<ScriptInstance>& me = nullptr);
    void Reset();
    bool IsRunning() const { return !frames_.empty(); }

    ScriptNamespace Names;
    std::unordered_set<ScriptOwnedObject*> OwnedObjects;
    ScriptWatch Watch;
    ScriptHost Host;

    // For the built-in functions
    Variant Evaluate(const QString& expression) override;
    void Execute(const QString& statements, bool globally) override;
    Variant MakeReferenceTo(const QString& procedure) override;
    Variant ErrorObject() override { return std::shared_ptr<AutomationObject>(error_); }
    Variant CreateObject(const QString& className) override;
    int ShowMessage(const QString& text, int buttons, const QString& title) override;
    QString AskUserForText(const QString& prompt, const QString& title, const QString& proposed) override;

private:
    using Access = AutomationObject::Access;
    using Link = LoadedProgram::Link;
    using Locals = std::map<QString, Variant>;

    struct Frame {
        LoadedProgram* program = nullptr;
        const ScriptProcedure* procedure = nullptr;
        Variant* slots = nullptr;
        Variant* fields = nullptr;
        Variant* result = nullptr;  // where the caller expects the result
        size_t parameters = 0;      // index of the first parameter in arguments_
        size_t arguments = 0;       // size of arguments_ up to and including the parameters
        int next = 0;
        bool resumesAfterErrors = false;           // after On Error Resume Next
        std::shared_ptr<Locals> createdVariables;  // variables that Execute has made in the procedure
    };

    // Running
    Variant RunInProcedure(const QString& text, ScriptKind kind);
    Variant RunGeneratedText(const QString& text, ScriptKind kind, bool globally);
    template <class Error>
    void AddPosition(Error& error) const;
    Variant Start(LoadedProgram& program, const ScriptProcedure& procedure, std::span<Variant* const> arguments,
                  ScriptInstance* me = nullptr, std::shared_ptr<Locals> createdVariables = nullptr);
    void KeepProgram(const std::shared_ptr<LoadedProgram>& program);
    void Enter(LoadedProgram& program, const ScriptProcedure& procedure, size_t count, Variant* result,
               ScriptInstance* me = nullptr);
    void Leave();
    void RunUntilDepth(size_t depth);
    void RunInstructions(size_t depth);
    void ResumeAfterError(EScriptError error, size_t depth);
    void SelectTopFrame();
    void JumpTo(int instruction) { frame_->next = instruction; }

    // Values
    Variant& At(ValueLocation place) const {
        if (place.kind <= ValueLocation::Field) return places_[place.kind][place.index];
        if (place.kind == ValueLocation::Global) return frame_->program->links[place.index].symbol->value;
        return place.kind == ValueLocation::Parameter ? *arguments_[frame_->parameters + place.index] : *found_.element;
    }
    Variant& Target(ValueLocation place);
    void Assign(Variant& target, Variant value, quint8 detail);
    ScriptArguments Arguments(size_t count) const;
    bool IsVariable(const Variant* argument) const;  // of the caller, not a constant or a temporary value
    std::vector<int> PopIndices(size_t count);
    void DropArguments(size_t count) { arguments_.resize(arguments_.size() - count); }

    // Error messages with the name of the value that the current instruction uses
    QString NameOf(ValueLocation place, const ScriptInstruction& user) const;
    QString SubjectOf(const ScriptInstruction& instruction) const;
    [[noreturn]] void Fail(ScriptFault fault) const;

    // Instructions
    void PushName(const ScriptInstruction& instruction);
    void CallName(const ScriptInstruction& instruction);
    void StoreName(const ScriptInstruction& instruction);
    void FindName(const ScriptInstruction& instruction);
    Variant* FindUndeclared(const ScriptInstruction& instruction, bool creates);
    void CallValue(const Variant& value, size_t count, Variant& result, quint8 detail);
    void CallIntrinsic(const Intrinsic& intrinsic, size_t count, Variant& result);
    void CallObject(AutomationObject& object, int member, size_t count, Variant& result, quint8 detail);
    void CallInstance(ScriptInstance& instance, QStringView member, size_t count, Variant& result, quint8 detail);
    void PutObject(AutomationObject& object, int member, size_t count, Variant value, quint8 detail);
    void PutInstance(ScriptInstance& instance, QStringView member, size_t count, Variant value, quint8 detail);
    void GetMember(const ScriptInstruction& instruction);
    void PutMember(const ScriptInstruction& instruction);
    void StoreElement(Variant& container, size_t count, Variant value, quint8 detail);
    void FindElement(const ScriptInstruction& instruction);
    std::shared_ptr<AutomationObject> ObjectAt(ValueLocation place) const;
    int FindMember(const AutomationObject& object, int member) const;
    void CreateInstance(const ScriptInstruction& instruction);
    void JoinTexts(const ScriptInstruction& instruction);
    void StartFor(const ScriptInstruction& instruction);
    void StartEach(const ScriptInstruction& instruction);
    bool AdvanceEach(const ScriptInstruction& instruction);
    void ReDim(const ScriptInstruction& instruction);

    std::vector<Frame> frames_;
    std::vector<Variant*> arguments_;  // of the running calls and of the next one, while it is prepared
    SlotStack stack_;
    std::vector<std::shared_ptr<LoadedProgram>> programs_;  // those with procedures or classes, for use by other texts
    std::shared_ptr<ScriptErrorObject> error_ = std::make_shared<ScriptErrorObject>();

    // State of the running procedure
    Frame* frame_ = nullptr;
    const ScriptInstruction* code_ = nullptr;
    Variant* places_[3] = {};  // its slots, constants and fields

    struct Found {
        Variant* element = nullptr;
        std::shared_ptr<VariantArray> array;  // holds the element; kept here because other code may drop the array
    };
    Found found_;
    Variant temporary_;  // a value read from an object or to be written to it, for the current instruction
    Variant missing_ = MissingArgument();
};
