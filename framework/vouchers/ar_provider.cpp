/*
 * Holds what the providers that post accounting lines have in common, and the factory that picks
 * one of them. ProcessOldRecord deals with what a key posted before; ProcessNewRecord and
 * ProcessLogRecord post the collected lines and then empty the list. These methods keep the shared
 * state, such as the branch and whether old rows were found, and leave the work to the Do methods.
 * Write runs a piece of work in its own transaction or in the caller's.
 */
#include "framework/vouchers/ar_provider.h"

#include <nlohmann/json.hpp>

#include "framework/data/conn_transactions.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_text.h"
#include "framework/product_lines/general_session.h"
#include "framework/vouchers/account_helpers.h"
#include "framework/vouchers/online_provider.h"
#include "framework/vouchers/procedure_arguments.h"
#include "framework/vouchers/staging_providers.h"
#include "platform/runtime/clock.h"

TBaseARProvider::TBaseARProvider(const ProviderSetup& setup, const QString& table)
    : AccountData(setup.AccData),
      setup_(setup),
      query_(setup.ConnectInfo),
      FTableName(table),
      connection_(setup.ConnectInfo) {
    query_.SetLog(setup.WithLog);
    SetCallLogin(FZSPCall, setup.ConnectInfo);
}

void TBaseARProvider::ProcessOldRecord(const QString& EntegrefKey) {
    // Several calls can belong to one batch, so a hit by an earlier call is kept: if the first
    // finds a row and the second doesn't, FOldRecFound stays true. After ProcessNewRecord, the
    // next call starts from false.
    const bool wasFound = !std::exchange(isOldBatchOver_, false) && FOldRecFound;
    FOldRecFound = false;
    DoProcessOldRecord(EntegrefKey);
    FOldRecFound |= wasFound;
}

void TBaseARProvider::ProcessNewRecord(const QString& SubeKodu) {
    // Must be set first, because CallMuhagecProc gives this branch to lines that have none.
    FSubeKodu = SubeKodu;
    isOldBatchOver_ = true;
    DoProcessNewRecord();
    ClearAccList();
}

void TBaseARProvider::ProcessLogRecord(const QString& SubeKodu, const QString& LogMessage) {
    FSubeKodu = SubeKodu;
    DoProcessLogRecord(LogMessage);
    ClearAccList();
}

QString TBaseARProvider::ToJson() const {
    const nlohmann::ordered_json object = {{"OldRecFound", FOldRecFound},
                                           {"LastError", FLastError.toStdString()},
                                           {"TableName", FTableName.toStdString()},
                                           {"XFisNo", FFisNo.toStdString()},
                                           {"AccCount", AccCount()}};
    return QString::fromStdString(object.dump());
}

bool TBaseARProvider::Write(const std::function<void()>& work) {
    FLastError.clear();
    try {
        // Filled only if this method owns the transaction. Declared inside the try block, it is
        // destroyed before the catch block runs.
        std::optional<ConnTransaction> own;
        if (!setup_.InTransaction) {
            connection_.OpenForTestConnection();
            own.emplace(connection_.DataBase());
        }
        work();
        if (own) own->Commit();
        return true;
    } catch (const Exception& error) {
        FLastError = error.Message();
        // Inside the caller's transaction the error must reach him, since the transaction is his
        // to end. Otherwise he gets false and the text is in FLastError.
        if (setup_.InTransaction) RaiseWarning(FLastError);
        return false;
    }
}

// Works on a copy, so defaults and shortened texts don't reach the caller's line. The procedure
// receives its arguments by position, so their order must stay.
void TBaseARProvider::CallMuhagecProc(Enteg_rec l) {
    if (l.Sube_Kodu.isEmpty()) l.Sube_Kodu = FSubeKodu;
    NormalizeAccItem(l);
    using A = Argument;
    // clang-format off
    RunProcedure(FZSPCall, u"ZSP_MUHAGEC_DBOP "_s, {
        int(Variant(l.Sube_Kodu).ToInt()), l.MGecDK, l.Ks_Kod, A::Date(l.Tarih), l.Kod, l.Aciklama, l.Miktar, l.Tutar,
        l.Kull_Id, A::Date(l.EvrakTarihi), l.MuhRefKod, l.RefKod, l.EntegrefKey, l.KayitTipi, l.Doviz_Tipi, l.DovTut,
        l.Update_kodu, l.modulchoice, l.yontem, /* corrected on */ 0,
        /* the ten spare ones */ l.yedek, l.yedek1, 0.0, 0.0, l.Yedek5, u" ", 0, l.VadeGunu, l.Yedek9, u"",
        l.proje_kodu, Session().Zelvar_User_Name().left(12), A::PresentMoment(), /* corrected by, at */ u"", A::Null(),
        l.OnayTipi.isNull() ? QChar(u'A') : l.OnayTipi, l.OnayNum, l.KayitSekli, l.GUID, l.IslemSiraNo, u"I",
        l.Belge_Tipi, l.Belge_No, l.Belge_Tarih > NoBookDate ? A::Date(l.Belge_Tarih) : A::Null(), l.Odeme_Turu,
        l.KaynakDovKurBilgisi});
    // clang-format on
}

// `where` includes the word WHERE. The work place flag is reset at the end, because other lookups
// use the same query.
bool TBaseARProvider::HasStagedRows(const QString& table, const QString& where) {
    query_.SetIsItWorkPlace(true);
    const bool found =
        query_.RecSQL(Sql(u"select entegrefkey from %1 %2", Raw(table), Raw(where)), u"tblmuhagec"_s, where);
    query_.Close();
    query_.SetIsItWorkPlace(false);
    return found;
}

