/*
 * Lets a table view be used like a string grid, with column options that set editor, value type
 * and number format. Reading goes by the row as shown, while most writing goes by record number,
 * and RecordAt leads from the first to the second. Columns come from a factory set in the
 * constructor, on which the casts in this code rely. The menu and the layout functions share one
 * key under which the user's layout is kept.
 */
#include "framework/grids/zelvar_cx_grid.h"

#include "framework/foundation/number_formats.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/cx_grid_helper.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_services.h"
#include "platform/controls/clipboard.h"
#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TZelvarCxGridBase> base;
const ClassRegistration<TZelvarCxGrid> grid;

// Accepts 0 to count - 1; with a count of 0 each index raises.
void CheckIndex(int index, int count) {
    if (index < 0 || index >= count) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
}

QString AmountFormat(int decimals) {
    const QString half = u"#,###,0"_s + (decimals > 0 ? u'.' + QString(decimals, u'0') : QString());
    return half + u";-"_s + half;
}

}  // namespace

TZelvarCxGridBase::TZelvarCxGridBase(TComponent* owner) : TcxGrid(owner) {
    NativeStyle = false;
    SkinName = u"Zelvar_Gri"_s;
    // CreateColumn and GetColumn cast without a check, so a factory that makes another class would
    // break them.
    View()->NewColumn = [](TcxGridTableView& view) { return new TZelvarCxGridColumn(view); };
    View()->SetMultiSelect(true);
    View()->SetGroupByBox(false);
    View()->SetIndicator(true);
    View()->DeletingConfirmation = false;
}

void TZelvarCxGridBase::Loaded() {
    TcxGrid::Loaded();
    // Runs after the properties are loaded, because LayoutFromRegistry decides whether the menu
    // gets a layout key.
    GenerateDefaultPopup();
}

// --- Columns ---

TZelvarCxGridColumn* TZelvarCxGridBase::CreateColumn() {
    return static_cast<TZelvarCxGridColumn*>(View()->CreateColumn());
}

TZelvarCxGridColumn* TZelvarCxGridBase::GetColumn(int index) const {
    return static_cast<TZelvarCxGridColumn*>(View()->Column(index));
}

TZelvarCxGridColumn* TZelvarCxGridBase::AddColumn(const QString& caption, const TZelvarCxColumnOptions& options,
                                                  int width) {
    TZelvarCxGridColumn* const column = CreateColumn();
    // The column keeps its own copy of the options, so a later change to the caller's has no
    // effect on it.
    column->ZelvarOptions = options;
    column->SetCaption(caption);
    column->SetWidth(width);
    ApplyOptions(*column);
    return column;
}

void TZelvarCxGridBase::ApplyZelvarOptions() {
    for (int i = 0; i < View()->ColumnCount(); ++i) ApplyOptions(*GetColumn(i));
}

void TZelvarCxGridBase::ApplyOptions(TZelvarCxGridColumn& column) {
    using enum TZelvarCxColumnOptions::TZelvar_GridColumType;
    TZelvarCxColumnOptions& options = column.ZelvarOptions;
    column.Editing = options.EnableEditing;
    switch (options.GridColumnType) {
        case CtypeInt:
        case CtypeDouble:
            column.ValueType = options.GridColumnType == CtypeInt ? ftInteger : ftFloat;
            column.SetAlignment(taRightJustify);
            // Without a kind of amount the column is only aligned and typed; it gets no calculator
            // and no number format.
            if (options.ZDSType == zdstNone) break;
            // The user's decimals are written back into the column's options, with the defaults in
            // their place when there are none. Calling ApplyZelvarOptions again picks up changed
            // settings, except where ZDSTypeCustom keeps the column's own.
            if (!options.ZDSTypeCustom) options.ZDSVal = GetControlZDSValues(this).value_or(DefaultDecimals);
            column.SetEditor(TcxGridColumn::edCalculator);
            column.DisplayFormat = AmountFormat(options.ZDSVal[size_t(options.ZDSType)]);
            break;
        case CtypeDate: column.ValueType = ftDateTime; break;
        case CtypeBoolean:
            // Overrides EnableEditing: a check box column can be edited in any case.
            column.Editing = true;
            MakeCheckBoxColumn(column);
            break;
        case CtypeDropDown:
            column.ValueType = ftString;
            column.SetEditor(TcxGridColumn::edComboBox);
            break;
        default: break;
    }
}

// --- Rows ---

void TZelvarCxGridBase::SetRowCount(int count) {
    // Deletes from the end, so the numbers of the records still to visit don't shift: going from
    // 10 records to 7 removes 9, 8 and 7. A negative count works like 0.
    const ViewUpdate update(*View());
    // The form may refuse to delete a row of a bound list.
    for (int record = View()->RecordCount() - 1; record >= std::max(count, 0); --record) View()->DeleteRecord(record);
    if (count > View()->RecordCount())
        View()->AppendRecords(count - View()->RecordCount(), [](std::vector<Variant>&) { return true; });
}

Variant TZelvarCxGridBase::GetCells(int ACol, int ARow) const {
    CheckIndex(ACol, View()->ColumnCount());
    CheckIndex(ARow, GetRowCount());
    // A group's row has no record and yields a negative number, hence the 0.
    const int record = View()->RecordAt(ARow);
    return record < 0 ? Variant(0) : View()->Value(record, ACol);
}

