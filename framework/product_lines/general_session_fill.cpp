// Fills the general line's session from the company's parameter tables.

#include "framework/data/sql.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/product_lines/general_session.h"
#include "framework/services/program_parameters.h"
#include "platform/runtime/clock.h"

namespace {

// Reads the columns of a query as different types. When the query has no row, its columns are empty.
struct Columns {
    TXQuery& query;

    bool Open(const QString& select) const { return query.RecSQL(TXQuery::SQLWithNoLock(select)); }
    bool Has(QStringView name) const { return query.FindField(name); }
    QString Text(QStringView name) const { return query.FieldByName(name)->AsString(); }
    int Number(QStringView name) const { return int(query.FieldByName(name)->AsInteger()); }
    QChar YesNo(QStringView name) const { return FirstCharOr(Text(name), u'H'); }
    QChar Upper(QStringView name) const { return YesNo(name).toUpper(); }
    bool IsYes(QStringView name) const { return YesNo(name) == u'E'; }
    bool IsUpperYes(QStringView name) const { return Upper(name) == u'E'; }
    bool IsOne(QStringView name) const { return Number(name) == 1; }
    QChar Letter(QStringView name) const { return FirstCharOr(Text(name), u' '); }
    QChar Digit(QStringView name) const { return QString::number(Number(name)).front(); }
};

QString NumberedColumn(QStringView column, int index) { return column.toString() + QString::number(index); }

// FROM sets a property from the given column, SAME from the column with the property's own name.
#define FROM(target, Property, Reading, column) target.Set##Property(c.Reading(u"" #column))
#define SAME(target, Property, Reading) FROM(target, Property, Reading, Property)

// clang-format off
void ReadModules(TG_VClass& s, const Columns& c) {
    SAME(s, Local_Depo, YesNo);            SAME(s, Promosyon, YesNo);         SAME(s, Fiat_Sistemi, YesNo);
    SAME(s, Birden_Fazla_Kasa, YesNo);     SAME(s, Firma_Dov_Tipi, Number);   SAME(s, Plasiyer_Var, YesNo);
    SAME(s, Doviz_Takibi, YesNo);          SAME(s, Doviz_Cevrim, Number);     SAME(s, CRapKod, YesNo);
    SAME(s, Mh_Hes_Ent, YesNo);            SAME(s, kf_ent_borckod, Text);     SAME(s, kf_ent_alackod, Text);
    SAME(s, user_sor, YesNo);              SAME(s, Otomatik_Islem_Tipi, YesNo);
    SAME(s, IleriGuvenlikSistemi, Upper);  SAME(s, WorkPlaceVarMi, IsUpperYes);

    FROM(s, DokumanSistemi, Number, DOKUMAN);           FROM(s, aliadeisk_mbaz, Letter, YEDEK18);
    FROM(s, aliadeisk_hangi_satkod, Digit, YEDEK21);    FROM(s, satiadeisk_hangi_satkod, Digit, YEDEK22);
    FROM(s, alOtv_hangi_satkod, Digit, YEDEK23);        FROM(s, SatOtv_hangi_satkod, Digit, YEDEK24);
    FROM(s, AlOTVKod, Text, YEDEK1);                    FROM(s, SatOTVKod, Text, YEDEK2);
    FROM(s, AlIadeOTVKod, Text, YEDEK3);                FROM(s, SatIadeOTVKod, Text, YEDEK4);
    FROM(s, TamSayiParaBr, Text, YEDEK6);               FROM(s, OndalikParaBr, Text, YEDEK7);
    FROM(s, Proje_Uygulamasi, Upper, YEDEK11);          FROM(s, Seri_Takibi, Upper, YEDEK12);
    FROM(s, EnterSupport, YesNo, YEDEK14);              FROM(s, KurFarkiIsle, YesNo, YEDEK15);
    FROM(s, Karma_Koli_Uygulamasi, YesNo, YEDEK16);     FROM(s, OzelHesapProjeKont, YesNo, YEDEK17);
    FROM(s, MessageBeep, IsYes, YEDEK18);               FROM(s, OzHesGostermesin, IsYes, YEDEK19);
    FROM(s, BankaEntegre, IsYes, YEDEK20);              FROM(s, FocusColor, Number, YEDEK31);
    FROM(s, ZDIVarMi, IsOne, YEDEK34);                  FROM(s, ZFDVarMi, IsUpperYes, FORMBAZIGUVENLIK);
    FROM(s, EPosta_Uygulamasi, YesNo, EPOSTAVAR);       FROM(s, Detay_Fiyat_Listesi, YesNo, DETAYLI_FIAT_LISTESI);
    FROM(s, SMTPServerName, Text, SMTPSNAME);           FROM(s, SMTPUserName, Text, SMTPUNAME);
}

void ReadAccounts(TG_VClass& s, const Columns& c) {
    SAME(s.Muh_Ozel(), Hes_Sev_Sab, YesNo);  SAME(s.Muh_Ozel(), Hs_Sev, Number);
    for (int level = 1; level <= 8; ++level) s.Muh_Ozel().Set_Seviyeler(level, c.Number(NumberedColumn(u"SEVIYELER", level)));

    SAME(s.Ent_Ms(), msen_ent, YesNo);      SAME(s.Ent_Ms(), msen_hes_kod, Text);
    SAME(s.Ent_Mc(), mcek_ent, YesNo);      SAME(s.Ent_Mc(), mcek_hes_kod, Text);
    SAME(s.Ent_Bs(), bsen_ent, YesNo);      SAME(s.Ent_Bs(), bsen_hes_kod, Text);
    SAME(s.Ent_Bc(), bcek_ent, YesNo);      SAME(s.Ent_Bc(), bcek_hes_kod, Text);
    SAME(s.Ent_C(), muh_mustd, YesNo);      SAME(s.Ent_C(), must_hes_kod, Text);
    SAME(s.Ent_C(), muh_satd, YesNo);       SAME(s.Ent_C(), sat_hes_kod, Text);
    SAME(s.Ent_S(), alis_hes_det, YesNo);   SAME(s.Ent_S(), alis_hes_kod, Text);   SAME(s.Ent_S(), iadeal_hes_kod, Text);
    SAME(s.Ent_S(), satis_hes_det, YesNo);  SAME(s.Ent_S(), satis_hes_kod, Text);  SAME(s.Ent_S(), iadesat_hes_kod, Text);
    SAME(s.Ent_S(), sat_hes_kod1, Text);    SAME(s.Ent_S(), sat_hes_kod2, Text);   SAME(s.Ent_S(), sat_hes_kod3, Text);
}

void ReadInvoices(TFatura_entegre& f, const Columns& c) {
    SAME(f, satis_fatura_ent, YesNo);     SAME(f, alis_fatura_ent, YesNo);      SAME(f, depo_trans_ent, YesNo);
    SAME(f, okod1_satmuhkodd, YesNo);     SAME(f, sat_isk_ent, YesNo);          SAME(f, alis_isk_ent, YesNo);
    SAME(f, ozelkod2degisim, YesNo);      SAME(f, ozelkod2degeri, Letter);      SAME(f, mik_muha_gecsin, YesNo);
    SAME(f, sat_isk_al_degis, YesNo);     SAME(f, birden_fazla_kdv, YesNo);     SAME(f, kac_kdv, Number);
    SAME(f, malbazinda_iskonto, YesNo);   SAME(f, hangi_iskonto, Letter);       SAME(f, hangi_miktar, Letter);
    SAME(f, alisk_mbaz, Letter);          SAME(f, satisk_mbaz, Letter);         SAME(f, malBazKdv, Letter);
    SAME(f, alisk_hangi_satkod, Letter);  SAME(f, satisk_hangi_satkod, Letter);

    SAME(f, iadekdvind_1, Text);  SAME(f, iadekdvind_2, Text);  SAME(f, iadekdvind_3, Text);  SAME(f, iadekdvind_4, Text);
    SAME(f, iadekdvind_5, Text);  SAME(f, iadekdvind_6, Text);  SAME(f, iadekdvind_7, Text);
    SAME(f, iadekdvode_1, Text);  SAME(f, iadekdvode_2, Text);  SAME(f, iadekdvode_3, Text);  SAME(f, iadekdvode_4, Text);
    SAME(f, iadekdvode_5, Text);  SAME(f, iadekdvode_6, Text);  SAME(f, iadekdvode_7, Text);

    FROM(f, satis_kod_adeti, Number, SATIS_KOD_ADEDI);
    FROM(f, kod2_kdv, YesNo, OZELKOD2BAZKDV);
    FROM(f, yuvarlamakodu, Text, YUVARLAMA_KODU);
}
// clang-format on

void ReadLists(TG_VClass& s, const Columns& c) {
    TFatura_entegre& invoices = s.Ent_F();
    for (int i = 1; i <= 4; ++i) {
        invoices.Set_CodeValue(i, c.Letter(NumberedColumn(u"KODUN_DEGERI_", i)));
        invoices.Set_SalesCode(i, c.Letter(NumberedColumn(u"SATIS_KODU_", i)));
    }
    for (int i = 1; i <= 2; ++i) {
        invoices.Set_PurchaseCostCode(i, c.Text(NumberedColumn(u"ALISM_HES_KOD_", i)));
        invoices.Set_SalesCostCode(i, c.Text(NumberedColumn(u"SATISM_HES_KOD_", i)));
    }
    for (int i = 1; i <= 7; ++i) {
        s.SetKdvOranArr(i, c.query.FieldByName(NumberedColumn(u"KDV_ORAN_", i))->AsFloat());
        invoices.Set_DiscountedVATAccCode(i, c.Text(NumberedColumn(u"IND_KDV_HES_KOD_", i)));
        invoices.Set_PromiseVATAccCode(i, c.Text(NumberedColumn(u"TAHED_KDV_HES_KOD_", i)));
    }
}

// Reads settings that depend on the product, on the version of the database, or on another setting.
void ReadSwitches(TG_VClass& s, const Columns& c) {
    constexpr int buttonFace = int(0xFF00000F);
    const TOnayliVer& version = s.OnayliVer();
    s.Setsatiadeisk_mbaz(c.IsOne(u"YEDEK25") ? u'E' : u'H');
    s.SetScriptSystemEnabled(s.ZelvarPrgId() == 0 && c.Has(u"SCRIPTSYSTEM") && c.Text(u"SCRIPTSYSTEM") == u"E");
    s.ZPM.CanRunZPM = c.IsYes(u"YEDEK60");
    s.SetFormColor(c.Number(u"YEDEK32") != 0 ? c.Number(u"YEDEK32") : buttonFace);
    s.SetSMTPUserPassword(UnscrambleText(c.Text(u"SMTPUPWD")));
    if (version.IsAtLeast(9, 0, 26)) FROM(s.Ent_F(), alacakyuvarlamakodu, Text, YUVARLAMA_KODU_ALACAK);
    s.SetIslTipBazHesKodDegisim(c.Text(u"ISLTIPBAZHESKODDEGISIM") == u"E");
    if (s.IslTipBazHesKodDegisim()) s.FillIslemHesKodlari();
    switch (c.YesNo(u"HIZLIREHBERKULLAN").unicode()) {
        case u'D': s.SetLookUpType(lutLikeDOS); break;
        case u'E': s.SetLookUpType(lutNoSort); break;
        case u'H': s.SetLookUpType(lutDefault); break;
        default: break;
    }
    if (!version.IsAtLeast(3, 0, 10) || s.TamSayiParaBr().trimmed().isEmpty()) {
        s.SetTamSayiParaBr(u"TL"_s);
        s.SetOndalikParaBr(s.YTLSirket() ? u"Kr"_s : QString());
    }

    const bool supportsIntegration =
        version.IsAtLeast(5, 0, 2) && c.Has(u"MUHENTEG") && c.Has(u"MUHCEVRIMICI") && c.Has(u"MUHTERSKAYIT");
    s.SetMuhEnteg(supportsIntegration && c.IsOne(u"MUHENTEG"));
    s.SetMuhCevrimIci(supportsIntegration && c.IsOne(u"MUHCEVRIMICI"));
    s.SetMuhTersKayit(supportsIntegration && c.IsOne(u"MUHTERSKAYIT"));
    if (supportsIntegration) FROM(s, MuhFisBas, YesNo, FISBAS);
    SAME(s, KulHakDevir, YesNo);
    if (!version.IsAtLeast(9, 0, 34)) return;
    FROM(s, YetkiTalepSistemi, YesNo, YETKITALEPSIS);
    FROM(s, YetkiTalepKullanici, Text, YETKITALEPKULLAN);
}

// Returns the kind of currency accounting. The smaller products know fewer kinds. Some pairs of a kind and a
// `totalling` method count as a simpler kind.
QChar CurrencyAccountingKind(QChar stored, const QString& totalling, int product) {
    const bool isKnown = product == 0 || u"EIT"_s.contains(stored) || (product == 1 && stored == u'F');
    const QChar kind = isKnown ? stored : QChar(u'T');
    const QString pair = kind + totalling;
    if (pair == u"II" || pair == u"EE" || pair == u"BB") return u'T';
    if (pair == u"IH" || pair == u"EH" || pair == u"BI" || pair == u"BE") return u'I';
    return kind == u'N' ? QChar(u'F') : kind;
}

void ReadUnitParameters(TG_VClass& s, const Columns& c) {
    const Raw unit{s.WhrIsletmeVal()};
    c.Open(Sql(u"SELECT DOVIZLI_MUHASEBE, REF, YEDEK4,YEDEK8 FROM TBLMUHAPRM WHERE %1", unit));
    FROM(s, SubeliMuhasebe, IsYes, YEDEK4);
    s.SetDovizli_Muhasebe(
        CurrencyAccountingKind(FirstCharOr(c.Text(u"DOVIZLI_MUHASEBE"), u'T'), c.Text(u"YEDEK8"), s.ZelvarPrgId()));
    FROM(s, RefKullanim, IsYes, REF);

    c.Open(Sql(u"SELECT C_YEDEK1 FROM TBLCARIPARAM WHERE %1", unit));
    const int usage = c.Text(u"C_YEDEK1").toInt();
    s.SetCariKulTipi(usage == CktIsletmeSube || usage == CktSubeli ? TCariKulTipi(usage) : CktNormal);

    c.Open(
        Sql(u"SELECT OZEL_MALIYET, C_YEDEK2, C_YEDEK5 ESNEKYAP, C_YEDEK6, C_YEDEK7, C_YEDEK8 ESNACIKTIP FROM "
            "TBLSTOKPARAM WHERE %1",
            unit));
    FROM(s, EsnekYapVarMi, IsYes, ESNEKYAP);
    s.SetEsnekAcikTipi(FirstCharOr(c.Text(u"ESNACIKTIP"), u'Y'));
    FROM(s, OzelMaliyet, YesNo, OZEL_MALIYET);
    FROM(s, SubeDahilMaliyetSis, IsYes, C_YEDEK2);
    SAME(s, C_Yedek6, Text);
    SAME(s, C_Yedek7, Text);
}

void ReadLogSettings(TG_VClass& s, const Columns& c) {
    c.Open(Sql(u"SELECT LOGTUTULSUN, RAPLOGAYAZILSIN, DUZELTESKITUT FROM TBLLOGPARAM WHERE %1", Raw(s.WhereXValue())));
    const auto isOn = [&](QStringView column) { return !s.DBReadOnly() && c.Text(column) == u"1"; };
    s.SetLog_Tutulacak(isOn(u"LOGTUTULSUN") ? u'E' : u'H');
    s.SetOldLogRec(isOn(u"DUZELTESKITUT") ? u'E' : u'H');
    s.SetRapLogYazilsin(isOn(u"RAPLOGAYAZILSIN"));
}

void ReadDiscountAccounts(TG_VClass& s, const Columns& c) {
    TFatura_entegre& invoices = s.Ent_F();
    if (invoices.ozelkod2degisim() == u'E') return;
    try {
        if (!c.Open(Sql(u"select * from TBLFATUISK where %1 and ozelkod2degeri Is Null", Raw(s.WhereXValue())))) return;
        invoices.Setozelkod2degeri(u' ');
        for (int i = 1; i <= 5; ++i) {
            invoices.Set_PurchaseAccCode(i, c.Text(NumberedColumn(u"ALIS_HES_KOD_", i)));
            invoices.Set_SalesDiscountAccCode(i, c.Text(NumberedColumn(u"VERISK_HES_KOD_", i)));
        }
    } catch (const Exception&) {
        // A company without the invoice module has no such table.
    }
}

}  // namespace

