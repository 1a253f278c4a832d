// Tests that leave and severance are paid once, whatever happens around an exit.

#include <gmock/gmock.h>

#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/office/tests/office.h"

namespace {

// Employee 1 has ten days of leave from earlier years in March 2026, and earns 14 days more on 20 April.
class Leavers : public testing::Test {
protected:
    // Runs once for each test suite that derives from this fixture, so leave and severance cases
    // each get an office of their own. The copy is taken after the logout, when the payroll file
    // is closed.
    static void SetUpTestSuite() {
        office_ = std::make_unique<Office>(YearMonth{2026, 3}, YearMonth{2026, 3});
        office_->SetUpCompany();
        office_->Hire(u"1"_s, u"giris_tar=20042024"_s, u"UCRETI=39000"_s);
        office_->Do({194, u"SicilNo=1; neden=D; BasTar=01032026; Bittar=01032026; ISGUNU=10; F5"_s});
        office_->LogOut();
        ASSERT_TRUE(QFile::copy(office_->Path(Office::PayrollFile), office_->Path(Beginning)));
    }
    // Frees the office before the next suite builds its own in the same static member.
    static void TearDownTestSuite() { office_.reset(); }

    // Puts the saved payroll file back, so that the cases don't depend on their order. It must
    // happen while nobody is logged in, which TearDown ensures.
    void SetUp() override {
        const QString file = office_->Path(Office::PayrollFile);
        ASSERT_TRUE(QFile::remove(file) && QFile::copy(office_->Path(Beginning), file));
        // The company is named each time because a severance case may have ended in another one.
        office_->LogIn(u"01"_s);
    }
    void TearDown() override { office_->LogOut(); }

