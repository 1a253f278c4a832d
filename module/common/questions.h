#pragma once

#include "framework/foundation/messages.h"
#include "platform/controls/control.h"

// Asks yes or no. A box that is closed, or that no host shows, is a no.
inline bool Agrees(const QString& question) { return ShowMessageBox(question, QuestionMessage) == mrYes; }
