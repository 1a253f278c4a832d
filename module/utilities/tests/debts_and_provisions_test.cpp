/*
 * Works the debt and provision windows with typed keys and prepared answers, and checks what ends
 * up in the tables. The debt tests let a tool write the instalment as a deduction, close or reopen
 * months, and compare the amounts owed and collected. The provision tests run an accrual and
 * expect a share as an allowance with an equal deduction, so that net pay stays the same. Some
 * situations are set up by changing the tables directly. Steps within a test build on each other,
 * so their order can't be changed freely.
 */
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/data/xquery.h"
#include "framework/grids/zelvar_grid.h"
#include "module/utilities/frm_borc_takip.h"
#include "module/utilities/provizyon_tanim_form.h"
#include "module/utilities/tests/tools_desktop.h"

namespace {

// Answers to message boxes are given to User.Box before the action that brings up the box.
class Debts : public testing::Test, protected ToolsDesktop {
protected:
    // Enters a debt of employee 1009 that is repaid in instalments of a fixed amount.
    void EnterDebt(const char* deduction, const char* priority, const char* total, const char* instalment) {
        // The first month of payment is typed as December 2024, which is before the open month.
        // The program stores the open month instead: January 2025 for a debt entered in January,
        // February for one entered in February.
        InWindow(224, [&](TForm&) {
            Fill({"1009", deduction, "15.01.2025", "2024", "12", priority, ""});
            Press("Down");
            Fill({"", total, instalment, "", ""});
        });
    }
    QString AssignInstalment(int deduction) {
        // kyks=2 in the tool and kind 3 in Line both mean deductions. The middle field of the line
        // is its amount, so the result is the instalment that was written.
        RunTool(124, u"kyks=2 kykno=%1 cbBorcTakip=1"_s.arg(deduction));
        return Line(u"1009"_s, 3, deduction).section(u'|', 1, 1);
    }
    // Each account reads as deduction number, amount owed and amount collected, so "2|1200|500"
    // still has 700 open.
    QString DebtAccounts() {
        return Shown(u"SELECT SIRA_NO, BORCTUT, ALACAKTUT FROM TBLBORCTAKIPPH ORDER BY SIRA_NO"_s);
    }
};

class Provisions : public testing::Test, protected ToolsDesktop {
protected:
    // The provision for the bonus is accrued in the item for fares, which is emptied and made free of tax for this.
    Provisions() {
        // The definition spreads 4000 over the four months from January, which makes 1000 a month,
        // and the bonus is paid in February. The bonus is allowance 5; its provision goes to
        // allowance 2 and is taken back by deduction 5.
        Do("UPDATE TBLHESAPDET SET SSK='H', GV='H', DV='H', ISCI = 0 WHERE TIP = 2 AND SIRA_NO = 2; UPDATE TBLPUANTAJ "
           "SET "
           "TUTAR = 0 WHERE TIP = 2 AND SIRA_NO = 2; INSERT INTO TBLPERPROVIZYON VALUES ('01', 'İKR', '', 'AYLIK', 1, "
           "4, "
           "2, 0, 4000, 2, 5, 2, 2, 5)");
    }
    QString Accrue() { return RunTool(242, u"txtProvizyonKodu=İKR sicilno1=1008 sicilno2=1010"_s); }
    // Shows the provision's allowance first and the deduction that offsets it second.
    QString Lines(const QString& employee) { return Line(employee, 2, 2) + u' ' + Line(employee, 3, 5); }
};

}  // namespace

TEST_F(Debts, AreDeductedEachMonthUntilRepaid) {
    EnterDebt("2", "1", "1200", "500");
    EnterDebt("5", "2", "1000", "250");
    EXPECT_EQ(Shown(u"SELECT ISYERI, SICILNO, YIL, AY, ODEMEORTUT, BORCFAIZ FROM TBLBORCTAKIP WHERE SIRA_NO = 2"_s),
              u"01|1009|2025|1|T|0");
    QStringList taken;
    for (int month = 1; month <= 5; ++month) {
        taken.append(AssignInstalment(2) + u'+' + AssignInstalment(5));
        NextMonth();
    }
    // The first debt of 1200 takes 500, 500 and the remaining 200. The second one of 1000 takes
    // four times 250. In the fifth month nothing is left of either.
    EXPECT_EQ(taken.join(u' '), u"500+250 500+250 200+250 0+250 0+0");
    EXPECT_EQ(DebtAccounts(), u"2|1200|1200 5|1000|1000");
}

