-- Numbers of a scale that a clerk had left at 0 were stored as null, so a quick change skipped them.
UPDATE UCRETSKALA SET UCRET = coalesce(UCRET, 0), DOVIZTIPI = coalesce(DOVIZTIPI, 0)
WHERE UCRET IS NULL OR DOVIZTIPI IS NULL;

UPDATE HESAPCALSURE SET ISCICARPAN = coalesce(ISCICARPAN, 0), MEMURCARPAN = coalesce(MEMURCARPAN, 0)
WHERE ISCICARPAN IS NULL OR MEMURCARPAN IS NULL;
