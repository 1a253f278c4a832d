// What happens when the clerk is done with an employee: day items and debts are calculated, and the days are checked.

#include <gmock/gmock.h>

#include "framework/controls/lookup_window.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/custom_prm.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/entry/day_check.h"
#include "module/entry/day_items.h"
#include "module/entry/frm_donemsel_katki_atama.h"
#include "module/entry/puan_bil_form.h"
#include "module/entry/puantaj_giris.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/records/frm_sicil_kisit.h"
#include "module/records/izin_giris.h"
#include "module/shell/table_editor_parts.h"
#include "tests/support/field_entry.h"
#include "tests/support/large_company.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Runs the payroll window and the calculation behind it against a test company. The helpers write
// settings and debts, open the window on an employee, and read stored payroll lines back with SQL,
// so that tests can compare what was saved.
class EmployeeFinishing : public testing::Test, protected PayrollDesktop {
protected:
    void SwitchOn(const QString& setting) { Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, setting, {}); }
    TPuanBilForm& OpenPayrollOf(const QString& employee) {
        auto& form = Open<TPuanBilForm>(24);
        Enter(*form.SicNo, employee);
        return form;
    }
    QStringList Lines(const QString& columns, const QString& employee, const QString& condition) {
        return Rows(Sql(u"SELECT %1 FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO=%2 AND %3 ORDER BY SIRA_NO",
                        Raw(columns), employee, Raw(condition)));
    }

    // A debt to be stored. With kind T the instalment is an amount, with O a percentage of the net
    // pay: 10 of 22,104.67 gives 2,210.47. Interest is a percentage on the balance, so 300 at 10
    // makes 330. A balance below the instalment limits the deduction, and nothing is deducted
    // before firstMonth.
    struct Debt {
        int item;
        char kind;
        double instalment, interest, balance;
        int priority = 0;
        int firstMonth = 1;
    };
    // Replaces the debts of the whole test database, not only this employee's, and sets the stored
    // deductions to 0. A case therefore starts without amounts from the one before, but a
    // deduction typed by a test has to be written after this call.
    void SetDebts(const QString& employee, const std::vector<Debt>& debts) {
        Change(u"DELETE FROM TBLBORCTAKIP; DELETE FROM TBLBORCTAKIPPH; UPDATE TBLPUANTAJ SET TUTAR=0 WHERE TIP=3"_s);
        for (const Debt& d : debts)
            Change(
                Sql(u"INSERT INTO TBLBORCTAKIP (ISYERI,SICILNO,SIRA_NO,YIL,AY,ODEMEORTUT,BORCTAK,BORCFAIZ,ONCELIK,"
                    "TOPBORCTUTAR) VALUES ('01',%1,%2,2025,%8,%3,%4,%5,%6,%7); INSERT INTO TBLBORCTAKIPPH VALUES "
                    "('01',%1,%2,%7,0)",
                    employee, d.item, d.kind, d.instalment, d.interest, d.priority, d.balance, d.firstMonth));
    }
};

}  // namespace

// Employee 1009 earns only the minimum wage, which is 22,104.67 net.
TEST_F(EmployeeFinishing, DebtsAreDeductedUpToThePayAndTheSameOnSecondRun) {
    Change(u"UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0 WHERE TIP=2"_s);
    // Debts with priority 0 come first, then 1, 2 and 3. In the third case 20,000 leaves 2,104.67
    // of the pay for deduction 1 and nothing for deduction 2. In the fourth, 10,000 and 2,000
    // leave 10,104.67. A leaver owes the whole balance instead of an instalment: 3,000 with 10
    // percent interest is 3,300. In the last case 12,750 less 2,000 leaves 10,750.
    const struct {
        QString employee;
        std::vector<Debt> debts;
        QString deducted;  // amounts of deductions 1, 2 and 6
    } cases[] = {
        {u"1009"_s, {{1, 'T', 500, 0, 300}, {2, 'T', 500, 10, 300}, {6, 'T', 500, 0, 900, 0, 2}}, u"300 330 0"_s},
        {u"1009"_s, {{1, 'O', 10, 0, 9000}, {2, 'O', 10, 0, 1000}}, u"2210.47 1000 0"_s},
        {u"1009"_s,
         {{6, 'T', 20000, 0, 90000, 1}, {1, 'T', 5000, 0, 90000, 2}, {2, 'T', 400, 0, 90000, 3}},
         u"2104.67 0 20000"_s},
        // The debt without priority is subtracted from the pay once, however many follow.
        {u"1009"_s,
         {{1, 'T', 10000, 0, 90000}, {2, 'T', 2000, 0, 90000, 1}, {6, 'T', 15000, 0, 90000, 2}},
         u"10000 2000 10104.67"_s},
        {u"1007"_s, {{1, 'T', 100, 10, 3000}, {2, 'T', 100, 0, 2000, 1}}, u"3300 2000 0"_s},  // 1007 leaves this month
        // Half a month at 30,000 pays 1007 only 12,750 net, so he still owes the rest.
        {u"1007"_s, {{1, 'T', 100, 10, 30000, 1}, {2, 'T', 100, 0, 2000}}, u"10750 2000 0"_s},
    };
    for (const auto& c : cases) {
        SetDebts(c.employee, c.debts);
        TPuantajGiris entry;
        entry.SicilNo = c.employee;
        // The second run finds the amounts of the first already stored. If it took them off the
        // pay before deducting again, the results would shrink.
        for (int run = 0; run < 2; ++run) {
            entry.KesintiHesapla(MirMainForm->GetGlobalQueries());
            EXPECT_EQ(Lines(u"TUTAR"_s, c.employee, u"TIP=3 AND SIRA_NO IN (1,2,6)"_s).join(u' '), c.deducted) << run;
        }
    }
    // 1007 has come back in February, and January is opened again: he still counts as leaving in January.
    SetDebts(u"1007"_s, {{1, 'T', 100, 10, 3000}});
    // TBLSICIL knows only the new employment, which has no end, while TBLGIRCIK keeps both. The
    // full 3,300 is due only if the leaving date comes from the employment that belongs to
    // January.
    Change(
        u"DELETE FROM TBLGIRCIK WHERE SICILNO='1007'; INSERT INTO TBLGIRCIK (ISYERI,SICILNO,GIRISTAR,CIKISTAR) VALUES "
        "('01','1007','2023-05-02','2025-01-15'), ('01','1007','2025-02-10',NULL); UPDATE TBLSICIL SET "
        "GIRISTAR='2025-02-10', CIKISTAR=NULL WHERE SICILNO='1007'"_s);
    TPuantajGiris again;
    again.SicilNo = u"1007"_s;
    again.KesintiHesapla(MirMainForm->GetGlobalQueries());
    EXPECT_THAT(Lines(u"TUTAR"_s, u"1007"_s, u"TIP=3 AND SIRA_NO=1"_s), ElementsAre(u"3300"_s));

    SetDebts(u"1009"_s, {{1, 'T', 100, 0, 900}, {2, 'T', 200, 0, 900}});
    TPuantajGiris one;
    one.SicilNo = u"1009"_s;
    // With SiraNo and the last argument set, only deduction 2 is calculated. Deduction 1 stays at
    // the 0 that SetDebts wrote, although it has an instalment of 100.
    one.SiraNo = 2;
    one.KesintiHesapla(MirMainForm->GetGlobalQueries(), {}, {}, true);
    EXPECT_THAT(Lines(u"TUTAR"_s, u"1009"_s, u"TIP=3 AND SIRA_NO<3"_s), ElementsAre(u"0"_s, u"200"_s));
}

