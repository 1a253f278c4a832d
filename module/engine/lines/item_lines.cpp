/*
 * Reads single payroll lines from PUANTAJ, recalculates them and composes the SQL that stores
 * them. LineAmounts carries a line's value, amount and net between these steps. DefinitionOf
 * fetches the item that a line follows, and CalculateAmountsOfLine and GrossOfLine let the engine
 * work on a scratch line filled from the given amounts. LineUpdate only returns a statement, which
 * the caller has to execute. Reading and updating share LineCondition, so both address the same
 * line.
 */
#include "module/engine/lines/item_lines.h"

#include "framework/data/sql.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/line_amounts.h"

LineAmounts LineAmounts::OfRow(const TDataSet& row) {
    return {Amount(row, u"DEGER"), Amount(row, u"TUTAR"), Amount(row, u"NETI")};
}

QString LineAmounts::Assignments() const { return Sql(u"DEGER = %1, TUTAR = %2, NETI = %3", deger, tutar, neti); }

// The net stays at its default of 0, so a net that belonged to the old amount is dropped. An
// earning of 26 days keeps the 26 unless its SSK_GUN is H. With H, or for another kind of item,
// the value becomes 0.
LineAmounts LineWithNewAmount(const TDataSet& HesapDet, double storedValue, double amount) {
    const bool hasDays = Count(HesapDet, u"TIP") == Earning && Letter(HesapDet, u"SSK_GUN") != 'H';
    return {.deger = hasDays ? storedValue : 0, .tutar = amount};
}

double ValueKeptWithNewAmount(const TDataSet& HesapDet, double storedValue) {
    return FollowsFromWage(HesapDet) ? LineWithNewAmount(HesapDet, storedValue, 0).deger : storedValue;
}

std::shared_ptr<const TXQuery> DefinitionOf(const TDataSet& SicilAy, ItemKey item) {
    const CompanyMonth month = CompanyMonth::OfRow(SicilAy);
    const QString select =
        Sql(u"SELECT D.*, H.GUNLUK_SAAT, H.COCUK_LIM FROM HESAPDET D, HESAP H WHERE %1 AND %2 AND D.HESAPKODU = %3 AND "
            "H.HESAPKODU = %3 AND %4",
            month.Condition(u"D"), month.Condition(u"H"), Text(SicilAy, u"HESAPKODU"), item.Condition(u"D"));
    // The query names the month, the wage code and the item but no employee, so employees with the
    // same code can share one result. It is handed out as const for that reason.
    return UnchangedPayroll::Once(select, [&]() -> std::shared_ptr<const TXQuery> {
        const auto definition = std::make_shared<TXQuery>(nullptr);
        return definition->RecSQL(select) ? definition : nullptr;
    });
}

Raw LineCondition(const EmployeeMonth& month, ItemKey item) {
    return {Sql(u"%1 AND %2", month.Condition(), item.Condition())};
}

LineAmounts ReadLine(const EmployeeMonth& month, ItemKey item) {
    TXQuery line(nullptr);
    const QString select = Sql(u"SELECT DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1", LineCondition(month, item));
    return line.RecSQL(select) ? LineAmounts::OfRow(line) : LineAmounts();
}

LineAmounts ReadEarlierParts(const EmployeeMonth& month, ItemKey item) {
    TXQuery parts(nullptr);
    // A sum without GROUP BY returns one row even when no part of the month is closed, so the
    // result of RecSQL needs no check.
    parts.RecSQL(
        Sql(u"SELECT SUM(DEGER) DEGER, SUM(TUTAR) TUTAR, SUM(NETI) NETI FROM PUANTAJ WHERE %1 AND AYICI > 0 AND %2",
            month.ConditionOfAllParts(), item.Condition()));
    return LineAmounts::OfRow(parts);
}

QString LineUpdate(const EmployeeMonth& month, ItemKey item, const QString& assignments) {
    return Sql(u"UPDATE PUANTAJ SET %1 WHERE %2", Raw(assignments), LineCondition(month, item));
}

QString LineUpdate(const EmployeeMonth& month, ItemKey item, const LineAmounts& amounts) {
    // The column NETI of a deduction isn't a net. It holds either the exempt part of an insurance premium, which stays,
    // or the share of a pension contribution (below 1), which no longer fits a new amount.
    if (item.kind == Deduction && amounts.tutar != 0 && amounts.neti == 0)
        return LineUpdate(month, item,
                          Sql(u"DEGER = %1, TUTAR = %2, NETI = CASE WHEN NETI < 1 THEN 0 ELSE NETI END", amounts.deger,
                              amounts.tutar));
    // A deduction also gets here when its amount is 0 or when it brings its own NETI. Its stored
    // NETI is then overwritten.
    return LineUpdate(month, item, amounts.Assignments());
}

