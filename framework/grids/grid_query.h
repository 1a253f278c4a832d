#pragma once

#include <functional>

#include "framework/data/xquery.h"

class TCustomStrColumn;

// What both query grids do with their own query and with the one they follow.

// A field may be named with its table.
QString StripTablePrefix(const QString& field);

// The key fields of the record that a form edits, without those of its supplementary table.
QStringList KeyFieldsOf(const TXQuery& query);
using RecordKey = std::vector<Variant>;
// Empty fields as null.
RecordKey KeyOf(const TXQuery& query, const QStringList& fields);
bool IsSameKey(const RecordKey& a, const RecordKey& b);

void CopyConnectionSettings(TXQuery& query, const TXQuery& from);
// The login and the key of the query that a grid follows. Only the grids of some forms read its table as well.
void CopySourceSettings(TXQuery& query, const TXQuery& source, const QString& gridName);

[[noreturn]] void RaiseOpeningFailed(const Exception& error);

// As a grid shows it; numbers as the column wants them.
QString GridCellText(const TField& field, const TCustomStrColumn* column);

// What the user typed under a title: moves the query to the first record whose column has it, texts anywhere, of
// numbers and dates the next from that value on.
struct ColumnSearch {
    TXQuery& query;
    QString table;
    QString filter;  // may be empty
    QString column;
    TFieldType type = ftString;

    // What the table doesn't have may stand in the list all the same: a name that is shown for a code.
    void Find(const QString& text, const std::function<RecordKey()>& findInGrid,
              const std::function<bool()>& mayLeaveRecord) const;

private:
    RecordKey FindInTable(const QString& text) const;
    QString Value() const;
    QString Condition(const QString& text) const;  // empty when the text is no value of the column
};
