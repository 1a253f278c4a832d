#pragma once

#include "platform/controls/dialogs.h"

// Asks what to look for in a text, and what to write in its place.
class TScriptFindDialog : public TCommonDialog {
    Q_OBJECT

public:
    explicit TScriptFindDialog(TComponent* owner = nullptr) : TCommonDialog(owner) {}

    // The captions of the dialog.
    struct Captions {
        QString Title, Wanted, Replacement, MatchCase, WholeWord, Backwards, OnlySelection, All, Ok, Cancel;
    } Texts;

    QString Wanted;
    QString Replacement;
    bool Replaces = false;  // otherwise nothing but the search is asked for
    bool MatchCase = false;
    bool WholeWord = false;
    bool Backwards = false;
    bool OnlySelection = false;  // of the replacement of all
    bool All = false;            // chosen instead of the next one

protected:
    bool Ask() override;
};
