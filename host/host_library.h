#pragma once

#include "framework/foundation/desktop_library.h"

// The functions that this desktop offers to the forms of its modules, besides showing their messages.
class HostLibrary : public DesktopLibrary {
public:
    HostLibrary();

private:
    // Stands in for the library of stock and customer cards, which this desktop doesn't have. So their keys do nothing,
    // instead of failing because of a missing file.
    OfferedLibrary cards_{u"Sorvik.DLL"_s};
    OfferedLibrary gridExport_{u"RoviZoze.DLL"_s};
};
