/*
 * Adds up yearly insurance amounts of one company from its monthly rows, in the year that SIRKET
 * names as current. The limit covers the whole year, while the expenses stop before the current
 * month.
 */
#include "module/engine/calculation/insurance_limits.h"

#include "framework/data/xquery.h"
#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/parameter_row.h"

double GetYearlyInsuranceExemptionLimit(TXQuery& query, const QString& Isyeri) {
    if (!query.RecSQL(Sql(u"SELECT GLOB.MUAFASUCRET, GLOB.ASG_UCRET, GLOB.AY, SIRKET.SIMDIKIAY FROM GLOB, SIRKET WHERE "
                          "GLOB.ISYERI=SIRKET.ISYERI AND SIRKET.ISYERI=%1 AND YIL=SIMDIKIYIL AND AY<=SIMDIKIAY",
                          Isyeri)))
        return 0;
    double limit = 0;
    for (; !query.Eof(); query.Next()) {
        const double exempt = Amount(query, u"MUAFASUCRET");
        const double base = exempt != 0 ? exempt : Amount(query, u"ASG_UCRET");
        const int month = Count(query, u"AY");
        // The current month's amount also stands for each month to come.
        limit += base * (month == Count(query, u"SIMDIKIAY") ? 13 - month : 1);
    }
    return limit;
}

double SumDirectExpensesOfYear(TXQuery& query, const QString& Isyeri, const QString& SicilNo) {
    const QString isNull = GetIsNullFunc();
    // Each column gets its own null replacement, as a null in one would otherwise void the other's
    // amount. Parts of a month are joined by AYICI and add up.
    return ReadNumber(query,
                      Sql(u"SELECT SUM(%1(DOGRUDANGIDER,0)+%1(PUAN.YEDEK14,0)) FROM PUAN, SICILAY, SIRKET WHERE "
                          "PUAN.ISYERI=SICILAY.ISYERI AND PUAN.SICILNO=SICILAY.SICILNO AND PUAN.YIL=SICILAY.YIL AND "
                          "PUAN.AY=SICILAY.AY AND PUAN.AYICI=SICILAY.AYICI AND PUAN.ISYERI=SIRKET.ISYERI AND "
                          "PUAN.YIL=SIMDIKIYIL AND PUAN.AY<SIMDIKIAY AND PUAN.ISYERI=%2 AND PUAN.SICILNO=%3",
                          Raw(isNull), Isyeri, SicilNo));
}
