/*
 * Drives TXQuery against the database of a test company through reading, browsing, editing,
 * storing and deleting, and checks that refused writes leave the data as it was. With key fields
 * in MasterFields a query can browse a table in packets and find the row that it updates or
 * deletes; without them it can read, but not change a row. Tests prepare and verify rows through
 * company_.Database, past the query, so what the query shows can be compared with what is stored.
 * Rights and the read-only state come from the session.
 */
#include "framework/data/xquery.h"

#include <gtest/gtest.h>

#include <QIODevice>

#include "framework/data/sql.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/data_source.h"
#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

class Query : public testing::Test {
protected:
    // Padding to four digits makes the order of the texts that of the numbers: 2 gives G0002 and
    // 10 gives G0010, whereas G10 would come before G2.
    static QString Group(int number) { return u"G%1"_s.arg(number, 4, 10, QChar(u'0')); }

    void FillGroups(int count) {
        // The names contain apostrophes, so they are passed as parameters instead of being put
        // into the statement.
        for (int i = 1; i <= count; ++i)
            company_.Database.Driver().Execute(u"INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES (?, ?)"_s,
                                               std::vector<Variant>{Group(i), u"Şube '%1'"_s.arg(i)});
    }
    // The keys must be added before Open. A key may also carry a direction, as in "AN DESC".
    void OpenTable(TXQuery& query, const QString& table, const QStringList& keys) {
        query.TableName = table;
        for (const QString& key : keys) query.MasterFields()->Add(key);
        query.SQL()->SetText(u"SELECT * FROM "_s + table);
        query.Open();
    }

    CompanySession<> company_;
};

}  // namespace

TEST_F(Query, ReadsTheRowsOfASelect) {
    FillGroups(3);
    TXQuery query(nullptr);
    ASSERT_TRUE(
        query.RecSQL(u"select GRUP_KOD, GRUP_ISIM from PERGRUP where GRUP_ISIM like 'şube%' order by GRUP_KOD"_s));
    QStringList names;
    // The field is found although its name is written in lowercase here and in capitals in the
    // statement.
    for (; !query.Eof(); query.Next()) names.append(query.FieldByName(u"grup_isim")->AsString());
    EXPECT_EQ(names, QStringList({u"Şube '1'"_s, u"Şube '2'"_s, u"Şube '3'"_s}));
    EXPECT_FALSE(query.RecSQL(u"SELECT * FROM PERGRUP WHERE GRUP_KOD='YOK'"_s));
    // After a read without rows the fields still exist and are empty, so callers need not check
    // the result before they read one.
    EXPECT_TRUE(query.FieldByName(u"GRUP_ISIM")->AsString().isEmpty());

    query.SQL()->SetText(u"SELECT GRUP_ISIM FROM PERGRUP WHERE GRUP_KOD = $0 OR GRUP_KOD = $1"_s);
    // The first value contains an apostrophe and the text $1. If the apostrophe weren't doubled
    // the statement would break, and if $1 were filled in again the value would change. It matches
    // no group, so the row found comes from the second value.
    EXPECT_TRUE(query.RecParam({u"O'Neil $1"_s, Group(2)}));
    EXPECT_EQ(query.FieldByName(u"GRUP_ISIM")->AsString(), u"Şube '2'");
}

TEST_F(Query, RaisesErrorWhenDatabaseRefusesStatement) {
    TXQuery query(nullptr);
    EXPECT_THROW(query.RecSQL(u"SELECT * FROM YOKBOYLEBIRTABLO"_s), EZelDataBaseError);
    query.Execute(u"INSERT INTO PERGRUP (GRUP_KOD) VALUES ('A')"_s);
    // The key 'a' collides with 'A' because the database compares texts without regard to case.
    EXPECT_THROW(query.Execute(u"INSERT INTO PERGRUP (GRUP_KOD) VALUES ('a')"_s), EDuplicateKeyError);
    EXPECT_TRUE(query.LastErr.ErrSQL.contains(u"PERGRUP"));
}

