-- Bank files contain the first three letters of the currency's name, and use ZELVARSIRA to find the bank's own code.
UPDATE KUR SET ISIM = 'USD' WHERE ISIM = 'ABD DOLARI';
UPDATE KUR SET ZELVARSIRA = 20 WHERE SIRA = 2 AND ISIM = 'EURO' AND ZELVARSIRA = 2;
