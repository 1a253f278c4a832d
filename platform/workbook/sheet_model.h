#pragma once

#include <QAbstractTableModel>
#include <QPointer>

#include "platform/workbook/spread_sheet_table_view.h"

// A sheet for the toolkit's views. It is as large as what is used of the sheet and some more, so that the scroll
// bars say where one is in the report.
class SheetModel : public QAbstractTableModel {
public:
    using QAbstractTableModel::QAbstractTableModel;

    TdxSpreadSheetTableView* View() const { return view_; }
    void SetView(TdxSpreadSheetTableView* view);
    // Grows until there is room behind this cell and behind the last one that is used.
    void MakeRoomBehind(CellPosition cell);
    int Count(Axis axis) const { return size_[axis]; }

    // What is written in a cell: nothing for a zero while zeros are hidden.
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
