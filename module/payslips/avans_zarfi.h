#pragma once

#include "module/payslips/avans_zarfi.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 185: prints the envelopes in which advances are handed out.
class TF_AvansZ : public TZuvuOnSorguFormEk2, public TF_AvansZComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void sec2Click(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
