/*
 * Runs a TZelvarGrid2 beside the query that a form edits, and checks that the two stay in step.
 * The grid loads the rows of its own statement, at first in the background, while source_ holds
 * the records of the form. Moves and changes made through source_ are carried over to the grid;
 * Space, a double click or a search in the grid moves source_ in return. Because the first load is
 * asynchronous, tests wait for the rows or let pending events run before they look at them.
 */
#include "framework/grids/zelvar_grid2.h"

#include <gtest/gtest.h>

#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/zel_com_query.h"
#include "framework/foundation/messages.h"
#include "framework/grids/tests/groups_company.h"
#include "platform/components/messages.h"
#include "platform/controls/form.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

// The limit 'H' lets in keys such as G00001, F1 and A but not Z. UZUNLUK is computed by the
// database, so its value shows whether a row was read through this statement.
const QString GroupsSql = u"SELECT GRUP_KOD, GRUP_ISIM, LEN(GRUP_ISIM) UZUNLUK FROM PERGRUP WHERE GRUP_KOD < 'H'"_s;

class AsyncGrid : public testing::Test {
protected:
    AsyncGrid() {
        GroupsCompany::SetUpGroupQuery(*source_);
        form_->SetBounds(0, 0, 400, 400);
        grid_->SetName(u"Gruplar"_s);
        grid_->SetParent(form_.get());
        grid_->SetAlign(TControl::alClient);
        TStrColumn2& column = *grid_->StrColumns()->Add();
        column.DataField = u"GRUP_ISIM"_s;
        column.SetTitle(u"Grup"_s);
        column.SetWidth(150);
        grid_->StrColumns()->Add()->DataField = u"UZUNLUK"_s;
        grid_->SQL()->SetText(GroupsSql);
        grid_->SetSourceQuery(source_);
        form_->Show();
        Settle();
    }
    // Handlers set by a test refer to its local variables, which are gone by now, and the grid
    // could still call them while the form is destroyed. If the test has already destroyed the
    // form, grid_ points to nothing usable and must not be touched.
    ~AsyncGrid() override {
        if (!form_) return;
        grid_->OnAfterScroll.Clear();
        grid_->OnWriteData.Clear();
    }
    static QString Group(int number) { return GroupsCompany::Group(number); }

    // Starts loading. No row has arrived when this returns.
    void StartLoading(int groups) {
        company_.AddGroups(groups);
        source_->Open();
        // 0 sets no limit; a call with 300 stops at 300 rows.
        grid_->RetrieveData(0);
    }
    void Load(int groups) {
        StartLoading(groups);
        grid_->WaitForRows();
        Settle();
        // From here on LoadCount() counts reloads only, so tests that use Load() expect 0 where
        // those that use StartLoading() expect 1.
        company_.Recorder.Clear();
    }
    int LoadCount() const { return company_.TimesSent(GroupsSql); }
    // Returns the position in load order, counted from 0, or -1 if the group isn't in the grid.
    // Sorting on screen doesn't change it.
    int RecordOf(const QString& group) const {
        const int key = grid_->ColumnIndexByFieldName(u"GRUP_KOD"_s);
        for (int record = 0; record < grid_->RowCount(); ++record)
            if (grid_->Cells(key, record) == group) return record;
        return -1;
    }
    // The group must be in the grid, since a -1 from RecordOf would be passed on to Cells.
    QString NameOf(const QString& group) const {
        return grid_->Cells(grid_->ColumnIndexByFieldName(u"GRUP_ISIM"_s), RecordOf(group));
    }
    QString EditedGroup() const { return source_->FieldByName(u"GRUP_KOD")->AsString(); }
    // Seeking moves the form to the record first, and after Post the AfterUpdateOpr setting
    // decides where the form ends up.
    void Change(const QString& group, QStringView field, const QString& value) {
        ASSERT_TRUE(source_->FindKey({Variant(group)}));
        source_->FieldByName(field)->SetAsString(value);
        source_->Post();
    }
    void Delete(const QString& group) {
        ASSERT_TRUE(source_->FindKey({Variant(group)}));
        source_->Delete();
    }
    void Insert(const QString& group, const QString& name) {
        source_->Insert();
        source_->FieldByName(u"GRUP_KOD")->SetAsString(group);
        source_->FieldByName(u"GRUP_ISIM")->SetAsString(name);
        source_->Post();
    }

