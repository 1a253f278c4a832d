#include "module/engine/lines/line_maintenance.h"

#include <set>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/data/zsp_call.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/grossed_nets.h"
#include "module/engine/lines/line_amounts.h"
#include "module/common/employments.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/daily_hours.h"
#include "module/engine/lines/missing_lines.h"
#include "module/engine/lines/wage_rounding.h"

namespace {

const QString DayItemsCondition = u" AND TIP = 1 AND SSK_GUN IN('N','T','G')"_s;

// An employee's month with the wage code that he has in it.
struct MonthWithCode : EmployeeMonth {
    MonthWithCode(const TDataSet& SicilAy, const TDataSet& Sirket, YearMonth other = {})
        : EmployeeMonth(CompanyMonth::Current(Sirket).Employee(Text(SicilAy, u"SICILNO"))),
          code(Text(SicilAy, u"HESAPKODU")) {
        if (other.year != 0 && other.month != 0) static_cast<YearMonth&>(*this) = other;
    }

    Raw OfItems(QStringView table = {}) const {
        return {Sql(u"%1 AND HESAPKODU=%2", CompanyMonth::Condition(table), code)};
    }
    // Condition for the employee's lines whose item in his wage code, with the alias D, meets `condition`.
    QString OfLinesWhoseItem(const QString& condition) const {
        return Sql(
            u"%1 AND EXISTS (SELECT D.TIP FROM HESAPDET D WHERE %2 AND D.TIP=PUANTAJ.TIP AND "
            "D.SIRA_NO=PUANTAJ.SIRA_NO%3)",
            Condition(), OfItems(u"D"), Raw(condition));
    }

    const QString code;
};

// Creates missing lines without values, for an employee who doesn't work in this month.
void InsertEmptyLines(const MonthWithCode& m, bool dayItemsOnly) {
    if (!RunningProgramMay(ChangeKind::Insert, m.year, m.month)) return;
    TXQuery(nullptr).Execute(
        Sql(u"INSERT INTO PUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) SELECT ISYERI, %1, YIL, AY, AYICI, "
            u"TIP, SIRA_NO FROM HESAPDET WHERE %2%3 AND NOT EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE %4 AND "
            u"P.TIP=HESAPDET.TIP AND P.SIRA_NO=HESAPDET.SIRA_NO)",
            m.employee, m.OfItems(), Raw(dayItemsOnly ? DayItemsCondition : QString()), m.Condition(u"P")));
}

QString OfItem(const TDataSet& item) { return u" AND "_s + ItemKey::OfRow(item).Condition().text; }

// Subtracts days that are paid elsewhere, as leave or by an earlier part of the month: first from the line of normal
// working days, then from weekly rest days and holidays.
void SubtractPaidDays(const MonthWithCode& m, char wageKind, double hours, double paid) {
    for (const char dayKind : {'N', 'T', 'G'}) {
        const DayItem item = FindDayItem(m, m.code, dayKind);
        const double ofDay = ValueOfDay(item.multiplier, wageKind, hours);
        if (paid <= 0 || item.number == 0 || ofDay == 0) continue;
        const double value = ReadLine(m, {Earning, item.number}).deger;
        const double taken = std::min(paid * ofDay, ZeroIfNegative(value));
        paid -= taken / ofDay;
        ExecuteSql(LineUpdate(m, {Earning, item.number}, Sql(u"DEGER = %1", value - taken)));
    }
}

// The employee's days of leave in this month. They have lines of their own, so they must not be paid as working days,
// too.
double DaysOnLeave(const MonthWithCode& m, char wageKind, double hours) {
    return SumLineDays(m, {.wageKind = wageKind, .dailyHours = hours, .leaveOnly = true});
}

// Clears the leave lines when they hold more days than the employee was employed: they are older than the entry of his
// exit, and are written again from his leave records. Returns the days of leave that remain.
double ClearLeaveBeyondExit(const MonthWithCode& m, double earlier, double leave) {
    if (leave <= 0) return leave;
    const int employed = Employments::Of(m).DaysIn(m);
    if (employed >= m.Days() || RoundAmount(earlier + leave) <= employed) return leave;
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1",
                   Raw(m.OfLinesWhoseItem(u" AND D.TIP=1 AND D.SSK_GUN='I'"_s))));
    return 0;
}