TEST_F(Debts, MonthPaidInPartsDeductsOneInstalment) {
    EnterDebt("2", "0", "700", "500");
    AssignInstalment(2);
    ClosePart();
    // The closed part already holds the full instalment of 500, so the open part gets none.
    EXPECT_EQ(AssignInstalment(2), u"0");
    // The first part of the month paid only 350 of the instalment.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 350 WHERE AYICI = 1 AND TIP = 3 AND SIRA_NO = 2");
    // The closed part now holds 350, and the open part takes the missing 150 of the month's 500.
    EXPECT_EQ(AssignInstalment(2), u"150");
    Do("UPDATE TBLSICIL SET CIKISTAR = '2025-01-31' WHERE SICILNO = '1009'");
    EXPECT_EQ(AssignInstalment(2), u"0") << "the rest of the month pays her nothing";
    // Now the rest of the month pays her something again. As she leaves, all that is open falls
    // due and not just the instalment: 700 less the 350 from the closed part.
    Do("UPDATE TBLPUANTAJ SET DEGER = 1, TUTAR = 900 WHERE SICILNO = '1009' AND AYICI = 0 AND TIP = 1 AND SIRA_NO = 1");
    EXPECT_EQ(AssignInstalment(2), u"350");
}

TEST_F(Debts, DifferencePayrollLowersRemainingDebt) {
    EnterDebt("2", "0", "1200", "500");
    AssignInstalment(2);
    NextMonth();
    Do("UPDATE TBLSICILAY SET UCRETI = UCRETI + 3000 WHERE SICILNO = '1009' AND AY = 2");
    RunTool(110, {});
    Do("UPDATE TBLFPUANTAJ SET TUTAR = 400 WHERE SICILNO = '1009' AND TIP = 3 AND SIRA_NO = 2");
    // The 400 in the difference payroll doesn't count yet: 1200 less January's 500 leaves 700,
    // enough for a full instalment.
    EXPECT_EQ(AssignInstalment(2), u"500");
    RunTool(117, {}, {mrYes, mrOk});
    // After tool 117 the 400 counts as collected, so 1200 - 500 - 400 leaves 300, less than an
    // instalment.
    EXPECT_EQ(AssignInstalment(2), u"300");
    NextMonth();
    EXPECT_EQ(DebtAccounts(), u"2|1200|1200");
    GoBackTo({2025, 2});
    // Going back to February undoes both the 300 and the 400, and only January's 500 remains
    // collected.
    EXPECT_EQ(DebtAccounts(), u"2|1200|500");
}

