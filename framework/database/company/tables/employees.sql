-- Employees: the card and its additional tables, family, employment history.

CREATE TABLE TBLSICIL (
    ISYERI varchar(8), SICILNO varchar(15), ADI varchar(50), SOYADI varchar(50), GIRISTAR date, CIKISTAR date,
    BUNYE_GIRTAR date, TERFITARIH date, GRUP varchar(8), KOD1 varchar(8), KOD2 varchar(8), KOD3 varchar(8),
    KOD4 varchar(8), KOD5 varchar(8), DETAY_KOD varchar(15), GOREVI varchar(50), GOREV_KODU varchar(8),
    UNVAN varchar(50), MESLEGI varchar(10), SSK_NO varchar(15), EMEK_NO varchar(15), TAS_HESNO varchar(15),
    MERNISNO varchar(15), TAHSILI char(1), KUL_NUMERIC_4 float, SICGV_MAT float, SICGV_KUM float, SICKALANIND float,
    SICUCRETI float, SICFATTUT float, SICOZELINDMAT float, SICOZELINDGV float, SICASGKUMGV_MAT float,
    SICASGGV_IND float, SICASGDV_IND float, SICUCRET_NEVI char(1), K6111_GM10_TERKIN char(1),
    K6111_GM10_TERKIN_TARIH date, K6111_GM10_TERKIN_SURE int, EMAIL varchar(100), KISISELMAIL varchar(100), OZLUKID int,
    SIGORTA_ILK_GIR_TAR date, EMEKLILIK_TARIHI date, EVADRBULVAR varchar(50), EVADRSOKAK varchar(50),
    EVADRDISKAPINO varchar(15), EVADRICKAPINO varchar(15), EVADRKOY varchar(50), EVADRCADDE varchar(50), EVSEMT int,
    EVILCE int, EVIL varchar(15), EVPOSTAKODU varchar(15), SSK_DURUM char(1) DEFAULT 'N', KUL_NUMERIC_1 float,
    KUL_NUMERIC_2 float, KUL_NUMERIC_3 float, KUL_STRING_1 varchar(50), KUL_STRING_2 varchar(50),
    KUL_STRING_3 varchar(50), KUL_STRING_4 varchar(50), SICSSKKANUN varchar(5), SICSSKBELGE varchar(2),
    SAKATLIK_DRC smallint, MEDENIHAL char(1), GOCMEN char(1), IND_DILEK char(1), COCUK_ADEDI int, OKUL_ONCESI_COCUK int,
    ILKOKUL_COCUK int, ORTA_COCUK int, LISE_COCUK int, YUKSEK_COCUK int, ARGE_MUAF_ORAN float,
    ARGE_DAMGAMUAF_ORAN float, GV_TERKIN float, ISVR_TERKIN float, K5763_M20_TERKIN char(1), K5763_M24_TERKIN char(1),
    GECINDORAN float, K6486_TERKIN char(1), K6645_TERKIN char(1), KHK687_SGK_TERKIN char(1), KHK687_GV_TERKIN char(1),
    KHK687_DV_TERKIN char(1), K5921_GM9_TERKIN char(1), K5921_EM2_TERKIN char(1), YEDEK1_TERKIN float,
    YEDEK2_TERKIN float, SICKES_KUM_AY smallint, K4447_GM19_TERKIN char(1), K7166_M8_TERKIN char(1),
    K7256_M28_TERKIN char(1), K4447_M30_TERKIN char(1), K4447_GM26_TERKIN char(1), K4447_GM19_TERKIN_TARIH date,
    K7166_M8_TERKIN_TARIH date, K7256_M28_TERKIN_TARIH date, K4447_M30_TERKIN_TARIH date, K4447_GM26_TERKIN_TARIH date,
    K4447_GM19_TERKIN_SURE int, K7166_M8_TERKIN_SURE int, K7256_M28_TERKIN_SURE int, K4447_M30_TERKIN_SURE int,
    K4447_GM26_TERKIN_SURE int, K4447_GM26_TERKIN_GUN int, SSK_ISZ_ISVR_TESVIK char(1), SICUCUS_GOR char(1),
    SICBORDRO_SIFRE varchar(50), IHBAR_VAR char(1), CINSIYET char(1), KAYITTAR datetime, KAYITYAPAN varchar(50),
    UPDATETAR datetime, UPDATEYAPAN varchar(50), AYRILIS_KODU varchar(10), AYRILIS_NEDENI varchar(250),
    ILKISYERI varchar(8), ILKSICILNO varchar(15), DOG_TARIH date, YABANCIKIMLIKNO varchar(15),
    NUFUS_DAIRESI varchar(50), SERI_NO varchar(15), KAYIT_NO varchar(15), ADRES varchar(255), TEL varchar(50),
    ISLETME_KODU smallint, CARIMUHKOD varchar(35), SICNETI float, SICNETTENGIT char(1), SICDOVIZ_CINSI smallint,
    SICDOVIZ_MAAS float, SICASGARI_UCRETLI char(1), FATTUT float, BANKA_1 varchar(10), BANKA_2 varchar(10),
    BANKA_3 varchar(10), BANKA_4 varchar(10), SUBE_1 varchar(10), SUBE_2 varchar(10), SUBE_3 varchar(10),
    SUBE_4 varchar(10), HESAP_1 varchar(30), HESAP_2 varchar(30), HESAP_3 varchar(30), HESAP_4 varchar(30),
    IBAN_1 varchar(26), IBAN_2 varchar(26), IBAN_3 varchar(26), IBAN_4 varchar(26), SICTAS_VAR char(1),
    K6322_TERKIN_ISVEREN char(1), K6322_TERKIN_ISCI char(1), K6322_GV_TERKIN char(1), K4447_M30_DAHIL char(1),
    SICKES_KUM_ISCI float, SICKES_KUM_ISVR float, DOG_YERI varchar(50), UYRUGU varchar(50), BABAADI varchar(50),
    ANAADI varchar(50), ESADI varchar(50), NUFUS_IL varchar(50), NUFUS_ILCE varchar(50), NUFUS_MAH varchar(50),
    NUFUS_KOY varchar(50), CILT_NO varchar(50), SAYFA_NO varchar(50), KUTUK_NO varchar(50), VERILISTAR date,
    KANGRUBU varchar(50), VERGIDAIRE varchar(50), VERGINO varchar(15), ILKSOYADI varchar(50), EKKIDEMGUNSAY int,
    DEGISENDEGER char(1), HRINTCODE int, ARGE_CALISMA_SURE smallint,
    PRIMARY KEY (ISYERI, SICILNO));