    GroupsCompany company_;
    std::unique_ptr<TForm> form_{CreateComponent<TForm>()};
    // Like the grid, this query is owned by form_, so both pointers are dead once a test resets
    // the form.
    TXQuery* source_ = TXQuery::CreateWithDSSupport(form_.get(), true);
    TZelvarGrid2* grid_ = new TZelvarGrid2(form_.get());
};

}  // namespace

TEST_F(AsyncGrid, ShowsFirstRowsBeforeAllAreLoaded) {
    std::vector<int> counts;
    grid_->OnAfterScroll = [&](TObject*) { counts.push_back(grid_->RowCount()); };
    StartLoading(20000);
    EXPECT_TRUE(grid_->IsLoadingRows());
    // The grid has no rows yet, so it has to remember this position: after loading, its selected
    // record is 14999, counted from 0.
    EXPECT_TRUE(source_->FindKey({Variant(Group(15000))})) << "the form goes on meanwhile";
    EXPECT_EQ(grid_->RowCount(), 0);
    WaitUntil([&] { return !grid_->IsLoadingRows(); }, Serving::Everything);
    // The first 250 rows are shown as a batch of their own before the rest arrives.
    EXPECT_GE(std::ranges::count(counts, 250), 1);
    ASSERT_EQ(grid_->RowCount(), 20000);
    EXPECT_EQ(LoadCount(), 1);
    EXPECT_EQ(NameOf(Group(20000)), u"Şube 20000");
    EXPECT_EQ(grid_->SelectedRecord(), 14999);
    EXPECT_FALSE(grid_->View()->Column(grid_->ColumnIndexByFieldName(u"GRUP_KOD"_s))->Visible())
        << "the key is there, but not shown";

    grid_->Refresh();
    EXPECT_FALSE(grid_->IsLoadingRows()) << "the second load runs at once";
    EXPECT_EQ(grid_->RowCount(), 20000);
    grid_->RetrieveData(300);
    EXPECT_EQ(grid_->RowCount(), 300);
}

TEST_F(AsyncGrid, CanCloseWhileRowsAreLoading) {
    StartLoading(20000);
    // Closes the grid from within its own event, at the first batch. The 250 rows stay, and
    // nothing may be appended afterwards.
    grid_->OnAfterScroll = [&](TObject*) { grid_->SetActive(false); };
    WaitUntil([&] { return !grid_->Active(); }, Serving::Everything);
    Settle();
    EXPECT_EQ(grid_->RowCount(), 250);

    grid_->OnAfterScroll.Clear();
    // A second load would otherwise run at once, and the form could not be destroyed in the middle
    // of it.
    grid_->AsyncBinding = true;
    grid_->SetActive(true);
    grid_->RetrieveData(0);
    ASSERT_TRUE(grid_->IsLoadingRows());
    form_.reset();
    // Events left over from the load run here and must not reach the deleted grid.
    Settle();
}

TEST_F(AsyncGrid, FormCanCloseDuringSlowStatement) {
    // With 5000 groups the three tables combine to 5000 * 5000 * 5000 = 125 billion rows, so the
    // statement is still running when the form is destroyed.
    const QString endless =
        u"SELECT MAX(A.GRUP_ISIM + B.GRUP_ISIM + C.GRUP_ISIM) FROM PERGRUP A, PERGRUP B, PERGRUP C"_s;
    grid_->SQL()->SetText(endless);
    StartLoading(5000);
    WaitUntil([&] { return company_.TimesSent(endless); }, Serving::Everything);
    form_.reset();
    Settle();
}

