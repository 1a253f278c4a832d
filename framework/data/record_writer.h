#pragma once

#include "framework/data/xquery.h"

// Adds rows to a table that the program keeps for itself: what was sent, who locked what. That needs no right of the
// user's, and a text that is too long for its column is cut: half a remark is better than no record.
class RecordWriter {
public:
    using Values = std::vector<std::pair<QString, Variant>>;

    explicit RecordWriter(const QString& table, const QString& sequence = {});

    // Gives the key of the new row, of a table with a sequence.
    int Insert(const Values& values);

private:
    TXQuery query_{nullptr};
};
