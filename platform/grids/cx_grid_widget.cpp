#include "platform/grids/cx_grid_widget.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QVBoxLayout>

#include "platform/components/guarded.h"
#include "platform/grids/cx_grid_parts.h"
#include "platform/grids/cx_grid_table_view.h"

namespace {
constexpr int WidestFit = 420;  // of a column that fits its texts
constexpr int IndicatorWidth = 12;
}  // namespace

CxGridWidget::CxGridWidget()
    : model_(new CxModel), bar_(new CxGroupBar(*this)), table_(new CxTable(*this)), header_(new CxHeader(*this)) {
    model_->setParent(this);
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->setSpacing(0);
    rows->addWidget(bar_);
    rows->addWidget(table_);
    setFocusPolicy(Qt::StrongFocus);
    setFocusProxy(table_);

    table_->setHorizontalHeader(header_);
    table_->setModel(model_);
    table_->setItemDelegate(new CxDelegate(*table_));
    table_->setAlternatingRowColors(true);
    table_->setWordWrap(false);
    table_->setShowGrid(false);  // the cells draw their lines; titles of groups have none
    table_->setTabKeyNavigation(false);
    table_->setSelectionBehavior(QAbstractItemView::SelectRows);
    table_->setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    QHeaderView& side = *table_->verticalHeader();
    side.setSectionResizeMode(QHeaderView::Fixed);
    side.setDefaultSectionSize(fontMetrics().height() + 6);
    side.setFixedWidth(IndicatorWidth);
}

CxGridWidget::~CxGridWidget() = default;

void CxGridWidget::SetView(TcxGridTableView& view) {
    view_ = &view;
    model_->view = &view;
    const auto tell = [this](TNotifyEvent TcxGridTableView::*event) {
        if (!busy_ && view_) Guarded([=, this] { (view_->*event)(view_); });
    };
    connect(table_->selectionModel(), &QItemSelectionModel::currentRowChanged, this,
            [=] { tell(&TcxGridTableView::OnFocusedRecordChanged); });
    connect(table_->selectionModel(), &QItemSelectionModel::selectionChanged, this,
            [=] { tell(&TcxGridTableView::OnSelectionChanged); });
    connect(table_->verticalScrollBar(), &QScrollBar::valueChanged, this,
            [=] { tell(&TcxGridTableView::OnTopRecordChanged); });
    connect(table_->horizontalScrollBar(), &QScrollBar::valueChanged, header_, [this] { header_->PlaceFilters(); });
    connect(header_, &QHeaderView::sectionMoved, this, [this](int section) {
        if (!busy_) Guarded([=, this] { SectionMoved(section); });
    });
    connect(header_, &QHeaderView::sectionClicked, this, [this](int section) {
        Guarded([=, this] { SortBySection(section, QApplication::keyboardModifiers() & Qt::ShiftModifier); });
    });
}

void CxGridWidget::Release() {
    busy_ = true;
    model_->Reset([this] { model_->view = nullptr; });
    view_ = nullptr;
}

QWidget* CxGridWidget::Table() const { return table_; }
QWidget* CxGridWidget::Viewport() const { return table_->viewport(); }

// --- Rows and columns ---

void CxGridWidget::Reset(const std::function<void()>& change) {
    const int focused = view_->FocusedRecord();
    const int section = FocusedSection();
    const std::vector<int> selected = view_->SelectedRecords();
    const int top = table_->verticalScrollBar()->value();
    const QScopedValueRollback busy(busy_, true);
    model_->Reset(change);
    if (const int row = view_->RowOf(focused); row >= 0)
        table_->selectionModel()->setCurrentIndex(model_->index(row, std::max(section, 0)),
                                                  QItemSelectionModel::NoUpdate);
    RestoreSelection(selected);
    table_->verticalScrollBar()->setValue(top);
}

void CxGridWidget::RestoreSelection(const std::vector<int>& records) {
    if (records.empty()) return;
    std::vector<bool> isSelected(size_t(view_->RecordCount()));
    for (const int record : records)
        if (record < view_->RecordCount()) isSelected[size_t(record)] = true;
    QItemSelection selection;
    int first = -1;
    for (int row = 0; row <= view_->RowCount(); ++row) {
        const int record = view_->RecordAt(row);
        const bool selects = record >= 0 && isSelected[size_t(record)];
        if (selects && first < 0) first = row;
        if (!selects && first >= 0)
            selection.select(model_->index(std::exchange(first, -1), 0), model_->index(row - 1, 0));
    }
    table_->selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
}

void CxGridWidget::InsertRows(int row, int count, const std::function<void()>& change) {
    model_->InsertRows(row, count, change);
}
void CxGridWidget::RemoveRow(int row, const std::function<void()>& change) { model_->RemoveRow(row, change); }

void CxGridWidget::AddSection(const std::function<void()>& change) {
    model_->AddColumn(change);
    header_->UpdateFilters();
}
void CxGridWidget::RemoveSection(int section, const std::function<void()>& change) {
    model_->RemoveColumn(section, change);
    header_->UpdateFilters();
}

void CxGridWidget::UpdateRow(int row) {
    if (row >= 0) Q_EMIT model_->dataChanged(model_->index(row, 0), model_->index(row, model_->columnCount() - 1));
}

