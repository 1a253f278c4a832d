#pragma once

#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/exceptions.h"

// The services that a desktop host offers its modules, such as message boxes. Each host creates one right after its
// QApplication: the desktop program, and each test program.
class DesktopLibrary : public OfferedLibrary {
public:
    DesktopLibrary();
};

// Shows an error or a warning, with its details behind a button. A warning has no such button when the details would
// only name the library.
void ShowErrorBox(const Exception& error);
