#pragma once

#include <QString>

class TWinControl;

constexpr int EmptyFieldText = 500;

// Says why in a message, takes the user to the place, on whatever page it lies, and ends what is running.
[[noreturn]] void Refuse(TWinControl& place, const QString& why);
[[noreturn]] void Refuse(TWinControl& place, int textNo);
// For what is no more than a slip, such as a code left empty: the reason stands below the place, and nobody has to
// click a box away.
[[noreturn]] void RefuseQuietly(TWinControl& place, const QString& why);
