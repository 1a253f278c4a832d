#pragma once

#include "module/inputs/travel/harcirah_form.form.h"
#include "module/shell/table_editor_form.h"

// Program 190: the month's travel allowance that is free of tax, by country and by wage.
class Tf_harc : public TTableEditorForm, public Tf_harcComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void qharcBeforePost(TObject* Sender);
    void Harc_dsDataChange(TObject* Sender, TField* Field);
};
