#pragma once

#include "module/payslips/kyk_sabit_liste.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 184: the earnings, allowances and deductions that employees have every month.
class TKYKSabit_liste : public TZuvuOnSorguFormEk2, public TKYKSabit_listeComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void kyk_no_rehberClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
