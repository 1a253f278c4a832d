#pragma once

#include "module/pension/frm_toplu_deg_sorgu.form.h"
#include "module/pension/participations.h"
#include "module/shell/pzel_form.h"

// Asks for the new contribution of the chosen participants.
class TfrmTopluDegSorgu : public TPZelForm, public TfrmTopluDegSorguComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    // Both are valid after a click on Tamam. Without `EndOfOldPeriod`, the open periods themselves are changed.
    Contribution TypedInput;
    std::optional<Ending> EndOfOldPeriod;

    void cbTarihceClick(TObject* Sender);
    void BitTarExit(TObject* Sender);
    void TamamBtnClick(TObject* Sender);
};
