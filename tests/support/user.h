#pragma once

#include <QPoint>
#include <functional>
#include <vector>

#include "platform/controls/dialog_answers.h"
#include "platform/controls/keys.h"
#include "tests/support/printers.h"

class TControl;
class TForm;

// The one who sits before the screen. Keys go to the control that has the focus; afterwards all that they
// started is done.
void Press(const char* keys);  // "Tab", "Shift+Tab", "Ctrl+S"
void Type(const QString& text);
void ClickOn(TControl& control, TMouseButton button = TMouseButton::Left);
void ClickAt(TControl& control, int x, int y, TMouseButton button = TMouseButton::Left);
void DoubleClickAt(TControl& control, int x, int y);
void DragTo(TControl& from, QPoint start, TControl& to, QPoint end);
void Settle();

// Saves the form as build/pictures/NAME.png, to be looked at.
void KeepPicture(TForm& form, const char* name);

// What the user will answer, in this order. Whatever is shown without an answer fails the test and is cancelled.
class Answers : public DialogAnswers {
public:
    ~Answers() override;

    Answers& Box(TModalResult answer);
    // The dialog's properties are filled in here; false cancels it.
    Answers& Dialog(std::function<bool(TCommonDialog&)> answer);
    // Works with the form as the user would. When that gives it no result, it is cancelled.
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
