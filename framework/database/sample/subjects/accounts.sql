-- The accounts to which the companies post their payroll. They are defined in books.sql.

-- Earnings and allowances are posted to 720 for production and to 770 for everything else.
INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU, ACIK, KUM)
SELECT S.ISYERI, D.DETAYKOD, K.TIP, K.SIRA_NO,
    CASE WHEN D.DETAYKOD = 'URETIM' THEN '720' ELSE '770' END + CASE K.TIP WHEN 1 THEN '-01-001' ELSE '-01-002' END,
    K.KYKM_ADI, 'E'
FROM TBLSIRKET S, DETACIK D, KYKM_AD K WHERE K.TIP < 3;

-- The employer's items: premiums are a cost, remissions an income, and the minimum wage's exemptions lessen the taxes.
INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU, ACIK, KUM)
SELECT S.ISYERI, D.DETAYKOD, 5, I.N,
    CASE WHEN I.N = 36 THEN '360-01-001' WHEN I.N = 37 THEN '360-01-002' WHEN I.N > 5 THEN '602-01-001'
        WHEN D.DETAYKOD = 'URETIM' THEN '720-01-005' ELSE '770-01-005' END,
    CASE WHEN I.N > 35 THEN 'ASGARİ ÜCRET İSTİSNASI' WHEN I.N > 5 THEN 'TEŞVİK'
        WHEN I.N = 5 THEN 'İŞSİZLİK İŞVEREN PAYI' ELSE 'SGK İŞVEREN PAYI' END, 'E'
FROM TBLSIRKET S, DETACIK D,
    (SELECT TENS.N + ONES.N N
     FROM (SELECT 0 N UNION ALL SELECT 10 UNION ALL SELECT 20 UNION ALL SELECT 30) TENS,
        (SELECT 1 N UNION ALL SELECT 2 UNION ALL SELECT 3 UNION ALL SELECT 4 UNION ALL SELECT 5 UNION ALL SELECT 6
         UNION ALL SELECT 7 UNION ALL SELECT 8 UNION ALL SELECT 9 UNION ALL SELECT 10) ONES) I
WHERE I.N <= 37;

-- The exemptions are posted to the tax accounts, so they must not get a share of extra costs.
INSERT INTO MASRAF_DAGIT (ISYERI, TIP, SIRA_NO, MASRAFDAGIT)
SELECT ISYERI, 5, I.N, 1 FROM TBLSIRKET, (SELECT 36 N UNION ALL SELECT 37) I;

INSERT INTO PERSDET1 (ISYERI, TIP, SIRA_NO, HESAPKODU, ACIK, KUM) VALUES
    ('01', 3, 1, '196-01-001', 'AVANS', 'E'),
    ('01', 3, 2, '369-01-001', 'İCRA', 'E'),
    ('01', 3, 3, '369-01-002', 'SENDİKA AİDATI', 'E'),
    ('01', 3, 4, '135-01-001', 'BORÇ TAKSİDİ', 'E'),
    ('01', 3, 5, '369-01-003', 'ÖZEL SAĞLIK SİGORTASI', 'E'),
    ('01', 3, 6, '369-01-004', 'BES KESİNTİSİ', 'E'),
    ('01', 6, 1, '361-01-002', 'DESTEK PRİMİ İŞVEREN PAYI', 'E'),
    ('01', 6, 2, '361-01-002', 'DESTEK PRİMİ İŞÇİ PAYI', 'E'),
    ('01', 6, 5, '360-01-001', 'GELİR VERGİSİ', 'E'),
    ('01', 6, 6, '360-01-002', 'DAMGA VERGİSİ', 'E'),
    ('01', 6, 8, '361-01-001', 'SGK İŞVEREN PAYI', 'E'),
    ('01', 6, 9, '361-01-001', 'SGK İŞÇİ PAYI', 'E'),
    ('01', 6, 10, '335-01-001', 'NET ÜCRET', 'E'),
    ('01', 6, 11, '679-01-001', 'YUVARLAMA', 'E'),
    ('01', 6, 12, '361-01-003', 'İŞSİZLİK İŞÇİ PAYI', 'E'),
    ('01', 6, 13, '361-01-003', 'İŞSİZLİK İŞVEREN PAYI', 'E'),
    ('01', 6, 14, '135-01-001', 'GEÇEN AYDAN KALAN BORÇ', 'E'),
    ('01', 6, 15, '361-01-001', 'PRİM TEŞVİKLERİ', 'E'),
    ('01', 6, 16, '360-01-001', 'GELİR VERGİSİ TEŞVİKLERİ', 'E'),
    ('01', 6, 17, '360-01-001', 'ASGARİ GEÇİM İNDİRİMİ', 'E'),
    ('01', 6, 19, '360-01-002', 'DAMGA VERGİSİ TEŞVİKLERİ', 'E'),
    ('01', 6, 20, '136-01-001', 'ÜCRET DESTEĞİ', 'E'),
    ('01', 6, 21, '360-01-001', 'ASGARİ ÜCRET İSTİSNASI', 'E'),
    ('01', 6, 22, '360-01-002', 'ASGARİ ÜCRET İSTİSNASI', 'E');

INSERT INTO PERSDET1 (ISYERI, TIP, SIRA_NO, HESAPKODU, ACIK, KUM)
SELECT '02', TIP, SIRA_NO, HESAPKODU, ACIK, KUM FROM PERSDET1 WHERE ISYERI = '01';