// 1009 pays in cash after the month's instalment of 500 was written.
TEST_F(Debts, CashPaymentLowersInstalmentOfMonth) {
    EnterDebt("2", "0", "1200", "500");
    // Enters the total collected so far, not an additional payment, and returns the deduction line
    // of the month. A second answer is needed only when the remaining debt is smaller than the
    // instalment already written.
    const auto collect = [&](const char* amount, std::initializer_list<TModalResult> answers) {
        auto& form = Open<TFRM_BorcTakip>(224);
        Fill({"1009"});
        form.XQ_BorcTakip->First();
        ClickOn(*form.btnTahsilat);
        for (const TModalResult answer : answers) User.Box(answer);
        Fill({amount});
        form.Close();
        Settle();
        return Line(u"1009"_s, 3, 2);
    };
    EXPECT_EQ(AssignInstalment(2), u"500");
    // 1200 - 700 leaves 500, so the instalment still fits and there is no second question.
    EXPECT_EQ(collect("700", {mrYes}), u"0|500|0");
    EXPECT_EQ(collect("900", {mrYes, mrNo}), u"0|500|0") << "the month may have been paid out";
    // With 950 collected only 250 is open, and after the second yes the line is lowered to that.
    EXPECT_EQ(collect("950", {mrYes, mrYes}), u"0|250|0");
    EXPECT_EQ(collect("1200", {mrYes, mrYes}), u"0|0|0");

    // The debt is repaid, and the clerk uses the deduction for something else.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 90 WHERE TIP = 3 AND SIRA_NO = 2");
    auto& form = Open<TFRM_BorcTakip>(224);
    Fill({"1009"});
    form.XQ_BorcTakip->First();
    User.Box(mrYes);
    form.XQ_BorcTakip->Delete();
    // Deleting the repaid debt must not touch the 90, which has nothing to do with it.
    EXPECT_EQ(Line(u"1009"_s, 3, 2), u"0|90|0");
}

TEST_F(Debts, ReclosedMonthCollectsInstalmentOnce) {
    EnterDebt("2", "0", "700", "500");
    for (int month = 1; month <= 2; ++month) {
        AssignInstalment(2);
        NextMonth();
    }
    // The debt is repaid by now, and the clerk uses the deduction for something else.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 90 WHERE AY = 3 AND TIP = 3 AND SIRA_NO = 2");
    NextMonth();
    GoBackTo({2025, 3});
    // The 90 of March is no repayment, so neither closing March nor going back to it changes the
    // 700 collected.
    EXPECT_EQ(DebtAccounts(), u"2|700|700");
    GoBackTo({2025, 2});
    // Going back to February takes back the 200 collected when it was closed, which leaves
    // January's 500.
    EXPECT_EQ(DebtAccounts(), u"2|700|500");
    EXPECT_EQ(AssignInstalment(2), u"200");
    User.Box(mrYes);  // asked since this month was closed before
    NextMonth();
    // Closing February again adds the 200 once. Had the first closing still counted, the account
    // would show 900.
    EXPECT_EQ(DebtAccounts(), u"2|700|700");
}

TEST_F(Debts, RepaidDebtStaysListedBesideNewOne) {
    EnterDebt("2", "0", "700", "700");
    EXPECT_EQ(AssignInstalment(2), u"700");
    NextMonth();
    EnterDebt("2", "1", "300", "200");
    // Both debts use deduction 2 and share one account, which now holds the amounts of the new
    // debt.
    EXPECT_EQ(DebtAccounts(), u"2|300|0");
    EXPECT_EQ(Shown(u"SELECT TOPBORCTUTAR, BORCTAK FROM TBLBORCTAKIP"_s), u"700|700 300|200");
    EXPECT_EQ(AssignInstalment(2), u"200");
    NextMonth();
    EXPECT_EQ(AssignInstalment(2), u"100");
    Do("UPDATE TBLSICIL SET CIKISTAR = '2025-03-31' WHERE SICILNO = '1009'");
    // She leaves this month with 300 - 200 = 100 open, which is what the normal instalment had
    // come to already.
    EXPECT_EQ(AssignInstalment(2), u"100");

    auto& form = Open<TFRM_BorcTakip>(224);
    Fill({"1009"});
    const auto listed = [&](int row) {
        return form.XG->Cells(7, row) + u'|' + form.XG->Cells(8, row) + u'|' + form.XG->Cells(9, row);
    };
    EXPECT_EQ(listed(1) + u' ' + listed(2), u"700,00|700,00|Hayır 300,00|200,00|Hayır");
    form.XQ_BorcTakip->First();
    EXPECT_FALSE(form.btnTahsilat->Enabled()) << "the account is that of the new one";
    EXPECT_FALSE(form.EDT_TopBorc->Enabled());
    form.Aciklama1->SetFocus();
    Type(u"bitti"_s);
    Press("F5");
    // Saving a remark on the old debt must not write its 700 into the account that now belongs to
    // the new one. Deleting the old debt below must leave the account alone as well.
    EXPECT_EQ(DebtAccounts(), u"2|300|200");
    form.XQ_BorcTakip->First();
    User.Box(mrYes);
    form.XQ_BorcTakip->Delete();
    EXPECT_EQ(DebtAccounts(), u"2|300|200");
    EXPECT_EQ(Shown(u"SELECT TOPBORCTUTAR FROM TBLBORCTAKIP"_s), u"300");
}

