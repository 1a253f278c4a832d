// Tests that leave is used or paid out once, whatever happens around an exit. The days that an employee has earned are
// those that he has taken, those that were paid out, and those that are left.

#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "module/office/tests/office.h"

namespace {

// All three numbers are days. What is left isn't stored but follows from them: ten earned, three
// taken and seven paid out leave none.
struct LeaveCase {
    const char* name;
    std::vector<Step> steps;
    double earned, taken, paidOut;
};

// GoogleTest finds this by the type of its argument, so it must stay in the namespace of
// LeaveCase.
void PrintTo(const LeaveCase& leave, std::ostream* out) { *out << leave.name; }

// Employee 1 has ten days of leave from earlier years in March 2026, and earns 14 days more on 20 April.
class LeaveBalance : public testing::TestWithParam<LeaveCase> {
protected:
    // Builds the company once for all cases, as that takes many steps, and keeps a copy of its
    // payroll file. The logout comes before the copy so that the file is closed and complete.
    static void SetUpTestSuite() {
        office_ = std::make_unique<Office>(YearMonth{2026, 3}, YearMonth{2026, 3});
        office_->SetUpCompany();
        office_->Hire(u"1"_s, u"giris_tar=20042024"_s, u"UCRETI=39000"_s);
        office_->Do({194, u"SicilNo=1; neden=D; BasTar=01032026; Bittar=01032026; ISGUNU=10; F5"_s});
        office_->LogOut();
        ASSERT_TRUE(QFile::copy(office_->Path(Office::PayrollFile), office_->Path(Beginning)));
    }
    static void TearDownTestSuite() { office_.reset(); }

    // Each case starts from the saved file, whatever the one before it did. The old file has to go
    // first, since QFile::copy doesn't overwrite. No other file of the office is restored.
    void SetUp() override {
        const QString file = office_->Path(Office::PayrollFile);
        ASSERT_TRUE(QFile::remove(file) && QFile::copy(office_->Path(Beginning), file));
        office_->LogIn(u"01"_s);
    }
    void TearDown() override { office_->LogOut(); }

