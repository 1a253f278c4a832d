#include "framework/forms/belge_kilitleme_ayarlar_engine.h"

#include <QSet>

#include "framework/data/conn_transactions.h"
#include "framework/data/record_locks.h"
#include "framework/data/record_writer.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/right_requests.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"

namespace {

int Number(const TXQuery& query, QStringView column) { return int(query.FieldByName(column)->AsInteger()); }

QSet<int> ReadNumbers(const QString& select) {
    QSet<int> numbers;
    TXQuery query(nullptr);
    for (query.RecSQL(select); !query.Eof(); query.Next()) numbers.insert(int(query.Field(0)->AsInteger()));
    return numbers;
}

QSet<int> FindUsersWithRight(int module, int program) {
    QStringList rights;
    for (const QString& right : {u"SORGU"_s, u"KAYIT"_s, u"DUZELTME"_s, u"SILME"_s})
        rights.append(GetIsNullFunc() + u'(' + right + u",'H')='E'"_s);
    return ReadNumbers(
        Sql(u"SELECT DISTINCT K.KULLANICI_NO FROM (SELECT KULLANICI_NO,ADMINMI,SUBE_KODU FROM KULLANP WHERE %1"
            " AND KULLANICI_NO>0) K LEFT JOIN KULLANPROGP KP ON K.KULLANICI_NO=KP.KULLANICI_NO AND "
            "K.SUBE_KODU=KP.SUBE_KODU AND KP.MODUL_NO=%2 AND KP.PROGRAM_NO=%3\n"
            " WHERE (K.ADMINMI='E' OR ( MODUL_NO=%2 AND PROGRAM_NO=%3\n AND (%4)))",
            Raw{Session().WhereXValue()}, module, program, Raw{rights.join(u" OR "_s)}));
}

}  // namespace

TBelgeKilitlemeAyarlarEngine::TBelgeKilitlemeAyarlarEngine(const QString& pKeyData, int prmZelMdlNo, int prmZelPrgNo,
                                                           bool pPrepareEngine)
    : keyData_(pKeyData), module_(prmZelMdlNo), program_(prmZelPrgNo) {
    LoadUsers();
    if (pPrepareEngine) LoadLock();
}

void TBelgeKilitlemeAyarlarEngine::PrepareEngine(const QString& pKeyData) {
    keyData_ = pKeyData;
    LoadUsers();
    LoadLock();
}

// --- Reading ---

void TBelgeKilitlemeAyarlarEngine::LoadUsers() {
    KullaniciListesi.clear();
    const QSet<int> listed = FindUsersWithRight(module_, program_);
    const TKullanPEngine users(true, true, false, true);
    for (const std::unique_ptr<TKullanP>& user : users.List()) {
        if (!listed.contains(user->KULLANICI_NO)) continue;
        TYetkiliKullanici& own = *KullaniciListesi.emplace_back(std::make_unique<TYetkiliKullanici>());
        own.KULLANICI_NO = user->KULLANICI_NO;
        own.KULLANICI_ISIM = user->KULLANICI_ISIM;
        own.ISIM_SOYAD = user->ISIM_SOYAD;
        own.GRUPKODU = user->GRUPKODU;
        own.GRUP_ISIM = user->GRUP_ISIM;
        own.EMAIL = user->EMAIL;
        own.CEPTEL = user->CEPTEL;
        own.SSOUSERID = user->SSOUSERID;
        own.SECIM = own.KULLANICI_NO == Session().Zelvar_User();
    }
}

void TBelgeKilitlemeAyarlarEngine::LoadLock() {
    TXQuery lock(nullptr);
    const bool isLocked = lock.RecSQL(Sql(
        u"SELECT LDM.INCKEYNO,%1(LDM.KILIT_DURUMU,1) KILIT_DURUMU,%1(LDM.KILITLENECEK_ISLEM,0) KILITLENECEK_ISLEM, "
        "LDY.INCKEYNO YETKILI_KUL_INC, LDY.YETKILI_KULLANICI_NO,LDY.KAYITYAPANKUL,LDY.KAYITTARIHI FROM LOCKEDDATAMAS "
        "LDM \n LEFT JOIN LOCKEDDATAYETKILILER LDY ON LDY.LOCKEDDATAMAS_ID=LDM.INCKEYNO\n"
        "WHERE LDM.MODUL_NO=%2 AND LDM.PROGRAM_NO=%3 AND LDM.KEYDATA=%4",
        Raw{GetIsNullFunc()}, module_, program_, keyData_));
    const auto stored = [&](QStringView column, int last) {
        return isLocked ? std::clamp(Number(lock, column), 0, last) : 0;
    };
    KilitDurumu = loadedState_ = TBelgeKilitDurumu(stored(u"KILIT_DURUMU", bkdTumKullanicilardaKilitli));
    KilitlenecekIslem = loadedOperation_ = TBelgeKilitlenecekIslem(stored(u"KILITLENECEK_ISLEM", bkiSilme));
    if (!isLocked) return;
    // An administrator who looks at another user's lock must not appear among the users whom it admits.
    PrepareKullaniciSecimList({});
    if (KilitDurumu == bkdTumKullanicilardaKilitli) return;
    for (; !lock.Eof(); lock.Next())
        for (const auto& user : KullaniciListesi) {
            if (user->KULLANICI_NO != Number(lock, u"YETKILI_KULLANICI_NO")) continue;
            user->SECIM = user->SecimOrg = true;
            user->YetkiVerenKullanici = lock.FieldByName(u"KAYITYAPANKUL")->AsString();
            user->YetkiTarihi = lock.FieldByName(u"KAYITTARIHI")->AsDateTime();
        }
}

