#pragma once

#include "module/payslips/card_information.h"
#include "module/payslips/yatay_kart.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"

// Program 64: lists one figure of each employee over several years, with a column for each month.
class TF_YatKart : public TZuvuOnSorguFormEk, public TF_YatKartComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    std::vector<CardInformation> information_;  // one for each item of F_alan
};