    static inline const QString Beginning = u"beginning.db"_s;
    static inline std::unique_ptr<Office> office_;
};

// The query names no month, so a payment still counts after its month is closed. In item 5, 75
// hours are ten days.
TEST_P(LeaveBalance, AddsUp) {
    const LeaveCase& leave = GetParam();
    for (const Step& step : leave.steps) office_->Do(step);
    // Item 7 counts days, and item 5 hours.
    EXPECT_EQ(ReadNumber(u"SELECT SUM(CASE SIRA_NO WHEN 5 THEN DEGER / 7.5 ELSE DEGER END) FROM PUANTAJ WHERE TIP = 1 "
                         "AND SIRA_NO IN (5, 7)"_s),
              leave.paidOut);
    EXPECT_EQ(ReadNumber(u"SELECT BAKIYEIZIN FROM IZINBAKIYE"_s), leave.earned - leave.taken - leave.paidOut);
}

const Step ReopensMonth{51, u"TamamBn"_s};
// The branch ^$ matches an empty text, so these steps may also end without a message. This
// constant must stand above the steps that use it, since constants in a file are initialized in
// order.
const QString Messages = u"^$|uymuyor|puantaja yazılmadı|zaten kapatılmış"_s;
// An empty day clears both the exit date and its code, which withdraws the exit.
Step Exits(const QString& day) {
    return {192,
            u"sicilno=1; giris_tar=20042024; cikis_tar=%1; Ayrilis_kodu=%2; F5"_s.arg(
                day, day.isEmpty() ? QString() : u"04"_s),
            Messages, u"siler|silin"_s};
}
// Without `days` the field is left out and the dates decide. The cases expect the end date not to
// count: 10 to 13 March are three days, and 9 to 16 March are six, with the Saturday but without
// the Sunday.
Step Enters(const QString& kind, const QString& dates, int days = 0) {
    return {194, u"SicilNo=1; neden=%1; %2%3; F5"_s.arg(kind, dates, days ? u"; ISGUNU=%1"_s.arg(days) : QString())};
}
const Step PaysOut{196, u"PuanOk; SiraNo=7; RaporBtn1"_s, Messages};
const Step PaysOutToAll{196, u"CikanTum=1; PuanOk; SiraNo=7; RaporBtn1"_s, Messages};
Step WritesLeave(int item) { return {195, u"ManualKap; SiraNoKapatilmisIzin=%1; RaporBtn1"_s.arg(item), Messages}; }
const auto Closes = Office::MonthTransfer;

// An exit within a leave cuts it off after the day of the exit: of the leave from 9 March, an exit
// on the 11th leaves three days taken and seven to pay, and one on the 13th five and five. The
// anniversary may add its 14 days only once, even if its date is moved to May, and not at all to
// somebody who is away on that day. With Saturdays off, two of the 14 days drop out, which makes
// 22.
const LeaveCase Cases[] = {
    {"PaidOutAtExit", {Exits(u"20032026"_s), PaysOut, PaysOut}, 10, 0, 10},
    {"AnniversaryWasCorrected", {Closes, {22, u"sicil_no=1; bunye_tar=20052024; F5"_s}, Closes}, 24, 0, 0},
    {"AwayOnAnniversary",
     {Closes,
      Exits(u"15042026"_s),
      PaysOut,
      Closes,
      {192, u"sicilno=1; giris_tar=05052026; F5"_s, u"ücreti girilmemiş"_s}},
     10,
     0,
     10},
    {"PaidOutTwiceInMonth",
     {PaysOutToAll, Enters(u"H"_s, u"BasTar=16032026; Bittar=16032026"_s, 5), Exits(u"20032026"_s), PaysOut},
     15,
     0,
     15},
    {"EnteredAfterPayment",
     {PaysOutToAll, Enters(u"I"_s, u"BasTar=10032026; Bittar=13032026"_s), PaysOutToAll, WritesLeave(7)},
     10,
     3,
     7},
    {"ExitWithinLeave",
     {Enters(u"I"_s, u"BasTar=09032026; Bittar=16032026"_s), Exits(u"11032026"_s), PaysOut},
     10,
     3,
     7},
    {"ExitWithinLeaveIsWithdrawn",
     {Enters(u"I"_s, u"BasTar=09032026; Bittar=16032026"_s), Exits(u"11032026"_s), PaysOut, Exits({})},
     10,
     6,
     0},
    {"ExitWithinLeaveIsPostponed",
     {Enters(u"I"_s, u"BasTar=09032026; Bittar=16032026"_s), Exits(u"11032026"_s), PaysOut, Exits(u"13032026"_s)},
     10,
     5,
     5},
    {"ExitBeforeHoliday",
     {Closes, Enters(u"I"_s, u"BasTar=20042026; Bittar=28042026"_s), Exits(u"22042026"_s), PaysOut},
     24,
     3,
     21},
    {"PaidInOtherItem", {Exits(u"20032026"_s), PaysOut, WritesLeave(5)}, 10, 0, 10},
    {"ClosedByHand", {Enters(u"K"_s, {}, 10), WritesLeave(7)}, 10, 0, 10},
    {"SaturdaysComeOff", {{13, u"YEDEK6; YEDEK7; F5"_s}, Closes, Exits(u"22042026"_s), PaysOut}, 22, 0, 22},
    {"ExitMovesToEarlierMonth",
     {Closes, Exits(u"10042026"_s), PaysOut, ReopensMonth, Exits(u"20032026"_s), PaysOut, Closes},
     10,
     0,
     10},
    {"LeaveIsEnteredInMonthThatIsOpenAgain",
     {Exits(u"20032026"_s), Closes, ReopensMonth, Enters(u"I"_s, u"BasTar=10032026; Bittar=13032026"_s), PaysOut},
     10,
     3,
     7},
};

// The names become part of the test names, so they must be unique and consist of letters, digits
// and underscores.
INSTANTIATE_TEST_SUITE_P(Of, LeaveBalance, testing::ValuesIn(Cases), [](const auto& info) { return info.param.name; });

}  // namespace
