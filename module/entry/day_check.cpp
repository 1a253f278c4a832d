/*
 * Works out how many days an employee's lines pay and how many they should pay. The constructor
 * reads the wage code, the working days and the employment once; the methods combine these with
 * the sum of the lines. Check compares twice: first the paid days alone, then together with leave
 * and against the calendar.
 */
#include "module/entry/day_check.h"

#include "framework/data/sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/daily_hours.h"
#include "module/common/employee_list.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/wage_conversion.h"
#include "module/engine/days/leave_days.h"

namespace {

// The default tells the callers apart: the constructor keeps its 30 days when there is no row,
// while ExpectedDays passes 0 to recognize that case.
double CompanyWorkingDays(const CompanyMonth& month, double defaultDays) {
    return ReadNumber(Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE %1", month.ConditionOfAllParts()), defaultDays);
}

}  // namespace

DayCheck::DayCheck(const TDataSet& SicilAy, const TDataSet& Sirket)
    : month_(EmployeeMonth::OfRow(SicilAy)), employedDays_(CountEmployedDays(month_).days) {
    const CompanyMonth& period = month_;
    rule_.wageKind = Letter(SicilAy, u"UCRET_NEVI");
    TXQuery query(nullptr);
    const bool hasCode = query.RecSQL(Sql(u"SELECT SSK, GUNLUK_SAAT FROM HESAP WHERE %1 AND HESAPKODU = %2",
                                          period.Condition(), Text(SicilAy, u"HESAPKODU")));
    isInsured_ = hasCode && IsYes(query, u"SSK");
    rule_.dailyHours = GetDailyHours(hasCode ? Amount(query, u"GUNLUK_SAAT") : 0, Amount(Sirket, u"GUNLUK_SAAT"));
    if (MirvalenFlag("GVDENSSKDUSME") || GetSetting_AYCALGUN()) calismaGunu_ = CompanyWorkingDays(period, calismaGunu_);

    const Employment work = Employments::Of(month_).LatestBegunBy(month_.LastDay()).value_or(Employment());
    // An entry on the first day doesn't count, since the whole month is then worked.
    entersInMonth_ = month_.Contains(work.entry) && work.entry > month_.FirstDay();
    leavesInMonth_ = month_.Contains(work.exit);
    if (leavesInMonth_) exitDay_ = DecodeDate(work.exit).day;
}

double DayCheck::ShownPaidDays() const {
    LineDayRule asEntered = rule_;
    asEntered.daysOfMonthItem = 1;
    return SumLineDays(month_, asEntered);
}

double DayCheck::ExpectedDays() const {
    // The company's own number of days holds only for someone employed all month; otherwise the
    // days of employment count.
    if (GetSetting_AYCALGUN() && !entersInMonth_ && !leavesInMonth_)
        if (const double own = CompanyWorkingDays(month_, 0); own > 0) return own;
    return employedDays_;
}

double DayCheck::PaidDays() const {
    LineDayRule ofWholeMonth = rule_;
    ofWholeMonth.ofAllParts = true;
    double paid = SumLineDays(month_, ofWholeMonth);
    // A started day counts as a whole one, such as 29.5 as 30.
    RoundUpWhole(paid);
    return paid;
}

// A whole month is paid as 30 days, but missing days are counted from the month's days in the calendar.
DayCheck::Result DayCheck::Check() const {
    double paid = PaidDays();
    double expected = ExpectedDays();
    if (paid > expected) return Excess;

    const bool isWholeMonth = !GetSetting_AYCALGUN() && expected >= 30;
    const bool isFebruary = month_.month == 2;
    // Comes after the test for excess, so that in a February of 28 days 28, 29 and 30 paid days
    // are all right.
    if (isWholeMonth && isFebruary) expected = month_.Days();
    if (paid >= expected) return Right;

    paid += CountLeaveDays(month_.company, month_.employee, month_.year, month_.month, false);
    // In a month of 31 days, 25 paid days need 6 days of leave: 25 + 5 would match the 30 paid
    // days but leave one calendar day missing.
    if (isWholeMonth && !entersInMonth_ && !leavesInMonth_) expected = month_.Days();
    // Doesn't apply to an employee who was also hired within the month: the days before his entry would count as
    // missing.
    if (exitDay_ == month_.Days() && !entersInMonth_) expected = month_.Days();
    return paid > expected ? Excess : paid < expected ? Missing : Right;
}

double DayCheck::DaysToAccountFor() const {
    const double days = std::min(employedDays_, calismaGunu_);
    if (GetSetting_AYCALGUN() || days < 30 || entersInMonth_) return days;
    // For an exit on the 31st this gives 31, on the 30th 30. Without an exit exitDay_ is 0, so the
    // calendar month counts.
    return exitDay_ >= days ? exitDay_ : month_.Days();
}
