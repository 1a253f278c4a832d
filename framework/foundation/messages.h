#pragma once

#include "platform/runtime/exceptions.h"

// Shown to the user as a warning, and not logged as an error.
EXCEPTION_CLASS(EZelvarWarning, Exception);
[[noreturn]] void RaiseWarning(const QString& text);

// Texts by number, in the language of the session and 256 characters at most. Module -1 is the running one;
// a negative number is a text that all modules share.
QString GetTextById(int textNo, int moduleNo = -1);
inline QString GetIdText(int textNo) { return GetTextById(textNo); }

// Kinds of message box, as the host draws them.
constexpr int QuestionMessage = 1;      // yes or no
constexpr int InformationMessage = 2;   // also errors of the user's
constexpr int ConfirmationMessage = 8;  // before what cannot be undone
constexpr int ErrorMessage = 32;        // an operation that failed
constexpr int NoticeMessage = 64;
constexpr int OwnHelpMessage = 100;  // with the caller's help file

// Answers with the button that was pressed: mrYes, mrNo, … -1 when there is no host to show it.
int ShowMessageBox(const QString& text, int messageType, const QString& helpFile = {});
inline int AdjustMessageType(int messageType, bool /*force*/) { return messageType; }

// Tells the host that a program of the module is at work, or done.
qint64 NotifyHostWaitState(bool busy);
