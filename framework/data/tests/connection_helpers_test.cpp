/*
 * Checks how connections are built from the session's login, and how statements, errors and blobs
 * pass through them. SqlRecorder stands in for the database: a test prepares its replies with
 * Answer or Refuse and then looks at what was sent. Other tests work with an embedded database
 * file in a temporary home. Where a TXQuery has to reach the recorder, the test offers its own
 * connection library, whose function returns the recorder's connection string.
 */
#include "framework/data/connection_helpers.h"

#include <gtest/gtest.h>

#include <QBuffer>

#include "framework/data/blob_transfer.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/runtime/string_list.h"
#include "platform/services/command_line.h"
#include "platform/services/settings_registry.h"
#include "tests/support/printers.h"
#include "tests/support/sql_recorder.h"
#include "tests/support/temporary_home.h"

namespace {

class Connections : public testing::Test {
protected:
    Connections() {
        connection_.ConnectionString = SqlRecorder::ConnectionString();
        query_ = CreateADOQuery(&connection_);
    }
    // Lets the database refuse a statement with `error` and returns the text of the suite's exception.
    QString ErrorTextOf(const SqlError& error) {
        database_.Refuse(u"SICIL"_s, error);
        try {
            RecADOSQL(*query_, u"SELECT * FROM SICIL"_s);
        } catch (const EZelvarADOLayerException& e) {
            return e.Message();
        }
        // Reached if the statement was not refused. The empty text then differs from every text
        // that the table of error cases expects.
        return {};
    }

    // Members are destroyed in reverse order, so the query goes before the connection it uses, and
    // the session outlives them all.
    std::unique_ptr<TBasisClass> session_ = CreateSession(npMirvalen);
    SqlRecorder database_;
    TADOConnection connection_;
    std::unique_ptr<TADOQuery> query_;
};

}  // namespace

// Without a host name, the database name leads to an embedded file with ".db" added. Once a host
// name is set, the same session leads to a server through ODBC.
TEST_F(Connections, UseDatabaseOfSessionLogin) {
    const TemporaryHome home;
    session_->SetDataBaseName(u"/home/ayşe/örnek"_s);
    session_->SetDB_UserName(u"AYŞE"_s);
    const auto embedded =
        ConnectionSettings::Parse(CreateDBXConnection(false, ConnParamFromSession())->ConnectionString);
    EXPECT_EQ(embedded.Value(u"Provider"), u"Embedded");
    EXPECT_EQ(embedded.Value(u"Data Source"), u"/home/ayşe/örnek.db");
    const auto ofUnopenedQuery =
        ConnectionSettings::Parse(TXQuery(nullptr).CreateNewBlobConnection(false)->ConnectionString);
    EXPECT_EQ(ofUnopenedQuery.Value(u"Data Source"), u"/home/ayşe/örnek.db");

    session_->SetDB_HostName(u"SUNUCU"_s);
    // Semicolon and equals sign also separate the entries of a connection string, so this password
    // arrives whole only if it is quoted on writing and unquoted by Parse.
    session_->SetDB_PassWord(u"a;b=c"_s);
    const auto server = ConnectionSettings::Parse(CreateDBXConnection(false, ConnParamFromSession())->ConnectionString);
    EXPECT_EQ(server.Value(u"Provider"), u"Odbc");
    EXPECT_EQ(server.Value(u"Server"), u"SUNUCU");
    EXPECT_EQ(server.Value(u"PWD"), u"a;b=c");
    EXPECT_EQ(server.Value(u"Encrypt"), u"yes");
    EXPECT_EQ(server.Value(u"TrustServerCertificate"), u"no");
    // This setting changes only whether the server's certificate is accepted unchecked; the
    // connection stays encrypted either way.
    RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString())
        .WriteInteger(u"VeriTabaniSertifikaKabul"_s, 1);
    const auto trusted =
        ConnectionSettings::Parse(CreateDBXConnection(false, ConnParamFromSession())->ConnectionString);
    EXPECT_EQ(trusted.Value(u"Encrypt"), u"yes");
    EXPECT_EQ(trusted.Value(u"TrustServerCertificate"), u"yes");
}

