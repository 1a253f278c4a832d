#pragma once

#include "framework/data/xquery.h"

// Adds rows to the program's own tables, such as those of sent messages and of locks. The user needs no right for that.
// A text that is too long for its column is cut, because a shortened entry is better than none.
class RecordWriter {
public:
    using Values = std::vector<std::pair<QString, Variant>>;

    explicit RecordWriter(const QString& table, const QString& sequence = {});

    // Returns the key of the new row if the table has a sequence.
    int Insert(const Values& values);

private:
    TXQuery query_{nullptr};
};
