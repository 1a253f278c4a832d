#pragma once

#include "module/records/frm_il_tanim.form.h"
#include "module/shell/table_editor_form.h"

// Window for the provinces used in addresses.
class TfrmIlTanim : public TTableEditorForm, public TfrmIlTanimComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void Qu_IlBeforePost(TObject* Sender);
};
