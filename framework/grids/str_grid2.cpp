/*
 * Builds a grid whose columns come from definitions and whose cells come into being when they are
 * written. A definition and its view column are tied in two ways: the column's TagObject points to
 * the definition, and the definition's OrderIndex holds the column's place, so code that adds or
 * moves columns has to keep both right. InitGrid2 lays the definitions out; SetCells then goes
 * through SetTypedCell and EnsureCell, which make the missing columns and records before the value
 * is stored. On the way to the screen a text passes ResolveText first and the handlers of the form
 * last. Row numbers are record numbers in the order of adding, except in SetFilteredCells, which
 * takes the row as shown.
 */
#include "framework/grids/str_grid2.h"

#include <QEvent>

#include "framework/data/text_marker.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_rules.h"
#include "framework/grids/grid_search_edit.h"
#include "platform/controls/canvas.h"
#include "platform/controls/clipboard.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"

namespace {

const ClassRegistration<TStrGrid2> registration;

constexpr TColor SelectedCellColor = 0xA4A0A0;
constexpr int YesTextId = -1558;
constexpr int NoTextId = -1559;

bool IsOneOf(TFieldType type, std::initializer_list<TFieldType> types) {
    return std::ranges::find(types, type) != types.end();
}
bool IsNumberCell(TFieldType type) { return IsNumberType(type) || IsOneOf(type, {ftBytes, ftVarBytes}); }
bool IsDateCell(TFieldType type) { return IsOneOf(type, {ftDate, ftTime, ftDateTime, ftTimeStamp}); }

std::optional<double> ParseNumber(QString text) {
    // The text is taken by value, so removing the separators leaves the caller's text alone. With
    // "." as thousand separator, "1.234" is parsed as "1234". The result is empty when ParseFloat
    // finds no number.
    return ParseFloat(text.remove(ProcessFormat().thousandSeparator).trimmed());
}

// Null for a column without a definition, such as the margin or a column that EnsureCell made to
// fill a gap, so callers have to test the result.
TStrColumn2* DefinitionOf(const TcxGridColumn& column) { return qobject_cast<TStrColumn2*>(column.TagObject.data()); }

// Makes `name` a valid component name that no other column has. Layouts identify columns by it.
QString UniqueColumnName(const TcxGridTableView& view, QString name) {
    // The limit at "z" also excludes letters outside ASCII, which isLetterOrNumber would accept:
    // "chk3_Ödeme" becomes "chk3__deme". Different names can become equal this way, so the loop
    // below appends underscores until the name is free.
    for (QChar& c : name)
        if (c.unicode() > u'z' || !c.isLetterOrNumber()) c = u'_';
    while (view.FindComponent(name)) name += u'_';
    return name;
}

// Shows a number with the decimals that the user has set for its kind.
void FormatNumberCell(const TcxGridColumn& column, int record, QString& text) {
    const TStrColumn2* const definition = DefinitionOf(column);
    if (column.Editor() != TcxGridColumn::edCalculator || !definition || definition->ZDSType == zdstNone) return;
    const Variant value = column.View().ValueOf(record, column);
    // The stored value is preferred because it has all its decimals. A value that was stored as
    // text is parsed from the shown text, and a text that is no number stays as it is.
    if (const auto number = value.IsNumber() ? value.ToDouble() : ParseNumber(text))
        text = definition->NumberText(*number);
}

void ResolveText(const TcxGridColumn& column, int record, QString& text) {
    try {
        // The marker is resolved before the formatting, because FormatNumberCell may have to parse
        // the resulting text.
        text = ResolveTextMarker(text);
        FormatNumberCell(column, record, text);
    } catch (const Exception&) {
        // A text that can't be resolved is shown unchanged.
    }
}

}  // namespace

TStrGrid2::TStrGrid2(TComponent* owner)
    : TcxGrid(owner), columns_(std::make_unique<TStrColumns2>(this)), searchEdit_(MakeGridSearchEdit(*this)) {
    searchEdit_->OnExit = TNotifyEvent(this, &TStrGrid2::OnDefaultZelEditExit);
    SetViewDefaults(*View());
    // The lambdas call virtual methods, so a derived grid can override FilterChanged and
    // ViewSelectionChanged without replacing the view's events.
    View()->OnFilterChanged = [this](TObject*) { FilterChanged(); };
    View()->OnSelectionChanged = [this](TObject*) { ViewSelectionChanged(); };
    WatchFocus(*this, [this](const TControl* focused) {
        const auto* const definition = static_cast<const TStrColumn2*>(ColumnOfControl(*columns_, focused));
        if (definition) SetLeftCol(definition->OrderIndex);
    });
    BuildPopupItems();
}

