/*
 * Copies a block of rows with heights, formats, contents and merged areas, within a sheet or to
 * another one. CopyRows checks the limits, reads the whole block into memory and only then clears
 * the destination and writes, so the two places may overlap.
 */
#include "platform/workbook/copy_rows.h"

#include "platform/workbook/workbook.h"

namespace {

struct CopiedRow {
    struct Cell {
        int column;
        StyleId style;
        CellValue value;
        std::optional<CellFormula> formula;
    };
    SheetLine line;
    BlankStyles::Runs blanks;
    std::vector<Cell> cells;
};

void PasteRow(CopiedRow& copied, Worksheet& to, int row, int distance) {
    copied.line.size == SheetLine::UsualSize ? to.ResetSize(Axis::Rows, row)
                                             : to.SetSize(Axis::Rows, row, copied.line.size);
    if (to.Line(Axis::Rows, row).hidden != copied.line.hidden) to.SetHidden(Axis::Rows, row, copied.line.hidden);
    // Each run holds its first column and a style. It is applied up to the sheet's last column,
    // and the next run overwrites the rest: with runs at 0 and 5, the first keeps columns 0 to 4.
    // This needs runs in ascending order.
    if (to.Blanks().OfRow(row) != copied.blanks)
        for (const auto& run : copied.blanks)
            to.Format({{row, run.first}, {row, WholeSheet.last.column}},
                      [&](CellStyle& style) { style = to.Book().Styles()[run.second]; });
    for (CopiedRow::Cell& cell : copied.cells) {
        // The id is taken over unchanged, so it must stand for the same style in the destination's
        // workbook.
        to.SetStyle({row, cell.column}, cell.style);
        to.SetValue({row, cell.column}, cell.value);
        if (!cell.formula) continue;
        cell.formula->MoveBy(distance, 0);
        // The formula is moved out, so a copied row can be pasted only once.
        to.SetFormula({row, cell.column}, std::move(*cell.formula));
    }
}

}  // namespace

void CopyRows(const Worksheet& from, int first, int last, Worksheet& to, int destination) {
    // The last test subtracts the block's length instead of adding it to `destination`, which
    // could overflow.
    if (first < 0 || last < first || last > WholeSheet.last.row || destination < 0 ||
        destination > WholeSheet.last.row - (last - first))
        throw ESpreadSheetError(u"Sayfaya sığmıyor: satır ya da kolon sınırı aşıldı"_s);
    const int distance = destination - first;
    std::vector<CopiedRow> rows;
    for (int row = first; row <= last; ++row) {
        rows.push_back({from.Line(Axis::Rows, row), from.Blanks().OfRow(row)});
        for (const SheetCell& cell : from.CellsOfRow(row))
            rows.back().cells.push_back({cell.column, cell.style, cell.Constant(),
                                         cell.Formula() ? std::optional(*cell.Formula()) : std::nullopt});
    }
    std::vector<CellArea> merged;
    for (const CellArea& area : from.MergedAreas())
        if (area.first.row >= first && area.last.row <= last)
            merged.push_back(
                {{area.first.row + distance, area.first.column}, {area.last.row + distance, area.last.column}});

    // Rows 2 to 4 copied to 10 have a distance of 8 and take the place 10 to 12.
    const CellArea place = CellArea::OfLines(Axis::Rows, destination, last + distance);
    if (destination < to.Count(Axis::Rows)) to.Erase(place);
    // Old merged areas go first, so that they can't overlap the copied ones added at the end.
    to.Unmerge(place);
    for (size_t i = 0; i < rows.size(); ++i) PasteRow(rows[i], to, destination + int(i), distance);
    for (const CellArea& area : merged) to.AddMergedArea(area);
}
