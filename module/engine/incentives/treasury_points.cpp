/*
 * Reads and stores a company's percentage points as text parameters keyed by month, so that an
 * entry applies from its month until a later one replaces it. Without an entry up to the month,
 * the usual five apply.
 */
#include "module/engine/incentives/treasury_points.h"

#include "framework/data/sql.h"
#include "module/common/unchanged_payroll.h"

namespace {

constexpr double UsualPoints = 5;
const QString PointsKey = u"K5510PUAN"_s;  // followed by year and month

// Year times 100 plus month keeps the keys in date order as text: May 2024 gives K5510PUAN202405,
// which sorts after K5510PUAN202312.
QString KeyOf(const YearMonth& month) { return PointsKey + QString::number(month.year * 100 + month.month); }

}  // namespace

double TreasuryPoints(const CompanyMonth& month) {
    const QString entered =
        Sql(u"SELECT DEGER FROM TBLPRGPRM WHERE ISYERI = %1 AND PRGID = 301 AND ANAHTAR BETWEEN %2 AND %3 "
            "ORDER BY ANAHTAR DESC",
            month.company, PointsKey, KeyOf(month));
    return UnchangedPayroll::Once(entered, [&] {
        const std::optional<QString> points = ReadText(entered);
        return points ? points->toDouble() : UsualPoints;
    });
}

void StoreTreasuryPoints(const CompanyMonth& month, double points) {
    ExecuteSql(
        Sql(u"DELETE FROM TBLPRGPRM WHERE ISYERI = %1 AND PRGID = 301 AND ANAHTAR = %2", month.company, KeyOf(month)));
    ExecuteSql(Sql(u"INSERT INTO TBLPRGPRM (ISYERI, PRGID, ANAHTAR, DEGER) VALUES (%1, 301, %2, %3)", month.company,
                   KeyOf(month), QString::number(points)));
}
