// Which statements queries send to the database, and what those change there.

#include <gtest/gtest.h>

#include <QRegularExpression>
#include <thread>

#include "framework/data/conn_transactions.h"
#include "framework/data/connection_helpers.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/library_slots.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/sql_recorder.h"

namespace {

// A company whose connections record the statements that they get.
class Statements : public testing::Test {
protected:
    // Queries don't connect through company_ here. They ask the export GetZelvarDBX for their
    // settings, and the answer given here leads them to the recorder, which was built on the
    // company's own connection string. Statements run through company_.Database therefore don't
    // appear among the recorded ones.
    Statements() {
        library_.Export<GetZelvarDbxExport>("GetZelvarDBX", [](auto...) {
            DbxSettings settings;
            settings.ConnectionString = SqlRecorder::ConnectionString();
            return settings;
        });
        // The slot is emptied before a query connects, and again in the destructor, so that
        // neither a library held from before nor this test's library serves the wrong test.
        FreeGeneralDll(ConnectionLibrarySlot);
        company_.Database.LogIn(u"01"_s);
    }
    ~Statements() override { FreeGeneralDll(ConnectionLibrarySlot); }

    void Run(const QString& statement) { company_.Database.Driver().Execute(statement); }
    // The key fields must be in MasterFields before Open, because the packets are ordered and
    // continued by them, and posts and deletes find their row by them.
    static void OpenTable(TXQuery& query, const QString& table, const QStringList& keys) {
        query.TableName = table;
        for (const QString& key : keys) query.MasterFields()->Add(key);
        query.SQL()->SetText(u"SELECT * FROM "_s + table);
        query.Open();
    }
    // Returns the statements sent since the last call, without the information about the user that precedes each one.
    QStringList Sent() {
        // The information may span several lines, so the dot has to match line breaks too. The
        // lazy .*? stops at the first closing tag, which keeps the SQL after it in the compared
        // text.
        static const QRegularExpression info(u"'<\\?xml.*?</ZelQInfo>\r\n'"_s,
                                             QRegularExpression::DotMatchesEverythingOption);
        QStringList texts;
        for (QString text : recorder_.Texts()) texts.append(text.replace(info, u"'…'"_s));
        // Clearing here lets a test call Sent() and drop the result, for example after opening a
        // table, so that the next call returns just what the step under test has sent.
        recorder_.Clear();
        return texts;
    }

    // The order of these members matters: recorder_ takes the connection string of company_ in its
    // initializer, so company_ must be constructed first and destroyed last.
    CompanySession<> company_{[](SqlDriver& driver) { CreateTestCompany(driver); }};
    SqlRecorder recorder_{company_.Database.ConnectionString()};
    OfferedLibrary library_{u"ZelDBXC.DLL"_s};
};

}  // namespace

TEST_F(Statements, APostWritesOnlyTheEditedFields) {
    TXQuery query(nullptr);
    OpenTable(query, u"SICIL"_s, {u"ISYERI"_s, u"SICILNO"_s});
    // With auNone nothing is read again after the post, so the UPDATE is the one statement
    // expected below.
    query.AfterUpdateOpr = auNone;
    Sent();
    query.FieldByName(u"ADI")->SetAsString(u"ŞİRİN"_s);
    query.Post();
    // The recorder is asked directly for the parameters, which Sent() doesn't return. This must
    // come before the call of Sent(), because that one clears the recorder.
    const SentStatement sent = recorder_.Sent().at(0);
    EXPECT_EQ(Sent(), QStringList{u"BEGIN \r\nEXEC ZSP_SETQUERYINFO '…',NULL;\r\nUPDATE SICIL SET ADI =  ?  \r\nWHERE "
                                  "(ISYERI =  ? ) AND\r\n (SICILNO =  ? );\r\n END"_s});
    // The values follow the order of the question marks: first the new ADI, then the keys ISYERI
    // and SICILNO from the WHERE clause.
    EXPECT_EQ(sent.parameters, (std::vector<Variant>{u"ŞİRİN"_s, u"01"_s, u"1001"_s}));
    EXPECT_EQ(company_.Database.Rows(u"SELECT ADI, SOYADI FROM SICIL"_s), QStringList{u"ŞİRİN|D'IŞIK"_s});

    // The stored name is found both by a literal and by a parameter.
    EXPECT_TRUE(query.RecSQL(u"SELECT SICILNO FROM SICIL WHERE ADI='şirin'"_s));
    EXPECT_EQ(company_.Database.Value(u"SELECT SICILNO FROM SICIL WHERE ADI=?"_s, std::vector<Variant>{u"ŞİRİN"_s}),
              Variant(u"1001"_s));
}

