// How the definitions of a grid become the columns of its view.

#include "framework/foundation/amounts.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/grid_user_columns.h"
#include "framework/grids/zelvar_grid2.h"

namespace {

// The mask needs a dot whatever separator the process uses. If zero is formatted as 0,00 it
// becomes 0.00, and the display format is #,###,0.00;-#,###,0.00, where the second part is for
// negative numbers.
void ShowAsNumbers(const TStrColumn2& definition, TcxGridColumn& column) {
    const QString zero =
        FormatFloatText(0, definition.ZDSVal[definition.ZDSType]).replace(ProcessFormat().decimalSeparator, u'.');
    const QString mask = u"#,###,"_s + zero;
    column.SetEditor(TcxGridColumn::edCalculator);
    column.DisplayFormat = mask + u";-"_s + mask;
    column.SetAlignment(TControl::taRightJustify);
}

}  // namespace

// Also runs before later loads, because a form may have added definitions, or a key to its query.
void TZelvarGrid2::InitGridColumns() {
    // The users' columns and the stored state are read in the first run only; the other steps find
    // what has been added since.
    const bool isFirst = !std::exchange(columnsMade_, true);
    // The detail view has to exist before ShowNewDefinitions, which otherwise holds back the
    // definitions of level 1 on a closed grid.
    if (!MD_DetailSQL.isEmpty() && !DetailView()) SetViewDefaults(*AddDetailView());
    AddKeyColumns();
    if (isFirst) ReadUserColumns();
    ShowNewDefinitions();
    if (isFirst && ThreadSession) AfterLoadLayout();
}

void TZelvarGrid2::AddKeyColumns() {
    for (const QString& key : KeyFields()) {
        bool isShown = false;
        for (int i = 0; i < StrColumns()->Count(); ++i) {
            const TStrColumn2& definition = *StrColumns()->Item(i);
            // A definition counts even when it is hidden or names the field with a table prefix;
            // one of level 1 doesn't count.
            isShown |= definition.Level == 0 && SameName(StripTablePrefix(definition.DataField), key);
        }
        if (isShown) continue;
        // Records are identified through view columns, so a key that no definition covers gets a
        // column that the user doesn't see.
        TStrColumn2& hidden = *StrColumns()->Add();
        hidden.DataField = key;
        hidden.SetColVisible(false);
    }
}

void TZelvarGrid2::ReadUserColumns() {
    if (!ProductHasUserColumns() || !CustomColumnsEnabled()) return;
    userColumns_ = std::make_unique<TGridColumnExtManager>(this);
    // Both handlers are set before FillGridExtColumns, so that they are in place for whatever it
    // raises.
    userColumns_->OnCustomColumnsCreate = [this](TGridColumnExtManager& manager) {
        for (int i = 0; i < manager.GridColumnExtList.Count(); ++i)
            DescribeUserColumn(*StrColumns()->Add(), manager.GridColumnExtList[i]);
        RefreshColumnsZDSValues();
    };
    userColumns_->OnCustomColumnsException = [this](TGridColumnExtManager&, const Exception&) { HideUserColumns(); };
    userColumns_->FillGridExtColumns();
}

// The layout can't be saved meanwhile, because it would keep the columns hidden when they work again.
void TZelvarGrid2::HideUserColumns() {
    SaveLayoutEnable = false;
    for (int i = 0; i < StrColumns()->Count(); ++i)
        if (StrColumns()->Item(i)->Extended()) StrColumns()->Item(i)->SetColVisible(false);
}

void TZelvarGrid2::ShowNewDefinitions() {
    for (int i = 0; i < StrColumns()->Count(); ++i) {
        TStrColumn2& definition = *StrColumns()->Item(i);
        // MD_DetailSQL may still be set until the grid opens, so a definition of level 1 waits for
        // its detail view until then.
        const bool awaitsDetailSQL = definition.Level == 1 && !DetailView() && !active_;
        if (definition.ViewColumn() || awaitsDetailSQL) continue;
        const TcxGridTableView& view = ViewOfLevel(definition.Level);
        // Appends behind the existing columns, and in the main view never before the fixed ones:
        // with one fixed column and an empty view the index is 1, with four columns it is 4. An
        // empty detail view starts at 0.
        definition.OrderIndex = std::max(view.ColumnCount(), &view == View() ? FixedCols() : 0);
        EnsureCell(-1, definition.OrderIndex, &definition, definition.Level);
        // Makes the next load bind all columns again, since the new one has no field yet.
        columnsBound_ = false;
    }
}

