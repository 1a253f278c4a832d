/*
 * Treats one row of the grid as a list of texts; the writing position is the grid's LastCol, so
 * all rows share it.
 */
#include "framework/grids/rows_manager.h"

#include "framework/grids/str_grid2.h"
#include "platform/runtime/string_list.h"

void TRowsManager::Add(const QString& value) {
    const int column = row_ < grid_.RowCount() ? grid_.LastCol : 0;  // a new row is filled from its start
    SetString(column, value);
    grid_.LastCol = column + 1;
}

QString TRowsManager::GetString(int columnIndex) const { return grid_.Cells(columnIndex, row_); }
void TRowsManager::SetString(int columnIndex, const QString& value) { grid_.SetCells(columnIndex, row_, value); }

void TRowsManager::SetText(const QString& Value) {
    TStringList lines;
    lines.SetText(Value);
    // Makes the first line land in column 0. Two lines in an existing row fill columns 0 and 1 and
    // leave LastCol at 2; later columns keep their texts.
    grid_.LastCol = 0;
    for (int i = 0; i < lines.Count() && i < grid_.ColCount(); ++i) Add(lines[i]);
}

void TRowsManager::Clear() {
    for (int column = 0; column < grid_.ColCount(); ++column) grid_.View()->SetValue(row_, column, Variant::Null());
}

int TRowsManager::IndexOf(const QString& value) const {
    // Searches from the right, so of equal texts the last one is found.
    int column = grid_.ColCount() - 1;
    while (column >= 0 && GetString(column) != value) --column;
    return column;
}
