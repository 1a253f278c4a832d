/*
 * Turns a sheet selection, a grid or tab-separated text into one table of texts and numbers, and
 * that table into a chart. The three readers return the same kind of table, and ChartOfCells
 * decides by content alone which columns become series and which become labels. The readers steer
 * that choice by leaving out the number of a cell that is a date, a title or a row's label.
 */
#include "framework/visuals/chart_cells.h"

#include <set>

#include "framework/grids/zelvar_grid.h"
#include "framework/visuals/row_filter.h"
#include "platform/controls/string_grid.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/number_format.h"
#include "platform/workbook/spread_sheet_table_view.h"

namespace {

// The first of several cells is kept as a label even if it looks like a number: `101` and `15`
// give the label 101 and the value 15. A cell that stands alone may be a number.
std::vector<ChartCell> RowOfTexts(const QStringList& texts) {
    std::vector<ChartCell> row;
    for (const QString& text : texts) {
        const bool isLabel = row.empty() && texts.size() > 1;
        row.push_back({text.trimmed(), isLabel ? std::nullopt : ParseShownNumber(text.trimmed())});
    }
    return row;
}

ChartCell CellAt(const Worksheet& sheet, CellPosition at) {
    const CellValue value = sheet.Value(at);
    // A date is stored as a number too, but on a chart it belongs to the labels.
    const bool isAmount = value.IsNumber() && !NumberFormat(sheet.Style(at).numberFormat).IsDate(*value.AsNumber());
    return {ReadableText(value, sheet.Style(at)).trimmed(), isAmount ? value.AsNumber() : std::nullopt};
}

// The set sorts the lines and counts a line once when areas overlap. The end is cut to the lines
// the sheet has, so an area that reaches further adds nothing.
std::set<int> SelectedLines(const TdxSpreadSheetTableView& view, Axis axis) {
    std::set<int> lines;
    for (const CellArea& area : view.Selection())
        for (int line = area.first[axis]; line <= std::min(area.last[axis], view.Cells().Count(axis) - 1); ++line)
            if (!view.Cells().Line(axis, line).hidden) lines.insert(line);
    return lines;
}

// Finds the nearest text above the cell, passing over numbers and empty cells. Without one, the
// title is empty.
ChartCell TitleAbove(const Worksheet& sheet, CellPosition at) {
    while (--at.row >= 0)
        if (sheet.Value(at).IsText()) return CellAt(sheet, at);
    return {};
}

}  // namespace

ChartCells SelectedCells(const TdxSpreadSheetTableView& sheet) {
    const std::set<int> rows = SelectedLines(sheet, Axis::Rows), columns = SelectedLines(sheet, Axis::Columns);
    // Also ends an empty selection here, so that `*rows.begin()` below has a row to read.
    if (rows.size() * columns.size() < 2) return {};
    ChartCells cells(1);
    for (const int column : columns) cells.back().push_back(TitleAbove(sheet.Cells(), {*rows.begin(), column}));
    for (const int row : rows) {
        cells.emplace_back();
        for (const int column : columns) {
            // Rows and columns together span a rectangle. If B2 and D5 are selected, B5 and D2 lie
            // in it too, and they are left empty to keep the columns aligned.
            const auto holds = [&](const CellArea& area) { return area.Contains({row, column}); };
            cells.back().push_back(std::ranges::any_of(sheet.Selection(), holds) ? CellAt(sheet.Cells(), {row, column})
                                                                                 : ChartCell());
        }
    }
    return cells;
}

ChartCells CellsOfGrid(const TStringGrid& grid) {
    std::vector<int> columns;
    // A TZelvarGrid marks its current row in the fixed columns, so they are left out. In other grids they name the
    // rows.
    const bool isList = dynamic_cast<const TZelvarGrid*>(&grid);
    for (int column = isList ? grid.FixedCols() : 0; column < grid.ColCount(); ++column) {
        bool holdsText = false;
        for (int row = grid.FixedRows(); row < grid.RowCount() && !holdsText; ++row)
            holdsText = !grid.Cells(column, row).isEmpty();
        // A column that has a heading but no text in its data rows is dropped, and so is one with
        // no width.
        if (holdsText && grid.ColWidths(column) > 0) columns.push_back(column);
    }
    ChartCells cells;
    for (int row = 0; row < grid.RowCount(); ++row) {
        QStringList texts;
        for (const int column : columns) texts.append(grid.Cells(column, row));
        // A heading such as `15` must not count as a value. emplace_back returns the stored row,
        // so the change reaches the result.
        for (ChartCell& cell : cells.emplace_back(RowOfTexts(texts)))
            if (row < grid.FixedRows()) cell.number.reset();
    }
    return cells;
}

ChartCells CellsOfText(const QString& text) {
    ChartCells cells;
    // A `\r` before the line break is removed when RowOfTexts trims the last cell.
    for (const QString& line : text.split(u'\n')) cells.push_back(RowOfTexts(line.split(u'\t')));
    return cells;
}

Chart ChartOfCells(const ChartCells& cells) {
    struct Column {
        QString title;
        int numberCount = 0;
        int texts = 0;  // texts in rows that also have numbers
    };
    const auto hasNumber = [](const ChartCell& cell) { return cell.number.has_value(); };
    std::map<size_t, Column> columns;
    for (const std::vector<ChartCell>& row : cells) {
        const bool isFigures = std::ranges::any_of(row, hasNumber);
        for (size_t i = 0; i < row.size(); ++i) {
            Column& column = columns[i];
            column.numberCount += hasNumber(row[i]);
            if (hasNumber(row[i]) || row[i].text.isEmpty()) continue;
            column.texts += isFigures;
            // The title is the last text above the column's first number, taken from rows without
            // figures. Under `Sales` and then `EUR`, the series is called EUR.
            if (column.numberCount == 0 && !isFigures) column.title = row[i].text;
        }
    }
    std::map<size_t, ChartSeries> series;
    // A series needs at least as many numbers as texts in rows with figures: three numbers and one
    // `-` make a series, one number and two texts make labels.
    for (const auto& [i, column] : columns)
        if (column.numberCount > 0 && column.numberCount >= column.texts) series[i].name = column.title;

    Chart chart;
    for (const std::vector<ChartCell>& row : cells) {
        QStringList label;
        bool counts = false;
        for (size_t i = 0; i < row.size(); ++i)
            if (series.contains(i))
                counts = counts || hasNumber(row[i]);
            else if (!row[i].text.isEmpty())
                label.append(row[i].text);
        // Skips title rows, and also rows whose numbers all stand in label columns.
        if (!counts) continue;
        // A row without a label gets its position on the chart, counted from 1.
        chart.labels.append(label.isEmpty() ? QString::number(chart.labels.size() + 1) : label.join(u' '));
        // Rows may differ in length. A missing cell or a text adds 0, so each series has one value
        // for each label.
        for (auto& [i, each] : series) each.values.push_back(i < row.size() ? row[i].number.value_or(0) : 0);
    }
    // The map is ordered by column, so the series keep their order from left to right.
    for (auto& [i, each] : series) chart.series.push_back(std::move(each));
    return chart;
}
