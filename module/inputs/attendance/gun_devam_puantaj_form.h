/*
 * Holds the window's event handlers and the private Filter, which collects the selection as an
 * AttendanceFilter; being const, Filter can be called from a handler without changing the window's
 * members.
 */
#pragma once

#include "module/inputs/attendance/daily_attendance.h"
#include "module/inputs/attendance/gun_devam_puantaj_form.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 211: transfers the month's daily attendance to the payroll lines.
class TGunDev2Pntjfrm : public TZuvuOnSorguFormEk2, public TGunDev2PntjfrmComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void HepsiClick(TObject* Sender);
    void KyRadioClick(TObject* Sender);
    void OranlaraGoreDagitChkClick(TObject* Sender);
    void ProjeRehClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    AttendanceFilter Filter() const;
};
