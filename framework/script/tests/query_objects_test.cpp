/*
 * Lets scripts read and change a small table through a query object, and checks values, errors and
 * ownership. The fixture fills the table and adds the object under the name ZelDB, with members
 * that can also be called without that name. Results stay in script variables, which later
 * expressions read. The last test uses a query that belongs to C++ and must outlive the script.
 */
#include "framework/script/query_objects.h"

#include <gtest/gtest.h>

#include "framework/data/xquery.h"
#include "platform/script/script_control.h"
#include "tests/support/company_session.h"

namespace {

struct QueryObjects : testing::Test {
    QueryObjects() {
        // The first letter of the name is the key, so the rows are A, B and Ç, and a test can tell
        // from one letter which row it reads.
        for (const QString& name : {u"Ankara"_s, u"Bursa"_s, u"Çorum"_s})
            company.Database.Driver().Execute(u"INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES (?, ?)"_s,
                                              std::vector<Variant>{name.left(1), name});
        control.AddObject(u"ZelDB"_s, std::make_shared<TZelIntXQuery>(nullptr), true);
    }
    Variant Eval(const QString& expression) { return control.Eval(expression); }

    CompanySession<> company;
    TScriptControl control;
};

}  // namespace

TEST_F(QueryObjects, AFormulaReadsRows) {
    // RecSQL returns whether rows were found, so any is true and none is false. FieldByName
    // ignores the case of the column name.
    control.ExecuteStatement(
        uR"(
any = RecSQL("SELECT GRUP_KOD, GRUP_ISIM FROM PERGRUP ORDER BY GRUP_KOD")
Do Until ZelDB.EOF
  names = names & FieldByName("grup_isim").AsString & ZelDB.Fields(0).AsVariant & " "
  ZelDB.Next
Loop
none = ZelDB.RecSQL("SELECT * FROM PERGRUP WHERE GRUP_KOD = 'X'"))"_s);
    EXPECT_EQ(Eval(u"names"_s).ToText(), u"AnkaraA BursaB ÇorumÇ "_s);
    // A query without rows is still open: IsEmpty and Active are both true.
    EXPECT_EQ(Eval(u"any And Not none And ZelDB.IsEmpty And ZelDB.Active"_s), Variant(true));
    EXPECT_EQ(Eval(u"ZelDB.SQL.Items(0)"_s).ToText(), u"SELECT * FROM PERGRUP WHERE GRUP_KOD = 'X'"_s);
    EXPECT_EQ(Eval(u"ZelDB.Password & ZelDB.DbHostName"_s).ToText(), u""_s);
    EXPECT_THROW(Eval(u"ZelDB.FieldByName(\"YOK\")"_s), Exception);
}

TEST_F(QueryObjects, QueryGetsSqlTextOfScriptWhenItOpens) {
    // Only Open after Close takes over a new text. The first opening excludes A and gives B;
    // switching Active off and on runs the old statement again and gives B; Close and Open then
    // give A. Hence "BBA".
    control.ExecuteStatement(
        uR"(
SQL.Text = "SELECT GRUP_KOD FROM PERGRUP"
SQL.Add "WHERE GRUP_KOD > 'A'" : ZelDB.Open : before = ZelDB.Fields(0).AsString
SQL.Text = "SELECT GRUP_KOD FROM PERGRUP WHERE GRUP_KOD = 'A'"
ZelDB.Active = False : ZelDB.Active = True : old = ZelDB.Fields(0).AsString
ZelDB.Close : ZelDB.Open : fresh = ZelDB.Fields(0).AsString
ZelDB.Execute "UPDATE PERGRUP SET GRUP_ISIM = 'Adana' WHERE GRUP_KOD = 'A'")"_s);
    EXPECT_EQ(Eval(u"before & old & fresh"_s).ToText(), u"BBA"_s);
    EXPECT_EQ(company.Database.Value(u"SELECT GRUP_ISIM FROM PERGRUP WHERE GRUP_KOD = 'A'"_s).ToText(), u"Adana"_s);
}

TEST_F(QueryObjects, EmptyFieldIsNullAndWrongIndexRaisesError) {
    control.ExecuteStatement(
        u"Params(0) = \"B\" : RecSQL \"SELECT '' BOS, GRUP_ISIM FROM PERGRUP WHERE GRUP_KOD = $0\""_s);
    EXPECT_EQ(Eval(u"IsNull(ZelDB.Fields(0).AsVariant) And ZelDB.Fields(1).AsVariant = \"Bursa\""_s), Variant(true));
    for (const QString& outside : {u"ZelDB.Params(66)"_s, u"ZelDB.Fields(2)"_s, u"ZelDB.SQL.Items(1)"_s})
        EXPECT_THROW(Eval(outside), Exception) << outside.toStdString();
}

TEST_F(QueryObjects, BorrowedQueryIsNotDeletedWithScript) {
    TXQuery query(nullptr);
    query.RecSQL(u"SELECT * FROM PERGRUP"_s);
    {
        TScriptControl other;
        // The false argument leaves ownership with this test, so the end of the inner block must
        // not delete the query.
        other.AddObject(u"Q"_s, std::make_shared<TZelIntXQuery>(&query, false));
        other.ExecuteStatement(u"Set field = Q.Fields(0) : Q.Last"_s);
        // The script still holds a field of the closed query. Reading it must raise an error
        // instead of returning an old value.
        query.Close();
        EXPECT_THROW(other.Eval(u"field.AsString"_s), Exception);
    }
    query.Open();
    EXPECT_FALSE(query.IsEmpty());
}
