#include "module/engine/lines/wage_rounding.h"

#include <cmath>

#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"

namespace {

// `ofLines` is a condition for the lines P. It begins with the columns of their key as far as they are known, which
// makes the query fast for a single employee.
bool SettleRoundingOfLines(const CompanyMonth& month, const QString& ofLines) {
    const double cent = std::pow(10.0, -AmountDecimals());
    QStringList changes;
    for (const TXQuery& days : Rows(Sql(
             u"SELECT P.SICILNO, MIN(P.SIRA_NO) ILK, COUNT(*) SATIR, MAX(M.UCRETI) - SUM(P.TUTAR) KALAN FROM PUANTAJ "
             "P, SICILAY M, HESAPDET D WHERE %1 AND P.TIP = 1 AND P.TUTAR <> 0 AND %2 AND M.SICILNO = P.SICILNO AND "
             "(M.UCRET_NEVI IS NULL OR M.UCRET_NEVI NOT IN ('G','S')) AND %3 AND D.HESAPKODU = M.HESAPKODU AND D.TIP = "
             "1 AND D.SIRA_NO = P.SIRA_NO AND D.CARPAN IN (%4) AND D.SSK_GUN IN ('N','T','G','I') GROUP BY P.SICILNO",
             Raw(ofLines), month.Condition(u"M"), month.Condition(u"D"), QuotedLettersSql(TimeMultipliers)))) {
        const double leftover = RoundAmount(Amount(days, u"KALAN"));
        const int lines = Count(days, u"SATIR");
        // Rounding explains up to a cent for each line: half a cent of its own, and one line may still hold an earlier
        // leftover. A larger difference stays.
        if (leftover == 0 || std::round(std::fabs(leftover) / cent) > lines) continue;
        changes.append(LineUpdate(month.Employee(Text(days, u"SICILNO")), {Earning, Count(days, u"ILK")},
                                  Sql(u"TUTAR = ROUND(TUTAR + %1, %2)", leftover, AmountDecimals())));
    }
    for (const QString& change : changes) ExecuteSql(change);
    return !changes.isEmpty();
}

}  // namespace

bool SettleWageRounding(const EmployeeMonth& month) { return SettleRoundingOfLines(month, month.Condition(u"P").text); }

bool SettleWageRounding(const CompanyMonth& month, const QString& ofEmployees) {
    return SettleRoundingOfLines(month, Sql(u"%1 AND %2", month.Condition(u"P"), Raw(ofEmployees)));
}
