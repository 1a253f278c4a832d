/*
 * Checks the query object that scripts get from the core script, from reading rows to writing
 * tables, raising events and logging. The fixture inserts three rows and creates the script
 * variable Q, which most tests use. Some tests also reach behind the script: they turn a handle
 * into the C++ query, or call members directly from another thread. Key columns are named first
 * through the master fields; FindKey then expects the values in the same order.
 */
#include "framework/data/zel_com_query.h"

#include <gtest/gtest.h>

#include <thread>

#include "framework/data/zel_strings.h"
#include "framework/script/core_script.h"
#include "framework/data/zel_field.h"
#include "framework/script/zel_root_object.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

struct ComQuery : testing::Test {
    ComQuery() {
        for (const QString& name : {u"Ankara"_s, u"Bursa"_s, u"Çorum"_s})
            company.Database.Driver().Execute(u"INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES (?, ?)"_s,
                                              std::vector<Variant>{name.left(1), name});
        host->ExecuteStatement(u"Set Q = ZelvarCore.ZelLibDB.GetNewQuery"_s);
    }
    // CStr makes every result a text, so several values can be joined and compared at once.
    QString Eval(const QString& expression) { return host->Eval(u"CStr("_s + expression + u')').ToText(); }
    void Run(const QString& statement) { host->ExecuteStatement(statement); }

    // Declared before the script host, so the session exists when the host is created and is still
    // there when it is destroyed.
    CompanySession<> company;
    std::shared_ptr<ZelvarCoreScript> host = CreateCoreScript(GetThreadStackGlobal());
};

}  // namespace

TEST_F(ComQuery, ReadsRowsAndDescribesColumns) {
    Run(u"Q.SQL.Text = \"SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP ORDER BY GRUP_KOD\" : Q.Open : Q.Next"_s);
    // Open stands on Ankara and Next on Bursa. MoveBy(3) can go just one row further and returns
    // that 1, not the 3 asked for.
    EXPECT_EQ(Eval(u"Q.MoveBy(3) & Q.Fields(1).AsString & Q.FieldByName(\"grup_kod\").DisplayText"_s), u"1ÇorumÇ"_s);
    // A column index outside the range gives Empty here and no error, unlike Fields and Params
    // below.
    EXPECT_EQ(Eval(u"Q.FieldDefs.Count & Q.FieldDefs.Name(1) & IsEmpty(Q.FieldDefs.Name(-1))"_s), u"2GRUP_ISIMTrue"_s);
    EXPECT_EQ(Eval(u"Q.State & Q.WhereValues(7) & Q.ConnectionTest"_s), u"1True"_s);
    // The last two calls pass numbers that are no handle of the expected kind: 4096 is no record
    // buffer, and the query is neither field nor buffer.
    for (const QString& outside : {u"Q.Params(66) = 1"_s, u"x = Q.Params(-1)"_s, u"Q.Fields(2)"_s,
                                   u"Q.GetRecord 4096, 0, False"_s, u"Q.SetFieldData Q.IntXqAdr, Q.IntXqAdr"_s})
        EXPECT_THROW(Run(outside), Exception) << outside.toStdString();
    // The extra field is counted by FieldDefs, which gives 3, but not by FieldCount, which gives
    // 2.
    Run(u"Q.ExtraFields = \"SECILDI\" : Q.SQL.Text = \"SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP\" : Q.Open"_s);
    EXPECT_EQ(Eval(u"Q.FieldDefs.Count & Q.FieldCount"_s), u"32"_s) << "only the columns of the statement";
}

TEST_F(ComQuery, WritesATableAndFindsByKey) {
    // The list keys serves twice: first for the name of the key column, then for the value to
    // find. Changing it later does not change the master fields, so these were copied. A nonzero
    // entry in Objects marks the value as Null, so the second search looks for a Null key and
    // finds nothing, although Strings(0) is still "B".
    Run(uR"(
Set keys = ZelvarCore.ZelLibWin32.GetNewStrList : keys.Add "GRUP_KOD"
Set Q.MasterFields = keys : Q.TableName = "PERGRUP" : Q.SQLText = "SELECT * FROM PERGRUP" : Q.Open
keys.Strings(0) = "B" : found = Q.FindKey(keys) : name = Q.FieldByName("GRUP_ISIM").AsString
Q.AfterUpdateOpr = 2
Q.Edit : Q.FieldByName("GRUP_ISIM").AsString = "Bolu" : Q.Post
keys.Objects(0) = 1 : foundNone = Q.FindKey(keys))"_s);
    EXPECT_EQ(Eval(u"Q.MasterFieldText"_s), u"GRUP_KOD\r\n"_s);
    EXPECT_EQ(Eval(u"found & name & foundNone & keys.Objects(0)"_s), u"TrueBursaFalse1"_s);
    EXPECT_EQ(company.Database.Value(u"SELECT GRUP_ISIM FROM PERGRUP WHERE GRUP_KOD = 'B'"_s).ToText(), u"Bolu"_s);
    Run(u"Set C = Q.Clone"_s);
    // A clone takes over the table and its key, but neither the statement nor the open state.
    EXPECT_EQ(Eval(u"C.TableName & C.MasterFieldText & C.SQLText & C.Active"_s), u"PERGRUPGRUP_KOD\r\nFalse"_s);
}

