/*
 * Shows a grid view with the toolkit's table classes and passes the user's actions back to the
 * view. CxModel translates a row into a record and a section into a column; a negative record
 * means that the row shows something else, such as a group title. The header adds filter fields
 * below the titles and lets a title be dropped on the group bar, while the table and its delegate
 * handle clicks and paint cells and group rows. Changes to rows or columns have to run inside the
 * model's Reset, insert and remove methods, which announce them to the toolkit. The program's
 * event handlers are called through Guarded.
 */
#include "platform/grids/cx_grid_parts.h"

#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>

#include "platform/components/guarded.h"
#include "platform/controls/canvas.h"
#include "platform/controls/look.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_texts.h"
#include "platform/runtime/exceptions.h"

namespace {

// Used for cells and titles alike, so that both line up.
Qt::Alignment AlignmentOf(const TcxGridColumn& column) {
    const auto alignment = column.Alignment();
    return Qt::AlignVCenter | (alignment == TControl::taRightJustify ? Qt::AlignRight
                               : alignment == TControl::taCenter     ? Qt::AlignHCenter
                                                                     : Qt::AlignLeft);
}

// An empty value, or one that can't be read as a Boolean, shows as unchecked instead of raising an
// error while the table is painted.
bool IsChecked(const Variant& value) {
    try {
        return !value.IsNothing() && value.ToBool();
    } catch (const Exception&) {
        return false;
    }
}

}  // namespace

// --- Model ---

int CxModel::rowCount(const QModelIndex& parent) const { return parent.isValid() || !view ? 0 : view->RowCount(); }
// A valid parent asks for the children of a cell, and a table has none. Without a view the table
// is empty.
int CxModel::columnCount(const QModelIndex& parent) const {
    return parent.isValid() || !view ? 0 : view->ColumnCount();
}

QVariant CxModel::data(const QModelIndex& index, int role) const {
    // The view isn't tested here: without one there are no rows and columns, so the toolkit has no
    // index to ask about.
    const int record = view->RecordAt(index.row());
    const TcxGridColumn* const column = view->ColumnOfSection(index.column());
    if (record < 0 || !column) return {};
    const bool isCheckBox = column->Editor() == TcxGridColumn::edCheckBox;
    switch (role) {
        case Qt::DisplayRole:
        case Qt::EditRole: {
            QString text;
            // A check box column gives an empty text, so that only the box is shown.
            if (!isCheckBox) Guarded([&] { text = view->DisplayText(record, *column); });
            return text;
        }
        case Qt::CheckStateRole:
            if (!isCheckBox) return {};
            return IsChecked(view->ValueOf(record, *column)) ? Qt::Checked : Qt::Unchecked;
        case Qt::TextAlignmentRole: return int(AlignmentOf(*column));
        case Qt::BackgroundRole:
        case Qt::ForegroundRole:
        case Qt::FontRole: {
            if (!view->OnGetContentStyle) return {};
            // The toolkit asks for background, text colour and font one by one, so the handler
            // runs again for each of them.
            TcxStyle style;
            Guarded([&] { view->OnGetContentStyle(view, record, const_cast<TcxGridColumn*>(column), style); });
            const TColor color = role == Qt::BackgroundRole ? style.Color : style.TextColor;
            // An empty answer leaves the colour to the toolkit's palette.
            if (role != Qt::FontRole) return color == clNone ? QVariant() : QColor(ColorToRgb(color));
            if (!style.Bold) return {};
            // Only the weight is set in this font. The toolkit takes everything else, such as
            // family and size, from the font of the table.
            QFont font;
            font.setBold(true);
            return font;
        }
        default: return {};
    }
}

