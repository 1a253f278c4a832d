/*
 * Reads parameter tables into open queries and keeps them for each thread, so that later calls get
 * the same query object. OpenCachedParamQuery sets the branch and calls GetQuery, which looks in
 * the map under a key made of name, session and branch. If nothing is there, it builds, opens and
 * stores a query, provided that `Tables` names a table. The branch is state that stays between
 * calls, so SetBranchID must come before each GetQuery that needs one, because GetQuery sets it
 * back to -1.
 */
#include "framework/services/parameter_cache.h"

#include <algorithm>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/string_list.h"

namespace {

struct ParameterTable {
    QStringView name;
    QStringView table;  // empty for programs that have no table yet
};

// The enum value is the index, so the rows must stand in the order of TZelModulPrm: PRM_BORCCEKI
// is 3 and finds BCEKPAR in the fourth row. Rows with the same table still get separate cache
// entries, since the cache key uses the name.
constexpr ParameterTable Tables[] = {
    {u"PRM_BANKA_GENEL", u"BNKPARAMGENEL"},
    {u"PRM_BANKA_SUBE", u"BNKPARAMSUBE"},
    {u"PRM_BANKA_SWIFT", u"SWIFTPARAM"},
    {u"PRM_BORCCEKI", u"BCEKPAR"},
    {u"PRM_BORCSENEDI", u"BSENPAR"},
    {u"PRM_CARI", u"CARIPARAM"},
    {u"PRM_CRM", u"CRMPARAM"},
    {u"PRM_DAGITIM", u""},
    {u"PRM_DEKONT_DEKO", u"DEKOPRM"},
    {u"PRM_DEKONT_DEK", u""},
    {u"PRM_DINDEPO", u"DEPPARAM"},
    {u"PRM_DISTICARET_IHR", u"DISTICPARAM"},
    {u"PRM_DISTICARET_ITH", u"DISTICPARAM"},
    {u"PRM_AFATURA", u"AFATUPRM"},
    {u"PRM_SFATURA", u"SFATUPRM"},
    {u"PRM_GENEL_RAP", u""},
    {u"PRM_GENELPAKETDBPPARAM", u""},
    {u"PRM_GENEL", u"PARAM"},
    {u"PRM_KALKONT", u"KKPARAM"},
    {u"PRM_KANTAR", u"KANTPRM"},
    {u"PRM_KULLANIC", u"KULPARAM"},
    {u"PRM_MAKBKM", u"BKMPRM"},
    {u"PRM_MALIYETMUH", u"MALIPRM"},
    {u"PRM_MRP", u"MRP2PARAM"},
    {u"PRM_MUHASEBE_KDVBEYAN", u""},
    {u"PRM_MUHASEBE", u"MUHAPRM"},
    {u"PRM_MUHASEBE_MUHTASAR", u""},
    {u"PRM_MUHASEBE_MUHTASAR_TABLO3", u""},
    {u"PRM_MUSTAHSIL", u"MUSTPRM"},
    {u"PRM_MCEK", u"MCEKPAR"},
    {u"PRM_MSEN", u"MSENPAR"},
    {u"PRM_MSENTAK", u"MSENTAKPRM"},
    {u"PRM_POS", u""},
    {u"PRM_POS_TERAZI", u""},
    {u"PRM_STOK_BARKOD", u""},
    {u"PRM_STOK_REP", u""},
    {u"PRM_STOK_SAYIM", u""},
    {u"PRM_STOK_SERI", u""},
    {u"PRM_STOK", u"STOKPARAM"},
    {u"PRM_ATALEP", u"TEKLIFPRM"},
    {u"PRM_STALEP", u"TEKLIFPRM"},
    {u"PRM_ATEKLIF", u"TEKLIFPRM"},
    {u"PRM_STEKLIF", u"TEKLIFPRM"},
    {u"PRM_URETIM", u"URMPAR"},
    {u"PRM_EARSIV", u"EARSIVPRM"},
    {u"PRM_EFAT", u"EFATPRM"},
    {u"PRM_EMUSTAHSIL", u"EMUSTAHSILPRM"},
    {u"PRM_LOG", u"LOGPARAM"},
    {u"PRM_UAK", u"UAKPARAM"},
    {u"PRM_SERI", u"SERIPARAM"},
    {u"PRM_BARKOD", u"BARKODPRM"},
    {u"PRM_SILINENBELGELER", u"SILINENKAYITLARPARAM"},
    {u"PRM_KVKK", u"KVKKPARAM"},
    {u"PRM_MASRAF", u"MASRAFPARAM"},
    {u"PRM_PAZARYERI", u"PAZARYERIPARAM"},
};
// Catches a row that was added to only one of the two lists, but not rows in a different order.
static_assert(std::size(Tables) == PRM_PAZARYERI + 1);

// Columns that forms of the general product line expect, even when the table lacks them.
const QString InvoiceFields =
    u"OlcuBirimiTablodan;OlcuBirimKodu;FiyatbirimiSor;bakiyekadargetir;tutarondalik;OzelhesapKontrol;IrsaliyeParcalama;"
    "IrsKn;Konsinye;TecTerotvKodu;BorcluotvKodu;KdvBorcKodu;KdvAlacakKodu;Ihrexportmik;sipmaliyet;irsmaliyet;"
    "datmaliyet;kosuldegismesin;CARIYE_ISK_YAZILSIN;Otv_ayrilsin;KOSGRUPUYGULAMAYERI;GRPKOSMALFBAG;GRPKOSISKPOLITIKA;"
    "DAT_TESAYRI;KAPALIFATURACARI;HIZLITAHSILAT;FAT_ALT_LIMIT;TECTERKULLAN;OKCBILGI;IHREXPORTREF;IHR_OTV_HESAPLA;"
    "IHR_OTV_HESAP_KOD2;FIYATOLCUBR"_s;
const QString OfferFields = InvoiceFields + u";OTV_SIFIR_KOD2;OTV_SIFIRLAMA"_s;
const QString EArchiveFields = u"BIRIMKOD;EFATENTEG;COKLUBIRIM;UBLVERSION;BELGEKONT;BELGEKONTSURE"_s;
const QString EInvoiceFields =
    u"BIRIMKOD;EFATENTEG;COKLUBIRIM;UBLVERSION;IHRACAT;CHGPROFILEID;IRSALIYE;ESLFATGOSTERME;ESLDEKGOSTERME;ALIASSEC"_s;

// The general product line reads some tables by branch or joined with others.
void RefineForGeneralLine(TXQuery& query, TZelModulPrm table, const QString& branch) {
    const QString hint = GetNoLockHint();
    // Replaces the whole select that CreateQuery wrote, including its branch condition.
    // ExtraFields is set in each case, and is empty unless the case passes fields.
    const auto set = [&query](const QStringList& lines, const QString& extraFields = {}) {
        query.SQL()->SetText(lines.join(u"\r\n"));
        query.ExtraFields = extraFields;
    };
    // The four offer entries share one table and differ in TIP. Kind 2 for branch 3 selects the
    // rows with SUBE_KODU = 3 and TIP=2.
    const auto offers = [&](int kind) {
        set({u"Select * from TBLTEKLIFPRM"_s + hint, u" where SUBE_KODU = "_s + branch,
             u"AND TIP="_s + QString::number(kind)},
            OfferFields);
    };
    switch (table) {
        // Both entries read DISTICPARAM and differ only in DIS_TIC_TIPI, 0 for IHR and 1 for ITH.
        // The outer joins keep a parameter row even if DEKSERI has no row for one of its series.
        case PRM_DISTICARET_IHR:
        case PRM_DISTICARET_ITH:
            set({u" SELECT "_s, u"   DISTICPARAM.*, "_s, u"   MASSERI.ACIKLAMA AS MASSERIACK, "_s,
                 u"   FAKSERI.ACIKLAMA AS FAKSERIACK "_s, u" FROM DISTICPARAM "_s + hint,
                 u"   LEFT OUTER JOIN DEKSERI MASSERI "_s,
                 u"     ON DISTICPARAM.MASRAF_DEKONT_SERI = MASSERI.SERI_NO "_s,
                 u"   LEFT OUTER JOIN DEKSERI FAKSERI "_s, u"     ON DISTICPARAM.FAK_DEKONT_SERI = FAKSERI.SERI_NO "_s,
                 table == PRM_DISTICARET_IHR ? u" WHERE     DIS_TIC_TIPI =0"_s : u" WHERE     DIS_TIC_TIPI =1"_s});
            break;
        // Adds columns from TblParam for the same branch. As this is an inner join, a branch
        // without a row in TblParam gives an empty result.
        case PRM_AFATURA:
            set({u"Select TBLAFatuPrm.*,Prm.OKOD1_ALMUHKODD,Prm.ALIS_KODU_1,Prm.ALIS_KODU_2,Prm.ALIS_KODU_3,"
                 "Prm.ALIS_KODU_4,Prm.ALIS_KODUN_DEGERI_1,Prm.ALIS_KODUN_DEGERI_2,Prm.ALIS_KODUN_DEGERI_3,"
                 "Prm.ALIS_KODUN_DEGERI_4 from TBLAFatuPrm"_s +
                 hint + u" inner join TblParam Prm  "_s + hint +
                 u" on (TBLAFatuprm.SUBE_KODU=Prm.SUBE_KODU) where TblAFatuPrm.sube_kodu = "_s + branch},
                InvoiceFields);
            break;
        case PRM_SFATURA:
            set({u"Select * from TBLSFatuPrm "_s + hint + u" where TBLSFatuPrm.SUBE_KODU = "_s + branch},
                InvoiceFields);
            break;
        // The kinds don't follow the order of the enum: the second entry has kind 2 and the third
        // has kind 1.
        case PRM_ATALEP: offers(0); break;
        case PRM_STALEP: offers(2); break;
        case PRM_ATEKLIF: offers(1); break;
        case PRM_STEKLIF: offers(3); break;
        case PRM_EARSIV:
            set({u"SELECT * FROM EARSIVPRM "_s + hint + u" WHERE EARSIVPRM.SUBE_KODU = "_s + branch}, EArchiveFields);
            break;
        case PRM_EFAT:
            set({u"SELECT * FROM EFATPRM "_s + hint + u" WHERE EFATPRM.SUBE_KODU = "_s + branch}, EInvoiceFields);
            break;
        default: break;
    }
}

// Runs during static initialization and gives the data layer a function to call. It takes a plain
// int, which must be a value of TZelModulPrm, and always uses the session's branch.
const bool isRegistered = [] {
    DataLayer().cachedParameters = [](int table) { return OpenCachedParamQuery(TZelModulPrm(table)); };
    return true;
}();

}  // namespace

