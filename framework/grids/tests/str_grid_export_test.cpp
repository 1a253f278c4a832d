/*
 * Sends a TStrGrid with a hidden column to both export kinds and reads the page for texts that
 * must and must not be in it.
 */
#include "framework/grids/str_grid_export.h"

#include <gmock/gmock.h>

#include <QFile>

#include "framework/grids/str_grid.h"
#include "tests/support/company_session.h"
#include "tests/support/opened_documents.h"

TEST(StringGridExport, LeavesOutHiddenColumns) {
    const CompanySession<> company;
    const OpenedDocuments opened;
    TStrGrid grid;
    for (const QString& title : {u"Kod"_s, u"Gizli"_s}) grid.StrColumns()->Add()->SetTitle(title);
    grid.SetZelCells(grid.FixedCols(), 1, u"0012"_s);
    grid.SetZelCells(grid.FixedCols() + 1, 1, u"sır"_s);
    grid.StrColumns()->Item(1)->SetColVisible(false);
    // Kind 2 goes first, so the page is targets[0] and the .xlsx of kind 1 is targets[1]. The
    // hidden definition 1 belongs to the column after the first data column.
    SendStringGrid(grid, 2);
    SendStringGrid(grid, 1);
    ASSERT_EQ(opened.targets.size(), 2);
    EXPECT_TRUE(opened.targets[1].endsWith(u".xlsx"));
    QFile page(opened.targets[0]);
    ASSERT_TRUE(page.open(QIODevice::ReadOnly));
    using namespace testing;
    EXPECT_THAT(page.readAll().toStdString(), AllOf(HasSubstr("Kod"), HasSubstr("0012"), Not(HasSubstr("sır"))));
}
