-- What all companies share: currencies (a bank's file has the first three letters, and finds the bank's own code by
-- ZELVARSIRA), the calendar of public holidays, settings of the module.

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
    ('1', '2027-10-29', 1);

-- The legal parameters of the coming months stand already: opening a month must not write the old ones over them.
INSERT INTO ZELVAR..PRGOZELPRM (PAKETNO, SIRKET_KODU, ISLETME_KODU, SUBE_KODU, GRUPKOD, ANAHTAR, DEGER)
VALUES (2, 'ZELVAR', 0, 0, 'MIRVALEN', 'DEVIRTEKRARINDAPRMSAKLA', '1');