TEST_F(Connections, SharedTablesOfServerAreReadOverOneLogin) {
    // Static, so that the lambda can reach it without a capture.
    static QStringList databases;  // the database of each login
    OfferedLibrary library(u"ZelDBXC.DLL"_s);
    library.Export<GetZelvarDbxExport>("GetZelvarDBX",
                                       [](TDataBaseType, const QString&, const QString& database, auto...) {
                                           databases.append(database);
                                           DbxSettings settings;
                                           settings.ConnectionString = SqlRecorder::ConnectionString();
                                           return settings;
                                       });
    // Empties the slot, so that a library loaded earlier isn't used in place of the offered one.
    FreeGeneralDll(ConnectionLibrarySlot);
    session_->SetDB_HostName(u"ORTAK"_s);
    database_.Answer(u"SELECT"_s, {{{u"KOD"_s, ftString, 5}}, {{u"1"_s}}});
    const QString shared = u"SELECT * FROM TAKVIMTRA"_s;
    for (int i = 0; i < 3; ++i) TXQuery(nullptr).RecSQL(shared);
    // Each of the three queries is destroyed after its read, yet there is one login, so the shared
    // connection must outlive them.
    EXPECT_EQ(databases, QStringList{u"ZELVAR"_s});

    // A query with a login of its own returns to its own database after it has read a shared table.
    TXQuery books(nullptr);
    books.SwitchMultiLogin(npMirvalen, dtMsSQL, u"MUHASEBE"_s, u"AYŞE"_s, u"a"_s);
    for (const QString& select : {shared, shared, u"SELECT * FROM MUPLAN"_s}) books.RecSQL(select);
    // The first entry is left from the loop above. The two shared reads of `books` add one login
    // between them, and MUPLAN adds the one to its own database.
    EXPECT_EQ(databases, QStringList({u"ZELVAR"_s, u"ZELVAR"_s, u"MUHASEBE"_s}));
}

TEST_F(Connections, WithoutServerDatabaseIsPrivateFileOfUser) {
    const TemporaryHome home;
    session_->SetDataBaseName(u"Örnek Şirket"_s);
    const auto connection = CreateDBXConnection(false, ConnParamFromSession());
    const auto query = CreateADOQuery(connection.get());
    // False without an exception means that the new file already has the table TBLSICIL, only no
    // matching row. The apostrophe in the name would end the literal if it were not doubled.
    EXPECT_FALSE(RecADOSQL(*query, u"SELECT SICILNO FROM TBLSICIL WHERE ADI="_s + QuotedSQLStr(u"O'Neil")));
    const QString file = GetSpecialFolder(28) + u"/Zelvar/Örnek Şirket.db"_s;
    EXPECT_TRUE(QFile::exists(file));
    EXPECT_FALSE(QFile::permissions(file) & (QFile::ReadGroup | QFile::ReadOther));
    EXPECT_THROW(RecADOSQL(*query, u"SELECT * FROM YOK"_s), EZelvarADOLayerException);

    // If the folder is moved away while a user is logged in, no empty one is created in its place, so that it can be
    // moved back.
    session_->SetZelvar_User(1);
    // Shows that connecting still works with a user logged in, so the later exception is due to
    // the moved folder.
    EXPECT_NO_THROW(CreateDBXConnection(false, ConnParamFromSession()));
    const QString folder = QFileInfo(file).path();
    // An assertion, because the checks below mean nothing if the folder is still in place.
    ASSERT_TRUE(QFile::rename(folder, folder + u".eski"_s));
    EXPECT_THROW(TXQuery(nullptr).RecSQL(u"SELECT * FROM TBLSICIL"_s), Exception);
    EXPECT_FALSE(QFile::exists(folder));
}

TEST_F(Connections, ErrorTextTellsKindOfError) {
    // `kinds` are the numbers that IsDBErrorKind must find in the error text, `otherKinds` those
    // it must not. The first two cases share the state 23000, so only the native codes 547 and
    // 2627 tell them apart. The last case has no code in its text and so belongs to none of the
    // kinds tried.
    const struct {
        SqlError error;
        TDataBaseType database;
        QString text;
        std::vector<int> kinds, otherKinds;
    } cases[] = {
        {{u"Microsoft SQL Native Client"_s, u"x"_s, u"23000"_s, 547},
         dtMsSQL,
         u"x(ZelvarMS-23000,547)\r\n"_s,
         {0, 1},
         {20}},
        {{u"ODBC Driver 18"_s, u"x"_s, u"23000"_s, 2627}, dtMsSQL, u"x(ZelvarMS-23000,2627)\r\n"_s, {20}, {0, 1, 5}},
        {{u"Oracle"_s, u"ORA-00001: x"_s, u"23000"_s, 1},
         dtOracle,
         u"ORA-00001: x(ZelvarORA-23000,1)\r\n"_s,
         {20},
         {0}},
        {{u"Provider"_s, u"x"_s, u"HY000"_s, 0}, dtMsSQL, u"x(ZelvarADO)\r\n"_s, {}, {0, 20, 27}},
    };
    for (const auto& row : cases) {
        session_->SetDataBaseType(row.database);
        const QString text = ErrorTextOf(row.error);
        EXPECT_EQ(text, row.text);
        for (const int kind : row.kinds) EXPECT_TRUE(IsDBErrorKind(kind, text)) << kind;
        for (const int kind : row.otherKinds) EXPECT_FALSE(IsDBErrorKind(kind, text)) << kind;
    }
    try {
        // Without details from the database, the message stays as it is, with no suffix in
        // brackets, and the exception has the general class.
        RaiseADOErrors(Exception(u"bağlantı yok"_s), {});
    } catch (const Exception& error) {
        EXPECT_EQ(error.ClassName(), u"EZelvarDataBaseException");
        EXPECT_EQ(error.Message(), u"bağlantı yok");
    }
}

