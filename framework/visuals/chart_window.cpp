/*
 * Draws copied cells, a grid or the selection of a report as a chart in a modal window, and offers
 * this as exported library functions. Each of these turns its source into ChartCells and hands
 * them to ShowChart, which opens the window only if they contain something to draw. The window
 * keeps the full chart unchanged and derives the displayed one from it at each choice of kind or
 * series.
 */
#include "framework/visuals/chart_window.h"

#include "framework/controls/zel_label.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/visuals/chart_cells.h"
#include "framework/visuals/page_links.h"
#include "platform/charts/chart_view.h"
#include "platform/controls/bitmap.h"
#include "platform/controls/standard.h"
#include "platform/workbook/spread_sheet.h"
#include "framework/visuals/chart_window.form.inc"

namespace {

using enum Chart::Kind;
// The item index of cmbTur is used as an index into this array, so the order has to match the
// items of that combo box.
constexpr Chart::Kind OfferedKinds[] = {Bars, HorizontalBars, Lines, Pie, Donut};

// The result tells whether a chart was shown, not whether its picture was saved.
bool ShowChart(const ChartCells& cells, const QString& noNumbersMessage, bool maySave = true) {
    SetScreenCursor(TControl::crDefault);
    Chart chart = ChartOfCells(cells);
    if (chart.IsEmpty()) {
        ShowMessageBox(noNumbersMessage, InformationMessage);
        return false;
    }
    const std::unique_ptr<TChartWindow> window(CreateComponent<TChartWindow>(std::move(chart)));
    window->btnKaydet->SetEnabled(maySave);
    window->ShowModal();
    return true;
}

const struct ChartLibrary : OfferedLibrary {
    ChartLibrary() : OfferedLibrary(u"ZelChart.DLL"_s) {
        Export<bool(DataGlobal)>("PrepChartByClipboard", [](DataGlobal) {
            return ShowChart(CellsOfText(Clipboard().AsText()),
                             u"Kopyaladığınız hücrelerde grafiği çizilecek sayı yok."_s);
        });
        Export<bool(TObject*, DataGlobal)>("PrepChartByGrid", [](TObject* grid, DataGlobal) {
            return ShowChart(CellsOfGrid(dynamic_cast<TStringGrid&>(*grid)), u"Listede grafiği çizilecek sayı yok."_s);
        });
        // If the user may not copy from the report, he may not save a picture of its chart either.
        Export<bool(TObject*, DataGlobal)>("PrepChartByReport", [](TObject* book, DataGlobal) {
            const TdxSpreadSheetTableView& sheet = dynamic_cast<TdxSpreadSheet&>(*book).ActiveSheet();
            return ShowChart(SelectedCells(sheet), u"Önce raporda grafiği çizilecek adları ve sayıları seçiniz."_s,
                             sheet.CanCopyToClipboard());
        });
    }
} library;

}  // namespace

void TChartWindow::FormCreate(TObject*) {
    cmbSeri->Items()->Add(u"Tümü"_s);
    // Item 0 stands for all series, so series[0] is item 1. Count already includes item 0, which
    // is why an unnamed first series is called "1. sütun".
    for (const ChartSeries& series : chart_.series)
        cmbSeri->Items()->Add(series.name.isEmpty() ? u"%1. sütun"_s.arg(cmbSeri->Items()->Count()) : series.name);
    cmbTur->SetItemIndex(0);
    cmbSeri->SetItemIndex(0);
    ChoiceChange(this);
}

void TChartWindow::ChoiceChange(TObject*) {
    // Starts from the full chart each time, because an earlier choice may have left only one
    // series in the view.
    Chart chart = chart_;
    // An index of -1, for no selection, counts as the first kind.
    chart.kind = OfferedKinds[std::max(cmbTur->ItemIndex(), 0)];
    // A pie or donut can show only one series.
    if ((chart.kind == Pie || chart.kind == Donut) && cmbSeri->ItemIndex() < 1) cmbSeri->SetItemIndex(1);
    if (cmbSeri->ItemIndex() > 0) chart.series = {chart_.series[size_t(cmbSeri->ItemIndex() - 1)]};
    View->SetChart(std::move(chart));
}

void TChartWindow::btnKaydetClick(TObject*) {
    SaveChartImage(PictureWithTitle(*View, cmbSeri->ItemIndex() > 0 ? cmbSeri->Text() : QString()));
}

#include "moc_chart_window.cpp"
