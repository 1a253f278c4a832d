#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_forms/isgucu_ciz_top_mir_bil_form.form.h"

// Program 244: writes the month's employees to a file for the employment agency.
class TIsgucuCizTopMirBilForm : public TZuvuOnSorguFormEk, public TIsgucuCizTopMirBilFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void btnBrowseClick(TObject* Sender);

private:
    void FillHireReasonCombo();
};
