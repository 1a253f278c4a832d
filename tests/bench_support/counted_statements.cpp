/*
 * Counts statements by putting a driver between the module and the embedded database. The
 * constructor registers this driver under a provider name of its own, then offers a replacement
 * for the connection library whose settings name that provider. The driver opens the embedded one
 * and passes all calls on. The object, the registered factory and the drivers share the counter,
 * so it stays valid whichever of them ends first.
 */
#include "tests/bench_support/counted_statements.h"

#include <QScopedValueRollback>

#include "framework/data/connection_helpers.h"
#include "platform/data/driver.h"

namespace {

class CountingDriver : public SqlDriver {
public:
    CountingDriver(std::unique_ptr<SqlDriver> driver, std::shared_ptr<std::atomic<int>> count)
        : driver_(std::move(driver)), count_(std::move(count)) {}

    std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters) override {
        // Statements that a database file sends from within its own functions aren't counted, since a server would
        // execute them by itself.
        static thread_local int depth = 0;
        // The depth belongs to the thread, not to one driver: a statement that sends two more
        // while it executes adds 1, not 3.
        if (depth == 0) ++*count_;
        // Restored on exceptions too, or the thread would count nothing after a failed statement.
        const QScopedValueRollback<int> within(depth, depth + 1);
        return driver_->Execute(text, parameters);
    }
    qint64 RowsAffected() const override { return driver_->RowsAffected(); }
    void Begin() override { driver_->Begin(); }
    void Commit() override { driver_->Commit(); }
    void RollBack() override { driver_->RollBack(); }
    bool InTransaction() const override { return driver_->InTransaction(); }
    void SetCommandTimeout(int seconds) override { driver_->SetCommandTimeout(seconds); }
    void Cancel() override { driver_->Cancel(); }

private:
    const std::unique_ptr<SqlDriver> driver_;
    const std::shared_ptr<std::atomic<int>> count_;
};

const QString ConnectionLibrary = u"ZelDBXC.DLL"_s;

}  // namespace

CountedStatements::CountedStatements() {
    SqlDrivers::Register(u"Counted"_s, [count = count_](ConnectionSettings settings) {
        // The provider must be the first setting. Naming the embedded one keeps Open from coming
        // back to this factory.
        settings.values.front().second = u"Embedded"_s;
        return std::make_unique<CountingDriver>(SqlDrivers::Open(settings), count);
    });
    const auto usual = FindExport<GetZelvarDbxExport>(LoadOutsideLibrary(ConnectionLibrary), "GetZelvarDBX");
    connections_.emplace(ConnectionLibrary).Export<GetZelvarDbxExport>("GetZelvarDBX", [usual](auto&&... login) {
        DbxSettings settings = usual(std::forward<decltype(login)>(login)...);
        settings.ConnectionString.replace(u"Provider=Embedded"_s, u"Provider=Counted"_s);
        return settings;
    });
    FreeGeneralDll(ConnectionLibrarySlot);
}

// This runs before connections_ is destroyed, so the slot is freed while the replacement is still
// offered.
CountedStatements::~CountedStatements() { FreeGeneralDll(ConnectionLibrarySlot); }
