/*
 * Turns the values of a page call into a chart or a table and shows it in a group box above a row
 * of buttons. SetData does the main work: BuildChart picks the values by their position, while a
 * table is filled directly from the rows. Axis titles and columns are only stored by their setters
 * and take effect in the next SetData, so they have to be set before it. The view and the table
 * share the same space; SetData shows one and hides the other, and Picture captures the one that
 * is visible.
 */
#include "platform/charts/dashboard_card.h"

#include <QHeaderView>
#include <QTableWidget>

#include "platform/charts/chart_view.h"
#include "platform/controls/bitmap.h"
#include "platform/controls/button.h"
#include "platform/controls/panel.h"
#include "platform/runtime/number_text.h"

namespace {

// A point consists of a label, a number and sometimes the name of its series. For horizontal bars the number comes
// first.
void AddSeries(Chart& chart, const PageValue& points) {
    // With the label at 0 or 1, `1 - label` below is the index of the number.
    const size_t label = chart.kind == Chart::Kind::HorizontalBars ? 1 : 0;
    // Only the first series supplies the labels. Later series are matched to them by position, not
    // by the text of their own labels.
    if (chart.series.empty())
        for (const PageValue& point : points.items) chart.labels.append(point[label].text);
    ChartSeries& series = chart.series.emplace_back(points[0][2].text);
    // Counts by labels, so that each series gets one value per label. With three labels, a series
    // of two points gets 0 as its third value, because a missing point reads as empty text, and a
    // fourth point would be ignored.
    for (size_t i = 0; i < size_t(chart.labels.size()); ++i) series.values.push_back(points[i][1 - label].Number());
}

// The shape of `data` depends on the type: one series is a list of points, several series are a
// list of such lists, and figures and gauges are flat lists. Empty data, or a type without a case
// such as TableWidget, leaves the chart in its default state.
Chart BuildChart(int type, const PageValue& data) {
    using enum Chart::Kind;
    Chart chart;
    if (data.items.empty()) return chart;
    // The kind has to be set before AddSeries, which reads it to find the label within a point.
    const auto addOneSeries = [&](Chart::Kind kind) {
        chart.kind = kind;
        AddSeries(chart, data);
    };
    const auto addSeveralSeries = [&](Chart::Kind kind) {
        chart.kind = kind;
        for (const PageValue& points : data.items) AddSeries(chart, points);
    };
    switch (type) {
        case PieWidget: addOneSeries(Pie); break;
        case DonutWidget: addOneSeries(Donut); break;
        case BarWidget: addOneSeries(Bars); break;
        case HorizontalBarWidget: addSeveralSeries(HorizontalBars); break;
        case LineWidget: addSeveralSeries(Lines); break;
        case BarAndLineWidget: addSeveralSeries(BarsAndLine); break;
        case GroupedBarWidget: addSeveralSeries(Bars); break;
        case FigureWidget:
            chart.kind = Figure;
            chart.labels = {data[0].text};
            break;
        // A gauge takes seven values by position: its number, its label, then two and three
        // numbers for chart.gauge. In [42,'A',0,100,30,60,90] the series holds 42 and the label is
        // A. Values missing at the end read as 0.
        case GaugeWidget:
            chart.kind = Gauge;
            chart.labels = {data[1].text};
            chart.series = {{{}, {data[0].Number()}}};
            chart.gauge = {data[2].Number(), data[3].Number(), {data[4].Number(), data[5].Number(), data[6].Number()}};
            break;
        default: break;
    }
    return chart;
}

}  // namespace

class TDashboardCard::Table : public TWinControl {
public:
    explicit Table(TComponent* owner) : TWinControl(owner, new QTableWidget, true) {
        Cells().setEditTriggers(QAbstractItemView::NoEditTriggers);
        Cells().setTabKeyNavigation(false);
        Cells().verticalHeader()->setDefaultSectionSize(Cells().fontMetrics().height() + 6);
    }

    QTableWidget& Cells() const { return *static_cast<QTableWidget*>(Widget()); }

