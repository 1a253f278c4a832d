#pragma once

#include "module/entry/hizli_deg_form.h"
#include "module/entry/ucr_scl_hiz_deg_frm.form.h"

// The quick change of the wage scale.
class TUcrSclHizDegFrm : public TScaleQuickChangeForm, public TUcrSclHizDegFrmComponents {
    Q_OBJECT

public:
    using TScaleQuickChangeForm::TScaleQuickChangeForm;

    void FormCreate(TObject* Sender);
};
