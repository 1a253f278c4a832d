-- Accounts of the payroll items, staging rows and vouchers, the chart of accounts.

CREATE TABLE PERSDET (
    ISYERI varchar(8), TIP smallint, SIRA_NO smallint, DETAYKODU varchar(15), ASGUCRETHESAPKODU varchar(35),
    MUHREFKOD varchar(15), ACIK varchar(50), KUM char(1), HESAPKODU varchar(35),
    PRIMARY KEY (ISYERI, TIP, SIRA_NO, DETAYKODU));

CREATE TABLE PERSDET1 (
    ISYERI varchar(8), TIP smallint, SIRA_NO smallint, HESAPKODU varchar(35), ASGUCRETHESAPKODU varchar(35),
    MUHREFKOD varchar(15), ACIK varchar(50), KUM char(1),
    PRIMARY KEY (ISYERI, TIP, SIRA_NO));

CREATE TABLE TBLPERSDET1SICIL (
    ISYERI varchar(8), SICILNO varchar(15), TIP smallint, SIRA_NO smallint, CARIMUHKOD varchar(35),
    YEVACIKLAMA varchar(100), S_YEDEK1 varchar(100), KUMULE char(1), MUHREFKOD varchar(15),
    PRIMARY KEY (ISYERI, SICILNO, TIP, SIRA_NO));

CREATE TABLE MASRAF_DAGIT (
    ISYERI varchar(8), TIP smallint, SIRA_NO smallint, MASRAFDAGIT smallint, MASRAFMERKEZI varchar(15),
    MUHKOD varchar(35), PROJE_KODU varchar(15),
    PRIMARY KEY (ISYERI, TIP, SIRA_NO));

CREATE TABLE TBLMUHAGEC (
    SUBE_KODU smallint DEFAULT 0, MGECDK varchar(2), KS_KOD varchar(8), TARIH date, KOD varchar(35),
    ACIKLAMA varchar(100), MIKTAR float, TUTAR float, KULL_ID smallint, EVRAKTARIHI date, MUHREFKOD varchar(15),
    REFKOD varchar(8), ENTEGREFKEY varchar(50), KAYITTIPI smallint, DOVIZ_TIPI smallint, DOVTUT float,
    UPDATE_KODU char(1), MODULCHOICE varchar(30), YONTEM char(1), DUZELTMETARIHI datetime, YEDEK1 varchar(15),
    YEDEK2 varchar(15), YEDEK3 float, YEDEK4 float, YEDEK5 char(1), YEDEK6 char(1), YEDEK7 smallint, YEDEK8 smallint,
    YEDEK9 int, YEDEK10 date, PROJE_KODU varchar(15), KAYITYAPANKUL varchar(50), KAYITTARIHI datetime,
    DUZELTMEYAPANKUL varchar(50), ONAYTIPI char(1), ONAYNUM int, KAYITSEKLI char(1), GUID varchar(50), ISLEMSIRANO int,
    BELGE_TIPI varchar(50), BELGE_NO varchar(50), BELGE_TARIHI date, ODEME_TIPI varchar(50), KAYNAKDOVKUR varchar(100),
    TIP smallint, SIRA_NO smallint, KUMULE char(1), PROVIZYON char(1), HESAPISMI varchar(50), ISYERI varchar(8),
    SICILNO varchar(15), YIL smallint, AY smallint, HESAPKODU varchar(8), ISCI_MEMUR char(1), ISVRPRIM char(1),
    DETAYKODU varchar(15));

CREATE TABLE TBLMUHDETAY (
    ISYERI varchar(8), SICILNO varchar(15), YIL smallint, AY smallint, TIP smallint, SIRA_NO smallint,
    ENTEGREFKEY varchar(50), KOD varchar(35), DETAYKODU varchar(15), TUTAR float);

CREATE TABLE TBLMUPLAN (
    HESAP_KODU varchar(35), ONAYNUM int, ONAYTIPI char(1), HS_ADI varchar(100), AGM char(1), HS_BLKZ char(1),
    DOVIZ_TIPI smallint, ENF_FARK_HESKOD varchar(35), CALIS_BAG char(1),
    PRIMARY KEY (HESAP_KODU));

CREATE TABLE TBLMUHFIS (
    YIL_KODU smallint, AY_KODU smallint, FISNO varchar(15), SIRA int, SUBE_KODU smallint DEFAULT 0, TARIH date,
    ENTEGREFKEY varchar(50), ISLEMSIRANO int, KAYITSEKLI char(1), HES_KOD varchar(35), BA char(1),
    ACIKLAMA varchar(100), TUTAR float, MIKTAR float, REF_KOD varchar(15), DOVIZTIP smallint, DOVIZTUT float,
    UPDATEKODU char(1), EVRAKTARIHI date, YONTEM char(1), PROJE_KODU varchar(15), GUID varchar(50), MGECDK varchar(2),
    HESAPISMI varchar(50), ACIKLAMA2 varchar(35), FIRMADOVTIP smallint, FIRMADOVTUT float, ISLEMTIPI varchar(8),
    KULL_ID smallint, KAYITYAPANKUL varchar(50), KAYITTARIHI datetime, YEDEK5 char(1), YEDEK6 smallint, SUBELI char(1),
    PRIMARY KEY (YIL_KODU, AY_KODU, FISNO, SIRA, SUBE_KODU));

CREATE TABLE MUHFISEK (
    MUHYIL_KODU smallint, MUHAY_KODU smallint, MUHFISNO varchar(15), MUHSIRA int, AYSIRA int, BELGE_TIPI varchar(50),
    BELGE_NO varchar(50), TARIH date, ISLEM_TIPI smallint, SUBE_KODU smallint DEFAULT 0, S_YEDEK1 varchar(50),
    KAYNAKDOVKUR varchar(100),
    PRIMARY KEY (MUHYIL_KODU, MUHAY_KODU, MUHFISNO, MUHSIRA));

