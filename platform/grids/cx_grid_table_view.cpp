/*
 * Keeps the records of a grid apart from the rows shown for them, and rebuilds the rows when data,
 * sorting, grouping or filters change. Values lie in records_, where a column finds its own by
 * slot_; rows_ maps rows to record numbers, and the widget is told of row changes through
 * callbacks that make the change. Changes mostly just mark the rows outdated. The rebuild then
 * comes from the next reader through Rows(), from a queued call or from the last EndUpdate, but
 * not while an update is open or the widget is busy. With a data source, records_ is a copy that
 * DataChanged reads anew.
 */
#include "platform/grids/cx_grid_table_view.h"

#include <algorithm>
#include <numeric>

#include "platform/components/guarded.h"
#include "platform/controls/application.h"
#include "platform/grids/cx_data_source.h"
#include "platform/grids/cx_grid_widget.h"
#include "platform/grids/cx_texts.h"
#include "platform/runtime/exceptions.h"

namespace {

// Returns the position of the first match, or -1, which callers use as "none".
template <class Matches>
int IndexWhere(const std::vector<TcxGridColumn*>& columns, Matches matches) {
    const auto found = std::ranges::find_if(columns, matches);
    return found == columns.end() ? -1 : int(found - columns.begin());
}

}  // namespace

// EndUpdate may rebuild the rows here. Destructors are noexcept by default, so an exception that
// left this one would end the program.
ViewUpdate::~ViewUpdate() {
    Guarded([this] { view_.EndUpdate(); });
}

TcxGridTableView::TcxGridTableView(TComponent* owner, CxGridWidget& widget) : TComponent(owner), widget_(widget) {
    widget_.SetView(*this);
}

TcxGridTableView::~TcxGridTableView() {
    // The widget lets go first, because DetachColumn removes a section only while the widget has a
    // view. The loop ends only because a deleted column leaves columns_.
    widget_.Release();
    while (!columns_.empty()) delete columns_.back();
}

// --- Keeping the rows up to date ---

void TcxGridTableView::EndUpdate() {
    // With nested updates, the inner call lowers the count from 2 to 1 and nothing is rebuilt; the
    // outer one reaches 0 and applies all changes at once.
    --openUpdateCount_;
    UpdateOutdatedRows();
}

// Forms fill a grid cell by cell. So the rows are rebuilt only when they are needed, or after the current event at the
// latest.
void TcxGridTableView::MarkRowsOutdated() {
    // Only the first mark queues a call: filling 1000 cells in one event leads to one rebuild. If
    // a reader has rebuilt the rows before the call runs, it finds the flag cleared and does
    // nothing.
    if (std::exchange(areRowsOutdated_, true)) return;
    // With `this` as the context object, Qt drops the queued call if the view is destroyed first.
    QMetaObject::invokeMethod(
        this, [this] { Guarded([this] { UpdateOutdatedRows(); }); }, Qt::QueuedConnection);
}

// Const, since readers such as Rows() and FocusedRow() call it; to them the rebuild only completes
// a change already made.
void TcxGridTableView::UpdateOutdatedRows() const {
    if (areRowsOutdated_ && openUpdateCount_ == 0 && !widget_.IsBusy()) const_cast<TcxGridTableView*>(this)->Rebuild();
}

// The focus and the selection stay on their records, as far as these are still shown.
void TcxGridTableView::Rebuild() {
    // Callers such as SortingChanged come here directly, so an open update or a busy widget has to
    // be checked again; the work is then postponed, not lost.
    if (openUpdateCount_ > 0 || widget_.IsBusy()) return MarkRowsOutdated();
    // Cleared before the rows are built. Code that asks for Rows() meanwhile doesn't start a
    // second rebuild, and a change made meanwhile marks the rows again.
    areRowsOutdated_ = false;
    widget_.Reset([this] { ShowsAllInOrder() ? rows_.BuildAllInOrder(RecordCount()) : rows_.Build(*this); });
}

void TcxGridTableView::LayOutGroups() {
    // Enough when groups only open or close: records are neither filtered nor sorted again.
    widget_.Reset([this] { rows_.LayOut(ShowsGroupFooters()); });
}

