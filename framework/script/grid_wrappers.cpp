/*
 * Builds the tables through which scripts read and write string grids, query grids and their
 * columns. Each of the four registered classes wraps a component in an automation object, whose
 * member table is built on first use and then shared by later objects of that class. A query grid
 * puts its SQL members on top of the table of the plain grid of its kind, which in turn includes
 * the members of a window control. Column counts and the positions of written cells pass the
 * limits of grid_sizes.h before they reach a grid.
 */
#include "framework/script/grid_wrappers.h"

#include "framework/data/xquery.h"
#include "framework/data/zel_strings.h"
#include "framework/foundation/type_library.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/grids/zelvar_grid2.h"
#include "framework/data/zel_com_query.h"
#include "framework/script/enum_argument.h"
#include "framework/script/grid_sizes.h"
#include "moc_grid_wrappers.cpp"
#include "platform/controls/font.h"

namespace {

// The column wrappers at the end pass these ids to their base class, and the list below ties the
// same ids to the component library, so both uses must stay in step.
constexpr QStringView StrColumnId = u"{A6F23442-B35D-466A-828B-BC67BD34ED4D}";
constexpr QStringView StrColumn2Id = u"{FB99838C-E622-4857-866F-CE44F5A28BAD}";
const TypeLibraryEntry entries[] = {
    {ComponentLibraryId, ZelPTStrGrid::ZelTStrGrid::GetZelIID()},
    {ComponentLibraryId, ZelPTXGrid::ZelTXGrid::GetZelIID()},
    {ComponentLibraryId, ZelPTcxStrGrid::ZelTcxStrGrid::GetZelIID()},
    {ComponentLibraryId, ZelPTcxXGrid::ZelTcxXGrid::GetZelIID()},
    {ComponentLibraryId, StrColumnId},
    {ComponentLibraryId, StrColumn2Id},
};

const ClassRegistration<ZelPTStrGrid> strGrid;
const ClassRegistration<ZelPTXGrid> xGrid;
const ClassRegistration<ZelPTcxStrGrid> cxStrGrid;
const ClassRegistration<ZelPTcxXGrid> cxXGrid;

// Adds columns, but never removes any, because the user may have arranged them.
void AddMissingColumns(TStrGrid2& grid, int count) {
    // A negative count is treated as 0, and a count above 4096 raises ERangeError before any
    // column is added. With 3 columns and a count of 5, `missing` starts at 2 and two columns are
    // added; with a count of 2 it starts at -1 and the loop doesn't run.
    for (int missing = CheckColumnCount(std::max(count, 0)) - grid.ColCount(); missing > 0; --missing) {
        TStrColumn2& column = *grid.StrColumns()->Add();
        // The new column is already counted here, so the title carries its zero-based number: the
        // fourth column becomes Column3.
        column.SetTitle(u"Column%1"_s.arg(grid.StrColumns()->Count() - 1));
        grid.AddNewCol(column);
    }
}

// The members of grids that read their rows from the database. A script can change single lines of the SQL text, or
// assign another list.
template <class Grid>
AutomationMembers QueryGridMembers(const QString& interfaceName, const AutomationMembers& base) {
    // Used with TZelvarGrid and TZelvarGrid2, so both must offer everything named here under the
    // same names. `base` is the finished table of the plain grid, which keeps Cells, Col and the
    // other members available on a query grid.
    return MembersOf<Grid>(interfaceName)
        .Includes(base)
        .Property(
            u"Sql"_s, [](Grid& grid) { return std::make_shared<TZelStrings>(grid.SQL()); },
            [](Grid& grid, const std::shared_ptr<TZelStrings>& lines) {
                // A script may assign an empty object reference, which arrives as a null pointer
                // and must not be dereferenced below.
                if (!lines) RaiseFault(ScriptFault::ObjectRequired);
                grid.SetSQL(&lines->List());
            })
        .Property(u"Active"_s, &Grid::Active, &Grid::SetActive)
        .Property(u"IntegratedWithQuery"_s, &Grid::IntegratedWithQuery,
                  [](Grid& grid, bool integrated) { grid.IntegratedWithQuery = integrated; })
        .Property(u"SourceCQuery"_s, &Grid::SourceCQuery, &Grid::SetSourceCQuery);
}

// Works on TCustomStrColumn, the common base, so one list serves the columns of both kinds of
// grid. Alignment and ZDSType arrive as plain integers and go through EnumArgument before they are
// stored as enumerators.
AutomationMembers ColumnMembers(const QString& interfaceName) {
    using Column = TCustomStrColumn;
    return MembersOf<Column>(interfaceName)
        .Property(u"Alignment"_s, &Column::Alignment,
                  [](Column& column, int side) { column.SetAlignment(EnumArgument<TControl::TAlignment>(side)); })
        .Property(u"Color"_s, &Column::Color, &Column::SetColor)
        .Property(u"ColMaxWidth"_s, &Column::ColMaxWidth,
                  [](Column& column, bool grows) { column.ColMaxWidth = grows; })
        .Property(u"DataField"_s, &Column::DataField,
                  [](Column& column, const QString& field) { column.DataField = field; })
        .Property(u"Font"_s, [](Column& column) { return CreateScriptWrapper(column.Font()); })
        .Property(u"Width"_s, &Column::Width, &Column::SetWidth)
        .Property(u"Title"_s, &Column::Title, &Column::SetTitle)
        .Property(u"ZDSType"_s, &Column::ZDSType,
                  [](Column& column, int type) { column.ZDSType = EnumArgument<TZDSType>(type); })
        .Property(u"ColVisible"_s, &Column::ColVisible, &Column::SetColVisible)
        .Property(u"ColEnabled"_s, &Column::ColEnabled,
                  [](Column& column, bool enabled) { column.ColEnabled = enabled; })
        .Property(u"DrawGradient"_s, &Column::DrawGradient,
                  [](Column& column, bool draws) { column.DrawGradient = draws; })
        .Property(u"DrawOddColor"_s, &Column::DrawOddColor,
                  [](Column& column, bool draws) { column.DrawOddColor = draws; });
}

}  // namespace

