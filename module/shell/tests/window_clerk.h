#pragma once

#include <QStringList>
#include <functional>

#include "platform/controls/dialog_answers.h"

class TCustomEdit;
class TField;
class TTabSheet;
class TWinControl;

// Works in a window of which he knows nothing: he finds its pages and fields as anybody would, reads every message and
// cancels every dialog. His clicks come through the window system, which also decides what gets the focus.
class WindowClerk : public DialogAnswers {
public:
    TModalResult Answer = mrYes;    // to questions
    bool PicksFromLookups = false;  // the second row of look-ups
    int QuestionCount = 0;
    QStringList Read;                        // all messages
    std::function<void(TForm&)> NextDialog;  // his work in the next modal window

    static void Click(TControl& control, TMouseButton button = TMouseButton::Left);
    static void ClickBesideTheFields(TForm& form, TMouseButton button);
    static void ClickTool(TForm& form, int kind);  // of the navigator; nothing where there is none
    static void CloseMenus(TForm& form);           // and open lists

    // First null, for what stands on no page.
    static std::vector<TTabSheet*> Pages(TForm& form);
    static bool TurnTo(TTabSheet* page);
    static std::vector<TWinControl*> Fields(TForm& form, const TTabSheet* page);

    // Gives the field another value, and stays in it.
    static void Alter(TWinControl& field);
    static void Paste(TWinControl& field, const QString& text);
    static QString ValueOf(TWinControl& field);
    static bool IsReadOnly(TWinControl& field);
    static TField* ColumnOf(TWinControl& field);  // null for one that shows none

private:
    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) override;
    bool Execute(TCommonDialog&) override { return false; }
    void ShowModal(TForm& form) override;
};
