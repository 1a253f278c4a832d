/*
 * Edits the rows of the table Semt, after filling the lists of provinces and districts; the
 * district list holds those of all provinces.
 */
#include "module/records/frm_semt.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/frm_semt.form.inc"

namespace {
const ProgramForm<TfrmSemt> registration;
}

void TfrmSemt::FormCreate(TObject*) {
    FillWithRows(*Il, u"select il_kod, il_isim from il"_s);
    FillWithRows(*Ilce, u"select ilceid, ilce_isim from ilce"_s);
    EditTable({.source = Semt_ds, .select = u"Select * From Semt"_s, .list = Liste});
}

#include "moc_frm_semt.cpp"
