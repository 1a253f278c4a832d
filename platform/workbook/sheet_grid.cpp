/*
 * Keeps the widget and the sheet's view in step, in both directions. Show carries the view's
 * layout, scroll position and selection into the grid, while ReadSelection and the drag callbacks
 * write the user's actions back. isShowing_ is set during Show, so that the events it causes are
 * not taken for the user's. Up to three frozen panes lie over the grid and share its model, so row
 * heights are set in all active panes, and pixels are converted to lines with regard to the frozen
 * extent.
 */
#include "platform/workbook/sheet_grid.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QScrollBar>

#include "platform/workbook/cell_editor.h"
#include "platform/workbook/spread_sheet.h"

namespace {

constexpr Axis BothAxes[] = {Axis::Rows, Axis::Columns};

int ValueAlong(Axis axis, QPoint point) { return axis == Axis::Rows ? point.y() : point.x(); }
int ValueAlong(Axis axis, QSize size) { return axis == Axis::Rows ? size.height() : size.width(); }

}  // namespace

// The base class needs the model before the grid's own members exist. The setParent call below
// makes the grid its owner.
SheetGrid::SheetGrid(QWidget* parent) : SheetPane(parent, *new SheetModel) {
    frozenPanes_ = {new FrozenPane(*this, model_, true, false), new FrozenPane(*this, model_, false, true),
                    new FrozenPane(*this, model_, true, true)};
    editor_ = new CellEditor(this);
    model_.setParent(this);
    // Sizes are stored without zoom: at twice NaturalZoom, a line dragged to 60 pixels is stored
    // as 30.
    const auto dragged = [this](Axis axis, int line, int pixels) {
        model_.View()->Cells().SetSize(axis, line, pixels * NaturalZoom / model_.View()->ZoomFactor());
    };
    const auto fit = [this](int column) {
        const std::vector<int> widths = NeededWidths(model_.View()->Cells());
        // A column that has no entry or needs no width keeps its size.
        if (column < int(widths.size()) && widths[size_t(column)] > 0)
            model_.View()->Cells().SetSize(Axis::Columns, column, widths[size_t(column)]);
    };
    for (SheetPane* pane : std::initializer_list<SheetPane*>{this, frozenPanes_[0], frozenPanes_[1], frozenPanes_[2]}) {
        pane->OnLineDragged = dragged;
        pane->OnFitColumn = fit;
    }
}

std::vector<QWidget*> SheetGrid::InputWidgets() {
    return {this,
            viewport(),
            editor_,
            frozenPanes_[0]->viewport(),
            frozenPanes_[1]->viewport(),
            frozenPanes_[2]->viewport()};
}

// Needs a view, so callers check for one first.
std::vector<SheetPane*> SheetGrid::ActivePanes() {
    std::vector<SheetPane*> panes = {this};
    if (model_.View()->FrozenAt() != CellPosition())
        panes.insert(panes.end(), frozenPanes_.begin(), frozenPanes_.end());
    return panes;
}

void SheetGrid::DetachSheets() {
    editor_->Close();
    // This also empties scrolledTo_, whose keys are pointers to the views that are about to be
    // destroyed.
    Show(nullptr);
}

void SheetGrid::Show(TdxSpreadSheetTableView* view) {
    const QScopedValueRollback showing(isShowing_, true);
    // Counts as a switch for a null view even if none was shown, so that SwitchTo clears its state
    // in any case.
    const bool switchesSheet = view != model_.View() || !view;
    if (switchesSheet) SwitchTo(view);
    if (!view) return;
    // The rows and columns must exist in the model before they can be sized, scrolled to or
    // selected.
    model_.MakeRoomBehind(view->FocusedCell().value_or(CellPosition()));
    const Layout layout{view->Cells().LayoutRevision(), view->ZoomFactor(), view->FrozenAt()};
    for (SheetPane* pane : ActivePanes()) {
        if (layout != layout_) pane->ApplyLayout();
        pane->ShowHeadings(font());
        pane->viewport()->update();
    }
    // Stored after the loop, because all panes must be compared with the old layout.
    layout_ = layout;
    // Scrolling waits until the layout is applied, since the line sizes determine how far the bars
    // can go.
    for (const Axis axis : BothAxes)
        if (switchesSheet) ScrollBar(axis).setValue(scrolledTo_[view][axis]);
    ShowSelection();
    // Called here because scrollContentsBy does nothing while isShowing_ is set. The overlays come
    // last, as they depend on the row heights.
    FitVisibleRows();
    PlaceOverlays();
}

