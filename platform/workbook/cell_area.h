#pragma once

#include <algorithm>
#include <optional>

#include "platform/runtime/text.h"

// Most functions treat rows and columns alike. Both are called "lines".
enum class Axis { Rows, Columns };

constexpr Axis OtherAxis(Axis axis) { return axis == Axis::Rows ? Axis::Columns : Axis::Rows; }
// The number of rows or columns that a spreadsheet file can hold.
constexpr int LineLimit(Axis axis) { return axis == Axis::Rows ? 1'048'576 : 16'384; }

// Rows and columns count from 0.
struct CellPosition {
    int row = 0;
    int column = 0;

    int& operator[](Axis axis) { return axis == Axis::Rows ? row : column; }
    int operator[](Axis axis) const { return axis == Axis::Rows ? row : column; }
    bool IsOnSheet() const {
        return row >= 0 && column >= 0 && row < LineLimit(Axis::Rows) && column < LineLimit(Axis::Columns);
    }
    friend auto operator<=>(CellPosition, CellPosition) = default;
};

// A rectangle of cells, both corners included.
struct CellArea {
    CellPosition first;
    CellPosition last;

    static CellArea Of(CellPosition cell) { return {cell, cell}; }
    // The corners may be given in any order. What lies beyond the sheet is left out.
    static CellArea Between(CellPosition a, CellPosition b);
    static CellArea OfLines(Axis axis, int first, int last);

    int Count(Axis axis) const { return last[axis] - first[axis] + 1; }
    bool ReachesEnd(Axis axis) const { return last[axis] == LineLimit(axis) - 1; }
    bool CoversAll(Axis axis) const { return first[axis] == 0 && ReachesEnd(axis); }
    bool Contains(CellPosition cell) const {
        return cell.row >= first.row && cell.row <= last.row && cell.column >= first.column &&
               cell.column <= last.column;
    }
    bool Overlaps(const CellArea& other) const {
        return first.row <= other.last.row && other.first.row <= last.row && first.column <= other.last.column &&
               other.first.column <= last.column;
    }
    // Adjusts the area after `count` lines were inserted at `firstLine`, or deleted if `count` is negative. Returns
    // false when nothing is left of the area.
    bool AdjustToLineChange(Axis axis, int firstLine, int count);
    CellArea UnionWith(const CellArea& other) const;
    friend bool operator==(const CellArea&, const CellArea&) = default;
};

constexpr CellArea WholeSheet = {{0, 0}, {LineLimit(Axis::Rows) - 1, LineLimit(Axis::Columns) - 1}};

// Reads "B7", "$B$7", "A1:C3", or whole lines such as "B", "B:D" and "2:4". Returns nothing for any other text.
std::optional<CellArea> ParseArea(QStringView name);
// A to Z, AA to ZZ, AAA and so on.
QString ColumnLetters(int column);
