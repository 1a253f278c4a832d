/*
 * Holds the steps that list reports share, from creating the window and opening the query to
 * setting column widths and print scaling. A report typically gets its window first, is filled,
 * and is formatted last, because the width functions measure the texts that are already in the
 * book. Fixed text forms take another path: their window has no print header, and their lines come
 * from a picture with placeholders. The functions keep no state of their own and change the report
 * or query they are given.
 */
#include "module/payslips/list_reports.h"

#include <QScopedValueRollback>

#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/selection_sql.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"
#include "module/shell/program_table.h"
#include "module/shell/refusal.h"
#include "platform/printing/frame_characters.h"
#include "platform/runtime/string_list.h"

namespace {

// Estimates the longest line of a title that is wrapped into about three lines.
QString WidestLine(const QString& title) {
    // A title of 30 letters whose longest word has 8 is measured by its first 12 letters and an x.
    // If a word has 12 letters, more than a third of 30, that word and the x are measured instead,
    // since a word shouldn't be broken.
    const QString word = std::ranges::max(title.split(u' '), {}, &QString::size);
    return (word.size() > title.size() / 3 ? word : title.left(title.size() / 3 + 2)) + u'x';
}

}  // namespace

int EnteredYear(TZelEdit& edit) {
    // Empty text or text that isn't a number gives 0, which the range check refuses as well.
    const int year = edit.Text().trimmed().toInt();
    if (year < 1900 || year > 2079) Refuse(edit, u"Yılı 1900 ile 2079 arasında giriniz."_s);
    return year;
}

TRaporForm& CreateReportWindow(TOnSorguForm& selection) {
    constexpr int preparingText = -789;
    TRaporForm& report = selection.NewRaporForm();
    report.ShowStatus(GetTextById(preparingText));
    return report;
}

void OpenSelection(TXQuery& query, const QString& select, const ReportSelection& selection, bool separatesCompanies) {
    const QString company = u"ISYERI"_s;
    query.SQL()->SetText(select);
    BuildWhereClauseFromArray(*query.SQL(), selection);
    // The company becomes the first sort column before the user's sorting is added. If the user's
    // first break is on the company already, the line isn't needed.
    if (separatesCompanies && !SameName(selection.ColumnOf(selection.GetBreakInfo(0)), company))
        query.SQL()->Add(u"ORDER BY "_s + company);
    BuildOrderByClauseFromArray(query, selection);
    query.Open();
}

void RemovePrintHeader(TRaporForm& report) {
    report.RaporBook->SetPrintTitles({});
    report.RaporBook->SetPrintHeader({});
    report.PrintHeaderNS.clear();
}

TRaporForm& CreateTextFormReport(TOnSorguForm& selection) {
    // The flag applies while the window is being created, and its former value returns on leaving
    // the function, even through an exception.
    const QScopedValueRollback classic(ThreadUsesClassicBook, true);
    TRaporForm& report = CreateReportWindow(selection);
    RemovePrintHeader(report);
    return report;
}

QStringList FillTextForm(QStringView picture, const QStringList& values) {
    QStringList lines;
    qsizetype next = 0;
    // Empty lines of the picture are dropped, so an empty line of the form must contain at least a
    // blank.
    for (const QStringView pattern : picture.split(u'\n', Qt::SkipEmptyParts)) {
        QString line = pattern.toString();
        // The search runs over the pattern, not the filled line, so a # inside a value isn't taken
        // for a placeholder. Positions stay valid because a value takes exactly the length of its
        // run: "Ali" in #### becomes "Ali" and a blank. Missing values leave blanks.
        for (qsizetype start = pattern.indexOf(u'#'); start >= 0;) {
            qsizetype end = start;
            while (end < pattern.size() && pattern[end] == u'#') ++end;
            // A line break in an address would push the rest of the form down.
            const QString value = ToOem(values.value(next++).remove(u'\r').replace(u'\n', u' '));
            line.replace(start, end - start, PadRightBlanks(value, int(end - start)));
            start = pattern.indexOf(u'#', end);
        }
        lines.append(line);
    }
    return lines;
}

QString PaddedAmount(int width, double amount) {
    return FormatAmountField(width, AmountDecimals(), false, RoundAmount(amount));
}

