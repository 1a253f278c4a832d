/*
 * Checks, names and picks codes in the accounting database that the company's row points to.
 * AccountingLogin builds the login, and the other functions open their queries or lookup windows
 * with it. The lookups hand back the choice through ThreadLastValue, which is cleared first so
 * that an earlier choice can't pass for a new one.
 */
#include "module/common/account_codes.h"

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/mir_zel_op_obj.h"
#include "module/common/parameter_row.h"

namespace {

// The query belongs to the caller, who can read the row from it afterwards. The login must be
// switched before the select runs; the result tells whether there is a row.
bool OpenAt(TXQuery& query, const TLookupLogin& login, const QString& select) {
    query.DefaultDataBase = false;
    query.SwitchMultiLogin(login.line, login.type, login.database, login.user, login.password);
    return query.RecSQL(TXQuery::SQLWithNoLock(select));
}

// With levels of 3 and 2, 120-01 passes and 120-0 fails, as the second level is too short. A code
// may end after any level.
bool FitsLevelsWithDashes(QStringView code, const TMuhRec& plan) {
    int taken = 0;
    for (int level = 1; level <= plan.Hs_Sev() && !code.isEmpty(); ++level) {
        const int length = plan.Get_Seviyeler(level);
        if (code.size() < length) return false;
        code = code.mid(length + 1);
        taken += length + 1;
    }
    // What is left after the last level must be shorter than the part before it, dashes included.
    return taken == 0 || code.size() < taken;
}

}  // namespace

std::optional<TLookupLogin> AccountingLogin(const TDataSet& Sirket) {
    const QString database = Text(Sirket, u"ENTEGRE_DB_NAME").trimmed();
    if (database.isEmpty()) return std::nullopt;
    // The server type is the session's own; only the database, user and password come from the
    // company's row.
    return TLookupLogin{.database = database,
                        .type = Session().DataBaseType(),
                        .user = Text(Sirket, u"ENTEGRE_DB_USERNAME"),
                        .password = UnscrambleText(Text(Sirket, u"ENTEGRE_DB_PASSWORD"))};
}

bool HasAccountingRow(const TLookupLogin& login, const QString& select) {
    TXQuery query(nullptr);
    return OpenAt(query, login, select);
}

// With levels of 3, 2 and 3, 12001001 becomes 120-01-001 and 12001 becomes 120-01, while 1200 is
// refused. Under H any code but an empty one passes as it is; a code with dashes is measured only
// under E.
bool CheckMuhHesapKodu(QString& HesapKodu) {
    const TMuhRec& plan = Session().Muh_Ozel();
    if (HesapKodu.contains(u'-')) return plan.Hes_Sev_Sab() != u'E' || FitsLevelsWithDashes(HesapKodu, plan);
    if (plan.Hes_Sev_Sab() == u'H' || HesapKodu.isEmpty()) return !HesapKodu.isEmpty();
    QStringList levels;
    QString rest = HesapKodu;
    for (int level = 1; level <= plan.Hs_Sev() && !rest.isEmpty(); ++level) {
        const int length = plan.Get_Seviyeler(level);
        if (rest.size() < length) return false;
        levels.append(rest.left(length));
        rest.remove(0, length);
    }
    // Written back only when the levels used up the whole code, so a refused code stays as typed.
    if (rest.isEmpty()) HesapKodu = levels.join(u'-');
    return rest.isEmpty();
}

bool GetMuhHesapAdi(QString& HesapKodu, QString& HesapAdi, const TLookupLogin& login, bool ofAllBranches) {
    HesapAdi.clear();
    if (Session().Muh_Ozel().Hes_Sev_Sab() == u'H' && !HesapKodu.contains(u'-')) return false;
    TXQuery account(nullptr);
    // The check comes first because it adds the dashes that the select needs. The code keeps them
    // even if the account is then not found or its AGM isn't M.
    if (!CheckMuhHesapKodu(HesapKodu) ||
        !OpenAt(account, login,
                Sql(u"select hs_adi,agm from %1 where hesap_kodu=%2", Raw(ofAllBranches ? u"TBLmuplan"_s : u"muplan"_s),
                    HesapKodu)) ||
        Text(account, u"AGM") != u"M")
        return false;
    HesapAdi = Text(account, u"HS_ADI");
    return true;
}

bool CallCariMuhasebeRehber(const TLookupLogin& login) {
    ThreadLastValue.clear();
    ShowLookupFull({.table = u"(SELECT HESAP_KODU KOD, HS_ADI ISIM FROM MUPLAN WHERE AGM = 'M' UNION ALL SELECT "
                             "CARI_KOD, CARI_ISIM FROM CASABIT) HESAPLAR"_s,
                    .columns = {{u"KOD"_s, u"Kod"_s}, {u"ISIM"_s, u"Adı"_s}},
                    .title = u"Cari ve Muhasebe Hesapları Rehberi"_s},
                   login);
    return !ThreadLastValue.isEmpty();
}

QString PickProject(const TDataSet& Sirket) {
    const TLookup projects{.table = IsSqlServer() ? u"PROJE"_s : u"TBLPROJE"_s,
                           .columns = {{u"PROJE_KODU"_s, u"Proje Kodu"_s}, {u"Proje_aciklama"_s, u"Proje Açıklama"_s}},
                           .title = u"Proje Rehberi"_s,
                           .login = AccountingLogin(Sirket)};
    // Without an accounting database no window opens, and the result is empty just as after a
    // cancelled choice.
    if (!projects.login) return {};
    if (UsesZelOpenX()) return TMirZelOpObj(Sirket).rehberAc(projects);
    ThreadLastValue.clear();
    ShowLookup(projects);
    return ThreadLastValue;
}
