/*
 * Drives four kinds of grid from scripts and compares what the script sees with what the C++
 * object holds. AddGrid creates a grid and gives its wrapper a name in the script; a test then
 * writes on one side and reads on the other. The string grids are tested for cells, columns and
 * extreme numbers, the query grids for their statement, their rows and their link to a query. The
 * two string grids differ in how StrColumn counts, which the tests rely on.
 */
#include "framework/script/grid_wrappers.h"

#include <gtest/gtest.h>

#include "framework/data/zel_com_query.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/controls/font.h"
#include "platform/runtime/string_list.h"
#include "platform/script/script_control.h"
#include "tests/support/company_session.h"

namespace {

struct GridWrappers : testing::Test {
    // The grid is created with owner as its owner, so tests keep only a reference and do not
    // delete it. The name lets one test hold several grids side by side.
    template <class Grid>
    Grid& AddGrid(const QString& name = u"Grid"_s) {
        auto* const grid = new Grid(&owner);
        script.AddObject(name, CreateScriptWrapper(grid));
        return *grid;
    }
    QString Text(const QString& expression) { return script.Eval(expression).ToText(); }

    CompanySession<> company;
    TComponent owner;
    // Destroyed first of the three members, so the wrappers go before the grids and the session.
    TScriptControl script;
};

}  // namespace

TEST_F(GridWrappers, AScriptFillsAStringGrid) {
    auto& grid = AddGrid<TStrGrid>();
    script.ExecuteStatement(u"Grid.ColCount = 4 : Grid.RowCount = 3 : Grid.Cells(2, 1) = \"Ayşe\" : Grid.Row = 2"_s);
    EXPECT_EQ(grid.GetZelCells(2, 1), u"Ayşe"_s);
    EXPECT_EQ(Text(u"TypeName(Grid) & Grid.Row & Grid.Cells(2, 1)"_s), u"IZelTStrGrid2Ayşe"_s);
    // StrColumn counts from zero over this collection in the first string grid, so the script
    // below changes Item(0). Index 7 has no item and must raise an error.
    grid.StrColumns()->Add();
    script.ExecuteStatement(
        uR"(
Set column = Grid.StrColumn(0)
column.Title = "Adı" : column.Alignment = 2 : column.ZDSType = 3 : column.Font.Size = 14 : column.ColVisible = False
Grid.ColCount = 2)"_s);
    const TStrColumn& column = *grid.StrColumns()->Item(0);
    EXPECT_EQ(column.Title(), u"Adı"_s);
    EXPECT_EQ(column.Alignment(), TControl::taCenter);
    EXPECT_EQ(column.ZDSType, zdstTutar);
    EXPECT_EQ(column.Font()->Size(), 14);
    EXPECT_FALSE(column.ColVisible());
    EXPECT_EQ(grid.ColCount(), 2);
    EXPECT_THROW(script.Eval(u"Grid.StrColumn(7).Title"_s), Exception);
}

TEST_F(GridWrappers, SecondStringGridHasSameMembers) {
    auto& grid = AddGrid<TStrGrid2>();
    // ColCount only adds columns in this grid: after 3 and then 1 there are still three. TopRow
    // and RowCount accept a value without an error but do not keep it.
    script.ExecuteStatement(u"Grid.ColCount = 3 : Grid.ColCount = 1 : Grid.TopRow = 5 : Grid.RowCount = 9"_s);
    // An assertion, because the loop below would otherwise reach for columns that do not exist.
    ASSERT_EQ(grid.StrColumns()->Count(), 3) << "columns are never taken away";
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(grid.StrColumns()->Item(i)->Title(), u"Column%1"_s.arg(i));
        EXPECT_EQ(grid.StrColumns()->Item(i)->OrderIndex, i + 1);
        // The view has one column in front of the string columns, so string column 0 is view
        // column 1, and so on.
        EXPECT_EQ(grid.View()->Column(i + 1)->Caption(), u"Column%1"_s.arg(i));
    }
    // Four properties read as -1 and the row count as 0, which joined together make "-1-1-1-10".
    EXPECT_EQ(Text(u"Grid.TopRow & Grid.LeftCol & Grid.FixedCols & Grid.DefaultRowHeight & Grid.RowCount"_s),
              u"-1-1-1-10"_s);
    // Writing to a cell of row 0 creates that row, so RowCount goes from 0 to 1. StrColumn counts
    // from one here: StrColumn(2) is Item(1) and therefore view column 2.
    script.ExecuteStatement(u"Grid.Cells(2, 0) = \"Can\" : Grid.StrColumn(2).Title = \"Adı\""_s);
    EXPECT_EQ(Text(u"Grid.Cells(2, 0) & Grid.RowCount"_s), u"Can1"_s);
    EXPECT_EQ(grid.View()->Column(2)->Caption(), u"Adı"_s);
    EXPECT_THROW(script.Eval(u"Grid.StrColumn(9).Title"_s), Exception) << "there is no such column";
}

