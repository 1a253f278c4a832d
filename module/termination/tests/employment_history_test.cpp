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

class History : public LeavingDesktop {
protected:
    Tistencikis& Show(const char* employee, const char* entry) {
        auto& form = Open<Tistencikis>(192);
        Enter(*form.sicilno, employee);
        Enter(*form.giris_tar, entry);
        return form;
    }
    // He is asked whether the days shall follow, and may hear what else is to be done.
    void Leave(const char* employee, const char* entry, const char* exit,
               const std::vector<TModalResult>& answers = {mrYes}) {
        auto& form = Show(employee, entry);
        Enter(*form.cikis_tar, exit);
        Enter(*form.Ayrilis_kodu, "04");
        for (const TModalResult answer : answers) User.Box(answer);
        Press("F5");
        form.Close();
    }
    void Return(const char* employee, const char* entry) {
        auto& form = Show(employee, entry);
        Press("F5");
        form.Close();
    }
    void Stay(const char* employee, const char* entry) {
        auto& form = Show(employee, entry);
        TypeOver(*form.cikis_tar, {});
        Press("Delete");
        User.Box(mrYes);
        Press("F5");
        form.Close();
    }
    // The days and the pay of normal work, weekly rest and holidays.
    QString Paid(const char* employee, int month = 1) {
        return Rows(Sql(u"SELECT SUM(P.DEGER), ROUND(SUM(P.TUTAR),2) FROM TBLPUANTAJ P, TBLHESAPDET D WHERE "
                        "P.ISYERI='01' AND P.SICILNO=%1 AND P.AY=%2 AND P.TIP=1 AND D.ISYERI='01' AND "
                        "D.HESAPKODU='AYLIK' AND D.AY=%2 AND D.TIP=1 AND D.SIRA_NO=P.SIRA_NO AND D.SSK_GUN IN "
                        "('N','T','G')",
                        QString::fromUtf8(employee), month))
            .front();
    }
    void NextMonth() {
        Do("UPDATE TBLSIRKET SET IZINYIL = 0");
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, true);
        FollowCompanyPeriod();
    }
    void BeInDecember() {
        for (const char* table : {"TBLHESAP", "TBLHESAPDET", "TBLSICILAY", "TBLPUANTAJ"})
            Change(u"UPDATE %1 SET YIL = 2024, AY = 12"_s.arg(QLatin1StringView(table)));
        Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2024, SIMDIKIAY = 12");
        FollowCompanyPeriod();
    }
    void ListenForMail() {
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

TEST_F(History, AnExitInMidMonthPaysItsDaysUnlessTheClerkKeepsThem) {
    ListenForMail();
    const QStringList otherCompany = Everything(u"ISYERI='02'"_s);
    Leave("1001", "01092015", "15012025");
    EXPECT_EQ(One("SELECT CIKISTAR, AYRILIS_KODU FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'"),
              u"2025-01-15|04");
    EXPECT_EQ(Paid("1001"), u"15|21000");
    EXPECT_EQ(Everything(u"ISYERI='02'"_s), otherCompany);

    const QString wholeMonth = Paid("1006");
    Leave("1006", "04032019", "15012025", {mrNo, mrOk});
    EXPECT_EQ(One("SELECT CIKISTAR FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1006'"), u"2025-01-15");
    EXPECT_EQ(Paid("1006"), wholeMonth);
    EXPECT_THAT(LastMessage(), HasSubstr("çıkış tarihlerine uymuyor"));
    EXPECT_EQ(Mails(), 2);
}

TEST_F(History, WhoMayNotMakeTheDaysAnewStillRecordsTheExit) {
    Allow(192, {.view = u'E', .insert = u'E', .edit = u'E'});
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1014'");
    const QString wholeMonth = Paid("1001");
    Leave("1001", "01092015", "15012025", {mrYes, mrOk});
    EXPECT_EQ(One("SELECT CIKISTAR FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'"), u"2025-01-15");
    EXPECT_EQ(Paid("1001"), wholeMonth);
    EXPECT_THAT(LastMessage(), HasSubstr("çıkış tarihlerine uymuyor"));
    Return("1014", "22012025");
    EXPECT_EQ(Paid("1014"), u"10|10000");
}

TEST_F(History, EnterAtTheQuestionPaysOnlyTheDaysUntilTheExitButASlipOfTheYearTakesNothingAway) {
    const auto entered = [this] { return Tables(u"TBLPUANTAJ"_s, u"SICILNO='1001' AND TIP>1"_s); };
    const QStringList before = entered();
    for (const char* exit : {"15012024", "15012025"}) {
        auto& form = Show("1001", "01092015");
        Enter(*form.cikis_tar, exit);
        const DialogAnswers::Absence clerkSitsThere;
        QTimer clerk;
        QObject::connect(&clerk, &QTimer::timeout, [] {
            if (QApplication::activeModalWidget() && QApplication::focusWidget()) Press("Return");
        });
        clerk.start(50);
        Press("F5");
        form.Close();
        EXPECT_EQ(entered(), before) << exit;
    }
    EXPECT_EQ(Paid("1001"), u"15|21000");
}

TEST_F(History, TheQuestionNamesWhatElseItDeletes) {
    const std::string deletes = "bu ay için girilenleri de siler";
    Leave("1001", "01092015", "31122024");
    EXPECT_THAT(LastMessage(), HasSubstr(deletes));
    Leave("1001", "01092015", "31012025");
    EXPECT_THAT(LastMessage(), Not(HasSubstr(deletes)));
    // Fares and allowances for children come by themselves, but not with an amount that was typed.
    NextMonth();
    Leave("1006", "04032019", "31012025");
    EXPECT_THAT(LastMessage(), Not(HasSubstr(deletes)));
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=1800 WHERE SICILNO='1009' AND TIP=2 AND SIRA_NO=2 AND AY=2"_s);
    Leave("1009", "18032024", "31012025");
    EXPECT_THAT(LastMessage(), HasSubstr(deletes));
}

// 1001 has 11 days of leave.
TEST_F(History, TheLeaveThatAMonthHasClosedFollowsTheExit) {
    const auto leave = [this](QStringView employee) {
        return Rows(Sql(u"SELECT BAKIYEIZIN, (SELECT BASTAR FROM TBLSICIZIN Z WHERE Z.SICILNO=B.SICILNO AND "
                        "NEDENKODU='K') FROM IZINBAKIYE B WHERE ISYERI='01' AND SICILNO=%1",
                        employee))
            .value(0);
    };
    Leave("1001", "01092015", "31012025");
    NextMonth();
    EXPECT_EQ(leave(u"1001"), u"0|2025-01-31");
    Leave("1001", "01092015", "30012025");
    EXPECT_EQ(leave(u"1001"), u"0|2025-01-30");
    Leave("1001", "01092015", "10022025");
    EXPECT_EQ(leave(u"1001"), u"11|NULL");
    Leave("1006", "04032019", "28022025");
    NextMonth();
    EXPECT_EQ(leave(u"1001"), u"0|2025-02-10");
    EXPECT_EQ(leave(u"1006"), u"0|2025-02-28");

    Stay("1001", "01092015");
    EXPECT_EQ(leave(u"1001"), u"11|NULL");

    // Hired again, he doesn't get them twice when his old exit is corrected.
    NextMonth();
    Return("1006", "07042025");
    Leave("1006", "04032019", "03032025", {});
    EXPECT_EQ(leave(u"1006"), u"0|2025-03-03");
}

TEST_F(History, WhoIsEmployedNeedsOnlyTheDateOfHisExit) {
    auto& form = Open<Tistencikis>(192);
    Enter(*form.sicilno, "1001");
    Enter(*form.cikis_tar, "15012025");
    User.Box(mrYes);
    Press("F5");
    EXPECT_EQ(One("SELECT GIRISTAR, CIKISTAR FROM TBLGIRCIK WHERE ISYERI='01' AND SICILNO='1001'"),
              u"2015-09-01|2025-01-15");
}

TEST_F(History, WhoLeftBeforeTheMonthGetsNothingInItUntilHisExitIsCorrected) {
    NextMonth();
    const auto lines = [this] {
        return Select(
            "SELECT TIP, SIRA_NO, DEGER, ROUND(TUTAR, 2) FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' "
            "AND AY=2 ORDER BY 1, 2");
    };
    const QStringList before = lines();
    Leave("1001", "01092015", "28012025");
    EXPECT_EQ(Pay(u"1001"_s).net_ucret, 0);
    Leave("1001", "01092015", "28022025");
    EXPECT_EQ(lines(), before);
}

TEST_F(History, LeaveTakenBeforeTheExitIsNoWork) {
    const auto days = [this](const char* employee) {
        return Rows(Sql(u"SELECT SUM(DEGER), ROUND(SUM(TUTAR),2) FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO=%1 AND "
                        "TIP=1 AND SIRA_NO<=4",
                        QString::fromUtf8(employee)))
            .front();
    };
    // Six of the 24 days were leave, at 36,500 a month.
    Leave("1008", "09012017", "24012025");
    EXPECT_EQ(days("1008"), u"24|29200");
}

TEST_F(History, WhatALeaverIsOwedStaysTheSameAfterTheMonth) {
    Do("UPDATE TBLSICILAY SET UCRETI=60000, GV_MAT=300000, S_YEDEK2='H' WHERE ISYERI='01' AND SICILNO='1001'");
    Do("UPDATE TBLSICIL SET BUNYE_GIRTAR='2022-01-31' WHERE ISYERI='01' AND SICILNO='1001'");
    Leave("1001", "01092015", "31012025");
    Do("UPDATE TBLPUANTAJ SET TUTAR=CASE WHEN TIP=1 AND SIRA_NO=1 THEN 30000 ELSE 0 END WHERE ISYERI='01' AND "
       "SICILNO='1001'");
    for (const int month : {1, 2}) {
        auto& form = Open<TKidemHesaplamaForm>(68);
        Enter(*form.SicilNo, "1001");
        // 1,097 days under January's ceiling of 46,655.43.
        EXPECT_EQ(form.Kbrut->Text(), u"140.221,94") << month;
        // 56 days of 2,000. January's own 25,500 leave 4,500 in the bracket of 20 %, and 107,500 bear 27 %.
        EXPECT_EQ(form.IGv->Text(), u"29.925,00") << month;
        form.Close();
        if (month == 2) break;
        NextMonth();
        Do("UPDATE TBLGLOB SET KIDEM_TAV=53919.68 WHERE AY=2");
    }
}

TEST_F(History, AnExitInTheRestOfAMonthPaysOnlyWhatItsClosedPartLeaves) {
    // 25 days are paid, which is more than the 23 normal ones until the 28th. The second is paid by the hour.
    Do("UPDATE TBLPUANTAJ SET DEGER = CASE WHEN SIRA_NO > 1 THEN 0 WHEN SICILNO = '1002' THEN 187.5 ELSE 25 END "
       "WHERE ISYERI = '01' AND TIP = 1");
    BatchRun run({.movesPeriod = true});
    OpenWithinMonthPeriod(run, RestOfMonth::RemainingDays);
    FollowCompanyPeriod();
    const auto days = [this](const char* employee) {
        return Number(
            ("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND AYICI = 0 AND TIP = 1 AND SICILNO = " +
             std::string(employee))
                .c_str());
    };
    EXPECT_EQ(days("1001"), 5);
    Leave("1001", "01092015", "28012025");
    EXPECT_EQ(days("1001"), 3);
    EXPECT_EQ(Number("SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE ISYERI = '01' AND AYICI = 0 AND TIP IN (2, 3) AND "
                     "SICILNO = '1001'"),
              0)
        << "the allowances for his children came with the first part";
    Leave("1002", "16042018", "28012025");
    EXPECT_EQ(days("1002"), 22.5);
}

TEST_F(History, WhoComesBackInAnotherYearBeginsItsSumsAnewAndHisServiceCountsOnce) {
    ListenForMail();
    Do("UPDATE TBLSICIL SET SICGV_MAT = 250000, SICUCRETI = 30000, SICUCRET_NEVI = NULL, SICKES_KUM_AY = 1 WHERE "
       "ISYERI='01' AND SICILNO='1014'");
    Return("1014", "22012025");
    EXPECT_EQ(One("SELECT GIRISTAR, CIKISTAR FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1014'"), u"2025-01-22|NULL");
    EXPECT_EQ(One("SELECT ESKI_ISYERI, ESKI_SICILNO, ILKSICILNO, KIDEME_TABI FROM TBLGIRCIK WHERE SICILNO='1014' AND "
                  "CIKISTAR IS NULL"),
              u"01|1014|1014|E");
    EXPECT_EQ(Paid("1014"), u"10|10000");
    // KES_KUM_AY: the kind of research, which is no sum.
    EXPECT_EQ(One("SELECT GV_MAT, KES_KUM_AY, UCRET_NEVI FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1014'"),
              u"0|1|A");
    EXPECT_EQ(Mails(), 1);

    // 2 August 2021 to 30 November 2024, and ten days.
    EXPECT_EQ(ServiceOf("1014", EncodeDate(2025, 1, 31)), 1217 + 10);
}

TEST_F(History, WhoComesBackWithTheNewYearBeginsItAnewAlsoWhenDecemberIsClosedAgain) {
    BeInDecember();
    Do("UPDATE TBLSICILAY SET GV_MAT = 300000; UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1001'");
    Leave("1001", "01092015", "31122024");
    NextMonth();
    Return("1001", "01012025");
    Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2024, SIMDIKIAY = 12 WHERE ISYERI = '01'");
    FollowCompanyPeriod();
    NextMonth();
    EXPECT_EQ(One("SELECT UCRETI, GV_MAT, ASGKUMGV_MAT FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1001' AND "
                  "YIL=2025"),
              u"30000|0|0");
}

TEST_F(History, WhoComesBackInADecemberThatIsOpenedAgainHasThatYearsSums) {
    BeInDecember();
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000, SICGV_MAT = 250000, SICGV_KUM = 40000 WHERE SICILNO = '1014'");
    Do("INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, ASGKUMGVMAT) VALUES ('01', '1014', 2024, 10, 170000), ('01', "
       "'1014', 2024, 11, 187000)");
    NextMonth();
    Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2024, SIMDIKIAY = 12 WHERE ISYERI = '01'");
    FollowCompanyPeriod();
    Return("1014", "10122024");
    EXPECT_EQ(One("SELECT GV_MAT, GV_KUM, ASGKUMGV_MAT FROM TBLSICILAY WHERE SICILNO = '1014' AND AY = 12"),
              u"250000|40000|187000");
}

TEST_F(History, AnExitIsStillCorrectedInItsMonthWhenHeHasComeBackSince) {
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1007'");
    const auto correctExit = [this](int month, const char* exit) {
        Change(Sql(u"UPDATE TBLSIRKET SET SIMDIKIAY = %1", month));
        FollowCompanyPeriod();
        auto& form = Show("1007", "02052023");
        Enter(*form.cikis_tar, exit);
        Press("F5");
        form.Close();
    };
    Leave("1007", "02052023", "28022025");
    NextMonth();
    NextMonth();
    Return("1007", "10032025");
    correctExit(2, "18022025");
    EXPECT_EQ(Paid("1007", 2), u"18|18000");
    correctExit(1, "20012025");
    EXPECT_EQ(Paid("1007"), u"20|20000");
}

// She has been paid all of February; it is known only in March that she came back in it.
TEST_F(History, WhoWasAwayIsPaidHisDaysAloneOnceTheMonthIsMadeAnew) {
    NextMonth();
    NextMonth();
    Leave("1001", "01092015", "20012025");
    Return("1001", "10022025");
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1");
    FollowCompanyPeriod();
    NextMonth();
    EXPECT_EQ(Paid("1001", 2), u"19|26600");
}

TEST_F(History, WhoComesBackWithoutAWageIsNamed) {
    Do("UPDATE TBLSICIL SET SICUCRETI = 30000 WHERE SICILNO = '1014'");
    Return("1014", "22012025");
    EXPECT_FALSE(User.Shown.join(u'\n').contains(u"ücreti girilmemiş"_s));

    Do("UPDATE TBLSICIL SET SICUCRETI = NULL, SICNETI = NULL, SICDOVIZ_MAAS = NULL WHERE SICILNO = '1007'; "
       "UPDATE TBLSICILAY SET UCRET_NEVI = 'G', UCRETI = 1500 WHERE SICILNO = '1007'");
    NextMonth();
    User.Box(mrOk);
    Return("1007", "10022025");
    EXPECT_THAT(LastMessage(), HasSubstr("ücreti girilmemiş"));
    EXPECT_EQ(One("SELECT UCRET_NEVI FROM TBLSICILAY WHERE SICILNO = '1007' AND AY = 2"), u"G")
        << "a day's wage isn't taken for a month's";
}

// The gross on his card was found in the first tax bracket.
TEST_F(History, WhoComesBackIsPaidTheNetThatHeHasAgreedOn) {
    Do("UPDATE TBLSICILAY SET GV_MAT = 700000 WHERE SICILNO = '1003'");
    Leave("1003", "03022020", "31012025");
    NextMonth();
    Return("1003", "01022025");
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 35000, 0.005);
}