void SheetGrid::SwitchTo(TdxSpreadSheetTableView* view) {
    // The edit is committed and the scroll position saved while the model still has the old view.
    // SetView resets the model and with it the scrolling.
    editor_->Commit();
    if (model_.View()) scrolledTo_[model_.View()] = {verticalScrollBar()->value(), horizontalScrollBar()->value()};
    if (!view) scrolledTo_.clear();
    for (FrozenPane* pane : frozenPanes_) pane->hide();
    model_.SetView(view);
    // Forces Show to lay out the panes for the next sheet, even if its revision, zoom and frozen
    // cell happen to be equal.
    layout_.reset();
    shownSelection_.clear();
}

void SheetGrid::ShowSelection() {
    const TdxSpreadSheetTableView& view = *model_.View();
    // Areas may reach to the sheet's end, but the model has fewer lines, so the index is limited
    // to its last row and column.
    const auto indexOf = [this](CellPosition cell) {
        return model_.index(std::min(cell.row, model_.Count(Axis::Rows) - 1),
                            std::min(cell.column, model_.Count(Axis::Columns) - 1));
    };
    const QModelIndex focus = view.FocusedCell() ? indexOf(*view.FocusedCell()) : currentIndex();
    const bool isShown = view.Selection() == shownSelection_ && focus == currentIndex() &&
                         std::ranges::all_of(view.Selection(), [&](const CellArea& area) {
                             return selectionModel()->isSelected(indexOf(area.last));
                         });
    // Selecting again what the user has just selected would interrupt his drag with the mouse.
    if (isShown) return;
    // Reports select each cell that they format. The grid must not scroll there while the clerk is reading elsewhere.
    setAutoScroll(false);
    // Comes before the selection, because setCurrentIndex changes the selection itself.
    setCurrentIndex(focus);
    QItemSelection selection;
    for (const CellArea& area : view.Selection()) selection.select(indexOf(area.first), indexOf(area.last));
    selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect);
    setAutoScroll(true);
    shownSelection_ = view.Selection();
}

void SheetGrid::ReadSelection() {
    // Changes made by ShowSelection arrive here too and must not be written back, since the
    // limited indexes would shorten the areas.
    if (isShowing_ || !model_.View() || !selectionModel()->hasSelection()) return;
    shownSelection_.clear();
    for (const QItemSelectionRange& range : selectionModel()->selection()) {
        CellArea area{PositionOf(range.topLeft()), PositionOf(range.bottomRight())};
        // A line selected over the model's full length means the whole line of the sheet. With 140
        // rows in the model, a selected column ends at row index 139 and is extended to the
        // sheet's last row.
        for (const Axis axis : BothAxes)
            if (area.Count(axis) == model_.Count(axis)) area.last[axis] = LineLimit(axis) - 1;
        shownSelection_.push_back(area);
    }
    const QModelIndex current = currentIndex();
    model_.View()->Select(shownSelection_, current.isValid() ? PositionOf(current) : shownSelection_.front().first);
}

void SheetGrid::currentChanged(const QModelIndex& current, const QModelIndex& previous) {
    SheetPane::currentChanged(current, previous);
    // Qt reports a new selection before it moves the current cell, so the selection is read again
    // here with the right focus.
    ReadSelection();
}

void SheetGrid::selectionChanged(const QItemSelection& selected, const QItemSelection& deselected) {
    SheetPane::selectionChanged(selected, deselected);
    ReadSelection();
}

// Only visible rows get the height that their texts need, since there may be 100,000 others.
void SheetGrid::FitVisibleRows() {
    const Worksheet& sheet = model_.View()->Cells();
    const std::vector<SheetPane*> panes = ActivePanes();
    // Goes down from `row` until `room` pixels are filled. The row's height is subtracted after it
    // has been fitted, so the new height counts.
    const auto fitFrom = [&](int row, int room) {
        for (; row >= 0 && row < model_.Count(Axis::Rows) && room > 0; room -= rowHeight(row++)) {
            const SheetLine line = sheet.Line(Axis::Rows, row);
            if (line.hidden || line.size != SheetLine::UsualSize) continue;
            const int height = ToZoomedPixels(NeededHeight(sheet, row));
            // A height set in one pane alone would put the rows of the others out of line.
            for (SheetPane* pane : panes) pane->SetLineSize(Axis::Rows, row, height);
        }
    };
    // Frozen rows go first, because their heights move all rows below them.
    fitFrom(0, FrozenExtent(Axis::Rows));
    // The top row may be partly scrolled out. If it begins at -10 in a viewport 400 pixels high,
    // 410 pixels are to be filled.
    if (const int top = rowAt(0); top >= 0) fitFrom(top, viewport()->height() - rowViewportPosition(top));
}

