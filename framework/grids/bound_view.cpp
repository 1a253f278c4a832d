/*
 * Adapts a vector of objects to the data source interface of the grid. Bind stores four closures
 * over the bound vector, and Show hands the view to the grid, which then reads, writes and deletes
 * cells and records through the overrides here. These find the row by its index and leave the cell
 * to GetItemValue and SetItemValue of the subclass: one works on properties of the row object, the
 * other on a hash of copied query fields. The closures refer to the vector itself, so it must
 * outlive the binding.
 */
#include "framework/grids/bound_view.h"

#include "framework/grids/zelvar_cx_grid.h"
#include "platform/components/type_info.h"
#include "platform/controls/edit.h"
#include "platform/data/dataset.h"
#include "platform/services/json.h"

namespace {

using Options = TZelvarCxColumnOptions;

// The cast is unchecked, so each column of a grid shown through these views must be a
// TZelvarCxGridColumn.
const TZelvarCxGridColumn& AsZelvarColumn(const TcxGridColumn& column) {
    return static_cast<const TZelvarCxGridColumn&>(column);
}

// A column without a field keeps its value under its own name, so it too can hold edits in a row.
QString KeyOf(const TZelvarCxGridColumn& column) {
    const QString& field = column.ZelvarOptions.DataFieldName;
    return field.isEmpty() ? column.Name() : field;
}

// Stands in for a value that a row lacks: an integer column then reads 0, while a type without a
// case stays empty.
Variant DefaultOf(const Options& options) {
    switch (options.GridColumnType) {
        case Options::CtypeString: return QString();
        case Options::CtypeInt: return 0;
        case Options::CtypeDouble: return 0.0;
        case Options::CtypeBoolean: return false;
        default: return {};
    }
}

// Blobs are copied as text. A date whose number is below 0 becomes EmptyDate, but a plain number
// such as -5 is kept.
Variant CopyOf(const TField& field) {
    if (field.IsBlob()) return field.AsString();
    const Variant value = field.Value();
    return value.VarType() == Variant::Type::Date && value.Number() < 0 ? Variant::Date(EmptyDate) : value;
}

}  // namespace

void TZelvarDataBoundedView::Show() {
    grid_.View()->SetCustomDataSource(this);
    grid_.LoadLayoutOnce();
}

int TZelvarDataBoundedView::SelectedIndex() const { return grid_.View()->FirstSelected(); }

TObject* TZelvarDataBoundedView::GetItem(int AnIndex) const {
    // The -1 that SelectedIndex gives without a selection ends here as null, so SelectedItem needs
    // no check of its own.
    return AnIndex >= 0 && AnIndex < GetRecordCount() ? rows_.at(AnIndex) : nullptr;
}

void TZelvarDataBoundedView::ApplyChanges() { grid_.View()->DataChanged(); }

void TZelvarDataBoundedView::InsertRow(TObject* AnObject) {
    // Needs a bound list. An object of another class makes the dynamic_cast in Bind throw before
    // the list changes.
    rows_.add(AnObject);
    ApplyChanges();
}

// Goes through the grid's view instead of erasing here. The list itself is changed in
// DeleteRecord, where OnDataDelete can refuse.
void TZelvarDataBoundedView::DeleteRow(int AnIndex) { grid_.View()->DeleteRecord(AnIndex); }

void TZelvarDataBoundedView::SelectionToControls() {
    const TObject* const row = SelectedItem();
    // Without a selected row the controls keep what they show.
    if (!row) return;
    for (const TcxGridColumn* const any : grid_.View()->Columns()) {
        const TZelvarCxGridColumn& column = AsZelvarColumn(*any);
        TWinControl* const control = column.ZelvarOptions.Control;
        if (!control) continue;
        const Variant value = ValueForControl(*row, column);
        // A handler on the column replaces the default transfer. Without one, only descendants of
        // TCustomEdit are filled, and other controls stay as they are.
        if (column.OnSetControlValues)
            column.OnSetControlValues(this, control, value);
        else if (auto* const edit = qobject_cast<TCustomEdit*>(control))
            edit->SetText(value.ToText());
    }
}

Variant TZelvarDataBoundedView::GetValue(int record, const TcxGridColumn& column) const {
    const TObject* const row = GetItem(record);
    return row ? GetItemValue(*row, AsZelvarColumn(column)) : Variant();
}

void TZelvarDataBoundedView::SetValue(int record, const TcxGridColumn& column, const Variant& value) {
    if (TObject* const row = GetItem(record)) SetItemValue(*row, AsZelvarColumn(column), value);
}

void TZelvarDataBoundedView::DeleteRecord(int record) {
    TObject* const row = GetItem(record);
    bool mayDelete = row != nullptr;
    // The handlers run while the row is still in the list, and the row goes unless one of them
    // sets mayDelete to false. They must not shift the list, because the index is used again
    // afterwards. A list of owning pointers destroys the object on removal.
    if (row) OnDataDelete(row, mayDelete);
    if (mayDelete) rows_.remove(record);
}