// Fares, the allowances for his children, and union dues.
TEST_F(History, WhoseExitIsKnownAheadGetsWhatIsDueOnceAMonth) {
    const auto fixedItems = [this] {
        return Tables(u"TBLPUANTAJ"_s, u"SICILNO IN ('1001','1009') AND AY=2 AND TIP IN (2,3)"_s);
    };
    NextMonth();
    const QStringList ofWholeMonth = fixedItems();
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1");
    FollowCompanyPeriod();
    Leave("1001", "01092015", "10022025");
    Leave("1009", "18032024", "10022025");
    NextMonth();
    EXPECT_EQ(Paid("1001", 2), u"10|14000");
    EXPECT_EQ(fixedItems(), ofWholeMonth);
}

TEST_F(History, TheNetThatIsTypedForWhoComesBackStaysOne) {
    Do("UPDATE TBLSICIL SET SICUCRETI = NULL, SICNETTENGIT = NULL, SICNETI = NULL WHERE SICILNO = '1003'");
    Leave("1003", "03022020", "15012025");
    NextMonth();
    User.Box(mrOk);
    Return("1003", "10022025");
    Do("UPDATE TBLSICILAY SET NETI = 35000 WHERE SICILNO = '1003' AND AY = 2");
    NextMonth();
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 35000, 0.005);
}