// The recorder answers the statements itself, chosen by a part of their text, so the Oracle syntax
// can be checked without an Oracle server.
TEST_F(Statements, UseOracleSyntaxOnOracle) {
    company_->SetDataBaseType(dtOracle);
    // The answer has one row because Post and Delete need a current row to work on. Its KOD 'A' is
    // the key value for both.
    recorder_.Answer(u"SELECT"_s, {{{u"KOD"_s, ftString, 8}, {u"AD"_s, ftString, 30}}, {{u"A"_s, u"Bir"_s}}});
    for (const QString& part : {u"UPDATE"_s, u"DELETE"_s, u"EXEC"_s}) recorder_.Answer(part, {});
    TXQuery query(nullptr);
    query.PacketSize = 2;
    OpenTable(query, u"GRUP"_s, {u"KOD"_s});
    query.AfterUpdateOpr = auNone;
    query.AfterDeleteOpr = adNone;
    // The packet size of 2 becomes the ROWNUM limit. Oracle numbers rows before it sorts them, so
    // the ORDER BY must be in an inner SELECT; otherwise two arbitrary rows would be sorted. NULLS
    // FIRST is spelled out because Oracle puts nulls last in ascending order by default, unlike
    // SQL Server.
    EXPECT_EQ(Sent().last(),
              u"SELECT  * FROM (SELECT  * FROM \"GRUP\" ORDER BY KOD ASC NULLS FIRST) WHERE ROWNUM <= 2\r\n");
    // The row came with 'Bir', so the empty text is a change and the UPDATE has a field to set.
    query.FieldByName(u"AD")->SetAsString(u""_s);
    query.Post();
    query.Delete();
    // Unlike the block for SQL Server, the procedure is called with parentheses and without EXEC,
    // and the block ends with a semicolon after END.
    EXPECT_EQ(
        Sent(),
        QStringList({u"BEGIN \r\nZSP_SETQUERYINFO('…',NULL );\r\nUPDATE GRUP SET AD =  ?  \r\nWHERE (KOD =  ? );\r\n"
                     " END;"_s,
                     u"BEGIN \r\nZSP_SETQUERYINFO('…',NULL );\r\nDELETE FROM GRUP WHERE (KOD =  ? );\r\n END;"_s}));
}

TEST_F(Statements, ALargeTableIsReadInPackets) {
    // Together with row 1001 of the sample company, these 599 rows make 600. They are named A1, A2
    // and A0 in turn, so about 200 rows share each name.
    for (int i = 1; i < 600; ++i)
        Run(u"INSERT INTO TBLSICIL (ISYERI, SICILNO, ADI) VALUES ('01', '%1', 'A%2')"_s.arg(2000 + i).arg(i % 3));
    TXQuery query(nullptr);
    OpenTable(query, u"SICIL"_s, {u"ISYERI"_s, u"SICILNO"_s});
    // The backward reading starts behind the last row and collects the numbers in descending
    // order, so its result must be reversed before it's compared with the forward one.
    const auto read = [&query](bool forwards) {
        QStringList numbers;
        if (forwards)
            for (query.First(); !query.Eof(); query.Next()) numbers.append(query.FieldByName(u"SICILNO")->AsString());
        else
            for (query.Last(); !query.Bof(); query.Prior()) numbers.append(query.FieldByName(u"SICILNO")->AsString());
        return numbers;
    };
    const QStringList forwards = read(true);
    ASSERT_EQ(forwards.size(), 600);
    EXPECT_TRUE(std::ranges::is_sorted(forwards));
    const QStringList sent = Sent();
    // Packets of 250, 250 and 100 rows make three statements, including the one from Open. First
    // sends nothing while the first packet is at hand, and the short third packet shows that no
    // row follows.
    ASSERT_EQ(sent.size(), 3);
    // The first packet holds 1001 and 2001 to 2249, which are 250 rows, so the second one starts
    // after 2249. The condition takes the rest of the same ISYERI first and then greater ones; a
    // comparison of SICILNO alone would skip low numbers of the next ISYERI.
    EXPECT_EQ(sent[1],
              u"SET ROWCOUNT 250\r\nSELECT  * FROM SICIL WITH(NOLOCK) \r\nWHERE \r\n ( (ISYERI = '01' AND "
              "(SICILNO > '2249' AND SICILNO IS NOT  NULL )) OR ((ISYERI > '01' AND ISYERI IS NOT  NULL )) ) "
              "\r\n ORDER BY ISYERI ASC, SICILNO ASC\r\nSET ROWCOUNT 0\r\n");
    QStringList backwards = read(false);
    std::ranges::reverse(backwards);
    EXPECT_EQ(backwards, forwards);
    EXPECT_EQ(Sent().size(), 3);

    // Sorted by names that most rows share, the packets still contain each row once.
    query.SetOrderFields(u"ADI"_s, u"DESC"_s);
    QStringList byName = read(true);
    // The sample row's name sorts above the others. After it come the A2 rows, and among equal
    // names the key decides, so 2002 leads. The first packet holds 1001, 200 rows of A2 and 49 of
    // A1, so it ends inside a group of equal names; continuing by name alone would lose or repeat
    // rows there.
    EXPECT_EQ(byName.first(), u"1001");
    EXPECT_EQ(byName[1], u"2002");
    // Sorting by number brings back the order of the first reading, so a lost or repeated row
    // would make the lists differ.
    byName.sort();
    EXPECT_EQ(byName, forwards);
}

