#include "framework/grids/zelvar_grid2.h"

#include <gtest/gtest.h>

#include <QCoreApplication>

#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "platform/controls/form.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

class BranchSession : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"SUBE_KODU"_s; }
};

class AsyncGrid : public testing::Test {
protected:
    static QString Group(int number) { return u"G%1"_s.arg(number, 5, 10, QChar(u'0')); }

    void Fill(int groups) {
        SqlDriver& driver = company_.Database.Driver();
        driver.Begin();
        for (int i = 1; i <= groups; ++i)
            driver.Execute(u"INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES (?, ?)"_s,
                           std::vector<Variant>{Group(i), u"Şube %1"_s.arg(i)});
        driver.Commit();
        source_->TableName = u"PERGRUP"_s;
        source_->MasterFields()->Add(u"GRUP_KOD"_s);
        source_->SQL()->SetText(u"SELECT * FROM PERGRUP"_s);
        source_->AfterUpdateOpr = TXQuery::auNone;
        source_->DeleteWarning = false;
        company_->SetTblWhrFNValue(Variant(0));
        form_->SetBounds(0, 0, 400, 400);
        grid_->SetName(u"Gruplar"_s);
        grid_->SetParent(form_.get());
        grid_->SetAlign(TControl::alClient);
        TStrColumn2& column = *grid_->StrColumns()->Add();
        column.DataField = u"GRUP_ISIM"_s;
        column.SetTitle(u"Grup"_s);
        column.SetWidth(150);
        TStrColumn2& length = *grid_->StrColumns()->Add();
        length.DataField = u"UZUNLUK"_s;
        grid_->SQL()->SetText(u"SELECT GRUP_KOD, GRUP_ISIM, LEN(GRUP_ISIM) UZUNLUK FROM PERGRUP ORDER BY GRUP_KOD"_s);
        grid_->SetSourceQuery(source_);
        form_->Show();
        Settle();
        source_->Open();
    }
    void WaitForRows() {
        for (int i = 0; i < 1000 && (grid_->IsLoadingRows() || grid_->RowCount() == 0); ++i) Settle();
    }
    int RecordOf(int group) const {
        const int key = grid_->ColumnIndexByFieldName(u"GRUP_KOD"_s);
        for (int record = 0; record < grid_->RowCount(); ++record)
            if (grid_->Cells(key, record) == Group(group)) return record;
        return -1;
    }
    QString NameAt(int record) const { return grid_->Cells(grid_->ColumnIndexByFieldName(u"GRUP_ISIM"_s), record); }
    QString Edited() const { return source_->FieldByName(u"GRUP_KOD")->AsString(); }

    CompanySession<BranchSession> company_{{}, npProf};
    std::unique_ptr<TForm> form_{CreateComponent<TForm>()};
    TXQuery* source_ = TXQuery::CreateWithDSSupport(form_.get(), true);
    TZelvarGrid2* grid_ = new TZelvarGrid2(form_.get());
};

}  // namespace

TEST_F(AsyncGrid, ShowsTheFirstRowsWhileOthersAreComing) {
    Fill(20000);
    EXPECT_EQ(grid_->RowCount(), 0);
    QCoreApplication::sendPostedEvents();
    EXPECT_EQ(grid_->RowCount(), 250);
    EXPECT_TRUE(grid_->IsLoadingRows());
    EXPECT_FALSE(grid_->AsyncBinding) << "the next load runs at once";
    // The form goes on reading its records meanwhile.
    EXPECT_TRUE(source_->FindKey({Variant(Group(3))}));
    WaitForRows();
    ASSERT_EQ(grid_->RowCount(), 20000);
    EXPECT_EQ(NameAt(19999), u"Şube 20000");
    EXPECT_FALSE(grid_->View()->Column(grid_->ColumnIndexByFieldName(u"GRUP_KOD"_s))->Visible())
        << "the key is there, but not shown";
    grid_->Refresh();
    EXPECT_FALSE(grid_->IsLoadingRows());
    EXPECT_EQ(grid_->RowCount(), 20000);
}

TEST_F(AsyncGrid, MayCloseWhileRowsAreComing) {
    Fill(5000);
    QCoreApplication::sendPostedEvents();
    ASSERT_TRUE(grid_->IsLoadingRows());
    form_.reset();
    Settle();
}

