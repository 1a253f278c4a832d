#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>

#include "framework/reports/templates/dinamik_tarih.h"
#include "platform/runtime/object.h"

class TUserDefinedReportFieldsManager;

enum TRaporTaslakTipi { rttModulRaporlari, rttRaporModulu };  // templates of a report, or of the report module
enum TRaporTaslakYetkilendirmeTipi { tytBanaOzel, tytTumKullanicilar, tytGrupBazinda, tytKullaniciBazinda };
enum TRaporViewType { rvtSheet, rvtGrid, rvtPivot };

QString YetkilendirmeTipiToStr(TRaporTaslakYetkilendirmeTipi type);

// The values of a template that the tables store, except its blobs.
struct RaporTaslakValues {
    int Inckeyno = 0;          // this and the next are 0 until the template is saved
    int RapForDataSirano = 0;  // menus, tasks and results refer to this number
    TRaporTaslakTipi RaporTaslakTipi = rttModulRaporlari;
    int KullaniciNo = 0;  // number of the owner
    int ModulNo = 0, ProgramNo = 0;
    QString KullaniciAdi, ModulAd, ProgramAd;  // not stored

    int RapForDataPrgno = 0;
    QString RapForDataSirket, RapForDataSube, RapForDataRapno, RapForDataAciklama;
    int RapForDataKulno = 0;
    TDateTime RapForDataTarih = 0;
    bool RapForDataYtl1 = false, RapForDataYtl2 = true, RapForDataYtl3 = false, RapForDataYtl4 = false;

    TRaporTaslakYetkilendirmeTipi YetkilendirmeTipi = tytBanaOzel;
    QStringList YetkiliKullanicilar;  // numbers of users or of groups
    bool VarsayilanTaslak = false;    // whether it is the default of the session's user
    QString GrupAciklama;
    bool SubelerOrtak = false;
    bool ModulRaporunaEkle = false;
    int ModulRaporunaEklenecekModulNo = -1, ModulRaporunaEklenecekProgNo = -1;
    std::optional<TRaporTaslakDinamikTarihList> DinamikTarih;
    TRaporViewType RaporViewType = rvtSheet;
};

// A template: the selection of a report, saved under a name. Branches, views and user columns exist only in the general
// product line.
class TRaporTaslakBilgi : public TObject, public RaporTaslakValues {
public:
    explicit TRaporTaslakBilgi(TRaporTaslakTipi kind);  // a new template of the session's user and program
    ~TRaporTaslakBilgi() override;
    // Copies everything except the layout, the user columns and the publication.
    std::unique_ptr<TRaporTaslakBilgi> Clone();

    QByteArray& RapForDataOnSorgu();  // this and the next are read from the database on first use
    TUserDefinedReportFieldsManager* UserDefinedReportFieldsManager();
    std::optional<QByteArray> Layout;
    void LoadLayout();

    bool YetkilendirmeTipiListelimi() const { return YetkilendirmeTipi >= tytGrupBazinda; }
    QString YetkilendirmeTipiEkr() const { return YetkilendirmeTipiToStr(YetkilendirmeTipi); }
    QString VarsayilanTaslakEkr() const;
    bool IsOfSameReport(const TRaporTaslakBilgi& other) const;
    bool MayUserChange() const;  // whether the session's user owns the template or is an administrator
    nlohmann::ordered_json ToJson() const;

    // These return false after a database error; LastError contains it.
    bool SaveToDB(bool inTransaction = false);
    bool DeleteFromDB();
    QString LastError;

    // --- Publishing on the report server, in navigator/template_publication.cpp ---

    int WebNavigatorRaportId = 0;
    bool WebNavigatorReport() const { return WebNavigatorRaportId > 0; }
    void PublisAsNavigatorReport(const nlohmann::ordered_json& layout, nlohmann::ordered_json data);
    bool UpdateNavigatorReport(nlohmann::ordered_json data);  // false if the server hasn't accepted the data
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
