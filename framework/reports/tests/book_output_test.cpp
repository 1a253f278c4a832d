/*
 * Checks what report books store, show, export and print, and how their dialogs change them. Most
 * tests work on the classic book of the fixture, and some also create the other kind. Answers
 * holds the replies to dialogs and message boxes, so a reply must be registered before the call
 * that opens the window. Print jobs end up in the spooler object, where their title, copies and
 * bytes can be read. Expected texts are in Turkish notation, with a comma before the decimals.
 */
#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "framework/reports/draft_print.h"
#include "framework/reports/page_setup_form.h"
#include "framework/reports/rapor_book_formula_one.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "framework/reports/zoom_form.h"
#include "platform/controls/standard.h"
#include "platform/printing/preview_form.h"
#include "platform/printing/print_output.h"
#include "platform/services/json.h"
#include "platform/services/whole_file.h"
#include "platform/workbook/find_cells_form.h"
#include "platform/workbook/format_cells_form.h"
#include "tests/support/company_session.h"
#include "tests/support/spooled_jobs.h"
#include "tests/support/user.h"

using testing::Contains;

namespace {

// The members are built in the order in which they are declared. The session has to exist before
// the form, and the form before the book, which is created with its address.
struct ClassicBook : testing::Test {
    // Row 1 holds the headings, and each later row a name and a number made from the row, such as
    // "Ayşe 3" and 3000 in row 3. The tests below rely on these values.
    void Fill(IRaporBook& target, int rows) {
        target.SetTextRC(1, 1, u"Adı"_s);
        target.SetTextRC(1, 2, u"Ücret"_s);
        for (int row = 2; row <= rows; ++row) {
            target.SetTextRC(row, 1, u"Ayşe %1"_s.arg(row));
            target.SetNumberRC(row, 2, row * 1000);
        }
    }
    QString Path(const QString& name) const { return folder.filePath(name); }
    template <class Form>
    void OnNextForm(std::function<void(Form&)> work) {
        // If a form of another class opens, the cast to a reference throws, so a wrong window
        // can't pass unnoticed.
        answers.Form([=](TForm& shown) { work(dynamic_cast<Form&>(shown)); });
    }

    CompanySession<> company;
    QTemporaryDir folder;
    SpooledJobs spooler;
    Answers answers;
    TForm form{nullptr};
    IRaporBook& book = *CreateRaporBook(&form, true);
};

QStringList TextsOf(const Page& page) {
    QStringList texts;
    for (const PageText& text : page.texts) texts += text.text;
    return texts;
}

}  // namespace

