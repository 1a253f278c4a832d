#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/declaration/asg_ucr_tesvik6661_rap_form.form.h"

// Program 259: lists the state's support for the minimum wage in the last closed month.
class TAsgUcrTesvik6661RapForm : public TZuvuOnSorguFormEk, public TAsgUcrTesvik6661RapFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
