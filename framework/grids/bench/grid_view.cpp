// Measures what a clerk does in a loaded list of 100,000 employees, each time until the window is painted. For
// comparison, the Bare… benchmarks page through a plain table, and sort and search the same texts without a grid.
//   build/release/bin/grid_view

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QKeyEvent>
#include <QTableView>
#include <QTemporaryDir>

#include "framework/controls/zel_edit.h"
#include "framework/grids/str_grid2.h"
#include "platform/controls/form.h"
#include "tests/support/company_session.h"

namespace {

constexpr int EmployeeCount = 100000;
constexpr QSize WindowSize(900, 700);
// Starts at 1 like the columns of the view, so the value of a column is at index column - 1 in a
// record.
enum Column { Code = 1, Name, Surname, Job, Entry, Wage, ColumnCount = Wage };

// Employee `i` of an unsorted list, with nearly as many different codes, surnames and wages as employees.
std::vector<Variant> MakeEmployee(int i) {
    static const QString names[] = {u"AYŞE"_s,    u"MEHMET"_s, u"ÇİĞDEM"_s, u"IŞIK"_s,
                                    u"İBRAHİM"_s, u"ÖZGÜR"_s,  u"ŞULE"_s};
    // 7919 has no factor in common with 100,000, so each value from 0 to 99,999 comes up exactly
    // once, in scattered order. Employee 1 gets 7919 and with it the code 1007919, the name
    // ÇİĞDEM, the surname İBRAHİMOĞLU2639, GÖREV 39 and the wage 22,930.03.
    const int mixed = int(qint64(i) * 7919 % EmployeeCount);
    return {QString::number(1000000 + mixed),
            names[mixed % 7],
            names[mixed / 7 % 7] + u"OĞLU"_s + QString::number(mixed / 3),
            u"GÖREV %1"_s.arg(mixed % 40),
            Variant::Date(40000 + mixed % 5000),
            20000 + mixed * 0.37};
}

QStringList MakeSurnames() {
    QStringList surnames;
    for (int i = 0; i < EmployeeCount; ++i) surnames.append(MakeEmployee(i)[Surname - 1].Text());
    return surnames;
}

// A visible form with one grid, filled directly from memory, so no query is part of the times. The
// benchmarks act on it through keys or through calls of the grid and its view.
struct Window {
    explicit Window(bool filled = true) {
        // Made by the first window and kept for all later ones.
        [[maybe_unused]] static const auto* const company = new CompanySession<>;
        form->SetBounds(0, 0, WindowSize.width(), WindowSize.height());
        grid.SetParent(form.get());
        grid.SetAlign(TControl::alClient);
        grid.SaveLayoutEnable = false;
        TFieldDefs fields;
        for (int i = 1; i <= ColumnCount; ++i) {
            fields.push_back({u"F%1"_s.arg(i)});
            grid.StrColumns()->Add()->SetWidth(140);
        }
        grid.InitGrid2();
        view.BindFields(fields);
        // The columns get the same names, F1 to F6, as the fields bound above, which ties each
        // column to its value in the record.
        for (int i = 1; i <= ColumnCount; ++i) view.Column(i)->SetFieldName(u"F%1"_s.arg(i));
        // Items count from 0 and view columns from 1, so these lines and the next two set up the
        // same column.
        grid.StrColumns()->Item(Wage - 1)->ZDSType = zdstTutar;
        grid.StrColumns()->Item(Wage - 1)->ZDSVal = DefaultDecimals;
        view.Column(Wage)->SetEditor(TcxGridColumn::edCalculator);
        view.Column(Wage)->DisplayFormat = u"#,###,0.00;-#,###,0.00"_s;
        int next = 0;
        // The callback gets no index, so `next` counts the employees. An unfilled window asks for
        // 0 records.
        view.AppendRecords(filled ? EmployeeCount : 0, [&](std::vector<Variant>& record) {
            record = MakeEmployee(next++);
            return true;
        });
        form->Show();
        // Press sends its keys to the widget with the focus, so the grid needs it before a
        // benchmark starts.
        grid.SetFocus();
        grid.SetRow(0);
        ProcessPaintEvents();
    }
    static void ProcessPaintEvents() {
        // The second round handles what the first one has posted, such as a repaint after a change
        // of layout.
        for (int i = 0; i < 2; ++i) QCoreApplication::processEvents();
    }
    static void Press(Qt::Key key, Qt::KeyboardModifiers held = {}) {
        QKeyEvent event(QEvent::KeyPress, key, held);
        // Delivered at once, without the event queue, so the key has been handled when Press
        // returns. Some widget must have the focus.
        QCoreApplication::sendEvent(QApplication::focusWidget(), &event);
    }

