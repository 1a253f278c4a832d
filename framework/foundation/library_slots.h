#pragma once

#include <memory>

#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/exceptions.h"

class IDataGlobal;

// Libraries from outside this program that all its parts share. Each has a slot, is loaded on first use and stays
// loaded. An exported function that needs the caller's session gets it as a DataGlobal.
using DataGlobal = std::shared_ptr<IDataGlobal>;

enum LibrarySlot {
    TextLibrarySlot = 0,
    HostLibrarySlot = 2,
    LookupLibrarySlot = 3,
    CardLibrarySlot = 5,
    ConnectionLibrarySlot = 8,
    ScriptLibrarySlot = 9,
    CodeLibrarySlot = 18,
    LibrarySlotCount = 20,
};

// Returns the library of a slot and loads it if needed. Raises a warning when it can't be loaded; the next call tries
// again.
LibraryHandle LibraryInSlot(int slot, const QString& path);
// Returns an exported function of the slot's library, or an empty one when the library has none of that name.
template <class Signature>
std::function<Signature> GetDllProc(int slot, const QString& path, const char* exportName) {
    return FindExport<Signature>(LibraryInSlot(slot, path), exportName);
}
// Returns the slot's library without loading it, or 0.
LibraryHandle LoadedLibraryInSlot(int slot);

// Returns the path of a library in the installation's common folder.
QString CommonLibraryPath(const QString& fileName);

// Returns 0 when the library can't be loaded.
inline LibraryHandle LoadDll(const QString& path) { return LoadOutsideLibrary(path); }
// Passes the session to the library and unloads it, unless the library says that it is still needed.
bool FreeModuleDll(LibraryHandle library);
void FreeGeneralDll(int slot);
void FreeAllGeneralDlls();
bool FreeLanguageDlls();

// Raises an error of an outside library again, with the library's name added. A warning stays a warning, and EAbort
// stays as it is.
[[noreturn]] void RaiseDllError(const Exception& error, LibraryHandle library);

// Runs a call into an outside library. An error that it raises gets the library's name.
template <class Call>
auto CallLibrary(LibraryHandle library, Call call) {
    try {
        return call();
    } catch (const Exception& error) {
        RaiseDllError(error, library);
    }
}

// Reads a text from the message-text library. `text` stays unchanged when that library lacks the function. Returns the
// language library that it loaded for the module.
LibraryHandle GetMessageFromDll(int moduleNo, int language, int textNo, QString& text);
using GetMessageExport = void(int modulePosition, int language, int textNo, QString& text, DataGlobal session,
                              LibraryHandle& languageLibrary);

void SetRightToLeftMode();

// Functions that a module's library exports for its host.
extern "C" {
void SetCurrentGenelDLL(quint8 slot);  // the slot that stands for this library itself
bool IsZelvarAppRTL();
double GetCallerIndetifier();
}
// The number by which a host recognises its caller.
inline double GetCallerIdentifierValue(quintptr module) { return double(quint32(module)); }
