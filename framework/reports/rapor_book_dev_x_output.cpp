// How a report book on the spreadsheet control is printed and saved.

#include <QFileInfo>

#include "framework/reports/rapor_book_dev_x.h"
#include "framework/reports/spreadsheet_file.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "platform/printing/print_output.h"
#include "platform/workbook/sheet_pages.h"
#include "platform/workbook/workbook_files.h"

// Builds one page set-up from the book's own fields and assigns it to every sheet, replacing the
// set-up that the sheet had. Settings not named here, such as the margins, get the defaults of
// PageSetup.
void TRaporBookDevX::PrepareOutput() {
    // The text is escaped before the section code goes in front, so the code's own & still counts
    // as a code.
    const auto section = [](QChar code, const QString& text) {
        return u'&' + QString(code) + HeaderSections::EscapeCodes(text);
    };
    // The footer &R&P already consists of codes and must pass unescaped. Another footer becomes
    // plain text in the right section.
    const PageSetup applied{
        .header = section(u'L', headerLeft_) + section(u'C', headerCenter_) + section(u'R', headerRight_),
        .footer = setup_.footer == u"&R&P" ? setup_.footer : section(u'R', setup_.footer),
        .landscape = setup_.landscape,
        .gridLines = setup_.gridLines,
        .fitsToPages = setup_.fitsToPages,
        .pagesWide = std::max(setup_.pagesWide, 1),
        .titles = setup_.pagesWide > 1 ? setup_.titles : QString(),
    };
    for (int i = 0; i < NumSheets(); ++i) SpreadSheet().Sheet(i).Cells().Setup = applied;
}

void TRaporBookDevX::AddRowPageBreak(int row) {
    // The set holds rows counted from 0, so row 5 goes in as 4.
    if (row > 0 && row <= LineLimit(Axis::Rows)) Cells().RowBreaks.insert(row - 1);
    setup_.fitsToPages = true;
}

// Sets a break at the row after the given one and returns that row: 10 gives 11. The min keeps
// INT_MAX from overflowing.
int TRaporBookDevX::NextRowPageBreak(int row) {
    const int next = std::min(row, INT_MAX - 1) + 1;
    AddRowPageBreak(next);
    return next;
}

void TRaporBookDevX::ExportToPDF(const QString& fileName) {
    if (fileName.isEmpty())
        SaveAsPdf(*Pages(true));
    else
        WritePdf(*Pages(true), fileName);
}

QString TRaporBookDevX::GetSaveDialogFilter() const {
    return u"Çalışma kitabı (*.xlsx)|*.xlsx|Noktalı virgülle ayrılmış (*.csv)|*.csv|Metin (*.txt)|*.txt|"
           "Web sayfası (*.html)|*.html|Pdf Document (*.Pdf)|*.Pdf|"_s;
}

// PdfFile wins over the ending; otherwise the ending alone decides, in upper or lower case.
// Callers need the returned name, since a workbook is written under the name from XlsxNameOf.
QString TRaporBookDevX::Write(const QString& fileName, qint16 fileType) {
    const QString ending = QFileInfo(fileName).suffix().toLower();
    if (fileType == PdfFile || ending == u"pdf") {
        WritePdf(*Pages(true), fileName);
    } else if (ending == u"txt" || ending == u"csv") {
        WriteSeparatedText(Cells(), fileName, ending == u"txt" ? u'\t' : ListSeparatorOf(Notation::Local),
                           PrepareFileOptions());
    } else if (ending == u"htm" || ending == u"html") {
        WriteHtml(Cells().Book(), fileName, OutputTitle(), PrepareFileOptions());
    } else if (ending == u"vts") {
        WriteOwnFormat(fileName);
    } else if (ending == u"xlsx" || ending == u"xls") {
        WriteSpreadsheetFile(Cells().Book(), XlsxNameOf(fileName), PrepareFileOptions());
        return XlsxNameOf(fileName);
    } else {
        throw ESpreadSheetError(u"Rapor kaydedilmedi, bu türde dosya yazılamıyor: "_s + fileName);
    }
    return fileName;
}
