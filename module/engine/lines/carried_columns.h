#pragma once

#include "platform/runtime/text.h"

// The columns with which an employee-month begins, as lists for SQL.
namespace CarriedColumns {

// What a clerk has entered for the incentive laws.
inline const QString LawColumns = u""_s
#define LAW(tick, ...) "," #tick
#define TIMED_LAW(tick, ...) "," #tick "," #tick "_TARIH," #tick "_SURE"
#include "module/engine/incentives/laws.inc"
    ;
// What goes from month to month as it is. The sums of the year are written when the employee's month is closed.
inline const QString CopiedColumns =
    u"HESAPKODU,ILKISYERI,ILKSICILNO,UCRETI,UCRET_NEVI,TAS_VAR,TASGERI,SENDIKA,NETI,NETTENGIT,DOVIZ_MAAS,"
    "DOVIZ_CINSI,SSK_DURUM,MEDENIHAL,COCUK_ADEDI,GOCMEN,SAKATLIK_DRC,IND_DILEK,OKUL_ONCESI_COCUK,ILKOKUL_COCUK,"
    "ORTA_COCUK,LISE_COCUK,YUKSEK_COCUK,PROJEKODU,SSKKANUN,SSKBELGE,GV_COCUK_ADEDI,GV_OKUL_ONCESI_COCUK,"
    "GV_ILKOKUL_COCUK,GV_ORTA_COCUK,GV_LISE_COCUK,GV_YUKSEK_COCUK,SSK_COCUK_ADEDI,SSK_OKUL_ONCESI_COCUK,"
    "SSK_ILKOKUL_COCUK,SSK_ORTA_COCUK,SSK_LISE_COCUK,SSK_YUKSEK_COCUK,GV_AILE,SSK_AILE,C_YEDEK2,S_YEDEK2,"
    "B_YEDEK1,DERECE1_YAKIN_SAYISI,DERECE2_YAKIN_SAYISI,DERECE3_YAKIN_SAYISI,MUHREFKOD,GECINDORAN,"
    "SSK_ISZ_ISVR_TESVIK,ASGARI_UCRETLI,UCUS_GOR,BORDRO_SIFRE,K4447_GM26_TERKIN_GUN,K4447_GM26_HESAPLANAN_GUN"_s +
    LawColumns;
// Being left out of a remission holds for one month. The engine takes an empty mark for being left out of article 19.
inline const QString RemissionExclusionColumns = u"K4447_GM19_TERKIN_HARIC,K4447_M30_DAHIL,C_YEDEK1"_s;
inline const QString NotExcludedValues = u"'H','H','H'"_s;
// What the month and the card both say of the employee himself: under the same name, and on the card under SIC and that
// name.
inline const QString PersonColumns =
    u"SSK_DURUM,MEDENIHAL,COCUK_ADEDI,GOCMEN,SAKATLIK_DRC,IND_DILEK,OKUL_ONCESI_COCUK,ILKOKUL_COCUK,ORTA_COCUK,"
    "LISE_COCUK,YUKSEK_COCUK,GECINDORAN,SSK_ISZ_ISVR_TESVIK,K4447_GM26_TERKIN_GUN"_s +
    LawColumns;
inline const QString PersonColumnsWithSic = u"SSKKANUN,SSKBELGE,BORDRO_SIFRE,UCUS_GOR"_s;
// What a hire takes from his card, in the same two ways.
inline const QString HireColumns = u"ILKISYERI,ILKSICILNO,"_s + PersonColumns;
inline const QString WageColumnsWithSic = u"UCRETI,UCRET_NEVI,NETI,NETTENGIT,DOVIZ_MAAS,DOVIZ_CINSI,ASGARI_UCRETLI"_s;
inline const QString HireColumnsWithSic = WageColumnsWithSic + u",UCUS_GOR,TAS_VAR,SSKKANUN,SSKBELGE,BORDRO_SIFRE"_s;

// The card has them with his last month, under SIC and their name, and that month's own row without it.
inline const QString YearSumColumns =
    u"GV_KUM,GV_MAT,ASGKUMGV_MAT,ASGGV_IND,ASGDV_IND,KES_KUM_ISCI,KES_KUM_ISVR,OZELINDMAT,OZELINDGV,FATTUT,KALANIND"_s;
// On site or in a technology zone: kept beside them, but of no year.
inline const QString ResearchKindColumn = u"KES_KUM_AY"_s;

// The history of an employee's card has these of his month, and those of the card itself.
inline const QString MonthHistoryColumns =
    u"ISYERI,SICILNO,YIL,AY,AYICI,HESAPKODU,UCRETI,UCRET_NEVI,NETI,NETTENGIT,DOVIZ_MAAS,DOVIZ_CINSI,ILKISYERI,"
    "ILKSICILNO,MEDENIHAL,ASGARI_UCRETLI,UCUS_GOR,BORDRO_SIFRE"_s;
inline const QString CardHistoryColumns =
    u"GRUP,KOD1,KOD2,KOD3,KOD4,KOD5,GIRISTAR,CIKISTAR,AYRILIS_KODU,AYRILIS_NEDENI,TAHSILI,GOREVI,GOREV_KODU,UNVAN,"
    "EMAIL,KUL_NUMERIC_1,KUL_NUMERIC_2,KUL_NUMERIC_3,KUL_NUMERIC_4,KUL_STRING_1,KUL_STRING_2,KUL_STRING_3,KUL_STRING_4"_s;

}  // namespace CarriedColumns
