#pragma once

#include "framework/forms/bas_child_form.form.h"
#include "framework/forms/basis_zel_form.h"

// An entry form of the framework that frees itself when it is closed.
class TfrmBasChildForm : public TBasisZelForm, public TfrmBasChildFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    void FormClose(TObject* Sender, TCloseAction& Action);
};

// Frees an entry form when it is closed. Before that, the navigator is disconnected from its records.
void FreeOnClose(TBasisZelForm& form, TForm::TCloseAction& action);
