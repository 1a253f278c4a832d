/*
 * Keeps items in a multimap sorted by their integer paths, so that all keys with the same
 * beginning lie side by side. Searches and removals start at the lower bound of a path and go on
 * while BeginsWithPath holds. One key may hold several items, equal ones included.
 */
#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "framework/foundation/messages.h"

// Stores items under keys of a fixed number of integers. A shorter path stands for all keys that begin with it.
template <class Item>
class TMemoryIndex {
public:
    using Path = std::vector<int>;

    explicit TMemoryIndex(size_t keyCount) : keyCount_(keyCount) {}

    int Count() const { return int(items_.size()); }
    void Add(const Path& path, Item item) {
        // Stored keys must have the full length, because BeginsWithPath reads as many integers
        // from a key as the searched path has.
        if (path.size() != keyCount_) RaiseWarning(u"MemoryIndex Add Parametre sayısı uyumsuz!"_s);
        items_.emplace(path, std::move(item));
    }
    bool ContainsKey(const Path& path) const { return BeginsWithPath(items_.lower_bound(path), path); }
    bool TryGetValue(const Path& path, std::vector<Item>& found) const {
        found.clear();
        for (auto at = items_.lower_bound(path); BeginsWithPath(at, path); ++at) found.push_back(at->second);
        return !found.empty();
    }
    bool Remove(const Path& path) {
        const bool found = ContainsKey(path);
        for (auto at = items_.lower_bound(path); BeginsWithPath(at, path);) at = items_.erase(at);
        return found;
    }
    // Removes the item once from each key that begins with `path`.
    bool RemoveItem(const Path& path, const Item& item) {
        const int before = Count();
        for (auto at = items_.lower_bound(path); BeginsWithPath(at, path);) {
            const auto found = at++;
            if (found->second != item) continue;
            // Skips the other items of this key, so that an item stored twice under {1, 2} loses
            // one entry there and one under {1, 3}. The jump comes before the erase, which
            // invalidates `found`.
            at = items_.upper_bound(found->first);
            items_.erase(found);
        }
        return Count() < before;
    }
    void Clear() { items_.clear(); }

private:
    using Items = std::multimap<Path, Item>;

    bool BeginsWithPath(typename Items::const_iterator at, const Path& path) const {
        // An empty path matches every key, so Remove with it empties the index. A path longer than
        // the keys matches nothing.
        return at != items_.end() && path.size() <= keyCount_ &&
               std::equal(path.begin(), path.end(), at->first.begin());
    }

    size_t keyCount_;
    Items items_;
};
