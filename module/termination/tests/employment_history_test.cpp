/*
 * Tests how exits and re-entries of employees change their cards, history, days, pay, leave, debts
 * and severance. The tests type into the program's windows, queue the answers to message boxes
 * beforehand, and compare database rows as text joined with '|'. Unless a test moves the period,
 * the open month is January 2025; NextMonth closes it and opens the next one. To reopen an earlier
 * month, a test sets the period in TBLSIRKET and then calls ReloadCompanyPeriod, so that the
 * session follows the database.
 */
#include <QApplication>
#include <QTimer>

#include "module/period/bordro_transfer_obj.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.h"
#include "module/shell/mir_main_form.h"
#include "module/termination/his_cikis_form.h"
#include "module/termination/istencikis.h"
#include "module/termination/kidem_hesaplama_form.h"
#include "module/termination/tests/leaving_desktop.h"
#include "platform/controls/dialog_answers.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_smtp_server.h"
#include "tests/support/locked_cards.h"

namespace {

// Offers the steps of a clerk at the window for exits. Google Test builds a new fixture for each
// test, so the mail server counts the mails of one test alone. Many expected amounts rest on
// employee 1001, who earns 42,000 a month: a month counts 30 days, which makes 1,400 a day.
class History : public LeavingDesktop {
protected:
    // Chooses an employment by number and entry date. A date that the employee already has brings
    // up that employment; a new date begins another one. The window stays open for the caller to
    // close.
    Tistencikis& Show(const char* employee, const char* entry) {
        auto& form = Open<Tistencikis>(192);
        Enter(*form.sicilno, employee);
        Enter(*form.giris_tar, entry);
        return form;
    }
    // The first answer is for the question whether the days shall follow the exit. A warning may come after it.
    void RecordExit(const char* employee, const char* entry, const char* exit,
                    const std::vector<TModalResult>& answers = {mrYes}) {
        auto& form = Show(employee, entry);
        Enter(*form.cikis_tar, exit);
        Enter(*form.Ayrilis_kodu, "04");
        // The answers are queued before F5, because saving opens the boxes and waits in them.
        for (const TModalResult answer : answers) User.Box(answer);
        Press("F5");
        form.Close();
    }
    // Needs no more than the new entry date and F5. The former employment must have an exit, or
    // the date is refused as soon as it is entered.
    void RecordReentry(const char* employee, const char* entry) {
        auto& form = Show(employee, entry);
        Press("F5");
        form.Close();
    }
    // Empties the exit date and saves, which makes the employment a current one again. A test that
    // expects a refusal queues mrOk before the call, so that it is used ahead of the mrYes queued
    // here.
    void DeleteExit(const char* employee, const char* entry) {
        auto& form = Show(employee, entry);
        TypeOver(*form.cikis_tar, {});
        Press("Delete");
        User.Box(mrYes);
        Press("F5");
        form.Close();
    }
    // Returns the days and the pay of normal work, weekly rest and holidays.
    QString PaidDays(const char* employee, int month = 1) {
        // The lines of TBLPUANTAJ don't tell their kind, so they are joined with the AYLIK
        // definitions of the same month, where SSK_GUN selects the kinds. Days and amount come
        // back as one text: "15|21000" is 15 days at 1,400.
        return Rows(Sql(u"SELECT SUM(P.DEGER), ROUND(SUM(P.TUTAR),2) FROM TBLPUANTAJ P, TBLHESAPDET D WHERE "
                        "P.ISYERI='01' AND P.SICILNO=%1 AND P.AY=%2 AND P.TIP=1 AND D.ISYERI='01' AND "
                        "D.HESAPKODU='AYLIK' AND D.AY=%2 AND D.TIP=1 AND D.SIRA_NO=P.SIRA_NO AND D.SSK_GUN IN "
                        "('N','T','G')",
                        QString::fromUtf8(employee), month))
            .front();
    }
    // Turns the January data into December 2024 by relabelling the monthly rows and the period of
    // the companies. The session is reloaded last, since it would otherwise go on with January.
    void OpenDecember() {
        for (const char* table : {"TBLHESAP", "TBLHESAPDET", "TBLSICILAY", "TBLPUANTAJ"})
            Change(u"UPDATE %1 SET YIL = 2024, AY = 12"_s.arg(QLatin1StringView(table)));
        Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2024, SIMDIKIAY = 12");
        ReloadCompanyPeriod();
    }
    void SubscribeToMails() {
        Company->SetEPosta_Uygulamasi(u'E');
        Company->SetSMTPUserName(u"ik@ornek.test"_s);
        Company->SetSMTPUserPassword(u"gizli"_s);
        Company->SetSMTPServerName(server_.Host());
        Do("UPDATE TBLKULLANP SET EMAIL='ik@ornek.test'");
        Do("INSERT INTO KULEMAIL (ISLEMTIPI, EMAILKULID) VALUES ('F', '1'), ('G', '1')");
    }
    int Mails() const { return int(server_.Mails().size()); }

private:
    const LocalSmtpServer server_{LocalSmtpServer::OffersTls};
    const TrustedCertificate trusted_{LocalServer::Certificate()};
};

// Covers both answers to the question about the days. With yes, 1001 is paid until the 15th: 15
// days at 1,400 make 21,000. With no, the exit is stored too, but 1006 keeps the pay of the whole
// month and a warning says that the days don't match. Either way a mail goes out, which makes two.
TEST_F(History, ExitInMidMonthPaysDaysUntilThenUnlessClerkDeclines) {
    SubscribeToMails();
    const QStringList otherCompany = Everything(u"ISYERI='02'"_s);
    RecordExit("1001", "01092015", "15012025");
    EXPECT_EQ(One("SELECT CIKISTAR, AYRILIS_KODU FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'"),
              u"2025-01-15|04");
    EXPECT_EQ(PaidDays("1001"), u"15|21000");
    EXPECT_EQ(Everything(u"ISYERI='02'"_s), otherCompany);

    const QString wholeMonth = PaidDays("1006");
    RecordExit("1006", "04032019", "15012025", {mrNo, mrOk});
    EXPECT_EQ(One("SELECT CIKISTAR FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1006'"), u"2025-01-15");
    EXPECT_EQ(PaidDays("1006"), wholeMonth);
    EXPECT_THAT(LastMessage(), HasSubstr("çıkış tarihlerine uymuyor"));
    EXPECT_EQ(Mails(), 2);
}

TEST_F(History, ClerkWithoutDeleteRightRecordsExitButDaysStay) {
    // The rights leave out deleting. Recalculating the days after an exit needs it, so even the
    // answer yes ends in the warning. The re-entry of 1014 works without it: 22 to 31 January are
    // ten days at 30,000 / 30, hence 10,000.
    Allow(192, {.view = u'E', .insert = u'E', .edit = u'E'});
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1014'");
    const QString wholeMonth = PaidDays("1001");
    RecordExit("1001", "01092015", "15012025", {mrYes, mrOk});
    EXPECT_EQ(One("SELECT CIKISTAR FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'"), u"2025-01-15");
    EXPECT_EQ(PaidDays("1001"), wholeMonth);
    EXPECT_THAT(LastMessage(), HasSubstr("çıkış tarihlerine uymuyor"));
    RecordReentry("1014", "22012025");
    EXPECT_EQ(PaidDays("1014"), u"10|10000");
}

// Saves an exit while Return is pressed again and again, so that the default buttons decide. With
// the mistyped year 2024 the exit lies before the month, yet the lines with TIP above 1 must still
// be there. With 2025 they stay as well, and the days are recalculated.
TEST_F(History, EnterKeyRecountsDaysButWrongYearDeletesNothing) {
    const auto entered = [this] { return Tables(u"TBLPUANTAJ"_s, u"SICILNO='1001' AND TIP>1"_s); };
    const QStringList before = entered();
    for (const char* exit : {"15012024", "15012025"}) {
        auto& form = Show("1001", "01092015");
        Enter(*form.cikis_tar, exit);
        // Stops the prepared answers, so that the boxes wait for the timer. It is declared before
        // the timer and therefore ends after it.
        const DialogAnswers::Pause clerkSitsThere;
        QTimer clerk;
        QObject::connect(&clerk, &QTimer::timeout, [] {
            if (QApplication::activeModalWidget() && QApplication::focusWidget()) Press("Return");
        });
        clerk.start(50);
        Press("F5");
        form.Close();
        EXPECT_EQ(entered(), before) << exit;
    }
    EXPECT_EQ(PaidDays("1001"), u"15|21000");
}

// The warning is part of the question, which is the last message here because nothing follows it.
// An exit on 31 December lies before the open month and would delete what was typed for January,
// while one on 31 January deletes nothing.
TEST_F(History, QuestionWarnsOnlyWhenTypedAmountsWouldBeDeleted) {
    const std::string deletes = "bu ay için girilen bilgileri de silinir";
    RecordExit("1001", "01092015", "31122024");
    EXPECT_THAT(LastMessage(), HasSubstr(deletes));
    RecordExit("1001", "01092015", "31012025");
    EXPECT_THAT(LastMessage(), Not(HasSubstr(deletes)));
    // Fares and allowances for children come back by themselves, so only an amount that was typed needs the warning.
    NextMonth();
    RecordExit("1006", "04032019", "31012025");
    EXPECT_THAT(LastMessage(), Not(HasSubstr(deletes)));
    // A typed 1,800 on a single line is enough for the warning, although the exit date is the same
    // as for 1006.
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=1800 WHERE SICILNO='1009' AND TIP=2 AND SIRA_NO=2 AND AY=2"_s);
    RecordExit("1009", "18032024", "31012025");
    EXPECT_THAT(LastMessage(), HasSubstr(deletes));
}

// Employee 1001 has 11 days of leave left.
TEST_F(History, LeaveClosedWithMonthMovesWithCorrectedExit) {
    // Returns the balance of leave and the start of the row with NEDENKODU K, which closes the
    // leave after an exit. "11|NULL" means that 11 days are open and there is no such row.
    const auto leave = [this](QStringView employee) {
        return Rows(Sql(u"SELECT BAKIYEIZIN, (SELECT BASTAR FROM TBLSICIZIN Z WHERE Z.SICILNO=B.SICILNO AND "
                        "NEDENKODU='K') FROM IZINBAKIYE B WHERE ISYERI='01' AND SICILNO=%1",
                        employee))
            .value(0);
    };
    // Closing January brings the balance to 0 with a row dated 31 January. A corrected exit within
    // January moves that row. An exit on 10 February lies in the open month, so the row disappears
    // and the 11 days come back until February is closed.
    RecordExit("1001", "01092015", "31012025");
    NextMonth();
    EXPECT_EQ(leave(u"1001"), u"0|2025-01-31");
    RecordExit("1001", "01092015", "30012025");
    EXPECT_EQ(leave(u"1001"), u"0|2025-01-30");
    RecordExit("1001", "01092015", "10022025");
    EXPECT_EQ(leave(u"1001"), u"11|NULL");
    RecordExit("1006", "04032019", "28022025");
    NextMonth();
    EXPECT_EQ(leave(u"1001"), u"0|2025-02-10");
    EXPECT_EQ(leave(u"1006"), u"0|2025-02-28");

    DeleteExit("1001", "01092015");
    EXPECT_EQ(leave(u"1001"), u"11|NULL");

    // Employee 1006 is hired again. When her old exit is corrected, she doesn't get the leave a second time.
    NextMonth();
    RecordReentry("1006", "07042025");
    RecordExit("1006", "04032019", "03032025", {});
    EXPECT_EQ(leave(u"1006"), u"0|2025-03-03");
}

// The entry date isn't typed: the number alone selects the current employment. The exit must land
// in that row, which began on 1 September 2015, and not in a new one.
TEST_F(History, ExitOfCurrentEmployeeNeedsOnlyItsDate) {
    auto& form = Open<Tistencikis>(192);
    Enter(*form.sicilno, "1001");
    Enter(*form.cikis_tar, "15012025");
    User.Box(mrYes);
    Press("F5");
    EXPECT_EQ(One("SELECT GIRISTAR, CIKISTAR FROM TBLGIRCIK WHERE ISYERI='01' AND SICILNO='1001'"),
              u"2015-09-01|2025-01-15");
}

// An exit on 28 January, recorded in February, leaves no pay for February. Correcting it to 28
// February, the last day of the month, must bring back the same lines, so they are read before the
// first exit.
TEST_F(History, ExitBeforeMonthPaysNothingUntilCorrected) {
    NextMonth();
    const auto lines = [this] {
        return Select(
            "SELECT TIP, SIRA_NO, DEGER, ROUND(TUTAR, 2) FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' "
            "AND AY=2 ORDER BY 1, 2");
    };
    const QStringList before = lines();
    RecordExit("1001", "01092015", "28012025");
    EXPECT_EQ(Pay(u"1001"_s).net_ucret, 0);
    RecordExit("1001", "01092015", "28022025");
    EXPECT_EQ(lines(), before);
}

TEST_F(History, LeaveDaysBeforeExitAreNotPaidAgainAsWork) {
    // Sums the first four lines of TIP 1, leave included. 24 days at 36,500 / 30 give 29,200. If
    // the six days of leave were paid again as work, it would be 30 days and 36,500.
    const auto days = [this](const char* employee) {
        return Rows(Sql(u"SELECT SUM(DEGER), ROUND(SUM(TUTAR),2) FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO=%1 AND "
                        "TIP=1 AND SIRA_NO<=4",
                        QString::fromUtf8(employee)))
            .front();
    };
    // Employee 1008 earns 36,500 a month. Six of the 24 days until the exit were leave.
    RecordExit("1008", "09012017", "24012025");
    EXPECT_EQ(days("1008"), u"24|29200");
}

// The severance must come out the same in January and after January is closed. From BUNYE_GIRTAR,
// 31 January 2022, to 31 January 2025 are 1,097 days, both ends included. The gross amount is
// 46,655.43 * 1,097 / 365 = 140,221.94.
TEST_F(History, SeveranceStaysSameAfterMonthIsClosed) {
    Do("UPDATE TBLSICILAY SET UCRETI=60000, GV_MAT=300000, S_YEDEK2='H' WHERE ISYERI='01' AND SICILNO='1001'");
    Do("UPDATE TBLSICIL SET BUNYE_GIRTAR='2022-01-31' WHERE ISYERI='01' AND SICILNO='1001'");
    RecordExit("1001", "01092015", "31012025");
    // Leaves 30,000 as the sole pay of January, which gives the tax base of 25,500 named below.
    // With the earlier 300,000 that makes 325,500, so 4,500 of the notice pay are taxed before the
    // 27 % begin at 330,000. The tax is 900 + 29,025 = 29,925.
    Do("UPDATE TBLPUANTAJ SET TUTAR=CASE WHEN TIP=1 AND SIRA_NO=1 THEN 30000 ELSE 0 END WHERE ISYERI='01' AND "
       "SICILNO='1001'");
    for (const int month : {1, 2}) {
        auto& form = Open<TKidemHesaplamaForm>(68);
        Enter(*form.SicilNo, "1001");
        // 1,097 days of service, with the monthly wage limited to January's ceiling of 46,655.43.
        EXPECT_EQ(form.Kbrut->Text(), u"140.221,94") << month;
        // Notice pay is 56 days at 2,000. After January's own tax base of 25,500, it is taxed at 20 % for 4,500 and at
        // 27 % for 107,500.
        EXPECT_EQ(form.IGv->Text(), u"29.925,00") << month;
        form.Close();
        if (month == 2) break;
        NextMonth();
        // Gives February a higher ceiling. If the calculation used the ceiling of the open month,
        // the second round would show about 162,054.
        Do("UPDATE TBLGLOB SET KIDEM_TAV=53919.68 WHERE AY=2");
    }
}

TEST_F(History, ExitInSecondPartOfMonthPaysOnlyDaysNotPaidInFirst) {
    // The first part of the month pays 25 days, which is more than the 23 normal ones until the 28th. Employee 1002 is
    // paid by the hour.
    Do("UPDATE TBLPUANTAJ SET DEGER = CASE WHEN SIRA_NO > 1 THEN 0 WHEN SICILNO = '1002' THEN 187.5 ELSE 25 END "
       "WHERE ISYERI = '01' AND TIP = 1");
    // The lines of the second part have AYICI 0. 1001 has 30 - 25 = 5 days left, or 28 - 25 = 3
    // after the exit on the 28th. The 187.5 hours of 1002 are 25 days of 7.5 hours, so three more
    // days make 22.5.
    BatchRun run({.movesPeriod = true});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    ReloadCompanyPeriod();
    const auto days = [this](const char* employee) {
        return Number(
            ("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND AYICI = 0 AND TIP = 1 AND SICILNO = " +
             std::string(employee))
                .c_str());
    };
    EXPECT_EQ(days("1001"), 5);
    RecordExit("1001", "01092015", "28012025");
    EXPECT_EQ(days("1001"), 3);
    EXPECT_EQ(Number("SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE ISYERI = '01' AND AYICI = 0 AND TIP IN (2, 3) AND "
                     "SICILNO = '1001'"),
              0)
        << "the allowances for his children came with the first part";
    RecordExit("1002", "16042018", "28012025");
    EXPECT_EQ(days("1002"), 22.5);
}

// The 250,000 on the card belong to the former year and must not enter the new one, so GV_MAT
// starts at 0. The kind of wage is empty on the card and becomes A in the month, which pays ten
// days at 30,000 / 30.
TEST_F(History, ReentryInNewYearResetsTaxBaseAndCountsServiceOnce) {
    SubscribeToMails();
    Do("UPDATE TBLSICIL SET SICGV_MAT = 250000, SICUCRETI = 30000, SICUCRET_NEVI = NULL, SICKES_KUM_AY = 1 WHERE "
       "ISYERI='01' AND SICILNO='1014'");
    RecordReentry("1014", "22012025");
    EXPECT_EQ(One("SELECT GIRISTAR, CIKISTAR FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1014'"), u"2025-01-22|NULL");
    EXPECT_EQ(One("SELECT ESKI_ISYERI, ESKI_SICILNO, ILKSICILNO, KIDEME_TABI FROM TBLGIRCIK WHERE SICILNO='1014' AND "
                  "CIKISTAR IS NULL"),
              u"01|1014|1014|E");
    EXPECT_EQ(PaidDays("1014"), u"10|10000");
    // KES_KUM_AY is the kind of research, not a sum of the year, so it stays.
    EXPECT_EQ(One("SELECT GV_MAT, KES_KUM_AY, UCRET_NEVI FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1014'"),
              u"0|1|A");
    EXPECT_EQ(Mails(), 1);

    // From 2 August 2021 to 30 November 2024, and ten days of January 2025.
    EXPECT_EQ(ServiceDaysOf("1014", EncodeDate(2025, 1, 31)), 1217 + 10);
}

// January is opened a second time when its row for the re-entry already exists. The 300,000 of
// December must not be carried into that row, while the wage of 30,000 stays.
TEST_F(History, ReentryOnNewYearsDayHasNoTaxBaseAfterDecemberIsClosedAgain) {
    OpenDecember();
    Do("UPDATE TBLSICILAY SET GV_MAT = 300000; UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1001'");
    RecordExit("1001", "01092015", "31122024");
    NextMonth();
    RecordReentry("1001", "01012025");
    Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2024, SIMDIKIAY = 12 WHERE ISYERI = '01'");
    ReloadCompanyPeriod();
    NextMonth();
    EXPECT_EQ(One("SELECT UCRETI, GV_MAT, ASGKUMGV_MAT FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1001' AND "
                  "YIL=2025"),
              u"30000|0|0");
}

// In December 2024 the sums on the card still belong to the current year, so 250,000 and 40,000
// are taken over. ASGKUMGV_MAT comes from the latest month in TBLKARTX: 187,000 of November, not
// 170,000 of October.
TEST_F(History, ReentryInReopenedDecemberHasTaxBaseOfThatYear) {
    OpenDecember();
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000, SICGV_MAT = 250000, SICGV_KUM = 40000 WHERE SICILNO = '1014'");
    Do("INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, ASGKUMGVMAT) VALUES ('01', '1014', 2024, 10, 170000), ('01', "
       "'1014', 2024, 11, 187000)");
    NextMonth();
    Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2024, SIMDIKIAY = 12 WHERE ISYERI = '01'");
    ReloadCompanyPeriod();
    RecordReentry("1014", "10122024");
    EXPECT_EQ(One("SELECT GV_MAT, GV_KUM, ASGKUMGV_MAT FROM TBLSICILAY WHERE SICILNO = '1014' AND AY = 12"),
              u"250000|40000|187000");
}

TEST_F(History, ExitBeforeReentryCanBeCorrectedInReopenedMonth) {
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1007'");
    // Reopens a month and changes the exit of the employment that began on 2 May 2023. Unlike
    // RecordExit it queues no answer, since the test expects no question here.
    const auto correctExit = [this](int month, const char* exit) {
        Change(Sql(u"UPDATE TBLSIRKET SET SIMDIKIAY = %1", month));
        ReloadCompanyPeriod();
        auto& form = Show("1007", "02052023");
        Enter(*form.cikis_tar, exit);
        Press("F5");
        form.Close();
    };
    // Both months are closed with an exit on 28 February, and the re-entry follows in March. Each
    // correction then recalculates the reopened month: 18 days in February and 20 in January, at
    // 1,000 a day.
    RecordExit("1007", "02052023", "28022025");
    NextMonth();
    NextMonth();
    RecordReentry("1007", "10032025");
    correctExit(2, "18022025");
    EXPECT_EQ(PaidDays("1007", 2), u"18|18000");
    correctExit(1, "20012025");
    EXPECT_EQ(PaidDays("1007"), u"20|20000");
}

// Employee 1001 has been paid for all of February. Only in March the clerk records that she was away until the 10th.
TEST_F(History, MonthOpenedAgainPaysOnlyDaysSinceReentry) {
    // March is open when the exit and the re-entry are recorded. When February is opened again
    // from January, it must leave out the days before the 10th: 10 to 28 February are 19 days at
    // 1,400, hence 26,600.
    NextMonth();
    NextMonth();
    RecordExit("1001", "01092015", "20012025");
    RecordReentry("1001", "10022025");
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1");
    ReloadCompanyPeriod();
    NextMonth();
    EXPECT_EQ(PaidDays("1001", 2), u"19|26600");
}

// Employee 1001 was away for four days of January, which the clerk records in January after she has opened February.
TEST_F(History, ReentryInReopenedMonthIsPaidInNextMonth) {
    // February is opened before the exit, so its lines already exist. They must show the full 30
    // days after the re-entry, although January isn't closed again before they are read.
    NextMonth();
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1");
    ReloadCompanyPeriod();
    RecordExit("1001", "01092015", "10012025");
    RecordReentry("1001", "15012025");
    EXPECT_EQ(PaidDays("1001", 2), u"30|42000");
}

TEST_F(History, ReentryWithoutWageWarnsClerk) {
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1014'");
    RecordReentry("1014", "22012025");
    EXPECT_FALSE(User.Shown.join(u'\n').contains(u"ücreti girilmemiş"_s));

    // The card has no wage, while the month has a daily one of 1,500. The re-entry warns, is saved
    // all the same, and keeps the kind G. With the monthly kind A, 1,500 would be the pay for 30
    // days.
    Do("UPDATE TBLSICIL SET SICUCRETI = NULL, SICNETI = NULL, SICDOVIZ_MAAS = NULL WHERE SICILNO = '1007'; "
       "UPDATE TBLSICILAY SET UCRET_NEVI = 'G', UCRETI = 1500 WHERE SICILNO = '1007'");
    NextMonth();
    User.Box(mrOk);
    RecordReentry("1007", "10022025");
    EXPECT_THAT(LastMessage(), HasSubstr("ücreti girilmemiş"));
    EXPECT_EQ(One("SELECT UCRET_NEVI FROM TBLSICILAY WHERE SICILNO = '1007' AND AY = 2"), u"G")
        << "a day's wage isn't taken for a month's";
}

// The gross wage on the card of 1003 was calculated in the first tax bracket, which she has left by now.
TEST_F(History, ReentryPaysAgreedNetWage) {
    // A tax base of 700,000 puts 1003 into a higher bracket, where the old gross wage would yield
    // less than the agreed net. The gross wage has to be calculated anew for the net pay to be
    // 35,000 again.
    Do("UPDATE TBLSICILAY SET GV_MAT = 700000 WHERE SICILNO = '1003'");
    RecordExit("1003", "03022020", "31012025");
    NextMonth();
    RecordReentry("1003", "01022025");
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 35000, 0.005);
}

