// Registers the functions through which the session reads and writes the database.

#include "framework/data/xquery.h"
#include "framework/foundation/session_data.h"

namespace {

std::unique_ptr<TDataSet> Select(const QString& select) {
    auto rows = std::make_unique<TXQuery>(nullptr);
    rows->RecSQL(SQLWithNoLock(select));
    return rows;
}

void Execute(const QString& statement) {
    TXQuery query(nullptr);
    query.DDLStatement = true;
    query.Execute(statement);
}

const bool isRegistered = [] {
    DataLayer().select = Select;
    DataLayer().execute = Execute;
    return true;
}();

}  // namespace
