/*
 * Paints the column titles with their signs and turns mouse actions on them into sorting,
 * filtering, fitting and grouping. A release of the mouse first stores the held keys and whether
 * the title is over the group bar, and then lets QHeaderView emit its signals, whose handlers read
 * these values. The filter fields are child widgets in a strip below the titles, held in a vector
 * by section, and have to be placed again whenever sections move or change their size. Columns are
 * looked up through the grid's view at each use, so no pointer to a column is kept between events.
 */
#include "platform/grids/cx_header.h"

#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <QScopedValueRollback>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_grid_widget.h"
#include "platform/grids/cx_lists.h"
#include "platform/grids/cx_signs.h"

namespace {

constexpr int MinSectionWidth = 2;
constexpr int EdgeWidth = 4;  // where the mouse changes the width

}  // namespace

CxHeader::CxHeader(CxGridWidget& grid) : QHeaderView(Qt::Horizontal), grid_(grid) {
    setSectionsMovable(true);
    setSectionsClickable(true);
    setHighlightSections(false);
    setMinimumSectionSize(MinSectionWidth);
    // QHeaderView emits this while it handles the release of the mouse, so heldKeys_ and
    // overGroupBar_ belong to the same click.
    connect(this, &QHeaderView::sectionClicked, this, [this](int section) {
        if (TcxGridColumn* column = ColumnOf(section); column && !overGroupBar_)
            Guarded([&] { Sort(*column, heldKeys_); });
    });
    connect(this, &QHeaderView::sectionHandleDoubleClicked, this, [this](int section) {
        if (TcxGridColumn* column = ColumnOf(section); column && !column->IsMargin)
            Guarded([&] { column->SetWidth(grid_.FittingWidth(*column)); });
    });
}

// Returns null while the grid has no view. Callers also pass -1 for "no section" and test the
// result.
TcxGridColumn* CxHeader::ColumnOf(int section) const {
    return grid_.View() ? grid_.View()->ColumnOfSection(section) : nullptr;
}

// --- Titles ---

int CxHeader::FittingWidth(const TcxGridColumn& column) const {
    return fontMetrics().horizontalAdvance(column.Caption().trimmed()) + 3 * Look::NeighbourGap + CxSignWidth;
}

QRect CxHeader::FilterButtonRect(int section) const {
    const TcxGridColumn* const column = ColumnOf(section);
    // An empty rectangle contains no point, so a press on a title without a button is treated as
    // an ordinary one. Narrow sections get no button, which leaves room for the caption.
    if (!column || !column->Filtering || sectionSize(section) < 2 * CxSignWidth) return {};
    // The strip at the right edge stays free for changing the width.
    const int right = sectionViewportPosition(section) + sectionSize(section) - EdgeWidth;
    return QRect(right - CxSignWidth, 0, CxSignWidth, viewport()->height());
}

void CxHeader::paintSection(QPainter* painter, const QRect& rect, int section) const {
    const TcxGridColumn* const column = ColumnOf(section);
    if (!column) return;
    painter->fillRect(rect, palette().window());
    DrawCellLines(*painter, rect, palette().color(QPalette::Mid));
    const QColor pale = palette().color(QPalette::PlaceholderText);
    QRect rest = rect;
    // Each sign takes its width off the right end of `rest`, and the caption gets what remains.
    const auto addSign = [&](CxSign sign, const QColor& color) {
        rest.setRight(rest.right() - CxSignWidth);
        DrawSign(*painter, QRect(rest.right() + 1 - EdgeWidth, rect.top(), CxSignWidth, rect.height()), sign, color);
    };
    // The funnel has to be added first, to be painted where FilterButtonRect expects the click. In
    // a section 100 wide that starts at 0, both begin at 96 minus the width of the sign.
    const bool isFiltered = !column->Filter().IsEmpty();
    if (!FilterButtonRect(section).isEmpty() && (isFiltered || section == hoveredSection_))
        addSign(CxSign::Funnel, isFiltered ? palette().color(QPalette::Highlight) : pale);
    if (column->SortOrder() != TcxGridColumn::soNone)
        addSign(column->SortOrder() == TcxGridColumn::soAscending ? CxSign::Up : CxSign::Down, pale);
    painter->setPen(palette().color(QPalette::WindowText));
    DrawCellText(*painter, rest, column->Caption().trimmed(), column->Alignment());
}