// Until 2021 the pay included a minimum living allowance.
TEST_F(EmployeeFinishing, LeaversDebtsReduceHisNetPayExactlyToZero) {
    for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
        Change(Sql(u"UPDATE %1 SET YIL = 2021", Raw(table)));
    Change(
        u"UPDATE TBLSIRKET SET SIMDIKIYIL = 2021; UPDATE TBLSICILAY SET GECINDORAN = 50; UPDATE TBLGLOB SET C_YEDEK3 = "
        "'E'; UPDATE TBLSICIL SET GIRISTAR = '2020-01-01', CIKISTAR = '2021-01-15' WHERE SICILNO = '1007'"_s);
    // The debt is far above half a month's pay, so the pay limits the deduction and the net must
    // end at exactly 0, with the living allowance counted in.
    SetDebts(u"1007"_s, {{1, 'T', 100, 0, 90000}});
    // SetDebts dates debts in 2025, which would be in the future for the month opened here.
    Change(u"UPDATE TBLBORCTAKIP SET YIL = 2021"_s);
    const TBordroGlobalQueries january(CompanyMonth::Current(u"01"_s));
    TPuantajGiris entry;
    entry.SicilNo = u"1007"_s;
    entry.KesintiHesapla(january);
    puantaj_record pay;
    CalculateBrut2Net(pay, january.Parameters(), {.SicilNo = u"1007"_s});
    // A zero net alone could also mean that nothing had been calculated; the positive vi_mat rules
    // that out.
    EXPECT_GT(pay.vi_mat, 0);
    EXPECT_EQ(pay.net_ucret, 0);
}

// The first debt is a placeholder (SIRA_AMACLI), the second gets what the first leaves of 22,104.67.
TEST_F(EmployeeFinishing, PlaceholderDebtIsSubtractedFromPayOnlyOnce) {
    Change(u"UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0 WHERE TIP=2"_s);
    TPuantajGiris entry;
    entry.SicilNo = u"1009"_s;
    // The placeholder's amount is typed on its payroll line. In the second case it also has an instalment of its own.
    for (const Debt& first : {Debt{1, 'T', 0, 0, 0, 1}, Debt{1, 'T', 5000, 0, 90000, 1}}) {
        // Both cases must leave 22,104.67 less 5,000, which is 17,104.67, for the second debt.
        // Counting the typed amount and the instalment separately would leave 12,104.67. The
        // amount is typed after SetDebts, which would set it to 0.
        SetDebts(u"1009"_s, {first, {2, 'T', 20000, 0, 90000, 2}});
        Change(
            u"UPDATE TBLBORCTAKIP SET SIRA_AMACLI='E' WHERE SIRA_NO=1; UPDATE TBLPUANTAJ SET TUTAR=5000 WHERE TIP=3 "
            "AND SIRA_NO=1"_s);
        entry.KesintiHesapla(MirMainForm->GetGlobalQueries());
        EXPECT_THAT(Lines(u"TUTAR"_s, u"1009"_s, u"TIP=3 AND SIRA_NO<3"_s), ElementsAre(u"5000"_s, u"17104.67"_s));
    }
}