// Each call creates a new wrapper. Values that a script sets go to the grid itself, so two
// wrappers of one grid show the same state.
std::shared_ptr<AutomationObject> ZelPTStrGrid::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTStrGrid>(object);
}
std::shared_ptr<AutomationObject> ZelPTXGrid::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTXGrid>(object);
}
std::shared_ptr<AutomationObject> ZelPTcxStrGrid::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTcxStrGrid>(object);
}
std::shared_ptr<AutomationObject> ZelPTcxXGrid::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTcxXGrid>(object);
}

const AutomationMembers& ZelPTStrGrid::ZelTStrGrid::Table() {
    static const AutomationMembers members =
        MembersOf<TStrGrid>(u"IZelTStrGrid"_s)
            .Includes(ZelTWinControl::Table())
            .Property(u"Col"_s, &TStrGrid::Col, &TStrGrid::SetCol)
            .Property(u"ColCount"_s, &TStrGrid::ColCount,
                      [](TStrGrid& grid, int count) { grid.SetColCount(CheckColumnCount(count)); })
            .Property(u"DefaultRowHeight"_s, &TStrGrid::DefaultRowHeight, &TStrGrid::SetDefaultRowHeight)
            .Property(u"FixedCols"_s, &TStrGrid::FixedCols, &TStrGrid::SetFixedCols)
            .Property(u"FixedRows"_s, &TStrGrid::FixedRows, &TStrGrid::SetFixedRows)
            .Property(u"LeftCol"_s, &TStrGrid::LeftCol, &TStrGrid::SetLeftCol)
            .Property(u"Row"_s, &TStrGrid::Row, &TStrGrid::SetRow)
            .Property(u"RowCount"_s, &TStrGrid::RowCount,
                      [](TStrGrid& grid, int count) { grid.SetRowCount(CheckRowCount(count)); })
            .Property(u"TopRow"_s, &TStrGrid::TopRow, &TStrGrid::SetTopRow)
            .Item(u"Cells"_s, &TStrGrid::GetZelCells,
                  [](TStrGrid& grid, int column, int row, const QString& text) {
                      // A column above 4096 or a row above 1,048,576 raises ERangeError before the
                      // grid sees the text. Reading goes to GetZelCells without this check.
                      grid.SetZelCells(CheckColumnCount(column), CheckRowCount(row), text);
                  })
            .Item(u"StrColumn"_s, [](TStrGrid& grid, int index) {
                // The result isn't tested here, because the column wrapper accepts null and
                // reports it when it is used.
                return std::make_shared<ZelTStrColumn>(grid.StrColumns()->GetStrColumn(index));
            });
    return members;
}

