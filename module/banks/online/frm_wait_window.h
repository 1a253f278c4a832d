#pragma once

#include "framework/forms/bas_child_form.h"
#include "module/banks/online/frm_wait_window.form.h"

// Stands while a bank is talked to, and after some failures. There is one at most.
class TFrmWaitWindow : public TfrmBasChildForm, public TFrmWaitWindowComponents {
    Q_OBJECT

public:
    using TfrmBasChildForm::TfrmBasChildForm;

    static void ShowNew();
    // Both do nothing when there is none.
    static void ShowOutcome(const QString& outcome);
    static void CloseCurrent();

    void btnRetryClick(TObject* Sender);
};
