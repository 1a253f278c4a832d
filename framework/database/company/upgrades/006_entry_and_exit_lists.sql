-- Whoever gives rights chooses among the programs that are named here.
INSERT OR IGNORE INTO PPROGRAM (MODUL_NO, PROGRAM_NO, PROGRAM_AD) VALUES (301, 178, '1137'), (301, 179, '1138');
