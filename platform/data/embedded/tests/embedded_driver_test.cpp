/*
 * Runs statements in the SQL dialect of SQL Server through the embedded driver and compares rows,
 * column types, error numbers and affected row counts with fixed expectations. Each test builds
 * its own TestDatabase in a temporary folder, so no test sees the changes of another. That
 * database starts with three persons of company 01 and one of company 02. Statements on PERSON go
 * through a view that shows company 01, while TBLPERSON shows all four, and many expected counts
 * rest on this difference. Text() turns a result into one string, and ErrorOf() turns a failure
 * into its number.
 */
#include <gtest/gtest.h>

#include <thread>

#include "platform/data/embedded/tests/test_database.h"

TEST(EmbeddedDriver, FindsNamesByLiteralAndByParameter) {
    const TestDatabase database;
    const auto driver = database.Open();
    const QString byParameter = u"SELECT NUMBER FROM PERSON WHERE NAME=?"_s;
    // All three spellings must find person 1, so case and trailing blanks don't count. In Turkish
    // the capital of "i" is "İ", which is why "Ali" equals "ALİ".
    for (const QString& name : {u"ALİ"_s, u"ali  "_s, u"Ali"_s}) {
        EXPECT_EQ(Text(*driver, u"SELECT NUMBER FROM PERSON WHERE NAME='%1'"_s.arg(name)), u"1");
        EXPECT_EQ(Text(*driver, byParameter, {name}), u"1");
    }
    // The framework sends the Turkish letters İ and Ş in a statement as Ý and Þ. Parameters keep their letters.
    EXPECT_EQ(Text(*driver, u"SELECT NUMBER FROM PERSON WHERE NAME='IÞIK'"_s), u"2");
    // The pattern must be translated too: "ÝP%" has to find "İPEK", person 3.
    EXPECT_EQ(Text(*driver, u"SELECT NUMBER FROM PERSON WHERE NAME LIKE 'ÝP%'"_s), u"3");
    EXPECT_EQ(Text(*driver, byParameter, {u"IŞIK"_s}), u"2");
    EXPECT_EQ(Text(*driver, u"SELECT NAME FROM PERSON ORDER BY NAME"_s), u"ALİ\nIŞIK\nİPEK");
}

TEST(EmbeddedDriver, ColumnsHaveTypesEvenWithoutRows) {
    const TestDatabase database;
    const auto driver = database.Open();
    // The condition 1=2 leaves no rows, so the types have to come from the statement and the table
    // definitions, not from values.
    const auto rows = driver->Execute(
        u"SELECT P.*, AGE*2 TWICE, WAGE/2, NAME+'x' LONGER, COUNT(*) OVER(), (SELECT MAX(BORN) FROM PERSON) LAST, "
        "PERSONCOUNT('01'), ISNULL(AGE,0), CASE WHEN AGE>1 THEN 'E' ELSE 'H' END FROM PERSON P WHERE 1=2"_s);
    std::vector<TFieldType> types;
    for (const SqlColumn& column : rows->Columns()) types.push_back(column.type);
    // The first nine types belong to P.* in the order of the table; BORN is declared as date but
    // reported as ftDateTime. The other eight belong to the expressions: AGE*2 and ISNULL(AGE,0)
    // stay ftSmallint like AGE, and the subquery takes the type of BORN.
    EXPECT_EQ(types, (std::vector<TFieldType>{ftString, ftString, ftString, ftFloat, ftSmallint, ftDateTime, ftDateTime,
                                              ftBlob, ftMemo, ftSmallint, ftFloat, ftString, ftInteger, ftDateTime,
                                              ftInteger, ftSmallint, ftString}));
    // Column 2 is NAME, whose size comes from varchar(50).
    EXPECT_EQ(rows->Columns()[2].size, 50);
    // P.* fills the indexes 0 to 8, so the first expression has index 9.
    EXPECT_EQ(rows->Columns()[9].name, u"TWICE");
    EXPECT_FALSE(rows->Next());
    EXPECT_TRUE(driver->Execute(u"SELECT ID FROM CAR"_s)->Columns()[0].autoIncrement);
}