void CalculateLines(const MonthWithCode& m, const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                    const TDataSet& Sirket, bool dayItemsOnly) {
    const QString order = u" ORDER BY TIP, SIRA_NO"_s;
    TXQuery items(nullptr);
    items.RecSQL(Sql(u"SELECT * FROM HESAPDET WHERE %1", m.OfItems()) + (dayItemsOnly ? DayItemsCondition : QString()) +
                 order);
    const double hours = GetDailyHours(Hesap, Sirket);
    const char wageKind = Letter(SicilAy, u"UCRET_NEVI", 'A');
    CreateMissingPuantajRows(m, m.code, hours, wageKind);
    if (!RunningProgramMay(ChangeKind::Change, m.year, m.month)) return;
    const double earlier = DaysOfEarlierParts(m);
    const double leave = ClearLeaveBeyondExit(m, earlier, DaysOnLeave(m, wageKind, hours));
    SubtractPaidDays(m, wageKind, hours, earlier + leave);

    std::set<ItemKey> settled;
    for (const TXQuery& line :
         Rows(Sql(u"SELECT TIP, SIRA_NO FROM PUANTAJ WHERE %1 AND %2", m.Condition(), PaidEarlierInMonthCondition(m))))
        settled.insert(ItemKey::OfRow(line));
    TXQuery lines(nullptr);
    lines.RecSQL(Sql(u"SELECT * FROM PUANTAJ WHERE %1", m.Condition()) + order);
    TXQuery update(nullptr);
    for (; !items.Eof(); items.Next()) {
        while (!lines.Eof() && ItemKey::OfRow(lines) < ItemKey::OfRow(items)) lines.Next();
        if (lines.Eof() || ItemKey::OfRow(lines) != ItemKey::OfRow(items)) continue;
        const bool isDueOnce = Count(items, u"TIP") < Exemption &&
                               !QLatin1StringView("NTG").contains(QLatin1Char(Letter(items, u"SSK_GUN")));
        if (isDueOnce && settled.contains(ItemKey::OfRow(items))) continue;
        CalculateLineAmount({lines, items, Sicil, SicilAy, Hesap, Sirket}, false, Count(Sirket, u"HESAPLANACAK"));
        update.Execute(Sql(u"Update Puantaj Set Tutar=%1, Deger=%2, neti=%3 Where %4%5", Amount(lines, u"TUTAR"),
                           Amount(lines, u"DEGER"), Amount(lines, u"NETI"), m.Condition(), Raw(OfItem(items))));
    }
    SettleWageRounding(m);
}

// Adds the severance items that the employee doesn't have yet. Without `missingOnly`, also calculates the existing
// amounts again, but allowances only if the employee has a fixed amount for them (SABITKYK). Others keep what a clerk
// typed in program 68. If a new amount is 0, the old one stays, too.
void CalculateSeveranceItems(const MonthWithCode& m, const TDataSet& Sicil, const TDataSet& SicilAy,
                             const TDataSet& Hesap, const TDataSet& Sirket, bool missingOnly) {
    TXQuery items(nullptr);
    if (!items.RecSQL(Sql(u"SELECT * FROM KIDEMDET WHERE ISYERI=%1 AND HESAPKODU=%2", m.company, m.code))) return;
    TXQuery fixedAmounts(nullptr);
    fixedAmounts.RecSQL(Sql(u"SELECT * FROM SABITKYK WHERE %1", m.ConditionOfEmployee()));
    TXQuery query(nullptr);
    for (; !items.Eof(); items.Next()) {
        const ItemKey item = ItemKey::OfRow(items);
        const QString ofItem = Sql(u" WHERE %1", m.ConditionOfEmployee()) + OfItem(items);
        const bool isStored = query.RecSQL(u"SELECT TUTAR FROM KIDEMPUA"_s + ofItem);
        const double before = isStored ? Amount(query, u"TUTAR") : 0;
        const auto isFixed = [&] { return HasRow(u"SELECT TUTAR FROM SABITKYK"_s + ofItem + u" AND TUTAR<>0"_s); };
        if (isStored && (missingOnly || (item.kind == Allowance && !isFixed()))) continue;
        query.Execute(u"DELETE FROM KIDEMPUA"_s + ofItem);

        const std::unique_ptr<TDataSet> line =
            MakeScratchLine(Text(Sirket, u"ISYERI"), Text(SicilAy, u"SICILNO"), item);
        CalculateLineAmountByCarpan({*line, items, Sicil, SicilAy, Hesap, Sirket}, fixedAmounts);
        double amount = Amount(*line, u"TUTAR");
        if (item.kind == Allowance) amount = ZeroIfNegative(amount);
        if (amount < 0) continue;
        query.Execute(Sql(u"Insert Into KIDEMPUA (ISYERI,SICILNO,TIP,SIRA_NO,TUTAR) Values (%1,%2,%3,%4,%5)", m.company,
                          m.employee, item.kind, item.number, amount == 0 ? before : amount));
    }
}

// Condition for items with one of these multiplier letters; empty when all items are meant.
QString OfMultipliers(QStringView letters) {
    return letters.isEmpty() ? QString() : Sql(u" AND D.CARPAN IN (%1)", QuotedLettersSql(letters));
}

