#pragma once

#include <functional>
#include <memory>

#include "platform/runtime/text.h"

class TDataSet;

// Database access for the session's own code in this folder. The data layer is built on this folder, so it registers
// its functions here at start.
struct SessionData {
    // Runs a SELECT and returns its rows, with the first one as current row.
    std::function<std::unique_ptr<TDataSet>(const QString& select)> select;
    // Sends a statement to the database unchanged.
    std::function<void(const QString& statement)> execute;
    // Returns the open query of a parameter table by the table's number, or null when the table can't be read.
    std::function<TDataSet*(int table)> cachedParameters;
};
SessionData& DataLayer();

// Call the registered functions. They raise an error while there is no data layer.
std::unique_ptr<TDataSet> SelectRows(const QString& select);
void ExecuteStatement(const QString& statement);
TDataSet* CachedParameters(int table);