TEST_F(EmployeeFinishing, PagingToNextEmployeeCalculatesDayItemsAndInstalments) {
    SwitchOn(u"GUNEBAGLIHES"_s);
    SwitchOn(u"FAZLAGUNUYARMA"_s);
    // The day formula yields 42 for item 5 whatever days were worked, a number that is easily
    // found again, even in the wrong company.
    Change(u"UPDATE TBLHESAPDET SET GUNHES='X', GUNSCRIPT='RESULT = 6 * 7', IYEDEK2=1 WHERE TIP=2 AND SIRA_NO=5"_s);
    // The formula looks for its own line among the details and takes the days found there: 25
    // times 65.125 is 1,628.125, stored as 1,628.13.
    Change(
        u"UPDATE TBLHESAPDET SET GUNHES='N', CARPAN='X', TUTARSCRIPT='For i = 0 To DetaySayisi - 1<br>If "
        "Detay(i).Tip = 2 And Detay(i).SiraNo = 2 Then RESULT = Detay(i).Deger * 65.125<br>Next' WHERE TIP=2 AND "
        "SIRA_NO=2"_s);
    SetDebts(u"1001"_s, {{2, 'T', 750, 0, 9000}});
    auto& form = OpenPayrollOf(u"1001"_s);
    Enter(*form.deger, u"20"_s);
    // Paging calculates the employee who is being left, so the lines are checked for 1001 while
    // 1002 is already shown. At 150 a day, 20 days of meals make 3,000.
    Press("PgDown");
    EXPECT_EQ(form.SicNo->Text(), u"1002");
    EXPECT_THAT(Lines(u"DEGER,TUTAR"_s, u"1001"_s, u"TIP=2 AND SIRA_NO=1"_s), ElementsAre(u"20|3000"_s));
    EXPECT_THAT(Lines(u"DEGER,TUTAR,NETI"_s, u"1001"_s, u"TIP=2 AND SIRA_NO=5"_s), ElementsAre(u"42|42|42"_s));
    EXPECT_THAT(Lines(u"DEGER,TUTAR"_s, u"1001"_s, u"TIP=2 AND SIRA_NO=2"_s), ElementsAre(u"25|1628.13"_s));
    EXPECT_THAT(Lines(u"TUTAR"_s, u"1001"_s, u"TIP=3 AND SIRA_NO=2"_s), ElementsAre(u"750"_s));
    EXPECT_THAT(Rows(u"SELECT SICILNO FROM TBLPUANTAJ WHERE ISYERI='02' AND DEGER=42"_s), IsEmpty());

    // Typing another employee's number, unlike paging, leaves the lines of the shown employee as they are.
    Change(u"UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0 WHERE SICILNO='1002' AND TIP=2"_s);
    SetDebts(u"1002"_s, {{2, 'T', 750, 0, 9000}});
    Enter(*form.SicNo, u"1003"_s);
    EXPECT_EQ(form.SicNo->Text(), u"1003");
    EXPECT_THAT(Lines(u"DEGER,TUTAR"_s, u"1002"_s, u"TIP=2 AND SIRA_NO=1"_s), ElementsAre(u"0|0"_s));
    EXPECT_THAT(Lines(u"TUTAR"_s, u"1002"_s, u"TIP=3 AND SIRA_NO=2"_s), ElementsAre(u"0"_s));

    // Closing the window calculates the shown employee's day items, too, even if he has left and come back since the
    // month that is open again.
    Change(
        u"UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0 WHERE SICILNO='1002' AND TIP=2; UPDATE TBLGIRCIK SET "
        "CIKISTAR='2025-01-31' WHERE ISYERI='01' AND SICILNO='1002'; INSERT INTO TBLGIRCIK (ISYERI,SICILNO,GIRISTAR) "
        "VALUES ('01','1002','2025-03-03'); UPDATE TBLSICIL SET GIRISTAR='2025-03-03' WHERE SICILNO='1002'"_s);
    Enter(*form.SicNo, u"1002"_s);
    form.Close();
    EXPECT_THAT(Lines(u"DEGER,TUTAR"_s, u"1002"_s, u"TIP=2 AND SIRA_NO=1"_s), ElementsAre(u"25|3750"_s));
}

TEST_F(EmployeeFinishing, PagingPaysNothingToEmployeeWhoStartsNextMonth) {
    SwitchOn(u"GUNEBAGLIHES"_s);
    // The formula gives 42 even for an employee without days, so the 0 has to come from his
    // starting date in February. The older employment is deleted because it could still cover
    // January.
    Change(
        u"UPDATE TBLHESAPDET SET GUNHES='X', GUNSCRIPT='RESULT = 42' WHERE TIP=2 AND SIRA_NO=5; UPDATE TBLSICIL SET "
        "GIRISTAR='2025-02-03' WHERE ISYERI='01' AND SICILNO='1001'; DELETE FROM TBLGIRCIK WHERE SICILNO='1001'; "
        "UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0 WHERE SICILNO='1001'"_s);
    auto& form = OpenPayrollOf(u"1001"_s);
    Press("PgDown");
    EXPECT_EQ(form.SicNo->Text(), u"1002");
    EXPECT_THAT(Rows(u"SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE SICILNO='1001' AND TIP=2"_s), ElementsAre(u"0"_s));
}

TEST_F(EmployeeFinishing, BonusOfOneMonthlyWageIsRightForHourlyPaidEmployee) {
    Change(u"UPDATE TBLHESAPDET SET GUNHES='S', CARPAN='U', ISCI=1 WHERE TIP=2 AND SIRA_NO=5"_s);
    // The unit depends on how the employee is paid: here the bonus counts 225 hours, and 37,125 is
    // 225 times 165. The meals beside it still count 25 days at 150.
    OpenPayrollOf(u"1002"_s).mn_Hesapla->Click();
    EXPECT_THAT(Lines(u"DEGER,TUTAR"_s, u"1002"_s, u"TIP=2 AND SIRA_NO=5"_s), ElementsAre(u"225|37125"_s));
    EXPECT_THAT(Lines(u"DEGER,TUTAR"_s, u"1002"_s, u"TIP=2 AND SIRA_NO=1"_s), ElementsAre(u"25|3750"_s)) << "meals";
}

