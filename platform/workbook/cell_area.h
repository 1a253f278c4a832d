#pragma once

#include <algorithm>
#include <optional>

#include "platform/runtime/text.h"

// What is done to rows is done to columns in the same way; both are "lines".
enum class Axis { Rows, Columns };

constexpr Axis OtherAxis(Axis axis) { return axis == Axis::Rows ? Axis::Columns : Axis::Rows; }
// As many as a spreadsheet file can hold.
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
    // The corners may come in any order; what lies beyond the sheet is left out.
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
    // Lines came, or went when the count is below zero. False when nothing is left of it.
    bool AdjustToLineChange(Axis axis, int firstLine, int count);
    CellArea UnionWith(const CellArea& other) const;
    friend bool operator==(const CellArea&, const CellArea&) = default;
};

constexpr CellArea WholeSheet = {{0, 0}, {LineLimit(Axis::Rows) - 1, LineLimit(Axis::Columns) - 1}};

// "B7", "$B$7", "A1:C3", or whole lines as "B", "B:D" and "2:4". Nothing when it is none of them.
std::optional<CellArea> ParseArea(QStringView name);
// A to Z, AA to ZZ, AAA and so on.
QString ColumnLetters(int column);