TEST_F(ComQuery, CallsEventsOfScriptObject) {
    // The listener writes down each operation: Last gives 4, First 1 and Next 2. It raises an
    // error for 3, which Prior uses. The variables are declared outside the class so that later
    // expressions can read them.
    Run(uR"(
Class Listener
    Sub OnRetrieveData(operation, byKey)
        heard = heard & operation & " "
        If operation = 3 Then Err.Raise 5000, , "geri gidilmez"
    End Sub
    Sub OnDataChanged(key, values, kind)
        changed = key & "/" & Replace(values, vbCrLf, ",") & "/" & kind
    End Sub
End Class
Dim heard, changed
Q.MasterFieldText = "GRUP_KOD" : Q.TableName = "PERGRUP" : Q.SQLText = "SELECT * FROM PERGRUP" : Q.Open
Set Q.CQEvents = New Listener
Q.Last : Q.First : Q.Next)"_s);
    EXPECT_EQ(Eval(u"heard & TypeName(Q.CQEvents)"_s), u"4 1 2 Listener"_s);
    // FindValues(0) still returns the stored key "B" while the field already holds "BB". The event
    // gets that old key with the new values, so the listener can find the row.
    Run(u"Q.FieldByName(\"GRUP_KOD\").AsString = \"BB\" : known = Q.FindValues(0) : Q.Post"_s);
    EXPECT_EQ(Eval(u"known & \" \" & changed"_s), u"B B/GRUP_KOD:BB/2"_s) << "a row is known by the key that it had";
    // The error raised in the event must reach the caller of Prior.
    EXPECT_THROW(Run(u"Q.Prior"_s), Exception);
    // Without a listener Prior succeeds again and nothing is noted.
    Run(u"Set Q.CQEvents = Nothing : heard = \"\" : Q.Last : Q.Prior"_s);
    EXPECT_EQ(Eval(u"heard & (Q.CQEvents Is Nothing)"_s), u"True"_s);
}

TEST_F(ComQuery, CopiesRecordsIntoBufferOfCaller) {
    Run(u"Q.RecSQL \"SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP ORDER BY GRUP_KOD\""_s);
    // The script passes the query as a number, which leads back to the C++ object.
    TXQuery& query = *ObjectOf<TXQuery>(Eval(u"Q.IntXqAdr"_s).toInt());
    TRecordBuffer buffer;
    const auto fetch = [&](int mode) { return Eval(u"Q.GetRecord(%1, %2, False)"_s.arg(HandleOf(&buffer)).arg(mode)); };
    // Mode 1 moves to the next record before copying. The query stands on the first row after
    // RecSQL, so the buffer receives Bursa, then Çorum, and the third call returns 2 at the end.
    EXPECT_EQ(fetch(1), u"0");
    EXPECT_EQ(buffer.Values.at(1).ToText(), u"Bursa");
    // Field and buffer go as handles in one argument list, used for both reading and writing.
    const QString field = u"(%1, %2)"_s.arg(HandleOf(query.Field(0))).arg(HandleOf(&buffer));
    EXPECT_EQ(Eval(u"Q.GetFieldData"_s + field), u"True");
    EXPECT_EQ(fetch(1), u"0");
    // Only the first column is needed, since the value is written to Field(0) of the current
    // record.
    buffer.Values = {Variant(u"Z"_s)};
    Run(u"Call Q.SetFieldData"_s + field);
    EXPECT_EQ(query.Field(0)->AsString(), u"Z");
    EXPECT_EQ(fetch(1), u"2");
}

