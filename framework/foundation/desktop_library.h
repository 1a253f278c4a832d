#pragma once

#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/exceptions.h"

// The help and host library of a desktop. Whoever is the host makes one right after its QApplication: the desktop
// program, and each test program.
class DesktopLibrary : public OfferedLibrary {
public:
    DesktopLibrary();
};

// What went wrong, with its details behind a button. A warning is shown as one, and has none when they would only name
// the library.
void ShowErrorBox(const Exception& error);
