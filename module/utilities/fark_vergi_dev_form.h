#pragma once

#include "module/shell/pchild_form.h"
#include "module/utilities/fark_vergi_dev_form.form.h"

// Program 117: adds a difference payroll to the employees' tax bases and ledger cards.
class TFarkVergiDevForm : public TPFormChild, public TFarkVergiDevFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void TamamClick(TObject* Sender);
};
