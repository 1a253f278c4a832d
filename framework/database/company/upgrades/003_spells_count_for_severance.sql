-- Hiring and transferring left it empty; a clerk who excludes a spell stores 'H'.
UPDATE TBLGIRCIK SET KIDEME_TABI='E' WHERE KIDEME_TABI IS NULL;
