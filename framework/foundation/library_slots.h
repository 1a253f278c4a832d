#pragma once

#include <memory>

#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/exceptions.h"

class IDataGlobal;

// The outside libraries that all parts share. Each has a slot, is loaded on first use and stays. Where an export
// takes the caller's session, it takes it as DataGlobal.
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

// Raises a warning when the library cannot be loaded; the next call tries again.
LibraryHandle LibraryInSlot(int slot, const QString& path);
// An export of the slot's library; empty when it has none of that name.
template <class Signature>
std::function<Signature> GetDllProc(int slot, const QString& path, const char* exportName) {
    return FindExport<Signature>(LibraryInSlot(slot, path), exportName);
}
// What the slot holds now.
LibraryHandle LoadedLibraryInSlot(int slot);

// The path of a library in the installation's common folder.
QString CommonLibraryPath(const QString& fileName);

// 0 when it fails.
inline LibraryHandle LoadDll(const QString& path) { return LoadOutsideLibrary(path); }
// Lets the library know the session and unloads it, unless it is still needed.
bool FreeModuleDll(LibraryHandle library);
void FreeGeneralDll(int slot);
void FreeAllGeneralDlls();
bool FreeLanguageDlls();

// An error that came out of an outside library goes on with the library's name. Warnings stay warnings, and a silent
// abort stays silent.
[[noreturn]] void RaiseDllError(const Exception& error, LibraryHandle library);

// Runs a call into an outside library, whose errors then bear its name.
template <class Call>
auto CallLibrary(LibraryHandle library, Call call) {
    try {
        return call();
    } catch (const Exception& error) {
        RaiseDllError(error, library);
    }
}

// Asks the message-text library; the text is left as it is when the library does not answer. Gives the language
// library that it loaded for the module.
LibraryHandle GetMessageFromDll(int moduleNo, int language, int textNo, QString& text);
using GetMessageExport = void(int modulePosition, int language, int textNo, QString& text, DataGlobal session,
                              LibraryHandle& languageLibrary);

void SetRightToLeftMode();

// What a module's library offers its host.
extern "C" {
void SetCurrentGenelDLL(quint8 slot);  // the slot in which the library itself is asked for
bool IsZelvarAppRTL();
double GetCallerIndetifier();
}
// The number by which a host recognises its caller.
inline double GetCallerIdentifierValue(quintptr module) { return double(quint32(module)); }
