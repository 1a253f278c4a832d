#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/tax/refund/f_ay_mah.form.h"

// Program 167: what was offset of each employee's refund, month by month.
class TF_AyMah : public TZuvuOnSorguFormEk2, public TF_AyMahComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
