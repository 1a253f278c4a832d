#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/termination/ufrs_kidem_yuku_form.form.h"

// Program 251: the severance liability as the reporting standard measures it, discounted from each employee's
// retirement.
class TUFRSKidemYukuForm : public TZuvuOnSorguFormEk, public TUFRSKidemYukuFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
