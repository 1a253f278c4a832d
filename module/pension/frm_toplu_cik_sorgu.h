#pragma once

#include "module/pension/frm_toplu_cik_sorgu.form.h"
#include "module/pension/participations.h"
#include "module/shell/pzel_form.h"

// Asks when and why the chosen participants leave the private pension.
class TfrmTopluCikSorgu : public TPZelForm, public TfrmTopluCikSorguComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    Ending TypedInput;  // valid after a click on Tamam

    void BitTarExit(TObject* Sender);
    void TamamBtnClick(TObject* Sender);
};