TEST_F(AsyncGrid, FailingStatementRaisesWarning) {
    grid_->SQL()->SetText(u"SELECT YOK FROM PERGRUP"_s);
    StartLoading(1);
    // The statement fails in the background, and the error comes out where the rows are waited
    // for. Without AsyncBinding, Refresh itself throws it.
    EXPECT_THROW(grid_->WaitForRows(), EZelvarWarning);
    EXPECT_FALSE(grid_->IsLoadingRows());
    grid_->AsyncBinding = false;
    try {
        grid_->Refresh();
        ADD_FAILURE();
    } catch (const EZelvarWarning& warning) {
        EXPECT_TRUE(warning.Message().startsWith(u"XGrid - Open \r\n"));
    }
}

TEST_F(AsyncGrid, ShowsRowsOfOpenTransaction) {
    source_->Open();
    ConnTransaction transaction;
    // The row is still part of the open transaction when the grid loads, and it must be shown all
    // the same.
    TXQuery(nullptr).Execute(u"INSERT INTO PERGRUP (GRUP_KOD) VALUES ('A')"_s);
    Settle();
    EXPECT_EQ(grid_->RowCount(), 1);
}

TEST_F(AsyncGrid, ShowsChangesOfFormWithoutReloading) {
    Load(30);
    std::vector<int> written;
    grid_->OnWriteData = [&](int record) { written.push_back(record); };
    int round = 0;
    // In the first round the form moves on after each write, in the second it stays. The rounds
    // start at groups 10 and 20, so they don't touch the same records.
    for (const bool stays : {false, true}) {
        SCOPED_TRACE(stays);
        source_->AfterUpdateOpr = stays ? auNone : auNext;
        source_->AfterInsertOpr = stays ? aiNone : aiInsert;
        source_->AfterDeleteOpr = stays ? adNone : adNext;
        const int first = 10 * ++round;

        // Colon, line break and the name of the key field must come through as plain text of the
        // name.
        const QString name = u"Çorlu: %1\r\nGRUP_KOD:x"_s.arg(round);
        Change(Group(first), u"GRUP_ISIM", name);
        EXPECT_EQ(NameOf(Group(first)), name);
        EXPECT_EQ(NameOf(Group(first + 1)), u"Şube %1"_s.arg(first + 1));
        EXPECT_NE(std::ranges::find(written, RecordOf(Group(first))), written.end());
        // In round 1 group 10 is changed and 11 gets selected; in round 2 group 20 is changed and
        // stays selected.
        EXPECT_EQ(grid_->SelectedRecord(), RecordOf(Group(stays ? first : first + 1)));

        // The key itself changes, so the grid has to find its row by the old key and then show the
        // new one.
        Change(Group(first + 2), u"GRUP_KOD", u"F%1"_s.arg(round));
        EXPECT_EQ(NameOf(u"F%1"_s.arg(round)), u"Şube %1"_s.arg(first + 2));

        Delete(Group(first + 3));
        EXPECT_EQ(RecordOf(Group(first + 3)), -1);
        EXPECT_EQ(grid_->RowCount(), 29);

        // The statement has no ORDER BY, so a new row goes on top whatever its key: in round 2 A'2
        // stands before A'1. The quote in the key must not break the statement that reads the row
        // back.
        Insert(u"A'%1"_s.arg(round), u"Yeni"_s);
        EXPECT_EQ(RecordOf(u"A'%1"_s.arg(round)), 0);
        EXPECT_EQ(grid_->Cells(grid_->ColumnIndexByFieldName(u"UZUNLUK"_s), 0), u"4") << "as the statement gives it";
        EXPECT_EQ(grid_->RowCount(), 30);
    }
    EXPECT_EQ(LoadCount(), 0);
    // Z isn't below 'H', so the record is stored but the grid doesn't take it in.
    Insert(u"Z"_s, u"Listenin dışında"_s);
    EXPECT_EQ(grid_->RowCount(), 30);
}

