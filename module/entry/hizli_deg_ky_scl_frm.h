#pragma once

#include "module/entry/hizli_deg_form.h"
#include "module/entry/hizli_deg_ky_scl_frm.form.h"

// The quick change of the scale of earnings and allowances.
class THizliDegKYSclFrm : public TScaleQuickChangeForm, public THizliDegKYSclFrmComponents {
    Q_OBJECT

public:
    using TScaleQuickChangeForm::TScaleQuickChangeForm;

    void FormCreate(TObject* Sender);
};