    // The order matters: the grid is created with the form's pointer, and the view is taken from
    // the grid.
    std::unique_ptr<TForm> form{CreateComponent<TForm>()};
    TStrGrid2& grid = *new TStrGrid2(form.get());
    TcxGridTableView& view = *grid.View();
};

// --- Plain Qt, for comparison ---

class Texts : public QAbstractTableModel {
    int rowCount(const QModelIndex&) const override { return EmployeeCount; }
    int columnCount(const QModelIndex&) const override { return ColumnCount; }
    QVariant data(const QModelIndex& index, int role) const override {
        return role == Qt::DisplayRole ? texts_[index.row()] : QVariant();
    }
    QStringList texts_ = MakeSurnames();
};

void BarePage(benchmark::State& state) {
    Texts texts;
    QTableView table;
    table.setModel(&texts);
    table.resize(WindowSize);
    table.show();
    // The table gets the focus so that Press reaches it, as it reaches the grid in Page.
    table.setFocus();
    Window::ProcessPaintEvents();
    for (auto _ : state) {
        Window::Press(Qt::Key_PageDown);
        Window::ProcessPaintEvents();
    }
}

void BareSort(benchmark::State& state) {
    const QStringList surnames = MakeSurnames();
    for (auto _ : state) {
        // Starts each iteration from the unsorted list. QStringList shares its data until it is
        // changed, so the real copy is made when the sort begins, and is timed.
        QStringList sorted = surnames;
        std::stable_sort(sorted.begin(), sorted.end());
        benchmark::DoNotOptimize(sorted);
    }
}

void BareFilter(benchmark::State& state) {
    const QStringList surnames = MakeSurnames();
    for (auto _ : state) benchmark::DoNotOptimize(surnames.filter(u"şu"_s, Qt::CaseInsensitive));
}

// --- The suite's grid ---

void Page(benchmark::State& state) {
    Window window;
    for (auto _ : state) {
        window.Press(Qt::Key_PageDown);
        window.ProcessPaintEvents();
    }
}

void ToggleSortOrder(TcxGridColumn& column) {
    // A column that is unsorted or descending becomes ascending, so each call changes the order
    // and the view has to sort again. The painting belongs to the measured time.
    const bool ascends = column.SortOrder() == TcxGridColumn::soAscending;
    column.SetSortOrder(ascends ? TcxGridColumn::soDescending : TcxGridColumn::soAscending);
    Window::ProcessPaintEvents();
}

void Sort(benchmark::State& state, Column column) {
    Window window;
    for (auto _ : state) ToggleSortOrder(*window.view.Column(column));
}

void SortAllSelected(benchmark::State& state) {
    Window window;
    // Selects all rows, so that each sort has to carry 100,000 selected records along. The check
    // at the end shows that none was lost.
    window.Press(Qt::Key_A, Qt::ControlModifier);
    for (auto _ : state) ToggleSortOrder(*window.view.Column(Wage));
    if (window.view.SelectedRecords().size() != EmployeeCount) state.SkipWithError("rows are missing");
}

void Filter(benchmark::State& state, Column column, const QString& text) {
    Window window;
    TcxGridColumn& filtered = *window.view.Column(column);
    for (auto _ : state) {
        // Switches between the text and the text without its last letter, such as "2015" and
        // "201", so that each iteration filters anew.
        filtered.SetFilterText(filtered.FilterText() == text ? text.chopped(1) : text);
        window.ProcessPaintEvents();
    }
    // A filter that matches nothing would have hardly a row to show and would look fast. After six
    // iterations the shorter text is the one in force.
    if (window.view.RowCount() == 0) state.SkipWithError("nothing was found");
}

void Group(benchmark::State& state, Column column) {
    Window window;
    // The sum gives each group a total to work out. Grouping by job makes 40 groups of 2,500
    // employees, and grouping by code makes one for each employee.
    window.view.Column(Wage)->SetSummaryKind(TcxGridColumn::skSum);
    window.view.SetFooter(true);
    window.view.Column(column)->SetGroupIndex(0);
    for (auto _ : state) ToggleSortOrder(*window.view.Column(column));
}

void ToggleGroup(benchmark::State& state) {
    Window window;
    window.view.Column(Job)->SetGroupIndex(0);
    for (auto _ : state) {
        // Opens or closes the same group in turn, which shows or hides 2,500 employees.
        window.view.ToggleGroup(0);
        window.ProcessPaintEvents();
    }
}

void ListValues(benchmark::State& state) {
    Window window;
    for (auto _ : state) {
        window.grid.SelectAndFocusCell(0, Surname);
        // Alt+Down opens the list of the column's values. The surnames have at least 33,334
        // different ones, since mixed / 3 runs from 0 to 33,333.
        window.Press(Qt::Key_Down, Qt::AltModifier);
        window.ProcessPaintEvents();
        // Closed so that the next iteration has to open the list again. The call relies on the key
        // having opened a popup.
        QApplication::activePopupWidget()->close();
    }
}

void SearchColumn(benchmark::State& state) {
    Window window;
    for (auto _ : state) {
        // Goes back to the first row, so that the search never starts at its target.
        window.grid.SetRow(0);
        window.grid.ShowZelEdit(10);
        // The code of the last employee, 1092081, which is in the last row because the grid is not
        // sorted. This makes the way from the first row as long as it can be.
        window.grid.ZelEdit()->SetText(MakeEmployee(EmployeeCount - 1)[Code - 1].Text());
        window.grid.SetFocus();
        window.ProcessPaintEvents();
    }
    // Rows count from 0, so the last employee is in row 99,999.
    if (window.grid.Row() != EmployeeCount - 1) state.SkipWithError("not found");
}

void BestFit(benchmark::State& state) {
    Window window;
    for (auto _ : state) window.grid.ApplyBestFitColumns(true);
}

// Fills a grid that its layout has sorted, without an update around all the writes, as forms do.
void FillCellByCell(benchmark::State& state) {
    Window window(false);
    window.view.Column(Surname)->SetSortOrder(TcxGridColumn::soAscending);
    const QStringList surnames = MakeSurnames();
    for (auto _ : state) {
        window.grid.ClearAllLines();
        // This makes 600,000 single writes, and those to the surname column touch the column by
        // which the grid is sorted.
        for (int i = 0; i < EmployeeCount; ++i)
            for (int column = 1; column <= ColumnCount; ++column) window.grid.SetCells(column, i, surnames[i]);
        window.ProcessPaintEvents();
    }
}

// The three exporters have the same signature, so one function measures them all.
void Export(benchmark::State& state, decltype(&ExportGridToXlsx) write) {
    Window window;
    // The folder and the exported files are deleted when the benchmark ends.
    const QTemporaryDir folder;
    for (auto _ : state) write(window.view, folder.filePath(u"list"_s));
}

void RunSixTimes(benchmark::internal::Benchmark* run) { run->Unit(benchmark::kMillisecond)->Iterations(6); }
void RunHundredTimes(benchmark::internal::Benchmark* run) { run->Unit(benchmark::kMillisecond)->Iterations(100); }
// For the slowest work, where a single pass over all rows is enough to measure.
void RunOnce(benchmark::internal::Benchmark* run) { run->Unit(benchmark::kMillisecond)->Iterations(1); }

BENCHMARK(BarePage)->Apply(RunHundredTimes);
BENCHMARK(Page)->Apply(RunHundredTimes);
BENCHMARK(BareSort)->Apply(RunSixTimes);
// The second argument only labels the run in the report, as Sort/surnames. The third is the column
// passed to Sort.
BENCHMARK_CAPTURE(Sort, surnames, Surname)->Apply(RunSixTimes);
BENCHMARK_CAPTURE(Sort, codes, Code)->Apply(RunSixTimes);
BENCHMARK_CAPTURE(Sort, wages, Wage)->Apply(RunSixTimes);
BENCHMARK(SortAllSelected)->Apply(RunSixTimes);
BENCHMARK(BareFilter)->Apply(RunSixTimes);
BENCHMARK_CAPTURE(Filter, surnames, Surname, u"şu"_s)->Apply(RunSixTimes);
BENCHMARK_CAPTURE(Filter, dates, Entry, u"2015"_s)->Apply(RunSixTimes);
BENCHMARK_CAPTURE(Filter, wages, Wage, u"250"_s)->Apply(RunSixTimes);
BENCHMARK_CAPTURE(Group, jobs, Job)->Apply(RunSixTimes);
BENCHMARK_CAPTURE(Group, codes, Code)->Apply(RunSixTimes);
BENCHMARK(ToggleGroup)->Apply(RunSixTimes);
BENCHMARK(ListValues)->Apply(RunSixTimes);
BENCHMARK(SearchColumn)->Apply(RunSixTimes);
BENCHMARK(BestFit)->Apply(RunSixTimes);
BENCHMARK(FillCellByCell)->Apply(RunOnce);
BENCHMARK_CAPTURE(Export, xlsx, ExportGridToXlsx)->Apply(RunOnce);
BENCHMARK_CAPTURE(Export, html, ExportGridToHtml)->Apply(RunOnce);
BENCHMARK_CAPTURE(Export, text, ExportGridToText)->Apply(RunOnce);

}  // namespace

int main(int argc, char** argv) {
    // QApplication reads this when it is created, so it must be set first. Windows are then
    // painted in memory, without a display.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
