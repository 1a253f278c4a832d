#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/termination/f_kid_ihba.form.h"

// Program 69: a page for each employee that shows how his severance and notice pay come about.
class TF_KidIhba : public TZuvuOnSorguFormEk2, public TF_KidIhbaComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void f_tarihExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