void SpreadOverPages(IRaporBook& book, int namingColumnCount, int firstNamingColumn) {
    const int lastNaming = firstNamingColumn + namingColumnCount - 1;
    const double lettersOfPage = book.PrintLandscape() ? 200 : 135;  // letters of about 6 points
    // The book of scheduled reports counts its columns from 0 and their widths in pixels.
    constexpr double pixelsOfLetter = 7;
    const auto lettersIn = [&](int col) {
        return book.IsClassic() ? double(book.GetColWidth(col)) / ColumnUnitsPerLetter
                                : book.GetColWidth(col - 1) / pixelsOfLetter;
    };
    double repeated = 0, others = 0;
    for (int col = 1; col <= book.LastCol(); ++col)
        (col >= firstNamingColumn && col <= lastNaming ? repeated : others) += lettersIn(col);
    // On a landscape page, 40 repeated letters leave 160 of 200, so 400 other letters need 2.5
    // pages, rounded up to 3. At least half a page is assumed for the others, which keeps the
    // divisor positive when the naming columns are very wide.
    const int pages = int(std::ceil(others / std::max(lettersOfPage - repeated, lettersOfPage / 2)));
    if (pages <= 1) return;
    book.SetPrintScaleFitHPages(pages);
    // Gives single letters, so the naming columns must lie within the first 26.
    const auto letter = [](int col) { return QString(QChar(u'A' + col - 1)); };
    if (namingColumnCount > 0)
        book.SetPrintTitles(book.PrintTitles() + u',' + letter(firstNamingColumn) + u"1:"_s + letter(lastNaming) +
                            u"16384"_s);
}

void FitColumnsToFigures(TRaporForm& report, const std::vector<int>& titleRows) {
    IRaporBook& book = *report.RaporBook;
    const int columns = book.LastCol();
    // Keeps the full titles while shortened ones stand in their cells for measuring. try_emplace
    // doesn't overwrite, so a row that is listed twice still gets its full text back.
    std::map<std::pair<int, int>, QString> whole;
    const auto measureAs = [&](int row, int col, const QString& text) {
        const QString shown = book.GetTextRC(row, col);
        if (shown.isEmpty()) return;
        whole.try_emplace({row, col}, shown);
        book.SetTextRC(row, col, text);
    };
    for (const int row : titleRows)
        for (int col = 1; col <= columns; ++col) measureAs(row, col, WidestLine(book.GetTextRC(row, col)));
    report.ZelSetColWidth(0, 1, 0, columns);
    for (int col = 1; col <= columns; ++col) book.SetColWidth(col, book.GetColWidth(col) + ColumnUnitsPerLetter / 2);
    for (const auto& [cell, text] : whole) book.SetTextRC(cell.first, cell.second, text);
    // Wrapping is switched on after the widths are set and the full titles are back. Cells are
    // selected one by one, so that each keeps its own alignment.
    for (const int row : titleRows)
        for (int col = 1; col <= columns; ++col) {
            book.SetSelection(row, col, row, col);
            book.SetAlignment(book.HAlign(), true, qint16(book.VAlign()), 0);
        }
}

void FinishWideList(TRaporForm& report, int firstRow, int namingColumnCount, int firstNamingColumn) {
    IRaporBook& book = *report.RaporBook;
    // Drafts and books that aren't classic are formatted as a whole, and a draft isn't spread over
    // pages.
    if (report.Taslak || !book.IsClassic()) {
        report.RapFormat();
        if (!report.Taslak) SpreadOverPages(book, namingColumnCount, firstNamingColumn);
        return;
    }
    for (int sheet = 1; sheet <= book.NumSheets(); ++sheet) {
        book.SetSheet(sheet);
        if (book.LastCol() < 1) continue;
        // The texts above `firstRow` are on the first sheet, so later sheets are measured from
        // their first row.
        report.ZelSetColWidth(sheet == 1 ? firstRow : 1, 1, 0, book.LastCol());
        SpreadOverPages(book, namingColumnCount, firstNamingColumn);
    }
    report.RapFormat_Duzenlemesiz();
}

void AlignRight(TRaporForm& report, int row, int firstCol, int lastCol) {
    constexpr int right = 4;
    report.RaporBook->SetSelection(row, firstCol, row, lastCol);
    report.RaporBook->SetHAlign(right);
}
