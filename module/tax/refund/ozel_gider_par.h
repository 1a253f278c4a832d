#pragma once

#include "module/shell/table_editor_form.h"
#include "module/tax/refund/ozel_gider_par.form.h"

// Program 27: the parameters of the special expense deduction in the company's current month.
class TOzel_gider_par : public TTableEditorForm, public TOzel_gider_parComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void globAfterPost(TObject* DataSet);
};
