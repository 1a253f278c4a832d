// Measures the import of a file of 50,000 lines for 10,000 employees with three years of history. For comparison, the
// same number of updates is sent without an import.

#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "module/inputs/files/attendance_file.h"
#include "module/inputs/files/values_file.h"
#include "platform/services/text_file.h"
#include "tests/support/payroll_desktop.h"

namespace {

constexpr int EmployeeCount = 10'000;
constexpr int Lines = 50'000;
constexpr ItemKey Overtime{Earning, 5};

void OpenCompany() {
    // A static local is initialized once, so the benchmarks share one database and the costly
    // growth isn't repeated.
    [[maybe_unused]] static auto* desktop = [] {
        auto* made = new PayrollDesktop(CreateSampleCompany);  // lives as long as the program
        made->Grow(EmployeeCount, 36);
        return made;
    }();
}

QString NumberOf(int line) { return QString::number(FirstCopy + line % EmployeeCount); }

// Each run imports other hours, so every payroll line has to be written.
void MeasureImport(benchmark::State& state, const std::function<void(BatchRun&, TextImport&)>& import) {
    OpenCompany();
    // Static, so the count goes on over repeated calls and over both file benchmarks instead of
    // starting again with hours already stored.
    static int hours = 0;
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"veri.txt"_s);
    for (auto _ : state) {
        // Building and writing the file is kept out of the measured time.
        state.PauseTiming();
        QString text;
        for (int line = 0; line < Lines; ++line)
            text += u"01;%1;%2,50\r\n"_s.arg(NumberOf(line)).arg(hours + line / EmployeeCount, 4, 10, QChar(u'0'));
        ++hours;
        WriteTextFile(path, text);
        state.ResumeTiming();
        BatchRun run({});
        TextImport file(path);
        import(run, file);
        state.SetLabel(file.Summary().toStdString());
    }
}

void ImportAttendanceFile(benchmark::State& state) {
    // Columns count from 1: company in 1-2, employee in 4-9, figure in 11-17. This holds only
    // while employee numbers have six digits.
    const AttendanceLayout layout{{1, 2}, {4, 6}, u"SICILNO"_s, {{.column = {11, 7}, .decimals = 2, .item = Overtime}}};
    // Adding is required here, since without it ImportLine rejects the second to fifth line of
    // each employee.
    MeasureImport(
        state, [&](BatchRun& run, TextImport& file) { ImportAttendance(run, file, layout, {.addsToStored = true}); });
}
BENCHMARK(ImportAttendanceFile)->Unit(benchmark::kMillisecond);

void ImportValuesFile(benchmark::State& state) {
    MeasureImport(state, [](BatchRun& run, TextImport& file) {
        ImportValues(run, file, {.item = Overtime, .separator = u';', .isValue = true});
    });
}
BENCHMARK(ImportValuesFile)->Unit(benchmark::kMillisecond);

// All updates of a run share one transaction, so the time contains a single commit.
void BareUpdates(benchmark::State& state) {
    OpenCompany();
    const CompanyMonth month = CompanyMonth::Current();
    for (auto _ : state) {
        ConnTransaction transaction;
        TXQuery query(nullptr);
        for (int line = 0; line < Lines; ++line)
            query.Execute(LineUpdate(month.Employee(NumberOf(line)), Overtime, LineAmounts{line / 100.0, line * 2.8}));
        transaction.Commit();
    }
}
BENCHMARK(BareUpdates)->Unit(benchmark::kMillisecond);

}  // namespace