TEST_F(Query, BrowsesATableInPacketsBothWays) {
    FillGroups(600);
    TXQuery query(nullptr);
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s});
    int row = 0;
    // The 600 rows don't fit into one packet of 250, so both loops cross packet borders. The
    // counter checks each row, and would reveal one that was skipped or read twice.
    for (query.First(); !query.Eof(); query.Next()) ASSERT_EQ(query.FieldByName(u"GRUP_KOD")->AsString(), Group(++row));
    EXPECT_EQ(row, 600);
    // The counter still stands at 600 from the first loop and is now counted down, so it must end
    // at 0.
    for (query.Last(); !query.Bof(); query.Prior()) ASSERT_EQ(query.FieldByName(u"GRUP_KOD")->AsString(), Group(row--));
    EXPECT_EQ(row, 0);

    EXPECT_TRUE(query.FindKey({Variant(Group(300))}));
    // FindKey landed in the middle of the table, so this checks that browsing goes on from the
    // found row and not from the packet read before.
    query.Next();
    EXPECT_EQ(query.FieldByName(u"GRUP_KOD")->AsString(), Group(301));
    EXPECT_FALSE(query.FindKey({Variant(u"YOK"_s)}));
}

TEST_F(Query, ShowsWhatColleaguesStoredSinceItWasOpened) {
    FillGroups(6);
    const FrozenClock opened(EncodeDate(2025, 1, 31));
    TXQuery query(nullptr);
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s});
    // The query now stands on G0002, which the colleague changes but doesn't delete.
    query.Next();
    company_.Database.Driver().Execute(
        u"UPDATE PERGRUP SET GRUP_ISIM = 'Yeni'; DELETE FROM PERGRUP WHERE GRUP_KOD IN "
        "('G0001', 'G0003', 'G0006'); INSERT INTO PERGRUP VALUES ('G0007', 'Yeni', 1)"_s);
    // The clock moves on by a minute so that the rows read at opening are no longer fresh. Without
    // that, the query could go on showing the rows that it has at hand.
    const FrozenClock later(EncodeDate(2025, 1, 31) + EncodeTime(0, 1, 0));
    const auto shown = [&] {
        return query.FieldByName(u"GRUP_KOD")->AsString() + query.FieldByName(u"GRUP_ISIM")->AsString();
    };
    query.Next();
    // G0003 is gone, so the row after G0002 is G0004, already with its new name. Likewise the ends
    // of the table are now G0007 and G0002.
    EXPECT_EQ(shown(), u"G0004Yeni");
    query.Last();
    EXPECT_EQ(shown(), u"G0007Yeni");
    query.First();
    EXPECT_EQ(shown(), u"G0002Yeni");
}

TEST_F(Query, StoresEditedFieldsWithUserAndTime) {
    // A day is 1, so adding 0.5 gives twelve o'clock, the time expected in the stored row.
    const FrozenClock clock(EncodeDate(2025, 1, 31) + 0.5);
    TXQuery query(nullptr);
    OpenTable(query, u"TBLLOCKEDDATAYETKILILER"_s, {u"INCKEYNO"_s});
    query.Insert();
    query.FieldByName(u"LOCKEDDATAMAS_ID")->SetAsInteger(7);
    query.FieldByName(u"YETKILI_KULLANICI_NO")->SetAsInteger(3);
    query.Post();
    const QString all =
        u"SELECT LOCKEDDATAMAS_ID, YETKILI_KULLANICI_NO, KAYITYAPANKUL, KAYITTARIHI FROM TBLLOCKEDDATAYETKILILER"_s;
    // The test sets just the first two fields. The user and the time are filled in by the query
    // when it posts.
    EXPECT_EQ(company_.Database.Rows(all), QStringList{u"7|3|DENEME|2025-01-31 12:00:00"_s});

    // Another user's change to another field stays.
    query.First();
    // The query read 7 in this field before. Were the whole row written back, the 8 stored here
    // would be lost.
    company_.Database.Driver().Execute(u"UPDATE TBLLOCKEDDATAYETKILILER SET LOCKEDDATAMAS_ID = 8"_s);
    query.Edit();
    query.FieldByName(u"YETKILI_KULLANICI_NO")->SetAsInteger(4);
    query.Post();
    EXPECT_EQ(company_.Database.Rows(all), QStringList{u"8|4|DENEME|2025-01-31 12:00:00"_s});
    // After the post the query shows the row as it's stored, including the colleague's 8.
    EXPECT_EQ(query.FieldByName(u"LOCKEDDATAMAS_ID")->AsInteger(), 8);

    query.Delete();
    EXPECT_TRUE(company_.Database.Rows(all).isEmpty());
}

