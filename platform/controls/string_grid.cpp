/*
 * Draws a table with fixed title cells and handles scrolling, selection, column sizing and editing
 * in place. VisibleSpans turns the sizes, the fixed counts and leftCol_ or topRow_ into positions,
 * which painting, mouse hits and the editor share. Input that changes the current cell goes
 * through MoveTo, which closes the editor, asks SelectCell and then scrolls. Changes of size,
 * count or scroll position lead to UpdateScrollBars, which adjusts the bars and repaints.
 * TStringGrid adds the texts and stores them independently of the column and row counts.
 */
#include "platform/controls/string_grid.h"

#include <QAbstractScrollArea>
#include <QLineEdit>
#include <QScrollBar>
#include <QWheelEvent>
#include <algorithm>

#include "platform/components/guarded.h"
#include "platform/controls/canvas.h"
#include "platform/controls/look.h"
#include "platform/runtime/exceptions.h"

namespace {

// Limits a size, since scripts may set any number and sizes are added up. A size below 0 hides the column or row.
int ClampSize(int size) {
    // This is 32768, so even 60000 sizes of this amount add up to less than the largest 32-bit
    // int.
    constexpr int beyondAnyScreen = 1 << 15;
    return std::clamp(size, -beyondAnyScreen, beyondAnyScreen);
}

const ClassRegistration<TStringGrid> registration;

constexpr int EdgeWidth = 4;  // distance to a column's edge within which the mouse can move that edge

class GridWidget : public QAbstractScrollArea {
public:
    GridWidget() { setFocusPolicy(Qt::StrongFocus); }
};

GridWidget& Area(const TControl& control) { return static_cast<GridWidget&>(*control.Widget()); }

void RequireIndex(int index, size_t count) {
    // The test for a negative index must come first, since the conversion to size_t would turn it
    // into a huge number.
    if (index < 0 || size_t(index) >= count) throw EListError(u"Grid index out of range (%1)"_s.arg(index));
}

}  // namespace

TCustomGrid::TCustomGrid(TComponent* owner) : TWinControl(owner, new GridWidget, true) {
    SetSurface(Area(*this).viewport());
    EnableOwnPainting();
    QScrollBar* const vertical = Area(*this).verticalScrollBar();
    QScrollBar* const horizontal = Area(*this).horizontalScrollBar();
    QObject::connect(horizontal, &QScrollBar::valueChanged, this, [this](int value) {
        // The bar counts from the first column that isn't fixed, so value 0 means column
        // fixedCols_. While scrolling_ is set, the change comes from UpdateScrollBars and must not
        // lead back to it.
        if (!scrolling_) Guarded([=, this] { SetLeftCol(fixedCols_ + value); });
    });
    QObject::connect(vertical, &QScrollBar::actionTriggered, this, [this, vertical](int action) {
        // The order follows Qt's slider actions, whose numbers serve as the index. SliderMove
        // comes after the last entry, so it has to be sorted out before the array is read.
        constexpr TScrollCode codes[] = {scPosition, scLineDown, scLineUp, scPageDown, scPageUp, scTop, scBottom};
        if (action == QScrollBar::SliderMove) return;  // handled when the mouse button is released
        Guarded([=, this] {
            // Qt emits this signal after moving the slider but before it takes over the new value.
            // If VertScroll returns true, putting the slider back to the old value therefore
            // cancels the step.
            if (VertScroll(codes[action], vertical->sliderPosition())) vertical->setSliderPosition(vertical->value());
        });
    });
    QObject::connect(vertical, &QScrollBar::sliderReleased, this,
                     [this, vertical] { Guarded([=, this] { VertScroll(scPosition, vertical->value()); }); });
    QObject::connect(vertical, &QScrollBar::valueChanged, this, [this](int value) {
        if (!scrolling_ && !ownVertScroll_) Guarded([=, this] { SetTopRow(fixedRows_ + value); });
    });
}

