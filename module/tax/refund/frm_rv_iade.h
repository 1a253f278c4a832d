#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/refund/frm_rv_iade.form.h"

// Programs 164 and 165 from 2005 on: the payroll of refunds, of those who are employed and of those who have left.
class TfrmRVIade : public TZuvuOnSorguFormEk, public TfrmRVIadeComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
