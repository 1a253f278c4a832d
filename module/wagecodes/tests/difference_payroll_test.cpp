/*
 * Tests the difference payroll through its window, program 110. The fixture's company is in
 * February 2023 with the same data as in January; a test changes one of the months, runs the
 * program and checks which lines it leaves for January. The user's answers are queued before the
 * click that leads to the questions. CloseJanuary stores January's totals from the data as it then
 * stands, so a test arranges January first and calls it before the run.
 */
#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "framework/controls/db_number.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/custom_prm.h"
#include "module/entry/fark_hes_form.h"
#include "module/entry/zuvu_ucret_frm.h"
#include "tests/support/payroll_desktop.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace {

// Employee 1001 earned 30,000 in January 2023; now it is February. A difference for January was calculated before.
void CreateCompanyInFebruary(SqlDriver& driver) {
    CreateTestCompany(driver, 2023, 1);
    driver.Execute(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '01'"_s);
    // These tables hold rows for each month. February becomes a copy of January, so only what a
    // test changes can cause a difference.
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"TBLGLOB"_s}) {
        // Rows that February already has would otherwise stand beside the copies.
        driver.Execute(u"DELETE FROM %1 WHERE AY = 2"_s.arg(table));
        CopyRows(driver, table, u"AY"_s, u"2"_s, u"AY = 1"_s);
    }
    // The old difference of 77 is an amount that no calculation here gives, so a test can tell
    // whether the line was replaced.
    driver.Execute(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES "
        "('01', '1001', 2023, 1, 0, 1, 1, 77)"_s);
}

class DifferencePayroll : public testing::Test, protected PayrollDesktop {
protected:
    DifferencePayroll() : PayrollDesktop(CreateCompanyInFebruary, Recorded) {}

    // From 30,000 to 36,000 a month, so a full January is owed 6,000.
    void RaiseWage() { Change(u"UPDATE TBLSICILAY SET UCRETI = 36000 WHERE AY = 2"_s); }
    // Copies 1001 as he is at the time of the call, including his payroll lines. Items added
    // before are copied too, later changes aren't.
    void Hire(const QString& number) {
        for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
            CopyRows(Driver(), table, u"SICILNO"_s, u'\'' + number + u'\'', u"SICILNO = '1001'"_s);
    }
    // Adds an allowance that is defined in both months and was paid in January.
    void AddAllowance(int number, const QString& definition, double value, double amount) {
        Change(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, %1, 'YARDIM')"_s.arg(number));
        // The copy is made from the wage's definitions in both months, so the item starts equal in
        // January and February. A test then raises it in February only.
        CopyRows(Driver(), u"TBLHESAPDET"_s, u"TIP,SIRA_NO,SSK_GUN"_s, u"2,%1,'H'"_s.arg(number), u"TIP = 1"_s);
        Change(u"UPDATE TBLHESAPDET SET %1 WHERE TIP = 2 AND SIRA_NO = %2"_s.arg(definition, QString::number(number)));
        // Every employee with a wage line gets the item, so one who shouldn't have it needs his
        // line deleted afterwards.
        CopyRows(Driver(), u"TBLPUANTAJ"_s, u"TIP,SIRA_NO,DEGER,TUTAR"_s,
                 u"2,%1,%2,%3"_s.arg(number).arg(value).arg(amount), u"TIP = 1"_s);
    }
    // Calculates January from the database and stores the totals. The run needs them to gross up a
    // net raise and refuses without them.
    void CloseJanuary(const QString& number) {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = number, .Yil = 2023, .Ay = 1});
        StoreTotals(Driver(), number, 2023, 1, Pj);
    }

    // Runs program 110, answers yes to its question and returns the last message.
    QString Calculate(const std::function<void(TFarkHesForm&)>& choose = {}) {
        InDialog<TFarkHesForm>(110, [&](TFarkHesForm& form) {
            if (choose) choose(form);
            // Yes answers the question whether the old difference may be replaced, which comes
            // because the fixture has one. OK closes the final message.
            User.Box(mrYes).Box(mrOk);
            Press("Return");
        });
        // value() gives an empty string if no message was shown, so the test fails at its
        // comparison and not here.
        return User.Shown.value(User.Shown.size() - 1);
    }
    static void ChooseAllItems(TFarkHesForm& form) { ClickOn(*form.CBTumKY); }
    // One text for each line, with the columns in the order of the query: 1001|1|1|0|77|0 is
    // employee, type, item, value, amount and net.
    QStringList Lines() {
        return Rows(u"SELECT SICILNO, TIP, SIRA_NO, DEGER, TUTAR, NETI FROM TBLFPUANTAJ ORDER BY 1, 2, 3"_s);
    }

    // The column may also be an expression such as SUM(TUTAR), for an employee with several items
    // of the type.
    double OwedAmount(const QString& number, int type, const QString& column = u"TUTAR"_s) {
        return Company.Database
            .Value(u"SELECT %1 FROM TBLFPUANTAJ WHERE SICILNO = '%2' AND TIP = %3"_s.arg(column, number,
                                                                                         QString::number(type)))
            .ToDouble();
    }

    const QString DoneMessage = u"İşlem tamamlandı."_s;
    const QStringList OldLines = {u"1001|1|1|0|77|0"_s};
};

}  // namespace

