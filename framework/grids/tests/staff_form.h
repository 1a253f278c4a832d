#pragma once

#include "framework/forms/zel_form.h"
#include "framework/grids/tests/staff_form.form.h"

class TStaffForm : public TZelForm, public TStaffFormComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;

    void FormCreate(TObject* Sender);
};

// Of the one window that offers the wizard in the grid that pages.
class TfrmRehItem : public TStaffForm {
    Q_OBJECT

public:
    using TStaffForm::TStaffForm;
};
