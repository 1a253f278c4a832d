#pragma once

#include <QStringList>
#include <functional>

#include "platform/controls/dialog_answers.h"

class TCustomEdit;
class TField;
class TTabSheet;
class TWinControl;

// A simulated user who can work in any window. He finds its pages and fields by himself, reads every message and
// cancels every dialog. His clicks go through the window system, which also decides what gets the focus.
class WindowClerk : public DialogAnswers {
public:
    TModalResult Answer = mrYes;    // to questions
    bool PicksFromLookups = false;  // picks the second row of a look-up instead of cancelling it
    int QuestionCount = 0;
    QStringList Read;                        // all messages
    std::function<void(TForm&)> NextDialog;  // what he does in the next modal window

    static void Click(TControl& control, TMouseButton button = TMouseButton::Left);
    static void ClickBesideTheFields(TForm& form, TMouseButton button);
    static void ClickTool(TForm& form, int kind);  // clicks a button of the navigator, if the form has one
    static void CloseMenus(TForm& form);           // also closes open lists

    // The first entry is null, for the fields that are on no page.
    static std::vector<TTabSheet*> Pages(TForm& form);
    static bool TurnTo(TTabSheet* page);
    static std::vector<TWinControl*> Fields(TForm& form, const TTabSheet* page);

    // Gives the field another value, and stays in it.
    static void Alter(TWinControl& field);
    static void Paste(TWinControl& field, const QString& text);
    static QString ValueOf(TWinControl& field);
    static bool IsReadOnly(TWinControl& field);
    static TField* ColumnOf(TWinControl& field);  // null for a field that shows no column

private:
    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) override;
    bool Execute(TCommonDialog&) override { return false; }
    void ShowModal(TForm& form) override;
};
