#pragma once

#include "module/entry/frm_bem_ata_sorgu.form.h"
#include "module/shell/pzel_form.h"

// Asks which deductions have collected a part of the month's private-pension contribution already.
class TfrmBEMAtaSorgu : public TPZelForm, public TfrmBEMAtaSorguComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    QStringList EarlierDeductionNumbers() const;

    void IncBtnClick(TObject* Sender);
    void ExcBtnClick(TObject* Sender);
    void TamamBtnClick(TObject* Sender);

protected:
    virtual void CheckInput() {}
};

// The name of the deduction whose number is in the edit. An undefined number is refused.
QString DeductionName(TZelEdit& number);
// Adds the deduction to a list as "6-BES KESİNTİSİ"; the function below returns the numbers from such a list.
void AddDeduction(TZelEdit& number, TListBox& list);
QStringList DeductionNumbersIn(const TListBox& list);
