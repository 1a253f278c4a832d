/*
 * Tells whether the session works with projects and lets the user pick one from the accounting
 * database.
 */
#include "module/inputs/attendance/projects.h"

#include "module/common/account_codes.h"
#include "module/common/payroll_session.h"
#include "module/inputs/input_windows.h"
#include "module/shell/payroll_lookups.h"

bool UsesProjects() { return Session().Proje_Uygulamasi() == u'E'; }

QString PickProject() {
    const std::optional<TLookupLogin> login = AccountingLogin(CurrentSirket());
    if (!login) return {};
    const TLookup projects{.table = u"PROJE"_s,
                           .columns = {{u"proje_KODU"_s, u"Proje Kodu"_s}, {u"Proje_aciklama"_s, u"Proje Açıklama"_s}},
                           .title = u"Proje Rehberi"_s};
    // The lookup hands back its result through this variable, so a value left by an earlier lookup
    // would look like a choice.
    ThreadLastValue.clear();
    ShowLookupFull(projects, *login);
    return ThreadLastValue;
}
