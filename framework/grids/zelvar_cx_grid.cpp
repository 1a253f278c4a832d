#include "framework/grids/zelvar_cx_grid.h"

#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TZelvarCxGridBase> base;
const ClassRegistration<TZelvarCxGrid> grid;

void CheckIndex(int index, int count) {
    if (index < 0 || index >= count) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
}

}  // namespace

TZelvarCxGridBase::TZelvarCxGridBase(TComponent* owner) : TcxGrid(owner) {
    NativeStyle = false;
    SkinName = u"Zelvar_Gri"_s;
    View()->NewColumn = [](TcxGridTableView& view) { return new TZelvarCxGridColumn(view); };
    View()->SetMultiSelect(true);
    View()->SetGroupByBox(false);
    View()->SetIndicator(true);
}

TZelvarCxGridColumn* TZelvarCxGridBase::CreateColumn() {
    return static_cast<TZelvarCxGridColumn*>(View()->CreateColumn());
}

TZelvarCxGridColumn* TZelvarCxGridBase::GetColumn(int index) const {
    return static_cast<TZelvarCxGridColumn*>(View()->Column(index));
}

void TZelvarCxGridBase::SetRowCount(int count) {
    const ViewUpdate update(*View());
    while (View()->RecordCount() > std::max(count, 0)) View()->DeleteRecord(View()->RecordCount() - 1);
    if (count > View()->RecordCount())
        View()->AppendRecords(count - View()->RecordCount(), [](std::vector<Variant>&) { return true; });
}

Variant TZelvarCxGridBase::GetCells(int ACol, int ARow) const {
    CheckIndex(ACol, View()->ColumnCount());
    CheckIndex(ARow, GetRowCount());
    const int record = View()->RecordAt(ARow);
    return record < 0 ? Variant(0) : View()->Value(record, ACol);
}

void TZelvarCxGridBase::SetCells(int ACol, int ARow, const Variant& value) {
    CheckIndex(ACol, View()->ColumnCount());
    CheckIndex(ARow, INT_MAX);
    if (ARow >= View()->RecordCount()) SetRowCount(ARow + 1);
    if (!View()->SetValue(ARow, ACol, value))
        throw EConvertError(u"\"%1\" sütununa \"%2\" yazılamaz"_s.arg(GetColumn(ACol)->Caption(), value.ToText()));
}

void TZelvarCxGridBase::SelectRow(int ARowIndex) {
    if (ARowIndex < 0 || ARowIndex >= View()->RecordCount()) return;
    const std::vector<int> selected = View()->SelectedRecords();
    View()->ClearFilter();
    View()->FocusRecord(ARowIndex);
    for (const int record : selected) View()->SelectRecord(record, true);
}

void TZelvarCxGridBase::DeSelectRow(int ARowIndex) { View()->SelectRecord(ARowIndex, false); }

#include "moc_zelvar_cx_grid.cpp"
