#pragma once

#include <QScopeGuard>

#include "framework/foundation/library_slots.h"

class TBasisRaporForm;

// The suite's library for templates, saved reports and draft layouts. Ours has the same name but contains only the
// templates. Commands for the rest are shown only if an installed library exports them.
inline const QString ReportLibraryName = u"Dravix.DLL"_s;

// The signature of the exports RaporSakla, RaporOku, TaslakGoster and PrintDraftReport.
using ReportCommandExport = void(DataGlobal, TBasisRaporForm*);
using NumberOfPageExport = int(TBasisRaporForm*);

// Loads the report library and passes its export `name` to `call`. Returns false if the library or the export is
// missing.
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
