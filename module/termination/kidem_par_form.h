#pragma once

#include "module/shell/table_editor_form.h"
#include "module/termination/kidem_par_form.form.h"

// Program 71: the company's rules of severance and notice, for wage codes that have none of their own.
class TKidemParForm : public TTableEditorForm, public TKidemParFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void KidemPar_dsDataChange(TObject* Sender, TField* Field);
};