// Five years of service end on 3 February.
TEST_F(History, WhoIsBackByHisAnniversaryEarnsHisLeave) {
    const auto earned = [this] {
        return Select(
            "SELECT BASTAR, ISGUNU FROM TBLSICIZIN WHERE ISYERI='01' AND SICILNO='1003' AND NEDENKODU='H' AND "
            "BASTAR>'2025-01-31'");
    };
    Leave("1003", "03022020", "15012025");
    NextMonth();
    EXPECT_THAT(earned(), IsEmpty());
    for (const bool isBack : {true, false}) {
        const char* entry = isBack ? "03022025" : "04022025";
        Return("1003", entry);
        EXPECT_THAT(earned(), isBack ? QStringList{u"2025-02-03|14"_s} : QStringList());
        auto& form = Show("1003", entry);
        User.Box(mrYes);
        form.gircik->Delete();
        EXPECT_THAT(earned(), IsEmpty());
        form.Close();
    }
}

// Five years of service end on 3 February, before which he was to leave.
TEST_F(History, WhoStaysBeyondHisAnniversaryAfterAllEarnsHisLeaveOnce) {
    const auto earned = [this] {
        return Select(
            "SELECT BASTAR, ISGUNU FROM TBLSICIZIN WHERE ISYERI='01' AND SICILNO='1003' AND NEDENKODU='H' AND "
            "BASTAR>'2025-01-31'");
    };
    Leave("1003", "03022020", "31012025");
    NextMonth();
    Leave("1003", "03022020", "02022025");
    EXPECT_THAT(earned(), IsEmpty());
    Leave("1003", "03022020", "10022025", {mrNo, mrOk});
    EXPECT_THAT(earned(), ElementsAre(u"2025-02-03|14"_s));
    // He was ill for a week, and earned it later.
    Do("UPDATE TBLSICIZIN SET BASTAR='2025-02-10' WHERE ISYERI='01' AND SICILNO='1003' AND NEDENKODU='H' AND "
       "BASTAR='2025-02-03'");
    Stay("1003", "03022020");
    EXPECT_THAT(earned(), ElementsAre(u"2025-02-10|14"_s));
}

