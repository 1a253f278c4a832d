// Measures how long it takes to write 100,000 rows of 4 texts and 16 amounts from a query into the classic book, and
// from there to an XLSX file. Compares that with the same query and only the library that writes the file.

#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <xlsxwriter.h>

#include <QApplication>
#include <QTemporaryDir>

#include "framework/data/sql.h"
#include "framework/reports/rapor_book.h"
#include "platform/controls/form.h"
#include "tests/support/company_session.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr int RowCount = 100'000;
constexpr int Texts = 4;
constexpr int Columns = 20;

// Cross joins five sets of ten digits into N from 0 to 99,999. There is no ORDER BY, so the order
// of the rows is left to the server; the benchmarks depend only on their number.
QString Query() {
    const QString digits =
        u"(SELECT 0 N UNION ALL SELECT 1 UNION ALL SELECT 2 UNION ALL SELECT 3 UNION ALL SELECT 4 UNION ALL "
        "SELECT 5 UNION ALL SELECT 6 UNION ALL SELECT 7 UNION ALL SELECT 8 UNION ALL SELECT 9)"_s;
    QStringList columns;
    // arg() replaces both places of %1, so the offset and the column name agree: i = 4 gives
    // CAST(N * 1.25 + 4 AS FLOAT) C4, which is 16.5 for N = 10.
    for (int i = 0; i < Columns; ++i)
        columns += (i < Texts ? u"'Ayşe Çağlayan ' + CAST(N + %1 AS VARCHAR(10)) C%1"_s
                              : u"CAST(N * 1.25 + %1 AS FLOAT) C%1"_s)
                       .arg(i);
    return Sql(
        u"SELECT %1 FROM (SELECT A.N + 10 * B.N + 100 * C.N + 1000 * D.N + 10000 * E.N N FROM %2 A, %2 B, %2 C, %2 D, "
        u"%2 E) T",
        Raw(columns.join(u',')), Raw(digits));
}

// The peak belongs to the whole process and can't fall, so a later benchmark shows at least the
// value of an earlier one. Linux counts it in kilobytes.
void RecordPeakMemory(benchmark::State& state) {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    state.counters["peak MB"] = double(usage.ru_maxrss) / 1024;
}

void WriteWithLibraryOnly(benchmark::State& state) {
    const QTemporaryDir folder;
    for (auto _ : state) {
        // The library then keeps only the current row in memory, which requires writing the rows
        // from top to bottom.
        lxw_workbook_options streams = {.constant_memory = LXW_TRUE};
        lxw_workbook* const book = workbook_new_opt(folder.filePath(u"a.xlsx"_s).toUtf8().constData(), &streams);
        lxw_worksheet* const sheet = workbook_add_worksheet(book, nullptr);
        lxw_format* const amount = workbook_add_format(book);
        // The same number format as in WriteThroughBook, so that both files carry formatted
        // amounts.
        format_set_num_format(amount, "#,##0.00");
        lxw_row_t row = 0;
        for (const TXQuery& values : Rows(Query())) {
            for (lxw_col_t col = 0; col < Texts; ++col)
                worksheet_write_string(sheet, row, col, values.Field(col)->AsString().toUtf8().constData(), nullptr);
            for (lxw_col_t col = Texts; col < Columns; ++col)
                worksheet_write_number(sheet, row, col, values.Field(col)->AsFloat(), amount);
            ++row;
        }
        // Closing writes the file and frees the workbook. As row is raised after each record, it
        // equals the number of records here.
        if (workbook_close(book) != LXW_NO_ERROR || row != RowCount) state.SkipWithError("not written");
    }
    RecordPeakMemory(state);
}

void WriteThroughBook(benchmark::State& state) {
    const QTemporaryDir folder;
    for (auto _ : state) {
        // Created inside the loop, so each pass starts with an empty book.
        TForm form(nullptr);
        IRaporBook& book = *CreateRaporBook(&form, true);
        // The format is set once for the full height of the amount columns, before the rows
        // arrive, instead of cell by cell.
        book.SetSelection(1, Texts + 1, book.MaxRow(), Columns);
        book.SetNumberFormat(u"#,##0.00"_s);
        int row = 0;
        for (const TXQuery& values : Rows(Query())) {
            // The book counts from 1, unlike the library, so row is raised before the cells are
            // written and ends as the number of the last row, which SetColWidthAuto needs.
            ++row;
            for (int col = 0; col < Texts; ++col) book.SetTextRC(row, col + 1, values.Field(col)->AsString());
            for (int col = Texts; col < Columns; ++col) book.SetNumberRC(row, col + 1, values.Field(col)->AsFloat());
        }
        book.SetColWidthAuto(1, 1, row, Columns, false);
        book.Write(folder.filePath(u"a.xlsx"_s), IRaporBook::SpreadsheetFile);
    }
    RecordPeakMemory(state);
}

}  // namespace

// Registered first, so the memory used by the book can't raise the peak reported for the library.
BENCHMARK(WriteWithLibraryOnly)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteThroughBook)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    // QApplication reads this when it is created, so the order matters. No display is needed then.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const TemporaryHome home;
    const QApplication application(argc, argv);
    const CompanySession<> company;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
