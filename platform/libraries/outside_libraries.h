#pragma once

#include <any>
#include <functional>

#include "platform/runtime/text.h"

// The suite's outside libraries, each loaded by file name and asked for its exports by name. What answers is a shared
// library on disk or an OfferedLibrary of this process. Safe in any thread.

// Names a loaded library: 0 for none, otherwise never below 32, which callers take for a failure.
using LibraryHandle = qint32;

// 0 when there is no such library or it cannot be loaded; `reason` then says why.
LibraryHandle LoadOutsideLibrary(const QString& path, QString* reason = nullptr);
// False when the handle names none. The code itself stays in memory: what the library gave out (a text, an exception
// on its way up) may still live in it.
bool UnloadOutsideLibrary(LibraryHandle library);
QString OutsideLibraryPath(LibraryHandle library);

// Empty when the library has no such export. What the function raises reaches its caller unchanged.
template <class Signature>
std::function<Signature> FindExport(LibraryHandle library, const char* name);

// Stands in for the library file of that name, whatever its folder, and for an earlier stand-in, as long as it lives:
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
    std::any replacedExports_;  // what the earlier one exports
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
