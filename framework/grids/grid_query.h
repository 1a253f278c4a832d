#pragma once

#include <functional>

#include "framework/data/xquery.h"

class TCustomStrColumn;

// What TZelvarGrid and TZelvarGrid2 share for their own query and for the query that they follow.

// Removes the table from a field that is named TABLE.FIELD.
QString StripTablePrefix(const QString& field);

// The key fields of the record that a form edits, without those of its supplementary table.
QStringList KeyFieldsOf(const TXQuery& query);
using RecordKey = std::vector<Variant>;
// Reads the current record's key. Missing and empty fields become null.
RecordKey KeyOf(const TXQuery& query, const QStringList& fields);
bool IsSameKey(const RecordKey& a, const RecordKey& b);

void CopyConnectionSettings(TXQuery& query, const TXQuery& from);
// Copies the login and the key from the query that a grid follows. The table's name is only copied for grids named
// HRIntGrid_….
void CopySourceSettings(TXQuery& query, const TXQuery& source, const QString& gridName);

[[noreturn]] void RaiseOpeningFailed(const Exception& error);

// The field's text as a grid shows it, with numbers in the format of the column.
QString GridCellText(const TField& field, const TCustomStrColumn* column);

// Searches a column for what the user typed under its title, and moves the query to the record found. A text is found
// if it contains the input; among numbers and dates, the smallest one that isn't below the input is found.
struct ColumnSearch {
    TXQuery& query;
    QString table;
    QString filter;  // further SQL condition; may be empty
    QString column;
    TFieldType type = ftString;

    // Calls `findInGrid` when the table has no match, because the grid may show something else than the table stores,
    // such as a name instead of a code.
    void Find(const QString& text, const std::function<RecordKey()>& findInGrid,
              const std::function<bool()>& mayLeaveRecord) const;

private:
    RecordKey FindInTable(const QString& text) const;
    QString Value() const;
    QString Condition(const QString& text) const;  // empty when the text doesn't fit the column's type
};
