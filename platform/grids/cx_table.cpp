/*
 * Shows the rows of the current view in a Qt table and turns keys and mouse clicks into actions of
 * that view. Painting goes in layers: the rows in sight get their heights, Qt paints the cells,
 * and group titles and the focus frame are drawn on top. A key other than Alt+Down is offered to
 * group titles, then to records, and goes to Qt if neither takes it. Clicks and the space bar
 * share one function for buttons and check boxes. Handlers of the program can change the rows in
 * between, so a click notes its record first and checks it again later.
 */
#include "platform/grids/cx_table.h"

#include <QAbstractButton>
#include <QMouseEvent>
#include <QPainter>
#include <QScopedValueRollback>
#include <QScrollBar>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/grids/cx_cells.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_grid_widget.h"
#include "platform/grids/cx_header.h"
#include "platform/grids/cx_lists.h"
#include "platform/grids/cx_model.h"
#include "platform/grids/cx_signs.h"
#include "platform/grids/cx_texts.h"

namespace {

constexpr int IndicatorWidth = 16;
constexpr int RowPadding = 6;
constexpr int TypingPause = 1500;  // milliseconds after which a letter begins a new search

// The narrow column at the left, with an arrow at the focused row.
class Indicator : public QHeaderView {
public:
    explicit Indicator(CxGridWidget& grid) : QHeaderView(Qt::Vertical), grid_(grid) {
        // Rows can't be resized with the mouse; SizeShownRows sets their heights.
        setSectionResizeMode(Fixed);
        setSectionsClickable(true);
        setMinimumSectionSize(1);
    }
    QSize sizeHint() const override { return QSize(IndicatorWidth, 0); }

protected:
    void paintSection(QPainter* painter, const QRect& rect, int row) const override {
        painter->fillRect(rect, palette().window());
        DrawCellLines(*painter, rect, palette().color(QPalette::Mid));
        if (row == grid_.FocusedRow()) DrawSign(*painter, rect, CxSign::Right, palette().color(QPalette::Highlight));
    }

private:
    CxGridWidget& grid_;
};

// The button in the corner where the two headers meet. CxTable places it and decides whether it is
// shown.
class ColumnButton : public QAbstractButton {
public:
    ColumnButton(CxGridWidget& grid, QWidget* parent) : QAbstractButton(parent) {
        // A click leaves the keyboard focus where it is.
        setFocusPolicy(Qt::NoFocus);
        connect(this, &QAbstractButton::clicked, this, [this, &grid] {
            Guarded([&] { ShowColumnList(*grid.View(), grid, mapToGlobal(rect().bottomLeft())); });
        });
        hide();
    }

protected:
    void enterEvent(QEnterEvent*) override { setToolTip(CxText(u"Columns"_s)); }
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(rect(), palette().window());
        DrawCellLines(painter, rect(), palette().color(QPalette::Mid));
        // The place is one line high, so that the sign stays at the top of a taller header.
        DrawSign(painter, QRect(0, 0, width() - 1, Look::LineHeight(*this)), CxSign::List,
                 palette().color(QPalette::PlaceholderText));
    }
};

}  // namespace

CxTable::CxTable(CxGridWidget& grid, CxModel& model) : grid_(grid), columnButton_(new ColumnButton(grid, this)) {
    setHorizontalHeader(&grid.Header());
    setVerticalHeader(new Indicator(grid));
    setModel(&model);
    // CxHeader handles double clicks on the edge of a title itself. It has its own selection model, so that Qt doesn't
    // check for each title whether all rows of its column are selected.
    disconnect(horizontalHeader(), SIGNAL(sectionHandleDoubleClicked(int)), this, nullptr);
    // This has to follow setModel, which gives the headers the selection model of the table.
    horizontalHeader()->setSelectionModel(new QItemSelectionModel(&model, this));
    setItemDelegate(new CxCells(grid, *this));
    setCornerButtonEnabled(false);
    setShowGrid(false);  // cells draw their own lines; group titles have none
    setTabKeyNavigation(false);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setHorizontalScrollMode(ScrollPerPixel);
    setVerticalScrollMode(ScrollPerItem);
    verticalHeader()->setDefaultSectionSize(RowHeight());
    // setModel has created this selection model; before that there is none to connect to.
    connect(selectionModel(), &QItemSelectionModel::currentRowChanged, this, [this] { grid_.Redraw(); });
}

