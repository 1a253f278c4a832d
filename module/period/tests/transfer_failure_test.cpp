#include <QCoreApplication>
#include <QProcess>
#include <QThread>
#include <random>

#include "module/period/tests/transfer_desktop.h"

namespace {

class TransferFailure : public testing::Test, protected TransferDesktop {};

TEST_F(TransferFailure, AtAnyStepLeavesTheOldMonth) {
    const QStringList before = Everything();
    int failures = 0;
    for (bool failed = true; failed; ++failures) {
        int steps = 0;
        BatchRun run(MonthTransferJob(), [&](const QString&) {
            if (steps++ == failures) throw Exception(u"Disk dolu"_s);
        });
        try {
            failed = !SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, true);
        } catch (const Exception&) {
            ASSERT_EQ(FirstDifference(before, Everything()), u"") << failures;
        }
    }
    EXPECT_GT(failures, 10);
    EXPECT_EQ(CompanyMonth::Current(u"01"_s).month, 2);
}

TEST(TransferRefusal, FailedStatementLeavesOldMonth) {
    const std::pair<QStringView, QStringView> cases[] = {
        {u"INSERT INTO HESAPDET", u"İşyeri: 01"},
        {u"INSERT INTO KARTX", u"Personel: 1001 - 1013"},
        {u"HAKGUNBUL", u"Otomatik Hakediş kaydı Hata:"},
        {u"UPDATE SICILAY SET UCRETI", u"Hata: BrutleriBul\r\nPersonel: 1003"},
        {u"INSERT INTO KIDEMPUA (", u"Disk dolu"},
    };
    for (const auto& [statement, told] : cases) {
        TransferDesktop d(CreateSampleCompany, PayrollDesktop::Recorded);
        const QStringList before = d.Everything();
        d.Break(statement.toString());
        try {
            d.Transfer();
            ADD_FAILURE() << qPrintable(statement.toString());
        } catch (const Exception& error) {
            EXPECT_TRUE(error.Message().contains(told)) << qPrintable(error.Message());
        }
        EXPECT_EQ(d.FirstDifference(before, d.Everything()), u"");
    }
}

TEST(TransferRefusal, FailedCopyOrLeaveClosingIsShownAndSkipped) {
    TransferDesktop d(CreateSampleCompany, PayrollDesktop::Recorded);
    d.TurnOn(u"DURMAVEK"_s);
    d.Break(u"AND SICILAY.SICILNO = '1002' AND NOT EXISTS"_s);
    d.Break(u"FROM IZINBAKIYE"_s);
    d.User.Box(mrOk).Box(mrOk);
    d.Transfer();
    ASSERT_EQ(d.User.Shown.size(), 2);
    EXPECT_TRUE(d.User.Shown[0].contains(u"1002"));
    EXPECT_TRUE(d.User.Shown[1].startsWith(u"Otomatik Kapanış kaydı Hata:"));
    EXPECT_EQ(d.Read(u"SELECT COUNT(*) FROM TBLSICILAY WHERE AY = 2"), u"11");
}

TEST_F(TransferFailure, AMonthThatAColleagueHasClosedIsNotClosedAgain) {
    const CompanyMonth january = CompanyMonth::Current(u"01"_s);
    Transfer();
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 7 WHERE AY = 2");
    const QStringList before = Everything();
    BatchRun run(MonthTransferJob());
    EXPECT_THROW(SirketDevret(run, january, NewLines::ThirtyDays, true), Exception);
    EXPECT_EQ(FirstDifference(before, Everything()), u"");
}

// The next test runs this one in another process and kills it. It closes month after month in the database that
// TRANSFER_DATABASE names.
TEST(TransferInAnotherProcess, DISABLED_GoesOnUntilKilled) {
    const std::unique_ptr<TPG_VClass> session(CreateSession<TPG_VClass>(npMirvalen));
    session->SetDataBaseType(dtMsSQL);
    session->SetDB_HostName({});
    session->SetDataBaseName(qEnvironmentVariable("TRANSFER_DATABASE"));
    session->SetAdminMi(true);
    session->OnayliVer().SetMajor(9);
    AttachHostSession(*MakeDataGlobal(session.get(), nullptr, 0, nullptr));
    session->SetIsYeri(u"01"_s);
    session->InitZDSVals(2025, 100);
    session->ZelSessionAyarla(true);
    std::fputs("working\n", stderr);
    BatchRun run(MonthTransferJob());
    for (int month = 0; month < 120; ++month)
        SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, true);
}

TEST(TransferKill, AtAnyMomentLeavesWholeMonths) {
    QStringList afterKills;
    CompanyMonth reached;
    {
        TransferDesktop d;
        std::mt19937 random(std::random_device{}());
        for (int round = 0; round < 8; ++round) {
            QProcess clerk;
            QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
            environment.insert(u"TRANSFER_DATABASE"_s, d.Company.Database.FileName());
            clerk.setProcessEnvironment(environment);
            clerk.setReadChannel(QProcess::StandardError);
            clerk.start(QCoreApplication::applicationFilePath(),
                        {u"--gtest_filter=*GoesOnUntilKilled"_s, u"--gtest_also_run_disabled_tests"_s});
            for (QByteArray said; !said.contains("working"); said += clerk.readAll())
                ASSERT_TRUE(clerk.waitForReadyRead()) << clerk.readAllStandardOutput().constData();
            QThread::msleep(random() % 250);
            clerk.kill();
            clerk.waitForFinished();
            ASSERT_EQ(clerk.exitStatus(), QProcess::CrashExit) << clerk.readAllStandardOutput().constData();
        }
        afterKills = d.Everything();
        reached = CompanyMonth::Current(u"01"_s);
    }
    TransferDesktop undisturbed;
    for (int months = reached.Number() - YearMonth{2025, 1}.Number(); months > 0; --months) undisturbed.Transfer();
    EXPECT_EQ(undisturbed.FirstDifference(undisturbed.Everything(), afterKills), u"");
}

}  // namespace
