#pragma once

#include "platform/runtime/text.h"

// A user who lacks a right may ask the administrator for it, where the company works so.

// In a refusal this marks that the right can be asked for; whoever shows the text takes it out.
constexpr QStringView RightRequestMark = u"#$$#";

bool CanRequestRight();
// Whether the user has already asked for the program and nobody has answered.
bool HasPendingRightRequest(int module, int program);
// Opens the host's window for it; false when it was not asked for.
bool OfferRightRequest(int module, int program, bool ask, bool checkPending, bool showPending);

// Removes the lock on one record of a program.
void UnlockData(int module, int program, const QString& key);
