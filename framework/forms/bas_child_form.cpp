/*
 * Makes a closing form delete itself after its module has let go of the form's records.
 */
#include "framework/forms/bas_child_form.h"

#include "framework/forms/bas_gfrm_dm.h"

#include "framework/forms/bas_child_form.form.inc"

void FreeOnClose(TBasisZelForm& form, TForm::TCloseAction& action) {
    // A form with another kind of owner, or none, skips this step.
    if (auto* module = dynamic_cast<TBasGFrmDM*>(form.Owner())) module->ResetDS();
    action = TForm::caFree;
}

void TfrmBasChildForm::FormClose(TObject*, TCloseAction& Action) { FreeOnClose(*this, Action); }

#include "moc_bas_child_form.cpp"