const AutomationMembers& ZelPTXGrid::ZelTXGrid::Members() const {
    static const AutomationMembers members = QueryGridMembers<TZelvarGrid>(u"IZelTXGrid"_s, ZelTStrGrid::Table());
    return members;
}

const AutomationMembers& ZelPTcxStrGrid::ZelTcxStrGrid::Table() {
    // Both lambdas capture nothing, so the static table can keep copies of them after this call
    // has returned.
    const auto unknown = [](TStrGrid2&) { return -1; };
    const auto ignore = [](TStrGrid2&, int) {};
    // ColCount can only grow here, and an assigned RowCount is dropped, so reading it back gives
    // the grid's own number. Row is read from the view but written through the grid.
    static const AutomationMembers members =
        MembersOf<TStrGrid2>(u"IZelTcxStrGrid"_s)
            .Includes(ZelTWinControl::Table())
            .Property(u"Col"_s, &TStrGrid2::Col, &TStrGrid2::SetCol)
            .Property(u"ColCount"_s, &TStrGrid2::ColCount, AddMissingColumns)
            .Property(u"DefaultRowHeight"_s, unknown, ignore)
            .Property(u"FixedCols"_s, unknown, ignore)
            .Property(u"LeftCol"_s, unknown, ignore)
            .Property(
                u"Row"_s, [](TStrGrid2& grid) { return grid.View()->FocusedRow(); }, &TStrGrid2::SetRow)
            .Property(u"RowCount"_s, &TStrGrid2::RowCount, ignore)  // writing cells adds rows
            .Property(u"TopRow"_s, unknown, ignore)
            .Item(u"Cells"_s, &TStrGrid2::Cells,
                  [](TStrGrid2& grid, int column, int row, const QString& text) {
                      // As writing a cell can add rows, the row limit has to be applied here
                      // rather than in RowCount, whose setter does nothing. A row of 2,000,000
                      // raises an error and adds nothing.
                      grid.SetCells(CheckColumnCount(column), CheckRowCount(row), text);
                  })
            .Item(u"StrColumn"_s, [](TStrGrid2& grid, int index) {
                return std::make_shared<ZelTStrColumn2>(grid.StrColumns()->GetItemByOrderindex(index));
            });
    return members;
}

const AutomationMembers& ZelPTcxXGrid::ZelTcxXGrid::Members() const {
    static const AutomationMembers members = QueryGridMembers<TZelvarGrid2>(u"IZelTcxXGrid"_s, ZelTcxStrGrid::Table());
    return members;
}

ZelTStrColumn::ZelTStrColumn(TStrColumn* FStrColumn) : ZelRootObject(FStrColumn, StrColumnId) {}
const AutomationMembers& ZelTStrColumn::Members() const {
    static const AutomationMembers members = ColumnMembers(u"IZelTStrColumn"_s);
    return members;
}

ZelTStrColumn2::ZelTStrColumn2(TStrColumn2* FStrColumn) : ZelRootObject(FStrColumn, StrColumn2Id) {}
// The interface name is part of the table, so this class needs a table of its own although its
// members equal those of ZelTStrColumn.
const AutomationMembers& ZelTStrColumn2::Members() const {
    static const AutomationMembers members = ColumnMembers(u"IZelTStrColumn2"_s);
    return members;
}
