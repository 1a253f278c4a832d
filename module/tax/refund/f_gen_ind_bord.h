#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/tax/refund/f_gen_ind_bord.form.h"

// Programs 164 and 165 until 2004: print the payroll of the tax deduction for private expenses, for current employees
// (164) and for leavers (165).
class TF_GenIndBord : public TZuvuOnSorguFormEk2, public TF_GenIndBordComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