// The height of the frozen rows or the width of the frozen columns. It is 0 if they would leave no room for the others.
int SheetGrid::FrozenExtent(Axis axis) const {
    const int lines = model_.View() ? model_.View()->FrozenAt()[axis] : 0;
    // The position of the first line that isn't frozen equals the total size of those before it.
    const int extent = lines > 0 ? Header(axis).sectionPosition(lines) : 0;
    // With a viewport of 300 pixels and a usual size of 20, an extent of 279 is accepted, and 280
    // gives 0.
    return extent > 0 && extent < ValueAlong(axis, viewport()->size()) - Header(axis).defaultSectionSize() ? extent : 0;
}

void SheetGrid::PlaceOverlays() {
    for (FrozenPane* pane : frozenPanes_) {
        const int height = pane->Freezes(Axis::Rows) ? FrozenExtent(Axis::Rows) : viewport()->height();
        const int width = pane->Freezes(Axis::Columns) ? FrozenExtent(Axis::Columns) : viewport()->width();
        // The panes begin at the grid's corner and so cover its headings too. If only rows are
        // frozen, the panes that freeze columns get a width of 0 and are hidden.
        pane->setGeometry(0, 0, viewport()->x() + width, viewport()->y() + height);
        pane->setVisible(height > 0 && width > 0);
        pane->FollowScrolling();
    }
    if (!IsEditing()) return;
    QRect place = RectOf(editor_->Cell());
    // The editor may be larger than its cell but not smaller.
    place.setSize(place.size().expandedTo(editor_->sizeHint()));
    editor_->setGeometry(place);
}

void SheetGrid::scrollContentsBy(int dx, int dy) {
    SheetPane::scrollContentsBy(dx, dy);
    if (isShowing_ || !model_.View()) return;
    // Scrolling sideways reveals no new rows.
    if (dy != 0) FitVisibleRows();
    PlaceOverlays();
}

void SheetGrid::resizeEvent(QResizeEvent* event) {
    SheetPane::resizeEvent(event);
    if (isShowing_ || !model_.View()) return;
    FitVisibleRows();
    PlaceOverlays();
}

int SheetGrid::LineAt(Axis axis, int pixel) const {
    const QHeaderView& header = Header(axis);
    if (pixel < 0 || pixel >= ValueAlong(axis, viewport()->size())) return -1;
    // logicalIndexAt adds the scroll offset, which must not count for frozen lines. With an offset
    // of 500, frozen pixel 10 is passed as -490 and finds the line at position 10.
    return header.logicalIndexAt(pixel < FrozenExtent(axis) ? pixel - header.offset() : pixel);
}

// The reverse of LineAt: with an offset of 500, a line at position 540 is at pixel 40, and a
// frozen one stays at its position.
int SheetGrid::PixelOfLine(Axis axis, int line) const {
    const int place = Header(axis).sectionPosition(line);
    return place < FrozenExtent(axis) ? place : place - Header(axis).offset();
}

std::optional<CellPosition> SheetGrid::CellAt(QPoint point) const {
    CellPosition cell;
    // The point is relative to the grid including its headings, but LineAt expects pixels of the
    // viewport.
    for (const Axis axis : BothAxes) cell[axis] = LineAt(axis, ValueAlong(axis, point - viewport()->pos()));
    return cell.IsOnSheet() ? std::optional(cell) : std::nullopt;
}

QRect SheetGrid::RectOf(CellPosition cell) const {
    return QRect(PixelOfLine(Axis::Columns, cell.column), PixelOfLine(Axis::Rows, cell.row), columnWidth(cell.column),
                 rowHeight(cell.row))
        .translated(viewport()->pos());
}

void SheetGrid::SelectLineAt(QPoint point) {
    point -= viewport()->pos();
    for (const Axis axis : BothAxes) {
        const int line = LineAt(axis, ValueAlong(axis, point));
        // Over a row's heading, y is in the viewport and x is negative; for a column it is the
        // other way round. The corner, where both are negative, selects nothing.
        if (line < 0 || ValueAlong(OtherAxis(axis), point) >= 0) continue;
        const CellArea whole = CellArea::OfLines(axis, line, line);
        const auto containsLine = [&](const CellArea& area) { return area.UnionWith(whole) == area; };
        if (std::ranges::none_of(model_.View()->Selection(), containsLine)) model_.View()->Select(whole);
    }
}

