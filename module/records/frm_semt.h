#pragma once

#include "module/records/frm_semt.form.h"
#include "module/shell/table_editor_form.h"

// The neighbourhoods of addresses.
class TfrmSemt : public TTableEditorForm, public TfrmSemtComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
};