bool CxModel::setData(const QModelIndex& index, const QVariant& value, int role) {
    const int record = view->RecordAt(index.row());
    TcxGridColumn* const column = view->ColumnOfSection(index.column());
    if (record < 0 || !column || (role != Qt::EditRole && role != Qt::CheckStateRole)) return false;
    const Variant entered =
        role == Qt::CheckStateRole ? Variant(value.toInt() == Qt::Checked) : Variant(value.toString());
    // Stays false if SetValue doesn't finish, so the toolkit learns that the entry wasn't
    // accepted.
    bool taken = false;
    Guarded([&] {
        // SetValue gets the column's index and not the section, because the two differ once
        // columns have been moved. The event follows only when the value was taken.
        taken = view->SetValue(record, column->Index(), entered);
        if (taken) view->OnEditValueChanged(view, record, column);
    });
    return taken;
}

QVariant CxModel::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation == Qt::Vertical) return {};
    const TcxGridColumn* const column = view ? view->ColumnOfSection(section) : nullptr;
    if (!column) return {};
    if (role == Qt::DisplayRole) return column->Caption();
    if (role == Qt::TextAlignmentRole) return int(AlignmentOf(*column));
    return {};
}

Qt::ItemFlags CxModel::flags(const QModelIndex& index) const {
    const TcxGridColumn* const column = view->ColumnOfSection(index.column());
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    // Group rows and columns without Editing can still be selected, but not changed.
    if (!column || !column->Editing || view->RecordAt(index.row()) < 0) return flags;
    // A check box is switched by a click and so needs no editor; the other columns open one.
    return flags | (column->Editor() == TcxGridColumn::edCheckBox ? Qt::ItemIsUserCheckable : Qt::ItemIsEditable);
}

void CxModel::Reset(const std::function<void()>& change) {
    // The toolkit drops its indexes and selection with a reset and reads everything anew
    // afterwards, so the change has to lie between the two calls.
    beginResetModel();
    change();
    endResetModel();
}
void CxModel::InsertRows(int row, int count, const std::function<void()>& change) {
    // The last row is included: 3 rows inserted at row 5 are announced as 5 to 7. The callback
    // must add exactly that many, so count has to be at least 1.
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
    // columnCount is read before the change and gives the place behind the last column, so the
    // callback must append exactly one column.
    beginInsertColumns({}, columnCount(), columnCount());
    change();
    endInsertColumns();
}
void CxModel::RemoveColumn(int column, const std::function<void()>& change) {
    beginRemoveColumns({}, column, column);
    change();
    endRemoveColumns();
}

// --- Titles and filter row ---

CxHeader::CxHeader(CxGridWidget& grid) : QHeaderView(Qt::Horizontal), grid_(grid) {
    setSectionsMovable(true);
    setSectionsClickable(true);
    setHighlightSections(false);
    setMinimumSectionSize(2);
    // The filter fields are widgets of their own and don't follow the sections, so they are placed
    // again after each resize or move.
    const auto place = [this] { PlaceFilters(); };
    connect(this, &QHeaderView::sectionResized, this, place);
    connect(this, &QHeaderView::sectionMoved, this, place);
}

QSize CxHeader::sizeHint() const {
    QSize size = QHeaderView::sizeHint();
    if (filtersShown_) size.rheight() += Look::FieldHeight;
    return size;
}

void CxHeader::updateGeometries() {
    // The titles are painted in the viewport. The margin keeps its lower edge free for the filter
    // fields, which lie on the header itself.
    setViewportMargins(0, 0, 0, filtersShown_ ? Look::FieldHeight : 0);
    QHeaderView::updateGeometries();
    PlaceFilters();
}

void CxHeader::SetFiltersShown(bool shown) {
    filtersShown_ = shown;
    // The fields are created or removed first. Then updateGeometries sets the margin and places
    // them, and updateGeometry tells the surrounding layout that sizeHint has changed.
    UpdateFilters();
    updateGeometries();
    updateGeometry();
}

