#include "module/entry/day_items.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/engine/lines/grossed_nets.h"
#include "module/wagecodes/script_manager.h"

namespace {

// Items whose amount is a formula come last, since a formula may read the other lines.
QString DayItemsSql(const CompanyMonth& month, const QString& wageCode) {
    return Sql(
        u"SELECT * FROM HESAPDET WHERE %1 AND HESAPKODU = %2 AND TIP IN (1,2) AND GUNHES NOT IN ('H',' ') ORDER "
        "BY CASE WHEN CARPAN = 'X' THEN 1 ELSE 0 END, TIP, SIRA_NO",
        month.Condition(), wageCode);
}

// In a month that is paid in parts, a later part pays only its own days. What is due for having worked at all, or for
// earlier months, was paid with the first part.
double DaysOfItem(const TDataSet& item, const EmployeeMonth& month, const puantaj_record& pj, const TDataSet& Sirket) {
    const char kind = Letter(item, u"GUNHES");
    const bool isRest = Count(Sirket, u"KACAYICI") > 0 && IsPaidEarlierInMonth(month, ItemKey::OfRow(item));
    if (isRest && kind == 'C') return 0;
    if (isRest && kind == 'G') return pj.ssk_izin_gun;  // leave of this part only
    return GunBazi(kind, isRest ? 1 : Count(item, u"GUNHESKACAY"), month, pj);
}

}  // namespace

Raw OncekiAylarKosulu(const YearMonth& month, int months) {
    QStringList conditions;
    for (int back = 1; back < months; ++back) {
        const YearMonth earlier = month.Shifted(-back);
        conditions.append(Sql(u"( (YIL = %1) and (AY=%2) )", earlier.year, earlier.month));
    }
    return {u'(' + conditions.join(u" or ") + u')'};
}

double GunBazi(char kind, int months, const EmployeeMonth& month, const puantaj_record& pj) {
    const auto earlier = [&](const QString& column, const QString& table) {
        return months <= 1 ? 0
                           : ReadNumber(Sql(u"Select SUM(%1) from %2 where %3 and %4", Raw(column), Raw(table),
                                            month.ConditionOfEmployee(), OncekiAylarKosulu(month, months)));
    };
    switch (kind) {
        case 'C': return months > 1 || pj.ssk_norm_gun + pj.ssk_izin_gun > 0 ? 1 : 0;
        case 'F': return pj.fiili_gun + earlier(u"YEDEK15"_s, u"PUAN"_s);
        case 'G': return pj.toplam_izin_gun;
        case 'I': return pj.ssk_izin_gun + earlier(u"IZIN_GUN"_s, u"KARTX"_s);
        case 'N': return pj.ssk_norm_gun + earlier(u"NORMAL_GUN"_s, u"KARTX"_s);
        case 'S': return GunBazi('N', months, month, pj) + GunBazi('I', months, month, pj);
        case 'T': return pj.toplam_gun;
        default: return 0;
    }
}

bool CountsDaysInHours(const TDataSet& item, const TDataSet& SicilAy) {
    return Letter(item, u"CARPAN", ' ') == 'U' && Letter(SicilAy, u"UCRET_NEVI") == 'S';
}

bool HasDayItems(const CompanyMonth& month, const QString& wageCode) { return HasRow(DayItemsSql(month, wageCode)); }

void CalculateDayItems(const TDataSet& SicilAy, const puantaj_record& pj, const TDataSet& Sirket) {
    const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
    // An employee who starts in a later month is skipped: a formula that returns a constant would pay him, too.
    if (!WorksIn(month)) return;
    if (!RunningProgramMay(ChangeKind::Change, month.year, month.month)) return;
    ConnTransaction transaction;
    GrossedNets nets(month);
    const double hours = GetDailyHours(SicilAy, Sirket);
    for (const TXQuery& item : Rows(DayItemsSql(month, Text(SicilAy, u"HESAPKODU")))) {
        const double value = Text(item, u"GUNHES") == u"X"
                                 ? TScriptFacade::DoExecuteDegerScript(item, month.employee)
                                 : DaysOfItem(item, month, pj, Sirket) * (CountsDaysInHours(item, SicilAy) ? hours : 1);
        nets.SetValue(SicilAy, Sirket, ItemKey::OfRow(item), value);
    }
    nets.GrossUp(SicilAy);
    transaction.Commit();
}
