#pragma once

#include <optional>

#include "platform/charts/chart.h"

class TStringGrid;
class TdxSpreadSheetTableView;

struct ChartCell {
    QString text;
    std::optional<double> number;
};
using ChartCells = std::vector<std::vector<ChartCell>>;  // rows of cells

// Returns the visible cells of the selection. The first row contains the titles above them in the sheet.
ChartCells SelectedCells(const TdxSpreadSheetTableView& sheet);
// These two read texts only. The first of several columns always names the rows, even if its codes look like numbers.
ChartCells CellsOfGrid(const TStringGrid& grid);
ChartCells CellsOfText(const QString& text);  // cells are separated by tabs and line ends

// Makes a series of each column with mostly numbers, and names it by the text above the first number. The other columns
// become the labels. Rows without a number are left out.
Chart ChartOfCells(const ChartCells& cells);
