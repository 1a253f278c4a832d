#pragma once

#include "module/pension/frm_toplu_ekle_sorgu.form.h"
#include "module/pension/participations.h"
#include "module/shell/pzel_form.h"

// Asks for the terms on which the chosen employees join the private pension.
class TfrmTopluEkleSorgu : public TPZelForm, public TfrmTopluEkleSorguComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    Enrolment TypedInput;  // valid after a click on Tamam

    void FormCreate(TObject* Sender);
    void BasTarExit(TObject* Sender);
    void sigortasirketiExit(TObject* Sender);
    void TamamBtnClick(TObject* Sender);
};
