#pragma once

#include "framework/forms/zel_form.h"
#include "framework/grids/tests/staff_form.form.h"

class TStaffForm : public TZelForm, public TStaffFormComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;

    void FormCreate(TObject* Sender);
};

// Named like the only window whose TZelvarGrid offers the column wizard.
class TfrmRehItem : public TStaffForm {
    Q_OBJECT

public:
    using TStaffForm::TStaffForm;
};