TStrGrid2::~TStrGrid2() {
    // This runs before the members are destroyed, so the items go while ownMenu_ still exists.
    for (TMenuItem* item : MenuItems()) delete item;
}

void TStrGrid2::SetViewDefaults(TcxGridTableView& view) {
    // Editing is off for the view as a whole; AddColumn and MakeCheckBox switch it on for button
    // and check box columns.
    view.Editing = false;
    view.HideSelection = true;
    view.SetGroupFooters(true);
    view.SetFilterCaseInsensitive(true);
    view.SetMultiSelect(true);
    view.SetIndicator(indicator_);
    view.SetQuickCustomization(true);
    // Keeps OrderIndex equal to the place in the view after the user has dragged a column.
    // ApplyColumnRule and the scrolling to a focused control depend on it.
    view.OnColumnMoved = [this](TObject*) { RefreshOrderIndexes(); };
    view.OnGetContentStyle = TStyleEvent(this, &TStrGrid2::ViewGetContentStyle);
    view.OnCustomDrawCell = TDrawCellEvent(this, &TStrGrid2::ViewCustomDrawCell);
}

void TStrGrid2::Loaded() {
    TcxGrid::Loaded();
    RefreshColumnsZDSValues();
}

// --- Cells ---

QString TStrGrid2::Cells(int ACol, int ARow) const { return View()->Value(ARow, ACol).ToText(); }
// Writing through here also gives the column the type ftString, unless it is a check box column.
// Callers that need numbers or dates use SetTypedCell with the type of the field.
void TStrGrid2::SetCells(int ACol, int ARow, const QString& Value) { SetTypedCell(ACol, ARow, ftString, Value); }
void TStrGrid2::SetFilteredCells(int ACol, int ARow, const QString& Value) {
    // A shown row without a record is ignored. Unlike SetCells, this creates no rows, because a
    // new record has no known place among the filtered ones.
    if (const int record = View()->RecordAt(ARow); record >= 0) SetCells(ACol, record, Value);
}

// The definition goes only to the column at ACol; columns before it that are missing are made
// without one. In an empty view, ACol = 2 makes columns 0 and 1 plain and column 2 with the
// definition. If the column exists already, the definition is not used.
void TStrGrid2::EnsureCell(int ARow, int ACol, TStrColumn2* Column, int Level) {
    TcxGridTableView& view = ViewOfLevel(Level);
    while (view.ColumnCount() <= ACol) AddColumn(view, view.ColumnCount() == ACol ? Column : nullptr);
    while (view.RecordCount() <= ARow) {
        view.AppendRecord();
        // A new record starts a new line for Rows().Add(), which therefore begins again at the
        // first column.
        LastCol = 0;
    }
}

TFieldType TStrGrid2::ValueTypeOfFieldType(TFieldType type) {
    const auto isCode = [=](std::initializer_list<int> codes) { return std::ranges::count(codes, int(type)) > 0; };
    // Dates are tested first, so date, time and time stamp all become ftDateTime. Types that no
    // list below names end as ftUnknown.
    if (IsDateCell(type)) return ftDateTime;
    if (isCode({ftString, ftBoolean, ftBlob, ftMemo, ftGraphic, 18, 21, ftFixedChar, 30, 31})) return ftString;
    if (isCode({ftSmallint, ftBytes, ftVarBytes})) return ftSmallint;
    if (isCode({ftInteger, ftAutoInc})) return ftInteger;
    if (isCode({ftCurrency, ftBCD})) return ftCurrency;
    return isCode({ftWord, ftFloat, ftWideString, ftLargeint, ftFMTBcd}) ? type : ftUnknown;
}

