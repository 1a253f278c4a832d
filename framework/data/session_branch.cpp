/*
 * Takes the branch code from the session and looks up the rest in TBLSUBELER.
 */
#include "framework/data/session_branch.h"

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/sql_text.h"

SessionBranch SessionBranch::Read() {
    SessionBranch branch;
    if (Session().ZelvarPrg() != npProf) return branch;
    branch.Code = Session().GetValue().toInt();
    TXQuery row(nullptr);
    // If the branch has no row, Code is still set, while BusinessUnit stays -1 and IsHeadOffice
    // stays false.
    if (row.RecSQL(Sql(u"SELECT ISLETME_KODU, MERKEZMI FROM TBLSUBELER WHERE SUBE_KODU = %1", branch.Code))) {
        branch.BusinessUnit = int(row.FieldByName(u"ISLETME_KODU")->AsInteger());
        branch.IsHeadOffice = row.FieldByName(u"MERKEZMI")->AsString() == u"E";
    }
    return branch;
}