bool TBelgeKilitlemeAyarlarEngine::Edited() const {
    return KilitDurumu != loadedState_ || KilitlenecekIslem != loadedOperation_ ||
           std::ranges::any_of(KullaniciListesi, &TYetkiliKullanici::Edited);
}

// --- Saving ---

void TBelgeKilitlemeAyarlarEngine::LockOrUnLockData() {
    const bool locks = KilitDurumu != bkdKilitliDegil;
    ConnTransaction transaction;
    const int lock = FindOwnLock();
    if (locks)
        WriteUsers(WriteLock(lock));
    else if (lock != 0)
        UnlockData(module_, program_, keyData_);
    transaction.Commit();
    loadedState_ = KilitDurumu;
    loadedOperation_ = KilitlenecekIslem;
    for (const auto& user : KullaniciListesi) user->SecimOrg = user->SECIM;
    if (locks || lock != 0) OnLockUnlockData(locks);
}

// Reads the lock again, because somebody may have locked the record while the window was open. Returns 0 if there is
// none.
int TBelgeKilitlemeAyarlarEngine::FindOwnLock() const {
    TXQuery lock(nullptr);
    if (!lock.RecSQL(
            Sql(u"SELECT INCKEYNO,USERID FROM LOCKEDDATAMAS WHERE MODUL_NO=%1 AND PROGRAM_NO=%2 AND KEYDATA=%3",
                module_, program_, keyData_)))
        return 0;
    if (Number(lock, u"USERID") != Session().Zelvar_User() && !Session().AdminMi()) RaiseWarning(GetTextById(-6198));
    return Number(lock, u"INCKEYNO");
}

int TBelgeKilitlemeAyarlarEngine::WriteLock(int lock) const {
    const int user = Session().Zelvar_User();
    if (lock == 0)
        return RecordWriter(u"TBLLOCKEDDATAMAS"_s, u"TBLLOCKEDDATAMAS_SEQ"_s)
            .Insert({{u"MODUL_NO"_s, module_},
                     {u"PROGRAM_NO"_s, program_},
                     {u"KEYDATA"_s, keyData_},
                     {u"KILIT_DURUMU"_s, int(KilitDurumu)},
                     {u"KILITLENECEK_ISLEM"_s, int(KilitlenecekIslem)},
                     {u"USERID"_s, user}});
    ExecuteSql(Sql(u"UPDATE TBLLOCKEDDATAMAS SET KILIT_DURUMU=%1,KILITLENECEK_ISLEM=%2,USERID=%3 WHERE INCKEYNO=%4",
                   int(KilitDurumu), int(KilitlenecekIslem), user, lock));
    return lock;
}

// Users who are still admitted keep their rows, which say who admitted them and when.
void TBelgeKilitlemeAyarlarEngine::WriteUsers(int lock) {
    QSet<int> wanted;
    if (KilitDurumu != bkdTumKullanicilardaKilitli) wanted.insert(Session().Zelvar_User());
    for (const auto& user : KullaniciListesi) {
        if (KilitDurumu == bkdSeciliKullanicilaraAcik && user->SECIM) wanted.insert(user->KULLANICI_NO);
        user->SECIM = wanted.contains(user->KULLANICI_NO);
    }
    const QString ofLock = u" FROM LOCKEDDATAYETKILILER WHERE LOCKEDDATAMAS_ID="_s + QString::number(lock);
    const QSet<int> stored = ReadNumbers(u"SELECT YETKILI_KULLANICI_NO"_s + ofLock);
    for (const int user : stored - wanted) ExecuteSql(Sql(u"DELETE %1 AND YETKILI_KULLANICI_NO=%2", Raw{ofLock}, user));
    RecordWriter rows(u"TBLLOCKEDDATAYETKILILER"_s, u"TBLLOCKEDDATAYETKILILER_SEQ"_s);
    for (const int user : wanted - stored)
        rows.Insert({{u"LOCKEDDATAMAS_ID"_s, lock}, {u"YETKILI_KULLANICI_NO"_s, user}});
}

// --- For programs that lock many records ---

bool TBelgeKilitlemeAyarlarEngine::KontrolKullaniciExists(const QString& pKullaniciIsmi) const {
    return std::ranges::any_of(
        KullaniciListesi, [&](const auto& user) { return CompareTextDB(user->KULLANICI_ISIM, pKullaniciIsmi) == 0; });
}

void TBelgeKilitlemeAyarlarEngine::PrepareKullaniciSecimList(const QStringList& pKullaniciSecimList) {
    for (const auto& user : KullaniciListesi)
        user->SECIM = std::ranges::any_of(
            pKullaniciSecimList, [&](const QString& name) { return CompareTextDB(user->KULLANICI_ISIM, name) == 0; });
}

bool TBelgeKilitlemeAyarlarEngine::KontrolBelge(const QString& pRestriction) const {
    const std::optional<LockMapping> mapping = FindLockMapping(module_, program_);
    if (keyData_.isEmpty() || !mapping) return false;
    const QStringList values = SplitLinkData(keyData_);
    QString select = u"SELECT 1 DEGER\nFROM "_s + mapping->table + u"\nWHERE ("_s + pRestriction + u')';
    for (qsizetype i = 0; i < std::min(values.size(), mapping->columns.size()); ++i)
        select += u"\nAND "_s + IsNullSQL(mapping->columns[i], ftString) + u'=' + QuotedSQLStr(values[i]);
    return HasRow(TXQuery::SQLWithNoLock(select));
}

#include "moc_belge_kilitleme_ayarlar_engine.cpp"
