#pragma once

#include "module/entry/hizli_deg_form.h"
#include "module/entry/hizli_deg_ky_scl_frm.form.h"

// The quick change of the multipliers that earnings and allowances have by years of service.
class THizliDegKYSclFrm : public TScaleQuickChangeForm, public THizliDegKYSclFrmComponents {
    Q_OBJECT

public:
    using TScaleQuickChangeForm::TScaleQuickChangeForm;

    void FormCreate(TObject* Sender);
};
