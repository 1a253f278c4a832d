#pragma once

#include "framework/forms/bas_child_form.h"
#include "module/banks/online/frm_wait_window.form.h"

// Shown while the program communicates with a bank, and after some errors. There is at most one.
class TFrmWaitWindow : public TfrmBasChildForm, public TFrmWaitWindowComponents {
    Q_OBJECT

public:
    using TfrmBasChildForm::TfrmBasChildForm;

    static void ShowNew();
    // Both do nothing if no wait window is open.
    static void ShowOutcome(const QString& outcome);
    static void CloseCurrent();

    void btnRetryClick(TObject* Sender);
};