TEST_F(Statements, LastRowStaysCurrentAfterNext) {
    Run(u"INSERT INTO TBLSICIL (ISYERI, SICILNO) VALUES ('01', '1002')"_s);
    TXQuery query(nullptr);
    // The two rows fill the packet exactly, so the query can't tell from a short packet that
    // nothing follows.
    query.PacketSize = 2;
    OpenTable(query, u"SICIL"_s, {u"ISYERI"_s, u"SICILNO"_s});
    query.Next();
    // This call goes beyond 1002. It sets Eof, but the fields must go on showing 1002 instead of
    // becoming empty.
    query.Next();
    EXPECT_TRUE(query.Eof());
    EXPECT_EQ(query.FieldByName(u"SICILNO")->AsString(), u"1002");
    // The second call reaches 1001. The third finds nothing before it, which sets Bof and leaves
    // 1001 current.
    for (int i = 0; i < 3; ++i) query.Prior();  // the first call moves from behind the last row onto it
    EXPECT_TRUE(query.Bof());
    EXPECT_EQ(query.FieldByName(u"SICILNO")->AsString(), u"1001");
}

TEST_F(Statements, ARowAndItsInputStayWhenTheServerDoesNotAnswer) {
    Run(u"INSERT INTO TBLSICIL (ISYERI, SICILNO) VALUES ('01', '1002')"_s);
    TXQuery query(nullptr);
    // With one row in a packet, a move to another row needs a statement of its own, which the
    // recorder can refuse.
    query.PacketSize = 1;
    OpenTable(query, u"SICIL"_s, {u"ISYERI"_s, u"SICILNO"_s});
    query.AfterUpdateOpr = auNone;
    query.FieldByName(u"ADI")->SetAsString(u"ŞİRİN"_s);
    // The three parts match the search for the key 1002, the packet after 1001 and the descending
    // read from the end, so FindKey, Next and Last fail in turn. The UPDATE carries its values as
    // parameters, so it contains none of these parts and gets through.
    for (const QString& read : {u"'1002'"_s, u"> '1001'"_s, u"DESC"_s})
        recorder_.Refuse(read, {u"Provider"_s, u"Communication link failure"_s, u"08S01"_s, 0});
    EXPECT_THROW(query.FindKey({u"01"_s, u"1002"_s}), EZelvarADOLayerException);
    EXPECT_THROW(query.Next(), EZelvarADOLayerException);
    EXPECT_THROW(query.Last(), EZelvarADOLayerException);
    // A Next that succeeds drops input that wasn't posted. A failed one must leave both the row
    // and the input, so the Post below still writes the name to 1001.
    EXPECT_EQ(query.FieldByName(u"SOYADI")->AsString(), u"D'IŞIK");
    query.Post();
    EXPECT_EQ(company_.Database.Rows(u"SELECT SICILNO, ADI FROM SICIL"_s),
              QStringList({u"1001|ŞİRİN"_s, u"1002|NULL"_s}));
}

