// Column widths of a report, on the screen and for draft printing.

#include <numeric>

#include "framework/foundation/messages.h"
#include "framework/reports/basis_rapor_form.h"
#include "framework/reports/draft_pages.h"
#include "framework/reports/draft_print.h"
#include "framework/reports/rapor_book_formula_one.h"
#include "framework/reports/report_library.h"
#include "platform/controls/application.h"
#include "platform/workbook/page_setup.h"

namespace {

// GenislikAyari multiplies by these, and MeasureDraftColumns divides by the draft value to get
// back to characters, so both sides must keep the same unit.
constexpr int DraftWidthPerCharacter = 256, ScreenWidthPerCharacter = 292;
constexpr int SampleRowCount = 255;
// Limits in characters for CharCount. RapFormat_Draft changes to a smaller font above 80 in
// portrait and above 140 in either orientation.
constexpr int NarrowLineLength = 80, WideLineLength = 140;
constexpr int NoPageCountText = -1129, DraftFailedText = -1130;

}  // namespace

void TBasisRaporForm::SetExceptionalColumns(int column, bool isExceptional) {
    if (isExceptional)
        exceptionalColumns_.insert(column);
    else
        exceptionalColumns_.erase(column);
}

// Fits columns C1 to C2 to the texts of rows R1 to R2. An R1 below 1 means the first row and an R2
// of 0 the last one. Texts listed in overflowingTexts_ for this sheet are taken out while the book
// measures and are put back afterwards, so they don't widen their columns.
void TBasisRaporForm::ZelSetColWidth(int R1, int C1, int R2, int C2) {
    std::map<std::pair<int, int>, QString> unmeasured;
    for (const auto [sheet, row, col] : overflowingTexts_) {
        if (sheet != RaporBook->Sheet()) continue;
        // If a cell is listed twice, the second visit reads the text that was just cleared.
        // try_emplace keeps the first entry, so the real text survives.
        unmeasured.try_emplace({row, col}, RaporBook->GetTextRC(row, col));
        RaporBook->SetTextRC(row, col, {});
    }
    RaporBook->SetColWidthAuto(std::max(R1, 1), C1, R2 > 0 ? R2 : std::max(RaporBook->LastRow(), 1), C2, false);
    for (const auto& [cell, text] : unmeasured) RaporBook->SetTextRC(cell.first, cell.second, text);
    if (!RaporBook->IsClassic()) return;
    for (int col = C1; col <= C2; ++col)
        if (RaporBook->GetColWidth(col) > MaxColumnWidth) RaporBook->SetColWidth(col, MaxColumnWidth);
}

// Sets the width from the most frequent text length in the first 255 rows, so a few long texts
// don't widen the column. Lengths 5, 8, 8 and 12 give 8, which is (8 + 2) * 256 = 2560 for a draft
// and (8 + 1) * 292 = 2628 on the screen. In a tie the length found first wins.
void TBasisRaporForm::GenislikAyari(int K, bool Draft) {
    if (!RaporBook->IsClassic()) return;
    std::vector<int> lengths;
    for (int row = 1; row <= std::min(RaporBook->LastRow(), SampleRowCount); ++row)
        if (const int length = int(RaporBook->GetTextRC(row, K).size()); length > 0) lengths.push_back(length);
    if (lengths.empty()) return ZelSetColWidth(0, K, 0, K);
    const int usual =
        *std::ranges::max_element(lengths, {}, [&](int length) { return std::ranges::count(lengths, length); });
    RaporBook->SetColWidth(K, Draft ? (usual + 2) * DraftWidthPerCharacter : (usual + 1) * ScreenWidthPerCharacter);
}

