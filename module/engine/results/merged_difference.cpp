/*
 * Adds the results of wage difference payrolls to an employee's tax bases and premiums, remembers
 * when that happened, and detects differences that changed afterwards. In FPUAN, YEDEK16 holds the
 * number of the month of the merge and YEDEK17 its place in that month's order; a fraction in
 * YEDEK17 marks totals that no longer hold. MergeTax and MergePremiums change the sums,
 * RecordMerge writes the marks, and the checks before a run read them to warn the clerk. When a
 * month is closed again, RestoreMergedDifferences puts the merged amounts back and marks those
 * whose tax has become different.
 */
#include "module/engine/results/merged_difference.h"

#include <cmath>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "module/common/employee_list.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/results/month_results.h"
#include "module/engine/results/puan_analizi.h"

namespace {

using Additions = std::initializer_list<std::pair<QStringView, double>>;

// The number behind `way` is a factor on the amounts, so one list of columns serves for both
// directions. An empty column counts as 0, since null plus an amount would stay null in SQL.
Raw AssignmentsSql(MergeWay way, Additions additions) {
    QStringList assignments;
    for (const auto& [column, amount] : additions)
        assignments.append(Sql(u"%1 = ROUND(COALESCE(%1, 0) + %2, 8)", Raw(column.toString()), int(way) * amount));
    return {assignments.join(u", ")};
}

// How much this difference changed the rounding amount that is carried for the employee.
double RoundingToCarry(const TDataSet& totals) {
    const double rounding = Amount(totals, u"TYUV_MIKTARI");
    if (rounding == 0) return 0;
    const QString select = Sql(u"SELECT YUVBOAL FROM KODPRM WHERE ISYERI = %1", Text(totals, u"ISYERI"));
    const QString method = UnchangedPayroll::Once(select, [&] { return ReadText(select).value_or(QString()); });
    // The company's rounding method decides the sign. With no method, or one that begins with A, a
    // rounding of 0.40 is carried as -0.40; with another method it is carried as 0.40.
    return method.isEmpty() || method.startsWith(u'A') ? -rounding : rounding;
}

// Whether the tax bases of `current` include a difference that was merged in month `merge`. They don't in another year,
// nor after the clerk has gone back to an earlier month.
bool IncludesMergeOf(YearMonth merge, YearMonth current) { return merge.year == current.year && merge <= current; }

// Subtracting 1 first keeps December in its own year: 24300 gives 24299 / 12 = 2024 with remainder
// 11, so month 12 of 2024. Without it, December would become month 1 of the following year.
YearMonth MonthOfNumber(int number) { return {(number - 1) / 12, (number - 1) % 12 + 1}; }

// Whether the employee's difference was merged into his tax base in `merge.company`. When employees are followed
// through several companies, that is the one that he had entered last by that month.
bool WasMergedIn(const CompanyMonth& merge, const TDataSet& totals) {
    // The first row is the company with the latest entry date. An entry after the end of the month
    // also counts if the employee has a monthly card there. If nothing is found, the company of
    // the totals themselves is used.
    const auto company = ReadText(
        Sql(u"SELECT G.ISYERI FROM TBLGIRCIK G WHERE G.SICILNO = %1 AND (G.GIRISTAR <= %2 OR EXISTS (SELECT M.AY FROM "
            "TBLSICILAY M WHERE M.ISYERI = G.ISYERI AND M.SICILNO = G.SICILNO AND M.YIL = %3 AND M.AY = %4)) ORDER BY "
            "G.GIRISTAR DESC",
            Text(totals, u"SICILNO"), SqlDate(merge.LastDay()), merge.year, merge.month));
    return DatabaseKey(company.value_or(Text(totals, u"ISYERI"))) == DatabaseKey(merge.company);
}

// Selects employees whose difference lines were entered again, or no longer add up to the merged totals. `difference`
// is a company's month or one employee's. Lines without an item in the wage code are not paid.
template <class Difference>
QString EmployeesWithChangedLinesSql(const Difference& difference) {
    // MarkLinesAsEntered adds a fraction to this number, so 3.25 differs from its rounded value 3
    // and selects the employee even when the sums agree.
    QStringList differ{u"MAX(F.YEDEK17) <> ROUND(MAX(F.YEDEK17), 0)"_s};
    for (const auto& [lines, total] :
         {std::pair{u"P.TIP < 3"_s, u"F.TAYNAKBRUT"_s},
          {u"P.TIP = 1 AND D.NAKDI = 'E' AND D.SSK_GUN IN ('N', 'T', 'G', 'I')"_s, u"F.TNORMAL_KAZANC"_s},
          {u"P.TIP = 2 AND D.NAKDI = 'E'"_s, u"F.TTOP_YARDIM"_s},
          {u"P.TIP = 3"_s, u"F.TTOP_OZEL_KES"_s}})
        differ.append(Sql(u"ABS(SUM(CASE WHEN %1 THEN P.TUTAR ELSE 0 END) - COALESCE(MAX(%2), 0)) >= 0.005", Raw(lines),
                          Raw(total)));
    // The outer joins keep employees whose lines were all deleted: their lines add up to 0, which
    // differs from a merged total. The join repeats the totals for each line, so they are read
    // with MAX while the lines are summed.
    return Sql(
        u"SELECT M.SICILNO FROM SICILAY M LEFT JOIN FPUAN F ON F.ISYERI = M.ISYERI AND F.SICILNO = M.SICILNO AND F.YIL "
        "= M.YIL AND F.AY = M.AY AND F.AYICI = M.AYICI LEFT JOIN HESAPDET D ON D.ISYERI = M.ISYERI AND D.HESAPKODU = "
        "M.HESAPKODU AND D.YIL = M.YIL AND D.AY = M.AY AND D.AYICI = M.AYICI LEFT JOIN FPUANTAJ P ON P.ISYERI = "
        "M.ISYERI AND P.SICILNO = M.SICILNO AND P.YIL = M.YIL AND P.AY = M.AY AND P.AYICI = M.AYICI AND P.TIP = D.TIP "
        "AND P.SIRA_NO = D.SIRA_NO WHERE %1 GROUP BY M.SICILNO HAVING %2 ORDER BY M.SICILNO",
        difference.Condition(u"M"), Raw(differ.join(u" OR ")));
}

}  // namespace

