#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/foundation/settings.h"
#include "platform/controls/standard.h"

#include <QScopedValueRollback>

void TOnSorguForm::FormulaOne1Click(TObject*) { RunWithBook(true); }
void TOnSorguForm::SpreadSheet1Click(TObject*) { RunWithBook(false); }

void TOnSorguForm::RunWithBook(bool classic) {
    if (!RaporBtn1->Enabled()) return;
    const QScopedValueRollback choice(ThreadUsesClassicBook, classic);
    RaporBtn1->Click();
}

// A browser has neither the server's printers nor its folders.
void TOnSorguForm::ApplyWebStylePrintOptions() {
    constexpr int pageCount = 2;
    EkranYazici->Button(pageCount)->Hide();
    for (TControl* control : std::initializer_list<TControl*>{AyarPanel, LandScape, DosyaPanel}) control->Hide();
    if (ReadPrgParamFlag(u"DERVO"_s, u"FORMULAONE"_s)) return;
    ThreadUsesClassicBook = false;
    for (TMenuItem* item : {FormulaOne1, SpreadSheet1}) item->SetVisible(false);
}

int TOnSorguForm::CopyCount() const { return int(TextToIntStrict(Kopya->Text())); }