// The second debt is dated January as well, but instalments of January belong to the first one.
TEST_F(Debts, NewDebtIgnoresInstalmentsOfPreviousOne) {
    EnterDebt("2", "0", "600", "600");
    AssignInstalment(2);
    NextMonth();
    EnterDebt("2", "0", "900", "300");
    // The debts have the same date but different first months of payment, and these separate their
    // instalments.
    EXPECT_EQ(Shown(u"SELECT TOPBORCTUTAR, MONTH(BORCTARIH), YIL, AY FROM TBLBORCTAKIP ORDER BY INCKEYNO"_s),
              u"600|1|2025|1 900|1|2025|2");
    GoBackTo({2025, 1});
    User.Box(mrYes);  // asked since this month was closed before
    NextMonth();
    // January is closed a second time, and its 600 again goes to the first debt and not to the
    // account of the new one.
    EXPECT_EQ(DebtAccounts(), u"2|900|0");
    EXPECT_EQ(AssignInstalment(2), u"300");
}

TEST_F(Debts, DeletingNewDebtReturnsAccountToRepaidOne) {
    EnterDebt("2", "0", "700", "700");
    AssignInstalment(2);
    NextMonth();
    EnterDebt("2", "0", "300", "200");
    auto& form = Open<TFRM_BorcTakip>(224);
    Fill({"1009"});
    form.XQ_BorcTakip->Last();
    form.EDT_Kesinti->SetFocus();
    form.EDT_Kesinti->SelectAll();
    Fill({"6"});
    Press("F5");
    // With the new debt moved to deduction 6, account 2 returns to the repaid debt with its full
    // 700 collected.
    EXPECT_EQ(DebtAccounts(), u"2|700|700 6|300|0") << "it has another deduction";
    form.Close();

    EnterDebt("2", "0", "400", "200");
    EXPECT_EQ(DebtAccounts(), u"2|400|0 6|300|0");
    auto& again = Open<TFRM_BorcTakip>(224);
    Fill({"1009"});
    // The last row is the debt of 400 that was just entered, the one that holds account 2 at this
    // point.
    again.XQ_BorcTakip->Last();
    User.Box(mrYes);
    again.XQ_BorcTakip->Delete();
    EXPECT_EQ(DebtAccounts(), u"2|700|700 6|300|0") << "it was deleted";
    EXPECT_EQ(again.XG->Cells(8, 1), u"700,00");
    again.XQ_BorcTakip->First();
    again.EDT_TopBorc->SetFocus();
    Type(u"1000"_s);
    Press("F5");
    // Raising the repaid debt from 700 to 1000 opens it again. Its instalment is 700, but only 300
    // is owed.
    EXPECT_EQ(AssignInstalment(2), u"300");
}

// The new wage code of 1009 lacks the deduction: its payroll line stays, but nothing is deducted.
TEST_F(Debts, InstalmentThatPayrollSkipsIsNotCollected) {
    EnterDebt("2", "0", "1200", "500");
    EXPECT_EQ(AssignInstalment(2), u"500");
    const QString hers = u"ISYERI = '01' AND HESAPKODU = 'AYLIK'"_s;
    // Copies her wage code under a new name, leaving out deduction 2 from its items. The line
    // written before the change remains, but the payroll no longer takes it.
    CopyRows(Driver(), u"TBLHESAP"_s, u"HESAPKODU"_s, u"'YENİ'"_s, hers);
    CopyRows(Driver(), u"TBLHESAPDET"_s, u"HESAPKODU"_s, u"'YENİ'"_s, hers + u" AND NOT (TIP = 3 AND SIRA_NO = 2)"_s);
    Do("UPDATE TBLSICILAY SET HESAPKODU = 'YENİ' WHERE SICILNO = '1009'");
    EXPECT_EQ(Line(u"1009"_s, 3, 2), u"0|500|0");
    NextMonth();
    EXPECT_EQ(DebtAccounts(), u"2|1200|0");
}