// Changes the monthly card in `taxedIn` when the employee has one there, otherwise the employee's
// main card. Running it twice in the same direction counts the amounts twice, so a merge has to be
// taken back before it is repeated.
void MergeTax(const TDataSet& totals, const CompanyMonth& taxedIn, MergeWay way) {
    const auto of = [&](QStringView column) { return Amount(totals, column); };
    const EmployeeMonth now = taxedIn.Employee(Text(totals, u"SICILNO"));
    // Without a monthly card the employee has left, and the sums go to his main card. The
    // condition on the exit date keeps out cards that ended before the month of the difference.
    if (!HasRow(Sql(u"SELECT SICILNO FROM TBLSICILAY WHERE %1", now.Condition())))
        return ExecuteSql(Sql(u"UPDATE TBLSICIL SET %1 WHERE %2 AND CIKISTAR >= %3",
                              AssignmentsSql(way, {{u"SICGV_KUM", of(u"TGV_TUT")},
                                                   {u"SICGV_MAT", of(u"TGV_MAT_HES")},
                                                   {u"SICKALANIND", of(u"TVI_MAT")}}),
                              now.ConditionOfEmployee(), SqlDate(CompanyMonth::OfRow(totals).FirstDay())));

    // Adding replaces the carried rounding with the debt that this difference left, so after
    // several merges the last one decides. Taking back can't restore the earlier value that way
    // and reverses only this difference's own change.
    const Raw rounding = way == MergeWay::Add ? Raw(Sql(u"YUVARLAMAFARKI = %1", of(u"TYUV_BORCU")))
                                              : AssignmentsSql(way, {{u"YUVARLAMAFARKI", RoundingToCarry(totals)}});
    ExecuteSql(Sql(u"UPDATE TBLSICILAY SET %1, %2 WHERE %3",
                   AssignmentsSql(way, {{u"GV_KUM", of(u"TGV_TUT")},
                                        {u"BRUT_KUM", of(u"TBRUT")},
                                        {u"GV_MAT", of(u"TGV_MAT_HES")},
                                        {u"ARGE_GV_MAT", of(u"TARGE_GV_MAT_HES")},
                                        {u"ARGE_ISTISNA_MAT", of(u"TARGE_ISTISNA_MAT_HES")},
                                        {u"KALANIND", of(u"TVI_MAT")}}),
                   rounding, now.Condition()));
}