// Meals are agreed as a net amount, and the clerk has grossed them up.
TEST_F(EmployeeFinishing, NetAllowanceGetsNewGrossOnlyWhenItsDaysChange) {
    SwitchOn(u"GUNEBAGLIHES"_s);
    Change(u"UPDATE TBLHESAPDET SET IYEDEK2=1 WHERE TIP=2 AND SIRA_NO=1"_s);
    auto& form = OpenPayrollOf(u"1001"_s);
    const QString meals = u"TIP=2 AND SIRA_NO=1"_s;
    Press("PgDown");
    // The net after the first calculation is kept for comparison. The gross of 5,000 then written
    // stands for the clerk's own figure, and going back and forth recalculates with unchanged
    // days.
    const QString net = Lines(u"NETI"_s, u"1001"_s, meals).value(0);
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=5000 WHERE SICILNO='1001' AND "_s + meals);
    Press("PgUp");
    Press("PgDown");
    EXPECT_THAT(Lines(u"TUTAR,NETI"_s, u"1001"_s, meals), ElementsAre(u"5000|"_s + net));

    Press("PgUp");
    Enter(*form.deger, u"20"_s);
    User.Box(mrNo);  // the clerk doesn't want to enter the missing days
    Press("PgDown");
    EXPECT_THAT(Lines(u"DEGER,NETI"_s, u"1001"_s, meals), ElementsAre(u"20|3000"_s));
    // Compares the whole pay with and without the meals instead of expecting a certain gross. The
    // difference has to be the agreed net, 20 times 150, to within half a hundredth.
    const auto paid = [] {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = u"1001"_s});
        return Pj.istihkak;
    };
    const double withMeals = paid();
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=0, NETI=0 WHERE SICILNO='1001' AND "_s + meals);
    EXPECT_NEAR(withMeals - paid(), 3000, 0.005);
}

// 1009 has an agreed net wage of 35,000 here, and the bonus is a month's wage.
TEST_F(EmployeeFinishing, ChangedDaysDropTheNetOfTheOldDays) {
    Change(u"UPDATE TBLHESAPDET SET GUNHES='S', CARPAN='U', ISCI=1 WHERE TIP=2 AND SIRA_NO=5"_s);
    Change(u"UPDATE TBLSICILAY SET NETTENGIT='E', NETI=35000 WHERE ISYERI='01' AND SICILNO='1009'"_s);
    // The stored nets belong to 10 and 20 days. The calculation finds 25 days of meals and must
    // not keep 1,500 beside the new 3,750.
    Change(u"UPDATE TBLPUANTAJ SET DEGER=10, TUTAR=2100, NETI=1500 WHERE TIP=2 AND SIRA_NO=1"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER=20, TUTAR=49000, NETI=35000 WHERE TIP=2 AND SIRA_NO=5"_s);
    for (const QString& employee : {u"1001"_s, u"1009"_s}) {
        OpenPayrollOf(employee).mn_Hesapla->Click();
        EXPECT_THAT(Lines(u"DEGER,TUTAR,NETI"_s, employee, u"TIP=2 AND SIRA_NO=1"_s), ElementsAre(u"25|3750|0"_s));
    }
    // 1001 has no agreed net wage, so the old net of his bonus goes. For 1009 the bonus is one
    // month of his agreed net, which is 35,000 whatever the days.
    EXPECT_THAT(Lines(u"NETI"_s, u"1001"_s, u"TIP=2 AND SIRA_NO=5"_s), ElementsAre(u"0"_s));
    EXPECT_THAT(Lines(u"NETI"_s, u"1009"_s, u"TIP=2 AND SIRA_NO=5"_s), ElementsAre(u"35000"_s));
}

// Calculates the day items in both ways that the clerk has: by the menu command and by paging to the next employee.
TEST_F(EmployeeFinishing, RecalculatingDayItemsKeepsGrossedUpPay) {
    SwitchOn(u"GUNEBAGLIHES"_s);
    SwitchOn(u"FAZLAGUNUYARMA"_s);
    Change(u"UPDATE TBLHESAPDET SET GUNHES='F', CARPAN='S', ISCI=1.5 WHERE TIP=1 AND SIRA_NO=5"_s);
    Change(u"UPDATE TBLSICILAY SET NETTENGIT='E', NETI=35000 WHERE ISYERI='01' AND SICILNO='1009'"_s);
    const auto paid = [](const QString& employee) {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = employee});
        return Pj.istihkak;
    };
    for (const QString& employee : {u"1001"_s, u"1009"_s}) {
        auto& form = OpenPayrollOf(employee);
        // Brings the days up to date before the net is entered. Otherwise the later calculation
        // would find changed days and drop the net, as in the test above.
        form.mn_Hesapla->Click();
        Change(u"UPDATE TBLPUANTAJ SET NETI=4000 WHERE TIP=2 AND SIRA_NO=1 AND SICILNO="_s + employee);
        User.Box(mrOk);
        form.TmKazanYardmBrtletirme1->Click();
        const double before = paid(employee);
        form.mn_Hesapla->Click();
        EXPECT_EQ(paid(employee), before) << employee.toStdString();
        Press("PgDown");
        EXPECT_EQ(paid(employee), before) << employee.toStdString();
    }
}

