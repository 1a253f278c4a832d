// The suite's look-up library. It shows the look-up windows, and gives all programs the usual numbers of decimals.

#include <optional>

#include "framework/controls/lookup_window.h"
#include "framework/controls/rehber_btn.h"
#include "framework/forms/multiple_lookup.h"
#include "framework/forms/print_list.h"
#include "framework/foundation/catalogue.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/session_types.h"
#include "platform/controls/edit.h"

// Called through the export BasimListesiGoster. As long as nothing is assigned here, that export
// does nothing.
void (*PrintListOfModule)(int, const QString&) = nullptr;

namespace {

// Takes the look-up from the clicked button and ticks the values that already stand in its edit,
// for example "5;8". A sender that is no TRehberBtn raises std::bad_cast. Without an edit nothing
// is ticked.
QString PickSeveralForButton(DataGlobal, TObject* sender) {
    const auto& button = dynamic_cast<TRehberBtn&>(*sender);
    TLookup lookup = button.Lookup();
    const auto* const edit = qobject_cast<TCustomEdit*>(button.LUCustomEdit());
    lookup.values = {edit ? edit->Text() : QString()};
    return PickSeveralValues(lookup);
}

QString PickUser(TNumberLookup wanted, DataGlobal) {
    return TLookupWindow::Pick(
        {.table = u"REHKULLANP"_s,
         .columns = {{u"KULLANICI_NO"_s, wanted.numberCaption}, {u"KULLANICI_ISIM"_s, wanted.nameCaption}},
         .title = wanted.title,
         .restriction = wanted.restriction});
}

// The catalogue contains only the text number of each module's name, so the names are read separately.
QString PickModule(TNumberLookup wanted, DataGlobal) {
    // The number must stay the first column and the name the second, because the loop below finds
    // each caption by row[0] and writes it over row[1].
    const TLookup lookup{.table = CatalogueTable(u"MODUL"_s),
                         .columns = {{u"MODUL_NO"_s, wanted.numberCaption}, {u"MODUL_AD"_s, wanted.nameCaption}},
                         .title = wanted.title,
                         .restriction = wanted.restriction};
    std::vector<QStringList> rows = ReadLookupRows(lookup);
    for (QStringList& row : rows) row[1] = GetModulCaption(row[0].toInt());
    // The corrected rows are handed over with the look-up, so that the window shows the captions
    // and not the text numbers.
    return TLookupWindow::Pick(lookup, std::move(rows));
}

// The single static object registers its functions while static variables are initialised. Callers
// find a function by its name and signature, so neither can be changed here alone.
const struct LookupLibrary : OfferedLibrary {
    LookupLibrary() : OfferedLibrary(u"ZorpDB.DLL"_s) {
        Export<void(DataGlobal, int, QString)>("BasimListesiGoster", [](DataGlobal, int kind, QString key) {
            if (PrintListOfModule) PrintListOfModule(kind, key);
        });
        // The arguments are accepted but not used: every caller gets the same decimals, and the
        // optional is always filled.
        Export<std::optional<TZDSVal>(DataGlobal, int, int, int)>("GetZDSVal", [](auto...) { return DefaultDecimals; });
        Export<int(DataGlobal, int, int, int)>("GetZDSOndalikTipi", [](auto...) { return 0; });
        // Both names lead to the same single-value look-up.
        for (const char* name : {"RCall", "RCallExtended"})
            Export<PickValue>(name, [](TLookup lookup, DataGlobal) { return TLookupWindow::Pick(lookup); });
        // Expects a complete look-up from the caller, whereas the next export builds it from a
        // button. Both return the picked values joined by ";".
        Export<PickValue>("SelectMultipleValueFromLookUpByValues",
                          [](TLookup lookup, DataGlobal) { return PickSeveralValues(lookup); });
        Export<QString(DataGlobal, TObject*)>("SelectMultipleValueFromLookUp", PickSeveralForButton);
        Export<QString(TNumberLookup, DataGlobal)>("RCall_Kullanici", PickUser);
        Export<QString(TNumberLookup, DataGlobal)>("RCall_modul", PickModule);
        // The caller supplies nothing for this look-up: table, columns and title are fixed here.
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
