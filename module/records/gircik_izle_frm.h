#pragma once

#include "module/records/gircik_izle_frm.form.h"
#include "module/shell/pzel_form.h"

// Shows an employee's entries and exits in the current company, for reading only.
class TGircikIzleFrm : public TPZelForm, public TGircikIzleFrmComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    // The caller shows it modally and frees it.
    static TGircikIzleFrm* GCFormOlustur(TComponent* AOwner, const QString& ASicilNo);

    QString SicilNo;

    void FormShow(TObject* Sender);
};