// With the session in branch 3, the last part is "*3" if branch_ is -1, but "3" if branch 3 was
// set. The two must differ, because CreateQuery adds its branch condition only for a branch that
// was set.
QString TZelvarCacheQueryManager::CacheKeyOf(const QString& key) const {
    const TBasisClass& session = Session();
    return QStringList{UpperAscii(key),
                       QString::number(session.DataBaseType()),
                       session.DB_HostName(),
                       session.DataBaseName(),
                       session.DB_UserName(),
                       QString::number(session.ZelvarPrg()),
                       branch_ == -1 ? u'*' + session.GetValue() : QString::number(branch_)}
        .join(QChar(27));
}

// Uses the current branch_ for the key, so it must run before the branch is reset. The query is
// also listed in createdQueries_, through which ClearAllQuery can delete it even after its map
// entry was replaced or removed.
TXQuery* TZelvarCacheQueryManager::StoreQuery(const QString& key, std::unique_ptr<TXQuery> query) {
    query->CacheQueryName = key;
    createdQueries_.push_back(query.get());
    return queries_[CacheKeyOf(key)] = query.release();
}

TXQuery* TZelvarCacheQueryManager::GetQuery(TZelModulPrm table) { return GetQuery(Tables[table].name.toString()); }

TXQuery* TZelvarCacheQueryManager::GetQuery(const QString& key) {
    // Resets the branch on every way out, but only at the end, since CacheKeyOf, CreateQuery and
    // StoreQuery still need it.
    struct Finally {
        int& branch;
        ~Finally() { branch = -1; }
    } finally{branch_};
    // The pointer is null if a caller has deleted the query. The entry then counts as missing and
    // is filled again below.
    if (const auto known = queries_.find(CacheKeyOf(key)); known != queries_.end() && known->second)
        return known->second;
    // A key that isn't in `Tables` is found only if AddOrSetQuery has stored it.
    const auto table = std::ranges::find_if(Tables, [&](const ParameterTable& row) { return SameName(row.name, key); });
    if (table == std::end(Tables) || table->table.isEmpty()) return nullptr;
    try {
        // The position of the row is the enum value. The query is stored only after it has opened,
        // so a failed attempt leaves nothing behind and the next call tries again.
        auto query = CreateQuery(TZelModulPrm(table - Tables));
        query->Open();
        return StoreQuery(key, std::move(query));
    } catch (const Exception&) {
        return nullptr;  // the company may lack the program that has these parameters
    }
}