// Fares, allowances for children and union dues are due once a month, so an exit on 10 February doesn't change them.
TEST_F(History, ExitRecordedAheadKeepsMonthlyItems) {
    const auto fixedItems = [this] {
        return Tables(u"TBLPUANTAJ"_s, u"SICILNO IN ('1001','1009') AND AY=2 AND TIP IN (2,3)"_s);
    };
    // February is opened once to read the items of a whole month, and January is then reopened for
    // the exits. When February is opened again, 1001 has ten days worth 14,000, but the items with
    // TIP 2 and 3 must equal the ones read before.
    NextMonth();
    const QStringList ofWholeMonth = fixedItems();
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1");
    ReloadCompanyPeriod();
    RecordExit("1001", "01092015", "10022025");
    RecordExit("1009", "18032024", "10022025");
    NextMonth();
    EXPECT_EQ(PaidDays("1001", 2), u"10|14000");
    EXPECT_EQ(fixedItems(), ofWholeMonth);
}

// The card has no wage, so the clerk types the net wage into the month after the re-entry. Closing
// February must carry it into March as a net wage: 35,000 has to be the net pay there, not the
// gross.
TEST_F(History, NetWageTypedAfterReentryIsPaidAsNet) {
    Do("UPDATE TBLSICIL SET SICUCRETI = NULL, SICNETTENGIT = NULL, SICNETI = NULL WHERE SICILNO = '1003'");
    RecordExit("1003", "03022020", "15012025");
    NextMonth();
    User.Box(mrOk);
    RecordReentry("1003", "10022025");
    Do("UPDATE TBLSICILAY SET NETI = 35000 WHERE SICILNO = '1003' AND AY = 2");
    NextMonth();
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 35000, 0.005);
}

