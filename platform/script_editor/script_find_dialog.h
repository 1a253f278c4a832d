#pragma once

#include "platform/controls/dialogs.h"

// Asks what to look for in a text, and what to write in its place.
class TScriptFindDialog : public TCommonDialog {
    Q_OBJECT

public:
    explicit TScriptFindDialog(TComponent* owner = nullptr) : TCommonDialog(owner) {}

    struct Captions {
        QString Title, Wanted, Replacement, MatchCase, WholeWord, Backwards, OnlySelection, All, Ok, Cancel;
    } Texts;

    QString Wanted;
    QString Replacement;
    bool Replaces = false;  // whether the dialog also asks for a replacement
    bool MatchCase = false;
    bool WholeWord = false;
    bool Backwards = false;
    bool OnlySelection = false;  // replace all matches only in the selected text
    bool All = false;            // the user wants to replace all matches at once

protected:
    bool Ask() override;
};
