#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_forms/aylik_ssk_form.form.h"

// Program 155: the month's premium days, premium bases and premiums for each group of insured employees.
class TAylikSskForm : public TZuvuOnSorguFormEk, public TAylikSskFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void sirkumClick(TObject* Sender);
};