// Premiums go to the month for which the difference was paid, whereas the tax goes to the month of
// the merge. The amounts are added to what is there, so a second call in the same direction counts
// them again.
void MergePremiums(const TDataSet& totals, MergeWay way) {
    const auto of = [&](QStringView column) { return Amount(totals, column); };
    ExecuteSql(Sql(u"UPDATE KARTX SET %1 WHERE %2",
                   AssignmentsSql(way, {{u"NORMAL_MAT", of(u"TSSK_ISVR_MAT_HES") - of(u"TSSK_ISVR_IZIN_HES")},
                                        {u"IZIN_MAT", of(u"TSSK_ISVR_IZIN_HES")},
                                        {u"SSKISCI", of(u"TSSK_ISCI")},
                                        {u"SSKISVR", of(u"TSSK_ISVR")},
                                        {u"SSKISVRUCRET", of(u"TSSK_ISVR_UCRET")},
                                        {u"SSKISVRIKRAMIYE", of(u"TSSK_ISVR_IKRAMIYE")},
                                        {u"ISKAZALARI_ISVR", of(u"YEDEK1")},
                                        {u"ANALIK_ISCI", of(u"YEDEK2")},
                                        {u"ANALIK_ISVR", of(u"YEDEK3")},
                                        {u"HASTALIK_ISCI", of(u"YEDEK4")},
                                        {u"HASTALIK_ISVR", of(u"YEDEK5")},
                                        {u"HASTALIK_CIRAK_ISCI", of(u"YEDEK6")},
                                        {u"HASTALIK_CIRAK_ISVR", of(u"YEDEK7")},
                                        {u"MALULLUK_ISCI", of(u"YEDEK8")},
                                        {u"MALULLUK_ISVR", of(u"YEDEK9")},
                                        {u"SGDP_ISCI", of(u"YEDEK10")},
                                        {u"SGDP_ISVR", of(u"YEDEK11")},
                                        {u"ISSIZLIK_ISCI", of(u"YEDEK12")},
                                        {u"ISSIZLIK_ISVR", of(u"YEDEK13")}}),
                   EmployeeMonth::OfRow(totals).ConditionOfAllParts()));
}

// Totals without gross pay, bases or rounding are not part of a merge. They therefore get no merge
// marks and don't count when the month of a merge is looked up.
Raw TotalsToMergeCondition(const CompanyMonth& difference) {
    return {Sql(u"%1 AND (TBRUT <> 0 OR TGV_MAT_HES <> 0 OR TSSK_ISVR_MAT_HES <> 0 OR TYUV_MIKTARI <> 0)",
                difference.Condition())};
}

void RecordMerge(const CompanyMonth& difference, YearMonth current) {
    // Rounding down removes the fraction of a changed merge: a highest number of 3.25 gives 3, and
    // the new merge gets 4. The numbers start again in each month, because only merges of
    // `current` are looked at.
    const double last = std::floor(ReadNumber(Sql(u"SELECT MAX(YEDEK17) FROM FPUAN WHERE ISYERI = %1 AND YEDEK16 = %2",
                                                  difference.company, current.Number())));
    ExecuteSql(Sql(u"UPDATE FPUAN SET YEDEK16 = %1, YEDEK17 = %2 WHERE %3", current.Number(), last + 1,
                   TotalsToMergeCondition(difference)));
    // Deleting first leaves one row for this company's month, now with the sign that it is merged,
    // whether or not a row was there before.
    ExecuteSql(Sql(u"DELETE FROM FARKDEVIR WHERE %1", difference.ConditionOfAllParts()));
    ExecuteSql(Sql(u"INSERT INTO FARKDEVIR (ISYERI, YIL, AY, FARKVERGI) VALUES (%1, %2, %3, 1)", difference.company,
                   difference.year, difference.month));
}

bool IsSettled(const CompanyMonth& difference, YearMonth current) {
    return IsDifferenceMerged(difference) && MonthOfMerge(difference, current) < current;
}