TEST_F(Connections, AReadOnlySessionRefusesToWrite) {
    session_->SetDBReadOnly(true);
    // Small letters and a line break after the table name check that a write is recognised however
    // it is typed.
    query_->SQL().SetText(u"update SICIL\r\nset ADI='X'"_s);
    EXPECT_THROW(ExecADOQueryLogged(*query_), EZelvarDataBaseException);
    // The refusal must come before anything is sent, not as an error from the database.
    EXPECT_TRUE(database_.Texts().isEmpty());
    session_->SetDBReadOnly(false);
    ExecADOQueryLogged(*query_);
    EXPECT_EQ(database_.Texts().size(), 1);
}

TEST_F(Connections, EveryStatementIsTracedAlsoWhenItFails) {
    const GivenCommandLine line({u"/PROFILER"_s});
    std::vector<DebugRecord> records;
    SendToProfiler = [&](const DebugRecord& record) { records.push_back(record); };
    query_->SQL().SetText(u"UPDATE SICIL SET ADI=:AD"_s);
    // Creates the parameters from the markers in the text; ParamByName needs them in the next
    // line.
    query_->Parameters.ParseSQL(query_->SQL().Text());
    query_->Parameters.ParamByName(u"AD").Value = u"ŞİRİN"_s;
    ExecADOQueryLogged(*query_);
    // The returned text doesn't matter here: the call only provides a statement that fails.
    ErrorTextOf({u"Provider"_s, u"x"_s, u"HY000"_s, 0});
    // Must come before the assertion, which leaves the test on failure while the lambda still
    // refers to the local `records`.
    SendToProfiler = nullptr;

    ASSERT_EQ(records.size(), 2u);
    EXPECT_TRUE(records[0].text.startsWith(u"[Mem-KB]"_s) && records[0].text.contains(u" [Dur-s]"_s));
    // The statement is traced with its marker :AD, and the value appears only in the separate text
    // of the parameters.
    EXPECT_TRUE(records[0].text.endsWith(u"\r\n[Exec]UPDATE SICIL SET ADI=:AD\r\n"_s));
    EXPECT_EQ(records[0].parameters, u"ŞİRİN\r\n");
    EXPECT_TRUE(records[1].text.contains(u"[SQL]SELECT * FROM SICIL"_s));
}

TEST_F(Connections, ABlobIsReadAndWrittenInItsRow) {
    OfferedLibrary library(u"ZelDBXC.DLL"_s);
    library.Export<GetZelvarDbxExport>("GetZelvarDBX", [](auto...) {
        DbxSettings settings;
        settings.ConnectionString = SqlRecorder::ConnectionString();
        return settings;
    });
    FreeGeneralDll(ConnectionLibrarySlot);
    const QString select = u"SELECT * FROM RAPORTASLAK WHERE INCKEYNO = 5"_s;
    QBuffer stream;
    stream.open(QIODevice::ReadWrite);
    // The column exists but there is no row, so reading returns false and doesn't raise an error.
    database_.Answer(select, {{{u"GRIDLAYOUT"_s, ftBlob}}, {}});
    EXPECT_FALSE(TransferBlobField(select, u"GRIDLAYOUT"_s, &stream, BlobDirection::Read));

    // The length is given because of the zero byte in the middle, at which a C string would end.
    database_.Answer(select, {{{u"GRIDLAYOUT"_s, ftBlob}}, {{QByteArray("a\0b", 3)}}});
    EXPECT_TRUE(TransferBlobField(select, u"GRIDLAYOUT"_s, &stream, BlobDirection::Read));
    EXPECT_EQ(stream.readAll(), QByteArray("a\0b", 3));
    // readAll has left the stream at its end, so writing all three bytes shows that the transfer
    // starts from the beginning of the stream.
    EXPECT_TRUE(TransferBlobField(select, u"GRIDLAYOUT"_s, &stream, BlobDirection::Write));
    const SentStatement written = database_.Sent().back();
    // The table and the condition are taken from the select, and the content travels as a
    // parameter rather than in the text.
    EXPECT_EQ(written.text, u"UPDATE RAPORTASLAK SET GRIDLAYOUT = ? WHERE INCKEYNO = 5");
    EXPECT_EQ(written.parameters.at(0).ToBytes(), QByteArray("a\0b", 3));
    EXPECT_FALSE(TransferBlobField(select, u"YOK"_s, &stream, BlobDirection::Write));
}

// A doubled apostrophe doesn't end the quoted text, so "can" keeps its small letters. The dotless
// ı stays as it is even outside quotes, and the EXEC statement isn't changed at all.
TEST(StatementTexts, AreWrittenInCapitalsOutsideQuotes) {
    const std::pair<QString, QString> cases[] = {
        {u"select adı from sicil where adi='ali ''veli'' can'"_s,
         u"SELECT ADı FROM SICIL WHERE ADI='ali ''veli'' can'"_s},
        {u"exec sp_helpfile 'x'"_s, u"exec sp_helpfile 'x'"_s},
    };
    for (const auto& [sql, upper] : cases) EXPECT_EQ(UpperCaseSQLOutsideQuotes(sql), upper);
}
