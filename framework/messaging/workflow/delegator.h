#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/messaging/workflow/delegator.form.h"
#include "framework/messaging/workflow/wf_obj_process.h"

// Shown while one of the workflow's long jobs runs. Closes by itself.
class TfrmDelegator : public TBasisZelForm, public TfrmDelegatorComponents {
    Q_OBJECT

public:
    explicit TfrmDelegator(WfBLType job) : FProcessType(job) {}

    void NotifyHostModalState(bool) override {}  // this window waits for no input

protected:
    void DoAfterCreate() override;
    void Activate() override;

private:
    const WfBLType FProcessType;
    bool FProcessRunning = false;
};