// Employee 1003 completes five years of service on 3 February.
TEST_F(History, ReentryByServiceAnniversaryEarnsLeave) {
    const auto earned = [this] {
        return Select(
            "SELECT BASTAR, ISGUNU FROM TBLSICIZIN WHERE ISYERI='01' AND SICILNO='1003' AND NEDENKODU='H' AND "
            "BASTAR>'2025-01-31'");
    };
    RecordExit("1003", "03022020", "15012025");
    NextMonth();
    EXPECT_THAT(earned(), IsEmpty());
    // An entry on 3 February includes the anniversary and earns 14 days; one on 4 February comes a
    // day too late. Deleting the entry must take the leave away again, and makes room for the
    // second round.
    for (const bool isBack : {true, false}) {
        const char* entry = isBack ? "03022025" : "04022025";
        RecordReentry("1003", entry);
        EXPECT_THAT(earned(), isBack ? QStringList{u"2025-02-03|14"_s} : QStringList());
        auto& form = Show("1003", entry);
        User.Box(mrYes);
        form.gircik->Delete();
        EXPECT_THAT(earned(), IsEmpty());
        form.Close();
    }
}

// Employee 1003 completes five years of service on 3 February. At first her exit was recorded for an earlier day.
TEST_F(History, ExitMovedBeyondServiceAnniversaryEarnsLeaveOnce) {
    const auto earned = [this] {
        return Select(
            "SELECT BASTAR, ISGUNU FROM TBLSICIZIN WHERE ISYERI='01' AND SICILNO='1003' AND NEDENKODU='H' AND "
            "BASTAR>'2025-01-31'");
    };
    // The exit moves from 31 January to 2 February, still a day before the anniversary, and then
    // beyond it to the 10th. The last step declines to recalculate the days, and the leave must be
    // earned even so.
    RecordExit("1003", "03022020", "31012025");
    NextMonth();
    RecordExit("1003", "03022020", "02022025");
    EXPECT_THAT(earned(), IsEmpty());
    RecordExit("1003", "03022020", "10022025", {mrNo, mrOk});
    EXPECT_THAT(earned(), ElementsAre(u"2025-02-03|14"_s));
    // After a week of illness, she earned the leave a week later.
    Do("UPDATE TBLSICIZIN SET BASTAR='2025-02-10' WHERE ISYERI='01' AND SICILNO='1003' AND NEDENKODU='H' AND "
       "BASTAR='2025-02-03'");
    // Without an exit, the anniversary lies within the employment again. The leave now starts on
    // the 10th instead of the 3rd and must be recognised, or 14 days would be added a second time.
    DeleteExit("1003", "03022020");
    EXPECT_THAT(earned(), ElementsAre(u"2025-02-10|14"_s));
}

