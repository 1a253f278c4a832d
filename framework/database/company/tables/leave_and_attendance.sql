-- Leave, attendance and travel.

-- Leave and missing days. NEDENKODU is the kind of an entry:
--   H  leave that was earned by a year of service
--   I  leave that was taken or is planned; negative
--   D  leave brought along from earlier years or another company; negative in the company that the employee left
--   K  closed leave: taken off the balance because it was paid out or the employee had left; negative
--   E  missing days, such as sickness
--
-- BITTAR is the day of return. Program 194, in which clerks enter leave, requires it, so an entry without it was written
-- automatically, such as earned leave (H).
--
-- IZINNEDKOD depends on the kind:
--   E  the reason for SGK (EKSIKKOD)
--   I  CMT for a Saturday that is taken off earned leave in a five-day week; otherwise empty, or a reason as for E
--   K  the type and number (TIP/SIRA_NO) of the item that pays the leave, such as 1/12; 0/0 if program 196 has closed
--      the leave without paying it. Without a slash, a clerk or the closing of the month has closed the leave.
CREATE TABLE TBLSICIZIN (
    ISYERI varchar(8), SICILNO varchar(15), BASTAR date, BITTAR date, ISGUNU float, HAFTATATILI float DEFAULT 0,
    NEDENKODU char(1) DEFAULT 'I', IZINNEDKOD varchar(15), DEVAMSIZID int, IZINGERCEKKEYNO int);

CREATE TABLE IZINTANIM (
    ISYERI varchar(8), KOD varchar(15), MIN1 smallint, MAX1 smallint, ISGUNU1 smallint, MIN2 smallint, MAX2 smallint,
    ISGUNU2 smallint, MIN3 smallint, MAX3 smallint, ISGUNU3 smallint, MIN4 smallint, MAX4 smallint, ISGUNU4 smallint,
    MIN5 smallint, MAX5 smallint, ISGUNU5 smallint, MIN6 smallint, MAX6 smallint, ISGUNU6 smallint,
    PRIMARY KEY (ISYERI, KOD));

CREATE TABLE TIZINGERCEK (INTCODE int, MASINTCODE int, BASTARIH date, BITTARIH date, PRIMARY KEY (INTCODE));

CREATE TABLE TBLGUNDEVAM (
    ISYERI varchar(8), SICILNO varchar(15), DETAYKODU varchar(15) DEFAULT '', TIP smallint, SIRA_NO smallint,
    PROJE_KODU varchar(15) DEFAULT '', TARIH date, YIL smallint, AY smallint, YEDEK5 int, DEGER float,
    VARDIYA varchar(10),
    PRIMARY KEY (ISYERI, SICILNO, DETAYKODU, TIP, SIRA_NO, PROJE_KODU, TARIH, YIL, AY));

CREATE TABLE PDKSDEVIR (
    ISYERI varchar(8), TIP smallint, SIRA_NO smallint, PDKSKOD varchar(10), DT char(1), ILK smallint, SON smallint,
    ONDALIK smallint, KOD varchar(15), EKSIDEGER char(1),
    PRIMARY KEY (ISYERI, TIP, SIRA_NO, PDKSKOD, DT));

CREATE TABLE TBLHARCTRA (
    ISYERI varchar(8), SICILNO varchar(15), BASTARIH date, BITTARIH date, GUNSAYISI int, ULKE varchar(10),
    GIDILENIL varchar(50), GUNLUKTUT float, DOVIZLI char(1),
    PRIMARY KEY (ISYERI, SICILNO, BASTARIH));
