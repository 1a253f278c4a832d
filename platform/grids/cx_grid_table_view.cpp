#include "platform/grids/cx_grid_table_view.h"

#include <algorithm>

#include "platform/grids/cx_grid_widget.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"

TcxGridTableView::TcxGridTableView(TComponent* owner, CxGridWidget& widget) : TComponent(owner), widget_(widget) {}

TcxGridTableView::~TcxGridTableView() {
    ++locks_;
    while (!columns_.empty()) delete columns_.back();
}

void TcxGridTableView::EndUpdate() {
    if (--locks_ == 0 && changed_) Rebuild();
}

// All that is shown is worked out anew; what is focused and selected stays so.
void TcxGridTableView::Rebuild() {
    changed_ = locks_ > 0;
    if (changed_ || IsDestroying()) return;
    widget_.Reset([this] {
        if (gridMode_) {
            rows_ = CxRows();
            rows_.Append(0, RecordCount());
        } else {
            rows_.Build(*this);
        }
    });
}

// --- Columns ---

TcxGridColumn* TcxGridTableView::Column(int index) const {
    if (index < 0 || index >= ColumnCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return columns_[size_t(index)];
}

TcxGridColumn* TcxGridTableView::CreateColumn() {
    auto* column = new TcxGridColumn(*this);
    column->section_ = ColumnCount();
    column->slot_ = records_.Columns();
    TakeSlots(records_.Columns() + 1);
    widget_.AddSection([&] { columns_.push_back(column); });
    return column;
}

void TcxGridTableView::Forget(const TcxGridColumn& column) {
    std::erase(sorted_, &column);
    std::erase(grouped_, &column);
    if (IsDestroying()) {
        std::erase(columns_, &column);
        return;
    }
    widget_.RemoveSection(column.section_, [&] {
        std::erase(columns_, &column);
        for (TcxGridColumn* other : columns_)
            if (other->section_ > column.section_) --other->section_;
    });
}

int TcxGridTableView::IndexOf(const TcxGridColumn* column) const {
    const auto found = std::ranges::find(columns_, column);
    return found == columns_.end() ? -1 : int(found - columns_.begin());
}
int TcxGridTableView::IndexOfField(QStringView fieldName) const {
    const auto found =
        std::ranges::find_if(columns_, [=](const TcxGridColumn* c) { return SameName(c->FieldName(), fieldName); });
    return found == columns_.end() ? -1 : int(found - columns_.begin());
}
int TcxGridTableView::IndexOfCaption(QStringView caption) const {
    const auto found = std::ranges::find_if(columns_, [=](const TcxGridColumn* c) { return c->Caption() == caption; });
    return found == columns_.end() ? -1 : int(found - columns_.begin());
}
TcxGridColumn* TcxGridTableView::ColumnOfSection(int section) const {
    const auto found = std::ranges::find_if(columns_, [=](const TcxGridColumn* c) { return c->section_ == section; });
    return found == columns_.end() ? nullptr : *found;
}

TcxGridTableView::Place TcxGridTableView::ColumnAt(int x) const {
    const int section = widget_.SectionAt(x);
    return {ColumnOfSection(section), widget_.FirstCell(section)};
}

void TcxGridTableView::MoveColumn(TcxGridColumn& column, int index) {
    widget_.MoveSection(column.section_, std::clamp(index, 0, ColumnCount() - 1));
}
void TcxGridTableView::ColumnChanged(const TcxGridColumn& column) { widget_.UpdateSection(column); }
int TcxGridTableView::WidthOf(const TcxGridColumn& column) const { return widget_.SectionWidth(column.section_); }
void TcxGridTableView::SetWidthOf(const TcxGridColumn& column, int width) {
    widget_.SetSectionWidth(column.section_, width);
}
void TcxGridTableView::ApplyBestFit() { widget_.FitSections(); }

void TcxGridTableView::SortingChanged(TcxGridColumn& column) {
    if (column.sortOrder_ == TcxGridColumn::soNone)
        std::erase(sorted_, &column);
    else if (std::ranges::find(sorted_, &column) == sorted_.end())
        sorted_.push_back(&column);
    Rebuild();
    widget_.ShowSorting();
    OnSortingChanged(this);
}

int TcxGridTableView::GroupIndexOf(const TcxGridColumn& column) const {
    const auto found = std::ranges::find(grouped_, &column);
    return found == grouped_.end() ? -1 : int(found - grouped_.begin());
}

void TcxGridTableView::SetGroupIndexOf(TcxGridColumn& column, int index) {
    std::erase(grouped_, &column);
    if (index >= 0) grouped_.insert(grouped_.begin() + std::min(index, int(grouped_.size())), &column);
    widget_.UpdateSection(column);
    Rebuild();
}

// --- Records ---

// Values of columns without a field stand behind those of the fields.
void TcxGridTableView::TakeSlots(int count) {
    if (count == records_.Columns()) return;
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
    for (TcxGridColumn* column : columns_) column->slot_ = -1;
    for (TcxGridColumn* column : columns_) Bind(*column);
}

void TcxGridTableView::Bind(TcxGridColumn& column) {
    const auto field =
        std::ranges::find_if(fields_, [&](const TFieldDef& f) { return SameName(f.Name, column.FieldName()); });
    if (field != fields_.end()) {
        column.slot_ = int(field - fields_.begin());
    } else if (column.slot_ < int(fields_.size())) {
        column.slot_ = records_.Columns();
        TakeSlots(records_.Columns() + 1);
    }
}

int TcxGridTableView::AppendRecords(int atMost, const std::function<bool(std::vector<Variant>&)>& next) {
    const int before = RecordCount();
    std::vector<Variant> record;
    while (RecordCount() - before < atMost && next(record)) records_.Append(record);
    const int count = RecordCount() - before;
    if (count == 0) return 0;
    if (locks_ == 0 && IsPlain())
        widget_.InsertRows(RowCount(), count, [&] { rows_.Append(before, count); });
    else
        Rebuild();
    return count;
}

void TcxGridTableView::InsertRecord(int at) {
    records_.Insert(at, {});
    if (locks_ == 0 && grouped_.empty())
        widget_.InsertRows(0, 1, [&] { rows_.Insert(at); });
    else
        Rebuild();
}

void TcxGridTableView::DeleteRecord(int record) {
    if (record < 0 || record >= RecordCount()) return;
    const int row = RowOf(record);
    records_.Remove(record);
    if (locks_ == 0 && grouped_.empty() && row >= 0)
        widget_.RemoveRow(row, [&] { rows_.Remove(record); });
    else
        Rebuild();
}

void TcxGridTableView::ClearRecords() {
    records_.Reset(records_.Columns());
    // At once, also within an update: rows must not speak of records that are gone.
    widget_.Reset([this] { rows_ = CxRows(); });
}

Variant TcxGridTableView::Value(int record, int column) const {
    const bool isThere = record >= 0 && record < RecordCount() && column >= 0 && column < ColumnCount();
    return isThere ? ValueOf(record, *columns_[size_t(column)]) : Variant::Null();
}

bool TcxGridTableView::SetValue(int record, int column, const Variant& value) {
    if (record < 0 || record >= RecordCount() || column < 0 || column >= ColumnCount()) return false;
    const TcxGridColumn& target = *columns_[size_t(column)];
    try {
        records_.SetValue(record, target.slot_,
                          target.ValueType == ftUnknown ? value : ConvertToType(value, target.ValueType));
    } catch (const Exception&) {
        return false;
    }
    if (locks_ > 0)
        changed_ = true;
    else
        widget_.UpdateRow(RowOf(record));
    return true;
}

QString TcxGridTableView::Text(int record, const TcxGridColumn& column) const {
    const Variant value = ValueOf(record, column);
    if (value.IsText()) return value.Text();
    if (value.IsNothing()) return {};
    if (value.VarType() == Variant::Type::Date) {
        const TDateTime date = value.Number();
        if (date <= EmptyDate) return {};
        return DateToText(date) + (date == double(qint64(date)) ? QString() : FormatDateTime(u" hh:nn"_s, date));
    }
    if (value.IsNumber() && !column.DisplayFormat.isEmpty()) return FormatFloat(column.DisplayFormat, value.ToDouble());
    return value.ToText();
}

QString TcxGridTableView::DisplayText(int record, const TcxGridColumn& column) const {
    QString text = Text(record, column);
    column.OnGetDisplayText(const_cast<TcxGridColumn*>(&column), record, text);
    return text;
}
QString TcxGridTableView::DataText(int record, const TcxGridColumn& column) const {
    QString text = Text(record, column);
    column.OnGetDataText(const_cast<TcxGridColumn*>(&column), record, text);
    return text;
}

// --- Rows ---

int TcxGridTableView::RecordAt(int row) const { return row >= 0 && row < RowCount() ? rows_.RecordAt(row) : -1; }

int TcxGridTableView::TopRecord() const {
    for (int row = std::max(widget_.TopRow(), 0); row < RowCount(); ++row)
        if (const int record = RecordAt(row); record >= 0) return record;
    return -1;
}

void TcxGridTableView::ToggleGroup(int row) {
    if (const CxRows::Group* group = row >= 0 && row < RowCount() ? rows_.GroupAt(row) : nullptr) {
        rows_.Toggle(*group);
        Rebuild();
    }
}
void TcxGridTableView::FullExpand() {
    rows_.OpenAll();
    Rebuild();
}
void TcxGridTableView::FullCollapse() {
    rows_.CloseAll();
    Rebuild();
}

bool TcxGridTableView::IsFiltered() const {
    return std::ranges::any_of(columns_, [](const TcxGridColumn* column) { return !column->filterText_.isEmpty(); });
}

void TcxGridTableView::ClearFilter() {
    if (!IsFiltered()) return;
    for (TcxGridColumn* column : columns_) column->filterText_.clear();
    widget_.ShowFilters();
    FilterChanged();
}

void TcxGridTableView::FilterChanged() {
    Rebuild();
    widget_.ShowFilters();
    OnFilterChanged(this);
}

void TcxGridTableView::SetGridMode(bool on) {
    if (on == gridMode_) return;
    gridMode_ = on;
    if (!on && !IsPlain()) Rebuild();
}

// --- Focus and selection ---

int TcxGridTableView::FocusedRecord() const { return RecordAt(widget_.FocusedRow()); }
TcxGridColumn* TcxGridTableView::FocusedColumn() const { return ColumnOfSection(widget_.FocusedSection()); }

void TcxGridTableView::FocusRecord(int record, int column) {
    const int row = RowOf(record);
    if (row < 0) return;
    const TcxGridColumn* const target =
        column >= 0 && column < ColumnCount() ? columns_[size_t(column)] : FocusedColumn();
    widget_.FocusRow(row, target ? target->section_ : -1);
}

std::vector<int> TcxGridTableView::SelectedRecords() const {
    std::vector<int> records;
    for (const int row : widget_.SelectedRows())
        if (const int record = RecordAt(row); record >= 0) records.push_back(record);
    return records;
}

int TcxGridTableView::FirstSelected() const {
    const std::vector<int> records = SelectedRecords();
    return records.empty() ? -1 : records.front();
}
void TcxGridTableView::ClearSelection() { widget_.ClearSelection(); }

// --- Options ---

void TcxGridTableView::SetGroupByBox(bool shown) { widget_.SetGroupBarShown(shown); }
bool TcxGridTableView::GroupByBox() const { return widget_.IsGroupBarShown(); }
void TcxGridTableView::SetFilterRow(bool shown) { widget_.SetFilterRowShown(shown); }
bool TcxGridTableView::FilterRow() const { return widget_.IsFilterRowShown(); }
void TcxGridTableView::SetIndicator(bool shown) { widget_.SetIndicatorShown(shown); }
void TcxGridTableView::SetMultiSelect(bool on) { widget_.SetMultiSelect(on); }

#include "moc_cx_grid_table_view.cpp"
