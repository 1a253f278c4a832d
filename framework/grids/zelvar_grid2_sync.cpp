// How a grid and the query of its form keep each other in step.

#include <QScopedValueRollback>

#include "framework/controls/zel_edit.h"
#include "framework/data/data_change.h"
#include "framework/data/unsaved_input.h"
#include "framework/grids/grid_queries.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/runtime/string_list.h"

namespace {

void MoveWithoutGrid(TXQuery& query, TFetchOperation operation) {
    const QScopedValueRollback fromGrid(query.FromGrid, false);
    if (operation == foFirst) query.First();
    if (operation == foNext) query.Next();
    if (operation == foPrior) query.Prior();
    if (operation == foLast) query.Last();
}

}  // namespace

// --- Keys ---

QStringList TZelvarGrid2::KeyFields() const {
    const IZelJastrel source = queries_->Source();
    QStringList fields = source ? KeyFieldsOf(source->Query()) : QStringList();
    std::ranges::transform(fields, fields.begin(), StripTablePrefix);
    return fields;
}

std::vector<const TcxGridColumn*> TZelvarGrid2::KeyColumns() const {
    std::vector<const TcxGridColumn*> columns;
    for (const QString& key : KeyFields()) {
        const int index = View()->IndexOfField(key);
        if (index < 0 || !FieldOf(*View()->Column(index))) return {};
        columns.push_back(View()->Column(index));
    }
    return columns;
}

TZelvarGrid2::KeyTexts TZelvarGrid2::KeyOfRecord(int record) const {
    KeyTexts key;
    if (record < 0) return key;
    for (const TcxGridColumn* column : KeyColumns()) key.append(View()->ValueOf(record, *column).ToText());
    return key;
}

TZelvarGrid2::KeyTexts TZelvarGrid2::KeyOfSource() const {
    KeyTexts key;
    const IZelJastrel source = queries_->Source();
    if (!source || source->Query().State() != TDataSetState::Browse) return key;
    for (const Variant& value : KeyOf(*source->Use(), KeyFields())) key.append(value.ToText());
    return key;
}

int TZelvarGrid2::FindRecordByKey(const KeyTexts& key) const {
    const std::vector<const TcxGridColumn*> columns = KeyColumns();
    if (columns.empty() || key.size() < qsizetype(columns.size())) return -1;
    const auto isIt = [&](int record) {
        // Compares the last field first: the first ones, such as the company, are the same in most records.
        for (size_t i = columns.size(); i-- > 0;)
            if (CompareAsDatabase(View()->ValueOf(record, *columns[i]).ToText(), key[qsizetype(i)]) != 0) return false;
        return true;
    };
    if (const int focused = View()->FocusedRecord(); focused >= 0 && isIt(focused)) return focused;
    for (int record = 0; record < RowCount(); ++record)
        if (isIt(record)) return record;
    return -1;
}

// --- Showing what the form has changed ---

void TZelvarGrid2::QueryDataChanged(const QString& values, const QString& newValues, int kind) {
    const IZelJastrel source = queries_->Source();
    if (!DataLoadEnable || !active_ || !source || values.trimmed().isEmpty()) return;
    if ((!IntegratedWithQuery && !source->Query().Found()) || (leadsForm_ && kind == qtSelect)) return;
    // Rows that are still being loaded may have been read before the change, so the grid waits for them.
    if (kind != qtSelect) WaitForRows();
    if (!hasRowsOfLoad_) return;
    const KeyTexts key = SplitChangeLines(values);
    if (kind == qtInsert) return ShowInsertedRecord(key);
    const int record = FindRecordByKey(key);
    if (record < 0) return;
    switch (kind) {
        case qtUpdate:
            WriteRecordValues(record, newValues);
            View()->ClearSelection();
            OnAfterScroll(this);
            OnWriteData(record);
            return;
        case qtDelete:
            written_.clear();
            View()->DeleteRecord(record);
            View()->ClearSelection();
            return WriteVisibleRows();
        default:
            WriteRecordValues(record, newValues);
            OnAfterScrollAfterSelect(this);
            FocusFoundRecord(record);
    }
}

void TZelvarGrid2::ShowInsertedRecord(KeyTexts key) {
    const int identity = queries_->Source()->Query().LastRecordId;
    if (ShowLastRecord && identity != -1 && key.size() == 1) key = KeyTexts{QString::number(identity)};
    if (FindRecordByKey(key) < 0 && !ReadNewRecord(key)) Refresh();
    View()->ClearSelection();
    if (ShowLastRecord) {
        focusedKey_ = key;
        FocusFoundRecord(FindRecordByKey(key));
    } else if (AfterPostFocusLastRecord) {
        FocusFoundRecord(View()->RecordAt(View()->RowCount() - 1));
    }
    HandleScroll();
}

