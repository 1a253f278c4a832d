#pragma once

#include "platform/runtime/text.h"

class TMainMenu;
class TMenuItem;
class TObject;

// A program is an item of the module's menu: its name carries the numbers, its click opens the program.

struct ProgramNumbers {
    int module = -1;
    int program = -1;
    bool operator==(const ProgramNumbers&) const = default;
};
// Of SirketBilgiGirisi__301__1; both -1 for any other name.
ProgramNumbers ParseProgramItemName(QStringView name);

bool IsMenuItemUsable(const TMenuItem& item);  // visible and enabled
// The first usable item of the program in menu order, whatever the menus above it look like; null when there is none.
TMenuItem* FindProgramMenuItem(const TMainMenu& menu, int module, int program);

// Fires the event with the object as sender. What goes wrong in it is shown to the user.
void InvokeEventByName(TObject* object, QStringView eventName);
// Opens the program, or tells the user that there is none.
void RunProgramMenuItem(const TMainMenu& menu, int module, int program);
