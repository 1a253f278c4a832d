/*
 * Stacks a table with its header, find field, group bar, footer and filter bar, and carries
 * changes both ways between these parts and a view. What the user does arrives as Qt signals and
 * goes through NotifyView, which drops events raised while isProgramChange_ is set. Methods that
 * rebuild rows or rearrange sections set that flag first, so that the view isn't told of its own
 * changes. SetView has to be called before most other methods, since they read view_ without a
 * check.
 */
#include "platform/grids/cx_grid_widget.h"

#include <QLineEdit>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QVBoxLayout>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/grids/cx_bars.h"
#include "platform/grids/cx_cells.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_header.h"
#include "platform/grids/cx_model.h"
#include "platform/grids/cx_table.h"

namespace {

// The shares matter once AddDetailWidget has been called: of 500 free pixels the table then gets
// 300 and the detail 200.
constexpr int MasterShare = 3;  // parts of the height for the master, against DetailShare for the detail
constexpr int DetailShare = 2;

// A column with a group index of 0 or more groups the rows and gets no section in the table, even
// if it is visible.
bool IsColumnShown(const TcxGridColumn& column) { return column.Visible() && column.GroupIndex() < 0; }

}  // namespace

CxGridWidget::CxGridWidget()
    : model_(new CxModel(*this)),
      findPanel_(new QLineEdit),
      groupBar_(new CxGroupBar(*this)),
      header_(new CxHeader(*this)),
      table_(new CxTable(*this, *model_)),
      footer_(new CxFooter(*this)),
      filterBar_(new CxFilterBar(*this)) {
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->setSpacing(0);
    for (QWidget* part : std::initializer_list<QWidget*>{findPanel_, groupBar_, table_, footer_, filterBar_}) {
        rows->addWidget(part, part == table_ ? MasterShare : 0);
        // An explicit hide() keeps the part hidden when the grid itself is shown. Otherwise the
        // part would appear together with its parent.
        if (part != table_) part->hide();
    }
    findPanel_->setClearButtonEnabled(true);
    setFocusPolicy(Qt::StrongFocus);
    // A call of setFocus() on the grid thus ends up at the table, which the filter fields of the
    // header rely on.
    setFocusProxy(table_);
}

CxGridWidget::~CxGridWidget() = default;

// The view is the context object of each connection, so Qt ends them when the view is deleted.
// Call this once per widget, as a second call would connect the signals twice.
void CxGridWidget::SetView(TcxGridTableView& view) {
    view_ = &view;
    connect(table_->selectionModel(), &QItemSelectionModel::currentRowChanged, &view,
            [this] { NotifyView([this] { view_->FocusChanged(); }); });
    connect(table_->selectionModel(), &QItemSelectionModel::selectionChanged, &view,
            [this] { NotifyView([this] { view_->OnSelectionChanged(view_); }); });
    connect(table_->verticalScrollBar(), &QScrollBar::valueChanged, &view,
            [this] { NotifyView([this] { view_->OnTopRecordChanged(view_); }); });
    // This bypasses NotifyView because it calls no method of the view. Scrolling by the program
    // has to move the filter fields as well.
    connect(table_->horizontalScrollBar(), &QScrollBar::valueChanged, &view, [this] { Redraw(); });
    // Unlike textChanged, textEdited isn't emitted by setText(), so ShowFilters can fill the field
    // without searching again.
    connect(findPanel_, &QLineEdit::textEdited, &view,
            [this](const QString& text) { NotifyView([&] { view_->SetFindText(text); }); });
    connect(header_, &QHeaderView::sectionMoved, &view,
            [this](int section) { NotifyView([&] { SectionMoved(section); }); });
    connect(header_, &QHeaderView::sectionResized, &view,
            [this](int section, int, int width) { NotifyView([&] { SectionResized(section, width); }); });
}

void CxGridWidget::NotifyView(const std::function<void()>& event) {
    if (!isProgramChange_ && view_) Guarded(event);
}

// The flag stays set for good, so no further event reaches the view and IsBusy() remains true.
// view_ is cleared within the model's reset, so that the table drops its rows together with the
// view.
void CxGridWidget::Release() {
    isProgramChange_ = true;
    model_->Reset([this] { view_ = nullptr; });
}

QWidget* CxGridWidget::Table() const { return table_; }
QWidget* CxGridWidget::Viewport() const { return table_->viewport(); }