TEST(EmbeddedDriver, ErrorsHaveTheNumbersOfSqlServer) {
    const TestDatabase database;
    const auto driver = database.Open();
    // Each pair holds a statement and the native error number expected for it. Several depend on
    // the test data: '1 ' equals the existing number '1', owner '9' doesn't exist, the subquery
    // finds three names where one value is allowed, and the person aged 40 makes the divisor zero.
    const std::pair<QString, int> cases[] = {
        {u"INSERT INTO PERSON (COMPANY,NUMBER) VALUES ('01','1 ')"_s, 2627},
        {u"INSERT INTO CAR (COMPANY,OWNER,PLATE) VALUES ('01','9','34 A 1')"_s, 547},
        {u"INSERT INTO CAR (COMPANY) VALUES ('01')"_s, 515},
        {u"SELECT * FROM NOBODY"_s, 208},
        {u"SELECT NOTHING FROM PERSON"_s, 207},
        {u"SELECT COMPANY FROM PERSON, CAR"_s, 209},
        {u"SELECT X.NAME FROM PERSON"_s, 4104},
        {u"SELECT NAME FROM PERSON WHERE"_s, 102},
        {u"SELECT NAME NAME NAME FROM PERSON"_s, 102},
        {u"SELECT NOSUCH(NAME) FROM PERSON"_s, 195},
        {u"EXEC NOSUCH 1"_s, 2812},
        {u"DECLARE @X INT"_s, 102},
        {u"SELECT NAME FROM PERSON WHERE AGE='x'"_s, 245},
        {u"SELECT NAME FROM PERSON WHERE BORN='31.02.2023'"_s, 241},
        {u"SELECT (SELECT NAME FROM PERSON)"_s, 512},
        {u"SELECT WAGE/(AGE-40) FROM PERSON"_s, 8134},
    };
    // ErrorOf also reads the rows, so an error that appears only while rows are fetched is counted
    // as well.
    for (const auto& [statement, number] : cases)
        EXPECT_EQ(ErrorOf(*driver, statement), number) << qPrintable(statement);

    // The position in the message counts from 1. The second "=" is the 26th character of the
    // second line, and the line break inside the statement must be counted for that.
    try {
        driver->Execute(u"SELECT NAME\nFROM PERSON WHERE NAME = = 'x'"_s);
        FAIL();
    } catch (const ESqlError& error) {
        EXPECT_EQ(error.Errors().front().source, u"Microsoft OLE DB Provider for SQL Server");
        EXPECT_TRUE(error.Message().contains(u"satır 2, sütun 26")) << qPrintable(error.Message());
    }
}

TEST(EmbeddedDriver, BadInputIsRefusedAndChangesNothing) {
    const TestDatabase database;
    const auto driver = database.Open();
    const QString everything = u"SELECT * FROM TBLPERSON"_s;
    const QString before = Text(*driver, everything);
    // A valid update stands before the one with the bad name. If the batch ran up to the faulty
    // part, AGE would be 1 and the comparison at the end would fail.
    const auto named = [](const QString& name) {
        return u"UPDATE PERSON SET AGE=1; UPDATE PERSON SET NAME='%1'"_s.arg(name);
    };

    // The texts cover quotes that end a literal too early, a NUL character, a name longer than the
    // 50 characters of its column, an unfinished literal and comment, very deep nesting, a very
    // long sum and a hexadecimal number.
    const QString texts[] = {named(u"O'NEIL"_s),
                             named(u"'"_s),
                             named(u"x"_s + QChar(0) + u"y"_s),
                             named(QString(10000, u'x')),
                             u"UPDATE PERSON SET AGE=1; UPDATE PERSON SET NAME='unfinished"_s,
                             u"UPDATE PERSON SET AGE=1 /* unfinished"_s,
                             u"UPDATE PERSON SET AGE="_s + QString(10000, u'('),
                             u"UPDATE PERSON SET AGE=1"_s + u"+1"_s.repeated(10000),
                             u"UPDATE PERSON SET AGE=0x10"_s};
    for (const QString& text : texts) EXPECT_NE(ErrorOf(*driver, text), 0) << qPrintable(text.left(80));
    // The same limits hold for parameters, which don't pass through the lexer as part of the
    // statement.
    for (const QString& value : {u"x"_s + QChar(0), QString(10000, u'x')})
        EXPECT_NE(ErrorOf(*driver, u"UPDATE PERSON SET NAME=?"_s, {value}), 0);
    EXPECT_EQ(Text(*driver, everything), before);

    // A parameter is a value and not a part of the statement, so its quote and its DELETE arrive
    // in the column as plain text. NOTE has no declared size and takes all 10000 characters.
    driver->Execute(u"UPDATE PERSON SET NAME=?, NOTE=? WHERE NUMBER='1'"_s,
                    std::vector<Variant>{u"'; DELETE FROM PERSON--"_s, QString(10000, u'x')});
    EXPECT_EQ(Text(*driver, u"SELECT NAME, LEN(NOTE) FROM PERSON WHERE NUMBER='1'"_s),
              u"'; DELETE FROM PERSON--|10000");
}

