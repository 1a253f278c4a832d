/*
 * Parses, calculates and rewrites formulas in a real workbook of two sheets. The fixture fills a
 * few cells from which many of the expected results derive, and Result puts the formula under test
 * into J10, away from those cells, and reads its value back as text. Other tests place formulas
 * themselves, then change, insert or delete cells around them and check that results and
 * references follow. Formulas are parsed against the workbook, so a sheet must have its name
 * before a formula mentions it.
 */
#include <gtest/gtest.h>

#include <random>

#include "platform/workbook/workbook.h"
#include "tests/support/printers.h"

namespace {

struct Formulas : testing::Test {
    Formulas() {
        other.SetName(u"Ocak Ayı"_s);
        sheet.SetValue({0, 0}, 100.5);
        sheet.SetValue({1, 0}, 200.25);
        sheet.SetValue({2, 0}, u"Işık"_s);
        // This is text that looks like a number. An operator converts it, so B1*2 is 25, but SUM
        // and COUNT skip it in a range: SUM(A1:B3,1) is 100,5 + 200,25 + 1 = 301,75.
        sheet.SetValue({0, 1}, u"12,5"_s);
        other.SetValue({0, 0}, 7.0);
    }
    void Set(CellPosition at, const QString& text, Notation notation = Notation::Standard) {
        sheet.SetFormula(at, CellFormula::Parse(text, notation, book));
    }
    QString Result(const QString& text, Notation notation = Notation::Standard) {
        Set({9, 9}, text, notation);
        return Value({9, 9});
    }
    QString Value(CellPosition at) { return sheet.Value(at).AsText(); }
    QString Text(CellPosition at) { return sheet.Find(at)->Formula()->Text(Notation::Standard); }

    // Must stay above the two sheets, which are references into it and are initialized from it.
    Workbook book;
    Worksheet& sheet = book.AddSheet(u"Sayfa"_s);
    Worksheet& other = book.AddSheet(u"Sayfa"_s);
};

}  // namespace

TEST_F(Formulas, OperatorsAndFunctionsAreCalculated) {
    // A sign binds tighter than a power, so -2^2 is 4. An empty cell equals both 0 and an empty
    // text. INT(4.35*100) must be 435 although the binary product lies just below it; with -2, 2
    // and 2 joined on, the text is 435-222.
    const std::pair<const char*, const char*> cases[] = {
        {"=1+2*3^2", "19"},
        {"(1+2)*3", "9"},
        {"10-2-3", "5"},
        {"-2^2", "4"},
        {"2*--3", "6"},
        {"A1*15%", "15,075"},
        {"1.5e2", "150"},
        {"a1 + $A$2", "300,75"},
        {"B1*2", "25"},
        {"C5", "0"},
        {"'Ocak Ayı'!A1+Sayfa1!A1", "107,5"},
        {"SUM(A1:B3,1)", "301,75"},
        {"SUM(A:A)", "300,75"},
        {"SUM(A3:A1)", "300,75"},
        {"AVERAGE(A1:A9)", "150,375"},
        {"MIN(A1:A3)&\"/\"&MAX(A1:A3,-1)", "100,5/200,25"},
        {"COUNT(A1:B9)&COUNTA(A1:B9)", "24"},
        {"ROUND(1.005,2)", "1,01"},
        {"ROUND(-2.5,0)", "-3"},
        {"ROUND(1250,-2)", "1300"},
        {"INT(4.35*100)&INT(-1.5)&ABS(-2)&MOD(-7,3)", "435-222"},
        {"0.1+0.2=0.3", "DOĞRU"},
        {"0.1+0.2-0.3", "0"},
        {"A3=\"IŞIK\"", "DOĞRU"},
        {"\"Çay\"<\"Dem\"", "DOĞRU"},
        {"AND(C5=0,C5=\"\",A3>A1,NOT(FALSE))", "DOĞRU"},
        {"OR(A1>=A2,A1<>A1)", "YANLIŞ"},
        {"IF(C5=0,\"yok\",1/C5)", "yok"},
        {"IF(0,1)", "YANLIŞ"},
        {"IFERROR(1/0,\"a\"\"b\")", "a\"b"},
        {"CONCATENATE(LEFT(A3,2),RIGHT(A3),LEFT(A3,99))", "IşkIşık"},
        {"1/0", "#SAYI/0!"},
        {"AVERAGE(C1:C5)", "#SAYI/0!"},
        {"SUM(1,1/0)", "#SAYI/0!"},
        {"A3+1", "#DEĞER!"},
        {"A1:A2+1", "#DEĞER!"},
        {"10^400", "#SAYI!"},
    };
    for (const auto& [formula, result] : cases)
        EXPECT_EQ(Result(QString::fromUtf8(formula)), QString::fromUtf8(result)) << formula;
}

