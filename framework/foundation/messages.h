#pragma once

#include "platform/runtime/exceptions.h"

// Shown to the user as a warning, and not logged as an error.
EXCEPTION_CLASS(EZelvarWarning, Exception);
[[noreturn]] void RaiseWarning(const QString& text);

// Texts by number, in the language of the session and 256 characters at most. Module -1 is the running one;
// a negative number is a text that all modules share.
QString GetTextById(int textNo, int moduleNo = -1);
inline QString GetIdText(int textNo) { return GetTextById(textNo); }
