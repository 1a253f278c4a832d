-- Wage codes with their items, the item catalogue, scales and unions.

CREATE TABLE TBLHESAP (
    ISYERI varchar(8), HESAPKODU varchar(8), YIL smallint, AY smallint, AYICI smallint, HESAPACIK varchar(50),
    YUVARLAMA char(1), DAMGA char(1), TASARRUF char(1), TAS_YAR char(1), INDIRIM char(1), GELIR_VERGISI char(1),
    SSK char(1), INDIRIM_CINSI char(1), GIRIS_TAS char(1), COCUK_LIM smallint, PUANBASKY smallint, PUANBASNO smallint,
    GUNLUK_SAAT float, OZELSIGMUAFORAN float,
    PRIMARY KEY (ISYERI, HESAPKODU, YIL, AY, AYICI));

CREATE TABLE TBLHESAPDET (
    ISYERI varchar(8), HESAPKODU varchar(8), YIL smallint, AY smallint, AYICI smallint, TIP smallint, SIRA_NO smallint,
    SSK char(1), GV char(1), GV_MUAF float, DV char(1), TAS char(1), NAKDI char(1), ISCI float, MEMUR float,
    CARPAN char(1), YARDIMAYI smallint, SSK_GUN char(1) DEFAULT 'H', MADEN char(1), YEDEK1 float, CYEDEK1 varchar(50),
    CYEDEK2 varchar(50), CYEDEK3 varchar(50), CYEDEK4 varchar(50), CYEDEK5 varchar(50), FYEDEK1 float, FYEDEK2 float,
    FYEDEK3 float, FYEDEK4 float, FYEDEK5 float, GUNHES char(1), GUNHESKACAY int, IYEDEK1 int, IYEDEK2 int, IYEDEK3 int,
    IYEDEK4 int, IYEDEK5 int, OZELSIGBRUTU char(1), ARGE_CALISMA char(1), UCRETEDAHIL char(1), GUNSCRIPT text,
    TUTARSCRIPT text, UZAKTAN_CALISMA char(1),
    PRIMARY KEY (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO));

CREATE TABLE KYKM_AD (
    TIP smallint, SIRA_NO smallint, KYKM_ADI varchar(50), KYKM_ADI2 varchar(50),
    PRIMARY KEY (TIP, SIRA_NO));

CREATE TABLE HESAPCALSURE (
    ISYERI varchar(8), HESAPKODU varchar(8), YIL smallint, AY smallint, AYICI smallint, TIP smallint, SIRA_NO smallint,
    YILSAY smallint, ISCICARPAN float, MEMURCARPAN float,
    PRIMARY KEY (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, YILSAY));

CREATE TABLE UCRETSKALA (
    ISYERI varchar(8), KOD varchar(15), YIL smallint, AY smallint, YILSAY smallint, UCRET float, UCRETNEVI char(1),
    NETANLASMA char(1), DOVIZTIPI int, KORU char(1),
    PRIMARY KEY (ISYERI, KOD, YIL, AY, YILSAY));

CREATE TABLE SENDIKA (
    SENDIKA_KOD varchar(8), CARPAN float, BOLEN float, SABIT float, MAT_TUR char(1), TAVAN float, TABAN float,
    ADI varchar(50),
    PRIMARY KEY (SENDIKA_KOD));