void TG_VClass::ParamDoldur(TXQuery& ParamQ) {
    constexpr int desktopModule = 100;
    const Columns c{ParamQ};
    DefaultDBValues().SetText(Sql(u"SUBE_KODU=%1\r\nISLETME_KODU=%2", Zelvar_Sube(), Isletme_Kodu()));
    if (const auto parameters = PrgParam()) parameters->LoadPrgItems();

    const QString company = UpperAscii((DataBaseType() == dtOracle ? DB_UserName() : DataBaseName()).trimmed());
    const bool hasRow = c.Open(
        Sql(u"Select PRM.*, SIRK.SIRKETYILI ZELSIRKETYILI From TBLPARAM PRM LEFT OUTER JOIN %1 SIRK ON (SIRK.SIRKET = "
            "%2 ) where %3",
            Raw(GetCrossDBTableName(u"ZELVAR"_s, u"SIRKETLER30"_s)), company, Raw(WhereXValue())));
    const int year = c.Number(u"ZELSIRKETYILI");
    SetSirketYili(year == 0 && ZelvarPrgId() == 3 ? DecodeDate(Today()).year : year);
    SetYuvarlamaBazi(hasRow ? c.Number(u"YEDEK33") : -1);
    ReadModules(*this, c);
    ReadAccounts(*this, c);
    ReadInvoices(Ent_F(), c);
    ReadLists(*this, c);
    ReadSwitches(*this, c);

    ReadUnitParameters(*this, c);
    ReadLogSettings(*this, c);
    SetZelvar_Modul(desktopModule);
    ReadDiscountAccounts(*this, c);
    ReadBranches(ParamQ);
    SetZelvarSMSAcik(ZelPrgParams(piSMS).GetParam(u"SMSACIK"_s) == u"E");
    DoAfterHostCreate();
}

void TG_VClass::ReadBranches(TXQuery& query) {
    const Columns c{query};
    FSubelerListesi.Clear();
    c.Open(Sql(u"SELECT SUBE_KODU, MERKEZMI FROM TBLSUBELER Where SUBE_KODU > -1 AND AKTIF = 'E' AND ISLETME_KODU = %1",
               Isletme_Kodu()));
    for (; !query.Eof(); query.Next()) {
        if (c.Text(u"MERKEZMI") == u"E")
            SetMerkezKodu(qint16(c.Number(u"SUBE_KODU")));
        else
            FSubelerListesi.Add(c.Text(u"SUBE_KODU"));
    }
    // Writes the list to the session interface and reads it back, because the host's copy counts.
    FQvGV->Set_BranchIDs(FSubelerListesi.DelimitedText());
    FSubelerListesi.SetDelimitedText(FQvGV->Get_BranchIDs());
}
