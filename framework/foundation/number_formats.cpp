#include "framework/foundation/number_formats.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/messages.h"
#include "platform/controls/form.h"
#include "platform/runtime/handles.h"

namespace {

std::optional<TZDSVal> ReadDecimalsFromHost(int user, int moduleNo, int programNo) {
    const auto decimals = ThreadBridgeGlobal->Get_NumberFormats()->Find(user, moduleNo, programNo);
    if (!decimals) return std::nullopt;
    TZDSVal values;
    for (size_t kind = 0; kind < values.size(); ++kind) values[kind] = decimals->Get_Decimals(int(kind));
    return values;
}

// Calls a function of the look-up library. Returns `missing` when the library has none of that name.
template <class Result, class... Arguments>
Result AskLookupLibrary(const char* name, Result missing, Arguments... arguments) {
    const LibraryHandle library = LibraryInSlot(LookupLibrarySlot, GetZorpDllPath());
    const auto function = FindExport<Result(DataGlobal, Arguments...)>(library, name);
    return function ? CallLibrary(library, [&] { return function(GetDataGlobal(), arguments...); }) : missing;
}

// Returns the form that contains or owns the control, or null when there is none.
TForm* FormOf(TControl* control) {
    while (control && control->Parent()) control = control->Parent();
    if (auto* form = dynamic_cast<TForm*>(control)) return form;
    return control ? dynamic_cast<TForm*>(control->Owner()) : nullptr;
}

struct ProgramNumbers {
    int module;
    int program;
};
std::optional<ProgramNumbers> ProgramOfForm(TForm* form) {
    const qint32 handle = HandleOf(form);
    if (!form || SendTo(handle, NumberFormatMessage, AsksWhetherProgramIsSet) == 0) return std::nullopt;
    return ProgramNumbers{int(SendTo(handle, NumberFormatMessage, AsksForModule)),
                          int(SendTo(handle, NumberFormatMessage, AsksForProgram))};
}

}  // namespace

std::optional<TZDSVal> GetZDSVal(int user, int moduleNo, int programNo) {
    if (const TZDSVal* own = Session().GetZDSValPtr()) return *own;
    if (IsBridgeActive()) return ReadDecimalsFromHost(user, moduleNo, programNo);
    return AskLookupLibrary<std::optional<TZDSVal>>("GetZDSVal", std::nullopt, user, moduleNo, programNo);
}

int GetZDSDecimalKind(int user, int moduleNo, int programNo) {
    const TZelvarProgram line = Session().ZelvarPrg();
    if (line == npIsletme || line == npZDI) return 0;
    return AskLookupLibrary<int>("GetZDSOndalikTipi", 0, user, moduleNo, programNo);
}

std::optional<TZDSVal> GetControlZDSValues(TControl* control) {
    TForm* form = FormOf(control);
    const auto numbers = ProgramOfForm(form);
    if (!numbers) return std::nullopt;
    if (const auto* own = dynamic_cast<INumberFormats*>(form)) return own->NumberFormats();
    return GetZDSVal(Session().Zelvar_User(), numbers->module, numbers->program);
}

int GetControlZDSDecimalKind(TControl* control) {
    const auto numbers = ProgramOfForm(FormOf(control));
    return numbers ? GetZDSDecimalKind(Session().Zelvar_User(), numbers->module, numbers->program) : 0;
}

QString GetNumberFormatMask(int zdsType) {
    const TBasisClass& session = Session();
    const int user = session.Zelvar_User(), module = session.Zelvar_Modul(), program = session.Zelvar_Program();
    const int decimals = GetZDSVal(user, module, program).value_or(DefaultDecimals).at(size_t(zdsType));
    if (GetZDSDecimalKind(user, module, program) != 0) return u"#,##0."_s + QString(decimals, u'#');
    return u"#,##"_s + FormatFloatText(0, decimals).replace(u',', u'.');
}

QString GetZDSTypeText(int zdsType) {
    static constexpr int texts[] = {84, 623, 1699, 1690, 1691, 1692, 1713, 199, 1714};
    const size_t kind = size_t(zdsType & 0x7F);
    return kind < std::size(texts) ? GetTextById(-texts[kind]) : QString();
}
