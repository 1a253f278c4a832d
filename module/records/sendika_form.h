#pragma once

#include "module/records/sendika_form.form.h"
#include "module/shell/table_editor_form.h"

// The trade unions, and how their dues are calculated.
class TSendikaForm : public TTableEditorForm, public TSendikaFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void Qu_SendikaBeforePost(TObject* Sender);
    void Qu_SendikaBeforeDelete(TObject* Sender);
};
