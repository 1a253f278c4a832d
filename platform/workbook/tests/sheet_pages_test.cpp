/*
 * Lays a sheet out on paper and inspects the texts and lines of single pages. Fill gives each cell
 * its own address as text, so the texts of a page tell which cells were printed and in what order.
 * Pages makes a new layout at each call, so a change to the sheet or its setup shows in the next
 * call; a test that needs an older layout must hold on to it.
 */
#include "platform/workbook/sheet_pages.h"

#include <gmock/gmock.h>

#include "tests/support/printers.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

struct SheetOnPaper : testing::Test {
    // Creates rows of 30 points and columns of 150. With the usual margins, an A4 page holds 24 such rows and 3 such
    // columns.
    void Fill(int rows, int columns) {
        for (int row = 0; row < rows; ++row) {
            // Sheet sizes are three quarters of a point: 40 makes 30 points, and 200 makes 150.
            sheet.SetSize(Axis::Rows, row, 40);
            for (int column = 0; column < columns; ++column) {
                sheet.SetValue({row, column}, ColumnLetters(column) + QString::number(row + 1));
                sheet.SetSize(Axis::Columns, column, 200);
            }
        }
    }
    SheetPages Pages() { return {book, {.title = u"Liste"_s}}; }
    QStringList Texts(int page) {
        QStringList texts;
        for (const PageText& text : Pages().PageAt(page).texts) texts += text.text;
        return texts;
    }

    Workbook book;
    Worksheet& sheet = book.AddSheet(u"Sayfa"_s);
};

}  // namespace

TEST_F(SheetOnPaper, GridLineStopsAtOverflowingText) {
    Fill(2, 2);
    sheet.SetValue({0, 0}, u"ÖRNEK GIDA VE İHTİYAÇ MADDELERİ SANAYİ"_s);
    sheet.SetValue({0, 1}, {});
    sheet.Setup.gridLines = true;
    std::vector<double> upright;
    for (const PageLine& line : Pages().PageAt(0).lines)
        if (line.line.dx() == 0) upright.push_back(line.line.dy());
    // The long text in A1 runs into the empty B1, so the middle line exists only in the second row
    // and is 30 long. The two outer lines span both rows.
    EXPECT_THAT(upright, ElementsAre(60, 30, 60));
}

TEST_F(SheetOnPaper, EveryPageRepeatsTitleRow) {
    Fill(50, 4);
    sheet.Setup.titles = u"A1:IV1"_s;
    // Four columns need two pages across. The title row takes one of the 24 places on later pages,
    // so the rows split into 1-24, 25-47 and 48-50.
    ASSERT_EQ(Pages().PageCount(), 6);
    QStringList all;
    for (int page = 0; page < 6; ++page) all += Texts(page);
    EXPECT_EQ(all.count(u"A1"_s), 3);
    // The 200 cells are printed once, and the 4 titles come twice more, on the second and third
    // page down.
    EXPECT_EQ(all.size() - 2 * 4, 200);
    EXPECT_EQ(all.removeDuplicates(), 2 * 4);
    EXPECT_THAT(Texts(1).first(4), ElementsAre(u"A1"_s, u"B1"_s, u"C1"_s, u"A25"_s));

    sheet.Setup.leftToRight = true;
    sheet.Setup.titles = u"$A$1:$IV$16384"_s;
    // Pages now go across before down, so page 3 holds column D from row 25 on. An area over the
    // whole sheet names title rows and title columns at once, yet only row 1 and column A are
    // repeated.
    EXPECT_THAT(Texts(3).first(4), ElementsAre(u"A1"_s, u"D1"_s, u"A25"_s, u"D25"_s));
}

TEST_F(SheetOnPaper, ListWithOwnHeadingGetsNoSecondHeading) {
    Fill(60, 1);
    sheet.Setup.titles = u"A1:IV1"_s;
    sheet.RowBreaks = {10, 20};
    sheet.SetValue({22, 0}, u"A1"_s);
    ASSERT_EQ(Pages().PageCount(), 4);
    EXPECT_THAT(Texts(1).first(2), ElementsAre(u"A1"_s, u"A11"_s));
    // Row 23 has the same text as the title row, so this page brings its own heading. It then
    // holds 24 full rows, 21 to 44.
    EXPECT_THAT(Texts(2).first(3), ElementsAre(u"A21"_s, u"A22"_s, u"A1"_s));
    EXPECT_THAT(Texts(3).first(2), ElementsAre(u"A1"_s, u"A45"_s)) << "it goes on under the heading";
}

