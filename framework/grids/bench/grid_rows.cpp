// Measures how long a clerk waits for a list of 100,000 employees, compared with the plain query.
//   build/quick/bin/grid_rows

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QElapsedTimer>
#include <QFile>
#include <thread>

#include "framework/data/xquery.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/controls/form.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"

namespace {

constexpr int EmployeeCount = 100000;
const QString Fields = u"ISYERI,SICILNO,ADI,SOYADI,GOREVI,GIRISTAR,SICUCRETI"_s;
const QString Statement = u"SELECT "_s + Fields + u" FROM TBLSICIL"_s;

void AddEmployees(SqlDriver& driver) {
    const QString names[] = {u"AYŞE"_s, u"MEHMET"_s, u"ÇİĞDEM"_s, u"IŞIK"_s, u"İBRAHİM"_s, u"ÖZGÜR"_s, u"ŞULE"_s};
    // One transaction around all the inserts saves a commit for each row.
    driver.Begin();
    // Employee 10, for example, gets the number 1000010, the name IŞIK (10 % 7 is 3) and the
    // surname MEHMET10 (10 / 7 % 7 is 1).
    for (int i = 0; i < EmployeeCount; ++i)
        driver.Execute(u"INSERT INTO TBLSICIL ("_s + Fields + u") VALUES (?,?,?,?,?,?,?)"_s,
                       std::vector<Variant>{u"01"_s, QString::number(1000000 + i), names[i % 7],
                                            names[i / 7 % 7] + QString::number(i % 1000), u"BÜRO MEMURU"_s,
                                            Variant::Date(40000 + i % 5000), 20000.0 + i % 30000});
    driver.Commit();
}

// The company is filled on the first call and shared by all benchmarks, so the inserts are paid
// for once. It is never deleted, so no destructor runs for it at exit.
CompanySession<>& Company() {
    static CompanySession<>* company = new CompanySession<>(AddEmployees);
    return *company;
}

double MemoryInUse() {
    QFile file(u"/proc/self/statm"_s);
    file.open(QIODevice::ReadOnly);
    // The second number in statm is the resident memory in pages, here taken as 4096 bytes each.
    // This works on Linux only.
    return file.readAll().split(' ')[1].toDouble() * 4096;
}

// Keeps the largest growth, which is that of the first run: later runs reuse the memory of the process.
void RecordMemoryGrowth(benchmark::State& state, double before) {
    benchmark::Counter& growth = state.counters["MB"];
    growth = std::max<double>(growth, (MemoryInUse() - before) / 1e6);
}

// A visible form with a source query and a grid tied to it, set up alike for both grid classes so
// that their times can be compared.
template <class Grid>
struct Window {
    Window() {
        Company();
        form->SetBounds(0, 0, 900, 700);
        source->TableName = u"TBLSICIL"_s;
        source->MasterFields()->Add(u"ISYERI"_s);
        source->MasterFields()->Add(u"SICILNO"_s);
        source->SQL()->SetText(Statement);
        grid->SetParent(form.get());
        grid->SetAlign(TControl::alClient);
        // One more than the seven fields. Only this grid class is given a column count.
        if constexpr (std::is_same_v<Grid, TZelvarGrid>) grid->SetColCount(8);
        for (const QString& field : Fields.split(u',')) {
            auto& column = *grid->StrColumns()->Add();
            column.DataField = field;
            column.SetTitle(field);
            column.SetWidth(110);
        }
        grid->SQL()->SetText(Statement);
        grid->SetSourceQuery(source);
        form->Show();
        // Handles the events of showing the window now, so that they don't fall into the first
        // measured iteration.
        QCoreApplication::processEvents();
    }
    // Members are built in this order, and the source and the grid both need the form's pointer.
    std::unique_ptr<TForm> form{CreateComponent<TForm>()};
    TXQuery* source = TXQuery::CreateWithDSSupport(form.get(), true);
    Grid* grid = new Grid(form.get());
};

void PlainQuery(benchmark::State& state) {
    Company();
    TXQuery connection(nullptr);
    connection.OpenForTestConnection();
    for (auto _ : state) {
        const double before = MemoryInUse();
        // Made inside the loop, so the time includes building the query and freeing its rows. The
        // memory is read while the rows are still held.
        TZelvarADOQuery rows;
        rows.Set_xqADOConnection(connection.DataBase());
        rows.SQL().SetText(Statement);
        rows.ZelvarOpen();
        benchmark::DoNotOptimize(rows.RecordCount());
        RecordMemoryGrowth(state, before);
    }
}

void QueryGridFirstRows(benchmark::State& state) {
    Window<TZelvarGrid> window;
    for (auto _ : state) {
        const double before = MemoryInUse();
        window.source->Open();
        window.form->Repaint();
        RecordMemoryGrowth(state, before);
        // Closing only prepares the next iteration, so it is not timed.
        state.PauseTiming();
        window.source->Close();
        state.ResumeTiming();
    }
}

void QueryGridPages(benchmark::State& state) {
    Window<TZelvarGrid> window;
    // Opened once, so each iteration pages on from where the last one stopped.
    window.source->Open();
    for (auto _ : state) {
        window.grid->RetrieveData(goPageDown);
        window.form->Repaint();
    }
}

void QueryGridEndAndTop(benchmark::State& state) {
    Window<TZelvarGrid> window;
    window.source->Open();
    for (auto _ : state) {
        // The pair ends at the top again, so each iteration starts from the same place.
        window.grid->RetrieveData(goBottom);
        window.grid->RetrieveData(goTop);
    }
}

// Measures until the first rows are drawn. "rows" is the number of rows loaded by then.
void AsyncGridFirstRows(benchmark::State& state) {
    Window<TZelvarGrid2> window;
    window.source->Open();
    for (auto _ : state) {
        int firstRows = 0;
        window.grid->OnAfterScroll = [&](TObject*) {
            // Passes over calls that come before there are rows, and those after the first
            // drawing, so the time and the row count belong to the first rows.
            if (firstRows > 0 || window.grid->RowCount() == 0) return;
            window.form->Repaint();
            firstRows = window.grid->RowCount();
        };
        // The rows arrive through events. The loop below sleeps until there are some, and ends
        // once the handler has set firstRows.
        window.grid->AsyncBinding = true;
        window.grid->Refresh();
        while (firstRows == 0) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        state.PauseTiming();
        state.counters["rows"] = firstRows;
        // Cleared before the grid is emptied, because the handler refers to a variable of this
        // iteration.
        window.grid->OnAfterScroll.Clear();
        window.grid->SetActive(false);
        window.grid->ClearAllLines();
        state.ResumeTiming();
    }
}

// "pause" is the longest time, in milliseconds, in which the window could not react to a key.
void AsyncGridInBackground(benchmark::State& state) {
    Window<TZelvarGrid2> window;
    window.source->Open();
    for (auto _ : state) {
        const double before = MemoryInUse();
        window.grid->AsyncBinding = true;
        window.grid->Refresh();
        double pause = 0;
        do {
            // Times one turn of the event loop. A key pressed during the turn would wait for its
            // end, so turns of 4, 12 and 6 ms give a pause of 12.
            QElapsedTimer turn;
            turn.start();
            QCoreApplication::processEvents();
            pause = std::max(pause, double(turn.nsecsElapsed()) / 1e6);
            // Lets other threads run between two turns, since processEvents returns at once when
            // nothing is pending.
            std::this_thread::yield();
        } while (window.grid->IsLoadingRows());
        // Overwritten by each iteration, so the report shows the pause of the last one.
        state.counters["pause"] = pause;
        RecordMemoryGrowth(state, before);
    }
    // Without this check, a load that stopped early would pass for a fast one.
    if (window.grid->RowCount() != EmployeeCount) state.SkipWithError("rows are missing");
}

void AsyncGridAllRows(benchmark::State& state) {
    Window<TZelvarGrid2> window;
    for (auto _ : state) {
        const double before = MemoryInUse();
        // Without async binding, Refresh is timed as the whole load, and the check after the loop
        // expects all rows without handling further events.
        window.grid->AsyncBinding = false;
        window.grid->Refresh();
        RecordMemoryGrowth(state, before);
    }
    if (window.grid->RowCount() != EmployeeCount) state.SkipWithError("rows are missing");
}

// The base class has built and shown the window before this constructor runs. Loading happens
// here, outside the timed loops of the benchmarks that use it.
struct LoadedWindow : Window<TZelvarGrid2> {
    LoadedWindow() {
        grid->AsyncBinding = false;
        grid->SetActive(true);
        source->Open();
    }
};

void AsyncGridScrolls(benchmark::State& state) {
    LoadedWindow window;
    int record = 0;
    for (auto _ : state) {
        // Jumps far enough to leave the visible rows. 997 has no factor in common with 100,000, so
        // no record comes twice within that many steps: after 99,700 comes 697.
        window.grid->View()->FocusRecord(record = (record + 997) % EmployeeCount);
        window.form->Repaint();
    }
}

void AsyncGridSorts(benchmark::State& state) {
    LoadedWindow window;
    // View columns count from 1, so this is SOYADI, the fourth field.
    TcxGridColumn& column = *window.grid->View()->Column(4);
    // The direction changes each time, so no iteration asks for the order that is already there.
    for (auto _ : state)
        column.SetSortOrder(column.SortOrder() == TcxGridColumn::soAscending ? TcxGridColumn::soDescending
                                                                             : TcxGridColumn::soAscending);
}

void AsyncGridFilters(benchmark::State& state) {
    LoadedWindow window;
    TcxGridColumn& column = *window.grid->View()->Column(4);
    // Two texts take turns, so each iteration sets a new filter. They occur in the surnames built
    // from ŞULE and ÇİĞDEM.
    for (auto _ : state) column.SetFilterText(column.FilterText() == u"şu" ? u"çi"_s : u"şu"_s);
}

void AsyncGridSearchesColumn(benchmark::State& state) {
    LoadedWindow window;
    // The first employee with this surname is number 5999: 5999 % 1000 is 999, and 5999 / 7 % 7 is
    // 3, which picks IŞIK.
    for (auto _ : state)
        ColumnSearch{*window.source, u"TBLSICIL"_s, {}, u"SOYADI"_s}.Find(
            u"IŞIK999"_s, [] { return RecordKey(); }, [] { return true; });
}

void AsyncGridFollowsForm(benchmark::State& state) {
    LoadedWindow window;
    int employee = 0;
    // The values follow the order of the master fields, ISYERI and then SICILNO. The first key
    // searched for is 1000997.
    for (auto _ : state)
        window.source->FindKey(
            {Variant(u"01"_s), Variant(QString::number(1000000 + (employee += 997) % EmployeeCount))});
}

// The iteration counts are fixed, so the benchmark library does not choose them by run time, and
// runs can be compared step for step.
BENCHMARK(PlainQuery)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(QueryGridFirstRows)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(QueryGridPages)->Unit(benchmark::kMillisecond)->Iterations(100);
BENCHMARK(QueryGridEndAndTop)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(AsyncGridFirstRows)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(AsyncGridInBackground)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(AsyncGridAllRows)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(AsyncGridScrolls)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK(AsyncGridSorts)->Unit(benchmark::kMillisecond)->Iterations(4);
BENCHMARK(AsyncGridFilters)->Unit(benchmark::kMillisecond)->Iterations(4);
BENCHMARK(AsyncGridSearchesColumn)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(AsyncGridFollowsForm)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace

int main(int argc, char** argv) {
    // Must be set before QApplication is created, which picks its platform then. No display is
    // needed.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
