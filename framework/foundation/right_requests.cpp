#include "framework/foundation/right_requests.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "platform/controls/control.h"
#include "platform/data/dataset.h"

namespace {

QString ProgramCondition(int module, int program) {
    return u" MODUL_NO="_s + QString::number(module) + u" AND PROGRAM_NO="_s + QString::number(program);
}

}  // namespace

bool CanRequestRight() {
    return ThreadSession && ThreadSession->ZelvarPrg() == npProf && !ThreadSession->AdminMi() &&
           IsApprovedVersionAtLeast(9, 0, 34) && ThreadSession->ZelvarApplicationType() == natDefaultApp &&
           ThreadSession->YetkiTalepSistemi() == u'E';
}

bool HasPendingRightRequest(int module, int program) {
    return !SelectRows(u"SELECT TALEPSORGU FROM KULLANHAKTALEP WHERE TALEPEDENKULLANICI = "_s +
                       QString::number(GetUserSsoId()) + u" AND"_s + ProgramCondition(module, program) +
                       u" AND DURUM="_s + QuotedSQLStr(u"B") + u" AND "_s + Session().WhereXValue())
                ->IsEmpty();
}

bool OfferRightRequest(int module, int program, bool ask, bool checkPending, bool showPending) {
    if (!CanRequestRight()) return false;
    if (checkPending && HasPendingRightRequest(module, program)) {
        if (showPending)
            ShowMessageBox(GetTextById(-6727) + u"\r\n"_s + FormatText(GetTextById(-6191), {QString::number(module)}) +
                               u"\r\n"_s + FormatText(GetTextById(-6192), {QString::number(program)}),
                           InformationMessage);
        return false;
    }
    if (ask && ShowMessageBox(GetTextById(-6728), QuestionMessage) != mrYes) return false;
    return CallShowRequestRight(module, program);
}

void UnlockData(int module, int program, const QString& key) {
    const QString lock =
        u"FROM LOCKEDDATAMAS WHERE"_s + ProgramCondition(module, program) + u" AND KEYDATA="_s + QuotedSQLStr(key);
    ExecuteStatement(u"DELETE FROM LOCKEDDATAYETKILILER WHERE LOCKEDDATAMAS_ID IN (SELECT INCKEYNO "_s + lock + u')');
    ExecuteStatement(u"DELETE "_s + lock);
}
