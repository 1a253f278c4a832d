#pragma once

#include "module/payslips/card_information.h"
#include "module/payslips/kars_rap.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 63: compares one figure of each employee in two periods, the second of which may be in another company.
class TF_KarsRap : public TZuvuOnSorguFormEk2, public TF_KarsRapComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void F_Yil2Change(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    CompanyMonth CurrentMonthOfTarget();
    void SetUpPrinting(TRaporForm& report);

    std::vector<CardInformation> information_;  // one for each item of F_alan
};
