/*
 * Tests how a database file behaves when several processes, connections and threads use it, and
 * when a writer is killed at any moment. Other writers are forked processes, and pipes carry
 * numbers between them and the test. Reading from a pipe blocks, which puts the steps of both
 * sides in order. The other tests cover the file's permissions, foreign files, attached files and
 * the company that belongs to a thread.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QFileInfo>
#include <random>
#include <thread>

#include "platform/data/embedded/tests/test_database.h"

namespace {

using namespace std::chrono_literals;

// Starts another process that runs `body`.
template <class Body>
pid_t StartProcess(const Body& body) {
    // fork returns 0 in the new process, which goes on to run the body, and the process number in
    // the test.
    const pid_t process = fork();
    if (process) return process;
    body();
    // Ends the child at once. Returning would let it continue with the rest of the test as a
    // second copy.
    _exit(0);
}

void KillProcess(pid_t process) {
    kill(process, SIGKILL);
    // Waits until the process is really gone, and its file locks with it, before the test looks at
    // the file.
    waitpid(process, nullptr, 0);
}

// Must be created before StartProcess, so that both processes have its ends.
struct Pipe {
    Pipe() { EXPECT_EQ(pipe(ends), 0); }
    ~Pipe() {
        close(ends[0]);
        close(ends[1]);
    }
    // A number this small is written to a pipe in one piece, so a killed writer leaves a whole one
    // or none.
    void Write(int value) const { EXPECT_EQ(write(ends[1], &value, sizeof value), ssize_t(sizeof value)); }
    // Waits for a number. The reader holds the writing end too, so the death of the other process
    // doesn't end the wait.
    int Read() const {
        int value = 0;
        EXPECT_EQ(read(ends[0], &value, sizeof value), ssize_t(sizeof value));
        return value;
    }
    int ends[2];
};

}  // namespace

TEST(DatabaseFile, OnlyItsOwnerCanReadIt) {
    const TestDatabase database;
    constexpr auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
    // The write-ahead log contains rows as well, so it needs the same permissions as the file.
    for (const char* part : {"", "-wal", "-writer"})
        EXPECT_EQ(QFile::permissions(database.Path() + QLatin1StringView(part)) & others, 0) << part;
}

TEST(DatabaseFile, OtherFilesAreRefusedAndStayUnchanged) {
    const TestDatabase database;
    QFile stranger(database.Path() + u".txt"_s);
    ASSERT_TRUE(stranger.open(QIODevice::WriteOnly));
    // The file mustn't be empty, because SQLite would accept an empty one as a new database.
    stranger.write(QByteArray(5000, 'x'));
    stranger.close();
    EXPECT_THROW(SqlDrivers::Open(ConnectionSettings::Parse(u"Provider=Embedded;Definition=test;Data Source="_s +
                                                            stranger.fileName())),
                 ESqlError);
    ASSERT_TRUE(stranger.open(QIODevice::ReadOnly));
    EXPECT_EQ(stranger.readAll(), QByteArray(5000, 'x'));
}

// Each transaction adds ten cars and reports its number only after the commit. Whenever the process is killed, all
// reported transactions must be in the file, and none may be there in part.
TEST(DatabaseFile, KilledWriterLeavesOnlyWholeTransactions) {
    const TestDatabase database;
    // A fixed seed gives the same delays in each run.
    std::mt19937 random(7);
    int lastCommitted = 0;
    for (int round = 0; round < 40; ++round) {
        const Pipe committed;
        const pid_t writer = StartProcess([&] {
            const auto driver = database.Open();
            for (int transaction = lastCommitted + 1;; ++transaction) {
                driver->Begin();
                for (int i = 0; i < 10; ++i)
                    driver->Execute(u"INSERT INTO CAR (PLATE) VALUES ('%1')"_s.arg(transaction));
                driver->Commit();
                committed.Write(transaction);
            }
        });
        if (round % 4) lastCommitted = committed.Read();  // in other rounds it may be killed while opening the file
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20000));
        KillProcess(writer);
        // Marks the end of the reports. Transactions count from 1, so 0 can't be one of them, and
        // without it the last Read would wait forever.
        committed.Write(0);
        for (int last = committed.Read(); last; last = committed.Read()) lastCommitted = last;

        // Closed at the end of the round, before the next fork: a SQLite connection must not be
        // taken into another process.
        const auto driver = database.Open();
        const QString counts = Text(*driver, u"SELECT COUNT(*), COUNT(DISTINCT PLATE) FROM CAR"_s);
        const int transactions = counts.section(u'|', 1).toInt();
        // The ten cars of a transaction share its number as their plate, so 7 transactions give
        // "70|7". Three cars of an eighth would give "73|8", where "80|8" is expected.
        ASSERT_EQ(counts, u"%1|%2"_s.arg(transactions * 10).arg(transactions));
        // One more than reported is correct: the process was then killed between the commit and
        // its report.
        ASSERT_TRUE(transactions == lastCommitted || transactions == lastCommitted + 1)
            << transactions << " " << lastCommitted;
        // The next writer continues after what is in the file, so that no number is used twice.
        lastCommitted = transactions;
    }
    // Thirty rounds wait for one commit each, so more than 40 shows that writers were also killed
    // after further transactions.
    EXPECT_GT(lastCommitted, 40);
}

TEST(DatabaseFile, LockTimeOutNamesTheOtherWriter) {
    const TestDatabase database;
    const Pipe hasWritten;
    const Pipe mayCommit;
    const pid_t other = StartProcess([&] {
        const auto driver = database.Open(u"VELİ"_s);
        driver->Begin();
        driver->Execute(u"UPDATE PERSON SET AGE=99"_s);
        hasWritten.Write(1);
        mayCommit.Read();
        // Gives the test time to start its update while the lock is still held.
        std::this_thread::sleep_for(200ms);
        driver->Commit();
        hasWritten.Write(1);
        // Keeps the process alive until it is killed, so that the commit releases the lock and not
        // the end of the process.
        pause();
    });
    hasWritten.Read();

    const auto driver = database.Open();
    driver->Execute(u"EXEC ENTER '01'"_s);
    EXPECT_EQ(Text(*driver, u"SELECT AGE FROM PERSON"_s), u"30\n40\n50");  // reading doesn't wait
    // With a limit of one second, the update must fail, because the other process commits only
    // when told to.
    driver->SetCommandTimeout(1);
    try {
        driver->Execute(u"UPDATE PERSON SET AGE=1"_s);
        ADD_FAILURE();
    } catch (const ESqlError& error) {
        EXPECT_EQ(error.Errors().front().nativeError, 1222);
        EXPECT_TRUE(error.Message().contains(u"VELİ")) << qPrintable(error.Message());
    }

    driver->SetCommandTimeout(30);
    mayCommit.Write(1);
    driver->Execute(u"UPDATE PERSON SET AGE=AGE+1"_s);  // waits until the other has committed
    // The other writer set 99, and adding 1 gives 100. An update based on the old rows would give
    // 31, 41 and 51.
    EXPECT_EQ(Text(*driver, u"SELECT AGE FROM PERSON"_s), u"100\n100\n100");
    KillProcess(other);
}

TEST(DatabaseFile, AWriterLocksOnlyTheFileItWritesTo) {
    DatabaseDefinition shared;
    shared.name = u"shared"_s;
    shared.tables = u"CREATE TABLE RATE (A int)"_s;
    RegisterDatabaseDefinition(shared);
    DatabaseDefinition office;
    office.name = u"office"_s;
    office.tables = u"CREATE TABLE DESK (A int)"_s;
    // Both offices find the tables of the shared definition under this name, in one common file.
    office.attachedAs = u"COMMON"_s;
    office.attachedDefinition = u"shared"_s;
    RegisterDatabaseDefinition(office);

    const QTemporaryDir folder;
    const auto open = [&](const QString& name, const QString& user) {
        auto driver = SqlDrivers::Open(ConnectionSettings::Parse(
            u"Provider=Embedded;Definition=office;User ID=%1;Data Source=%2"_s.arg(user, folder.filePath(name))));
        driver->SetCommandTimeout(1);
        return driver;
    };
    const auto ankara = open(u"ankara.db"_s, u"AYŞE"_s);
    const auto izmir = open(u"izmir.db"_s, u"VELİ"_s);
    ankara->Begin();
    ankara->Execute(u"INSERT INTO DESK (A) VALUES (1)"_s);
    // Reading the shared table doesn't lock its file, so the next two writes by the other office
    // succeed while this transaction is open. ErrorOf gives 0 for success.
    EXPECT_EQ(Text(*ankara, u"SELECT COUNT(*) FROM RATE"_s), u"0");
    EXPECT_EQ(ErrorOf(*izmir, u"INSERT INTO DESK (A) VALUES (1)"_s), 0);
    EXPECT_EQ(ErrorOf(*izmir, u"INSERT INTO COMMON..RATE (A) VALUES (1)"_s), 0);
    // Nobody has locked the shared file, but one transaction can't write to two files.
    EXPECT_EQ(ErrorOf(*ankara, u"DELETE FROM RATE"_s), 40001);
    ankara->Commit();

    ankara->Begin();
    EXPECT_EQ(Text(*ankara, u"SELECT COUNT(*) FROM RATE"_s), u"1");
    // The open transaction has only read RATE so far, so another connection may still change it.
    // The insert that follows must work in spite of that change, and it locks the shared file.
    EXPECT_EQ(ErrorOf(*izmir, u"UPDATE RATE SET A=1"_s), 0);
    ankara->Execute(u"INSERT INTO RATE (A) SELECT A+1 FROM RATE"_s);
    EXPECT_EQ(ErrorOf(*izmir, u"INSERT INTO DESK (A) VALUES (2)"_s), 0);
    try {
        izmir->Execute(u"DELETE FROM RATE"_s);
        ADD_FAILURE();
    } catch (const ESqlError& error) {
        EXPECT_TRUE(error.Message().contains(u"AYŞE")) << qPrintable(error.Message());
    }
    ankara->Commit();
    // 1 is the row from the other office, and 2 was calculated from it within the transaction.
    EXPECT_EQ(Text(*izmir, u"SELECT A FROM COMMON..RATE ORDER BY A"_s), u"1\n2");
}

TEST(DatabaseFile, ARunningThreadKeepsItsCompany) {
    const TestDatabase database;
    // Opens a new connection for each count, so what stays the same between two counts belongs to
    // the thread and not to a connection.
    const auto count = [&] { return Text(*database.Open(), u"SELECT COUNT(*) FROM PERSON"_s); };
    const Pipe started;
    const Pipe changed;
    std::thread report([&] {
        EXPECT_EQ(count(), u"3");
        started.Write(1);
        changed.Read();
        EXPECT_EQ(count(), u"3");
    });
    // The thread must have counted once before the company changes, as the test is about a thread
    // that is already at work.
    started.Read();
    database.Open()->Execute(u"EXEC ENTER '02'"_s);
    changed.Write(1);
    report.join();
    EXPECT_EQ(count(), u"1");
    // A thread that starts after the change begins with the new company.
    std::thread([&] { EXPECT_EQ(count(), u"1"); }).join();
}