void TCustomGrid::SetColCount(int count) {
    // At least one column remains. Columns that are kept retain their widths, and new ones get the
    // default.
    colWidths_.resize(size_t(std::max(count, 1)), defaultColWidth_);
    // One column always stays unfixed, and this must be settled before the clamp below uses
    // fixedCols_ as its lower limit. Going from 10 to 5 columns moves a current column of 8 to 4.
    fixedCols_ = std::min(fixedCols_, ColCount() - 1);
    col_ = std::clamp(col_, fixedCols_, ColCount() - 1);
    // Setting the old value again brings it into the new range and updates the scroll bars.
    SetLeftCol(leftCol_);
    SizeChanged();
}

void TCustomGrid::SetRowCount(int count) {
    rowHeights_.resize(size_t(std::max(count, 1)), defaultRowHeight_);
    fixedRows_ = std::min(fixedRows_, RowCount() - 1);
    row_ = std::clamp(row_, fixedRows_, RowCount() - 1);
    SetTopRow(topRow_);
    SizeChanged();
}

void TCustomGrid::SetFixedCols(int count) {
    fixedCols_ = std::clamp(count, 0, ColCount() - 1);
    col_ = std::max(col_, fixedCols_);
    // Scrolls back to the first column that isn't fixed, whatever was shown before.
    SetLeftCol(fixedCols_);
}

void TCustomGrid::SetFixedRows(int count) {
    fixedRows_ = std::clamp(count, 0, RowCount() - 1);
    row_ = std::max(row_, fixedRows_);
    SetTopRow(fixedRows_);
}

void TCustomGrid::SetDefaultColWidth(int width) {
    defaultColWidth_ = ClampSize(width);
    std::fill(colWidths_.begin(), colWidths_.end(), defaultColWidth_);
    UpdateScrollBars();
    ColWidthsChanged();
}

void TCustomGrid::SetDefaultRowHeight(int height) {
    // Unlike the default column width, which may be negative and hide the columns, this stays at
    // least 1.
    defaultRowHeight_ = std::max(ClampSize(height), 1);
    std::fill(rowHeights_.begin(), rowHeights_.end(), defaultRowHeight_);
    UpdateScrollBars();
}

void TCustomGrid::SetGridLineWidth(int width) {
    lineWidth_ = ClampSize(width);
    UpdateScrollBars();
}

int TCustomGrid::ColWidths(int col) const {
    RequireIndex(col, colWidths_.size());
    return colWidths_[size_t(col)];
}
void TCustomGrid::SetColWidths(int col, int width) {
    RequireIndex(col, colWidths_.size());
    colWidths_[size_t(col)] = ClampSize(width);
    UpdateScrollBars();
    ColWidthsChanged();
}
void TCustomGrid::SetRowHeights(int row, int height) {
    RequireIndex(row, rowHeights_.size());
    rowHeights_[size_t(row)] = ClampSize(height);
    UpdateScrollBars();
}

void TCustomGrid::SetOptions(TGridOptions options) {
    options_ = options;
    Invalidate();
}

void TCustomGrid::SetScrollBars(TScrollStyle bars) {
    scrollBars_ = bars;
    const auto policy = [](bool shown) { return shown ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff; };
    Area(*this).setHorizontalScrollBarPolicy(policy(bars == ssHorizontal || bars == ssBoth));
    Area(*this).setVerticalScrollBarPolicy(policy(bars == ssVertical || bars == ssBoth));
}

void TCustomGrid::SetVertScroll(int min, int max, int position) {
    // From now on the caller decides on the vertical range and position: UpdateScrollBars leaves
    // them alone, and neither the bar nor the wheel moves the top row by itself. The flag must be
    // set before the range and value, since these can emit valueChanged.
    ownVertScroll_ = true;
    QScrollBar& bar = *Area(*this).verticalScrollBar();
    Area(*this).setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    bar.setRange(min, max);
    // A page is a quarter of the range, so 0 to 100 gives 25, and it is at least 1 for a small
    // range.
    bar.setPageStep(std::max((max - min) / 4, 1));
    bar.setValue(position);
}

