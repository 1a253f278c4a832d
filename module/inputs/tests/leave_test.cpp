/*
 * Drives the leave windows through their controls and checks what they store. Leave lives in
 * TBLSICIZIN as entries with positive days when it is earned and negative days when it is taken or
 * paid out. One window turns these entries into lines of the month's payroll in TBLPUANTAJ, and
 * another closes a remaining balance with an entry of kind 'K', which can be paid on a line of its
 * own. A test usually writes entries, runs a window and compares the lines, whose text starts with
 * the quantity and the amount. Many runs are repeated, because a second run must give the same
 * result as the first.
 */
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/inputs/leave/b2e_izin_kayit_form.h"
#include "module/inputs/leave/izin_kapatma_form.h"
#include "module/inputs/leave/izin_olustur_form.h"
#include "module/inputs/leave/izin_param_form.h"
#include "module/inputs/leave/izin_rapor_form.h"
#include "module/inputs/leave/leave_into_payroll.h"
#include "module/inputs/leave/progress_form.h"
#include "module/inputs/tests/inputs_desktop.h"
#include "module/records/leave_entries.h"
#include "platform/controls/date_time_picker.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

class LeaveTools : public InputsDesktop {
protected:
    LeaveTools() { Write(u"UPDATE TBLSIRKET SET LP_YEDEK1 = 1"); }

    // The return date is the first day back at work, not the last day of leave: two days from the
    // 6th are entered with the 8th. The sign of the days is up to the caller, negative for leave
    // taken.
    void Add(QStringView employee, QStringView start, QStringView returnDate, double days, char kind = 'I') {
        Change(
            Sql(u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU) VALUES ('01', %1, %2, "
                u"%3, %4, %5)",
                employee, start, returnDate, days, kind));
    }
    // The callback runs after the options are shown and before the run is confirmed, so it can set
    // the controls that this run depends on.
    void WriteLeaveToLines(const std::function<void(TIzinOlFrm&)>& choose = {}) {
        auto& form = Open<TIzinOlFrm>(195);
        TurnToOptions(form);
        if (choose) choose(form);
        Confirm(*form.RaporBtn1);
    }
    void CloseLeave(const std::function<void(TIzinKapaForm&)>& choose = {}) {
        auto& form = Open<TIzinKapaForm>(196);
        TurnToOptions(form);
        if (choose) choose(form);
        Confirm(*form.RaporBtn1);
    }
    // The window is modal, so everything that is done to it has to happen inside the callback,
    // while it is open.
    void ImportRequests(const std::function<void(TFRM_B2EIzinKayit&)>& choose = {}) {
        InDialog<TFRM_B2EIzinKayit>(257, [&](TFRM_B2EIzinKayit& form) {
            if (choose) choose(form);
            Confirm(*form.RaporBtn1);
        });
    }
    // Earned days are positive and used days negative, so the sum is what is left. Entries with
    // later dates are in it too.
    std::string Balance(QStringView employee) {
        return Read(Sql(u"SELECT SUM(ISGUNU) FROM TBLSICIZIN WHERE ISYERI = '01' AND SICILNO = %1", employee));
    }
    static double DaysIn(const Leave& leave, YearMonth month) { return LeaveDaysInMonth(leave, {month, u"01"_s}); }
};

// Saturdays count as working days here, Sundays and holidays don't. In the first case 25 May is a
// Saturday: with the 27th to the 31st that makes 6 days in May, and Saturday 1 June is the
// seventh. Days entered by hand are kept even if the dates span more, as with 2.5, and without a
// return date all days belong to the month of the start.
TEST_F(LeaveTools, LeaveDaysAreDividedBetweenMonths) {
    const struct {
        Leave leave;
        double first, second;
    } cases[] = {
        {{7, EncodeDate(2024, 5, 25), EncodeDate(2024, 6, 3)}, 6, 1},
        {{6, EncodeDate(2023, 9, 28), EncodeDate(2023, 10, 5)}, 3, 3},
        {{2.5, EncodeDate(2024, 5, 6), EncodeDate(2024, 5, 20)}, 2.5, 0},
        {{4, EncodeDate(2024, 5, 30), 0}, 4, 0},
        {{9, EncodeDate(2025, 4, 22), EncodeDate(2025, 5, 5)}, 7, 2},     // 23 April and 1 May are holidays
        {{27, EncodeDate(2024, 6, 29), EncodeDate(2024, 7, 31)}, 1, 26},  // the return date is the last day of July
        {{26, EncodeDate(2015, 2, 1), EncodeDate(2015, 3, 4)}, 24, 2},    // four full weeks in February
    };
    for (const auto& [leave, first, second] : cases) {
        EXPECT_EQ(DaysIn(leave, YearMonth::Of(leave.start)), first) << DateToText(leave.start).toStdString();
        EXPECT_EQ(DaysIn(leave, YearMonth::Of(leave.start).Shifted(1)), second)
            << DateToText(leave.start).toStdString();
    }
}

