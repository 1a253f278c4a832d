#pragma once

#include <QScopeGuard>

#include "framework/foundation/library_slots.h"

class TBasisRaporForm;

// The suite's library for what users keep of their reports. Ours answers to its name, with the templates alone: the
// commands for the rest show only where a library has their exports.
inline const QString ReportLibraryName = u"Dravix.DLL"_s;

// Of RaporSakla, RaporOku, TaslakGoster and PrintDraftReport.
using ReportCommandExport = void(DataGlobal, TBasisRaporForm*);
using NumberOfPageExport = int(TBasisRaporForm*);

// False, and nothing happens, without the library or its export.
template <class Signature>
bool WithReportExport(const char* name, const std::function<void(const std::function<Signature>&)>& call) {
    const LibraryHandle library = LoadDll(CommonLibraryPath(ReportLibraryName));
    if (!library) return false;
    const auto unload = qScopeGuard([library] { FreeModuleDll(library); });
    const auto entry = FindExport<Signature>(library, name);
    if (entry) CallLibrary(library, [&] { call(entry); });
    return entry != nullptr;
}

bool HasReportCommand(const char* name);
bool RunReportCommand(const char* name, TBasisRaporForm& report);
