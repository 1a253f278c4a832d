-- Settings have no window, and whoever defines an item by days or records a debt expects it to be paid without a command.
INSERT INTO ZELVAR..PRGOZELPRM (PAKETNO, SIRKET_KODU, ISLETME_KODU, SUBE_KODU, GRUPKOD, ANAHTAR, DEGER)
VALUES (2, 'ZELVAR', 0, 0, 'MIRVALEN', 'GUNEBAGLIHES', '1');