// However a leave is cut at the ends of months, no day may be lost or counted twice. The starts
// and lengths are chosen so that leaves begin before and after the end of March and run across the
// holidays of April and May.
TEST_F(LeaveTools, DaysOfAllMonthsAddUpToDaysOfLeave) {
    for (const int hasFiveDayWeek : {0, 1}) {
        Change(Sql(u"UPDATE TBLKODPRM SET YEDEK7 = %1", hasFiveDayWeek));
        for (TDateTime start = EncodeDate(2025, 3, 24); start <= EncodeDate(2025, 4, 2); ++start)
            for (int length = 1; length <= 45; ++length) {
                // CountLeave gives the days of leave taken as a negative number, while Leave holds
                // them as a positive one.
                const Leave leave{-CountLeave({u"01"_s, u"1001"_s, start}, start + length).workDays, start,
                                  start + length};
                double days = 0;
                // The latest return date is 2 April plus 45 days, which is 17 May. February and
                // June lie outside every leave, so days put there by mistake would spoil the sum.
                for (int month = 2; month <= 6; ++month) {
                    ASSERT_GE(DaysIn(leave, {2025, month}), 0);
                    days += DaysIn(leave, {2025, month});
                }
                ASSERT_EQ(days, leave.days) << DateToText(start).toStdString() << " + " << length;
            }
    }
}