TEST_F(Query, WritesNothingWithoutTheRight) {
    FillGroups(1);
    TRightsTree rights;
    rights.FindRecord(MakeRightKey(301, 5));
    // Only viewing and editing are allowed; the rights to insert and remove keep their default
    // values.
    rights.AddRecord(MakeRightKey(301, 5), {.view = u'E', .edit = u'E'});
    company_->SetAdminMi(false);
    company_->SetZelvar_Modul(301);
    company_->SetZelvar_Program(5);
    AttachHostSession(*MakeDataGlobal(&*company_, &rights, 0, nullptr));

    TXQuery query(nullptr);
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s});
    query.Edit();
    query.FieldByName(u"GRUP_ISIM")->SetAsString(u"Yeni"_s);
    query.Post();
    EXPECT_THROW(query.Delete(), EZelDataBaseError);
    // Insert itself isn't refused. The right is checked when the row is to be stored, in Post.
    query.Insert();
    query.FieldByName(u"GRUP_KOD")->SetAsString(u"YENI"_s);
    EXPECT_THROW(query.Post(), EZelDataBaseError);
    EXPECT_EQ(company_.Database.Rows(u"SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP"_s), QStringList{u"G0001|Yeni"_s});
}

TEST_F(Query, NeverWritesWithoutAKey) {
    FillGroups(2);
    TXQuery query(nullptr);
    query.TableName = u"PERGRUP"_s;
    // No key field is added to MasterFields, so nothing says which row is meant. A statement
    // without a condition would change or delete both rows.
    query.RecSQL(u"SELECT * FROM PERGRUP"_s);
    query.Edit();
    query.FieldByName(u"GRUP_ISIM")->SetAsString(u"Hepsi"_s);
    EXPECT_THROW(query.Post(), EZelDataBaseError);
    query.Cancel();
    EXPECT_THROW(query.Delete(), EZelDataBaseError);
    EXPECT_EQ(company_.Database.Value(u"SELECT COUNT(*) FROM PERGRUP WHERE GRUP_ISIM LIKE 'Şube%'"_s).ToInt(), 2);
}

TEST_F(Query, AsksUserBeforeDeletingInForm) {
    FillGroups(2);
    int answer = 7;
    OfferedLibrary host(u"PlumoDLL.DLL"_s);
    // The function reads answer by reference, so the test can change the user's reply between two
    // calls of Delete.
    host.Export<int(QString, QString, int, DataGlobal)>("ShowZelMesaj",
                                                        [&](QString, QString, int, DataGlobal) { return answer; });
    TComponent form;
    // The query belongs to a component here, unlike in the other tests that delete, where the
    // owner is null and no question is asked.
    TXQuery query(&form);
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s});
    query.First();
    // The reply 7 makes Delete end with EAbort and the row stays; with 6 it's deleted.
    EXPECT_THROW(query.Delete(), EAbort);
    answer = 6;
    query.Delete();
    EXPECT_EQ(company_.Database.Rows(u"SELECT GRUP_KOD FROM PERGRUP"_s), QStringList{Group(2)});
}

