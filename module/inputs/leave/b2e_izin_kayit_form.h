#pragma once

#include "module/inputs/leave/b2e_izin_kayit_form.form.h"
#include "module/inputs/leave/leave_requests.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 257: turns leave requests from the employees' portal into leave entries.
class TFRM_B2EIzinKayit : public TZuvuOnSorguFormEk2, public TFRM_B2EIzinKayitComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    static TForm* Open(const ProgramStart& start);
    static void Init_Form(TComponent* Owner, int program);
    void FormCreate(TObject* Sender);
    void RB_AllRecsClick(TObject* Sender);
    void RB_FilteredRecsClick(TObject* Sender);
    void DT_Start_LClick(TObject* Sender);
    void DT_End_LClick(TObject* Sender);
    void DT_StartChange(TObject* Sender);
    void DT_EndChange(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

protected:
    void UpdateControlStates() override;
    bool CloseQuery() override;

private:
    QString Store(const std::vector<LeaveRequest>& requests);

    bool isRunning_ = false;  // keeps the window open: keys and clicks still reach it during a run
};
