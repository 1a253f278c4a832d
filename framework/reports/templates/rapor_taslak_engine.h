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

    // Finds a template of any user. Null if there is none or it can't be read.
    static RaporTaslak FindRaporTaslakBilgi(int sirano);
    static RaporTaslak FindByRapForDataSiraNo(int sirano) { return FindRaporTaslakBilgi(sirano); }
    static RaporTaslak FindTemplateForUser(int sirano);  // also null if the user may not see it

    // These fill the list with the templates that the user may see.
    void FillUserRaporTaslakBilgiListForModulRaporlari(const QString& reportId);
    void FillUserRaporTaslakBilgiListForRaporModulu();
    void FillUserRaporTaslakBilgiListForJustModulNoProgNo(int module, int program, bool onlyModule);

    TRaporTaslakBilgiKayitResult RaporTaslakBilgiKaydet(const RaporTaslak& taslak);
    TRaporTaslakBilgiKayitResult RaporTaslakBilgiSil(RaporTaslak taslak);
    TRaporTaslakBilgiKayitResult TumRaporTaslakBilgileriniSil();  // templates that can't be deleted stay in the list
};
