/*
 * Declares the pieces that make up the grid on the toolkit's model and view classes. The records
 * and columns stay in TcxGridTableView: the model reaches them through its view pointer, the
 * others through the grid or the table they belong to. Those are plain references, so the grid and
 * its table must outlive the parts that use them.
 */
#pragma once

#include <QAbstractTableModel>
#include <QHeaderView>
#include <QStyledItemDelegate>
#include <QTableView>

#include "platform/grids/cx_grid_widget.h"

class QLineEdit;
class TcxGridTableView;

// The records of a view, as the toolkit asks for them.
class CxModel : public QAbstractTableModel {
public:
    // Not owned. While it is null, the model reports no rows and columns.
    TcxGridTableView* view = nullptr;

    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role) override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;

    // The callback makes the actual change to the data, and the methods here announce it before
    // and after.
    void Reset(const std::function<void()>& change);
    void InsertRows(int row, int count, const std::function<void()>& change);
    void RemoveRow(int row, const std::function<void()>& change);
    void AddColumn(const std::function<void()>& change);
    void RemoveColumn(int column, const std::function<void()>& change);
};

// The titles, and below them the fields of the filter row.
class CxHeader : public QHeaderView {
public:
    explicit CxHeader(CxGridWidget& grid);

    void SetFiltersShown(bool shown);
    bool AreFiltersShown() const { return filtersShown_; }
    void UpdateFilters();
    void PlaceFilters();
    QSize sizeHint() const override;

protected:
    void updateGeometries() override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    CxGridWidget& grid_;
    // The position in this list is the section, so it doesn't change when the user moves a column.
    // The fields are children of the header.
    std::vector<QLineEdit*> filters_;
    bool filtersShown_ = false;
    // Section on which the left button went down, or -1 when there is none.
    int pressed_ = -1;
};

class CxTable : public QTableView {
public:
    explicit CxTable(CxGridWidget& grid) : grid_(grid) {}

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    CxGridWidget& grid_;
};

class CxDelegate : public QStyledItemDelegate {
public:
    explicit CxDelegate(QTableView& table) : QStyledItemDelegate(&table), table_(table) {}
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;

private:
    QTableView& table_;
};

// Titles are dropped here to group by their columns; a click on one takes the column out again.
class CxGroupBar : public QWidget {
public:
    explicit CxGroupBar(CxGridWidget& grid);

protected:
    void paintEvent(QPaintEvent*) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    std::vector<QRect> Places() const;
    CxGridWidget& grid_;
};
