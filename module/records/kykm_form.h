#pragma once

#include "module/common/payroll_items.h"
#include "module/records/kykm_form.form.h"
#include "module/shell/table_editor_form.h"

// The names of earnings, allowances, deductions and exemptions. The list shows those of one kind.
class TKYKMForm : public TTableEditorForm, public TKYKMFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void TipClick(TObject* Sender);
    void SiraNoExit(TObject* Sender);
    void KYKM_dsDataChange(TObject* Sender, TField* Field);
    void Qu_KYKMAfterInsert(TObject* Sender);
    void Qu_KYKMBeforePost(TObject* Sender);
    void Qu_KYKMBeforeDelete(TObject* Sender);
    void ListeWriteData(int Row);

private:
    void ShowKind();

    int listedKind_ = 0;
    int storedKind_ = Earning;  // kind of the item that was stored last
};
