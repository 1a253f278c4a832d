/*
 * Tests a grid bound to a list of objects or to a query's rows: sorting, editing, deleting,
 * display texts and stored layouts. The fixture opens a form with an empty grid and two people; a
 * test then binds what it needs. Row reads back the displayed texts, while other checks look at
 * the bound objects themselves. MakeGrid replaces the current grid, which lets the layout test act
 * as if the form were opened again.
 */
#include <gmock/gmock.h>

#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/grids/cx_grid_helper.h"
#include "framework/grids/tests/bound_person.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/standard.h"
#include "tests/support/company_session.h"
#include "tests/support/user.h"

using enum TZelvarCxColumnOptions::TZelvar_GridColumType;

namespace {

class BoundGrid : public testing::Test {
protected:
    BoundGrid() : company_(CreateSampleCompany), form_(CreateComponent<TfrmX>()) {
        company_->SetZelvar_Modul(301);
        company_->SetZelvar_Program(24);
        // Şule comes before Ali on purpose: sorting by name reverses the list, so a row number no
        // longer equals the object's index.
        for (const QString& name : {u"Şule"_s, u"Ali"_s}) {
            people_.push_back(std::make_unique<TBoundPerson>());
            people_.back()->Adi = name;
            people_.back()->Ucret = 1234.5;
            people_.back()->Satirlar()->Append({u"a"_s, u"b"_s, name});
        }
        grid_ = MakeGrid();
        form_->Show();
    }
    TZelvarCxGrid* MakeGrid() {
        // The old grid goes first, as the new one takes the same name on the same form. At the
        // first call the pointer is null and nothing is deleted.
        delete grid_;
        auto* const grid = new TZelvarCxGrid(form_.get());
        grid->SetName(u"grd"_s);
        grid->SetParent(form_.get());
        grid->SetAlign(TControl::alClient);
        return grid;
    }
    void BindPeople() {
        // Written in capitals although the property is Adi; the names shown in the first test
        // prove that case doesn't matter.
        grid_->AddColumn(u"Adı"_s, {.DataPropName = u"ADI"_s});
        grid_->AddColumn(u"Seçili"_s, {.DataPropName = u"Secili"_s, .GridColumnType = CtypeBoolean});
        grid_->AddColumn(u"Ücret"_s, {.DataPropName = u"Ucret"_s, .GridColumnType = CtypeDouble, .ZDSType = zdstTutar});
        grid_->AddColumn(u"Üçüncü"_s, {.DataPropName = u"Satirlar"_s, .DataPropListIndex = 2});
        // No such property exists; the column is expected to stay empty.
        grid_->AddColumn(u"Yok"_s, {.DataPropName = u"Yok"_s});
        grid_->ListView().BindToList(people_);
    }
    QStringList Row(int record) const {
        QStringList texts;
        for (const TcxGridColumn* column : grid_->View()->Columns())
            texts << grid_->View()->DisplayText(record, *column);
        return texts;
    }

