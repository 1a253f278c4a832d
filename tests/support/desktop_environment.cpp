#include <gtest/gtest.h>

#include <optional>

#include "framework/foundation/desktop_library.h"

namespace {

// The floors above the platform show their messages through the desktop's library.
class DesktopEnvironment : public testing::Environment {
    void SetUp() override { library_.emplace(); }
    void TearDown() override { library_.reset(); }

    std::optional<DesktopLibrary> library_;
};

[[maybe_unused]] const auto* const desktop = testing::AddGlobalTestEnvironment(new DesktopEnvironment);

}  // namespace
