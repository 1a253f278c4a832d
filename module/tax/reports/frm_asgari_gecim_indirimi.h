#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/reports/frm_asgari_gecim_indirimi.form.h"

// Program 237: the yearly list of minimum living allowances.
class TfrmAsgariGecimIndirimi : public TZuvuOnSorguFormEk, public TfrmAsgariGecimIndirimiComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
