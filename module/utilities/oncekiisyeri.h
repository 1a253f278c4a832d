#pragma once

#include "module/shell/table_editor_form.h"
#include "module/utilities/oncekiisyeri.form.h"

// Program 58: the figures that an employee brings from earlier employers, stored as his ledger card of year 0.
class TOncekiisyeri : public TTableEditorForm, public TOncekiisyeriComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SicilNo_RehClick(TObject* Sender);
    void SicilNoExit(TObject* Sender);
    void kartx_dsDataChange(TObject* Sender, TField* Field);
    void ListeWriteData(int Row);
    void kartxBeforePost(TObject* Sender);
};
