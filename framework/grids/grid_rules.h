#pragma once

#include <functional>

#include "platform/runtime/text.h"

class TControl;
struct TMessage;

// What holds for both kinds of string grid.

constexpr int CopyMessage = 0x0301;  // the current cell goes to the clipboard
constexpr QChar CopyKey(3);          // Ctrl+C

// Grids have the desktop's look, unless there is no session or it writes from right to left.
bool AreGridsThemed();
// Not in the payroll product, and not for the user who holds Ctrl down to get past a column of his that fails.
bool MayUsersAddColumns();

// Hands on the form's security rule for a column; false when the message is another one. A rule that cannot be applied
// raises a warning.
bool HandleColumnRule(TMessage& message, const std::function<void(int column, bool enabled, bool visible)>& apply);

// Tells a themed grid of each control that gets the focus, as long as the grid lives.
void WatchFocus(TControl& grid, std::function<void(const TControl*)> focused);