// Chooses one row and fits the column to that row alone. The longest text outside the heading rows
// comes first; a heading may replace it if it is longer by at most HeaderTolerance.
void TBasisRaporForm::GenislikAyari(int K, const std::vector<int>& headingRows) {
    constexpr int emptyLength = 15;
    if (!RaporBook->IsClassic()) return;
    const auto lengthAt = [&](int row) { return int(RaporBook->GetTextRC(row, K).size()); };
    int chosen = 1, longest = 0;
    for (int row = 1; row <= std::min(RaporBook->LastRow(), SampleRowCount); ++row) {
        // With equal lengths the later row wins, as only shorter texts are skipped.
        if (std::ranges::count(headingRows, row) > 0 || lengthAt(row) < longest) continue;
        chosen = row;
        longest = lengthAt(row);
    }
    for (const int row : headingRows) {
        // If the chosen cell is blank, there is nothing to compare with, so a heading is accepted
        // with a length from 1 to 15 + HeaderTolerance.
        const bool isEmpty = RaporBook->GetTextRC(chosen, K).trimmed().isEmpty();
        if (isEmpty) longest = emptyLength;
        if (lengthAt(row) <= (isEmpty ? 0 : longest) || lengthAt(row) > longest + HeaderTolerance) continue;
        chosen = row;
        longest = lengthAt(row);
    }
    if (longest == 0)
        RaporBook->SetColWidth(K, 2 * ScreenWidthPerCharacter);
    else
        ZelSetColWidth(chosen, K, chosen, K);
}

// A row counts as a heading if its first cell is bold and not black. The font is read through the
// selection, so this leaves the selection on the last row.
std::vector<int> TBasisRaporForm::FindHeadingRows() {
    std::vector<int> rows;
    for (int row = 1; row <= RaporBook->LastRow(); ++row) {
        RaporBook->SetSelection(row, 1, row, 1);
        if (RaporBook->FontBold() && RaporBook->FontColor() != clBlack) rows.push_back(row);
    }
    return rows;
}

void TBasisRaporForm::FitColumns() {
    ForEachSheet([this] {
        const int last = RaporBook->LastCol();
        if (last < 1) return;
        // The search visits each row of the sheet, so it runs once per sheet and only when the
        // loop below will use its result.
        const std::vector<int> headings =
            UseMaxColumnWidth && !exceptionalColumns_.empty() ? FindHeadingRows() : std::vector<int>();
        if (RaporBook->IsClassic()) RaporBook->SetColWidth(1, last, 2, false);
        // Fits the exceptional columns too; the loop below then replaces their widths, so it has
        // to come second.
        ZelSetColWidth(0, 1, 0, last);
        for (const int col : exceptionalColumns_) {
            // The set holds for the whole report, and a sheet may have fewer columns than it
            // names.
            if (col < 1 || col > last) continue;
            if (UseMaxColumnWidth)
                GenislikAyari(col, headings);
            else
                GenislikAyari(col, false);
        }
        RaporBook->SetSelection(1, 1, 1, 1);
    });
}

// Does nothing for a book that is not a TRaporBookFormulaOne.
void TBasisRaporForm::KolonlariDegistir() {
    if (auto* classic = dynamic_cast<TRaporBookFormulaOne*>(RaporBook))
        ForEachSheet([&] { classic->ReverseColumns(); });
}

// --- Draft printing ---

void TBasisRaporForm::FitColumnsForDraft(int row1, int col1, int row2, int col2) {
    // row1 limits only the first sheet and row2 only the last. With three sheets, rows 5 to 40
    // mean row 5 to the end, the whole second sheet, and the start to row 40.
    const int first = RaporBook->Sheet() == 1 ? row1 : 0;
    const int last = RaporBook->Sheet() == RaporBook->NumSheets() ? row2 : 0;
    RaporBook->SetColWidth(col1, col2, 2, false);
    for (int col = col1; col <= col2; ++col) {
        if (exceptionalColumns_.contains(col))
            GenislikAyari(col, true);
        else
            ZelSetColWidth(first, col, last, col);
    }
}

