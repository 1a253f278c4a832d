/*
 * Turns leave records into the figures payroll needs: missing days with their reason code, leave
 * days of a month, and the declaration after sick leave. The functions that count days select an
 * employee's leave, cut each one to the wanted period and add up the rest. Since a leave's end is
 * the day of return, a plain difference of dates gives its length, and only leave that runs past
 * the month needs an extra day. The other functions answer questions about settings and tables,
 * with answers that depend on the kind of database.
 */
#include "module/engine/days/leave_days.h"

#include <cmath>

#include "framework/data/sql.h"
#include "module/common/company_parameters.h"
#include "module/common/employments.h"
#include "module/common/holidays.h"
#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/days/employed_days.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "platform/runtime/rounding.h"

MissingDays GetMissingDayReason(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay) {
    const TDateTime monthStart = FirstDayOfMonth(Yil, Ay);
    const TDateTime monthEnd = LastDayOfMonth(Yil, Ay);
    MissingDays result;
    TXQuery leaves(nullptr);
    // BITTAR is the day of return. Leave that began before the month and ends after it counts as well.
    if (!leaves.RecSQL(Sql(u"Select (ISGUNU+HAFTATATILI) GUN,IZINNEDKOD, BASTAR, BITTAR from sicizin  Where isyeri=%1 "
                           "and sicilno=%2 and BasTAR <= %3 And BitTAR > %4 and nedenkodu='E' ORDER BY IZINNEDKOD",
                           Isyeri, SicilNo, SqlDate(monthEnd), SqlDate(monthStart))))
        return result;

    const Employments his = Employments::Of(CompanyMonth{{Yil, Ay}, Isyeri}.Employee(SicilNo));
    bool sickness = false;    // the SGK's reason code 18
    bool otherLeave = false;  // the SGK's reason code 28
    bool several = false;
    for (; !leaves.Eof(); leaves.Next()) {
        const TDateTime start = leaves.FieldByName(u"BASTAR")->AsDateTime();
        const TDateTime back = leaves.FieldByName(u"BITTAR")->AsDateTime();
        // The employments can move the end of a leave. The test of `end == back` below tells
        // whether they did, because the stored day count fits only the unchanged leave.
        const TDateTime end = his.FirstDayAfterLeave(start, back);
        if (end <= std::max(start, monthStart)) continue;
        const QString code = Text(leaves, u"IZINNEDKOD");
        sickness |= code == u"18";
        otherLeave |= code == u"28";
        several |= !result.reason.isEmpty() && code != result.reason;
        result.reason = code;

        // Three cases, shown for April. Leave from the 29th that goes on into May counts 30 - 29 +
        // 1 = 2 days, as the last day of the month belongs to it. Leave wholly inside the month
        // takes its stored count. Leave from March with return on 4 April counts 4 - 1 = 3,
        // without the day of return.
        if (end > monthEnd)
            result.days += std::trunc(monthEnd - std::max(start, monthStart)) + 1;
        else if (start >= monthStart && end == back)
            result.days += std::trunc(Amount(leaves, u"GUN"));
        else
            result.days += std::trunc(end - std::max(start, monthStart));
    }
    // Different reasons in one month need a combined code, and 28 takes precedence over 18: codes
    // 18 and 28 give 29, 18 and 21 give 27, and two others give 12.
    if (several) result.reason = otherLeave ? u"29"_s : sickness ? u"27"_s : u"12"_s;
    return result;
}