// A check box column keeps its type, whatever is written into it.
void TStrGrid2::SetTypedCell(int ACol, int ARow, TFieldType FieldType, const QString& Text) {
    EnsureCell(ARow, ACol, nullptr);
    TcxGridColumn& column = *View()->Column(ACol);
    // With a row of -1 a type is set only for dates; other types are set when a value is written.
    // The type is set before the value is stored further down.
    if (column.Editor() != TcxGridColumn::edCheckBox && (ARow >= 0 || IsDateCell(FieldType)))
        column.ValueType = ValueTypeOfFieldType(FieldType);
    if (ARow < 0) return;
    Variant value = Text;
    if (IsNumberCell(FieldType)) {
        column.SetAlignment(taRightJustify);
        // A text that can't be parsed stays in `value` as text, so nothing that was passed in is
        // lost.
        if (const auto number = ParseNumber(Text)) value = *number;
    } else if (const auto date = IsDateCell(FieldType) ? ParseDate(Text) : std::nullopt) {
        value = Variant::Date(*date);
    }
    // When the view doesn't take the value, the original text is at least shown in the cell.
    if (!View()->SetValue(ARow, ACol, value)) View()->SetDisplayText(ARow, ACol, Text);
}

int TStrGrid2::Col() const {
    const TcxGridColumn* const column = View()->FocusedColumn();
    return column ? column->Index() : -1;
}

void TStrGrid2::SelectAndFocusCell(int R, int C) {
    SetFocus();
    View()->FocusRecord(R, C);
}

// --- Making columns ---

void TStrGrid2::AddColumn(TcxGridTableView& view, TStrColumn2* definition) {
    TcxGridColumn& column = *view.CreateColumn();
    // Counted after the creation, so this is the new column's place counted from 1. The first
    // column gets 1, which is why `number <= fixedCols_` below picks out the margin.
    const int number = view.ColumnCount();
    column.TagObject = definition;
    column.OnGetDisplayText = TTextEvent(this, &TStrGrid2::ViewGetDisplayText);
    column.OnGetDataText = TTextEvent(this, &TStrGrid2::ViewGetDataText);
    column.SetWidth(DefaultColWidth);
    QString name = u"Col%1"_s.arg(number + 1);
    if (definition && definition->CustomColType == TStrColumn2::ctCheckBox) {
        name = u"chk%1_"_s.arg(number) + definition->DataField;
        MakeCheckBox(column);
    } else if (definition && definition->CustomColType == TStrColumn2::ctButton) {
        name = u"btn%1_"_s.arg(number) + definition->DataField;
        column.SetEditor(TcxGridColumn::edButton);
        column.ButtonCaption = definition->Title();
        column.Editing = true;
    }
    // The margin gets its name here too, before the early return.
    column.SetName(UniqueColumnName(view, name));
    if (&view == View() && number <= fixedCols_) return MakeMargin(column);
    if (!definition) return;
    column.SetCaption(definition->Title());
    column.SetAlignment(definition->Alignment());
    column.SetWidth(definition->Width());
    column.SetVisible(definition->ColVisible());
    column.VisibleForCustomization = definition->ColVisible();
}

void TStrGrid2::MakeCheckBox(TcxGridColumn& column) {
    // The key fields are collected again for each check box column that is made, from the
    // definitions that exist at that moment.
    column.View().KeyFieldNames = KeyFieldNamesOfColumns();
    column.SetEditor(TcxGridColumn::edCheckBox);
    column.ValueType = ftBoolean;
    column.Editing = true;
    column.CheckedText = GridMenuText(YesTextId, u"Evet"_s);
    column.UncheckedText = GridMenuText(NoTextId, u"Hayır"_s);
    column.OnEditValueChanged = [this](TcxGridColumn* changed, int record) {
        CheckBoxChange(changed, record);
        CheckBoxEditValueChanged(changed, record);
    };
}

void TStrGrid2::MakeMargin(TcxGridColumn& column) {
    // ShowZelEdit and SetFixedColWidth recognize the margin by this mark. Even when hidden it
    // keeps its place 0, so the column numbers don't depend on FixedColEnable.
    column.IsMargin = true;
    column.Sorting = column.Filtering = column.Moving = column.VisibleForCustomization = false;
    column.SetWidth(fixedColWidth_);
    column.SetVisible(FixedColEnable);
}

