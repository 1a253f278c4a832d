#pragma once

#include <atomic>

#include "framework/foundation/library_slots.h"

// Counts the statements that the module sends to its databases while this object exists. With a server, each of them
// would be a round trip.
class CountedStatements {
public:
    CountedStatements();
    ~CountedStatements();
    int Count() const { return *count_; }

private:
    const std::shared_ptr<std::atomic<int>> count_ = std::make_shared<std::atomic<int>>(0);
    std::optional<OfferedLibrary> connections_;
};
