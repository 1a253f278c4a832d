#pragma once

#include <QPoint>
#include <functional>
#include <vector>

#include "platform/controls/dialog_answers.h"
#include "platform/controls/keys.h"
#include "tests/support/printers.h"

class TControl;
class TForm;

// What the user does at the screen. Keys go to the control that has the focus. Each function waits until everything
// that it started is done.
void Press(const char* keys);  // "Tab", "Shift+Tab", "Ctrl+S"
void Type(const QString& text);
void ClickOn(TControl& control, TMouseButton button = TMouseButton::Left);
void ClickAt(TControl& control, int x, int y, TMouseButton button = TMouseButton::Left);
void DoubleClickAt(TControl& control, int x, int y);
void DragTo(TControl& from, QPoint start, TControl& to, QPoint end);
void Settle();

// Saves the form as build/pictures/NAME.png, to be looked at.
void KeepPicture(TForm& form, const char* name);

// The user's answers to dialogs, in this order. A dialog that is shown without an answer fails the test and is closed.
class Answers : public DialogAnswers {
public:
    ~Answers() override;

    Answers& Box(TModalResult answer);
    // `answer` fills in the dialog's properties, or returns false to cancel it.
    Answers& Dialog(std::function<bool(TCommonDialog&)> answer);
    // `answer` works with the form as the user would. If the form has no result after that, it is cancelled.
    Answers& Form(std::function<void(TForm&)> answer);

    QStringList Shown;  // the texts of the message boxes

private:
    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) override;
    bool Execute(TCommonDialog& dialog) override;
    void ShowModal(TForm& form) override;

    std::vector<TModalResult> boxes_;
    std::vector<std::function<bool(TCommonDialog&)>> dialogs_;
    std::vector<std::function<void(TForm&)>> forms_;
};