// Gives the open difference the next free part number, which makes room for a new difference of
// the same month. With two parts set aside, the open one becomes part 3. Clearing FARKVERGI then
// shows that the month has no open merged difference.
void MoveSettledDifferenceAside(const CompanyMonth& difference) {
    const int part = SettledDifferenceCount(difference) + 1;
    for (const QStringView table : {u"TBLFPUANTAJ", u"TBLFPUAN"})
        ExecuteSql(Sql(u"UPDATE %1 SET AYICI = %2 WHERE %3", Raw(table.toString()), part, difference.Condition()));
    ExecuteSql(Sql(u"UPDATE FARKDEVIR SET FARKVERGI = 0 WHERE %1", difference.ConditionOfAllParts()));
}

int SettledDifferenceCount(const CompanyMonth& difference) {
    // The highest part number is also the count, because MoveSettledDifferenceAside numbers the
    // parts one after the other.
    const QString select = Sql(u"SELECT MAX(AYICI) FROM TBLFPUANTAJ WHERE %1", difference.ConditionOfAllParts());
    return UnchangedPayroll::Once(select, [&] { return int(ReadNumber(select)); });
}

YearMonth MonthOfMerge(const CompanyMonth& difference, YearMonth current) {
    TXQuery totals(nullptr);
    totals.RecSQL(
        Sql(u"SELECT COUNT(*) ADET, MAX(YEDEK16) YEDEK16 FROM FPUAN WHERE %1", TotalsToMergeCondition(difference)));
    // Nothing to merge counts as merged now, so IsSettled doesn't treat such a difference as
    // settled.
    if (Count(totals, u"ADET") == 0) return current;
    // Older totals don't contain the month of their merge, so the month after the difference is assumed.
    const int number = int(Amount(totals, u"YEDEK16"));
    return number > 0 ? MonthOfNumber(number) : std::min<YearMonth>(difference.Shifted(1), current);
}

// Returns this difference and those merged after it in the same month, in the order of their
// merges. If March, January and February were merged in this order, asking for January gives
// January and February. A difference that was not merged in `current` is returned alone.
std::vector<CompanyMonth> MergedSince(const CompanyMonth& difference, YearMonth current) {
    std::vector<CompanyMonth> months;
    for (const TXQuery& row : Rows(Sql(u"SELECT ISYERI, YIL, AY, AYICI, MAX(YEDEK17) SIRA FROM FPUAN WHERE ISYERI = %1 "
                                       "AND AYICI = 0 AND YEDEK16 = %2 GROUP BY ISYERI, YIL, AY, AYICI ORDER BY SIRA, "
                                       "YIL, AY",
                                       difference.company, current.Number())))
        if (const CompanyMonth merged = CompanyMonth::OfRow(row); !months.empty() || merged == difference)
            months.push_back(merged);
    return months.empty() ? std::vector{difference} : months;
}

MergedTax MergedTaxOf(const EmployeeMonth& difference, YearMonth current) {
    const RowsOf own(difference.employee, Sql(u"SELECT YEDEK16, YEDEK17, SICILNO FROM FPUAN WHERE %1 AND YEDEK16 > 0",
                                              difference.Condition()));
    if (own.IsEmpty()) return {};
    const YearMonth merge = MonthOfNumber(int(own.Number()));
    if (!IncludesMergeOf(merge, current)) return {};
    const bool isOfThisMonth = merge == current;
    // Differences merged later in the same month were calculated on top of this one, so their
    // amounts belong to the result as well. For a merge of an earlier month, only the difference's
    // own totals are read.
    const Raw onTop{isOfThisMonth ? Sql(u" OR (%1 AND YEDEK16 = %2 AND YEDEK17 > %3)", difference.ConditionOfEmployee(),
                                        current.Number(), Amount(*own.begin(), u"YEDEK17"))
                                  : QString()};
    MergedTax merged;
    for (const TXQuery& totals :
         RowsOf(difference.employee,
                Sql(u"SELECT ISYERI, SICILNO, TGV_MAT_HES, TGV_TUT, TVI_MAT, TYUV_MIKTARI FROM FPUAN WHERE (%1)%2",
                    difference.Condition(), onTop))) {
        merged.base += Amount(totals, u"TGV_MAT_HES");
        merged.tax += Amount(totals, u"TGV_TUT");
        if (!isOfThisMonth) continue;  // allowance and rounding start anew each month
        merged.allowance += Amount(totals, u"TVI_MAT");
        merged.rounding += RoundingToCarry(totals);
    }
    return merged;
}

