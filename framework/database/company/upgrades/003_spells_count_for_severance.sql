-- Older files have no value here for entries and transfers. Their employments count for severance, unless a clerk has
-- stored H.
UPDATE TBLGIRCIK SET KIDEME_TABI='E' WHERE KIDEME_TABI IS NULL;