TEST_F(AsyncGrid, InsertedRecordIsFocusedInOrderOfStatement) {
    source_->TableName = u"GRIDCUSTOMCOLUMN"_s;
    source_->MasterFields()->SetText(u"INCKEYNO"_s);
    source_->SQL()->SetText(u"SELECT * FROM GRIDCUSTOMCOLUMN"_s);
    source_->GetLastRecordId = true;
    source_->SequenceName = u"SEQ"_s;
    grid_->StrColumns()->Item(0)->DataField = u"FIELDNAME"_s;
    grid_->SQL()->SetText(u"SELECT * FROM GRIDCUSTOMCOLUMN ORDER BY FIELDNAME"_s);
    grid_->ShowLastRecord = true;
    for (const QString& name : {u"A"_s, u"C"_s}) company_.AddUserColumn({}, name, {});
    Load(0);
    // No Insert() is needed: the query stands on a new record after opening, so this adds a third
    // row and leaves A and C alone. Here ORDER BY decides the place, between the two.
    source_->FieldByName(u"FIELDNAME")->SetAsString(u"B"_s);
    source_->Post();
    EXPECT_EQ(grid_->Cells(1, 0) + grid_->Cells(1, 1) + grid_->Cells(1, 2), u"ABC");
    EXPECT_EQ(grid_->SelectedRecord(), 1);
}

TEST_F(AsyncGrid, InsertCanMoveFormToFirstOrLastRecord) {
    grid_->SQL()->SetText(GroupsSql + u" ORDER BY GRUP_KOD"_s);
    Load(3);
    source_->AfterInsertOpr = aiLast;
    Insert(Group(9), u"Son"_s);
    EXPECT_EQ(EditedGroup(), Group(9));
    source_->AfterInsertOpr = aiFirst;
    Insert(u"A"_s, u"İlk"_s);
    EXPECT_EQ(EditedGroup(), u"A");
}

TEST_F(AsyncGrid, KeepsChangesMadeWhileRowsAreLoading) {
    StartLoading(20000);
    // The statement is already on its way, so its result may still hold the old name and the
    // deleted record. The changes must win over it. Nothing waits for the rows below, because all
    // of them are there once the changes have been made.
    WaitUntil([&] { return LoadCount() == 1; });
    Change(Group(19990), u"GRUP_ISIM", u"Çorlu"_s);
    Delete(Group(19995));
    EXPECT_EQ(NameOf(Group(19990)), u"Çorlu");
    EXPECT_EQ(grid_->RowCount(), 19999);
}

TEST_F(AsyncGrid, GridAndFormMoveToSameRecord) {
    source_->AfterOpenOpr = aoFirst;
    StartLoading(30);
    EXPECT_EQ(EditedGroup(), Group(1));
    source_->Next();
    EXPECT_EQ(EditedGroup(), Group(2)) << "the form has its records before the grid has its rows";
    grid_->WaitForRows();
    Settle();
    EXPECT_EQ(grid_->SelectedRecord(), 1);
    source_->FindKey({Variant(Group(12))});
    EXPECT_EQ(grid_->SelectedRecord(), 11);
    // Names are sorted as text, so the order on screen is 9, 8, 7, 6, 5, 4, 30, 3, 29 and so on,
    // down to 11, 10 and 1. That is why the record after 12 is 11, the last is 1 and the third row
    // is 7.
    grid_->View()->Column(1)->SetSortOrder(TcxGridColumn::soDescending);
    EXPECT_EQ(grid_->SortedFieldName() + grid_->SortedOrder(), u"GRUP_ISIMDESC");
    source_->Next();
    EXPECT_EQ(EditedGroup(), Group(11)) << "the navigator moves in the order that is seen";
    source_->Last();
    EXPECT_EQ(EditedGroup(), Group(1));
    source_->First();
    EXPECT_EQ(EditedGroup(), Group(9)) << "Şube 9 is the last of the alphabet";
    source_->Prior();
    EXPECT_EQ(EditedGroup(), Group(9));

    int navigated = 0;
    grid_->AfterNavigate = [&](TObject*) { ++navigated; };
    const QRect first = grid_->View()->ColumnAt(60).below;
    // The cell below the title is the first row; two row heights further down is the third.
    const QPoint third =
        grid_->Widget()->mapFromGlobal(grid_->ClientToScreen(first.center() + QPoint(0, 2 * first.height())));
    DoubleClickAt(*grid_, third.x(), third.y());
    EXPECT_EQ(EditedGroup(), Group(7)) << "the third row";
    EXPECT_EQ(navigated, 1);
    // FocusRecord alone doesn't move the form; Space does. Record 20 in load order is group 21.
    grid_->View()->FocusRecord(20);
    grid_->SetFocus();
    Press("Space");
    EXPECT_EQ(EditedGroup(), Group(21));

    ASSERT_TRUE(grid_->ShowZelEdit(60));
    Type(u"ube 17"_s);
    Press("Return");
    EXPECT_EQ(EditedGroup(), Group(17));
    EXPECT_EQ(grid_->SelectedRecord(), 16);
    EXPECT_EQ(LoadCount(), 1);
}

