#pragma once

#include "module/banks/runs/frm_bank_arsiv.form.h"
#include "module/shell/pchild_form.h"

// Program 228: keeps a copy of the company's payment run under a number.
class TfrmBankArsiv : public TPFormChild, public TfrmBankArsivComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormActivate(TObject* Sender);
    void rbArsivKodClick(TObject* Sender);
    void edtArsivKodExit(TObject* Sender);
    void btnArsivleClick(TObject* Sender);
    void btnIptalClick(TObject* Sender);

private:
    QString ReadUnusedNumber();
};