    static inline const QString Beginning = u"beginning.db"_s;
    static inline std::unique_ptr<Office> office_;
};

// The days that the employee has earned are those that he has taken, those that were paid out, and those that are left.
struct LeaveCase {
    const char* name;
    std::vector<Step> steps;
    // Taken and paid days may exceed the earned ones. In ReturnWithinLeave 10 - 6 - 7 leaves a
    // balance of -3, which the employee owes.
    double earned, taken, paidOut;
};

void PrintTo(const LeaveCase& leave, std::ostream* out) { *out << leave.name; }

// The parameter comes from a separate interface, so that Severances can use the same fixture with
// another type of case.
class LeaveBalance : public Leavers, public testing::WithParamInterface<LeaveCase> {};

// Compares the payments of all months together with the balance, so a day that is paid twice or
// lost shows up in one of the two numbers.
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
// Matches an empty text too, so a step that uses it may pass in silence or with one of the three
// notices.
const QString Messages = u"^$|uymuyor|puantaja yazılmadı|zaten kapatılmış"_s;
// The entry date is that of the hire in SetUpTestSuite, so a second call moves the same exit
// instead of adding one. With an empty day the date and the code are cleared and the exit is
// withdrawn.
Step Exits(const QString& day) {
    return {192,
            u"sicilno=1; giris_tar=20042024; cikis_tar=%1; Ayrilis_kodu=%2; F5"_s.arg(
                day, day.isEmpty() ? QString() : u"04"_s),
            Messages, u"siler|silin"_s};
}
// Zero days means that the program counts them from the dates. Otherwise ISGUNU gives the number,
// as for the five extra days in PaidOutTwiceInMonth, where both dates are the same.
Step Enters(const QString& kind, const QString& dates, int days = 0) {
    return {194, u"SicilNo=1; neden=%1; %2%3; F5"_s.arg(kind, dates, days ? u"; ISGUNU=%1"_s.arg(days) : QString())};
}
// The date lies in April, so the cases close March before this step.
const Step Returns{192, u"sicilno=1; giris_tar=02042026; F5"_s, u"ücreti girilmemiş"_s};
const Step PaysOut{196, u"PuanOk; SiraNo=7; RaporBtn1"_s, Messages};
const Step PaysOutToAll{196, u"CikanTum=1; PuanOk; SiraNo=7; RaporBtn1"_s, Messages};
// The item is 7 for days or 5 for hours; AddsUp converts the hours back to days.
Step WritesLeave(int item) { return {195, u"ManualKap; SiraNoKapatilmisIzin=%1; RaporBtn1"_s.arg(item), Messages}; }
const auto Closes = Office::MonthTransfer;

// Several cases go back to a closed month. If April has paid everybody and the employee then turns
// out to have left in March, only the ten days of March may remain paid. If he returns on 12 March
// within a leave that his exit had cut to three days, the other three are taken after all,
// although seven were paid. When the exit is then corrected so that there is no gap, the payment
// falls to 10 - 6 = 4. An absence from 22 to 27 April comes after the anniversary, so the 14 days
// stay, and closing March again must not add them twice.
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
    {"ReturnWithinLeave",
     {Enters(u"I"_s, u"BasTar=09032026; Bittar=16032026"_s),
      Exits(u"11032026"_s),
      PaysOut,
      {192, u"sicilno=1; giris_tar=12032026; F5"_s, Messages}},
     10,
     6,
     7},
    {"ReturnWithinLeaveOnTheDayAfterACorrectedExit",
     {Enters(u"I"_s, u"BasTar=09032026; Bittar=16032026"_s),
      Exits(u"11032026"_s),
      PaysOut,
      {192, u"sicilno=1; giris_tar=13032026; F5"_s, Messages},
      Exits(u"12032026"_s)},
     10,
     6,
     4},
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
    {"ExitBeforeMonthThatPaidEverybody",
     {Closes, PaysOutToAll, ReopensMonth, Exits(u"20032026"_s), PaysOut, Closes},
     10,
     0,
     10},
    {"EarlierExitIsCorrectedAfterPayment",
     {Exits(u"16032026"_s), PaysOut, Closes, Returns, PaysOutToAll, Exits(u"17032026"_s)},
     24,
     0,
     24},
    {"LeaveIsEnteredInMonthThatIsOpenAgain",
     {Exits(u"20032026"_s), Closes, ReopensMonth, Enters(u"I"_s, u"BasTar=10032026; Bittar=13032026"_s), PaysOut},
     10,
     3,
     7},
    {"PaidByHandBeforeReturn",
     {Exits(u"20032026"_s),
      {24, u"SicNo=1; sira_no=7; deger=10; F5"_s, Messages},
      Closes,
      Returns,
      ReopensMonth,
      Closes},
     24,
     0,
     10},
    {"AwayAfterAnniversary",
     {Closes, Exits(u"22042026"_s), {192, u"sicilno=1; giris_tar=27042026; F5"_s, Messages}, ReopensMonth, Closes},
     24,
     0,
     0},
    {"TakenAfterPartOfMonthHasPaid",
     {{124, u"kyks=0; kykno=1; dts=0; sabit=10; RaporBtn1"_s},
      PaysOutToAll,
      {50, u"Tamambn"_s},
      Enters(u"I"_s, u"BasTar=16032026; Bittar=19032026"_s),
      PaysOutToAll},
     10,
     3,
     10},
};

INSTANTIATE_TEST_SUITE_P(Of, LeaveBalance, testing::ValuesIn(Cases), [](const auto& info) { return info.param.name; });

// After the steps, program 68 shows these days and this gross severance pay.
struct SeveranceCase {
    const char* name;
    std::vector<Step> steps;
    // These are compared as texts exactly as the form shows them, with a point for thousands and a
    // comma for decimals.
    const char *serviceDays, *gross, *noticeDays;
    // Only a case about somebody else has to name an employee.
    const char* employee = "1";
};

void PrintTo(const SeveranceCase& severance, std::ostream* out) { *out << severance.name; }

class Severances : public Leavers, public testing::WithParamInterface<SeveranceCase> {};

