/*
 * Gives scripts access to a control's code, its last error and the control itself. FindMember
 * turns a name into a number and Invoke acts on that number, counted from 1 in the order of the
 * name tables, so tables, enum and switch statements must keep the same order. The code object
 * holds the machine weakly, and the control's interface holds a pointer that DetachControl clears.
 * Both can therefore outlive what they refer to and then raise an error when used.
 */
#include "platform/script/script_control_objects.h"

#include "platform/script/member_names.h"
#include "platform/script/script_machine.h"

// Needs a machine that a shared_ptr owns, as TScriptControl creates it. The reference is weak,
// because a script can store this object in a variable of the same machine, which would otherwise
// keep itself alive.
ScriptCodeObject::ScriptCodeObject(ScriptMachine& machine) : machine_(machine.weak_from_this()) {}

int ScriptCodeObject::FindMember(QStringView name) const {
    const std::shared_ptr<ScriptMachine> machine = machine_.lock();
    const QString folded = FoldName(name);
    const ScriptSymbol* const symbol = machine ? machine->Names.Find(folded) : nullptr;
    if (!symbol || (!symbol->procedure && symbol->kind != ScriptSymbol::Kind::Variable)) return NoMember;
    // A successful lookup appends the name even if it is already there, so numbers given out
    // earlier keep their meaning. The first lookup returns 1, the second 2.
    names_.push_back(folded);
    return int(names_.size());
}

Variant ScriptCodeObject::Invoke(int member, Access access, std::span<Variant> arguments) {
    const std::shared_ptr<ScriptMachine> machine = machine_.lock();
    // The symbol is looked up again by name instead of being remembered as a pointer, because
    // Reset may have dropped it since FindMember. The test for a positive number keeps `member -
    // 1` from wrapping around.
    ScriptSymbol* const symbol = machine && member > 0 ? machine->Names.Find(names_.at(size_t(member - 1))) : nullptr;
    if (!symbol) RaiseFault(ScriptFault::MemberNotSupported);
    if (symbol->procedure) return machine->Call(*symbol->program, *symbol->procedure, arguments);
    const bool isPut = access == Access::Put || access == Access::PutObject;
    // Reading a variable takes no argument, writing takes exactly one, the new value.
    if (arguments.size() != size_t(isPut)) RaiseFault(ScriptFault::WrongArguments);
    if (isPut) symbol->value = arguments[0];
    return symbol->value;
}

std::vector<QString> ScriptCodeObject::MemberNames() const {
    const std::shared_ptr<ScriptMachine> machine = machine_.lock();
    return machine ? machine->Names.ProceduresAndVariables() : std::vector<QString>();
}

int ScriptErrorView::FindMember(QStringView name) const {
    static constexpr const char16_t* names[] = {u"number", u"line", u"column", u"source", u"description"};
    return FindMemberNumber(names, name);
}

Variant ScriptErrorView::Invoke(int member, Access access, std::span<Variant> arguments) {
    if (access == Access::Put || access == Access::PutObject || !arguments.empty())
        RaiseFault(ScriptFault::WrongArguments);
    switch (member) {
        case 2: return error_.Line;
        case 3: return error_.Column;
        case 4: return error_.Source;
        case 5: return error_.Description;
        // Member 1, and any number that isn't listed above, gives the error number.
        default: return error_.Number;
    }
}

namespace {

// Starts at 1 to match the numbers from FindMember. The order matters beyond that: Read takes
// members from AddCode on, apart from Run, to have exactly one argument.
enum Member { Language = 1, Timeout, AllowUI, Error, Modules, AddObject, Reset, AddCode, Eval, ExecuteStatement, Run };

// A script may shorten the timeout that its host has set, but not extend it.
int ShorterTimeout(int given, int wanted) { return wanted > 0 && (given <= 0 || wanted < given) ? wanted : given; }

// The object Modules or, with `isModule`, its only item Modules("global"), which gives access to the code object.
class ScriptModules final : public AutomationObject {
public:
    explicit ScriptModules(std::shared_ptr<AutomationObject> code, bool isModule = false)
        : code_(std::move(code)), isModule_(isModule) {}

