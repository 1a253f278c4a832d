/*
 * Presents the view's cells to Qt as a table that is larger than the used area but smaller than
 * the whole sheet. SetView leaves it empty, and MakeRoomBehind must then add rows and columns.
 * Values, styles and notes are read from the sheet on request, so changed cells need no copying,
 * just a repaint.
 */
#include "platform/workbook/sheet_model.h"

#include "platform/workbook/cell_text.h"
#include "platform/workbook/spread_sheet.h"

namespace {

constexpr CellPosition SpareLines = {100, 30};

}  // namespace

void SheetModel::SetView(TdxSpreadSheetTableView* view) {
    beginResetModel();
    view_ = view;
    size_ = {};
    endResetModel();
}

void SheetModel::MakeRoomBehind(CellPosition cell) {
    if (!view_) return;
    // With 40 used rows and a cell in row index 9, 140 rows are needed. The model grows but
    // doesn't shrink until SetView is called.
    const auto needed = [&](Axis axis) {
        return std::min(std::max(view_->Cells().Count(axis), cell[axis] + 1) + SpareLines[axis], LineLimit(axis));
    };
    if (const int rows = needed(Axis::Rows); rows > size_.row) {
        // Qt expects the index of the last new row, not their number.
        beginInsertRows({}, size_.row, rows - 1);
        size_.row = rows;
        endInsertRows();
    }
    if (const int columns = needed(Axis::Columns); columns > size_.column) {
        beginInsertColumns({}, size_.column, columns - 1);
        size_.column = columns;
        endInsertColumns();
    }
}

CellValue SheetModel::ShownValue(CellPosition at) const {
    const CellValue value = view_->Cells().Value(at);
    // Booleans are not numbers here, so FALSE stays visible.
    return value.IsNumber() && value.AsNumber() == 0 && !view_->SpreadSheet().ShowZeroValues() ? CellValue() : value;
}

QVariant SheetModel::data(const QModelIndex& index, int role) const {
    if (view_ && role == Qt::ToolTipRole) {
        const auto [comment, link] = view_->Cells().Note(PositionOf(index));
        // Trimming removes the line break if the comment or the link is empty.
        const QString text = (comment + u'\n' + link).trimmed();
        // The text is escaped, or the tooltip would interpret parts of it as markup.
        return text.isEmpty() ? QVariant() : u"<p style='white-space:pre-wrap'>"_s + text.toHtmlEscaped() + u"</p>"_s;
    }
    if (!view_ || role != Qt::DisplayRole) return {};
    return ShownText(ShownValue(PositionOf(index)), view_->Cells().Style(PositionOf(index)));
}

QVariant SheetModel::headerData(int section, Qt::Orientation orientation, int role) const {
    if (role == Qt::TextAlignmentRole) return int(Qt::AlignCenter);
    if (role != Qt::DisplayRole) return {};
    return orientation == Qt::Horizontal ? ColumnLetters(section) : QString::number(section + 1);
}
