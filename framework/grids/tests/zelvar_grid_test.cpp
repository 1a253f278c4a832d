/*
 * Drives a grid on a table of numbered groups and checks which rows it shows, which record it
 * marks and where the form's query stands. Open fills the table, ties the grid to the form's query
 * and opens that query, which also activates the grid, so each test calls it before touching the
 * grid. From there control runs both ways: moving the query moves the mark, while clicks and
 * searches in the grid move the query. The last two tests replace the form's query, or the grid's
 * own, with another one.
 */
#include "framework/grids/zelvar_grid.h"

#include <gtest/gtest.h>

#include <QAbstractScrollArea>
#include <QFile>
#include <QScrollBar>

#include "framework/controls/zel_edit.h"
#include "framework/data/zel_com_query.h"
#include "framework/grids/str_grid_export.h"
#include "framework/grids/tests/groups_company.h"
#include "platform/controls/form.h"
#include "tests/support/opened_documents.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

// The grid shows ten of up to 250 groups. Each test runs with a SELECT that the grid reads page by page, and with one
// that it can't.
class QueryGrid : public testing::TestWithParam<QString> {
protected:
    static QString Group(int number) { return GroupsCompany::Group(number); }

    // The grid gets its source, columns and statement before the source opens, because opening the
    // source is what activates the grid. Eleven rows are one title row and ten groups.
    void Open(int groups) {
        company_.AddGroups(groups);
        GroupsCompany::SetUpGroupQuery(source_);
        source_.AfterOpenOpr = TXQuery::aoFirst;
        source_.AfterInsertOpr = TXQuery::aiNone;

        form_.SetBounds(0, 0, 400, 400);
        grid_.SetParent(&form_);
        grid_.SetAlign(TControl::alClient);
        grid_.WMSizeEnabled = false;
        grid_.SetRowCount(11);
        grid_.SetColCount(3);
        for (const QString& field : {u"GRUP_KOD"_s, u"GRUP_ISIM"_s}) grid_.StrColumns()->Add()->DataField = field;
        grid_.SetSourceQuery(&source_);
        grid_.SQL()->SetText(GetParam());
        source_.Open();
    }
    // First and last group on the page, such as G00001-G00010; row 0 holds the titles.
    QString Rows() const { return grid_.Cells(1, 1) + u'-' + grid_.Cells(1, 10); }
    // The tests meet only three values: 0 on the first page, 1000 on the last and 500 anywhere
    // between. It doesn't tell how far down the grid is.
    int Position() const { return static_cast<QAbstractScrollArea*>(grid_.Widget())->verticalScrollBar()->value(); }
    // Column 0 holds the mark. The result is -1 when no shown row has it, as when the grid doesn't
    // follow the form.
    int MarkedRow() const {
        for (int row = 1; row < grid_.RowCount(); ++row)
            if (grid_.Cells(0, row) == u">>") return row;
        return -1;
    }

    GroupsCompany company_;
    // Declared before the query and the grid, which both take its address; members are destroyed
    // in reverse order, so the grid goes first.
    TForm form_;
    TXQuery& source_ = *TXQuery::CreateWithDSSupport(&form_, true);
    TZelvarGrid grid_{&form_};
};

}  // namespace

// Both statements must give the same groups in the same order, since the expected rows are shared.
INSTANTIATE_TEST_SUITE_P(Statements, QueryGrid,
                         testing::Values(u"SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP"_s,
                                         u"SELECT G.GRUP_KOD, G.GRUP_ISIM FROM PERGRUP G ORDER BY G.GRUP_KOD"_s));

TEST_P(QueryGrid, ScrollsThroughQueryByLineAndPage) {
    Open(250);
    ASSERT_TRUE(grid_.Active());
    EXPECT_EQ(Rows(), u"G00001-G00010");
    EXPECT_EQ(Position(), 0);
    // The operation is added to the message because the calls share these lines and a failure
    // would not show which step broke.
    const auto expect = [&](TGridOperation operation, const char16_t* rows, int position) {
        grid_.RetrieveData(operation);
        EXPECT_EQ(Rows(), rows) << operation;
        EXPECT_EQ(Position(), position) << operation;
    };
    expect(goPageDown, u"G00011-G00020", 500);
    // The current row isn't at the lower edge yet, so a line down leaves the page as it is. From
    // row 10 the same operation scrolls by one group, to G00012-G00021.
    expect(goLineDown, u"G00011-G00020", 500);
    grid_.SetRow(10);
    expect(goLineDown, u"G00012-G00021", 500);
    // The upper edge works likewise: from row 1 each line up scrolls by one group.
    grid_.SetRow(1);
    expect(goLineUp, u"G00011-G00020", 500);
    expect(goLineUp, u"G00010-G00019", 500);
    // Ten rows up from G00010 would pass the start, so the page stops at G00001 and further steps
    // up change nothing.
    expect(goPageUp, u"G00001-G00010", 0);
    expect(goLineUp, u"G00001-G00010", 0);
    expect(goBottom, u"G00241-G00250", 1000);
    EXPECT_EQ(grid_.Row(), 10);
    expect(goPageDown, u"G00241-G00250", 1000);
    expect(goPageUp, u"G00231-G00240", 500);
    expect(goTop, u"G00001-G00010", 0);

    form_.Show();
    Settle();
    grid_.SetFocus();
    Press("PgDown");
    EXPECT_EQ(Rows(), u"G00011-G00020");
    Press("Ctrl+End");
    EXPECT_EQ(Rows(), u"G00241-G00250");
    Press("PgUp");
    // PgUp leads from G00241 to G00231, and Up scrolls at once because the current row is the
    // first.
    Press("Up");
    EXPECT_EQ(Rows(), u"G00230-G00239");
    // Nine steps go from row 1 to row 10, and the other two scroll, from G00230-G00239 to
    // G00232-G00241.
    for (int i = 0; i < 11; ++i) Press("Down");
    EXPECT_EQ(Rows(), u"G00232-G00241");
    Press("Ctrl+Home");
    EXPECT_EQ(Rows(), u"G00001-G00010");
}

