#include "framework/foundation/lookups.h"

#include <QScopeGuard>

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/control.h"

thread_local QString ThreadLastValue;
QString IntegrationRefCode;

namespace {

constexpr int LongestRestriction = 2048;
constexpr size_t MaxNormalColumns = 5;

// Returns an exported function of the look-up library, or an empty one when the library has none of that name.
template <class Signature>
std::function<Signature> FindLookupExport(const char* name) {
    return GetDllProc<Signature>(LookupLibrarySlot, GetZorpDllPath(), name);
}

template <class Function, class... Arguments>
auto CallLookupLibrary(const Function& function, const Arguments&... arguments) {
    return CallLibrary(LoadedLibraryInSlot(LookupLibrarySlot), [&] { return function(arguments...); });
}

void PickNumber(const char* name, const TNumberLookup& lookup) {
    if (const auto pick = FindLookupExport<QString(TNumberLookup, DataGlobal)>(name))
        ThreadLastValue = CallLookupLibrary(pick, lookup, GetDataGlobal());
}

}  // namespace

void ShowLookup(const TLookup& lookup) {
    if (lookup.restriction.size() > LongestRestriction) throw Exception(u"LookUpError.RestrictionSizeExceeded"_s);
    const bool isWide = lookup.columns.size() > MaxNormalColumns;
    if (const auto pick = FindLookupExport<PickValue>(isWide ? "RCallExtended" : "RCall"))
        ThreadLastValue = CallLookupLibrary(pick, lookup, GetDataGlobal());
    SetLookupControlName({});
}

void ShowLookupFull(TLookup lookup, const TLookupLogin& login) {
    lookup.login = login;
    ShowLookup(lookup);
}

void ShowUserLookup(const TNumberLookup& lookup) { PickNumber("RCall_Kullanici", lookup); }
void ShowModulLookup(const TNumberLookup& lookup) { PickNumber("RCall_modul", lookup); }

void ShowMultipleLookup(const TLookup& lookup) {
    const auto pick = FindLookupExport<PickValue>("SelectMultipleValueFromLookUpByValues");
    if (!pick) RaiseWarning(u"ZorpDB.DLL - SelectMultipleValueFromLookUpByValues yöntemi bulunamadı"_s);
    ThreadLastValue = CallLookupLibrary(pick, lookup, GetDataGlobal());
}

QString SelectMultipleValueFromLookUp(TObject* button) {
    const auto pick = FindLookupExport<QString(DataGlobal, TObject*)>("SelectMultipleValueFromLookUp");
    if (!pick) RaiseWarning(u"ZorpDB.DLL - SelectMultipleValueFromLookUp yöntemi bulunamadı"_s);
    return CallLookupLibrary(pick, GetDataGlobal(), button);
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
    const auto pick = FindLookupExport<QString(DataGlobal)>("ShowDoviz_Rehber");
    const QString currency = pick ? CallLookupLibrary(pick, GetDataGlobal()) : QString();
    if (TextToFloat(currency) != 0) ThreadLastValue = currency;
}

void SetLookupControlName(const QString& name) {
    try {
        if (const auto tell = FindLookupExport<void(QString)>("SetRehberControlName")) CallLookupLibrary(tell, name);
    } catch (const Exception&) {
        // The look-up also works without the name. It then only lacks what users have changed about it.
    }
}

void ShowQuickView(const TQuickView& view) {
    if (const auto show = FindLookupExport<void(TQuickView, DataGlobal)>("QuickView"))
        CallLookupLibrary(show, view, GetDataGlobal());
}

void ShowPrintList(int kind, const QString& key) {
    if (const auto show = FindLookupExport<void(DataGlobal, int, QString)>("BasimListesiGoster"))
        CallLookupLibrary(show, GetDataGlobal(), kind, key);
}

void PrintVoucherByKey(const QString& key, int first, int second) {
    constexpr int voucherDesign = 31;
    if (ShowMessageBox(GetTextById(2486, 12), QuestionMessage) != mrYes) return;
    const LibraryHandle library = LoadDll(Session().Prog_Dir() + u"\\FisDzn.DLL"_s);
    const auto release = qScopeGuard([library] { UnloadOutsideLibrary(library); });
    const auto print = FindExport<void(DataGlobal, int, QString, int, int)>(library, "FisBasim");
    if (print)
        CallLibrary(library, [&] { print(GetDataGlobal(), voucherDesign, key, first, second); });
    else
        ShowMessageBox(GetTextById(1086, 11), InformationMessage);
}

void CallZelvarFormBridge(int moduleNo, int programNo, const QString& json) {
    const LibraryHandle library = LoadDll(CommonLibraryPath(u"ZelvarFormBridge.dll"_s));
    if (!library) return;
    try {
        if (const auto run = FindExport<void(DataGlobal, int, int, QString)>(library, "DoExecuteZelvarForm"))
            run(GetDataGlobal(), moduleNo, programNo, json);
    } catch (const Exception&) {
        // The other program has already shown the error.
    }
    FreeModuleDll(library);
}