TEST_F(Debts, PaymentIsPostponedOnlyBeforeItsInstalmentIsDeducted) {
    EnterDebt("2", "0", "1200", "500");
    EXPECT_EQ(AssignInstalment(2), u"500");
    // Moves the first month of payment to February and returns the month that was stored. When a
    // refusal is expected, F6 drops the pending change before the form is closed.
    const auto postpone = [this](std::initializer_list<TModalResult> answers) {
        auto& form = Open<TFRM_BorcTakip>(224);
        Fill({"1009"});
        form.XQ_BorcTakip->First();
        form.EDT_OdemeAy->SetFocus();
        form.EDT_OdemeAy->SelectAll();
        Fill({"2"});
        for (const TModalResult answer : answers) User.Box(answer);
        Press("F5");
        if (answers.size() > 0) Press("F6");
        form.Close();
        return Shown(u"SELECT AY FROM TBLBORCTAKIP"_s);
    };
    EXPECT_EQ(postpone({mrOk}), u"1");
    EXPECT_TRUE(User.Shown.last().contains(u"500,00 kesiliyor")) << User.Shown.last().toStdString();
    Do("UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE TIP = 3 AND SIRA_NO = 2");
    // Once the instalment in the payroll is 0, the same change is accepted without a message.
    EXPECT_EQ(postpone({}), u"2");
}

// The transfer has left the old card only what was collected there.
TEST_F(Debts, NoteOnDebtOfTransferredEmployeeChangesNoAmount) {
    EnterDebt("2", "0", "1200", "500");
    // The debt itself still says 1200, so an account recalculated when the remark is saved would
    // no longer show 500.
    Do("UPDATE TBLBORCTAKIPPH SET BORCTUT = 500, ALACAKTUT = 500");
    auto& form = Open<TFRM_BorcTakip>(224);
    Fill({"1009"});
    form.XQ_BorcTakip->First();
    form.Aciklama1->SetFocus();
    Type(u"nakil"_s);
    Press("F5");
    EXPECT_EQ(DebtAccounts(), u"2|500|500");
}

TEST_F(Debts, RateAboveHundredPercentIsRefused) {
    InWindow(224, [&](TForm& form) {
        // EnterDebt presses Down to switch to a fixed amount. Without that key the payment stays a
        // rate, stored as O instead of T, and 150 means 150 percent.
        Fill({"1009", "2", "15.01.2025", "2025", "1", "0", "", "", "1200", "150"});
        User.Box(mrOk);
        Press("F5");
        EXPECT_TRUE(User.Shown.last().contains(u"100"));
        dynamic_cast<TFRM_BorcTakip&>(form).EDT_OranTutar->SelectAll();
        Type(u"25"_s);
        Press("F5");
    });
    EXPECT_EQ(Shown(u"SELECT ODEMEORTUT, BORCTAK FROM TBLBORCTAKIP"_s), u"O|25");
}

// Whether the clerk may write in the debt's month is checked before the program fills in missing values.
TEST_F(Debts, DebtWithoutDateStartsInCurrentMonth) {
    Allow(224, {.view = u'E', .insert = u'E', .edit = u'E'});
    auto& form = Open<TFRM_BorcTakip>(224);
    Fill({"1009", "2"});
    form.EDT_TopBorc->SetFocus();
    Type(u"900"_s);
    Press("F5");
    EXPECT_EQ(Shown(u"SELECT YIL, AY, TOPBORCTUTAR FROM TBLBORCTAKIP"_s), u"2025|1|900");
}

