// What a clerk does with a list of 100,000 employees that is there already, each time up to the painted window. Beside
// it the bare work: a table of the toolkit that is painted, a sort of the same texts, a search through them.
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

constexpr int Employees = 100000;
constexpr QSize WindowSize(900, 700);
enum Column { Code = 1, Name, Surname, Job, Entry, Wage, ColumnCount = Wage };

// In no order, and with nearly as many different codes, surnames and wages as there are people.
std::vector<Variant> Employee(int i) {
    static const QString names[] = {u"AYŞE"_s,    u"MEHMET"_s, u"ÇİĞDEM"_s, u"IŞIK"_s,
                                    u"İBRAHİM"_s, u"ÖZGÜR"_s,  u"ŞULE"_s};
    const int mixed = int(qint64(i) * 7919 % Employees);
    return {QString::number(1000000 + mixed),
            names[mixed % 7],
            names[mixed / 7 % 7] + u"OĞLU"_s + QString::number(mixed / 3),
            u"GÖREV %1"_s.arg(mixed % 40),
            Variant::Date(40000 + mixed % 5000),
            20000 + mixed * 0.37};
}

QStringList Surnames() {
    QStringList surnames;
    for (int i = 0; i < Employees; ++i) surnames.append(Employee(i)[Surname - 1].Text());
    return surnames;
}

struct Window {
    explicit Window(bool filled = true) {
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
        for (int i = 1; i <= ColumnCount; ++i) view.Column(i)->SetFieldName(u"F%1"_s.arg(i));
        grid.StrColumns()->Item(Wage - 1)->ZDSType = zdstTutar;
        grid.StrColumns()->Item(Wage - 1)->ZDSVal = UsualDecimals;
        view.Column(Wage)->SetEditor(TcxGridColumn::edCalculator);
        view.Column(Wage)->DisplayFormat = u"#,###,0.00;-#,###,0.00"_s;
        int next = 0;
        view.AppendRecords(filled ? Employees : 0, [&](std::vector<Variant>& record) {
            record = Employee(next++);
            return true;
        });
        form->Show();
        grid.SetFocus();
        grid.SetRow(0);
        Paint();
    }
    static void Paint() {
        for (int i = 0; i < 2; ++i) QCoreApplication::processEvents();
    }
    static void Press(Qt::Key key, Qt::KeyboardModifiers held = {}) {
        QKeyEvent event(QEvent::KeyPress, key, held);
        QCoreApplication::sendEvent(QApplication::focusWidget(), &event);
    }

    std::unique_ptr<TForm> form{CreateComponent<TForm>()};
    TStrGrid2& grid = *new TStrGrid2(form.get());
    TcxGridTableView& view = *grid.View();
};

// --- Bare ---

class Texts : public QAbstractTableModel {
    int rowCount(const QModelIndex&) const override { return Employees; }
    int columnCount(const QModelIndex&) const override { return ColumnCount; }
    QVariant data(const QModelIndex& index, int role) const override {
        return role == Qt::DisplayRole ? texts_[index.row()] : QVariant();
    }
    QStringList texts_ = Surnames();
};

void BarePage(benchmark::State& state) {
    Texts texts;
    QTableView table;
    table.setModel(&texts);
    table.resize(WindowSize);
    table.show();
    table.setFocus();
    Window::Paint();
    for (auto _ : state) {
        Window::Press(Qt::Key_PageDown);
        Window::Paint();
    }
}

void BareSort(benchmark::State& state) {
    const QStringList surnames = Surnames();
    for (auto _ : state) {
        QStringList sorted = surnames;
        std::stable_sort(sorted.begin(), sorted.end());
        benchmark::DoNotOptimize(sorted);
    }
}

void BareFilter(benchmark::State& state) {
    const QStringList surnames = Surnames();
    for (auto _ : state) benchmark::DoNotOptimize(surnames.filter(u"şu"_s, Qt::CaseInsensitive));
}

// --- The grid ---

void Page(benchmark::State& state) {
    Window window;
    for (auto _ : state) {
        window.Press(Qt::Key_PageDown);
        window.Paint();
    }
}

void Turn(TcxGridColumn& column) {
    const bool ascends = column.SortOrder() == TcxGridColumn::soAscending;
    column.SetSortOrder(ascends ? TcxGridColumn::soDescending : TcxGridColumn::soAscending);
    Window::Paint();
}

void Sort(benchmark::State& state, Column column) {
    Window window;
    for (auto _ : state) Turn(*window.view.Column(column));
}

void SortAllSelected(benchmark::State& state) {
    Window window;
    window.Press(Qt::Key_A, Qt::ControlModifier);
    for (auto _ : state) Turn(*window.view.Column(Wage));
    if (window.view.SelectedRecords().size() != Employees) state.SkipWithError("rows are missing");
}

