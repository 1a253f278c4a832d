-- Rows that are added with the first company of a database. The parameter is the company's title.

INSERT INTO TBLISLETMELER (ISLETME_KODU, ADI, AKTIF, C_YEDEK3, C_YEDEK4) VALUES (1, LEFT(%1, 50), 'E', '0', '0');

INSERT INTO TBLSUBELER (SUBE_KODU, ISLETME_KODU, MERKEZMI, AKTIF, UNVAN) VALUES (0, 1, 'E', 'E', 'MERKEZ');

-- Daily attendance needs a detail code, and no window of this program creates one.
INSERT INTO DETACIK (DETAYKOD, ISIM) VALUES ('GENEL', 'GENEL GİDERLER');

INSERT INTO ULKELER (ULKE_ISIM, TELKODU) VALUES ('TÜRKİYE', '90');

INSERT INTO IL (IL_KOD, IL_ISIM, ULKEID) VALUES
    ('01', 'ADANA', 1), ('02', 'ADIYAMAN', 1), ('03', 'AFYONKARAHİSAR', 1), ('04', 'AĞRI', 1), ('05', 'AMASYA', 1),
    ('06', 'ANKARA', 1), ('07', 'ANTALYA', 1), ('08', 'ARTVİN', 1), ('09', 'AYDIN', 1), ('10', 'BALIKESİR', 1),
    ('11', 'BİLECİK', 1), ('12', 'BİNGÖL', 1), ('13', 'BİTLİS', 1), ('14', 'BOLU', 1), ('15', 'BURDUR', 1),
    ('16', 'BURSA', 1), ('17', 'ÇANAKKALE', 1), ('18', 'ÇANKIRI', 1), ('19', 'ÇORUM', 1), ('20', 'DENİZLİ', 1),
    ('21', 'DİYARBAKIR', 1), ('22', 'EDİRNE', 1), ('23', 'ELAZIĞ', 1), ('24', 'ERZİNCAN', 1), ('25', 'ERZURUM', 1),
    ('26', 'ESKİŞEHİR', 1), ('27', 'GAZİANTEP', 1), ('28', 'GİRESUN', 1), ('29', 'GÜMÜŞHANE', 1), ('30', 'HAKKARİ', 1),
    ('31', 'HATAY', 1), ('32', 'ISPARTA', 1), ('33', 'MERSİN', 1), ('34', 'İSTANBUL', 1), ('35', 'İZMİR', 1),
    ('36', 'KARS', 1), ('37', 'KASTAMONU', 1), ('38', 'KAYSERİ', 1), ('39', 'KIRKLARELİ', 1), ('40', 'KIRŞEHİR', 1),
    ('41', 'KOCAELİ', 1), ('42', 'KONYA', 1), ('43', 'KÜTAHYA', 1), ('44', 'MALATYA', 1), ('45', 'MANİSA', 1),
    ('46', 'KAHRAMANMARAŞ', 1), ('47', 'MARDİN', 1), ('48', 'MUĞLA', 1), ('49', 'MUŞ', 1), ('50', 'NEVŞEHİR', 1),
    ('51', 'NİĞDE', 1), ('52', 'ORDU', 1), ('53', 'RİZE', 1), ('54', 'SAKARYA', 1), ('55', 'SAMSUN', 1),
    ('56', 'SİİRT', 1), ('57', 'SİNOP', 1), ('58', 'SİVAS', 1), ('59', 'TEKİRDAĞ', 1), ('60', 'TOKAT', 1),
    ('61', 'TRABZON', 1), ('62', 'TUNCELİ', 1), ('63', 'ŞANLIURFA', 1), ('64', 'UŞAK', 1), ('65', 'VAN', 1),
    ('66', 'YOZGAT', 1), ('67', 'ZONGULDAK', 1), ('68', 'AKSARAY', 1), ('69', 'BAYBURT', 1), ('70', 'KARAMAN', 1),
    ('71', 'KIRIKKALE', 1), ('72', 'BATMAN', 1), ('73', 'ŞIRNAK', 1), ('74', 'BARTIN', 1), ('75', 'ARDAHAN', 1),
    ('76', 'IĞDIR', 1), ('77', 'YALOVA', 1), ('78', 'KARABÜK', 1), ('79', 'KİLİS', 1), ('80', 'OSMANİYE', 1),
    ('81', 'DÜZCE', 1);
