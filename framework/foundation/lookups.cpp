#include "framework/foundation/lookups.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"

thread_local QString ThreadLastValue;
QString IntegrationRefCode;

namespace {

constexpr int LongestRestriction = 2048;
constexpr size_t UsualColumns = 5;

// An export of the look-up library; empty when it has none of that name.
template <class Signature>
std::function<Signature> Export(const char* name) {
    return GetDllProc<Signature>(LookupLibrarySlot, GetZorpDllPath(), name);
}

template <class Function, class... Arguments>
auto Call(const Function& function, const Arguments&... arguments) {
    return CallLibrary(LoadedLibraryInSlot(LookupLibrarySlot), [&] { return function(arguments...); });
}

}  // namespace

void ShowLookup(const TLookup& lookup) {
    if (lookup.restriction.size() > LongestRestriction) throw Exception(u"LookUpError.RestrictionSizeExceeded"_s);
    const bool isWide = lookup.columns.size() > UsualColumns;
    if (const auto pick = Export<PickValue>(isWide ? "RCallExtended" : "RCall"))
        ThreadLastValue = Call(pick, lookup, GetDataGlobal());
    SetLookupControlName({});
}

void ShowMultipleLookup(const TLookup& lookup) {
    const auto pick = Export<PickValue>("SelectMultipleValueFromLookUpByValues");
    if (!pick) RaiseWarning(u"ZorpDB.DLL - SelectMultipleValueFromLookUpByValues yöntemi bulunamadı"_s);
    ThreadLastValue = Call(pick, lookup, GetDataGlobal());
}

QString SelectMultipleValueFromLookUp(TObject* button) {
    const auto pick = Export<QString(DataGlobal, TObject*)>("SelectMultipleValueFromLookUp");
    if (!pick) RaiseWarning(u"ZorpDB.DLL - SelectMultipleValueFromLookUp yöntemi bulunamadı"_s);
    return Call(pick, GetDataGlobal(), button);
}

void ShowIntegrationRefDialog() {
    constexpr int accountingTexts = 100;
    constexpr int longestCode = 8;
    const auto text = [](int number) { return GetTextById(number, accountingTexts); };
    ShowLookup({.table = u"REFERANS"_s,
                .columns = {{u"ENTEG_REF_KOD"_s, text(595), ftString}, {u"ENTEG_ISIM"_s, text(596), ftString}},
                .title = text(594)});
    IntegrationRefCode = ThreadLastValue.left(longestCode);
}

void ShowCurrencyLookup() {
    ThreadLastValue.clear();
    const auto pick = Export<QString(DataGlobal)>("ShowDoviz_Rehber");
    const QString currency = pick ? Call(pick, GetDataGlobal()) : QString();
    if (TextToFloat(currency) != 0) ThreadLastValue = currency;
}

void SetLookupControlName(const QString& name) {
    try {
        if (const auto tell = Export<void(QString)>("SetRehberControlName")) Call(tell, name);
    } catch (const Exception&) {
        // The look-up works without it; only what users changed about it is not found.
    }
}

void ShowQuickView(const TQuickView& view) {
    if (const auto show = Export<void(TQuickView, DataGlobal)>("QuickView")) Call(show, view, GetDataGlobal());
}

void ShowPrintList(int kind, const QString& key) {
    if (const auto show = Export<void(DataGlobal, int, QString)>("BasimListesiGoster"))
        Call(show, GetDataGlobal(), kind, key);
}

void CallZelvarFormBridge(int moduleNo, int programNo, const QString& json) {
    const LibraryHandle library = LoadDll(CommonLibraryPath(u"ZelvarFormBridge.dll"_s));
    if (!library) return;
    try {
        if (const auto run = FindExport<void(DataGlobal, int, int, QString)>(library, "DoExecuteZelvarForm"))
            run(GetDataGlobal(), moduleNo, programNo, json);
    } catch (const Exception&) {
        // The other program has told its user.
    }
    FreeModuleDll(library);
}
