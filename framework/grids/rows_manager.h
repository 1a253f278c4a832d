#pragma once

#include "platform/runtime/text.h"

class TStrGrid2;

// One row of a TStrGrid2 as a list of texts.
class TRowsManager {
public:
    TRowsManager(int RowIndex, TStrGrid2& OwnerGrid) : row_(RowIndex), grid_(OwnerGrid) {}

    void Add(const QString& value);  // at the grid's LastCol, which moves on
    QString GetString(int columnIndex) const;
    void SetString(int columnIndex, const QString& value);
    // The objects of a row are its texts.
    QString GetObjects(int columnIndex) const { return GetString(columnIndex); }
    void SetObjects(int columnIndex, const QString& value) { SetString(columnIndex, value); }
    void SetText(const QString& Value);  // a line for each column that there is
    void Clear();
    int IndexOf(const QString& value) const;  // the last such column; -1 for none

private:
    int row_;
    TStrGrid2& grid_;
};