void CxGridWidget::UpdateSection(const TcxGridColumn& column) {
    const int section = header_->logicalIndex(column.Index());
    header_->setSectionHidden(section, !column.Visible() || column.GroupIndex() >= 0);
    Q_EMIT model_->headerDataChanged(Qt::Horizontal, section, section);
    header_->PlaceFilters();
    table_->viewport()->update();
    bar_->update();
}

void CxGridWidget::MoveSection(int section, int place) {
    const QScopedValueRollback busy(busy_, true);
    header_->moveSection(header_->visualIndex(section), place);
    SectionMoved(-1);
}

// The view keeps its columns in the order in which they stand here.
void CxGridWidget::SectionMoved(int section) {
    const TcxGridColumn* const moved = section >= 0 ? view_->ColumnOfSection(section) : nullptr;
    if (moved && !moved->Moving) {
        const QScopedValueRollback busy(busy_, true);
        header_->moveSection(header_->visualIndex(section), moved->Index());
        return;
    }
    std::vector<TcxGridColumn*> columns;
    for (int place = 0; place < header_->count(); ++place)
        columns.push_back(view_->ColumnOfSection(header_->logicalIndex(place)));
    view_->columns_ = std::move(columns);
    if (moved) view_->OnColumnMoved(view_);
}

int CxGridWidget::SectionAt(int x) const { return table_->columnAt(x); }
QRect CxGridWidget::FirstCell(int section) const {
    return QRect(table_->columnViewportPosition(section), 0, table_->columnWidth(section),
                 table_->verticalHeader()->defaultSectionSize());
}
int CxGridWidget::SectionWidth(int section) const {
    return header_->isSectionHidden(section) ? table_->columnWidth(section) : header_->sectionSize(section);
}
void CxGridWidget::SetSectionWidth(int section, int width) {
    if (width > 0) header_->resizeSection(section, width);
}

void CxGridWidget::FitSections() {
    for (int section = 0; section < header_->count(); ++section) {
        const TcxGridColumn* const column = view_->ColumnOfSection(section);
        if (header_->isSectionHidden(section) || !column || column->Caption().isEmpty()) continue;
        table_->resizeColumnToContents(section);
        if (header_->sectionSize(section) > WidestFit) header_->resizeSection(section, WidestFit);
    }
}

// --- Sorting, groups and filter ---

void CxGridWidget::SortBySection(int section, bool asWell) {
    TcxGridColumn* const column = view_->ColumnOfSection(section);
    if (!column || !column->Sorting) return ShowSorting();
    const auto order =
        column->SortOrder() == TcxGridColumn::soAscending ? TcxGridColumn::soDescending : TcxGridColumn::soAscending;
    view_->BeginUpdate();
    if (!asWell)
        for (TcxGridColumn* other : std::vector(view_->SortColumns()))
            if (other != column) other->SetSortOrder(TcxGridColumn::soNone);
    column->SetSortOrder(order);
    view_->EndUpdate();
}

void CxGridWidget::ShowSorting() {
    const std::vector<TcxGridColumn*>& sorted = view_->SortColumns();
    header_->setSortIndicatorShown(!sorted.empty());
    if (sorted.empty()) return;
    header_->setSortIndicator(
        header_->logicalIndex(sorted.front()->Index()),
        sorted.front()->SortOrder() == TcxGridColumn::soDescending ? Qt::DescendingOrder : Qt::AscendingOrder);
}

bool CxGridWidget::GroupBySectionAt(int section, QPoint screenPoint) {
    TcxGridColumn* const column = view_->ColumnOfSection(section);
    if (!column || !bar_->isVisible() || !bar_->rect().contains(bar_->mapFromGlobal(screenPoint))) return false;
    column->SetGroupIndex(int(view_->GroupColumns().size()));
    return true;
}

void CxGridWidget::ShowFilters() { header_->UpdateFilters(); }

void CxGridWidget::SetGroupBarShown(bool shown) { bar_->setVisible(shown); }
bool CxGridWidget::IsGroupBarShown() const { return !bar_->isHidden(); }
void CxGridWidget::SetFilterRowShown(bool shown) { header_->SetFiltersShown(shown); }
bool CxGridWidget::IsFilterRowShown() const { return header_->AreFiltersShown(); }
void CxGridWidget::SetIndicatorShown(bool shown) { table_->verticalHeader()->setVisible(shown); }
void CxGridWidget::SetMultiSelect(bool on) {
    table_->setSelectionMode(on ? QAbstractItemView::ExtendedSelection : QAbstractItemView::SingleSelection);
}

// --- Focus and selection ---

int CxGridWidget::TopRow() const { return table_->rowAt(0); }
int CxGridWidget::FocusedRow() const { return table_->currentIndex().row(); }
int CxGridWidget::FocusedSection() const { return table_->currentIndex().column(); }

void CxGridWidget::FocusRow(int row, int section) {
    if (section < 0 || header_->isSectionHidden(section)) {
        section = 0;
        for (int place = 0; place < header_->count() && header_->isSectionHidden(section); ++place)
            section = header_->logicalIndex(place);
    }
    const QModelIndex index = model_->index(row, section);
    table_->selectionModel()->setCurrentIndex(index, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    table_->scrollTo(index);
}

std::vector<int> CxGridWidget::SelectedRows() const {
    std::vector<int> rows;
    for (const QItemSelectionRange& range : table_->selectionModel()->selection())
        for (int row = range.top(); row <= range.bottom(); ++row) rows.push_back(row);
    std::ranges::sort(rows);
    return rows;
}
void CxGridWidget::ClearSelection() { table_->clearSelection(); }