QString TStrGrid2::KeyFieldNamesOfColumns() const {
    QStringList fields;
    // Definitions without a field, such as plain buttons, are left out: the fields "ID", "" and
    // "NAME" give "ID;NAME".
    for (int i = 0; i < columns_->Count(); ++i)
        if (!columns_->Item(i)->DataField.isEmpty()) fields.append(columns_->Item(i)->DataField);
    return fields.join(u';');
}

// Columns that the user has moved since the last call also move back to their places and keep their settings.
void TStrGrid2::InitGrid2() {
    ClearAllLines();
    int nextColumn = fixedCols_;
    int nextDetail = 0;
    for (int i = 0; i < columns_->Count(); ++i) {
        TStrColumn2& definition = *columns_->Item(i);
        TcxGridTableView& view = ViewOfLevel(definition.Level);
        // Each view is numbered by itself. With one margin column and the levels 0, 1, 0, the
        // definitions get 1 in the main view, 0 in the detail view and 2 in the main view. Without
        // a detail view, ViewOfLevel returns the main view for level 1 and they get 1, 2, 3.
        definition.OrderIndex = &view == View() ? nextColumn++ : nextDetail++;
        EnsureCell(-1, definition.OrderIndex, &definition, definition.Level);
        // Brings back a column that the user has moved, before the column at this place is given
        // the definition's title and visibility. Without it a definition would take over another
        // one's column.
        if (TcxGridColumn* own = definition.ViewColumn()) own->SetIndex(definition.OrderIndex);
        TcxGridColumn& column = *view.Column(definition.OrderIndex);
        column.TagObject = &definition;
        column.SetCaption(definition.Title());
        column.SetVisible(definition.ColVisible());
        column.VisibleForCustomization = definition.ColVisible();
    }
    // This comes last, because the loop above resets places, titles and visibility and would undo
    // the user's layout.
    if (SaveLayoutEnable) LoadLayoutGrid();
}

void TStrGrid2::SetColCount(int count) {
    // A grid that has no columns yet is left alone; its columns come from InitGrid2 or from the
    // first written cell.
    if (!IsGridLoaded() || ColCount() >= count) return;
    AddNewCol(*columns_->Add());
    ApplyBestFitColumns(false);
}

void TStrGrid2::AddNewCol(TStrColumn2& definition) {
    // In an empty view with a margin this gives 1, not 0, so that EnsureCell makes the margin
    // first. With five columns present it gives 5, the end of the view.
    definition.OrderIndex = std::max(ColCount(), fixedCols_);
    EnsureCell(-1, definition.OrderIndex, &definition);
}

// --- Changing columns ---

TStrColumn2* TStrGrid2::Cols(int Index) const {
    TStrColumn2* const definition = columns_->Item(Index);
    // The user or a layout may have changed the caption, so it is copied into the definition.
    // `Index` counts the definitions, not the columns of the view.
    if (const TcxGridColumn* column = definition->ViewColumn()) definition->SetTitle(column->Caption());
    return definition;
}

int TStrGrid2::ColWidths(int index) const {
    return index < ColCount() ? View()->Column(index)->Width() : DefaultColWidth;
}

void TStrGrid2::SetColWidths(int index, int width) {
    if (index >= ColCount()) return;
    TcxGridColumn& column = *View()->Column(index);
    column.SetWidth(width);
    // A width can hide any column, but it shows only those that users may see. A column that
    // ApplyColumnRule has hidden therefore stays hidden when saved widths are applied.
    if (width <= 0 || column.VisibleForCustomization) column.SetVisible(width > 0);
}

void TStrGrid2::SetFixedColWidth(int TextWidth) {
    // Kept for a margin that is made later; MakeMargin reads it.
    fixedColWidth_ = TextWidth;
    if (IsGridLoaded() && View()->Column(0)->IsMargin) View()->Column(0)->SetWidth(TextWidth);
}

void TStrGrid2::SetIndicator(bool shown) {
    indicator_ = shown;
    View()->SetIndicator(shown);
}

// Finds the definition by the column itself, because titles may be equal.
void TStrGrid2::RefreshOrderIndexes() {
    for (const TcxGridTableView* view : {View(), DetailView()})
        for (int i = 0; view && i < view->ColumnCount(); ++i)
            if (TStrColumn2* definition = DefinitionOf(*view->Column(i))) definition->OrderIndex = i;
}

