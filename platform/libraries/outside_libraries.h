#pragma once

#include <any>
#include <functional>

#include "platform/runtime/text.h"

// Loads the suite's other libraries by file name, and finds their exported functions by name. Such a library is a
// shared library on disk or an OfferedLibrary of this process. Safe in any thread.

// Identifies a loaded library; 0 means none. Other handles are never below 32, since callers take such numbers for a
// failure.
using LibraryHandle = qint32;

// Returns 0 when the library doesn't exist or cannot be loaded; `reason` then says why.
LibraryHandle LoadOutsideLibrary(const QString& path, QString* reason = nullptr);
// Returns false when no library has this handle. The library's code stays in memory, since a text or an exception that
// came from it may still need it.
bool UnloadOutsideLibrary(LibraryHandle library);
QString OutsideLibraryPath(LibraryHandle library);

// Returns an empty function when the library has no such export. An exception of the exported function reaches the
// caller unchanged.
template <class Signature>
std::function<Signature> FindExport(LibraryHandle library, const char* name);

// A library whose functions this process provides itself. While the object exists, it replaces the library file of that
// name in any folder, and an earlier OfferedLibrary of that name.
//   OfferedLibrary help(u"PlumoDLL.DLL"_s);
//   help.Export<int(QString)>("ShowZelMesaj", [](QString text) { return 6; });
class OfferedLibrary {
public:
    explicit OfferedLibrary(QString fileName);
    ~OfferedLibrary();
    OfferedLibrary(const OfferedLibrary&) = delete;
    OfferedLibrary& operator=(const OfferedLibrary&) = delete;

    template <class Signature>
    void Export(const char* name, std::function<Signature> function) {
        Add(name, std::move(function));
    }

private:
    void Add(const char* name, std::any function);

    QString fileName_;
    std::any replacedExports_;  // the exports of the earlier OfferedLibrary
};

struct FoundExport {
    void (*address)() = nullptr;
    std::any offered;
};
FoundExport FindAnyExport(LibraryHandle library, const char* name);
[[noreturn]] void RaiseWrongSignature(LibraryHandle library, const char* name);

template <class Signature>
std::function<Signature> FindExport(LibraryHandle library, const char* name) {
    const FoundExport found = FindAnyExport(library, name);
    if (found.address) return reinterpret_cast<Signature*>(found.address);
    if (!found.offered.has_value()) return {};
    if (const auto* function = std::any_cast<std::function<Signature>>(&found.offered)) return *function;
    RaiseWrongSignature(library, name);
}
