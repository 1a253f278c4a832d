#include <QScopedValueRollback>

#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/runtime/string_list.h"

// The form's query says what became of a record by the values of its key, a line for each.
void TZelvarGrid2::QueryDataChanged(const QString& values, const QString&, int kind) {
    if (!DataLoadEnable || !active_ || leadsForm_ || !source_ || values.trimmed().isEmpty()) return;
    if (!IntegratedWithQuery && !source_->Found()) return;
    const int record = kind == qtInsert ? -1 : FindRecordByKey(values);
    switch (kind) {
        case qtInsert:
            Refresh();
            if (ShowLastRecord)
                FocusFoundRecord(
                    FindRecordByKey(source_->LastRecordId != -1 ? QString::number(source_->LastRecordId) : values));
            return;
        case qtUpdate:
            if (record < 0) return;
            WriteRecordValues(record);
            OnAfterScroll(this);
            OnWriteData(record);
            return;
        case qtDelete:
            if (record < 0) return;
            View()->DeleteRecord(record);
            written_.clear();
            View()->ClearSelection();
            return;
        default:
            if (record < 0) return;
            WriteRecordValues(record);
            OnAfterScrollAfterSelect(this);
            FocusFoundRecord(record);
    }
}

int TZelvarGrid2::FindRecordByKey(const QString& values) const {
    const QStringList lines = values.split(u"\r\n"_s);
    std::vector<const TcxGridColumn*> columns;
    for (const QString& key : source_ ? KeyFieldsOf(*source_) : QStringList()) {
        const int column = View()->IndexOfField(key);
        if (column < 0) return -1;
        columns.push_back(View()->Column(column));
    }
    if (columns.empty() || lines.size() < qsizetype(columns.size())) return -1;
    for (int record = 0; record < RowCount(); ++record) {
        bool isEqual = true;
        for (size_t i = 0; i < columns.size() && isEqual; ++i)
            isEqual = CompareAsDatabase(View()->ValueOf(record, *columns[i]).ToText(), lines[qsizetype(i)]) == 0;
        if (isEqual) return record;
    }
    return -1;
}

// The record's columns take what the form's query has now; those that it lacks stay.
void TZelvarGrid2::WriteRecordValues(int record) {
    for (int i = 0; i < View()->ColumnCount(); ++i) {
        const TcxGridColumn& column = *View()->Column(i);
        const TField* const field = column.FieldName().isEmpty() ? nullptr : source_->FindField(column.FieldName());
        if (!field) continue;
        const bool isEmpty = source_->IsNull(field);
        View()->SetValue(record, i, isEmpty ? Variant::Null() : field->Value());
    }
}

void TZelvarGrid2::FocusFoundRecord(int record) {
    if (leadsForm_ || record < 0) return;
    const QScopedValueRollback follows(followsForm_, true);
    View()->FocusRecord(record);
}

// A form that stays on the record that it stored hears of nothing else.
void TZelvarGrid2::QueryRetrieved(TFetchOperation, bool) {
    if (!active_ || leadsForm_ || source_->State() != TDataSetState::Browse) return;
    if (const int record = FindRecordByKey(KeyTextOf(*source_)); record >= 0) WriteRecordValues(record);
}

void TZelvarGrid2::QueryActivated() {
    if (active_ && sql_->Text() != lastSQL_) {
        SetActive(false);
        bound_ = false;
    }
    SetActive(true);
    lastSQL_ = sql_->Text();
}

// The navigator moves in the order that the user sees.
void TZelvarGrid2::QueryNavigateData(TFetchOperation operation) {
    const int count = View()->RowCount();
    if (leadsForm_) return;
    if (count == 0) {
        // Nothing is shown, or not yet: the query moves by itself.
        const QScopedValueRollback fromGrid(source_->FromGrid, false);
        if (operation == foFirst) source_->First();
        if (operation == foNext) source_->Next();
        if (operation == foPrior) source_->Prior();
        if (operation == foLast) source_->Last();
        return;
    }
    const int current = View()->RowOf(View()->FirstSelected());
    const int step = operation == foNext || operation == foFirst ? 1 : -1;
    int row = operation == foFirst || current < 0 ? (step > 0 ? 0 : count - 1)
              : operation == foLast               ? count - 1
                                                  : current + step;
    while (row >= 0 && row < count && View()->RecordAt(row) < 0) row += step;  // over the titles of groups
    if (row < 0 || row >= count) return;
    View()->FocusRecord(View()->RecordAt(row));
    SyncFormQueryToSelection();
}

void TZelvarGrid2::SyncFormQueryToSelection() {
    const int record = View()->FirstSelected();
    if (record < 0) return;
    if (source_ && !followsForm_) {
        const QScopedValueRollback leads(leadsForm_, true);
        std::vector<Variant> key;
        for (const QString& field : KeyFieldsOf(*source_))
            key.push_back(View()->Value(record, View()->IndexOfField(field)));
        if (!key.empty()) source_->FindKey(key);
    }
    AfterNavigate(this);
}

void TZelvarGrid2::DblClick() {
    TcxGrid::DblClick();  // check boxes keep their value here
    SyncFormQueryToSelection();
}

void TZelvarGrid2::KeyDown(quint16& key, TShiftState shift) {
    TStrGrid2::KeyDown(key, shift);
    if (key != Key::Space || !shift.NoKeys()) return;
    DblClick();
    key = Key::None;
}

void TZelvarGrid2::SearchEditExit(TObject*) {
    ZelEdit()->SetVisible(false);
    const int index = int(ZelEdit()->Tag);
    if (!source_ || index < 0 || index >= ColCount()) return;
    const TcxGridColumn& column = *View()->Column(index);
    for (const TFieldDef& field : View()->Fields()) {
        if (!SameName(field.Name, column.FieldName())) continue;
        const TitleSearch search{*source_, source_->TableName, SQLFilter.isEmpty() ? source_->GetFilter() : SQLFilter,
                                 column.FieldName(), field.DataType};
        search.Find(ZelEdit()->Text());
    }
}
