#pragma once

#include <QStyledItemDelegate>

class CxGridWidget;
class TcxGridColumn;

// Paints the cells of records and of group footers, and lays editors over them.
class CxCells : public QStyledItemDelegate {
public:
    CxCells(CxGridWidget& grid, QObject& parent) : QStyledItemDelegate(&parent), grid_(grid) {}

    // Returns the width at which no text of the column is cut, up to a maximum.
    static int FittingWidth(const TcxGridColumn& column, const QFont& font);
    // Returns the height of a cell's text when it is wrapped to `width`.
    static int TextHeight(const TcxGridColumn& column, int record, int width, const QFont& font);

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex& index) const override;
    void setEditorData(QWidget* editor, const QModelIndex& index) const override;
    void setModelData(QWidget* editor, QAbstractItemModel*, const QModelIndex& index) const override;
    void updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option, const QModelIndex&) const override;

private:
    void PaintRecord(QPainter& painter, const QStyleOptionViewItem& option, int row, TcxGridColumn& column) const;
    void PaintFooter(QPainter& painter, const QStyleOptionViewItem& option, int row, TcxGridColumn& column) const;

    CxGridWidget& grid_;
};
