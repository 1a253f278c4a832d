#pragma once

#include "platform/runtime/text.h"

// Where a company allows it, a user who lacks a right can request it from the administrator.

// At the end of an error's text, this mark says that the user can request the missing right. The code that shows the
// text removes the mark.
constexpr QStringView RightRequestMark = u"#$$#";

bool CanRequestRight();
// Whether the user has already requested a right for the program and nobody has answered yet.
bool HasPendingRightRequest(int module, int program);
// Opens the host's window for requesting a right. Returns false when no right was requested.
bool OfferRightRequest(int module, int program, bool ask, bool checkPending, bool showPending);

// Removes the lock on one record of a program.
void UnlockData(int module, int program, const QString& key);