TEST_F(Debts, ClerkCorrectsCollectedAmount) {
    EnterDebt("2", "0", "1200", "500");
    auto& form = Open<TFRM_BorcTakip>(224);
    Fill({"1014"});  // an employee who has left
    // The focus stays in the employee field, so the number can be replaced right away.
    EXPECT_TRUE(form.EDT_Sicil->Focused());
    form.EDT_Sicil->SelectAll();
    Fill({"1009", "2"});
    // Entering an employee and deduction that already have a debt brings up that debt, so the
    // change to 1300 below corrects it and adds no second one.
    EXPECT_EQ(form.EDT_TopBorc->AsFloat(), 1200);
    form.EDT_TopBorc->SetFocus();
    Type(u"1300"_s);
    Press("F5");
    EXPECT_EQ(DebtAccounts(), u"2|1300|0");
    form.XQ_BorcTakip->Insert();
    form.EDT_TopBorc->SetFocus();
    Type(u"1200"_s);
    form.EDT_Kesinti->SetFocus();
    Type(u"2"_s);
    User.Box(mrOk);
    Press("F5");
    // A second debt for the same deduction is refused while the first is still open.
    EXPECT_TRUE(User.Shown.last().contains(u"zaten var"));
    Press("F6");

    form.XQ_BorcTakip->First();
    ClickOn(*form.btnTahsilat);
    User.Box(mrYes);
    Fill({"300"});
    EXPECT_EQ(DebtAccounts(), u"2|1300|300");
    EXPECT_EQ(form.EDT_Bakiye->AsFloat(), 1000);
    KeepPicture(form, "debts");

    form.EDT_Sicil->SetFocus();
    Press("Tab");
    form.XQ_BorcTakip->First();
    form.EDT_Kesinti->SelectAll();
    Fill({"6"});
    Press("F5");
    // Changing the deduction takes the account along with the 300 already collected, and nothing
    // remains under deduction 2.
    EXPECT_EQ(DebtAccounts(), u"6|1300|300");
    form.XQ_BorcTakip->First();
    User.Box(mrYes);
    form.XQ_BorcTakip->Delete();
    EXPECT_EQ(DebtAccounts(), u"");
}

TEST_F(Provisions, AccrualKeepsNetPay) {
    const double net = NetOf(u"1009"_s);
    // Without a line for the offsetting deduction, 1008 can't be accrued. The run must name that
    // employee and still process 1009.
    Do("DELETE FROM TBLPUANTAJ WHERE SICILNO = '1008' AND TIP = 3 AND SIRA_NO = 5");
    // The second run must replace the share of 1000 and not add to it.
    for (int run = 0; run < 2; ++run)
        EXPECT_TRUE(Accrue().startsWith(u"\"1008\" nolu personelin provizyonu hesaplanamadı. ("));
    EXPECT_EQ(Lines(u"1009"_s), u"0|1000|0 0|1000|0");
    EXPECT_EQ(Line(u"1008"_s, 2, 2) + u' ' + Line(u"1010"_s, 2, 2), u"0|0|0 0|0|0");  // 1010 has another wage code
    EXPECT_EQ(NetOf(u"1009"_s), net);

    NextMonth();
    // February is the month of payment, and the accrual fails for 1009 until the bonus has an
    // amount.
    EXPECT_TRUE(Accrue().contains(u"\"1009\" nolu personelin provizyonu hesaplanamadı. ("));
    Do("UPDATE TBLPUANTAJ SET TUTAR = CASE SICILNO WHEN '1009' THEN 5500 ELSE 1 END WHERE AY = 2 AND TIP = 2 AND "
       "SIRA_NO "
       "= 5; UPDATE TBLPUANTAJ SET TUTAR = 1000 WHERE AY = 1 AND TIP = 2 AND SIRA_NO = 2");
    for (int month = 2; month <= 4; ++month) {
        EXPECT_EQ(Accrue(), u"İşlem başarıyla tamamlandı.");
        // The bonus came to 5500 and January has accrued 1000, so the other 4500 is spread over
        // February to April, 1500 each. For 1008 the bonus is 1, less than the 1000 of January,
        // and nothing more is accrued.
        EXPECT_EQ(Lines(u"1009"_s), u"0|1500|0 0|1500|0") << month;
        EXPECT_EQ(Lines(u"1008"_s), u"0|0|0 0|0|0");
        NextMonth();
    }
    EXPECT_EQ(RunTool(242, u"txtProvizyonKodu=İKR"_s, {}), QString());
    // May lies after the four months, so no share is written.
    EXPECT_EQ(Lines(u"1009"_s), u"0|0|0 0|0|0");
}

