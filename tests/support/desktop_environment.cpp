#include <gtest/gtest.h>

#include <optional>

#include "framework/foundation/desktop_library.h"

namespace {

// The code above the platform shows its messages through the desktop's library, so the tests provide that library.
class DesktopEnvironment : public testing::Environment {
    void SetUp() override { library_.emplace(); }
    void TearDown() override { library_.reset(); }

    std::optional<DesktopLibrary> library_;
};

[[maybe_unused]] const auto* const desktop = testing::AddGlobalTestEnvironment(new DesktopEnvironment);

}  // namespace
