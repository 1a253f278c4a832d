-- A new company and its administrator. The values: 1 code, 2 title, 3 and 4 first year and month; 5 to 7 the number,
-- name and password of the user; 8 whether it is the head office, whose users see all other companies.

INSERT INTO TBLSIRKET (ISYERI, UNVAN, SIMDIKIYIL, SIMDIKIAY, IZINYIL, IZINAY, MERKEZ, DEFHESAP, GUNLUK_SAAT)
VALUES (%1, %2, %3, %4, %3, %4, %8, 'AYLIK', 7.5);

INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO, KULLANICI_ISIM, SIFRE, ISIM_SOYAD, GRUPKODU, ADMINMI, TRH_KILIT_BAS,
    TRH_KILIT_BIT)
VALUES (%1, %5, %6, %7, 'SİSTEM YÖNETİCİSİ', 0, 'E', '1950-01-01', '2078-12-31');
