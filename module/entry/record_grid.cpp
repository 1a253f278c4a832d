/*
 * Shows the result of a select as rows under a title row in a string grid. The columns must be set
 * before the first fill, because filling and drawing index them by grid column. The fill also
 * keeps the number of data rows, which tells a found record from the blank line of an empty
 * result.
 */
#include "module/entry/record_grid.h"

#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "platform/controls/canvas.h"
#include "platform/controls/look.h"

namespace {
const ClassRegistration<TRecordGrid> registration;
}

TRecordGrid::TRecordGrid(TComponent* owner) : TStringGrid(owner) {
    SetFixedCols(0);
    SetOptions(Options() | goRowSelect);
}

void TRecordGrid::SetColumns(std::vector<Column> columns) {
    columns_ = std::move(columns);
    SetColCount(int(columns_.size()));
    for (int i = 0; i < ColCount(); ++i) {
        SetColWidths(i, columns_[size_t(i)].width);
        SetCells(i, 0, columns_[size_t(i)].title);
    }
}

void TRecordGrid::Fill(const QString& select) {
    TXQuery query(nullptr);
    const int row = Row();
    rows_ = 0;
    ClearRow(1);
    for (bool more = query.RecSQL(select); more; more = !query.Eof()) {
        ++rows_;
        // Row 0 holds the titles, so the third record goes into row 3 and needs four rows.
        if (rows_ >= RowCount()) SetRowCount(rows_ + 1);
        for (int i = 0; i < ColCount(); ++i) {
            const Column& column = columns_[size_t(i)];
            const TField& field = *query.FieldByName(column.field);
            SetCells(i, rows_,
                     column.decimals < 0 ? field.DisplayText() : FormatFloatText(field.AsFloat(), column.decimals));
        }
        query.Next();
    }
    // An empty result keeps two rows, the second of them cleared above. A current row of 7 falls
    // back to 3 when only three records come.
    SetRowCount(std::max(rows_, 1) + 1);
    SetRow(std::clamp(row, 1, RowCount() - 1));
    Invalidate();
}

void TRecordGrid::Mark(const QString& first) {
    for (int row = 1; row <= rows_; ++row)
        if (Cells(0, row) == first) return SetRow(row);
}

void TRecordGrid::DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) {
    const bool isNumber = row > 0 && columns_[size_t(col)].decimals >= 0;
    if (!isNumber) return TStringGrid::DrawCell(canvas, col, row, place, state);
    canvas.DrawText(place.adjusted(Look::NeighbourGap, 0, -Look::NeighbourGap, 0), Cells(col, row),
                    TCanvas::tfVerticalCenter | TCanvas::tfNoPrefix | TCanvas::tfRight);
}

#include "moc_record_grid.cpp"
