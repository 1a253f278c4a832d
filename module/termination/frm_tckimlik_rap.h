#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/termination/frm_tckimlik_rap.form.h"

// Program 226, which is in no menu: names and years of birth beside those that are registered under the identity
// numbers.
class TFRM_TCKimlikRap : public TZuvuOnSorguFormEk, public TFRM_TCKimlikRapComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void OnSorguExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
