-- Who works with the companies: numbers from 1 are users, those below -1 groups. All work for both companies.

INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO, KULLANICI_ISIM, ISIM_SOYAD, GRUPKODU, ADMINMI, EMAIL, CEPTEL,
    TRH_KILIT_BAS, TRH_KILIT_BIT)
SELECT S.ISYERI, K.NO, ZELKULISIMSAKLA(K.ISIM), K.ISIM_SOYAD, K.GRUP, K.ADMINMI, K.EMAIL, K.CEPTEL, '2021-01-01', '2049-12-31'
FROM TBLSIRKET S,
    (SELECT 1 NO, 'YÖNETİCİ' ISIM, 'SİSTEM YÖNETİCİSİ' ISIM_SOYAD, 0 GRUP, 'E' ADMINMI,
        'yonetici@ornekgida.example' EMAIL, '0532 555 90 01' CEPTEL
     UNION ALL SELECT 2, 'AYŞE', 'AYŞE YILMAZ', -2, 'H', 'ayse@ornekgida.example', '0532 555 10 01'
     UNION ALL SELECT 3, 'IŞIK', 'IŞIK KILIÇ', -3, 'H', 'isik@ornekgida.example', '0532 555 10 06'
     UNION ALL SELECT -2, 'BORDRO', 'BORDRO BÖLÜMÜ', 0, 'H', '', ''
     UNION ALL SELECT -3, 'İZLEYİCİ', 'YALNIZ SORGULAR', 0, 'H', '', '') K;

-- The payroll department may do everything, onlookers only look. A user's rights stand under his own number and under
-- his group's; program -1 stands for the whole module.
INSERT INTO TBLKULLANPROGP (ISYERI, KULLANICI_NO, MODUL_NO, PROGRAM_NO, SORGU, KAYIT, DUZELTME, SILME, YEDEK3, YEDEK4,
    YEDEK5, YEDEK6, FIS_BASIM, EXCEL_AKTARIM)
SELECT K.ISYERI, K.KULLANICI_NO, P.MODUL_NO, P.PROGRAM_NO, 'E', H.YAZAR, H.YAZAR, H.YAZAR, H.YAZAR, H.YAZAR,
    '2021-01-01', '2049-12-31', 'E', H.YAZAR
FROM TBLKULLANP K, (SELECT MODUL_NO, PROGRAM_NO FROM PPROGRAM UNION ALL SELECT 301, -1) P,
    (SELECT -2 GRUP, 'E' YAZAR UNION ALL SELECT -3, 'H') H
WHERE H.GRUP = K.KULLANICI_NO OR H.GRUP = K.GRUPKODU;
