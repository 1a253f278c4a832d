#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/reports/khk687_terkin_tutari_rap_form.form.h"

// Program 266: the income tax that decree-law 687 remits, for each company.
class TKHK687TerkinTutariRapForm : public TZuvuOnSorguFormEk, public TKHK687TerkinTutariRapFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
