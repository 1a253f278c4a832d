#pragma once

#include <deque>

#include "platform/data/driver.h"
#include "platform/data/embedded/engine.h"

// The rows of a select, read from the engine one by one. Unlike SQL Server, the engine can't change a table while a
// select on it is open. So before each write, the driver calls FetchAll to read the remaining rows.
class EmbeddedRows : public SqlRows {
public:
    using Registry = std::vector<EmbeddedRows*>;

    // The values of `statement` are already bound.
    EmbeddedRows(Registry& registry, StatementPool::BorrowedStatement statement, std::vector<SqlColumn> columns);
    ~EmbeddedRows() override;

    const std::vector<SqlColumn>& Columns() const override { return columns_; }
    bool Next() override;
    Variant Value(int column) override;
    void FetchAll();  // an error is raised only when Next() reaches it

private:
    void StopReading();  // also removes this object from the registry
    void CompleteColumnTypes();

    Registry* registry_;
    StatementPool::BorrowedStatement statement_;
    std::vector<SqlColumn> columns_;
    bool hasUnreadFirstRow_;
    std::deque<std::vector<Variant>> fetched_;
    std::vector<Variant> current_;
    std::exception_ptr error_;
};
