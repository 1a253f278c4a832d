#include "framework/grids/str_grid2.h"

#include <QEvent>

#include "framework/data/text_marker.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_search_edit.h"
#include "platform/controls/clipboard.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"

namespace {

const ClassRegistration<TStrGrid2> registration;

constexpr int NarrowColumn = 2;

bool IsOneOf(TFieldType type, std::initializer_list<TFieldType> types) {
    return std::ranges::find(types, type) != types.end();
}
bool IsNumberCell(TFieldType type) {
    return IsOneOf(type, {ftSmallint, ftInteger, ftFloat, ftLargeint, ftAutoInc, ftWord, ftCurrency, ftBCD, ftFMTBcd});
}
bool IsDateCell(TFieldType type) { return IsOneOf(type, {ftDate, ftTime, ftDateTime, ftTimeStamp}); }

}  // namespace

TStrGrid2::TStrGrid2(TComponent* owner)
    : TcxGrid(owner), columns_(std::make_unique<TStrColumns2>(this)), searchEdit_(MakeGridSearchEdit(*this)) {
    searchEdit_->OnExit = TNotifyEvent(this, &TStrGrid2::OnDefaultZelEditExit);
    TcxGridTableView& view = *View();
    view.SetMultiSelect(true);
    view.SetIndicator(true);
    view.OnFilterChanged = [this](TObject*) { FilterChanged(); };
    view.OnSelectionChanged = [this](TObject*) { OnSelectionChanged(this); };
    view.OnColumnMoved = [this](TObject*) { RefreshOrderIndexes(); };
    BuildPopupItems();
}

TStrGrid2::~TStrGrid2() {
    for (TMenuItem* item :
         {sendItem_.data(), groupingItem_.data(), layoutItem_.data(), fitItem_.data(), filterRowItem_.data()})
        delete item;
}

void TStrGrid2::Loaded() {
    TcxGrid::Loaded();
    RefreshColumnsZDSValues();
}

// --- Cells ---

QString TStrGrid2::Cells(int ACol, int ARow) const { return View()->Value(ARow, ACol).ToText(); }
void TStrGrid2::SetCells(int ACol, int ARow, const QString& Value) { SetTypedCell(ACol, ARow, ftString, Value); }
void TStrGrid2::SetFilteredCells(int ACol, int ARow, const QString& Value) {
    if (const int record = View()->RecordAt(ARow); record >= 0) SetCells(ACol, record, Value);
}

void TStrGrid2::EnsureCell(int ARow, int ACol, TStrColumn2* Column) {
    while (RowCount() <= ARow) View()->AppendRecord();
    while (ColCount() <= ACol) AddColumn(ColCount() == ACol ? Column : nullptr);
}

TcxGridColumn* TStrGrid2::AddColumn(TStrColumn2* definition) {
    TcxGridColumn& column = *View()->CreateColumn();
    const int number = ColCount();
    column.TagObject = definition;
    column.OnGetDisplayText = [this](TcxGridColumn* sender, int record, QString& text) {
        try {
            text = ResolveTextMarker(text);
        } catch (const Exception&) {
            // It is shown as it is.
        }
        OnGetDisplayText(sender, record, text);
    };
    column.OnGetDataText = [this](TcxGridColumn* sender, int record, QString& text) {
        sender->OnGetDisplayText(sender, record, text);
        OnGetDataText(sender, record, text);
    };
    column.SetWidth(DefaultColWidth);
    QString name = u"Col%1"_s.arg(number + 1);
    if (definition && definition->CustomColType != TStrColumn2::ctText) {
        const bool isCheckBox = definition->CustomColType == TStrColumn2::ctCheckBox;
        name = u"%1%2_%3"_s.arg(isCheckBox ? u"chk"_s : u"btn"_s).arg(number).arg(definition->DataField);
        column.SetEditor(isCheckBox ? TcxGridColumn::edCheckBox : TcxGridColumn::edButton);
        column.ValueType = isCheckBox ? ftBoolean : ftUnknown;
        column.Editing = true;
    }
    column.SetName(name.replace(u'.', u'_'));
    if (number <= fixedCols_) {
        column.SetWidth(NarrowColumn);
        column.Sorting = column.Filtering = column.Moving = false;
        column.SetVisible(FixedColEnable);
    } else if (definition) {
        column.SetCaption(definition->Title());
        column.SetAlignment(definition->Alignment());
        column.SetWidth(definition->Width());
        column.SetVisible(definition->ColVisible());
    }
    return &column;
}

TFieldType TStrGrid2::ValueTypeOfFieldType(TFieldType type) {
    if (IsDateCell(type)) return ftDateTime;
    switch (type) {
        case ftString:
        case ftBoolean:
        case ftBlob:
        case ftMemo:
        case ftGraphic:
        case ftFixedChar: return ftString;
        case ftSmallint:
        case ftInteger:
        case ftWord:
        case ftFloat:
        case ftCurrency:
        case ftBCD:
        case ftAutoInc:
        case ftWideString:
        case ftLargeint:
        case ftFMTBcd: return type == ftBCD ? ftCurrency : type == ftAutoInc ? ftInteger : type;
        default: return ftUnknown;
    }
}

void TStrGrid2::SetTypedCell(int ACol, int ARow, TFieldType FieldType, const QString& Text) {
    EnsureCell(ARow, ACol, nullptr);
    TcxGridColumn& column = *View()->Column(ACol);
    Variant value = Text;
    if (IsNumberCell(FieldType)) {
        column.SetAlignment(TControl::taRightJustify);
        const auto number = ParseFloat(QString(Text).remove(ProcessFormat().thousandSeparator).trimmed());
        if (number) value = *number;
    } else if (IsDateCell(FieldType)) {
        if (const auto date = ParseDate(Text)) value = Variant::Date(*date);
    }
    column.ValueType = ValueTypeOfFieldType(FieldType);
    if (ARow < 0 || View()->SetValue(ARow, ACol, value)) return;
    // What is no such value is shown as it was written.
    column.ValueType = ftUnknown;
    View()->SetValue(ARow, ACol, Text);
}

