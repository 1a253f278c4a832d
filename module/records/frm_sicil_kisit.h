#pragma once

#include "framework/forms/basis_zel_form.h"
#include "module/records/frm_sicil_kisit.form.h"

// Restricts a list of employees to those with one value of the group code, or of one of the five other codes.
class TFrmSicilKisit : public TBasisZelForm, public TFrmSicilKisitComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    QString SicilKisitStr() const;  // " AND kod1 = 'A'"; empty for no restriction

    void FormCreate(TObject* Sender);
    void CBKisitSecChange(TObject* Sender);
    void NEKisitDegerExit(TObject* Sender);
    void KisitRehClick(TObject* Sender);
    void TamamBtnClick(TObject* Sender);

private:
    void AcceptValue();

    QString deger;
};
