/*
 * Helpers for payroll dates and texts: they count a company's public holidays, step through
 * months, name months and spreadsheet columns, pad and compare text, and fill up the cost
 * distribution rows. They share no state. Those that read the database open a query of their own,
 * except AddCostDistributionRows, which works on the caller's.
 */
#include "module/engine/calendar.h"

#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/parameter_row.h"
#include "module/engine/payroll_numbers.h"
#include "module/engine/payroll_settings.h"

int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last) {
    TXQuery query(nullptr);
    if (first > last || !query.RecSQL(u"SELECT LP_YEDEK1 FROM SIRKET WHERE ISYERI="_s + QuotedSQLStr(Isyeri))) return 0;
    const auto calendar = ParseInt(query.Field(0)->AsString());
    if (!calendar) return 0;
    // The calendar's number has been copied out by now, since this statement reuses the query that
    // delivered it.
    if (!query.RecSQL(u"SELECT TARIH FROM TAKVIMTRA WHERE KOD = %1 AND TARIH BETWEEN %2 AND %3 AND TATILTURU <> 3"_s
                          .arg(*calendar)
                          .arg(QuotedSQLStr(DateToDBStr(first)), QuotedSQLStr(DateToDBStr(last)))))
        return 0;
    // Which number a database gives to Sunday depends on its settings.
    int days = 0;
    for (; !query.Eof(); query.Next()) days += DayOfWeek(query.Field(0)->AsDateTime()) != 1;
    return days;
}

int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year) {
    return CountPublicHolidays(Isyeri, FirstDayOfMonth(year, month), LastDayOfMonth(year, month));
}

YearMonth ShiftYearMonth(int month, int year, int delta) {
    // One wrap is enough for up to twelve months: month 2 of 2024 with delta -3 gives -1, hence
    // month 11 of 2023.
    const int shifted = month + delta;
    if (shifted <= 0) return {shifted + 12, year - 1};
    if (shifted > 12) return {shifted - 12, year + 1};
    return {shifted, year};
}

QString GetMonthName(int month) {
    constexpr int beforeJanuary = 636;
    return month >= 1 && month <= 12 ? GetIdText(beforeJanuary + month) : QString();
}

QString GetExcelColumnName(int column) {
    if (column < 1) return {};
    const auto letter = [](int n) { return QString(QChar(u'A' + n)); };
    // Subtracting 1 first keeps Z in its own round: 52 gives 51 / 26 = 1 and 51 % 26 = 25, so
    // "AZ". Two letters reach no further than 702.
    const int first = (column - 1) / 26;
    return (first > 0 ? letter(first - 1) : QString()) + letter((column - 1) % 26);
}

QString PadRightOrCut(const QString& text, int width, QChar fill) {
    return width <= 0 ? QString() : text.leftJustified(width, fill, true);
}

LeavePeriod IsLeavePeriodReached(const QString& Isyeri) {
    TXQuery query(nullptr);
    if (!query.RecSQL(TXQuery::SQLWithNoLock(
            u"SELECT IZINAY, IZINYIL, SIMDIKIAY, SIMDIKIYIL FROM TBLSIRKET WHERE ISYERI = "_s + QuotedSQLStr(Isyeri))))
        return {};
    // The values follow the order of the struct's fields: year before month in the first pair,
    // month before year in the second.
    LeavePeriod period{Count(query, u"IZINYIL"), Count(query, u"IZINAY"), Count(query, u"SIMDIKIAY"),
                       Count(query, u"SIMDIKIYIL")};
    period.reached = PeriodNumber(period.SimdikiYil, period.SimdikiAy) >= PeriodNumber(period.IzinYil, period.IzinAy);
    return period;
}

int CompareTextForDb(const QString& a, const QString& b) {
    // Case counts only outside SQL Server.
    return IsSqlServer() ? CompareTurkishIgnoringCase(a.trimmed(), b.trimmed())
                         : CompareTurkish(a.trimmed(), b.trimmed());
}

QString GetCostDistributionSQL() {
    return u"SELECT * FROM MASRAF_DAGIT WHERE ISYERI = "_s + QuotedSQLStr(CurrentCompany());
}

void AddCostDistributionRows(TXQuery& query) {
    constexpr int kind = 5;
    constexpr int count = 37;
    for (int i = 1; i <= count; ++i) {
        // Rows that exist keep their shares, so a repeated call only fills gaps.
        if (query.FindKey({CurrentCompany(), QString::number(kind), QString::number(i)})) continue;
        query.Insert();
        query.FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
        query.FieldByName(u"TIP")->SetAsInteger(kind);
        query.FieldByName(u"SIRA_NO")->SetAsInteger(i);
        query.FieldByName(u"MASRAFDAGIT")->SetAsFloat(0);
        query.Post();
    }
}
