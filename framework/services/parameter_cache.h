#pragma once

#include <QPointer>
#include <map>

#include "framework/data/xquery.h"

// The parameter tables of the suite's programs. The numbers are known outside.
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
//
// Each thread has its own, as it has its own connection; a query is found again for the same database, login and
// branch. The queries belong to the cache, but whoever gets one may free it: it is then read anew when next asked for.
class TZelvarCacheQueryManager {
public:
    TZelvarCacheQueryManager() = default;
    ~TZelvarCacheQueryManager() { ClearAllQuery(); }
    TZelvarCacheQueryManager(const TZelvarCacheQueryManager&) = delete;
    TZelvarCacheQueryManager& operator=(const TZelvarCacheQueryManager&) = delete;

    // The open query; none for a table that cannot be read.
    TXQuery* GetQuery(TZelModulPrm table);
    TXQuery* GetQuery(const QString& key);
    // Of the next query; -1, as after each, for the session's.
    int BranchID() const { return branch_; }
    void SetBranchID(int value) { branch_ = value; }

    // An entry that is replaced stays open for those who have it.
    void AddOrSetQuery(const QString& key, const QString& select);
    void AddOrSetQuery(const QString& key, const TXQuery& query);  // a copy
    void AddOrSetQuery(TZelModulPrm table, const TXQuery& query);
    bool RemoveQuery(const QString& key) { return queries_.erase(CacheKeyOf(key)) > 0; }  // without freeing it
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

// The calling thread's.
TZelvarCacheQueryManager& GetCacheQueryManager();

// The open query of a table. A given one takes its place when the cache has none or shall be refreshed.
TXQuery* OpenCachedParamQuery(TZelModulPrm table, const TXQuery* replacement = nullptr, bool refresh = false,
                              int branch = -1);
