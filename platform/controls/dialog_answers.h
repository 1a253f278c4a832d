#pragma once

#include "platform/controls/application.h"

class TCommonDialog;

// Answers questions in the user's place, so that code that asks them can run where nobody is present. While such an
// object exists, no message box and no common dialog opens.
class DialogAnswers {
public:
    static DialogAnswers* Current();

    // While a Pause exists, the questions go to the user himself.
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
    // Returns true if the user would have accepted the dialog. The dialog's properties then hold what he would have
    // chosen.
    virtual bool Execute(TCommonDialog& dialog) = 0;
    // Called when the form is shown modally and active. The form closes when it gets a ModalResult.
    virtual void ShowModal(TForm& form) = 0;
    // Called with a text that a window shows at one of its fields instead of in a message box.
    virtual void Note(const QString&) {}

private:
    DialogAnswers* before_;
};