TEST_F(GridWrappers, ExtremeNumbersFromScriptDoNoHarm) {
    AddGrid<TStrGrid>(u"First"_s).StrColumns()->Add();
    AddGrid<TStrGrid2>(u"Second"_s);
    // ColCount is set before On Error Resume Next, so a failure there would still be seen. After
    // it a refused value just moves the loop on to the next statement. True is -1 in the script,
    // so -(Grid Is Second) gives column 0 for First and column 1 for Second, the first string
    // column of each.
    script.ExecuteStatement(
        uR"(
Second.ColCount = 2
On Error Resume Next
For Each n In Array(-2147483647, -1, 2147483647)
  For Each Grid In Array(First, Second)
    For Each member In Split("Col ColCount DefaultRowHeight FixedCols FixedRows LeftCol Row RowCount TopRow")
      Execute "Grid." & member & " = n"
    Next
    Grid.Cells(n, 0) = "x" : Grid.Cells(0, n) = "x" : x = Grid.Cells(n, n)
    Set column = Grid.StrColumn(-(Grid Is Second)) : column.Width = n : column.Alignment = n : column.ZDSType = n
  Next
Next)"_s);
    // Numbers that are no valid alignment or type must leave 0 in place, and a huge row count must
    // not be taken over.
    EXPECT_EQ(Text(u"First.StrColumn(0).Alignment & Second.StrColumn(1).ZDSType & (First.RowCount < 10)"_s),
              u"00True"_s);
}

TEST_F(GridWrappers, AScriptOpensAQueryGridAndReadsItsRows) {
    AddGrid<TZelvarGrid>();
    script.ExecuteStatement(u"Grid.Sql.Text = \"SELECT 'Ayşe' AS ADI\" : Grid.Active = True"_s);
    // FixedRows is the index of the first data row. Joining all its cells finds the value wherever
    // its column stands, and requires the other cells to be empty.
    script.ExecuteStatement(u"For c = 0 To Grid.ColCount - 1 : row = row & Grid.Cells(c, Grid.FixedRows) : Next"_s);
    EXPECT_EQ(Text(u"Grid.Active & row"_s), u"TrueAyşe"_s);
}

TEST_F(GridWrappers, TheStatementOfAQueryGridCanBeEdited) {
    auto& grid = AddGrid<TZelvarGrid>();
    script.ExecuteStatement(u"Grid.Sql.Add \"SELECT 1\" : Grid.IntegratedWithQuery = False"_s);
    EXPECT_EQ(grid.SQL()->ToList(), QStringList(u"SELECT 1"_s));
    EXPECT_FALSE(grid.IntegratedWithQuery);
    // The grid was not opened, so Active is still False. The column count is compared with the
    // grid's own number instead of a fixed one.
    EXPECT_EQ(Text(u"TypeName(Grid) & Grid.Active & Grid.ColCount"_s), u"IZelTXGridFalse%1"_s.arg(grid.ColCount()));
}

TEST_F(GridWrappers, StatementOfSecondQueryGridCanBeEdited) {
    auto& grid = AddGrid<TZelvarGrid2>();
    script.ExecuteStatement(u"Grid.Sql.Add \"SELECT 1\""_s);
    EXPECT_EQ(grid.SQL()->Count(), 1);
    auto& other = AddGrid<TZelvarGrid>(u"Other"_s);
    script.ExecuteStatement(u"Other.Sql.Add \"SELECT 2\" "_s);
    TXQuery query(nullptr);
    script.AddObject(u"Query"_s, CreateScriptWrapper(&query));
    // Setting Sql gives the grid the lines of the other list in place of its own. SourceCQuery, in
    // contrast, must lead to the very same query object, which is checked by its address.
    script.ExecuteStatement(u"Set Grid.Sql = Other.Sql : Set Grid.SourceCQuery = Query"_s);
    EXPECT_EQ(grid.SQL()->ToList(), other.SQL()->ToList());
    EXPECT_EQ(&grid.SourceCQuery()->Query(), &query);
    // The query is local and ends before the grid of the fixture does, so the link is also removed
    // before that.
    script.ExecuteStatement(u"Set Grid.SourceCQuery = Nothing"_s);
    EXPECT_EQ(grid.SourceCQuery(), nullptr);
    EXPECT_EQ(Text(u"TypeName(Grid) & (Grid.SourceCQuery Is Nothing)"_s), u"IZelTcxXGridTrue"_s);
}
