/*
 * Lays out lists with captions, titles, rows and totals on the sheets of a report book. A report
 * calls these methods in its own thread, while work on the book is queued with RunLater and done
 * in the window's thread, in the order of the calls. WriteTitles starts a list and its sums,
 * AddRow adds to them, and AddTotals writes them. The rows of the titles are remembered for each
 * sheet, for the print titles and for the column widths at the end.
 */
#include "module/tax/tax_report_thread.h"

#include "framework/data/xquery.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_settings.h"
#include "module/payslips/list_reports.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int ListSection = 1, HeadingPart = 0;

}  // namespace

void TTaxReportThread::OpenByCompany(TXQuery& query, const QString& select) const {
    query.SQL()->SetText(select);
    // The user's conditions have to be added before ORDER BY. The company is the first sort key,
    // and the user's keys come after it.
    RapFrm->SetWhereClause(query);
    query.SQL()->Add(u"ORDER BY SICILAYOTR.ISYERI"_s);
    RapFrm->SetOrderByClause(query);
    query.Open();
}

void TTaxReportThread::DisableSubtotals() { RapFrm->Kumule = false; }

void TTaxReportThread::WriteCaption(Values values, int headingCellCount) {
    // The values are moved into the queued step, because the row number is known only when that
    // step runs.
    RunLater([this, values = std::move(values), headingCellCount] {
        int col = 0;
        for (const Variant& value : values) RapFrm->Write({.value = value, .col = ++col}, SatirNo);
        // With two values and a count of 1, only the first cell looks like a heading; with
        // AllCells, both do.
        ApplyRaporYapisi(*RapFrm->RaporBook, SatirNo, SatirNo, 1, headingCellCount == AllCells ? col : headingCellCount,
                         ListSection, HeadingPart, RapFrm->RaporYapisi);
        RapFrm->KirilimSatiriYap(SatirNo);
        RapFrm->LetTextOverflow(SatirNo, col);
        RapFrm->NewSheetControl(SatirNo, true);
    });
}

void TTaxReportThread::WriteUpperTitles(Values values) {
    // The number of columns is taken here, before the values are moved away below. The step is
    // queued ahead of the title, so SatirNo is still the row that the title will get.
    RunLater([this, columns = int(values.size())] {
        titleRows_[RapFrm->RaporBook->Sheet()].push_back(SatirNo);
        AlignRight(*RapFrm, SatirNo, 3, columns);
    });
    WriteTitle(std::move(values));
}

void TTaxReportThread::WriteTitles(std::vector<ReportColumn> columns) {
    listColumns_ = columns;
    // Each new set of titles starts its sums at zero. A report that needs the old sums must copy
    // Totals first.
    totals_.assign(columns.size(), 0);
    RunLater([this] { titleRows_[RapFrm->RaporBook->Sheet()].push_back(SatirNo); });
    WriteHeader(std::move(columns));
}

void TTaxReportThread::AddRow(Values values) {
    // A row may be shorter or longer than the titles. Extra cells are written, but not summed.
    for (size_t i = 0; i < values.size() && i < listColumns_.size(); ++i) {
        if (!listColumns_[i].summed || !values[i].IsNumber()) continue;
        // Amounts are rounded before they are added, so the total agrees with the printed rows:
        // two amounts of 10.004 give 20.00, not 20.01.
        if (listColumns_[i].kind == zdstTutar) values[i] = RoundAmount(values[i].ToDouble());
        totals_[i] += values[i].ToDouble();
    }
    WriteRow(std::move(values));
}

void TTaxReportThread::AddTotals(int labelColumn, const QString& label) {
    Values values(listColumns_.size());
    for (size_t i = 0; i < values.size(); ++i)
        if (listColumns_[i].summed) values[i] = totals_[i];
    // The label's column counts from 1, and at() throws if the list has no such column.
    if (!label.isEmpty()) values.at(size_t(labelColumn - 1)) = label;
    EndGroups();
    WriteSummary(std::move(values));
}

void TTaxReportThread::Skip(int rows) {
    for (; rows > 0; --rows) WriteTitle({});
}

void TTaxReportThread::PrepareNextCompany(int emptyRows) {
    Skip(emptyRows);
    RunLater([this] {
        const std::vector<int>& titles = titleRows_[RapFrm->RaporBook->Sheet()];
        if (titles.empty()) return;
        // Finds the end of the first block of adjoining title rows. For rows 7, 8, 20 and 21 the
        // gap lies after 8, so rows 7 to 8 are repeated; without a gap the block reaches the last
        // title row.
        const auto gap = std::ranges::adjacent_find(titles, [](int row, int next) { return next != row + 1; });
        RepeatOnEachPage(titles.front(), gap == titles.end() ? titles.back() : *gap);
    });
}

void TTaxReportThread::RepeatOnEachPage(int firstRow, int lastRow) {
    RunLater([=, this] { RapFrm->RaporBook->SetPrintTitles(u"A%1:IV%2"_s.arg(firstRow).arg(lastRow)); });
}

void TTaxReportThread::StopRepeatingRows() {
    RunLater([this] { RapFrm->RaporBook->SetPrintTitles({}); });
}

void TTaxReportThread::BeginNextSheet() {
    RunLater([this] {
        // The orientation is read before the change of sheet, so that it can be set again on the
        // new one.
        const bool isLandscape = RapFrm->RaporBook->PrintLandscape();
        RapFrm->OnNewSheet = nullptr;
        SatirNo = RapFrm->MaxRow();
        RapFrm->NewSheetControl(SatirNo, true);
        IRaporBook& book = *RapFrm->RaporBook;
        book.SetPrintLandscape(isLandscape);
        book.SetPrintScaleFitToPage(true);
        book.SetPrintScaleFitVPages(30000);
        book.SetPrintScaleFitHPages(1);
    });
}

void TTaxReportThread::FinishReport() {
    IRaporBook& book = *RapFrm->RaporBook;
    // Drafts, reports that are being closed and books that aren't classic get the general
    // formatting. The column widths below are fitted only for the rest.
    if (RapFrm->Taslak || RapFrm->Kapaniyor || !book.IsClassic()) return RapFrm->RapFormat();
    for (int sheet = 1; sheet <= book.NumSheets(); ++sheet) {
        book.SetSheet(sheet);
        // A sheet without columns has nothing to fit.
        if (book.LastCol() < 1) continue;
        FitColumnsToFigures(*RapFrm, titleRows_[sheet]);
        if (namingColumns_ > 0) SpreadOverPages(book, namingColumns_);
    }
    RapFrm->RapFormat_Duzenlemesiz();
}