// Both took nine days, three of them planned for February, and a debt of 2,500 along. The first one's new card was
// wrong, and is gone.
TEST_F(History, WhoStaysAfterAWrongTransferHasHisLeaveAndDebtsAgain) {
    BecomeHeadOffice();
    Do("DELETE FROM TBLBORCTAKIP; DELETE FROM TBLBORCTAKIPPH; DELETE FROM TBLSICIZIN");
    for (const QString& employee : {u"1001"_s, u"1006"_s}) {
        Change(
            Sql(u"INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, YIL, AY, TOPBORCTUTAR, BORCTAK, BORCFAIZ) "
                "VALUES ('01', %1, 2, 2025, 3, 2500, 500, 0); INSERT INTO TBLBORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, "
                "BORCTUT, ALACAKTUT) VALUES ('01', %1, 2, 2500, 0); INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, "
                "BITTAR, ISGUNU, NEDENKODU) VALUES ('01', %1, '2025-01-01', NULL, 11, 'D'), ('01', %1, '2025-01-02', "
                "'2025-01-02', -2, 'D'), ('01', %1, '2025-02-10', '2025-02-13', -3, 'I')",
                employee));
        // A Saturday comes off with leave that is earned, and is written with that once more.
        Change(
            Sql(u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES "
                "('01', %1, '2025-02-15', '2025-02-16', -1, 'I', 'CMT')",
                employee));
        Company->SetZelvar_Program(131);
        TBordroTransferObj transfer(*MirMainForm->xqPerGenel);
        transfer.EskiIsyeri = u"01"_s;
        transfer.EskiSicil = employee;
        transfer.YeniIsyeri = u"02"_s;
        transfer.YeniSicil = u'2' + employee;
        transfer.HakEdilenIzinAktar = true;
        ASSERT_TRUE(transfer.Transfer(true));
    }
    Do("DELETE FROM TBLSICIL WHERE SICILNO='21001'");
    NextMonth();
    Leave("1001", "01092015", "30012025");
    Leave("1006", "04032019", "30012025");
    // Closing leave goes by the day of the exit.
    EXPECT_THAT(Select("SELECT SICILNO, BASTAR FROM TBLSICIZIN WHERE ISYERI='01' AND ISGUNU=-9 ORDER BY SICILNO"),
                ElementsAre(u"1001|2025-01-30"_s, u"1006|2025-01-30"_s));
    Stay("1001", "01092015");
    // Nor may both companies pay him.
    User.Box(mrOk);
    Stay("1006", "04032019");
    EXPECT_THAT(User.Shown.value(User.Shown.size() - 2).toStdString(), HasSubstr("02 işyerinde 21006 numarasıyla"));
    EXPECT_EQ(One("SELECT DAY(CIKISTAR) FROM TBLSICIL WHERE SICILNO='1006' AND ISYERI='01'"), u"30");
    EXPECT_THAT(Select("SELECT P.SICILNO, P.BORCTUT-P.ALACAKTUT, (SELECT SUM(Z.ISGUNU) FROM TBLSICIZIN Z WHERE "
                       "Z.ISYERI=P.ISYERI AND Z.SICILNO=P.SICILNO) FROM TBLBORCTAKIPPH P ORDER BY P.SICILNO"),
                ElementsAre(u"1001|2500|6"_s, u"1006|0|0"_s, u"21006|2500|5"_s));
}