TEST_F(Statements, TwoTablesAreWrittenTogetherOrNotAtAll) {
    Run(u"INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES ('A', 'eski')"_s);
    Run(u"INSERT INTO CARIANA (CARI_KOD, CARI_ISIM) VALUES ('A', 'eski'), ('B', 'başka')"_s);
    const auto stored = [&] {
        // The tables are joined without a condition. With one PERGRUP row and 'B' left out,
        // exactly one line remains, which shows both tables at once.
        return company_.Database.Rows(
            u"SELECT GRUP_ISIM, CARI_KOD, CARI_ISIM FROM PERGRUP, CARIANA WHERE CARI_KOD<>'B'"_s);
    };
    TXQuery query(nullptr);
    query.SuppTableName = u"CARIANA"_s;
    query.SuppFieldCount = 2;
    query.AfterUpdateOpr = auFirst;
    // The asterisk marks CARI_KOD as a key of the second table, the one named in SuppTableName.
    OpenTable(query, u"PERGRUP"_s, {u"GRUP_KOD"_s, u"*CARI_KOD"_s});
    Sent();
    query.FieldByName(u"GRUP_ISIM")->SetAsString(u"yeni"_s);
    query.FieldByName(u"CARI_ISIM")->SetAsString(u"yeni"_s);
    query.Post();
    EXPECT_EQ(stored(), QStringList{u"yeni|A|yeni"_s});
    const QStringList sent = Sent();
    EXPECT_EQ(sent.first(), u"BEGIN TRANSACTION");
    // BEGIN TRANSACTION is at position 0 and COMMIT at 3, which leaves two statements between
    // them, one for each table.
    EXPECT_EQ(sent.indexOf(u"COMMIT"_s), 3);

    query.FieldByName(u"GRUP_ISIM")->SetAsString(u"yarım"_s);
    // 'B' exists already, so the second table refuses the row. The new GRUP_ISIM would be
    // acceptable by itself, yet it must be taken back too.
    query.FieldByName(u"CARI_KOD")->SetAsString(u"B"_s);
    EXPECT_THROW(query.Post(), EDuplicateKeyError);
    EXPECT_EQ(stored(), QStringList{u"yeni|A|yeni"_s});
    EXPECT_TRUE(Sent().contains(u"ROLLBACK"_s));
    query.Cancel();
    EXPECT_EQ(query.FieldByName(u"PERGRUP.GRUP_ISIM")->AsString(), u"yeni");

    query.FieldByName(u"GRUP_ISIM")->SetAsString(u"yarım"_s);
    query.FieldByName(u"CARIANA.CARI_ISIM")->SetAsString(u"yarım"_s);
    // This failure comes from a handler while the second table's field is checked, not from the
    // server. The transaction must be closed here as well: queries of one thread share a
    // connection, so later statements would otherwise end up in the transaction left open.
    query.OnCheckingNullField = [](TField* field, bool, bool&) {
        if (field->FieldName == u"CARIANA.CARI_ISIM") Abort();
    };
    EXPECT_THROW(query.Post(), EAbort);
    EXPECT_FALSE(query.DataBase()->InTransaction());
    EXPECT_EQ(stored(), QStringList{u"yeni|A|yeni"_s});
}

TEST_F(Statements, OnlyOpeningWithLockLocksRows) {
    TXQuery query(nullptr);
    // This first read takes no lock. Of the four statements sent here, just the one from
    // OpenWithLock may contain UPDLOCK; the ReFresh after it must not ask for the lock again.
    query.RecSQL(u"SELECT * FROM SICIL"_s, u"SICIL"_s, u"SICILNO='1001'"_s);
    EXPECT_TRUE(query.OpenWithLock());
    query.ReFresh();
    query.Execute(u"DELETE FROM PERGRUP"_s);
    EXPECT_EQ(Sent().filter(u"UPDLOCK"_s).size(), 1);
}

