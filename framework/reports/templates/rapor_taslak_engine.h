#pragma once

#include "framework/reports/templates/rapor_taslak_bilgi.h"

using RaporTaslak = std::shared_ptr<TRaporTaslakBilgi>;

struct TRaporTaslakBilgiKayitResult {
    enum { krtOk, krtNotOK } KayitResultType = krtOk;
    QString MessageString;
    enum { rmrtNone, rmrtError, rmrtUnsuccessfulDBOpr, rmrtEksikYetki } MessageReasonType = rmrtNone;

    bool IsOk() const { return KayitResultType == krtOk; }
};

struct TRaporTaslakSecimResult {
    enum { srtNone, srtFromFile, srtFromDatabase, srtTaslakBulunamadi } SecimResultTipi = srtNone;
    RaporTaslak RaporTaslakBilgi;
};
TRaporTaslakSecimResult LoadRaporTaslakSecim(int sirano);

// Finds, saves and deletes templates.
class TRaporTaslakEngine {
public:
    bool ZelTransaction = true;
    std::vector<RaporTaslak> UserRaporTaslakBilgiList;

    // Whosever it is. Null when there is none, or it cannot be read.
    static RaporTaslak FindRaporTaslakBilgi(int sirano);
    static RaporTaslak FindByRapForDataSiraNo(int sirano) { return FindRaporTaslakBilgi(sirano); }
    static RaporTaslak FindTemplateForUser(int sirano);  // null as well when the user may not see it

    // The list becomes those that the user may see.
    void FillUserRaporTaslakBilgiListForModulRaporlari(const QString& reportId);
    void FillUserRaporTaslakBilgiListForRaporModulu();
    void FillUserRaporTaslakBilgiListForJustModulNoProgNo(int module, int program, bool onlyModule);

    TRaporTaslakBilgiKayitResult RaporTaslakBilgiKaydet(const RaporTaslak& taslak);
    TRaporTaslakBilgiKayitResult RaporTaslakBilgiSil(RaporTaslak taslak);
    TRaporTaslakBilgiKayitResult TumRaporTaslakBilgileriniSil();  // those that are refused stay in the list
};