void TZelvarGrid2::BindColumnsToFields() {
    columnsBound_ = true;
    for (int i = 0; i < StrColumns()->Count(); ++i) {
        const TStrColumn2& definition = *StrColumns()->Item(i);
        TcxGridColumn* const column = definition.ViewColumn();
        if (!column) continue;
        // The old sorting belonged to the field that the column showed before.
        column->SetSortOrder(TcxGridColumn::soNone);
        column->SetFieldName(StripTablePrefix(definition.DataField));
        if (definition.ZDSType != zdstNone) ShowAsNumbers(definition, *column);
        // Columns with an editor of their own kind keep their value type; the steps below are for
        // text columns.
        if (definition.CustomColType != TStrColumn2::ctText) continue;
        const TFieldDef* const field = FieldOf(*column);
        // A column whose field the statement doesn't return is treated as text.
        column->ValueType = field ? ValueTypeOfFieldType(field->DataType) : ftString;
        if (field && IsNumberType(field->DataType)) column->SetAlignment(taRightJustify);
    }
}

const TFieldDef* TZelvarGrid2::FieldOf(const TcxGridColumn& column) {
    const TFieldDefs& fields = column.View().Fields();
    const auto found =
        std::ranges::find_if(fields, [&](const TFieldDef& field) { return SameName(field.Name, column.FieldName()); });
    // Points into the view's field list, so the result shouldn't be kept across a new BindFields.
    return found == fields.end() ? nullptr : &*found;
}

void TZelvarGrid2::ApplyBestFitColumns(bool AfullData) { Perform(WMApplyBestFit, AfullData); }

void TZelvarGrid2::SizeColumns(bool fullData) {
    // Set once a full best fit has sized all columns; later loads then leave the widths alone.
    if (AutoBestAlreadyDone) return;
    if (fullData) {
        if (AutoBestFitAllColumns) View()->ApplyBestFit();
        AutoBestAlreadyDone = AutoBestFitAllColumns;
        return;
    }
    // Without full data the defined widths are applied. A width of 0 leaves the column as the view
    // made it.
    for (int i = 0; i < StrColumns()->Count(); ++i) {
        const TStrColumn2& definition = *StrColumns()->Item(i);
        TcxGridColumn* const column = definition.ViewColumn();
        if (column && definition.ColEnabled && definition.ColVisible() && definition.Width() > 0)
            column->SetWidth(definition.Width());
    }
}

int TZelvarGrid2::StrColIndexByVisibleColIndex(int visibleColIndex) const {
    const TStrColumn2* const definition = StrColumns()->GetItemByOrderindex(visibleColIndex);
    return definition ? definition->Index() : -1;
}

// With several sorted columns the first one alone counts, here and in SortedOrder.
QString TZelvarGrid2::SortedFieldName() const {
    return View()->SortColumns().empty() ? QString() : UpperAscii(View()->SortColumns().front()->FieldName());
}

QString TZelvarGrid2::SortedOrder() const {
    if (View()->SortColumns().empty()) return {};
    return View()->SortColumns().front()->SortOrder() == TcxGridColumn::soDescending ? u"DESC"_s : u"ASC"_s;
}

void TZelvarGrid2::SetCells(int ACol, int ARow, const QString& Value) {
    const TStrColumn2* definition = StrColumns()->GetItemByOrderindex(ACol);
    // When no definition has this order index, the position behind the fixed columns decides: with
    // one fixed column, ACol 3 means Item(2).
    if (const int place = ACol - FixedCols(); !definition && place >= 0 && place < StrColumns()->Count())
        definition = StrColumns()->Item(place);
    // Amounts are stored as numbers so that they aren't compared as text, where 10 comes before 9.
    SetTypedCell(ACol, ARow, definition && definition->ZDSType != zdstNone ? ftFloat : ftString, Value);
}