TEST_F(Statements, QueriesOfAnotherHostOrSessionUseAnotherConnection) {
    TXQuery first(nullptr), second(nullptr);
    for (TXQuery* query : {&first, &second}) {
        // Both queries get the same host, database and user, so they are expected to share one
        // connection.
        query->SwitchMultiLogin(npProf, dtMsSQL, u"ANKARA"_s, u"DB"_s, u"AYŞE"_s, {});
        query->OpenForTestConnection();
    }
    EXPECT_EQ(first.DataBase(), second.DataBase());
    second.SwitchMultiLogin(npProf, dtMsSQL, u"IZMIR"_s, u"DB"_s, u"AYŞE"_s, {});
    second.OpenForTestConnection();
    EXPECT_NE(first.DataBase(), second.DataBase());
    // The host is ANKARA again, as for the first query. What differs now is the last argument, and
    // this alone must lead to another connection.
    second.SwitchIPS(npProf, dtMsSQL, u"ANKARA"_s, u"DB"_s, u"AYŞE"_s, {}, u"7"_s);
    second.OpenForTestConnection();
    EXPECT_NE(first.DataBase(), second.DataBase());
}

TEST_F(Statements, NoLockHintFollowsEachJoinedTable) {
    // A * marks each place where the hint must be inserted.
    for (const QString& tables :
         {u"A*\r\nJOIN\tB* ON A.X=B.X"_s, u"A a* LEFT\nJOIN B b*\nON LEFT(a.X,1)=b.X AND b.Y IN (1,2), C*"_s,
          u"A* JOIN(SELECT X FROM B) Q ON Q.X=A.X JOIN C* ON C.X=A.X"_s, u"A* JOIN B WITH (NOLOCK) ON A.X=B.X"_s,
          u"A WITH(NOLOCK) JOIN B* ON A.X=B.X"_s, u"A WITH (NOLOCK)"_s, u"A, B*"_s}) {
        // One text serves both sides: without the asterisks it's the input, and with the hint in
        // their place it's the expected result. The cases include LEFT as a function, commas
        // inside IN (1,2), a subselect in parentheses and tables that have the hint already, none
        // of which may get one inserted.
        const QString select = u"SELECT 1 FROM "_s + tables + u" WHERE 1=1"_s;
        EXPECT_EQ(SQLWithNoLock(QString(select).remove(u'*')), QString(select).replace(u'*', u" WITH (NOLOCK) "_s));
    }
}

TEST_F(Statements, QueriesOfOneThreadShareConnectionAndTransaction) {
    const auto count = [&] { return company_.Database.Value(u"SELECT COUNT(*) FROM PERGRUP"_s).ToInt(); };
    // The queries are held by pointers so that they can be destroyed before the last check, which
    // needs a thread without open queries.
    auto first = std::make_unique<TXQuery>(nullptr);
    auto second = std::make_unique<TXQuery>(nullptr);
    ASSERT_TRUE(first->OpenForTestConnection() && second->OpenForTestConnection());
    EXPECT_EQ(first->DataBase(), second->DataBase());
    // The new thread has no session of its own, so this thread's session is handed over. The
    // connection must differ nevertheless, because it belongs to the thread.
    const auto stackGlobal = GetThreadStackGlobal();
    std::thread([&] {
        RunInStackGlobal(*stackGlobal, [&] {
            TXQuery other(nullptr);
            EXPECT_TRUE(other.OpenForTestConnection());
            EXPECT_NE(other.DataBase(), first->DataBase());
        });
    }).join();

    // The function takes no query: it begins the transaction on the connection that the queries of
    // this thread share. So it covers the insert of first, and further down that of second.
    EXPECT_TRUE(BeginConnTransaction());
    first->Execute(u"INSERT INTO PERGRUP (GRUP_KOD) VALUES ('A')"_s);
    EXPECT_TRUE(RollbackConnTransaction());
    EXPECT_EQ(count(), 0);
    EXPECT_TRUE(BeginConnTransaction());
    // The same key fits again because the first insert was rolled back; otherwise this would be a
    // duplicate.
    second->Execute(u"INSERT INTO PERGRUP (GRUP_KOD) VALUES ('A')"_s);
    EXPECT_TRUE(CommitConnTransaction());
    EXPECT_EQ(count(), 1);
    first.reset();
    second.reset();
    // With both queries gone the thread has no connection, so there is nothing to begin a
    // transaction on.
    EXPECT_FALSE(BeginConnTransaction());
}

