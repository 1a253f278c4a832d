#include "platform/data/embedded/embedded_rows.h"

#include <sqlite3.h>

#include "platform/data/embedded/engine_values.h"

namespace {

constexpr int UnknownTextSize = 255;

}  // namespace

EmbeddedRows::EmbeddedRows(Registry& registry, StatementPool::BorrowedStatement statement,
                           std::vector<SqlColumn> columns)
    : registry_(&registry),
      statement_(std::move(statement)),
      columns_(std::move(columns)),
      hasUnreadFirstRow_(statement_->Step()) {
    CompleteColumnTypes();
    if (hasUnreadFirstRow_)
        registry_->push_back(this);
    else
        StopReading();
}

EmbeddedRows::~EmbeddedRows() { StopReading(); }

void EmbeddedRows::StopReading() {
    statement_.Return();
    if (registry_) std::erase(*registry_, this);
    registry_ = nullptr;
}

// Sets the types that callers expect: a date column becomes a date-time column, and a column without a known type gets
// that of its first value.
void EmbeddedRows::CompleteColumnTypes() {
    for (size_t i = 0; i < columns_.size(); ++i) {
        SqlColumn& column = columns_[i];
        if (column.type == ftDate) column.type = ftDateTime;
        if (column.type == ftUnknown) {
            const int stored = hasUnreadFirstRow_ ? sqlite3_column_type(statement_.Handle(), int(i)) : SQLITE_NULL;
            column.type = stored == SQLITE_INTEGER || stored == SQLITE_FLOAT ? ftFloat
                          : stored == SQLITE_BLOB                            ? ftBlob
                                                                             : ftString;
        }
        if (column.type == ftString && column.size <= 0) column.size = UnknownTextSize;
        if (column.type != ftString) column.size = 0;
    }
}

bool EmbeddedRows::Next() {
    if (std::exchange(hasUnreadFirstRow_, false)) return true;
    if (!fetched_.empty()) {
        current_ = std::move(fetched_.front());
        fetched_.pop_front();
        return true;
    }
    if (error_) std::rethrow_exception(error_);
    if (!statement_) return false;
    if (statement_->Step()) return true;
    StopReading();
    return false;
}

Variant EmbeddedRows::Value(int column) {
    if (!current_.empty()) return current_[size_t(column)];
    return ColumnValue(statement_.Handle(), column, columns_[size_t(column)].type);
}

void EmbeddedRows::FetchAll() {
    const auto row = [&] {
        std::vector<Variant> values(columns_.size());
        for (size_t i = 0; i < values.size(); ++i)
            values[i] = ColumnValue(statement_.Handle(), int(i), columns_[i].type);
        return values;
    };
    try {
        // The current row must stay readable. If Next() hasn't been called yet, the first row is still to be returned.
        if (std::exchange(hasUnreadFirstRow_, false))
            fetched_.push_back(row());
        else
            current_ = row();
        while (statement_->Step()) fetched_.push_back(row());
    } catch (...) {
        error_ = std::current_exception();
    }
    StopReading();
}