TEST_P(QueryGrid, PageDownChangesNothingWhenAllRowsFit) {
    Open(5);
    grid_.RetrieveData(goPageDown);
    EXPECT_EQ(grid_.Cells(1, 1), Group(1));
    EXPECT_EQ(grid_.Cells(1, 5), Group(5));
    // Rows below the last group stay empty instead of repeating groups.
    EXPECT_EQ(grid_.Cells(1, 6), u"");
}

TEST_P(QueryGrid, ExportSendsAllRecordsAndKeepsPosition) {
    const OpenedDocuments opened;
    Open(250);
    grid_.RetrieveData(goPageDown);
    // Row 4 of the second page, G00014, is a place that an export reading from the first record to
    // the last could easily lose.
    grid_.SetRow(4);
    SendStringGrid(grid_, 2);
    EXPECT_EQ(Rows(), u"G00011-G00020");
    EXPECT_EQ(grid_.Row(), 4);
    // Stops the test here when nothing was opened, since the next line reads the first target.
    ASSERT_EQ(opened.targets.size(), 1);
    QFile file(opened.targets[0]);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QString page = QString::fromUtf8(file.readAll());
    // Exactly one match finds both groups that were skipped and groups sent twice where two pages
    // meet. The codes have a fixed width, so G00001 is not also found in G00010.
    for (int number = 1; number <= 250; ++number) EXPECT_EQ(page.count(Group(number)), 1) << number;
}

TEST_P(QueryGrid, MarksRecordThatFormEdits) {
    Open(250);
    EXPECT_EQ(MarkedRow(), 1);
    source_.Next();
    EXPECT_EQ(MarkedRow(), 2);
    // Group 100 is not on the first page, so the grid has to fetch other rows. The test asks for
    // the marked row, as it doesn't prescribe where on the page the group lands.
    source_.FindKey({Variant(Group(100))});
    EXPECT_EQ(grid_.Cells(1, MarkedRow()), Group(100));
    source_.Last();
    EXPECT_EQ(Rows(), u"G00241-G00250");

    source_.FindKey({Variant(Group(100))});
    source_.FieldByName(u"GRUP_ISIM")->SetAsString(u"Çorlu"_s);
    source_.Post();
    bool shown = false;
    for (int row = 1; row <= 10; ++row) shown |= grid_.Cells(2, row) == u"Çorlu";
    EXPECT_TRUE(shown) << "what was stored is shown";
    source_.Close();
    EXPECT_FALSE(grid_.Active());
}

TEST_P(QueryGrid, ClickingRowShowsItsRecordInForm) {
    Open(250);
    form_.Show();
    Settle();
    grid_.RetrieveData(goPageDown);
    int actions = 0;
    grid_.OnDblClick = [&](TObject*) { ++actions; };
    // On the second page row n shows group 10 + n, so row 3 stands for G00013.
    const auto expect = [&](int row) {
        EXPECT_EQ(source_.FieldByName(u"GRUP_KOD")->AsString(), Group(10 + row));
        EXPECT_EQ(Rows(), u"G00011-G00020") << "the grid stays";
        EXPECT_EQ(MarkedRow(), row);
        EXPECT_EQ(grid_.Row(), row);
    };
    // The points can be reused because the page must not scroll between the clicks.
    const QPoint third = grid_.CellRect(1, 3).center(), fifth = grid_.CellRect(1, 5).center();
    ClickAt(grid_, third.x(), third.y());
    expect(3);
    EXPECT_TRUE(grid_.Focused());
    EXPECT_EQ(actions, 0);
    DoubleClickAt(grid_, fifth.x(), fifth.y());
    expect(5);
    EXPECT_EQ(actions, 1);

    source_.FieldByName(u"GRUP_ISIM")->SetAsString(u"Çorlu"_s);
    ClickAt(grid_, fifth.x(), fifth.y());  // the record stays, so no question is asked
    Answers user;
    // The answer is set before the click that raises the question. No keeps the record and the
    // unsaved name; Yes lets the form move to the clicked row.
    user.Box(mrNo);
    ClickAt(grid_, third.x(), third.y());
    expect(5);
    EXPECT_EQ(source_.FieldByName(u"GRUP_ISIM")->AsString(), u"Çorlu");
    user.Box(mrYes);
    ClickAt(grid_, third.x(), third.y());
    expect(3);
}

