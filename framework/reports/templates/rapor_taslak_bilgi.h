#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>

#include "framework/reports/templates/dinamik_tarih.h"
#include "platform/runtime/object.h"

class TUserDefinedReportFieldsManager;

enum TRaporTaslakTipi { rttModulRaporlari, rttRaporModulu };  // of one report, or of a program of the report module
enum TRaporTaslakYetkilendirmeTipi { tytBanaOzel, tytTumKullanicilar, tytGrupBazinda, tytKullaniciBazinda };
enum TRaporViewType { rvtSheet, rvtGrid, rvtPivot };

QString YetkilendirmeTipiToStr(TRaporTaslakYetkilendirmeTipi type);

// What the tables say of a template, but for its blobs.
struct RaporTaslakValues {
    int Inckeyno = 0;          // both 0 until it is saved
    int RapForDataSirano = 0;  // by which menus, tasks and results know it
    TRaporTaslakTipi RaporTaslakTipi = rttModulRaporlari;
    int KullaniciNo = 0;  // the owner
    int ModulNo = 0, ProgramNo = 0;
    QString KullaniciAdi, ModulAd, ProgramAd;  // never written

    int RapForDataPrgno = 0;
    QString RapForDataSirket, RapForDataSube, RapForDataRapno, RapForDataAciklama;
    int RapForDataKulno = 0;
    TDateTime RapForDataTarih = 0;
    bool RapForDataYtl1 = false, RapForDataYtl2 = true, RapForDataYtl3 = false, RapForDataYtl4 = false;

    TRaporTaslakYetkilendirmeTipi YetkilendirmeTipi = tytBanaOzel;
    QStringList YetkiliKullanicilar;  // numbers of users or of groups
    bool VarsayilanTaslak = false;    // of the session's user
    QString GrupAciklama;
    bool SubelerOrtak = false;
    bool ModulRaporunaEkle = false;
    int ModulRaporunaEklenecekModulNo = -1, ModulRaporunaEklenecekProgNo = -1;
    std::optional<TRaporTaslakDinamikTarihList> DinamikTarih;
    TRaporViewType RaporViewType = rvtSheet;
};

// A selection of a report that is kept under a name. Branches, views and users' columns exist in the general product
// line alone.
class TRaporTaslakBilgi : public TObject, public RaporTaslakValues {
public:
    explicit TRaporTaslakBilgi(TRaporTaslakTipi kind);  // a new one of the session's user and program
    ~TRaporTaslakBilgi() override;
    // Without layout, users' columns and publication.
    std::unique_ptr<TRaporTaslakBilgi> Clone();

    QByteArray& RapForDataOnSorgu();  // read when it is first asked for, as the next is
    TUserDefinedReportFieldsManager* UserDefinedReportFieldsManager();
    std::optional<QByteArray> Layout;
    void LoadLayout();

    bool YetkilendirmeTipiListelimi() const { return YetkilendirmeTipi >= tytGrupBazinda; }
    QString YetkilendirmeTipiEkr() const { return YetkilendirmeTipiToStr(YetkilendirmeTipi); }
    QString VarsayilanTaslakEkr() const;
    bool IsOfSameReport(const TRaporTaslakBilgi& other) const;
    bool MayUserChange() const;  // he owns it, or administers
    nlohmann::ordered_json ToJson() const;

    // False when the database refused; LastError says why.
    bool SaveToDB(bool inTransaction = false);
    bool DeleteFromDB();
    QString LastError;

    // --- On the report server: navigator/template_publication.cpp ---

    int WebNavigatorRaportId = 0;
    bool WebNavigatorReport() const { return WebNavigatorRaportId > 0; }
    void PublisAsNavigatorReport(const nlohmann::ordered_json& layout, nlohmann::ordered_json data);
    bool UpdateNavigatorReport(nlohmann::ordered_json data);  // false when the server has not taken them
    void DeleteNavigatorReport(bool rewritesRow);

private:
    void SaveRapForData();
    void SaveRaporTaslak();
    void SaveYetkililer() const;
    void SaveVarsayilan() const;
    void ClearOtherDefaults() const;
    int GetModulRaporuProgNo() const;
    std::optional<QByteArray> ReadBlob(const QString& field) const;
    void WriteBlob(const QString& field, const QByteArray& content) const;
    void SaveCustomColumns() const;

    std::optional<QByteArray> onSorgu_;
    std::unique_ptr<TUserDefinedReportFieldsManager> columns_;
};
