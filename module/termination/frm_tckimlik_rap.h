#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/termination/frm_tckimlik_rap.form.h"

// Program 226, which is in no menu: compares employees' names and years of birth with those that are registered under
// their identity numbers.
class TFRM_TCKimlikRap : public TZuvuOnSorguFormEk, public TFRM_TCKimlikRapComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void OnSorguExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
