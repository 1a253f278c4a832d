#pragma once

#include <optional>

#include "framework/foundation/thread_session.h"
#include "framework/foundation/zdi_programs.h"
#include "framework/product_lines/integration_wrappers.h"
#include "platform/runtime/string_list.h"

class TG_VClass;
class TXQuery;

// The thread's session, if it belongs to the general line. TGVStackGlobal sets it.
extern constinit thread_local TG_VClass* ThreadGVSession;
// Returns the thread's session if it is one of the general line, otherwise null.
TG_VClass* GeneralSession();

enum TCariKulTipi { CktNormal = 0, CktIsletmeSube = 1, CktSubeli = 2 };
enum TCSKulTip { csTSYok = 0, csTarihVar = 1, csSubeVar = 2, csTSVar = 3 };

// A parameter that host and modules share: NAME reads it and SetNAME writes it. A QChar is "E" (yes) or "H" (no).
#define GV_PROPERTY(Type, Name, Source)                                   \
    Type Name() const { return FromBridge<Type>(FQvGV->Get_##Source()); } \
    void Set##Name(Type value) { FQvGV->Set_##Source(ToBridge(std::move(value))); }
// The same for a parameter that can be any letter. A blank means none.
#define GV_CODE(Name, Source)                                                                       \
    QChar Name() const { return QChar(std::max<uchar>(uchar(FQvGV->Get_##Source()), uchar(' '))); } \
    void Set##Name(QChar value) { FQvGV->Set_##Source(qint8(value.unicode())); }

// The session of the suite's general business line: its business unit, its branches, and the settings of its modules
// and their accounting.
class TG_VClass : public TBasisClass {
public:
    ~TG_VClass() override;

    int Zelvar_Sube() const;
    void SetZelvar_Sube(int branch) { SetTblWhrFNValue(branch); }
    // The branches of the business unit, without its head office.
    const TStrings& SubelerListesi() const { return FSubelerListesi; }
    int Sube_Sayisi() const { return FSubelerListesi.Count(); }
    int Sube_Kodu(int index) const;
    bool HoldingMi() const { return Isletme_Kodu() == 0; }
    bool ParamLoaded() const { return YuvarlamaBazi() != -1; }
    QString WhrIsletmeVal() const;

    GV_PROPERTY(QChar, Local_Depo, LocalWarehouse)
    GV_PROPERTY(QChar, Promosyon, Promotion)
    GV_PROPERTY(QChar, Fiat_Sistemi, PriceSystem)
    GV_PROPERTY(QChar, Birden_Fazla_Kasa, MultipleCash)
    GV_PROPERTY(quint8, Firma_Dov_Tipi, FirmFXType)
    GV_PROPERTY(QChar, Plasiyer_Var, SalesmanSystem)
    GV_PROPERTY(QChar, Doviz_Takibi, FXSystem)
    GV_PROPERTY(quint8, Doviz_Cevrim, FXRatio)
    GV_PROPERTY(QChar, CRapKod, CustomerReportCode)
    GV_PROPERTY(QChar, Mh_Hes_Ent, IntegratedAccountSystem)
    GV_PROPERTY(QString, kf_ent_borckod, FXIntegrationDebitCode)
    GV_PROPERTY(QString, kf_ent_alackod, FXIntegrationCreditCode)
    GV_PROPERTY(QChar, user_sor, AskUserIdOnIntegration)
    GV_PROPERTY(QChar, Seri_Takibi, SerialIDSystem)
    GV_PROPERTY(QChar, Karma_Koli_Uygulamasi, MixPackSystem)
    GV_PROPERTY(QChar, OzelHesapProjeKont, PrivateAccClosingByProject)
    GV_PROPERTY(bool, OzHesGostermesin, PrivateAccFormNotShow)
    GV_PROPERTY(bool, SubeDahilMaliyetSis, BranchIncludedCostingSystem)
    GV_PROPERTY(bool, RefKullanim, RefCodeSupport)
    GV_PROPERTY(TCariKulTipi, CariKulTipi, CAUsageType)
    GV_PROPERTY(QString, AlOTVKod, PurchaseOTVCode)
    GV_PROPERTY(QString, SatOTVKod, SalesOTVCode)
    GV_PROPERTY(bool, BankaEntegre, BankIntegrated)
    GV_PROPERTY(qint16, Isletme_Kodu, EntityCode)
    GV_PROPERTY(qint16, MerkezKodu, HeadQuarterCode)
    GV_PROPERTY(QString, Isletme_Adi, EntityTitle)
    GV_PROPERTY(bool, MerkezMi, IsHeadQuarter)
    GV_PROPERTY(bool, CokluSirket, MultipleCompany)
    GV_PROPERTY(int, YuvarlamaBazi, RoundScale)
    GV_PROPERTY(QChar, aliadeisk_mbaz, PurchaseRetDiscountPerItem)
    GV_PROPERTY(QChar, satiadeisk_mbaz, SalesRetDiscountPerItem)
    GV_CODE(aliadeisk_hangi_satkod, PurchaseRetDiscountSalesCodeId)
    GV_CODE(satiadeisk_hangi_satkod, SalesRetDiscountSalesCodeId)
    GV_CODE(alOtv_hangi_satkod, PurchOTVSalesCodeId)
    GV_CODE(SatOtv_hangi_satkod, SalesOTVSalesCodeId)
    GV_PROPERTY(QString, AlIadeOTVKod, PurchRetOTVCode)
    GV_PROPERTY(QString, SatIadeOTVKod, SalesRetOTVCode)
    GV_PROPERTY(QString, C_Yedek6, InventoryCASystemType_CBck6)
    GV_PROPERTY(QString, C_Yedek7, InventoryCASystemType_CBck7)
    GV_PROPERTY(QChar, Detay_Fiyat_Listesi, DetailedPriceList)

    // The smaller products have neither accounting by branch nor a variant configurator.
    bool SubeliMuhasebe() const { return !IsSmallProduct() && FQvGV->Get_BranchSupportAccounting(); }
    void SetSubeliMuhasebe(bool value) { FQvGV->Set_BranchSupportAccounting(ToBridge(value)); }
    bool EsnekYapVarMi() const { return !IsSmallProduct() && FQvGV->Get_VariantConfiguratorSystem(); }
    void SetEsnekYapVarMi(bool value) { FQvGV->Set_VariantConfiguratorSystem(ToBridge(value)); }
    TCSKulTip CSKulTip() const;
    void SetCSKulTip(TCSKulTip value) { FQvGV->Set_InventoryCASystemType(value); }
    QChar EsnekAcikTipi() const;  // how variants are described: K, A or Y
    void SetEsnekAcikTipi(QChar value);
    QChar MuhFisBas() const;  // whether vouchers are printed: E always, K if the user may
    void SetMuhFisBas(QChar value) { FQvGV->Set_PrintAccountingVoucher(QString(value)); }
    double KdvOranArr(int index) const;
    void SetKdvOranArr(int index, double value) { FQvGV->Get_InvoiceIntegration()->Set_VATRatio(index, value); }
    QString ResHesKod(int index) const { return FQvGV->Get_ReferenceCode(index); }
    void SetResHesKod(int index, const QString& value) { FQvGV->Set_ReferenceCode(index, value); }

    TMSenEnt& Ent_Ms() { return *FEnt_Ms; }
    TMCekEnt& Ent_Mc() { return *FEnt_Mc; }
    TBSenEnt& Ent_Bs() { return *FEnt_Bs; }
    TBCekEnt& Ent_Bc() { return *FEnt_Bc; }
    TCari_entegre& Ent_C() { return *FEnt_C; }
    TStok_entegre& Ent_S() { return *FEnt_S; }
    TFatura_entegre& Ent_F() { return *FEnt_F; }

    // Reads the parameters of the session's business unit and branch. After an error, the values that were read until
    // then stay.
    void ParamDoldur(TXQuery& ParamQ);
    // Registers the session's business unit and branch in the database. `Guncelle` false removes them again.
    void ZelSessionAyarla(bool Guncelle);
    void FillIslemHesKodlari() override;
    void FillZDIPrograms() override;

    bool CheckZDI(bool withPrograms = false) const override;
    void ChangeLookUpDefinition(TObject* LookUp) override;
    void InternalOpenMasterCard(const QString& CardCode) override;
    QString GetSGProviderClassName() const override { return u"TGVSGProvider"_s; }

protected:
    std::shared_ptr<IQvBasisClass> CreateQvGlobal() override;
    void SetQvBasisClass(std::shared_ptr<IQvBasisClass> interface) override;
    void DoAddTableNames() override;
    void DoAfterInit() override;
    void DoAfterHostCreate() override;

private:
    bool IsSmallProduct() const { return ZelvarPrgId() == 2 || ZelvarPrgId() == 3; }
    void ReadBranches(TXQuery& query);

    TStringList FSubelerListesi;
    std::shared_ptr<IGV> FQvGV;
    std::optional<TFatura_entegre> FEnt_F;
    std::optional<TStok_entegre> FEnt_S;
    std::optional<TCari_entegre> FEnt_C;
    std::optional<TBCekEnt> FEnt_Bc;
    std::optional<TBSenEnt> FEnt_Bs;
    std::optional<TMCekEnt> FEnt_Mc;
    std::optional<TMSenEnt> FEnt_Ms;
};

#undef GV_PROPERTY
#undef GV_CODE

// Returns the SELECT for the account codes that replace others in that business unit and branch. Unit 0, the holding,
// gets those of all units.
QString OperationAccountsSql(int businessUnit, int branch, bool isHeadOffice);
TIslemHesKodRec OperationAccountOf(const std::function<QString(QStringView column)>& row);

// Encodes or decodes the password of a dynamic program. When decoding, a text without the mark "#ZDI#" counts as plain,
// unless `Force` is set.
void ConvertZDIPassword(QString& Text, bool Encode, int Extra = 0, bool Force = false);

class TGVStackGlobal : public TBasisStackGlobal {
public:
    explicit TGVStackGlobal(const IDataGlobal& dataGlobal);
    void Activate() override;

protected:
    void ActivateFrom(const IDataGlobal& dataGlobal) override;

private:
    TG_VClass* FG_V;
};

class TGVSGProvider : public TBasisSGProvider {
    Q_OBJECT

public:
    std::shared_ptr<IStackGlobal> GetCurrentStackGlobal() const override;
    std::shared_ptr<IStackGlobal> GetStackGlobal(const IDataGlobal& dataGlobal) const override;
};

std::shared_ptr<IDataGlobal> GetGVDataGlobal();
std::shared_ptr<IStackGlobal> GetGVThreadStackGlobal();
// Returns the handle of the application's main window, or 0 without one.
quintptr ApplicationMainWindow();
