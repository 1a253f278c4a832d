#include "module/engine/lines/missing_lines.h"

#include "framework/data/xquery.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "module/common/daily_hours.h"
#include "module/engine/days/leave_days.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/days/employed_days.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/item_lines.h"

namespace {

bool IsWholeMonth(double workingDays, int month) {
    return workingDays == 30 || workingDays == 31 || (month == 2 && (workingDays == 28 || workingDays == 29));
}

}  // namespace

void CreateMissingPuantajRows(int Yil, int Ay, const QString& Isyeri, TDateTime GirisTar, double GunlukSaat,
                              MissingLines Mode, TDateTime CikisTar, char UcretNevi, const QString& HesapKodu,
                              const QString& SicilNo) {
    TXQuery query(nullptr);
    if (RunningProgramMay(ChangeKind::Insert, Yil, Ay)) {
        query.Execute(
            Sql(u"insert into puantaj (isyeri, sicilno, yil, ay, ayici, tip, sira_no) select hesapdet.isyeri, sicilno, "
                "hesapdet.yil, hesapdet.ay, hesapdet.ayici, tip, sira_no from tblhesapdet hesapdet, tblsicilay "
                "sicilay where sicilay.isyeri = hesapdet.isyeri and sicilay.hesapkodu = hesapdet.hesapkodu and "
                "sicilay.yil = hesapdet.yil and sicilay.ay = hesapdet.ay and sicilay.ayici = hesapdet.ayici and "
                "hesapdet.isyeri = %1 and hesapdet.yil = %2 and hesapdet.ay = %3 and hesapdet.ayici = 0 and "
                "sicilay.sicilno = %4 and sicilno not in (select sicilno from puantaj where isyeri = hesapdet.isyeri "
                "and sicilno = sicilay.sicilno and yil = hesapdet.yil and ay = hesapdet.ay and ayici = hesapdet.ayici "
                "and tip = hesapdet.tip and sira_no = hesapdet.sira_no) ",
                Isyeri, Yil, Ay, SicilNo));
    }
    if (Mode == MissingLines::RowsOnly) return;

    const auto itemOf = [&](char dayKind) {
        return int(ReadNumber(query, Sql(u"SELECT MIN(SIRA_NO) FROM HESAPDET WHERE ISYERI = %1 AND HESAPKODU = %2 AND "
                                         "YIL = %3 AND AY = %4 AND AYICI = 0 AND TIP = 1 AND SSK_GUN = %5",
                                         Isyeri, HesapKodu, Yil, Ay, dayKind)));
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
            ? ReadNumber(
                  query,
                  Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE ISYERI=%1 AND YIL=%2 AND AY = %3", Isyeri, Yil, Ay), 30)
            : 30;
    if (IsWholeMonth(workingDays, Ay)) {
        const MonthDays days = CountEmployedDaysOfMonth(Yil, Ay, Isyeri, SicilNo, GirisTar, CikisTar, false);
        holidays.days = days.holidays;
        weeklyRest.days = days.sundays;
        normal.days = ZeroIfNegative(days.days - days.sundays - days.holidays);
    } else {
        normal.days = workingDays;
    }

    const double hours = UcretNevi == 'S' ? GetDailyHours(GunlukSaat, 0) : 1;
    if (!RunningProgramMay(ChangeKind::Change, Yil, Ay)) return;
    for (const DayLine& line : {normal, weeklyRest, holidays}) {
        if (line.item == 0) continue;
        query.Execute(LineUpdate(CompanyMonth{{Yil, Ay}, Isyeri}.Employee(SicilNo), {Earning, line.item},
                                 Sql(u"DEGER = %1", line.days * hours)));
    }
}