// Eleven days came with him to a card that he once had there, two of them planned.
TEST_F(History, TheEntryOfAWrongTransferIsDeletedWithTheLeaveThatCameWithIt) {
    BecomeHeadOffice();
    Do("UPDATE TBLSICIL SET CIKISTAR='2024-06-30', MERNISNO=NULL WHERE ISYERI='02' AND SICILNO='1002'; UPDATE "
       "TBLGIRCIK SET CIKISTAR='2024-06-30' WHERE ISYERI='02' AND SICILNO='1002'; DELETE FROM TBLSICILAY WHERE "
       "ISYERI='02' AND SICILNO='1002'; DELETE FROM TBLSICIZIN WHERE ISYERI='02'");
    Do("INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU) VALUES ('02', '1002', "
       "'2025-01-16', '2025-01-16', 3, 'D'), ('01', '1001', '2025-01-20', '2025-01-22', -2, 'I')");
    Company->SetZelvar_Program(131);
    TBordroTransferObj transfer(*MirMainForm->xqPerGenel);
    transfer.EskiIsyeri = u"01"_s;
    transfer.EskiSicil = u"1001"_s;
    transfer.YeniIsyeri = u"02"_s;
    transfer.YeniSicil = u"1002"_s;
    transfer.CikisTarihi = EncodeDate(2025, 1, 15);
    transfer.GirisTarihi = EncodeDate(2025, 1, 16);
    transfer.HakEdilenIzinAktar = transfer.MevcutPersoneleKartAcilmasin = true;
    ASSERT_TRUE(transfer.Transfer(true));
    const auto workIn = [this](const QString& company) {
        Company->SetIsYeri(company);
        Company->ZelSessionAyarla(true);
        FollowCompanyPeriod();
    };
    workIn(u"02"_s);
    auto& form = Show("1002", "16012025");
    User.Box(mrYes);
    form.gircik->Delete();
    form.Close();
    workIn(u"01"_s);
    Stay("1001", "01092015");
    EXPECT_THAT(
        Select("SELECT ISYERI, SUM(ISGUNU) FROM TBLSICIZIN WHERE ISYERI||SICILNO IN ('011001', '021002') GROUP BY "
               "ISYERI ORDER BY ISYERI"),
        ElementsAre(u"01|9"_s, u"02|3"_s))
        << "with what a clerk has typed there";
}