TEST_F(Query, WritesTheRowThatItShows) {
    FillGroups(3);
    const auto stored = [&] {
        return company_.Database.Rows(u"SELECT GRUP_KOD FROM PERGRUP WHERE GRUP_ISIM='Yeni'"_s);
    };
    TXQuery query(nullptr);
    const auto rename = [&] {
        query.FieldByName(u"GRUP_ISIM")->SetAsString(u"Yeni"_s);
        query.Post();
    };
    query.AfterUpdateOpr = auNone;
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s});
    // A search without a result leaves no current row, so neither Delete nor Post may fall back on
    // the row shown before.
    EXPECT_FALSE(query.FindKey({u"YOK"_s}));
    EXPECT_THROW(query.Delete(), EZelDataBaseError);
    EXPECT_THROW(rename(), EZelDataBaseError);
    query.First();
    // The filter excludes all rows, which must prevent writing in the same way as a failed search.
    query.SetFilter(u"1=2"_s);
    EXPECT_THROW(rename(), EZelDataBaseError);
    EXPECT_TRUE(stored().isEmpty());

    query.SetFilter({});
    // From the first of three rows, ten steps are asked for and two are possible. The query ends
    // up at Eof with the last row still current, so rename changes G0003.
    EXPECT_EQ(query.MoveBy(10), 2);
    EXPECT_TRUE(query.Eof());
    rename();
    EXPECT_EQ(stored(), QStringList{Group(3)});

    // A search without a result during an edit keeps the edited row.
    query.First();
    query.Edit();
    // The edit is still open here, so the failed search has to bring back the edited row instead
    // of leaving none.
    EXPECT_FALSE(query.FindKey({u"YOK"_s}));
    query.Edit();
    EXPECT_EQ(query.FieldByName(u"GRUP_KOD")->AsString(), Group(1));
    query.Cancel();
    EXPECT_EQ(query.FieldByName(u"GRUP_KOD")->AsString(), Group(1));
    rename();
    EXPECT_EQ(stored(), QStringList({Group(1), Group(3)}));

    // After a search without a result, a move beyond the last row shows the last row again, and it can be written.
    query.AfterDeleteOpr = adLast;
    query.Last();
    EXPECT_FALSE(query.FindKey({u"YOK"_s}));
    query.Next();
    // Next moved past the end and showed G0003 again, so that is the row deleted. With adLast the
    // query then goes to G0002, the new last row.
    query.Delete();
    EXPECT_FALSE(query.FindKey({u"YOK"_s}));
    // No row was passed, so the result is 0, yet the last row is shown and rename writes to it.
    // G0003 is gone, so G0001 and G0002 remain with the new name.
    EXPECT_EQ(query.MoveBy(1), 0);
    rename();
    EXPECT_EQ(stored(), QStringList({Group(1), Group(2)}));
}

// After an error in reading what belongs to the row, cancelling must read the row again.
TEST_F(Query, CancellingMakesIncompleteRowWritable) {
    FillGroups(2);
    TXQuery query(nullptr);
    query.AfterUpdateOpr = auNone;
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s});
    bool isBroken = true;
    TDataSource source;
    source.SetDataSet(&query);
    // The handler is set after SetDataSet, so that the first change that it sees is the one from
    // Next. The exchange makes it fail once; when Cancel reads the row again it succeeds.
    source.OnDataChange = [&](TObject*, TField*) {
        if (std::exchange(isBroken, false)) TXQuery(nullptr).Execute(u"SELECT * FROM YOKBOYLEBIRTABLO"_s);
    };
    EXPECT_THROW(query.Next(), EZelDataBaseError);
    const auto rename = [&] {
        query.FieldByName(u"GRUP_ISIM")->SetAsString(u"Yeni"_s);
        query.Post();
    };
    // Next has moved to G0002, but what depends on the row wasn't read completely, so writing must
    // be refused until the row has been read again.
    EXPECT_THROW(rename(), EZelDataBaseError);
    query.Cancel();
    rename();
    EXPECT_EQ(company_.Database.Rows(u"SELECT GRUP_KOD FROM PERGRUP WHERE GRUP_ISIM = 'Yeni'"_s),
              QStringList{Group(2)});
}

