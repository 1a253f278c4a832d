-- A company's first wage code. It pays nothing that the clerk has not entered. The parameter is the company's code.

INSERT INTO TBLHESAP (ISYERI, HESAPKODU, YIL, AY, AYICI, HESAPACIK, YUVARLAMA, DAMGA, TASARRUF, TAS_YAR, INDIRIM,
    GELIR_VERGISI, SSK, INDIRIM_CINSI, GIRIS_TAS, COCUK_LIM, PUANBASKY, PUANBASNO, GUNLUK_SAAT, OZELSIGMUAFORAN)
SELECT ISYERI, DEFHESAP, SIMDIKIYIL, SIMDIKIAY, 0, 'AYLIKLI PERSONEL', 'H', 'E', 'A', 'H', 'E',
    'E', 'E', 'G', 'H', 2, 1, 1, 0, 0
FROM TBLSIRKET WHERE ISYERI = %1;

-- The items: days worked, weekly rest, public holidays and leave; overtime at 1.5 times the wage; days of sickness,
-- which SGK pays; paid-out leave, which adds no premium days. The allowances for meals, travel, children and marriage
-- have no value yet. The clerk enters amounts for a bonus, an advance, a garnishment and the pension contribution.
-- Union dues and debt instalments are calculated from the employee's data.
INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, ISCI, MEMUR, SSK_GUN, CYEDEK3,
    UCRETEDAHIL, IYEDEK5, CYEDEK2, CYEDEK5, OZELSIGBRUTU, SSK, GV, DV, TAS, NAKDI, GV_MUAF, YARDIMAYI, MADEN,
    UZAKTAN_CALISMA, ARGE_CALISMA, GUNHES, GUNHESKACAY, YEDEK1, FYEDEK1, FYEDEK2, FYEDEK3, FYEDEK4, FYEDEK5,
    IYEDEK1, IYEDEK2, IYEDEK3, IYEDEK4)
SELECT H.ISYERI, H.HESAPKODU, H.YIL, H.AY, 0, D.TIP, D.SIRA_NO, D.CARPAN, D.DEGER, D.DEGER, D.SSK_GUN, D.FIILI,
    D.UCRET, D.AVANS, 'H', 'B', 'H', 'E', 'E', 'E', 'E', 'E', 0, 0, 'H',
    'H', 'H', 'H', 0, 0, 0, 0, 0, 0, 0,
    0, 0, 0, 0
FROM TBLHESAP H,
    (SELECT 1 TIP, 1 SIRA_NO, 'U' CARPAN, 1.0 DEGER, 'N' SSK_GUN, 'E' FIILI, 'E' UCRET, 0 AVANS
     UNION ALL SELECT 1, 2, 'U', 1,   'T', 'H', 'E', 0
     UNION ALL SELECT 1, 3, 'U', 1,   'G', 'H', 'E', 0
     UNION ALL SELECT 1, 4, 'U', 1,   'I', 'H', 'E', 0
     UNION ALL SELECT 1, 5, 'S', 1.5, 'H', 'H', 'E', 0
     UNION ALL SELECT 1, 6, 'M', 0,   'H', 'H', 'E', 0
     UNION ALL SELECT 1, 7, 'U', 1,   'H', 'H', 'E', 0
     UNION ALL SELECT 2, 1, 'M', 0,   'H', 'H', 'H', 0
     UNION ALL SELECT 2, 2, 'B', 0,   'H', 'H', 'H', 0
     UNION ALL SELECT 2, 3, 'C', 0,   'H', 'H', 'H', 0
     UNION ALL SELECT 2, 4, 'V', 0,   'H', 'H', 'H', 0
     UNION ALL SELECT 2, 5, 'M', 1,   'H', 'H', 'H', 0
     UNION ALL SELECT 3, 1, 'M', 1,   'H', 'H', 'H', 2
     UNION ALL SELECT 3, 2, 'M', 1,   'H', 'H', 'H', 0
     UNION ALL SELECT 3, 3, 'E', 1,   'H', 'H', 'H', 0
     UNION ALL SELECT 3, 4, 'T', 1,   'H', 'H', 'H', 0
     UNION ALL SELECT 3, 6, 'M', 1,   'H', 'H', 'H', 0) D
WHERE H.ISYERI = %1;

-- The child allowance is free of premiums up to 2 percent of the minimum wage for each child, the family allowance up
-- to 10 percent. The income tax exemptions for meals and children change each year, and the clerk enters them for one
-- day or one child. Union dues reduce the tax base.
UPDATE TBLHESAPDET SET CYEDEK1 = 'G', CYEDEK4 = 'E' WHERE ISYERI = %1 AND TIP = 2 AND SIRA_NO = 1;
UPDATE TBLHESAPDET SET CYEDEK1 = 'A', FYEDEK1 = 2, CYEDEK4 = 'E' WHERE ISYERI = %1 AND TIP = 2 AND SIRA_NO = 3;
UPDATE TBLHESAPDET SET CYEDEK1 = 'A', FYEDEK1 = 10 WHERE ISYERI = %1 AND TIP = 2 AND SIRA_NO = 4;
UPDATE TBLHESAPDET SET GV = 'H' WHERE ISYERI = %1 AND TIP = 3 AND SIRA_NO = 3;

-- Employees of this wage code earn the leave that the law prescribes, by completed years of service. Wage codes copied
-- from it get the same leave. The company can also choose another code that decides the leave of all employees.
UPDATE TBLKODPRM SET IZINKOD = 'H' WHERE ISYERI = %1;
INSERT INTO IZINTANIM (ISYERI, KOD, MIN1, MAX1, ISGUNU1, MIN2, MAX2, ISGUNU2, MIN3, MAX3, ISGUNU3)
SELECT ISYERI, DEFHESAP, 1, 5, 14, 6, 14, 20, 15, 99, 26 FROM TBLSIRKET WHERE ISYERI = %1;

-- These employees also earn severance by their wage: 30 days' wage for each year.
INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO, CARPAN, ISCI, MEMUR, YARDIMAYI)
SELECT ISYERI, DEFHESAP, 1, 1, 'U', 1, 1, 12 FROM TBLSIRKET WHERE ISYERI = %1;
