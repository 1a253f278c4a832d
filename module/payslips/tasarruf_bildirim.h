#pragma once

#include "module/payslips/tasarruf_bildirim.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 62: prints the notice of his savings that an employee takes to his next workplace.
class TF_IsDegTB : public TZuvuOnSorguFormEk2, public TF_IsDegTBComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