TEST_F(Query, BrowsesInOrderOfTimesIncludingNull) {
    company_.Database.Driver().Execute(u"CREATE TABLE OLAY (AN datetime, SIRA int)"_s);
    // The steps of 11 seconds give the times 12:00:11 to 12:00:55, numbered 1 to 5. The row
    // without a time has number 0.
    for (int i = 1; i <= 5; ++i)
        company_.Database.Driver().Execute(u"INSERT INTO OLAY VALUES ('2025-01-31 12:00:%1', %2)"_s.arg(i * 11).arg(i));
    company_.Database.Driver().Execute(u"INSERT INTO OLAY VALUES (NULL, 0)"_s);
    for (const auto& [key, expected] : {std::pair{u"AN asc"_s, u"012345"_s}, {u"AN DESC"_s, u"543210"_s}}) {
        TXQuery query(nullptr);
        // Six rows make three packets. In ascending order the first one holds the null and
        // 12:00:11; in descending order the null is in the last one, so the condition for the next
        // packet has to reach it in both directions.
        query.PacketSize = 2;
        OpenTable(query, u"OLAY"_s, {key});
        QString read;
        // The limit on the length ends the loop if a packet were read again and again, so a wrong
        // condition fails the test instead of hanging it.
        for (; !query.Eof() && read.size() < 10; query.Next()) read += query.FieldByName(u"SIRA")->AsString();
        EXPECT_EQ(read, expected);
        // 33 seconds are three steps of 11, so row 3 must be found.
        ASSERT_TRUE(query.FindKey({Variant::Date(EncodeDate(2025, 1, 31) + EncodeTime(12, 0, 33))}));
        EXPECT_EQ(query.FieldByName(u"SIRA")->AsInteger(), 3);
        // The text #Null# as a key value searches for the row whose key is null.
        ASSERT_TRUE(query.FindKey({u"#Null#"_s}));
        EXPECT_EQ(query.FieldByName(u"SIRA")->AsInteger(), 0);
    }
}

TEST_F(Query, DayZeroOfServersIsEmptyDate) {
    company_.Database.Driver().Execute(u"CREATE TABLE OLAY (AN datetime)"_s);
    company_.Database.Driver().Execute(u"INSERT INTO OLAY (AN) VALUES ('1899-12-30'), ('1900-01-02')"_s);
    TXQuery query(nullptr);
    query.RecSQL(u"SELECT AN FROM OLAY ORDER BY AN"_s);
    // 1899-12-30 is day 0 of TDateTime, so it's treated as no date. 1900-01-02 is day 3 and stays
    // a date.
    EXPECT_TRUE(query.IsNull(query.Field(0)));
    EXPECT_EQ(query.Field(0)->DisplayText(), u"");
    query.Next();
    EXPECT_FALSE(query.IsNull(query.Field(0)));
}

TEST_F(Query, WritesNothingInAReadOnlySession) {
    FillGroups(1);
    company_->SetDBReadOnly(true);
    TXQuery query(nullptr);
    for (const QString& text :
         {u"delete PERGRUP"_s, u"INSERT PERGRUP (GRUP_KOD) VALUES ('B')"_s, u"SELECT 1; DELETE FROM PERGRUP"_s,
          u"EXEC HRINSERT 'PERGRUP (GRUP_KOD) VALUES (1)'"_s}) {
        // The texts cover a DELETE without FROM, an INSERT without INTO, a write that follows a
        // harmless SELECT, and a procedure that gets its statement as text. Looking at the first
        // words or for the full phrases wouldn't catch them. RecSQL must refuse them too, since it
        // also sends its text to the server.
        EXPECT_THROW(query.Execute(text), EZelDataBaseError) << text.toStdString();
        EXPECT_THROW(query.RecSQL(text), EZelDataBaseError) << text.toStdString();
    }
    // Not every procedure is refused: this one still runs in a read-only session.
    query.Execute(u"EXEC ZSP_FRZELSESGUNCELLE 1,'DENEME','01',1,'H','H',0,'H','H','','0','0'"_s);
    // The words DELETE FROM are inside a value here, so the statement is a plain read.
    EXPECT_TRUE(query.RecSQL(u"SELECT 'DELETE FROM' FROM PERGRUP"_s));
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s});
    // Changes made through the row, without a statement from the caller, are refused as well.
    EXPECT_THROW(query.Delete(), EZelDataBaseError);
    query.FieldByName(u"GRUP_ISIM")->SetAsString(u"Yeni"_s);
    EXPECT_THROW(query.Post(), EZelDataBaseError);
    EXPECT_EQ(company_.Database.Rows(u"SELECT GRUP_ISIM FROM PERGRUP"_s), QStringList{u"Şube '1'"_s});
}