CREATE TABLE TBLMUHMAS (
    YIL_KODU smallint, AY_KODU smallint, MAS_FISNO varchar(15), SUBE_KODU smallint DEFAULT 0, MASACIK1 varchar(100),
    MASACIK2 varchar(100), MASACIK3 varchar(100), RES_YEVM_NO int, FISTIP char(1), YEDEK2 varchar(8),
    UPDATE_KODU varchar(8), VERSIYON varchar(10), YEDEK7 char(1), YEDEK8 smallint, KAYITYAPANKUL varchar(50),
    KAYITTARIHI datetime,
    PRIMARY KEY (YIL_KODU, AY_KODU, MAS_FISNO, SUBE_KODU));

CREATE TABLE BFORMMAS (EDEFTERBELGEKONTROL char(1), MKHDONEMBAS date, MKHDONEMBIT date, DIGERDOVKUR varchar(100));

CREATE TABLE TBLMUHAPRM (
    ISLETME_KODU smallint, SUBE_KODU smallint DEFAULT 0, DOVIZLI_MUHASEBE char(1), REF char(1), YEDEK4 char(1),
    YEDEK8 char(1), GUNBAZAKTARIM char(1), GUNBAZFISNO char(1), YEDEK3 char(1), KULBAZAKTARIM char(1),
    ISLEMTIPIBAZAKTARIM char(1), YUVHESAPKODU varchar(35), AYUVHESAPKODU varchar(35), MAXYUVTUT float,
    YUVYONTEM smallint, YUVHESMASKE1 varchar(35), YUVHESMASKE2 varchar(35), YUVHESMASKE3 varchar(35),
    YUVHESMASKE4 varchar(35), YUVHESMASKE5 varchar(35), YUVHESMASKE6 varchar(35), YUVHESMASKE7 varchar(35),
    YUVHESMASKE8 varchar(35), YUVHESMASKE9 varchar(35), YUVHESMASKE10 varchar(35),
    PRIMARY KEY (ISLETME_KODU, SUBE_KODU));

CREATE TABLE TBLKASAMAS (
    KSMAS_KOD varchar(8), SUBE_KODU smallint DEFAULT 0, MUH_KOD varchar(35), DOVIZTIPI smallint,
    PRIMARY KEY (KSMAS_KOD, SUBE_KODU));

CREATE TABLE TBLCASABIT (
    CARI_KOD varchar(35), ONAYNUM int, ONAYTIPI char(1), CARI_ISIM varchar(100), M_KOD varchar(35),
    SUBE_KODU smallint DEFAULT 0,
    PRIMARY KEY (CARI_KOD));

CREATE TABLE CAHAR (
    INCKEYNO integer PRIMARY KEY AUTOINCREMENT, ONAYNUM int, ONAYTIPI char(1), CARI_KOD varchar(35), TARIH date,
    EVRAKTARIHI date, ACIKLAMA varchar(100), BA char(1), TUTAR float, DOVIZ_TIPI smallint, DOVTUT float,
    HAREKET_TURU char(1), SUBE_KODU smallint DEFAULT 0, ENTEGREFKEY varchar(50), PROJE_KODU varchar(15));

CREATE TABLE DEKOTRA (
    ONAYNUM int, ONAYTIPI char(1), ENTEGREFKEY varchar(50), YEDEK9 int, SUBEGIRILECEK char(1), TARIH date,
    SUBE_KODU smallint DEFAULT 0);

CREATE TABLE TBLHESKODESLES (
    ISLETME_KODU smallint, SUBE_KODU smallint DEFAULT 0, ISLEMTIPI varchar(8), KAYNAKHESKOD varchar(35),
    HEDEFHESKOD varchar(35),
    PRIMARY KEY (ISLETME_KODU, SUBE_KODU, ISLEMTIPI, KAYNAKHESKOD));

CREATE TABLE TBLFATUISK (
    SUBE_KODU smallint DEFAULT 0, OZELKOD2DEGERI char(1), ALIS_HES_KOD_1 varchar(35), ALIS_HES_KOD_2 varchar(35),
    ALIS_HES_KOD_3 varchar(35), ALIS_HES_KOD_4 varchar(35), ALIS_HES_KOD_5 varchar(35), VERISK_HES_KOD_1 varchar(35),
    VERISK_HES_KOD_2 varchar(35), VERISK_HES_KOD_3 varchar(35), VERISK_HES_KOD_4 varchar(35),
    VERISK_HES_KOD_5 varchar(35),
    PRIMARY KEY (SUBE_KODU, OZELKOD2DEGERI));

CREATE TABLE STOKHESDEG (HESAPKODU varchar(35));
CREATE TABLE REFERANS (ENTEG_REF_KOD varchar(8), ENTEG_ISIM varchar(50), PRIMARY KEY (ENTEG_REF_KOD));

CREATE TABLE SILINENKAYITLAR (
    ISLETME_KODU smallint, SUBE_KODU smallint DEFAULT 0, MODUL_NO smallint, PROGRAM_NO smallint, KEY1 varchar(50),
    KEY2 varchar(50), KEY3 varchar(50), INFOCOLUMN1 varchar(100), INFOCOLUMN2 varchar(100), INFOCOLUMN3 varchar(100),
    INFOCOLUMN4 varchar(100), INFOCOLUMN5 varchar(100), SILINEN_KAYIT blob, KAYITYAPANKUL varchar(50),
    KAYITTARIHI datetime);