TEST_P(QueryGrid, ColumnSearchShowsFoundRecordInForm) {
    Open(250);
    form_.Show();
    Settle();
    const QPoint title = grid_.CellRect(2, 0).center();
    // Clicking a title opens the grid's editor for that column; Return starts the search. The
    // result is the code of the record on which the form then stands.
    const auto search = [&](const QString& text) {
        ClickAt(grid_, title.x(), title.y());
        EXPECT_TRUE(grid_.ZelEdit()->Focused());
        Type(text);
        Press("Return");
        return source_.FieldByName(u"GRUP_KOD")->AsString();
    };
    // The text also occurs in the names of groups 170 to 179, and the first match wins. With the
    // filter below, group 17 drops out and the first match is 170.
    EXPECT_EQ(search(u"ube 17"_s), Group(17));
    EXPECT_EQ(grid_.Cells(1, MarkedRow()), Group(17));
    grid_.SQLFilter = u"GRUP_KOD>'G00100'"_s;
    EXPECT_EQ(search(u"ube 17"_s), Group(170));
    EXPECT_TRUE(company_.TimesSent(
        u"SELECT \r\nTOP 1\r\nGRUP_KOD\r\n FROM PERGRUP\r\n WHERE GRUP_ISIM LIKE '%ube 17%'\r\nAND (GRUP_KOD>'G00100')"_s));
    Answers user;
    user.Box(mrOk);
    // The quote is searched for as plain text. Nothing matches, so a message appears and the form
    // stays on group 170.
    EXPECT_EQ(search(u"' OR 1=1 --"_s), Group(170));
    EXPECT_EQ(user.Shown, QStringList(u"Kayıt bulunamadı!"_s));

    source_.FieldByName(u"GRUP_ISIM")->SetAsString(u"Çorlu"_s);
    user.Box(mrNo);
    EXPECT_EQ(search(u"ube 180"_s), Group(170));
    EXPECT_EQ(source_.FieldByName(u"GRUP_ISIM")->AsString(), u"Çorlu") << "unsaved input stays";
    user.Box(mrYes);
    EXPECT_EQ(search(u"ube 180"_s), Group(180));
}

TEST_P(QueryGrid, FollowsAnAutomationQueryAndShowsItsClone) {
    Open(250);
    const auto automation = std::make_shared<TZelComQuery>(nullptr, GetThreadStackGlobal());
    TXQuery& source = automation->Query();
    GroupsCompany::SetUpGroupQuery(source);
    grid_.SetSourceCQuery(automation);
    // Taking a source that is still closed deactivates the grid; it fills when that source opens.
    EXPECT_FALSE(grid_.Active());
    source.Open();
    EXPECT_EQ(Rows(), u"G00001-G00010");
    EXPECT_EQ(grid_.GridCQuery(), grid_.LocalCQuery());
    source.FindKey({Variant(Group(100))});
    source_.Last();
    EXPECT_EQ(grid_.Cells(1, MarkedRow()), Group(100)) << "the form's query is not followed meanwhile";

    grid_.SetSourceCQuery(nullptr);
    EXPECT_EQ(automation->CQEvents(), nullptr);
    // The form's query was left on group 250, so one step back must mark 249. This shows that the
    // grid follows it again.
    source_.Prior();
    EXPECT_EQ(grid_.Cells(1, MarkedRow()), Group(249));
}

TEST_P(QueryGrid, ShowsGivenQueryWithoutFollowingForm) {
    Open(250);
    const auto given = std::make_shared<TZelComQuery>(nullptr, GetThreadStackGlobal());
    given->Query().SQL()->SetText(u"SELECT GRUP_KOD FROM PERGRUP ORDER BY GRUP_KOD DESC"_s);
    grid_.SetLocalCQuery(given);
    // With the grid's own statement emptied, the rows come from the given query, whose descending
    // order shows in the result.
    grid_.SQL()->Clear();
    grid_.SetActive(true);
    source_.Last();
    EXPECT_EQ(Rows(), u"G00250-G00241");
    EXPECT_EQ(MarkedRow(), -1);
    // Twenty groups now fit below the titles, so row 20 holds 250 - 19 = 231 once the rows are
    // read again.
    grid_.SetRowCount(21);
    grid_.RetrieveData(goTop);
    EXPECT_EQ(grid_.Cells(1, 20), Group(231));
}
