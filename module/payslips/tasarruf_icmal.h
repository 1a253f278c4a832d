#pragma once

#include "module/payslips/tasarruf_icmal.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 61: the summary of all that was paid into an employee's savings account under law 3417.
class TF_TKSIcB : public TZuvuOnSorguFormEk2, public TF_TKSIcBComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void SpeedButton1Click(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