void StoreChildrenCounts(const MonthWithCode& m, QStringView letters, const TDataSet& SicilAy, const TDataSet& Sirket) {
    for (const QChar children : ChildrenMultipliers) {
        if (!letters.isEmpty() && !letters.contains(children)) continue;
        TZSPCall call(nullptr);
        call.StoredProcName = u"COCUKDEGERKAYDET"_s;
        const QStringList arguments = {u'$' + Text(Sirket, u"ISYERI"), u'$' + Text(SicilAy, u"SICILNO"),
                                       u'#' + QString::number(m.year), u'#' + QString::number(m.month),
                                       u'$' + QString(children)};
        for (int i = 0; i < arguments.size(); ++i) call.SetParams(i, arguments[i]);
        call.Run();
    }
}

// Returns conditions for the empty payroll lines that must stay empty: those of items that were already paid in this
// month, and those of employees who aren't employed in it.
QStringList LinesToKeepEmpty(const MonthWithCode& m) {
    QStringList lines;
    for (const TXQuery& line :
         Rows(Sql(u"SELECT TIP, SIRA_NO FROM PUANTAJ WHERE %1 AND COALESCE(DEGER,0)=0 AND COALESCE(TUTAR,0)=0 AND (%2 "
                  "OR NOT %3)",
                  m.Condition(), PaidEarlierInMonthCondition(m), WorksIn(u"PUANTAJ"_s, m))))
        lines.append(OfItem(line));
    return lines;
}

// When an hourly wage becomes a daily or monthly one, converts the lines in the unit of the wage (U) from hours to
// days, or the other way round. At 7.5 hours a day, 225 hours become 30 days.
void ConvertDaysAndHours(const MonthWithCode& m, char before, char now, double hours) {
    if ((before == 'S') == (now == 'S') || hours == 0) return;
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=DEGER%1%2 WHERE %3", Raw(now == 'S' ? u"*"_s : u"/"_s), hours,
                   Raw(m.OfLinesWhoseItem(u" AND D.CARPAN='U'"_s))));
}

// Reads the lines that have a net. Lines that depend on the wage are left out, because a new wage ends their net.
std::map<ItemKey, LineAmounts> ReadLinesWithNet(const MonthWithCode& m, QStringView letters) {
    std::map<ItemKey, LineAmounts> lines;
    for (const TXQuery& line :
         Rows(u"SELECT TIP, SIRA_NO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE TIP<=2 AND NETI<>0 AND "_s +
              m.OfLinesWhoseItem(
                  Sql(u"%1 AND D.CARPAN NOT IN (%2)", Raw(OfMultipliers(letters)), QuotedLettersSql(WageMultipliers)))))
        lines[ItemKey::OfRow(line)] = LineAmounts::OfRow(line);
    return lines;
}

void CalculateAmounts(const MonthWithCode& m, QStringView letters, const TDataSet& Sirket, bool asInNewMonth) {
    const QString kinds = OfMultipliers(letters);
    // An employee whom no earlier part of the month has paid gets the items that are due once a month, however late his
    // wage was entered.
    const int isCalculated = !asInNewMonth && DaysOfEarlierParts(m) > 0 ? Count(Sirket, u"HESAPLANDI") : 0;
    TXQuery query(nullptr);
    const QString calculated =
        kinds + Sql(u" AND NOT (D.CARPAN IN (%1) AND %2)", QuotedLettersSql(TimeMultipliers), Raw(IsTypedCondition));
    query.Execute(
        Sql(u"UPDATE PUANTAJ SET neti=0,  tutar = "
            "%1tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,%2,%3,Deger,'H',%4,'H') WHERE %5",
            Raw(GetDboPrefix()), isCalculated, Count(Sirket, u"HESAPLANACAK"), AmountDecimals(),
            Raw(m.OfLinesWhoseItem(calculated))));
    query.Execute(u"UPDATE PUANTAJ SET NETI=TUTAR WHERE TIP<>4 AND "_s +
                  m.OfLinesWhoseItem(Sql(u"%1 AND %2", Raw(kinds), IsNetWithoutFormulaCondition())));
}

// Runs the formulas again, because they may use the wage or amounts that depend on it.
void CalculateFormulas(const MonthWithCode& m, const TDataSet& Sirket, const QStringList& settled, GrossedNets& nets) {
    TXQuery SicilAy(nullptr);
    for (const TXQuery& line : Rows(u"SELECT TIP, SIRA_NO, DEGER FROM PUANTAJ WHERE TIP<4 AND "_s +
                                    m.OfLinesWhoseItem(u" AND D.CARPAN='X'"_s) + u" ORDER BY TIP, SIRA_NO"_s)) {
        if (settled.contains(OfItem(line))) continue;
        if (!SicilAy.Found()) SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAYEKR WHERE %1", m.Condition()));
        nets.SetValue(SicilAy, Sirket, ItemKey::OfRow(line), Amount(line, u"DEGER"));
    }
}