// A step with program 0 is a login to the company in its actions, because a transfer involves
// several companies. At the end program 68 is opened for the employee in the company where the
// case has ended, and its fields are read without pressing F5.
TEST_P(Severances, CountServiceOnce) {
    const SeveranceCase& severance = GetParam();
    for (const Step& step : severance.steps) step.program == 0 ? office_->LogIn(step.actions) : office_->Do(step);
    office_->User().Do({68, u"SicilNo="_s + QString::fromUtf8(severance.employee)}, [&](TForm& form) {
        // The cast is to a reference, so a field of another type throws and fails the test instead
        // of giving an empty text.
        const auto shown = [&](const char* name) {
            return dynamic_cast<TZelEdit&>(*form.FindComponent(QString::fromUtf8(name))).Text().toStdString();
        };
        EXPECT_EQ(shown("CalG"), severance.serviceDays);
        EXPECT_EQ(shown("Kbrut"), severance.gross);
        EXPECT_EQ(shown("IhbG"), severance.noticeDays);
    });
}

// The same exit as Exits makes for 20 March, but with kt. After it the service starts anew: the
// cases with a return expect 17 days, not 717.
const Step IsPaidOff{192, u"sicilno=1; giris_tar=20042024; cikis_tar=20032026; Ayrilis_kodu=04; kt; F5"_s, Messages};
// From 2 to 18 April are 17 days, as both ends count. The cases expect no severance pay for so
// short a service.
const Step LeavesAgain{192, u"sicilno=1; giris_tar=02042026; cikis_tar=18042026; Ayrilis_kodu=04; F5"_s, Messages};
// Replaces the 17 counted days, and the typed 20 must be what the form shows afterwards.
const Step TypesServiceDays{68, u"SicilNo=1; CalG=20; F5"_s};
// The amount is monthly and is spread over the year: 1,000 * 12 / 365 = 32.88 a day. For 700 days
// this raises the pay from 74,794.52 to 76,686.06, and 2,000 raises it to 78,577.59.
// PriceAfterExit expects the latter, although the amount was raised only after the exit.
Step SetsAllowance(int amount) {
    return {67, u"HesKod=AYLIK; F5; HesKod=AYLIK; SiraNo2=2; YardimIsci=%1; YardimAy=12"_s.arg(amount)};
}
// The exit is moved after this step, and the pay must still be 74,794.52, so the cleared allowance
// may not come back with the new date.
const Step ClearsAllowance{68, u"SicilNo=1; Tip=1; SiraNo=2; Tutar=0; F5"_s};
// Gives item 2 a fixed amount. The case sets the general one to 0 in between, so the 76,686.06 can
// only come from the 1,000 that was given last.
Step GetsFixedAllowance(int amount) {
    return {127, u"kyks=1; KYKNo=2; DegerTutar=1; Sabit=%1; RaporBtn1"_s.arg(amount)};
}
// The amount is for a year: 240,000 / 360 = 666.67 a day, and 57.534 times that is 38,356.16. It
// must outlast the move of the exit from 16 to 20 March.
const Step TypesWage{68, u"SicilNo=1; SiraNo=1; Tutar=240000; F5"_s};
const Step UsesStoredAmounts{68, u"SicilNo=1; cbbDEGISENDEGER=1; F5"_s};

// Enters after the allowance was set, but with the same entry date as employee 1, so that his
// service is also 700 days.
const Step Colleague{
    22,
    u"sicil_no=2; adi=CAN; soyadi=AK; detay_kod=GENEL; Mernisno=%1; dog_tarih=01011990; giris_tar=20042024; F5"_s.arg(
        IdentityNumberOf(u"2"_s))};
// The same wage as that of employee 1, so the expected pay differs from the plain exit only by the
// allowance.
const Step WageOfColleague{206, u"sicil_no=2; UCRETI=39000; F5"_s};
const Step ColleagueLeaves{192, u"sicilno=2; giris_tar=20042024; cikis_tar=20032026; Ayrilis_kodu=04; F5"_s, Messages};
const Step UsesAmountsOfColleague{68, u"SicilNo=2; cbbDEGISENDEGER=1; F5"_s};

