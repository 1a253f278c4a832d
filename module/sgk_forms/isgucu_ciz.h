#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_forms/isgucu_ciz.form.h"

// Program 230: counts the month's employees for the employment agency, with a form for each company.
class TfrmIsgucuCiz : public TZuvuOnSorguFormEk, public TfrmIsgucuCizComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void OnSorguExit(TObject* Sender);
};
