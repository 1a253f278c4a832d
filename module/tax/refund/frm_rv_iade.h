#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/refund/frm_rv_iade.form.h"

// Programs 164 and 165 since 2005: print the payroll of tax refunds, for current employees (164) and for leavers (165).
class TfrmRVIade : public TZuvuOnSorguFormEk, public TfrmRVIadeComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
