// Makes this library the one whose file name and version the suite reports.

#include "framework/foundation/versions.h"

FILE_VERSION("9.0.47.2");

namespace {
const bool isRegistered = (SetOwnLibrary(fileVersion), true);
}