std::vector<TCustomGrid::Span> TCustomGrid::VisibleSpans(const std::vector<int>& sizes, int fixed, int first,
                                                         int room) const {
    // For example, sizes 20, 50, 50, 50, 50 with one fixed column, first = 3, a line width of 1
    // and a room of 100 give column 0 at 0, column 3 at 21 and column 4 at 72. The last one is cut
    // off at the edge but still listed.
    std::vector<Span> spans;
    int start = 0;
    for (int i = 0; i < int(sizes.size()) && start < room; ++i) {
        // Jumps from the fixed part to the scrolled part. The loop condition isn't tested again
        // before `sizes` is read, so `first` must be a valid index, which SetLeftCol and SetTopRow
        // ensure.
        if (i == fixed) i = std::max(i, first);
        const int size = sizes[size_t(i)];
        // A hidden entry takes no room, not even for its line, while one of size 0 still gets its
        // line.
        if (size < 0) continue;
        spans.push_back({i, start, size});
        start += size + lineWidth_;
    }
    return spans;
}

std::vector<TCustomGrid::Span> TCustomGrid::Columns() const {
    return VisibleSpans(colWidths_, fixedCols_, leftCol_, ClientWidth());
}
std::vector<TCustomGrid::Span> TCustomGrid::Rows() const {
    return VisibleSpans(rowHeights_, fixedRows_, topRow_, ClientHeight());
}

int TCustomGrid::VisibleColCount() const {
    const auto spans = Columns();
    return int(std::count_if(spans.begin(), spans.end(), [this](const Span& span) {
        // Counts only cells that fit completely, so a column cut off at the edge is left out.
        return span.index >= fixedCols_ && span.start + span.size <= ClientWidth();
    }));
}
int TCustomGrid::VisibleRowCount() const {
    const auto spans = Rows();
    return int(std::count_if(spans.begin(), spans.end(), [this](const Span& span) {
        return span.index >= fixedRows_ && span.start + span.size <= ClientHeight();
    }));
}

QRect TCustomGrid::CellRect(int col, int row) const {
    const auto columns = Columns();
    const auto rows = Rows();
    const auto is = [](int index) { return [=](const Span& span) { return span.index == index; }; };
    const auto across = std::find_if(columns.begin(), columns.end(), is(col));
    const auto down = std::find_if(rows.begin(), rows.end(), is(row));
    // A cell that is hidden or scrolled out of view gives an empty rectangle, which OpenEditor
    // relies on.
    if (across == columns.end() || down == rows.end()) return {};
    return QRect(across->start, down->start, across->size, down->size);
}

TCustomGrid::Cell TCustomGrid::MouseToCell(int x, int y) const {
    const auto at = [this](const std::vector<Span>& spans, int position) {
        // The grid line after a cell counts as part of it. A position behind the last cell gives
        // -1.
        for (const Span& span : spans)
            if (position >= span.start && position < span.start + span.size + lineWidth_) return span.index;
        return -1;
    };
    return {at(Columns(), x), at(Rows(), y)};
}

void TCustomGrid::SetLeftCol(int col) {
    const int before = leftCol_;
    leftCol_ = std::clamp(col, fixedCols_, ColCount() - 1);
    // This runs even if the column stays the same, because SetColCount and SetFixedCols depend on
    // it to refresh the bars after their own changes.
    UpdateScrollBars();
    if (leftCol_ != before) TopLeftChanged();
}

void TCustomGrid::SetTopRow(int row) {
    const int before = topRow_;
    topRow_ = std::clamp(row, fixedRows_, RowCount() - 1);
    UpdateScrollBars();
    if (topRow_ != before) TopLeftChanged();
}

