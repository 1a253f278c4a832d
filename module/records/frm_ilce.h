#pragma once

#include "module/records/frm_ilce.form.h"
#include "module/shell/table_editor_form.h"

// Window for the districts used in addresses.
class TFrmIlce : public TTableEditorForm, public TFrmIlceComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
};
