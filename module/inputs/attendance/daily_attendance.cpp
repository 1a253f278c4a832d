/*
 * Carries the current month's rows of GUNDEVAM into the payroll lines, in one of two ways.
 * SumAttendanceValues adds up the rows that are not ratios and writes each sum into the employee's
 * line of that item, then grosses up the nets that depend on it. SpreadDaysByRatios takes the
 * ratio rows and divides the days and amounts that the lines already hold. In both, one row
 * condition selects the rows to sum and also the employees to visit, so the two must be built from
 * the same string. Sums and lines are matched through the DatabaseKey of the employee's number.
 */
#include "module/inputs/attendance/daily_attendance.h"

#include <map>

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/grossed_nets.h"
#include "platform/runtime/rounding.h"

namespace {

using ItemSums = std::map<ItemKey, double>;

// Returns the sums by the DatabaseKey of the employee's number.
QHash<QString, ItemSums> ReadSums(const QString& rowCondition) {
    QHash<QString, ItemSums> sums;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILNO, TIP, SIRA_NO, SUM(DEGER) TOPLAM FROM GUNDEVAM WHERE %1 GROUP BY "
                  "SICILNO, TIP, SIRA_NO",
                  Raw(rowCondition))))
        sums[DatabaseKey(Text(row, u"SICILNO"))][ItemKey::OfRow(row)] = Amount(row, u"TOPLAM");
    return sums;
}

QString ValueRowsCondition(const CompanyMonth& month, const AttendanceFilter& filter) {
    // A row without YEDEK5 counts as 1, which is AttendanceValue. A plain `<>` would drop such
    // rows, because a comparison with NULL is never true in SQL.
    QString rows =
        Sql(u"%1 AND %2(YEDEK5, 1) <> %3", month.ConditionOfAllParts(), Raw(GetIsNullFunc()), AttendanceRatio);
    if (filter.item) rows += u" AND "_s + filter.item->Condition().text;
    if (!filter.detail.isEmpty()) rows += Sql(u" AND DETAYKODU = %1", filter.detail);
    if (!filter.shift.isEmpty()) rows += Sql(u" AND VARDIYA = %1", filter.shift);
    if (!filter.project.isEmpty()) rows += Sql(u" AND PROJE_KODU = %1", filter.project);
    // Both limits belong to the range. They narrow the month chosen above and cannot reach beyond
    // it.
    if (filter.first > 0) rows += Sql(u" AND TARIH >= %1", SqlDate(filter.first));
    if (filter.last > 0) rows += Sql(u" AND TARIH <= %1", SqlDate(filter.last));
    return rows;
}

// An employee without a matching attendance row is not selected, so his lines keep their values
// instead of being set to 0. The condition names its columns without a table alias, so it has to
// stand inside the SELECT from GUNDEVAM.
QString EmployeeMonthsSql(const CompanyMonth& month, const QString& employeesSql, const QString& rowCondition) {
    return Sql(
        u"SELECT * FROM SICILAYEKR WHERE %1 AND SICILNO IN (%2) AND SICILNO IN (SELECT SICILNO FROM GUNDEVAM WHERE %3) "
        "ORDER BY SICILNO",
        month.Condition(), Raw(employeesSql), Raw(rowCondition));
}

struct DayLine {
    ItemKey item;
    LineAmounts amounts;
};
using LinesByDayType = std::map<char, std::vector<DayLine>>;  // by the type of day

// Takes only items whose SSK_GUN in HESAPDET is one of the four letters listed. The order by
// MADEN, TIP and SIRA_NO matters: it decides which line of a group is the last and gets the
// remaining days in SpreadDays.
QHash<QString, LinesByDayType> ReadDayLines(const CompanyMonth& month, const QString& ratioRowsCondition) {
    QHash<QString, LinesByDayType> lines;
    for (const TXQuery& line : Rows(Sql(
             u"SELECT P.SICILNO, P.TIP, P.SIRA_NO, P.DEGER, P.TUTAR, P.NETI, D.SSK_GUN FROM SICILAY M, PUANTAJ P, "
             u"HESAPDET D "
             "WHERE %1 AND %2 AND P.SICILNO = M.SICILNO AND %3 AND D.HESAPKODU = M.HESAPKODU AND D.TIP = P.TIP AND "
             "D.SIRA_NO = P.SIRA_NO AND D.SSK_GUN IN ('G','I','N','T') AND M.SICILNO IN (SELECT SICILNO FROM GUNDEVAM "
             "WHERE %4) ORDER BY P.SICILNO, D.MADEN, P.TIP, P.SIRA_NO",
             month.Condition(u"M"), month.Condition(u"P"), month.Condition(u"D"), Raw(ratioRowsCondition))))
        lines[DatabaseKey(Text(line, u"SICILNO"))][Letter(line, u"SSK_GUN")].push_back(
            {ItemKey::OfRow(line), LineAmounts::OfRow(line)});
    return lines;
}

// Rounds down, but ignores the tiny error of floating-point numbers: 30 * 0.1 / (0.1 + 0.1 + 0.1) must give 10 days,
// not 9.
double AsagiYuvarla(double days) { return double(Truncate(RoundHalfAway(days, 8))); }

