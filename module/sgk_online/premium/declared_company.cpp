#include "module/sgk_online/premium/declared_company.h"

#include "framework/data/sql.h"
#include "module/common/whole_cents.h"
#include "module/engine/days/leave_days.h"
#include "module/sgk_online/declarations.h"

namespace {

// In whole cents, as each payslip has withheld them.
QHash<QString, StoredTaxes> ReadTaxes(const QString& table, const QString& condition) {
    QHash<QString, StoredTaxes> taxes;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILNO, SUM(%3), SUM(%4), SUM(%5), SUM(%6), SUM(%7), SUM(%8), SUM(TARGE_GV_MAT_HES), "
                  "SUM(TMADEN_GUN), SUM(YEDEK15) FROM %1 WHERE %2 GROUP BY SICILNO",
                  Raw(table), Raw(condition), InWholeCents(u"TGV_MAT_HES"_s), InWholeCents(u"TVI_MAT"_s),
                  InWholeCents(u"TGV_TUT"_s), InWholeCents(u"TASGUCRGV_IND"_s), InWholeCents(u"TASGUCRDV_IND"_s),
                  InWholeCents(u"TDV_TUT"_s)))) {
        const auto sum = [&](int column) { return row.Field(column)->AsFloat(); };
        taxes[Text(row, u"SICILNO")] = {sum(1), sum(2), sum(3), sum(4), sum(5), sum(6), sum(7), sum(8), sum(9)};
    }
    return taxes;
}

bool CountsActualLeaveDays(const TDataSet& PerGenel) {
    return IsDateSetNotAfterMonthStart(Count(PerGenel, u"SIMDIKIYIL"), Count(PerGenel, u"SIMDIKIAY"),
                                       PerGenel.FieldByName(u"KODPRMYEDEK11")->AsDateTime());
}

}  // namespace

DeclaredCompany::DeclaredCompany(const QString& code, const PremiumOptions& options)
    : Month{options.month, code},
      Queries(Month),
      countsActualLeave_(CountsActualLeaveDays(Queries.xqPerGenel())),
      employments_(Employments::OfCompany(code)) {
    row_.RecSQL(CompanyOfMonthSql(code, Month.year, Month.month));
    workplace_ = TISYERIData(row_);
    for (const TXQuery& row :
         Rows(Sql(u"SELECT DISTINCT SICILNO FROM SICIZIN WHERE ISYERI = %1 AND NEDENKODU = 'E' AND BASTAR <= %3 AND "
                  "(BITTAR >= %2 OR BASTAR >= %2)",
                  code, SqlDate(Month.FirstDay()), SqlDate(Month.LastDay()))))
        withUnpaidLeave_.insert(row.Field(0)->AsString());
    if (options.isDifference) merged_.emplace(Month);
    // The taxes of a past month's parts were declared with that month.
    if (options.prints || options.isDifference) return;
    earlierParts_ = ReadTaxes(u"PUAN"_s, Sql(u"%1 AND AYICI <> 0", Month.ConditionOfAllParts()));
    if (options.addsDifferenceTaxes)
        differences_ = ReadTaxes(u"FPUAN"_s, Sql(u"ISYERI = %1 AND AYICI = 0 AND YIL * 12 + AY BETWEEN %2 AND %3", code,
                                                 options.firstDifference.Number(), options.lastDifference.Number()));
}

int DeclaredCompany::PartsOfMonth() const { return Count(Queries.xqPerGenel(), u"KACAYICI"); }
