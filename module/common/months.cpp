/*
 * Calculates with payroll months, reads them from rows and turns them into SQL conditions and
 * keys. The conditions build on each other: an employee's starts with company and number, then
 * adds year and month, and finally the part. Values enter the statement as arguments of Sql, while
 * table names are put in front of the columns as Raw text.
 */
#include "module/common/months.h"

#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"

namespace {

// An alias "S" becomes "S."; without a table the columns stand alone.
Raw Prefix(QStringView table) { return {table.isEmpty() ? QString() : table.toString() + u'.'}; }

}  // namespace

YearMonth YearMonth::Of(TDateTime date) {
    const DateParts parts = DecodeDate(date);
    return {parts.year, parts.month};
}

// Counting months from zero lets the year change by itself: January 2025 shifted by -1 gives 24301
// - 1 - 1 = 24299, which is year 2024 and 11 + 1 = December. The result must not lie before year
// 0, since integer division rounds towards zero.
YearMonth YearMonth::Shifted(int months) const {
    const int fromZero = Number() - 1 + months;
    return {fromZero / 12, fromZero % 12 + 1};
}

TDateTime YearMonth::FirstDay() const { return FirstDayOfMonth(year, month); }
TDateTime YearMonth::LastDay() const { return LastDayOfMonth(year, month); }
int YearMonth::Days() const { return DaysInMonth(year, month); }
bool YearMonth::Contains(TDateTime date) const { return IsInMonth(date, year, month); }
QString YearMonth::Caption() const { return GetMonthName(month) + u' ' + QString::number(year); }

CompanyMonth CompanyMonth::Current() { return Current(CurrentCompany()); }

CompanyMonth CompanyMonth::Current(const QString& company) {
    TXQuery row(nullptr);
    // Without a row there would be no year and month to read below, so an unknown company ends
    // here.
    if (!row.RecSQL(Sql(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM TBLSIRKET WHERE ISYERI = %1", company)))
        RaiseWarning(u"%1 işyerinin kaydı bulunamadı."_s.arg(company));
    return Current(row);
}

// The part isn't set and stays 0, unlike in OfRow, which takes it from AYICI.
CompanyMonth CompanyMonth::Current(const TDataSet& Sirket) {
    return {{Count(Sirket, u"SIMDIKIYIL"), Count(Sirket, u"SIMDIKIAY")}, Text(Sirket, u"ISYERI")};
}

CompanyMonth CompanyMonth::OfRow(const TDataSet& row) {
    return {{Count(row, u"YIL"), Count(row, u"AY")}, Text(row, u"ISYERI"), Count(row, u"AYICI")};
}

EmployeeMonth CompanyMonth::Employee(const QString& number) const { return {*this, number}; }

Raw CompanyMonth::Condition(QStringView table) const {
    return {Sql(u"%1 AND %2AYICI = %3", ConditionOfAllParts(table), Prefix(table), part)};
}

Raw CompanyMonth::ConditionOfAllParts(QStringView table) const {
    return {Sql(u"%1ISYERI = %2 AND %1YIL = %3 AND %1AY = %4", Prefix(table), company, year, month)};
}

std::vector<Variant> CompanyMonth::Key() const { return {company, year, month, part}; }

EmployeeMonth EmployeeMonth::OfRow(const TDataSet& row) { return {CompanyMonth::OfRow(row), Text(row, u"SICILNO")}; }

// Hides the method of CompanyMonth and isn't virtual. Called through a CompanyMonth reference or
// copy, the condition would cover all employees of the company; the same holds for
// ConditionOfAllParts and Key.
Raw EmployeeMonth::Condition(QStringView table) const {
    return {Sql(u"%1 AND %2AYICI = %3", ConditionOfAllParts(table), Prefix(table), part)};
}

Raw EmployeeMonth::ConditionOfAllParts(QStringView table) const {
    return {Sql(u"%1 AND %2YIL = %3 AND %2AY = %4", ConditionOfEmployee(table), Prefix(table), year, month)};
}

Raw EmployeeMonth::ConditionOfEmployee(QStringView table) const {
    return {Sql(u"%1ISYERI = %2 AND %1SICILNO = %3", Prefix(table), company, employee)};
}

// The employee stands second, so the values of CompanyMonth::Key can't simply be extended at the
// end.
std::vector<Variant> EmployeeMonth::Key() const { return {company, employee, year, month, part}; }

QString GetMonthName(int month) {
    // The month names need consecutive text numbers: January is 637, May 641 and December 648.
    constexpr int beforeJanuary = 636;
    return month >= 1 && month <= 12 ? GetIdText(beforeJanuary + month) : QString();
}

QString WorkingPeriod(const TDataSet& Sirket) {
    // KACAYICI counts the parts before the open one: with 1 in May 2025 the caption is "Dönem:
    // 5/2025, ay içi 2. dönem".
    const int closed = Count(Sirket, u"KACAYICI");
    return u"Dönem: %1/%2"_s.arg(Count(Sirket, u"SIMDIKIAY")).arg(Count(Sirket, u"SIMDIKIYIL")) +
           (closed > 0 ? u", ay içi %1. dönem"_s.arg(closed + 1) : QString());
}
