/*
 * Checks that opening an existing database file with a changed definition brings its tables and
 * views up to date and keeps the rows. Several definitions with different names are opened one
 * after another on the same notes.db, as if older and newer programs shared it. The changes happen
 * while the file is opened, so the order of the calls to Open is part of each test.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "platform/data/embedded/definition.h"
#include "tests/support/printers.h"

namespace {

// The caller owns the driver. Used as a temporary, it is destroyed at the end of the statement,
// before the next Open.
std::unique_ptr<SqlDriver> Open(const QTemporaryDir& folder, const QString& definition) {
    return SqlDrivers::Open(ConnectionSettings::Parse(
        u"Provider=Embedded;Definition=%1;Data Source=%2"_s.arg(definition, folder.filePath(u"notes.db"_s))));
}

// The result is -1 when there is no row, a value that none of the tests expects.
qint64 Number(SqlDriver& driver, const QString& text) {
    const std::unique_ptr<SqlRows> rows = driver.Execute(text);
    return rows->Next() ? rows->Value(0).ToInt() : -1;
}

DatabaseDefinition MakeNotesDefinition(const QString& name, int version, const QString& tables, const QString& view) {
    DatabaseDefinition notes;
    notes.name = name;
    notes.version = version;
    notes.tables = tables;
    notes.derived = u"CREATE VIEW V AS "_s + view + u"; CREATE INDEX NOTE_A ON NOTE (A)"_s;
    return notes;
}

}  // namespace

TEST(DatabaseFile, UpgradeKeepsAllRows) {
    RegisterDatabaseDefinition(
        MakeNotesDefinition(u"notes 1"_s, 1, u"CREATE TABLE NOTE (A int)"_s, u"SELECT A FROM NOTE"_s));
    // Version and tables are the same as before and just the view differs, so the step from 5 to 6
    // below shows that derived objects are renewed without a new version.
    RegisterDatabaseDefinition(
        MakeNotesDefinition(u"notes 1 mended"_s, 1, u"CREATE TABLE NOTE (A int)"_s, u"SELECT A+1 A FROM NOTE"_s));
    DatabaseDefinition third =
        MakeNotesDefinition(u"notes 3"_s, 3, u"CREATE TABLE NOTE (B int, C int)"_s, u"SELECT B+C A FROM NOTE"_s);
    // The helper also makes an index on column A, which this version no longer has, so derived is
    // set again with the view alone.
    third.derived = u"CREATE VIEW V AS SELECT B+C A FROM NOTE"_s;
    // These lead from version 1 to 2 and from 2 to 3. They need the new columns B and C to exist
    // already while A is still there: A=5 gives C=10 and B=5, so the view returns 15.
    third.upgrades = {u"UPDATE NOTE SET C=10"_s, u"UPDATE NOTE SET B=A; ALTER TABLE NOTE DROP A"_s};
    RegisterDatabaseDefinition(third);

    const QTemporaryDir folder;
    Open(folder, u"notes 1"_s)->Execute(u"INSERT INTO NOTE (A) VALUES (5)"_s);
    EXPECT_EQ(Number(*Open(folder, u"notes 1"_s), u"SELECT A FROM V"_s), 5);
    EXPECT_EQ(Number(*Open(folder, u"notes 1 mended"_s), u"SELECT A FROM V"_s), 6);
    EXPECT_EQ(Number(*Open(folder, u"notes 3"_s), u"SELECT A FROM V"_s), 15);

    // An older program refuses to open a newer file, and a new file needs no upgrade.
    EXPECT_THROW(Open(folder, u"notes 1"_s), ESqlError);
    EXPECT_EQ(Number(*Open(folder, u"notes 3"_s), u"SELECT A FROM V"_s), 15);
    const QTemporaryDir other;
    // A new file never has a column A, so the second upgrade would fail on it if it were run.
    EXPECT_EQ(Number(*Open(other, u"notes 3"_s), u"SELECT COUNT(*) FROM V"_s), 0);
}

TEST(DatabaseFile, ChangedTablesKeepTheirRows) {
    const QString key = u"CREATE TABLE NOTE (ID integer PRIMARY KEY AUTOINCREMENT, "_s;
    RegisterDatabaseDefinition(
        MakeNotesDefinition(u"narrow"_s, 1, key + u"A int, T varchar(2))"_s, u"SELECT A FROM NOTE"_s));
    RegisterDatabaseDefinition(
        MakeNotesDefinition(u"wide"_s, 1, key + u"N int DEFAULT 7, A int, T varchar(9)); CREATE TABLE MORE (A int)"_s,
                            u"SELECT A FROM NOTE"_s));
    const QTemporaryDir folder;
    // The deleted row has used up ID 2, which matters for the next ID further down.
    Open(folder, u"narrow"_s)->Execute(u"INSERT INTO NOTE (A) VALUES (5), (6); DELETE FROM NOTE WHERE A=6"_s);
    {
        const auto wide = Open(folder, u"wide"_s);
        // The kept row has ID 1, the default 7 for the new column and its old A: 100 + 70 + 5 =
        // 175.
        EXPECT_EQ(Number(*wide, u"SELECT ID*100+N*10+A FROM NOTE"_s), 175);
        // N stands second, as in the definition, and not at the end where an added column would
        // go.
        EXPECT_EQ(wide->Execute(u"SELECT * FROM NOTE"_s)->Columns()[1].name, u"N");
        wide->Execute(u"INSERT INTO NOTE (T) VALUES ('uzun yazı'); INSERT INTO MORE (A) VALUES (1)"_s);
        // The next ID is 3, so the counter has survived the change and ID 2 is not given out
        // again.
        EXPECT_EQ(Number(*wide, u"SELECT MAX(ID) FROM NOTE"_s), 3);
    }
    // Both definitions have version 1, but the narrow one has no N or MORE and a shorter T, so
    // opening throws instead of dropping data.
    EXPECT_THROW(Open(folder, u"narrow"_s), ESqlError);
    EXPECT_EQ(Number(*Open(folder, u"wide"_s), u"SELECT SUM(N) FROM NOTE"_s), 14);
}