TEST_F(Provisions, NetShareIsAccruedAsGross) {
    Do("UPDATE TBLPERPROVIZYON SET BRUTNET = 1");
    const double net = NetOf(u"1009"_s);
    // Makes the write of the deduction fail for 1008. Lines must then show that the allowance
    // wasn't kept without its counterpart, while 1009 keeps both lines.
    Break(u"'1008' AND YIL = 2025 AND AY = 1 AND AYICI = 0 AND TIP = 3"_s);
    EXPECT_TRUE(Accrue().contains(u"Disk dolu"));
    EXPECT_EQ(Lines(u"1008"_s), u"0|0|0 0|0|0");
    // The share of 1000 is a net amount here. Both lines keep it in NETI and carry the gross of
    // about 1398.8 in TUTAR, so they still cancel out.
    EXPECT_EQ(Shown(u"SELECT ROUND(TUTAR, 1), NETI FROM TBLPUANTAJ WHERE SICILNO = '1009' AND NETI > 0"_s),
              u"1398.8|1000 1398.8|1000");
    EXPECT_NEAR(NetOf(u"1009"_s), net, 0.001);
    RunTool(223, u"sicilno1=1009 sicilno2=1009"_s);
    EXPECT_NEAR(NetOf(u"1009"_s), net, 0.001) << "after all nets were grossed up";

    EXPECT_TRUE(RunTool(242, u"txtProvizyonKodu=İKR sicilno1=1012 sicilno2=1012"_s).contains(u"personelden hiçbiri"));
    Allow(242, {.view = u'E'});
    Do("UPDATE TBLPUANTAJ SET TUTAR = 0, NETI = 0");
    Accrue();
    // With only the right to view, the run must leave the emptied lines as they are.
    EXPECT_EQ(Lines(u"1009"_s), u"0|0|0 0|0|0");

    Allow(242, {.view = u'E', .insert = u'E', .edit = u'E'});
    // 1009 will only be hired in February, and January has been opened again.
    Do("UPDATE TBLSIRKET SET IZINYIL = 2025, IZINAY = 2; DELETE FROM TBLGIRCIK WHERE SICILNO = '1009'; UPDATE TBLSICIL "
       "SET GIRISTAR = '2025-02-03' WHERE SICILNO = '1009'");
    EXPECT_TRUE(RunTool(242, u"txtProvizyonKodu=İKR sicilno1=1009 sicilno2=1009"_s).contains(u"personelden hiçbiri"));
}

TEST_F(Provisions, MonthPaidInPartsAccruesOnce) {
    for (const char* kind : {"BRUTNET = 0", "BRUTNET = 1", "BRUTNET = 0, TOPLAMTUTAR = -4000"}) {
        Change(Sql(u"UPDATE TBLPERPROVIZYON SET %1", Raw{QString::fromLatin1(kind)}));
        Accrue();
        // Makes sure that there is a share to copy into the closed part. Otherwise the zeros
        // expected below would prove nothing.
        EXPECT_NE(Line(u"1009"_s, 2, 2), u"0|0|0");
        CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI"_s, u"1"_s, u"SICILNO = '1009' AND AYICI = 0"_s);
        // 22 is kind 2 with number 2 and 35 is kind 3 with number 5, the two lines of the
        // provision. Emptied in the open part, they must stay empty, since the closed part already
        // holds the month's share.
        Do("UPDATE TBLPUANTAJ SET TUTAR = 0, NETI = 0 WHERE AYICI = 0 AND TIP * 10 + SIRA_NO IN (22, 35)");
        Accrue();
        EXPECT_EQ(Lines(u"1009"_s), u"0|0|0 0|0|0") << kind;
        Do("DELETE FROM TBLPUANTAJ WHERE AYICI = 1");
    }
}