std::unique_ptr<TXQuery> TZelvarCacheQueryManager::CreateQuery(TZelModulPrm table) const {
    auto query = std::make_unique<TXQuery>(nullptr);
    query->TableName = Tables[table].table.toString();
    // The condition 1=1 lets the branch condition be appended with AND.
    QString select = u"SELECT * FROM "_s + query->TableName + GetNoLockHint() + u"\r\nWHERE 1=1"_s;
    if (branch_ != -1) select += u"\r\n AND  SUBE_KODU="_s + QString::number(branch_);
    query->SQL()->SetText(select);
    const TBasisClass& session = Session();
    // The refined selects need an actual branch number, so -1 is replaced here by the session's
    // value.
    if (session.ZelvarPrg() == npProf)
        RefineForGeneralLine(*query, table,
                             QString::number(branch_ == -1 ? session.TblWhrFNValue().ToInt() : qint64(branch_)));
    return query;
}

void TZelvarCacheQueryManager::AddOrSetQuery(const QString& key, const QString& select) {
    // The deleted query's pointer in createdQueries_ becomes null, so ClearAllQuery won't delete
    // it twice. If the new select fails to open, the old query is already gone.
    delete queries_[CacheKeyOf(key)];
    auto query = std::make_unique<TXQuery>(nullptr);
    query->SQL()->SetText(select);
    query->Open();
    StoreQuery(key, std::move(query));
}

