#include "platform/data/ado.h"

#include <gtest/gtest.h>

#include "platform/runtime/string_list.h"
#include "tests/support/sql_recorder.h"

TEST(Parameters, AreFoundOutsideQuotesAndComments) {
    const BoundStatement bound = BindNames(
        u"UPDATE T SET A =  :AD  , B=':B', [C:D]=:ad -- it's :E\r\nWHERE /* :F /* x */ :G */ X=:WhrX_1 AND Y=a::z AND "
        u"Z=?");
    EXPECT_EQ(
        bound.text,
        u"UPDATE T SET A =  ?  , B=':B', [C:D]=? -- it's :E\r\nWHERE /* :F /* x */ :G */ X=? AND Y=a::z AND Z=?"_s);
    EXPECT_EQ(bound.names, (std::vector<QString>{u"AD"_s, u"ad"_s, u"WhrX_1"_s, QString()}));
}

TEST(ADOCommand, OneParameterFillsAllPlacesWithItsName) {
    SqlRecorder recorder;
    TADOConnection connection;
    connection.ConnectionString = SqlRecorder::ConnectionString();
    TADOCommand command;
    command.SetConnection(&connection);
    command.Parameters.CreateParameter(u"ad"_s, ftWideString, u"AYŞE"_s);
    command.Parameters.CreateParameter(u"WhrX_NO"_s, ftInteger, u"7"_s);
    command.SetCommandText(u"UPDATE T SET AD=:AD, AD2=:AD WHERE NO=:WHRX_NO"_s);
    command.Execute();
    const SentStatement sent = recorder.Sent().back();
    EXPECT_EQ(sent.text, u"UPDATE T SET AD=?, AD2=? WHERE NO=?"_s);
    EXPECT_EQ(sent.parameters, (std::vector<Variant>{u"AYŞE"_s, u"AYŞE"_s, 7}));

    command.ParamCheck = false;
    command.Parameters.Clear();
    command.SetCommandText(u"EXEC P :X"_s);
    command.Execute();
    EXPECT_EQ(recorder.Texts().back(), u"EXEC P :X"_s);
}

TEST(ADOQuery, GivesRepeatedColumnsUniqueNames) {
    SqlRecorder recorder;
    recorder.Answer(u"from sicil"_s,
                    {{{u"AD"_s, ftWideString, 20}, {u"ad"_s, ftWideString, 20}, {QString(), ftInteger}},
                     {{u"AYŞE"_s, u"a"_s, 1}, {u"ALİ"_s, Variant::Null(), 2}}});
    TADOConnection connection;
    connection.ConnectionString = SqlRecorder::ConnectionString();
    TADOQuery query;
    query.SetConnection(&connection);
    query.SQL().SetText(u"SELECT * FROM SICIL WHERE NO=:No"_s);
    query.Parameters.ParamByName(u"NO").Value = 5;
    query.Open();
    EXPECT_EQ(recorder.Sent().back().parameters, std::vector<Variant>{5});
    EXPECT_EQ(query.RecordCount(), 2);
    EXPECT_EQ(query.FieldByName(u"AD")->AsString(), u"AYŞE"_s);
    query.Next();
    EXPECT_TRUE(query.FieldByName(u"AD_1")->IsNull());
    EXPECT_EQ(query.FieldByName(u"COLUMN1")->AsInteger(), 2);
    query.SQL().Add(u"ORDER BY AD"_s);
    EXPECT_FALSE(query.Active());
}

TEST(ADOConnection, KeepsTheErrorsOfTheLastCall) {
    SqlRecorder recorder;
    recorder.Refuse(u"INSERT"_s, {u"Microsoft SQL Native Client"_s, u"Violation of PRIMARY KEY"_s, u"23000"_s, 2627});
    TADOConnection connection;
    connection.ConnectionString = SqlRecorder::ConnectionString();
    EXPECT_THROW(connection.Execute(u"INSERT INTO T VALUES (1)"_s), ESqlError);
    ASSERT_EQ(connection.Errors().size(), 1u);
    EXPECT_EQ(connection.Errors()[0].nativeError, 2627);
    connection.Execute(u"DELETE FROM T"_s);
    EXPECT_TRUE(connection.Errors().empty());
    connection.Close();
    connection.ConnectionString = u"Provider=Nobody"_s;
    EXPECT_THROW(connection.Open(), ESqlError);
    EXPECT_EQ(connection.Errors().size(), 1u);
}

TEST(ADOConnection, ClosesWhenAfterConnectFails) {
    SqlRecorder recorder;
    recorder.Refuse(u"sp_set_session_context"_s, {u"Provider"_s, u"refused"_s, u"42000"_s, 0});
    TADOConnection connection;
    connection.ConnectionString = SqlRecorder::ConnectionString();
    connection.AfterConnect = [&](TObject*) { connection.Execute(u"exec sp_set_session_context 'A', '1'"_s); };
    EXPECT_THROW(connection.Execute(u"SELECT 1"_s), ESqlError);
    EXPECT_FALSE(connection.Connected());
    EXPECT_FALSE(recorder.Texts().contains(u"SELECT 1"_s));
}

TEST(ADOConnection, OnlyTheOutermostTransactionReachesTheDatabase) {
    SqlRecorder recorder;
    TADOConnection connection;
    connection.ConnectionString = SqlRecorder::ConnectionString();
    EXPECT_THROW(connection.CommitTrans(), ESqlError);
    connection.BeginTrans();
    connection.BeginTrans();
    connection.CommitTrans();
    connection.CommitTrans();
    EXPECT_EQ(recorder.Texts(), (QStringList{u"BEGIN TRANSACTION"_s, u"COMMIT"_s}));

    recorder.Clear();
    connection.BeginTrans();
    connection.BeginTrans();
    connection.RollbackTrans();
    EXPECT_THROW(connection.Execute(u"INSERT INTO T VALUES (1)"_s), ESqlError);
    EXPECT_THROW(connection.CommitTrans(), ESqlError);
    EXPECT_FALSE(connection.InTransaction());
    EXPECT_EQ(recorder.Texts(), (QStringList{u"BEGIN TRANSACTION"_s, u"ROLLBACK"_s}));
    connection.Execute(u"INSERT INTO T VALUES (1)"_s);
}

TEST(ADOConnection, ReconnectsAfterTheBrokenTransactionHasEnded) {
    SqlRecorder recorder;
    TADOConnection connection;
    connection.ConnectionString = SqlRecorder::ConnectionString();
    int connects = 0;
    connection.AfterConnect = [&](TObject*) { ++connects; };
    connection.BeginTrans();
    recorder.Refuse(u"UPDATE A"_s, {u"Provider"_s, u"Communication link failure"_s, u"08S01"_s, 0});
    EXPECT_THROW(connection.Execute(u"UPDATE A"_s), ESqlError);
    EXPECT_THROW(connection.Execute(u"UPDATE B"_s), ESqlError);
    EXPECT_THROW(connection.CommitTrans(), ESqlError);
    connection.Execute(u"UPDATE C"_s);
    EXPECT_EQ(recorder.Texts(), (QStringList{u"BEGIN TRANSACTION"_s, u"UPDATE A"_s, u"UPDATE C"_s}));
    EXPECT_EQ(connects, 2);
}