MissingDays GetLeaveReasonCode(const QString& Isyeri, const QString& SicilNo, TDateTime first, TDateTime last,
                               bool withPaidLeave) {
    MissingDays result;
    TXQuery query(nullptr);
    // Paid leave is left out if the caller doesn't want it, or if the date from which leave counts
    // as worked days is set and not after the start of the company's current month. Without a
    // parameter row, paid leave stays in. This must be settled before the query is used again for
    // the leave itself.
    const bool onlyMissingDays =
        !withPaidLeave || (query.RecSQL(Sql(u"Select kodprm.*,sirket.SIMDIKIYIL,SIMDIKIAY from kodprm,sirket  Where "
                                            "sirket.ISYERI=kodprm.ISYERI and sirket.isyeri=%1",
                                            Isyeri)) &&
                           IsDateSetNotAfterMonthStart(Count(query, u"SIMDIKIYIL"), Count(query, u"SIMDIKIAY"),
                                                       StartOfLeaveAsWorkedDays(query)));

    if (!query.RecSQL(Sql(u"SELECT BASTAR, BITTAR, IZINNEDKOD FROM SICIZIN  WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR "
                          "<= %4 AND BITTAR > %3 AND NEDENKODU IN (%5)",
                          Isyeri, SicilNo, SqlDate(first), SqlDate(last),
                          Raw(onlyMissingDays ? u"'E'"_s : u"'E','I'"_s))))
        return result;
    const Employments his = Employments::Of(CompanyMonth{{}, Isyeri}.Employee(SicilNo));
    for (; !query.Eof(); query.Next()) {
        const TDateTime begin = query.FieldByName(u"BASTAR")->AsDateTime(), start = std::max(first, begin);
        // `last` is exclusive here, so a caller that wants all of April passes 1 May. A leave that
        // begins on `last` is selected but comes to 0 days and is skipped below.
        const TDateTime end = std::min(last, his.FirstDayAfterLeave(begin, query.FieldByName(u"BITTAR")->AsDateTime()));
        const double days = double(RoundHalfEven(end - start));
        if (!IsDateSet(end) || days < 1) continue;
        // The first leave that counts gives its own code; from the second on, the code is 12.
        result.reason = result.days < 1 ? Text(query, u"IZINNEDKOD") : u"12"_s;
        result.days += days;
    }
    return result;
}

QString GetLeaveBaseDateField(const TDataSet& KodPrm) {
    switch (Letter(KodPrm, u"IZINHANGITARIH", 'B')) {
        case 'G': return u"GIRISTAR"_s;
        case 'T': return u"TERFITARIH"_s;
        // Also covers letters other than G and T, not just the default B.
        default: return u"BUNYE_GIRTAR"_s;
    }
}

bool IsDateSetNotAfterMonthStart(int Yil, int Ay, TDateTime date) {
    // An unset date must be ruled out first, or it could pass as an early one.
    return IsDateSet(date) && date <= FirstDayOfMonth(Yil, Ay);
}

namespace {
const QString LeaveModuleSettingSql = u"SELECT VALUE FROM SETTINGS WHERE NAME='IKIZIN'"_s;
}

bool IsHRLeaveModuleOn() {
    TXQuery query(nullptr);
    return IsSqlServer() && query.RecSQL(LeaveModuleSettingSql) && SameName(query.Field(0)->AsString(), u"TRUE");
}

// Tells only that the setting exists, whatever its value; IsHRLeaveModuleOn also wants it to be
// TRUE.
bool HasIKIZINSetting() { return IsSqlServer() && TXQuery(nullptr).RecSQL(LeaveModuleSettingSql); }

bool IsTblSicizinMissing() {
    // On other databases the answer is false without a look at the tables, so false doesn't prove
    // that the table exists.
    return IsSqlServer() && !TXQuery(nullptr).RecSQL(u"SELECT * FROM sys.tables WHERE NAME='TBLSICIZIN'"_s);
}

LeavePeriod IsLeavePeriodReached(const QString& Isyeri) {
    TXQuery query(nullptr);
    if (!query.RecSQL(TXQuery::SQLWithNoLock(
            Sql(u"SELECT IZINAY, IZINYIL, SIMDIKIAY, SIMDIKIYIL FROM TBLSIRKET WHERE ISYERI = %1", Isyeri))))
        return {};
    LeavePeriod period{Count(query, u"IZINYIL"), Count(query, u"IZINAY"), Count(query, u"SIMDIKIAY"),
                       Count(query, u"SIMDIKIYIL")};
    // Year and month are compared as one number, so that month 1 of a later year comes after month
    // 12.
    period.reached = PeriodNumber(period.SimdikiYil, period.SimdikiAy) >= PeriodNumber(period.IzinYil, period.IzinAy);
    return period;
}