void TZelvarCacheQueryManager::AddOrSetQuery(const QString& key, const TXQuery& query) {
    // The entry now points to the copy. A query that it replaces lives on in createdQueries_ until
    // ClearAllQuery.
    auto copy = query.Clone();
    copy->SQL()->Assign(query.SQL());
    copy->ExtraFields = query.ExtraFields;
    copy->Open();
    StoreQuery(key, std::move(copy));
}

void TZelvarCacheQueryManager::AddOrSetQuery(TZelModulPrm table, const TXQuery& query) {
    AddOrSetQuery(Tables[table].name.toString(), query);
}

bool TZelvarCacheQueryManager::RemoveQuery(TZelModulPrm table) { return RemoveQuery(Tables[table].name.toString()); }

int TZelvarCacheQueryManager::GetQueryCount() const {
    // Entries whose query was deleted by a caller stay in the map as null pointers and aren't
    // counted.
    return int(std::ranges::count_if(queries_, [](const auto& entry) { return !entry.second.isNull(); }));
}

void TZelvarCacheQueryManager::ClearAllQuery() {
    queries_.clear();
    // Also deletes queries that were replaced or removed from the map, so no pointer from this
    // cache may be used afterwards. Null pointers are harmless to delete.
    for (const QPointer<TXQuery>& query : std::exchange(createdQueries_, {})) delete query;
}

TZelvarCacheQueryManager& GetCacheQueryManager() {
    static thread_local TZelvarCacheQueryManager cache;
    return cache;
}

TXQuery* OpenCachedParamQuery(TZelModulPrm table, const TXQuery* replacement, bool refresh, int branch) {
    TZelvarCacheQueryManager& cache = GetCacheQueryManager();
    cache.SetBranchID(branch);
    TXQuery* query = cache.GetQuery(table);
    if (replacement && (refresh || !query)) {
        // `replacement` must not be the cached query itself, because that is deleted before the
        // copy is made.
        delete query;
        // GetQuery has just reset the branch. Without this line, a replacement for branch 5 would
        // be stored under the session's branch.
        cache.SetBranchID(branch);
        cache.AddOrSetQuery(table, *replacement);
        // Finds the copy just stored and, unlike AddOrSetQuery, sets the branch back to -1.
        return cache.GetQuery(table);
    }
    if (query && refresh) query->ReFresh();
    return query;
}
