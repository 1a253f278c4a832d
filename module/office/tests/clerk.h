#pragma once

#include <functional>

#include "module/common/payroll_session.h"
#include "platform/controls/dialog_answers.h"
#include "platform/runtime/handles.h"
#include "tests/support/recording_host.h"

// One visit to a program. What is done there is parted by "; ":
//   "adi=AYŞE"  types into a field and leaves it, or makes the choice with that value or place
//   "Tamam"     clicks the button, box or menu item
//   "F5"        presses the key
// A dialog that opens takes what follows, until it is closed; another window takes what the first one hasn't got.
struct Step {
    int program;
    QString actions;
    QString expectedMessages = {};  // a pattern for what he is told besides questions and "done"
    QString refusedQuestions = {};  // a pattern for the questions that he answers with no
};

inline const QString MissingDays = u"Eksik gün tespit edildi"_s;

// Somebody who is logged in at a company of that database. He answers every question with yes, but for what the step
// refuses and that about MissingDays, which he only hears.
class Clerk : DialogAnswers {
public:
    Clerk(const QString& database, const QString& company, TDataBaseType dialect = dtMsSQL);
    ~Clerk() override;

    // `then` looks at the window before it is closed.
    void Do(const Step& step, const std::function<void(TForm&)>& then = {});
    // In a window that is open.
    void DoInWindow(TForm& form, const QString& actions);

    std::function<void()> BeforeLastAction;

private:
    void Proceed(TForm& form);
    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) override;
    bool Execute(TCommonDialog& dialog) override;
    void ShowModal(TForm& form) override;

    const std::unique_ptr<TPG_VClass> session_;
    RecordingHost host_;
    QStringList ahead_;
    QStringList messages_;
    QString refusedQuestions_;
    std::function<void(TForm&)> inDialog_;
};
