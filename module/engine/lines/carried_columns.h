#pragma once

#include "platform/runtime/text.h"

// Lists of columns for the SQL that fills a new employee-month, the employee's card or its history.
namespace CarriedColumns {

// Columns that a clerk fills in for the incentive laws.
inline const QString LawColumns = u""_s
#define LAW(tick, ...) "," #tick
#define TIMED_LAW(tick, ...) "," #tick "," #tick "_TARIH," #tick "_SURE"
#include "module/engine/incentives/laws.inc"
    ;
// Columns that are copied unchanged from month to month. The year's sums aren't among them: they are written when the
// employee's month is closed.
inline const QString CopiedColumns =
    u"HESAPKODU,ILKISYERI,ILKSICILNO,UCRETI,UCRET_NEVI,TAS_VAR,TASGERI,SENDIKA,NETI,NETTENGIT,DOVIZ_MAAS,"
    "DOVIZ_CINSI,SSK_DURUM,MEDENIHAL,COCUK_ADEDI,GOCMEN,SAKATLIK_DRC,IND_DILEK,OKUL_ONCESI_COCUK,ILKOKUL_COCUK,"
    "ORTA_COCUK,LISE_COCUK,YUKSEK_COCUK,PROJEKODU,SSKKANUN,SSKBELGE,GV_COCUK_ADEDI,GV_OKUL_ONCESI_COCUK,"
    "GV_ILKOKUL_COCUK,GV_ORTA_COCUK,GV_LISE_COCUK,GV_YUKSEK_COCUK,SSK_COCUK_ADEDI,SSK_OKUL_ONCESI_COCUK,"
    "SSK_ILKOKUL_COCUK,SSK_ORTA_COCUK,SSK_LISE_COCUK,SSK_YUKSEK_COCUK,GV_AILE,SSK_AILE,C_YEDEK2,S_YEDEK2,"
    "B_YEDEK1,DERECE1_YAKIN_SAYISI,DERECE2_YAKIN_SAYISI,DERECE3_YAKIN_SAYISI,MUHREFKOD,GECINDORAN,"
    "SSK_ISZ_ISVR_TESVIK,ASGARI_UCRETLI,UCUS_GOR,BORDRO_SIFRE,K4447_GM26_TERKIN_GUN,K4447_GM26_HESAPLANAN_GUN"_s +
    LawColumns;
// Marks that exclude an employee from a remission. They hold for one month only, so a new month starts with 'H' (no).
inline const QString RemissionExclusionColumns = u"K4447_GM19_TERKIN_HARIC,K4447_M30_DAHIL,C_YEDEK1"_s;
inline const QString NotExcludedValues = u"'H','H','H'"_s;
// Personal data that both the month and the card have. On the card, PersonColumns have the same names, and
// PersonColumnsWithSic have the prefix SIC.
inline const QString PersonColumns =
    u"SSK_DURUM,MEDENIHAL,COCUK_ADEDI,GOCMEN,SAKATLIK_DRC,IND_DILEK,OKUL_ONCESI_COCUK,ILKOKUL_COCUK,ORTA_COCUK,"
    "LISE_COCUK,YUKSEK_COCUK,GECINDORAN,SSK_ISZ_ISVR_TESVIK,K4447_GM26_TERKIN_GUN"_s +
    LawColumns;
inline const QString PersonColumnsWithSic = u"SSKKANUN,SSKBELGE,BORDRO_SIFRE,UCUS_GOR"_s;
// Columns that the first month of a new employee copies from his card. There, HireColumns have the same names, and the
// other two lists have the prefix SIC.
inline const QString HireColumns = u"ILKISYERI,ILKSICILNO,"_s + PersonColumns;
inline const QString WageColumnsWithSic = u"UCRETI,UCRET_NEVI,NETI,NETTENGIT,DOVIZ_MAAS,DOVIZ_CINSI,ASGARI_UCRETLI"_s;
inline const QString HireColumnsWithSic = WageColumnsWithSic + u",UCUS_GOR,TAS_VAR,SSKKANUN,SSKBELGE,BORDRO_SIFRE"_s;

// The sums of the year. The card keeps those of the employee's last month, with the prefix SIC before the column's
// name.
inline const QString YearSumColumns =
    u"GV_KUM,GV_MAT,ASGKUMGV_MAT,ASGGV_IND,ASGDV_IND,KES_KUM_ISCI,KES_KUM_ISVR,OZELINDMAT,OZELINDGV,FATTUT,KALANIND"_s;
// Whether research is done on site or in a technology zone. The card keeps this with the year's sums, but it also holds
// in the next year.
inline const QString ResearchKindColumn = u"KES_KUM_AY"_s;

// The history of an employee's card copies the first list from his month, and the second from the card itself.
inline const QString MonthHistoryColumns =
    u"ISYERI,SICILNO,YIL,AY,AYICI,HESAPKODU,UCRETI,UCRET_NEVI,NETI,NETTENGIT,DOVIZ_MAAS,DOVIZ_CINSI,ILKISYERI,"
    "ILKSICILNO,MEDENIHAL,ASGARI_UCRETLI,UCUS_GOR,BORDRO_SIFRE"_s;
inline const QString CardHistoryColumns =
    u"GRUP,KOD1,KOD2,KOD3,KOD4,KOD5,GIRISTAR,CIKISTAR,AYRILIS_KODU,AYRILIS_NEDENI,TAHSILI,GOREVI,GOREV_KODU,UNVAN,"
    "EMAIL,KUL_NUMERIC_1,KUL_NUMERIC_2,KUL_NUMERIC_3,KUL_NUMERIC_4,KUL_STRING_1,KUL_STRING_2,KUL_STRING_3,KUL_STRING_4"_s;

}  // namespace CarriedColumns