// Employees 1001 and 1006 are transferred with nine days of leave, three of them planned for February, and a debt of
// 2,500. The new card of 1001 was wrong, and is deleted.
TEST_F(History, DeletingExitOfWrongTransferRestoresLeaveAndDebts) {
    BecomeHeadOffice();
    Do("DELETE FROM TBLBORCTAKIP; DELETE FROM TBLBORCTAKIPPH; DELETE FROM TBLSICIZIN");
    for (const QString& employee : {u"1001"_s, u"1006"_s, u"1008"_s}) {
        Change(
            Sql(u"INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, YIL, AY, TOPBORCTUTAR, BORCTAK, BORCFAIZ) "
                "VALUES ('01', %1, 2, 2025, 3, 2500, 500, 0); INSERT INTO TBLBORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, "
                "BORCTUT, ALACAKTUT) VALUES ('01', %1, 2, 2500, 0); INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, "
                "BITTAR, ISGUNU, NEDENKODU) VALUES ('01', %1, '2025-01-01', NULL, 11, 'D'), ('01', %1, '2025-01-02', "
                "'2025-01-02', -2, 'D'), ('01', %1, '2025-02-10', '2025-02-13', -3, 'I')",
                employee));
        // This row takes a Saturday off earned leave. It is written again when that leave is earned again.
        Change(
            Sql(u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES "
                "('01', %1, '2025-02-15', '2025-02-16', -1, 'I', 'CMT')",
                employee));
        TBordroTransferObj transfer = PrepareTransfer(employee, u'2' + employee, 31);
        transfer.HakEdilenIzinAktar = true;
        transfer.IlkIsyeriOlarakBelirle = employee == u"1008";
        ASSERT_TRUE(transfer.Transfer(true));
    }
    // Makes the transfer of 1001 void. Those of 1006 and 1008 remain in force, so their leave and
    // debts must stay with the new cards.
    Do("DELETE FROM TBLSICIL WHERE SICILNO='21001'");
    // 1006 is still transferred, so correcting a mistyped year of her exit gives nothing back.
    for (const char* exit : {"31012026", "31012025"}) RecordExit("1006", "04032019", exit);
    NextMonth();
    RecordExit("1001", "01092015", "30012025");
    RecordExit("1006", "04032019", "30012025");
    RecordExit("1008", "09012017", "30012025");
    // Closing leave goes by the day of the exit. 1001 has her leave again although she has left: she may have resigned.
    EXPECT_THAT(Select("SELECT SICILNO, BASTAR FROM TBLSICIZIN WHERE ISYERI='01' AND ISGUNU=-9 ORDER BY SICILNO"),
                ElementsAre(u"1006|2025-01-30"_s, u"1008|2025-01-30"_s));
    DeleteExit("1001", "01092015");
    // The exit of 1006 stays, since otherwise both companies would pay her.
    User.Box(mrOk);
    DeleteExit("1006", "04032019");
    EXPECT_THAT(User.Shown.value(User.Shown.size() - 2).toStdString(), HasSubstr("02 işyerinde 21006 numarasıyla"));
    EXPECT_EQ(One("SELECT DAY(CIKISTAR) FROM TBLSICIL WHERE SICILNO='1006' AND ISYERI='01'"), u"30");
    // 1001 has 11 - 2 - 3 = 6 days of leave again, without the row for the Saturday. 1006 and 1008
    // have 11 - 2 - 9 = 0, since the closing row takes nine days. Their new cards have 9 - 3 - 1 =
    // 5 days and owe the 2,500.
    EXPECT_THAT(Select("SELECT P.SICILNO, P.BORCTUT-P.ALACAKTUT, (SELECT SUM(Z.ISGUNU) FROM TBLSICIZIN Z WHERE "
                       "Z.ISYERI=P.ISYERI AND Z.SICILNO=P.SICILNO) FROM TBLBORCTAKIPPH P ORDER BY P.SICILNO"),
                ElementsAre(u"1001|2500|6"_s, u"1006|0|0"_s, u"1008|0|0"_s, u"21006|2500|5"_s, u"21008|2500|5"_s));
    // The exit stays, too, when 1006 has gone on to a third company.
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, ESKI_ISYERI, ESKI_SICILNO, ILKISYERI, ILKSICILNO) SELECT "
       "'03', '31006', '2025-02-10', ISYERI, SICILNO, ILKISYERI, ILKSICILNO FROM TBLGIRCIK WHERE SICILNO='21006'; "
       "UPDATE TBLGIRCIK SET CIKISTAR='2025-02-09' WHERE SICILNO='21006'");
    // The refusal must name the place where the employee works now, so it has to follow the
    // history from 21006 on to 31006.
    User.Box(mrOk);
    DeleteExit("1006", "04032019");
    EXPECT_THAT(User.Shown.value(User.Shown.size() - 2).toStdString(), HasSubstr("03 işyerinde 31006 numarasıyla"));
}