// All sheets are printed with the same widths.
void TBasisRaporForm::MeasureDraftColumns() {
    const int last = std::min(RaporBook->LastCol(), MaxDraftColumnCount);
    // The array only grows, so a sheet with fewer columns keeps the widths measured on earlier
    // sheets.
    ColWidthArr.resize(std::max(ColWidthArr.size(), size_t(last)));
    for (int col = 1; col <= last; ++col) {
        int& width = ColWidthArr[size_t(col - 1)];
        // The division drops fractions of a character: 2700 / 256 gives 10.
        width = std::max(width, RaporBook->GetColWidth(col) / DraftWidthPerCharacter);
    }
    CharCount = std::accumulate(ColWidthArr.begin(), ColWidthArr.end(), 0);
}

void TBasisRaporForm::RapFormat_Draft(int row1, int col1, int row2, int col2) {
    if (!RaporBook->IsClassic() || Kapaniyor) return;
    auto& book = dynamic_cast<TRaporBookFormulaOne&>(*RaporBook);
    book.SetDefaultFontName(u"Courier New"_s);
    book.SetDefaultFontSize(10);
    // MeasureDraftColumns keeps the larger width, so widths of an earlier run would remain without
    // this.
    ColWidthArr.clear();
    ForEachSheet([&] {
        book.SetPrintScaleFitToPage(false);
        if (book.LastCol() < 1) return;
        const auto selectAll = [&] { book.SetSelection(1, 1, book.LastRow(), book.LastCol()); };
        selectAll();
        book.SetFontName(u"Courier New"_s);
        book.SetFontSize(10);
        FitColumnsForDraft(row1, col1, row2, col2);
        MeasureDraftColumns();
        // CharCount covers the sheets up to this one. A total of 100 keeps size 10 in landscape
        // but not in portrait; 150 also turns the sheet to landscape.
        if (CharCount > WideLineLength || (CharCount > NarrowLineLength && !book.PrintLandscape())) {
            if (CharCount > WideLineLength) book.SetPrintLandscape(true);
            selectAll();
            book.SetFontSize(Taslak ? 7 : 6);
            if (!Taslak) book.SetFontBold(true);
            // The cells have a smaller font now and are fitted again. ColWidthArr is not measured
            // again, so the number of characters per column stays as it was.
            FitColumnsForDraft(row1, col1, row2, col2);
        }
        book.Setup().centersHorizontally = true;
        book.SetSelection(1, 1, 1, 1);
    });
}

// Runs the print command, or, if KacSayfaGoster() is true, adds the page counts of the
// NumberOfPage exports to KacSayfa. Without such an export it shows a message and returns false.
bool TBasisRaporForm::PrintStoredDraft(int& KacSayfa) {
    if (!KacSayfaGoster()) return RunReportCommand("PrintDraftReport", *this);
    const bool counts =
        WithReportExport<NumberOfPageExport>("NumberOfPage", [&](const auto& count) { KacSayfa += count(this); });
    if (!counts) ShowMessageBox(GetTextById(NoPageCountText), ErrorMessage);
    return counts;
}

// Returns true for a book that is not classic, without printing or counting. KacSayfa is added to,
// not set, so the caller must initialise it.
bool TBasisRaporForm::DraftYaz(int& KacSayfa) {
    if (!RaporBook->IsClassic()) return true;
    try {
        if (SaklanmisTaslak) return PrintStoredDraft(KacSayfa);
        // The pages are complete before the printer is set up, so an exception while building them
        // leaves no started job.
        const QStringList pages = DraftPages(*this);
        if (KacSayfaGoster()) {
            KacSayfa += int(pages.size());
            return true;
        }
        TDraftPrint printer(1);
        printer.SetPrinterOrientation(RaporBook->PrintLandscape() ? poLandscape : poPortrait);
        const TForm* host = Application().MainForm();
        printer.Init((host ? host->Caption() + u" - "_s : QString()) + Caption());
        for (const QString& page : pages) printer.Write(page);
        printer.EndPrint();
        return true;
    } catch (const EAbort&) {
    } catch (const Exception& error) {
        // EAbort is caught above without a message; other errors are shown. Both return false.
        ShowMessageBox(GetTextById(DraftFailedText) + u"\r\n"_s + error.Message(), ErrorMessage);
    }
    return false;
}
