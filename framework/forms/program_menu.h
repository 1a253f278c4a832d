#pragma once

#include "platform/runtime/text.h"

class TMainMenu;
class TMenuItem;
class TObject;

// Each program is an item of the module's menu. The name of the item contains the numbers of module and program. A
// click on the item opens the program.

struct ProgramNumbers {
    int module = -1;
    int program = -1;
    bool operator==(const ProgramNumbers&) const = default;
};
// Reads the numbers from a name such as SirketBilgiGirisi__301__1. Both are -1 for any other name.
ProgramNumbers ParseProgramItemName(QStringView name);

bool IsMenuItemUsable(const TMenuItem& item);  // visible and enabled
// Finds the first usable item of a program in menu order, even if the menus above it are hidden or disabled. Returns
// null if there is none.
TMenuItem* FindProgramMenuItem(const TMainMenu& menu, int module, int program);

// Fires an event with the object as its sender. An error in the event is shown to the user.
void InvokeEventByName(TObject* object, QStringView eventName);
// Opens the program, or tells the user that there is none.
void RunProgramMenuItem(const TMainMenu& menu, int module, int program);