// Divides the days and amounts of the lines by their ratios. The last line gets the days that are left. Amounts are
// rounded as running totals, so no cent is lost.
void SpreadDays(const EmployeeMonth& month, const std::vector<DayLine>& group, ItemSums& ratios) {
    LineAmounts total, given;
    double totalRatio = 0;
    for (const auto& [item, amounts] : group) {
        total = {total.deger + amounts.deger, total.tutar + amounts.tutar, total.neti + amounts.neti};
        // A line without a ratio gets the entry 0 in the map here, and so a share of 0.
        totalRatio += ratios[item];
    }
    // Without ratios for this type of day there is nothing to divide by, so its lines stay as they
    // are.
    if (totalRatio == 0) return;
    for (const DayLine& line : group) {
        // With 20 days, an amount of 1000 and three lines of ratio 1, the first two get 6 days
        // each (6.67 rounded down) and the last one 20 - 12 = 8. The running shares are 0.3, 0.6
        // and 1, so the amounts are 300, 300 and 400.
        const double days = &line == &group.back() ? total.deger - given.deger
                                                   : AsagiYuvarla(ratios[line.item] * total.deger / totalRatio);
        const double share = total.deger == 0 ? 0 : (given.deger + days) / total.deger;
        const LineAmounts upToHere{given.deger + days, RoundAmount(total.tutar * share),
                                   RoundAmount(total.neti * share)};
        // The difference of two rounded totals can carry a floating-point error, so it is rounded
        // once more.
        ExecuteSql(
            LineUpdate(month, line.item,
                       {days, RoundAmount(upToHere.tutar - given.tutar), RoundAmount(upToHere.neti - given.neti)}));
        given = upToHere;
    }
}

}  // namespace

void SumAttendanceValues(BatchRun& run, const QString& employeesSql, const AttendanceFilter& filter) {
    run.Together([&] {
        const CompanyMonth month = CompanyMonth::Current();
        const TBordroGlobalQueries parameters(month);
        const UnchangedPayroll unchanged;
        const QString valueRowsCondition = ValueRowsCondition(month, filter);
        const QHash<QString, ItemSums> sums = ReadSums(valueRowsCondition);
        // Filled at the first use of an item, so the employees with a line of it are queried once
        // for the whole run and not again for each employee.
        std::map<ItemKey, QSet<QString>> withLine;
        QStringList byGrossWage;
        run.ForEachEmployee(EmployeeMonthsSql(month, employeesSql, valueRowsCondition), [&](const TXQuery& SicilAy) {
            const EmployeeMonth his = month.Employee(Text(SicilAy, u"SICILNO"));
            const QString key = DatabaseKey(his.employee);
            GrossedNets nets(his);
            for (const auto& [item, sum] : sums.value(key)) {
                if (!withLine.contains(item)) withLine[item] = EmployeesWithLine(month, item);
                if (withLine[item].contains(key))
                    nets.SetValue(SicilAy, parameters.xqPerGenel(), item, sum);
                else
                    run.Note(MissingLineNote(his.employee, item));
            }
            // An employee with a net wage has all his lines grossed up together and is finished
            // here. He therefore stays out of `byGrossWage`, whose wage rounding is settled after
            // the loop.
            if (HasNetWage(SicilAy))
                return GrossUpAllKYKLines(SicilAy, parameters.Parameters(),
                                          {.WriteWageNets = true, .SpreadOverAllLines = true});
            // Comes after the loop over the items, when all of the employee's new values have been
            // set.
            nets.GrossUp(SicilAy);
            byGrossWage.append(his.employee);
        });
        SettleWageRoundingOf(month, byGrossWage);
    });
}

void SpreadDaysByRatios(BatchRun& run, const QString& employeesSql) {
    run.Together([&] {
        const CompanyMonth month = CompanyMonth::Current();
        const QString ratioRowsCondition = Sql(u"%1 AND YEDEK5 = %2", month.ConditionOfAllParts(), AttendanceRatio);
        QHash<QString, ItemSums> ratios = ReadSums(ratioRowsCondition);
        const QHash<QString, LinesByDayType> lines = ReadDayLines(month, ratioRowsCondition);
        run.ForEachEmployee(EmployeeMonthsSql(month, employeesSql, ratioRowsCondition), [&](const TXQuery& row) {
            const QString number = Text(row, u"SICILNO");
            ItemSums& his = ratios[DatabaseKey(number)];
            // Must be copied before SpreadDays runs, because that adds entries of 0 to `his` for
            // lines without a ratio. Whatever is not erased below has a ratio but no line that
            // counts for a type of day, and is reported.
            ItemSums withoutDays = his;
            for (const auto& [type, group] : lines.value(DatabaseKey(number))) {
                for (const DayLine& line : group) withoutDays.erase(line.item);
                SpreadDays(month.Employee(number), group, his);
            }
            for (const auto& [item, ratio] : withoutDays)
                run.Note(
                    u"Personel %1: %2 için gün yazılmadı, çünkü bu kalem personelin bu ayki puantajında yok "
                    "ya da SGK gününe sayılmıyor."_s.arg(number, item.Caption()));
        });
    });
}
