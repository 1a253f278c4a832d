/*
 * Runs script code on a ScriptMachine and remembers how the last call ended. ExecuteStatement,
 * Eval and Run pass through CallAndKeepError, which sets the time limit, clears the old error, and
 * stores a new one before it passes the exception on. Code, variables and objects live in the
 * machine, so later calls find them until Reset.
 */
#include "platform/script/script_control.h"

#include "platform/script/script_control_objects.h"
#include "platform/script/script_machine.h"

TScriptControl::TScriptControl() : machine_(std::make_shared<ScriptMachine>()) {}

TScriptControl::~TScriptControl() {
    // A script may hold the interface object longer than this control exists. Detaching clears its
    // pointer, so that later use raises an error. The cast is valid because Interface() is the one
    // place that sets `interface_`.
    if (interface_) static_cast<ScriptControlInterface&>(*interface_).DetachControl();
    try {
        machine_->Reset();
    } catch (const Exception&) {
        // Reset fails while a script is running. That script then keeps the machine alive until it ends.
    }
}

// Runs a call and stores its error in `error_`.
template <class Call>
auto TScriptControl::CallAndKeepError(Call call) {
    const std::shared_ptr<ScriptMachine> machine = machine_;
    // A negative Timeout such as NoTimeout reaches the watch as 0. The value is copied at the
    // start of a call, so a change made during the call counts from the next one on.
    machine->Watch.TimeLimit = std::chrono::milliseconds(std::max(Timeout, 0));
    error_ = {};
    try {
        return call(*machine);
    } catch (const EScriptError& error) {
        error_ = {error.Number(), error.Line, error.Column, error.Source(), error.Message()};
        throw;
    } catch (const EScriptStopped& stop) {
        // A stopped script has a place and a message but no number, so Number stays 0. Test
        // Description as well to recognize a failure.
        error_ = {.Line = stop.Line, .Column = stop.Column, .Description = stop.Message()};
        throw;
    } catch (const Exception& error) {
        error_.Description = error.Message();
        throw;
    }
}

void TScriptControl::AddObject(const QString& name, std::shared_ptr<AutomationObject> object, bool addMembers) {
    machine_->Names.AddObject(name, std::move(object), addMembers);
}

void TScriptControl::AddCode(const QString& code) { ExecuteStatement(code); }

void TScriptControl::ExecuteStatement(const QString& statement) {
    CallAndKeepError([&](ScriptMachine& machine) { machine.Run(statement, ScriptKind::Statements); });
}

Variant TScriptControl::Eval(const QString& expression) {
    return CallAndKeepError([&](ScriptMachine& machine) { return machine.Run(expression, ScriptKind::Expression); });
}

Variant TScriptControl::Run(const QString& procedure, std::vector<Variant> arguments) {
    return CallAndKeepError([&](ScriptMachine& machine) {
        const ScriptSymbol* const symbol = machine.Names.Find(FoldName(procedure));
        // A variable or another symbol without a procedure fails like an unknown name. As this is
        // raised inside the call, it also ends up in `error_`.
        if (!symbol || !symbol->procedure) RaiseFault(ScriptFault::MemberNotSupported, procedure);
        return machine.Call(*symbol->program, *symbol->procedure, arguments);
    });
}

void TScriptControl::Reset() {
    // If this throws, the stored error stays as it was.
    machine_->Reset();
    error_ = {};
}

void TScriptControl::SetLanguage(const QString& language) {
    if (!SameName(language, u"VBScript") && !SameName(language, u"VBS")) RaiseFault(ScriptFault::InvalidCall, language);
    language_ = language;
}

ScriptHost& TScriptControl::Host() { return machine_->Host; }

std::shared_ptr<AutomationObject> TScriptControl::CodeObject(QStringView module) const {
    return SameName(module, u"global") ? std::make_shared<ScriptCodeObject>(*machine_) : nullptr;
}

std::shared_ptr<AutomationObject> TScriptControl::ErrorObject() const {
    return std::make_shared<ScriptErrorView>(error_);
}

std::shared_ptr<AutomationObject> TScriptControl::Interface() {
    // Created on first use and then kept, so that scripts get the same object every time.
    if (!interface_) interface_ = std::make_shared<ScriptControlInterface>(*this);
    return interface_;
}
