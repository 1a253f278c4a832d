/*
 * Gives Qt's table widgets the rows, columns and texts of the grid's current view. Nothing is kept
 * here: the answers are read from the view when Qt asks for them, and without a view the table is
 * empty. Changes to rows or columns come in as a function, which runs between the begin and end
 * calls of Qt's model, so that selection and headers follow them.
 */
#include "platform/grids/cx_model.h"

#include <QScopeGuard>

#include "platform/components/guarded.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_grid_widget.h"

CxModel::CxModel(CxGridWidget& grid) : QAbstractTableModel(&grid), grid_(grid) {}

int CxModel::rowCount(const QModelIndex& parent) const {
    return parent.isValid() || !grid_.View() ? 0 : grid_.View()->ShownRows().Count();
}
int CxModel::columnCount(const QModelIndex& parent) const {
    return parent.isValid() || !grid_.View() ? 0 : grid_.View()->ColumnCount();
}

QVariant CxModel::data(const QModelIndex& index, int role) const {
    const TcxGridTableView* const view = grid_.View();
    if (role != Qt::DisplayRole || !view) return {};
    // A title and a footer both give the text of their group, whatever the column.
    if (const CxRows::Group* group = view->ShownRows().GroupAt(index.row())) return group->text;
    const int record = view->ShownRows().RecordAt(index.row());
    const TcxGridColumn* const column = view->ColumnOfSection(index.column());
    QString text;
    // If getting the text raises an error, the cell's text stays empty.
    if (record >= 0 && column) Guarded([&] { text = view->DisplayText(record, *column); });
    return text;
}

QVariant CxModel::headerData(int section, Qt::Orientation orientation, int role) const {
    const TcxGridColumn* const column = grid_.View() ? grid_.View()->ColumnOfSection(section) : nullptr;
    return column && orientation == Qt::Horizontal && role == Qt::DisplayRole ? column->Caption() : QVariant();
}

// The program can still refuse to edit a cell when its editor is opened.
Qt::ItemFlags CxModel::flags(const QModelIndex& index) const {
    const TcxGridColumn* const column = grid_.View() ? grid_.View()->ColumnOfSection(index.column()) : nullptr;
    const bool isEditable = column && column->Editing && grid_.View()->Editing;
    return Qt::ItemIsEnabled | Qt::ItemIsSelectable | (isEditable ? Qt::ItemIsEditable : Qt::NoItemFlags);
}

void CxModel::Reset(const std::function<void()>& change) {
    beginResetModel();
    const auto end = qScopeGuard([this] { endResetModel(); });  // a handler called by `change` may raise an error
    change();
}
void CxModel::InsertRows(int row, int count, const std::function<void()>& change) {
    // Qt wants the last row, not the number of rows: 3 rows at 5 are 5 to 7. So `count` must be at
    // least 1.
    beginInsertRows({}, row, row + count - 1);
    change();
    endInsertRows();
}
void CxModel::RemoveRow(int row, const std::function<void()>& change) {
    beginRemoveRows({}, row, row);
    change();
    endRemoveRows();
}
void CxModel::AddColumn(const std::function<void()>& change) {
    // The count is read before the change, so `change` has to put the new column last.
    beginInsertColumns({}, columnCount(), columnCount());
    change();
    endInsertColumns();
}
void CxModel::RemoveColumn(int column, const std::function<void()>& change) {
    beginRemoveColumns({}, column, column);
    change();
    endRemoveColumns();
}
