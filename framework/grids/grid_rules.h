#pragma once

#include <functional>

#include "platform/runtime/text.h"

class TControl;
struct TMessage;

// What TStrGrid and TStrGrid2 share.

constexpr int CopyMessage = 0x0301;  // window message that copies the current cell to the clipboard
constexpr QChar CopyKey(3);          // Ctrl+C

// Whether grids have the desktop's look: not without a session, nor in a language written from right to left.
bool AreGridsThemed();
// False in the payroll product. Also false while the user holds Ctrl, so that he can open a grid in which one of the
// added columns fails.
bool MayUsersAddColumns();

// Passes the form's security rule for a column to `apply`. Returns false when the message is another one. A rule that
// cannot be applied raises a warning.
bool HandleColumnRule(TMessage& message, const std::function<void(int column, bool enabled, bool visible)>& apply);

// Calls `focused` for each control that gets the focus, while grids are themed and as long as this grid exists.
void WatchFocus(TControl& grid, std::function<void(const TControl*)> focused);
