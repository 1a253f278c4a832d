/*
 * Checks small payroll rules against results worked out by hand: counting days and Sundays,
 * converting and rounding wages, writing fixed-width fields, splitting an amount into banknotes
 * and creating missing payroll lines. The first three tests pass literal values to free functions.
 * The last two build a PayrollMonth and change its tables first, because the functions under test
 * take their notes, items and employment dates from there.
 */
#include <gtest/gtest.h>

#include "framework/foundation/messages.h"
#include "module/common/daily_hours.h"
#include "module/common/denominations.h"
#include "module/engine/days/employed_days.h"
#include "module/common/employee_identity.h"
#include "module/engine/lines/missing_lines.h"
#include "module/common/months.h"
#include "module/common/file_text.h"
#include "module/engine/incentives/incentive_service_year.h"
#include "module/engine/days/leave_days.h"
#include "module/common/payroll_numbers.h"
#include "module/common/wage_conversion.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

TEST(SmallRules, CountDaysAndMonths) {
    EXPECT_EQ(Days365Between(EncodeDate(2020, 1, 31), EncodeDate(2020, 3, 1)), 30);
    EXPECT_EQ(Days360Between(EncodeDate(2021, 1, 31), EncodeDate(2021, 2, 28)), 28);
    // An end one day before the start gives 0, not a negative number.
    EXPECT_EQ(Days360Between(EncodeDate(2021, 3, 15), EncodeDate(2021, 3, 14)), 0);
    // 1 April 2024 is a Monday, so its first Sunday is the 7th: seven days hold one Sunday, six
    // hold none.
    EXPECT_EQ(CountSundays(7, EncodeDate(2024, 4, 1)), 1);
    EXPECT_EQ(CountSundays(6, EncodeDate(2024, 4, 1)), 0);
    // 1 January 2023 is itself a Sunday. The 28 days from it hold the 1st, 8th, 15th and 22nd; the
    // 29th day is the fifth Sunday.
    EXPECT_EQ(CountSundays(28, EncodeDate(2023, 1, 1)), 4);
    EXPECT_EQ(CountSundays(29, EncodeDate(2023, 1, 1)), 5);
    const YearMonth before = ShiftYearMonth(1, 2024, -1);
    EXPECT_EQ(PeriodNumber(before.year, before.month), PeriodNumber(2023, 12));
    // 12 - 12 gives month 0, which must become December of the year before.
    EXPECT_EQ(ShiftYearMonth(12, 2023, -12).year, 2022);
    // The share is 9000 * 10 / 30 = 3000. It is below 5000, so it is the result.
    EXPECT_EQ(CeilShare(5000, 9000, 10, 30), 3000);
}

TEST(SmallRules, ConvertAndRoundWages) {
    EXPECT_EQ(ToMonthlyWage('S', 100, 180, 30), 18000);  // hours above 24 are those of a month
    // 24 is still a number of hours per day: 100 * 24 * 30 = 72000.
    EXPECT_EQ(ToMonthlyWage('S', 100, 24, 30), 72000);
    EXPECT_EQ(WageToMonthly('S', 100, 30, 180), 18000);
    // The two hourly conversions treat zero hours differently: this one returns 0, while
    // WageToHourly throws.
    EXPECT_EQ(ToHourlyWage('A', 30000, 0, 30), 0);
    EXPECT_THROW(WageToHourly('A', 30000, 30, 0), EMathError);
    EXPECT_EQ(ToDailyWage(u"X", 30000, 7.5, 30), 0);
    EXPECT_EQ(ToDailyWage(u"", 30000, 7.5, 30), 1000);
    // With no hours of its own (0), the second value decides. 225 is too much for a day and is
    // spread over 30 days: 225 / 30 = 7.5.
    EXPECT_EQ(GetDailyHours(0, 225), 7.5);
    struct Case {
        double amount, up, down;
    };
    // Both directions tolerate small fractions: 10.04 isn't raised yet but 10.042 is, and rounding
    // down still lifts 10.96 to 11. Negative amounts are rounded by their size, so up leads away
    // from zero.
    for (const Case& c : {Case{10.03, 10, 10},
                          {10.04, 10, 10},
                          {10.042, 11, 10},
                          {10.95, 11, 10},
                          {10.96, 11, 11},
                          {-10.05, -11, -10},
                          {0, 0, 0}}) {
        // The functions round their argument in place, so each direction needs a copy.
        double up = c.amount;
        double down = c.amount;
        RoundUpWhole(up);
        RoundDownWhole(down);
        EXPECT_EQ(up, c.up) << c.amount;
        EXPECT_EQ(down, c.down) << c.amount;
    }
}

