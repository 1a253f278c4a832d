#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/termination/kidem_yuku_form.form.h"

// Program 70: the severance and notice pay that is owed if all employees leave on one day.
class TKidemYukuForm : public TZuvuOnSorguFormEk, public TKidemYukuFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
