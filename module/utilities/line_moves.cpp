/*
 * Empties, moves and copies payroll lines by updating the rows that employees already have. A
 * reset is one statement for the whole month, while moving and copying go employee by employee and
 * collect their updates in an EmployeeStatements, which has to be sent at the end. A copy first
 * gathers its CopyExceptions, then reads the source lines of one part of the month after another
 * and turns them into updates for the same part of the target month. The two counting functions
 * only read, and share their conditions or reading code with the runs, so that both judge a line
 * alike.
 */
#include "module/utilities/line_moves.h"

#include <set>

#include "framework/data/sql.h"
#include "module/common/daily_hours.h"
#include "module/common/employee_locks.h"
#include "module/common/employments.h"
#include "module/common/row_texts.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/carried_columns.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/records/leave_entries.h"

namespace {

// Block size for the updates of MoveLines and CopyLines. The last block may be only partly filled,
// which is why both call Send after their loops.
constexpr qsizetype StatementsInBlock = 100;

// A value can be compared or converted only together with its unit, which depends on the item's
// CARPAN and on the employee's wage kind. ReadCopiedLines passes the same row twice, because its
// query returns both columns.
LineUnit UnitOf(const TDataSet& definition, const TDataSet& SicilAy) {
    return {Text(definition, u"CARPAN"), Letter(SicilAy, u"UCRET_NEVI")};
}

// A source line with the unit that its value had in the source month, so that CopyPart can convert
// the value if the item or the wage kind differs in the target month.
struct CopiedLine {
    ItemKey item;
    LineAmounts values;
    LineUnit unit;
    bool isAmountOnly = false;   // the item has no value
    bool isTypedAmount = false;  // the item is paid by a value, but the line has none
};

// Returns the employees who were not employed on every day of the month, by the DatabaseKey of their numbers.
QSet<QString> FindEmployeesWithoutFullMonth(const CompanyMonth& month) {
    QSet<QString> numbers;
    // Someone hired on the 10th of a month of 30 days has 21 days and is included. An employee
    // without any employment record isn't in the map and so isn't returned.
    for (const auto& [number, his] : Employments::OfCompany(month.company).asKeyValueRange())
        if (his.DaysIn(month) < month.Days()) numbers.insert(number);
    return numbers;
}

// Exceptions when the payroll of another month is copied. Employee numbers are stored as returned by DatabaseKey.
struct CopyExceptions {
    // Employees who weren't employed for the whole source month, or not for the whole target month. They keep their own
    // days and wage.
    QSet<QString> keepingDays;
    // Employees whose number belongs to somebody else in the source company. They don't get that person's payroll.
    QHash<QString, QString> otherPersons;
    // Items that aren't owed again: deductions of a debt, and leave paid out in the source month.
    std::set<std::pair<QString, ItemKey>> settledItems;

    // Both months count for `keepingDays`, and each is looked up in its own company, since the
    // source may be another one. The other two sets are filled by the queries below.
    CopyExceptions(const CompanyMonth& month, const LineCopy& copy, const Raw& numbersSql)
        : keepingDays(FindEmployeesWithoutFullMonth(copy.source) | FindEmployeesWithoutFullMonth(month)) {
        // Identity is compared only when stored amounts and wages are copied. In a recalculating
        // copy `otherPersons` stays empty, and equal employee numbers are enough. The key serves
        // the lookups, the value is the number as shown to the user.
        if (copy.copiesStoredAmounts)
            for (const TXQuery& row : Rows(Sql(u"SELECT S.SICILNO FROM SICIL S, SICIL O WHERE S.ISYERI = %1 AND "
                                               "O.ISYERI = %2 AND O.SICILNO = S.SICILNO AND %3 <> %4 AND S.SICILNO IN "
                                               "(%5)",
                                               month.company, copy.source.company, IdentityNumberExpression(u"O"_s),
                                               IdentityNumberExpression(u"S"_s), numbersSql)))
                otherPersons.emplace(DatabaseKey(Text(row, u"SICILNO")), Text(row, u"SICILNO"));
        // Debts of either company settle the item, whatever month they belong to. The constant 3
        // stands in for the TIP column, so that ItemKey::OfRow can read the row like a payroll
        // line.
        for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, 3 TIP, SIRA_NO FROM BORCTAKIPPH WHERE ISYERI IN (%1, %2) "
                                           "AND BORCTUT > 0",
                                           month.company, copy.source.company)))
            settledItems.emplace(DatabaseKey(Text(row, u"SICILNO")), ItemKey::OfRow(row));
        // Only leave that begins within the source month counts here. Its item comes from the
        // leave row, so other lines of the same employee are still copied.
        for (const TXQuery& row :
             Rows(Sql(u"SELECT SICILNO, IZINNEDKOD FROM SICIZIN WHERE ISYERI = %1 AND NEDENKODU = 'K' AND BASTAR "
                      "BETWEEN %2 AND %3",
                      copy.source.company, SqlDate(copy.source.FirstDay()), SqlDate(copy.source.LastDay()))))
            settledItems.emplace(DatabaseKey(Text(row, u"SICILNO")), ItemOfPaidOutLeave(row));
    }
};

