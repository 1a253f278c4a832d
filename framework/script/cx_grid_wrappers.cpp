/*
 * Lets scripts use component grids through the member names of string grids. The ZelPT classes
 * create a wrapper for a grid, and the wrapper looks up each member in a table whose functions
 * work directly on the grid. The table of the derived grid includes that of the base grid, which
 * includes that of ZelTWinControl. Columns get a wrapper of their own when a script reads
 * StrColumn. The tables are static and serve all wrappers of a class, so their functions must not
 * hold anything that belongs to one grid.
 */
#include "framework/script/cx_grid_wrappers.h"

#include "framework/data/zel_strings.h"
#include "framework/foundation/type_library.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "framework/script/enum_argument.h"
#include "framework/script/grid_sizes.h"
#include "moc_cx_grid_wrappers.cpp"

namespace {

constexpr QStringView CxGridColumnId = u"{28097C34-6D56-469D-B818-0D40FFED6B69}";
const TypeLibraryEntry entries[] = {
    {ComponentLibraryId, ZelPTcxBaseGrid::ZelTcxBaseGrid::GetZelIID()},
    {ComponentLibraryId, ZelPTcxZelvarGrid::ZelTcxZelvarGrid::GetZelIID()},
    {ComponentLibraryId, CxGridColumnId},
};

const ClassRegistration<ZelPTcxBaseGrid> baseGrid;
const ClassRegistration<ZelPTcxZelvarGrid> zelvarGrid;

using Grid = TZelvarCxGridBase;
using Column = TZelvarCxGridColumn;

constexpr int NewColumnWidth = 64;

// Makes members that exist only for scripts written for string grids. They return a constant here.
template <class Value>
auto ReturnConstant(Value value) {
    // Taking TObject& lets the same function serve grids and columns. The value is captured by
    // copy, because the static tables keep the function long after this call has returned.
    return [value](TObject&) { return value; };
}
const auto returnNothing = ReturnConstant(std::shared_ptr<AutomationObject>());
constexpr auto ignore = [](TObject&, const Variant&) {};

// Adds columns, but never removes any, because the user may have arranged them.
void AddMissingColumns(Grid& grid, int count) {
    // The columns are counted anew in each round, so the loop ends as soon as CreateColumn has
    // added enough. A count at or below the present number adds nothing.
    while (grid.View()->ColumnCount() < CheckColumnCount(count)) {
        Column* const column = grid.CreateColumn();
        // The new column is already counted, so subtracting 1 gives its zero-based number. If a
        // grid has 2 columns and a script asks for 4, the new ones are called Column2 and Column3.
        column->SetCaption(u"Column%1"_s.arg(grid.View()->ColumnCount() - 1));
        column->SetWidth(NewColumnWidth);
    }
}

int FocusedColumn(Grid& grid) { return grid.View()->IndexOf(grid.View()->FocusedColumn()); }
// Passes the focused record again, so that only the column changes.
void FocusColumn(Grid& grid, int column) { grid.View()->FocusRecord(grid.View()->FocusedRecord(), column); }
void FocusRow(Grid& grid, int row) { grid.View()->FocusRecord(grid.View()->RecordAt(row)); }

}  // namespace

std::shared_ptr<AutomationObject> ZelPTcxBaseGrid::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTcxBaseGrid>(object);
}
std::shared_ptr<AutomationObject> ZelPTcxZelvarGrid::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTcxZelvarGrid>(object);
}

// Static, so that ZelTcxZelvarGrid can include the table without an object of this class.
const AutomationMembers& ZelPTcxBaseGrid::ZelTcxBaseGrid::Table() {
    // RowCount reads the number of records in the view, while FilteredRowCount reads GetRowCount
    // of the grid. When a cell is written, its row goes through CheckRowCount first; a read hands
    // both indexes to GetCells as they are. Writing a member that has ignore as its setter
    // succeeds without effect, so a script that sets it runs on.
    static const AutomationMembers members =
        MembersOf<Grid>(u"IZelTcxBaseGrid"_s)
            .Includes(ZelTWinControl::Table())
            .Property(u"Col"_s, FocusedColumn, FocusColumn)
            .Property(
                u"ColCount"_s, [](Grid& grid) { return grid.View()->ColumnCount(); }, AddMissingColumns)
            .Property(u"DefaultRowHeight"_s, ReturnConstant(-1), ignore)
            .Property(u"FixedCols"_s, ReturnConstant(-1), ignore)
            .Property(u"LeftCol"_s, ReturnConstant(-1), ignore)
            .Property(
                u"Row"_s, [](Grid& grid) { return grid.View()->FocusedRow(); }, FocusRow)
            .Property(
                u"RowCount"_s, [](Grid& grid) { return grid.View()->RecordCount(); },
                [](Grid& grid, int count) { grid.SetRowCount(CheckRowCount(count)); })
            .Property(u"TopRow"_s, ReturnConstant(-1), ignore)
            .Item(
                u"Cells"_s, [](Grid& grid, int column, int row) { return grid.GetCells(column, row).ToText(); },
                [](Grid& grid, int column, int row, const QString& text) {
                    grid.SetCells(column, CheckRowCount(row), text);
                })
            .Item(u"StrColumn"_s,
                  [](Grid& grid, int index) { return std::make_shared<ZelCxGridColumn>(grid.GetColumn(index)); })
            .Property(u"FilteredRowCount"_s, &Grid::GetRowCount, ignore);
    return members;
}

