/*
 * Checks that a database file of the first version, opened with the current definition, gets the
 * current schema and correctly converted data. The tests create a file from the stored first
 * schema, insert old rows, let the connection go and open the same path again, which runs the
 * upgrade. ReadSchema compares structures, and the other tests query the converted rows. The order
 * matters: rows inserted after the second opening would not be upgraded.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "framework/foundation/sql_text.h"
#include "platform/data/embedded/database_file.h"
#include "platform/data/embedded/engine_values.h"
#include "tests/support/printers.h"

namespace {

// The path is relative, so the tests must run in the folder that contains tests/schema. The
// definition gets only a name and tables. EXPECT_TRUE is used because the ASSERT macros of
// GoogleTest need a function that returns void.
DatabaseDefinition ReadFirstVersion(const QString& name) {
    QFile file(u"tests/schema/%1_1.sql"_s.arg(name));
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    return {.name = name, .tables = QString::fromUtf8(file.readAll())};
}

QStringList ReadSchema(Engine& engine) {
    QStringList schema;
    // Names that begin with sqlite_ belong to SQLite itself, such as automatic indexes, and are
    // left out. Together with simplified(), which folds line breaks and repeated blanks, this
    // leaves only real differences between the statements.
    EngineStatement rows(engine, u"SELECT sql FROM sqlite_master WHERE name NOT GLOB 'sqlite_*' ORDER BY name"_s);
    while (rows.Step()) schema.append(ColumnValue(rows.Handle(), 0).ToText().simplified());
    return schema;
}

}  // namespace

// Fails when a table or a column is renamed or taken away without an upgrade.
TEST(Upgrade, GivesFirstVersionTheSchemaOfNewFile) {
    const QTemporaryDir folder;
    for (const QString& name : {u"company"_s, u"family"_s}) {
        const DatabaseDefinition& today = *FindDatabaseDefinition(name);
        // The returned connection is not kept, so it is gone before the next line opens the same
        // file.
        OpenDatabaseFile(folder.filePath(name), ReadFirstVersion(name), {});
        const QStringList upgraded = ReadSchema(*OpenDatabaseFile(folder.filePath(name), today, {}));
        const QStringList made = ReadSchema(*OpenDatabaseFile(folder.filePath(name + u"-new"_s), today, {}));
        // Reports each statement that a new file does not have, with its text. The comparison of
        // sizes below catches the opposite case, an object that the upgrade did not create.
        for (const QString& each : upgraded) EXPECT_TRUE(made.contains(each)) << each.toStdString();
        EXPECT_EQ(upgraded.size(), made.size());
    }
}

TEST(Upgrade, CorrectsCurrenciesForBankFiles) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"family"_s);
    OpenDatabaseFile(path, ReadFirstVersion(u"family"_s), {})
        ->Run(
            u"INSERT INTO KUR (SIRA, ISIM, ZELVARSIRA) VALUES (1, 'ABD DOLARI', 1), (2, 'EURO', 2), (3, 'STERLIN', 2)"_s);
    // The three rows must match exactly, so a count of 3 means that all are right. ABD DOLARI
    // becomes USD, and EURO goes from 2 to 20. STERLIN also had 2 and must keep it, so the number
    // alone must not decide the correction.
    EXPECT_EQ(OpenDatabaseFile(path, *FindDatabaseDefinition(u"family"), {})
                  ->Number(u"SELECT count(*) FROM KUR WHERE (ISIM, ZELVARSIRA) IN (VALUES ('USD', 1), ('EURO', 20), "
                           "('STERLIN', 2))"_s),
              3);
}

// Company 01 has only months of 2025 and a pension rate of its own (4). Company 02 has already begun 2026 with values
// of its own.
TEST(Upgrade, AddsLawOf2026WhereItIsMissing) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"company"_s);
    OpenDatabaseFile(path, ReadFirstVersion(u"company"_s), {})
        ->Run(
            u"INSERT INTO TBLGLOB (ISYERI, YIL, AY, ASG_UCRET, ISVR_MAL_NOR, BEMORAN) VALUES "
            "('01', 2025, 1, 26005.5, 11, 4), ('01', 2025, 12, 26005.5, 11, 4), "
            "('02', 2025, 1, 26005.5, 11, 3), ('02', 2025, 12, 26005.5, 11, 3), ('02', 2026, 1, 30000, 11, 3);"
            "INSERT INTO TBLGELIR (ISYERI, YIL, DEGER1) VALUES ('01', 2025, 158000), ('02', 2025, 158000), "
            "('02', 2026, 170000)"_s);
    const auto file = OpenDatabaseFile(path, *FindDatabaseDefinition(u"company"), {});
    // Puts the values of 2026 into one text: first the months from TBLGLOB, then the year's value
    // from TBLGELIR. Without ifnull, a missing KIDEM_TAV would make the whole joined text null.
    const auto law = [&](const QString& company) {
        EngineStatement rows(*file,
                             Sql(u"SELECT ASG_UCRET||' '||ISVR_MAL_NOR||' '||BEMORAN||' '||ifnull(KIDEM_TAV, '') "
                                 "FROM TBLGLOB WHERE ISYERI=%1 AND YIL=2026 UNION ALL SELECT DEGER1 FROM "
                                 "TBLGELIR WHERE ISYERI=%1 AND YIL=2026",
                                 company));
        QStringList found;
        while (rows.Step()) found.append(ColumnValue(rows.Handle(), 0).ToText());
        return found.join(u'|');
    };
    // Company 01 gets two months and the year's value 190000. The new months have the new wage
    // 33030 but keep the company's own rate 4.
    EXPECT_EQ(law(u"01"_s), u"33030.0 12.0 4.0 64948.77|33030.0 12.0 4.0 73729.87|190000"_s);
    // The month that company 02 already had keeps 30000 and 11, and its KIDEM_TAV stays empty,
    // hence the blank before the bar. Only the missing month is added, with the rate 3, and 170000
    // is not replaced.
    EXPECT_EQ(law(u"02"_s), u"30000.0 11.0 3.0 |33030.0 12.0 3.0 73729.87|170000"_s);
}

// Employee 1 married after the hire, employee 2 after the exit. Employee 3 left as a pensioner, and the card was only
// saved again after the exit. Employee 4 gave up the pension after the exit.
TEST(Upgrade, UpdatesCardsFromLatestMonth) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"company"_s);
    OpenDatabaseFile(path, ReadFirstVersion(u"company"_s), {})
        ->Run(
            u"INSERT INTO TBLSICIL (ISYERI, SICILNO, MEDENIHAL, SICSSKBELGE, CIKISTAR, UPDATETAR) VALUES "
            "('01', '1', 'B', '01', NULL, '2026-03-01'), ('01', '2', 'E', '02', '2026-01-15', '2026-02-01'), "
            "('01', '3', 'B', '01', '2026-01-15', '2026-02-01'), ('01', '4', 'E', '01', '2026-01-15', '2026-02-01');"
            "UPDATE TBLSICIL SET SICSSKKANUN = iif(SICILNO = '4', '05510', '00000');"
            "INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI, MEDENIHAL, SSKBELGE) VALUES "
            "('01', '1', 2025, 12, 0, 'B', '01'), ('01', '1', 2026, 1, 0, 'E', '02'), "
            "('01', '2', 2026, 1, 0, 'B', '01'), ('01', '3', 2026, 1, 0, 'E', '02'), ('01', '4', 2026, 1, 0, 'E', '02')"_s);
    const auto file = OpenDatabaseFile(path, *FindDatabaseDefinition(u"company"), {});
    // These are employees 1, 2 and 3. 1 takes E and 02 from January 2026, not B and 01 from
    // December 2025. 2 keeps the card, although the last month still says B and 01. 3 takes the
    // values of the last month.
    EXPECT_EQ(file->Number(u"SELECT count(*) FROM TBLSICIL WHERE MEDENIHAL = 'E' AND SICSSKBELGE = '02'"_s), 3);
    // Employee 4 has the same dates and the same last month as 3, but SICSSKKANUN is 05510 instead
    // of 00000, and the card must keep 01. The query returns the employee's number, so the
    // expected 4 is no count.
    EXPECT_EQ(file->Number(u"SELECT SICILNO FROM TBLSICIL WHERE SICSSKBELGE = '01'"_s), 4);
}

TEST(Upgrade, KeepsNumbersOfPersonnelFiles) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"company"_s);
    OpenDatabaseFile(path, ReadFirstVersion(u"company"_s), {})
        ->Run(
            u"INSERT INTO TBLSICIL (ISYERI, SICILNO, OZLUKID) VALUES ('01', '1', -1), ('01', '2', 4);"
            "INSERT INTO TBLOZLUK (OZLUKID) VALUES (4)"_s);
    // The sum 3 is -1 + 4. Both numbers must appear in OZLUK, also the negative one, which has no
    // row in TBLOZLUK. If it were lost, the sum would be 4.
    EXPECT_EQ(
        OpenDatabaseFile(path, *FindDatabaseDefinition(u"company"), {})->Number(u"SELECT sum(OZLUKID) FROM OZLUK"_s),
        3);
}

// In company 01 employee 1 earns 30,000 a month and 2 earns 200 an hour, for 7.5 hours on 30 days. 3 left in March. 4
// and 5 are paid by a second wage code, and 5 still has an amount from before. In company 02 the clerk has defined an
// item of his own.
TEST(Upgrade, AddsSeveranceByWageWhereNoneWasDefined) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"company"_s);
    OpenDatabaseFile(path, ReadFirstVersion(u"company"_s), {})
        ->Run(
            u"INSERT INTO TBLSIRKET (ISYERI, SIMDIKIYIL, SIMDIKIAY, DEFHESAP, GUNLUK_SAAT) VALUES "
            "('01', 2026, 5, 'AYLIK', 7.5), ('02', 2026, 5, 'AYLIK', 7.5);"
            "INSERT INTO TBLHESAP (ISYERI, HESAPKODU, YIL, AY, AYICI) VALUES "
            "('01', 'AYLIK', 2026, 5, 0), ('02', 'AYLIK', 2026, 5, 0), ('01', 'GUNLUK', 2026, 3, 0), "
            "('01', 'GUNLUK', 2026, 5, 0);"
            "INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, UCRET_NEVI, UCRETI) VALUES "
            "('01', '1', 2026, 5, 0, 'AYLIK', 'A', 30000), ('01', '2', 2026, 5, 0, 'AYLIK', 'S', 200), "
            "('02', '1', 2026, 5, 0, 'AYLIK', 'A', 30000), ('01', '3', 2026, 3, 0, 'AYLIK', 'A', 40000), "
            "('01', '4', 2026, 2, 0, 'GUNLUK', 'G', 900), ('01', '4', 2026, 3, 0, 'GUNLUK', 'G', 1000), "
            "('01', '5', 2026, 5, 0, 'GUNLUK', 'A', 50000);"
            "INSERT INTO TBLKIDEMPUA (ISYERI, SICILNO, TIP, SIRA_NO, TUTAR) VALUES ('01', '5', 1, 1, 120000);"
            "INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO, CARPAN) VALUES ('02', 'AYLIK', 2, 1, 'B')"_s);
    const auto file = OpenDatabaseFile(path, *FindDatabaseDefinition(u"company"), {});
    const auto number = [&](const QString& select) { return file->Number(select); };
    // The amounts are wages of a year: 12 * 30000 for 1, and 12 * 30 * 7.5 * 200 = 540000 for 2.
    // Employees 3 and 4 are calculated from March, their latest month, so 4 gets 1000 a day and
    // not the 900 of February. The 600000 of employee 5 replaces the old 120000.
    for (const auto& [employee, amount] :
         {std::pair{1, 360000}, {2, 540000}, {3, 12 * 40000}, {4, 12 * 30 * 1000}, {5, 12 * 50000}})
        EXPECT_EQ(number(Sql(u"SELECT TUTAR FROM TBLKIDEMPUA WHERE ISYERI='01' AND SICILNO=%1", employee)), amount);
    // GUNLUK exists in March and in May but must get one item, not one for each month.
    for (const QString& code : {u"AYLIK"_s, u"GUNLUK"_s})
        EXPECT_EQ(number(Sql(u"SELECT count(*) FROM KIDEMDET WHERE ISYERI='01' AND HESAPKODU=%1 AND CARPAN='U'", code)),
                  1);
    // The clerk's own item remains the only one of company 02, and the next check expects no
    // amounts there.
    EXPECT_EQ(number(u"SELECT count(*) FROM KIDEMDET WHERE ISYERI='02'"_s), 1);
    EXPECT_EQ(number(u"SELECT count(*) FROM TBLKIDEMPUA WHERE ISYERI='02'"_s), 0);
}
