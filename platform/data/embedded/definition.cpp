/*
 * Keeps the registered database definitions and finds them by name in lower case. Both functions
 * take the same mutex, and a pointer from FindDatabaseDefinition stays valid after it, because
 * definitions are never removed.
 */
#include "platform/data/embedded/definition.h"

#include <deque>
#include <map>
#include <mutex>

namespace {

struct Registry {
    std::mutex mutex;
    // A deque doesn't move its elements when it grows at the end, so the pointers in `byName` stay
    // valid.
    std::deque<DatabaseDefinition> all;                   // also replaced definitions, which open connections still use
    std::map<QString, const DatabaseDefinition*> byName;  // names are in lower case
};
Registry& Definitions() {
    static Registry registry;
    return registry;
}

}  // namespace

void RegisterDatabaseDefinition(DatabaseDefinition definition) {
    const std::lock_guard lock(Definitions().mutex);
    const QString name = LowerAscii(definition.name);
    Definitions().byName[name] = &Definitions().all.emplace_back(std::move(definition));
}

const DatabaseDefinition* FindDatabaseDefinition(QStringView name) {
    const std::lock_guard lock(Definitions().mutex);
    const auto found = Definitions().byName.find(LowerAscii(name.toString()));
    return found == Definitions().byName.end() ? nullptr : found->second;
}
