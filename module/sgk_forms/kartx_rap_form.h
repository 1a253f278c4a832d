#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/kartx_rap_form.form.h"

// Program 59: prints employees' ledger cards, separately for each employment.
class TKartxRapForm : public TZuvuOnSorguFormEk2, public TKartxRapFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void RaporBtn1Click(TObject* Sender);
};
