/*
 * Keeps one table for the whole process, which maps handles to loaded libraries and file names to
 * the functions that the process offers itself. Loading looks for an offered library first and
 * searches the disk only if there is none. Finding an export starts from the handle and leads
 * either to an address in a shared library or to a stored function object. One mutex guards the
 * table; it is released while a file is loaded.
 */
#include "platform/libraries/outside_libraries.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QLibrary>
#include <map>
#include <memory>
#include <mutex>

#include "platform/runtime/exceptions.h"
#include "platform/services/folders.h"

namespace {

using Exports = std::map<QByteArray, std::any>;

struct LoadedLibrary {
    // The path as the caller wrote it for an offered library, the path of the file that was found
    // for one from disk.
    QString path;
    std::shared_ptr<QLibrary> file;  // null for an offered library
};

struct Table {
    std::mutex mutex;
    // Only ever counts up, so the handle of an unloaded library isn't soon given to another one.
    LibraryHandle next = 0x10000;
    std::map<LibraryHandle, LoadedLibrary> loaded;
    std::map<QString, Exports> offered;  // by file name in upper case
};
Table& Libraries() {
    static Table* table = new Table;  // never deleted: libraries are still unloaded while the process ends
    return *table;
}

// Drops the folder, so "C:\Ortak64\plumodll.dll" and "PlumoDLL.DLL" have the same key.
QString KeyOf(const QString& path) { return UpperAscii(QFileInfo(NativePath(path)).fileName()); }

// Ignores the case of the name, since the suite doesn't always write it alike. A name without a folder means the
// program's own folder.
QString FindFileOnDisk(const QString& path) {
    // QFileInfo ignores the given folder when the path is absolute.
    const QFileInfo file(QDir(QCoreApplication::applicationDirPath()), NativePath(path));
    for (const QString& name : file.dir().entryList(QDir::Files))
        if (SameName(name, file.fileName())) return file.dir().filePath(name);
    return {};
}

std::shared_ptr<QLibrary> LoadFile(const QString& path, QString* reason) {
    const QString file = FindFileOnDisk(path);
    if (file.isEmpty()) {
        if (reason) *reason = u"Dosya bulunamadı: "_s + path;
        return nullptr;
    }
    auto library = std::make_shared<QLibrary>(file);
    // Must be set before load() to take effect for this library.
    library->setLoadHints(QLibrary::PreventUnloadHint);
    if (library->load()) return library;
    if (reason) *reason = library->errorString();
    return nullptr;
}

}  // namespace

LibraryHandle LoadOutsideLibrary(const QString& path, QString* reason) {
    Table& table = Libraries();
    LoadedLibrary library{path, nullptr};
    std::unique_lock lock(table.mutex);
    if (!table.offered.contains(KeyOf(path))) {
        // The mutex isn't recursive, so a nested call in this thread would otherwise wait for
        // itself.
        lock.unlock();  // a library may load others while it starts
        library.file = LoadFile(path, reason);
        if (!library.file) return 0;
        library.path = library.file->fileName();
        lock.lock();
    }
    // The handle is taken after loading and under the lock, so libraries loaded meanwhile have
    // their own numbers.
    table.loaded.emplace(table.next, std::move(library));
    return table.next++;
}

bool UnloadOutsideLibrary(LibraryHandle library) {
    const std::lock_guard lock(Libraries().mutex);
    return Libraries().loaded.erase(library) > 0;
}

QString OutsideLibraryPath(LibraryHandle library) {
    const std::lock_guard lock(Libraries().mutex);
    const auto found = Libraries().loaded.find(library);
    return found == Libraries().loaded.end() ? QString() : found->second.path;
}

// Offered exports are looked up at each call and not when the library is loaded. A function added
// later is therefore found through an older handle, and none is found once the OfferedLibrary is
// gone.
FoundExport FindAnyExport(LibraryHandle library, const char* name) {
    Table& table = Libraries();
    const std::lock_guard lock(table.mutex);
    const auto loaded = table.loaded.find(library);
    if (loaded == table.loaded.end()) return {};
    if (loaded->second.file) return {loaded->second.file->resolve(name), {}};
    const auto offered = table.offered.find(KeyOf(loaded->second.path));
    if (offered == table.offered.end()) return {};
    const auto function = offered->second.find(name);
    // The function is returned as a copy, so the caller can use it after the lock is released.
    return {nullptr, function == offered->second.end() ? std::any() : function->second};
}

// Takes the mutex through OutsideLibraryPath, so it must not be called while the lock is held.
void RaiseWrongSignature(LibraryHandle library, const char* name) {
    throw EOSError(u"%1 of %2 takes other arguments"_s.arg(QLatin1StringView(name), OutsideLibraryPath(library)));
}

OfferedLibrary::OfferedLibrary(QString fileName) : fileName_(KeyOf(fileName)) {
    const std::lock_guard lock(Libraries().mutex);
    const auto [library, isNew] = Libraries().offered.try_emplace(fileName_);
    // Leaves an empty map for the new object, so exports of the earlier one don't show through.
    if (!isNew) replacedExports_ = std::exchange(library->second, {});
}

// Puts back what the constructor found, so objects of the same name must end in the reverse order
// of their creation.
OfferedLibrary::~OfferedLibrary() {
    const std::lock_guard lock(Libraries().mutex);
    // Tells an earlier library without exports, which holds an empty map, from no earlier library
    // at all.
    if (replacedExports_.has_value())
        Libraries().offered[fileName_] = std::any_cast<Exports>(std::move(replacedExports_));
    else
        Libraries().offered.erase(fileName_);
}

void OfferedLibrary::Add(const char* name, std::any function) {
    const std::lock_guard lock(Libraries().mutex);
    Libraries().offered[fileName_].insert_or_assign(name, std::move(function));
}