TEST_F(Provisions, DefinitionKeepsMonthsWithinYear) {
    auto& form = Open<TProvizyonTanimForm>(241);
    Fill({"YENİ"});
    const auto span = [&] {
        return QStringList{form.cmbBaslangicAy->Text(), form.cmbAySayisi->Text(), form.cmbOdenecekAy->Text()}.join(
            u' ');
    };
    const auto choose = [](TZelComboBox& box, const char* key) {
        box.SetFocus();
        Press(key);
    };
    EXPECT_EQ(span(), u"Ocak 2 Şubat");
    choose(*form.cmbAySayisi, "Down");
    EXPECT_EQ(span(), u"Ocak 3 Şubat");
    for (int month = 1; month < 12; ++month) choose(*form.cmbBaslangicAy, "Down");
    // Starting in December leaves room for one month only, and the payment can't be earlier than
    // the start, so both follow the first month.
    EXPECT_EQ(span(), u"Aralık 1 Aralık");

    for (const auto& [column, value] : {std::pair<QString, Variant>{u"HESAPKODU"_s, u"AYLIK"_s},
                                        {u"TOPLAMTUTAR"_s, -5},
                                        {u"HESAPLANACAKSIRANO"_s, 1},
                                        {u"PROVIZYONTIP"_s, 2},
                                        {u"PROVIZYONSIRANO"_s, 5},
                                        {u"KESINTISIRANO"_s, 5}})
        form.xqPerProvizyon->FieldByName(column)->SetValue(value);
    Press("F5");
    // Provision item 5 is refused and the focus moves to its number, while item 2 is accepted by
    // the next F5.
    EXPECT_TRUE(form.txtProSiraNo->Focused());
    Fill({"2"});
    Press("F5");
    EXPECT_EQ(Shown(u"SELECT ISYERI, BASLANGICAY, AYSAYISI, ODENECEKAY, PROVIZYONSIRANO FROM TBLPERPROVIZYON WHERE "
                    "PROVIZYONKODU = 'YENİ'"_s),
              u"01|12|1|12|2");
    form.xqPerProvizyon->First();
    // The combo boxes must follow the record: the first row is the definition inserted by the
    // fixture.
    EXPECT_EQ(span(), u"Ocak 4 Şubat");
    KeepPicture(form, "provision_definitions");
}

// The bonus pays one day's wage for each day: 30 days of an agreed net of 3,000 a month.
TEST_F(Provisions, AccrualByDaysIsGrossedUpForNetWage) {
    Do("UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 3000 WHERE SICILNO = '1009'; UPDATE TBLHESAPDET SET CARPAN = "
       "'G', MEMUR = 1, ISCI = 1 WHERE TIP = 2 AND SIRA_NO = 5");
    const QString entries = u"sicilno1=1009 sicilno2=1009 KzGrup=1 HesKy=5 ProKzGrup=1 ProvKy=2 KesSiraNo=5"_s;
    const double before = NetOf(u"1009"_s);
    RunTool(212, entries, {});
    // A net of 3000 corresponds to a gross of 3000 / 0.71491, about 4196.33, and the offsetting
    // deduction has to carry the gross for net pay to stay the same.
    EXPECT_NEAR(Line(u"1009"_s, 3, 5).section(u'|', 1, 1).toDouble(), 3000 / 0.71491, 0.02);
    EXPECT_EQ(NetOf(u"1009"_s), before);
    RunTool(212, entries + u" Maden=1"_s, {});
    // With Maden=1 the same entries lead to 0, and the amounts of the first run must not be left
    // behind.
    EXPECT_EQ(Lines(u"1009"_s), u"0|0|0 0|0|0");
}
