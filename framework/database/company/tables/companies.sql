-- Companies, their month rows, parameters and branches.

CREATE TABLE TBLSIRKET (
    ISYERI varchar(8), UNVAN varchar(255), SIMDIKIYIL smallint, SIMDIKIAY smallint, AYICI smallint DEFAULT 0,
    KACAYICI smallint DEFAULT 0, HESAPLANDI smallint, HESAPLANACAK smallint, IZINYIL smallint, IZINAY smallint,
    AYFLAG smallint, MERKEZ char(1) DEFAULT 'H', GIZLI char(1) DEFAULT 'H', ISLETME_KODU smallint,
    SUBE_KODU smallint DEFAULT 0, DEFHESAP varchar(8), GUNLUK_SAAT float, YUVARLAMABAZI float, SINIF_ORAN char(1),
    SINIF smallint, TEH_ORANI float, MALULORAN float, MADENMALULORAN float, MADENISKAZAORAN float,
    K7166M8GUNTUTAR float, K7256M28GUNTUTAR float, SSK_ISZ_ISVR_TESVIK_ORANI float, FP_YEDEK1 float, FP_YEDEK2 float,
    LP_YEDEK1 varchar(15), SSK_MESLEK varchar(4), CP_YEDEK2 char(1) DEFAULT 'A', SSK_SEKTOR varchar(1),
    SSK_SUBE varchar(4), SSK_DOSYANO varchar(8), SSK_IL varchar(3), SSK_ILCE varchar(2), SSK_NO varchar(2),
    BOLGE_SSK varchar(15), SSK_SUBE_ADI varchar(50), ISKODU varchar(15), ISYERIMERKEZI varchar(100),
    V_DAIRE varchar(50), V_HESAPNO varchar(15), YAPILAN_IS varchar(101), VD_KODU varchar(6), BANKASUBE varchar(50),
    BANKAHESAP varchar(30), TEHLIKE char(1), TASERON varchar(15), KURULUSTAR date, TICARETSICNO varchar(30),
    ISKURBIRIMI varchar(50), ISKURDOSYANO varchar(20), ISYERI_TURU varchar(1), ISYERI_SUBE_KODU varchar(10),
    ISYERI_ADRES_NO varchar(10), NACE_KODU varchar(6), TIC_SIC_MUD varchar(4), MULKIYET_DURUMU varchar(1),
    MERSISNO varchar(30), BOLGE varchar(1), FAX varchar(20), EPOSTA varchar(100), WEB varchar(100), BP_YEDEK1 int,
    IP_YEDEK1 int, CP_YEDEK1 char(1), TAS_NO varchar(30), CADDE varchar(50), SOKAK varchar(50), KAPINO varchar(20),
    ILCE varchar(30), IL varchar(30), POSTAKODU varchar(10), TELEFON varchar(20),
    PRIMARY KEY (ISYERI));

CREATE TABLE TBLSIRKETAY (
    ISYERI varchar(8), YIL smallint, AY smallint, AYICI smallint, HESAPLANDI smallint, HESAPLANACAK smallint,
    SINIF smallint, TEH_ORANI float, SINIF_ORAN char(1), YUVARLAMABAZI float, MADENMALULORAN float,
    MADENISKAZAORAN float, MALULORAN float, F_YEDEK1 float, F_YEDEK2 float, K7166M8GUNTUTAR float,
    K7256M28GUNTUTAR float, ASGARIUCRETBAZYIL int, ASGARIUCRETBAZAY int, ASGARIUCRETBAZTUTAR float,
    ASGARIUCRETDESTEKTUTAR float, ISYERI_TURU varchar(1), ISYERI_SUBE_KODU varchar(10), TIC_SIC_MUD varchar(4),
    NACE_KODU varchar(6), ISYERI_ADRES_NO varchar(10), MULKIYET_DURUMU varchar(1), VD_KODU varchar(6), BOLGE varchar(1),
    PRIMARY KEY (ISYERI, YIL, AY, AYICI));

