#pragma once

#include "framework/foundation/desktop_library.h"

// What this desktop does for the forms of its modules, beside showing their messages.
class HostLibrary : public DesktopLibrary {
public:
    HostLibrary();

private:
    // Of stock and customer cards, which this desktop has none of: their keys do nothing instead of missing a file.
    OfferedLibrary cards_{u"Sorvik.DLL"_s};
    OfferedLibrary gridExport_{u"RoviZoze.DLL"_s};
};
