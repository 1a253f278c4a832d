#pragma once

#include <QAbstractTableModel>

class CxGridWidget;

// The rows of a view as a Qt model. Cells are painted from the view itself; the texts here are for screen readers and
// the clipboard.
class CxModel : public QAbstractTableModel {
public:
    explicit CxModel(CxGridWidget& grid);

    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;

    void Reset(const std::function<void()>& change);
    void InsertRows(int row, int count, const std::function<void()>& change);
    void RemoveRow(int row, const std::function<void()>& change);
    void AddColumn(const std::function<void()>& change);
    void RemoveColumn(int column, const std::function<void()>& change);

private:
    CxGridWidget& grid_;
};