TEST(EmbeddedDriver, AcceptsThousandsOfConditions) {
    const TestDatabase database;
    const auto driver = database.Open();
    QString text = u"SELECT NAME FROM PERSON WHERE NUMBER='1'"_s;
    // This adds 2990 conditions for the numbers 10 to 2999, which nobody has. SQLite limits the
    // depth of an expression to 1000 by default, so a chain in which each OR contains the one
    // before it would be refused.
    for (int i = 10; i < 3000; ++i) text += u" OR NUMBER='%1'"_s.arg(i);
    EXPECT_EQ(Text(*driver, text), u"ALİ");
}

TEST(EmbeddedDriver, WritingToAViewChangesOnlyTheOwnCompany) {
    const TestDatabase database;
    const auto driver = database.Open();
    driver->Execute(u"UPDATE PERSON SET WAGE=1"_s);
    EXPECT_EQ(driver->RowsAffected(), 3);
    // Number 1 exists in both companies, so the join finds four pairs for three persons. Person 1
    // must still be counted and raised once.
    driver->Execute(u"UPDATE P SET AGE=P.AGE+1 FROM PERSON P INNER JOIN TBLPERSON Q ON (Q.NUMBER=P.NUMBER)"_s);
    EXPECT_EQ(driver->RowsAffected(), 3);
    driver->Execute(u"DELETE PERSON WHERE AGE>0"_s);
    EXPECT_EQ(driver->RowsAffected(), 3);
    // The person of company 02 is the one left, with his first wage and age. None of the three
    // statements reached him.
    EXPECT_EQ(Text(*driver, u"SELECT NAME, WAGE, AGE FROM TBLPERSON"_s), u"O'NEİL|9000|60");
}

TEST(EmbeddedDriver, OpenResultKeepsItsRowsWhenItsTableChanges) {
    const TestDatabase database;
    const auto driver = database.Open();
    const auto rows = driver->Execute(u"SELECT NAME FROM PERSON ORDER BY NUMBER"_s);
    ASSERT_TRUE(rows->Next());
    // This deletes the rows that the open result has yet to deliver. The current row and the two
    // after it must still be readable.
    driver->Execute(u"DELETE FROM PERSON"_s);
    EXPECT_EQ(rows->Value(0).ToText(), u"ALİ");
    // Text() continues after the current row, so ALİ isn't in the list.
    EXPECT_EQ(Text(rows.get()), u"IŞIK\nİPEK");
}

