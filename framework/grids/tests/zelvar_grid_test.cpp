#include "framework/grids/zelvar_grid.h"

#include <gtest/gtest.h>

#include <QAbstractScrollArea>
#include <QScrollBar>

#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/grids/grid_column_ext.h"
#include "platform/controls/form.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

// Ten rows over groups 1 to 250, through a list that the grid reads by the page, and through one that it cannot.
class QueryGrid : public testing::TestWithParam<QString> {
protected:
    static QString Group(int number) { return u"G%1"_s.arg(number, 4, 10, QChar(u'0')); }

    void Open(int groups) {
        company_.Database.Driver().Begin();
        for (int i = 1; i <= groups; ++i)
            company_.Database.Driver().Execute(u"INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES (?, ?)"_s,
                                               std::vector<Variant>{Group(i), u"Şube %1"_s.arg(i)});
        company_.Database.Driver().Commit();
        source_.TableName = u"PERGRUP"_s;
        source_.MasterFields()->Add(u"GRUP_KOD"_s);
        source_.SQL()->SetText(u"SELECT * FROM PERGRUP"_s);
        source_.AfterOpenOpr = TXQuery::aoFirst;
        source_.AfterInsertOpr = TXQuery::aiNone;
        source_.DeleteWarning = false;

        form_.SetBounds(0, 0, 400, 400);
        grid_.SetParent(&form_);
        grid_.WMSizeEnabled = false;
        grid_.SetRowCount(11);
        grid_.SetColCount(3);
        for (const QString& field : {u"GRUP_KOD"_s, u"GRUP_ISIM"_s}) grid_.StrColumns()->Add()->DataField = field;
        grid_.SetSourceQuery(&source_);
        grid_.SQL()->SetText(GetParam());
        source_.Open();
    }
    QString Rows() const { return grid_.Cells(1, 1) + u'-' + grid_.Cells(1, 10); }
    int Position() const { return static_cast<QAbstractScrollArea*>(grid_.Widget())->verticalScrollBar()->value(); }
    int MarkedRow() const {
        for (int row = 1; row < grid_.RowCount(); ++row)
            if (grid_.Cells(0, row) == u">>") return row;
        return -1;
    }

    CompanySession<> company_;
    TForm form_;
    TXQuery& source_ = *TXQuery::CreateWithDSSupport(&form_, true);
    TZelvarGrid grid_{&form_};
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Statements, QueryGrid,
                         testing::Values(u"SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP"_s,
                                         u"SELECT G.GRUP_KOD, G.GRUP_ISIM FROM PERGRUP G ORDER BY G.GRUP_KOD"_s));

TEST_P(QueryGrid, MovesItsRowsOverTheQuery) {
    Open(250);
    ASSERT_TRUE(grid_.Active());
    EXPECT_EQ(Rows(), u"G0001-G0010");
    EXPECT_EQ(Position(), 0);
    const auto expect = [&](TGridOperation operation, const char16_t* rows, int position) {
        grid_.RetrieveData(operation);
        EXPECT_EQ(Rows(), rows) << operation;
        EXPECT_EQ(Position(), position) << operation;
    };
    expect(goPageDown, u"G0011-G0020", 500);
    expect(goLineDown, u"G0011-G0020", 500);
    grid_.SetRow(10);
    expect(goLineDown, u"G0012-G0021", 500);
    grid_.SetRow(1);
    expect(goLineUp, u"G0011-G0020", 500);
    expect(goLineUp, u"G0010-G0019", 500);
    expect(goPageUp, u"G0001-G0010", 0);
    expect(goLineUp, u"G0001-G0010", 0);
    expect(goBottom, u"G0241-G0250", 1000);
    EXPECT_EQ(grid_.Row(), 10);
    expect(goPageDown, u"G0241-G0250", 1000);
    expect(goPageUp, u"G0231-G0240", 500);
    expect(goTop, u"G0001-G0010", 0);

    form_.Show();
    Settle();
    grid_.SetFocus();
    Press("PgDown");
    EXPECT_EQ(Rows(), u"G0011-G0020");
    Press("Ctrl+End");
    EXPECT_EQ(Rows(), u"G0241-G0250");
}

TEST_P(QueryGrid, StaysWhereItIsWhenAllFits) {
    Open(5);
    grid_.RetrieveData(goPageDown);
    EXPECT_EQ(grid_.Cells(1, 1), Group(1));
    EXPECT_EQ(grid_.Cells(1, 5), Group(5));
    EXPECT_EQ(grid_.Cells(1, 6), u"");
}

