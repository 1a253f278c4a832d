/*
 * Looks up an employee's wage in a scale table for one month. The query joins the card to the
 * scale by the column that OfScaleGroup picks, then narrows it to the period and to the step for
 * the years of service, which a database function works out. A TUcret with its default values
 * stands for no result.
 */
#include "module/engine/lines/wage_scale.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"

Raw OfScaleGroup(char Skala) {
    if (Skala == 'G') return {u" AND UCRETSKALA.KOD=SICIL.GRUP"_s};
    return {Skala >= '1' && Skala <= '5' ? Sql(u" AND UCRETSKALA.KOD=SICIL.KOD%1", Skala - '0') : QString()};
}

TUcret GetWageScaleWage(int Yil, int Ay, const QString& Isyeri, const QString& SicilNo, char HangiYilSay, char Skala,
                        bool exactYears) {
    if (Skala == 'H') return {};
    const QString period = Sql(u" AND UCRETSKALA.YIL=%1 AND UCRETSKALA.AY=%2", Yil, Ay);
    const auto service = [&](TDateTime day) {
        return Sql(u"%1CALISMASURE(%2,%3,%4,%5)", Raw(GetDboPrefix()), Isyeri, SicilNo, HangiYilSay ? HangiYilSay : 'B',
                   SqlDate(day));
    };
    const TDateTime monthEnd = LastDayOfMonth(Yil, Ay);
    // The exact way needs a step equal to the service on the day after the month. The other way
    // takes the highest step already reached on the last day: with steps 0, 5 and 10, seven years
    // of service give step 5.
    const QString years =
        exactYears
            ? u" AND UCRETSKALA.YILSAY="_s + service(monthEnd + 1)
            : Sql(u" AND UCRETSKALA.YILSAY=(SELECT MAX(S.YILSAY) FROM UCRETSKALA S WHERE S.ISYERI=UCRETSKALA.ISYERI "
                  "AND S.KOD=UCRETSKALA.KOD AND S.YIL=UCRETSKALA.YIL AND S.AY=UCRETSKALA.AY AND S.YILSAY<=%1)",
                  Raw(service(monthEnd)));

    TXQuery scale(nullptr);
    if (!scale.RecSQL(Sql(
            u"SELECT UCRETSKALA.UCRET,UCRETSKALA.kod,NETANLASMA,DOVIZTIPI,KORU,UCRETNEVI FROM SICIL,UCRETSKALA WHERE "
            "SICIL.ISYERI=UCRETSKALA.ISYERI AND SICIL.ISYERI=%1 AND SICIL.SICILNO=%2%3%4%5",
            Isyeri, SicilNo, OfScaleGroup(Skala), Raw(period), Raw(years))))
        return {};
    return {Amount(scale, u"UCRET"), Letter(scale, u"UCRETNEVI", 'A'), IsYes(scale, u"NETANLASMA"),
            Count(scale, u"DOVIZTIPI"), Letter(scale, u"KORU")};
}