TEST_F(AsyncGrid, FollowsWhatTheFormStoresWithoutReadingAgain) {
    Fill(30);
    WaitForRows();
    const int length = grid_->ColumnIndexByFieldName(u"UZUNLUK"_s);
    grid_->SetCells(length, 7, u"99"_s);  // would be gone after another load
    std::vector<int> written;
    grid_->OnWriteData = [&](int record) { written.push_back(record); };

    for (const auto then : {TXQuery::auNone, TXQuery::auNext}) {
        source_->AfterUpdateOpr = then;
        ASSERT_TRUE(source_->FindKey({Variant(Group(5))}));
        source_->FieldByName(u"GRUP_ISIM")->SetAsString(u"Çorlu: %1\r\nGRUP_KOD:x"_s.arg(int(then)));
        source_->Post();
        EXPECT_EQ(NameAt(4), u"Çorlu: %1\r\nGRUP_KOD:x"_s.arg(int(then)));
        EXPECT_EQ(NameAt(5), u"Şube 6");
    }
    ASSERT_TRUE(source_->FindKey({Variant(Group(10))}));
    source_->Delete();
    EXPECT_EQ(RecordOf(10), -1);
    EXPECT_EQ(grid_->RowCount(), 29);
    EXPECT_EQ(grid_->Cells(length, 7), u"99");

    source_->Insert();
    source_->FieldByName(u"GRUP_KOD")->SetAsString(u"G00010A"_s);
    source_->FieldByName(u"GRUP_ISIM")->SetAsString(u"Yeni"_s);
    source_->Post();
    EXPECT_EQ(grid_->RowCount(), 30);
    EXPECT_EQ(NameAt(9), u"Yeni");
}

TEST_F(AsyncGrid, LeadsTheFormAndIsLedByIt) {
    source_->AfterOpenOpr = TXQuery::aoFirst;
    Fill(30);
    EXPECT_EQ(Edited(), Group(1));
    source_->Next();
    EXPECT_EQ(Edited(), Group(2)) << "the form has its records before the grid has its rows";
    WaitForRows();
    EXPECT_EQ(grid_->SelectedRecord(), 1);
    source_->FindKey({Variant(Group(12))});
    EXPECT_EQ(grid_->SelectedRecord(), 11);
    grid_->View()->Column(1)->SetSortOrder(TcxGridColumn::soDescending);
    source_->Next();
    EXPECT_EQ(Edited(), Group(11)) << "the navigator moves in the order that is seen";
    source_->Last();
    EXPECT_EQ(Edited(), Group(1));
    source_->First();
    EXPECT_EQ(Edited(), Group(9)) << "Şube 9 is the last of the alphabet";
    source_->Prior();
    EXPECT_EQ(Edited(), Group(9));

    int navigated = 0;
    grid_->AfterNavigate = [&](TObject*) { ++navigated; };
    DoubleClickAt(*grid_, 60, 60);
    EXPECT_EQ(Edited(), Group(grid_->SelectedRecord() + 1));
    EXPECT_EQ(navigated, 1);
    grid_->View()->FocusRecord(20);
    grid_->SetFocus();
    Press("Space");
    EXPECT_EQ(Edited(), Group(21));

    ASSERT_TRUE(grid_->ShowZelEdit(60));
    Type(u"ube 17"_s);
    Press("Return");
    EXPECT_EQ(Edited(), Group(17));
    EXPECT_EQ(grid_->SelectedRecord(), 16);
}

TEST_F(AsyncGrid, HasTheColumnsThatUsersAdded) {
    const auto add = [this](const QString& field, const QString& query, int branch) {
        company_.Database.Driver().Execute(
            u"INSERT INTO GRIDCUSTOMCOLUMN (CONTROLNAME, COLUMNCAPTION, FIELDNAME, COLUMNQUERY, COLUMNWIDTH, ZDS, "
            u"SUBE_KODU) "
            u"VALUES ('TForm.Gruplar', ?, ?, ?, 90, 0, ?)"_s,
            std::vector<Variant>{field + u" Başlığı"_s, field, query, branch});
    };
    add(u"ILK"_s, u"SELECT MIN(G.GRUP_KOD) FROM PERGRUP G WHERE G.GRUP_KOD<=PERGRUP.GRUP_KOD"_s, -1);
    add(u"BASKA"_s, u"1"_s, 7);  // of another branch
    Fill(3);
    WaitForRows();
    const int column = grid_->ColumnIndexByFieldName(u"ZCF_ILK"_s);
    ASSERT_GT(column, 0);
    EXPECT_EQ(grid_->View()->Column(column)->Caption(), u"ILK Başlığı");
    EXPECT_EQ(grid_->Cells(column, 2), Group(1));
    EXPECT_EQ(grid_->ColumnIndexByFieldName(u"ZCF_BASKA"_s), -1);
}
