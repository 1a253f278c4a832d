#pragma once

#include "module/banks/runs/fark_bank_olus_form.form.h"
#include "module/shell/pchild_form.h"

// Program 115: makes the payment run of a difference payroll.
class TFarkBankOlusForm : public TPFormChild, public TFarkBankOlusFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void CBBankaSecClick(TObject* Sender);
    void TamamClick(TObject* Sender);
};