// 1001 took eleven days of leave to a card that she once had there, two of them planned. She also took the 20 days that
// she had earned after her exit, and the Saturday that they cost.
TEST_F(History, DeletingEntryOfWrongTransferDeletesTransferredLeave) {
    BecomeHeadOffice();
    Do("UPDATE TBLSICIL SET CIKISTAR='2024-06-30', MERNISNO=NULL WHERE ISYERI='02' AND SICILNO='1002'; UPDATE "
       "TBLGIRCIK SET CIKISTAR='2024-06-30' WHERE ISYERI='02' AND SICILNO='1002'; DELETE FROM TBLSICILAY WHERE "
       "ISYERI='02' AND SICILNO='1002'; DELETE FROM TBLSICIZIN WHERE ISYERI='02'");
    // The three days in company 02 start on the very day of the new entry, 16 January, and must
    // survive its deletion. The rows of company 01 start after that day.
    Do("INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU) VALUES ('02', '1002', "
       "'2025-01-16', '2025-01-16', 3, 'D'), ('01', '1001', '2025-01-20', '2025-01-22', -2, 'I'), ('01', '1001', "
       "'2025-01-17', NULL, 20, 'H')");
    Do("INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES ('01', '1001', "
       "'2025-01-18', '2025-01-19', -1, 'I', 'CMT')");
    TBordroTransferObj transfer = PrepareTransfer(u"1001"_s, u"1002"_s);
    transfer.HakEdilenIzinAktar = transfer.MevcutPersoneleKartAcilmasin = true;
    ASSERT_TRUE(transfer.Transfer(true));
    // The window for exits works in the company of the session, so the session has to switch. The
    // entry in company 02 is deleted first, because an exit can't be deleted while the transfer is
    // in force.
    const auto workIn = [this](const QString& company) {
        Company->SetIsYeri(company);
        Company->ZelSessionAyarla(true);
        ReloadCompanyPeriod();
    };
    workIn(u"02"_s);
    auto& form = Show("1002", "16012025");
    User.Box(mrYes);
    form.gircik->Delete();
    form.Close();
    workIn(u"01"_s);
    DeleteExit("1001", "01092015");
    // Company 01 has 11 - 2 + 20 - 1 = 28 days again, and company 02 keeps its three.
    EXPECT_THAT(
        Select("SELECT ISYERI, SUM(ISGUNU) FROM TBLSICIZIN WHERE ISYERI||SICILNO IN ('011001', '021002') GROUP BY "
               "ISYERI ORDER BY ISYERI"),
        ElementsAre(u"01|28"_s, u"02|3"_s))
        << "with what a clerk has typed there";
}

// The SGK wants an entry to be declared on the day before. So the clerk records the entry of 1 March while February is
// still open.
TEST_F(History, ReentryRecordedAheadKeepsDailyWage) {
    // The daily wage is in the January row alone. When February is closed, March must get the kind
    // G from the re-entry recorded ahead. The amount stays NULL for the clerk to enter, since the
    // card has no wage.
    Do("UPDATE TBLSICIL SET SICUCRETI = NULL, SICUCRET_NEVI = NULL, SICNETI = NULL, SICDOVIZ_MAAS = NULL WHERE SICILNO "
       "= '1007'; UPDATE TBLSICILAY SET UCRET_NEVI = 'G', UCRETI = 1500 WHERE SICILNO = '1007'");
    NextMonth();
    User.Box(mrOk);
    RecordReentry("1007", "01032025");
    NextMonth();
    EXPECT_EQ(One("SELECT UCRETI, UCRET_NEVI FROM TBLSICILAY WHERE SICILNO = '1007' AND AY = 3"), u"NULL|G");
}

