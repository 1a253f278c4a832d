#include <chrono>
#include <thread>

#include "framework/controls/form_link_factory.h"
#include "framework/data/zel_strings.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_words.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/type_library.h"
#include "framework/foundation/versions.h"
#include "framework/script/core_call.h"
#include "framework/script/zel_root_object.h"
#include "platform/components/messages.h"
#include "platform/controls/application.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/form.h"
#include "platform/runtime/handles.h"
#include "platform/script/script_limits.h"

namespace {

constexpr QStringView Win32Id = u"{20FAA668-825D-4470-A6B9-F7E0574C5C2C}";
const TypeLibraryEntry entry(ComponentLibraryId, Win32Id);

constexpr std::chrono::milliseconds MaxSleep{20};

QString PadText(const QString& text, int length, const QString& fill) {
    if (fill.isEmpty()) RaiseFault(ScriptFault::InvalidCall);
    CheckTextLength(length);
    return PadLeft(text, length, fill[0]);
}

// Waits in short steps, because the time limit of the script must also stop it while it waits.
void Wait(int milliseconds) {
    using namespace std::chrono;
    const auto end = steady_clock::now() + milliseconds * 1ms;
    for (auto now = steady_clock::now(); now < end; now = steady_clock::now()) {
        std::this_thread::sleep_until(std::min(end, now + MaxSleep));
        CheckScriptLimits();
    }
}

int ShowMessage(const QString& text, int kind) {
    const ScriptWatch::Waiting waiting;
    return ShowMessageBox(text, kind);
}

QString ChooseFile(const QString& filter) {
    TOpenDialog dialog;
    dialog.Filter = filter;
    dialog.InitialDir = u"c:\\"_s;
    dialog.SetOptions(TOpenDialog::ofFileMustExist);
    const ScriptWatch::Waiting waiting;
    return dialog.Execute() ? dialog.FileName : QString();
}

// Scripts pass addresses such as "www.firma.com". Without a scheme the desktop would look for a file with that name.
void OpenAddress(const QString& text) {
    const QString address = text.trimmed();
    const bool hasScheme = address.contains(u"://") || address.startsWith(u"mailto:", Qt::CaseInsensitive);
    OpenUrl(hasScheme ? address : u"http://"_s + address);
}

// `lines` contains a value for each control that the program's link names.
void OpenProgram(int module, int program, const std::shared_ptr<TZelStrings>& lines) {
    if (!lines) RaiseFault(ScriptFault::ObjectRequired);
    const auto* const desktop = ObjectOf<TForm>(Session().MainFormHandle());
    if (!desktop || !desktop->Visible()) return;
    const auto link = TZelFormlinkFactory::GetZelLink(TZelFormlinkFactory::GetLinkAction(module, program), {});
    if (link->EmptyLink() && module == Session().Zelvar_Modul()) {  // the payroll's own programs have no link
        link->ModulNo = module;
        link->ProgramNo = program;
    }
    const TStrings& values = lines->List();
    for (int i = 0; i < std::min(values.Count(), link->Count()); ++i) link->GetLinkControl(i)->CtrlValue = values[i];
    link->LinkExecute();
}

}  // namespace

ZelvarCoreWin32::ZelvarCoreWin32(std::shared_ptr<IStackGlobal> BSG) : CoreObject(std::move(BSG), Win32Id) {}

const AutomationMembers& ZelvarCoreWin32::Members() const {
    using Self = ZelvarCoreWin32;
    static const AutomationMembers members =
        MembersOf<Self>(u"ICoreWin32"_s)
            .Method(u"ZelStrToFloat"_s, CallInSession(TextToFloat))
            .Method(u"ZelFloatToStr"_s, CallInSession(FloatToDisplayStr))
            .Method(u"ZelStrToInt"_s, CallInSession(TextToInt))
            .Method(u"KarekterDoldur"_s, CallInSession(PadText))
            .Method(u"ShowZelvarMesaj"_s, CallInSession(ShowMessage))
            .Method(u"AnaUygulamaSurumu"_s, CallInSession(GetMainAppVersion))
            .Method(u"TamSayi"_s, CallInSession(RoundDecimal))
            .Method(u"OnayliSurumKontrol"_s, CallInSession(+[](int major, int minor, int release) {
                        return IsApprovedVersionAtLeast(major, minor, release);
                    }))
            .Method(u"URLAc"_s, CallInSession(OpenAddress))
            .Method(u"ZelvarIleSeslendir"_s, [](Self&, int) { Application().Beep(); })
            .Method(u"RaiseZelvarException"_s,
                    [](Self&, const QString& text) { throw Exception(u"Zelvar RTMScript\r\n\r\n"_s + text); })
            .Method(u"Delay"_s, [](Self&, int milliseconds) { Wait(milliseconds); })
            .Method(u"ProcessMes"_s, [](Self&) { Application().ProcessMessages(); })
            .Method(u"GetNewStrList"_s, [](Self&) { return std::make_shared<TZelStrings>(); })
            .Method(u"KrediKartNoDogrula"_s, CallInSession(+[](const QString& text) { return CheckCardNumber(text); }))
            .Method(u"OzelParamDegerOku"_s, CallInSession(ReadPrgParamText))
            .Method(u"YaziIlePara"_s,
                    CallInSession(+[](double amount, int decimals) { return NumberToTurkishWords(decimals, amount); }))
            .Method(u"YaziIleParaIng"_s, CallInSession(+[](double amount, bool decimalWords, int decimals) {
                        return NumberToEnglishWords(decimalWords, decimals, amount);
                    }))
            .Method(u"WinPostMessage"_s,
                    [](Self&, int window, int message, int first, int second) {
                        PostTo(window, message, first, second);
                        return ObjectOf(window) != nullptr;
                    })
            .Method(u"WinSendMessage"_s, [](Self&, int window, int message, int first,
                                            int second) { return int(SendTo(window, message, first, second)); })
            .Method(u"OzelParamVarMi"_s, CallInSession(ReadPrgParamFlag))
            .Method(u"OpenZelvarForm"_s, CallInSession(OpenProgram))
            .Method(u"OpenFile"_s, CallInSession(+[](const QString& path) { OpenDocument(u"open"_s, path); }))
            .Method(u"OpenFolder"_s, CallInSession(ChooseFile));
    return members;
}