TEST_F(ComQuery, WorksInItsOwnSessionWhicheverThreadCalls) {
    company.Database.Driver().Execute(
        u"CREATE TABLE NOTLAR (A varchar(5), B varchar(5), METIN varchar(20), DUZELTMEYAPANKUL varchar(12))"_s);
    // Both rows have the same A and differ in B, so the row with Null is found only if the Null
    // mark of the key is respected.
    company.Database.Driver().Execute(u"INSERT INTO NOTLAR (A, B) VALUES ('1', 'x'), ('1', NULL)"_s);
    const auto query = std::make_shared<TZelComQuery>(nullptr, GetThreadStackGlobal());
    const auto key = std::make_shared<TZelStrings>();
    // Calls a member by name as a script would, but without a script host, so it can run in any
    // thread.
    const auto call = [](AutomationObject& object, QStringView name, std::vector<Variant> arguments,
                         bool sets = false) {
        using enum AutomationObject::Access;
        return object.Invoke(object.FindMember(name), sets ? Put : Call, arguments);
    };
    // Joined at once, so the captured references stay valid and the database is read after the
    // thread has finished.
    std::jthread([&] {
        call(*query, u"TableName", {u"NOTLAR"_s}, true);
        call(*query, u"MasterFieldText", {u"A\r\nB"_s}, true);
        call(*query, u"RecSQL", {u"SELECT * FROM NOTLAR"_s});
        call(*key, u"Text", {u"1\r\nx"_s}, true);
        // Marks the second key value as Null. The "x" in the text is then ignored, and the row
        // without B is found.
        call(*key, u"Objects", {1, 1}, true);
        EXPECT_TRUE(call(*query, u"FindKey", {ToAutomation(key)}).ToBool());
        call(*query, u"Edit", {});
        call(*call(*query, u"FieldByName", {u"METIN"_s}).ToObject(), u"AsString", {u"yazıldı"_s}, true);
        call(*query, u"Post", {});
        // The calling thread had no session of its own and must not keep one after the calls.
        EXPECT_EQ(ThreadSession, nullptr);
    }).join();
    // The test writes only METIN. Post fills the second column with the user of the session in
    // which the query was created.
    EXPECT_EQ(company.Database.Value(u"SELECT METIN + DUZELTMEYAPANKUL FROM NOTLAR WHERE B IS NULL"_s).ToText(),
              u"yazıldıDENEME"_s);
}

TEST_F(ComQuery, HidesPasswordAndLogsCustomProgram) {
    Run(u"Q.Password = \"gizli\" : Q.IPSSessionId = \"42\" : Q.AfterUpdateOpr = 3"_s);
    // The password can be set but reads as empty, so just "42" and "3" remain.
    EXPECT_EQ(Eval(u"Q.Password & Q.IPSSessionId & Q.AfterUpdateOpr"_s), u"423"_s);

    TXQuery query(nullptr);
    QString info = u"kendi"_s;
    {
        // The false argument leaves the query with the test. While this object exists, its handler
        // is attached to the query's logging event.
        TZelComQuery object(&query, false, GetThreadStackGlobal());
        object.SetCustomCaption(u"Puantaj Aktarımı"_s);
        object.SetCustomMdlNo(4999);
        query.OnDoCustomLogQueryInfo(&query, info);
        EXPECT_EQ(info, u"kendi"_s);
        // Module numbers below 5000 leave the text as it was; from 5000 on it is replaced by a
        // description with number and caption.
        object.SetCustomMdlNo(5000);
        query.OnDoCustomLogQueryInfo(&query, info);
        EXPECT_TRUE(info.contains(u"<MNo><![CDATA[5000]]>"_s) && info.contains(u"Puantaj Aktarımı"_s))
            << info.toStdString();
    }
    // The destroyed object must have removed its handler, or the query would call into freed
    // memory.
    EXPECT_FALSE(query.OnDoCustomLogQueryInfo);
    EXPECT_NE(std::dynamic_pointer_cast<TZelComQuery>(CreateScriptWrapper(&query)), nullptr);
}

TEST_F(ComQuery, ValueWithoutColumnHasMembersOfField) {
    host->AddObject(u"F"_s, std::make_shared<TZelNonDBField>(12.5, u"12,50 TL"_s), false);
    // The value and its display text are kept apart, the name is empty, and the data type is 5 for
    // a floating point number.
    EXPECT_EQ(Eval(u"F.AsFloat & F.DisplayText & F.FieldName & F.DataType"_s), u"12,512,50 TL5"_s);
    Run(u"F.AsInteger = 7"_s);
    // Writing an integer changes the data type as well, from 5 to 3.
    EXPECT_EQ(Eval(u"F.AsString & F.DataType"_s), u"73"_s);
}