int CxTable::RowHeight() const { return fontMetrics().height() + RowPadding; }

// Column 0 can speak for the row, since whole rows are selected.
bool CxTable::IsSelected(int row) const { return selectionModel()->isSelected(model()->index(row, 0)); }

void CxTable::SetCurrentInPlace(const QModelIndex& index) {
    // While auto scroll is on, Qt scrolls to a new current cell. NoUpdate leaves the selection as
    // it is.
    setAutoScroll(false);
    selectionModel()->setCurrentIndex(index, QItemSelectionModel::NoUpdate);
    setAutoScroll(true);
}

void CxTable::ScrollToRow(int row) {
    updateGeometries();  // updates the range of the scroll bar
    // With ScrollPerItem the scroll bar counts rows, so its value is the row at the top.
    verticalScrollBar()->setValue(row);
}

// Measures only the rows in sight, just before they are painted.
void CxTable::SizeShownRows() {
    const TcxGridTableView& view = *grid_.View();
    // Once rows have been measured, the loop still runs after CellAutoHeight is turned off.
    // `record` is then -1, and the rows in sight get the normal height back.
    if (!view.CellAutoHeight() && !mayHaveHighRows_) return;
    mayHaveHighRows_ = true;
    const int rows = model()->rowCount();
    // rowAt gives -1 if there is no row. The position is asked for anew at each step, because the
    // rows above may just have changed their height.
    for (int row = std::max(rowAt(0), 0); row < rows && rowViewportPosition(row) < viewport()->height(); ++row) {
        const int record = view.CellAutoHeight() ? view.ShownRows().RecordAt(row) : -1;
        int height = RowHeight();
        for (int section = 0; section < view.ColumnCount() && record >= 0; ++section) {
            if (isColumnHidden(section)) continue;
            const int text = CxCells::TextHeight(*view.ColumnOfSection(section), record, columnWidth(section), font());
            height = std::max(height, text + RowPadding);
        }
        // A row isn't made higher than the viewport, since scrolling by whole rows couldn't show
        // its end. With a normal height of 22, a row that needs 200 gets 150 in a viewport of 150,
        // but 22 in a viewport of 10.
        setRowHeight(row, std::max(std::min(height, viewport()->height()), RowHeight()));
    }
}

void CxTable::SetColumnButtonShown(bool shown) {
    hasColumnButton_ = shown;
    updateGeometries();
}

// --- Painting ---

void CxTable::paintEvent(QPaintEvent* event) {
    if (!grid_.View()) return;
    const QScopedValueRollback painting(isPainting_, true);
    Guarded([this] { SizeShownRows(); });
    // Qt paints first, so that titles cover the cells. Its painter must have ended before another
    // one opens on the viewport.
    QTableView::paintEvent(event);
    QPainter painter(viewport());
    const int rows = model()->rowCount();
    for (int row = std::max(rowAt(0), 0); row < rows && rowViewportPosition(row) < viewport()->height(); ++row)
        PaintGroupTitleOrFocus(painter, row);
    if (rows > 0) return;
    painter.setPen(palette().color(QPalette::PlaceholderText));
    painter.drawText(viewport()->rect(), Qt::AlignCenter, CxText(u"<No data to display>"_s));
}

