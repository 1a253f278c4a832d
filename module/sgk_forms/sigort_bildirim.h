#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/sigort_bildirim.form.h"

// Program 229: prints the form that reports an employee's identity and workplace to SGK.
class TfrmSigortBildirim : public TZuvuOnSorguFormEk2, public TfrmSigortBildirimComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
