#pragma once

#include <QString>

class TWinControl;

constexpr int EmptyFieldText = 500;

// Shows the reason in a message box, puts the focus on `place`, also on a hidden page, and aborts what is running.
[[noreturn]] void Refuse(TWinControl& place, const QString& why);
[[noreturn]] void Refuse(TWinControl& place, int textNo);
// Does the same for small mistakes, such as a missing code, but shows the reason below `place`, so there is no message
// box to close.
[[noreturn]] void RefuseQuietly(TWinControl& place, const QString& why);
