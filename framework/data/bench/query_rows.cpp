/*
 * Times database work through TXQuery and the rights functions, with bare SQLite versions as a
 * yardstick. LargeCompany builds one test company on its first call and keeps it until the program
 * ends, so the benchmarks share its rows, session and rights. Calling it before the loop keeps
 * that setup out of the measured time. Changes made by one benchmark, such as new values in ADI,
 * are still there for the next.
 */
#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <QCoreApplication>

#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"

// Benchmarks with 10,000 employees: reading, changing and checking rights through the framework's query, compared with
// direct calls of SQLite on the same rows.

namespace {

constexpr int EmployeeCount = 10000;
constexpr int ChangeCount = 1000;

// Names the column ISYERI, for which Company sets the value 01, matching the rows that FillCompany
// inserts.
class PayrollLikeSession : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }
};

class Company {
public:
    Company() {
        session_.Database.LogIn(u"01"_s);
        // A second connection to the session's database file, used by the bare SQLite benchmarks.
        sqlite3_open(session_.Database.FileName().toUtf8(), &engine);
        // Waits up to 10 seconds for a lock of the other connection instead of failing at once.
        sqlite3_busy_timeout(engine, 10000);
        // SQLite passes lengths in bytes and texts that need not end in a null, so the views are
        // built with their sizes.
        const auto compare = [](void*, int size1, const void* text1, int size2, const void* text2) {
            return CompareAsDatabase(QUtf8StringView(static_cast<const char*>(text1), size1),
                                     QUtf8StringView(static_cast<const char*>(text2), size2));
        };
        // SQLite keeps collations per connection, so this handle needs its own TRSQL before a
        // statement can depend on it.
        sqlite3_create_collation(engine, "TRSQL", SQLITE_UTF8, nullptr, compare);
        rights_.FindRecord(MakeRightKey(301, 1));
        rights_.AddRecord(MakeRightKey(301, 1), {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'});
        // Passes the addresses of members. They stay valid because LargeCompany keeps the object
        // in a static variable.
        AttachHostSession(*MakeDataGlobal(&*session_, &rights_, 0, nullptr));
        session_->SetTblWhrFNValue(u"01"_s);
        session_->SetZelvar_Modul(301);
        session_->SetZelvar_Program(1);
        open_.OpenForTestConnection();
    }
    // The body runs before the members are destroyed, so this handle is closed while session_
    // still exists.
    ~Company() { sqlite3_close(engine); }

    TBasisClass& Session() { return *session_; }
    sqlite3* engine = nullptr;

private:
    // Inserts EmployeeCount - 1 rows, as i starts at 1: the first gets SICILNO 20001 and SICUCRETI
    // 30001. One transaction around the loop avoids a commit for each row.
    static void FillCompany(SqlDriver& driver) {
        CreateTestCompany(driver);
        driver.Begin();
        for (int i = 1; i < EmployeeCount; ++i)
            driver.Execute(
                u"INSERT INTO TBLSICIL (ISYERI, SICILNO, ADI, SOYADI, CINSIYET, MEDENIHAL, MERNISNO, GIRISTAR, "
                "SICUCRET_NEVI, SICUCRETI) VALUES ('01', ?, ?, 'YILMAZ', 'K', 'E', ?, '2015-09-01', 'A', ?)"_s,
                std::vector<Variant>{QString::number(20000 + i), u"AYŞE %1"_s.arg(i), QString::number(10000000000 + i),
                                     30000.0 + i});
        driver.Commit();
    }

    // Declared ahead of rights_ and open_, so it is destroyed after them.
    CompanySession<PayrollLikeSession> session_{FillCompany};
    TRightsTree rights_;
    TXQuery open_{nullptr};  // keeps the connection open, as in a program
};

Company& LargeCompany() {
    static Company company;
    return company;
}

// Has to name the same ten columns as ColumnNames: the bare loop counts to 10, while ReadAll looks
// the fields up by name.
constexpr const char* Columns =
    "ISYERI, SICILNO, ADI, SOYADI, CINSIYET, MEDENIHAL, MERNISNO, GIRISTAR, SICUCRET_NEVI, SICUCRETI";
constexpr QStringView ColumnNames[] = {u"ISYERI",    u"SICILNO",  u"ADI",      u"SOYADI",        u"CINSIYET",
                                       u"MEDENIHAL", u"MERNISNO", u"GIRISTAR", u"SICUCRET_NEVI", u"SICUCRETI"};

void ReadWithBareSqlite(benchmark::State& state) {
    LargeCompany();
    for (auto _ : state) {
        sqlite3_stmt* statement = nullptr;
        const QByteArray select = QByteArray("SELECT ") + Columns + " FROM TBLSICIL ORDER BY ISYERI, SICILNO";
        sqlite3_prepare_v2(LargeCompany().engine, select, -1, &statement, nullptr);
        qsizetype characters = 0;
        // Converts each value to a QString, so the yardstick also pays for making the texts that
        // ReadAll gets from AsString.
        while (sqlite3_step(statement) == SQLITE_ROW)
            for (int column = 0; column < 10; ++column)
                characters += QString::fromUtf8(reinterpret_cast<const char*>(sqlite3_column_text(statement, column)),
                                                sqlite3_column_bytes(statement, column))
                                  .size();
        sqlite3_finalize(statement);
        // Keeps the compiler from dropping the reading as unused work.
        benchmark::DoNotOptimize(characters);
    }
}
BENCHMARK(ReadWithBareSqlite)->Unit(benchmark::kMillisecond);

// Goes through the rows from the first and adds up the text lengths of the ten columns. The sum
// only serves to make the benchmark fetch each field.
qsizetype ReadAll(TXQuery& query) {
    qsizetype characters = 0;
    for (query.First(); !query.Eof(); query.Next())
        for (const QStringView name : ColumnNames) characters += query.FieldByName(name)->AsString().size();
    return characters;
}

void ReadSelect(benchmark::State& state) {
    LargeCompany();
    for (auto _ : state) {
        TXQuery query(nullptr);
        query.RecSQL(u"SELECT %1 FROM TBLSICIL ORDER BY ISYERI, SICILNO"_s.arg(QString::fromLatin1(Columns)));
        benchmark::DoNotOptimize(ReadAll(query));
    }
}
BENCHMARK(ReadSelect)->Unit(benchmark::kMillisecond);

// Prepares and opens a query on TBLSICIL with two master fields. Expects a new query, because the
// field names are added to its list. Without allColumns the select names the ten columns and
// xqoSelectedFields is set.
void OpenTable(TXQuery& query, bool allColumns = true) {
    query.TableName = u"TBLSICIL"_s;
    query.MasterFields()->Add(u"ISYERI"_s);
    query.MasterFields()->Add(u"SICILNO"_s);
    query.SQL()->SetText(u"SELECT %1 FROM TBLSICIL"_s.arg(allColumns ? u"*"_s : QString::fromLatin1(Columns)));
    query.SetOptions(xqoSelectedFields, !allColumns);
    query.AfterUpdateOpr = auNone;
    query.Open();
}

void ReadPackets(benchmark::State& state) {
    LargeCompany();
    for (auto _ : state) {
        TXQuery query(nullptr);
        // The argument is 0 for the ten columns and 1 for SELECT *.
        OpenTable(query, state.range(0));
        benchmark::DoNotOptimize(ReadAll(query));
    }
}
BENCHMARK(ReadPackets)->ArgName("all columns")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// Stores each change in a transaction of its own, as when a clerk saves.
void WriteWithBareSqlite(benchmark::State& state) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(LargeCompany().engine, "UPDATE TBLSICIL SET ADI = ? WHERE ISYERI = '01' AND SICILNO = ?", -1,
                       &statement, nullptr);
    int round = 0;
    for (auto _ : state) {
        // Shifts the names, so that each round of a run stores other values than the round before:
        // the first row gets 2 in round 1 and 3 in round 2.
        ++round;
        for (int i = 1; i <= ChangeCount; ++i) {
            const QByteArray name = QByteArray::number(round + i);
            const QByteArray number = QByteArray::number(20000 + i);
            // SQLITE_TRANSIENT makes SQLite copy the text, so the binding does not depend on the
            // life of the byte array.
            sqlite3_bind_text(statement, 1, name, -1, SQLITE_TRANSIENT);
            sqlite3_bind_text(statement, 2, number, -1, SQLITE_TRANSIENT);
            if (sqlite3_step(statement) != SQLITE_DONE) state.SkipWithError(sqlite3_errmsg(LargeCompany().engine));
            // A statement that has been stepped must be reset before new values can be bound to
            // it.
            sqlite3_reset(statement);
        }
    }
    sqlite3_finalize(statement);
}
BENCHMARK(WriteWithBareSqlite)->Unit(benchmark::kMillisecond);

void Post(benchmark::State& state) {
    LargeCompany();
    TXQuery query(nullptr);
    OpenTable(query);
    int round = 0;
    for (auto _ : state) {
        ++round;
        // Goes back to the start, because the previous round ended 1,000 rows further on.
        query.First();
        for (int i = 1; i <= ChangeCount; ++i, query.Next()) {
            query.FieldByName(u"ADI")->SetAsString(QString::number(round + i));
            query.Post();
        }
    }
}
BENCHMARK(Post)->Unit(benchmark::kMillisecond);

// A typical select for SQLWithNoLock, which searches it for its tables.
const QString TypicalSelect =
    u"SELECT SUM(P.TUTAR) FROM PUANTAJ P WHERE P.ISYERI = '01' AND P.SICILNO = '20001' AND P.YIL = 2025 AND P.AY = 4 "
    "AND P.AYICI = 0 AND P.TIP IN (1, 2) AND P.HESAPKODU <> 'AYLIK' AND P.SABIT = 'H' ORDER BY 1"_s;

void OnlyConvertToUpperCase(benchmark::State& state) {
    // The yardstick for AddNoLockHint: one upper-case copy of the same select.
    for (auto _ : state) benchmark::DoNotOptimize(TypicalSelect.toUpper());
}
BENCHMARK(OnlyConvertToUpperCase);

void AddNoLockHint(benchmark::State& state) {
    LargeCompany();
    for (auto _ : state) benchmark::DoNotOptimize(TXQuery::SQLWithNoLock(TypicalSelect));
}
BENCHMARK(AddNoLockHint);

// CheckRight measures the check that each menu item makes, CheckRightAndDates the one that each form makes.
void CheckRight(benchmark::State& state) {
    // Set once outside the loop, so it is not measured. The shared session keeps the setting
    // afterwards.
    LargeCompany().Session().SetAdminMi(false);
    for (auto _ : state) benchmark::DoNotOptimize(GetProgramRightFlags(301, 1));
}
BENCHMARK(CheckRight);

// Unlike WriteWithBareSqlite, this prepares the statement in each pass, so the time includes
// compiling the SQL. A single step fetches at most the first row.
void ReadRightDatesWithBareSqlite(benchmark::State& state) {
    for (auto _ : state) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(
            LargeCompany().engine,
            "SELECT YEDEK5, YEDEK6 FROM TBLKULLANPROGP WHERE ISYERI = '01' AND MODUL_NO = 301 AND "
            "PROGRAM_NO = 1 AND KULLANICI_NO IN (1, (SELECT GRUPKODU FROM TBLKULLANP WHERE ISYERI = '01' AND "
            "KULLANICI_NO = 1))",
            -1, &statement, nullptr);
        benchmark::DoNotOptimize(sqlite3_step(statement));
        sqlite3_finalize(statement);
    }
}
BENCHMARK(ReadRightDatesWithBareSqlite)->Unit(benchmark::kMicrosecond);

void CheckRightAndDates(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(CheckUserRight(301, 1, EditOperation, 45000, false, false, {}));
}
BENCHMARK(CheckRightAndDates)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int argc, char** argv) {
    // Exists before the benchmarks run and outlives them, since they use Qt.
    const QCoreApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