CREATE TABLE TBLSICILEK (
    ISYERI varchar(8), SICILNO varchar(15), I_YEDEK1 smallint, ACIKLAMA varchar(4000), ISTIHDAM char(1),
    C_YEDEK1 char(1), KISMIGUN smallint, B_YEDEK1 smallint, L_YEDEK1 smallint, CEPTEL varchar(20),
    PRIMARY KEY (ISYERI, SICILNO));

CREATE TABLE ES_COCUK (
    ISYERI varchar(8), SICILNO varchar(15), TUR int, ADI varchar(50), SADI varchar(50), DTAR date, DYER varchar(50),
    ADRES varchar(255), CINSIYET char(1), MERNISNO varchar(15), UYRUGU varchar(20), TAHSILI char(1),
    EVLATDURUMU varchar(2), ASGDAHIL char(1), OKULKAYITTAR date, OKULADI varchar(50), SINIFI varchar(20),
    PRIMARY KEY (ISYERI, SICILNO, TUR));

CREATE TABLE TBLGIRCIK (
    ISYERI varchar(8), SICILNO varchar(15), GIRISTAR date, CIKISTAR date, AYRILIS_KODU varchar(10),
    AYRILIS_NEDENI varchar(250), ESKI_ISYERI varchar(8), ESKI_SICILNO varchar(15), ILKISYERI varchar(8),
    ILKSICILNO varchar(15), KIDEME_TABI char(1) DEFAULT 'E', CALAYRIL_KODU varchar(10),
    PRIMARY KEY (ISYERI, SICILNO, GIRISTAR));

