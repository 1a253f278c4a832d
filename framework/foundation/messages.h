#pragma once

#include "platform/runtime/exceptions.h"

// An error that is shown to the user as a warning and is not logged.
EXCEPTION_CLASS(EZelvarWarning, Exception);
[[noreturn]] void RaiseWarning(const QString& text);

// Returns a text by its number, in the session's language and with at most 256 characters. Module -1 is the running
// one. A negative number is a text that all modules share.
QString GetTextById(int textNo, int moduleNo = -1);
inline QString GetIdText(int textNo) { return GetTextById(textNo); }

// Kinds of message box, as the host draws them.
constexpr int QuestionMessage = 1;      // yes or no
constexpr int InformationMessage = 2;   // also for mistakes of the user
constexpr int ConfirmationMessage = 8;  // before an action that can't be undone
constexpr int ErrorMessage = 32;        // an operation that failed
constexpr int NoticeMessage = 64;
constexpr int OwnHelpMessage = 100;  // with the caller's help file

// Returns the pressed button (mrYes, mrNo, …), or -1 when there is no host to show the message.
int ShowMessageBox(const QString& text, int messageType, const QString& helpFile = {});
inline int AdjustMessageType(int messageType, bool /*force*/) { return messageType; }

// Tells the host that a program of the module is busy, or that it has finished.
qint64 NotifyHostWaitState(bool busy);
