#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "platform/data/embedded/database_file.h"
#include "platform/data/embedded/engine_values.h"
#include "tests/support/printers.h"

namespace {

DatabaseDefinition FirstVersion(const QString& name) {
    QFile file(u"tests/schema/%1_1.sql"_s.arg(name));
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    return {.name = name, .tables = QString::fromUtf8(file.readAll())};
}

QStringList Schema(Engine& engine) {
    QStringList schema;
    EngineStatement rows(engine, u"SELECT sql FROM sqlite_master WHERE name NOT GLOB 'sqlite_*' ORDER BY name"_s);
    while (rows.Step()) schema.append(ColumnValue(rows.Handle(), 0).ToText().simplified());
    return schema;
}

}  // namespace

// Fails when a table or a column is renamed or taken away without an upgrade.
TEST(Upgrade, MakesTheFirstVersionEqualToANewFile) {
    const QTemporaryDir folder;
    for (const QString& name : {u"company"_s, u"family"_s}) {
        const DatabaseDefinition& today = *FindDatabaseDefinition(name);
        OpenDatabaseFile(folder.filePath(name), FirstVersion(name), {});
        const QStringList upgraded = Schema(*OpenDatabaseFile(folder.filePath(name), today, {}));
        const QStringList made = Schema(*OpenDatabaseFile(folder.filePath(name + u"-new"_s), today, {}));
        for (const QString& each : upgraded) EXPECT_TRUE(made.contains(each)) << each.toStdString();
        EXPECT_EQ(upgraded.size(), made.size());
    }
}

TEST(Upgrade, KeepsThePersonnelFiles) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"company"_s);
    OpenDatabaseFile(path, FirstVersion(u"company"_s), {})
        ->Run(
            u"INSERT INTO TBLSICIL (ISYERI, SICILNO, OZLUKID) VALUES ('01', '1', -1), ('01', '2', 4);"
            "INSERT INTO TBLOZLUK (OZLUKID) VALUES (4)"_s);
    EXPECT_EQ(
        OpenDatabaseFile(path, *FindDatabaseDefinition(u"company"), {})->Number(u"SELECT sum(OZLUKID) FROM OZLUK"_s),
        3);
}
