#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/messaging/sms_sending_form.form.h"

// Shows the progress while text messages are sent.
class TfrmSMSSending : public TBasisZelForm, public TfrmSMSSendingComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    // Opens the window before the first message is sent.
    static std::unique_ptr<TfrmSMSSending> Open(int TotalMessageCount);
    // Repaints the window at once, because the thread is busy sending.
    void SendMessage(int InProcessMessageCount, int TotalMessageCount);
};
