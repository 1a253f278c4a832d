#include "module/engine/lines/missing_lines.h"

#include "framework/data/xquery.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/days/employed_days.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/item_lines.h"

namespace {

bool IsWholeMonth(double workingDays, int month) {
    return workingDays == 30 || workingDays == 31 || (month == 2 && (workingDays == 28 || workingDays == 29));
}

}  // namespace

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

    const auto itemOf = [&](char dayKind) {
        return int(ReadNumber(
            query, Sql(u"SELECT MIN(SIRA_NO) FROM HESAPDET WHERE %1 AND HESAPKODU = %2 AND TIP = 1 AND SSK_GUN = %3",
                       month.CompanyMonth::Condition(), HesapKodu, dayKind)));
    };
    struct DayLine {
        int item;
        double days;
    };
    DayLine normal{itemOf('N'), 0};
    DayLine weeklyRest{itemOf('T'), 0};
    DayLine holidays{itemOf('G'), 0};

    const double workingDays =
        MirvalenFlag("GVDENSSKDUSME") || GetSetting_AYCALGUN()
            ? ReadNumber(query,
                         Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE %1", month.CompanyMonth::ConditionOfAllParts()),
                         30)
            : 30;
    if (IsWholeMonth(workingDays, month.month)) {
        const MonthDays days = CountEmployedDays(month);
        holidays.days = days.holidays;
        weeklyRest.days = days.sundays;
        normal.days = ZeroIfNegative(days.days - days.sundays - days.holidays);
    } else {
        normal.days = workingDays;
    }

    const double hours = UcretNevi == 'S' ? GetDailyHours(GunlukSaat, 0) : 1;
    if (!RunningProgramMay(ChangeKind::Change, month.year, month.month)) return;
    for (const DayLine& line : {normal, weeklyRest, holidays}) {
        if (line.item == 0) continue;
        query.Execute(LineUpdate(month, {Earning, line.item}, Sql(u"DEGER = %1", line.days * hours)));
    }
}