bool TcxGridTableView::ShowsAllInOrder() const {
    // True if row numbers equal record numbers, so that nothing has to be sorted or filtered. A
    // detail view never qualifies, even in grid mode, since its records depend on the master.
    return !master_ && (gridMode_ || (sortedColumns_.empty() && groupedColumns_.empty() && !IsFiltered()));
}

bool TcxGridTableView::AffectsRows(const TcxGridColumn& column) const {
    // Decides whether a changed value needs a rebuild or just a redraw. With a find text or a
    // master, every column counts, because the text may occur in any of them and any may be a key.
    return !gridMode_ && (column.sortOrder_ != TcxGridColumn::soNone || !column.filter_.IsEmpty() ||
                          GroupIndexOf(column) >= 0 || !findText_.isEmpty() || master_);
}

// --- Columns ---

TcxGridColumn* TcxGridTableView::Column(int index) const {
    if (index < 0 || index >= ColumnCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return columns_[size_t(index)];
}

TcxGridColumn* TcxGridTableView::CreateColumn() {
    auto* column = NewColumn ? NewColumn(*this) : new TcxGridColumn(*this);
    // Both numbers are taken before the lists and the store grow. With 3 columns and 4 slots, the
    // new column gets section 3 and slot 4, and the store then has 5 slots.
    column->section_ = ColumnCount();
    column->slot_ = records_.Columns();
    SetSlotCount(records_.Columns() + 1);
    // The lists grow inside the callback, so that the widget controls the moment at which the
    // number of columns changes.
    widget_.AddSection([&] {
        columns_.push_back(column);
        columnsBySection_.push_back(column);
    });
    ColumnChanged(*column);
    return column;
}

void TcxGridTableView::DetachColumn(const TcxGridColumn& column) {
    // Must be found out first: `forget` takes the column out of groupedColumns_, which AffectsRows
    // looks at.
    const bool affectedRows = AffectsRows(column) || column.summaryKind_ != TcxGridColumn::skNone;
    const auto forget = [&] {
        for (auto* list : {&columns_, &columnsBySection_, &sortedColumns_, &groupedColumns_})
            std::erase(*list, &column);
        // Closes the gap in the numbering: without section 1, sections 2 and 3 become 1 and 2.
        // Slots are not renumbered, so the values of the other columns stay where they are.
        for (size_t i = 0; i < columnsBySection_.size(); ++i) columnsBySection_[i]->section_ = int(i);
        rows_.ClearSummaries();
    };
    if (!widget_.View()) return forget();
    widget_.RemoveSection(column.section_, forget);
    if (affectedRows) MarkRowsOutdated();
}

int TcxGridTableView::IndexOf(const TcxGridColumn* column) const {
    return IndexWhere(columns_, [=](const TcxGridColumn* other) { return other == column; });
}
int TcxGridTableView::IndexOfField(QStringView fieldName) const {
    return IndexWhere(columns_, [=](const TcxGridColumn* column) { return SameName(column->FieldName(), fieldName); });
}
int TcxGridTableView::IndexOfCaption(QStringView caption) const {
    return IndexWhere(columns_, [=](const TcxGridColumn* column) { return column->Caption() == caption; });
}
TcxGridColumn* TcxGridTableView::ColumnOfSection(int section) const {
    return section >= 0 && section < ColumnCount() ? columnsBySection_[size_t(section)] : nullptr;
}

TcxGridTableView::Place TcxGridTableView::ColumnAt(int x) const {
    const int section = widget_.SectionAt(x);
    return {ColumnOfSection(section), widget_.FirstCell(section)};
}

// If no column lies at the left edge, IndexOf gives -1 and the result is 0, even in a view without
// columns.
int TcxGridTableView::LeftColumn() const { return std::max(IndexOf(ColumnAt(0).column), 0); }
void TcxGridTableView::SetLeftColumn(int index) {
    // The check keeps Column from raising EListError; an index out of range is ignored.
    if (index >= 0 && index < ColumnCount()) widget_.ScrollToSection(Column(index)->section_);
}

void TcxGridTableView::MoveColumn(TcxGridColumn& column, int index) {
    widget_.MoveSection(column.section_, std::clamp(index, 0, ColumnCount() - 1));
}
void TcxGridTableView::ColumnChanged(const TcxGridColumn& column) { widget_.UpdateSection(column); }

void TcxGridTableView::ApplyBestFit() {
    UpdateOutdatedRows();
    for (TcxGridColumn* column : columns_)
        if (column->Visible() && column->AutoSizable && !column->IsMargin)
            column->SetWidth(widget_.FittingWidth(*column));
}

void TcxGridTableView::SortingChanged(TcxGridColumn& column) {
    // A column that is already sorted keeps its rank when its direction changes. A new one goes to
    // the end, as the least important. Switching a column off and on again therefore moves it to
    // the end.
    if (column.sortOrder_ == TcxGridColumn::soNone)
        std::erase(sortedColumns_, &column);
    else if (std::ranges::find(sortedColumns_, &column) == sortedColumns_.end())
        sortedColumns_.push_back(&column);
    Rebuild();
    widget_.Redraw();
    OnSortingChanged(this);
}

int TcxGridTableView::GroupIndexOf(const TcxGridColumn& column) const {
    return IndexWhere(groupedColumns_, [&](const TcxGridColumn* other) { return other == &column; });
}

void TcxGridTableView::SetGroupIndexOf(TcxGridColumn& column, int index) {
    if (index == GroupIndexOf(column)) return;
    // The column is taken out first, so `index` counts in the shortened list. Moving A to 2 in A,
    // B, C leaves B, C and inserts at min(2, 2), which gives B, C, A. A negative index just
    // ungroups.
    std::erase(groupedColumns_, &column);
    if (index >= 0)
        groupedColumns_.insert(groupedColumns_.begin() + std::min(index, int(groupedColumns_.size())), &column);
    ColumnChanged(column);
    Rebuild();
}

// --- Records ---

// Sets the number of values in each record. The values of columns without a field follow those of the fields.
void TcxGridTableView::SetSlotCount(int count) {
    if (count == records_.Columns()) return;
    // The store is filled again in the old order, so record numbers stay valid. Every value is
    // copied: one more column for 10,000 records with 20 slots copies 200,000 values, so it is
    // cheaper to create columns before loading.
    RecordStore before = std::exchange(records_, RecordStore());
    records_.Reset(count);
    std::vector<Variant> record(size_t(before.Columns()));
    for (int i = 0; i < before.Count(); ++i) {
        for (int slot = 0; slot < before.Columns(); ++slot) record[size_t(slot)] = before.Value(i, slot);
        records_.Append(record);
    }
}

void TcxGridTableView::BindFields(const TFieldDefs& fields) {
    ClearRecords();
    fields_ = fields;
    records_.Reset(int(fields.size()));
    // Old slots mean nothing in the new store. With -1, BindColumn gives each column without a
    // field a new slot; otherwise an old slot 5 would be kept although there may be only 3 fields.
    for (TcxGridColumn* column : columns_) column->slot_ = -1;
    for (TcxGridColumn* column : columns_) BindColumn(*column);
}

void TcxGridTableView::BindColumn(TcxGridColumn& column) {
    const auto field =
        std::ranges::find_if(fields_, [&](const TFieldDef& f) { return SameName(f.Name, column.FieldName()); });
    if (field != fields_.end()) {
        column.slot_ = int(field - fields_.begin());
    } else if (column.slot_ < int(fields_.size())) {
        // Reached if the column has no field but its slot is unset or belongs to one. With 3
        // fields, the first such column gets slot 3 and the next slot 4. A column that already has
        // a slot of its own keeps it and its values.
        column.slot_ = records_.Columns();
        SetSlotCount(records_.Columns() + 1);
    }
    rows_.ClearSummaries();
    if (AffectsRows(column)) MarkRowsOutdated();
}

int TcxGridTableView::AppendRecords(int atMost, const std::function<bool(std::vector<Variant>&)>& next) {
    const int before = RecordCount();
    // One vector serves all calls of `next`. The limit is tested before each call, so no record is
    // fetched and then dropped.
    std::vector<Variant> record;
    try {
        while (RecordCount() - before < atMost && next(record)) records_.Append(record);
    } catch (...) {
        MarkRowsOutdated();  // shows the records that were added before the error
        throw;
    }
    const int count = RecordCount() - before;
    if (count == 0) return 0;
    // The short way: if rows equal records before and after, new rows are just added at the end.
    // With 100 records and 50 new ones, these are rows 100 to 149. Otherwise everything is rebuilt
    // later.
    if (openUpdateCount_ == 0 && !areRowsOutdated_ && ShowsAllInOrder() && rows_.ShowsAllInOrder() && !widget_.IsBusy())
        widget_.InsertRows(before, count, [&] { rows_.Append(before, count); });
    else
        MarkRowsOutdated();
    return count;
}

void TcxGridTableView::InsertRecord(int at) {
    at = std::clamp(at, 0, RecordCount());
    if (source_) source_->InsertRecord(at);
    // Equal counts mean that nothing is left to do: either the source has already called
    // DataChanged, or it didn't insert anything.
    if (source_ && source_->GetRecordCount() == RecordCount()) return;
    // Inserting in the middle raises the numbers of all later records by one, so the rows have to
    // follow. At the end, no number changes.
    if (at < RecordCount()) rows_.AddRecordWithoutRow(at);
    records_.Insert(at, {});
    MarkRowsOutdated();
    DataChanged();
}

void TcxGridTableView::DeleteRecord(int record) {
    if (record < 0 || record >= RecordCount()) return;
    if (source_) source_->DeleteRecord(record);
    // As in InsertRecord, equal counts mean that the copy already matches the source.
    if (source_ && source_->GetRecordCount() == RecordCount()) return;
    if (!groupedColumns_.empty()) MarkRowsOutdated();  // the record's group may be empty now
    // Asks rows_ directly, as RowOf could first rebuild all rows. Record and row go in the same
    // callback, so that no row refers to a missing record.
    widget_.RemoveRow(rows_.RowOf(record), [&] {
        records_.Remove(record);
        rows_.Remove(record);
    });
}

// Removes the rows at once, even between BeginUpdate and EndUpdate, because rows must not refer to deleted records.
void TcxGridTableView::ClearRecords() {
    widget_.Reset([this] {
        // Keeps the number of slots, so the columns' slots stay valid.
        records_.Reset(records_.Columns());
        rows_.BuildAllInOrder(0);
    });
}

void TcxGridTableView::SetCustomDataSource(TcxCustomDataSource* source) {
    // With null, the view simply ends up empty, since DataChanged returns at once without a
    // source.
    source_ = source;
    ClearRecords();
    DataChanged();
}

void TcxGridTableView::DataChanged() {
    if (!source_) return;
    // Read into a separate store, so that the old records and rows stay intact if the source
    // raises an exception halfway.
    RecordStore read;
    read.Reset(records_.Columns());
    std::vector<Variant> values(size_t(read.Columns()));
    for (int record = 0, count = source_->GetRecordCount(); record < count; ++record) {
        for (const TcxGridColumn* column : columns_) values[size_t(column->slot_)] = source_->GetValue(record, *column);
        read.Append(values);
    }
    widget_.Reset([&] {
        // Records and rows are replaced together. The rows are in plain order at first, which fits
        // any number of records; sorting and filtering follow with the rebuild marked below.
        records_ = std::move(read);
        rows_.BuildAllInOrder(RecordCount());
    });
    if (!ShowsAllInOrder()) MarkRowsOutdated();
}

bool TcxGridTableView::HasCell(int record, int column) const {
    return record >= 0 && record < RecordCount() && column >= 0 && column < ColumnCount();
}

Variant TcxGridTableView::Value(int record, int column) const {
    return HasCell(record, column) ? ValueOf(record, *Column(column)) : Variant::Null();
}

bool TcxGridTableView::SetValue(int record, int column, const Variant& value) {
    if (!HasCell(record, column)) return false;
    const TcxGridColumn& target = *Column(column);
    try {
        // Columns of type ftUnknown take the value as it is. The handler below covers storing too,
        // so an Exception raised by the source also gives false.
        StoreValue(record, target, target.ValueType == ftUnknown ? value : ConvertToType(value, target.ValueType));
        return true;
    } catch (const Exception&) {
        return false;
    }
}

void TcxGridTableView::SetDisplayText(int record, int column, const QString& text) {
    // Unlike SetValue, stores the text without converting it to the column's type.
    if (HasCell(record, column)) StoreValue(record, *Column(column), text);
}

void TcxGridTableView::StoreValue(int record, const TcxGridColumn& column, const Variant& value) {
    // An equal value stops here, so the source isn't written to and nothing is rebuilt or redrawn.
    if (ValueOf(record, column) == value) return;
    if (source_) source_->SetValue(record, column, value);
    // Read back from the source, which may have stored something other than what it was given.
    records_.SetValue(record, column.slot_, source_ ? source_->GetValue(record, column) : value);
    if (column.summaryKind_ != TcxGridColumn::skNone) rows_.ClearSummaries();
    if (AffectsRows(column))
        MarkRowsOutdated();
    else if (!areRowsOutdated_)
        widget_.Redraw();
}

QString TcxGridTableView::DisplayText(int record, const TcxGridColumn& column) const {
    QString text = column.TextOf(ValueOf(record, column));
    // The handler gets the text by reference and may replace it; the stored value stays as it is.
    column.OnGetDisplayText(const_cast<TcxGridColumn*>(&column), record, text);
    return text;
}

QString TcxGridTableView::DataText(int record, const TcxGridColumn& column) const {
    QString text = column.TextOf(ValueOf(record, column));
    column.OnGetDataText(const_cast<TcxGridColumn*>(&column), record, text);
    return text;
}

TcxStyle TcxGridTableView::StyleOf(int record, const TcxGridColumn& column) const {
    // Works on a copy, so a handler changes the style of this one cell, not of the column.
    TcxStyle style = column.Style;
    OnGetContentStyle(const_cast<TcxGridTableView*>(this), record, const_cast<TcxGridColumn*>(&column), style);
    return style;
}

// --- Master and detail ---

// Returns where the records hold the given fields, or nothing if one of the fields is missing.
std::vector<int> TcxGridTableView::FindSlots(const QString& fieldNames) const {
    std::vector<int> places;
    for (const QString& written : fieldNames.split(u';', Qt::SkipEmptyParts)) {
        const QString name = written.trimmed();
        const auto field = std::ranges::find_if(fields_, [&](const TFieldDef& f) { return SameName(f.Name, name); });
        const int column = IndexOfField(name);
        // One missing name empties the whole result. RecordsOfMaster then shows no records,
        // instead of matching by only a part of the key.
        if (field == fields_.end() && column < 0) return {};
        // A field takes precedence over a column of that name; the column serves views that aren't
        // bound to a data set.
        places.push_back(field != fields_.end() ? int(field - fields_.begin()) : Column(column)->slot_);
    }
    return places;
}

std::vector<int> TcxGridTableView::RecordsOfMaster() const {
    std::vector<int> records(static_cast<size_t>(RecordCount()));
    std::iota(records.begin(), records.end(), 0);
    if (!master_) return records;
    const std::vector<int> own = FindSlots(DetailKeyFieldNames);
    const auto masters =
        master_->FindSlots(MasterKeyFieldNames.isEmpty() ? master_->KeyFieldNames : MasterKeyFieldNames);
    const int focused = master_->FocusedRecord();
    // Without a focused record in the master, or with keys that are missing or differ in number,
    // the detail view is empty rather than showing everything.
    if (focused < 0 || own.empty() || own.size() != masters.size()) return {};
    for (size_t i = 0; i < own.size(); ++i) {
        // Each key field narrows the list further: of records 0 to 4, the first may leave 1, 3 and
        // 4, and the second only 3. Values are compared as texts, so their types may differ.
        const QString key = master_->records_.Value(focused, masters[i]).ToText();
        std::erase_if(records,
                      [&](int record) { return CompareAsDatabase(records_.Value(record, own[i]).ToText(), key) != 0; });
    }
    return records;
}

void TcxGridTableView::FocusChanged() {
    // Marked before the event, so that a handler that reads the detail view's rows gets those of
    // the new master record.
    if (detail_) detail_->MarkRowsOutdated();
    OnFocusedRecordChanged(this);
}

// --- Rows ---

const CxRows& TcxGridTableView::Rows() const {
    // While an update is open or the widget is busy, this returns the rows as they were last
    // built.
    UpdateOutdatedRows();
    return rows_;
}

int TcxGridTableView::TopRecord() const {
    const CxRows& rows = Rows();
    // Skips group titles and footers: if row 4 is a title and row 5 shows record 12, the result is
    // 12.
    for (int row = std::max(widget_.TopRow(), 0); row < rows.Count(); ++row)
        if (const int record = rows.RecordAt(row); record >= 0) return record;
    return -1;
}

void TcxGridTableView::ToggleGroup(int row) {
    if (const CxRows::Group* group = Rows().GroupAt(row)) {
        rows_.Toggle(*group);
        LayOutGroups();
    }
}
void TcxGridTableView::FullExpand() {
    rows_.OpenAll();
    LayOutGroups();
}
void TcxGridTableView::FullCollapse() {
    // Applies pending changes first, so that the groups being closed are those of the current
    // records.
    UpdateOutdatedRows();
    rows_.CloseAll();
    LayOutGroups();
}

void TcxGridTableView::SetGridMode(bool on) {
    gridMode_ = on;
    // Nothing to do if the rows are in plain order both before and after, as when an unsorted,
    // unfiltered view is switched.
    if (!ShowsAllInOrder() || !rows_.ShowsAllInOrder()) Rebuild();
}

// --- Filter ---

bool TcxGridTableView::IsFiltered() const {
    return !findText_.isEmpty() ||
           std::ranges::any_of(columns_, [](const TcxGridColumn* column) { return !column->filter_.IsEmpty(); });
}

void TcxGridTableView::ClearFilter() {
    if (!IsFiltered()) return;
    // Clears the fields directly, so that there is one rebuild and one event, not one for each
    // column.
    for (TcxGridColumn* column : columns_) column->filter_ = {};
    findText_.clear();
    FilterChanged();
}

void TcxGridTableView::SetFilterCaseInsensitive(bool on) {
    if (std::exchange(filterCaseInsensitive_, on) != on && IsFiltered()) Rebuild();
}

void TcxGridTableView::SetFindText(const QString& text) {
    if (std::exchange(findText_, text) != text) FilterChanged();
}

void TcxGridTableView::FilterChanged() {
    widget_.ShowFilters();
    Rebuild();
    OnFilterChanged(this);
}

// --- Summaries ---

void TcxGridTableView::SetFooter(bool shown) {
    footer_ = shown;
    widget_.SetFooterShown(shown);
}

void TcxGridTableView::SetGroupFooters(bool shown) {
    if (std::exchange(groupFooters_, shown) != shown) FootersChanged();
}

bool TcxGridTableView::ShowsGroupFooters() const {
    return groupFooters_ && std::ranges::any_of(columns_, [](const TcxGridColumn* column) {
               return column->Visible() && column->summaryKind_ != TcxGridColumn::skNone;
           });
}

void TcxGridTableView::FootersChanged() {
    rows_.ClearSummaries();
    // Group footers are rows of their own, so with groups the rows must be laid out anew;
    // otherwise a redraw is enough.
    if (!groupedColumns_.empty()) MarkRowsOutdated();
    widget_.Redraw();
}

// --- Focus and selection ---

int TcxGridTableView::FocusedRow() const {
    UpdateOutdatedRows();
    return widget_.FocusedRow();
}
int TcxGridTableView::FocusedRecord() const { return RecordAt(FocusedRow()); }
TcxGridColumn* TcxGridTableView::FocusedColumn() const { return ColumnOfSection(widget_.FocusedSection()); }

void TcxGridTableView::FocusRecord(int record, int column) {
    // The record may be hidden in a closed group. Opening it moves rows, so the row is looked up
    // again below; it is still -1 if a filter hides the record.
    if (RowOf(record) < 0 && rows_.OpenGroupsOf(record)) LayOutGroups();
    const int row = RowOf(record);
    if (row < 0) return;
    // Without a valid column, the focus stays in its present column.
    const TcxGridColumn* const target = HasCell(record, column) ? Column(column) : FocusedColumn();
    widget_.FocusRow(row, target ? target->section_ : -1);
}

void TcxGridTableView::SelectRecord(int record, bool selected) {
    if (const int row = RowOf(record); row >= 0) widget_.SelectRow(row, selected);
}

std::vector<int> TcxGridTableView::SelectedRecords() const {
    UpdateOutdatedRows();
    return widget_.SelectedRecords();
}

int TcxGridTableView::FirstSelected() const {
    const std::vector<int> records = SelectedRecords();
    return records.empty() ? -1 : records.front();
}

bool TcxGridTableView::IsHighlighted(int record) const { return widget_.IsHighlighted(RowOf(record)); }
void TcxGridTableView::ClearSelection() { widget_.ClearSelection(); }

// --- Editing ---

bool TcxGridTableView::MayEdit(int record, TcxGridColumn& column) {
    bool allow = Editing && column.Editing && record >= 0;
    // Handlers are asked only if editing is allowed so far, so they can forbid it but not permit
    // it.
    if (allow) OnEditing(this, record, &column, allow);
    return allow;
}

void TcxGridTableView::DeleteSelection() {
    const size_t count = SelectedRecords().size();
    const QString question = CxText(count == 1 ? u"Delete record?"_s : u"Delete all selected records?"_s);
    if (count == 0) return;
    if (DeletingConfirmation &&
        Application().MessageBox(question, {}, TApplication::Question, TApplication::YesNo) != mrYes)
        return;
    // Read again, because the selection may have changed while the message box was open.
    std::vector<int> records = SelectedRecords();
    // From the highest number down, since deleting a record lowers the numbers after it. Of 2, 5
    // and 7, deleting 2 first would turn 5 into 4.
    std::ranges::sort(records, std::greater());
    // Holds back the rebuild until all records are deleted.
    const ViewUpdate update(*this);
    ClearSelection();
    for (const int record : records) DeleteRecord(record);
}

void TcxGridTableView::SetEditValue(int record, TcxGridColumn& column, const Variant& value) {
    const Variant before = ValueOf(record, column);
    if (!SetValue(record, column.Index(), value))
        throw EConvertError(u"%1: %2"_s.arg(CxText(u"Invalid value"_s), value.ToText()));
    // Compares what is stored now, not what was typed: if conversion or the source leads back to
    // the old value, no event is raised.
    if (ValueOf(record, column) == before) return;
    column.OnEditValueChanged(&column, record);
    OnEditValueChanged(this, record, &column);
}

// --- Options ---

void TcxGridTableView::SetGroupByBox(bool shown) { widget_.SetGroupBarShown(shown); }
// The widget holds this state; the view keeps no copy that could differ from it.
bool TcxGridTableView::GroupByBox() const { return widget_.IsGroupBarShown(); }
void TcxGridTableView::SetFilterRow(bool shown) { widget_.SetFilterRowShown(shown); }
bool TcxGridTableView::FilterRow() const { return widget_.IsFilterRowShown(); }
void TcxGridTableView::SetFindPanel(bool shown, const QString& prompt) { widget_.SetFindPanelShown(shown, prompt); }
void TcxGridTableView::SetIndicator(bool shown) { widget_.SetIndicatorShown(shown); }
void TcxGridTableView::SetQuickCustomization(bool on) { widget_.SetColumnButtonShown(on); }
void TcxGridTableView::SetMultiSelect(bool on) { widget_.SetMultiSelect(on); }

void TcxGridTableView::SetColumnAutoWidth(bool on) {
    // Set first, so that the widget finds the new setting if it asks the view while sizing.
    columnAutoWidth_ = on;
    widget_.SizeSections();
}

void TcxGridTableView::SetCellAutoHeight(bool on) {
    cellAutoHeight_ = on;
    widget_.Redraw();
}

#include "moc_cx_grid_table_view.cpp"
