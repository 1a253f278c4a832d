#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/tax/refund/f_cal_odm.form.h"

// Programs 168 and 169: list the refunds of this month, for current employees (168) and for leavers (169).
class TF_CalOdm : public TZuvuOnSorguFormEk2, public TF_CalOdmComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