TEST_F(DifferencePayroll, PaysAPastMonthByTheNewWage) {
    RaiseWage();
    InDialog<TFarkHesForm>(110, [&](TFarkHesForm& form) {
        KeepPicture(form, "difference_payroll");
        EXPECT_EQ(form.Ay->Text() + u'.' + form.Yil->Text(), u"1.2023");
        ASSERT_TRUE(form.Ay->Focused());
        // There is no month 13, so the window keeps the focus in the month field and doesn't
        // calculate.
        Type(u"13"_s);
        ClickOn(*form.Tamam);
        EXPECT_TRUE(form.Ay->Focused());

        Type(u"1"_s);
        // Answering no must leave the old line of 77 untouched.
        User.Box(mrNo);
        ClickOn(*form.Tamam);
        EXPECT_EQ(Lines(), OldLines);
        // The second run must replace the first one's line. If it counted that line as paid, it
        // would give 0, and if it added to it, 12,000.
        for (int run = 0; run < 2; ++run) {
            User.Box(mrYes).Box(mrOk);
            ClickOn(*form.Tamam);
            EXPECT_THAT(Lines(), ElementsAre(u"1001|1|1|0|6000|0"_s));
        }
    });
    EXPECT_EQ(User.Shown.first(),
              u"1. ay için fark hesabı daha önce yapılmış. Eski fark silinip yeniden hesaplansın mı?");
    EXPECT_EQ(User.Shown.last(), DoneMessage);
}

TEST_F(DifferencePayroll, CoversChosenCodesAndOnlyEmployeesWhoWorkedInTheMonth) {
    RaiseWage();
    for (const QString& number : {u"1002"_s, u"1003"_s, u"1004"_s}) Hire(number);
    // The code contains a quote, which must reach the database correctly both from the field and
    // from the employee's row.
    for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s})
        CopyRows(Driver(), table, u"HESAPKODU"_s, u"'B''1'"_s, u"1 = 1"_s);
    Change(u"UPDATE TBLSICILAY SET HESAPKODU = 'B''1' WHERE SICILNO > '1001'"_s);
    Change(u"UPDATE TBLSICIL SET CIKISTAR = '2022-12-31' WHERE SICILNO = '1003'"_s);
    // 1004 starts in February, but already has an employee-month for January.
    Change(u"UPDATE TBLSICIL SET GIRISTAR = '2023-02-06' WHERE SICILNO = '1004'"_s);
    InDialog<TFarkHesForm>(110, [&](TFarkHesForm& form) {
        form.Bashes->SetFocus();
        Type(u"B'1"_s);
        // One answer is enough: among the employees of this code nobody has an old difference, so
        // there is no question.
        User.Box(mrOk);
        Press("Return");
    });
    // 1001 is outside the chosen codes and keeps his old line. 1003 left before January and 1004
    // came after it, so only 1002 is owed 6,000.
    EXPECT_THAT(Lines(), ElementsAre(OldLines[0], u"1002|1|1|0|6000|0"_s));

    InDialog<TFarkHesForm>(110, [&](TFarkHesForm& form) {
        // No code comes after Z, so the run finds nobody and has to say so.
        form.Bashes->SetText(u"Z"_s);
        User.Box(mrOk);
        Press("Return");
    });
    EXPECT_THAT(User.Shown.last().toStdString(),
                testing::HasSubstr("Seçiminize uyan personel yok; fark hesaplanmadı."));
}