    // Members are destroyed from the bottom up, so the form goes before the people its grid is
    // bound to, and the session goes last.
    CompanySession<> company_;
    std::vector<std::unique_ptr<TBoundPerson>> people_;
    std::unique_ptr<TfrmX> form_;
    TZelvarCxGrid* grid_ = nullptr;
};

TEST_F(BoundGrid, EditingSortedRowChangesItsObject) {
    BindPeople();
    EXPECT_EQ(Row(0), (QStringList{u"Şule"_s, u"Hayır"_s, u"1.234,50"_s, u"Şule"_s, {}}));
    EXPECT_EQ(grid_->ListView().SelectedItem(), nullptr);

    auto* const edit = new TEdit(form_.get());
    grid_->GetColumn(0)->ZelvarOptions.Control = edit;
    grid_->GetColumn(0)->SetSortOrder(TcxGridColumn::soAscending);
    DoubleClickAt(*grid_, 40, 34);
    // After sorting, Ali is in the first row, yet he must be found as the second object of the
    // list.
    EXPECT_EQ(grid_->ListView().SelectedItem(), people_[1].get());
    EXPECT_EQ(edit->Text(), u"Ali"_s);
    Press("Ctrl+C");
    EXPECT_EQ(Clipboard().AsText(), u"Ali"_s);
    // Moves from the name to the check box column, where Space flips the value in the bound
    // object.
    Press("Right");
    Press("Space");
    EXPECT_TRUE(people_[1]->Secili);
    EXPECT_FALSE(people_[0]->Secili);
}

TEST_F(BoundGrid, FormCanRefuseToDeleteRow) {
    BindPeople();
    // Refuses for Şule alone, so clearing the grid removes Ali from the bound vector as well.
    grid_->ListView().OnDataDelete = [&](TObject* row, bool& mayDelete) { mayDelete = row != people_[0].get(); };
    grid_->ClearItems();
    ASSERT_EQ(people_.size(), 1u);
    EXPECT_EQ(grid_->GetRowCount(), 1);
    EXPECT_EQ(TCustomCxGridHelper(*grid_).GetItem(0), people_[0].get());
    EXPECT_EQ(TCustomCxGridHelper(*grid_).GetItem(1), nullptr);
}

TEST_F(BoundGrid, ShowsCopyOfQueryRows) {
    grid_->AddColumn({}, {.DataFieldName = u"AKTIF"_s, .GridColumnType = CtypeBoolean});
    grid_->AddColumn({}, {.DataFieldName = u"YOK"_s, .GridColumnType = CtypeInt});
    TXQuery query(nullptr);
    query.RecSQL(u"SELECT 'e' AKTIF UNION ALL SELECT 'X'"_s);
    grid_->QueryView().BindToQuery(query);
    // A lower-case 'e' counts as checked and 'X' does not. The integer column without a field
    // shows 0.
    EXPECT_EQ(Row(0) + Row(1), (QStringList{u"Evet"_s, u"0"_s, u"Hayır"_s, u"0"_s}));
    grid_->CheckAll(0, false);
    // Unchecking writes "H" to the copied row, replacing the 'e' from the query.
    EXPECT_EQ(static_cast<TQueryData*>(grid_->QueryView().GetItem(0))->GetValueDef(u"AKTIF"_s, {}).ToText(), u"H"_s);
}

TEST_F(BoundGrid, MenuSavesLayoutForCurrentUserOnly) {
    const QString database = company_->DataBaseName(), product = QString::number(company_->ZelvarPrgId());
    EXPECT_EQ(grid_->GetRegKey(), u"TZelvarCxGrid_grd_TfrmX_%1_grd_DENEME_%2_301_24"_s.arg(database, product));
    const auto layoutItem = [&](int index) {
        // The menu is generated anew for each call; its last item holds the layout entries, 0 to
        // save and 1 to delete.
        grid_->GenerateDefaultPopup();
        return grid_->PopupMenu()->Items()->Items().back()->Item(index);
    };
    // The width comes from a newly built grid, so 222 can reach it just through the stored layout.
    const auto reopenedWidth = [&] {
        grid_ = MakeGrid();
        BindPeople();
        return grid_->GetColumn(0)->Width();
    };
    const int designed = reopenedWidth();
    grid_->GetColumn(0)->SetWidth(222);
    layoutItem(0)->Click();
    EXPECT_EQ(reopenedWidth(), 222);
    company_->SetZelvar_User_Name(u"BASKA"_s);
    // The user's name is part of the key, so another user still gets the designed width.
    EXPECT_EQ(reopenedWidth(), designed);
    company_->SetZelvar_User_Name(u"DENEME"_s);
    layoutItem(1)->Click();
    EXPECT_EQ(reopenedWidth(), designed);
}

}  // namespace

#include "moc_bound_person.cpp"