void TStrGrid2::ApplyColumnRule(int column, bool enabled, bool visible) {
    TStrColumn2* const definition = columns_->GetItemByOrderindex(column);
    if (!definition) return;
    // The definition remembers the rule, so InitGrid2 applies it again when it sets up the
    // columns.
    definition->SetColVisible(visible);
    definition->ColEnabled = enabled;
    TcxGridColumn* const shown = definition->ViewColumn();
    if (visible || !shown) return;
    // Group titles, sorting and filters would reveal what the hidden column contains.
    const ViewUpdate update(shown->View());
    shown->SetVisible(false);
    shown->VisibleForCustomization = false;
    shown->SetGroupIndex(-1);
    shown->SetSortOrder(TcxGridColumn::soNone);
    shown->SetFilter({});
}

bool TStrGrid2::CustomColumnsEnabled() const {
    // Once the result is false, MayUsersAddColumns isn't asked again, and only
    // SetCustomColumnsEnabled can set it back to true.
    return customColumnsEnabled_ = customColumnsEnabled_ && MayUsersAddColumns();
}

std::vector<TComponent::ListProperty> TStrGrid2::ListProperties() const {
    std::vector<Variant> widths;
    // A hidden column is listed as -1, which SetColWidths understands as hiding when the list is
    // read back.
    for (const TcxGridColumn* column : View()->Columns()) widths.emplace_back(column->Visible() ? column->Width() : -1);
    return {{u"ColWidths"_s, widths}, {u"RowHeights"_s, std::vector<Variant>(widths.size(), DefaultRowHeight)}};
}

bool TStrGrid2::SetListProperty(QStringView name, const std::vector<Variant>& values) {
    // RowHeights is accepted but ignored, so that stored lists with it can be read. False means
    // that the name is unknown here.
    if (!SameName(name, u"ColWidths")) return SameName(name, u"RowHeights");
    for (int i = 0; const Variant& width : values) SetColWidths(i++, int(width.ToInt()));
    return true;
}

// --- What cells show ---

void TStrGrid2::ViewGetDisplayText(TcxGridColumn* column, int record, QString& text) {
    // The handler comes after the grid's own work, so it sees the finished text and has the last
    // word.
    ResolveText(*column, record, text);
    OnGetDisplayText(column, record, text);
}

void TStrGrid2::ViewGetDataText(TcxGridColumn* column, int record, QString& text) {
    ResolveText(*column, record, text);
    OnGetDataText(column, record, text);
}

void TStrGrid2::ViewGetContentStyle(TObject* view, int record, TcxGridColumn* column, TcxStyle& style) {
    if (const TStrColumn2* definition = DefinitionOf(*column)) {
        // The standard window colours count as "not set", so such a column falls through to the
        // colours of CellStyle below. The order is definition, then CellStyle, then the handler.
        if (definition->Color() != clWindow) style.Color = definition->Color();
        if (definition->Font()->Color() != clWindowText) style.TextColor = definition->Font()->Color();
        if (!definition->Font()->InheritsEverything()) style.Font = definition->Font();
    }
    if (style.Color == clNone) style.Color = cellStyle_.Color;
    if (style.TextColor == clNone) style.TextColor = cellStyle_.TextColor;
    OnGetContentStyle(view, record, column, style);
}

void TStrGrid2::ViewCustomDrawCell(TObject* view, TCanvas& canvas, const QRect& place, int record,
                                   TcxGridColumn* column, bool& done) {
    if (column->View().IsHighlighted(record)) {
        // Set before the handler runs, so that OnCustomDrawCell can still choose other colours for
        // a highlighted row.
        canvas.Brush()->Color = SelectedCellColor;
        canvas.Font()->SetColor(clBlack);
    }
    OnCustomDrawCell(view, canvas, place, record, column, done);
}

// --- Check boxes ---

void TStrGrid2::CheckAllValue(bool Value, int CheckBoxColItemIndex) {
    // The list is copied before the first write, so the loop covers the rows shown at the start
    // even if a new value makes a row fail the filter.
    const std::vector<int> records = View()->Rows().Records();
    const ViewUpdate update(*View());
    for (const int record : records) View()->SetValue(record, CheckBoxColItemIndex, Value);
}

