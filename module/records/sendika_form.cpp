#include "module/records/sendika_form.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/sendika_form.form.inc"

namespace {
const ProgramForm<TSendikaForm> registration;
}

void TSendikaForm::FormCreate(TObject*) {
    NameItems(*MatTur->Items(), {160, 161, 162});
    EditTable({.source = Sendika_ds,
               .select = u"Select * From SENDIKA"_s,
               .list = Liste,
               .newRow = {{u"MAT_TUR"_s, u"A"_s}},
               .needsRightForMonth = true});
}

void TSendikaForm::Qu_SendikaBeforePost(TObject*) {
    if (ActiveControl() == SendikaKod) RefuseQuietly(*SendikaKod, u"Kaydetmeden önce bu alandan çıkınız."_s);
}

#include "moc_sendika_form.cpp"
