/*
 * Tells whether printing is logged and adds a row to DZNBASIMLOG that joins the data of a print
 * with those of the session.
 */
#include "framework/reports/print_log.h"

#include <QFileInfo>

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/services/parameter_cache.h"
#include "platform/runtime/clock.h"

// The log counts as off if the parameters or the field are absent, or if the value doesn't begin
// with a capital E.
bool IsPrintLogOn() {
    const TXQuery* parameters = OpenCachedParamQuery(PRM_LOG);
    const TField* field = parameters ? parameters->FindField(u"BASIMLOG") : nullptr;
    return field && field->AsString().startsWith(u'E');
}

// Doesn't look at the switch itself, so callers must ask IsPrintLogOn.
void WriteBasimLog(const PrintLogEntry& entry) {
    const TBasisClass& session = Session();
    // Columns and values must keep the same order: %1 names the column for %2, and MODULNO takes
    // %3.
    ExecuteSql(Sql(
        u"INSERT INTO DZNBASIMLOG (%1,MODULNO, PROGRAMNO, KULLANICINO, ISTEMCIADI, YAZICIADI, UYGULAMAADI, DIZAYNTIPI, "
        "DIZAYNNO, ANAHTAR, KAYITYAPANKUL, KAYITTARIHI, HATA,SAYFA_SAYISI,NUSHA_SAYISI) "
        "Values (%2, %3, %4, %5, %6, %7, %8, %9, %10, %11, %12, %13, %14, %15, %16)",
        Raw{session.TblWhrFN()}, Raw{session.GetValueState()}, session.Zelvar_Modul(), session.Zelvar_Program(),
        session.Zelvar_User(), session.ClientName(), entry.printer, QFileInfo(GetLibraryFileName()).fileName(),
        entry.designKind, entry.designNo, entry.key, session.Zelvar_User_Name(), SqlDate{Now(), true}, entry.error,
        entry.pages, entry.copies));
}