// --- Rows that are objects ---

Variant TZelvarCxGridListView::GetItemValue(const TObject& row, const TZelvarCxGridColumn& column) const {
    const Options& options = column.ZelvarOptions;
    // The property is looked up in the class of this very row, so one list may mix classes. A row
    // whose class lacks the property shows an empty cell.
    const PropertyInfo* const property = TypeInfo::Of(&row).Find(options.DataPropName);
    if (!property) return {};
    if (property->Kind() != PropertyKind::Class) return property->Value(&row);
    const auto* const lines = qobject_cast<TStrings*>(property->Object(&row));
    if (!lines) return {};
    // A negative index shows the whole string list as comma text, others pick one line. With two
    // lines, index 1 shows the second and index 2 an empty cell.
    const int index = options.DataPropListIndex;
    if (index < 0) return lines->CommaText();
    return index < lines->Count() ? Variant((*lines)[index]) : Variant();
}

void TZelvarCxGridListView::SetItemValue(TObject& row, const TZelvarCxGridColumn& column, const Variant& value) {
    const PropertyInfo* const property = TypeInfo::Of(&row).Find(column.ZelvarOptions.DataPropName);
    // Edits of unknown, read-only and object properties are dropped silently.
    if (!property || !property->CanWrite() || property->Kind() == PropertyKind::Class) return;
    property->SetValue(&row, value.IsNull() ? Variant() : value);  // null stands for an emptied cell
}

// --- Rows that are copied from a query ---

Variant TQueryData::GetValueDef(const QString& AKeyname, const Variant& ADefaultValue) const {
    // A name that is not in the hash yields an empty Variant, so a missing field and a stored
    // empty value both give the default.
    const Variant value = FValues.value(AKeyname);
    return value.IsNothing() ? ADefaultValue : value;
}

QString TQueryData::ToJson() const {
    QStringList names = FValues.keys();
    // QHash has no fixed order; sorting gives equal rows the same JSON. Values are written as
    // text, so the number 5 becomes "5".
    names.sort();
    Json object = Json::object();
    for (const QString& name : names) object[name.toStdString()] = FValues[name].ToText();
    return JsonText(object);
}

void TZelvarCxGridXQueryView::BindToQuery(TDataSet& AQuery) {
    // The rows are collected aside, so an error while reading leaves the previous copies and their
    // binding in place.
    std::vector<std::unique_ptr<TQueryData>> copies;
    for (AQuery.First(); !AQuery.Eof(); AQuery.Next()) {
        TQueryData& row = *copies.emplace_back(std::make_unique<TQueryData>());
        for (int i = 0; i < AQuery.FieldCount(); ++i)
            row.SetValue(AQuery.Field(i)->FieldName, CopyOf(*AQuery.Field(i)));
    }
    // This destroys the rows of the previous query, so pointers got from GetItem before are no
    // longer valid. The member must be filled before Bind, which refers to it and shows it at
    // once.
    copies_ = std::move(copies);
    Bind(copies_);
    OnAfterBind(this);
}

Variant TZelvarCxGridXQueryView::GetItemValue(const TObject& row, const TZelvarCxGridColumn& column) const {
    const Options& options = column.ZelvarOptions;
    const Variant value = static_cast<const TQueryData&>(row).GetValueDef(KeyOf(column), DefaultOf(options));
    // The stored text is upper-cased before the comparison, so BoolToStr[1] must itself be in
    // upper case. If it is "Y", a stored "y" reads as true and "N" as false.
    if (options.GridColumnType == Options::CtypeBoolean) return UpperAscii(value.ToText()) == options.BoolToStr[1];
    return value;
}

void TZelvarCxGridXQueryView::SetItemValue(TObject& row, const TZelvarCxGridColumn& column, const Variant& value) {
    const Options& options = column.ZelvarOptions;
    Variant stored = value.IsNothing() && options.DataFieldName.isEmpty() ? DefaultOf(options) : value;
    // Turns the check state into the column's own text, index 0 for unchecked and 1 for checked,
    // the form that GetItemValue compares.
    if (options.GridColumnType == Options::CtypeBoolean) stored = options.BoolToStr[TcxGridColumn::IsChecked(stored)];
    static_cast<TQueryData&>(row).SetValue(KeyOf(column), stored);
}

// Hands over the stored value, not the one the cell shows: a boolean column gives its stored text,
// and a missing number gives empty text instead of 0.
Variant TZelvarCxGridXQueryView::ValueForControl(const TObject& row, const TZelvarCxGridColumn& column) const {
    return static_cast<const TQueryData&>(row).GetValueDef(column.ZelvarOptions.DataFieldName, QString());
}

#include "moc_bound_view.cpp"
