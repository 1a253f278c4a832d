-- Banks and salary payments.

CREATE TABLE TBLBANKA (
    ISYERI varchar(8), SICILNO varchar(15), TUTAR_1 float, TUTAR_2 float, TUTAR_3 float, TUTAR_4 float,
    ESAS_TUTAR float,
    PRIMARY KEY (ISYERI, SICILNO));

CREATE TABLE TBLBANKABCK (
    BCKNO varchar(20), ISYERI varchar(8), SICILNO varchar(15), YIL smallint, AY smallint, TUTAR_1 float, TUTAR_2 float,
    TUTAR_3 float, TUTAR_4 float, ESAS_TUTAR float, BANKA_1 varchar(10), SUBE_1 varchar(10), HESAP_1 varchar(30),
    IBAN_1 varchar(26), BANKA_2 varchar(10), SUBE_2 varchar(10), HESAP_2 varchar(30), IBAN_2 varchar(26),
    BANKA_3 varchar(10), SUBE_3 varchar(10), HESAP_3 varchar(30), IBAN_3 varchar(26), BANKA_4 varchar(10),
    SUBE_4 varchar(10), HESAP_4 varchar(30), IBAN_4 varchar(26));

CREATE TABLE TBLBANKAHES (
    OZLUKID int, BANKA_1 varchar(10), SUBE_1 varchar(10), HESAP_1 varchar(30), IBAN_1 varchar(26),
    PRIMARY KEY (OZLUKID));

CREATE TABLE BANKA_ISIM (BANKAKODU varchar(10), BANKAISIM varchar(50), PRIMARY KEY (BANKAKODU));

CREATE TABLE TBLBANKA_SUBE (
    BANKAKODU varchar(10), SUBEKODU varchar(10), SUBEISIM varchar(50), ILKODU varchar(5), S_YEDEK1 varchar(50),
    PRIMARY KEY (BANKAKODU, SUBEKODU));

CREATE TABLE BANKA_TEXT (
    ISYERI varchar(8), BANKA_KODU varchar(10), BANKA_ISMI varchar(50), TEXT_ISMI varchar(255), FIRMA_KODU varchar(30),
    FIRMA_SUBE_KODU varchar(10), FIRMA_HESAP_KODU varchar(30), FIRMA_EKHESAP_KODU varchar(30), FIRMA_IBAN varchar(26),
    ODEME_TURU varchar(10), ODEME_TAR datetime, GONDERME_TAR date, ACIKLAMA varchar(100), BANKA_SIFRESI varchar(200),
    UYGULAMA_ADI varchar(30), BORDRO_NO varchar(10), REFERANS varchar(100),
    PRIMARY KEY (ISYERI, BANKA_KODU));

CREATE TABLE BNKONLINEPRM (
    ISLETME_KODU smallint, ANAHTAR varchar(50), DEGER varchar(255), S_YEDEK1 varchar(50),
    PRIMARY KEY (ISLETME_KODU, ANAHTAR));

CREATE TABLE BNKSABIT (TCMBBANKAKODU varchar(10), BANKAMUSTERINO varchar(30), PRIMARY KEY (TCMBBANKAKODU));
CREATE TABLE TCMBANASABIT (BANKAKODU varchar(10), ONLINEDESTEK char(1), BANKAADI varchar(50), PRIMARY KEY (BANKAKODU));
CREATE TABLE TCMBSUBESABIT (SUBEKODU varchar(10), SUBEADI varchar(50), BANKAKODU varchar(10), DURUM char(1));

CREATE TABLE ONLINEBANKLOG (
    ISLETME_KODU smallint, SUBE_KODU smallint DEFAULT 0, SEND_XML blob, RESPONSE_XML blob, HATATIPKOD varchar(20),
    KAYITYAPANKUL varchar(50), KAYITTARIHI datetime);
