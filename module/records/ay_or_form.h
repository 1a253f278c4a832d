#pragma once

#include "module/records/ay_or_form.form.h"
#include "module/shell/table_editor_form.h"

// The old rates and the old ceiling of a month within which they change.
class TAyOrForm : public TTableEditorForm, public TAyOrFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SecimChange(TObject* Sender);
    void Qu_AyOrtasiAfterPost(TObject* Sender);
};
