/*
 * Tests for and runs commands of the report library, which is loaded anew for each call.
 */
#include "framework/reports/report_library.h"

#include "framework/foundation/thread_session.h"

bool HasReportCommand(const char* name) {
    // The empty callback means that the command is looked up but not run.
    return WithReportExport<ReportCommandExport>(name, [](const auto&) {});
}

bool RunReportCommand(const char* name, TBasisRaporForm& report) {
    return WithReportExport<ReportCommandExport>(name, [&](const auto& run) { run(GetDataGlobal(), &report); });
}