TEST_F(History, ReentryAfterExitIn2021GetsMinimumWageExemption) {
    // Gives 1014 a month of November 2021 with K5763_M24_TERKIN set. It must not cost him the
    // exemption in 2025: ten days at 1,000 make 10,000, on which gv_tut has to be 0.
    Do("INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, ISCI_MEMUR, SSK_DURUM, SSKKANUN, "
       "K5763_M24_TERKIN) VALUES ('01', '1014', 2021, 11, 0, 'AYLIK', 'I', 'N', '05510', 'E'); UPDATE TBLSICIL SET "
       "SICUCRETI = 30000 WHERE SICILNO = '1014'");
    RecordReentry("1014", "22012025");
    EXPECT_EQ(PaidDays("1014"), u"10|10000");
    EXPECT_EQ(Pay(u"1014"_s).gv_tut, 0);
}

TEST_F(History, ReentryInSameYearKeepsTaxBaseAndExemption) {
    // Read before NextMonth, since Pay goes by the open month. The later check that it is above 0
    // keeps the comparison from passing with two zeros.
    const double january = Pay(u"1007"_s).gv_mat_hes;
    // BORDRO_SIFRE and UCUS_GOR are set in the month and empty on the card, so the re-entry has to
    // take them from January. The insurance is changed on the card after the exit, and therefore
    // has to come from the card.
    Do("UPDATE TBLSICILAY SET BORDRO_SIFRE = 'x', UCUS_GOR = 'E' WHERE SICILNO = '1007'; UPDATE TBLSICIL SET "
       "SICBORDRO_SIFRE = NULL, SICUCUS_GOR = NULL WHERE SICILNO = '1007'");
    NextMonth();
    Do("UPDATE TBLSICIL SET SSK_DURUM = 'E', SICSSKBELGE = '02', UPDATETAR = '2025-02-03' WHERE SICILNO = '1007'");
    RecordReentry("1007", "10022025");
    EXPECT_EQ(One("SELECT BORDRO_SIFRE, UCUS_GOR FROM TBLSICILAY WHERE SICILNO='1007' AND AY=2"), u"x|E");
    ASSERT_GT(january, 0);
    EXPECT_NEAR(Number("SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO='1007' AND AY=2"), january, 0.005);
    EXPECT_GT(Pay(u"1007"_s).ASGUCRGV_IND, 0);
    EXPECT_EQ(One("SELECT SSK_DURUM, SSKBELGE FROM TBLSICILAY WHERE SICILNO='1007' AND AY=2"), u"E|02");
    EXPECT_EQ(PaidDays("1007", 2), u"19|19000");
    EXPECT_EQ(Number("SELECT TUTAR FROM TBLPUANTAJ WHERE SICILNO='1007' AND AY=2 AND TIP=2 AND SIRA_NO=2"), 1500);

    // The ledger cards count the 15 days of January before the exit of 1007, and 19 days of February.
    Do("UPDATE KIDHESAP SET YEDEK1 = 'K'");
    EXPECT_EQ(ServiceDaysOf("1007", EncodeDate(2025, 2, 28)), 15 + 19);
    EXPECT_EQ(ServiceDaysOf("1001", EncodeDate(2025, 2, 28)), 30 + 30);

    // The re-entry was a mistake. Deleting it deletes the month with its lines, and the card shows the exit again.
    auto& form = Show("1007", "10022025");
    User.Box(mrYes);
    form.gircik->Delete();
    EXPECT_EQ(One("SELECT GIRISTAR, CIKISTAR FROM TBLSICIL WHERE SICILNO='1007'"), u"2023-05-02|2025-01-15");
    EXPECT_THAT(Tables(u"TBLSICILAY TBLPUANTAJ"_s, u"SICILNO='1007' AND AY=2"_s), IsEmpty());
}

// All drew a pension in January, though their cards didn't say so. They left on the 15th. Afterwards 1001 got another
// telephone number, and 1006 and 1008 gave up the pension. The card of 1009 is as an older version left it. 1014 left
// before January, and his card says that he draws a pension. 1010 gets an old card of company 02 again.
TEST_F(History, ReturnedOrTransferredEmployeeIsInsuredAsInLastMonthUnlessCardWasChanged) {
    // 1007 and 1008 end up with the same N, 01 and UPDATETAR on their cards. Yet 1007 must stay
    // insured with E and 02 as in January, because a new telephone number doesn't count as a
    // change of the insurance.
    const QString phone = u"TEL = '0212', UPDATETAR = '2025-02-03'"_s;
    const QString noPension = u"SSK_DURUM = 'N', SICSSKBELGE = '01', UPDATETAR = "_s;
    const struct {
        const char* employee;
        QString newNumber;  // in company 02; empty for an employee who returns to company 01
        QString changeOfCard, insurance;
    } cases[] = {
        {"1001", {}, phone, u"E|02"_s},
        {"1006", {}, noPension + u"'2025-01-10'"_s, u"N|01"_s},
        {"1009", {}, noPension + u"'2024-12-10'"_s, u"E|02"_s},
        {"1007", u"2007"_s, phone, u"E|02"_s},
        {"1008", u"2008"_s, noPension + u"'2025-02-03'"_s, u"N|01"_s},
        {"1014", u"2014"_s, u"SSK_DURUM = 'E', SICSSKBELGE = '02'"_s, u"E|02"_s},
        {"1010", u"1002"_s, phone, u"E|02"_s},
    };
    BecomeHeadOffice();
    // Cards and months get different values, so that the result shows which of them was used.
    Do("UPDATE TBLSICILAY SET SSK_DURUM = 'E', SSKBELGE = '02' WHERE ISYERI = '01'; UPDATE TBLSICIL SET SSK_DURUM = "
       "'N', SICSSKBELGE = '01', UPDATETAR = '2024-12-10'");
    Do("UPDATE TBLSICIL SET CIKISTAR = '2024-06-30', MERNISNO = NULL WHERE ISYERI = '02' AND SICILNO = '1002'; UPDATE "
       "TBLGIRCIK SET CIKISTAR = '2024-06-30' WHERE ISYERI = '02' AND SICILNO = '1002'; DELETE FROM TBLSICILAY WHERE "
       "ISYERI = '02' AND SICILNO = '1002'");
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(u"UPDATE %1 SET CIKISTAR = '2025-01-15' WHERE ISYERI = '01' AND CIKISTAR IS NULL"_s.arg(table));
    CloseMonth(u"02"_s);
    NextMonth();
    for (const auto& [employee, newNumber, changeOfCard, insurance] : cases) {
        const QString oldNumber = QString::fromUtf8(employee);
        Change(u"UPDATE TBLSICIL SET %1 WHERE ISYERI = '01' AND SICILNO = '%2'"_s.arg(changeOfCard, oldNumber));
        const auto insured = [&](const char* select) {
            return Rows(QString::fromUtf8(select).arg(newNumber.isEmpty()
                                                          ? Sql(u"ISYERI = '01' AND SICILNO = %1", oldNumber)
                                                          : Sql(u"ISYERI = '02' AND SICILNO = %1", newNumber)));
        };
        if (newNumber.isEmpty())
            RecordReentry(employee, "10022025");
        else if (newNumber == u"1002")
            TransferByWindow(oldNumber, newNumber, {mrYes, mrYes, mrOk}, u"09022025"_s);
        else
            TransferByWindow(oldNumber, newNumber, {mrYes, mrOk}, u"09022025"_s);
        EXPECT_THAT(insured("SELECT SSK_DURUM, SSKBELGE FROM TBLSICILAY WHERE %1 AND AY = 2"), ElementsAre(insurance))
            << employee;
        // A transfer also writes a card in company 02, which must agree with the month.
        if (!newNumber.isEmpty())
            EXPECT_THAT(insured("SELECT SSK_DURUM, SICSSKBELGE FROM TBLSICIL WHERE %1"), ElementsAre(insurance))
                << employee;
    }
}