// Returns the first column to show so that `col` is completely visible, with as little scrolling as possible.
int TCustomGrid::FirstColumnFor(int col) const {
    if (col < leftCol_) return col;
    int room = ClientWidth();
    // The lower limit makes a hidden column count as 0: a width of -5 with a line of 1 becomes -1
    // + 1.
    for (int i = 0; i < fixedCols_; ++i) room -= std::max(colWidths_[size_t(i)], -lineWidth_) + lineWidth_;
    int first = col + 1;
    // Goes back from `col` as long as the columns fit. With columns of 50, lines of 1, no fixed
    // columns, a room of 160 and leftCol_ at 0, column 4 leaves 109, column 3 leaves 58 and column
    // 2 leaves 7. Column 1 no longer fits, so the result is 2. If everything from leftCol_ on
    // fits, nothing scrolls.
    while (first > leftCol_ && first > fixedCols_) {
        room -= std::max(colWidths_[size_t(first - 1)], -lineWidth_) + lineWidth_;
        if (room < 0) break;
        --first;
    }
    // If `col` alone is wider than the room, `first` is still col + 1, and the column is shown
    // from its left edge.
    return std::min(first, col);
}

int TCustomGrid::FirstRowFor(int row) const {
    if (row < topRow_) return row;
    int room = ClientHeight();
    for (int i = 0; i < fixedRows_; ++i) room -= rowHeights_[size_t(i)] + lineWidth_;
    int first = row + 1;
    while (first > topRow_ && first > fixedRows_) {
        room -= rowHeights_[size_t(first - 1)] + lineWidth_;
        if (room < 0) break;
        --first;
    }
    return std::min(first, row);
}

void TCustomGrid::UpdateScrollBars() {
    // Setting a range or value can emit valueChanged, whose handlers would call SetLeftCol or
    // SetTopRow and so come back here.
    scrolling_ = true;
    QScrollBar& across = *Area(*this).horizontalScrollBar();
    QScrollBar& down = *Area(*this).verticalScrollBar();
    const int columns = VisibleColCount();
    // With 10 columns, 1 fixed and 4 visible, the bar ends at 5, where columns 6 to 9 are shown.
    // The second term keeps a position beyond that in range, since the bar would otherwise cut it
    // down and disagree with leftCol_.
    across.setRange(0, std::max(ColCount() - fixedCols_ - columns, leftCol_ - fixedCols_));
    across.setPageStep(std::max(columns, 1));
    across.setValue(leftCol_ - fixedCols_);
    if (!ownVertScroll_) {
        const int rows = VisibleRowCount();
        down.setRange(0, std::max(RowCount() - fixedRows_ - rows, topRow_ - fixedRows_));
        down.setPageStep(std::max(rows, 1));
        down.setValue(topRow_ - fixedRows_);
    }
    scrolling_ = false;
    Invalidate();
}

bool TCustomGrid::SelectCell(int col, int row) {
    // Without a handler the answer stays true, so every cell can be selected.
    bool can = true;
    OnSelectCell(this, col, row, can);
    return can;
}

bool TCustomGrid::MoveTo(int col, int row) {
    // Callers may pass positions outside the grid, as KeyDown does for a page or the end. Fixed
    // cells never become current.
    col = std::clamp(col, fixedCols_, ColCount() - 1);
    row = std::clamp(row, fixedRows_, RowCount() - 1);
    // Here neither Click is called nor the editor closed.
    if (col == col_ && row == row_) return true;
    // The editor writes its text to col_ and row_, so it must close before they change. It stays
    // closed even if the new cell is refused.
    CloseEditor();
    if (!SelectCell(col, row)) return false;
    col_ = col;
    row_ = row;
    SetLeftCol(FirstColumnFor(col));
    SetTopRow(FirstRowFor(row));
    Invalidate();
    Click();
    return true;
}

