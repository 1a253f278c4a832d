// This library is the module: its file and version are those that the suite speaks of.

#include "framework/foundation/versions.h"

FILE_VERSION("9.0.47.2");

namespace {
const bool isRegistered = (SetOwnLibrary(fileVersion), true);
}
