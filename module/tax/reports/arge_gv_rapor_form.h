#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/tax/reports/arge_gv_rapor_form.form.h"

// Program 243: makes the form about research staff that a company in a technology zone submits.
class TArgeGVRaporForm : public TZuvuOnSorguFormEk2, public TArgeGVRaporFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    void OfferColumns(TZelComboBox& list, int firstText, const QString& firstColumn);
};
