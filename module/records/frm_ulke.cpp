/*
 * Edits the countries in the table Ulkeler, which has no look-ups or checks of its own here.
 */
#include "module/records/frm_ulke.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/frm_ulke.form.inc"

namespace {
const ProgramForm<TFrmUlke> registration;
}

void TFrmUlke::FormCreate(TObject*) {
    EditTable({.source = Ulkeler_ds, .select = u"Select * From Ulkeler"_s, .list = Liste});
}

#include "moc_frm_ulke.cpp"
