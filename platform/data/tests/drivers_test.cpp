/*
 * Runs the same tests through TADOConnection and TADOQuery on two drivers, Odbc with SQLite3 and
 * Embedded, so that a difference between them shows up as a failure. The fixture gives each test a
 * new database file in its own temporary directory, and Write and Open share one connection, which
 * opens by itself when a statement needs it. The last test works on SqlDrivers directly, because
 * it needs two connections that read the same file with different letters.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>
#include <atomic>
#include <thread>

#include "platform/data/ado.h"
#include "platform/data/embedded/definition.h"
#include "platform/runtime/string_list.h"

namespace {

// Both drivers get the same table, Embedded from the registered definition and Odbc by running
// this text. NO is an integer primary key, so SQLite numbers the rows of inserts that leave it
// out.
const QString Table =
    uR"(CREATE TABLE SICIL (NO INTEGER PRIMARY KEY, AD varchar(30) NOT NULL UNIQUE,
    YAS smallint, UCRET float, GIRIS date, SAAT datetime, NOTLAR text, RESIM blob))"_s;

// Tests what all drivers must do alike, through a data set.
class Drivers : public testing::TestWithParam<const char*> {
protected:
    // The definition must be registered before a connection string refers to it by name.
    // GoogleTest treats the two instantiations as separate suites, so a full run registers it
    // twice.
    static void SetUpTestSuite() {
        DatabaseDefinition definition;
        definition.name = u"drivers"_s;
        definition.tables = Table;
        RegisterDatabaseDefinition(definition);
    }

    Drivers() {
        connection.ConnectionString = QString::fromUtf8(GetParam()).arg(directory.filePath(u"test.db"_s));
        // The embedded driver creates the table from its definition, and a second CREATE TABLE
        // would fail.
        if (!connection.ConnectionString.contains(u"Definition"_s)) connection.Execute(Table);
    }

    qint64 Write(const QString& text, std::vector<Variant> values = {}) { return connection.Execute(text, values); }
    // There is one query for the whole test, so a further call replaces the rows that an earlier
    // reference showed.
    TADOQuery& Open(const QString& text) {
        query.SetConnection(&connection);
        query.SQL().SetText(text);
        query.Open();
        return query;
    }

    // Members are destroyed in reverse order, so the query and the connection are gone before the
    // directory is removed with the database file.
    QTemporaryDir directory;
    TADOConnection connection;
    TADOQuery query;
};

}  // namespace

TEST_P(Drivers, ReturnsStoredValuesUnchanged) {
    const QString name = u"ŞİRİN İĞDE'nin ğüşöç"_s;
    const QString note = QString(u"Çok uzun bir açıklama; "_s).repeated(1000);
    QByteArray picture;
    // 7 and 256 have no common factor, so the bytes run through all 256 values, zero included,
    // before the pattern repeats.
    for (int i = 0; i < 100'000; ++i) picture.append(char(i * 7));
    const QString insert =
        u"INSERT INTO SICIL (AD, YAS, UCRET, GIRIS, SAAT, NOTLAR, RESIM) VALUES (?, ?, ?, ?, ?, ?, ?)"_s;
    // Dates count days and times are fractions of a day, so they can be added: 13:45:10 is 49510
    // of 86400 seconds, about 0.573.
    const double moment = EncodeDate(2023, 1, 31) + EncodeTime(13, 45, 10);
    EXPECT_EQ(Write(insert,
                    {name, 42, 10008.55, Variant::Date(EncodeDate(2023, 1, 31)), Variant::Date(moment), note, picture}),
              1);
    // AD is NOT NULL, so this insert works only if a null QString is stored as empty text.
    // Variant::Null() is what stores a NULL.
    Write(insert, {QString(), Variant::Null(), Variant::Null(), Variant::Null(), Variant::Null(), Variant::Null(),
                   Variant::Null()});

    TADOQuery& rows = Open(u"SELECT * FROM SICIL ORDER BY NO"_s);
    ASSERT_EQ(rows.RecordCount(), 2);
    EXPECT_EQ(rows.FieldByName(u"AD")->AsString(), name);
    // The size is that of the declaration, varchar(30), as the stored name has just 20 characters.
    EXPECT_EQ(rows.FieldByName(u"AD")->Size, 30);
    EXPECT_EQ(rows.FieldByName(u"YAS")->AsInteger(), 42);
    EXPECT_EQ(rows.FieldByName(u"YAS")->DataType, ftSmallint);
    EXPECT_EQ(rows.FieldByName(u"UCRET")->AsFloat(), 10008.55);
    EXPECT_EQ(rows.FieldByName(u"GIRIS")->AsDateTime(), EncodeDate(2023, 1, 31));
    // The tolerance is in days: 1e-8 of 86400 seconds is a little under a millisecond.
    EXPECT_NEAR(rows.FieldByName(u"SAAT")->AsDateTime(), moment, 1e-8);
    EXPECT_EQ(rows.FieldByName(u"SAAT")->DataType, ftDateTime);
    EXPECT_EQ(rows.FieldByName(u"NOTLAR")->AsString(), note);
    EXPECT_TRUE(rows.FieldByName(u"NOTLAR")->IsBlob());
    EXPECT_EQ(rows.FieldByName(u"RESIM")->Value().ToBytes(), picture);
    rows.Next();
    EXPECT_FALSE(rows.FieldByName(u"AD")->IsNull());
    for (const char16_t* column : {u"YAS", u"UCRET", u"GIRIS", u"SAAT", u"NOTLAR", u"RESIM"})
        EXPECT_TRUE(rows.FieldByName(column)->IsNull()) << QString::fromUtf16(column).toStdString();
}

TEST_P(Drivers, CursorReadsRowsAtOnceOrInPackets) {
    for (int i = 1; i <= 20; ++i) Write(u"INSERT INTO SICIL (NO, AD) VALUES (?, ?)"_s, {i, QString::number(i)});
    Open(u"SELECT NO FROM SICIL ORDER BY NO"_s);
    // Rows 16 to 20 disappear from the table, but the default cursor has already read its 20 rows
    // on opening and keeps them.
    EXPECT_EQ(Write(u"DELETE FROM SICIL WHERE NO > 15"_s), 5);
    EXPECT_EQ(query.RecordCount(), 20);
    query.Last();
    EXPECT_EQ(query.Field(0)->AsInteger(), 20);

    query.Close();
    query.CursorLocation = TCursorLocation::Server;
    // Rows now arrive in packets of 4. Opening reads rows 1 to 4, and MoveBy(6) goes from row 1 to
    // row 7, which takes a second packet and makes the count 8.
    query.CacheSize = 4;
    query.Open();
    EXPECT_EQ(query.RecordCount(), 4);
    EXPECT_EQ(query.MoveBy(6), 6);
    EXPECT_EQ(query.RecordCount(), 8);
    query.Prior();
    EXPECT_EQ(query.Field(0)->AsInteger(), 6);
    query.Last();
    EXPECT_EQ(query.Field(0)->AsInteger(), 15);
    query.Close();
    query.Open();
    // The cursor holds 4 of 15 rows when the delete comes over the same connection. The count of
    // 15 shows that the rest is fetched first, including rows 11 to 15, which the delete removes.
    EXPECT_EQ(Write(u"DELETE FROM SICIL WHERE NO > 10"_s), 5);
    EXPECT_EQ(query.RecordCount(), 15);
    query.Close();
    query.MaxRecords = 3;
    query.Open();
    // Ten rows are left in the table, but even a move to the end stops at the third.
    query.Last();
    EXPECT_EQ(query.RecordCount(), 3);
    query.Close();
    query.MaxRecords = 0;
    query.Open();
    connection.Close();
    EXPECT_FALSE(query.Active());
}

TEST_P(Drivers, StoresOnlyCommittedTransactions) {
    const auto count = [this] { return Open(u"SELECT COUNT(*) FROM SICIL"_s).Field(0)->AsInteger(); };
    connection.BeginTrans();
    Write(u"INSERT INTO SICIL (NO, AD) VALUES (1, 'A')"_s);
    connection.RollbackTrans();
    EXPECT_EQ(count(), 0);
    connection.BeginTrans();
    Write(u"INSERT INTO SICIL (NO, AD) VALUES (1, 'A')"_s);
    EXPECT_EQ(count(), 1);
    connection.CommitTrans();
    connection.BeginTrans();
    Write(u"INSERT INTO SICIL (NO, AD) VALUES (2, 'B')"_s);
    // Closing must discard the open transaction, so B is lost. The count that follows connects
    // again by itself.
    connection.Close();
    EXPECT_EQ(count(), 1);
}

TEST_P(Drivers, ErrorsHaveNumberAndSqlState) {
    Write(u"INSERT INTO SICIL (NO, AD) VALUES (1, 'A')"_s);
    EXPECT_THROW(Write(u"INSERT INTO SICIL (NO, AD) VALUES (2, 'A')"_s), ESqlError);
    ASSERT_FALSE(connection.Errors().empty());
    const SqlError error = connection.Errors().front();
    EXPECT_NE(error.nativeError, 0);
    EXPECT_EQ(error.sqlState.size(), 5);
    // ODBC drivers put component names in square brackets before a message, and these must have
    // been removed.
    EXPECT_FALSE(error.description.startsWith(u'['));
    EXPECT_THROW(Open(u"SELECT * FROM YOK"_s), ESqlError);
    EXPECT_FALSE(query.Active());
    // A result without rows still has its 8 columns.
    EXPECT_EQ(Open(u"SELECT * FROM SICIL WHERE 1=2"_s).FieldCount(), 8);
    EXPECT_TRUE(query.IsEmpty());
}

TEST_P(Drivers, AnotherThreadCanCancelAStatement) {
    // One transaction saves SQLite from committing 1000 inserts one by one.
    connection.BeginTrans();
    for (int i = 1; i <= 1000; ++i) Write(u"INSERT INTO SICIL (NO, AD) VALUES (?, ?)"_s, {i, QString::number(i)});
    connection.CommitTrans();
    SqlDriver& driver = connection.Driver();
    std::atomic cancelled = false;
    std::atomic done = false;
    std::thread other([&] {
        // A single Cancel could come before the statement has started and miss it, so it is
        // repeated every 50 ms until the main thread sets done.
        while (!done) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            cancelled = true;
            driver.Cancel();
        }
    });
    // The join has 1000^4 combinations and NO is at least 1, so no row matches and the statement
    // would run far too long unless cancelled.
    EXPECT_THROW(Open(u"SELECT COUNT(*) FROM SICIL A, SICIL B, SICIL C, SICIL D WHERE A.NO+B.NO+C.NO+D.NO < 0"_s),
                 ESqlError);
    EXPECT_TRUE(cancelled);
    done = true;
    // The thread must have ended here, so that the Cancel below is the only one that can stop the
    // rows.
    other.join();
    {
        const auto rows = driver.Execute(u"SELECT NO FROM SICIL"_s);
        EXPECT_TRUE(rows->Next());
        // A cancel between two reads must stop the next one, although one row was already
        // delivered.
        driver.Cancel();
        EXPECT_THROW(rows->Next(), ESqlError);
    }
    EXPECT_EQ(Open(u"SELECT COUNT(*) FROM SICIL"_s).Field(0)->AsInteger(), 1000);
}

TEST(WesternDatabase, StoresLiteralsAndParametersWithTheSameLetters) {
    const QTemporaryDir folder;
    const auto open = [&](QStringView letters) {
        return SqlDrivers::Open(ConnectionSettings::Parse(
            u"Provider=Odbc;Driver=SQLite3;Letters=%1;Database=%2"_s.arg(letters, folder.filePath(u"test.db"_s))));
    };
    const auto driver = open(u"Western");
    const Variant name[] = {u"ŞİRİN"_s};
    driver->Execute(u"CREATE TABLE T (AD varchar(30))"_s);
    // The two literals and the parameter must end up as the same stored text, so that one
    // comparison finds all three rows.
    driver->Execute(u"INSERT INTO T VALUES ('ÞÝRÝN'), ('ŞİRİN'), (?)"_s, name);
    const auto read = [](const std::unique_ptr<SqlRows>& rows) {
        QStringList names;
        while (rows->Next()) names.append(rows->Value(0).ToText());
        return names;
    };
    EXPECT_EQ(read(driver->Execute(u"SELECT AD FROM T WHERE AD=?"_s, name)), QStringList(3, u"ŞİRİN"_s));
    // Read with Turkish letters, the file shows what was really stored: ÞÝRÝN in each row. The
    // Western connection turns Ş and İ into Þ and Ý when writing and back again when reading.
    EXPECT_EQ(read(open(u"Turkish")->Execute(u"SELECT AD FROM T"_s)), QStringList(3, u"ÞÝRÝN"_s));
}

INSTANTIATE_TEST_SUITE_P(Odbc, Drivers, testing::Values("Provider=Odbc;Driver=SQLite3;Database=%1"));
INSTANTIATE_TEST_SUITE_P(Embedded, Drivers, testing::Values("Provider=Embedded;Definition=drivers;Data Source=%1"));