TEST_F(EmployeeFinishing, FaultyFormulaLeavesOtherDayItemsUnchanged) {
    Change(u"UPDATE TBLHESAPDET SET IYEDEK2=1 WHERE TIP=2 AND SIRA_NO=1"_s);
    // The formula names an object that doesn't exist. Item 1 has the lower number, so if lines
    // were written one by one, its single day could already have been replaced when the error
    // comes.
    Change(
        u"UPDATE TBLHESAPDET SET GUNHES='N', CARPAN='X', TUTARSCRIPT='RESULT = Yok.Olan' WHERE TIP=2 AND SIRA_NO=5"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER=1, NETI=150, TUTAR=210 WHERE SICILNO='1001' AND TIP=2 AND SIRA_NO=1"_s);
    auto& form = OpenPayrollOf(u"1001"_s);
    EXPECT_THROW(form.mn_Hesapla->Click(), Exception);
    EXPECT_THAT(Lines(u"DEGER,NETI,TUTAR"_s, u"1001"_s, u"TIP=2 AND SIRA_NO=1"_s), ElementsAre(u"1|150|210"_s));

    // The clerk can still close the window.
    SwitchOn(u"GUNEBAGLIHES"_s);
    SwitchOn(u"FAZLAGUNUYARMA"_s);
    // Closing calculates the day items again, as GUNEBAGLIHES is now on, and meets the same faulty
    // formula. The error must end in a box to be answered instead of keeping the window open.
    User.Box(mrOk);
    form.Close();
    EXPECT_THAT(MirMainForm->OpenFormList(), IsEmpty());
}

TEST_F(EmployeeFinishing, AllowanceForWorkingInMonthIsPaidOnceWhenMonthHasParts) {
    // C yields 1 for a month with work, whatever the number of days, so the amount is 1 times 900.
    // G counts the days of leave: 3 times 100 is 300.
    Change(u"UPDATE TBLHESAPDET SET GUNHES='C', CARPAN='M', ISCI=900 WHERE TIP=2 AND SIRA_NO=5"_s);
    Change(u"UPDATE TBLHESAPDET SET GUNHES='G', CARPAN='M', ISCI=100 WHERE TIP=2 AND SIRA_NO=1"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER=3 WHERE SICILNO='1001' AND TIP=1 AND SIRA_NO=4"_s);
    OpenPayrollOf(u"1001"_s).mn_Hesapla->Click();
    const auto paid = [this](int item = 5) {
        return Rows(
            u"SELECT AYICI, DEGER, TUTAR FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=%1 ORDER BY 1"_s
                .arg(item));
    };
    EXPECT_THAT(paid(), ElementsAre(u"0|1|900"_s));
    EXPECT_THAT(paid(1), ElementsAre(u"0|3|300"_s)) << "by days of leave";
    MirMainForm->CloseOpenedForm();
    Change(u"UPDATE TBLPUANTAJ SET DEGER=10 WHERE TIP=1 AND SIRA_NO=1"_s);
    BatchRun run({.movesPeriod = true});
    // From here on the closed part is stored under AYICI 1 and the open rest under 0. The period
    // is loaded again before the window opens, so that it works on the rest.
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    ReloadCompanyPeriod();
    // The closed part has already paid the 900 and holds the 3 days of leave, so the rest of the
    // month gets 0 for both.
    OpenPayrollOf(u"1001"_s).mn_Hesapla->Click();
    EXPECT_THAT(paid(), ElementsAre(u"0|0|0"_s, u"1|1|900"_s));
    EXPECT_THAT(paid(1), ElementsAre(u"0|0|0"_s, u"1|3|300"_s));
}

TEST_F(EmployeeFinishing, PagingWithViewRightOnlyChangesNoLine) {
    SwitchOn(u"GUNEBAGLIHES"_s);
    // At 150 a day, 3 days would not make 7, so an unwanted calculation would show. The debt is
    // written before the snapshot because SetDebts sets the deductions to 0.
    Change(u"UPDATE TBLPUANTAJ SET DEGER=3, TUTAR=7 WHERE TIP=2 AND SIRA_NO=1"_s);
    SetDebts(u"1001"_s, {{2, 'T', 750, 0, 9000}});
    const QStringList before = Lines(u"DEGER,TUTAR"_s, u"1001"_s, u"TIP IN (2,3)"_s);
    Allow(24, {.view = u'E'});
    auto& form = OpenPayrollOf(u"1001"_s);
    User.Box(mrOk);  // about the missing right to deduct the instalment
    Press("PgDown");
    EXPECT_EQ(form.SicNo->Text(), u"1002");
    EXPECT_EQ(Lines(u"DEGER,TUTAR"_s, u"1001"_s, u"TIP IN (2,3)"_s), before);
}

TEST_F(EmployeeFinishing, ItemOverSeveralMonthsCountsDaysOfEarlierMonths) {
    // The months before January lie in another year. For three months N adds 25, 28 and 30 to 83,
    // and S adds the leave as well: 30, 30 and 30 make 90. October and employee 1002 hold nines
    // that would spoil the sums if they were counted.
    Change(
        u"DELETE FROM TBLKARTX; INSERT INTO TBLKARTX (ISYERI,SICILNO,YIL,AY,NORMAL_GUN,IZIN_GUN) VALUES "
        "('01','1001',2024,12,28,2), ('01','1001',2024,11,30,0), ('01','1001',2024,10,9,9), ('01','1002',2024,12,9,9)"_s);
    const EmployeeMonth month = CompanyMonth::Current().Employee(u"1001"_s);
    puantaj_record pj{};
    pj.ssk_norm_gun = 25;
    pj.ssk_izin_gun = 5;
    EXPECT_EQ(GunBazi('N', 1, month, pj), 25);
    EXPECT_EQ(GunBazi('N', 3, month, pj), 83);
    EXPECT_EQ(GunBazi('S', 3, month, pj), 90);
    // An empty record means no day in January, which gives 0 for one month; over two months
    // December's days make it 1.
    EXPECT_EQ(GunBazi('C', 1, month, {}), 0);
    EXPECT_EQ(GunBazi('C', 2, month, {}), 1);
}

TEST_F(EmployeeFinishing, DayCheckComparesPaidDaysWithEmployedDays) {
    // A full January is right with 30 days, but once days are missing they are counted against its
    // 31: 29 paid and 1 missed is too little, 29 and 2 is right. From 10 to 31 January are 22
    // days, met by 20 and 2. A full February accepts 28 as well as 30, but neither 27 nor 31.
    const struct {
        int month;
        const char *entry, *exit;
        double paid, missed;
        DayCheck::Result result;
    } cases[] = {
        {1, "2020-01-01", "2025-05-31", 30, 0, DayCheck::Right},
        {1, "2020-01-01", "2025-05-31", 29, 0, DayCheck::Missing},
        {1, "2020-01-01", "2025-05-31", 31, 0, DayCheck::Excess},
        {1, "2020-01-01", "2025-05-31", 29, 1, DayCheck::Missing},
        {1, "2020-01-01", "2025-05-31", 29, 2, DayCheck::Right},
        {1, "2020-01-01", "2025-01-15", 20, 0, DayCheck::Excess},
        {1, "2025-01-10", "2025-01-31", 20, 2, DayCheck::Right},
        {1, "2025-01-02", "2025-05-31", 26, 0, DayCheck::Missing},
        {2, "2020-01-01", "2025-05-31", 28, 0, DayCheck::Right},
        {2, "2020-01-01", "2025-05-31", 30, 0, DayCheck::Right},
        {2, "2020-01-01", "2025-05-31", 31, 0, DayCheck::Excess},
        {2, "2020-01-01", "2025-05-31", 27, 0, DayCheck::Missing},
    };
    // 1009 is hired again in June, which must not count when an earlier month is opened again.
    Change(
        u"INSERT INTO TBLGIRCIK (ISYERI,SICILNO,GIRISTAR) VALUES ('01','1009','2025-06-01'); UPDATE TBLSICIL SET "
        "GIRISTAR='2025-06-01' WHERE SICILNO='1009'"_s);
    for (const auto& c : cases) {
        for (const QString& table : {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s, u"TBLHESAP"_s, u"TBLHESAPDET"_s})
            Change(Sql(u"UPDATE %1 SET AY=%2 WHERE YIL=2025", Raw(table), c.month));
        // Item 1 carries the paid days and the others get 0. The condition on GIRISTAR keeps the
        // dates of the June employment, which would otherwise be overwritten with those of the
        // case.
        Change(
            Sql(u"UPDATE TBLSIRKET SET SIMDIKIAY=%1; UPDATE TBLPUANTAJ SET DEGER=CASE SIRA_NO WHEN 1 THEN %2 ELSE 0 "
                "END WHERE TIP=1; UPDATE TBLGIRCIK SET GIRISTAR=%3, CIKISTAR=%4 WHERE SICILNO='1009' AND "
                "GIRISTAR<'2025-06-01'; "
                "DELETE FROM TBLSICIZIN; INSERT INTO TBLSICIZIN (ISYERI,SICILNO,BASTAR,BITTAR,ISGUNU,NEDENKODU) "
                "VALUES ('01','1009','2025-01-20','2025-01-22',%5,'E')",
                c.month, c.paid, QString::fromUtf8(c.entry), QString::fromUtf8(c.exit), c.missed));
        TXQuery company(nullptr), employee(nullptr);
        company.RecSQL(u"SELECT * FROM PERGENEL WHERE ISYERI='01'"_s);
        employee.RecSQL(u"SELECT * FROM SICILAY WHERE SICILNO='1009' AND YIL=2025"_s);
        EXPECT_EQ(DayCheck(employee, company).Check(), c.result) << &c - cases;
        // Goes on only with January, where the entered leave lies. For 29 paid days the proposal
        // is 31 less 29, so 2 days are entered.
        if (c.result != DayCheck::Missing || c.month != 1) continue;
        // Once the proposed number of missing days is entered, the check finds no fault.
        Change(Sql(u"UPDATE TBLSICIZIN SET ISGUNU=%1", DayCheck(employee, company).DaysToAccountFor() - c.paid));
        EXPECT_EQ(DayCheck(employee, company).Check(), DayCheck::Right) << &c - cases;
    }
}

TEST_F(EmployeeFinishing, DayCheckCountsItemPaidByTheMonth) {
    Change(u"UPDATE TBLHESAPDET SET CARPAN='A' WHERE TIP=1 AND SIRA_NO=1"_s);
    // The number now means months, not days: 1.0 is a full month and 0.9 falls short.
    for (const auto& [months, result] : {std::pair{1.0, DayCheck::Right}, {0.9, DayCheck::Missing}}) {
        Change(Sql(u"UPDATE TBLPUANTAJ SET DEGER=CASE SIRA_NO WHEN 1 THEN %1 ELSE 0 END WHERE TIP=1", months));
        TXQuery company(nullptr), employee(nullptr);
        company.RecSQL(u"SELECT * FROM PERGENEL WHERE ISYERI='01'"_s);
        employee.RecSQL(u"SELECT * FROM SICILAY WHERE SICILNO='1009'"_s);
        EXPECT_EQ(DayCheck(employee, company).Check(), result) << months;
    }
}

// 1009 has a new wage code, which didn't exist when the first part of the month was closed.
TEST_F(EmployeeFinishing, DaysPaidUnderEarlierWageCodeAreNotMissing) {
    Change(u"UPDATE TBLPUANTAJ SET DEGER=CASE SIRA_NO WHEN 1 THEN 15 ELSE 0 END WHERE SICILNO='1009' AND TIP=1"_s);
    BatchRun run({.movesPeriod = true});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    // The new code gets rows only for the open part, AYICI 0. The 15 days of the closed part are
    // found only if they are looked up under the code that the employee had then.
    for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s})
        CopyRows(Driver(), table, u"HESAPKODU"_s, u"'YENİ'"_s, u"ISYERI='01' AND AYICI=0 AND HESAPKODU='AYLIK'"_s);
    Change(u"UPDATE TBLSICILAY SET HESAPKODU='YENİ' WHERE ISYERI='01' AND SICILNO='1009' AND AYICI=0"_s);
    TXQuery company(nullptr), employee(nullptr);
    company.RecSQL(u"SELECT * FROM PERGENEL WHERE ISYERI='01'"_s);
    employee.RecSQL(u"SELECT * FROM SICILAY WHERE ISYERI='01' AND SICILNO='1009' AND AYICI=0"_s);
    EXPECT_EQ(DayCheck(employee, company).Check(), DayCheck::Right);

    // 13 days here and 15 in the closed part make 28, and 31 less 28 gives the proposed 3.
    Change(u"UPDATE TBLPUANTAJ SET DEGER=13 WHERE SICILNO='1009' AND AYICI=0 AND TIP=1 AND SIRA_NO=1"_s);
    OpenPayrollOf(u"1009"_s).mn_EksGun->Click();
    Settle();
    EXPECT_EQ(dynamic_cast<TizinGiris&>(*Screen().ActiveForm()).ISGUNU->Text(), u"3") << "28 of January's 31 are paid";
}