// The wage is 1,000 dollars at a rate of 30 in January, and later 1,100 dollars at other rates.
TEST_F(DifferencePayroll, DollarWageGetsADifferenceForItsRaiseButNotForANewRate) {
    Change(
        u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000; UPDATE TBLSICILAY SET UCRETI = 31000 WHERE AY = 2"_s);
    EXPECT_EQ(Calculate(), DoneMessage);
    // 31,000 against 30,000 is only the rate going from 30 to 31; the wage is still 1,000 dollars.
    EXPECT_EQ(OwedAmount(u"1001"_s, 1), 0);
    for (const int rate : {31, 26}) {
        Change(Sql(u"UPDATE TBLSICILAY SET DOVIZ_MAAS = 1100, UCRETI = %1 WHERE AY = 2", 1100 * rate));
        EXPECT_EQ(Calculate(), DoneMessage);
        // The raise of 100 dollars counts at January's rate of 30, which gives 3,000. It makes no
        // difference that the new wage is 34,100 liras at a rate of 31, but only 28,600 at 26.
        EXPECT_EQ(OwedAmount(u"1001"_s, 1), 3000) << rate;
    }

    // The first half of January was paid at another rate.
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 15, TUTAR = 15000"_s);
    // January was now paid as 15,000 and 14,000. The raise is still owed at 30, the rate of the
    // month's wage: 3,000, and not a tenth of the 29,000 paid.
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI,TUTAR"_s, u"1,14000"_s, u"TIP = 1"_s);
    for (const auto& [dollars, owed] : {std::pair{1000, 0}, {1100, 3000}}) {
        Change(Sql(u"UPDATE TBLSICILAY SET DOVIZ_MAAS = %1 WHERE AY = 2", dollars));
        EXPECT_EQ(Calculate(), DoneMessage);
        EXPECT_EQ(OwedAmount(u"1001"_s, 1), owed);
    }
}

// The net that was agreed in January is 22,799.28, and its gross 30,000.
TEST_F(DifferencePayroll, AgreementsThatHaveEndedGiveNoNetDifference) {
    // February's row still holds a net of 25,000, but the agreement is switched off, so that
    // amount must not be used.
    Change(
        u"UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 22799.28; UPDATE TBLSICILAY SET NETTENGIT = 'H', NETI = "
        "25000, UCRETI = 31000 WHERE AY = 2"_s);
    CloseJanuary(u"1001"_s);
    EXPECT_EQ(Calculate(), DoneMessage);
    // Only the gross wages count: 31,000 less 30,000.
    EXPECT_EQ(OwedAmount(u"1001"_s, 1), 1000);
}

// The employee left in January. Since then his wage in dollars and his net allowance have been raised.
TEST_F(DifferencePayroll, LeaverGetsDifferenceOfDollarsAndNetAllowances) {
    // 1,398.78 is the gross of 1,000 net, as the worker keeps 0.71491 of a lira in the first tax
    // bracket.
    AddAllowance(1, u"CARPAN = 'B', ISCI = 1000, IYEDEK2 = 1"_s, 0, 1398.78);
    Change(
        u"UPDATE TBLPUANTAJ SET NETI = 1000 WHERE TIP = 2; UPDATE TBLHESAPDET SET ISCI = 1300 WHERE TIP = 2 AND AY = "
        "2; UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000"_s);
    // Has to come before the employee leaves, so that January's totals are those of a normal
    // month.
    CloseJanuary(u"1001"_s);
    // Without a row for February, the new wage can only come from his card, which says 1,100
    // dollars.
    Change(
        u"UPDATE TBLSICIL SET CIKISTAR = '2023-01-31', SICUCRET_NEVI = 'A', SICUCRETI = 0, SICDOVIZ_CINSI = 1, "
        "SICDOVIZ_MAAS = 1100; DELETE FROM TBLSICILAY WHERE AY = 2"_s);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    // 100 dollars more at January's rate of 30.
    EXPECT_EQ(OwedAmount(u"1001"_s, 1), 3000);
    // The net allowance rose from 1,000 to 1,300. The 300 are grossed up to about 419.63.
    EXPECT_NEAR(OwedAmount(u"1001"_s, 2), 300 / 0.71491, 0.02);

    // The dollars on the card are older, but the wage was raised in liras.
    Change(u"UPDATE TBLSICIL SET SICUCRETI = 32000, SICDOVIZ_MAAS = 900"_s);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    // 32,000 less 30,000. The 900 dollars would have given less than January's wage, and so
    // nothing.
    EXPECT_EQ(OwedAmount(u"1001"_s, 1), 2000);
}

TEST_F(DifferencePayroll, OnlyUnionDuesThatFollowTheWageAreOwedForThePast) {
    RaiseWage();
    AddAllowance(1, u"CARPAN = 'E'"_s, 0, 1000);
    for (const QString& table : {u"KYKM_AD"_s, u"TBLHESAPDET"_s, u"TBLPUANTAJ"_s})
        Change(u"UPDATE %1 SET TIP = 3 WHERE TIP = 2"_s.arg(table));
    // Union 1 takes a day's wage, union 2 a fixed 1,500.
    Change(
        u"INSERT INTO SENDIKA (SENDIKA_KOD, CARPAN, BOLEN, SABIT, MAT_TUR) VALUES ('1', 1, 0, 0, 'G'), ('2', 0, 0, "
        "1500, 'G')"_s);
    for (const auto& [code, owed] : {std::pair{u"1"_s, 200}, {u"2"_s, 0}}) {
        Change(Sql(u"UPDATE TBLSICILAY SET SENDIKA = %1", code));
        EXPECT_EQ(Calculate(), DoneMessage);
        // A day's wage rises from 1,000 to 1,200, so 200 are owed to union 1. The fixed dues are
        // above the 1,000 deducted in January, but they don't follow the wage, so nothing is owed.
        EXPECT_EQ(OwedAmount(u"1001"_s, 3), owed);
    }
}

TEST_F(DifferencePayroll, LeaverIsPaidByTheWageOnHisCardAndReportedWithoutOne) {
    Change(
        u"UPDATE TBLSICIL SET CIKISTAR = '2023-01-31', SICUCRETI = NULL, SICUCRET_NEVI = NULL; DELETE FROM TBLSICILAY "
        "WHERE AY = 2; UPDATE TBLSICILAY SET UCRET_NEVI = 'G', UCRETI = 1000"_s);
    // Without a wage on the card there is nothing to compare with. The employee is named in the
    // message and gets no amount.
    EXPECT_TRUE(Calculate().contains(u"kartında ücreti yok (sicil no: 1001)"));
    EXPECT_EQ(OwedAmount(u"1001"_s, 1), 0);

    auto& card = Open<TZuvuUcretFrm>(206);
    Type(u"1001"_s);
    Press("Tab");
    card.SICUCRETI->SetFocus();
    Type(u"1100"_s);
    Press("F5");
    card.Close();
    // Only the wage was typed. The card itself has added the kind G, which was the kind of his
    // wage in January.
    EXPECT_EQ(Rows(u"SELECT SICUCRET_NEVI, SICUCRETI FROM TBLSICIL"_s), QStringList(u"G|1100"_s));
    // Older cards hold a wage without its kind, which must make no difference.
    for (int look = 0; look < 2; ++look) {
        EXPECT_EQ(Calculate(), DoneMessage);
        // 100 more a day for 30 days. The second pass runs after the kind has been cleared and
        // must give the same.
        EXPECT_EQ(OwedAmount(u"1001"_s, 1), 3000);
        Change(u"UPDATE TBLSICIL SET SICUCRET_NEVI = NULL"_s);
    }
}

// In January, items 1 and 3 deducted 100 each, and item 2 a day's wage.
TEST_F(DifferencePayroll, OnlyDeductionsThatFollowTheWageGetADifference) {
    RaiseWage();
    AddAllowance(1, u"CARPAN = 'B', ISCI = 100"_s, 0, 100);
    AddAllowance(2, u"CARPAN = 'G', ISCI = 1"_s, 1, 1000);
    AddAllowance(3, u"CARPAN = 'M', ISCI = 5, GUNHES = 'X', GUNSCRIPT = 'RESULT = 20'"_s, 20, 100);
    for (const QString& table : {u"KYKM_AD"_s, u"TBLHESAPDET"_s, u"TBLPUANTAJ"_s})
        Change(u"UPDATE %1 SET TIP = 3 WHERE TIP = 2"_s.arg(table));
    // Items 1 and 3 would now deduct 150 each instead of 100. Item 2 keeps its definition and
    // grows only with the wage.
    Change(u"UPDATE TBLHESAPDET SET ISCI = ISCI * 1.5 WHERE TIP = 3 AND AY = 2 AND CARPAN <> 'G'"_s);
    CloseJanuary(u"1001"_s);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    // Only item 2 follows the wage: a day costs 1,200 instead of 1,000. The other two get a line
    // with 0.
    EXPECT_THAT(Lines(),
                ElementsAre(u"1001|1|1|0|6000|0"_s, u"1001|3|1|0|0|0"_s, u"1001|3|2|0|200|0"_s, u"1001|3|3|0|0|0"_s));
}

// Items 1 to 3 are fares, a family allowance and union dues of a day's wage; all have been raised. 1002 was on unpaid
// leave all January and got only the family allowance.
TEST_F(DifferencePayroll, MonthWithoutPayOwesNeitherUnionDuesNorFares) {
    RaiseWage();
    AddAllowance(1, u"CARPAN = 'B', ISCI = 1500"_s, 0, 1500);
    AddAllowance(2, u"CARPAN = 'B', ISCI = 500"_s, 0, 500);
    AddAllowance(3, u"CARPAN = 'E'"_s, 0, 1000);
    for (const QString& table : {u"KYKM_AD"_s, u"TBLHESAPDET"_s, u"TBLPUANTAJ"_s})
        Change(u"UPDATE %1 SET TIP = 3 WHERE SIRA_NO = 3"_s.arg(table));
    Change(u"INSERT INTO SENDIKA (SENDIKA_KOD, CARPAN, MAT_TUR) VALUES ('1', 1, 'G')"_s);
    // The fares rise from 1,500 to 1,800 and the family allowance from 500 to 600.
    Change(u"UPDATE TBLSICILAY SET SENDIKA = '1'; UPDATE TBLHESAPDET SET ISCI = ISCI * 1.2 WHERE TIP = 2 AND AY = 2"_s);
    // Hired only after the items exist, so that he has the same ones as 1001. The next change then
    // empties his month.
    Hire(u"1002"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE SICILNO = '1002' AND NOT (TIP = 2 AND SIRA_NO = 2)"_s);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    // 1001 is owed 6,000 of wage, 300 of fares, 100 of family allowance and 200 of dues. 1002 gets
    // just the 100 for the allowance that he was paid in January.
    EXPECT_THAT(Lines(),
                ElementsAre(u"1001|1|1|0|6000|0"_s, u"1001|2|1|0|300|0"_s, u"1001|2|2|0|100|0"_s, u"1001|3|3|0|200|0"_s,
                            u"1002|1|1|0|0|0"_s, u"1002|2|1|0|0|0"_s, u"1002|2|2|0|100|0"_s, u"1002|3|3|0|0|0"_s));
}

// All of this differs between January and February, but none of it is a raise.
TEST_F(DifferencePayroll, PaysNothingForLaterChangesThatAreNoRaise) {
    // Item 1 depends on the number of children, which changes only in February. Item 2 is due only
    // in February.
    AddAllowance(1, u"CARPAN = 'C', ISCI = 100"_s, 0, 0);
    AddAllowance(2, u"CARPAN = 'B', ISCI = 5000, YARDIMAYI = 2"_s, 0, 0);
    // 1,200 a day for 30 days is the 36,000 that January pays by the month, so the new kind of
    // wage is no raise.
    Change(u"UPDATE TBLSICILAY SET COCUK_ADEDI = 1, UCRET_NEVI = 'G', UCRETI = 1200 WHERE AY = 2"_s);
    Change(u"UPDATE TBLSICILAY SET UCRETI = 36000 WHERE AY = 1"_s);
    // The 28 days are entered for February and must not be applied to January.
    Change(u"INSERT INTO AYCALGUN VALUES ('01', 2023, 2, 28)"_s);
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"AYCALGUN"_s, u"1"_s);
    // Half of January was paid in advance, as a separate part of the month.
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 15, TUTAR = 18000 WHERE TIP = 1"_s);
    // Both parts together have paid 36,000 for 30 days. If only one were counted, 18,000 would
    // seem to be owed.
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI"_s, u"1"_s, u"TIP = 1"_s);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    EXPECT_THAT(Lines(), ElementsAre(u"1001|1|1|0|0|0"_s, u"1001|2|1|0|0|0"_s, u"1001|2|2|0|0|0"_s));
}

// 25 days of a wage of 65,000 are 54,166.67. Only 54,166.66 were paid, since the other five days had been rounded up to
// 8,666.67 and 2,166.67.
TEST_F(DifferencePayroll, IgnoresTheCentThatRoundingTookFromAnItem) {
    Change(u"UPDATE TBLSICILAY SET UCRETI = 65000"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 25, TUTAR = 54166.66"_s);
    EXPECT_EQ(Calculate(), DoneMessage);
    // The calculation comes to a cent more than was paid. The line must show 0 and not 0.01.
    EXPECT_THAT(Lines(), ElementsAre(u"1001|1|1|0|0|0"_s));
}

TEST_F(DifferencePayroll, IncludesOtherItemsOnRequestAndFormulasAlways) {
    AddAllowance(1, u"CARPAN = 'M', ISCI = 12, IYEDEK2 = 1"_s, 20, 200);
    AddAllowance(2, u"CARPAN = 'X', TUTARSCRIPT = 'RESULT = SSKNormalGun * 8.337'"_s, 0, 100.1);
    AddAllowance(3, u"CARPAN = 'M', ISCI = 10, GUNHES = 'X', GUNSCRIPT = 'RESULT = SSKNormalGun - 4'"_s, 20, 200);
    CloseJanuary(u"1001"_s);
    EXPECT_EQ(Calculate(), DoneMessage);
    // Item 2 gives 30 × 8.337 = 250.11, of which 100.10 was paid. Item 3 gives 26 days at 10,
    // which is 260, less 200. Item 1 has no formula and wasn't asked for, so it gets 0.
    EXPECT_THAT(Lines(),
                ElementsAre(u"1001|1|1|0|0|0"_s, u"1001|2|1|0|0|0"_s, u"1001|2|2|0|150.01|0"_s, u"1001|2|3|0|60|0"_s));
    const QStringList owed = Lines();
    // January's row still has the old code, which February no longer knows. The definitions must
    // then be found by the employee's present code.
    for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"TBLSICILAY"_s})
        Change(u"UPDATE %1 SET HESAPKODU = 'YENİ' WHERE AY = 2"_s.arg(table));
    EXPECT_EQ(Calculate(), DoneMessage);
    EXPECT_EQ(Lines(), owed) << "the code has another name now";
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    // Now item 1 counts as well: 20 × 12 = 240 net, less 200, leaves 40 net, or about 55.95 gross.
    EXPECT_THAT(Lines().value(1).toStdString(), testing::MatchesRegex(R"(1001\|2\|1\|0\|55\.9[456]\|40)"));
}

