/*
 * Edits the provinces in the table il, with a list of countries to choose from.
 */
#include "module/records/frm_il_tanim.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/frm_il_tanim.form.inc"

namespace {
const ProgramForm<TfrmIlTanim> registration;
}

void TfrmIlTanim::FormCreate(TObject*) {
    // The countries are loaded before the provinces, so that the choices exist when a row is
    // shown.
    FillWithRows(*Ulke, u"select ulkeid, ulke_isim from ulkeler"_s);
    EditTable({.source = Il_ds, .select = u"Select * From il"_s, .list = Liste});
}

void TfrmIlTanim::Qu_IlBeforePost(TObject*) {
    // A name of blanks alone counts as empty.
    if (Text(*Qu_Il, u"IL_ISIM").trimmed().isEmpty()) RefuseQuietly(*IlIsim, GetIdText(EmptyFieldText));
}

#include "moc_frm_il_tanim.cpp"