// Draws a group title over the visible width, so that it stays in sight while the columns scroll. Also frames the
// focused row if it isn't highlighted.
void CxTable::PaintGroupTitleOrFocus(QPainter& painter, int row) {
    const CxRows& rows = grid_.View()->ShownRows();
    QRect place(0, rowViewportPosition(row), viewport()->width(), rowHeight(row));
    const CxRows::Group* const group = rows.IsFooter(row) ? nullptr : rows.GroupAt(row);
    if (group) {
        painter.fillRect(place, palette().window());
        painter.fillRect(place.left(), place.bottom(), place.width(), 1, palette().color(QPalette::Mid));
        const QRect sign(Look::NeighbourGap + group->level * Look::PairGap, place.top(), CxSignWidth, place.height());
        const QColor ink = palette().color(QPalette::WindowText);
        DrawSign(painter, sign, rows.IsOpen(*group) ? CxSign::Down : CxSign::Right, ink);
        QFont bold = font();
        bold.setBold(true);
        painter.setFont(bold);
        painter.setPen(ink);
        DrawCellText(painter, place.adjusted(sign.right(), 0, 0, 0), group->text + u" (%1)"_s.arg(group->Count()),
                     TControl::taLeftJustify);
    } else {
        // If the columns end before the right edge of the viewport, the frame ends with them, also
        // after scrolling.
        place.setWidth(std::min(place.width(), horizontalHeader()->length() - horizontalOffset()));
    }
    // A title has no record, so it gets the frame whenever it is the current row.
    if (row != currentIndex().row() || (rows.RecordAt(row) >= 0 && grid_.IsHighlighted(row))) return;
    painter.setPen(palette().color(QPalette::Highlight));
    // The outline of drawRect reaches one pixel beyond the rectangle at the right and at the
    // bottom.
    painter.drawRect(place.adjusted(0, 0, -1, -1));
}

void CxTable::changeEvent(QEvent* event) {
    if (event->type() == QEvent::FontChange) verticalHeader()->setDefaultSectionSize(RowHeight());
    QTableView::changeEvent(event);
}

void CxTable::resizeEvent(QResizeEvent* event) {
    if (grid_.View() && grid_.View()->ColumnAutoWidth()) grid_.SizeSections();
    QTableView::resizeEvent(event);
}

void CxTable::updateGeometries() {
    QTableView::updateGeometries();
    // The base function has to place the headers first, since the button takes its position from
    // them.
    columnButton_->setGeometry(verticalHeader()->x(), horizontalHeader()->y(), IndicatorWidth,
                               horizontalHeader()->height());
    columnButton_->setVisible(hasColumnButton_ && !verticalHeader()->isHidden());
    columnButton_->raise();
}

void CxTable::focusInEvent(QFocusEvent* event) {
    QTableView::focusInEvent(event);
    viewport()->update();
}

void CxTable::focusOutEvent(QFocusEvent* event) {
    QTableView::focusOutEvent(event);
    viewport()->update();
}

// --- Keys ---

void CxTable::keyPressEvent(QKeyEvent* event) {
    // If the handling breaks off with an error, this stays true, and Qt doesn't act on the key as
    // well.
    bool done = true;
    Guarded([&] {
        if (event->key() == Qt::Key_Down && event->modifiers() & Qt::AltModifier)
            grid_.Header().OpenValueList(currentIndex().column());
        else
            done = HandleGroupKey(event->key()) || HandleRecordKey(*event);
    });
    if (!done) QTableView::keyPressEvent(event);
}

bool CxTable::HandleGroupKey(int key) {
    const CxRows& rows = grid_.View()->ShownRows();
    const int row = currentIndex().row();
    const bool opens = key == Qt::Key_Right || key == Qt::Key_Plus;
    const bool closes = key == Qt::Key_Left || key == Qt::Key_Minus;
    if (!rows.GroupAt(row) || rows.IsFooter(row) || (!opens && !closes)) return false;
    // Right on an open group changes nothing but still counts as handled, so the current cell
    // doesn't move.
    if (rows.IsOpen(*rows.GroupAt(row)) != opens) grid_.View()->ToggleGroup(row);
    return true;
}

bool CxTable::HandleRecordKey(const QKeyEvent& event) {
    TcxGridTableView& view = *grid_.View();
    // The whole combination is compared, so Insert together with Shift isn't taken here.
    const QKeyCombination keys = event.keyCombination();
    if (keys == QKeyCombination(Qt::Key_Insert) && view.Inserting) {
        const int at = std::max(view.FocusedRecord(), 0);
        view.InsertRecord(at);
        view.FocusRecord(at);
    } else if (keys == (Qt::CTRL | Qt::Key_Delete) && view.Deleting) {
        view.DeleteSelection();
    } else {
        // If the cell has nothing to press, the space bar goes on to Qt.
        return event.key() == Qt::Key_Space && PressCell(currentIndex());
    }
    return true;
}

