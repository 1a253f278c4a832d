#pragma once

#include <functional>

#include "module/common/payroll_session.h"
#include "platform/controls/dialog_answers.h"
#include "platform/runtime/handles.h"
#include "tests/support/recording_host.h"

// One visit to a program. Its actions are separated by "; ":
//   "adi=AYŞE"  types into a field and leaves it, or chooses the item with that value or index
//   "Tamam"     clicks the button, box or menu item
//   "F5"        presses the key
// A dialog that opens gets the actions that follow, until it is closed. Where the first window lacks a control, the
// active window is searched for it.
struct Step {
    int program;
    QString actions;
    QString expectedMessages = {};  // pattern for messages other than questions and "done"
    QString refusedQuestions = {};  // pattern for questions that are answered with no
};

inline const QString MissingDays = u"Eksik gün tespit edildi"_s;

// A clerk who is logged in to a company of the database. He answers questions with yes, except those that the step
// refuses. The question about MissingDays is answered with no and counts as a message.
class Clerk : DialogAnswers {
public:
    Clerk(const QString& database, const QString& company, TDataBaseType dialect = dtMsSQL);
    ~Clerk() override;

    // Does the step. `then` can look at the window before it is closed.
    void Do(const Step& step, const std::function<void(TForm&)>& then = {});
    // Does the actions in a window that is open already.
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