// Only merges of the current month are checked; for a settled difference, or one that was not
// merged, the list is empty.
QStringList ChangedSinceMerge(const CompanyMonth& difference, YearMonth current) {
    QStringList employees;
    if (!IsDifferenceMerged(difference) || MonthOfMerge(difference, current) != current) return employees;
    for (const TXQuery& row : Rows(EmployeesWithChangedLinesSql(difference))) employees.append(Text(row, u"SICILNO"));
    return employees;
}

bool HaveLinesChangedSinceMerge(const EmployeeMonth& difference) {
    return HasRow(EmployeesWithChangedLinesSql(difference));
}

// Rounding before adding makes repeated calls harmless: 3 becomes 3.25 and stays 3.25. The
// fraction is below one half, so the order number can still be recovered by rounding. Totals that
// were not merged are left alone.
void MarkLinesAsEntered(const EmployeeMonth& difference) {
    ExecuteSql(
        Sql(u"UPDATE FPUAN SET YEDEK17 = ROUND(YEDEK17, 0) + 0.25 WHERE %1 AND YEDEK16 > 0", difference.Condition()));
}

// The text tells the clerk that the wage difference changed after it was merged, names the month
// and the employee numbers, and asks him to merge it again in program 117 first.
void RefuseChangedDifference(const CompanyMonth& difference, const QStringList& employees) {
    RaiseWarning(
        u"Ücret farkı, birleştirildikten sonra değişmiş: %1 (sicil no: %2). Önce 117 numaralı programda "
        "yeniden birleştiriniz."_s.arg(difference.Caption(), EmployeeListText(employees)));
}

// `employees` is a select statement that must deliver ISYERI and SICILNO. Changed differences of
// people outside this selection don't hold up the run.
void RefuseRunOverChangedDifferences(YearMonth difference, const QString& employees) {
    for (const TXQuery& merged :
         Rows(Sql(u"SELECT ISYERI FROM FARKDEVIR WHERE YIL = %1 AND AY = %2 AND FARKVERGI = 1 ORDER BY ISYERI",
                  difference.year, difference.month))) {
        const CompanyMonth month{difference, Text(merged, u"ISYERI")};
        // Companies can stand in different months, so each is checked against its own current
        // month.
        const QStringList changed = ChangedSinceMerge(month, CompanyMonth::Current(month.company));
        if (changed.isEmpty()) continue;
        QStringList chosen;
        for (const TXQuery& row : Rows(employees))
            if (Text(row, u"ISYERI") == month.company && changed.contains(Text(row, u"SICILNO")))
                chosen.append(Text(row, u"SICILNO"));
        if (!chosen.isEmpty()) RefuseChangedDifference(month, chosen);
    }
}

// Checks the whole company, not a selection of employees, and goes through its merged differences
// from the oldest month on.
void RefuseChangedDifferences(const CompanyMonth& current) {
    for (const TXQuery& row : Rows(Sql(
             u"SELECT YIL, AY FROM FARKDEVIR WHERE ISYERI = %1 AND FARKVERGI = 1 ORDER BY YIL, AY", current.company))) {
        const CompanyMonth difference{{Count(row, u"YIL"), Count(row, u"AY")}, current.company};
        if (const QStringList changed = ChangedSinceMerge(difference, current); !changed.isEmpty())
            RefuseChangedDifference(difference, changed);
    }
}

