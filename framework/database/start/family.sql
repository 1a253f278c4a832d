-- Rows that all companies share: currencies, public holidays, provinces and settings of the module. Bank files contain
-- the first three letters of a currency, and use ZELVARSIRA to find the bank's own code.

INSERT INTO ZELVAR..KUR (SIRA, ISIM, ZELVARSIRA, BIRIM) VALUES (1, 'USD', 1, 1), (2, 'EURO', 20, 1);

-- New year, 23 April, 1 May, 19 May, 15 July, 30 August, 29 October and the two religious holidays.
INSERT INTO ZELVAR..TAKVIMTRA (KOD, TARIH, TATILTURU) VALUES
    ('1', '2025-01-01', 1), ('1', '2025-03-30', 1), ('1', '2025-03-31', 1), ('1', '2025-04-01', 1),
    ('1', '2025-04-23', 1), ('1', '2025-05-01', 1), ('1', '2025-05-19', 1), ('1', '2025-06-06', 1),
    ('1', '2025-06-07', 1), ('1', '2025-06-08', 1), ('1', '2025-06-09', 1), ('1', '2025-07-15', 1),
    ('1', '2025-08-30', 1), ('1', '2025-10-29', 1),
    ('1', '2026-01-01', 1), ('1', '2026-03-20', 1), ('1', '2026-03-21', 1), ('1', '2026-03-22', 1),
    ('1', '2026-04-23', 1), ('1', '2026-05-01', 1), ('1', '2026-05-19', 1), ('1', '2026-05-27', 1),
    ('1', '2026-05-28', 1), ('1', '2026-05-29', 1), ('1', '2026-05-30', 1), ('1', '2026-07-15', 1),
    ('1', '2026-08-30', 1), ('1', '2026-10-29', 1),
    ('1', '2027-01-01', 1), ('1', '2027-03-09', 1), ('1', '2027-03-10', 1), ('1', '2027-03-11', 1),
    ('1', '2027-04-23', 1), ('1', '2027-05-01', 1), ('1', '2027-05-16', 1), ('1', '2027-05-17', 1),
    ('1', '2027-05-18', 1), ('1', '2027-05-19', 1), ('1', '2027-07-15', 1), ('1', '2027-08-30', 1),
    ('1', '2027-10-29', 1),
    ('1', '2028-01-01', 1), ('1', '2028-02-26', 1), ('1', '2028-02-27', 1), ('1', '2028-02-28', 1),
    ('1', '2028-04-23', 1), ('1', '2028-05-01', 1), ('1', '2028-05-05', 1), ('1', '2028-05-06', 1),
    ('1', '2028-05-07', 1), ('1', '2028-05-08', 1), ('1', '2028-05-19', 1), ('1', '2028-07-15', 1),
    ('1', '2028-08-30', 1), ('1', '2028-10-29', 1);

-- The provinces of bank branches.
INSERT INTO ZELVAR..SEHIRSABIT (SEHIRKODU, SEHIRADI) VALUES
    ('01', 'ADANA'), ('02', 'ADIYAMAN'), ('03', 'AFYONKARAHİSAR'), ('04', 'AĞRI'), ('05', 'AMASYA'), ('06', 'ANKARA'),
    ('07', 'ANTALYA'), ('08', 'ARTVİN'), ('09', 'AYDIN'), ('10', 'BALIKESİR'), ('11', 'BİLECİK'), ('12', 'BİNGÖL'),
    ('13', 'BİTLİS'), ('14', 'BOLU'), ('15', 'BURDUR'), ('16', 'BURSA'), ('17', 'ÇANAKKALE'), ('18', 'ÇANKIRI'),
    ('19', 'ÇORUM'), ('20', 'DENİZLİ'), ('21', 'DİYARBAKIR'), ('22', 'EDİRNE'), ('23', 'ELAZIĞ'), ('24', 'ERZİNCAN'),
    ('25', 'ERZURUM'), ('26', 'ESKİŞEHİR'), ('27', 'GAZİANTEP'), ('28', 'GİRESUN'), ('29', 'GÜMÜŞHANE'),
    ('30', 'HAKKARİ'), ('31', 'HATAY'), ('32', 'ISPARTA'), ('33', 'MERSİN'), ('34', 'İSTANBUL'), ('35', 'İZMİR'),
    ('36', 'KARS'), ('37', 'KASTAMONU'), ('38', 'KAYSERİ'), ('39', 'KIRKLARELİ'), ('40', 'KIRŞEHİR'),
    ('41', 'KOCAELİ'), ('42', 'KONYA'), ('43', 'KÜTAHYA'), ('44', 'MALATYA'), ('45', 'MANİSA'),
    ('46', 'KAHRAMANMARAŞ'), ('47', 'MARDİN'), ('48', 'MUĞLA'), ('49', 'MUŞ'), ('50', 'NEVŞEHİR'), ('51', 'NİĞDE'),
    ('52', 'ORDU'), ('53', 'RİZE'), ('54', 'SAKARYA'), ('55', 'SAMSUN'), ('56', 'SİİRT'), ('57', 'SİNOP'),
    ('58', 'SİVAS'), ('59', 'TEKİRDAĞ'), ('60', 'TOKAT'), ('61', 'TRABZON'), ('62', 'TUNCELİ'), ('63', 'ŞANLIURFA'),
    ('64', 'UŞAK'), ('65', 'VAN'), ('66', 'YOZGAT'), ('67', 'ZONGULDAK'), ('68', 'AKSARAY'), ('69', 'BAYBURT'),
    ('70', 'KARAMAN'), ('71', 'KIRIKKALE'), ('72', 'BATMAN'), ('73', 'ŞIRNAK'), ('74', 'BARTIN'), ('75', 'ARDAHAN'),
    ('76', 'IĞDIR'), ('77', 'YALOVA'), ('78', 'KARABÜK'), ('79', 'KİLİS'), ('80', 'OSMANİYE'), ('81', 'DÜZCE');

-- The legal parameters of the coming months are already stored, so closing a month must not overwrite them with those
-- of the old month.
INSERT INTO ZELVAR..PRGOZELPRM (PAKETNO, SIRKET_KODU, ISLETME_KODU, SUBE_KODU, GRUPKOD, ANAHTAR, DEGER)
VALUES (2, 'ZELVAR', 0, 0, 'MIRVALEN', 'DEVIRTEKRARINDAPRMSAKLA', '1');
