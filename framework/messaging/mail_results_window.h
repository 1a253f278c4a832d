#pragma once

#include "framework/messaging/mail_log.h"
#include "framework/messaging/mail_results_window.form.h"
#include "platform/controls/form.h"

// What became of the mails of a batch. Those that weren't sent come first: they are what is left to do.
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
