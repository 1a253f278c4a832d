#pragma once

#include "module/records/kupur_form.form.h"
#include "module/shell/table_editor_form.h"

// Window for the banknotes and coins in which wages are paid out.
class TKupurForm : public TTableEditorForm, public TKupurFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void DegerExit(TObject* Sender);
    void Qu_KupurBeforePost(TObject* Sender);
};
