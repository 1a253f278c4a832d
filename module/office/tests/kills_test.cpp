// Kills a clerk's process in the middle of a step. With scripts/kills.sh this happens all through the year.

#include <gtest/gtest.h>

#include <QDir>
#include <QElapsedTimer>
#include <QRegularExpression>
#include <QThread>
#include <random>

#include "module/office/tests/colleague.h"
#include "platform/services/whole_file.h"

namespace {

// An office where, before the clerk does a step, other processes may try the same step and are killed.
class OfficeWithKills : public Office {
public:
    OfficeWithKills(int kills, int steps) : kills_(kills), steps_(steps) {}

    // The kills are spread evenly over the first steps_ steps. By step n, kills_ * n / steps_
    // processes must have been killed, rounded down, and those killed already come off. With 18
    // kills and 9 steps each of these steps gets two; with 3 kills and 6 steps, steps 2, 4 and 6
    // get one each. The minimum ends the killing after step steps_.
    void Do(const Step& step) override {
        const int due = std::min(kills_, kills_ * ++begun_ / steps_) - Killed;
        if (due <= 0) return Office::Do(step);
        SCOPED_TRACE(testing::Message() << "kills in program " << step.program << ": " << step.actions.toStdString());
        // The office must close its files first, because Copy fails when a database is still open.
        LogOut();
        const bool isDone = KillDuring(step, due);
        LogIn(Company());
        // If the last victim had completed the step, a repetition would do it twice.
        if (!isDone) Office::Do(step);
    }

    int Killed = 0, LeftUndone = 0;

private:
    using Tables = std::map<QString, QStringList>;
    using State = std::map<QString, Tables>;  // by file

    // Reads all tables, except logs, sessions and layouts.
    State Read() const {
        // The pattern has no anchors, so a table is left out when its name contains one of these
        // words anywhere.
        static const QRegularExpression traces(u"LOG|ZELSES|LAYOUT|RAPORTASLAK|sqlite_"_s);
        static const QRegularExpression uniqueId(u"[0-9A-Fa-f]{8}-[0-9A-Fa-f-]{27}"_s);  // new at each try
        State state;
        for (const QString& file : {PayrollFile, BooksFile}) {
            const auto database = Connect(file);
            // Turns each row into one text. NULL and empty text look the same, and rows in another
            // order count as a difference.
            const auto rows = [&](const QString& select) {
                QStringList texts;
                for (const auto row = database->Execute(select); row->Next();) {
                    QStringList values;
                    for (size_t i = 0; i < row->Columns().size(); ++i)
                        values.append(row->Value(int(i)).IsNothing() ? QString() : row->Value(int(i)).ToText());
                    texts.append(values.join(u'|').remove(uniqueId));
                }
                return texts;
            };
            for (const QString& table : rows(u"SELECT NAME FROM sys.tables"_s))
                if (!table.contains(traces)) state[file][table] = rows(u"SELECT * FROM "_s + table);
        }
        // The bank file is no database, so its content stands as a single text under an empty
        // table name. A missing file equals an empty one.
        state[BankFile][{}] = {QFile::exists(Path(BankFile)) ? QString::fromLatin1(ReadWholeFile(Path(BankFile)))
                                                             : QString()};
        return state;
    }

    void Copy(const QString& from, const QString& to) const {
        for (const QString& file : {PayrollFile, BooksFile, BankFile}) {
            // A -wal file holds changes that a copy of the database file alone would lose.
            ASSERT_FALSE(QFile::exists(Path(file + u"-wal"_s))) << "Somebody still has it open: " << file.toStdString();
            // QFile::copy doesn't overwrite. Removing the target also makes it disappear when
            // there is no source, such as a bank file that only the step creates.
            QFile::remove(Path(file + to));
            QFile::copy(Path(file + from), Path(file + to));
        }
    }

    // First lets one process finish the step, which shows how long it takes and what it stores. Then kills `times`
    // other processes in the middle of it. True when the last of them had already done the whole step.
    bool KillDuring(const Step& step, int times) {
        const QString kept = u".kept"_s;
        Copy({}, kept);
        State before, after;
        QElapsedTimer clock;
        qint64 microseconds = 0;
        {
            Colleague spared(*this, step);
            before = Read();
            clock.start();
            spared.Go();
            EXPECT_TRUE(spared.Finish()) << spared.Said();
            microseconds = clock.nsecsElapsed() / 1000;
        }
        after = Read();

        State left = after;
        while (times-- > 0) {
            // An undone step leaves files on which the next victim can start at once. If the step
            // changes nothing that Read sees, equality proves nothing, and the files are restored
            // each time.
            if (left != before || before == after) Copy(kept, {});
            {
                Colleague victim(*this, step);
                victim.Go();
                // The wait is at most as long as the spared process needed, so that kills fall
                // anywhere in the step.
                QThread::usleep(std::uniform_int_distribution<ulong>(0, ulong(microseconds))(random_));
                victim.Kill();
            }
            left = Read();
            ++Killed;
            LeftUndone += left != after;
            for (const auto& [file, tables] : left) {
                // Each file is judged alone: one may be as before while another is as after.
                if (tables == before[file] || tables == after[file]) continue;
                QStringList kinds;
                for (const auto& [table, rows] : tables)
                    if (const QStringList& old = before[file][table], &whole = after[file][table];
                        rows != old || rows != whole)
                        kinds.append(table + (rows == old     ? u" as before"_s
                                              : rows == whole ? u" as after"_s
                                                              : u" as neither"_s));
                ADD_FAILURE() << file.toStdString() << " is half done: " << kinds.join(u", ").toStdString();
            }
        }
        return left == after;
    }

    const int kills_, steps_;
    int begun_ = 0;
    // Without KILLS_SEED the seed is 0, so the random numbers repeat from run to run.
    std::mt19937 random_{uint(qEnvironmentVariableIntValue("KILLS_SEED"))};
};

TEST(Kills, KilledStepIsWhollyDoneOrUndone) {
    OfficeWithKills office(18, 9);
    office.SetUpCompany();
    office.Hire(u"1"_s, {}, u"UCRETI=20002,50"_s);
    office.Do({24, u"SicNo=1; KYKM_tur=2; sira_no=1; deger=5000; F5"_s});
    // The net is in hundredths: 85% of 20,002.50 is 17,002.12, less the 5,000 of the step.
    EXPECT_EQ(office.FinishMonth()[u"1"_s][u"net"_s], 12'002'12);
    EXPECT_EQ(office.Killed, 18);
}

TEST(Kills, DISABLED_AllThroughTheYear) {
    constexpr int steps = 150;  // at most the number of steps in the year
    // Without KILLS nobody is killed. If the year had fewer than `steps` steps, the last kills
    // would not come due and the count below would fail.
    const int kills = qEnvironmentVariableIntValue("KILLS");
    OfficeWithKills office(kills, steps);
    office.PassYear();
    EXPECT_EQ(office.Killed, kills);
    std::printf("Killed %d, of which %d before the step was done\n", office.Killed, office.LeftUndone);
}

}  // namespace
