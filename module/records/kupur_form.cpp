/*
 * Edits the rows of KUPUR through the shared table editor. A DEGER of zero is refused twice, on
 * leaving the field and again before posting, since a row can be posted without that exit.
 */
#include "module/records/kupur_form.h"

#include "framework/foundation/amounts.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/kupur_form.form.inc"

namespace {

const ProgramForm<TKupurForm> registration;

constexpr int NoValueText = 383;

}  // namespace

void TKupurForm::FormCreate(TObject*) {
    EditTable({.source = Kupur_ds, .select = u"select * from KUPUR"_s, .list = Liste, .needsRightForMonth = true});
}

void TKupurForm::DegerExit(TObject*) {
    if (TextToFloat(Deger->TypedKey()) == 0) Refuse(*Deger, NoValueText);
}

void TKupurForm::Qu_KupurBeforePost(TObject*) {
    if (Amount(*Qu_Kupur, u"DEGER") == 0) Refuse(*Deger, NoValueText);
}

#include "moc_kupur_form.cpp"
