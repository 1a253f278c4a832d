/*
 * Gives an employee's month its payroll lines and their day counts in two steps. One insert adds
 * the lines that are lacking, then the month's days are split into normal, weekly rest and holiday
 * days and written to DEGER of the matching earnings. The insert runs first so that new lines get
 * their days too. It takes the wage code from the stored sicilay row, while the day items are
 * looked up by HesapKodu.
 */
#include "module/engine/lines/missing_lines.h"

#include "framework/data/xquery.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/days/employed_days.h"
#include "module/engine/days/line_days.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/item_lines.h"

namespace {

// 28 or 29 days make a whole month in February only: 28 is whole for month 2 but partial for month
// 4.
bool IsWholeMonth(double workingDays, int month) {
    return workingDays == 30 || workingDays == 31 || (month == 2 && (workingDays == 28 || workingDays == 29));
}

}  // namespace

DayItem FindDayItem(const CompanyMonth& month, const QString& HesapKodu, char dayKind) {
    TXQuery item(nullptr);
    if (!item.RecSQL(Sql(u"SELECT SIRA_NO, CARPAN FROM HESAPDET WHERE %1 AND HESAPKODU = %2 AND TIP = 1 AND SSK_GUN = "
                         "%3 ORDER BY SIRA_NO",
                         month.Condition(), HesapKodu, dayKind)))
        return {};
    return {Count(item, u"SIRA_NO"), Letter(item, u"CARPAN", ' ')};
}

void CreateMissingPuantajRows(const EmployeeMonth& month, const QString& HesapKodu, double GunlukSaat, char UcretNevi) {
    TXQuery query(nullptr);
    if (RunningProgramMay(ChangeKind::Insert, month.year, month.month)) {
        query.Execute(
            Sql(u"insert into puantaj (isyeri, sicilno, yil, ay, ayici, tip, sira_no) select hesapdet.isyeri, sicilno, "
                "hesapdet.yil, hesapdet.ay, hesapdet.ayici, tip, sira_no from tblhesapdet hesapdet, tblsicilay "
                "sicilay where sicilay.isyeri = hesapdet.isyeri and sicilay.hesapkodu = hesapdet.hesapkodu and "
                "sicilay.yil = hesapdet.yil and sicilay.ay = hesapdet.ay and sicilay.ayici = hesapdet.ayici and "
                "%1 and sicilno not in (select sicilno from puantaj where isyeri = hesapdet.isyeri "
                "and sicilno = sicilay.sicilno and yil = hesapdet.yil and ay = hesapdet.ay and ayici = hesapdet.ayici "
                "and tip = hesapdet.tip and sira_no = hesapdet.sira_no) ",
                month.Condition(u"sicilay")));
    }

    // The qualified call picks the base class's condition, for the company's month instead of the
    // employee's.
    const double workingDays =
        MirvalenFlag("GVDENSSKDUSME") || GetSetting_AYCALGUN()
            ? ReadNumber(query,
                         Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE %1", month.CompanyMonth::ConditionOfAllParts()),
                         30)
            : 30;
    // Only a whole month is split: 30 days with 4 Sundays and 1 holiday give 25 normal days. With
    // 26 working days, all 26 stay normal, and the other two lines are set to 0.
    double normal = workingDays, weeklyRest = 0, holidays = 0;
    if (IsWholeMonth(workingDays, month.month)) {
        const MonthDays days = CountEmployedDays(month);
        holidays = days.holidays;
        weeklyRest = days.sundays;
        normal = ZeroIfNegative(days.days - weeklyRest - holidays);
    }

    // Inserting and changing are separate rights, so lines added above can remain without days.
    if (!RunningProgramMay(ChangeKind::Change, month.year, month.month)) return;
    for (const auto& [dayKind, days] : {std::pair{'N', normal}, {'T', weeklyRest}, {'G', holidays}}) {
        const DayItem item = FindDayItem(month, HesapKodu, dayKind);
        if (item.number == 0) continue;
        const double value = days * ValueOfDay(item.multiplier, UcretNevi, GetDailyHours(GunlukSaat, 0));
        query.Execute(LineUpdate(month, {Earning, item.number}, Sql(u"DEGER = %1", value)));
    }
}
