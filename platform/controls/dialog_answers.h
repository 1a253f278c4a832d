#pragma once

#include "platform/controls/application.h"

class TCommonDialog;

// Answers in the user's place, so that what asks can run where nobody sits. While one exists no message box
// and no common dialog opens.
class DialogAnswers {
public:
    static DialogAnswers* Current();

    // While one exists the user is asked himself.
    class Pause {
    public:
        Pause();
        ~Pause();

    private:
        DialogAnswers* before_;
    };

    DialogAnswers();
    virtual ~DialogAnswers();
    DialogAnswers(const DialogAnswers&) = delete;
    DialogAnswers& operator=(const DialogAnswers&) = delete;

    virtual TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) = 0;
    // True when the user would have accepted; what was chosen is in the dialog's properties then.
    virtual bool Execute(TCommonDialog& dialog) = 0;
    // The form is shown modally and has been activated; it ends when it gets a result.
    virtual void ShowModal(TForm& form) = 0;
    // What a window says at one of its fields, instead of in a box.
    virtual void Note(const QString&) {}

private:
    DialogAnswers* before_;
};