// Formats are laid over each other while the sheet is still empty: first on all cells, then on
// columns 3 to 5 from row 2 down, then bold on row 3.
TEST_F(ClassicBook, FormatsOfEmptyCellsApplyToLaterValues) {
    book.SetSelection(1, 1, 16384, 256);
    book.SetNumberFormat(u"#,##0"_s);
    book.SetSelection(2, 3, 16384, 5);
    book.SetNumberFormat(u"#,##0.00"_s);
    book.SetSelection(3, 1, 3, 4);
    book.SetFontBold(true);
    // Formats alone don't count as content, so the last row and column stay 0.
    EXPECT_EQ(book.GetTextRC(9, 9), u"");
    EXPECT_EQ(book.LastRow() + book.LastCol(), 0);

    // The number shows as 1.235 in row 1, which has only the first format. Row 50,000 lies below
    // the selections, which end at row 16,384, and must still show two decimals.
    for (const int row : {1, 3, 50'000}) book.SetNumberRC(row, 3, 1234.6);
    EXPECT_EQ(book.GetFormatedTextRC(1, 3), u"1.235");
    EXPECT_EQ(book.GetFormatedTextRC(50'000, 3), u"1.234,60");
    book.SetSelection(2, 1, 2, 1);
    book.InsertRow();
    // The row inserted at 2 pushes the bold row from 3 to 4, and its neighbours must not take over
    // the bold type.
    for (const auto& [row, isBold] : {std::pair(3, false), {4, true}, {5, false}}) {
        book.SetSelection(row, 1, row, 1);
        EXPECT_EQ(book.FontBold(), isBold) << row;
    }
    // After the insertion the values are in rows 1, 4 and 50,001. Clearing from row 5 down leaves
    // row 4 as the last one.
    book.ClearRange(5, 1, book.MaxRow(), book.MaxCol(), IRaporBook::ClearAll);
    EXPECT_EQ(book.LastRow(), 4);
    // Rows count from 1.
    EXPECT_THROW(book.SetTextRC(0, 1, u"x"_s), ESpreadSheetError);
}

TEST_F(ClassicBook, LongTextsAreCutAndNewSheetsCopyPageSetUp) {
    QString told;
    book.SetOnSetCellValue([&](TObject*, int, int, const QString& value) { told = value; });
    book.SetTextRC(4, 5, QString(300, u'ş'));
    // The event gets the full text of 300 letters, while the cell keeps the first 254.
    EXPECT_EQ(told.size(), 300);
    EXPECT_EQ(book.GetTextRC(4, 5).size(), 254);
    book.SetNumberRC(4, 3, 2);
    EXPECT_EQ(book.GetLastColOfRow(4), 5);
    // The formula is entered with the Turkish function name, semicolon and decimal comma, but is
    // read back in English notation.
    book.SetFormulaLocalRC(1, 1, u"TOPLA(C4;0,5)"_s);
    EXPECT_EQ(book.GetFormulaLocalRC(1, 1), u"SUM(C4,0.5)");
    EXPECT_TRUE(book.IsNumberRC(1, 1));

    const auto format = book.GetCellFormat();
    format->FontCharSet = 238;
    format->ProtectionHidden = true;
    book.SetCellFormat(*format);
    // The character set of the format isn't taken over, unlike the protection flag that is set
    // along with it.
    EXPECT_EQ(book.GetCellFormat()->FontCharSet, 162);
    EXPECT_TRUE(book.GetCellFormat()->ProtectionHidden);

    book.AddRowPageBreak(7);
    // The given row counts itself: a break at 7 is found from 7, but from 8 on there is none,
    // which gives 0.
    EXPECT_EQ(book.NextRowPageBreak(7), 7);
    EXPECT_EQ(book.NextRowPageBreak(8), 0);
    book.SetPrintLandscape(true);
    book.SetDefaultFontName(u"Courier New"_s);
    book.SetNumSheets(2);
    book.SetSheet(2);
    // The new sheet has the orientation and font of the first one but not its cells: row 4, filled
    // up to column 5 there, is empty here.
    EXPECT_EQ(book.GetLastColOfRow(4), 1);
    EXPECT_TRUE(book.PrintLandscape());
    EXPECT_EQ(book.FontName(), u"Courier New");
    // The selected sheet is the one that is dropped, so the selection must return to the first.
    book.SetNumSheets(1);
    EXPECT_EQ(book.Sheet(), 1);
}

// Draft printing calculates from its width how many letters fit into a column.
TEST_F(ClassicBook, ColumnWidthsCountLettersOfDefaultFont) {
    // In a font with letters of equal width, the width of a column follows exactly from the number
    // of letters.
    book.SetDefaultFontName(u"Courier New"_s);
    book.SetTextRC(1, 1, QString(60, u'x'));
    book.SetTextRC(2, 1, QString(20, u'x'));
    book.SetColWidth(1, 2, 2, false);
    // Measures row 2 alone: 20 letters and one more make 21, although row 1 is longer. Column 2 is
    // empty there and keeps its width of 2. Widths are stored in 1/256 of a letter, hence the
    // division.
    book.SetColWidthAuto(2, 1, 2, 2, false);
    EXPECT_EQ(book.GetColWidth(1) / 256, 21);
    EXPECT_EQ(book.GetColWidth(2), 2);
    // With the rows given as -1 and 0, the 60 letters of row 1 count too, so the width becomes 61.
    book.SetColWidthAuto(-1, 1, 0, 1, false);
    EXPECT_EQ(book.GetColWidth(1) / 256, 61);
}

TEST_F(ClassicBook, BothBooksLoadSavedFilesAndWriteXlsxInsteadOfXls) {
    // Both kinds of book run through the same steps in the same folder, so the second round
    // overwrites the files of the first.
    for (IRaporBook* any : {&book, CreateRaporBook(new TForm(&form), false)}) {
        Fill(*any, 3);
        any->SetDefaultFontCharSet(255);
        // These letters stand for line-drawing characters in the character set chosen above and
        // must come back unchanged after loading.
        any->SetTextRC(4, 1, u"ÚÄ¿"_s);
        any->SaveToFile(Path(u"sonuç.xls"_s));
        // Added after saving, so loading has to remove it again: the last row is 4 and not 9.
        any->SetTextRC(9, 1, u"sonradan"_s);
        any->LoadFromFile(Path(u"sonuç.xls"_s));
        EXPECT_EQ(any->LastRow(), 4);
        EXPECT_EQ(any->GetNumberRC(3, 2), 3000);
        EXPECT_EQ(any->GetTextRC(4, 1), u"ÚÄ¿");

        // Saving under the name with .xls has written a .vts file. It is now replaced by damaged
        // content, and a failed load must leave the book as it was.
        WriteWholeFile(Path(u"sonuç.vts"_s), "PK\x03\x04 bozuk");
        EXPECT_THROW(any->LoadFromFile(Path(u"sonuç"_s)), EStreamError);
        EXPECT_EQ(any->LastRow(), 4);
        EXPECT_EQ(any->Write(Path(u"liste.xls"_s), IRaporBook::SpreadsheetFile), Path(u"liste.xlsx"_s));
        // The list is complete, so it also proves that no file with the ending .xls was left
        // behind.
        EXPECT_THAT(QDir(folder.path()).entryList(QDir::Files), testing::ElementsAre(u"liste.xlsx"_s, u"sonuç.vts"_s));
    }
}

TEST_F(ClassicBook, NavigatorExportPutsAllSheetsUnderHeadingsOfFirst) {
    // An empty book still gives both lists, so a reader finds the keys it expects.
    EXPECT_EQ(book.ExportToWebNavigatorData(), uR"({"data":[],"columns":[]})");
    book.SetTextRC(1, 1, u"İş"_s);
    book.SetNumberRC(2, 1, 1.5);
    EXPECT_EQ(book.ExportToWebNavigatorTemplate(),
              uR"({"Columns":[{"Caption":"İş","Index":0,"FieldType":"System.String","FieldName":"İş"}],)"
              R"("Version":1,"WebSupportType":0,"ObjectType":0})");
    book.SetNumSheets(2);
    book.SetSheet(2);
    book.SetTextRC(1, 1, u"b"_s);
    // The second sheet's row 1 counts as data here and lands under the first sheet's heading.
    // Lowering the case makes the comparison independent of how the hex digits in the escapes are
    // written.
    EXPECT_EQ(
        book.ExportToWebNavigatorData().toLower(),
        uR"({"data":[{"\u0130\u015f":"1,5"},{"\u0130\u015f":"b"}],"columns":[{"name":"\u0130\u015f","type":"text"}]})");
    // With this setting, the first row of the second sheet is taken as a heading too, so "b"
    // disappears from the data. The columns added by the callback replace the usual ones, as the
    // lone 7 shows.
    book.SetBaslikBas(true);
    book.SetOnGetNavigatorColumnsInfo([](TObject*, bool, Json& columns) { columns += 7; });
    EXPECT_EQ(book.ExportToWebNavigatorData().toLower(), uR"({"data":[{"\u0130\u015f":"1,5"}],"columns":[7]})");
}

TEST_F(ClassicBook, PrintingWithoutPrinterAsksForPdfFile) {
    EXPECT_THROW(book.FilePrintEx(false, true), ENothingToPrint);
    // Enough rows for at least two pages, which the page range below needs.
    Fill(book, 150);
    form.SetCaption(u"Ücret Listesi"_s);
    // Cancelling the print dialog gives false and sends nothing, so the later check still finds
    // exactly one job.
    answers.Dialog([](TCommonDialog&) { return false; });
    EXPECT_FALSE(book.FilePrintEx(true, true));
    answers.Dialog([](TCommonDialog& dialog) {
        auto& job = dynamic_cast<TPrintDialog&>(dialog);
        // Asks for the last two pages, and the PDF must contain a page count of 2.
        job.FromPage = job.ToPage - 1;
        job.Copies = 2;
        return true;
    });
    EXPECT_TRUE(book.FilePrintEx(true, true));
    ASSERT_EQ(spooler.Jobs.size(), 1u);
    EXPECT_EQ(spooler.Jobs[0].title, u"Ücret Listesi");
    EXPECT_EQ(spooler.Jobs[0].copies, 2);
    EXPECT_TRUE(spooler.Jobs[0].content.contains("/Count 2"));

    // With no printer left, the same call opens a save dialog instead of the print dialog. The
    // cast in the answer fails if any other dialog appears.
    spooler.Printers.clear();
    book.SetPdfPassWord(u"gizli"_s);
    answers.Dialog([&](TCommonDialog& dialog) {
        dynamic_cast<TSaveDialog&>(dialog).FileName = Path(u"a.pdf"_s);
        return true;
    });
    EXPECT_TRUE(book.FilePrintEx(true, true));
    // The password shows up as an encryption entry in the written PDF.
    EXPECT_TRUE(ReadWholeFile(Path(u"a.pdf"_s)).contains("/Encrypt"));
}

TEST_F(ClassicBook, SpreadsheetBookPrintsItsHeaderAndPageBreaks) {
    IRaporBook& other = *CreateRaporBook(new TForm(&form), false);
    Fill(other, 6);
    // The & belongs to the name here: the preview must show it as it stands, although &B is a
    // formatting code in a header. In the footer, &P does become the page number.
    other.SetPrintHeaderLeft(u"A&B Ltd."_s);
    other.SetPrintFooter(u"&R&P"_s);
    other.SetPrintTitles(u"A1:IV1"_s);
    EXPECT_EQ(other.NextRowPageBreak(3), 4);
    EXPECT_EQ(other.PageCount(), 2);
    OnNextForm<TPreviewForm>([](TPreviewForm& preview) {
        // The preview opens on page 1, so the checks below concern the page after it.
        Press("PgDown");
        EXPECT_THAT(TextsOf(preview.Paper->ShownPage()),
                    testing::AllOf(Contains(u"A&B Ltd."_s), Contains(u"2"_s), Contains(u"Ayşe 4"_s),
                                   testing::Not(Contains(u"Adı"_s))));
        KeepPicture(preview, "preview");
    });
    other.FilePrintPreview(true);
}

TEST_F(ClassicBook, DraftIsSentAsRawBytesUnlessAborted) {
    Printer().SetPrinterIndex(1);
    // The same draft is written twice, once completed and once aborted, and a single job must
    // result. No call ends the job: it is sent when the printer object goes out of scope.
    for (const bool aborts : {false, true}) {
        TDraftPrint printer(2);
        printer.Init(u"Bordro"_s);
        printer.WriteLn(
            u"\x1B"
            "G³€"_s);
        printer.NewPage(true);
        // Before this, characters go out in their Windows codes, such as B3 and 80. From here on ş
        // is converted to its DOS code 9F.
        printer.AutoCharConvert = true;
        printer.Write(u"ş"_s);
        if (aborts) printer.AbortPrinting();
    }
    ASSERT_EQ(spooler.Jobs.size(), 1u);
    EXPECT_TRUE(spooler.Jobs[0].isRaw);
    EXPECT_EQ(spooler.Jobs[0].queue, u"Nokta vuruşlu");
    // The page finished by NewPage appears twice in the bytes, the text after it once.
    EXPECT_EQ(spooler.Jobs[0].content, QByteArray("\x1BG\xB3\x80\r\n\f").repeated(2) + "\x9F");

    // The printer chosen before no longer exists. A message says so, and after OK the start is
    // aborted.
    spooler.Printers.removeLast();
    answers.Box(TControl::mrOk);
    EXPECT_THROW(TDraftPrint(1).Init({}), EAbort);
    EXPECT_TRUE(answers.Shown.value(0).startsWith(u"Daha önceden tanımlanan yazıcıya"));
}

TEST_F(ClassicBook, PageSetUpKeepsReportsHeaderUntilUserEntersHisOwn) {
    // The same id is passed in all three calls, so the last one can show what was remembered under
    // it.
    const QString id = u"0103529F-52AD-42AA-AEDB-4A80A4EB4D0C"_s;
    book.SetPrintHeader(u"&LŞirket"_s);
    book.SetPrintTitles(u"A1:IV1"_s);
    // A reference to the book's own set-up, so it shows directly what the dialog changes.
    PageSetup& applied = dynamic_cast<TRaporBookFormulaOne&>(book).Setup();
    applied.fitsToPages = true;
    applied.pagesWide = 1;
    OnNextForm<TPrinterForm>([](TPrinterForm& setUp) {
        KeepPicture(setUp, "page_setup_margins");
        setUp.LeftMargin->SetText(u"bir"_s);
        // A margin that isn't a number raises an error when OK is clicked, and the dialog stays
        // usable for the next value.
        EXPECT_THROW(setUp.OkClick(nullptr), EConvertError);
        setUp.LeftMargin->SetText(u"1,27"_s);
        setUp.Pages->SetActivePage(setUp.SheetPage);
        KeepPicture(setUp, "page_setup_sheet");
        ClickOn(*setUp.Ok);
    });
    SayfaDuzeniGoster(book, u"Liste"_s, id);
    // The user changed only the margin, so the report's header, titles and fitting to pages must
    // be untouched. 1.27 cm are half an inch.
    EXPECT_EQ(book.PrintHeader(), u"&LŞirket");
    EXPECT_EQ(book.PrintTitles(), u"A1:IV1");
    EXPECT_TRUE(applied.fitsToPages && applied.pagesWide == 1);
    EXPECT_EQ(book.PrintLeftMargin(), 0.5);

    // The boxes are answered in the order in which they appear. In the expected header, yok is
    // gone and var remains as plain text.
    answers.Box(TControl::mrNo).Box(TControl::mrYes);
    OnNextForm<TPrinterForm>([](TPrinterForm& setUp) {
        setUp.Pages->SetActivePage(setUp.HeadersPage);
        ClickOn(*setUp.NewText);
        setUp.EditorText->SetText(u"{yok}{var}{Kalın}"_s);
        ClickOn(*setUp.AddPage);
        // An opened brace without an end must stay ordinary text. While the text is being edited,
        // the dialog can't be confirmed.
        setUp.EditorText->SetText(setUp.EditorText->Text() + u" {"_s);
        EXPECT_FALSE(setUp.Ok->Enabled());
        KeepPicture(setUp, "page_setup_headers");
        ClickOn(*setUp.EditorOk);
        setUp.FirstRow->SetChecked(true);
        setUp.Scale->SetText(u"80"_s);
        ClickOn(*setUp.Ok);
    });
    SayfaDuzeniGoster(book, u"Liste"_s, id);
    EXPECT_EQ(book.PrintTitles(), u"$A$1:$IV$1");
    // Entering a scale of 80 ends the fitting to pages, since the two exclude each other.
    EXPECT_FALSE(applied.fitsToPages);
    const QString own = u" &L var&B &P {&\"Arial\"&10\r\n &C Liste&\"Arial\"&10\r\n"_s;
    EXPECT_EQ(book.PrintHeader(), own);

    // The book's set-up is emptied and the dialog only confirmed. Header and margin can therefore
    // come only from what was saved under the id.
    applied = {};
    OnNextForm<TPrinterForm>([](TPrinterForm& setUp) { ClickOn(*setUp.Ok); });
    SayfaDuzeniGoster(book, u"Liste"_s, id);
    EXPECT_EQ(book.PrintHeader(), own);
    EXPECT_EQ(book.PrintLeftMargin(), 0.5);
}

TEST_F(ClassicBook, UserCanZoomReplaceAndFormat) {
    Fill(book, 4);
    OnNextForm<TZelFormZoom>([](TZelFormZoom& zoom) {
        zoom.Scales->SetItemIndex(2);
        // A scale from the list is selected first, and the number typed afterwards has to win.
        zoom.Custom->SetText(u"150"_s);
        KeepPicture(zoom, "zoom");
        ClickOn(*zoom.Ok);
    });
    TZelFormZoom::Ask(book);
    EXPECT_EQ(book.ViewScale(), 150);

    OnNextForm<TFindCellsForm>([&](TFindCellsForm& find) {
        // The cell holds "Ayşe 3", so the search ignores case, also for the Turkish letter Ş.
        find.Sought->SetText(u"AYŞE 3"_s);
        ClickOn(*find.FindNext);
        EXPECT_EQ(book.Row(), 3);
        find.Sought->SetText(u"ayşe"_s);
        // The new text contains the sought one. Each place must be replaced just once, so "Ayşe 4"
        // becomes "Ayşe Işık 4".
        find.Replacement->SetText(u"Ayşe Işık"_s);
        ClickOn(*find.ReplaceAll);
        KeepPicture(find, "replace");
    });
    book.ReplaceDlg();
    EXPECT_EQ(book.GetTextRC(4, 1), u"Ayşe Işık 4");

    book.SetSelection(2, 2, 2, 2);
    book.SetNumberFormat(u"0.00"_s);
    // The two selected cells have different number formats. The dialog is to apply only what the
    // user changed, so the second cell becomes bold and keeps its 0.00.
    book.SetSelection(2, 1, 2, 2);
    OnNextForm<TFormatCellsForm>([](TFormatCellsForm& format) {
        format.Bold->SetChecked(true);
        KeepPicture(format, "format_cells");
        ClickOn(*format.Ok);
    });
    book.FormatCellsDlg(0);
    book.SetSelection(2, 2, 2, 2);
    EXPECT_TRUE(book.FontBold());
    EXPECT_EQ(book.NumberFormat(), u"0.00");
}
