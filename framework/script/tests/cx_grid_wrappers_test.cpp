/*
 * Tests how scripts use the cx grid through members like those of a string grid, where cells are
 * addressed as column, then row. Writing goes by record, while reading goes by the rows that the
 * filter and grouping leave visible, so the same numbers can mean different cells. The fixture
 * fills three records, and each test then changes the view directly or by script and compares both
 * sides.
 */
#include "framework/script/cx_grid_wrappers.h"

#include <gtest/gtest.h>

#include "framework/grids/zelvar_cx_grid.h"
#include "platform/script/script_control.h"

namespace {

struct CxGridWrappers : testing::Test {
    CxGridWrappers() {
        script.AddObject(u"Grid"_s, CreateScriptWrapper(&grid));
        // Lowering ColCount doesn't remove a column, so the second one can still be filled. The
        // records are Can 0, Ayşe 1 and Ali 0.
        Run(uR"(
Grid.ColCount = 2 : Grid.ColCount = 1
names = Split("Can Ayşe Ali")
For i = 0 To 2 : Grid.Cells(0, i) = names(i) : Grid.Cells(1, i) = i Mod 2 : Next)"_s);
    }
    void Run(const QString& statement) { script.ExecuteStatement(statement); }
    QString Text(const QString& list) { return script.Eval(u"Join(Array(%1))"_s.arg(list)).ToText(); }

    TZelvarCxGrid grid;
    TcxGridTableView& view = *grid.View();
    TScriptControl script;
};

}  // namespace

TEST_F(CxGridWrappers, CellsAreWrittenByRecordAndReadByVisibleRow) {
    EXPECT_EQ(Text(u"TypeName(Grid), Grid.ColCount, Grid.RowCount, Grid.Cells(0, 1)"_s),
              u"IZelTcxZelvarGrid 2 3 Ayşe"_s);
    Run(u"Grid.Row = 2 : Grid.Col = 1 : Grid.TopRow = 1"_s);
    EXPECT_EQ(Text(u"Grid.Row, Grid.Col, Grid.TopRow, Grid.LeftCol, Grid.FixedCols, Grid.DefaultRowHeight"_s),
              u"2 1 -1 -1 -1 -1"_s);
    // Only Ali stays visible, so reading row 0 gives Ali although record 0 is Can. RowCount still
    // counts all records.
    view.Column(0)->SetFilterText(u"Ali"_s);
    EXPECT_EQ(Text(u"Grid.RowCount, Grid.FilteredRowCount, Grid.Cells(0, 0)"_s), u"3 1 Ali"_s);
    view.ClearFilter();
    view.Column(1)->SetGroupIndex(0);
    EXPECT_EQ(Text(u"Grid.Cells(0, 0)"_s), u"0"_s) << "the row of a group";
    view.Column(1)->SetGroupIndex(-1);
    // Writing to record 5 adds the records up to it, which makes six. Lowering RowCount does
    // remove records.
    Run(u"Grid.Cells(0, 5) = \"Ece\" : six = Grid.RowCount : Grid.RowCount = 2"_s);
    EXPECT_EQ(Text(u"six, Grid.RowCount, Grid.Cells(0, 1)"_s), u"6 2 Ayşe"_s);

    view.Column(1)->ValueType = ftInteger;
    // With two columns and two rows left, index 2 is outside both. Huge counts must be refused
    // before anything is allocated.
    for (const char* wrong :
         {"x = Grid.Cells(2, 0)", "x = Grid.Cells(0, 2)", "Grid.Cells(0, -1) = 1", "Grid.Cells(1, 0) = \"iki\"",
          "Grid.RowCount = 2000000000", "Grid.ColCount = 2000000000", "Set c = Grid.StrColumn(2)"})
        EXPECT_THROW(Run(QString::fromUtf8(wrong)), Exception) << wrong;
}

TEST_F(CxGridWrappers, RowsAreSelectedAndDeleted) {
    view.Column(0)->SetFilterText(u"Can"_s);
    // Selecting removes the filter, which would otherwise hide records 1 and 2. Row 9 doesn't
    // exist and is ignored.
    Run(u"Grid.SelectRow 2 : Grid.SelectRow 1 : Grid.SelectRow 9"_s);
    EXPECT_EQ(view.SelectedRecords(), (std::vector{1, 2}));
    EXPECT_EQ(Text(u"Grid.Row, Grid.FilteredRowCount"_s), u"1 3"_s);
    // Record 2 stays selected and becomes record 1 when record 0 is deleted.
    Run(u"Grid.DeSelectRow 1 : Grid.DeleteRow 0 : Grid.DeleteRow 9 : Grid.SQLText = \"SELECT 1\" : Grid.RefreshData"_s);
    EXPECT_EQ(view.SelectedRecords(), std::vector{1});
    EXPECT_EQ(
        Text(u"Grid.RowCount, Grid.Cells(0, 0), Grid.SQLText, Grid.Sql Is Nothing, Grid.CheckedIndexList.Count"_s),
        u"2 Ayşe SELECT 1 True 0"_s);
}

TEST_F(CxGridWrappers, ColumnHasSameMembersAsStringGridColumn) {
    Run(u"Set c = Grid.StrColumn(1)"_s);
    EXPECT_EQ(Text(u"c.Title, c.Width, c.Font Is Nothing"_s), u"Column1 64 True"_s);
    // ColMaxWidth = False keeps the column out of the best fit, so its width stays 64 despite the
    // long title.
    Run(uR"(c.Title = "Aylık brüt ücretin tutarı" : c.DataField = "UCRET" : c.ZDSType = 3 : c.ColMaxWidth = False)"_s);
    view.ApplyBestFit();
    Run(u"c.ColVisible = False"_s);
    EXPECT_EQ(Text(u"c.Width, c.ColVisible, c.DataField"_s), u"64 True UCRET"_s);
    EXPECT_FALSE(view.Column(1)->Visible());
    EXPECT_EQ(grid.GetColumn(1)->ZelvarOptions.ZDSType, zdstTutar);
    // The script still holds c, which must notice that its column is gone.
    delete view.Column(1);
    EXPECT_THROW(Text(u"c.Title"_s), Exception);

    TZelvarCxGridBase base;
    EXPECT_EQ(CreateScriptWrapper(&base)->TypeName(), u"IZelTcxBaseGrid"_s);
}
