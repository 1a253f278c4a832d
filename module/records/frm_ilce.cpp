/*
 * Edits the districts in the table Ilce, after filling the list of provinces that a district can
 * be given.
 */
#include "module/records/frm_ilce.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/frm_ilce.form.inc"

namespace {
const ProgramForm<TFrmIlce> registration;
}

void TFrmIlce::FormCreate(TObject*) {
    FillWithRows(*Il, u"select il_kod, il_isim from il"_s);
    EditTable({.source = Ilce_ds, .select = u"Select * From Ilce"_s, .list = Liste});
}

#include "moc_frm_ilce.cpp"