void TCustomGrid::Paint(TCanvas& canvas) {
    const QRect all = ClientRect();
    canvas.Brush()->Color = Color();
    canvas.FillRect(all);
    const auto columns = Columns();
    const auto rows = Rows();
    for (const Span& row : rows)
        for (const Span& column : columns) {
            const QRect place(column.start, row.start, column.size, row.size);
            TGridStates state;
            const bool isFixed = column.index < fixedCols_ || row.index < fixedRows_;
            // With goRowSelect all cells of the current row count as current, but its fixed cells
            // are still drawn as titles.
            const bool isCurrent = row.index == row_ && (column.index == col_ || options_ & goRowSelect);
            if (isFixed) state |= gdFixed;
            if (isCurrent && !isFixed) state |= gdSelected;
            if (isCurrent && !isFixed && Focused()) state |= gdFocused;
            if (DefaultDrawing) {
                canvas.Font()->Assign(Font());
                canvas.Brush()->Color = isFixed ? clBtnFace : state & gdSelected ? clHighlight : Color();
                if (state & gdSelected) canvas.Font()->SetColor(clHighlightText);
                canvas.FillRect(place);
            }
            DrawCell(canvas, column.index, row.index, place, state);
            // The colour is set after DrawCell, because a handler may have changed the brush.
            canvas.Brush()->Color = clBtnShadow;
            // QRect::right() is the last pixel inside the cell, so the line starts one further. It
            // also covers the corner where it meets the horizontal line.
            if (options_ & (isFixed ? goFixedVertLine : goVertLine))
                canvas.FillRect(QRect(place.right() + 1, place.top(), lineWidth_, place.height() + lineWidth_));
            if (options_ & (isFixed ? goFixedHorzLine : goHorzLine))
                canvas.FillRect(QRect(place.left(), place.bottom() + 1, place.width() + lineWidth_, lineWidth_));
        }
}

void TCustomGrid::DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) {
    OnDrawCell(this, canvas, col, row, place, state);
}

void TCustomGrid::KeyDown(quint16& key, TShiftState shift) {
    // The base class gets the key by reference and goes first, so the switch works with whatever
    // it leaves there.
    TWinControl::KeyDown(key, shift);
    // A page is at least one row, so that the page keys still move when no row fits completely.
    const int page = std::max(VisibleRowCount(), 1);
    int col = col_;
    int row = row_;
    switch (key) {
        case Key::Left: --col; break;
        case Key::Right: ++col; break;
        case Key::Up: --row; break;
        case Key::Down: ++row; break;
        case Key::PageUp: row -= page; break;
        case Key::PageDown: row += page; break;
        case Key::Home: shift.ctrl ? row = 0 : col = 0; break;
        // Both values are one past the end. MoveTo limits the row, and the check after the switch
        // corrects the column.
        case Key::End: shift.ctrl ? row = RowCount() : col = ColCount(); break;
        case Key::F2:
            if (options_ & goEditing) OpenEditor(EditedText(col_, row_), true);
            return;
        default: return;
    }
    // Skips hidden columns.
    const int step = col < col_ ? -1 : 1;
    while (col >= fixedCols_ && col < ColCount() && colWidths_[size_t(col)] < 0) col += step;
    // An arrow key that finds no visible column in its direction keeps the current one. With one
    // fixed column, Left in column 1 gives 0 and so stays at 1, while Home goes to the first
    // column that isn't fixed.
    if (col < fixedCols_ || col >= ColCount())
        col = key == Key::Home ? fixedCols_ : key == Key::End ? ColCount() - 1 : col_;
    MoveTo(col, row);
    // The key counts as used even if MoveTo was refused.
    key = Key::None;
}

void TCustomGrid::KeyPress(QChar& key) {
    TWinControl::KeyPress(key);
    if (key.isNull() || !(options_ & goEditing)) return;
    // Return edits the existing text, while a printable character starts a new text that replaces
    // it. Other control characters stay in `key` unused.
    if (key == u'\r')
        OpenEditor(EditedText(col_, row_), true);
    else if (key >= u' ')
        OpenEditor(QString(key), false);
    else
        return;
    key = QChar();
}

// Return is claimed only if KeyPress would open the editor with it.
bool TCustomGrid::WantsKey(quint16 key) const { return key == Key::Return && options_ & goEditing; }

