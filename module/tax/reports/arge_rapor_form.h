#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/reports/arge_rapor_form.form.h"

// Program 246: lists days, bases, premiums and taxes of researchers, divided into research and other work.
class TArgeRaporForm : public TZuvuOnSorguFormEk, public TArgeRaporFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
