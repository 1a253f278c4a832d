/*
 * Fills spreadsheet books from scripts and checks cells, formulas, formats, sheets, printing and
 * saving. The fixture puts a book on a form and lets the script find it through the form's
 * component list, so calls pass through the wrapper to the sheet. ErrorOf turns a script error
 * into text for the tests of wrong calls. The last test builds a classic book on a form of its
 * own, because its script members differ in part.
 */
#include "framework/script/rapor_book_wrapper.h"

#include <gtest/gtest.h>

#include <QTabBar>
#include <QTemporaryDir>
#include <QTest>

#include "framework/reports/rapor_book_dev_x.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "platform/controls/form.h"
#include "platform/runtime/handles.h"
#include "platform/script/script_control.h"
#include "tests/support/company_session.h"
#include "tests/support/spooled_jobs.h"
#include "tests/support/user.h"

namespace {

struct RaporBookWrapper : testing::Test {
    RaporBookWrapper() {
        script.AddObject(u"Form"_s, CreateScriptWrapper(&form));
        // The script looks for the spreadsheet control, yet what it gets behaves as the whole
        // book. The variable Book stays known to all later statements of the test.
        Run(u"Set Book = Form.ComponentList(\"TZelvarSpreadSheet\").Items(0)"_s);
    }
    void Run(const QString& statements) { script.ExecuteStatement(statements); }
    QString Text(const QString& expression) { return script.Eval(expression).ToText(); }
    // Returns the message of the script error, or an empty text if the statement succeeded. Tests
    // for failure therefore compare with an empty string.
    QString ErrorOf(const QString& statement) {
        try {
            Run(statement);
        } catch (const Exception& error) {
            return error.Message();
        }
        return {};
    }

    CompanySession<> company;
    TForm form{nullptr};
    // The form owns the book, so the fixture holds just a reference. One test deletes the book
    // early on purpose.
    TRaporBookDevX& book = *new TRaporBookDevX(&form);
    TScriptControl script;
};

}  // namespace