// Just builds the statement. The rows are kept and marked with KAYITTIPI 3, the user and the time.
QString TBaseARProvider::CancelStagedRowsSql(const QString& table, const QString& where, bool withTime) {
    return Sql(u"UPDATE %1 SET KAYITTIPI = 3, DUZELTMETARIHI = %2, DUZELTMEYAPANKUL = %3 %4", Raw(table),
               SqlDate(withTime ? Now() : Today(), withTime), Session().Zelvar_User_Name(), Raw(where));
}

// --- Keys ---

bool TBaseARProvider::IsBranchBound(const QString& key) { return key.startsWith(u"11") && key.mid(3, 5) == u"_____"; }

// Without the exact search the key is a prefix, so AB1 also finds AB12.
QString TBaseARProvider::KeyCondition(const QString& key) const {
    return setup_.ExactSearchForEnRefKey ? u"ENTEGREFKEY "_s + RefKeyComparison(key)
                                         : Sql(u"ENTEGREFKEY LIKE %1", QString(key + u'%'));
}

QString TBaseARProvider::KeyConditionInBranch(const QString& key) const {
    // In a LIKE pattern an underscore matches any character, so a key with five of them could find
    // rows of several branches. The branch condition narrows it down.
    if (!IsBranchBound(key)) return KeyCondition(key);
    return Sql(u"%1 AND SUBE_KODU = %2", Raw(KeyCondition(key)), Raw(Session().GetValueState()));
}

QString TBaseARProvider::FindVoucherGuid(const QString& key, const QString& table) {
    if (key.isEmpty()) return {};
    // An advice note may be posted in several branches.
    const bool inAllBranches =
        IsBranchBound(key) && query_.Find(Sql(u"SELECT YEDEK9 FROM DEKOTRA WHERE %1", Raw(KeyCondition(key))));
    // Log rows, and rows from before the integration, have no GUID.
    QString select = Sql(u"SELECT GUID FROM %1 WHERE %2 AND GUID > ' '", Raw(table),
                         Raw(inAllBranches ? KeyCondition(key) : KeyConditionInBranch(key)));
    // Needs the lines in AccList, so it has no effect once ProcessNewRecord has cleared them.
    if (GetGuidByDesc && !AccList.empty()) select += Sql(u" AND ACIKLAMA = %1", AccList.front().Aciklama);
    if (table.endsWith(u"MUHFIS")) select += u" ORDER BY FISNO DESC"_s;
    const QString identity = query_.Find(select) ? query_.TextOf(u"GUID") : QString();
    if (!GetWithoutGuid) FGuidExist = !identity.isEmpty();
    return identity;
}

// --- Lines ---

void TBaseARProvider::RoundInGeneralProductLine(Enteg_rec& line, const TZDSVal& decimals) {
    if (Session().ZelvarPrg() != npProf) return;
    line.Tutar = RoundDecimal(line.Tutar, decimals[zdstTutar]);
    line.DovTut = RoundDecimal(line.DovTut, decimals[zdstDovTutar]);
}

TBasisZelForm* FindActiveModuleForm() {
    const TBasGFrmDM* module = TZelvarMainFormDispatcher::GetBasGFrm(nullptr);
    return module ? module->GetActiveForm() : nullptr;
}

std::optional<QString> TBaseARProvider::FindOperationType(bool inAnyModule) {
    constexpr int moduleWithOwnTypes = 28;
    // An explicit code wins, even if no form is open. Returning no value means that no type
    // applies, which differs from a form whose type is empty.
    if (!IntegrationRefCode.isEmpty()) return IntegrationRefCode;
    const TBasisZelForm* form = FindActiveModuleForm();
    if (!form || Session().Otomatik_Islem_Tipi() != u'E') return {};
    if (!inAnyModule && Session().Zelvar_Modul() == moduleWithOwnTypes) return {};
    return form->OrtakIslemTipi().left(8);
}

void TBaseARProvider::MapAccount(Enteg_rec& line) {
    constexpr int unknownAccount = -2140;
    // RefKod serves as the operation type, so it must be set before. An account that the mapping
    // left alone isn't looked up; a new one must be in MuPlan with Agm M.
    const QString given = std::exchange(line.Kod, MapAccountByOperationType(line.Kod, line.RefKod));
    if (line.Kod != given &&
        !query_.Find(Sql(u"Select Hesap_Kodu From MuPlan Where Agm = 'M' And Hesap_Kodu = %1", line.Kod)))
        RaiseWarning(FormatText(GetTextById(unknownAccount), {line.Kod}));
}

bool IsVoucherPrintAllowed() {
    const TG_VClass* session = GeneralSession();
    if (!session) return false;
    // E allows printing, K leaves it to the administrator role or the user's right, and other
    // values forbid it.
    if (session->MuhFisBas() != u'K') return session->MuhFisBas() == u'E';
    return session->AdminMi() || CanPrintVoucher(session->Zelvar_Modul(), session->Zelvar_Program());
}

std::unique_ptr<TBaseARProvider> TARProviderFactory::createARProvider(const ProviderSetup& setup) {
    // Must be asked first: without integration WritesVouchers is false too, which would lead to
    // the offline provider.
    if (!IsMuhEnteg()) return std::make_unique<TLegacyProvider>(setup);
    if (WritesVouchers()) return std::make_unique<TOnlineARProvider>(setup);
    return std::make_unique<TOfflineARProvider>(setup);
}

bool TARProviderFactory::WritesVouchers() {
    if (!IsMuhEnteg()) return false;
    const QString right = GetUserRightYedek3(Session().Zelvar_Modul(), Session().Zelvar_Program());
    // The setting is the default and the right is the exception. If it is on, a user writes
    // vouchers unless his right is H; if it is off, only with E. An empty right thus follows the
    // setting.
    return IsMuhCevrimIci() ? right != u"H" : right == u"E";
}
