#pragma once

#include <functional>
#include <memory>

#include "platform/runtime/text.h"

class TDataSet;

// How the session's own parts reach its database: through the queries of the data layer, which stands on this folder
// and enters itself here at start.
struct SessionData {
    std::function<std::unique_ptr<TDataSet>(const QString& select)> select;
    std::function<void(const QString& statement)> execute;  // sent unchanged
};
SessionData& DataLayer();

// The rows of a select, on the first one.
std::unique_ptr<TDataSet> SelectRows(const QString& select);
void ExecuteStatement(const QString& statement);
