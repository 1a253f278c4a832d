#pragma once

#include <QPointer>
#include <map>

#include "framework/data/xquery.h"

// The parameter tables of the suite's programs. Other code uses these numbers, so they must not change.
enum TZelModulPrm {
    PRM_BANKA_GENEL,
    PRM_BANKA_SUBE,
    PRM_BANKA_SWIFT,
    PRM_BORCCEKI,
    PRM_BORCSENEDI,
    PRM_CARI,
    PRM_CRM,
    PRM_DAGITIM,
    PRM_DEKONT_DEKO,
    PRM_DEKONT_DEK,
    PRM_DINDEPO,
    PRM_DISTICARET_IHR,
    PRM_DISTICARET_ITH,
    PRM_AFATURA,
    PRM_SFATURA,
    PRM_GENEL_RAP,
    PRM_GENELPAKETDBPPARAM,
    PRM_GENEL,
    PRM_KALKONT,
    PRM_KANTAR,
    PRM_KULLANIC,
    PRM_MAKBKM,
    PRM_MALIYETMUH,
    PRM_MRP,
    PRM_MUHASEBE_KDVBEYAN,
    PRM_MUHASEBE,
    PRM_MUHASEBE_MUHTASAR,
    PRM_MUHASEBE_MUHTASAR_TABLO3,
    PRM_MUSTAHSIL,
    PRM_MCEK,
    PRM_MSEN,
    PRM_MSENTAK,
    PRM_POS,
    PRM_POS_TERAZI,
    PRM_STOK_BARKOD,
    PRM_STOK_REP,
    PRM_STOK_SAYIM,
    PRM_STOK_SERI,
    PRM_STOK,
    PRM_ATALEP,
    PRM_STALEP,
    PRM_ATEKLIF,
    PRM_STEKLIF,
    PRM_URETIM,
    PRM_EARSIV,
    PRM_EFAT,
    PRM_EMUSTAHSIL,
    PRM_LOG,
    PRM_UAK,
    PRM_SERI,
    PRM_BARKOD,
    PRM_SILINENBELGELER,
    PRM_KVKK,
    PRM_MASRAF,
    PRM_PAZARYERI,
};

// Keeps the queries of small parameter tables open, since many programs read the same few rows again and again.
// Each thread has its own cache, as it has its own connection. A query is found again for the same database, login and
// branch. The queries belong to the cache, but a caller may delete one. The cache then reads it again when it is next
// needed.
class TZelvarCacheQueryManager {
public:
    TZelvarCacheQueryManager() = default;
    ~TZelvarCacheQueryManager() { ClearAllQuery(); }
    TZelvarCacheQueryManager(const TZelvarCacheQueryManager&) = delete;
    TZelvarCacheQueryManager& operator=(const TZelvarCacheQueryManager&) = delete;

    // Returns the open query, or null for a table that can't be read.
    TXQuery* GetQuery(TZelModulPrm table);
    TXQuery* GetQuery(const QString& key);
    // The branch of the next query. -1 stands for the session's branch, and each GetQuery sets it back to that.
    int BranchID() const { return branch_; }
    void SetBranchID(int value) { branch_ = value; }

    // Adds or replaces a query. When `select` replaces one, the old query is deleted. The other two leave it open for
    // callers that still use it.
    void AddOrSetQuery(const QString& key, const QString& select);
    void AddOrSetQuery(const QString& key, const TXQuery& query);  // stores a copy
    void AddOrSetQuery(TZelModulPrm table, const TXQuery& query);
    bool RemoveQuery(const QString& key) { return queries_.erase(CacheKeyOf(key)) > 0; }  // doesn't delete the query
    bool RemoveQuery(TZelModulPrm table);
    int GetQueryCount() const;
    void ClearAllQuery();

private:
    QString CacheKeyOf(const QString& key) const;
    std::unique_ptr<TXQuery> CreateQuery(TZelModulPrm table) const;
    TXQuery* StoreQuery(const QString& key, std::unique_ptr<TXQuery> query);

    int branch_ = -1;
    std::map<QString, QPointer<TXQuery>> queries_;
    std::vector<QPointer<TXQuery>> createdQueries_;
};

// Returns the cache of the calling thread.
TZelvarCacheQueryManager& GetCacheQueryManager();

// Returns the open query of a table. `replacement` takes its place when the cache has none or `refresh` is set.
TXQuery* OpenCachedParamQuery(TZelModulPrm table, const TXQuery* replacement = nullptr, bool refresh = false,
                              int branch = -1);
