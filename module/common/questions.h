#pragma once

#include "framework/foundation/messages.h"
#include "platform/controls/application.h"

// Asks a yes or no question. Closing the message box counts as no, and so does a box that no host shows.
inline bool Agrees(const QString& question) { return ShowMessageBox(question, QuestionMessage) == mrYes; }
// The same, but Enter means yes. For questions where a no would leave somebody's pay wrong.
inline bool AgreesByDefault(const QString& question) {
    return Application().MessageBox(question, {}, TApplication::Information, TApplication::YesNo) == mrYes;
}
