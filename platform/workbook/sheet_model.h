#pragma once

#include <QAbstractTableModel>
#include <QPointer>

#include "platform/workbook/spread_sheet_table_view.h"

// Provides a sheet's cells to the toolkit's views. It is slightly larger than the used part of the sheet, so the scroll
// bars show the position within the report.
class SheetModel : public QAbstractTableModel {
public:
    using QAbstractTableModel::QAbstractTableModel;

    TdxSpreadSheetTableView* View() const { return view_; }
    void SetView(TdxSpreadSheetTableView* view);
    // Grows until there are spare rows and columns behind this cell and behind the last used one.
    void MakeRoomBehind(CellPosition cell);
    int Count(Axis axis) const { return size_[axis]; }

    // The value that a cell displays. It is blank for a zero while zeros are hidden.
    CellValue ShownValue(CellPosition at) const;

    int rowCount(const QModelIndex& parent) const override { return parent.isValid() ? 0 : size_.row; }
    int columnCount(const QModelIndex& parent) const override { return parent.isValid() ? 0 : size_.column; }
    QVariant data(const QModelIndex& index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
    QPointer<TdxSpreadSheetTableView> view_;
    CellPosition size_;
};

inline CellPosition PositionOf(const QModelIndex& index) { return {index.row(), index.column()}; }