TEST(SmallRules, WriteFixedWidthFields) {
    // The width counts only the places before the decimals: twelve digits, then the point and two
    // decimals.
    EXPECT_EQ(FormatBankAmount(12, true, 1234.5), u"000000001234.50");
    // Further decimals are cut off, not rounded: .567 is written as 56.
    EXPECT_EQ(FormatBankAmount(5, false, 1234.567), u"0123456");
    // The minus sign takes one of the six places and stands after the zeros.
    EXPECT_EQ(FormatBankAmount(6, false, -12.5), u"000-1250");
    EXPECT_EQ(FormatAmountZeroPadded(13, 2, u'.', 1234.5), u"0000000001234.50");
    // Zero leaves the field blank here instead of filling it with zeros.
    EXPECT_EQ(FormatAmountField(8, 2, false, 0), u"        ");
    EXPECT_EQ(PadRightBlanks(u"ABCDEF"_s, 3), u"ABC");
    EXPECT_EQ(GetExcelColumnName(27), u"AA");
    // Columns count from 1, so the last name of two letters is 26 * 26 + 26 = 702.
    EXPECT_EQ(GetExcelColumnName(702), u"ZZ");
    EXPECT_TRUE(IsValidTCKimlikNo(u"10000000146"));
    // The last digit is a checksum: the first ten add up to 1 + 1 + 4 = 6, so an ending of 7 is
    // refused.
    EXPECT_FALSE(IsValidTCKimlikNo(u"10000000147"));
}

TEST(SmallRules, AmountIsPaidInTheLargestBanknotes) {
    PayrollMonth month;
    SqlDriver& driver = month.Session.Database.Driver();
    driver.Execute(u"DELETE FROM KUPUR"_s);
    for (const double note : {200, 100, 50, 20, 10, 5, 1})
        driver.Execute(u"INSERT INTO KUPUR (DEGER) VALUES (?)"_s, std::vector<Variant>{note});
    std::array<int, 21> counts{};
    CountDenominations(counts, 1234);
    // In the order of the notes: 6 * 200 = 1200, and the remaining 34 is 20 + 10 + 4 * 1.
    EXPECT_EQ(std::vector<int>(counts.begin(), counts.begin() + 7), std::vector<int>({6, 0, 0, 1, 1, 0, 4}));
}

// The employee enters on Wednesday, 10 April 2024; 23 April is a holiday.
TEST(SmallRules, MissingLinesGetTheDaysOfEmployment) {
    PayrollMonth month(2024, 4);
    SqlDriver& driver = month.Session.Database.Driver();
    month.Set(u"SICIL"_s, u"GIRISTAR"_s, Variant::Date(EncodeDate(2024, 4, 10)));
    driver.Execute(u"DELETE FROM TBLGIRCIK"_s);
    month.Set(u"SIRKET"_s, u"LP_YEDEK1"_s, u"07"_s);
    // The holiday carries the same code, 07, that the company was just given.
    driver.Execute(u"INSERT INTO ZELVAR..TAKVIMTRA (KOD, TARIH, TATILTURU) VALUES ('07', '2024-04-23', 1)"_s);
    const EmployeeMonth his = CompanyMonth{{2024, 4}, u"01"_s}.Employee(u"1001"_s);
    const MonthDays days = CountEmployedDays(his);
    // 10 to 30 April are 21 days. The Sundays among them are the 14th, 21st and 28th.
    EXPECT_EQ(days.days, 21);
    EXPECT_EQ(days.sundays, 3);
    EXPECT_EQ(days.holidays, 1);

    month.SetItem(1, 2, u"SSK_GUN"_s, u"T"_s);
    month.SetItem(1, 3, u"SSK_GUN"_s, u"G"_s);
    const QString lines = u"SELECT SIRA_NO, DEGER FROM TBLPUANTAJ ORDER BY SIRA_NO"_s;
    const auto create = [&](char wageKind) {
        // Lines left from the previous call wouldn't be missing, so each call starts without any.
        driver.Execute(u"DELETE FROM TBLPUANTAJ"_s);
        CreateMissingPuantajRows(his, u"AYLIK"_s, 7.5, wageKind);
        return month.Session.Database.Rows(lines);
    };
    // Sundays and the holiday have items of their own here, so the first item gets the rest: 21 -
    // 3 - 1 = 17.
    EXPECT_EQ(create('A'), QStringList({u"1|17"_s, u"2|3"_s, u"3|1"_s}));
    // The first item pays days, whatever the wage kind.
    EXPECT_EQ(create('S').first(), u"1|17");
    month.SetItem(1, 1, u"CARPAN"_s, u"U"_s);
    // With this multiplier an hourly paid employee's value is in hours: 17 * 7.5 = 127.5.
    EXPECT_EQ(create('S').first(), u"1|127.5");
}