// Column B, a long name, is too wide to be repeated on later pages. They must still repeat column A, so that each row's
// employee can be identified.
TEST_F(SheetOnPaper, OnlyFirstOfTooWideTitleColumnsIsRepeated) {
    Fill(1, 9);
    sheet.SetSize(Axis::Columns, 1, 400);
    sheet.Setup.titles = u"A1:B16384"_s;
    ASSERT_GE(Pages().PageCount(), 2);
    EXPECT_THAT(Texts(1).first(2), ElementsAre(u"A1"_s, Not(u"B1"_s)));

    sheet.SetSize(Axis::Columns, 1, 200);
    sheet.Setup.fitsToPages = true;
    sheet.Setup.pagesWide = 4;
    sheet.Setup.pagesTall = 0;
    EXPECT_THAT(Texts(1).first(2), ElementsAre(u"A1"_s, u"B1"_s));
}

TEST_F(SheetOnPaper, FittingToPageWidthKeepsReportPageBreaks) {
    Fill(10, 8);
    sheet.Setup = {.fitsToPages = true, .pagesWide = 1, .pagesTall = 30'000};
    // Only the break at 4 separates rows. Those at the very start and end must not add blank
    // pages.
    sheet.RowBreaks = {0, 4, 10};
    sheet.SetHidden(Axis::Rows, 5, true);
    ASSERT_EQ(Pages().PageCount(), 2);
    EXPECT_EQ(Texts(0).back(), u"H4");
    EXPECT_THAT(Texts(1), Not(Contains(u"A6"_s)));
    for (const PageText& text : Pages().PageAt(1).texts) EXPECT_LE(text.place.right(), A4Portrait.width() - 36);
}

TEST_F(SheetOnPaper, HeaderTextsNeverOverlap) {
    Fill(30, 1);
    book.AddSheet(u"Sayfa"_s);  // an empty sheet has no page
    sheet.Setup.header =
        u"&L"_s + QString(60, u'W') + u"\r\n2\r\n3\r\n4\r\n5&CA && B &F&R&A&\"Courier New\"&14&B\r\n"_s;
    sheet.Setup.footer = u"&R&P/&N"_s;
    const Page page = Pages().PageAt(1);
    EXPECT_THAT(Texts(1), testing::IsSupersetOf({u"A & B Liste"_s, u"Sayfa1"_s, u"2/2"_s}));
    // The size code follows the sheet name in the header, but still applies to it.
    EXPECT_EQ(std::ranges::find(page.texts, u"Sayfa1"_s, &PageText::text)->font.size, 14);
    // Each place is shrunk by 0.1, so texts that merely touch don't count as overlapping.
    for (const PageText& one : page.texts)
        for (const PageText& other : page.texts)
            EXPECT_TRUE(&one == &other || !one.place.adjusted(0.1, 0.1, -0.1, -0.1).intersects(other.place))
                << one.text.toStdString();
}

TEST_F(SheetOnPaper, TooWideLinePrinterPageShrinksAsWhole) {
    sheet.Format(WholeSheet,
                 [](CellStyle& style) { style.font = {.name = u"Courier New"_s, .charSet = CellFont::OemCharSet}; });
    // With the OEM character set, these letters stand for box-drawing characters: Ú is the corner
    // ┌ and Ä the line ─.
    sheet.SetValue({0, 0}, u'Ú' + QString(130, u'Ä') + u'¿');
    sheet.SetValue({1, 0}, u"³ €AL˜\u009EAN ŞİRKET ³"_s);
    sheet.SetSize(Axis::Columns, 0, 1500);
    const Page page = Pages().PageAt(0);
    EXPECT_THAT(Texts(0), ElementsAre(u'┌' + QString(130, u'─') + u'┐', u"│ ÇALİŞAN ŞİRKET │"_s));
    EXPECT_LE(TextWidth(page.texts[0].text, page.texts[0].font), page.texts[0].place.width());
    // The rows must meet without a gap, or the upright lines of the box would break.
    EXPECT_DOUBLE_EQ(page.texts[0].place.bottom(), page.texts[1].place.top());
}

TEST_F(SheetOnPaper, RemovedSheetPrintsBlankPage) {
    Fill(1, 1);
    // Taken before the sheet is removed, so this layout outlives what it was made from and must
    // cope with that.
    const SheetPages pages = Pages();
    book.Clear();
    EXPECT_TRUE(pages.PageAt(0).texts.empty());
}
