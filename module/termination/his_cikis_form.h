#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/termination/his_cikis_form.form.h"

// Program 198: records the same exit date and reason for many employees.
class THisCikisForm : public TZuvuOnSorguFormEk2, public THisCikisFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void tarihExit(TObject* Sender);
    void Ayrilis_koduChange(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