TEST(EmbeddedDriver, TransactionsCommitOrRollBack) {
    const TestDatabase database;
    const auto driver = database.Open();
    const auto other = database.Open(u"VELİ"_s);
    const QString count = u"SELECT COUNT(*) FROM TBLPERSON"_s;

    driver->Begin();
    EXPECT_EQ(Text(*driver, count), u"4");
    other->Execute(u"DELETE FROM PERSON WHERE NUMBER='3'"_s);  // `driver` holds no lock before it writes
    // The open transaction sees what the other connection has deleted meanwhile, because it has
    // written nothing yet.
    EXPECT_EQ(Text(*driver, count), u"3");
    driver->Execute(u"DELETE FROM PERSON WHERE NUMBER='2'"_s);
    // A failed statement inside a transaction undoes itself only. The transaction stays open and
    // keeps the earlier delete, so `driver` counts 2 rows while `other` still counts 3.
    EXPECT_EQ(ErrorOf(*driver, u"INSERT INTO PERSON (COMPANY,NUMBER) VALUES ('01','1')"_s), 2627);
    EXPECT_TRUE(driver->InTransaction());
    EXPECT_EQ(Text(*driver, count), u"2");
    EXPECT_EQ(Text(*other, count), u"3");
    driver->RollBack();
    // Rolling back returns person 2. Person 3 was deleted by the other connection and stays
    // deleted.
    EXPECT_EQ(Text(*driver, count), u"3");

    driver->Begin();
    driver->Execute(u"DELETE FROM PERSON WHERE NUMBER='2'"_s);
    driver->Commit();
    EXPECT_FALSE(driver->InTransaction());
    EXPECT_EQ(Text(*other, count), u"2");
}

TEST(EmbeddedDriver, FailedBatchChangesNothing) {
    const TestDatabase database;
    const auto driver = database.Open();
    // The second update gives all three persons the number 1, which violates the primary key. The
    // first update was already done by then and must be undone too, although no transaction was
    // begun.
    EXPECT_EQ(ErrorOf(*driver, u"BEGIN\nUPDATE PERSON SET AGE=1\nUPDATE PERSON SET NUMBER='1'\nEND;"_s), 2627);
    EXPECT_EQ(Text(*driver, u"SELECT AGE FROM PERSON"_s), u"30\n40\n50");
    // COMPANY and OWNER stay null, and a foreign key with a null isn't checked, so the cars need
    // no owner. The second car gets ID 2, which @@identity returns in a later call on the same
    // connection.
    driver->Execute(u"INSERT INTO CAR (PLATE) VALUES ('34 A 1'); INSERT INTO CAR (PLATE) VALUES ('34 A 2')"_s);
    EXPECT_EQ(Text(*driver, u"SELECT @@identity"_s), u"2");
}

TEST(EmbeddedDriver, StatementWorksOnceItsTableExists) {
    const TestDatabase database;
    const auto driver = database.Open();
    const QString update = u"UPDATE ##LIST SET A=P.AGE FROM ##LIST L, PERSON P WHERE P.NUMBER=L.A"_s;
    EXPECT_EQ(ErrorOf(*driver, update), 208);
    // The second attempt must fail like the first, and the same text must work after the table is
    // created. A failure may therefore not be remembered for a statement.
    EXPECT_EQ(ErrorOf(*driver, update), 208);
    driver->Execute(u"CREATE TABLE ##LIST (A INT, B VARCHAR(3)); INSERT INTO ##LIST (A) VALUES (2)"_s);
    driver->Execute(update);
    // The row starts with A=2, which selects person 2, whose age is 40.
    EXPECT_EQ(Text(*driver, u"SELECT A FROM ##LIST"_s), u"40");
}

TEST(EmbeddedDriver, ErrorOfAFunctionBecomesErrorOfTheStatement) {
    const TestDatabase database;
    const auto driver = database.Open();
    try {
        driver->Execute(u"UPDATE PERSON SET AGE=FAIL('bad')"_s);
        ADD_FAILURE();
    } catch (const ESqlError& error) {
        // The function throws EDatabaseError. The driver passes it on as ESqlError with the
        // message unchanged.
        EXPECT_EQ(error.Message(), u"bad");
    }
    EXPECT_EQ(Text(*driver, u"SELECT AGE FROM PERSON"_s), u"30\n40\n50");
}