// The institution wants his entry on the day before.
TEST_F(History, WhoComesBackWithTheNextMonthIsStillPaidByTheDay) {
    Do("UPDATE TBLSICIL SET SICUCRETI = NULL, SICUCRET_NEVI = NULL, SICNETI = NULL, SICDOVIZ_MAAS = NULL WHERE SICILNO "
       "= '1007'; UPDATE TBLSICILAY SET UCRET_NEVI = 'G', UCRETI = 1500 WHERE SICILNO = '1007'");
    NextMonth();
    User.Box(mrOk);
    Return("1007", "01032025");
    NextMonth();
    EXPECT_EQ(One("SELECT UCRETI, UCRET_NEVI FROM TBLSICILAY WHERE SICILNO = '1007' AND AY = 3"), u"NULL|G");
}

TEST_F(History, WhoLeftBeforeTheMinimumWageWasExemptHasItExemptWhenHeComesBack) {
    Do("INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, ISCI_MEMUR, SSK_DURUM, SSKKANUN, "
       "K5763_M24_TERKIN) VALUES ('01', '1014', 2021, 11, 0, 'AYLIK', 'I', 'N', '05510', 'E'); UPDATE TBLSICIL SET "
       "SICUCRETI = 30000 WHERE SICILNO = '1014'");
    Return("1014", "22012025");
    EXPECT_EQ(Paid("1014"), u"10|10000");
    EXPECT_EQ(Pay(u"1014"_s).gv_tut, 0);
}

TEST_F(History, WhoComesBackInTheSameYearKeepsHisTaxBaseAndHisExemption) {
    const double january = Pay(u"1007"_s).gv_mat_hes;
    Do("UPDATE TBLSICILAY SET BORDRO_SIFRE = 'x', UCUS_GOR = 'E' WHERE SICILNO = '1007'; UPDATE TBLSICIL SET "
       "SICBORDRO_SIFRE = NULL, SICUCUS_GOR = NULL WHERE SICILNO = '1007'");
    NextMonth();
    Do("UPDATE TBLSICIL SET SSK_DURUM = 'E', SICSSKBELGE = '02', UPDATETAR = '2025-02-03' WHERE SICILNO = '1007'");
    Return("1007", "10022025");
    EXPECT_EQ(One("SELECT BORDRO_SIFRE, UCUS_GOR FROM TBLSICILAY WHERE SICILNO='1007' AND AY=2"), u"x|E");
    ASSERT_GT(january, 0);
    EXPECT_NEAR(Number("SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO='1007' AND AY=2"), january, 0.005);
    EXPECT_GT(Pay(u"1007"_s).ASGUCRGV_IND, 0);
    EXPECT_EQ(One("SELECT SSK_DURUM, SSKBELGE FROM TBLSICILAY WHERE SICILNO='1007' AND AY=2"), u"E|02");
    EXPECT_EQ(Paid("1007", 2), u"19|19000");
    EXPECT_EQ(Number("SELECT TUTAR FROM TBLPUANTAJ WHERE SICILNO='1007' AND AY=2 AND TIP=2 AND SIRA_NO=2"), 1500);

    // By the ledger cards: January's 15 days from before he left, and 19 of February.
    Do("UPDATE KIDHESAP SET YEDEK1 = 'K'");
    EXPECT_EQ(ServiceOf("1007", EncodeDate(2025, 2, 28)), 15 + 19);
    EXPECT_EQ(ServiceOf("1001", EncodeDate(2025, 2, 28)), 30 + 30);

    // It was a mistake: the month goes with its lines, and the card shows the exit again.
    auto& form = Show("1007", "10022025");
    User.Box(mrYes);
    form.gircik->Delete();
    EXPECT_EQ(One("SELECT GIRISTAR, CIKISTAR FROM TBLSICIL WHERE SICILNO='1007'"), u"2023-05-02|2025-01-15");
    EXPECT_THAT(Tables(u"TBLSICILAY TBLPUANTAJ"_s, u"SICILNO='1007' AND AY=2"_s), IsEmpty());
}

