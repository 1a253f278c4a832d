#pragma once

#include "module/records/frm_ulke.form.h"
#include "module/shell/table_editor_form.h"

// Window for the countries used in addresses.
class TFrmUlke : public TTableEditorForm, public TFrmUlkeComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
};
