#include "framework/script/core_script.h"

#include "framework/forms/input_box.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/type_library.h"
#include "framework/foundation/variant_routines.h"
#include "framework/script/core_objects.h"
#include "framework/script/script_error_words.h"
#include "framework/script/zel_root_object.h"
#include "platform/components/messages.h"

namespace {

constexpr QStringView CoreScriptId = u"{FF79A866-BA58-4804-85A4-4A2D52E45C05}";
const TypeLibraryEntry entry(ComponentLibraryId, CoreScriptId);

// Shows a script's MsgBox in the message box of the suite, whose answers yes and no stand for the buttons that the
// script wanted.
int ShowScriptMessage(const QString& text, int buttons, const QString&) {
    enum { Ok = 1, Cancel, Abort, Retry, Ignore, Yes, No };
    static constexpr int answers[][2] = {{Ok, Ok}, {Ok, Cancel}, {Retry, Abort}, {Yes, No}, {Yes, No}, {Retry, Cancel}};
    const int kind = buttons & 7;
    if (kind >= int(std::size(answers))) RaiseFault(ScriptFault::InvalidCall);
    const bool isYes = ShowMessageBox(text, kind == 0 ? InformationMessage : QuestionMessage) == Yes;
    return answers[kind][isYes ? 0 : 1];
}

QString AskForScriptInput(const QString& prompt, const QString& title, const QString& proposed) {
    Variant answer;
    Synchronize(
        [&] { answer = ShowInputBox(nullptr, {.Caption = title, .UyariMetni = prompt, .initValue = proposed}); });
    return VariantToText(answer);
}

// If a script has started another script, the inner error already has this text and is returned unchanged. Otherwise
// each outer script would repeat the text.
QString ScriptErrorText(const QString& message, const TScriptControl::ErrorInfo& error) {
    const QString heading = GetIdText(-2504);
    if (!heading.isEmpty() && message.startsWith(heading)) return message;
    const auto labelled = [](int textNo, const QString& value) { return GetIdText(textNo) + u" : "_s + value; };
    return QStringList{
        heading,
        message,
        labelled(-2200, QString::number(error.Number)),
        GetIdText(-2064) + u' ' + labelled(-2065, u"%1 %2"_s.arg(error.Line).arg(error.Column)),
        labelled(-1739, error.Source),
        labelled(-201, ExplainScriptError(error.Number, error.Description)),
    }
        .join(u"\r\n"_s);
}

}  // namespace

ZelvarCoreScript::ZelvarCoreScript(std::shared_ptr<IStackGlobal> BSG, bool AppGlobalSupport, bool ScriptControlSupport)
    : TBasisAutoIntfObject(ComponentTypeLibrary, CoreScriptId, ComponentLibraryId),
      FBSG(std::move(BSG)),
      FScript(std::make_unique<TScriptControl>()) {
    const StackGlobalBlock block(*FBSG);
    SetLanguage(u"VBS"_s);
    SetTimeOut(TScriptControl::NoTimeout);
    FScript->Host().OnMessage = ShowScriptMessage;
    FScript->Host().OnQuestion = AskForScriptInput;
    FScript->AddObject(u"ZelvarCore"_s, std::make_shared<ZelvarCore>(FBSG));
    if (ScriptControlSupport) FScript->AddObject(u"InternalScriptControlInterface"_s, FScript->Interface());
    if (AppGlobalSupport) AddAppGlobal();
}

ZelvarCoreScript::~ZelvarCoreScript() {
    const StackGlobalBlock block(*FBSG);
    FScript.reset();
}

void ZelvarCoreScript::AddAppGlobal() {
    if (!Session().ScriptSystemEnabled()) return;
    const auto codeObject =
        GetDllProc<Variant()>(ScriptLibrarySlot, CommonLibraryPath(u"ZelScript.DLL"_s), "GetAppGlobalCodeObject");
    if (!codeObject) return;
    const Variant object = codeObject();
    if (!object.IsNothing()) FScript->AddObject(u"AppGlobal"_s, object.ToObject());
}

void ZelvarCoreScript::AddObject(const QString& Name, const std::shared_ptr<AutomationObject>& Object,
                                 bool AddMembers) {
    FScript->AddObject(Name, Object, AddMembers);
}

template <class Call>
auto ZelvarCoreScript::WithScriptError(Call call) {
    try {
        return call();
    } catch (const EAbort&) {
        throw;
    } catch (const Exception& error) {
        throw Exception(ScriptErrorText(error.Message(), Error()));
    }
}

Variant ZelvarCoreScript::Eval(const QString& Expression) {
    return WithScriptError([&] { return FScript->Eval(Expression); });
}

void ZelvarCoreScript::ExecuteStatement(const QString& Statement) {
    WriteDebugInfo(u"ZELSCRIPT"_s, Statement);
    WithScriptError([&] { FScript->ExecuteStatement(Statement); });
}

Variant ZelvarCoreScript::CodeObject() const {
    const auto object = FScript->CodeObject();
    return object ? Variant(object) : Variant::Null();
}

const AutomationMembers& ZelvarCoreScript::Members() const {
    using Self = ZelvarCoreScript;
    static const AutomationMembers members = MembersOf<Self>(u"ICoreScript"_s)
                                                 .Method(u"AddObject"_s, &Self::AddObject)
                                                 .Method(u"Reset"_s, &Self::Reset)
                                                 .Method(u"AddCode"_s, &Self::AddCode)
                                                 .Method(u"Eval"_s, &Self::Eval)
                                                 .Method(u"ExecuteStatement"_s, &Self::ExecuteStatement)
                                                 .Property(u"Error"_s, &Self::ErrorObject)
                                                 .Property(u"CodeObject"_s, &Self::CodeObject)
                                                 .Property(u"Language"_s, &Self::Language, &Self::SetLanguage)
                                                 .Property(u"TimeOut"_s, &Self::TimeOut, &Self::SetTimeOut)
                                                 .Property(u"AllowUI"_s, &Self::AllowUI, &Self::SetAllowUI);
    return members;
}

std::shared_ptr<ZelvarCoreScript> CreateCoreScript(std::shared_ptr<IStackGlobal> BSG) {
    return std::make_shared<ZelvarCoreScript>(std::move(BSG));
}
