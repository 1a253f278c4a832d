#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/reports/gv_fark_rapor_form.form.h"

// Program 240: compares the income tax of the year's closed months with the tax by the present brackets.
class TGVFarkRaporForm : public TZuvuOnSorguFormEk, public TGVFarkRaporFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