// Of a lira the worker keeps 0.85 × 0.85 − 0.00759 in the first tax bracket, and 0.85 × 0.73 − 0.00759 in the third.
TEST_F(DifferencePayroll, NetRaiseIsGrossedUpInEachEmployeesTaxBracket) {
    AddAllowance(1, u"CARPAN = 'B', ISCI = 300"_s, 0, 200);
    for (const QString& number : {u"1002"_s, u"1003"_s}) Hire(number);
    Change(u"UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 22799.28"_s);
    Change(u"UPDATE TBLSICILAY SET NETI = 23799.28, UCRETI = 31398.78 WHERE AY = 2"_s);
    Change(u"UPDATE TBLSICILAY SET GV_MAT = 200000 WHERE AY = 2 AND SICILNO = '1002'"_s);
    // 1003 has the same agreed net as before. Only his gross has grown with his tax bracket.
    Change(u"UPDATE TBLSICILAY SET NETI = 22799.28 WHERE AY = 2 AND SICILNO = '1003'"_s);

    // January's totals haven't been stored yet, so a net raise can't be grossed up. The run must
    // stop and keep the old line.
    EXPECT_THAT(Calculate().toStdString(),
                testing::HasSubstr("1001 sicil numaralı personelin ücret farkı hesaplanamadı: 1/2023 ayının"));
    EXPECT_EQ(Lines(), OldLines);

    for (const QString& number : {u"1001"_s, u"1002"_s, u"1003"_s}) CloseJanuary(number);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    // The agreed net rises by 1,000, and 1,000 / 0.71491 is 1,398.78.
    EXPECT_NEAR(OwedAmount(u"1001"_s, 1), 1398.78, 0.015);
    // In the third bracket the same raise costs more: 1,000 / 0.61291 is 1,631.56.
    EXPECT_NEAR(OwedAmount(u"1002"_s, 1), 1631.56, 0.015);
    EXPECT_EQ(OwedAmount(u"1003"_s, 1), 0);
    // The allowance isn't a net item, so its raise from 200 to 300 is owed as it is.
    EXPECT_EQ(OwedAmount(u"1002"_s, 2), 100) << "it doesn't follow from the wage";

    // The same raise is agreed in a currency whose rate has fallen by more.
    Change(
        u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = NETI; UPDATE TBLSICILAY SET NETI = 20000 WHERE AY = 2"_s);
    EXPECT_EQ(Calculate(), DoneMessage);
    // The foreign amounts equal the old nets, so January's rate is 1 and the raise is 1,000 again.
    // February's lower 20,000 liras must not hide it.
    EXPECT_NEAR(OwedAmount(u"1001"_s, 1), 1398.78, 0.015);
}

// 1001 keeps his agreed net, but his gross has fallen. The net of 1002 changes from 22,500 a month to 800 a day.
// Overtime paid 1.5 times the hourly wage of 100, and now pays double.
TEST_F(DifferencePayroll, NetDifferenceIsGrossedUpWithoutAWageRaiseToo) {
    // 30 hours at 1.5 × 100 are 4,500 net, which is 6,294.50 gross.
    AddAllowance(1, u"CARPAN = 'S', ISCI = 1.5"_s, 30, 6294.50);
    Hire(u"1002"_s);
    // The copy of 1001 brought the overtime along. Without it, 1002 shows the change of the wage
    // alone.
    Change(u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1002' AND TIP = 2"_s);
    Change(u"UPDATE TBLHESAPDET SET ISCI = 2 WHERE TIP = 2 AND AY = 2"_s);
    Change(u"UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 22500"_s);
    Change(u"UPDATE TBLSICILAY SET UCRETI = 29000 WHERE AY = 2"_s);
    Change(u"UPDATE TBLSICILAY SET UCRET_NEVI = 'G', NETI = 800, UCRETI = 1050 WHERE AY = 2 AND SICILNO = '1002'"_s);
    for (const QString& number : {u"1001"_s, u"1002"_s}) CloseJanuary(number);
    EXPECT_EQ(Calculate(), DoneMessage);
    // The lower gross must neither give a negative difference nor reduce what is owed for the
    // overtime.
    EXPECT_EQ(OwedAmount(u"1001"_s, 1), 0);
    // 30 hours at 200 instead of 150 are 1,500 net more.
    EXPECT_NEAR(OwedAmount(u"1001"_s, 2), 1500 / 0.71491, 0.02);
    // 800 a day for 30 days is 24,000, which is 1,500 more than the 22,500 agreed before.
    EXPECT_NEAR(OwedAmount(u"1002"_s, 1), 1500 / 0.71491, 0.02);
}

TEST_F(DifferencePayroll, RaisedNetItemIsGrossedUpByTheTaxesItIsLiableTo) {
    // 1002 has reached the third tax bracket and has a second net item.
    Hire(u"1002"_s);
    for (const int item : {1, 2}) AddAllowance(item, u"CARPAN = 'B', ISCI = 1000, IYEDEK2 = 1"_s, 0, 1398.78);
    Change(u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1001' AND TIP = 2 AND SIRA_NO = 2"_s);
    Change(u"UPDATE TBLPUANTAJ SET NETI = 1000 WHERE TIP = 2"_s);
    // Item 1 rises to 1,300 and item 2 to 1,100, so the net raises are 300 and 100.
    Change(u"UPDATE TBLHESAPDET SET ISCI = 1500 - 200 * SIRA_NO WHERE TIP = 2 AND AY = 2"_s);
    Change(u"UPDATE TBLSICILAY SET GV_MAT = 200000 WHERE AY = 2 AND SICILNO = '1002'"_s);
    for (const QString& number : {u"1001"_s, u"1002"_s}) CloseJanuary(number);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    EXPECT_EQ(OwedAmount(u"1001"_s, 2, u"NETI"_s), 300);
    EXPECT_NEAR(OwedAmount(u"1001"_s, 2), 300 / 0.71491, 0.02);
    EXPECT_NEAR(OwedAmount(u"1002"_s, 2), 300 / 0.61291, 0.02);
    // Both items of 1002 are grossed up in his bracket: 400 net are about 652.62.
    EXPECT_NEAR(OwedAmount(u"1002"_s, 2, u"SUM(TUTAR)"_s), (300 + 100) / 0.61291, 0.03);

    Change(u"UPDATE TBLHESAPDET SET SSK = 'H', NAKDI = 'H' WHERE TIP = 2"_s);
    EXPECT_EQ(Calculate(ChooseAllItems), DoneMessage);
    // The items are now free of one of the two deductions of 15 percent, so the worker keeps
    // 0.84241 of a lira and the 300 net cost only about 356.12.
    EXPECT_NEAR(OwedAmount(u"1001"_s, 2), 300 / (0.85 - 0.00759), 0.02);
}

TEST_F(DifferencePayroll, NetAllowanceFromFormulaIsGrossedUpWhenTheSettingIsOn) {
    AddAllowance(1, u"CARPAN = 'X', IYEDEK2 = 1, TUTARSCRIPT = 'RESULT = 1000'"_s, 0, 700);
    Change(u"UPDATE TBLPUANTAJ SET NETI = 500 WHERE TIP = 2"_s);
    CloseJanuary(u"1001"_s);
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"FARK_NET_YARDIM_BRUTLESTIR"_s, {});
    EXPECT_EQ(Calculate(), DoneMessage);
    // The formula gives 1,000 net, of which 500 were paid. Its gross is 1,398.78, of which 700
    // were paid, so 698.78 is left, give or take a cent of rounding.
    EXPECT_THAT(Lines().value(1).toStdString(), testing::MatchesRegex(R"(1001\|2\|1\|0\|698\.7[789]\|500)"));
}

TEST_F(DifferencePayroll, FailedRunKeepsTheOldLines) {
    RaiseWage();
    // The formula has two lines, separated by the br tag, and fails in the second. The message
    // must name employee, item and that line.
    AddAllowance(1, u"CARPAN = 'X', TUTARSCRIPT = 'a = 0<br>RESULT = 1 / a'"_s, 0, 0);
    EXPECT_TRUE(Calculate().startsWith(
        u"İşlem yapılamadı; hiçbir kayıt değişmedi. Nedeni:\r\nSicil 1001, YARDIM (2/1), satır 2: "_s));
    // Nothing of the failed run may remain, and the old line, which a successful run replaces,
    // must still be there.
    EXPECT_EQ(Lines(), OldLines);
    // Now a database statement of the run fails, as on a full disk. The result must be the same as
    // for a failed formula.
    Break(u"SET DEGER=0"_s);
    EXPECT_TRUE(Calculate().contains(u"Disk dolu"_s));
    EXPECT_EQ(Lines(), OldLines);
}

TEST_F(DifferencePayroll, WithoutTheRightForThePastMonthNothingChanges) {
    RaiseWage();
    const TUserRightRecord all = {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'};
    // The right begins on 1 February, so the clerk may use the program, but not change January.
    Allow(110, all, EncodeDate(2023, 2, 1));
    InDialog<TFarkHesForm>(110, [&](TFarkHesForm& form) {
        User.Box(mrOk);
        ClickOn(*form.Tamam);
    });
    EXPECT_EQ(Lines(), OldLines);
    // Only the refusal is shown. The question about the old difference must not come first.
    ASSERT_THAT(User.Shown, SizeIs(1));
    EXPECT_TRUE(User.Shown[0].contains(u"01.01.2023"_s)) << User.Shown[0].toStdString();

    // With the date moved back to 1 January, the same run is allowed and pays the raise.
    Company->SetZelUser_tKilit_Bas(EncodeDate(2023, 1, 1));
    EXPECT_EQ(Calculate(), DoneMessage);
    EXPECT_THAT(Lines(), ElementsAre(u"1001|1|1|0|6000|0"_s));
}
