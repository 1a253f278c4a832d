#pragma once

#include "platform/controls/menu.h"

// The pieces of the menus that all grids of the framework offer.

// A text of the common set; without a session the one given.
QString GridMenuText(int textNo, const QString& withoutSession);
TMenuItem* AddGridMenuItem(TMenuItem& parent, const QString& name, const QString& caption, int tag,
                           TNotifyEvent onClick);

// Behind a line at the end of the menu. False when the menu has an item of that caption: the form's own one stays
// alone, while that of another grid makes way, so that a menu which grids share serves the one that it opens for.
bool AppendToMenu(TPopupMenu& menu, TMenuItem* item);
