// How TZelvarGrid uses its space: columns as wide as their texts, and nothing below the last record.

#include "framework/grids/zelvar_grid.h"
#include "platform/controls/canvas.h"
#include "platform/controls/font.h"
#include "platform/controls/look.h"

void TZelvarGrid::Paint(TCanvas& canvas) {
    if (fitsColumns_) FitColumns(canvas);
    TStrGrid::Paint(canvas);
    int firstEmpty = RowCount();
    while (firstEmpty > FixedRows() && IsEmptyRow(firstEmpty - 1)) --firstEmpty;
    const QRect row = CellRect(0, firstEmpty);
    if (row.isEmpty()) return;
    canvas.Brush()->Color = Color();
    canvas.FillRect(QRect(0, row.top(), ClientWidth(), ClientHeight() - row.top()));
}

bool TZelvarGrid::IsEmptyRow(int row) const {
    for (int col = 0; col < ColCount(); ++col)
        if (!Cells(col, row).isEmpty()) return false;
    return true;
}

// A column keeps the greatest width that it has needed, so columns don't jump from page to page.
void TZelvarGrid::FitColumns(TCanvas& canvas) {
    canvas.Font()->Assign(Font());
    const size_t count = size_t(ColCount() - FixedCols());
    columnsToFit_.resize(count);
    fittedWidths_.resize(count, INT_MIN);
    int room = ClientWidth() - ColCount() * GridLineWidth();
    for (int col = 0; col < FixedCols(); ++col) room -= ColWidths(col);
    for (size_t i = 0; i < count; ++i) {
        const int col = FixedCols() + int(i);
        const TStrColumn* const column = ColumnAt(col);
        ColumnToFit& columnToFit = columnsToFit_[i];
        if (ColWidths(col) != fittedWidths_[i])
            columnToFit.ownWidth = ColWidths(col);  // the form has changed the width
        columnToFit.isNumber = column && (column->ZDSType != zdstNone || column->Alignment() == taRightJustify);
        for (int row = 0; row < RowCount(); ++row)
            if (const QString text = Cells(col, row); !text.isEmpty())
                columnToFit.neededWidth =
                    std::max(columnToFit.neededWidth, canvas.TextWidth(text) + 2 * Look::NeighbourGap + 1);
    }
    fittedWidths_ = FitColumnWidths(columnsToFit_, room, MaxColumnWidth());
    for (size_t i = 0; i < count; ++i)
        if (const int col = FixedCols() + int(i); ColWidths(col) != fittedWidths_[i])
            SetColWidths(col, fittedWidths_[i]);
}

// Once the user drags the edge of a column, the grid leaves all widths as they are.
void TZelvarGrid::MouseMove(TShiftState shift, int x, int y) {
    TStrGrid::MouseMove(shift, x, y);
    for (size_t i = 0; shift.left && i < fittedWidths_.size() && FixedCols() + int(i) < ColCount(); ++i)
        if (ColWidths(FixedCols() + int(i)) != fittedWidths_[i]) fitsColumns_ = false;
}
