#pragma once

#include "module/records/gircik_izle_frm.form.h"
#include "module/shell/pzel_form.h"

// When an employee of the current company came and went, to be read only.
class TGircikIzleFrm : public TPZelForm, public TGircikIzleFrmComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    // The caller shows it modally and frees it.
    static TGircikIzleFrm* GCFormOlustur(TComponent* AOwner, const QString& ASicilNo);

    QString SicilNo;

    void FormShow(TObject* Sender);
};
