/*
 * Asks the registered sign-on client whether the user's session is still alive and shows a message
 * if it is not. Where the question does not apply, as with no client, no thread session, another
 * application type or too low a version, the answer is true, so callers carry on.
 */
#include "framework/forms/user_session.h"

#include "framework/data/session_branch.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"

std::function<bool(const QString&, const QString&, int, int)> SsoCheckUserSession;

bool CheckUserSession() {
    constexpr int webDesktop = 6120;
    // Tools that load the module without a signed-on user have another application type in the session.
    if (!SsoCheckUserSession || !ThreadSession || ThreadSession->ZelvarApplicationType() != natDefaultApp ||
        !IsApprovedVersionAtLeast(5, 0, 12))
        return true;
    const TBasisClass& session = *ThreadSession;
    // On SQL Server the database name identifies the data, elsewhere the database user; the branch
    // code follows after a backslash.
    const QString database = IsSqlServer() ? session.DataBaseName() : session.DB_UserName();
    if (SsoCheckUserSession(session.DB_HostName(), database + u'\\' + QString::number(SessionBranch::Read().Code),
                            session.Zelvar_User(), IsWebDesktopStyle() ? webDesktop : session.ZelvarPrgId()))
        return true;
    ShowMessageBox(u"Kullanıcı oturumu aktif değildir.Lütfen tüm programlardan ve ana menüden çıkıp tekrar giriniz!"_s,
                   ErrorMessage);
    return false;
}
