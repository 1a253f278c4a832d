#pragma once

#include "module/records/frm_semt.form.h"
#include "module/shell/table_editor_form.h"

// Window for the neighbourhoods used in addresses.
class TfrmSemt : public TTableEditorForm, public TfrmSemtComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
};