void CxHeader::Sort(TcxGridColumn& column, Qt::KeyboardModifiers heldKeys) {
    if (!column.Sorting) return;
    // Ctrl is tested first, so it also wins when Shift is held.
    if (heldKeys & Qt::ControlModifier) return column.SetSortOrder(TcxGridColumn::soNone);
    // An ascending column turns to descending. A descending or unsorted one becomes ascending.
    const bool turns = column.SortOrder() == TcxGridColumn::soAscending;
    TcxGridTableView& view = column.View();
    const ViewUpdate update(view);
    // The loop runs over a copy, because SetSortOrder may alter the view's list. Columns that
    // group the rows keep their order. If A and B are sorted, a plain click on C clears both,
    // while Shift+click keeps them and adds C.
    for (TcxGridColumn* other : std::vector(view.SortColumns()))
        if (other != &column && other->GroupIndex() < 0 && !(heldKeys & Qt::ShiftModifier))
            other->SetSortOrder(TcxGridColumn::soNone);
    column.SetSortOrder(turns ? TcxGridColumn::soDescending : TcxGridColumn::soAscending);
}

void CxHeader::OpenValueList(int section) {
    TcxGridColumn* const column = ColumnOf(section);
    // height() includes the filter row, so the list opens below the fields and doesn't cover them.
    if (column && column->Filtering)
        ShowValueList(*column, grid_, viewport()->mapToGlobal(QPoint(sectionViewportPosition(section), height())));
}

// --- Mouse ---

bool CxHeader::viewportEvent(QEvent* event) {
    const bool moves = event->type() == QEvent::MouseMove;
    if (moves || event->type() == QEvent::Leave) {
        const int hot = moves ? logicalIndexAt(static_cast<QMouseEvent*>(event)->pos()) : -1;
        // Repaints when the mouse enters another section, not at each move. On leaving, -1 removes
        // the funnel of the last one.
        if (std::exchange(hoveredSection_, hot) != hot) viewport()->update();
    }
    return QHeaderView::viewportEvent(event);
}

void CxHeader::mousePressEvent(QMouseEvent* event) {
    const int section = event->button() == Qt::LeftButton ? logicalIndexAt(event->pos()) : -1;
    // The press isn't passed on to QHeaderView, so it starts neither a click that sorts nor a drag
    // of the title.
    if (FilterButtonRect(section).contains(event->pos())) return Guarded([=, this] { OpenValueList(section); });
    const int x = event->pos().x() - sectionViewportPosition(section);
    // In a section 100 wide, the positions 4 to 95 belong to the title and the rest to its edges.
    pressedSection_ = x >= EdgeWidth && x < sectionSize(section) - EdgeWidth ? section : -1;
    QHeaderView::mousePressEvent(event);
}

void CxHeader::mouseReleaseEvent(QMouseEvent* event) {
    // The column is null if the press was on an edge, so a change of width can't end as a drop on
    // the group bar.
    TcxGridColumn* const column = ColumnOf(std::exchange(pressedSection_, -1));
    heldKeys_ = event->modifiers();
    {
        // The flag holds just while QHeaderView handles the release. In that time sectionMoved
        // leads to CxGridWidget::SectionMoved, which puts the title back in its old place.
        const QScopedValueRollback over(overGroupBar_, column && event->pos().y() < 0 && grid_.IsGroupBarShown());
        QHeaderView::mouseReleaseEvent(event);
    }
    // Grouping hides the section, so it waits until QHeaderView is done with the move.
    if (column) Guarded([&] { grid_.DropOnGroupBar(*column, event->globalPosition().toPoint()); });
}

