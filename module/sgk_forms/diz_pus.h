#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/diz_pus.form.h"

// Program 180: the cover list that goes with the month's entry declarations.
class TF_DizPus : public TZuvuOnSorguFormEk2, public TF_DizPusComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormShow(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
