// The suite's look-up library: the windows of look-ups, and the decimals of programs, which all show their numbers in
// the usual way.

#include <optional>

#include "framework/controls/lookup_window.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/session_types.h"

namespace {

const struct LookupLibrary : OfferedLibrary {
    LookupLibrary() : OfferedLibrary(u"ZorpDB.DLL"_s) {
        Export<std::optional<TZDSVal>(DataGlobal, int, int, int)>("GetZDSVal", [](auto...) { return UsualDecimals; });
        Export<int(DataGlobal, int, int, int)>("GetZDSOndalikTipi", [](auto...) { return 0; });
        for (const char* name : {"RCall", "RCallExtended"})
            Export<PickValue>(name, [](TLookup lookup, DataGlobal) { return TLookupWindow::Pick(lookup); });
        Export<QString(DataGlobal)>("ShowDoviz_Rehber", [](DataGlobal) {
            return TLookupWindow::Pick(
                {.table = u"KUR"_s,
                 .columns = {{u"SIRA"_s, u"Döviz Tipi"_s, ftInteger}, {u"ISIM"_s, u"Döviz Adı"_s, ftString}},
                 .title = u"Döviz Rehberi"_s});
        });
        Export<void(TQuickView, DataGlobal)>("QuickView",
                                             [](TQuickView view, DataGlobal) { TLookupWindow::ShowRecord(view); });
    }
} library;

}  // namespace
