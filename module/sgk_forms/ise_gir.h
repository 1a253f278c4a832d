#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/ise_gir.form.h"

// Program 177: prints the SGK declaration for employees who enter in the current month.
class TF_IseGir : public TZuvuOnSorguFormEk2, public TF_IseGirComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
