#pragma once

#include <functional>
#include <memory>

#include "platform/runtime/text.h"

class TDataSet;

// How the session's own parts reach its database: through the queries of the data layer, which stands on this folder
// and enters itself here at start.
struct SessionData {
    // The rows of a select, on the first one.
    std::function<std::unique_ptr<TDataSet>(const QString& select)> select;
    // Sends a statement unchanged.
    std::function<void(const QString& statement)> execute;
    // The open query of a parameter table, by its number; null when it cannot be read.
    std::function<TDataSet*(int table)> cachedParameters;
};
SessionData& DataLayer();

// The same; an error while there is no data layer.
std::unique_ptr<TDataSet> SelectRows(const QString& select);
void ExecuteStatement(const QString& statement);
TDataSet* CachedParameters(int table);
