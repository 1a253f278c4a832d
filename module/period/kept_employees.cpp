// The employees whose rows of the new month stay when the month before is closed again: hires, leavers, and those whose
// entry was recorded late.

#include "module/common/daily_hours.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"
#include "module/engine/days/employed_days.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/carried_columns.h"
#include "module/period/copied_rows.h"
#include "module/period/period_pointer.h"
#include "module/period/transfer_steps.h"

namespace {

void DeleteOtherEmployeeMonths(const CompanyTransfer& t) {
    // Rows of the new month are usually copied again from the closed month. An employee whose card was entered late has
    // no row in the closed month, so his row in the new month stays.
    const Raw exceptThoseWithoutClosedMonth =
        t.ApartFrom({Sql(u"NOT %1 AND SICIL.SICILNO NOT IN (SELECT K.SICILNO FROM SICILAY K WHERE %2)",
                         t.LeftBy(t.closed.LastDay()), t.closed.Condition(u"K"))},
                    u"SICILNO");
    // The database deletes the payroll lines and totals of these employee months with them.
    t.Execute(Sql(u"DELETE FROM SICILAY WHERE %1%2%3", FromMonthOn(t.opened), t.ApartFromHiresAndLeaversInNewMonth(),
                  exceptThoseWithoutClosedMonth));
}

// If the new month was already paid in parts, the kept employees begin it again with the values of its first part.
void MergePartsOfNewMonth(const CompanyTransfer& t) {
    const Raw ofParts{Sql(u"%1 AND AYICI > 0", t.opened.ConditionOfAllParts())};
    const Raw first = t.opened.Part(1).Condition();
    t.Execute(Sql(u"DELETE FROM SICILAY WHERE %1 AND SICILNO IN (SELECT SICILNO FROM SICILAY WHERE %2)",
                  t.opened.Condition(), first));
    t.Execute(CopyRowsSql(u"SICILAY"_s, first, {{u"AYICI"_s, 0}}));
    for (const QString& table : {u"SICILAY"_s, u"HESAPDET"_s, u"HESAP"_s})
        t.Execute(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), ofParts));
}

// Whether the person had an earlier employment than the one on the card, and it meets `condition`. In `condition`, E is
// the row of that employment.
Raw HadEarlierEmployment(const QString& condition) {
    return {
        Sql(u"EXISTS (SELECT E.GIRISTAR FROM TBLGIRCIK E WHERE E.ILKISYERI = SICIL.ILKISYERI AND E.ILKSICILNO = "
            "SICIL.ILKSICILNO AND E.GIRISTAR < SICIL.GIRISTAR AND %1)",
            Raw(condition))};
}

// Returns the numbers of the kept employees whose card (SICIL) or employee month (M) meets `condition`.
QStringList KeptNumbers(const CompanyTransfer& t, const QString& condition) {
    QStringList numbers;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT M.SICILNO FROM SICILAY M INNER JOIN SICIL ON (SICIL.ISYERI = M.ISYERI AND SICIL.SICILNO = "
                  "M.SICILNO) WHERE %1 AND %2",
                  t.opened.Condition(u"M"), Raw(condition))))
        numbers.append(Text(row, u"SICILNO"));
    return numbers;
}

QStringList PaidByTheHour(const CompanyTransfer& t) { return KeptNumbers(t, u"M.UCRET_NEVI = 'S'"_s); }

// Whether an employee who enters or leaves in `month` keeps his payroll lines when the month before is closed again.
// The lines are replaced if they pay the whole month, but he works only part of it.
bool HasEnteredLines(const CompanyTransfer& t, const EmployeeMonth& month) {
    if (!HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1 AND (DEGER <> 0 OR TUTAR <> 0)", month.Condition())))
        return false;
    const double wholeMonth = WorkingDaysOf(month);
    if (CountEmployedDays(month).days >= wholeMonth) return true;
    TXQuery row(nullptr);
    row.RecSQL(
        Sql(u"SELECT M.UCRET_NEVI, H.GUNLUK_SAAT FROM SICILAY M, HESAP H WHERE %1 AND %2 AND H.HESAPKODU = M.HESAPKODU",
            month.Condition(u"M"), month.CompanyMonth::Condition(u"H")));
    return SumLineDays(month, {.wageKind = Letter(row, u"UCRET_NEVI"), .dailyHours = GetDailyHours(row, t.SrkPrm)}) <
           wholeMonth;
}

Raw EmptyLines(const CompanyTransfer& t, const QStringList& numbers) {
    std::map<ItemKey, QStringList> employees;
    for (const TXQuery& line :
         Rows(Sql(u"SELECT SICILNO, TIP, SIRA_NO FROM PUANTAJ WHERE %1 AND %2 AND COALESCE(DEGER, 0) = 0 AND "
                  "COALESCE(TUTAR, 0) = 0",
                  t.opened.Condition(), IsAmong(u"SICILNO", numbers))))
        employees[ItemKey::OfRow(line)].append(Text(line, u"SICILNO"));
    QStringList conditions = {u"1 = 0"_s};
    for (const auto& [item, withEmptyLine] : employees)
        conditions.append(Sql(u"%1 AND %2", item.Condition(u"PUANTAJ"), IsAmong(u"PUANTAJ.SICILNO", withEmptyLine)));
    return {conditions.join(u" OR ")};
}

}  // namespace

