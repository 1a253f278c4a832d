#include <sqlite3.h>

#include "module/office/tests/large_month.h"

namespace {

std::atomic<qint64> Steps = 0;

// Adds the steps that SQLite needed for a finished statement. ANALYZE is left out, since it runs only now and then,
// when tables have grown.
int AddSteps(unsigned, void*, void* finished, void*) {
    auto* const statement = static_cast<sqlite3_stmt*>(finished);
    const int steps = sqlite3_stmt_status(statement, SQLITE_STMTSTATUS_VM_STEP, true);
    if (!QByteArrayView(sqlite3_sql(statement)).startsWith("ANALYZE")) Steps += steps;
    return 0;
}

int CountStepsOf(sqlite3* connection, const char**, const sqlite3_api_routines*) {
    return sqlite3_trace_v2(connection, SQLITE_TRACE_PROFILE, AddSteps, nullptr);
}

struct Run {
    const char* name;
    int (LargeMonth::*work)();
};
constexpr Run Runs[] = {
    {"Calculation", &LargeMonth::Calculation}, {"Register", &LargeMonth::Register},
    {"Payslips", &LargeMonth::Payslips},       {"BankFile", &LargeMonth::BankFile},
    {"Declaration", &LargeMonth::Declaration}, {"Voucher", &LargeMonth::Voucher},
    {"Difference", &LargeMonth::Difference},   {"PensionContributions", &LargeMonth::PensionContributions},
    {"Liability", &LargeMonth::Liability},     {"Closing", &LargeMonth::Closing},
};

std::vector<double> CountStepsPerEmployee(int employees) {
    LargeMonth month(employees, 1);
    std::vector<double> counts;
    for (const Run& run : Runs) {
        const qint64 before = Steps;
        EXPECT_TRUE(month.HasProcessedAll((month.*run.work)())) << run.name;
        counts.push_back(double(Steps - before) / month.Employees());
    }
    return counts;
}

// A statement that reads the whole month again for each group of employees takes long only in a large company. Its
// steps show this without a clock, and already with 1,000 employees.
TEST(LargeMonth, EmployeeCostsNoMoreInLargerCompany) {
    // The tests' second reading of each employee's rows would hide half of the growth.
    const QByteArray readsTwice = qgetenv("READ_ROWS_TWICE");
    qunsetenv("READ_ROWS_TWICE");
    const auto count = reinterpret_cast<void (*)()>(CountStepsOf);
    sqlite3_auto_extension(count);
    const auto restore = qScopeGuard([&] {
        sqlite3_cancel_auto_extension(count);
        qputenv("READ_ROWS_TWICE", readsTwice);
    });
    const std::vector<double> small = CountStepsPerEmployee(100), large = CountStepsPerEmployee(1'000);
    for (size_t i = 0; i < std::size(Runs); ++i) EXPECT_LT(large[i] / small[i], 1.3) << Runs[i].name;
}

}  // namespace
