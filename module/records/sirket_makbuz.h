#pragma once

#include "module/records/sirket_makbuz.form.h"
#include "module/shell/table_editor_form.h"

// Window for the receipts of the company's monthly payments to the savings fund.
class TsirketMakbuz : public TTableEditorForm, public TsirketMakbuzComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void YilExit(TObject* Sender);
    void AyExit(TObject* Sender);
    void kart3xBeforePost(TObject* Sender);
};