TEST_F(History, ReentryCarriesOverDeductionsThatLastPayDidNotCover) {
    RecordExit("1001", "01092015", "31012025");
    // Sets the amount 1,350 above January's net pay, so that exactly 1,350 stay uncovered and have
    // to follow 1007 into February. 1001 has no such excess and must start at 0.
    Change(Sql(u"UPDATE TBLSICILAY SET TERSBAKIYE = %1 WHERE SICILNO = '1007'", Pay(u"1007"_s).net_ucret + 1350));
    NextMonth();
    for (const auto& [employee, owed] : {std::pair{"1007", 1350}, {"1001", 0}}) {
        RecordReentry(employee, "10022025");
        EXPECT_NEAR(
            Number(Sql(u"SELECT TERSBAKIYE FROM TBLSICILAY WHERE SICILNO=%1 AND AY=2", QString::fromUtf8(employee))
                       .toUtf8()),
            owed, 0.005);
    }
}

TEST_F(History, ReentryCarriesOverUnpaidDebt) {
    // The instalment of 3,000 with 10 % interest makes the 3,300 deducted in January, and 5,000 -
    // 3,000 = 2,000 of the debt remain. The next instalment is limited to this rest, so March
    // deducts 2,200 with interest.
    Do("UPDATE TBLHESAPDET SET CARPAN='T' WHERE TIP=3 AND SIRA_NO=4; UPDATE TBLSICILAY SET BORCU=5000, BORCTAK=3000, "
       "BORCFAIZ=10 WHERE SICILNO='1007'; UPDATE TBLPUANTAJ SET TUTAR=3300 WHERE SICILNO='1007' AND TIP=3 AND "
       "SIRA_NO=4");
    NextMonth();
    NextMonth();
    RecordReentry("1007", "10032025");
    EXPECT_EQ(One("SELECT BORCU, BORCTAK, BORCFAIZ FROM TBLSICILAY WHERE SICILNO='1007' AND AY=3"), u"2000|2000|10");
    EXPECT_EQ(Number("SELECT TUTAR FROM TBLPUANTAJ WHERE SICILNO='1007' AND AY=3 AND TIP=3 AND SIRA_NO=4"), 2200);
}

TEST_F(History, ReentryAfterExitRecordedLateKeepsTaxBaseOfYear) {
    // January's figures are read before the exits. These are recorded once January is closed, so
    // the tax base of the year must still be that of the whole month's pay.
    const puantaj_record january = Pay(u"1001"_s), other = Pay(u"1006"_s);
    NextMonth();
    RecordExit("1001", "01092015", "20012025");
    RecordExit("1006", "04032019", "20012025");
    Do("DELETE FROM TBLSICILAY WHERE SICILNO='1006' AND AY=2");  // as saving her card does
    NextMonth();
    ASSERT_GT(january.gv_mat_hes, 0);
    // 1006 has no row for February, so her sums have to come from January. The expected values
    // pass through the database as well, which gives both texts the same number format.
    for (const auto& [employee, earned] : {std::pair{"1001", january}, {"1006", other}}) {
        RecordReentry(employee, "10032025");
        EXPECT_EQ(Rows(Sql(u"SELECT GV_MAT, ASGKUMGV_MAT FROM TBLSICILAY WHERE SICILNO=%1 AND AY=3",
                           QString::fromUtf8(employee))),
                  Rows(Sql(u"SELECT %1, %2", earned.gv_mat_hes, earned.ASGUCRGV_MAT)));
    }
}

TEST_F(History, RefusesImpossibleOrOverlappingDates) {
    const QStringList before = Everything();
    // The first exit is a day before its entry. The other two periods share a single day with the
    // employment of 1007 from 2 May 2023 to 15 January 2025, one at its end and one at its start,
    // and that is enough to refuse them.
    const struct {
        const char *employee, *entry, *exit, *refusal;
    } cases[] = {
        {"1001", "01092015", "31082015", "giriş tarihinden önce"},
        {"1007", "15012025", "20012025", "02.05.2023 tarihinde başlayan"},
        {"1007", "01012020", "02052023", "02.05.2023 tarihinde başlayan"},
    };
    for (const auto& row : cases) {
        auto& form = Show(row.employee, row.entry);
        Enter(*form.cikis_tar, row.exit);
        User.Box(mrOk);
        Press("F5");
        EXPECT_THAT(LastMessage(), HasSubstr(row.refusal));
        Press("F6");
        form.Close();
    }
    // Queued before Show, because this refusal comes when the entry date is entered and not at F5.
    User.Box(mrOk);
    Show("1001", "20012025");
    EXPECT_THAT(LastMessage(), HasSubstr("Çıkış tarihi boş kayıt varken yeni giriş kaydı eklenemez"));
    EXPECT_EQ(Everything(), before);
}

// The payroll lines fail after the clerk has agreed, while the exit is being saved. The exit must
// be undone with them, and the mail must wait until saving has succeeded, or it would announce an
// exit that isn't stored.
TEST_F(History, FailedPayrollLinesUndoExitAndSendNoMail) {
    SubscribeToMails();
    const QStringList before = Everything();
    auto& form = Show("1001", "01092015");
    Enter(*form.cikis_tar, "15012025");
    Break(u"DELETE FROM PUANTAJ"_s);
    User.Box(mrYes).Box(mrOk);
    Press("F5");
    EXPECT_THAT(LastMessage(), HasSubstr("Disk dolu"));
    EXPECT_EQ(Everything(), before);
    EXPECT_EQ(Mails(), 0);
    Press("F6");
}

// Choosing the employee is enough to create the missing history from the card, without F5. Service
// then counts from 18 March 2024, so there are ten days until the 27th, both ends included.
TEST_F(History, HistoryCreatedFromCardCountsForSeverance) {
    Do("DELETE FROM TBLGIRCIK WHERE SICILNO = '1009'");
    Enter(*Open<Tistencikis>(192).sicilno, "1009");
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLGIRCIK WHERE SICILNO = '1009'"), 1);
    EXPECT_EQ(ServiceDaysOf("1009", EncodeDate(2024, 3, 27)), 10);
}

TEST_F(History, MenuOpensExitDeclarationForEmployee) {
    auto& form = Show("1007", "02052023");
    form.GirCikIslemPopup(&form);
    EXPECT_FALSE(form.OnlineSgkCikisBildirge->Visible()) << "the company has no login at the institution";
    // Called directly, as the menu item is hidden. The window that opens must cover 1007 alone, so
    // both ends of its range show this number. The cast to a reference throws if another window is
    // active.
    form.OnlineSgkBildirgeClick(form.OnlineSgkCikisBildirge);
    Settle();
    const auto& declarations = dynamic_cast<TFrmTopluCikisEBildirge&>(*Screen().ActiveForm());
    EXPECT_EQ(declarations.sicilno1->Text() + declarations.sicilno2->Text(), u"10071007");
    EXPECT_TRUE(declarations.CBSgkGonder->Checked());
}