// All drew a pension when they left, though their cards didn't say so. Since then one has had his telephone corrected,
// and one has given up his pension. The card of the third is as an older version left it.
TEST_F(History, WhoComesBackIsInsuredAsInHisLastMonthUnlessHisCardWasChangedSince) {
    Do("UPDATE TBLSICILAY SET SSK_DURUM = 'E', SSKBELGE = '02' WHERE SICILNO IN ('1001', '1006', '1007'); UPDATE "
       "TBLSICIL SET SSK_DURUM = 'N', SICSSKBELGE = '01', UPDATETAR = '2025-01-10' WHERE ISYERI = '01'");
    Leave("1001", "01092015", "15012025");
    Leave("1006", "04032019", "15012025");
    NextMonth();
    Do("UPDATE TBLSICIL SET TEL = '0212', UPDATETAR = '2025-02-03' WHERE SICILNO = '1001'; UPDATE TBLSICIL SET "
       "SSK_DURUM = 'N', SICSSKBELGE = '01', UPDATETAR = '2025-02-03' WHERE SICILNO = '1006'; UPDATE TBLSICIL SET "
       "SSK_DURUM = 'N', SICSSKBELGE = '01' WHERE SICILNO = '1007'");
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1 WHERE ISYERI = '01'");
    FollowCompanyPeriod();
    NextMonth();
    for (const auto& [employee, insured] : {std::pair{"1001", u"E|02"_s}, {"1006", u"N|01"_s}, {"1007", u"E|02"_s}}) {
        Return(employee, "10022025");
        EXPECT_EQ(Rows(Sql(u"SELECT SSK_DURUM, SSKBELGE FROM TBLSICILAY WHERE SICILNO=%1 AND AY=2",
                           QString::fromUtf8(employee)))
                      .front(),
                  insured)
            << employee;
    }
}

TEST_F(History, WhoComesBackStillOwesWhatHisLastPayLackedOfHisDeductions) {
    Leave("1001", "01092015", "31012025");
    Change(Sql(u"UPDATE TBLSICILAY SET TERSBAKIYE = %1 WHERE SICILNO = '1007'", Pay(u"1007"_s).net_ucret + 1350));
    NextMonth();
    for (const auto& [employee, owed] : {std::pair{"1007", 1350}, {"1001", 0}}) {
        Return(employee, "10022025");
        EXPECT_NEAR(
            Number(Sql(u"SELECT TERSBAKIYE FROM TBLSICILAY WHERE SICILNO=%1 AND AY=2", QString::fromUtf8(employee))
                       .toUtf8()),
            owed, 0.005);
    }
}

TEST_F(History, WhoComesBackStillOwesWhatWasLentToHim) {
    Do("UPDATE TBLHESAPDET SET CARPAN='T' WHERE TIP=3 AND SIRA_NO=4; UPDATE TBLSICILAY SET BORCU=5000, BORCTAK=3000, "
       "BORCFAIZ=10 WHERE SICILNO='1007'; UPDATE TBLPUANTAJ SET TUTAR=3300 WHERE SICILNO='1007' AND TIP=3 AND "
       "SIRA_NO=4");
    NextMonth();
    NextMonth();
    Return("1007", "10032025");
    EXPECT_EQ(One("SELECT BORCU, BORCTAK, BORCFAIZ FROM TBLSICILAY WHERE SICILNO='1007' AND AY=3"), u"2000|2000|10");
    EXPECT_EQ(Number("SELECT TUTAR FROM TBLPUANTAJ WHERE SICILNO='1007' AND AY=3 AND TIP=3 AND SIRA_NO=4"), 2200);
}

TEST_F(History, WhoseExitWasRecordedLateKeepsTheYearsTaxBaseToo) {
    const puantaj_record january = Pay(u"1001"_s), other = Pay(u"1006"_s);
    NextMonth();
    Leave("1001", "01092015", "20012025");
    Leave("1006", "04032019", "20012025");
    Do("DELETE FROM TBLSICILAY WHERE SICILNO='1006' AND AY=2");  // as a save of his card does
    NextMonth();
    ASSERT_GT(january.gv_mat_hes, 0);
    for (const auto& [employee, earned] : {std::pair{"1001", january}, {"1006", other}}) {
        Return(employee, "10032025");
        EXPECT_EQ(Rows(Sql(u"SELECT GV_MAT, ASGKUMGV_MAT FROM TBLSICILAY WHERE SICILNO=%1 AND AY=3",
                           QString::fromUtf8(employee))),
                  Rows(Sql(u"SELECT %1, %2", earned.gv_mat_hes, earned.ASGUCRGV_MAT)));
    }
}

TEST_F(History, RefusesWhatCannotHaveHappened) {
    const QStringList before = Everything();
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
    User.Box(mrOk);
    Show("1001", "20012025");
    EXPECT_THAT(LastMessage(), HasSubstr("Çıkış tarihi boş kayıt varken yeni giriş kaydı eklenemez"));
    EXPECT_EQ(Everything(), before);
}

