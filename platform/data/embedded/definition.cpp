#include "platform/data/embedded/definition.h"

#include <map>
#include <mutex>

namespace {

struct Registry {
    std::mutex mutex;
    std::map<QString, DatabaseDefinition> definitions;  // by lower-case name; entries never move
};
Registry& Definitions() {
    static Registry registry;
    return registry;
}

}  // namespace

void RegisterDatabaseDefinition(DatabaseDefinition definition) {
    const std::lock_guard lock(Definitions().mutex);
    const QString name = LowerAscii(definition.name);
    Definitions().definitions.insert_or_assign(name, std::move(definition));
}

const DatabaseDefinition* FindDatabaseDefinition(QStringView name) {
    const std::lock_guard lock(Definitions().mutex);
    const auto found = Definitions().definitions.find(LowerAscii(name.toString()));
    return found == Definitions().definitions.end() ? nullptr : &found->second;
}
