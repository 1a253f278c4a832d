/*
 * Declares a form whose handlers keep its controls in line with the clerk's choices, while
 * tamambnClick alone starts the batch from their values.
 */
#pragma once

#include "module/banks/runs/banka_dosya_olustur_form.form.h"
#include "module/shell/pchild_form.h"

// Program 78: makes the month's payment run.
class TBankaDosyaOlusturForm : public TPFormChild, public TBankaDosyaOlusturFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void neChange(TObject* Sender);
    void neSelect(TObject* Sender);
    void cbAvansSecimYapilsinClick(TObject* Sender);
    void CBBankaSecClick(TObject* Sender);
    void tamambnClick(TObject* Sender);
};
