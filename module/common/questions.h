#pragma once

#include "framework/foundation/messages.h"
#include "platform/controls/application.h"

// Asks yes or no. A box that is closed, or that no host shows, is a no.
inline bool Agrees(const QString& question) { return ShowMessageBox(question, QuestionMessage) == mrYes; }
// The same where a no would leave somebody's pay wrong: Enter says yes.
inline bool AgreesByDefault(const QString& question) {
    return Application().MessageBox(question, {}, TApplication::Information, TApplication::YesNo) == mrYes;
}
