#pragma once

#include "platform/controls/menu.h"

// Helpers for the pop-up menus of the framework's grids.

// The common text with this number, or `withoutSession` when there is no session.
QString GridMenuText(int textNo, const QString& withoutSession);
TMenuItem* AddGridMenuItem(TMenuItem& parent, const QString& name, const QString& caption, int tag,
                           TNotifyEvent onClick);

// Appends the item after a separator and returns true. If the menu already has an item with this caption, nothing is
// appended: an item of the form stays, but that of another grid is replaced, so a shared menu acts on the grid that
// opens it.
bool AppendToMenu(TPopupMenu& menu, TMenuItem* item);
