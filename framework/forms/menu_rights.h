#pragma once

#include "platform/runtime/text.h"

class TMenuItem;

// What a menu item stands for, as its name says: WORD__301 a module, WORD__301__24 one of its programs. Reports that
// users made, S3RRAPOR…, count as plain items.
enum MenuItemKind { PlainItem = 0, ModuleItem = 1, ProgramItem = 2 };
MenuItemKind GetMenuItemKind(QStringView name);
// Raise EConvertError when the name has something else in the place of the number.
int GetMenuItemModul(QStringView name);
int GetMenuItemProgram(QStringView name);

// Enables what the user may open, below this item and the item itself. In the menu of operations the right to look
// is not enough.
void ApplyMenuItemRights(TMenuItem& item);
