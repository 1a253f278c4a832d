#pragma once

#include <deque>

#include "platform/data/driver.h"
#include "platform/data/embedded/engine.h"

// Rows of a select as the engine finds them. The engine cannot change a table under an open select as a server can:
// before anything is written the driver has them fetch what is left.
class EmbeddedRows : public SqlRows {
public:
    using Registry = std::vector<EmbeddedRows*>;

    // The statement has its values and may stand on its first row.
    EmbeddedRows(Registry& registry, StatementPool::BorrowedStatement statement, std::vector<SqlColumn> columns);
    ~EmbeddedRows() override;

    const std::vector<SqlColumn>& Columns() const override { return columns_; }
    bool Next() override;
    Variant Value(int column) override;
    void FetchAll();  // an error waits for whoever reads up to it

private:
    void StopReading();  // the registry
    void CompleteColumnTypes();

    Registry* registry_;
    StatementPool::BorrowedStatement statement_;
    std::vector<SqlColumn> columns_;
    bool hasUnreadFirstRow_;
    std::deque<std::vector<Variant>> fetched_;
    std::vector<Variant> current_;
    std::exception_ptr error_;
};