TEST_F(Query, ForgetsFieldsOfPreviousStatement) {
    FillGroups(1);
    TXQuery query(nullptr);
    query.SQL()->SetText(u"SELECT GRUP_KOD, GRUP_ISIM FROM #0"_s);
    // #0 is replaced by the bare text, so it can stand for a table name, whereas $0 becomes a
    // quoted value.
    ASSERT_TRUE(query.RecParam({u"PERGRUP"_s}));
    query.Field(0)->SetDisplayLabel(u"Kod"_s);
    ASSERT_TRUE(query.RecParam({u"PERGRUP"_s}));
    // The statement is the same, but running it again builds new fields, and the label falls back
    // to the field's name.
    EXPECT_EQ(query.Field(0)->DisplayLabel(), u"GRUP_KOD");
    query.SetParams(0, u"YOK"_s);
    // ReFresh fills in the parameters anew, so it now asks for a table that doesn't exist.
    EXPECT_THROW(query.ReFresh(), EZelDataBaseError);
    // The first statement of the text returns no rows; the fields must come from the SELECT after
    // it, and the two of the previous statement must be gone.
    ASSERT_TRUE(query.RecSQL(u"SET DATEFORMAT dmy; SELECT GRUP_ISIM FROM PERGRUP"_s));
    EXPECT_EQ(query.FieldCount(), 1);
    EXPECT_EQ(query.FieldByName(u"GRUP_ISIM")->AsString(), u"Şube '1'");
    // The text contains a SELECT, but as an INSERT it returns no rows, so the result is false.
    EXPECT_FALSE(query.RecSQL(u"INSERT INTO PERKOD1 (GRUP_KOD) SELECT GRUP_KOD FROM PERGRUP"_s));
}

TEST_F(Query, ReadsValuesThroughOnFieldExpression) {
    TXQuery query(nullptr);
    // The handler may replace a value on its way to the reader; here it appends a mark to show
    // that AsString gets the changed value.
    query.OnFieldExpression = [](TField*, Variant& value, bool) { value = value.ToText() + u'!'; };
    query.RecSQL(u"SELECT '_a'"_s);
    EXPECT_EQ(query.Field(0)->AsString(), u"_a!");
}

TEST_F(Query, StreamsBlobAndReadsNumberOfNewRow) {
    TXQuery query(nullptr);
    query.AfterInsertOpr = aiLast;
    query.GetLastRecordId = true;
    query.SequenceName = u"EK_SEQ"_s;
    query.Execute(u"INSERT INTO TBLNOTIFYATTACHMENT (ID) VALUES (41)"_s);
    EXPECT_EQ(query.LastRecordId, 41);
    OpenTable(query, u"TBLNOTIFYATTACHMENT"_s, {u"ID"_s});
    query.Insert();
    TField* data = query.FieldByName(u"DATA");
    // A field without a value gives an empty stream rather than none, so the caller can read from
    // it without a check.
    EXPECT_EQ(query.CreateBlobStream(data, bmRead)->size(), 0);
    // The length is given because of the zero byte in the text. Stored as text, the value could
    // end there.
    const QByteArray head("GRID\0\1\xFF", 7), tail(1000, 'x');
    const auto out = query.CreateBlobStream(data, bmWrite);
    out->write(head);
    out->write(tail);
    // The stream is still open and was written in two parts. Post must nevertheless store both.
    query.Post();
    // The number goes on from 41, the row inserted by the statement above.
    EXPECT_EQ(query.LastRecordId, 42);
    const auto in = query.CreateBlobStream(data, bmRead);
    EXPECT_EQ(in->read(7), head);
    // More bytes are asked for than remain after the first 7, so the read returns just the 1000
    // that are left.
    EXPECT_EQ(in->read(5000), tail);
}

