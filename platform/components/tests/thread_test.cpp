#include "platform/components/thread.h"

#include <gtest/gtest.h>

#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"

namespace {

struct Report : TThread {
    QStringList& log;
    std::function<void()> body;
    Report(QStringList& list, std::function<void()> work) : log(list), body(std::move(work)) {
        OnTerminate = [this](TObject* sender) {
            EXPECT_TRUE(InWindowThread());
            EXPECT_EQ(sender, this);
            log.append(u"terminated"_s);
        };
    }
    ~Report() override { log.append(u"freed"_s); }
    void Execute() override { body(); }
};

}  // namespace

TEST(Thread, IsStoppedWhileItNeedsTheWindowThread) {
    QStringList log;
    std::atomic<int> rows = 0;
    Report* report = nullptr;
    report = new Report(log, [&] {
        while (!report->Terminated()) Synchronize([&] { ++rows; });
    });
    EXPECT_TRUE(report->Suspended());
    report->Start();
    WaitUntil([&] { return rows > 3; });
    delete report;
    EXPECT_EQ(log, (QStringList{u"terminated"_s, u"freed"_s}));
}

TEST(Thread, FreesItselfAndShowsWhatItRaised) {
    QStringList log;
    SetExceptionReporter([&](const Exception& error) { log.append(error.Message()); });
    auto* report = new Report(log, [] { throw EDatabaseError(u"sorgu açılamadı"_s); });
    report->FreeOnTerminate = true;
    report->Start();
    WaitUntil([&] { return log.contains(u"freed"_s); }, Serving::Everything);
    SetExceptionReporter({});
    EXPECT_EQ(log, (QStringList{u"sorgu açılamadı"_s, u"terminated"_s, u"freed"_s}));
}

TEST(Thread, ThatWasToldToEndBeforeItBeganDoesNothing) {
    QStringList log;
    const auto work = [&] { log.append(u"work"_s); };
    auto* report = new Report(log, work);
    report->Terminate();
    report->Start();
    report->WaitFor();
    EXPECT_TRUE(report->Finished());
    delete report;
    delete new Report(log, work);
    EXPECT_EQ(log, (QStringList{u"terminated"_s, u"freed"_s, u"freed"_s}));
}