TEST(EmbeddedDriver, ARunningStatementCanBeCancelled) {
    const TestDatabase database;
    const auto driver = database.Open();
    std::thread canceller([&] {
        // The pause lets the statement below start first, so that Cancel meets a running
        // statement.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        driver->Cancel();
    });
    QString endless = u"SELECT COUNT(*) FROM PERSON A1"_s;
    // With A1 this joins 29 copies of three persons, which is 3^29 or about 7*10^13 combinations.
    // Counting them can't end before the cancellation.
    for (int i = 2; i < 30; ++i) endless += u", PERSON A%1"_s.arg(i);
    try {
        driver->Execute(endless);
        // FAIL() would leave the function here, and destroying a thread that hasn't been joined
        // ends the program.
        ADD_FAILURE();
    } catch (const ESqlError& error) {
        // HY008 is the ODBC state for a cancelled operation.
        EXPECT_EQ(error.Errors().front().sqlState, u"HY008");
    }
    canceller.join();
    // The connection must remain usable after a cancellation.
    EXPECT_EQ(Text(*driver, u"SELECT COUNT(*) FROM PERSON"_s), u"3");
}

TEST(EmbeddedDriver, UpdateLockPreventsLostUpdates) {
    const TestDatabase database;
    database.Open()->Execute(u"UPDATE PERSON SET AGE=0 WHERE NUMBER='1'"_s);
    // Runs in three threads at once, each with its own connection.
    const auto count = [&] {
        const auto driver = database.Open();
        for (int i = 0; i < 40; ++i) {
            driver->Begin();
            // The count itself isn't used; the statement is there for its UPDLOCK. Without the
            // lock, two clerks could both read 5 and both write 6, and one step would be lost.
            driver->Execute(u"Select Count(*) From PERSON (UPDLOCK) WHERE NUMBER='1'"_s);
            const int before = Text(*driver, u"SELECT AGE FROM PERSON WHERE NUMBER='1'"_s).toInt();
            driver->Execute(u"UPDATE PERSON SET AGE=? WHERE NUMBER='1'"_s, std::vector<Variant>{before + 1});
            driver->Commit();
        }
    };
    std::vector<std::thread> clerks;
    for (int i = 0; i < 3; ++i) clerks.emplace_back(count);
    for (std::thread& clerk : clerks) clerk.join();
    // Three clerks with 40 steps each, starting from 0, give 120.
    EXPECT_EQ(Text(*database.Open(), u"SELECT AGE FROM PERSON WHERE NUMBER='1'"_s), u"120");
}

TEST(EmbeddedDriver, ReturnsStoredValuesUnchanged) {
    const TestDatabase database;
    const auto driver = database.Open();
    // The length is given because the data begins with a NUL, at which a plain C string would end.
    const QByteArray photo("\0\1\2'\xff", 5);
    const Variant moment = Variant::Date(EncodeDate(2023, 5, 1) + EncodeTime(9, 30, 15));
    // The age is passed as text and must be stored as a number.
    driver->Execute(u"UPDATE PERSON SET PHOTO=?, CHANGED=?, BORN=?, AGE=?, WAGE=? WHERE NUMBER='1'"_s,
                    std::vector<Variant>{photo, moment, moment, u"7"_s, 0.1});
    // The row is found only if a moment is written in the same form for a comparison as for a
    // column.
    const auto rows = driver->Execute(u"SELECT PHOTO, CHANGED, BORN, AGE, WAGE FROM PERSON WHERE CHANGED=?"_s,
                                      std::vector<Variant>{moment});
    ASSERT_TRUE(rows->Next());
    EXPECT_EQ(rows->Value(0).ToBytes(), photo);
    EXPECT_EQ(rows->Value(1), moment);
    EXPECT_EQ(rows->Value(2), Variant::Date(EncodeDate(2023, 5, 1)));  // BORN is a date column, so the time is removed
    EXPECT_EQ(rows->Value(3), Variant::SmallInt(7));
    EXPECT_EQ(rows->Value(4), Variant(0.1));
}
