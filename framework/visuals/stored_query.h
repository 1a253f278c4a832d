#pragma once

#include "framework/data/xquery.h"
#include "platform/data/ado.h"

// Queries written by users are stored without their first word, SELECT.

// Returns the complete statement without comments, so that exactly the text that was checked is run. Raises
// EZelvarWarning if it contains several statements or could change anything.
QString StoredSelect(const QString& stored);

// Runs a stored query in the calling thread and reads all its rows at once.
class StoredQuery {
public:
    // Without a connection string it runs on the session's database.
    explicit StoredQuery(const QString& stored, const QString& connectionString = {});
    TDataSet& Result() { return rows_; }

private:
    TXQuery session_{nullptr};
    TADOConnection outside_;
    TADOQuery rows_;
};