TEST_F(EmployeeFinishing, ClerkIsAskedOnceAboutMissingDaysAndGetsThemProposed) {
    auto& form = OpenPayrollOf(u"1001"_s);
    EXPECT_EQ(form.Cgun->Text(), u"30");
    EXPECT_EQ(form.Cgun->Font()->Color(), clGreen);
    // Another 5 paid days stand on other lines, so 26 makes 31, one too many, which is shown in
    // red. With 21, typed further down, the sum is 26; days are then missing, which is shown in
    // blue.
    Enter(*form.deger, u"26"_s);
    User.Box(mrOk);
    Press("PgDown");
    EXPECT_TRUE(User.Shown.value(0).contains(u"Giriş Tarihi : 01.09.2015"));
    Press("PgUp");
    EXPECT_EQ(form.Cgun->Font()->Color(), clRed);

    // Past the last line the clerk is asked once. When he answers no, the next employee is shown.
    Enter(*form.deger, u"21"_s);
    Press("F5");
    form.Puantaj_kyk->Last();
    User.Box(mrNo);
    form.golge_text->SetFocus();
    Settle();
    EXPECT_EQ(form.SicNo->Text(), u"1002");

    Press("PgUp");
    EXPECT_EQ(form.Cgun->Font()->Color(), clBlue);
    User.Box(mrYes);
    Press("PgDown");
    EXPECT_EQ(form.SicNo->Text(), u"1001");
    auto& leave = dynamic_cast<TizinGiris&>(*Screen().ActiveForm());
    EXPECT_EQ(leave.Caption(), u"Eksik Gün Girişi");
    EXPECT_EQ(leave.ISGUNU->Text(), u"5");
    KeepPicture(leave, "leave_entry");
    // The proposed 5 days are 31 less the 26 paid. Counted from the 10th they end with the 14th,
    // and the field shows the 15th. One of them, the 12th, is a Sunday, so 4 are stored as ISGUNU
    // and 1 as HAFTATATILI.
    Enter(*leave.BasTar, u"10012025"_s);
    EXPECT_EQ(leave.Bittar->Text(), u"15.01.2025");
    Press("Tab");
    Enter(*leave.NedenKod, u"21"_s);
    EXPECT_THAT(Rows(u"SELECT ISGUNU,HAFTATATILI,IZINNEDKOD FROM TBLSICIZIN WHERE NEDENKODU='E' AND SICILNO='1001'"_s),
                ElementsAre(u"4|1|21"_s));
    leave.Close();
    form.Show();
    Settle();
    KeepPicture(form, "payroll_days");
    // The 5 days entered and the 26 paid ones add up to 31, so paging goes on without another
    // question.
    Press("PgDown");
    EXPECT_EQ(form.SicNo->Text(), u"1002");
}