    // Each row begins with its number, which isn't shown.
    void Fill(const QStringList& columns, const PageValue& rows) {
        QTableWidget& cells = Cells();
        // Dropping all rows first deletes the old cells, so nothing of the earlier data remains
        // under the new columns.
        cells.setRowCount(0);
        cells.setColumnCount(int(columns.size()));
        cells.setHorizontalHeaderLabels(columns);
        cells.setRowCount(int(rows.items.size()));
        for (int column = 0; column < columns.size(); ++column) {
            // Skips the row number: column 0 shows value 1 of each row.
            const size_t at = size_t(column) + 1;
            // A column is aligned to the right only if each of its cells is empty or a number. The
            // values 12, an empty text and 7 qualify; a single word among them keeps the whole
            // column at the default alignment.
            const bool holdsNumbers = std::ranges::all_of(
                rows.items, [at](const PageValue& row) { return row[at].text.isEmpty() || ParseFloat(row[at].text); });
            for (int row = 0; row < cells.rowCount(); ++row) {
                auto* const cell = new QTableWidgetItem(rows[size_t(row)][at].text);
                if (holdsNumbers) cell->setTextAlignment(Qt::AlignRight | Qt::AlignVCenter);
                // The table widget takes ownership of the cell and deletes it.
                cells.setItem(row, column, cell);
            }
        }
        cells.resizeColumnsToContents();
    }
};

TDashboardCard::TDashboardCard(TComponent* owner, const QString& title, const QString& noDataText)
    : TGroupBox(owner), View(new TChartView(this)), table_(new Table(this)), title_(title), noDataText_(noDataText) {
    // A single & in a caption would mark a shortcut key, so "R&D" becomes "R&&D". title_ keeps the
    // plain text for Picture, which draws it without such marks.
    SetCaption(QString(title).replace(u'&', u"&&"_s));
    // Leaves room for the letters of the title that reach below the frame.
    auto* const margin = new TPanel(this);
    margin->SetAlign(alTop);
    margin->SetHeight(6);
    margin->SetParent(this);
    table_->Hide();
    for (TControl* const body : std::initializer_list<TControl*>{View, table_}) {
        body->SetAlign(alClient);
        body->SetParent(this);
    }
    auto* const commands = new TPanel(this);
    commands->SetAlign(alBottom);
    commands->SetLayout(TLayout::buttons);
    commands->SetParent(this);
    // The card owns the button, but the panel at the bottom contains it and lays it out.
    const auto add = [&](const QString& caption) {
        auto* const button = new TButton(this);
        button->SetCaption(caption);
        button->SetParent(commands);
        return button;
    };
    SaveImageButton = add(u"Grafik Kaydet"_s);
    ExportButton = add(u"Dışa Aktar"_s);
    RemoveButton = add(u"Kapat"_s);
}

// The notice is visible only while the view's chart is empty, so a card that already shows a chart
// keeps showing it while new data is loading.
void TDashboardCard::SetLoading(bool loading) { View->SetNotice(loading ? u"Yükleniyor.."_s : noDataText_); }

void TDashboardCard::SetAxisTitles(const QString& labels, const QString& values) {
    labelsTitle_ = labels;
    valuesTitle_ = values;
}

void TDashboardCard::SetColumns(const PageValue& definitions) {
    columns_.clear();
    for (const PageValue& definition : definitions.items) columns_.append(definition[0].text);
}

void TDashboardCard::SetData(int type, const PageValue& data) {
    // Replaces the loading notice, so that empty data shows noDataText_ instead.
    SetLoading(false);
    Chart chart = BuildChart(type, data);
    chart.labelsTitle = labelsTitle_;
    chart.valuesTitle = valuesTitle_;
    View->SetChart(std::move(chart));
    // A table without rows counts as no table: the view is shown instead, and its chart is empty
    // then, so the notice appears.
    const bool isTable = type == TableWidget && !data.items.empty();
    // Runs for empty data too, which removes the old rows and makes TableRowCount return 0.
    if (type == TableWidget) table_->Fill(columns_, data);
    View->SetVisible(!isTable);
    table_->SetVisible(isTable);
}

TBitmap TDashboardCard::Picture() const {
    return View->Visible() ? PictureWithTitle(*View, title_) : PictureWithTitle(*table_, title_);
}

int TDashboardCard::TableRowCount() const { return table_->Cells().rowCount(); }