double DaysOfEarlierParts(const EmployeeMonth& month) {
    return ReadNumber(
        Sql(u"SELECT COALESCE(DEV_NORMAL_GUN,0)+COALESCE(DEV_IZIN_GUN,0) FROM SICILAY WHERE %1", month.Condition()));
}

Raw PaidEarlierInMonthCondition(YearMonth month, QStringView line) {
    const Raw table{line.toString()};
    const Raw item{Sql(u"E.YIL=%1 AND E.AY=%2 AND E.TIP=%3.TIP AND E.SIRA_NO=%3.SIRA_NO AND E.TUTAR<>0", month.year,
                       month.month, table)};
    // The first EXISTS looks for closed parts of the month under the employee's present number,
    // the second for lines under the number he had before an entry dated in this month. An entry
    // that names the same company and number as its origin is no transfer and doesn't count. Lines
    // with an amount of 0 don't count either.
    return {
        Sql(u"(EXISTS (SELECT E.TIP FROM TBLPUANTAJ E WHERE E.ISYERI=%1.ISYERI AND E.SICILNO=%1.SICILNO AND E.AYICI>0 "
            "AND %2) OR EXISTS (SELECT E.TIP FROM TBLGIRCIK G, TBLPUANTAJ E WHERE G.ISYERI=%1.ISYERI AND "
            "G.SICILNO=%1.SICILNO AND G.GIRISTAR BETWEEN %3 AND %4 AND (G.ESKI_ISYERI<>G.ISYERI OR "
            "G.ESKI_SICILNO<>G.SICILNO) AND E.ISYERI=G.ESKI_ISYERI AND E.SICILNO=G.ESKI_SICILNO AND %2))",
            table, item, SqlDate(month.FirstDay()), SqlDate(month.LastDay()))};
}

bool IsPaidEarlierInMonth(const EmployeeMonth& month, ItemKey item) {
    return HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1 AND %2", LineCondition(month, item),
                      PaidEarlierInMonthCondition(month)));
}

bool HasNetWage(const TDataSet& SicilAy) { return IsYes(SicilAy, u"NETTENGIT") && Amount(SicilAy, u"NETI") > 0; }

// All conditions must hold: an earning with SSK_GUN H follows from the wage but pays no days, so
// it can be grossed up alone.
bool IsPartOfNetWage(const TDataSet& SicilAy, const TDataSet& HesapDet) {
    return HasNetWage(SicilAy) && IsPay(Count(HesapDet, u"TIP")) && FollowsFromWage(HesapDet) &&
           Letter(HesapDet, u"SSK_GUN") != 'H';
}

std::unique_ptr<TDataSet> ScratchLine(const TDataSet& SicilAy, ItemKey item, const LineAmounts& amounts) {
    auto line = MakeScratchLine(Text(SicilAy, u"ISYERI"), Text(SicilAy, u"SICILNO"), item);
    line->FieldByName(u"DEGER")->SetAsFloat(amounts.deger);
    line->FieldByName(u"TUTAR")->SetAsFloat(amounts.tutar);
    line->FieldByName(u"NETI")->SetAsFloat(amounts.neti);
    return line;
}

LineAmounts CalculateAmountsOfLine(const LineSources& rows, const LineAmounts& line, Wage wage, bool Hesaplandi) {
    // The old amounts have to be passed in, because the engine leaves the amount of a fixed item
    // alone when it isn't due.
    const auto scratch = ScratchLine(rows.SicilAy, ItemKey::OfRow(rows.HesapDet), line);
    const auto calculate = wage == Wage::Net ? SetLineValueAndAmount : CalculateLineAmount;
    calculate({*scratch, rows.HesapDet, rows.Sicil, rows.SicilAy, rows.Hesap, rows.Sirket}, Hesaplandi,
              Count(rows.Sirket, u"HESAPLANACAK"));
    return LineAmounts::OfRow(*scratch);
}

double GrossOfLine(const TDataSet& SicilAy, const PayrollParameters& P, ItemKey item, const LineAmounts& line) {
    const auto scratch = ScratchLine(SicilAy, item, line);
    // The gross replaces TUTAR in the scratch line, so `line` itself keeps the amount it had.
    GrossUpKYKLine(*scratch, SicilAy, P);
    return Amount(*scratch, u"TUTAR");
}
