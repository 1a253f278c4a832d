// Measures a report book with 100,000 rows of 4 texts and 16 amounts, and the same values in plain vectors.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <QApplication>
#include <QWidget>

#include "framework/reports/rapor_book_dev_x.h"
#include "platform/controls/form.h"
#include "platform/workbook/cell_area.h"
#include "tests/support/company_session.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr int Rows = 100'000;
constexpr int Texts = 4;
constexpr int Columns = 20;

// Owner of the book under test. Its answers don't depend on the column, so no column setup enters
// the measurement.
class TReportForm : public TForm, public IRaporBookOwner {
public:
    TReportForm() : TForm(nullptr) {
        SetWidth(1600);
        SetHeight(900);
    }
    TZDSType GetZDSKolon(int) override { return zdstTutar; }
    QString GetNumberFormat(const QString&, TZDSType, int) override { return u"#,###,0.00"_s; }
    bool DuzeltmeHakki() override { return true; }

    // Initialised before the constructor body runs, so the book exists when the form gets its
    // size. Nothing in this class deletes it; the form is passed to it as its owner.
    IRaporBook& Book = *new TRaporBookDevX(this);
};

// Builds a new string at each call, so the vectors hold separate texts rather than shared copies
// of one.
QString TextAt(int row, int col) { return u"Ayşe Çağlayan "_s + QString::number(row + col); }
double AmountAt(int row, int col) { return row * 1.25 + col; }

// Large blocks are mapped outside the heap and counted separately by the C library, so both
// numbers are needed.
double MegabytesInUse() {
    const auto heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / 1e6;
}

// Rows and columns of the book count from 1: texts go to columns 1 to 4 and amounts to 5 to 20.
void Fill(IRaporBook& book) {
    for (int row = 1; row <= Rows; ++row) {
        for (int col = 1; col <= Texts; ++col) book.SetTextRC(row, col, TextAt(row, col));
        for (int col = Texts + 1; col <= Columns; ++col) book.SetNumberRC(row, col, AmountAt(row, col));
    }
}

// The baseline for Write: the same values with no more than two vectors per row around them.
void WriteToVectors(benchmark::State& state) {
    struct Row {
        std::vector<QString> texts;
        std::vector<double> amounts;
    };
    for (auto _ : state) {
        const double before = MegabytesInUse();
        std::vector<Row> rows;
        for (int row = 1; row <= Rows; ++row) {
            Row& added = rows.emplace_back();
            // Reserving the exact size keeps spare capacity of the inner vectors out of the memory
            // count. The outer vector grows freely, so its spare room is included.
            added.texts.reserve(Texts);
            added.amounts.reserve(Columns - Texts);
            for (int col = 1; col <= Texts; ++col) added.texts.push_back(TextAt(row, col));
            for (int col = Texts + 1; col <= Columns; ++col) added.amounts.push_back(AmountAt(row, col));
        }
        // Read while the rows are still alive. Each iteration overwrites the counter, so the last
        // one is reported.
        state.counters["MB"] = MegabytesInUse() - before;
    }
}

void Write(benchmark::State& state) {
    for (auto _ : state) {
        TReportForm form;
        // Taken after the form and its empty book exist, so the counter shows the cells alone,
        // while the time includes creating the form.
        const double before = MegabytesInUse();
        Fill(form.Book);
        state.counters["MB"] = MegabytesInUse() - before;
    }
}

void FitColumns(benchmark::State& state) {
    TReportForm form;
    // Filling happens before the loop and is therefore not timed.
    Fill(form.Book);
    for (auto _ : state) form.Book.SetColWidthAuto(1, 1, Rows, Columns, false);
}

void FormatAllCells(benchmark::State& state) {
    TReportForm form;
    Fill(form.Book);
    form.Book.SetSelection(1, 1, form.Book.MaxRow(), form.Book.MaxCol());
    // Switching between bold and normal makes each pass a real change of the selected cells.
    for (auto _ : state) form.Book.SetFontBold(!form.Book.FontBold());
}

void RecalculateColumnSum(benchmark::State& state) {
    TReportForm form;
    Fill(form.Book);
    form.Book.SetFormulaRC(Rows, Texts, u"SUM(%1:%1)"_s.arg(ColumnLetters(Texts + 1)));
    for (auto _ : state) {
        form.Book.SetNumberRC(1, Texts + 2, 1);
        benchmark::DoNotOptimize(form.Book.GetNumberRC(Rows + 1, Texts + 1));
    }
}

// The argument 1 selects all cells, 0 only the first ones.
void SelectAndDraw(benchmark::State& state) {
    TReportForm form;
    Fill(form.Book);
    form.Book.SetColWidthAuto(1, 1, Rows, Columns, false);
    form.Show();
    // Handles the events of showing the form here, so that they don't fall into the first timed
    // pass.
    QCoreApplication::processEvents();
    const int last = state.range(0) ? form.Book.MaxRow() : 1;
    int first = 1;
    for (auto _ : state) {
        // Alternates between 2 and 1 (3 - 1 = 2, 3 - 2 = 1), so each pass selects a different area
        // from the one before.
        first = 3 - first;
        form.Book.SetSelection(1, first, last, last);
        form.Book.Refresh();
    }
}

}  // namespace

BENCHMARK(WriteToVectors)->Unit(benchmark::kMillisecond);
BENCHMARK(Write)->Unit(benchmark::kMillisecond);
BENCHMARK(FitColumns)->Unit(benchmark::kMillisecond);
BENCHMARK(FormatAllCells)->Unit(benchmark::kMillisecond);
BENCHMARK(RecalculateColumnSum)->Unit(benchmark::kMillisecond);
BENCHMARK(SelectAndDraw)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    // Has to be set before QApplication is created, which picks its platform plugin then. The
    // benchmark needs no display this way.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const TemporaryHome home;
    const QApplication application(argc, argv);
    const CompanySession<> company;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
