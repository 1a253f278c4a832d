/*
 * Runs one exported function of ZelChart.DLL per call. The overloads differ in the export they
 * name and the object they pass; CallCharts loads the library, finds the export, calls it with the
 * shared data added as last argument and unloads it.
 */
#include "framework/grids/chart_dll_caller.h"

#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/str_grid.h"

namespace {

template <class... Arguments>
bool CallCharts(const char* exportName, Arguments... arguments) {
    // Restores the cursor on every way out, exceptions included.
    struct WaitCursor {
        WaitCursor() { SetScreenCursor(TControl::crHourGlass); }
        ~WaitCursor() { SetScreenCursor(TControl::crDefault); }
    } cursor;
    constexpr LibraryHandle lastFailure = 31;
    const LibraryHandle library = LoadDll(CommonLibraryPath(u"ZelChart.DLL"_s));
    if (library <= lastFailure) RaiseWarning(u"ZelChart.dll "_s + GetIdText(-2570));
    // Created only after the handle was accepted, so a failed load is not freed.
    struct Loaded {
        LibraryHandle library;
        ~Loaded() { FreeModuleDll(library); }
    } loaded{library};
    // The signature is built from the argument types and cannot be checked against the library.
    const auto function = FindExport<bool(Arguments..., DataGlobal)>(library, exportName);
    if (!function) throw Exception(u"ZelChart.DLL:  %1 %2"_s.arg(QLatin1StringView(exportName), GetIdText(-2493)));
    return CallLibrary(library, [&] { return function(arguments..., GetDataGlobal()); });
}

}  // namespace

bool ChartDLLCaller::LoadChartFunction() { return CallCharts("PrepChartByClipboard"); }
bool ChartDLLCaller::LoadChartFunction(TObject* RaporBook) { return CallCharts("PrepChartByReport", RaporBook); }
bool ChartDLLCaller::LoadChartFunction(TStrGrid* Grid) {
    // Without the cast the signature would be deduced with TStrGrid* instead of TObject*.
    return CallCharts("PrepChartByGrid", static_cast<TObject*>(Grid));
}