void TStrGrid2::CheckRowValue(bool Value, int CheckBoxColItemIndex, int row) {
    View()->SetValue(row, CheckBoxColItemIndex, Value);
}

std::vector<TStrGrid2::TCheckedValue> TStrGrid2::GetCheckedValueList(int ACheckBoxColIndex, int AValueColIndex,
                                                                     bool WithQuated,
                                                                     const TcxGridTableView* aview) const {
    const TcxGridTableView& view = aview ? *aview : *View();
    std::vector<TCheckedValue> list;
    // Goes through all records, including those the filter hides, unlike CheckAllValue. With the
    // boxes of records 1 and 3 set, the list holds two entries with Record 1 and 3.
    for (int record = 0; record < view.RecordCount(); ++record) {
        if (!TcxGridColumn::IsChecked(view.Value(record, ACheckBoxColIndex))) continue;
        const QString text = view.Value(record, AValueColIndex).ToText();
        list.push_back({WithQuated ? QuotedSQLStr(text) : text, record});
    }
    return list;
}

// --- Keys, mouse and messages ---

void TStrGrid2::ViewKeyPress(QChar& key) {
    const bool copies = key == CopyKey;
    // The message arrives in WndProc, which copies the stored value of the current cell rather
    // than the text shown for it.
    if (copies) Perform(CopyMessage);
    TcxGrid::KeyPress(key);
    if (copies) key = QChar();  // otherwise the table would copy the shown text over the value
}

void TStrGrid2::ViewMouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    // Read before TcxGrid handles the press, so this is the column that was current until now.
    const TcxGridColumn* const column = View()->FocusedColumn();
    if (column && column->Editor() == TcxGridColumn::edText && enabled_) SetFocus();
    TcxGrid::MouseDown(button, shift, x, y);
}

void TStrGrid2::ViewDblClick() {
    TcxGridColumn* const column = View()->FocusedColumn();
    if (const int record = Row(); record >= 0 && column && column->Editor() == TcxGridColumn::edCheckBox)
        View()->SetEditValue(record, *column, !TcxGridColumn::IsChecked(View()->ValueOf(record, *column)));
    TcxGrid::DblClick();
}

bool TStrGrid2::HandleWidgetEvent(QEvent& event) {
    // Called before the base class handles the event, so ContextPopup can prepare the menu first.
    if (event.type() == QEvent::ContextMenu) ContextPopup();
    return TcxGrid::HandleWidgetEvent(event);
}

void TStrGrid2::WndProc(TMessage& message) {
    if (message.Msg == CopyMessage) return Clipboard().SetAsText(Cells(Col(), Row()));
    // Messages that are not column rules go on to the base class.
    if (!HandleColumnRule(message, std::bind_front(&TStrGrid2::ApplyColumnRule, this))) TcxGrid::WndProc(message);
}

// --- Search ---

TNotifyEvent& TStrGrid2::OnZelEditExit() const { return searchEdit_->OnExit; }

bool TStrGrid2::ShowZelEdit(int MouseX) {
    const auto place = View()->ColumnAt(MouseX);
    if (!place.column || place.column->IsMargin) return false;
    // The tag carries the column to OnDefaultZelEditExit, which reads it when the edit is left.
    searchEdit_->Tag = place.column->Index();
    OpenGridSearchEdit(*searchEdit_, place.below);
    return true;
}

// Searches only the records that the filter shows, because others can't become the current one.
void TStrGrid2::OnDefaultZelEditExit(TObject*) {
    const QString text = searchEdit_->Text();
    const int col = int(searchEdit_->Tag);
    // RowCount() stands for "not found", since records end one below it. The rows come in the
    // order shown, so the loop keeps the lowest matching record: if 7 and then 5 match, 5 becomes
    // current. The whole text has to match, including upper and lower case.
    int found = RowCount();
    if (!text.isEmpty())
        for (const int record : View()->Rows().Records())
            if (record < found && Cells(col, record) == text) found = record;
    if (found < RowCount()) View()->FocusRecord(found, col);
    CloseGridSearchEdit(*searchEdit_);
}

#include "moc_str_grid2.cpp"
