-- The banks' files have the first three letters of the name, and find the bank's own code by ZELVARSIRA.
UPDATE KUR SET ISIM = 'USD' WHERE ISIM = 'ABD DOLARI';
UPDATE KUR SET ZELVARSIRA = 20 WHERE SIRA = 2 AND ISIM = 'EURO' AND ZELVARSIRA = 2;
