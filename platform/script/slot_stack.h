#pragma once

#include <memory>
#include <vector>

#include "platform/runtime/variant.h"

// The variables of running procedures. They never move in memory, because a called procedure may write to its caller's
// variables.
class SlotStack {
public:
    Variant* Allocate(int count) {
        if (chunks_.empty() || chunks_[top_].used + count > chunks_[top_].size) AddChunk(count);
        Chunk& chunk = chunks_[top_];
        Variant* const slots = chunk.slots.get() + chunk.used;
        chunk.used += count;
        return slots;
    }

    // Releases the slots that were allocated last. Deleting their values may run code, so the slots stay reserved until
    // all are empty.
    void Release(Variant* slots, int count) {
        for (int i = 0; i < count; ++i) slots[i] = Variant();
        chunks_[top_].used -= count;
        if (chunks_[top_].used == 0 && top_ > 0) --top_;
    }

private:
    struct Chunk {
        std::unique_ptr<Variant[]> slots;
        int size = 0;
        int used = 0;
    };

    void AddChunk(int count) {
        if (!chunks_.empty()) ++top_;
        if (top_ < chunks_.size() && chunks_[top_].size >= count) return;
        chunks_.resize(top_);
        const int size = std::max(count, 64 << std::min<size_t>(top_, 6));
        chunks_.push_back({std::make_unique<Variant[]>(size_t(size)), size, 0});
    }

    std::vector<Chunk> chunks_;
    size_t top_ = 0;
};