void TZelvarCxGridBase::SetCells(int ACol, int ARow, const Variant& value) {
    CheckIndex(ACol, View()->ColumnCount());
    // ARow is a record number with practically no upper limit. Writing to record 12 of a list with
    // 10 first extends it to 13.
    CheckIndex(ARow, INT_MAX);
    if (ARow >= View()->RecordCount()) SetRowCount(ARow + 1);
    if (!View()->SetValue(ARow, ACol, value))
        throw EConvertError(u"\"%1\" sütununa \"%2\" yazılamaz"_s.arg(GetColumn(ACol)->Caption(), value.ToText()));
}

void TZelvarCxGridBase::SelectRow(int ARowIndex) {
    if (ARowIndex < 0 || ARowIndex >= View()->RecordCount()) return;
    // ARowIndex is a record number, and one out of range is ignored. The selection is noted before
    // the filter and the focus change and is set again afterwards, so the row joins the records
    // selected earlier.
    const std::vector<int> selected = View()->SelectedRecords();
    View()->ClearFilter();
    View()->FocusRecord(ARowIndex);
    for (const int record : selected) View()->SelectRecord(record, true);
}

void TZelvarCxGridBase::DeSelectRow(int ARowIndex) { View()->SelectRecord(ARowIndex, false); }

void TZelvarCxGridBase::SetCellValue(int ACol, int ARow, const Variant& value) {
    CheckIndex(ARow, GetRowCount());
    // Translates the shown row into the record number that SetCells expects. A group's row is
    // passed over without an error.
    if (const int record = View()->RecordAt(ARow); record >= 0) SetCells(ACol, record, value);
}

void TZelvarCxGridBase::CheckAll(int Acolumn, bool AValue) {
    // The list is taken before any value changes, so a filter on this very column can't drop rows
    // halfway through.
    const std::vector<int> shown = View()->Rows().Records();
    const ViewUpdate update(*View());
    for (const int record : shown) View()->SetValue(record, Acolumn, AValue);
}

void TZelvarCxGridBase::CopyFocusedCellToClipboard() const {
    const int record = View()->FocusedRecord();
    const TcxGridColumn* const column = View()->FocusedColumn();
    if (record >= 0 && column) Clipboard().SetAsText(View()->ValueOf(record, *column).ToText());
}

void TZelvarCxGridBase::KeyDown(quint16& key, TShiftState shift) {
    TcxGrid::KeyDown(key, shift);
    // The inherited handler comes first and may use up the key. Alt is excluded because AltGr can
    // arrive as Ctrl+Alt.
    if (key != 'C' || !shift.ctrl || shift.alt) return;
    CopyFocusedCellToClipboard();
    key = Key::None;
}

// --- Menu ---

QString TZelvarCxGridBase::CreateExcelFile() const { return CreateGridWorkbook(*View()); }
void TZelvarCxGridBase::SendToExcel() { TCustomCxGridHelper(*this).SendToExcel(); }

// Built from the class name, the grid's name and a key for its layout. Renaming the grid or its
// class therefore leaves layouts saved earlier out of reach.
QString TZelvarCxGridBase::GetRegKey() const { return ClassName() + u'_' + Name() + u'_' + GridLayoutKey(*this); }

void TZelvarCxGridBase::GenerateDefaultPopup() {
    GridPopup popup{.filterRow = true};
    // The key is worked out when the menu asks for it, but whether there is one is settled here;
    // changing LayoutFromRegistry later doesn't alter a menu already made.
    if (LayoutFromRegistry) popup.layoutKey = [this] { return GetRegKey(); };
    GenerateGridPopup(*this, popup);
}

void TZelvarCxGridBase::DisableLayoutOptionsOnPopupMenu() {
    // Finds the item by name among the grid's components, so it has an effect only once the menu
    // exists.
    if (auto* const item = qobject_cast<TMenuItem*>(FindComponent(u"mnInternalSetLayout"))) item->SetVisible(false);
}

void TZelvarCxGridBase::SaveLayoutGrid() {
    if (LayoutFromRegistry) SaveGridLayout(*View(), GetRegKey());
}

void TZelvarCxGridBase::LoadLayoutGrid() {
    // Unlike saving and deleting, loading is also skipped while the thread has no session.
    if (LayoutFromRegistry && ThreadSession) LoadGridLayout(*View(), GetRegKey());
}

void TZelvarCxGridBase::DeleteLayoutGrid() {
    if (LayoutFromRegistry) DeleteGridLayout(GetRegKey());
}

// --- Bound rows ---

void TZelvarCxGrid::DblClick() {
    // The controls get the row's values before the inherited double click is handled.
    if (bound_) bound_->SelectionToControls();
    TZelvarCxGridBase::DblClick();
}

// Loads the layout only once, so the user's later changes stay when other rows are bound.
void TZelvarCxGrid::LoadLayoutOnce() {
    // The flag is set before loading, so a load that fails is not tried again.
    if (!std::exchange(layoutLoaded_, true)) LoadLayoutGrid();
}

#include "moc_zelvar_cx_grid.cpp"
