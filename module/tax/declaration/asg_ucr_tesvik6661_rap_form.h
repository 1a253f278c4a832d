#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/declaration/asg_ucr_tesvik6661_rap_form.form.h"

// Program 259: the state's support towards the minimum wage of the month that was closed last.
class TAsgUcrTesvik6661RapForm : public TZuvuOnSorguFormEk, public TAsgUcrTesvik6661RapFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