TEST_F(Formulas, StandardAndLocalNotationAreReadAndWritten) {
    EXPECT_EQ(Result(u"=yuvarla(a1*0,15; 1)"_s), u"15,1"_s);
    EXPECT_EQ(Text({9, 9}), u"=ROUND(A1*0.15,1)"_s);
    EXPECT_EQ(sheet.Find({9, 9})->Formula()->Text(Notation::Local), u"=YUVARLA(A1*0,15;1)"_s);
    EXPECT_EQ(Result(u"MAX(A1,0.5)"_s, Notation::Local), u"100,5"_s);
    EXPECT_EQ(Result(u"MAX(1,5)"_s, Notation::Standard), u"5"_s);
    // Between digits, the local notation takes a comma as the decimal sign, so this has one
    // argument, 1,5. The standard notation sees two arguments and gives 5.
    EXPECT_EQ(Result(u"MAX(1,5)"_s, Notation::Local), u"1,5"_s);
    for (const QString& text :
         {u"=-(A1+$B2)%*'Ocak Ayı'!A$1:$C$3"_s, u"=IF(TRUE,\"a\"\"\",#REF!)"_s, u"=SUM($A:B)"_s}) {
        Set({9, 9}, text);
        EXPECT_EQ(Text({9, 9}), text);
    }
}

TEST_F(Formulas, InvalidFormulaIsRefused) {
    for (const char* text :
         {"",     "=",  "1+", "(1",   "1)",   "()",       "(1,2;3)",      "SUM()",  "SUM(A1",  "ROUND(1)", "YOK(1)",
          "Ayşe", "A0", "A",  "A1:B", "XFE1", "A1048577", "A99999999999", "\"açık", "Mart!A1", "1 2",      "#YOK!"})
        EXPECT_THROW(Result(QString::fromUtf8(text)), EInvalidFormula) << text;
    // Nesting depth is limited, but length isn't: the long rows of signs and additions below must
    // still be calculated.
    EXPECT_THROW(Result(QString(4000, u'(') + u'1' + QString(4000, u')')), EInvalidFormula);
    EXPECT_EQ(Result(QString(8000, u'-') + u'1'), u"1"_s);
    EXPECT_EQ(Result(u"1+"_s.repeated(4000) + u'1'), u"4001"_s);
}

TEST_F(Formulas, ResultChangesWithCellsItReads) {
    Set({3, 0}, u"SUM(A1:A3)"_s);
    other.SetFormula({0, 1}, CellFormula::Parse(u"Sayfa1!A4*A1+Sayfa1!H20", Notation::Standard, book));
    const auto result = [&] { return other.Value({0, 1}).AsText(); };
    // A4 is 300,75 and A1 without a sheet name is the 7 on the formula's own sheet, which makes
    // 2105,25. The empty H20 adds 0.
    EXPECT_EQ(result(), u"2105,25"_s);
    sheet.SetValue({2, 0}, -0.75);
    EXPECT_EQ(result(), u"2100"_s);
    sheet.SetValue({19, 7}, 1.0);
    EXPECT_EQ(result(), u"2101"_s) << "a cell that did not exist";
    Set({3, 0}, u"A1"_s);
    EXPECT_EQ(result(), u"704,5"_s);
    sheet.ClearValues({{0, 0}, {1, 0}});
    EXPECT_EQ(result(), u"1"_s);
}

TEST_F(Formulas, CyclicFormulaIsErrorUntilCycleIsBroken) {
    Set({0, 2}, u"C2+1"_s);
    Set({1, 2}, u"IFERROR(SUM(C1:C3),0)"_s);
    Set({0, 3}, u"COUNT(C1:C2)"_s);
    // IFERROR must not hide the cycle, and D1 shows the error too although it only reads the cycle
    // from outside. It is asked first, so the cycle is entered from there.
    for (const CellPosition at : {CellPosition{0, 3}, {0, 2}, {1, 2}}) EXPECT_EQ(Value(at), u"#DÖNGÜ!"_s);
    sheet.SetValue({1, 2}, 4.0);
    // C1 is now 4 + 1 = 5 and D1 counts 2 numbers; the two texts are joined, not added.
    EXPECT_EQ(Value({0, 2}) + Value({0, 3}), u"52"_s);
}

