#pragma once

#include "platform/libraries/outside_libraries.h"

// The help and host library of a desktop. Whoever is the host makes one: the desktop program, and each test program.
class DesktopLibrary : public OfferedLibrary {
public:
    DesktopLibrary();
};