CREATE TABLE TBLKODPRM (
    ISYERI varchar(8), YUVBOAL char(1), YUVKAPAT char(1), SSKEKSI char(1), SSKGUNKONT char(1), FIELD_SEC char(1),
    VESMARGV char(1), OZELAY char(1), YEDEK12 char(1), VESMAR char(1), YEDEK char(1), YEDEK8 smallint, YEDEK9 smallint,
    YEDEK11 date, YEDEK13 varchar(10), KHK687TERKIN float, HANGIYILSAY char(1), ASGARIUCRETBAZYIL int,
    ASGARIUCRETBAZAY int, YEDEK15 float, YEDEK16 float, YEDEK36 date, ENTER_SUPPORT char(1), IZIN50YASKONTROL char(1),
    ASGARIUCRETDESTEGI float, PUANBASKY smallint, PUANBASNO smallint, UCRETSCALEKOD char(1), YEDEK6 char(1),
    YEDEK7 smallint, YEDEK10 char(1), OTOKAPAT char(1), OTOHAKEDIS char(1), IZINHANGITARIH char(1), IZINKOD char(1),
    BASLIK1 varchar(30), BASLIK2 varchar(30), BASLIK3 varchar(30), BASLIK4 varchar(30), BASLIK5 varchar(30),
    BASLIK6 varchar(30), BASLIK7 varchar(30), BASLIK8 varchar(30), LOGTUT char(1), YEDEK2 varchar(255),
    FARKYIL smallint, FARKAY smallint, ENTEGRE_DB_NAME varchar(50), ENTEGRE_DB_USERNAME varchar(50),
    ENTEGRE_DB_PASSWORD varchar(50), SESLIUYARI char(1), AKTIFRENK int, PROJEUYGULAMASI char(1), EPOSTAVAR char(1),
    SMTPSNAME varchar(100), SMTPUNAME varchar(100), SMTPUPWD varchar(100), FORMBAZIGUVENLIK char(1), YEDEK5 char(1),
    HIZLIREHBERKULLAN char(1), SCRIPTSYSTEM char(1), TAMSAYIPARABR varchar(10), ONDALIKPARABR varchar(10), MUHENTEG int,
    MUHCEVRIMICI int, MUHTERSKAYIT int, ILERIGUVENLIKSISTEMI char(1),
    PRIMARY KEY (ISYERI));

CREATE TABLE TBLAYORTASI (
    ISYERI varchar(8), SSKTAV char(1), ESSKTAV float, SSKKACGUN int, TASORAN char(1), ETASISCI float, ETASISVR float,
    TASKACGUN int,
    PRIMARY KEY (ISYERI));

CREATE TABLE TBLISLETMELER (
    ISLETME_KODU smallint, ADI varchar(100), AKTIF char(1), C_YEDEK3 varchar(10), C_YEDEK4 varchar(10),
    PRIMARY KEY (ISLETME_KODU));

CREATE TABLE TBLSUBELER (
    SUBE_KODU smallint DEFAULT 0, ISLETME_KODU smallint, MERKEZMI char(1), AKTIF char(1), UNVAN varchar(100),
    WEBADRESI varchar(100), TICARETSICILINO varchar(100), TICARETSICILIADRESI varchar(100),
    PRIMARY KEY (SUBE_KODU));

CREATE TABLE MALIMUSAVIR (
    ISYERI varchar(8), MALIMUSAVIR_UNVANI varchar(100), MALIMUSAVIR_SICILNO varchar(20),
    MALIMUSAVIR_ADRES1 varchar(200), MALIMUSAVIR_TEL varchar(20),
    PRIMARY KEY (ISYERI));

CREATE TABLE KIDEMPAR (
    ISYERI varchar(8), YILKACGUN smallint, KIDGUNHES char(1), IHBAREK char(1), IHBARGVER char(1),
    HIZMET_SURE_BAS1 smallint, HIZMET_SURE_BIT1 smallint, IHBAR_SURE1 smallint, HIZMET_SURE_BAS2 smallint,
    HIZMET_SURE_BIT2 smallint, IHBAR_SURE2 smallint, HIZMET_SURE_BAS3 smallint, HIZMET_SURE_BIT3 smallint,
    IHBAR_SURE3 smallint, HIZMET_SURE_BAS4 smallint, HIZMET_SURE_BIT4 smallint, IHBAR_SURE4 smallint,
    HIZMET_SURE_BAS5 smallint, HIZMET_SURE_BIT5 smallint, IHBAR_SURE5 smallint, HIZMET_SURE_BAS6 smallint,
    HIZMET_SURE_BIT6 smallint, IHBAR_SURE6 smallint, YEDEK1 char(1),
    PRIMARY KEY (ISYERI));