// Returns the lines to be copied, by employee number.
std::map<QString, std::vector<CopiedLine>> ReadCopiedLines(const CompanyMonth& source, const LineCopy& copy,
                                                           const CopyExceptions& exceptions, const Raw& numbersSql) {
    std::map<QString, std::vector<CopiedLine>> lines;
    for (const TXQuery& line : Rows(Sql(
             u"SELECT P.SICILNO, P.TIP, P.SIRA_NO, P.DEGER, P.TUTAR, P.NETI, P.CARPAN, P.SSK_GUN, M.UCRET_NEVI FROM "
             "PUANTAJHESAPDET P, SICILAY M WHERE %1 AND %2 AND M.SICILNO = P.SICILNO%3 AND P.SICILNO IN (%4)",
             source.Condition(u"P"), source.Condition(u"M"),
             Raw(copy.kind ? Sql(u" AND P.TIP = %1", *copy.kind) : QString()), numbersSql))) {
        // Items with one of these letters have an amount but no value to convert. A missing letter
        // is read as a blank, which isn't in the list, so such a line counts as having a value.
        const bool isAmountOnly = u"BETV"_s.contains(QLatin1Char(Letter(line, u"CARPAN", ' ')));
        // Amount items are taken from part 0 only. With parts 0, 1 and 2 they are therefore copied
        // once, not three times.
        if (isAmountOnly && source.part != 0) continue;
        const ItemKey item = ItemKey::OfRow(line);
        const LineAmounts values = LineAmounts::OfRow(line);
        // A line with DEGER 0 and TUTAR 500 whose item is paid by value is a typed amount.
        // Recalculating it from the value 0 would lose the 500, so CopyPart writes the stored
        // amounts instead.
        const bool isTypedAmount = values.deger == 0 && PaysByValue(Text(line, u"CARPAN"));
        // A deduction that was typed in the source month, such as an advance, isn't owed again. It is copied only with
        // the stored amounts.
        if (isTypedAmount && item.kind == Deduction && !copy.copiesStoredAmounts) continue;
        const QString number = Text(line, u"SICILNO"), key = DatabaseKey(number);
        if (exceptions.otherPersons.contains(key) || exceptions.settledItems.contains({key, item})) continue;
        // Only earnings can be days, and only if SSK_GUN isn't 'H'. For employees without a full
        // month these lines are skipped, and the days that they already have remain.
        const bool isDays = item.kind == Earning && Letter(line, u"SSK_GUN") != 'H';
        if (isDays && exceptions.keepingDays.contains(key)) continue;
        // The map uses the trimmed number, not the DatabaseKey of the exceptions. CopyPart has to
        // trim in the same way to find the employee.
        lines[number.trimmed()].push_back({item, values, UnitOf(line, line), isAmountOnly, isTypedAmount});
    }
    return lines;
}

// Each column gets its own subselect on the source row. Without such a row the columns would
// become null, but ReadCopiedLines joins SICILAY, so employees without one have no lines and don't
// get here.
QString CopyWageSql(const EmployeeMonth& from, const EmployeeMonth& to) {
    static const QStringList columns =
        u"FATTUT DEV_IZIN_GUN DEV_NORMAL_GUN DEV_IZIN_MAT DEV_NORMAL_MAT DEV_NORMAL_IMA "
        "DEV_IZIN_IMA DEV_SSK_ISCI_NORM DEV_SSK_ISVR_NORM DEV_SSK_ISCI_IZIN DEV_SSK_ISVR_IZIN DEVUZAKCALISMAGUN "
        "DEVARGEUZAKCALGUN"_s.split(u' ');
    QStringList assignments;
    for (const QString& column : CarriedColumns::WageColumnsWithSic.split(u',') + columns)
        assignments.append(Sql(u"%1 = (SELECT S.%1 FROM SICILAY S WHERE %2)", Raw(column), from.Condition(u"S")));
    return Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(assignments.join(u", ")), to.Condition());
}