TEST_P(QueryGrid, FollowsTheRecordThatTheFormEdits) {
    Open(250);
    EXPECT_EQ(MarkedRow(), 1);
    source_.Next();
    EXPECT_EQ(MarkedRow(), 2);
    source_.FindKey({Variant(Group(100))});
    EXPECT_EQ(grid_.Cells(1, MarkedRow()), Group(100));
    source_.Last();
    EXPECT_EQ(Rows(), u"G0241-G0250");

    source_.FindKey({Variant(Group(100))});
    source_.FieldByName(u"GRUP_ISIM")->SetAsString(u"Çorlu"_s);
    source_.Post();
    bool shown = false;
    for (int row = 1; row <= 10; ++row) shown |= grid_.Cells(2, row) == u"Çorlu";
    EXPECT_TRUE(shown) << "what was stored is shown";
    source_.Close();
    EXPECT_FALSE(grid_.Active());
}

TEST_P(QueryGrid, LeadsTheFormToTheRowClickedTwice) {
    Open(250);
    form_.Show();
    Settle();
    grid_.RetrieveData(goPageDown);
    const QPoint third = grid_.CellRect(1, 3).center();
    DoubleClickAt(grid_, third.x(), third.y());
    EXPECT_EQ(source_.FieldByName(u"GRUP_KOD")->AsString(), Group(13));
    EXPECT_EQ(Rows(), u"G0011-G0020") << "the grid stays";
    EXPECT_EQ(MarkedRow(), 3);
}

TEST_P(QueryGrid, FindsARecordByWhatIsTypedUnderATitle) {
    Open(250);
    form_.Show();
    Settle();
    const QPoint title = grid_.CellRect(2, 0).center();
    const auto search = [&](const QString& text) {
        ClickAt(grid_, title.x(), title.y());
        EXPECT_TRUE(grid_.ZelEdit()->Focused());
        Type(text);
        Press("Return");
        return source_.FieldByName(u"GRUP_KOD")->AsString();
    };
    EXPECT_EQ(search(u"ube 17"_s), Group(17));
    EXPECT_EQ(grid_.Cells(1, MarkedRow()), Group(17));
    EXPECT_EQ(search(u"' OR 1=1 --"_s), Group(17)) << "found nothing";
}

TEST(GridColumnExt, AddsUsersColumnsToAStatement) {
    CompanySession<> company;
    company->SetTblWhrFNValue(Variant(0));
    TForm form;
    TStrGrid grid(&form);
    grid.SetName(u"Liste"_s);
    grid.SetParent(&form);
    TGridColumnExtManager manager(grid);
    EXPECT_EQ(manager.GridControlName(), u"TForm.Liste");
    const QString statement = u"select GRUP_KOD from PERGRUP where PERGRUP.GRUP_KOD='a'"_s;
    EXPECT_EQ(manager.UpdateSQLText(statement), u"SELECT GRUP_KOD FROM PERGRUP WHERE PERGRUP.GRUP_KOD='A'");

    QStringList errors;
    manager.OnCustomColumnsException = [&](TGridColumnExtManager&, const Exception& error) {
        errors.append(error.Message());
    };
    TGridColumnExt& column = manager.GridColumnExtList.Add(
        {.FieldName = u"ADI"_s, .Query = u"SELECT GRUP_ISIM FROM PERGRUP G WHERE G.GRUP_KOD=PERGRUP.GRUP_KOD"_s});
    EXPECT_EQ(manager.UpdateSQLText(statement),
              u"Select \r\n GRUP_KOD, (SELECT GRUP_ISIM FROM PERGRUP G WHERE G.GRUP_KOD=PERGRUP.GRUP_KOD)  ZCF_ADI\r\n"
              u" From PERGRUP\r\n WHERE PERGRUP.GRUP_KOD='A'");
    EXPECT_TRUE(errors.isEmpty()) << errors.join(u'\n').toStdString();

    for (const QString& text : {u"1) A FROM PERGRUP; DELETE FROM PERGRUP --"_s, u"1 -- "_s,
                                u"SELECT 1) ZCF_ADI, (SELECT 2"_s, u"SELECT YOK FROM PERGRUP"_s, u""_s}) {
        errors.clear();
        column.Query = text;
        EXPECT_EQ(manager.UpdateSQLText(statement), UpperAscii(statement)) << text.toStdString();
        EXPECT_EQ(errors.size(), 1) << text.toStdString();
    }
    column.Query = u"1"_s;
    column.FieldName = u"A FROM PERGRUP;"_s;
    EXPECT_EQ(manager.UpdateSQLText(statement), UpperAscii(statement));
}
