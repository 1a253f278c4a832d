#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/refund/frm_gid_ind_zarf_new.form.h"

// Program 205: prints an envelope with each employee's tax refund on continuous paper.
class TfrmGidIndZarfNew : public TZuvuOnSorguFormEk, public TfrmGidIndZarfNewComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