TEST_F(AsyncGrid, UpdatesRecordByAllItsKeyFields) {
    company_.Run(u"CREATE TABLE NOTLAR (A varchar(5), B varchar(5), METIN varchar(20))"_s);
    // The keys '1', '23' and '12', '3' give the same text when joined, so the fields must be
    // compared one by one. The row with NULL must be found too, and b stays in lower case because
    // its record isn't changed.
    company_.Run(u"INSERT INTO NOTLAR VALUES ('1', NULL, 'a'), ('1', '23', 'b'), ('12', '3', 'c'), ('1', 'x', 'd')"_s);
    source_->TableName = u"NOTLAR"_s;
    source_->MasterFields()->SetText(u"A\r\nB"_s);
    source_->SQL()->SetText(u"SELECT * FROM NOTLAR"_s);
    grid_->StrColumns()->Item(0)->DataField = u"NOTLAR.METIN"_s;
    grid_->SetSQL(source_->SQL());
    Load(0);
    const auto change = [&](const std::vector<Variant>& key, const QString& text) {
        ASSERT_TRUE(source_->FindKey(key));
        source_->FieldByName(u"METIN")->SetAsString(text);
        source_->Post();
    };
    change({u"1"_s, u"x"_s}, u"D"_s);
    change({u"12"_s, u"3"_s}, u"C"_s);
    change({u"1"_s, Variant::Null()}, u"A"_s);
    EXPECT_EQ(grid_->Cells(1, 0) + grid_->Cells(1, 1) + grid_->Cells(1, 2) + grid_->Cells(1, 3), u"AbCD");
}

TEST_F(AsyncGrid, FollowsAnAutomationQuery) {
    company_.AddGroups(30);
    const auto automation = std::make_shared<TZelComQuery>(nullptr, GetThreadStackGlobal());
    // From here on the helpers of the fixture work on the query inside the automation object,
    // which the form doesn't own.
    source_ = &automation->Query();
    GroupsCompany::SetUpGroupQuery(*source_);
    source_->Open();
    grid_->SetSourceCQuery(automation);
    grid_->AsyncBinding = false;
    grid_->SetActive(true);
    EXPECT_NE(&grid_->GridDataSource()->Query(), source_);
    source_->Next();
    EXPECT_EQ(grid_->SelectedRecord(), 1);
    Change(Group(5), u"GRUP_ISIM", u"Çorlu"_s);
    Delete(Group(7));
    EXPECT_EQ(NameOf(Group(5)), u"Çorlu");
    EXPECT_EQ(grid_->RowCount(), 29);
    grid_->SelectAndFocusCell(2, 1);
    Press("Space");
    EXPECT_EQ(EditedGroup(), Group(3));

    // The grid has to withdraw its events from the automation object, which lives on and can still
    // be moved through its records.
    form_.reset();
    EXPECT_EQ(automation->CQEvents(), nullptr);
    source_->Last();
    EXPECT_EQ(EditedGroup(), Group(30));
}

