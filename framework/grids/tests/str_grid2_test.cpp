#include "framework/grids/str_grid2.h"

#include <gtest/gtest.h>

#include <QContextMenuEvent>
#include <QFile>

#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "platform/controls/form.h"
#include "tests/support/company_session.h"
#include "tests/support/opened_documents.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

class TestGrid : public TStrGrid2 {
public:
    using TStrGrid2::SetTypedCell;
    using TStrGrid2::TStrGrid2;
    TMenuItem* Item(const QString& caption) {
        QContextMenuEvent event(QContextMenuEvent::Other, QPoint(), QPoint());
        if (!PopupMenu()) SetPopupMenu(&menu);
        menu.AutoPopup = false;
        WidgetEvent(event);
        return menu.Items()->Find(caption);
    }
    TPopupMenu menu;
};

class BranchSession : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"SUBE_KODU"_s; }
};

class StrGrid2 : public testing::Test {
protected:
    StrGrid2() {
        form_.SetBounds(0, 0, 500, 300);
        grid_.SetName(u"Liste"_s);
        grid_.SetParent(&form_);
        grid_.SetAlign(TControl::alClient);
        company_->SetTblWhrFNValue(Variant(0));
        company_->SetZelvar_Modul(301);
        company_->SetZelvar_Program(24);
    }
    void AddColumns(int count) {
        for (int i = 1; i <= count; ++i) {
            TStrColumn2& column = *grid_.StrColumns()->Add();
            column.DataField = u"ALAN%1"_s.arg(i);
            column.SetTitle(u"Başlık %1"_s.arg(i));
            column.SetWidth(80);
        }
        grid_.InitGrid2();
    }

    CompanySession<BranchSession> company_{{}, npProf};
    TForm form_;
    TestGrid grid_{&form_};
};

}  // namespace

TEST_F(StrGrid2, CellsComeIntoBeingWhenTheyAreWritten) {
    grid_.SetCells(3, 5, u"Ayşe"_s);
    EXPECT_EQ(grid_.RowCount(), 6);
    EXPECT_EQ(grid_.ColCount(), 4);
    EXPECT_EQ(grid_.Cells(3, 5), u"Ayşe");
    EXPECT_EQ(grid_.Cells(1, 99), u"");
    EXPECT_FALSE(grid_.View()->Column(0)->Visible()) << "the column at the side";

    grid_.SetTypedCell(2, 0, ftFloat, u"1.250,5"_s);
    grid_.SetTypedCell(2, 1, ftFloat, u"yok"_s);
    EXPECT_EQ(grid_.View()->Value(0, 2), Variant(1250.5));
    EXPECT_EQ(grid_.Cells(2, 1), u"yok");
    EXPECT_EQ(grid_.View()->Column(2)->Alignment(), TControl::taRightJustify);
    grid_.SetTypedCell(1, 0, ftDateTime, u"15.03.2024"_s);
    EXPECT_EQ(grid_.View()->Value(0, 1), Variant::Date(45366));
    grid_.SetCells(3, 0, u"__@@##__23,1466"_s);
    EXPECT_EQ(grid_.View()->DisplayText(0, *grid_.View()->Column(3)), u"Gönder");
    grid_.SetCells(3, 0, u"__@@##__x"_s);
    EXPECT_EQ(grid_.View()->DisplayText(0, *grid_.View()->Column(3)), u"__@@##__x");
    grid_.ClearAllLines();
    EXPECT_EQ(grid_.RowCount(), 0);
}

TEST_F(StrGrid2, ListsWhatIsChecked) {
    grid_.StrColumns()->Add()->CustomColType = TStrColumn2::ctCheckBox;
    grid_.StrColumns()->Add()->SetTitle(u"Kod"_s);
    grid_.InitGrid2();
    for (const QString& code : {u"A'1"_s, u"B2"_s, u"C3"_s}) grid_.SetCells(2, grid_.RowCount(), code);
    grid_.View()->Column(2)->SetFilterText(u"b"_s);
    grid_.CheckAllValue(true, 1);
    grid_.View()->ClearFilter();
    grid_.CheckRowValue(true, 1, 0);
    const auto checked = grid_.GetCheckedValueList(1, 2, true);
    ASSERT_EQ(checked.size(), 2);
    EXPECT_EQ(checked[0].Text, u"'A''1'");
    EXPECT_EQ(checked[1].Record, 1);

    form_.Show();
    Settle();
    grid_.View()->FocusRecord(2, 1);
    grid_.SetFocus();
    static_cast<TControl&>(grid_).DblClick();
    EXPECT_EQ(grid_.View()->Value(2, 1), Variant(true)) << "nothing was in it";
}

TEST_F(StrGrid2, KeepsALayoutForEachUserAndIgnoresOneThatDoesNotFit) {
    AddColumns(5);
    const auto firstTitle = [&] { return grid_.View()->Column(1)->Caption(); };
    grid_.View()->Column(5)->SetIndex(1);
    grid_.Item(u"Görünüm Ayarları "_s)->Find(u"Görünümü Sakla")->Click();
    EXPECT_EQ(grid_.LayoutRegName(),
              u"ZCXGRIDVIEW_%1_Liste_DENEME_%2_301_24"_s.arg(company_->DataBaseName()).arg(company_->ZelvarPrgId()));
    grid_.View()->Column(1)->SetIndex(5);
    EXPECT_EQ(firstTitle(), u"Başlık 1");
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 5");
    EXPECT_EQ(grid_.StrColumns()->Item(4)->OrderIndex, 1);

    grid_.View()->Column(1)->SetIndex(5);
    grid_.View()->CreateColumn();
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 1") << "there is a sixth column now";
    delete grid_.View()->Column(6);
    company_->SetZelvar_User_Name(u"VELİ"_s);
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 1") << "it is another user's";
    company_->SetZelvar_User_Name(u"DENEME"_s);
    grid_.Item(u"Görünüm Ayarları "_s)->Find(u"Standart Görünüm")->Click();
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 1");
}

TEST_F(StrGrid2, GoesToTheSpreadsheetOfThoseWhoMay) {
    AddColumns(2);
    grid_.SetCells(1, 0, u"Çiğdem"_s);
    const OpenedDocuments opened;
    grid_.Item(u"Gönder"_s)->Find(u"Excel")->Click();
    ASSERT_EQ(opened.targets.size(), 1);
    EXPECT_TRUE(opened.targets[0].endsWith(u"}.xlsx"));
    EXPECT_TRUE(QFile::exists(opened.targets[0]));
    company_->SetAdminMi(false);
    Answers answers;
    answers.Box(mrOk);
    grid_.Item(u"Gönder"_s)->Find(u"Excel")->Click();
    EXPECT_EQ(answers.Shown, QStringList(u"Excel'e gönderme yetkiniz yok!"_s));
    EXPECT_EQ(opened.targets.size(), 1);
    EXPECT_EQ(grid_.ExportToFile(u"/no/such/folder/a.txt"_s), u"");

    TMenuItem& filterRow = *grid_.Item(u"Filtre Satırı"_s);
    const int items = grid_.PopupMenu()->Items()->Count();
    filterRow.Click();
    EXPECT_TRUE(grid_.View()->FilterRow());
    EXPECT_TRUE(filterRow.Checked());
    grid_.Item(u"Gruplama"_s)->Click();
    EXPECT_TRUE(grid_.View()->GroupByBox());
    EXPECT_EQ(grid_.PopupMenu()->Items()->Count(), items) << "its items are added once";
}