TEST_F(EmployeeFinishing, EmployeeRestrictionAppliesToPagingUntilCancelled) {
    // The quote in the code tests that the restriction escapes its value. The code is given to
    // 1003 and 1009, so paging goes from one straight to the other.
    Change(
        u"INSERT INTO PERKOD1 VALUES ('O''NE','BİR',1); UPDATE TBLSICIL SET KOD1='O''NE' WHERE SICILNO IN "
        "('1003','1009')"_s);
    auto& form = OpenPayrollOf(u"1001"_s);
    User.Form([](TForm& shown) {
        auto& picker = dynamic_cast<TFrmSicilKisit&>(shown);
        picker.CBKisitSec->SetFocus();
        Press("Down");
        Enter(*picker.NEKisitDeger, u"YOK"_s);
        EXPECT_TRUE(picker.NEKisitDeger->Focused());
        Enter(*picker.NEKisitDeger, u"O'NE"_s);
        EXPECT_EQ(picker.SicilKisitStr(), u" AND kod1 = 'O''NE'");
        KeepPicture(picker, "employee_restriction");
        ClickOn(*picker.TamamBtn);
    });
    Press("Ctrl+S");
    EXPECT_EQ(form.ad->Text(), u"ÇİĞDEM GÜNEŞ");
    Press("PgDown");
    EXPECT_EQ(form.SicNo->Text(), u"1009");
    Enter(*form.SicNo, u"1001"_s);
    EXPECT_EQ(form.ad->Text(), u"FATMA ÖZGÜR");

    // Leaving the dialog without choosing anything removes the restriction. Paging then goes on
    // from 1009, where it stood, and not from the typed 1001, so 1010 follows.
    User.Form([](TForm&) {});
    Press("Ctrl+S");
    Press("PgDown");
    EXPECT_EQ(form.SicNo->Text(), u"1010");
}

