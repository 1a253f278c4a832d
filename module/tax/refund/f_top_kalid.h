#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/tax/refund/f_top_kalid.form.h"

// Program 166: each employee's refund of the year, and what remains of it.
class TF_TopKalid : public TZuvuOnSorguFormEk2, public TF_TopKalidComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void RaporBtn1Click(TObject* Sender);
};