// False when the source month has no lines for this part of the month.
bool CopyPart(const CompanyRun& company, const LineCopy& copy, const CopyExceptions& exceptions,
              EmployeeStatements& statements) {
    const CompanyMonth source = copy.source.Part(company.month.part);
    const auto lines = ReadCopiedLines(source, copy, exceptions, company.numbersSql);
    const auto copyEmployee = [&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        const auto own = lines.find(month.employee.trimmed());
        if (own == lines.end()) return;
        // The wage goes along only if the copy takes stored amounts, the employee worked both
        // months in full and at least one line has more than an amount. Otherwise a few fixed
        // amounts would replace the employee's wage.
        const bool copiesWage = copy.copiesStoredAmounts &&
                                !exceptions.keepingDays.contains(DatabaseKey(month.employee)) &&
                                !std::ranges::all_of(own->second, &CopiedLine::isAmountOnly);
        // This comes before any statement is added, so a locked employee gets neither the wage nor
        // the lines.
        if (copiesWage && IsLeftOutAsLocked(company.run, month.company, month.employee)) return;

        const TDataSet& Sirket = company.queries.xqPerGenel();
        for (const auto& [item, stored, unit, isAmountOnly, isTypedAmount] : own->second) {
            const auto definition = DefinitionOf(SicilAy, item);
            if (!definition) continue;
            LineUnit unitNow = UnitOf(*definition, SicilAy);
            // SicilAy still holds the old wage kind, as the wage is updated only by the statement
            // added after the lines. The value must fit the wage that the employee will have then.
            if (copiesWage) unitNow.wageKind = unit.wageKind;
            LineAmounts values = stored;
            values.deger = ConvertValue(stored.deger, unit, unitNow, GetDailyHours(*definition, Sirket));
            // Amount items leave DEGER alone, and NETI too unless the item is pay. Stored or typed
            // amounts are written as they were, with the converted value. Everything else is
            // calculated from the value with the target month's wage.
            const QString assignments =
                isAmountOnly ? IsPay(item.kind) ? Sql(u"TUTAR = %1, NETI = %2", values.tutar, values.neti)
                                                : Sql(u"TUTAR = %1", values.tutar)
                : copy.copiesStoredAmounts || isTypedAmount
                    ? values.Assignments()
                    : CalculateAmounts(SicilAy, *definition, values, Wage::Gross, Sirket).Assignments();
            statements.Add(month.employee, LineUpdate(month, item, assignments));
        }
        if (copiesWage) statements.Add(month.employee, CopyWageSql(source.Employee(month.employee), month));
    };
    if (!lines.empty()) company.ForEachEmployee(copyEmployee, u"Puantajlar kopyalanıyor... "_s);
    return !lines.empty();
}

// Without a kind, the kinds numbered from Exemption upwards stay untouched. Counting and resetting
// both use this condition.
Raw ResetCondition(std::optional<int> kind) {
    return {kind ? Sql(u"TIP = %1", *kind) : Sql(u"TIP < %1", int(Exemption))};
}

}  // namespace

int CountEmployeesToReset(const SelectedEmployees& employees, std::optional<int> kind) {
    return employees.CountWithFilledLine(ResetCondition(kind));
}

// The rows stay and only their figures become 0, so that later moves and copies still find lines
// to update.
void ResetLines(const CompanyRun& company, std::optional<int> kind) {
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER = 0, TUTAR = 0, NETI = 0 WHERE %1 AND %2", company.Condition(),
                   ResetCondition(kind)));
}

// Both lines must be filled in the same company, month and part for the same employee. A filled
// target alone is no conflict, since without a filled source nothing is moved onto it.
bool MoveReplacesLines(const SelectedEmployees& employees, ItemKey from, ItemKey to) {
    return employees.HasMatchingLine(
        {Sql(u"%1 AND (DEGER <> 0 OR TUTAR <> 0) AND EXISTS (SELECT S.TIP FROM PUANTAJ S WHERE S.ISYERI = "
             "PUANTAJHESAPDET.ISYERI AND S.SICILNO = PUANTAJHESAPDET.SICILNO AND S.YIL = PUANTAJHESAPDET.YIL AND S.AY "
             "= PUANTAJHESAPDET.AY AND S.AYICI = PUANTAJHESAPDET.AYICI AND %2 AND (S.DEGER <> 0 OR S.TUTAR <> 0))",
             to.Condition(), from.Condition(u"S"))});
}

