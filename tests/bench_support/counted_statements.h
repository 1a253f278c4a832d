#pragma once

#include <atomic>

#include "framework/foundation/library_slots.h"

// While one exists, counts what the module sends to its databases. To a server, each statement is a way there and back.
class CountedStatements {
public:
    CountedStatements();
    ~CountedStatements();
    int Count() const { return *count_; }

private:
    const std::shared_ptr<std::atomic<int>> count_ = std::make_shared<std::atomic<int>>(0);
    std::optional<OfferedLibrary> connections_;
};
