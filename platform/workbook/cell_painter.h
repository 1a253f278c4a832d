#pragma once

#include <QAbstractItemDelegate>

#include "platform/workbook/sheet_model.h"

class QTableView;

// Draws the cells and the lines between them. A text that is too long continues over empty cells beside it. A number is
// never cut, since it would look like another number: it is shown as "###".
class CellPainter : public QAbstractItemDelegate {
public:
    CellPainter(const SheetModel& model, QTableView& grid);

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const override { return {}; }

private:
    struct Text;

    Text TextOf(CellPosition at, const QRect& cell) const;
    std::optional<Text> NearestTextBeside(CellPosition at, const QRect& cell, int step) const;
    bool IsEmpty(CellPosition at) const;

    const SheetModel& model_;
    const QTableView& grid_;
};