// The layout makes this widget the parent, and so the owner, of the detail. The margins indent it
// at the left and set it off from the parts above it.
CxGridWidget& CxGridWidget::AddDetailWidget() {
    auto* const detail = new CxGridWidget;
    detail->layout()->setContentsMargins(Look::PairGap, Look::RowGap, 0, 0);
    static_cast<QVBoxLayout*>(layout())->addWidget(detail, DetailShare);
    return *detail;
}

// --- Rows ---

bool CxGridWidget::IsBusy() const { return isProgramChange_ || table_->IsPainting(); }

// Focus and selection are remembered as records, because `change` may give a record another row.
// If record 7 is focused in row 2 and sorting puts it in row 5, RowOf(7) makes row 5 current. A
// group row has no record and is found again by its key. The lookups after `change` rely on `rows`
// being a reference that shows the new rows by then.
void CxGridWidget::Reset(const std::function<void()>& change) {
    const CxRows& rows = view_->ShownRows();
    const int focused = rows.RecordAt(FocusedRow());
    const QString focusedGroup = rows.GroupAt(FocusedRow()) ? rows.GroupAt(FocusedRow())->key : QString();
    const int section = FocusedSection();
    const std::vector<int> selected = SelectedRecords();
    const int top = TopRow();
    {
        // The flag has to be back at its old value before the calls of NotifyView below, or they
        // would be dropped.
        const QScopedValueRollback changing(isProgramChange_, true);
        model_->Reset(change);
        if (const int row = focusedGroup.isEmpty() ? rows.RowOf(focused) : rows.RowOfGroup(focusedGroup); row >= 0)
            table_->SetCurrentInPlace(model_->index(row, FindShownSection(section)));
        // This comes after the current cell has been set, since it replaces the whole selection.
        // The scroll position is restored last, as a row number and not as a record.
        RestoreSelection(selected);
        table_->ScrollToRow(top);
    }
    Redraw();
    if (rows.RecordAt(FocusedRow()) != focused) NotifyView([this] { view_->FocusChanged(); });
    // The restored selection has at most as many records as before, so comparing the counts shows
    // whether some have lost their rows.
    if (SelectedRecords().size() != selected.size()) NotifyView([this] { view_->OnSelectionChanged(view_); });
}

// Joins neighbouring rows into ranges, so that a large selection stays cheap: rows 2, 3, 4 and 8
// become the ranges 2 to 4 and 8 to 8. Records without a row are left out. The table isn't told of
// the new selection, so the caller has to redraw.
void CxGridWidget::RestoreSelection(const std::vector<int>& records) {
    std::vector<int> rows;
    for (const int record : records)
        if (const int row = view_->ShownRows().RowOf(record); row >= 0) rows.push_back(row);
    std::ranges::sort(rows);
    QItemSelection selection;
    for (size_t first = 0, last = 0; first < rows.size(); first = ++last) {
        while (last + 1 < rows.size() && rows[last + 1] == rows[last] + 1) ++last;
        selection.select(model_->index(rows[first], 0), model_->index(rows[last], model_->columnCount() - 1));
    }
    const QSignalBlocker quiet(table_->selectionModel());  // otherwise the table would compute a region for each range
    table_->selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect);
}

void CxGridWidget::InsertRows(int row, int count, const std::function<void()>& change) {
    model_->InsertRows(row, count, change);
    footer_->update();
}

// The view is told of the new focus only after the record has been removed.
void CxGridWidget::RemoveRow(int row, const std::function<void()>& change) {
    // The record still has to be removed, though no row changes.
    if (row < 0) return change();
    // Both states are read first, because Qt moves the current index and drops the selection of
    // the row while the removal is being announced. The signals it sends at that point come before
    // `change` is done, so the flag holds them back.
    const bool wasFocused = row == FocusedRow();
    const bool wasSelected = table_->IsSelected(row);
    {
        const QScopedValueRollback changing(isProgramChange_, true);
        model_->RemoveRow(row, change);
    }
    Redraw();
    if (wasFocused) NotifyView([this] { view_->FocusChanged(); });
    if (wasSelected) NotifyView([this] { view_->OnSelectionChanged(view_); });
}

// The filter fields are child widgets and not painted by the header, so they have to be placed
// anew. Parts that scroll are updated through their viewports, as update() on the outer widget
// wouldn't repaint the contents.
void CxGridWidget::Redraw() {
    header_->PlaceFilters();
    for (QWidget* part : std::initializer_list<QWidget*>{table_->viewport(), table_->verticalHeader()->viewport(),
                                                         header_->viewport(), groupBar_, footer_, filterBar_})
        part->update();
}

// --- Columns ---