void CxTable::keyboardSearch(const QString& letters) {
    const TcxGridTableView& view = *grid_.View();
    const TcxGridColumn* const column = view.FocusedColumn();
    if (!view.IncSearch || !column || letters.isEmpty()) return;
    // Typing "a" and then "n" within the pause searches for "an"; after the pause, "n" begins a
    // search of its own.
    const bool continuesSearch = sinceLastKey_.isValid() && sinceLastKey_.elapsed() < TypingPause;
    searchText_ = (continuesSearch ? searchText_ : QString()) + LowerTurkish(letters);
    sinceLastKey_.start();
    Guarded([&] {
        // The search starts at the current row, so that a longer text can stay there, and wraps
        // around: from row 7 of 10 it visits 7, 8, 9 and then 0 to 6. Titles and footers are
        // passed over.
        for (int step = 0, count = view.RowCount(), first = currentIndex().row(); step < count; ++step) {
            const int row = (first + step) % count;
            const int record = view.RecordAt(row);
            if (record >= 0 && LowerTurkish(view.DisplayText(record, *column)).startsWith(searchText_))
                return grid_.FocusRow(row, currentIndex().column());
        }
    });
}

// --- Mouse ---

bool CxTable::PressCell(const QModelIndex& index) {
    // The result tells whether the cell has reacted. For the space bar this decides whether Qt
    // gets the key; a mouse click ignores it.
    TcxGridTableView& view = *grid_.View();
    const int record = view.ShownRows().RecordAt(index.row());
    TcxGridColumn* const column = view.ColumnOfSection(index.column());
    if (record < 0 || !column) return false;
    switch (column->Editor()) {
        case TcxGridColumn::edButton:
        case TcxGridColumn::edHyperLink: column->OnButtonClick(column, record); return true;
        case TcxGridColumn::edCheckBox:
            if (!view.MayEdit(record, *column)) return false;
            view.SetEditValue(record, *column, !TcxGridColumn::IsChecked(view.ValueOf(record, *column)));
            return true;
        default: return false;
    }
}

void CxTable::mousePressEvent(QMouseEvent* event) {
    TcxGridTableView& view = *grid_.View();
    const int row = rowAt(event->pos().y());
    const bool isLeft = event->button() == Qt::LeftButton;
    // A title reacts over its whole width. The press ends here, so Qt doesn't treat it as a click
    // on a cell.
    if (view.ShownRows().GroupAt(row) && !view.ShownRows().IsFooter(row)) {
        grid_.FocusRow(row, currentIndex().column());
        if (isLeft) Guarded([&] { view.ToggleGroup(row); });
        return;
    }
    const QModelIndex index = indexAt(event->pos());
    // The record is noted before the base function runs, since that moves the current row and may
    // so lead to handlers that sort or delete rows.
    const int record = view.ShownRows().RecordAt(index.row());
    QTableView::mousePressEvent(event);
    TcxGridColumn* const column = view.ColumnOfSection(index.column());
    if (!isLeft || record < 0 || !column) return;
    Guarded([&] {
        if (view.ShownRows().RecordAt(index.row()) != record) return;  // a handler has changed the rows
        PressCell(index);
        view.OnCellClick(&view, record, column);
    });
}

void CxTable::mouseDoubleClickEvent(QMouseEvent* event) {
    TcxGridTableView& view = *grid_.View();
    const QModelIndex index = indexAt(event->pos());
    const int record = view.ShownRows().RecordAt(index.row());
    TcxGridColumn* const column = view.ColumnOfSection(index.column());
    // The first press of a double click has already toggled a title, so the second one does
    // nothing there.
    if (record < 0 || !column || event->button() != Qt::LeftButton) return;
    Guarded([&] { view.OnCellDblClick(&view, record, column); });
    // The handler may have moved the focus; then no editor opens in the old cell.
    if (index == currentIndex()) edit(index, DoubleClicked, event);
}