void MoveLines(const CompanyRun& company, ItemKey from, ItemKey to) {
    const ItemLines sources(company.month, from), targets(company.month, to);
    EmployeeStatements statements(StatementsInBlock);
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        const LineAmounts* const source = sources.Of(month.employee);
        // This test precedes the one for the target, so employees with nothing to move aren't
        // reported as left out.
        if (!source || *source == LineAmounts()) return;
        if (!targets.Of(month.employee)) return company.LeaveOut(month.employee, NotInPayrollText(to));
        LineAmounts moved = *source;
        const auto oldDefinition = DefinitionOf(SicilAy, from), newDefinition = DefinitionOf(SicilAy, to);
        // A value is converted only if both items follow from the wage. In all other cases value
        // and amounts move unchanged.
        if (moved.deger != 0 && oldDefinition && newDefinition && FollowsFromWage(*oldDefinition) &&
            FollowsFromWage(*newDefinition)) {
            const TDataSet& Sirket = company.queries.xqPerGenel();
            moved.deger = ConvertValue(source->deger, UnitOf(*oldDefinition, SicilAy), UnitOf(*newDefinition, SicilAy),
                                       GetDailyHours(*newDefinition, Sirket));
            const auto calculateBy = [&](const TXQuery& definition, double value) {
                return CalculateAmounts(SicilAy, definition, {.deger = value}, Wage::Gross, Sirket);
            };
            // The amount is recalculated only when the new item pays another rate. Otherwise it stays, since it may be
            // the gross of a net or include a rounding difference of the wage.
            const LineAmounts now = calculateBy(*newDefinition, moved.deger);
            LineAmounts before = calculateBy(*oldDefinition, source->deger);
            // With equal values the comparison below shows only a difference in the amounts. If
            // both items yield 1000 but 1005 is stored, the 1005 stays; if the new item yields
            // 2000, that is written.
            before.deger = moved.deger;
            if (now != before) moved = now;
        }
        statements.Add(month.employee, LineUpdate(month, to, moved.Assignments()));
        // The target is written first and the source emptied after it, so `from` and `to` have to
        // be different items.
        statements.Add(month.employee, LineUpdate(month, from, LineAmounts().Assignments()));
    });
    statements.Send();
}

int CountEmployeesToCopy(const CompanyMonth& month, const LineCopy& copy, const Raw& numbersSql) {
    // The condition is appended to the text of `numbersSql`, which must therefore end in its WHERE
    // clause.
    const Raw workingNumbersSql{
        Sql(u"%1 AND SICILNO IN (%2)", numbersSql, SelectedEmployees::AllOf(month).WorkingNumbersSql(month))};
    const CopyExceptions exceptions(month, copy, workingNumbersSql);
    const int parts = int(ReadNumber(Sql(u"SELECT KACAYICI FROM SIRKET WHERE ISYERI = %1", month.company)));
    std::set<QString> numbers;
    // Part 0 is read as well, so a KACAYICI of 2 means three passes. The set counts an employee
    // with lines in several parts once.
    for (int part = 0; part <= parts; ++part)
        for (const auto& [number, lines] : ReadCopiedLines(copy.source.Part(part), copy, exceptions, workingNumbersSql))
            numbers.insert(number);
    return int(numbers.size());
}

void CopyLines(const CompanyRun& company, const LineCopy& copy) {
    EmployeeStatements statements(StatementsInBlock);
    bool hasLines = false;
    const int parts = Count(company.queries.xqPerGenel(), u"KACAYICI");
    const CopyExceptions exceptions(company.month, copy, company.numbersSql);
    for (const QString& number : exceptions.otherPersons)
        company.LeaveOut(number, u"%1 işyerinde bu sicil no başka birinin."_s.arg(copy.source.company));
    for (int part = 0; part <= parts; ++part)
        hasLines |= CopyPart({company.run, company.month.Part(part), company.numbersSql, company.queries}, copy,
                             exceptions, statements);
    // The remaining updates must be written before the rounding is settled on the new lines.
    statements.Send();
    // Copied stored amounts are left as they are. The test for null is needed because in SQL a
    // null NETTENGIT is not "different from 'E'" and the employee would be missed.
    if (!copy.copiesStoredAmounts)
        SettleWageRounding(company.month, Sql(u"M.SICILNO IN (%1) AND (M.NETTENGIT IS NULL OR M.NETTENGIT <> 'E')",
                                              company.numbersSql));
    // This is only a note, since the clerk may pay the current month in parts, too, and want nothing but the last part.
    if (hasLines && HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1 AND AYICI > %2 AND SICILNO IN (%3)",
                               copy.source.ConditionOfAllParts(), parts, company.numbersSql)))
        company.run.Note(
            u"%1 döneminde birden çok ödeme yapılmış; yalnız bir bölümünün puantajı kopyalandı. Seçtiğiniz "
            "personelin bu ayki günlerini 24 numaralı programda kontrol ediniz."_s.arg(copy.source.Caption()));
    if (!hasLines)
        company.run.Note(
            u"İşyeri %1: %2 döneminde kopyalanacak puantaj yok."_s.arg(copy.source.company, copy.source.Caption()));
}
