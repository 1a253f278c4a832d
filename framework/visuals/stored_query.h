#pragma once

#include "framework/data/xquery.h"
#include "platform/data/ado.h"

// Queries that users have written are kept without their first word, SELECT.

// The statement, without its comments, so that what runs is what was looked at. Raises EZelvarWarning when it is more
// than one statement, or could change anything.
QString StoredSelect(const QString& stored);

// The rows of one, read at once in the calling thread.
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