// `newValues` take precedence over the values of the form's query. A column that neither contains keeps its value.
void TZelvarGrid2::WriteRecordValues(int record, const QString& newValues) {
    const QHash<QString, QString> written = ReadNewValues(newValues);
    const auto source = queries_->Source()->Use();
    for (int i = 0; i < ColCount(); ++i) {
        const QString name = UpperAscii(View()->Column(i)->FieldName());
        if (name.isEmpty()) continue;
        const TField* const field = source->State() == TDataSetState::Browse ? source->FindField(name) : nullptr;
        if (written.contains(name))
            SetCellValue(record, i, written[name]);
        else if (field && field->FieldKind == TFieldKind::Data)
            SetCellValue(record, i, source->IsNull(field) ? Variant::Null() : field->Value());
    }
}

// The form's query reads a missing number as 0, so an empty cell stays empty.
void TZelvarGrid2::SetCellValue(int record, int column, const Variant& value) {
    if (value.IsNumber() && value.ToDouble() == 0 && View()->Value(record, column).IsNothing()) return;
    View()->SetValue(record, column, value.ToText().isEmpty() ? Variant::Null() : value);
}

// --- Following the form to another record ---

void TZelvarGrid2::FocusFoundRecord(int record) {
    if (leadsForm_ || record < 0) return;
    const QScopedValueRollback follows(followsForm_, true);
    View()->FocusRecord(record);
}

// Focuses the record of the source query: an automation query moves without the grid, and any query may stay on the
// record that it has stored.
void TZelvarGrid2::QueryRetrieved(TFetchOperation, bool) {
    if (active_ && !leadsForm_) FocusFoundRecord(FindRecordByKey(KeyOfSource()));
}

void TZelvarGrid2::QueryActivated() {
    if (sql_->Text() != lastSQL_) SetActive(false);
    SetActive(true);
}

// The navigator moves the form in the order in which the grid shows the records.
void TZelvarGrid2::QueryNavigateData(TFetchOperation operation) {
    const IZelJastrel source = queries_->Source();
    if (leadsForm_ || !source) return;
    const bool canLead = active_ && DataLoadEnable && hasRowsOfLoad_ && View()->RowCount() > 0 &&
                         !KeyColumns().empty() && !source->Query().TableName.isEmpty();
    if (!canLead) return MoveWithoutGrid(source->Query(), operation);
    if (operation == foLast || RowToMoveTo(operation) < 0) WaitForRows();
    const int row = RowToMoveTo(operation);
    if (row < 0) return;
    View()->FocusRecord(View()->RecordAt(row));
    SyncFormQueryToSelection();
}

// The row to move to; -1 at the ends, where the grid stays on its row.
int TZelvarGrid2::RowToMoveTo(TFetchOperation operation) const {
    const int count = View()->RowCount();
    const int selected = View()->FirstSelected();
    const int current = View()->RowOf(selected >= 0 ? selected : View()->FocusedRecord());
    const int step = operation == foNext || operation == foFirst ? 1 : -1;
    const bool isRelative = (operation == foNext || operation == foPrior) && current >= 0;
    int row = isRelative ? current + step : step > 0 ? 0 : count - 1;
    while (row >= 0 && row < count && View()->RecordAt(row) < 0) row += step;  // skips the titles of groups
    return row < count ? row : -1;
}

// --- Moving the form to the selected record ---

std::vector<Variant> TZelvarGrid2::KeyValuesOf(int record) const {
    std::vector<Variant> key;
    for (const TcxGridColumn* column : KeyColumns()) key.push_back(View()->ValueOf(record, *column));
    return key;
}

void TZelvarGrid2::SyncFormQueryToSelection() {
    const int record = View()->FirstSelected();
    if (record < 0) return;
    const std::vector<Variant> key = KeyValuesOf(record);
    if (!key.empty() && !followsForm_) {
        const QScopedValueRollback leads(leadsForm_, true);
        queries_->Source()->Use()->FindKey(key);
    }
    AfterNavigate(this);
}

void TZelvarGrid2::ViewDblClick() {
    TcxGrid::DblClick();  // not that of TStrGrid2, which toggles check boxes
    SyncFormQueryToSelection();
}

void TZelvarGrid2::ViewKeyDown(quint16& key, TShiftState shift) {
    TStrGrid2::ViewKeyDown(key, shift);
    if (key != Key::Space || !shift.HasNoModifiers()) return;
    ViewDblClick();
    key = Key::None;
}

void TZelvarGrid2::SearchEditExit(TObject*) {
    ZelEdit()->SetVisible(false);
    const int index = int(ZelEdit()->Tag);
    const IZelJastrel source = queries_->Source();
    const TFieldDef* const field = index >= 0 && index < ColCount() ? FieldOf(*View()->Column(index)) : nullptr;
    if (!source || !field) return;
    const auto query = source->Use();
    const QString filter = SQLFilter.trimmed().isEmpty() ? queries_->Shown()->Query().GetFilter() : SQLFilter;
    const ColumnSearch search{*query, query->TableName, filter, field->Name, field->DataType};
    const QString text = ZelEdit()->Text();
    const auto findInGrid = [&, wanted = LowerTurkish(text.trimmed())] {
        for (const int record : View()->Rows().Records())
            if (LowerTurkish(View()->DisplayText(record, *View()->Column(index))).contains(wanted))
                return KeyValuesOf(record);
        return RecordKey();
    };
    search.Find(text, findInGrid, [&] { return MayLeaveRecord(*query); });
}