// The toolkit's own function would regard a cell as visible although the frozen rows or columns cover it.
void SheetGrid::scrollTo(const QModelIndex& index, ScrollHint) {
    if (!index.isValid()) return;
    // Rows that become visible may grow and push the cell out of view again, so rows are scrolled twice.
    for (const Axis axis : {Axis::Columns, Axis::Rows, Axis::Rows}) {
        const int line = PositionOf(index)[axis];
        const int place = Header(axis).sectionPosition(line);
        // Frozen lines are in view at any scroll position.
        if (place < FrozenExtent(axis)) continue;
        // The scroll position at which the line's end touches the viewport's end.
        const int least = place + Header(axis).sectionSize(line) - ValueAlong(axis, viewport()->size());
        // Scrolls no further than needed. For a row at 1000 with height 20, a viewport of 400 and
        // 40 frozen pixels, positions from 620 to 960 are kept, 0 becomes 620 and 1500 becomes
        // 960. If the row is too high to fit, its start is shown.
        ScrollBar(axis).setValue(std::min(std::max(ScrollBar(axis).value(), least), place - FrozenExtent(axis)));
    }
}

// With Ctrl, the cursor keys go to the end of the used cells, not of the empty cells behind them.
QModelIndex SheetGrid::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) {
    const bool jumps = modifiers & Qt::ControlModifier && model_.View() && currentIndex().isValid();
    // Relies on the order of Qt's enum, where paging and tabbing come after MoveEnd.
    if (!jumps || action > MoveEnd) return SheetPane::moveCursor(action, modifiers);
    const Worksheet& sheet = model_.View()->Cells();
    const auto shownEnd = [&](Axis axis, bool isLast) {
        int line = isLast ? std::max(sheet.Count(axis) - 1, 0) : 0;
        while (sheet.Line(axis, line).hidden && line >= isLast) line += isLast ? -1 : 1;
        return line;
    };
    CellPosition to = PositionOf(currentIndex());
    const bool forward = action == MoveDown || action == MoveRight || action == MoveEnd;
    if (action != MoveLeft && action != MoveRight) to.row = shownEnd(Axis::Rows, forward);
    if (action != MoveUp && action != MoveDown) to.column = shownEnd(Axis::Columns, forward);
    // The first cell may be frozen, and then scrollTo wouldn't move the bars.
    if (action == MoveHome)
        for (const Axis axis : BothAxes) ScrollBar(axis).setValue(0);
    return model_.index(to.row, to.column);
}

int SheetGrid::TopRow() const { return std::max(rowAt(FrozenExtent(Axis::Rows)), 0); }

void SheetGrid::SetTopRow(int row) {
    // The inner maximum keeps the range valid when the model has no rows.
    row = std::clamp(row, 0, std::max(model_.Count(Axis::Rows) - 1, 0));
    ScrollBar(Axis::Rows).setValue(Header(Axis::Rows).sectionPosition(row) - FrozenExtent(Axis::Rows));
}

bool SheetGrid::IsEditing() const { return editor_ && editor_->IsOpen(); }

void SheetGrid::BeginEdit(const std::optional<QString>& letters) {
    TdxSpreadSheetTableView* const view = model_.View();
    if (!view || !view->IsEditable()) return;
    // The next line relies on this call to set a focused cell.
    if (!view->FocusedCell()) view->Select(CellArea());
    const CellPosition cell = *view->FocusedCell();
    // The cell is brought into view before the editor opens. PlaceOverlays must follow Open, as it
    // places the editor only while it is open.
    scrollTo(model_.index(cell.row, cell.column), EnsureVisible);
    editor_->Open(*view, cell, letters);
    PlaceOverlays();
}

void SheetGrid::keyPressEvent(QKeyEvent* event) {
    const QString letters = event->text();
    // Some keyboards use Ctrl and Alt together to type "@" and "€".
    const bool isCommand = bool(event->modifiers() & Qt::ControlModifier) != bool(event->modifiers() & Qt::AltModifier);
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) {
        // The new event has no modifiers, or Shift with Enter would extend the selection instead
        // of moving up.
        QKeyEvent step(QEvent::KeyPress, event->modifiers() & Qt::ShiftModifier ? Qt::Key_Up : Qt::Key_Down, {});
        SheetPane::keyPressEvent(&step);
    } else if (event->key() == Qt::Key_F2) {
        BeginEdit();
    } else if (event->key() == Qt::Key_Backspace) {
        // Passes an empty text, whereas F2 passes none at all.
        BeginEdit(QString());
    } else if (!letters.isEmpty() && letters.front().isPrint() && !isCommand) {
        BeginEdit(letters);
    } else if (!event->matches(QKeySequence::Copy)) {  // the toolkit would copy without checking the user's right
        SheetPane::keyPressEvent(event);
    }
}