double CountLeaveDays(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay, bool subtractHolidays) {
    TXQuery leaves(nullptr);
    if (!leaves.RecSQL(Sql(u"SELECT sicilno,isgunu,bastar,bittar,nedenkodu,HAFTATATILI FROM IZINAY WHERE ISYERI=%1 AND "
                           "SICILNO=%2 AND nedenkodu='E' Order by sicilno,bastar",
                           Isyeri, SicilNo)))
        return 0;
    const TDateTime monthStart = FirstDayOfMonth(Yil, Ay);
    const TDateTime monthEnd = LastDayOfMonth(Yil, Ay);
    double sum = 0;
    for (; !leaves.Eof(); leaves.Next()) {
        const TDateTime start = leaves.FieldByName(u"BASTAR")->AsDateTime();
        const TDateTime end = leaves.FieldByName(u"BITTAR")->AsDateTime();
        // Leave inside the month, or begun in it and still without an end, takes its stored days.
        // Public holidays aren't subtracted from these, even with `subtractHolidays`.
        if (IsInMonth(start, Yil, Ay) && (!IsDateSet(end) || IsInMonth(end, Yil, Ay))) {
            sum += std::fabs(Amount(leaves, u"ISGUNU")) + std::fabs(Amount(leaves, u"HAFTATATILI"));
            continue;
        }
        // BITTAR is the day of return. Leave outside this month, or without an end, adds no days.
        const bool goesOn = end > monthEnd;
        const TDateTime first = std::max(start, monthStart);
        const TDateTime last = goesOn ? monthEnd : end;
        if (!IsDateSet(end) || last < first) continue;
        // For April, leave from the 28th into May gives 30 - 28 = 2, and the 1 added below makes
        // it 3. ZeroIfNegative keeps holidays from reducing the other leaves' days.
        double days = std::trunc(last - first);
        if (subtractHolidays) days -= CountPublicHolidays(Isyeri, first, last);
        sum += ZeroIfNegative(days + (goesOn ? 1 : 0));
    }
    return sum;
}

int CountAutoSickLeaveDays(const QString& SicilNo, int Ay, int Yil) {
    TXQuery query(nullptr);
    if (SicilNo.isEmpty() ||
        !query.RecSQL(Sql(u"SELECT * FROM %1 WHERE GRUPKOD='MIRVALEN' AND ANAHTAR='ISTIRAHATTE_CALISMADI_OTOMATIK'",
                          Raw(GetCrossDBTableName(u"ZELVAR"_s, u"PRGOZELPRM"_s)))))
        return 0;
    const QString reasons = Text(query, u"DEGER");

    const EmployeeMonth month = CompanyMonth{{Yil, Ay}, CurrentCompany()}.Employee(SicilNo);
    QString leaves =
        Sql(u"SELECT SUM(ISGUNU) ISGUNU FROM SICIZIN WHERE %1 AND NEDENKODU = 'E' AND BASTAR >= %2 AND BASTAR < %3 AND "
            "ISGUNU > 0",
            month.ConditionOfEmployee(), SqlDate(month.FirstDay()), SqlDate(month.LastDay() + 1));
    const QString upper = UpperTurkish(reasons);
    if (upper != u"HEPSİ" && upper != u"HEPSI") leaves += Sql(u" AND IZINNEDKOD IN (%1)", reasons.split(u';'));
    const double sickDays = ReadNumber(query, leaves);
    if (sickDays <= 0) return 0;
    // In a month of 30 days with 20 employed days, 5 sick days leave 25, which isn't below 20, so
    // the result is 0; 11 leave 19 and give 2. An employment that ends in the month gives 2 at
    // once.
    return Employments::Of(month).EndIn(month) || month.Days() - sickDays < CountEmployedDays(month).days ? 2 : 0;
}
