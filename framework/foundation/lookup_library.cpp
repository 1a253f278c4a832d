// The decimals part of the suite's look-up library: every program shows its numbers in the usual way.

#include <optional>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/session_types.h"

namespace {

const struct LookupLibrary : OfferedLibrary {
    LookupLibrary() : OfferedLibrary(u"ZorpDB.DLL"_s) {
        Export<std::optional<TZDSVal>(DataGlobal, int, int, int)>("GetZDSVal", [](auto...) { return UsualDecimals; });
        Export<int(DataGlobal, int, int, int)>("GetZDSOndalikTipi", [](auto...) { return 0; });
    }
} library;

}  // namespace
