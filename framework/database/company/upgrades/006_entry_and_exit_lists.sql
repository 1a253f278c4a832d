-- The window for user rights offers only the programs in this list.
INSERT OR IGNORE INTO PPROGRAM (MODUL_NO, PROGRAM_NO, PROGRAM_AD) VALUES (301, 178, '1137'), (301, 179, '1138');
