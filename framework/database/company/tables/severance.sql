-- Severance and notice pay, provisions.

CREATE TABLE TBLKIDEM (
    ISYERI varchar(8), SICILNO varchar(15), CALG int DEFAULT 0, IHBG int DEFAULT 0,
    PRIMARY KEY (ISYERI, SICILNO));

CREATE TABLE KIDHESAP (
    ISYERI varchar(8), HESAPKODU varchar(8), KIDG int, YILKACGUN smallint, KIDGUNHES char(1), IHBARGVER char(1),
    IHBAREK char(1), YEDEK1 char(1), KIDEMGUNUDETAYLI char(1), HIZMET_SURE_BAS1 smallint, HIZMET_SURE_BIT1 smallint,
    IHBAR_SURE1 smallint, HIZMET_SURE_BAS2 smallint, HIZMET_SURE_BIT2 smallint, IHBAR_SURE2 smallint,
    HIZMET_SURE_BAS3 smallint, HIZMET_SURE_BIT3 smallint, IHBAR_SURE3 smallint, HIZMET_SURE_BAS4 smallint,
    HIZMET_SURE_BIT4 smallint, IHBAR_SURE4 smallint, HIZMET_SURE_BAS5 smallint, HIZMET_SURE_BIT5 smallint,
    IHBAR_SURE5 smallint, HIZMET_SURE_BAS6 smallint, HIZMET_SURE_BIT6 smallint, IHBAR_SURE6 smallint,
    HIZMET_SURE_BAS_K_1 smallint, HIZMET_SURE_BIT_K_1 smallint, KIDEM_SURE1 smallint, HIZMET_SURE_BAS_K_2 smallint,
    HIZMET_SURE_BIT_K_2 smallint, KIDEM_SURE2 smallint, HIZMET_SURE_BAS_K_3 smallint, HIZMET_SURE_BIT_K_3 smallint,
    KIDEM_SURE3 smallint, HIZMET_SURE_BAS_K_4 smallint, HIZMET_SURE_BIT_K_4 smallint, KIDEM_SURE4 smallint,
    HIZMET_SURE_BAS_K_5 smallint, HIZMET_SURE_BIT_K_5 smallint, KIDEM_SURE5 smallint, HIZMET_SURE_BAS_K_6 smallint,
    HIZMET_SURE_BIT_K_6 smallint, KIDEM_SURE6 smallint,
    PRIMARY KEY (ISYERI, HESAPKODU));

CREATE TABLE KIDEMDET (
    ISYERI varchar(8), HESAPKODU varchar(8), TIP smallint, SIRA_NO smallint, CARPAN char(1), ISCI float, MEMUR float,
    YARDIMAYI float,
    PRIMARY KEY (ISYERI, HESAPKODU, TIP, SIRA_NO));

CREATE TABLE TBLKIDEMPUA (
    ISYERI varchar(8), SICILNO varchar(15), TIP smallint, SIRA_NO smallint, TUTAR float,
    PRIMARY KEY (ISYERI, SICILNO, TIP, SIRA_NO));

CREATE TABLE KIDEMPUATMP (
    ISYERI varchar(8), SICILNO varchar(15), TIP smallint, SIRA_NO smallint, TUTAR float,
    PRIMARY KEY (ISYERI, SICILNO, TIP, SIRA_NO));

CREATE TABLE TBLPERPROVIZYON (
    ISYERI varchar(8), PROVIZYONKODU varchar(20), ACIKLAMA text, HESAPKODU varchar(8), BASLANGICAY smallint,
    AYSAYISI smallint, ODENECEKAY smallint, BRUTNET smallint, TOPLAMTUTAR float, HESAPLANACAKTIP smallint,
    HESAPLANACAKSIRANO smallint, PROVIZYONTIP smallint, PROVIZYONSIRANO smallint, KESINTISIRANO smallint,
    PRIMARY KEY (ISYERI, PROVIZYONKODU));
