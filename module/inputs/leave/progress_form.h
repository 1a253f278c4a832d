#pragma once

#include "module/inputs/leave/progress_form.form.h"
#include "platform/controls/form.h"

// Shows the progress of a run. There is at most one such window, and only the run can close it.
class TFRM_Progress : public TForm, public TFRM_ProgressComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    static void InitForm(TComponent* Owner, int Max, int Value);
    // True once the user has pressed Escape.
    static bool UpdateVal(int Value);
    static void FreeForm();
    void FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void FormCloseQuery(TObject* Sender, bool& CanClose);

    bool Cancelled = false;
};
