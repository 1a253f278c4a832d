#pragma once

#include "module/records/ay_or_form.form.h"
#include "module/shell/table_editor_form.h"

// Window for the old rates and the old premium ceiling of a month in the middle of which they change.
class TAyOrForm : public TTableEditorForm, public TAyOrFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SecimChange(TObject* Sender);
    void Qu_AyOrtasiAfterPost(TObject* Sender);
};