// As many fields as there are columns, with what each column is filtered by.
void CxHeader::UpdateFilters() {
    const size_t count = filtersShown_ ? size_t(this->count()) : 0;
    while (filters_.size() > count) {
        // deleteLater waits for the event loop, so a field that is still busy with one of its own
        // signals isn't destroyed in the middle of it.
        filters_.back()->deleteLater();
        filters_.pop_back();
    }
    while (filters_.size() < count) {
        auto* edit = new QLineEdit(this);
        edit->setClearButtonEnabled(true);
        const int section = int(filters_.size());
        // textEdited reports only what the user enters, so the setText below doesn't set the
        // filter again. The column is looked up at each edit, because the section may belong to
        // another column by then.
        connect(edit, &QLineEdit::textEdited, this, [this, section](const QString& text) {
            TcxGridColumn* const column = grid_.view_->ColumnOfSection(section);
            if (column) Guarded([&] { column->SetFilterText(text); });
        });
        filters_.push_back(edit);
    }
    for (size_t section = 0; section < filters_.size(); ++section) {
        const TcxGridColumn* const column = grid_.view_->ColumnOfSection(int(section));
        // An unchanged text isn't set again, since setText moves the cursor to the end and would
        // disturb the user while typing.
        if (column && filters_[section]->text() != column->FilterText())
            filters_[section]->setText(column->FilterText());
    }
    PlaceFilters();
}

void CxHeader::PlaceFilters() {
    for (size_t i = 0; i < filters_.size(); ++i) {
        const int section = int(i);
        const TcxGridColumn* const column = grid_.view_->ColumnOfSection(section);
        // The section's position counts from the viewport and includes scrolling, while the field
        // is placed in the header, so the viewport's own offset is added.
        filters_[i]->setGeometry(sectionViewportPosition(section) + viewport()->x(), height() - Look::FieldHeight,
                                 sectionSize(section), Look::FieldHeight);
        filters_[i]->setVisible(!isSectionHidden(section) && column && column->Filtering);
    }
}

void CxHeader::mousePressEvent(QMouseEvent* event) {
    // Outside the titles logicalIndexAt gives -1 too, so such a press starts nothing.
    pressed_ = event->button() == Qt::LeftButton ? logicalIndexAt(event->pos()) : -1;
    QHeaderView::mousePressEvent(event);
}

void CxHeader::mouseReleaseEvent(QMouseEvent* event) {
    const int section = std::exchange(pressed_, -1);
    // The place is noted before the base class handles the release, because that may move the
    // section to where it was dropped.
    const int place = section >= 0 ? visualIndex(section) : -1;
    QHeaderView::mouseReleaseEvent(event);
    if (section < 0 || !grid_.GroupBySectionAt(section, event->globalPosition().toPoint())) return;
    // A title dropped for grouping goes back to its old place. If it started at 4 and the drop
    // moved it to 0, it is moved from 0 to 4 again.
    moveSection(visualIndex(section), place);
}

// --- Cells ---

void CxTable::paintEvent(QPaintEvent* event) {
    // The hint is painted after the table, so that it lies on top of the empty area.
    QTableView::paintEvent(event);
    if (model()->rowCount() > 0) return;
    QPainter painter(viewport());
    painter.setPen(palette().color(QPalette::PlaceholderText));
    painter.drawText(viewport()->rect(), Qt::AlignCenter, CxText(u"<No data to display>"_s));
}

void CxTable::mousePressEvent(QMouseEvent* event) {
    const int row = rowAt(event->pos().y());
    const int record = grid_.view_->RecordAt(row);
    // The base class doesn't see a click on a row without a record, so such a click only opens or
    // closes and selects nothing.
    if (row >= 0 && record < 0) return grid_.view_->ToggleGroup(row);
    // Runs before OnCellClick, so the handler already finds the clicked cell selected.
    QTableView::mousePressEvent(event);
    TcxGridColumn* const column = grid_.view_->ColumnOfSection(columnAt(event->pos().x()));
    if (record >= 0 && column) Guarded([&] { grid_.view_->OnCellClick(grid_.view_, record, column); });
}

void CxDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    TcxGridTableView& view = *static_cast<const CxModel*>(index.model())->view;
    const CxRows::Group* const group = view.Rows().GroupAt(index.row());
    if (group) {
        // The title runs through all cells of the row; each shows its part.
        painter->save();
        painter->setClipRect(option.rect);
        painter->fillRect(option.rect, option.palette.window());
        QFont font = option.font;
        font.setBold(true);
        painter->setFont(font);
        painter->setPen(option.palette.color(QPalette::WindowText));
        // The left edge is the same for every cell of the row, so the clipped parts join into one
        // title. Level 0 begins after 1 gap, level 1 after 3 and level 2 after 5; subtracting the
        // offset makes the title scroll with the columns.
        const int left = Look::CaptionGap * (1 + 2 * group->level) - table_.horizontalHeader()->offset();
        const QString sign = view.Rows().IsOpen(*group) ? u"▾ "_s : u"▸ "_s;
        painter->drawText(QRect(left, option.rect.top(), table_.horizontalHeader()->length(), option.rect.height()),
                          Qt::AlignVCenter, u"%1%2 (%3)"_s.arg(sign, group->text).arg(group->count));
        painter->restore();
        return;
    }
    bool done = false;
    if (view.OnCustomDrawCell) {
        TCanvas canvas(*painter);
        TcxGridColumn* const column = view.ColumnOfSection(index.column());
        Guarded([&] { view.OnCustomDrawCell(&view, canvas, option.rect, view.RecordAt(index.row()), column, done); });
    }
    if (!done) QStyledItemDelegate::paint(painter, option, index);
    // The grid lines are drawn in any case, so a cell painted by the handler has them as well.
    painter->setPen(option.palette.color(QPalette::Mid));
    painter->drawLine(option.rect.topRight(), option.rect.bottomRight());
    painter->drawLine(option.rect.bottomLeft(), option.rect.bottomRight());
}

// --- Group bar ---

CxGroupBar::CxGroupBar(CxGridWidget& grid) : QWidget(&grid), grid_(grid) {
    setFixedHeight(Look::FieldHeight + 2 * Look::NeighbourGap);
    hide();
}

std::vector<QRect> CxGroupBar::Places() const {
    std::vector<QRect> places;
    int left = Look::CaptionGap;
    for (const TcxGridColumn* column : grid_.view_->GroupColumns()) {
        // Measured with the same text that paintEvent draws, including the cross. If one is
        // changed, the other has to follow.
        const int width = fontMetrics().horizontalAdvance(column->Caption() + u"  ×"_s) + Look::FieldPadding;
        places.emplace_back(left, Look::NeighbourGap, width, Look::FieldHeight);
        left += width + Look::NeighbourGap;
    }
    return places;
}

void CxGroupBar::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    // Painting and clicking both use Places, so a click hits the title that is seen there. The
    // order is that of GroupColumns.
    const std::vector<QRect> places = Places();
    if (places.empty()) {
        painter.setPen(palette().color(QPalette::PlaceholderText));
        painter.drawText(rect().adjusted(Look::CaptionGap, 0, 0, 0), Qt::AlignVCenter,
                         CxText(u"Drag a column header here to group by that column"_s));
    }
    for (size_t i = 0; i < places.size(); ++i) {
        painter.setPen(palette().color(QPalette::Mid));
        painter.setBrush(palette().base());
        painter.drawRoundedRect(places[i], 3, 3);
        painter.setPen(palette().color(QPalette::Text));
        painter.drawText(places[i], Qt::AlignCenter, grid_.view_->GroupColumns()[i]->Caption() + u"  ×"_s);
    }
}

void CxGroupBar::mouseReleaseEvent(QMouseEvent* event) {
    const std::vector<QRect> places = Places();
    // The loop is left at once, because taking a column out changes GroupColumns and the places no
    // longer fit it.
    for (size_t i = 0; i < places.size(); ++i)
        if (places[i].contains(event->pos())) return grid_.view_->GroupColumns()[i]->SetGroupIndex(-1);
}