TEST_F(RaporBookWrapper, AScriptWritesAReport) {
    form.SetCaption(u"Ücret Listesi"_s);
    form.SetWidth(700);
    form.SetHeight(300);
    form.Show();
    Settle();
    // Choosing sheet 2 creates it. TextRC and NumberRC count rows and columns from one, but
    // writing FormulaRC and FormulaLocalRC counts from zero: FormulaRC(row - 1, 4) is column E of
    // that row. FormulaLocalRC takes the Turkish function name TOPLA. The heading format is copied
    // before the title is underlined, so the cells that receive it are bold and navy but not
    // underlined.
    Run(uR"vbs(
Book.Sheet = 2 : Book.SheetName(2) = "Şubat" : Book.Sheet = 1 : Book.SheetName(1) = "Ocak"
Book.TextRC(1, 1) = "Işıklar Gıda Sanayi A.Ş. - Ocak 2024 Ücret Listesi"
headings = Array("Sicil No", "Adı Soyadı", "Brüt Ücret", "İkramiye", "SGK Primi")
For col = 1 To 5 : Book.TextRC(3, col) = headings(col - 1) : Next
names = Array("Ayşe Çağlayan", "İsmail Öztürk", "Gül O'Brien")
Book.NumberFormat = "#,##0.00"
For row = 4 To 6
    Book.TextRC(row, 1) = "00" & (97 + row)
    Book.TextRC(row, 2) = names(row - 4)
    Book.NumberRC(row, 3) = 20003 + (row - 4) * 7150
    Book.NumberRC(row, 4) = (row Mod 2) * 5000
    Book.NumberRC(row, 5) = 0
    Book.FormulaRC(row - 1, 4) = "ROUND((C" & row & "+D" & row & ")*0.14,2)"
Next
Book.TextRC(7, 2) = "Toplam"
For col = 3 To 5
    Book.NumberRC(7, col) = 0
    Book.FormulaLocalRC(6, col - 1) = "=TOPLA(" & Chr(64 + col) & "4:" & Chr(64 + col) & "6)"
Next
Book.ColWidth(1) = 140 : Book.ColWidth(2) = 100 : Book.ShowZeroValues = False

Book.SetSelection 3, 1, 3, 5
Book.FontBold = True : Book.FontColor = RGB(0, 0, 128)
Set heading = Book.GetCellFormat
Book.SetSelection 7, 2, 7, 5 : Book.SetCellFormat heading
Book.SetSelection 1, 1, 1, 1 : Book.SetCellFormat heading : Book.FontUnderLine = True
Book.SetSelection 7, 5, 7, 5)vbs"_s);
    EXPECT_EQ(Text(u"Book.TextRC(4, 1) & \" \" & Book.TextRC(6, 2)"_s), u"00101 Gül O'Brien"_s);
    // Column E holds 14 percent of C + D: 2800.42 + 4501.42 + 4802.42 = 12104.26. The middle row
    // includes its bonus of 5000.
    EXPECT_EQ(script.Eval(u"Book.NumberRC(7, 5)"_s).ToDouble(), 12104.26);
    // Both calls read cell C7. FormulaRC counts from zero and returns the formula with the English
    // name; reading FormulaLocalRC counts from one and returns the result, 20003 + 27153 + 34303 =
    // 81459.
    EXPECT_EQ(Text(u"Book.FormulaRC(6, 2) & \" \" & Book.FormulaLocalRC(7, 3)"_s), u"=SUM(C4:C6) 81459"_s);
    // The text joins last row 7, last column 5, two sheets and False for the second sheet, since
    // the first one is selected.
    EXPECT_EQ(Text(u"Book.LastRow & Book.LastCol & Book.NumSheet & Book.SheetSelected(2)"_s), u"752False"_s);
    const auto copied = book.GetCellFormat();
    EXPECT_EQ(std::tuple(copied->FontBold, copied->FontColor, copied->FontUnderline), std::tuple(true, clNavy, false));

    // A new book begins with an open update that no script ends. The second sheet's tab must appear all the same.
    auto& tabs = *book.Control()->Widget()->findChild<QTabBar*>();
    // Events must run before the tab bar shows the new sheet, so the test waits for the count
    // instead of reading it at once.
    EXPECT_TRUE(QTest::qWaitFor([&] { return tabs.count() == 2; }));
    KeepPicture(form, "rapor_book_script");
}

TEST_F(RaporBookWrapper, BookStoresOrIgnoresWrittenProperties) {
    // Each row holds a property, the value written and the value read back. Writing must not raise
    // an error even where the value is ignored: NumSheet stays 1 after 5, and LastRow stays 0 in
    // an empty book. FontItalic takes 2 as True.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"TopRow", "9", "9"},
        {"MaxRow", "65536", "65536"},
        {"MaxCol", "30", "30"},
        {"DefaultFontName", "\"Tahoma\"", "Tahoma"},
        {"DefaultFontSize", "12", "12"},
        {"FontName", "\"Courier\"", "Courier"},
        {"FontSize", "14", "14"},
        {"FontItalic", "2", "True"},
        {"FontStrikeOut", "True", "True"},
        {"ShowZeroValues", "True", "True"},
        {"NumSheet", "5", "1"},
        {"Title", "\"Bordro\"", ""},
        {"RowText(1)", "\"a\"", ""},
        {"HAlign", "3", "1"},
        {"VAlign", "1", "3"},
        {"LastRow", "5", "0"},
        {"LastCol", "5", "0"},
    };
    for (const auto& [name, written, read] : cases) {
        const QString member = u"Book."_s + QLatin1StringView(name);
        Run(member + u" = "_s + QLatin1StringView(written));
        // CStr turns numbers and truth values into text, so one table of strings serves them all.
        EXPECT_EQ(Text(u"CStr(%1)"_s.arg(member)), QLatin1StringView(read)) << name;
    }
    // Setting Control has no effect: it still leads to the book, which then stores the text.
    Run(u"Set Book.Control = Form : Book.Control.TextRC(1, 1) = \"x\""_s);
    EXPECT_EQ(Text(u"TypeName(Book.Control) & Book.TextRC(1, 1)"_s), u"IZelRaporBookx"_s);
    EXPECT_EQ(Text(u"TypeName(Form.Controls(0))"_s), u"IZelRaporBook"_s);
    // A spreadsheet that belongs to no book gets the general wrapper for window controls.
    EXPECT_EQ(CreateScriptWrapper(new TZelvarSpreadSheet(&form))->TypeName(), u"IZelTWinControl"_s);
}

