#pragma once

#include "platform/runtime/text.h"

class TMenuItem;

// What a menu item stands for, according to its name: WORD__301 is a module, WORD__301__24 is one of its programs.
// Reports that users made, S3RRAPOR…, count as plain items.
enum MenuItemKind { PlainItem = 0, ModuleItem = 1, ProgramItem = 2 };
MenuItemKind GetMenuItemKind(QStringView name);
// Read a number from an item's name. Raise EConvertError if the name has no number there.
int GetMenuItemModul(QStringView name);
int GetMenuItemProgram(QStringView name);

// Enables an item and the items below it if the user may open them. In the menu of operations, the right to view a
// program is not enough.
void ApplyMenuItemRights(TMenuItem& item);
