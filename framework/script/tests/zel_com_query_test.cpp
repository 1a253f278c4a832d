#include "framework/script/zel_com_query.h"

#include <gtest/gtest.h>

#include "framework/data/xquery.h"
#include "framework/script/core_script.h"
#include "framework/script/zel_field.h"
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
    QString Eval(const QString& expression) { return host->Eval(u"CStr("_s + expression + u')').ToText(); }
    void Run(const QString& statement) { host->ExecuteStatement(statement); }

    CompanySession<> company;
    std::shared_ptr<ZelvarCoreScript> host = CreateCoreScript(GetThreadStackGlobal());
};

}  // namespace

TEST_F(ComQuery, ReadsRowsAndTellsItsColumns) {
    Run(u"Q.SQL.Text = \"SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP ORDER BY GRUP_KOD\" : Q.Open : Q.Next"_s);
    EXPECT_EQ(Eval(u"Q.MoveBy(3) & Q.Fields(1).AsString & Q.FieldByName(\"grup_kod\").DisplayText"_s), u"1ÇorumÇ"_s);
    EXPECT_EQ(Eval(u"Q.FieldDefs.Count & Q.FieldDefs.Name(1) & IsEmpty(Q.FieldDefs.Name(-1))"_s), u"2GRUP_ISIMTrue"_s);
    EXPECT_EQ(Eval(u"Q.State & Q.WhereValues(7) & Q.ConnectionTest"_s), u"1True"_s);
    EXPECT_THROW(Run(u"Q.IntXqAdr"_s), Exception);
}

TEST_F(ComQuery, WritesATableAndFindsByKey) {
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
    EXPECT_EQ(Eval(u"C.TableName & C.MasterFieldText & C.SQLText & C.Active"_s), u"PERGRUPGRUP_KOD\r\nFalse"_s);
}

TEST_F(ComQuery, KeepsPasswordsAndNamesTheProgramThatWrites) {
    Run(u"Q.Password = \"gizli\" : Q.IPSSessionId = \"42\" : Q.AfterUpdateOpr = 3"_s);
    EXPECT_EQ(Eval(u"Q.Password & Q.IPSSessionId & Q.AfterUpdateOpr"_s), u"423"_s);

    TXQuery query(nullptr);
    QString info = u"kendi"_s;
    {
        TZelComQuery object(&query, false, GetThreadStackGlobal());
        object.SetCustomCaption(u"Puantaj Aktarımı"_s);
        object.SetCustomMdlNo(4999);
        query.OnDoCustomLogQueryInfo(&query, info);
        EXPECT_EQ(info, u"kendi"_s);
        object.SetCustomMdlNo(5000);
        query.OnDoCustomLogQueryInfo(&query, info);
        EXPECT_TRUE(info.contains(u"<MNo><![CDATA[5000]]>"_s) && info.contains(u"Puantaj Aktarımı"_s))
            << info.toStdString();
    }
    EXPECT_FALSE(query.OnDoCustomLogQueryInfo);
    EXPECT_NE(std::dynamic_pointer_cast<TZelComQuery>(CreateScriptWrapper(&query)), nullptr);
}

TEST_F(ComQuery, ValuesWithoutAColumnLookLikeFields) {
    host->AddObject(u"F"_s, std::make_shared<TZelNonDBField>(12.5, u"12,50 TL"_s), false);
    EXPECT_EQ(Eval(u"F.AsFloat & F.DisplayText & F.FieldName & F.DataType"_s), u"12,512,50 TL5"_s);
    Run(u"F.AsInteger = 7"_s);
    EXPECT_EQ(Eval(u"F.AsString & F.DataType"_s), u"73"_s);
}