TEST_F(Formulas, SumOfManyWagesIsExact) {
    constexpr int rows = 100'000;
    for (int row = 0; row < rows; ++row) {
        sheet.SetValue({row, 4}, 17002.12);
        Set({row, 5}, row == 0 ? u"1"_s : u"F%1+1"_s.arg(row));
    }
    EXPECT_EQ(Value({rows - 1, 5}), u"100000"_s) << "each waits for the one above it";
    // 17002,12 has no exact binary form, so plain repeated addition could drift away from 100000 *
    // 17002,12.
    EXPECT_EQ(Result(u"SUM(E:E)"_s), u"1700212000"_s);
}

TEST_F(Formulas, TooLongTextIsError) {
    // Each cell doubles the text above it. From the 4 letters in A3, 57 doublings would need 4 *
    // 2^57 characters, so the length must be refused before the text is built.
    for (int row = 3; row < 60; ++row) Set({row, 0}, u"A%1&A%1"_s.arg(row));
    EXPECT_EQ(Value({59, 0}), u"#DEĞER!"_s);
}

TEST_F(Formulas, InsertedAndDeletedLinesMoveReferences) {
    Set({4, 2}, u"SUM(A1:A2)+$A$2+SUM(A:A)+'Ocak Ayı'!A1"_s);
    const QString result = Value({4, 2});
    sheet.Insert(Axis::Rows, 1, 2);
    sheet.Insert(Axis::Columns, 0, 1);
    other.Insert(Axis::Rows, 0, 1);
    other.SetName(u"Şubat"_s);
    EXPECT_EQ(Text({6, 3}), u"=SUM(B1:B4)+$B$4+SUM(B:B)+Şubat!A2"_s);
    EXPECT_EQ(Value({6, 3}), result);

    sheet.Delete(Axis::Rows, 0, 1);
    EXPECT_EQ(Text({5, 3}), u"=SUM(B1:B3)+$B$3+SUM(B:B)+Şubat!A2"_s);
    // The row with 100,5 is gone, so the sum, the single cell and the whole column each give
    // 200,25, and the other sheet adds 7.
    EXPECT_EQ(Value({5, 3}), u"607,75"_s);
    sheet.Delete(Axis::Rows, 2, 2);
    // A range shrinks as long as one of its lines is left, but a reference to a single deleted
    // cell is lost.
    EXPECT_EQ(Text({3, 3}), u"=SUM(B1:B2)+#REF!+SUM(B:B)+Şubat!A2"_s);
    sheet.Delete(Axis::Columns, 1, 1);
    EXPECT_EQ(Text({3, 2}), u"=SUM(#REF!)+#REF!+SUM(#REF!)+Şubat!A2"_s);
    EXPECT_EQ(Value({3, 2}), u"#BAŞV!"_s);
    EXPECT_EQ(sheet.Count(Axis::Rows), 4);

    sheet.Create({LineLimit(Axis::Rows) - 1, 0});
    EXPECT_THROW(sheet.Insert(Axis::Rows, 0, 1), ESpreadSheetError) << "the last row would be lost";
}

TEST_F(Formulas, FormulaWrittenAsTextKeepsItsResult) {
    const QStringList pieces =
        u"A1 $B$1 A1:B3 J10 A:A Sayfa1! 'Ocak_Ayı'! 1 2.5 1e308 0 \"x\" \" ( ) ) , ; + - * / ^ & % < = SUM( IF( ROUND( "
        u"MOD( "
        "LEFT( TRUE #REF! : $"_s.split(u' ');
    // The fixed seed makes every run try the same texts, so a failure can be repeated. J10 is
    // among the pieces, so formulas that read their own cell can come up too.
    std::mt19937 random(1);
    int parsed = 0;
    for (int i = 0; i < 30'000; ++i) {
        QString text;
        for (int count = 1 + int(random() % 8); count > 0; --count) text += pieces[random() % pieces.size()];
        QString result;
        try {
            result = Result(text);
        } catch (const EInvalidFormula&) {
            continue;
        }
        ++parsed;
        // Each round rewrites the formula that the round before left in J10, so the standard text
        // is made from a formula that was read in local notation.
        for (const Notation notation : {Notation::Local, Notation::Standard})
            ASSERT_EQ(Result(sheet.Find({9, 9})->Formula()->Text(notation), notation), result) << text.toStdString();
    }
    // Refused texts are skipped above, so without this the test could pass without comparing
    // anything.
    EXPECT_GT(parsed, 1000);
}
