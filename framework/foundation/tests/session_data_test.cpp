#include "framework/foundation/session_data.h"

#include <gtest/gtest.h>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/bridge_command.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/data/ado.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/string_list.h"
#include "tests/support/sql_recorder.h"

namespace {

// Replaces the data layer by prepared answers.
class SessionDatabase : public testing::Test {
protected:
    SessionDatabase() : before_(DataLayer()) {
        connection_.ConnectionString = SqlRecorder::ConnectionString();
        DataLayer() = {.select = [this](const QString& sql) { return Open(sql); },
                       .execute = [this](const QString& statement) { connection_.Execute(statement); },
                       .cachedParameters = [this](int) { return parameters_.get(); }};
    }
    ~SessionDatabase() override { DataLayer() = before_; }

    std::unique_ptr<TDataSet> Open(const QString& sql) {
        auto rows = std::make_unique<TADOQuery>();
        rows->SetConnection(&connection_);
        rows->SQL().SetText(sql);
        rows->Open();
        return rows;
    }
    void Answer(const QString& part, const QStringList& columns, std::vector<std::vector<Variant>> rows) {
        PreparedRows answer{{}, std::move(rows)};
        for (const QString& column : columns) answer.columns.push_back({column, ftString, 50});
        database_.Answer(part, std::move(answer));
    }

    const SessionData before_;
    SqlRecorder database_;
    TADOConnection connection_;
    std::unique_ptr<TDataSet> parameters_;
    const std::unique_ptr<TBasisClass> session_ = CreateSession(npMirvalen);
};

}  // namespace

TEST_F(SessionDatabase, SpecialParametersAreReadFromDatabase) {
    const auto params = session_->PrgParam();
    const int object = 0x10000;  // could be the handle of any object
    Answer(u"FROM ZELVAR..PRGOZELPRM"_s, {u"GRUPKOD"_s, u"ANAHTAR"_s, u"DEGER"_s},
           {{u"G"_s, u"K"_s, u"1"_s}, {u"G"_s, u"K"_s, u"2"_s}, {u"INTERNALOBJ"_s, u"X"_s, QString::number(object)}});
    params->LoadPrgItems();
    EXPECT_EQ(params->Get_Count(), 1);
    EXPECT_EQ(params->Get_GrpStrValue(u"G"_s, u"K"_s), u"1");
    EXPECT_TRUE(database_.Texts().back().contains(u"WHERE PAKETNO = 2 AND SIRKET_KODU = 'ZELVAR'"_s));

    database_.Refuse(u"PRGOZELPRM"_s, {u"Provider"_s, u"tablo yok"_s, u"42S02"_s, 208});
    params->LoadPrgItems();
    EXPECT_EQ(params->Get_Count(), 0);
}

TEST_F(SessionDatabase, BridgeCommandExecutesItsStatement) {
    const auto first = TBridgeCommand::GetNewBridgeCommand();
    const auto second = TBridgeCommand::GetNewBridgeCommand();
    first->Set_CommandText(u"EXEC ZSP_ZELSESSIL"_s);
    EXPECT_EQ(second->Get_CommandText(), QString());
    first->Execute();
    EXPECT_EQ(database_.Texts().back(), u"EXEC ZSP_ZELSESSIL");
    database_.Refuse(u"ZSP"_s, {u"Provider"_s, u"yetki yok"_s, u"42000"_s, 229});
    EXPECT_THROW(first->Execute(), Exception);
}

TEST_F(SessionDatabase, ServerVersionIsConvertedToSuiteNumber) {
    Answer(u"productversion"_s, {u"MajorVersion"_s}, {{16}});
    EXPECT_EQ(GetSqlServerMajorVersion(), 9);
    session_->SetDataBaseType(dtOracle);
    EXPECT_EQ(GetSqlServerMajorVersion(), 0);
}

TEST_F(SessionDatabase, UserNumberAndRestoreSettingAreReadFromDatabase) {
    session_->SetZelvar_User(7);
    Answer(u"KULLANICI_NO='7'"_s, {u"SSOUSERID"_s}, {{u"42"_s}});
    EXPECT_EQ(GetUserSsoId(), 42);
    session_->SetZelvar_User(8);
    Answer(u"KULLANICI_NO='8'"_s, {u"SSOUSERID"_s}, {});
    EXPECT_EQ(GetUserSsoId(), -1);
    EXPECT_EQ(GetDefaultKasaCode(), u"00");

    EXPECT_FALSE(CanRestoreDeleted(301, 1428));
    Answer(u"PARAMETERS"_s, {u"GERI_ALINABILSIN"_s}, {{u"E"_s}});
    Answer(u"MODUL_NO = 301"_s, {u"PROGRAM_NO"_s}, {{u"1428"_s}});
    parameters_ = Open(u"SELECT * FROM PARAMETERS"_s);
    EXPECT_TRUE(CanRestoreDeleted(301, 1428));
    EXPECT_TRUE(database_.Texts().back().trimmed().endsWith(u"WHERE AKTIF='E' AND PROGRAM_NO=1428"_s));
}