CREATE TABLE TBLSICILGECMIS (
    ISYERI varchar(8), SICILNO varchar(15), YIL smallint, AY smallint, AYICI smallint, HESAPKODU varchar(8),
    UCRETI float, UCRET_NEVI char(1), NETI float, NETTENGIT char(1), DOVIZ_MAAS float, DOVIZ_CINSI smallint,
    ILKISYERI varchar(8), ILKSICILNO varchar(15), MEDENIHAL char(1), GRUP varchar(8), KOD1 varchar(8), KOD2 varchar(8),
    KOD3 varchar(8), KOD4 varchar(8), KOD5 varchar(8), GIRISTAR date, CIKISTAR date, AYRILIS_KODU varchar(10),
    AYRILIS_NEDENI varchar(250), TAHSILI char(1), GOREVI varchar(50), GOREV_KODU varchar(8), UNVAN varchar(50),
    EMAIL varchar(100), KUL_NUMERIC_1 float, KUL_NUMERIC_2 float, KUL_NUMERIC_3 float, KUL_NUMERIC_4 float,
    KUL_STRING_1 varchar(50), KUL_STRING_2 varchar(50), KUL_STRING_3 varchar(50), KUL_STRING_4 varchar(50),
    S_YEDEK1 varchar(50), ASGARI_UCRETLI char(1), UCUS_GOR char(1), BORDRO_SIFRE varchar(50),
    PRIMARY KEY (ISYERI, SICILNO, YIL, AY, AYICI));

CREATE TABLE TBLSABITKYK (
    ISYERI varchar(8), SICILNO varchar(15), TIP smallint, SIRA_NO smallint, TUTAR float, DEGER float,
    PRIMARY KEY (ISYERI, SICILNO, TIP, SIRA_NO));

CREATE TABLE TBLNEMA (
    ISYERI varchar(8), SICILNO varchar(15), ODENEN float, ODENECEK float,
    PRIMARY KEY (ISYERI, SICILNO));

CREATE TABLE EVRAK (
    KAYITNO integer PRIMARY KEY AUTOINCREMENT, TABLOTIPI int, KOD varchar(100), KULID int, BILGIBOYUT int,
    EVRAKGUID varchar(38), EVRAKTIPI int, DOSYAADI varchar(255), ACIKLAMA varchar(255), KAYITTAR datetime, BILGI blob,
    DUZELTTAR datetime);

CREATE TABLE TBLOZLUK (
    OZLUKID int, AKTIF char(1), ADI varchar(50), SOYADI varchar(50), KUL_NUMERIC_4 float, BUNYE_GIRTAR date,
    BITIRDIGITAHSILI char(1), GOREV_TANIMI varchar(50), HITAP varchar(50), SSK_NO varchar(15), MERNISNO varchar(15),
    PRIMARY KEY (OZLUKID));

CREATE TABLE TBLKIMLIK (
    OZLUKID int, VERILDIGI_YER varchar(50), CUZDAN_SERI_NO varchar(15), CUZDAN_KAYIT_NO varchar(15),
    YABANCIKIMLIKNO varchar(15), DOG_TARIH date, DOG_YERI varchar(50), BABAADI varchar(50), ANAADI varchar(50),
    PRIMARY KEY (OZLUKID));

CREATE TABLE TBLILETISIM (
    OZLUKID int, EVADRESI varchar(200), EVTEL varchar(20), ISMAIL varchar(100), KISISELMAIL varchar(100),
    EVIL varchar(15), EVILCE int,
    PRIMARY KEY (OZLUKID));
