#pragma once

#include "module/inputs/leave/izin_kapatma_form.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 196: closes employees' remaining leave, and can have it paid out.
class TIzinKapaForm : public TZuvuOnSorguFormEk2, public TIzinKapaFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void KyGrupClick(TObject* Sender);
    void PuanOkClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