void Filter(benchmark::State& state, Column column, const QString& text) {
    Window window;
    TcxGridColumn& filtered = *window.view.Column(column);
    for (auto _ : state) {
        filtered.SetFilterText(filtered.FilterText() == text ? text.chopped(1) : text);
        window.Paint();
    }
    if (window.view.RowCount() == 0) state.SkipWithError("nothing was found");
}

void Group(benchmark::State& state, Column column) {
    Window window;
    window.view.Column(Wage)->SetSummaryKind(TcxGridColumn::skSum);
    window.view.SetFooter(true);
    window.view.Column(column)->SetGroupIndex(0);
    for (auto _ : state) Turn(*window.view.Column(column));
}

void ToggleGroup(benchmark::State& state) {
    Window window;
    window.view.Column(Job)->SetGroupIndex(0);
    for (auto _ : state) {
        window.view.ToggleGroup(0);
        window.Paint();
    }
}

void ListValues(benchmark::State& state) {
    Window window;
    for (auto _ : state) {
        window.grid.SelectAndFocusCell(0, Surname);
        window.Press(Qt::Key_Down, Qt::AltModifier);
        window.Paint();
        QApplication::activePopupWidget()->close();
    }
}

void FindUnderATitle(benchmark::State& state) {
    Window window;
    for (auto _ : state) {
        window.grid.SetRow(0);
        window.grid.ShowZelEdit(10);
        window.grid.ZelEdit()->SetText(Employee(Employees - 1)[Code - 1].Text());
        window.grid.SetFocus();
        window.Paint();
    }
    if (window.grid.Row() != Employees - 1) state.SkipWithError("not found");
}

void BestFit(benchmark::State& state) {
    Window window;
    for (auto _ : state) window.grid.ApplyBestFitColumns(true);
}

// Into a grid that a layout has sorted, without an update around it, as forms do.
void FillCellByCell(benchmark::State& state) {
    Window window(false);
    window.view.Column(Surname)->SetSortOrder(TcxGridColumn::soAscending);
    const QStringList surnames = Surnames();
    for (auto _ : state) {
        window.grid.ClearAllLines();
        for (int i = 0; i < Employees; ++i)
            for (int column = 1; column <= ColumnCount; ++column) window.grid.SetCells(column, i, surnames[i]);
        window.Paint();
    }
}

void Export(benchmark::State& state, decltype(&ExportGridToXlsx) write) {
    Window window;
    const QTemporaryDir folder;
    for (auto _ : state) write(window.view, folder.filePath(u"list"_s));
}

void Few(benchmark::internal::Benchmark* run) { run->Unit(benchmark::kMillisecond)->Iterations(6); }
void Many(benchmark::internal::Benchmark* run) { run->Unit(benchmark::kMillisecond)->Iterations(100); }
void Once(benchmark::internal::Benchmark* run) { run->Unit(benchmark::kMillisecond)->Iterations(1); }

BENCHMARK(BarePage)->Apply(Many);
BENCHMARK(Page)->Apply(Many);
BENCHMARK(BareSort)->Apply(Few);
BENCHMARK_CAPTURE(Sort, surnames, Surname)->Apply(Few);
BENCHMARK_CAPTURE(Sort, codes, Code)->Apply(Few);
BENCHMARK_CAPTURE(Sort, wages, Wage)->Apply(Few);
BENCHMARK(SortAllSelected)->Apply(Few);
BENCHMARK(BareFilter)->Apply(Few);
BENCHMARK_CAPTURE(Filter, surnames, Surname, u"şu"_s)->Apply(Few);
BENCHMARK_CAPTURE(Filter, dates, Entry, u"2015"_s)->Apply(Few);
BENCHMARK_CAPTURE(Filter, wages, Wage, u"250"_s)->Apply(Few);
BENCHMARK_CAPTURE(Group, jobs, Job)->Apply(Few);
BENCHMARK_CAPTURE(Group, codes, Code)->Apply(Few);
BENCHMARK(ToggleGroup)->Apply(Few);
BENCHMARK(ListValues)->Apply(Few);
BENCHMARK(FindUnderATitle)->Apply(Few);
BENCHMARK(BestFit)->Apply(Few);
BENCHMARK(FillCellByCell)->Apply(Once);
BENCHMARK_CAPTURE(Export, xlsx, ExportGridToXlsx)->Apply(Once);
BENCHMARK_CAPTURE(Export, html, ExportGridToHtml)->Apply(Once);
BENCHMARK_CAPTURE(Export, text, ExportGridToText)->Apply(Once);

}  // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
