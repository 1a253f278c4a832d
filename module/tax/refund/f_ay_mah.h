#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/tax/refund/f_ay_mah.form.h"

// Program 167: lists how much of each employee's tax refund was offset against his tax in each month.
class TF_AyMah : public TZuvuOnSorguFormEk2, public TF_AyMahComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
