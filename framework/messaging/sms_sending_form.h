#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/messaging/sms_sending_form.form.h"

// Says how far a sending of text messages has come.
class TfrmSMSSending : public TBasisZelForm, public TfrmSMSSendingComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    // Shown, with none of the messages sent.
    static std::unique_ptr<TfrmSMSSending> Open(int TotalMessageCount);
    // Paints at once: the thread is busy with the sending.
    void SendMessage(int InProcessMessageCount, int TotalMessageCount);
};
