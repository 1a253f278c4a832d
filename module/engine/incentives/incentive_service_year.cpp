/*
 * Finds the 365-day service year an employee is in during a payroll month, the raise paid by a
 * difference payroll, and whether waived income tax goes to the employee. The functions share no
 * state: the first works from its arguments and looks up leave only when it splits an incomplete
 * month, while the second reads the employee's rows from the database.
 */
#include "module/engine/incentives/incentive_service_year.h"

#include <algorithm>

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/company_parameters.h"
#include "module/engine/days/leave_days.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "platform/runtime/rounding.h"

int GetIncentiveServiceYear(const QString& Isyeri, const QString& SicilNo, double& days, TDateTime start,
                            double& daysBefore, double& daysAfter, double premiumBase, int Yil, int Ay) {
    // This also changes the caller's `days`: a premium base without days counts as 30 days.
    if (days == 0 && premiumBase > 0) days = 30;
    daysBefore = days;
    daysAfter = 0;

    const TDateTime monthStart = FirstDayOfMonth(Yil, Ay);
    TDateTime anniversary = LastDayOfMonth(Yil, Ay);
    const int startDay = DecodeDate(start).day;
    if (startDay < DecodeDate(anniversary).day) anniversary = EncodeDate(Yil, Ay, startDay);
    const auto serviceYear = [start](TDateTime date) { return Days365Between(start, date) / 365 + 1; };
    // Compares the anniversary with its eve. For a start on 15 March 2020, March 2022 gives 730 /
    // 365 + 1 = 3 and 729 / 365 + 1 = 2, so 30 days split into 14 and 16, and 2 is returned.
    const int after = serviceYear(anniversary);
    const int before = anniversary > monthStart ? serviceYear(anniversary - 1) : after;
    if (before == after || days == 0) return before;

    daysBefore = double(RoundHalfEven(anniversary - monthStart));
    if (days < 30 && daysBefore > 0) daysBefore -= GetLeaveReasonCode(Isyeri, SicilNo, monthStart, anniversary).days;
    // Keeps both parts within 0 and `days`, so they still add up to `days`.
    daysBefore = std::clamp(daysBefore, 0.0, days);
    daysAfter = days - daysBefore;
    return before;
}

double GetWageDifference(const QString& Isyeri, const QString& SicilNo, int SimdikiYil, int SimdikiAy, int FarkYil,
                         int FarkAy) {
    const QString employee = Sql(u"ISYERI = %1 AND SICILNO=%2", Isyeri, SicilNo);
    const auto month = [&](int year, int month) {
        return CompanyMonth{{year, month}, Isyeri}.Employee(SicilNo).Condition().text;
    };
    TXQuery query(nullptr);
    if (!query.RecSQL(u"SELECT SICUCRETI FROM SICIL WHERE "_s + employee)) return 0;
    double wage = query.Field(0)->AsFloat();
    if (query.RecSQL(u"SELECT UCRETI FROM SICILAY WHERE "_s + month(SimdikiYil, SimdikiAy)))
        wage = query.Field(0)->AsFloat();
    if (!query.RecSQL(u"SELECT UCRETI, KES_DEV_ISCI FROM SICILAY WHERE "_s + month(FarkYil, FarkAy))) return 0;
    // A positive deferred amount in the earlier month replaces the current wage in the comparison.
    const double deferred = Amount(query, u"KES_DEV_ISCI");
    return (deferred > 0 ? deferred : wage) - Amount(query, u"UCRETI");
}

bool IsZeroAndYedek12E(const TDataSet& query, double value) { return value == 0 && AddsRemittedTaxToNet(query); }