void TStrGrid2::InitGrid2() {
    ClearAllLines();
    for (int i = 0; i < columns_->Count(); ++i) {
        TStrColumn2& definition = *columns_->Item(i);
        definition.OrderIndex = i + fixedCols_;
        EnsureCell(-1, definition.OrderIndex, &definition);
        TcxGridColumn& column = *View()->Column(definition.OrderIndex);
        column.TagObject = &definition;
        column.SetCaption(definition.Title());
        column.SetVisible(definition.ColVisible());
    }
    if (SaveLayoutEnable) LoadLayoutGrid();
}

void TStrGrid2::SetColCount(int count) {
    if (!IsGridLoaded() || ColCount() >= count) return;
    TStrColumn2& definition = *columns_->Add();
    definition.OrderIndex = ColCount();
    AddColumn(&definition);
    ApplyBestFitColumns(false);
}

void TStrGrid2::AddNewCol(TStrColumn2& definition) {
    definition.OrderIndex = std::max(ColCount(), fixedCols_);
    EnsureCell(-1, definition.OrderIndex, &definition);
}

int TStrGrid2::Col() const {
    const TcxGridColumn* const column = View()->FocusedColumn();
    return column ? column->Index() : -1;
}

void TStrGrid2::SelectAndFocusCell(int R, int C) {
    SetFocus();
    View()->FocusRecord(R, C);
}

// --- Columns ---

void TStrGrid2::SetColWidths(int index, int width) {
    if (index >= ColCount()) return;
    View()->Column(index)->SetVisible(width > 0);
    if (width > 0) View()->Column(index)->SetWidth(width);
}

void TStrGrid2::SetIndicator(bool shown) {
    indicator_ = shown;
    View()->SetIndicator(shown);
}

void TStrGrid2::RefreshOrderIndexes() {
    for (int i = 0; i < View()->ColumnCount(); ++i)
        if (auto* definition = qobject_cast<TStrColumn2*>(View()->Column(i)->TagObject.data()))
            definition->OrderIndex = i;
}

void TStrGrid2::ApplyColumnRule(int column, bool enabled, bool visible) {
    TStrColumn2* const definition = columns_->GetItemByOrderindex(column);
    if (!definition) return;
    definition->SetColVisible(visible);
    definition->ColEnabled = enabled;
    if (column < ColCount()) View()->Column(column)->SetVisible(visible);
}

bool TStrGrid2::CustomColumnsEnabled() const {
    constexpr int payroll = 2;
    if (HeldNow().ctrl || (ThreadSession && ThreadSession->ZelvarPrgId() == payroll)) customColumnsEnabled_ = false;
    return customColumnsEnabled_;
}

// --- Check boxes ---

void TStrGrid2::CheckAllValue(bool Value, int CheckBoxColItemIndex) {
    View()->BeginUpdate();
    for (int row = 0; row < View()->RowCount(); ++row)
        View()->SetValue(View()->RecordAt(row), CheckBoxColItemIndex, Value);
    View()->EndUpdate();
}

void TStrGrid2::CheckRowValue(bool Value, int CheckBoxColItemIndex, int row) {
    View()->SetValue(row, CheckBoxColItemIndex, Value);
}

std::vector<TStrGrid2::TCheckedValue> TStrGrid2::GetCheckedValueList(int ACheckBoxColIndex, int AValueColIndex,
                                                                     bool WithQuated) const {
    std::vector<TCheckedValue> list;
    for (int record = 0; record < RowCount(); ++record) {
        if (!(View()->Value(record, ACheckBoxColIndex) == Variant(true))) continue;
        const QString text = Cells(AValueColIndex, record);
        list.push_back({WithQuated ? QuotedSQLStr(text) : text, record});
    }
    return list;
}

// --- Keys and mouse ---

void TStrGrid2::KeyPress(QChar& key) {
    constexpr QChar copy(3);
    if (key == copy) {
        Clipboard().SetAsText(Cells(Col(), Row()));
        key = QChar();
        return;
    }
    TcxGrid::KeyPress(key);
}

void TStrGrid2::DblClick() {
    const TcxGridColumn* const column = View()->FocusedColumn();
    if (column && column->Editor() == TcxGridColumn::edCheckBox && Row() >= 0)
        View()->SetValue(Row(), column->Index(), !(View()->Value(Row(), column->Index()) == Variant(true)));
    TcxGrid::DblClick();
}

bool TStrGrid2::WidgetEvent(QEvent& event) {
    if (event.type() == QEvent::ContextMenu) ContextPopup();
    return TcxGrid::WidgetEvent(event);
}

// --- Search ---

TNotifyEvent& TStrGrid2::OnZelEditExit() const { return searchEdit_->OnExit; }

bool TStrGrid2::ShowZelEdit(int MouseX) {
    const auto place = View()->ColumnAt(MouseX);
    if (!place.column) return false;
    searchEdit_->Tag = place.column->Index();
    OpenGridSearchEdit(*searchEdit_, place.below);
    return true;
}

void TStrGrid2::OnDefaultZelEditExit(TObject*) {
    const QString text = searchEdit_->Text();
    const int col = int(searchEdit_->Tag);
    for (int record = 0; !text.isEmpty() && record < RowCount(); ++record) {
        if (Cells(col, record) != text) continue;
        View()->FocusRecord(record, col);
        break;
    }
    searchEdit_->SetVisible(false);
}

#include "moc_str_grid2.cpp"