TEST_F(History, PeriodChangedByColleagueRefusesDeclarationAndKeepsWindowOpen) {
    // A QPointer becomes null when its window is deleted, so the last check is valid even then.
    // The period changes in the database alone, and the session isn't reloaded, just as when a
    // colleague moves it.
    const QPointer<Tistencikis> form = &Show("1007", "02052023");
    Do("UPDATE TBLSIRKET SET KACAYICI = 1");
    EXPECT_THROW(form->OnlineSgkBildirgeClick(form->OnlineSgkCikisBildirge), Exception);
    Settle();
    EXPECT_TRUE(form && form->Visible());
}

TEST_F(History, ReentryInSameMonthPaysBothEmploymentsAndClearsStoredSeveranceDays) {
    // A stored CALG takes the place of the calculated days, so it must be cleared along with IHBG
    // when 1007 returns and leaves again. January pays both employments: 15 days until the first
    // exit and 10 from the 22nd.
    Do("UPDATE TBLKIDEM SET CALG = 730, IHBG = 99 WHERE SICILNO = '1007'");
    RecordReentry("1007", "22012025");
    EXPECT_EQ(PaidDays("1007"), u"25|25000");
    RecordExit("1007", "22012025", "30012025");
    // From 2 May 2023 to 15 January 2025, and nine days after the re-entry.
    EXPECT_EQ(ServiceDaysOf("1007", EncodeDate(2025, 1, 30)), 625 + 9);
    EXPECT_EQ(One("SELECT IHBG FROM TBLKIDEM WHERE SICILNO = '1007'"), u"0");

    // An exit with a corrected date is still the same exit, so the stored days stay.
    Do("UPDATE TBLKIDEM SET CALG = 730 WHERE SICILNO = '1007'");
    RecordExit("1007", "22012025", "29012025");
    EXPECT_EQ(ServiceDaysOf("1007", EncodeDate(2025, 1, 29)), 730);
}

// The lock is noticed at F5, and the message names the card. Nothing may be written, neither to
// the history nor to the month.
TEST_F(History, LockedCardRefusesReentry) {
    LockCard(u"01"_s, u"1014"_s);
    const QStringList before = Everything();
    auto& form = Show("1014", "03022025");
    User.Box(mrOk);
    Press("F5");
    EXPECT_THAT(LastMessage(), HasSubstr("Personel 1014"));
    Press("F6");
    form.Close();
    EXPECT_EQ(Everything(), before);
}

// The re-entry of 3 February is recorded while January is open. The message points to the time
// after February is opened, so January's days and net pay must stay. Closing January then gives 26
// days, from 3 to 28 February, at 1,000.
TEST_F(History, ReentryNextMonthLeavesPayOfThisMonthUnchanged) {
    const QString days = PaidDays("1007");
    const double net = Pay(u"1007"_s).net_ucret;
    User.Box(mrOk);
    RecordReentry("1007", "03022025");
    EXPECT_THAT(LastMessage(), HasSubstr("Şubat 2025 dönemi açıldıktan sonra"));
    EXPECT_EQ(PaidDays("1007"), days);
    EXPECT_EQ(Pay(u"1007"_s).net_ucret, net);
    NextMonth();
    EXPECT_EQ(PaidDays("1007", 2), u"26|26000");
}

TEST_F(History, QuickExitAsksFirstAndSkipsLockedCards) {
    const auto run = [&](const char* date) {
        auto& form = Open<THisCikisForm>(198);
        Enter(*form.sicilno1, "1006");
        Enter(*form.sicilno2, "1011");
        form.tarih->SetText(QString::fromUtf8(date));
        form.Ayrilis_kodu->SetText(u"17"_s);
        ClickOn(*form.RaporBtn1);
    };
    LockCard(u"01"_s, u"1009"_s);
    const QStringList before = Everything();
    User.Box(mrOk);
    // One employee who began later than 5 January is enough to stop the run for the whole range.
    run("05.01.2025");
    EXPECT_THAT(LastMessage(), HasSubstr("giriş tarihinden önce: 1011"));
    User.Box(mrNo);
    // The four are 1006, 1008, 1010 and 1011: 1007 has already left, and the locked card of 1009
    // isn't counted. After the answer no, nothing may have changed, which also covers the refused
    // run before.
    run("20.01.2025");
    EXPECT_THAT(LastMessage(), testing::StartsWith("4 personel 20.01.2025 tarihinde"));
    EXPECT_EQ(Everything(), before);

    // Unlike the window that RecordExit uses, the quick exit within the month leaves the payroll
    // lines as they are.
    const QStringList lines = Tables(u"TBLSICILAY TBLPUANTAJ"_s);
    User.Box(mrYes).Box(mrOk);
    run("20.01.2025");
    EXPECT_THAT(User.Shown.back().split(u"\r\n"_s), ElementsAre(Done, LockedCardText(u"01"_s, u"1009"_s)));
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s}) {
        EXPECT_THAT(
            Rows(u"SELECT ISYERI, SICILNO FROM %1 WHERE CIKISTAR='2025-01-20' AND AYRILIS_KODU='17'"_s.arg(table)),
            testing::UnorderedElementsAre(u"01|1006", u"01|1008", u"01|1010", u"01|1011"));
    }
    EXPECT_EQ(Tables(u"TBLSICILAY TBLPUANTAJ"_s), lines);

    // Four have left by now, 1007 had left before and 1009 is still locked. Nobody remains, and a
    // message says so in place of the question.
    User.Box(mrOk);
    run("21.01.2025");
    EXPECT_THAT(LastMessage(), HasSubstr("Kimsenin çıkışı yapılmadı"));
}

TEST_F(History, QuickExitDatedBeforeMonthClearsItsPay) {
    // An exit before the month clears the lines, unlike one within it, and the question says so.
    // The tax base of 160,000 has to be saved on the card, so that a later re-entry in the same
    // year can find it there.
    Do("UPDATE TBLSICILAY SET GV_MAT = 160000 WHERE SICILNO = '1006'");
    auto& form = Open<THisCikisForm>(198);
    Enter(*form.sicilno1, "1006");
    Enter(*form.sicilno2, "1006");
    form.tarih->SetText(u"31.12.2024"_s);
    User.Box(mrYes).Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_TRUE(User.Shown.value(User.Shown.size() - 2).contains(u"bu ay için girilen bilgileri silinecek"));
    EXPECT_EQ(LastMessage(), Done.toStdString());
    EXPECT_EQ(One("SELECT SUM(DEGER), SUM(TUTAR), SUM(NETI) FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1006' AND "
                  "TIP<4"),
              u"0|0|0");
    EXPECT_EQ(One("SELECT SICGV_MAT FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1006'"), u"160000");
}

// The whole month had been entered as leave before employee 1001 left.
TEST_F(History, ExitPaysNoLeaveDaysAfterIt) {
    Do("UPDATE TBLPUANTAJ SET DEGER = 25, TUTAR = 35000 WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=4");
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=1");
    RecordExit("1001", "01092015", "06012025");
    EXPECT_EQ(PaidDays("1001"), u"6|8400");
    EXPECT_EQ(One("SELECT DEGER, TUTAR FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=4"),
              u"0|0");
}

}  // namespace
