/*
 * Shows a form filled by a grid over the SICIL rows of the sample company and saves its picture,
 * once for each of two grid classes. The fixture logs in and prepares the query. AddGrid builds
 * the grid from the column table, hands it the query and opens that after the form is shown. The
 * tests then move the query and check a few facts before the picture is kept; how it looks is left
 * to the eye.
 */
#include <gtest/gtest.h>

#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/controls/form.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

struct Column {
    QString title;
    QString field;
    int width;
    bool isAmount = false;
};
const std::vector<Column> Employees = {
    {u"Sicil No"_s, u"SICILNO"_s, 80},       {u"Adı"_s, u"ADI"_s, 120},
    {u"Soyadı"_s, u"SOYADI"_s, 130},         {u"Görevi"_s, u"GOREVI"_s, 150},
    {u"Giriş Tarihi"_s, u"GIRISTAR"_s, 100}, {u"Ücreti"_s, u"SICUCRETI"_s, 100, true},
};

class GridPictures : public testing::Test {
protected:
    GridPictures() {
        company_->SetZelvar_Modul(301);
        company_.Database.LogIn(u"01"_s, true);
        form_->SetBounds(0, 0, 780, 420);
        source_->TableName = u"SICIL"_s;
        source_->MasterFields()->Add(u"ISYERI"_s);
        source_->MasterFields()->Add(u"SICILNO"_s);
        source_->SQL()->SetText(u"SELECT * FROM SICIL"_s);
        source_->AfterOpenOpr = TXQuery::aoFirst;
    }
    template <class Grid>
    Grid& AddGrid() {
        auto& grid = *new Grid(form_.get());
        grid.SetParent(form_.get());
        grid.SetAlign(TControl::alClient);
        // TZelvarGrid gets its column count by hand: 6 definitions and the marker column 0 make 7.
        if constexpr (std::is_same_v<Grid, TZelvarGrid>) grid.SetColCount(int(Employees.size()) + 1);
        for (const Column& column : Employees) {
            auto& added = *grid.StrColumns()->Add();
            added.SetTitle(column.title);
            added.DataField = column.field;
            added.SetWidth(column.width);
            if (!column.isAmount) continue;
            added.SetAlignment(TControl::taRightJustify);
            added.ZDSType = zdstTutar;
            added.ZDSVal = DefaultDecimals;
        }
        grid.SetSourceQuery(source_);
        grid.SQL()->SetText(u"SELECT * FROM SICIL"_s);
        form_->Show();
        Settle();
        source_->Open();
        grid.SetFocus();
        Settle();
        return grid;
    }

    // The session is built before the form and the query, and it outlives them, as members are
    // destroyed in reverse order.
    CompanySession<> company_{CreateSampleCompany};
    std::unique_ptr<TForm> form_{CreateComponent<TForm>()};
    TXQuery* source_ = TXQuery::CreateWithDSSupport(form_.get(), true);
};

}  // namespace

// These tests save pictures to look at: build/pictures/grid_*.png

TEST_F(GridPictures, QueryGrid) {
    auto& grid = AddGrid<TZelvarGrid>();
    source_->First();
    source_->Next();
    // First and Next lead to the second record, which stands in grid row 2 because row 0 holds the
    // titles.
    EXPECT_EQ(grid.Cells(0, 2), u">>");
    KeepPicture(*form_, "grid_query");
}

TEST_F(GridPictures, AsyncGrid) {
    auto& grid = AddGrid<TZelvarGrid2>();
    // The rows come in asynchronously, so counting them without this wait could find too few.
    grid.WaitForRows();
    EXPECT_GT(grid.RowCount(), 5);
    grid.View()->SetFilterRow(true);
    // The values follow the order ISYERI, SICILNO, as the master fields were added.
    source_->FindKey({Variant(u"01"_s), Variant(u"1004"_s)});
    Settle();
    KeepPicture(*form_, "grid_async");
}
