/*
 * Supplies the database that the driver tests work on, together with helpers that turn results and
 * errors into comparable values. The definition combines tables, a view, SQL functions and a
 * procedure implemented in C++. ENTER stores the company as a shared value, OWNCOMPANY() returns
 * it, and the view PERSON filters by it, so ENTER has to run before PERSON can show rows. The
 * constructor registers the definition before it calls Open, which refers to it by the name
 * "test".
 */
#include "platform/data/embedded/tests/test_database.h"

namespace {

// SQLite compares text byte by byte unless a column names another collation, so each text column
// here names TRSQL.
const QString Tables =
    uR"(
    CREATE TABLE TBLPERSON (
        COMPANY varchar(8) COLLATE TRSQL, NUMBER varchar(15) COLLATE TRSQL, NAME varchar(50) COLLATE TRSQL,
        WAGE float, AGE smallint, BORN date, CHANGED datetime, PHOTO blob, NOTE text COLLATE TRSQL,
        PRIMARY KEY (COMPANY, NUMBER));
    CREATE TABLE CAR (
        ID INTEGER PRIMARY KEY, COMPANY varchar(8) COLLATE TRSQL, OWNER varchar(15) COLLATE TRSQL,
        PLATE varchar(10) COLLATE TRSQL NOT NULL, FOREIGN KEY (COMPANY, OWNER) REFERENCES TBLPERSON);)"_s;

// A procedure without rows returns null, which Text() accepts.
std::unique_ptr<SqlRows> Enter(std::span<const Variant> arguments, SqlDriver&, EmbeddedReader& reader) {
    reader.SetSharedValue(u"company", arguments[0]);
    return nullptr;
}

// Reads the table and not the view, so it can count the persons of a company other than the own
// one.
Variant Count(std::span<const Variant> arguments, EmbeddedReader& reader) {
    return reader.Row("SELECT count(*) FROM TBLPERSON WHERE COMPANY=?", arguments)->at(0);
}

Variant Fail(std::span<const Variant> arguments, EmbeddedReader&) { throw EDatabaseError(arguments[0].ToText()); }

DatabaseDefinition Definition() {
    DatabaseDefinition definition;
    definition.name = u"test"_s;
    definition.tables = Tables;
    definition.derived =
        u"CREATE VIEW PERSON AS SELECT PERSON.* FROM TBLPERSON PERSON WHERE PERSON.COMPANY=OWNCOMPANY()"_s;
    // The condition repeats the WHERE of the view above. Change both together.
    definition.views = {{u"PERSON"_s, u"TBLPERSON"_s, u"PERSON.COMPANY=OWNCOMPANY()"_s}};
    const auto own = [](std::span<const Variant>, EmbeddedReader& reader) { return reader.SharedValue(u"company"); };
    definition.functions = {{u"OWNCOMPANY"_s, 0, own, true, ftString},
                            {u"PERSONCOUNT"_s, 1, Count, true, ftInteger, {ftString}},
                            {u"FAIL"_s, 1, Fail, true, ftInteger}};
    definition.procedures = {{u"ENTER"_s, 1, Enter}};
    return definition;
}

}  // namespace

TestDatabase::TestDatabase() {
    RegisterDatabaseDefinition(Definition());
    const auto driver = Open();
    driver->Execute(u"EXEC ENTER '01'"_s);
    // The last row belongs to company 02. It is inserted through the view but isn't visible there,
    // which lets the tests check that other companies stay untouched.
    driver->Execute(
        u"INSERT INTO PERSON (COMPANY,NUMBER,NAME,WAGE,AGE,BORN,CHANGED) VALUES"
        "('01','1','ALİ',1000.5,30,'1993-05-01','2023-01-02 13:45'),"
        "('01','2','IŞIK',2000,40,NULL,NULL),('01','3','İPEK',3000,50,'1973-02-28',NULL),"
        "('02','1','O''NEİL',9000,60,NULL,NULL)"_s);
}

// Every call makes a new connection to the same file, so a test can let several users work side by
// side.
std::unique_ptr<SqlDriver> TestDatabase::Open(const QString& user) const {
    return SqlDrivers::Open({{{u"Provider"_s, u"Embedded"_s},
                              {u"Definition"_s, u"test"_s},
                              {u"Data Source"_s, Path()},
                              {u"User ID"_s, user}}});
}

QString Text(SqlRows* rows) {
    QStringList lines;
    // Reading starts after the current row, so rows that the caller has already fetched are left
    // out.
    while (rows && rows->Next()) {
        QStringList values;
        for (int i = 0; i < int(rows->Columns().size()); ++i) {
            const Variant value = rows->Value(i);
            // Dates are written in ISO form, so the expected texts don't depend on format
            // settings.
            values += value.VarType() == Variant::Type::Date ? DateToIso(value.ToDate()) : value.ToText();
        }
        lines += values.join(u'|');
    }
    return lines.join(u'\n');
}

QString Text(SqlDriver& driver, const QString& statement, std::vector<Variant> parameters) {
    return Text(driver.Execute(statement, parameters).get());
}

int ErrorOf(SqlDriver& driver, const QString& statement, std::vector<Variant> parameters) {
    try {
        // The rows are read to the end because a statement may fail at a later row. Exceptions
        // other than ESqlError go through to the test.
        Text(driver.Execute(statement, parameters).get());
        return 0;
    } catch (const ESqlError& error) {
        return error.Errors().front().nativeError;
    }
}
