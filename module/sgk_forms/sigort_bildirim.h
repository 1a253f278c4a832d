#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/sigort_bildirim.form.h"

// Program 229: an insured person's identity and workplace, for the institution.
class TfrmSigortBildirim : public TZuvuOnSorguFormEk2, public TfrmSigortBildirimComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