TEST_F(History, AFailureInTheLinesLeavesAllAsItWasAndSendsNoMail) {
    ListenForMail();
    const QStringList before = Everything();
    auto& form = Show("1001", "01092015");
    Enter(*form.cikis_tar, "15012025");
    Break(u"DELETE FROM PUANTAJ"_s);
    User.Box(mrYes).Box(mrOk);
    Press("F5");
    EXPECT_THAT(LastMessage(), HasSubstr("silinemedi"));
    EXPECT_EQ(Everything(), before);
    EXPECT_EQ(Mails(), 0);
    Press("F6");
}

TEST_F(History, ASeededSpellCountsForSeverance) {
    Do("DELETE FROM TBLGIRCIK WHERE SICILNO = '1009'");
    Enter(*Open<Tistencikis>(192).sicilno, "1009");
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLGIRCIK WHERE SICILNO = '1009'"), 1);
    EXPECT_EQ(ServiceOf("1009", EncodeDate(2024, 3, 27)), 10);
}

TEST_F(History, AnExitLeadsToItsDeclaration) {
    auto& form = Show("1007", "02052023");
    form.GirCikIslemPopup(&form);
    EXPECT_FALSE(form.OnlineSgkCikisBildirge->Visible()) << "the company has no login at the institution";
    form.OnlineSgkBildirgeClick(form.OnlineSgkCikisBildirge);
    Settle();
    const auto& declarations = dynamic_cast<TFrmTopluCikisEBildirge&>(*Screen().ActiveForm());
    EXPECT_EQ(declarations.sicilno1->Text() + declarations.sicilno2->Text(), u"10071007");
    EXPECT_TRUE(declarations.CBSgkGonder->Checked());
}

TEST_F(History, AfterAColleaguesTransferTheExitStaysOpenAndLeadsToNoDeclaration) {
    const QPointer<Tistencikis> form = &Show("1007", "02052023");
    Do("UPDATE TBLSIRKET SET KACAYICI = 1");
    EXPECT_THROW(form->OnlineSgkBildirgeClick(form->OnlineSgkCikisBildirge), Exception);
    Settle();
    EXPECT_TRUE(form && form->Visible());
}

TEST_F(History, WhoComesBackInTheMonthIsPaidForBothSpellsAndLosesTheDaysSetForHisExit) {
    Do("UPDATE TBLKIDEM SET CALG = 730, IHBG = 99 WHERE SICILNO = '1007'");
    Return("1007", "22012025");
    EXPECT_EQ(Paid("1007"), u"25|25000");
    Leave("1007", "22012025", "30012025");
    // 2 May 2023 to 15 January 2025, and nine days.
    EXPECT_EQ(ServiceOf("1007", EncodeDate(2025, 1, 30)), 625 + 9);
    EXPECT_EQ(One("SELECT IHBG FROM TBLKIDEM WHERE SICILNO = '1007'"), u"0");

    // A corrected date is the same exit.
    Do("UPDATE TBLKIDEM SET CALG = 730 WHERE SICILNO = '1007'");
    Leave("1007", "22012025", "29012025");
    EXPECT_EQ(ServiceOf("1007", EncodeDate(2025, 1, 29)), 730);
}

TEST_F(History, ALockedCardGivesNoWayToAnEntry) {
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

TEST_F(History, WhoComesBackNextMonthIsStillPaidForThisOne) {
    const QString days = Paid("1007");
    const double net = Pay(u"1007"_s).net_ucret;
    User.Box(mrOk);
    Return("1007", "03022025");
    EXPECT_THAT(LastMessage(), HasSubstr("Şubat 2025 dönemi açıldıktan sonra"));
    EXPECT_EQ(Paid("1007"), days);
    EXPECT_EQ(Pay(u"1007"_s).net_ucret, net);
    NextMonth();
    EXPECT_EQ(Paid("1007", 2), u"26|26000");
}

TEST_F(History, AQuickExitAsksAndClosesOnlyWhatIsOpenAndUnlocked) {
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
    run("05.01.2025");
    EXPECT_THAT(LastMessage(), HasSubstr("giriş tarihinden önce: 1011"));
    User.Box(mrNo);
    run("20.01.2025");
    EXPECT_THAT(LastMessage(), testing::StartsWith("4 personel 20.01.2025 tarihinde"));
    EXPECT_EQ(Everything(), before);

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

    User.Box(mrOk);
    run("21.01.2025");
    EXPECT_THAT(LastMessage(), HasSubstr("çıkışı yapılacak personel yok"));
}

TEST_F(History, WhoLeftBeforeTheMonthHasNothingInItAfterAQuickExit) {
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

// Leave was written for the whole month before he left.
TEST_F(History, AnExitPaysNoLeaveThatLiesBehindIt) {
    Do("UPDATE TBLPUANTAJ SET DEGER = 25, TUTAR = 35000 WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=4");
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=1");
    Leave("1001", "01092015", "06012025");
    EXPECT_EQ(Paid("1001"), u"6|8400");
    EXPECT_EQ(One("SELECT DEGER, TUTAR FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=4"),
              u"0|0");
}

}  // namespace