void CxGridWidget::AddSection(const std::function<void()>& change) {
    const QScopedValueRollback changing(isProgramChange_, true);
    model_->AddColumn(change);
    header_->UpdateFilters();
}

void CxGridWidget::RemoveSection(int section, const std::function<void()>& change) {
    const QScopedValueRollback changing(isProgramChange_, true);
    model_->RemoveColumn(section, change);
    // Sections after the removed one move down by one, so the filter fields need the texts of
    // their new columns. The filter bar may have to disappear as well.
    ShowFilters();
}

void CxGridWidget::UpdateSection(const TcxGridColumn& column) {
    const QScopedValueRollback changing(isProgramChange_, true);
    header_->setSectionHidden(column.section_, !IsColumnShown(column));
    header_->resizeSection(column.section_, column.Width());
    // With automatic widths, this replaces the width set just before, since a change to one column
    // alters the shares of the others.
    if (view_->ColumnAutoWidth()) SizeSections();
    Q_EMIT model_->headerDataChanged(Qt::Horizontal, column.section_, column.section_);
    Redraw();
}

// Shares the room in proportion to the wished widths and takes each column off both sums, so that
// no pixel is lost to rounding. For 500 pixels and the widths 100, 200 and 300 the results are 83,
// 166 and 251. Without automatic widths, room equals wished and each column gets its own width.
void CxGridWidget::SizeSections() {
    const QScopedValueRollback changing(isProgramChange_, true);
    int wished = 0;
    for (const TcxGridColumn* column : view_->Columns()) wished += IsColumnShown(*column) ? column->Width() : 0;
    int room = view_->ColumnAutoWidth() ? table_->viewport()->width() : wished;
    for (const TcxGridColumn* column : view_->Columns()) {
        if (!IsColumnShown(*column)) continue;
        const int width = int(qint64(room) * column->Width() / wished);
        header_->resizeSection(column->section_, width);
        room -= width;
        wished -= column->Width();
    }
    Redraw();
}

// Columns may share the grid's width by ratio, so resizing one stores the shown widths of all.
void CxGridWidget::SectionResized(int section, int width) {
    // Qt also reports a width of 0 when a section is hidden. Storing that would lose the width for
    // when the column is shown again.
    if (view_->ColumnOfSection(section) && width > 0)
        for (TcxGridColumn* column : view_->Columns())
            if (IsColumnShown(*column)) column->width_ = header_->sectionSize(column->section_);
    Redraw();
}

void CxGridWidget::MoveSection(int section, int place) {
    // moveSection() emits sectionMoved, which would otherwise lead back here through SectionMoved.
    const QScopedValueRollback changing(isProgramChange_, true);
    header_->moveSection(header_->visualIndex(section), place);
    // Rebuilds the view's columns in visual order. If section 0 of three moves to place 2, they
    // become those of sections 1, 2 and 0.
    for (int i = 0; i < header_->count(); ++i)
        view_->columns_[size_t(i)] = view_->ColumnOfSection(header_->logicalIndex(i));
    Redraw();
}

// Moves the column in the view, too, after the user has moved its title. Columns that can't be moved keep their places.
void CxGridWidget::SectionMoved(int section) {
    const TcxGridColumn& moved = *view_->ColumnOfSection(section);
    const int before = moved.Index();
    // Qt has already moved the section, while the view still has the old order. A title dropped on
    // the group bar goes back to its old place.
    int place = moved.Moving && !header_->IsOverGroupBar() ? header_->visualIndex(section) : before;
    while (place != before && !view_->Column(place)->Moving) place += place < before ? 1 : -1;
    // This is needed even if the place is unchanged, to undo the move that Qt has made. If a
    // column is dragged from place 0 to 3 and the column at 3 can't be moved but the one at 2 can,
    // it ends up at 2.
    MoveSection(section, place);
    if (place != before) view_->OnColumnMoved(view_);
}

void CxGridWidget::ScrollToSection(int section) {
    table_->horizontalScrollBar()->setValue(header_->sectionPosition(section));
}

int CxGridWidget::SectionAt(int x) const { return table_->columnAt(x); }

QRect CxGridWidget::FirstCell(int section) const {
    return QRect(table_->columnViewportPosition(section), 0, table_->columnWidth(section), table_->RowHeight());
}

int CxGridWidget::FittingWidth(const TcxGridColumn& column) const {
    return std::max(header_->FittingWidth(column), CxCells::FittingWidth(column, table_->font()));
}

// --- Groups and filter ---