// --- Filter row ---

QSize CxHeader::sizeHint() const { return QSize(0, Look::LineHeight(*this) + (filtersShown_ ? Look::FieldHeight : 0)); }

void CxHeader::updateGeometries() {
    // The margin shrinks the viewport and leaves a strip for the fields. It has to match the
    // height that sizeHint() adds.
    setViewportMargins(0, 0, 0, filtersShown_ ? Look::FieldHeight : 0);
    QHeaderView::updateGeometries();
    PlaceFilters();
}

void CxHeader::SetFiltersShown(bool shown) {
    filtersShown_ = shown;
    UpdateFilters();
    updateGeometries();
    // The table lays out its header again on this signal and so picks up the new height.
    Q_EMIT geometriesChanged();
}

void CxHeader::AddFilter() {
    auto* const edit = new QLineEdit(this);
    // The field keeps this number for good. That works because UpdateFilters adds and removes
    // fields at the end only.
    const int section = int(filters_.size());
    connect(edit, &QLineEdit::textEdited, this, [this, section](const QString& text) {
        if (TcxGridColumn* column = ColumnOf(section)) Guarded([&] { column->SetFilterText(text); });
    });
    edit->installEventFilter(this);
    filters_.push_back(edit);
}

// Gives each column a field with its filter text, or removes all fields if the filter row is hidden.
void CxHeader::UpdateFilters() {
    const size_t count = filtersShown_ ? size_t(this->count()) : 0;
    while (filters_.size() > count) {
        // The focus is handed over before the field is hidden, or Qt would pass it on to some
        // other widget.
        if (filters_.back()->hasFocus()) grid_.setFocus();
        filters_.back()->hide();
        // The call may come from a signal of this very field, so it can't be deleted at once.
        filters_.back()->deleteLater();
        filters_.pop_back();
    }
    while (filters_.size() < count) AddFilter();
    // The number goes up for each field, even if the section has no column. Texts that already
    // match are left alone to keep the cursor in place.
    for (int section = 0; QLineEdit * edit : filters_)
        if (const TcxGridColumn* column = ColumnOf(section++); column && edit->text() != column->FilterText())
            edit->setText(column->FilterText());
    PlaceFilters();
}

void CxHeader::PlaceFilters() {
    for (int section = 0; section < int(filters_.size()); ++section) {
        QLineEdit& edit = *filters_[size_t(section)];
        const TcxGridColumn* const column = ColumnOf(section);
        // The fields are children of the header and not of its viewport, so the viewport's offset
        // is added.
        edit.setGeometry(sectionViewportPosition(section) + viewport()->x(), height() - Look::FieldHeight,
                         sectionSize(section), Look::FieldHeight);
        edit.setVisible(!isSectionHidden(section) && column && column->Filtering);
    }
}

// In a filter field, Enter and the down arrow go to the first row, and Esc empties the field.
bool CxHeader::eventFilter(QObject* watched, QEvent* event) {
    const auto field = std::ranges::find(filters_, watched);
    // QHeaderView filters the events of its own parts with this method too, so other objects go on
    // to it.
    if (field == filters_.end() || event->type() != QEvent::KeyPress) return QHeaderView::eventFilter(watched, event);
    const int section = int(field - filters_.begin());
    switch (static_cast<QKeyEvent*>(event)->key()) {
        case Qt::Key_Down:
        case Qt::Key_Return:
        case Qt::Key_Enter:
            grid_.setFocus();
            // Without rows, the focus still moves to the table.
            if (model()->rowCount() > 0) grid_.FocusRow(0, section);
            return true;
        case Qt::Key_Escape:
            if (TcxGridColumn* column = ColumnOf(section)) Guarded([&] { column->SetFilterText({}); });
            return true;
        default: return false;
    }
}
