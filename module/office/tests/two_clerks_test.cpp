// Two clerks in one company, each in a process of his own.

#include <gmock/gmock.h>

#include <QThread>

#include "framework/data/sql.h"
#include "module/office/tests/colleague.h"
#include "module/period/month_transfer.h"

namespace {

// Lets two or more programs work on the same company data at overlapping times and checks what the
// tables hold afterwards. A Colleague gets its step when it is constructed, carries out the last
// key at Go and reports its outcome at Finish. What a test does between construction and Go
// therefore happens behind the colleague's back. AtOnce covers the plain race of two steps, while
// the later tests hold colleagues back until a wage, an employee or the month has changed. January
// serves as a fingerprint of the first month, to be compared before and after.
class TwoClerks : public testing::Test, public Office {
protected:
    TwoClerks() {
        SetUpCompany();
        for (const QString& employee : {u"1"_s, u"2"_s}) Hire(employee, {}, u"UCRETI=45000"_s);
    }

    // Both press their last key in the same moment.
    void AtOnce(const Step& one, const Step& other) {
        {
            // Both must exist before either gets Go, and both need Go before the first Finish.
            // Otherwise the steps would run one after the other and nothing would compete.
            Colleague first(*this, one), second(*this, other);
            first.Go();
            second.Go();
            EXPECT_TRUE(first.Finish()) << first.Said();
            EXPECT_TRUE(second.Finish()) << second.Said();
        }
        // One of the steps may have been a month transfer, so this process logs in again before a
        // test reads the current month.
        LogIn(Company());
    }
    // The pattern ^ matches any text, even none, so the step passes whether it is carried out or
    // refused. Tests that use it must check the data instead.
    static Step MayBeRefused(Step step) {
        step.hears = u"^"_s;
        return step;
    }
    // The order matters to callers: first comes the total of the entered lines, last the gross in
    // KARTX. The count of SICILAY rows reveals an added employee even if he has no wage.
    QStringList January() {
        QStringList rows;
        for (const QString& select : {u"SELECT SUM(TUTAR) FROM PUANTAJ"_s, u"SELECT SUM(UCRETI) FROM SICILAY"_s,
                                      u"SELECT COUNT(*) FROM SICILAY"_s, u"SELECT SUM(BRUT) FROM KARTX"_s})
            rows.append(QString::number(ReadNumber(select + u" WHERE AY = 1"_s), 'f', 2));
        return rows;
    }
};

TEST_F(TwoClerks, WorkSideBySideAndNothingIsLostOrDoubled) {
    AtOnce({24, u"SicNo=1; sira_no=5; deger=10; F5"_s}, {24, u"SicNo=1; KYKM_tur=2; sira_no=1; deger=5000; F5"_s});
    AtOnce({206, u"sicil_no=2; UCRETI=50000; F5"_s}, BankRun);
    AtOnce({24, u"SicNo=2; KYKM_tur=1; sira_no=5; deger=700; F5"_s}, Voucher);
    AtOnce(BankRun, BankRun);
    AtOnce(Voucher, Voucher);
    Payroll paid = FinishMonth();
    // An hour is 45,000 / 225 = 200, so ten hours at one and a half times add 3,000 to 45,000.
    // Amounts in Payroll are in hundredths.
    EXPECT_EQ(paid[u"1"_s][u"gross"_s], 48'000'00);
    EXPECT_EQ(paid[u"1"_s][u"deductions"_s], 5'000'00);
    EXPECT_EQ(paid[u"2"_s][u"gross"_s], 50'700'00);

    AtOnce(MayBeRefused(MonthTransfer), MayBeRefused(MonthTransfer));
    // FinishMonth has already moved the company to February. Only one of the two transfers may
    // move it on, and two employees in two closed months make four rows in KARTX.
    EXPECT_EQ(CompanyMonth::Current().month, 3);
    EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM KARTX"_s), 4);
}

// Both have him on their screens.
TEST_F(TwoClerks, HoursThatWaitToBeStoredArePaidByTheWageThatTheOtherHasEntered) {
    // Constructed before the wage changes. If the old wage were used at saving, the hours would
    // bring 3,000 instead of 6,000 and the gross would be 93,000.
    Colleague other(*this, {24, u"SicNo=1; sira_no=5; deger=10; F5"_s});
    Do({206, u"sicil_no=1; UCRETI=90000; F5"_s});
    other.Go();
    EXPECT_TRUE(other.Finish()) << other.Said();
    // Ten hours of 225 in a month, one and a half times.
    EXPECT_EQ(FinishMonth()[u"1"_s][u"gross"_s], 96'000'00);
}

TEST_F(TwoClerks, NothingIsAddedToAnEmployeeWhomTheOtherHasDeleted) {
    std::vector<std::unique_ptr<Colleague>> late;
    for (const Step& step :
         {Step{194, u"SicilNo=2; BasTar=22012024; Bittar=29012024; F5"_s},
          Step{23, u"SicilNo=2; Adi=EFE; Sadi=CAN; Dtar=01012015; F5"_s},
          Step{224,
               u"EDT_Sicil=2; EDT_Kesinti=2; EDT_BorcTarih=10.01.2024; EDT_OdemeYil=2024; EDT_OdemeAy=1; "
               "EDT_Oncelik=1; CBX_OdemeTipi=T; EDT_TopBorc=2500; EDT_OranTutar=1000; F5"_s}})
        late.push_back(std::make_unique<Colleague>(*this, Step{step.program, step.doings, u"personelin kartı yok"_s}));
    // The deletion has to follow the construction of all three colleagues, so that each of them
    // still works with an employee who existed when it started.
    Do({22, u"sicil_no=2; F7"_s});
    for (const auto& colleague : late) {
        colleague->Go();
        EXPECT_TRUE(colleague->Finish()) << colleague->Said();
    }
    for (const QString& table : {u"TBLSICIZIN"_s, u"ES_COCUK"_s, u"TBLBORCTAKIP"_s})
        EXPECT_EQ(ReadNumber(Sql(u"SELECT COUNT(*) FROM %1", Raw(table))), 0) << "for who gets the number next";
}

// It has been paid, declared and booked.
TEST_F(TwoClerks, WhoStillHasTheMonthOnHisScreenChangesNothingOfItOnceItIsClosed) {
    std::vector<std::pair<Step, std::unique_ptr<Colleague>>> late;
    for (const Step& step :
         {Step{24, u"SicNo=1; sira_no=5; deger=10; F5"_s}, Step{206, u"sicil_no=2; UCRETI=50000; F5"_s},
          Step{22, u"sicil_no=3; adi=ALİ; soyadi=CAN; F5"_s},
          Step{192, u"sicilno=2; giris_tar=01012024; cikis_tar=15012024; Ayrilis_kodu=04; F5"_s},
          Step{50, u"Tamambn"_s}, MonthTransfer, Voucher})
        late.emplace_back(step, std::make_unique<Colleague>(*this, MayBeRefused(step)));
    Payroll paid = FinishMonth();
    // Taken after the closing and before the first Go, so that any difference in the loop comes
    // from a late colleague.
    const QStringList closed = January();
    const Payroll booked = ReadBooks(*Connect(BooksFile));
    for (const auto& [step, colleague] : late) {
        SCOPED_TRACE(step.program);
        colleague->Go();
        EXPECT_TRUE(colleague->Finish()) << colleague->Said();
        EXPECT_EQ(January(), closed);
        EXPECT_EQ(ReadBooks(*Connect(BooksFile)), booked);
        // Stays at 2 even after the late MonthTransfer, which must not close February as well.
        EXPECT_EQ(ReadNumber(u"SELECT SIMDIKIAY + KACAYICI FROM SIRKET"_s), 2);
    }
}

// The month is still open when they press their key, and closed when the database lets them write.
TEST_F(TwoClerks, WhatWaitsForARunningTransferIsRefused) {
    std::vector<std::unique_ptr<Colleague>> waiting;
    const QString moved = u"işyerinin dönemini değiştirdi"_s;
    for (const Step& step :
         {Step{24, u"SicNo=1; sira_no=5; deger=10; F5"_s, moved}, Step{206, u"sicil_no=2; UCRETI=50000; F5"_s, moved},
          Step{24, u"SicNo=2; sira_no=1; NettenBrute"_s, moved}, Step{126, u"RaporBtn1"_s, moved + u"|atlandı"_s},
          Step{50, u"Tamambn"_s, moved}, Step{49, u"Tamambn"_s, u"döneminde değil"_s}})
        waiting.push_back(std::make_unique<Colleague>(*this, step));

    bool hasPaused = false;
    BatchRun run(MonthTransferJob(), [&](const QString& step) {
        // Pauses only once, at the first step whose name contains Hesap. The exchange is not
        // reached for other steps, so hasPaused stays false if no name matches, and the assertion
        // below then fails.
        if (!step.contains(u"Hesap") || std::exchange(hasPaused, true)) return;
        for (const auto& colleague : waiting) colleague->Go();
        QThread::sleep(3);  // who is slower than that meets a closed month, and is refused all the same
    });
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
    ASSERT_TRUE(hasPaused);
    // Finish is called only after the transfer has returned. Inside the callback it would wait for
    // colleagues who are themselves waiting for the transfer.
    for (const auto& colleague : waiting) EXPECT_TRUE(colleague->Finish()) << colleague->Said();

    EXPECT_THAT(January(), testing::ElementsAre(u"90000.00"_s, u"90000.00"_s, u"2.00"_s, u"90000.00"_s));
    EXPECT_EQ(ReadNumber(u"SELECT SUM(TUTAR) FROM PUANTAJ WHERE AY = 2"_s), 90'000);
    EXPECT_EQ(ReadNumber(u"SELECT SIMDIKIAY + KACAYICI FROM SIRKET"_s), 2);
}

// Whichever of the two is first.
TEST_F(TwoClerks, ASaveInTheMomentOfTheTransferIsInTheLedgerOrNowhere) {
    AtOnce(MayBeRefused({24, u"SicNo=1; sira_no=5; deger=10; F5"_s}), MonthTransfer);
    const QStringList january = January();
    // If the save comes first, its ten hours add 3,000 to the two wages of 45,000. Otherwise
    // January keeps 90,000.
    EXPECT_THAT(january.first(), testing::AnyOf(u"90000.00"_s, u"93000.00"_s));
    EXPECT_EQ(january.last(), january.first());
}

TEST_F(TwoClerks, TheNextProgramOpensInTheMonthThatTheOtherHasBegun) {
    Colleague other(*this, MonthTransfer);
    other.Go();
    ASSERT_TRUE(other.Finish()) << other.Said();
    const QStringList closed = January();
    // There is no new login here, unlike in AtOnce: the program itself must notice that February
    // is open. The 3,000 then appear in February's gross and not in January.
    Do({24, u"SicNo=1; sira_no=5; deger=10; F5"_s});
    EXPECT_EQ(January(), closed);
    EXPECT_EQ(FinishMonth()[u"1"_s][u"gross"_s], 48'000'00);
}

}  // namespace
