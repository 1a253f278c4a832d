#include "framework/foundation/library_slots.h"

#include <dlfcn.h>

#include <QCoreApplication>
#include <QGuiApplication>
#include <array>
#include <atomic>
#include <mutex>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/module_numbers.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"

namespace {

constexpr quint8 DefaultOwnSlot = 17;
constexpr int PermanentSlot = 19;

struct Slots {
    std::recursive_mutex mutex;  // recursive, because reading one text may need another text
    std::array<std::atomic<LibraryHandle>, LibrarySlotCount> generalLibraries{};
    std::array<LibraryHandle, ModuleCount> languageLibraries{};
    std::atomic<quint8> ownSlot = DefaultOwnSlot;
};
Slots& Libraries() {
    static Slots* slots = new Slots;  // never deleted, because libraries are still used while the program ends
    return *slots;
}

std::atomic<LibraryHandle>& Slot(int slot) {
    if (slot < 0 || slot >= LibrarySlotCount) throw EListError(u"List index out of bounds (%1)"_s.arg(slot));
    return Libraries().generalLibraries[size_t(slot)];
}

LibraryHandle OwnLibrary() {
    static const LibraryHandle own = LoadOutsideLibrary(GetLibraryFileName());
    return own;
}

void FreeSlot(int slot) {
    std::atomic<LibraryHandle>& library = Slot(slot);
    if (!library) return;
    WriteDebugInfo(u"GenelDLL"_s, u"Kapaniyor.."_s + OutsideLibraryPath(library));
    const bool unloaded = FreeModuleDll(library);
    if (unloaded) library = 0;
    WriteDebugInfo(u"GenelDLL "_s + QString::number(slot), u"Kapandi "_s + QString::number(int(unloaded)));
}

void PrepareLibraries() {
    // When the host is set to right-to-left, this module follows before it shows anything.
    const auto isHostRTL = reinterpret_cast<bool (*)()>(dlsym(RTLD_DEFAULT, "IsZelvarAppRTL"));
    if (isHostRTL && isHostRTL()) SetRightToLeftMode();
    qAddPostRoutine([] {
        FreeLanguageDlls();
        FreeAllGeneralDlls();
        WriteDebugInfo(u"Zelvar.Core.DllHandle"_s, u"Finally-sonu"_s);
    });
}
Q_COREAPP_STARTUP_FUNCTION(PrepareLibraries)

}  // namespace

LibraryHandle LibraryInSlot(int slot, const QString& path) {
    if (slot == Libraries().ownSlot) return OwnLibrary();
    std::atomic<LibraryHandle>& library = Slot(slot);
    if (const LibraryHandle loaded = library) return loaded;
    const std::lock_guard lock(Libraries().mutex);
    if (!library) library = LoadDll(path);
    if (!library) RaiseWarning(path + u" dosyası okunamadı "_s);
    return library;
}

QString CommonLibraryPath(const QString& fileName) {
    return ThreadSession ? ThreadSession->OrtakProgDir() + fileName : fileName;
}

LibraryHandle LoadedLibraryInSlot(int slot) { return Slot(slot); }

bool FreeModuleDll(LibraryHandle library) {
    if (const auto setSession = FindExport<void(DataGlobal)>(library, "SeIDataGlobal")) setSession(GetDataGlobal());
    const auto canUnload = FindExport<bool()>(library, "ZelvarDLLCanUnLoad");
    return (!canUnload || canUnload()) && UnloadOutsideLibrary(library);
}

void FreeGeneralDll(int slot) {
    const std::lock_guard lock(Libraries().mutex);
    FreeSlot(slot);
}

void FreeAllGeneralDlls() {
    const std::lock_guard lock(Libraries().mutex);
    for (int slot = 0; slot < LibrarySlotCount; ++slot)
        if (slot != PermanentSlot) FreeSlot(slot);
}

bool FreeLanguageDlls() {
    bool allFreed = true;
    for (size_t i = 0; i < ModuleCount; ++i) {
        LibraryHandle& library = Libraries().languageLibraries[i];
        if (!library) continue;
        if (FreeModuleDll(library))
            library = 0;
        else
            allFreed = false;
        WriteDebugInfo(u"DilDLL "_s + QString::number(i), u"Kapandi "_s + QString::number(int(allFreed)));
    }
    return allFreed;
}

void RaiseDllError(const Exception& error, LibraryHandle library) {
    if (error.ClassName() == u"EAbort") Abort();
    const QString text = error.Message() + u"\r\nDLLName="_s + OutsideLibraryPath(library);
    if (error.ClassName() == u"EZelvarWarning") RaiseWarning(text);
    throw Exception(text, library);
}

LibraryHandle GetMessageFromDll(int moduleNo, int language, int textNo, QString& text) {
    const LibraryHandle library = LibraryInSlot(TextLibrarySlot, CommonLibraryPath(u"Kandrel.DLL"_s));
    const auto getMessage = FindExport<GetMessageExport>(library, "GetMessage");
    if (!getMessage) return 0;
    const std::lock_guard lock(Libraries().mutex);
    const int position = GetModulIndex(moduleNo);
    LibraryHandle& languageLibrary = Libraries().languageLibraries[size_t(position)];
    CallLibrary(library, [&] { getMessage(position, language, textNo, text, GetDataGlobal(), languageLibrary); });
    return languageLibrary;
}

void SetRightToLeftMode() { QGuiApplication::setLayoutDirection(Qt::RightToLeft); }

void SetCurrentGenelDLL(quint8 slot) { Libraries().ownSlot = slot; }
bool IsZelvarAppRTL() { return QGuiApplication::layoutDirection() == Qt::RightToLeft; }
double GetCallerIndetifier() { return GetCallerIdentifierValue(quintptr(dlopen(nullptr, RTLD_NOW))); }
