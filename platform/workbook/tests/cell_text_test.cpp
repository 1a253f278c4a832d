/*
 * Checks both directions between cell values and text: format codes turn numbers into shown text,
 * and typed text turns into a number, a date, a formula result or plain text. The expected texts
 * rely on the process-wide format, with a decimal comma and thousands points, which one check
 * swaps for a short scope.
 */
#include "platform/workbook/cell_text.h"

#include <gtest/gtest.h>

#include <QScopedValueRollback>

#include "platform/runtime/date_time.h"
#include "platform/workbook/number_format.h"
#include "platform/workbook/workbook.h"
#include "tests/support/printers.h"

TEST(CellText, FormatCodeDecidesHowNumberIsShown) {
    // Halves round away from zero, so -1234.5 gives -1.235, and a number that rounds to zero loses
    // its sign. A comma after the last digit place divides by a thousand: 1234567 gives 1.235. The
    // code with a condition isn't applied and leaves the general form 12,25.
    const std::tuple<const char*, double, const char*> cases[] = {
        {"", 1234.5, "1234,5"},
        {"General", -0.25, "-0,25"},
        {"#,###,0.00", 1234567.005, "1.234.567,01"},
        {"#,###,0.00", 0.5, "0,50"},
        {"#,###,0", -1234.5, "-1.235"},
        {"#,##0.00", -0.001, "0,00"},
        {"#,##0.##", 1200.5, "1.200,5"},
        {"00000", 42, "00042"},
        {"0.0%", 0.1575, "15,8%"},
        {"#,##0,", 1234567, "1.235"},
        {"#,##0.00 \"TL; net\"", 5, "5,00 TL; net"},
        {"[$₺-41F]#,##0\\.", 5000, "₺5.000."},
        {"#,##0_);[Red](#,##0);\"-\"", -1500, "(1.500)"},
        {"#,##0_);[Red](#,##0);\"-\"", 0, "-"},
        {"0;-0;", 0, ""},
        {"dd/mm/yyyy hh:mm", EncodeDate(2024, 3, 1) + 0.5, "01.03.2024 12:00"},
        {"dd.mm.yyyy", 1e300, "1E300"},
        {"0.00E+00", 1234.5, "1234,5"},
        {"[>100]0;0.0", 12.25, "12,25"},
        {"0\"", 3, "3"},
        {"0\\", 3, "3"},
    };
    for (const auto& [code, number, text] : cases)
        EXPECT_EQ(NumberFormat(QString::fromUtf8(code)).Write(number), QString::fromUtf8(text)) << code;
    EXPECT_EQ(NumberFormat(u"0;[Red]0"_s).ColorOf(-1), clRed);

    // Puts the old format back when the test ends, because other tests expect the decimal comma.
    const QScopedValueRollback english(MutableProcessFormat(), {.decimalSeparator = u'.', .thousandSeparator = u','});
    EXPECT_EQ(NumberFormat(u"#,###,0.00"_s).Write(1234.5), u"1,234.50"_s);
}

TEST(CellText, TypedDigitsStayTextWhenNumberWouldLoseSome) {
    Workbook book;
    Worksheet& sheet = book.AddSheet(u"Sayfa"_s);
    const std::pair<QString, CellValue> cases[] = {
        {u"1.234,50"_s, 1234.5},
        {u" -0,5 "_s, -0.5},
        {u"29.02.2024"_s, EncodeDate(2024, 2, 29)},
        {u"=1,5*2"_s, 3.0},
        {u"1.5"_s, u"1.5"_s},
        {u"1,234.5"_s, u"1,234.5"_s},
        {u"00123"_s, u"00123"_s},
        {u"2024E5"_s, u"2024E5"_s},
        {u"+905321234567"_s, u"+905321234567"_s},
        {u"1234567890123456789"_s, u"1234567890123456789"_s},
        {u"'1001"_s, u"1001"_s},
        {u"'=A1"_s, u"=A1"_s},
        {u"30.02.2024"_s, u"30.02.2024"_s},
    };
    int row = 0;
    for (const auto& [typed, value] : cases) {
        EnterText(sheet, {row, 0}, typed);
        EXPECT_TRUE(sheet.Value({row, 0}) == value) << typed.toStdString();
        // The text offered for editing must give the same value when it is entered again, even for
        // text that needed an apostrophe.
        EnterText(sheet, {row, 1}, EntryText(sheet, {row, 0}));
        EXPECT_TRUE(sheet.Value({row++, 1}) == value) << typed.toStdString() << " typed again";
    }
    EXPECT_EQ(ShownText(sheet.Value({2, 0}), sheet.Style({2, 0})), u"29.02.2024"_s);
}
