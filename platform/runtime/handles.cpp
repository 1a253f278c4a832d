/*
 * Hands out numbers for objects and finds the objects again through two maps that mirror each
 * other. One mutex guards both maps and the counter, so they change together. The maps hold plain
 * pointers and own nothing.
 */
#include "platform/runtime/handles.h"

#include <mutex>
#include <unordered_map>

#include "platform/runtime/object.h"

namespace {

// Low numbers stay unused, because callers treat a handle below 32 as a failure.
constexpr qint32 FirstHandle = 0x10000;

struct Table {
    std::mutex mutex;
    qint32 next = FirstHandle;
    std::unordered_map<const TObject*, qint32> handles;
    std::unordered_map<qint32, TObject*> objects;
};
Table& Handles() {
    static Table* table = new Table;  // never deleted, so it outlives every object
    return *table;
}

}  // namespace

qint32 HandleOf(TObject* object) {
    if (!object) return 0;
    Table& table = Handles();
    const std::lock_guard lock(table.mutex);
    // try_emplace leaves an existing entry alone, so `next` moves on only for a new object.
    const auto [entry, isNew] = table.handles.try_emplace(object, table.next);
    if (isNew) {
        table.objects.emplace(table.next++, object);
        object->hasHandle_ = true;
    }
    return entry->second;
}

TObject* ObjectOf(qint32 handle) {
    Table& table = Handles();
    const std::lock_guard lock(table.mutex);
    const auto found = table.objects.find(handle);
    return found == table.objects.end() ? nullptr : found->second;
}

// Must run before the object's memory is reused, or a new object at that address would inherit the
// old handle.
void ForgetHandle(TObject* object) {
    Table& table = Handles();
    const std::lock_guard lock(table.mutex);
    const auto found = table.handles.find(object);
    if (found == table.handles.end()) return;
    table.objects.erase(found->second);
    table.handles.erase(found);
}