// In a five-day week the Saturdays are taken off the balance when the leave is earned, not when it is taken.
TEST_F(LeaveTools, WeekOfLeaveUsesFiveDaysInFiveDayWeek) {
    Write(u"UPDATE TBLKODPRM SET YEDEK7 = 1");
    // CountLeave returns signed days, and only their size matters here.
    const auto taken = [](int month, int first, int days, char kind = 'I') {
        const TDateTime start = EncodeDate(2025, month, first);
        return std::fabs(CountLeave({u"01"_s, u"1001"_s, start, kind}, start + days).workDays);
    };
    // 3 February 2025 is a Monday, so 14 days hold ten days from Monday to Friday and two
    // Saturdays. Kind 'E' still counts the Saturdays, which gives 12.
    EXPECT_EQ(taken(2, 3, 14), 10);
    EXPECT_EQ(taken(2, 3, 14, 'E'), 12);
    EXPECT_EQ(taken(8, 25, 7), 5) << "Victory Day is a Saturday";
    // Both weeks have five days, and only the one from 27 to 31 January falls in January.
    EXPECT_EQ(DaysIn({10, EncodeDate(2025, 1, 27), EncodeDate(2025, 2, 10)}, {2025, 1}), 5);

    // 11 January 2025 is a Saturday. The entry is of the same kind as leave taken, and only its
    // reason code CMT tells it apart: it lowers the balance without an absence, so no leave may
    // reach the payroll.
    Write(
        u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES ('01', "
        u"'1001', '2025-01-11', '2025-01-12', -1, 'I', 'CMT')");
    WriteLeaveToLines();
    EXPECT_EQ(Line(u"1001", LeaveDays), "0|0|0") << "he was never away";
}

TEST_F(LeaveTools, LeaveReplacesNormalDaysAndPayStaysSame) {
    // Lines of other kinds would change the net pay that is compared below.
    Write(u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1003' AND TIP > 1");
    // Employee 1002 is paid by the hour at 165. Two days of leave are 2 * 7.5 = 15 hours, which
    // leaves 183 - 15 = 168 normal hours.
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 183 WHERE ISYERI = '01' AND SICILNO = '1002' AND TIP = 1 AND SIRA_NO = 1");
    Add(u"1001", u"2025-01-06", u"2025-01-08", -2);
    // This leave crosses into February. Only 29, 30 and 31 January count now, and with the two
    // days above they make 5 days at 1400, taken from 25 normal days.
    Add(u"1001", u"2025-01-29", u"2025-02-05", -6);
    Add(u"1002", u"2025-01-06", u"2025-01-08", -2);
    Add(u"1003", u"2025-01-06", u"2025-01-10", -4);
    // The second run finds normal days that are already reduced. It has to arrive at the same
    // split instead of taking the leave off again.
    for (int run = 0; run < 2; ++run) {
        WriteLeaveToLines();
        EXPECT_EQ(Line(u"1001", LeaveDays), "5|7000|0");
        EXPECT_EQ(Line(u"1001", NormalDays), "20|28000|0");
        EXPECT_EQ(Line(u"1002", LeaveDays), "15|2475|0");
        EXPECT_EQ(Line(u"1002", NormalDays), "168|27720|0");
        EXPECT_THAT(Line(u"1003", LeaveDays), StartsWith("4|"));
        EXPECT_NEAR(CalculatePay(u"1003").net_ucret, 35000, 0.001);
        EXPECT_NEAR(CalculatePay(u"1008").top_kazanc - CalculatePay(u"1008").top_yardim, 36500, 0.001);
    }
    // Employee numbers repeat between companies, so the entries of company 01 must not reach her
    // namesake number in company 02.
    EXPECT_EQ(Line(u"1001", LeaveDays, u"02"_s), "0|0|0");
}

TEST_F(LeaveTools, AWholeMonthOfLeavePaysAMonthsWage) {
    Add(u"1001", u"2025-01-01", u"2025-02-01", -26);  // 31 days, with four Sundays and a holiday
    for (int run = 0; run < 2; ++run) {
        WriteLeaveToLines();
        // January has 31 - 4 - 1 = 26 days of leave, but the line of normal days holds only 25.
        // The leave is cut to 25 days, so the pay stays at 25 * 1400 = 35000, and the message
        // tells the user about the difference.
        EXPECT_THAT(LastMessage(), HasSubstr("Personel 1001: izni 26 gün, ama bu ay o kadar normal çalışma günü yok"));
        EXPECT_EQ(Line(u"1001", NormalDays) + " " + Line(u"1001", LeaveDays), "0|0|0 25|35000|0");
    }
}

// Employee 1001 is on leave from the 6th to the 10th, and the first part of the month pays it. That part has 15 days,
// so the second has 15 as well.
TEST_F(LeaveTools, SecondPartOfMonthSkipsLeavePaidInFirst) {
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 10 WHERE SICILNO = '1001' AND TIP = 1 AND SIRA_NO = 1");
    Add(u"1001", u"2025-01-06", u"2025-01-11", -5);
    Add(u"1001", u"2025-01-02", u"2025-01-06", -4, 'K');
    // With ManualKap checked, closing entries are written too, to the item whose number is typed
    // here.
    const auto withClosed = [](TIzinOlFrm& form) {
        form.ManualKap->SetChecked(true);
        form.SiraNoKapatilmisIzin->SetText(u"7"_s);
    };
    WriteLeaveToLines(withClosed);
    // Leave taken replaces normal days, 10 - 5 = 5. Closed leave is paid on top and leaves the
    // normal days alone.
    EXPECT_EQ(Line(u"1001", NormalDays) + " " + Line(u"1001", LeaveDays) + " " + Line(u"1001", ClosedLeave),
              "5|7000|0 5|7000|0 4|5600|0");
    ClosePart();
    Add(u"1001", u"2025-01-20", u"2025-01-22", -2);
    WriteLeaveToLines(withClosed);
    // The second part starts from 15 days and gives up only the two of the new leave, 15 - 2 = 13.
    // The five days and the closed leave were paid in the first part and must not return.
    EXPECT_EQ(Line(u"1001", NormalDays) + " " + Line(u"1001", LeaveDays) + " " + Line(u"1001", ClosedLeave),
              "13|18200|0 2|2800|0 0|0|0");
}

// Employee 1001 leaves the company on the 15th, in the middle of her leave. She has taken the 10th, 11th, 13th, 14th
// and 15th.
TEST_F(LeaveTools, NobodyIsOnLeaveAfterHisExit) {
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '2025-01-15' WHERE ISYERI = '01' AND SICILNO = '1001'");
    Write(
        u"UPDATE TBLPUANTAJ SET DEGER = CASE SIRA_NO WHEN 1 THEN 12 ELSE 2 END WHERE SICILNO = '1001' AND TIP = 1 "
        "AND SIRA_NO < 3");
    // The entry keeps its full 14 days although only five of them lie before the exit. The next
    // entry lies wholly after the exit and counts for nothing.
    Add(u"1001", u"2025-01-10", u"2025-01-27", -14);
    Add(u"1001", u"2025-01-27", u"2025-01-29", -2);
    WriteLeaveToLines();
    // 12 normal days less 5 of leave leave 7, at 1400 a day.
    EXPECT_EQ(Line(u"1001", NormalDays) + " " + Line(u"1001", LeaveDays), "7|9800|0 5|7000|0");

    // Her remaining leave is paid out on top, and doesn't count as service.
    Add(u"1001", u"2025-01-15", u"2025-01-19", -4, 'K');
    // The first two runs know the exit only from TBLSICIL. The third also finds it in TBLGIRCIK,
    // and the fourth has a new entry in February. None of this may change January.
    for (int run = 0; run < 4; ++run) {
        if (run == 2) Write(u"UPDATE TBLGIRCIK SET CIKISTAR = '2025-01-15' WHERE ISYERI = '01' AND SICILNO = '1001'");
        if (run == 3) SetReentryInFebruary(u"1001");
        WriteLeaveToLines([](TIzinOlFrm& form) {
            form.ManualKap->SetChecked(true);
            form.SiraNoKapatilmisIzin->SetText(u"7"_s);
        });
        EXPECT_EQ(Line(u"1001", NormalDays) + " " + Line(u"1001", LeaveDays) + " " + Line(u"1001", ClosedLeave),
                  "7|9800|0 5|7000|0 4|5600|0")
            << run;
    }
}

// Employee 1001 leaves the company on the 10th and enters again on the 20th. Only five days of her leave from the 6th
// to the 15th count.
TEST_F(LeaveTools, LeaveBeforeReentryEndsWithExit) {
    // TBLGIRCIK gets one row for each stay in the company, while TBLSICIL holds the date of the
    // latest entry. An exit in the middle of the month can therefore be seen only in TBLGIRCIK.
    Write(
        u"UPDATE TBLGIRCIK SET CIKISTAR = '2025-01-10' WHERE ISYERI = '01' AND SICILNO = '1001'; INSERT INTO TBLGIRCIK "
        "(ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1001', '2025-01-20'); UPDATE TBLSICIL SET GIRISTAR = '2025-01-20' "
        "WHERE ISYERI = '01' AND SICILNO = '1001'; UPDATE TBLPUANTAJ SET DEGER = CASE SIRA_NO WHEN 1 THEN 20 ELSE 2 "
        "END "
        "WHERE SICILNO = '1001' AND TIP = 1 AND SIRA_NO < 3");
    Add(u"1001", u"2025-01-06", u"2025-01-16", -9);
    // This leave lies wholly between the exit and the new entry, so none of it counts.
    Add(u"1001", u"2025-01-16", u"2025-01-18", -2);
    WriteLeaveToLines();
    EXPECT_EQ(Line(u"1001", NormalDays) + " " + Line(u"1001", LeaveDays), "15|21000|0 5|7000|0");
}

TEST_F(LeaveTools, MissingLeaveLineOrFailureLeavesDaysUnchanged) {
    // Item 4 is the line for leave taken. Without it the leave has nowhere to go, so the normal
    // days must not be reduced either, or the employee would lose pay.
    Write(u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1001' AND TIP = 1 AND SIRA_NO = 4");
    Add(u"1001", u"2025-01-06", u"2025-01-08", -2);
    WriteLeaveToLines();
    EXPECT_THAT(LastMessage(),
                HasSubstr("Personel 1001: izni puantaja yazılmadı, çünkü bu ayki puantajında izin kalemi yok."));
    EXPECT_EQ(Line(u"1001", NormalDays), "25|35000|0");

    // Gives the failing run something to change for another employee, so that the comparison of
    // all lines shows that his change is undone as well.
    Add(u"1004", u"2025-01-06", u"2025-01-08", -2);
    const std::string before = AllLines();
    Break(u"SICILNO = '1008'"_s);
    WriteLeaveToLines();
    EXPECT_THAT(LastMessage(), HasSubstr("Personel: 1008"));
    EXPECT_EQ(AllLines(), before);
}

TEST_F(LeaveTools, RemainingLeaveIsPaidOutOnceAtExit) {
    // Kind 'H' is leave earned. It takes up no time, so it starts and ends on the same day.
    Add(u"1007", u"2024-05-02", u"2024-05-02", 20.5, 'H');
    Add(u"1007", u"2025-01-20", u"2025-01-24", -4);  // planned before the exit
    Add(u"1014", u"2024-05-02", u"2024-05-02", 3, 'H');
    // PuanOk also writes the closed days to the payroll, to the item typed in SiraNo.
    const auto paid = [](TIzinKapaForm& form) {
        form.PuanOk->SetChecked(true);
        form.SiraNo->SetText(u"7"_s);
    };
    CloseLeave(paid);
    CloseLeave(paid);
    Add(u"1007", u"2024-06-03", u"2024-06-03", 2, 'H');
    CloseLeave(paid);  // the exit date already has its closing entry
    // The full 20.5 days are closed, because the leave planned after the exit can't be taken any
    // more and no longer uses up the balance. The entry starts on the day of the exit and ends 20
    // calendar days later, on 4 February.
    EXPECT_EQ(Read(u"SELECT SICILNO, DAY(BASTAR), DAY(BITTAR), ISGUNU FROM TBLSICIZIN WHERE NEDENKODU = 'K'"),
              "1007|15|4|-20.5");
    EXPECT_EQ(Line(u"1007", ClosedLeave), "20.5|20500|0");
    // The closing entry reaches into February, when employee 1007 isn't employed. In the second run he enters again on
    // 10 February.
    for (int run = 0; run < 2; ++run) {
        if (run == 1) SetReentryInFebruary(u"1007");
        WriteLeaveToLines([](TIzinOlFrm& form) {
            form.ManualKap->SetChecked(true);
            form.SiraNoKapatilmisIzin->SetText(u"7"_s);
        });
        // The whole amount belongs to the month in which the entry starts, 20.5 * 1000, and isn't
        // divided with February.
        EXPECT_EQ(Line(u"1007", ClosedLeave), "20.5|20500|0") << run;
    }

    // This employee isn't employed yet, so closing the leave of everybody must pass him by.
    SetEntryNextMonth(u"1003");
    Add(u"1003", u"2024-02-03", u"2024-02-03", 5, 'H');
    const std::string ahead = Balance(u"1003");
    CloseLeave([&](TIzinKapaForm& form) {
        paid(form);
        // Index 1 selects all employees, not only those who leave.
        form.CikanTum->SetItemIndex(1);
    });
    EXPECT_EQ(Balance(u"1003"), ahead);
    EXPECT_EQ(Balance(u"1001") + " " + Balance(u"1002") + " " + Balance(u"1014"), "0 0 3");
    EXPECT_EQ(Line(u"1001", ClosedLeave), "11|15400|0");
    // Employee 1002 is paid by the hour: 37.5 hours are five days of 7.5 hours, at 165 an hour.
    EXPECT_EQ(Line(u"1002", ClosedLeave), "37.5|6187.5|0");
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM TBLSICIZIN WHERE ISYERI = '02' AND NEDENKODU = 'K'"), "0");
}

// Some servers store an exit on 1 January 1900 for employees who haven't left.
TEST_F(LeaveTools, LeaveIsPaidOutToEmployeeWithEmptyExitOfServers) {
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '1900-01-01' WHERE ISYERI = '01' AND SICILNO = '1001'");
    for (const int everybody : {0, 1}) {
        CloseLeave([&](TIzinKapaForm& form) {
            form.PuanOk->SetChecked(true);
            form.SiraNo->SetText(u"7"_s);
            form.CikanTum->SetItemIndex(everybody);
            form.FarkYilAyKisitAyar(1900, 1);  // selects exits from that month on
        });
        // With leavers only, the date in 1900 must not count as an exit even though the period
        // starts there. With everybody selected, the 11 days are paid as usual.
        EXPECT_EQ(Line(u"1001", ClosedLeave), everybody ? "11|15400|0" : "0|0|0");
    }
}

// Employee 1007 leaves the company on the 15th, in the middle of his leave, and has taken three days of it.
TEST_F(LeaveTools, LeaveNotTakenByExitCanBePaidOutByLaterRun) {
    Add(u"1007", u"2024-05-02", u"2024-05-02", 11, 'H');
    Add(u"1007", u"2025-01-13", u"2025-01-25", -11);
    // An exit in a later month is outside this run, so the balance of 1001 must stay as it is.
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '2025-02-28' WHERE ISYERI = '01' AND SICILNO = '1001'");
    const std::string balance = Balance(u"1001");
    CloseLeave();
    EXPECT_THAT(LastMessage(), HasSubstr("puantaja yazılmadı"));
    // Of 11 days earned, the 13th, 14th and 15th were taken, and 11 - 3 = 8 are closed. Without
    // PuanOk only the entry is made, and the message says that the payroll wasn't written.
    EXPECT_EQ(Read(u"SELECT SICILNO, ISGUNU FROM TBLSICIZIN WHERE NEDENKODU = 'K'"), "1007|-8");
    EXPECT_EQ(Line(u"1007", ClosedLeave), "0|0|0");
    const std::string otherItem = Line(u"1007", Overtime);
    // The first pass pays the entry that is already there. The second repeats it, and the third
    // chooses another item, which must not pay the days again.
    for (const QString& item : {u"7"_s, u"7"_s, u"5"_s}) {
        CloseLeave([&](TIzinKapaForm& form) {
            form.PuanOk->SetChecked(true);
            form.SiraNo->SetText(item);
        });
        EXPECT_EQ(Line(u"1007", ClosedLeave), "8|8000|0");
        EXPECT_EQ(Line(u"1007", Overtime), otherItem) << "It is paid once, whatever item is chosen later.";
        EXPECT_THAT(LastMessage(), Not(HasSubstr("puantaja yazılmadı")));
    }
    EXPECT_EQ(Balance(u"1001"), balance) << "he leaves next month";
}

// All employees have 20 days of leave. They leave the company in the middle of eleven days of leave, after taking
// three.
TEST_F(LeaveTools, LeaveTransferredOrClosedByHandIsNotPaidOut) {
    // The entry holds the return date, days and kind as SQL text. The last two fields are the days
    // expected on the line of closed leave, and the days of the entries of kind 'I' in order of
    // their start.
    const struct {
        const char* his;
        QStringView employee, entry;
        const char* paid;
        // "-3 0" means two entries: the leave is split at the exit into the three days taken and a
        // rest without days. Where the split isn't needed, as with -11, the entry stays whole.
        const char* onLeave;
    } leavers[] = {
        {"leave went along to another company", u"1001", u"NULL, -9, 'D'", "0", "-11"},
        {"leave was corrected on his last day", u"1009", u"'2025-01-15', -3, 'D'", "14", "-3 0"},
        {"leave was closed by hand", u"1004", u"'2025-02-01', -17, 'K'", "0", "-3 0"},
        {"leave was closed by a month that is open again", u"1006", u"NULL, -17, 'K'", "17", "-3 0"},
        {"leave is still there", u"1008", {}, "17", "-3 0"},
    };
    Write(u"DELETE FROM TBLSICIZIN");
    for (const auto& leaver : leavers) {
        Write(
            Sql(u"UPDATE TBLSICIL SET CIKISTAR = '2025-01-15' WHERE ISYERI = '01' AND SICILNO = %1", leaver.employee));
        // 20 days less the three taken leave 17 to pay. A correction of -3 makes that 14, and a
        // transfer of 9 days leaves 20 - 11 - 9 = 0. A closing entry with a return date counts as
        // settled, while the one without it is paid.
        Add(leaver.employee, u"2024-05-02", u"2024-05-02", 20, 'H');
        Add(leaver.employee, u"2025-01-13", u"2025-01-25", -11);
        if (!leaver.entry.isEmpty())
            Write(
                Sql(u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU) VALUES ('01', %1, "
                    "'2025-01-15', %2)",
                    leaver.employee, Raw(leaver.entry.toString())));
    }
    for (int run = 0; run < 2; ++run) {
        CloseLeave([](TIzinKapaForm& form) {
            form.PuanOk->SetChecked(true);
            form.SiraNo->SetText(u"7"_s);
        });
        for (const auto& leaver : leavers) {
            // Only the days are compared, so that the wages of the employees don't matter.
            EXPECT_THAT(Line(leaver.employee, ClosedLeave), StartsWith(std::string(leaver.paid) + '|')) << leaver.his;
            EXPECT_EQ(Read(Sql(u"SELECT ISGUNU FROM TBLSICIZIN WHERE SICILNO = %1 AND NEDENKODU = 'I' ORDER BY BASTAR",
                               leaver.employee)),
                      leaver.onLeave)
                << leaver.his;
        }
    }
}

// Item 4 holds the leave that was taken. Paid-out leave in it would be declared as days worked.
TEST_F(LeaveTools, PaidOutLeaveRefusesItemWithPremiumDays) {
    auto& into = Open<TIzinOlFrm>(195);
    into.ManualKap->SetChecked(true);
    into.SiraNoKapatilmisIzin->SetText(u"4"_s);
    // The item is refused before anything is written, and the focus goes to the field that has to
    // be corrected.
    ClickOn(*into.RaporBtn1);
    EXPECT_EQ(into.ActiveControl(), into.SiraNoKapatilmisIzin);
    auto& closing = Open<TIzinKapaForm>(196);
    closing.PuanOk->SetChecked(true);
    closing.SiraNo->SetText(u"4"_s);
    ClickOn(*closing.RaporBtn1);
    EXPECT_EQ(closing.ActiveControl(), closing.SiraNo);
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM TBLSICIZIN WHERE NEDENKODU = 'K'"), "0");
}

TEST_F(LeaveTools, LeavePaidOutLastMonthIsNotPaidAgain) {
    // The return date is the start plus 40 calendar days for 40 days of leave, so it doesn't
    // describe a real absence. All of it belongs to December, though the dates reach into January.
    // The next entry follows the same pattern from 1 January and is paid in full now.
    Add(u"1001", u"2024-12-01", u"2025-01-10", -40, 'K');
    Add(u"1004", u"2025-01-01", u"2025-02-10", -40, 'K');
    Add(u"1008", u"2024-12-23", u"2025-01-06", -11, 'K');  // entered with real dates: three working days in January
    WriteLeaveToLines([](TIzinOlFrm& form) {
        form.ManualKap->SetChecked(true);
        form.SiraNoKapatilmisIzin->SetText(u"7"_s);
    });
    EXPECT_EQ(Read(u"SELECT SICILNO, DEGER FROM TBLPUANTAJ WHERE TIP = 1 AND SIRA_NO = 7 AND DEGER > 0 AND SICILNO IN "
                   "('1001', '1004', '1008') ORDER BY 1"),
              "1004|40 1008|3");
}

TEST_F(LeaveTools, ReportShowsServiceAndLeaveBalanceWithItsValue) {
    Write(u"DELETE FROM TBLSICIZIN; UPDATE TBLKODPRM SET IZINHANGITARIH = 'G'; UPDATE KIDEMPAR SET YILKACGUN = 365");
    Write(u"UPDATE TBLSICIL SET GIRISTAR = '2014-03-01' WHERE SICILNO = '1001'");
    // The program keeps the parameters in memory, so changes written straight to the database have
    // to be read again.
    MirMainForm->ReadParametersAgain();
    // The hours of the wage code count, not the company's 7.5.
    Write(u"UPDATE TBLHESAP SET GUNLUK_SAAT = 10");
    Add(u"1001", u"2023-03-01", u"2023-03-01", 4, 'H');
    Add(u"1001", u"2024-03-01", u"2024-03-01", 14, 'H');
    Add(u"1001", u"2024-07-01", u"2024-07-08", -6);
    // Leave of kind 'E' doesn't touch the balance: 4 carried over + 14 earned - 7 taken = 11, at
    // 1400 a day. The two days here appear nowhere in that sum.
    Add(u"1001", u"2024-08-01", u"2024-08-03", 2, 'E');
    Add(u"1001", u"2025-01-31", u"2025-02-01", -1);
    Add(u"1002", u"2024-07-01", u"2024-07-03", -2);
    Add(u"1002", u"2024-01-01", u"2024-01-01", 5, 'D');
    auto& form = Open<TIzinRapForm>(197);
    TurnToOptions(form);
    // Days earned up to this date are shown as carried over, which puts the 4 of 2023 in a column
    // apart from the 14 of 2024.
    form.medDevirTarih->SetText(u"31.12.2023"_s);
    form.BazTar->SetText(u"01.03.2024"_s);
    const QStringList rows = RowsOf(RunReport(form));
    // The header, one row for each of the two employees with entries, and the total.
    ASSERT_EQ(rows.size(), 4) << rows.join(u'\n').toStdString();
    EXPECT_THAT(rows[0].toStdString(), HasSubstr("|Ücreti|Giriş Tarihi|İlk Hakediş Tarihi|"));
    // From 1 March 2014 to 1 March 2024 there are 3653 days. With years of 365 days that is 10
    // years and 3 days, the three leap days.
    EXPECT_THAT(
        rows[1].toStdString(),
        testing::ContainsRegex(
            R"(^01\|1001\|AYŞE\|YILMAZ\|10000000146\|42.000,00\|01.03.2014\|01.03.2023\|10 Yıl 0 Ay 3 Gün\|4\|14\|7\|11,0+\|15.400,00$)"));
    // 5 - 2 = 3 days of 10 hours at 165 make 4950. The total below is 15400 + 4950 = 20350.
    EXPECT_THAT(rows[2].toStdString(), testing::EndsWith("|5|0|2|3,00|4.950,00")) << "carried over, not earned";
    EXPECT_THAT(rows[3].toStdString(), testing::EndsWith("|20.350,00"));
}

TEST_F(LeaveTools, ReportRefusesInvalidDateWhenStartedByKey) {
    auto& form = Open<TIzinRapForm>(197);
    TurnToOptions(form);
    form.BazTar->SetFocus();
    // 31 February. The field still has the focus when the report starts, so the report itself must
    // check the date.
    Type(u"31022025"_s);
    EXPECT_THROW(form.RaporBtn1->Click(), Exception) << "a button that is pressed by its key doesn't take the focus";
    EXPECT_EQ(form.ActiveControl(), form.BazTar);
}

TEST_F(LeaveTools, TabMovesThroughReportPages) {
    auto& form = Open<TIzinRapForm>(197);
    form.Siralama->Button(0)->SetFocus();
    Press("Tab");
    EXPECT_EQ(form.ActiveControl(), form.izingun);
    // Empty texts leave the fields as they are and only move on to the next one.
    Fill({u"", u""});
    EXPECT_EQ(form.ActiveControl(), form.BazTar);
    Press("Tab");
    EXPECT_EQ(form.OnSorguPCont->ActivePage(), form.KisitTabSheet);
}

TEST_F(LeaveTools, PortalRequestsBecomeLeaveEntriesOnlyOnce) {
    // HRINTCODE links the person number of a portal request to the employee. The week has six days
    // at first.
    Write(
        u"UPDATE TBLSICIL SET HRINTCODE = SICILNO WHERE ISYERI = '01'; UPDATE TBLKODPRM SET IZINKOD = NULL, YEDEK7 = "
        u"0");
    Write(u"DELETE FROM IZINTANIM WHERE ISYERI = '01' AND KOD = 'SEVK'");
    // A request names the last day of leave, while an entry holds the day after it: a request
    // until the 10th becomes an entry with the 11th.
    Write(
        u"INSERT INTO TIZINGERCEK VALUES (1, 1001, '2025-01-06', '2025-01-10'), (2, 1001, '2025-04-21', '2025-04-25'), "
        "(3, 1004, '2025-01-17', '2025-01-20'), (4, 1005, '2025-01-06', '2025-01-10'), (5, 1006, '2025-01-10', "
        "'2025-01-06')");
    const auto entries = [&] {
        return Read(
            u"SELECT IZINGERCEKKEYNO, SICILNO, DAY(BITTAR), ISGUNU, NEDENKODU FROM TBLSICIZIN WHERE IZINGERCEKKEYNO > "
            u"0 ORDER BY 1");
    };
    ImportRequests([](TFRM_B2EIzinKayit& form) {
        TurnToOptions(form);
        ClickOn(*form.RB_FilteredRecs);
        const TDateTime end = form.DT_End->Date();
        form.DT_Start->SetFocus();
        Type(u"01012025"_s);
        Press("Tab");
        EXPECT_EQ(form.DT_End->Date(), end);
        form.DT_End_L->SetChecked(false);
        form.DT_Start_L->SetChecked(false);
        // Both limits can't be switched off together. Switching off the start turns the end on
        // again.
        EXPECT_TRUE(form.DT_End_L->Checked());
        form.DT_End->SetDate(EncodeDate(2025, 1, 6));
    });
    // Request 1 starts on the 6th and lasts until the 10th, so the limit applies to the first day,
    // and the 6th itself is included.
    EXPECT_EQ(entries(), "1|1001|11|-5|I");
    Write(u"UPDATE TBLKODPRM SET YEDEK7 = 1");
    ImportRequests();
    // The invalid request is reported without holding up the others: the next run finds nothing
    // left to import, so requests 2 and 3 were stored here.
    EXPECT_THAT(LastMessage(), HasSubstr("5 numaralı izin talebinin tarihleri geçersiz"));
    Write(u"DELETE FROM TIZINGERCEK WHERE INTCODE = 5");
    ImportRequests();
    EXPECT_EQ(LastMessage(), "Kriterlere uygun kayıt bulunamadı");
    // Request 2 covers five days from Monday to Friday, less 23 April. Request 3 runs from Friday
    // to Monday and counts 2 days, as the week now has five.
    EXPECT_EQ(entries(), "1|1001|11|-5|I 2|1001|26|-4|I 3|1004|21|-2|I");
    EXPECT_EQ(Balance(u"1001"), "2");

    // Request 6 starts on the 20th, the last day of request 3, and is refused. Request 7 starts on
    // the 21st, the return date of that entry, and fits.
    Write(
        u"INSERT INTO TIZINGERCEK VALUES (6, 1004, '2025-01-20', '2025-01-22'), (7, 1004, '2025-01-21', '2025-01-22')");
    ImportRequests();
    EXPECT_THAT(LastMessage(), HasSubstr("Personel 1004: 6 numaralı izin talebinin günleri için izin zaten girilmiş"));
    EXPECT_EQ(entries(), "1|1001|11|-5|I 2|1001|26|-4|I 3|1004|21|-2|I 7|1004|23|-2|I");
}

TEST_F(LeaveTools, ProgressRoundsHalfToEvenAndEscapeCancels) {
    TFRM_Progress::InitForm(MirMainForm, 8, 1);
    auto& form = dynamic_cast<TFRM_Progress&>(*Screen().ActiveForm());
    // 1 / 8 is 12.5 % and becomes 12, while 3 / 8 is 37.5 % and becomes 38.
    EXPECT_EQ(form.LBL_Perc->Caption(), u"% 12");
    Press("Escape");
    // UpdateVal returns true once the user has cancelled, but still shows the new value.
    EXPECT_TRUE(TFRM_Progress::UpdateVal(3));
    EXPECT_EQ(form.LBL_Perc->Caption(), u"% 38");
    TFRM_Progress::FreeForm();
}

TEST_F(LeaveTools, LookupOffersCodesThatCompanySettingsName) {
    QStringList tables;
    for (const QStringView code : {u"", u"3", u"H"}) {
        Change(Sql(u"UPDATE TBLKODPRM SET IZINKOD = %1", code));
        MirMainForm->ReadParametersAgain();
        auto& form = Open<TIzinparfrm>(193);
        tables.append(form.kodRehber->LUTableName);
        // The lookup table is chosen when the window opens, so each code needs a newly opened
        // window.
        form.Close();
        Settle();
    }
    EXPECT_THAT(tables, ElementsAre(u"PERGRUP", u"PERKOD3", u"HESAP"));
}

}  // namespace