void KeepHiresAndLeavers(CompanyTransfer& t) {
    DeleteOtherEmployeeMonths(t);
    MergePartsOfNewMonth(t);

    const Raw isHire = t.EntersInOrAfterNewMonth();
    // A hire may have a row in the closed month, for example if he was employed before. His row in the new month isn't
    // renewed from it, because what was entered in the new month is newer.
    const Raw isRenewed{Sql(u"SICIL.SICILNO IN (SELECT K.SICILNO FROM SICILAY K WHERE %1) AND NOT %2",
                            t.closed.Condition(u"K"), isHire)};
    t.kept.renewed = KeptNumbers(t, isRenewed.text);
    t.kept.unchanged = KeptNumbers(t, Sql(u"NOT (%1)", isRenewed));
    if (t.kept.renewed.isEmpty() && t.kept.unchanged.isEmpty()) return;

    // Hires who were never employed before get the wage on their card. Rehired employees keep the wage of their row in
    // the new month, because the wage on their card may be older.
    t.kept.withWageOnCard =
        KeptNumbers(t, Sql(u"%1 AND NOT %2 AND (SICIL.SICUCRETI > 0 OR SICIL.SICNETI > 0 OR SICIL.SICDOVIZ_MAAS > 0)",
                           isHire, HadEarlierEmployment(u"1 = 1"_s)));
    t.kept.settledLines =
        EmptyLines(t, KeptNumbers(t, Sql(u"%1 AND %2", isHire,
                                         HadEarlierEmployment(Sql(u"E.ISYERI <> SICIL.ISYERI AND E.CIKISTAR >= %1",
                                                                  SqlDate(t.opened.FirstDay()))))));
    ClearCalculatedAmounts(t);
    for (const QString& number :
         KeptNumbers(t, Sql(u"(%1 OR %2)", t.InNewMonth(u"GIRISTAR"), t.InNewMonth(u"CIKISTAR"))))
        if (HasEnteredLines(t, t.opened.Employee(number))) t.kept.withLines.append(number);
}

void RenewKeptEmployees(CompanyTransfer& t) {
    const QStringList paidByTheHour = PaidByTheHour(t);
    t.UpdateRows(u"SICILAY"_s, u"SICILNO"_s, u"ISCI_MEMUR,"_s + CarriedColumns::CopiedColumns,
                 IsAmong(u"SICILNO", t.kept.renewed));
    // Clears the wage of the hires in `withWageOnCard`, so that CreateEmployeeMonths gives them the wage on their card.
    t.Execute(
        Sql(u"UPDATE TBLSICILAY SET UCRETI = NULL, NETI = NULL, NETTENGIT = 'H', DOVIZ_MAAS = NULL, DOVIZ_CINSI = 0, "
            "UCRET_NEVI = (SELECT S.SICUCRET_NEVI FROM TBLSICIL S WHERE S.ISYERI = TBLSICILAY.ISYERI AND S.SICILNO = "
            "TBLSICILAY.SICILNO) WHERE %1 AND %2",
            t.opened.Condition(), IsAmong(u"SICILNO", t.kept.withWageOnCard)));

    // An employee whose wage becomes hourly, or is no longer hourly, gets new lines, because their unit changes.
    const QStringList paidByTheHourNow = PaidByTheHour(t);
    const auto hasOtherUnit = [&](const QString& number) {
        return paidByTheHour.contains(number) != paidByTheHourNow.contains(number);
    };
    for (const QString& number : paidByTheHour + paidByTheHourNow)
        if (hasOtherUnit(number))
            t.Execute(Sql(u"DELETE FROM PUANTAJ WHERE %1", t.opened.Employee(number).Condition()));
    t.kept.withLines.removeIf(hasOtherUnit);

    // Deletes the lines of items that the wage code no longer has. CreateLines adds the lines of new items.
    t.Execute(
        Sql(u"DELETE FROM PUANTAJ WHERE %1 AND NOT EXISTS (SELECT D.TIP FROM SICILAY M, HESAPDET D WHERE %2 AND "
            "M.SICILNO = PUANTAJ.SICILNO AND %3 AND D.HESAPKODU = M.HESAPKODU AND D.TIP = PUANTAJ.TIP AND D.SIRA_NO = "
            "PUANTAJ.SIRA_NO)",
            t.opened.Condition(), t.opened.Condition(u"M"), t.opened.Condition(u"D")));
}
