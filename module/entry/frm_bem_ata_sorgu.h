#pragma once

#include "module/entry/frm_bem_ata_sorgu.form.h"
#include "module/shell/pzel_form.h"

// Asks which deductions have collected a part of the month's private-pension contribution already.
class TfrmBEMAtaSorgu : public TPZelForm, public TfrmBEMAtaSorguComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    QStringList EarlierDeductionNumbers() const;  // their numbers

    void IncBtnClick(TObject* Sender);
    void ExcBtnClick(TObject* Sender);
    void TamamBtnClick(TObject* Sender);

protected:
    virtual void CheckInput() {}
};

// Of the deduction whose number stands in the edit; refuses another number.
QString DeductionName(TZelEdit& number);
// A list of deductions, each as "6-BES KESİNTİSİ", and their numbers.
void AddDeduction(TZelEdit& number, TListBox& list);
QStringList DeductionNumbersIn(const TListBox& list);