bool CxGridWidget::DropOnGroupBar(TcxGridColumn& column, QPoint screenPoint) {
    if (!groupBar_->isVisible() || !groupBar_->rect().contains(groupBar_->mapFromGlobal(screenPoint))) return false;
    // The new group comes after the existing ones: with two grouped columns, the index is 2. A
    // column that can't be sorted isn't grouped, but the drop still counts as one on the bar.
    if (column.Sorting) column.SetGroupIndex(int(view_->GroupColumns().size()));
    return true;
}

void CxGridWidget::ShowFilters() {
    header_->UpdateFilters();
    // Setting the same text again would move the cursor to the end while the user is typing.
    if (findPanel_->text() != view_->FindText()) findPanel_->setText(view_->FindText());
    filterBar_->setVisible(!filterBar_->Text().isEmpty());
    Redraw();
}

// --- Options ---

void CxGridWidget::SetGroupBarShown(bool shown) { groupBar_->setVisible(shown); }
// isVisible() would be false while the grid itself isn't on screen, even if the bar is switched
// on.
bool CxGridWidget::IsGroupBarShown() const { return !groupBar_->isHidden(); }
void CxGridWidget::SetFilterRowShown(bool shown) { header_->SetFiltersShown(shown); }
bool CxGridWidget::IsFilterRowShown() const { return header_->AreFiltersShown(); }
void CxGridWidget::SetFooterShown(bool shown) { footer_->setVisible(shown); }
void CxGridWidget::SetIndicatorShown(bool shown) { table_->verticalHeader()->setVisible(shown); }
void CxGridWidget::SetColumnButtonShown(bool shown) { table_->SetColumnButtonShown(shown); }

void CxGridWidget::SetFindPanelShown(bool shown, const QString& prompt) {
    findPanel_->setPlaceholderText(prompt);
    findPanel_->setVisible(shown);
}

void CxGridWidget::SetMultiSelect(bool on) {
    table_->setSelectionMode(on ? QAbstractItemView::ExtendedSelection : QAbstractItemView::SingleSelection);
}

// --- Focus and selection ---

int CxGridWidget::TopRow() const { return table_->verticalScrollBar()->value(); }
// This is -1 if no cell is current.
int CxGridWidget::FocusedRow() const { return table_->currentIndex().row(); }
int CxGridWidget::FocusedSection() const { return table_->currentIndex().column(); }

// Returns `wanted` if that section is shown, otherwise the first one that is.
int CxGridWidget::FindShownSection(int wanted) const {
    // A margin column is accepted if it is asked for, but not chosen as a substitute. With no
    // column to choose, the result is 0.
    if (const TcxGridColumn* column = view_->ColumnOfSection(wanted); column && IsColumnShown(*column)) return wanted;
    for (const TcxGridColumn* column : view_->Columns())
        if (IsColumnShown(*column) && !column->IsMargin) return column->section_;
    return 0;
}

// isProgramChange_ isn't set here, so the view hears of the new focus as if the user had moved it.
// The previous selection is replaced by this row.
void CxGridWidget::FocusRow(int row, int section) {
    const QModelIndex index = model_->index(row, FindShownSection(section));
    table_->selectionModel()->setCurrentIndex(index, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    table_->scrollTo(index);
}

void CxGridWidget::SelectRow(int row, bool selected) {
    const auto change = selected ? QItemSelectionModel::Select : QItemSelectionModel::Deselect;
    table_->selectionModel()->select(model_->index(row, 0), change | QItemSelectionModel::Rows);
}

std::vector<int> CxGridWidget::SelectedRecords() const {
    std::vector<int> rows;
    for (const QItemSelectionRange& range : table_->selectionModel()->selection())
        for (int row = range.top(), last = range.bottom(); row <= last; ++row) rows.push_back(row);
    // Ranges may overlap or cover different cells of one row, so each row is counted once. The
    // records come in the order of their rows, and rows without a record are left out.
    std::ranges::sort(rows);
    rows.erase(std::unique(rows.begin(), rows.end()), rows.end());
    std::vector<int> records;
    for (const int row : rows)
        if (const int record = view_->ShownRows().RecordAt(row); record >= 0) records.push_back(record);
    return records;
}

bool CxGridWidget::IsHighlighted(int row) const {
    // The selection counts as focused if a child of the grid has the focus, such as a filter field
    // or a detail. focusWidget() keeps its value while another window is active, so the highlight
    // stays then.
    const bool isHidden = view_->HideSelection && !isAncestorOf(window()->focusWidget());
    return !isHidden && table_->IsSelected(row);
}

void CxGridWidget::ClearSelection() { table_->clearSelection(); }

#include "moc_cx_grid_widget.cpp"