void TCustomGrid::OpenEditor(const QString& text, bool selected) {
    const QRect place = CellRect(col_, row_);
    // Nothing opens for a cell out of view, and an editor that is already open keeps its text.
    if (place.isEmpty() || editor_) return;
    auto* line = new QLineEdit(text, Area(*this).viewport());
    editor_ = line;
    line->setFrame(false);
    line->setAutoFillBackground(true);  // hides the cell's old text below the editor
    line->setGeometry(place);
    line->show();
    line->setFocus();
    if (selected) line->selectAll();
    // Qt emits this when the user presses Return or the editor loses the focus, so both store the
    // text.
    QObject::connect(line, &QLineEdit::editingFinished, this, [this] { Guarded([this] { CloseEditor(); }); });
}

void TCustomGrid::CloseEditor() {
    // editor_ is cleared first, because hiding the line can take its focus and emit
    // editingFinished again. The nested call then finds null and returns, so the text is stored
    // once.
    auto* const line = static_cast<QLineEdit*>(std::exchange(editor_, nullptr));
    if (!line) return;
    const QString text = line->text();
    // This must be read before the line is hidden. The grid takes the focus back only if the
    // editor had it, not if the user has moved to another control.
    const bool hadFocus = line->hasFocus();
    line->hide();
    // The call may come from a signal of the line itself, so it can't be deleted at once.
    line->deleteLater();
    if (hadFocus) Widget()->setFocus();
    SetEditedText(col_, row_, text);
}

int TCustomGrid::ColumnEdgeAt(int x) const {
    // Only right edges count. For an edge at 100, positions 96 to 104 match, and the first column
    // found wins.
    for (const Span& column : Columns())
        if (std::abs(column.start + column.size - x) <= EdgeWidth) return column.index;
    return -1;
}

void TCustomGrid::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    TWinControl::MouseDown(button, shift, x, y);
    if (button != TMouseButton::Left) return;
    const Cell cell = MouseToCell(x, y);
    const bool isTitle = cell.row >= 0 && cell.row < fixedRows_;
    // Columns can be sized only in the fixed rows at the top. -1 means that no column is being
    // sized.
    resizedCol_ = isTitle && options_ & goColSizing ? ColumnEdgeAt(x) : -1;
    // Positions outside all cells are -1 and so are dropped here along with the fixed cells.
    if (resizedCol_ >= 0 || cell.col < fixedCols_ || cell.row < fixedRows_) return;
    // MoveTo returns early for the current cell, so the click has to be reported here.
    if (cell.col == col_ && cell.row == row_)
        Click();
    else
        MoveTo(cell.col, cell.row);
}

void TCustomGrid::MouseMove(TShiftState shift, int x, int y) {
    TWinControl::MouseMove(shift, x, y);
    // Without tracking, Qt sends moves only while a button is pressed, and the cursor couldn't
    // change over an edge.
    Area(*this).viewport()->setMouseTracking(true);
    const bool overEdge = options_ & goColSizing && MouseToCell(x, y).row < fixedRows_ && ColumnEdgeAt(x) >= 0;
    Area(*this).viewport()->setCursor(overEdge || resizedCol_ >= 0 ? Qt::SplitHCursor : Qt::ArrowCursor);
    if (resizedCol_ < 0 || !shift.left) return;
    // The width runs from the column's left edge to the mouse: a start of 100 and a mouse position
    // of 180 give 80. It stays at least 8, so the column can't disappear while it is dragged.
    for (const Span& column : Columns())
        if (column.index == resizedCol_) return SetColWidths(resizedCol_, std::max(x - column.start, 2 * EdgeWidth));
}

void TCustomGrid::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    resizedCol_ = -1;
    TWinControl::MouseUp(button, shift, x, y);
}

void TCustomGrid::DblClick() {
    if (options_ & goEditing) OpenEditor(EditedText(col_, row_), true);
    TWinControl::DblClick();
}

bool TCustomGrid::HandleWidgetEvent(QEvent& event) {
    if (event.type() == QEvent::Wheel && !ownVertScroll_) {
        // A usual wheel notch is 120, which gives 3 rows. Turning the wheel up is positive and
        // lowers topRow_, and SetTopRow stops at the ends.
        SetTopRow(topRow_ - static_cast<QWheelEvent&>(event).angleDelta().y() / 40);
        return true;
    }
    // The number of cells that fit depends on the size, so the ranges change with it. The event
    // still goes on to the base class.
    if (event.type() == QEvent::Resize) UpdateScrollBars();
    return TWinControl::HandleWidgetEvent(event);
}

