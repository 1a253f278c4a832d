#pragma once

#include "module/banks/runs/banktransform.form.h"
#include "module/shell/table_editor_form.h"

// Program 76: an employee's row of the payment run, where an amount is split over his accounts.
class TBanktransform : public TTableEditorForm, public TBanktransformComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SicilnoExit(TObject* Sender);
    void RehberBtn1Click(TObject* Sender);
    void Qu_BanktransBeforePost(TObject* Sender);
    void Banktra_dsDataChange(TObject* Sender, TField* Field);
    void Banktra_gridWriteData(int Row);

private:
    void ShowEmployee(const QString& number);
};