TEST_F(AsyncGrid, OutlivesTheQueryThatItFollows) {
    StartLoading(3000);
    // The grid reads through a query of its own, so loading and even a later Refresh go on; only
    // the link to source_ is cleared.
    delete source_;
    grid_->WaitForRows();
    grid_->Refresh();
    EXPECT_EQ(grid_->SourceQuery(), nullptr);
    EXPECT_EQ(grid_->RowCount(), 3000);
}

TEST_F(AsyncGrid, SelectsOnlyShownColumnsAndReportsEachSeenRowOnce) {
    grid_->StrColumns()->Delete(1);
    grid_->RemoveWildCharFromQuery = true;
    // The star is replaced by the column shown plus the key, which the grid needs to find its
    // records. The computed column X stays.
    grid_->SQL()->SetText(u"SELECT *, 2 * 3 X from PERGRUP"_s);
    grid_->AsyncBinding = false;
    std::multiset<int> written;
    grid_->OnWriteData = [&](int record) { written.insert(record); };
    company_.AddGroups(200);
    source_->Open();
    EXPECT_TRUE(company_.TimesSent(u"SELECT GRUP_ISIM,GRUP_KOD, 2 * 3 X FROM PERGRUP"_s));
    // Only one end of the 200 rows is in view after opening, so just one of the two has been
    // reported. After going to both ends the sum is 2: each end once, although one was seen twice,
    // and record 100 not at all.
    EXPECT_EQ(written.count(0) + written.count(199), 1u);
    source_->Last();
    Settle();
    source_->First();
    Settle();
    EXPECT_EQ(written.count(0) + written.count(100) + written.count(199), 2u);
}

TEST_F(AsyncGrid, ShowsTheDetailsOfTheFocusedRecord) {
    company_.Run(u"CREATE TABLE NOTLAR (GRUP varchar(8), METIN varchar(20))"_s);
    company_.Run(u"INSERT INTO NOTLAR VALUES ('G00001', 'a'), ('G00002', 'b'), ('G00002', 'c')"_s);
    TStrColumn2& text = *grid_->StrColumns()->Add();
    text.DataField = u"METIN"_s;
    // Level 1 puts the column into the detail view, so the main view doesn't know it and returns
    // -1 for it below.
    text.Level = 1;
    grid_->MD_DetailSQL = u"SELECT * FROM NOTLAR"_s;
    grid_->MD_DetailKeyFieldNames = u"GRUP"_s;
    Load(3);
    const auto details = [&](int group) {
        source_->FindKey({Variant(Group(group))});
        const TcxGridTableView& view = *grid_->DetailDataView();
        QString texts;
        for (int row = 0; row < view.RowCount(); ++row) texts += view.Value(view.RecordAt(row), 0).ToText();
        return texts;
    };
    EXPECT_EQ(details(2), u"bc");
    // A record without details must empty the view, not keep b and c of the record before.
    EXPECT_EQ(details(3), u"");
    EXPECT_EQ(details(1), u"a");
    EXPECT_EQ(grid_->ColumnIndexByFieldName(u"METIN"_s), -1);
}

TEST_F(AsyncGrid, ReloadKeepsLayoutUntilColumnIsAdded) {
    Load(5);
    grid_->View()->Column(1)->SetSortOrder(TcxGridColumn::soDescending);
    grid_->View()->FocusRecord(3);
    grid_->SaveLayoutGrid();
    // Deleted behind the back of the form. Group 4 moves from record 3 to record 2, and the
    // selection has to follow its key, not its number.
    company_.Run(u"DELETE FROM PERGRUP WHERE GRUP_KOD = 'G00001'"_s);
    grid_->Refresh();
    EXPECT_EQ(grid_->SelectedRecord(), RecordOf(Group(4)));

    grid_->SQL()->SetText(GroupsSql + u" AND 1=1"_s);
    grid_->SetActive(true);
    EXPECT_EQ(grid_->SortedOrder(), u"DESC");
    // A new statement with the same columns kept the sorting; a new column makes the grid drop it.
    grid_->StrColumns()->Add()->DataField = u"GRUP_KOD"_s;
    grid_->Refresh();
    EXPECT_EQ(grid_->SortedOrder(), u"");
}