TEST_F(RaporBookWrapper, WrongCallsRaiseErrors) {
    // Before a selection is made the format has no object behind it, shown by handle 0. Passing
    // such a format to SetCellFormat is one of the errors below.
    EXPECT_EQ(Text(u"Book.GetCellFormat.GetObject"_s), u"0"_s);
    EXPECT_TRUE(ErrorOf(u"Book.FormulaRC(0, 0) = \"1+\""_s).contains(u"Invalid Formulas"));
    for (const char* statement : {"Book.SetCellFormat Book.GetCellFormat", "Book.SetCellFormat Form",
                                  "Book.SetCellFormat 4711", "Book.SetCellFormat Nothing", "x = Book.SheetName(2)"})
        EXPECT_NE(ErrorOf(QLatin1StringView(statement)), QString()) << statement;

    Run(u"Book.SetSelection 1, 1, 1, 1 : Set format = Book.GetCellFormat"_s);
    // The handle is valid as long as the script holds the format. Once the variable is set to
    // Nothing, the same number must lead to no object.
    const int handle = script.Eval(u"format.GetObject"_s).ToInt();
    EXPECT_TRUE(ObjectOf<TCellFormat>(handle));
    Run(u"Set format = Nothing"_s);
    EXPECT_FALSE(ObjectOf(handle));

    // The script still has its Book variable after this. A call through it must end in a script
    // error and not reach the deleted book.
    delete &book;
    EXPECT_NE(ErrorOf(u"Book.TextRC(1, 1) = \"x\""_s), QString());
}

TEST_F(RaporBookWrapper, TheClassicBookIsFilledPrintedAndSavedByAScript) {
    // Collects the print jobs, so that FilePrint can be counted below.
    SpooledJobs spooler;
    const QTemporaryDir folder;
    TForm classicForm(nullptr);
    IRaporBook& classic = *CreateRaporBook(&classicForm, true);
    script.AddObject(u"Classic"_s, CreateScriptWrapper(classic.Control()));
    // The script saves the book, clears a range and loads the file again, so the cell checked
    // afterwards depends on what the file brings back. A1 * 2 is 2469, shown as "2.469,00" with
    // Turkish separators. FormulaRC(2, 1) and FormattedTextRC(2, 1) mean the same cell here,
    // unlike in the other book.
    Run(uR"vbs(
Classic.NumberRC(1, 1) = 1234.5 : Classic.FormulaRC(2, 1) = "A1*2" : Classic.NumSheets = 2
Classic.SetSelection 1, 1, 2, 1 : Classic.NumberFormat = "#,##0.00" : Classic.PrintLandscape = True
Classic.FilePrint False
Classic.Write "%1", 1
Classic.ClearRange -1, -1, 0, 0, 1
Classic.Read "%1"
)vbs"_s.arg(folder.filePath(u"a.vts"_s)));
    EXPECT_EQ(Text(u"Classic.FormattedTextRC(2, 1)"_s), u"2.469,00");
    EXPECT_TRUE(classic.PrintLandscape());
    EXPECT_EQ(spooler.Jobs.size(), 1u);
    script.AddObject(u"Other"_s, CreateScriptWrapper(&classicForm));
    // The control can be wrapped directly, as above, but asking the form for it through Controls
    // raises an error.
    EXPECT_NE(ErrorOf(u"Set c = Other.Controls(0)"_s), u"");
}
