#include "module/records/ay_or_form.h"

#include "module/shell/mir_main_form.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/ay_or_form.form.inc"

namespace {
const ProgramForm<TAyOrForm> registration;
}

void TAyOrForm::FormCreate(TObject* Sender) {
    for (const TDBRadioGroup* choice : {TasOran, SskTav}) SetItemCaptions(*choice->Items(), {175, 176});
    EditTable({.source = AyOrtasi_ds,
               .select = Sql(u"Select * from AYORTASI Where ISYERI = %1", CurrentCompany()),
               .newRow = {{u"ISYERI"_s, CurrentCompany()}, {u"TASORAN"_s, u"H"_s}, {u"SSKTAV"_s, u"H"_s}},
               .addsRows = false});
    SecimChange(Sender);
}

// Enables the fields at once, so that Tab goes from a choice to the fields that it has enabled, or past them.
void TAyOrForm::SecimChange(TObject*) {
    for (TControl* old : std::initializer_list<TControl*>{ETasIsci, ETasIsvr, TasKacGun})
        old->SetEnabled(TasOran->Value() == u"E");
    for (TControl* old : std::initializer_list<TControl*>{ESskTav, SskKacGun}) old->SetEnabled(SskTav->Value() == u"E");
}

void TAyOrForm::Qu_AyOrtasiAfterPost(TObject*) { MirMainForm->xqPerGenel->ReFresh(); }

#include "moc_ay_or_form.cpp"
