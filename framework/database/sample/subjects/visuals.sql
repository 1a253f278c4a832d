-- Dashboard visuals of each kind for the staff and the calculated months, as the suite's dashboard designer stores
-- them.

INSERT INTO DWVERISETI (INCKEYNO, ISLETME_KODU, SUBE_KODU, KOD, ACIKLAMA, VERIKAYNAGI, VTSORGU)
VALUES
    (101, -1, -1, 'CALISAN', 'Çalışan sayısı', 0,
     'COUNT(*) SAYI, ''kişi'' BIRIM FROM SICIL WHERE CIKISTAR IS NULL'),
    (102, -1, -1, 'GRUP', 'Gruplara göre çalışanlar', 0,
     'GRUP, COUNT(*) SAYI FROM SICIL WHERE CIKISTAR IS NULL GROUP BY GRUP ORDER BY GRUP'),
    (103, -1, -1, 'AYLIK', 'Aylık bordro toplamları', 0,
     'CAST(AY AS VARCHAR(2)) + ''/'' + CAST(YIL AS VARCHAR(4)) DONEM, ROUND(SUM(TBRUT), 2) [Brüt], ROUND(SUM(TNET_UCRET), 2) [Net], ROUND(SUM(TGV_TUT), 2) [Gelir Vergisi], COUNT(*) [Kişi] FROM PUAN GROUP BY YIL, AY ORDER BY YIL, AY'),
    (104, -1, -1, 'KISI', 'Çalışanların bordro toplamları', 0,
     'S.SICILNO, S.ADI + '' '' + S.SOYADI ADI, S.GRUP, ROUND(SUM(P.TBRUT), 2) BRUT, ROUND(SUM(P.TNET_UCRET), 2) NET FROM SICIL S INNER JOIN PUAN P ON P.ISYERI = S.ISYERI AND P.SICILNO = S.SICILNO GROUP BY S.ISYERI, S.SICILNO, S.ADI, S.SOYADI, S.GRUP ORDER BY BRUT DESC'),
    (105, -1, -1, 'TOPLAM', 'Ödenen net ücret', 0, 'SUM(TNET_UCRET) NET FROM PUAN');

INSERT INTO DWGORSEL (INCKEYNO, KOD, GORSELADI, BASLIK, VERISETIID, GORSELTIPI, BASLIK_SAHASI, SAHALAR1, SAHALAR2,
    YATAYCUBUK, XSAHABASLIK, YSAHABASLIK)
VALUES
    (101, 'NET', 'Ödenen net ücret', 'Ödenen Net Ücret', 105, 0, NULL, 'NET', NULL, '0', NULL, NULL),
    (102, 'KADRO', 'Kadro doluluğu', 'Kadro Doluluğu', 101, 1, 'BIRIM', 'SAYI', NULL, '0', NULL, NULL),
    (103, 'GRUP', 'Gruplara göre çalışanlar', 'Gruplara Göre Çalışanlar', 102, 2, 'GRUP', 'SAYI', NULL, '0', NULL, NULL),
    (104, 'VERGI', 'Aylara göre gelir vergisi', 'Aylara Göre Gelir Vergisi', 103, 7, 'DONEM', 'Gelir Vergisi', NULL, '0',
     NULL, NULL),
    (105, 'BRUT', 'Aylık brüt ücret', 'Aylık Brüt Ücret', 103, 3, 'DONEM', 'Brüt', NULL, '0', 'Dönem', 'TL'),
    (106, 'KISIBRUT', 'Kişi başına brüt ücret', 'Kişi Başına Brüt Ücret', 104, 3, 'ADI', 'BRUT', NULL, '1', NULL, 'TL'),
    (107, 'NETSEYIR', 'Net ücretin seyri', 'Net Ücretin Seyri', 103, 3, 'DONEM', NULL, 'Net', '0', 'Dönem', 'TL'),
    (108, 'BRUTKISI', 'Brüt ücret ve kişi sayısı', 'Brüt Ücret ve Kişi Sayısı', 103, 3, 'DONEM', 'Brüt', 'Kişi', '0',
     'Dönem', 'TL'),
    (109, 'BRUTNET', 'Brüt ve net ücret', 'Brüt ve Net Ücret', 104, 3, 'ADI', 'BRUT,NET', NULL, '0', NULL, 'TL'),
    (110, 'LISTE', 'Çalışanların toplamları', 'Çalışanların Toplamları', 104, 5, NULL, NULL, NULL, '0', NULL, NULL);

UPDATE DWGORSEL SET GOSTERGE_MINSDEGER = 0, GOSTERGE_MAKSDEGER = 30, GOSTERGE_YESILDEGER1 = 0, GOSTERGE_YESILDEGER2 = 20,
    GOSTERGE_SARIDEGER1 = 20, GOSTERGE_SARIDEGER2 = 25, GOSTERGE_KIRMIZIDEGER1 = 25, GOSTERGE_KIRMIZIDEGER2 = 30
WHERE INCKEYNO = 102;
