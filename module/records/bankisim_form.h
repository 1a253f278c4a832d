#pragma once

#include "module/records/bankisim_form.form.h"
#include "module/shell/table_editor_form.h"

// Window for the banks and their codes.
class TBankisimForm : public TTableEditorForm, public TBankisimFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void ListeExit(TObject* Sender);
};