// Logs in to another company.
Step WorksIn(const QString& company) { return {0, company}; }
// The placeholders follow the order of the fields in the form, not that of the parameters: the
// exit stands before the new company. In the cases this runs in company 00.
Step Moves(const QString& from, const QString& to, const QString& exit, const QString& entry) {
    return {
        131,
        u"EskiIsyeri=%1; sicilno=1; cikistar=%2; ayriliskodu=16; yeniisyeri=%3; ysicilno=1; giristar=%4; tamambn"_s.arg(
            from, exit, to, entry)};
}
// The entry is on the day after the exit, so the service has no gap. An exit from company 02 on 20
// March still counts 700 days from 20 April 2024.
const Step MovesAway = Moves(u"01"_s, u"02"_s, u"10032026"_s, u"11032026"_s);
// Concerns the exit that the transfer made in company 01. The last exit must show 42 days of
// notice nevertheless.
const Step GetsNoNotice{68, u"SicilNo=1; Ihbar; F5"_s};
// Its dates lie in April, so the case closes March in all three companies first. The exit on 20
// April 2026 then makes 731 days, and 731 / 365 * 30 * 1,300 = 78,106.85.
const Step MovesBack = Moves(u"02"_s, u"01"_s, u"10042026"_s, u"11042026"_s);

// 700 days of service pay 57.534 daily wages of 1,300. An allowance of 1,000 a month adds 32.88 to the daily wage.
const SeveranceCase Severed[] = {
    {"Exit", {Exits(u"20032026"_s)}, "700", "74.794,52", "42"},
    {"ExitAfterReturn", {IsPaidOff, Closes, Returns, LeavesAgain}, "17", "0,00", "14"},
    {"TypedDaysAfterReturn", {IsPaidOff, Closes, Returns, LeavesAgain, TypesServiceDays}, "20", "0,00", "14"},
    {"LedgerAfterReturn", {{71, u"Esas=2; F5"_s}, IsPaidOff, Closes, Returns, LeavesAgain}, "17", "0,00", "14"},
    {"PriceAfterExit",
     {SetsAllowance(1000), Exits(u"20032026"_s), Closes, SetsAllowance(2000)},
     "700",
     "78.577,59",
     "42"},
    {"FixedAllowanceRaisedBeforeExit",
     {GetsFixedAllowance(500), SetsAllowance(0), GetsFixedAllowance(1000), UsesStoredAmounts, Exits(u"20032026"_s)},
     "700",
     "76.686,06",
     "42"},
    {"ClearedAllowanceAfterMovedExit",
     {SetsAllowance(1000), Exits(u"16032026"_s), ClearsAllowance, UsesStoredAmounts, Exits(u"20032026"_s)},
     "700",
     "74.794,52",
     "42"},
    {"AllowanceOfNewEmployee",
     {SetsAllowance(1000), Colleague, WageOfColleague, ColleagueLeaves, UsesAmountsOfColleague},
     "700",
     "76.686,06",
     "42",
     "2"},
    {"ExitAfterTransfer",
     {WorksIn(u"00"_s),
      MovesAway,
      WorksIn(u"02"_s),
      {192, u"sicilno=1; giris_tar=11032026; cikis_tar=20032026; Ayrilis_kodu=04; F5"_s, Messages}},
     "700",
     "74.794,52",
     "42"},
    {"ExitAfterTransferBack",
     {WorksIn(u"00"_s),
      MovesAway,
      WorksIn(u"02"_s),
      Closes,
      WorksIn(u"01"_s),
      GetsNoNotice,
      Closes,
      WorksIn(u"00"_s),
      Closes,
      MovesBack,
      WorksIn(u"01"_s),
      {192, u"sicilno=1; giris_tar=11042026; cikis_tar=20042026; Ayrilis_kodu=04; F5"_s, Messages}},
     "731",
     "78.106,85",
     "42"},
    {"TypedWageAfterMovedExit",
     {Exits(u"16032026"_s), TypesWage, UsesStoredAmounts, Exits(u"20032026"_s)},
     "700",
     "38.356,16",
     "42"},
};

// Each case runs as a test of its own under its name, so one can be selected with a filter.
INSTANTIATE_TEST_SUITE_P(Of, Severances, testing::ValuesIn(Severed), [](const auto& info) { return info.param.name; });

}  // namespace
