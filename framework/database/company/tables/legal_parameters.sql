-- The legal parameters of a month or a year, and the calendar of working days.

CREATE TABLE TBLGLOB (
    ISYERI varchar(8), YIL smallint, AY smallint, SSK_TAV float, SSK_TAB float, ASG_UCRET float, DAMGA float,
    UCRIZINHESAP char(1), UCUSGORGVIND float, UCUSGORDVIND float, ASGUCRGV_MUAF char(1), ASGUCRDV_MUAF char(1),
    SSDF float, OZIND_DAMGA char(1), OZIND_DAMGA_ORAN float, MAXSIGORTAMUAF float, MUAFASUCRET float,
    OZIND_MAHSUP_YIL int, OZIND_MAHSUP_AY int, OZEL_IND float, SAKAT1 float, SAKAT2 float, SAKAT3 float,
    GOCMEN_IND float, OZELINDORAN float, ISCI_ANA_NOR float, ISCI_ANA_YAB float, ISCI_ANA_CIR float, ISCI_HAS_NOR float,
    ISCI_HAS_YAB float, ISCI_HAS_CIR float, ISCI_MAL_NOR float, ISCI_MAL_YAB float, ISCI_MAL_CIR float,
    ISCI_ISZ_NOR float, ISCI_ISZ_YAB float, ISCI_ISZ_CIR float, ISVR_ANA_NOR float, ISVR_ANA_YAB float,
    ISVR_ANA_CIR float, ISVR_HAS_NOR float, ISVR_HAS_YAB float, ISVR_HAS_CIR float, ISVR_MAL_NOR float,
    ISVR_MAL_YAB float, ISVR_MAL_CIR float, ISVR_ISZ_NOR float, ISVR_ISZ_YAB float, ISVR_ISZ_CIR float,
    ISVR_ISZ_EME float, ISCI_SGDP_EME float, ISVR_SGDP_EME float, ISCI_TAS_CIR float, ISCI_TAS_EME float,
    ISCI_TAS_NOR float, ISCI_TAS_YAB float, C_YEDEK1 char(1), C_YEDEK2 char(1), F_YEDEK1 float, F_YEDEK2 float,
    F_YEDEK3 float, F_YEDEK4 float, F_YEDEK5 float, ILAVEAGIBASYIL int, ILAVEAGIBASAY int, ILAVEAGIASGUCR char(1),
    YILKUMGELIR char(1), ARGELIKISMIAGI char(1), BEMORAN float, KIDEM_TAV float, ISCI_ANA_EME float, ISCI_HAS_EME float,
    ISCI_MAL_EME float, ISCI_ISZ_EME float, ISVR_ANA_EME float, ISVR_HAS_EME float, ISVR_MAL_EME float,
    ISVR_TAS_NOR float, ISVR_TAS_EME float, ISVR_TAS_YAB float, ISVR_TAS_CIR float, C_YEDEK3 char(1),
    PRIMARY KEY (ISYERI, YIL, AY));

CREATE TABLE TBLGELIR (
    ISYERI varchar(8), DEGER1 float, ORAN1 float, DEGER2 float, ORAN2 float, DEGER3 float, ORAN3 float, DEGER4 float,
    ORAN4 float, DEGER5 float, ORAN5 float, DEGER6 float, ORAN6 float, DEGER7 float, ORAN7 float, DEGER8 float,
    ORAN8 float, YIL smallint,
    PRIMARY KEY (ISYERI, YIL));

CREATE TABLE TBLOZGELIR (
    ISYERI varchar(8), DEGER1 float, ORAN1 float, DEGER2 float, ORAN2 float, DEGER3 float, ORAN3 float, DEGER4 float,
    ORAN4 float, DEGER5 float, ORAN5 float, DEGER6 float, ORAN6 float, DEGER7 float, ORAN7 float, DEGER8 float,
    ORAN8 float, YIL smallint,
    PRIMARY KEY (ISYERI, YIL));

CREATE TABLE TBLVERGIIADE (
    ISYERI varchar(8), DEGER1 float, ORAN1 float, DEGER2 float, ORAN2 float, DEGER3 float, ORAN3 float, DEGER4 float,
    ORAN4 float, DEGER5 float, ORAN5 float, DEGER6 float, ORAN6 float, DEGER7 float, ORAN7 float, DEGER8 float,
    ORAN8 float, YIL smallint,
    PRIMARY KEY (ISYERI, YIL));

CREATE TABLE AYCALGUN (ISYERI varchar(8), YIL smallint, AY smallint, CALISMAGUNU float,
    PRIMARY KEY (ISYERI, YIL, AY));

CREATE TABLE HARCIRAH (
    ISYERI varchar(8), YIL smallint, AY smallint, DILIM1 float, DEGER1 float, DILIM2 float, DEGER2 float, DILIM3 float,
    DEGER3 float, DILIM4 float, DEGER4 float, DILIM5 float, DEGER5 float, DILIM6 float, DEGER6 float, DILIM7 float,
    DEGER7 float, DILIM8 float, DEGER8 float, ULKE varchar(20), DOVTIP int,
    PRIMARY KEY (ISYERI, YIL, AY, ULKE));

CREATE TABLE KUPUR (DEGER float, PRIMARY KEY (DEGER));