QSize TCustomGrid::PreferredSize() const {
    int width = 2 * Area(*this).frameWidth();
    for (const int column : colWidths_) width += std::max(column, -lineWidth_) + lineWidth_;
    // A grid with 3 rows asks for the height of 5, and one with 100 rows for that of 12. The rest
    // is reached by scrolling.
    const int rows = std::clamp(RowCount(), 5, 12);
    return QSize(std::clamp(width, 160, 640), rows * (defaultRowHeight_ + lineWidth_) + 2 * Area(*this).frameWidth());
}

std::vector<TComponent::ListProperty> TCustomGrid::ListProperties() const {
    const auto list = [](const std::vector<int>& sizes) { return std::vector<Variant>(sizes.begin(), sizes.end()); };
    return {{u"ColWidths"_s, list(colWidths_)}, {u"RowHeights"_s, list(rowHeights_)}};
}

bool TCustomGrid::SetListProperty(QStringView name, const std::vector<Variant>& values) {
    const bool columns = SameName(name, u"ColWidths");
    if (!columns && !SameName(name, u"RowHeights")) return false;
    // Surplus values are ignored, and missing ones leave the remaining sizes alone. The list
    // doesn't change the counts, so these must be set before it.
    for (int i = 0; i < int(values.size()) && i < (columns ? ColCount() : RowCount()); ++i)
        columns ? SetColWidths(i, int(values[size_t(i)].ToInt())) : SetRowHeights(i, int(values[size_t(i)].ToInt()));
    return true;
}

QString TStringGrid::Cells(int col, int row) const {
    // Reading never enlarges the storage. Any position that hasn't been written, even a negative
    // one, gives an empty text.
    const bool written = row >= 0 && size_t(row) < rows_.size() && col >= 0 && col < rows_[size_t(row)].size();
    return written ? rows_[size_t(row)][col] : QString();
}

QString& TStringGrid::CellAt(int col, int row) {
    if (col < 0 || row < 0) throw EListError(u"Grid index out of range (%1, %2)"_s.arg(col).arg(row));
    // The storage grows as needed and doesn't look at ColCount() or RowCount(), so texts may lie
    // outside the visible grid. Growing can move the rows, so a returned reference holds only
    // until the next call.
    if (size_t(row) >= rows_.size()) rows_.resize(size_t(row) + 1);
    auto& cells = rows_[size_t(row)];
    if (col >= cells.size()) cells.resize(col + 1);
    return cells[col];
}

void TStringGrid::SetCells(int col, int row, const QString& text) {
    QString& cell = CellAt(col, row);
    if (cell == text) return;
    cell = text;
    Invalidate();
}

void TStringGrid::ClearRow(int row) {
    // Only the texts go: the row remains in the grid, and Cells then returns empty texts for it.
    if (row >= 0 && size_t(row) < rows_.size()) rows_[size_t(row)].clear();
    Invalidate();
}

void TStringGrid::CopyRow(int from, int to) {
    // Both calls serve only to create the rows or to throw for a negative index. They come before
    // the assignment, since growing rows_ would invalidate references into it.
    CellAt(0, to);
    CellAt(0, from);
    rows_[size_t(to)] = rows_[size_t(from)];
    Invalidate();
}

void TStringGrid::DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) {
    // The text is drawn before the base class calls OnDrawCell, so a handler can paint over it.
    if (DefaultDrawing)
        canvas.DrawText(place.adjusted(Look::NeighbourGap, 0, -Look::NeighbourGap, 0), Cells(col, row),
                        TCanvas::tfVerticalCenter | TCanvas::tfNoPrefix | TCanvas::tfEndEllipsis);
    TCustomGrid::DrawCell(canvas, col, row, place, state);
}

#include "moc_string_grid.cpp"
