#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/termination/mir2_hr_form.form.h"

// Program 209: transfers the selected cards to the human-resources module. A card is transferred completely or not at
// all.
class TMir2HrForm : public TZuvuOnSorguFormEk, public TMir2HrFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormActivate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    QString SelectedEmployeesSql() const;
};
