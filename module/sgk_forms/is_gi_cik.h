#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/is_gi_cik.form.h"

// Programs 178 and 179: the lists of employees who entered or left in the current month.
class TF_IsGiCik : public TZuvuOnSorguFormEk2, public TF_IsGiCikComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