TEST_F(EmployeeFinishing, QuickViewShowsTurkishFieldNames) {
    auto& form = OpenPayrollOf(u"1009"_s);
    form.SicNo->SetFocus();
    QStringList names;
    User.Form([&](TForm& shown) {
        const TStringGrid& list = *dynamic_cast<TLookupWindow&>(shown).Liste;
        for (int row = 1; row < list.RowCount(); ++row) names.append(list.Cells(0, row).trimmed());
        KeepPicture(shown, "quick_view");
    });
    Press("Ctrl+Down");
    EXPECT_THAT(names, ElementsAre(u"Sicil No", u"Adı", u"Soyadı", u"Giriş Tarihi", u"Hesap Kodu", u"Ücreti"));
}

TEST_F(EmployeeFinishing, CustomViewIsRestoredUntilSwitchedOff) {
    auto* form = &Open<TPuanBilForm>(24);
    const int plain = form->Width();
    form->KisisellestirilmisGorunum->Click();
    form->SetWidth(1200);
    form->Close();
    Settle();
    form = &Open<TPuanBilForm>(24);
    EXPECT_EQ(form->Width(), 1200);
    form->SetWidth(1250);
    // Switching off has to keep the 1,250 before going back to the plain width, as switching on
    // again restores it without the window having been closed.
    form->KisisellestirilmisGorunum->Click();
    EXPECT_EQ(form->Width(), plain);
    form->KisisellestirilmisGorunum->Click();
    EXPECT_EQ(form->Width(), 1250);
}

TEST_F(EmployeeFinishing, PensionContributionIsWrittenToChosenDeduction) {
    Change(
        u"DELETE FROM TBLBEMKATILIM; INSERT INTO TBLBEMKATILIM (ISYERI,SICILNO,BASTARIH,KATKITIPI,DEGERI) VALUES ('01','1009','2024-06-01',1,1500)"_s);
    auto& form = OpenPayrollOf(u"1009"_s);
    User.Form([&](TForm& shown) {
        auto& dialog = dynamic_cast<TfrmDonemselKatkiAtama&>(shown);
        EXPECT_FALSE(dialog.GrpSirketler->Visible());
        Enter(*dialog.kesno, u"6"_s);
        User.Box(mrOk);
        // Of the three entries only one 2 may end up in the list: the repetition and 99 are left
        // out.
        for (const QString& paid : {u"2"_s, u"2"_s, u"99"_s}) {
            Enter(*dialog.OncekiKesNo, paid);
            ClickOn(*dialog.IncBtn);
        }
        EXPECT_THAT(dialog.EarlierDeductionNumbers(), ElementsAre(u"2"_s));
        KeepPicture(dialog, "pension_assignment");
        ClickOn(*dialog.TamamBtn);
    });
    form.ZorunluBireyselEmeklilikAtama1->Click();
    EXPECT_THAT(Lines(u"TUTAR"_s, u"1009"_s, u"TIP=3 AND SIRA_NO=6"_s), ElementsAre(u"1500"_s));

    // Renumbering takes deduction 6 away from 1009, so there is no line to write the contribution
    // to and a message must say so. It is undone afterwards for the last case.
    Change(u"UPDATE TBLPUANTAJ SET SIRA_NO = 66 WHERE SICILNO = '1009' AND TIP = 3 AND SIRA_NO = 6"_s);
    User.Form([&](TForm& shown) {
        auto& dialog = dynamic_cast<TfrmDonemselKatkiAtama&>(shown);
        Enter(*dialog.kesno, u"6"_s);
        ClickOn(*dialog.TamamBtn);
    });
    User.Box(mrOk);
    form.ZorunluBireyselEmeklilikAtama1->Click();
    EXPECT_TRUE(User.Shown.last().contains(u"puantajında 6 numaralı kesinti yok")) << User.Shown.last().toStdString();
    Change(u"UPDATE TBLPUANTAJ SET SIRA_NO = 6 WHERE SICILNO = '1009' AND TIP = 3 AND SIRA_NO = 66"_s);

    // The month is closed while the dialog is open.
    Change(u"UPDATE TBLBEMKATILIM SET DEGERI = 1600"_s);
    User.Form([&](TForm& shown) {
        auto& dialog = dynamic_cast<TfrmDonemselKatkiAtama&>(shown);
        Enter(*dialog.kesno, u"6"_s);
        // This runs after the dialog has opened for January and before it is confirmed. Writing
        // must then fail, and because the contribution is now 1,600, a stored 1,500 proves that
        // the line was left alone.
        Change(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '01'"_s);
        ClickOn(*dialog.TamamBtn);
    });
    EXPECT_THROW(form.ZorunluBireyselEmeklilikAtama1->Click(), Exception);
    EXPECT_THAT(Lines(u"TUTAR"_s, u"1009"_s, u"TIP=3 AND SIRA_NO=6"_s), ElementsAre(u"1500"_s));
}