void CalculateSeveranceAmounts(const MonthWithCode& m, QStringView letters) {
    TXQuery(nullptr).Execute(Sql(
        u"UPDATE KIDEMPUA SET TUTAR=%1KIDTUTARHESAPLA(ISYERI,SICILNO,%2,%3,0,TIP,SIRA_NO,%4) WHERE %5 AND EXISTS "
        "(SELECT D.TIP FROM KIDEMDET D, KIDEM K WHERE K.ISYERI=KIDEMPUA.ISYERI AND K.SICILNO=KIDEMPUA.SICILNO AND "
        "D.ISYERI=K.ISYERI AND D.HESAPKODU=K.KIDHESAPKODU AND D.TIP=KIDEMPUA.TIP AND D.SIRA_NO=KIDEMPUA.SIRA_NO%6)",
        Raw(GetDboPrefix()), m.year, m.month, AmountDecimals(), m.ConditionOfEmployee(), Raw(OfMultipliers(letters))));
}

}  // namespace

void CreateDayEarningLines(const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                           const TDataSet& Sirket, bool DayItemsOnly, int Yil, int Ay, bool RenewsSeverance) {
    const MonthWithCode m(SicilAy, Sirket, {Yil, Ay});
    ConnTransaction transaction;
    if (WorksIn(m))
        CalculateLines(m, Sicil, SicilAy, Hesap, Sirket, DayItemsOnly);
    else
        InsertEmptyLines(m, DayItemsOnly);
    CalculateSeveranceItems(m, Sicil, SicilAy, Hesap, Sirket, !RenewsSeverance);
    transaction.Commit();
}

void DeleteDayEarningLines(const TDataSet& SicilAy, const TDataSet& Sirket, const TDataSet& Hesap, bool DayItemsOnly) {
    const MonthWithCode m(SicilAy, Sirket);
    if (!RunningProgramMay(ChangeKind::Delete, m.year, m.month)) return;
    const QString ofItems =
        Sql(u" AND TIP = 1 AND SIRA_NO IN (SELECT SIRA_NO FROM HESAPDET WHERE HESAPKODU=%1 AND %2%3)",
            Text(Hesap, u"HESAPKODU"), m.CompanyMonth::Condition(), Raw(DayItemsCondition));
    TXQuery(nullptr).Execute(Sql(u"DELETE FROM PUANTAJ WHERE %1", m.Condition()) +
                             (DayItemsOnly ? ofItems : QString()));
}

void UpdateLinesByCarpan(QStringView Letters, const TDataSet& SicilAy, const TDataSet& Hesap, const TDataSet& Sirket,
                         char PreviousWageKind, bool AsInNewMonth, bool RenewsSeverance) {
    const MonthWithCode m(SicilAy, Sirket);
    // Return before anything is written, or the lines would have new values with old amounts.
    if (!RunningProgramMay(ChangeKind::Change, m.year, m.month)) return;
    if (Letters == u"Z")
        return TXQuery(nullptr).Execute(u"UPDATE PUANTAJ SET NETI=0 WHERE TIP=3 AND "_s +
                                        m.OfLinesWhoseItem(u" AND D.FYEDEK2>0"_s));
    ConnTransaction transaction;
    const QStringList settled = LinesToKeepEmpty(m);
    const std::map<ItemKey, LineAmounts> before = ReadLinesWithNet(m, Letters);
    StoreChildrenCounts(m, Letters, SicilAy, Sirket);
    ConvertDaysAndHours(m, PreviousWageKind, Letter(SicilAy, u"UCRET_NEVI", 'A'), GetDailyHours(Hesap, Sirket));
    CalculateAmounts(m, Letters, Sirket, AsInNewMonth);
    for (const QString& ofItem : settled)
        TXQuery(nullptr).Execute(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1", m.Condition()) + ofItem);
    if (Letters.isEmpty() || Letters.contains(u'U')) SettleWageRounding(m);
    GrossedNets nets(m);
    for (const auto& [item, amounts] : before)
        if (const auto definition = DefinitionOf(SicilAy, item))
            nets.Write(item, KeepNetIfUnchanged(*definition, amounts, ReadLine(m, item), LineChange::Value));
    if (Letters.contains(u'U')) CalculateFormulas(m, Sirket, settled, nets);
    nets.GrossUp(SicilAy);
    if (RenewsSeverance) CalculateSeveranceAmounts(m, Letters);
    transaction.Commit();
}