const AutomationMembers& ZelPTcxZelvarGrid::ZelTcxZelvarGrid::Members() const {
    using Self = TZelvarCxGrid;
    // The index lists are put into a new TZelStrings object at each read, so two reads never give
    // a script the same object. Assigning SelectedIndexList does nothing; scripts change the
    // selection with SelectRow and DeSelectRow.
    static const AutomationMembers members =
        MembersOf<Self>(u"IZelTcxZelvarGrid"_s)
            .Includes(ZelTcxBaseGrid::Table())
            .Property(u"Sql"_s, returnNothing, ignore)
            .Property(u"Active"_s, ReturnConstant(false), ignore)
            .Property(u"IntegratedWithQuery"_s, ReturnConstant(false), ignore)
            .Property(u"SourceCQuery"_s, returnNothing, ignore)
            .Method(u"SelectRow"_s, &Self::SelectRow)
            .Method(u"DeleteRow"_s, &Self::DeleteRow)
            .Property(u"SQLText"_s, &Self::SQLText, &Self::SetSQLText)
            .Method(u"RefreshData"_s, &Self::Refresh)
            .Property(
                u"SelectedIndexList"_s,
                [](Self& grid) { return std::make_shared<TZelStrings>(grid.SelectedIndexList()); }, ignore)
            .Property(u"FilterText"_s, &Self::FilterText, ignore)
            .Method(u"DeSelectRow"_s, &Self::DeSelectRow)
            .Property(u"CheckedIndexList"_s,
                      [](Self& grid) { return std::make_shared<TZelStrings>(grid.CheckedIndexList()); });
    return members;
}

ZelCxGridColumn::ZelCxGridColumn(TZelvarCxGridColumn* FStrColumn) : ZelRootObject(FStrColumn, CxGridColumnId) {}

const AutomationMembers& ZelCxGridColumn::Members() const {
    // These functions get the grid's column, not this wrapper. EnumArgument checks a number for
    // ZDSType before the assignment, so an unknown number raises an error and the column keeps its
    // old type.
    static const AutomationMembers members =
        MembersOf<Column>(u"IZelCxGridColumn"_s)
            .Property(u"Alignment"_s, ReturnConstant(0), ignore)
            .Property(u"Color"_s, ReturnConstant(0), ignore)
            .Property(u"ColMaxWidth"_s, ReturnConstant(true),
                      [](Column& column, bool fits) { column.AutoSizable = fits; })
            .Property(
                u"DataField"_s, [](Column& column) { return column.ZelvarOptions.DataFieldName; },
                [](Column& column, const QString& field) { column.ZelvarOptions.DataFieldName = field; })
            .Property(u"Font"_s, returnNothing)
            .Property(u"Width"_s, &Column::Width, &Column::SetWidth)
            .Property(u"Title"_s, &Column::Caption, &Column::SetCaption)
            .Property(
                u"ZDSType"_s, [](Column& column) { return column.ZelvarOptions.ZDSType; },
                [](Column& column, int type) { column.ZelvarOptions.ZDSType = EnumArgument<TZDSType>(type); })
            .Property(u"ColVisible"_s, ReturnConstant(true), &Column::SetVisible)
            .Property(u"ColEnabled"_s, ReturnConstant(true), ignore)
            .Property(u"DrawGradient"_s, ReturnConstant(false), ignore)
            .Property(u"DrawOddColor"_s, ReturnConstant(false), ignore)
            .Property(
                u"EnableEditing"_s, [](Column& column) { return column.ZelvarOptions.EnableEditing; },
                [](Column& column, bool edits) { column.ZelvarOptions.EnableEditing = edits; });
    return members;
}