TEST_F(Query, MovesToNeighbourOfWrittenOrDeletedRow) {
    FillGroups(5);
    const std::unique_ptr<TXQuery> query(TXQuery::CreateWithDSSupport(nullptr, true));
    // The rows come from a SELECT of the test's own, so the table to write to and its key are
    // named separately.
    query->OprTableName = u"PERGRUP"_s;
    query->MasterFields()->Add(u"GRUP_KOD"_s);
    query->DeleteWarning = false;
    query->AfterDeleteOpr = adNext;
    query->AfterUpdateOpr = auNext;
    query->RecSQL(u"SELECT * FROM PERGRUP WHERE GRUP_KOD LIKE 'G0%' ORDER BY GRUP_KOD DESC"_s);
    const auto shown = [&] { return query->FieldByName(u"GRUP_KOD")->AsString(); };
    query->Next();
    query->Delete();
    // The order is descending, so from G0005 Next led to G0004. After its deletion the next row is
    // G0003, and after the post of G0003 it's G0002.
    EXPECT_EQ(shown(), Group(3));
    query->FieldByName(u"GRUP_ISIM")->SetAsString(u"Depo"_s);
    query->Post();
    EXPECT_EQ(shown(), Group(2));
    query->Prior();
    EXPECT_EQ(query->FieldByName(u"GRUP_ISIM")->AsString(), u"Depo");
    query->Last();
    query->Delete();
    // G0001 was the last row in this order. With no neighbour to move to, the query changes to
    // inserting.
    EXPECT_EQ(query->State(), TDataSetState::Insert) << "there is no next one";
}

TEST_F(Query, IgnoresSqlWordsInsideValuesAndComments) {
    // The statements contain apostrophes that don't begin a text, and SQL words inside comments and values.
    const QString heads[] = {u"SELECT * FROM PERGRUP -- Ali'nin\r\n"_s,
                             u"SELECT * FROM PERGRUP /* Ali'nin /* ' */ ' */ "_s,
                             u"SELECT *, 1 [Ali]]'nin] FROM PERGRUP "_s, u"SELECT *, 1 \"Ali'nin\" FROM PERGRUP "_s,
                             u"SELECT *, N'--' X FROM PERGRUP /* WHERE 1=1 ORDER */ "_s};
    const QString names[] = {u"a ORDER b"_s,       u"a group b"_s,     u"a WITH (NOLOCK) b"_s,
                             u"a' WHERE 1=1 --"_s, u"a'' ORDER ["_s,   u"/* a \" HAVING b"_s,
                             u"a $0 #0 :b ?"_s,    u"a -- SELECT b"_s, u"a--XQueryOptionSelectedFields"_s};
    // Each head is combined with each name, because a wrongly read apostrophe in the head does
    // harm only together with what the value contains.
    for (const QString& head : heads)
        for (const QString& name : names) {
            SCOPED_TRACE((head + name).toStdString());
            ExecuteSql(u"DELETE FROM PERGRUP"_s);
            // Row 'A' comes first by key. If a part of the value were read as SQL and widened the
            // condition, the query would show 'A' instead of 'B'.
            ExecuteSql(
                Sql(u"INSERT /* Ali'nin */ INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES ('A', 'başka'), ('B', %1)", name));
            TXQuery table(nullptr);
            table.TableName = u"PERGRUP"_s;
            table.MasterFields()->Add(u"GRUP_KOD"_s);
            // One of the names contains $0. If this parameter were filled in there, the
            // apostrophes would end the value and OR 1=1 would select both rows.
            table.SetParams(0, u" OR 1=1 OR ''="_s);
            // The statement ends in a comment without a line break, so whatever the query adds
            // must not become part of that comment.
            EXPECT_TRUE(table.RecSQL(head + Sql(u"WHERE GRUP_ISIM = %1 -- sonu", name)));
            EXPECT_EQ(table.FieldByName(u"GRUP_KOD")->AsString(), u"B");
            EXPECT_EQ(table.FieldByName(u"GRUP_ISIM")->AsString(), name);
            // If the value before it were cut, this key would be read as SQL.
            EXPECT_FALSE(table.FindKey({Variant(u") OR 1=1 --"_s)}));

            // The value itself looks like the table list of a SELECT. A hint put into it would
            // change the text that is read back.
            const QString text = u"b FROM c, "_s + name;
            EXPECT_EQ(ReadText(TXQuery::SQLWithNoLock(Sql(u"SELECT %1 FROM PERGRUP", text))), text);
        }
}
