-- Code lists that all companies of a database share: reasons for exits and for missing days, notes and coins, names of
-- items.

-- The reasons for exits, with the codes of SGK.
INSERT INTO CIKNEDEN (GRUP_KOD, GRUP_ISIM) VALUES
    ('01', 'Deneme süreli iş sözleşmesinin işverence feshi'),
    ('02', 'Deneme süreli iş sözleşmesinin işçi tarafından feshi'),
    ('03', 'Belirsiz süreli iş sözleşmesinin işçi tarafından feshi (istifa)'),
    ('04', 'Belirsiz süreli iş sözleşmesinin işverence haklı sebep bildirilmeden feshi'),
    ('05', 'Belirli süreli iş sözleşmesinin sona ermesi'),
    ('08', 'Emeklilik (yaşlılık) veya toptan ödeme nedeniyle'),
    ('09', 'Malulen emeklilik nedeniyle'),
    ('10', 'Ölüm'),
    ('11', 'İş kazası sonucu ölüm'),
    ('12', 'Askerlik'),
    ('13', 'Kadın işçinin evlenmesi'),
    ('14', 'Emeklilik için yaş dışında diğer şartların tamamlanması'),
    ('15', 'Toplu işçi çıkarma'),
    ('16', 'Aynı işverene ait diğer işyerine nakil'),
    ('17', 'İşyerinin kapanması'),
    ('18', 'İşin sona ermesi'),
    ('19', 'Mevsim bitimi'),
    ('20', 'Kampanya bitimi'),
    ('21', 'Statü değişikliği'),
    ('22', 'Diğer nedenler'),
    ('23', 'İşçi tarafından zorunlu nedenle fesih'),
    ('24', 'İşçi tarafından sağlık nedeniyle fesih'),
    ('25', 'İşçi tarafından işverenin ahlak ve iyi niyet kurallarına aykırı davranışı nedeniyle fesih'),
    ('26', 'Disiplin kurulu kararı ile fesih'),
    ('27', 'İşveren tarafından zorunlu nedenlerle ve tutukluluk nedeniyle fesih'),
    ('28', 'İşveren tarafından sağlık nedeniyle fesih'),
    ('30', 'Vize süresinin bitimi'),
    ('31', 'Borçlar, Sendikalar, Grev ve Lokavt kanunları kapsamında kendi istek ve kusuru dışında fesih'),
    ('32', '4046 sayılı Kanunun 21. maddesine göre özelleştirme nedeniyle fesih'),
    ('33', 'Gazeteci tarafından sözleşmenin feshi'),
    ('34', 'İşyerinin devri, işin veya işyerinin niteliğinin değişmesi nedeniyle fesih'),
    ('35', '6495 sayılı Kanun nedeniyle devlet memurluğuna geçiş'),
    ('36', 'KHK ile işyerinin kapatılması'),
    ('37', 'KHK ile kamu görevinden çıkarma'),
    ('38', 'Doğum nedeniyle işten ayrılma'),
    ('39', '696 sayılı KHK ile kamu işçiliğine geçiş'),
    ('40', '696 sayılı KHK ile kamu işçiliğine geçilememesi nedeniyle çıkış'),
    ('41', 'Resen işten ayrılış bildirgesi düzenlenenler'),
    ('42', '4857 sayılı Kanun madde 25-II-a'),
    ('43', '4857 sayılı Kanun madde 25-II-b'),
    ('44', '4857 sayılı Kanun madde 25-II-c'),
    ('45', '4857 sayılı Kanun madde 25-II-d'),
    ('46', '4857 sayılı Kanun madde 25-II-e'),
    ('47', '4857 sayılı Kanun madde 25-II-f'),
    ('48', '4857 sayılı Kanun madde 25-II-g'),
    ('49', '4857 sayılı Kanun madde 25-II-h'),
    ('50', '4857 sayılı Kanun madde 25-II-ı');

INSERT INTO CALCIKNEDEN (GRUP_KOD, GRUP_ISIM) VALUES
    ('1', 'İstifa'), ('2', 'İşverenin feshi'), ('3', 'Emeklilik'), ('4', 'Ölüm'), ('5', 'Askerlik'), ('6', 'Diğer');

INSERT INTO EKSIKKOD (GRUP_KOD, GRUP_ISIM) VALUES
    ('01', 'İstirahat'), ('03', 'Disiplin cezası'), ('04', 'Gözaltına alınma'), ('05', 'Tutukluluk'),
    ('06', 'Kısmi istihdam'), ('07', 'Puantaj kayıtları'), ('08', 'Grev'), ('09', 'Lokavt'),
    ('10', 'Genel hayatı etkileyen olaylar'), ('11', 'Doğal afet'), ('12', 'Birden fazla'), ('13', 'Diğer nedenler'),
    ('15', 'Devamsızlık'), ('16', 'Fesih tarihinde çalışmamış'), ('17', 'Ev hizmetlerinde 30 günden az çalışma'),
    ('18', 'Kısa çalışma ödeneği'), ('19', 'Ücretsiz doğum izni'), ('20', 'Ücretsiz yol izni'),
    ('21', 'Diğer ücretsiz izin'), ('23', 'Yarım çalışma ödeneği'), ('27', 'Kısa çalışma ödeneği ve diğer nedenler');

INSERT INTO KUPUR (DEGER) VALUES (200), (100), (50), (20), (10), (5), (1), (0.5), (0.25), (0.1), (0.05), (0.01);

INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES
    (1, 1, 'NORMAL KAZANÇ'), (1, 2, 'HAFTA TATİLİ'), (1, 3, 'GENEL TATİL'), (1, 4, 'YILLIK İZİN'),
    (1, 5, 'FAZLA MESAİ'), (1, 6, 'RAPORLU GÜN'), (1, 7, 'KAPATILAN İZİN'),
    (2, 1, 'YEMEK'), (2, 2, 'YOL'), (2, 3, 'ÇOCUK YARDIMI'), (2, 4, 'AİLE YARDIMI'), (2, 5, 'İKRAMİYE'),
    (3, 1, 'AVANS'), (3, 2, 'İCRA'), (3, 3, 'SENDİKA AİDATI'), (3, 4, 'BORÇ TAKSİDİ'), (3, 5, 'ÖZEL SAĞLIK SİG.'),
    (3, 6, 'BES KESİNTİSİ'),
    (4, 1, 'ÖZEL SİG. MUAFİYETİ');
