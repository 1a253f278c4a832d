#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/reports/khk687_ucret_tesvik_tutar_hes_rap_form.form.h"

// Program 265: the income tax that decree-law 687 remits, for each employee.
class TKHK687UcretTesvikTutarHesRapForm : public TZuvuOnSorguFormEk,
                                          public TKHK687UcretTesvikTutarHesRapFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
