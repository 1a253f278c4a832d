#pragma once

#include <optional>

#include "platform/charts/chart.h"

class TStringGrid;
class TdxSpreadSheetTableView;

struct ChartCell {
    QString text;
    std::optional<double> number;
};
using ChartCells = std::vector<std::vector<ChartCell>>;  // by rows

// The selected cells that can be seen, below the titles that stand above them in the sheet.
ChartCells SelectedCells(const TdxSpreadSheetTableView& sheet);
// These two know texts only. Their first column names the rows, even where its codes look like numbers.
ChartCells CellsOfGrid(const TStringGrid& grid);
ChartCells CellsOfText(const QString& text);  // parted by tabs and line ends

// Each column of mostly numbers is a series, named by the text above its first number; the others give the labels. Rows
// without a number are left out.
Chart ChartOfCells(const ChartCells& cells);
