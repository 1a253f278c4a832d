-- Groups and departments, reasons, professions, places, banks.

INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM, ISLETME_KODU) VALUES
    ('OFIS', 'OFİS', 1), ('URETIM', 'ÜRETİM', 1), ('SEVK', 'SEVKİYAT', 1);

INSERT INTO PERKOD1 (GRUP_KOD, GRUP_ISIM, ISLETME_KODU) VALUES
    ('100', 'YÖNETİM', 1), ('110', 'MUHASEBE', 1), ('120', 'SATIŞ', 1), ('200', 'FIRIN', 1), ('210', 'PAKETLEME', 1),
    ('300', 'DEPO VE NAKLİYE', 1);

INSERT INTO PERKOD2 (GRUP_KOD, GRUP_ISIM, ISLETME_KODU) VALUES ('A', 'GÜNDÜZ', 1), ('B', 'GECE', 1);

INSERT INTO DETACIK (DETAYKOD, ISIM) VALUES ('GENEL', 'GENEL GİDERLER'), ('URETIM', 'ÜRETİM GİDERLERİ');

-- Paid leave a year by completed years of service.
INSERT INTO IZINTANIM (ISYERI, KOD, MIN1, MAX1, ISGUNU1, MIN2, MAX2, ISGUNU2, MIN3, MAX3, ISGUNU3)
SELECT S.ISYERI, G.GRUP_KOD, 1, 5, 14, 6, 14, 20, 15, 99, 26 FROM TBLSIRKET S, PERGRUP G;

-- As the insurance institution numbers them.
INSERT INTO CIKNEDEN (GRUP_KOD, GRUP_ISIM) VALUES
    ('01', 'Deneme süreli iş sözleşmesinin işverence feshi'),
    ('02', 'Deneme süreli iş sözleşmesinin işçi tarafından feshi'),
    ('03', 'Belirsiz süreli iş sözleşmesinin işçi tarafından feshi (istifa)'),
    ('04', 'Belirsiz süreli iş sözleşmesinin işverence haklı sebep bildirilmeden feshi'),
    ('05', 'Belirli süreli iş sözleşmesinin sona ermesi'),
    ('08', 'Emeklilik (yaşlılık) veya toptan ödeme nedeniyle'),
    ('09', 'Malulen emeklilik nedeniyle'),
    ('10', 'Ölüm'),
    ('12', 'Askerlik'),
    ('13', 'Kadın işçinin evlenmesi'),
    ('15', 'Toplu işçi çıkarma'),
    ('16', 'Aynı işverene ait diğer işyerine nakil'),
    ('17', 'İşyerinin kapanması'),
    ('18', 'İşin sona ermesi'),
    ('22', 'Diğer nedenler');

INSERT INTO CALCIKNEDEN (GRUP_KOD, GRUP_ISIM) VALUES
    ('1', 'İstifa'), ('2', 'İşverenin feshi'), ('3', 'Emeklilik'), ('4', 'Ölüm'), ('5', 'Askerlik'), ('6', 'Diğer');

INSERT INTO EKSIKKOD (GRUP_KOD, GRUP_ISIM) VALUES
    ('01', 'İstirahat'), ('03', 'Disiplin cezası'), ('04', 'Gözaltına alınma'), ('05', 'Tutukluluk'),
    ('06', 'Kısmi istihdam'), ('07', 'Puantaj kayıtları'), ('08', 'Grev'), ('09', 'Lokavt'),
    ('10', 'Genel hayatı etkileyen olaylar'), ('11', 'Doğal afet'), ('12', 'Birden fazla'), ('13', 'Diğer nedenler'),
    ('15', 'Devamsızlık'), ('16', 'Fesih tarihinde çalışmamış'), ('17', 'Ev hizmetlerinde 30 günden az çalışma'),
    ('18', 'Kısa çalışma ödeneği'), ('19', 'Ücretsiz doğum izni'), ('20', 'Ücretsiz yol izni'),
    ('21', 'Diğer ücretsiz izin'), ('23', 'Yarım çalışma ödeneği'), ('27', 'Kısa çalışma ödeneği ve diğer nedenler');

INSERT INTO TBLMESLEK (KOD, ACIKLAMA) VALUES
    ('1120.01', 'GENEL MÜDÜR'), ('2411.01', 'MUHASEBE UZMANI'), ('3322.01', 'SATIŞ TEMSİLCİSİ'),
    ('4110.01', 'BÜRO MEMURU'), ('4321.01', 'DEPO SORUMLUSU'), ('7512.01', 'FIRINCI'), ('7512.02', 'PASTACI'),
    ('8332.01', 'KAMYON ŞOFÖRÜ'), ('9321.01', 'PAKETLEME İŞÇİSİ'), ('9333.01', 'YÜKLEME BOŞALTMA İŞÇİSİ');

INSERT INTO ULKELER (ULKE_ISIM, TELKODU) VALUES ('TÜRKİYE', '90'), ('ALMANYA', '49'), ('İRLANDA', '353');

INSERT INTO IL (IL_KOD, IL_ISIM, TELKODU, ULKEID) VALUES
    ('06', 'ANKARA', '312', 1), ('16', 'BURSA', '224', 1), ('34', 'İSTANBUL', '216', 1), ('35', 'İZMİR', '232', 1),
    ('41', 'KOCAELİ', '262', 1), ('61', 'TRABZON', '462', 1);

INSERT INTO ILCE (ILCE_ISIM, IL_KOD) VALUES
    ('KARTAL', '34'), ('MALTEPE', '34'), ('PENDİK', '34'), ('KADIKÖY', '34'), ('GEBZE', '41'), ('DARICA', '41');

INSERT INTO BANKA_ISIM (BANKAKODU, BANKAISIM) VALUES ('0999', 'ÖRNEK BANKASI');

INSERT INTO TBLBANKA_SUBE (BANKAKODU, SUBEKODU, SUBEISIM, ILKODU) VALUES
    ('0999', '0001', 'KARTAL', '34'), ('0999', '0002', 'GEBZE', '41');

INSERT INTO KUPUR (DEGER) VALUES (200), (100), (50), (20), (10), (5), (1), (0.5), (0.25), (0.1), (0.05), (0.01);