    QString TypeName() const override { return isModule_ ? u"Module"_s : u"Modules"_s; }
    int FindMember(QStringView name) const override {
        static constexpr const char16_t* ofModules[] = {u"item", u"count"};
        static constexpr const char16_t* ofModule[] = {u"name", u"codeobject"};
        return isModule_ ? FindMemberNumber(ofModule, name) : FindMemberNumber(ofModules, name);
    }
    Variant Invoke(int member, Access, std::span<Variant> arguments) override {
        // The two roles share member numbers: 2 is CodeObject for the module but Count for the
        // collection.
        if (isModule_) return member == 2 ? Variant(code_) : Variant(u"Global"_s);
        if (member == 2) return 1;
        if (arguments.size() != 1) RaiseFault(ScriptFault::WrongArguments);
        // Text is compared as a name and anything else as a position from 1. Modules("global") and
        // Modules(1) are the same module, while Modules(2) and Modules("1") raise error 9.
        const bool isKnown =
            arguments[0].IsText() ? SameName(arguments[0].Text(), u"global") : ToLong(arguments[0]) == 1;
        if (!isKnown) RaiseFault(ScriptFault::SubscriptOutOfRange);
        return std::shared_ptr<AutomationObject>(std::make_shared<ScriptModules>(code_, true));
    }

private:
    std::shared_ptr<AutomationObject> code_;
    bool isModule_;
};

}  // namespace

int ScriptControlInterface::FindMember(QStringView name) const {
    static constexpr const char16_t* names[] = {u"language", u"timeout",          u"allowui", u"error",
                                                u"modules",  u"addobject",        u"reset",   u"addcode",
                                                u"eval",     u"executestatement", u"run"};
    return FindMemberNumber(names, name);
}

Variant ScriptControlInterface::Invoke(int member, Access access, std::span<Variant> arguments) {
    if (!control_) RaiseFault(ScriptFault::ObjectNotSet);
    // Set also goes to Read. For a property such as Timeout it fails there, since Read expects no
    // argument and gets the new value.
    if (access != Access::Put) return Read(member, arguments);
    if (arguments.size() != 1) RaiseFault(ScriptFault::WrongArguments);
    Write(member, arguments[0]);
    return {};
}

Variant ScriptControlInterface::Read(int member, std::span<Variant> arguments) {
    // The clamped counts turn a range into a comparison. AddObject with 1 argument expects 2 and
    // fails, with 2 or 3 it passes, and with 4 it expects 3 and fails. Run needs at least the
    // procedure's name. For the others the comparison yields 0 or 1. Modules is exempt, as
    // ScriptModules checks its argument.
    const size_t expectedCount = member == AddObject ? std::clamp<size_t>(arguments.size(), 2, 3)
                                 : member == Run     ? std::max<size_t>(arguments.size(), 1)
                                                     : member >= AddCode;
    if (arguments.size() != expectedCount && member != Modules) RaiseFault(ScriptFault::WrongArguments);
    switch (member) {
        case Language: return control_->Language();
        case Timeout: return control_->Timeout;
        case AllowUI: return control_->Host().AllowUI;
        case Error: return control_->ErrorObject();
        case Modules: {
            const auto modules = std::make_shared<ScriptModules>(control_->CodeObject());
            // Modules("global") is short for Modules.Item("global"); 1 is the number of Item.
            return arguments.empty() ? Variant(std::shared_ptr<AutomationObject>(modules))
                                     : modules->Invoke(1, Access::Get, arguments);
        }
        case AddObject:
            if (!arguments[1].IsObject()) RaiseFault(ScriptFault::ObjectRequired);
            control_->AddObject(ToScriptText(arguments[0]), arguments[1].ToObject(),
                                arguments.size() > 2 && ToCondition(arguments[2]));
            return {};
        case Reset: control_->Reset(); return {};
        case AddCode: control_->AddCode(ToScriptText(arguments[0])); return {};
        case Eval: return control_->Eval(ToScriptText(arguments[0]));
        case ExecuteStatement: control_->ExecuteStatement(ToScriptText(arguments[0])); return {};
        case Run: return control_->Run(ToScriptText(arguments[0]), {arguments.begin() + 1, arguments.end()});
        default: RaiseFault(ScriptFault::MemberNotSupported);
    }
}

void ScriptControlInterface::Write(int member, const Variant& value) {
    switch (member) {
        case Language: return control_->SetLanguage(ToScriptText(value));
        // With a limit of 10000, a script can set 5000, but 20000, 0 or -1 leave 10000 in place.
        // If the host has set no limit, any positive value is accepted.
        case Timeout: control_->Timeout = ShorterTimeout(control_->Timeout, ToLong(value)); return;
        case AllowUI: control_->Host().AllowUI = ToCondition(value); return;
        // Members that can't be assigned, such as Error or Modules, end here.
        default: RaiseFault(ScriptFault::WrongArguments);
    }
}
