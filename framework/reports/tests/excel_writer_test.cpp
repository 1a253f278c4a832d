/*
 * Checks what the Excel writer leaves in a file, by saving and reading it back, and how it reports
 * failures. The writer counts rows and columns from 1, but the sheet that is read back counts from
 * 0, so row 10 appears as 9. A failed save gives false, while unusable input raises an error.
 */
#include "framework/reports/excel_writer.h"

#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "platform/services/whole_file.h"
#include "platform/workbook/cell_text.h"
#include "tests/support/company_session.h"
#include "tests/support/user.h"

namespace {

struct ExcelWriter : testing::Test {
    QString Path(const QString& name) const { return folder.filePath(name); }

    CompanySession<> company;
    QTemporaryDir folder;
    Answers answers;
    TExcelWriter writer{false};
};

}  // namespace

TEST_F(ExcelWriter, SavedCellsKeepTypeAndFormatFromEvent) {
    int events = 0;
    writer.OnWritingToCell = [&](int row, int, ExcelRange& cell) {
        ++events;
        cell.SetFont({.bold = row == 1});
        cell.SetHorizontalAlignment(xlCenter);
    };
    writer.SetColumnDataType(u"B"_s, u"#.##0,00"_s);
    // Row 0 doesn't exist: the call is ignored and raises no event, which leaves three events for
    // four writes.
    writer.WriteToCell(0, 5, u"yok"_s);
    // The equals sign must not make a formula of this; the cell keeps the text with its zeros.
    writer.WriteToCell(1, 1, u"=00123"_s);
    writer.WriteToCellAsNumber(1, 2, u"1234,5"_s);
    writer.WriteToCellAsDate(1, 3, u"31.01.2023"_s);
    EXPECT_EQ(events, 3);
    EXPECT_THROW(writer.WriteToCellAsNumber(2, 2, u"on"_s), EConvertError);
    EXPECT_THROW(writer.DrawBorder(u"1A"_s), ESpreadSheetError);
    writer.SetFormulaR1C1(u"D1"_s, u"D2"_s, u"=B1*2"_s);
    writer.DrawBorder(u"A1"_s, u"E1"_s);
    writer.SetRowsHeight(12);
    writer.SetRowHeight(1, 30);
    // From here on the checks look at the copy in row 10. The formula moves along and becomes
    // =B10*2, which gives 2469 from 1234.5.
    writer.CopyRowsFromTo(1, 2, 10);
    // Grouping rows 10 and 11 and showing level 1 hides them, but their cells stay readable.
    writer.Group(u"A10"_s, u"A11"_s, true);
    writer.SetShowLevel(1);
    writer.AddNewSheet({});

    answers.Box(TControl::mrOk);
    ASSERT_TRUE(writer.SaveAs(Path(u"banka.xls"_s)));
    EXPECT_TRUE(answers.Shown.value(0).endsWith(u"banka.xlsx"));
    // The file is opened under SavedPath, because the writer changed the ending from .xls to
    // .xlsx.
    const auto read = TExcelWriter::OpenByPath(false, writer.SavedPath());
    const Worksheet& sheet = read->Sheet();
    QStringList shown;
    for (const SheetCell& cell : sheet.CellsOfRow(9)) shown += ShownText(sheet.ValueOf(cell), sheet.StyleOf(cell));
    EXPECT_THAT(shown, testing::ElementsAre(u"=00123"_s, u"1.234,50"_s, u"31.01.2023"_s, u"2469"_s, u""_s));
    EXPECT_EQ(sheet.Find({9, 3})->Formula()->Text(Notation::Standard), u"=B10*2");
    EXPECT_TRUE(sheet.Style({9, 0}).font.bold && sheet.Style({9, 4}).HasBorder() && sheet.Line(Axis::Rows, 9).hidden);
    EXPECT_EQ(sheet.Style({9, 0}).horizontal, HorizontalAlignment::Center);
    // Heights are set in points and read in pixels, with 4 pixels to 3 points: 30 becomes 40, and
    // 12 becomes 16.
    EXPECT_EQ(sheet.SizeOf(Axis::Rows, 9), 40);
    EXPECT_EQ(sheet.SizeOf(Axis::Rows, 1), 16);
    EXPECT_EQ(read->SheetsCount(), 4);
    EXPECT_EQ(sheet.Book().Sheet(3).Name(), u"Sheet4");
}

TEST_F(ExcelWriter, SaveAsWritesTextAndReturnsFalseOnFailure) {
    writer.WriteToCell(1, 1, u"Ş"_s);
    writer.WriteToCellAsNumber(1, 3, u"5"_s);
    writer.SaveFormat = xlTextWindows;
    ASSERT_TRUE(writer.SaveAs(Path(u"a.txt"_s)));
    // Ş is the single byte DE in the Turkish Windows code page. Column 2 is empty but keeps its
    // place, hence two tabs.
    EXPECT_EQ(ReadWholeFile(Path(u"a.txt"_s)), "\xDE\t\t5\r\n");
    // The folder "yok" doesn't exist, so writing fails without raising an error.
    EXPECT_FALSE(writer.SaveAs(Path(u"yok/a.txt"_s)));
    writer.ExitApplication();
    EXPECT_FALSE(writer.SaveAs(Path(u"b.txt"_s)));
    EXPECT_THROW(TExcelWriter::OpenByKeyName(false, u"a"_s, u"yok.dll"_s)->WriteToCell(1, 1, {}), ESpreadSheetError);
}
