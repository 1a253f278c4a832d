/*
 * Edits the KidemPar row of the current workplace, with the service periods in a frame built on
 * the form. The frame is created before EditTable connects the record, and a basis of 'B' is
 * supplied for new rows and for rows without one.
 */
#include "module/termination/kidem_par_form.h"

#include "module/shell/table_editor_parts.h"
#include "module/termination/fr_hizmet_suresi.h"

#include "module/termination/kidem_par_form.form.inc"

namespace {
const ProgramForm<TKidemParForm> registration;
}

void TKidemParForm::FormCreate(TObject*) {
    SetItemCaptions(*Esas->Items(), {271, 593, 1492});
    IhbarSureFrameOlustur(*KidemPar, *this, *PnlHizmetSureleri);
    EditTable({.source = KidemPar_ds,
               .select = u"Select * from KidemPar Where "_s + BuildWorkplaceFilter(),
               .newRow = {{u"ISYERI"_s, CurrentCompany()}, {u"YEDEK1"_s, u"B"_s}},
               .addsRows = false});
}

// A row without a basis gets the first one, 'B'.
void TKidemParForm::KidemPar_dsDataChange(TObject*, TField* Field) {
    // Once the basis is set, this test also ends any further call that the assignment itself may
    // raise.
    if (Field || KidemPar->State() != TDataSetState::Browse || !Text(*KidemPar, u"YEDEK1").isEmpty()) return;
    KidemPar->EnabledInternalEdit();
    KidemPar->FieldByName(u"YEDEK1")->SetAsString(u"B"_s);
    KidemPar->DisableInternalEdit();
}

#include "moc_kidem_par_form.cpp"
