#pragma once

#include "framework/messaging/mail_log.h"
#include "framework/messaging/mail_results_window.form.h"
#include "platform/controls/form.h"

// Shows the results of a batch of mails. Those that weren't sent come first, because the user still has to deal with
// them.
class TMailResultsWindow : public TForm, public TMailResultsWindowComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    static void ShowResults(std::vector<MailRecord> mails);

    void ListeChange(TObject* Sender);

private:
    void ListMails();

    std::vector<MailRecord> mails_;
};
