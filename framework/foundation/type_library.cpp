#include "framework/foundation/type_library.h"

#include <QFile>
#include <algorithm>
#include <mutex>
#include <vector>

#include "platform/runtime/exceptions.h"

namespace {

constexpr QStringView RegisteredVersion = u"5.0";

struct Registry {
    std::mutex mutex;
    std::vector<TypeLibrary> libraries;
};
Registry& Libraries() {
    static Registry registry;
    return registry;
}

}  // namespace

TypeLibrary TypeLibrary::Load(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(file.errorString());
    const QStringList lines = QString::fromUtf8(file.readAll()).split(u'\n', Qt::SkipEmptyParts);
    const QStringList heading = lines.isEmpty() ? QStringList() : lines.first().simplified().split(u' ');
    if (heading.size() != 2) throw EStreamError(u"Error loading type library/DLL"_s);
    TypeLibrary library{heading[0], heading[1], {}};
    for (const QString& line : lines.sliced(1)) library.interfaces.append(line.trimmed());
    return library;
}

TypeLibrary TypeLibrary::FindRegistered(QStringView id, QStringView version) {
    const std::lock_guard lock(Libraries().mutex);
    for (const TypeLibrary& library : Libraries().libraries)
        if (SameName(library.id, id) && library.version == version) return library;
    throw EOSError(u"Library not registered"_s);
}

TypeLibraryEntry::TypeLibraryEntry(QStringView libraryId, QStringView interfaceId) {
    const std::lock_guard lock(Libraries().mutex);
    auto& all = Libraries().libraries;
    auto library =
        std::find_if(all.begin(), all.end(), [&](const auto& known) { return SameName(known.id, libraryId); });
    if (library == all.end()) library = all.insert(library, {libraryId.toString(), RegisteredVersion.toString(), {}});
    library->interfaces.append(interfaceId.toString());
}