TEST_F(Statements, EditsWithoutPostAreNeverStored) {
    Run(u"INSERT INTO TBLSICIL (ISYERI, SICILNO) VALUES ('01', '1002')"_s);
    TXQuery query(nullptr);
    OpenTable(query, u"SICIL"_s, {u"ISYERI"_s, u"SICILNO"_s});
    query.FieldByName(u"ADI")->SetAsString(u"GEÇİCİ"_s);
    // Moving on discards the ADI typed above. The Post below belongs to the second row and writes
    // SOYADI there, so the first row keeps its stored name.
    query.Next();
    query.FieldByName(u"SOYADI")->SetAsString(u"ÖĞÜT"_s);
    query.AfterUpdateOpr = auNone;
    query.Post();
    EXPECT_EQ(company_.Database.Rows(u"SELECT ADI, SOYADI FROM SICIL ORDER BY SICILNO"_s),
              QStringList({u"ŞÜKRÜ|D'IŞIK"_s, u"NULL|ÖĞÜT"_s}));
}

TEST_F(Statements, LongValuesAreStoredWhole) {
    const QString text = u"Çok uzun bir açıklama. "_s.repeated(100);
    // The length is given because the text contains a zero byte, at which a plain C string would
    // end after GRID.
    const QByteArray layout("GRID\0\1\xFF", 7);
    TXQuery query(nullptr);
    query.AfterInsertOpr = aiFirst;
    OpenTable(query, u"TBLNOTIFICATIONS"_s, {u"ID"_s});
    query.Insert();
    query.FieldByName(u"MESSAGE")->SetAsString(text);
    query.Post();
    EXPECT_EQ(query.FieldByName(u"MESSAGE")->AsString(), text);
    EXPECT_EQ(company_.Database.Rows(u"SELECT COUNT(*) FROM TBLNOTIFICATIONS WHERE MESSAGE LIKE 'çok uzun%'"_s),
              QStringList{u"1"_s});

    TXQuery file(nullptr);
    file.AfterInsertOpr = aiFirst;
    OpenTable(file, u"TBLNOTIFYATTACHMENT"_s, {u"ID"_s});
    file.Insert();
    file.FieldByName(u"DATA")->SetValue(layout);
    file.Post();
    EXPECT_EQ(file.FieldByName(u"DATA")->Value().ToBytes(), layout);
}

TEST_F(Statements, RecordsOutsideUsersDatesCannotBeChanged) {
    TRightsTree rights;
    rights.FindRecord(MakeRightKey(301, 1));
    // The user has all four rights for this program, so the refusals below can come from the dates
    // alone.
    rights.AddRecord(MakeRightKey(301, 1), {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'});
    // Dates don't restrict an administrator, so the user must not be one.
    company_->SetAdminMi(false);
    company_->SetZelvar_Modul(301);
    company_->SetZelvar_Program(1);
    company_->SetZelUser_tKilit_Bas(EncodeDate(2016, 1, 1));
    company_->SetZelUser_TKilit_Bit(EncodeDate(2016, 12, 31));
    AttachHostSession(*MakeDataGlobal(&*company_, &rights, 0, nullptr));

    TXQuery query(nullptr);
    query.LockDateFields = u"GIRISTAR"_s;
    query.AfterUpdateOpr = auNone;
    OpenTable(query, u"SICIL"_s, {u"ISYERI"_s, u"SICILNO"_s});
    // Both the stored date and the new one must lie within the user's dates.
    query.FieldByName(u"GIRISTAR")->SetAsDateTime(EncodeDate(2016, 5, 1));
    // The new date lies in 2016, so it's the stored date that causes the refusal. Delete below has
    // just the stored date to check, and is refused for the same reason.
    EXPECT_THROW(query.Post(), EDatabaseError);
    query.Cancel();
    EXPECT_THROW(query.Delete(), EDatabaseError);
    // The earlier start brings the stored date into the range. What remains to be refused is the
    // new date, one day after the end.
    company_->SetZelUser_tKilit_Bas(EncodeDate(2015, 9, 1));
    query.FieldByName(u"GIRISTAR")->SetAsDateTime(EncodeDate(2017, 1, 1));
    try {
        query.Post();
        FAIL() << "stored outside the user's dates";
    } catch (const EDatabaseError& refusal) {
        EXPECT_TRUE(refusal.Message().contains(DateToText(EncodeDate(2015, 9, 1)) + u' ' +
                                               DateToText(EncodeDate(2016, 12, 31))));
    }
    // The last day itself still belongs to the range. The refused Post left the edit open, so a
    // new value is enough to try again.
    query.FieldByName(u"GIRISTAR")->SetAsDateTime(EncodeDate(2016, 12, 31));
    query.Post();
    EXPECT_EQ(company_.Database.Rows(u"SELECT GIRISTAR FROM SICIL"_s), QStringList{u"2016-12-31"_s});
}
