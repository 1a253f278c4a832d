#pragma once

#include "platform/runtime/text.h"

class TStrGrid2;

// One row of a TStrGrid2 as a list of texts.
class TRowsManager {
public:
    TRowsManager(int RowIndex, TStrGrid2& OwnerGrid) : row_(RowIndex), grid_(OwnerGrid) {}

    void Add(const QString& value);  // writes into the grid's column LastCol, then advances LastCol
    QString GetString(int columnIndex) const;
    void SetString(int columnIndex, const QString& value);
    // Rows have no objects: these two read and write the texts.
    QString GetObjects(int columnIndex) const { return GetString(columnIndex); }
    void SetObjects(int columnIndex, const QString& value) { SetString(columnIndex, value); }
    void SetText(const QString& Value);  // one line for each column; surplus lines are ignored
    void Clear();
    int IndexOf(const QString& value) const;  // the last column with this text; -1 for none

private:
    int row_;
    TStrGrid2& grid_;
};
