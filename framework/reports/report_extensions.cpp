/*
 * Defines the pointers to the optional report features, null until a feature sets them, and reads
 * how many results are kept.
 */
#include "framework/reports/report_extensions.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/services/parameter_cache.h"

IReportTemplates* ReportTemplates = nullptr;
ISavedResults* SavedResults = nullptr;
IUserColumns* UserColumns = nullptr;

int KeptResultCount() {
    if (!SavedResults || Session().ZelvarPrg() != npProf) return -1;
    const TXQuery* parameters = OpenCachedParamQuery(PRM_GENEL);
    // Missing parameters count as switched off; a stored 0 is returned as it is.
    if (!parameters || parameters->FieldByName(u"RAPORSONUCLARI")->AsString() != u"E") return -1;
    return int(parameters->FieldByName(u"RAPORSAYISI")->AsInteger());
}
