/*
 * Runs one step of a second clerk in another process of this same test program, so that two clerks
 * can work on one database at once. The step travels in the environment variable COLLEAGUE, and
 * the child answers with marker words on its output. It stops before its last action until Go
 * sends a line; Finish and the destructor wait for the end.
 */
#include "module/office/tests/colleague.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <iostream>

#include "platform/runtime/clock.h"

namespace {

// Milliseconds: five minutes for each wait, not for the whole step.
constexpr int Patience = 300'000;
constexpr char Ready[] = "[ready]", Finished[] = "[finished]";

}  // namespace

// The test that runs in the colleague's process.
TEST(Colleague, DISABLED_Works) {
    const QStringList order = qEnvironmentVariable("COLLEAGUE").split(u'\n');
    // An empty expected message still counts as a part, as split keeps empty ones; without an
    // order the test is skipped.
    if (order.size() < 5) GTEST_SKIP();
    const FrozenClock clock(EncodeDate(2025, 2, 3));  // so that the same step writes the same rows
    Clerk clerk(order[0], order[1]);
    clerk.BeforeLastAction = [] {
        std::cout << Ready << std::endl;
        std::cin.get();
    };
    clerk.Do({order[2].toInt(), order[3], order[4]});
    std::cout << Finished << std::endl;
}

Colleague::Colleague(const Office& office, const Step& step) {
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    // Settings of the parent's run, such as a shard, could keep the child from running its test.
    for (const QString& name : environment.keys().filter(u"GTEST_"_s)) environment.remove(name);
    environment.insert(u"COLLEAGUE"_s, QStringList{office.Path(Office::PayrollFile), office.Company(),
                                                   QString::number(step.program), step.actions, step.expectedMessages}
                                           .join(u'\n'));
    environment.insert(u"TMPDIR"_s, office.Path({}));  // a killed process leaves its files behind
    process_.setProcessEnvironment(environment);
    process_.setProcessChannelMode(QProcess::MergedChannels);
    process_.start(QCoreApplication::applicationFilePath(),
                   {u"--gtest_filter=Colleague.*"_s, u"--gtest_also_run_disabled_tests"_s});
    EXPECT_TRUE(Await(Ready)) << Said();
}

Colleague::~Colleague() {
    // The end of input also releases a colleague who was never told to go.
    process_.closeWriteChannel();
    process_.waitForFinished(Patience);
}

bool Colleague::Await(const char* word) {
    while (!(said_ += process_.readAll()).contains(word))
        if (!process_.waitForReadyRead(Patience)) return false;
    return true;
}

void Colleague::Go() {
    process_.write("\n");
    process_.waitForBytesWritten();
}

bool Colleague::Finish() { return Await(Finished) && !said_.contains("Failure"); }

void Colleague::Kill() {
    process_.kill();
    process_.waitForFinished(Patience);
}
