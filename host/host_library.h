#pragma once

#include "framework/foundation/desktop_library.h"

// What this desktop does for the forms of its modules, beside showing their messages.
class HostLibrary : public DesktopLibrary {
public:
    HostLibrary();
};
