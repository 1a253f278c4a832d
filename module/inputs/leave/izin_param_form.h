#pragma once

#include "module/inputs/leave/izin_param_form.form.h"
#include "module/shell/table_editor_form.h"

// Program 193: the days of leave that a year of service earns, for each leave code.
class TIzinparfrm : public TTableEditorForm, public TIzinparfrmComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);

private:
    void PrepareCodeLookup();
};
