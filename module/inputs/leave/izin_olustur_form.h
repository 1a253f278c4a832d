/*
 * Declares a window whose handlers keep its item fields and look-ups in step with the check boxes
 * and groups, and whose button starts the payroll run with what they hold.
 */
#pragma once

#include "module/inputs/leave/izin_olustur_form.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 195: writes the month's leave into the payroll lines.
class TIzinOlFrm : public TZuvuOnSorguFormEk2, public TIzinOlFrmComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void ManualKapClick(TObject* Sender);
    void IlkKazancaAktarCheckClick(TObject* Sender);
    void NormalIzinKyGrupClick(TObject* Sender);
    void KapatilanIzinKyGrupClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