// Adds merged differences again after a month was closed: first the premiums of the closed month,
// then the excess amounts, then the tax in the month after it. The comparison of taxes comes last,
// because it needs the tax bases to be complete.
void RestoreMergedDifferences(const CompanyMonth& closed) {
    const bool follows = GetSetting_FARKISLEMISICILNOKONTROL();
    const Raw ofCompany{follows ? u"1 = 1"_s : Sql(u"ISYERI = %1", closed.company)};
    // Without a recorded difference there is nothing to put back, and the remaining queries are
    // spared.
    if (!HasRow(Sql(u"SELECT AY FROM FARKDEVIR WHERE %1", ofCompany))) return;
    // Premiums belong to the month of the difference, so the totals of the closed month are taken
    // with all their parts, regardless of the month in which they were merged.
    for (const TXQuery& totals :
         Rows(Sql(u"SELECT * FROM FPUAN WHERE %1 AND YEDEK16 > 0", closed.ConditionOfAllParts())))
        MergePremiums(totals, MergeWay::Add);
    for (const TXQuery& employee : Rows(
             Sql(u"SELECT SICILNO, MAX(YEDEK16) YEDEK16 FROM FPUAN WHERE %1 AND YEDEK16 > 0 AND (TK5510M80_SARKAN <> 0 "
                 "OR TSSK_BIRAYONCEDEN_SARF <> 0 OR TSSK_IKIAYONCEDEN_SARF <> 0) GROUP BY SICILNO",
                 closed.ConditionOfAllParts()))) {
        const EmployeeMonth month = closed.Employee(Text(employee, u"SICILNO"));
        // An employee may have several parts, merged in different months; the latest of these
        // months is passed on.
        StoreExcessOfDifferences(month, MonthOfNumber(int(Amount(employee, u"YEDEK16"))),
                                 {Sql(u"%1 AND YEDEK16 > 0", month.ConditionOfAllParts())});
    }
    const CompanyMonth opened = closed.Shifted(1);
    const auto worksIn = [](const CompanyMonth& month) {
        return Raw(Sql(u"SICILNO IN (SELECT SICILNO FROM SICILAY WHERE %1)", month.Condition()));
    };
    // Closing a month again rewrites the tax bases of the month after it (`opened`), without the raises that difference
    // payrolls paid in `opened`. These raises are added again here. If an employee has left, his card has the tax base
    // of the whole year, so raises that were paid later in the year are added, too.
    const Raw rewritten{Sql(u"(%1 AND YEDEK16 = %2 OR NOT %1 AND YEDEK16 BETWEEN %2 AND %3) AND (%4%5)",
                            worksIn(opened), opened.Number(), YearMonth{opened.year, 12}.Number(), worksIn(closed),
                            Raw(opened.month == 1 ? Sql(u" OR NOT %1", worksIn(opened)) : QString()))};
    // The order matters, because each MergeTax sets the carried rounding anew and the last row
    // decides. The table is read by its full name, and `ofCompany` limits it unless employees are
    // followed through several companies.
    for (const TXQuery& totals :
         Rows(Sql(u"SELECT * FROM TBLFPUAN WHERE %1 AND %2 ORDER BY YIL, AY", ofCompany, rewritten)))
        if (!follows || WasMergedIn(opened, totals)) MergeTax(totals, opened, MergeWay::Add);
    MarkDifferencesWithOtherTax(opened);
}

// Calculates the tax of each difference merged in this month again and marks those with another
// result. The mark makes ChangedSinceMerge report them although their lines are unchanged, so the
// clerk is asked to merge them again.
void MarkDifferencesWithOtherTax(const CompanyMonth& current) {
    std::optional<MonthResults> results;
    for (const TXQuery& totals :
         Rows(Sql(u"SELECT ISYERI, SICILNO, YIL, AY, AYICI, TGV_TUT FROM FPUAN WHERE ISYERI = %1 AND AYICI = 0 AND "
                  "YEDEK16 = %2 ORDER BY YIL, AY, SICILNO",
                  current.company, current.Number()))) {
        const EmployeeMonth difference = EmployeeMonth::OfRow(totals);
        // The rows are sorted by month, so the results are set up once for each month and then
        // reused for its employees.
        if (!results || results->month != difference) results.emplace(CompanyMonth(difference), true);
        // Both sides are rounded to the decimals of amounts, so a difference that would not show
        // in a payroll amount sets no mark.
        if (RoundAmount(results->OpenPartCalculatedAgain(difference.employee).gv_tut) !=
            RoundAmount(Amount(totals, u"TGV_TUT")))
            MarkLinesAsEntered(difference);
    }
}
