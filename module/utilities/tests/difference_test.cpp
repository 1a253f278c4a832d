/*
 * Tests how a raise that counts for an already closed month is worked out, merged into tax and
 * premium bases, paid, and kept when months are reopened and closed again. Programs run through
 * RunTool, and the tests then read the tables: 110 writes the difference lines to TBLFPUANTAJ, 116
 * their totals to TBLFPUAN, 117 merges them and 115 pays them into BANKA. The order matters, since
 * a payment or month closing is refused once the lines no longer match what was merged. The
 * fixtures differ in their starting point: a raise within 2025, one reaching back into 2024, or an
 * employee who has left and is employed again.
 */
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/database/payroll_functions.h"
#include "framework/foundation/custom_prm.h"
#include "module/engine/results/merged_difference.h"
#include "module/common/payroll_settings.h"
#include "module/entry/fark_puantaj_form.h"
#include "module/period/personel_transfer_form.h"
#include "module/utilities/tests/tools_desktop.h"
#include "platform/controls/field_note.h"
#include "platform/controls/page_control.h"
#include "tests/support/report_user.h"

namespace {

// It is February. 1009 (gross), 1003 (net) and 1007, who left on 15 January, have got a raise that counts from January.
class Difference : public testing::Test, protected ToolsDesktop {
protected:
    // January has to be closed first, so that it keeps the old wages and only month 2 gets the new
    // ones. 1007 gets his raise on his card in TBLSICIL, as he has left. Program 110 compares old
    // and new and leaves difference lines for January, but no totals yet: those come from 116 or
    // from a merge.
    Difference() {
        NextMonth();
        Do("UPDATE TBLSICILAY SET UCRETI = UCRETI + 3000 WHERE SICILNO = '1009' AND AY = 2; UPDATE TBLSICILAY SET NETI "
           "= "
           "37000 WHERE ISYERI = '01' AND SICILNO = '1003' AND AY = 2; UPDATE TBLSICIL SET SICUCRETI = 33000 WHERE "
           "SICILNO "
           "= '1007'");
        RunTool(110, {});
    }

    // Filters by neither month nor company, so it only suits tests in which the employee has a
    // single row of totals. Tests with differences for two months query TBLFPUAN themselves.
    double Total(const char* column, const char* employee) {
        return Number(u"SELECT %1 FROM TBLFPUAN WHERE SICILNO = '%2'"_s.arg(QLatin1StringView(column),
                                                                            QLatin1StringView(employee)));
    }
    // The tax base of 1009, the January premium base on the ledger card of 1009, and the tax base of 1007, who has
    // left.
    std::vector<double> Bases() {
        return {Number(u"SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 2"_s),
                Number(u"SELECT NORMAL_MAT FROM TBLKARTX WHERE SICILNO = '1009'"_s),
                Number(u"SELECT SICGV_MAT FROM TBLSICIL WHERE SICILNO = '1007'"_s)};
    }
    // The order of the amounts is that of Bases(). One merge of the fixture's raises gives 2550,
    // 3000 and 1275: the premium base grows by the full 3,000, the tax base by what is left after
    // 15 % premiums, and 1007 has 1,500 less 225.
    void ExpectBasesGrewBy(const std::vector<double>& before, const std::vector<double>& by) {
        const std::vector<double> now = Bases();
        for (size_t i = 0; i < by.size(); ++i) EXPECT_NEAR(now[i] - before[i], by[i], 0.001) << i;
    }
    // A month that was merged before brings up one more question, so a repeated merge needs a
    // second mrYes before the closing mrOk.
    QString Merge(bool again = false) {
        return RunTool(117, {}, again ? std::vector{mrYes, mrYes, mrOk} : std::vector{mrYes, mrOk});
    }
    // Returns the rows of the report for January 2025 as one text, so that tests can search it for
    // an amount. Program 113 also needs a value for basimtip.
    QString Print(int program) {
        auto& report = Open<TOnSorguForm>(program);
        Enter(report, program == 113 ? u"f_yil=2025 f_ay=1 basimtip=2"_s : u"f_yil=2025 f_ay=1"_s);
        const QString rows = RowsOf(RunReport(report)).join(u'\n');
        report.Close();
        return rows;
    }
    // Fills in the window by keyboard, as a clerk would. Without a month the window's own one
    // stays, and the state of the amount box isn't checked. With a month, allowsEntry tells
    // whether that box must accept input.
    TFarkPuantajForm& OpenForEmployee(const QString& employee, const QString& month = {}, bool allowsEntry = true) {
        auto& form = Open<TFarkPuantajForm>(111);
        if (!month.isEmpty()) Type(month);
        Press("Tab");
        Press("Tab");
        Type(employee);
        Press("Tab");
        if (!month.isEmpty()) EXPECT_EQ(form.tutar->Enabled(), allowsEntry);
        return form;
    }
};

// The sample's month is moved to 2024 and closed. Then 1009 gets a raise of 3,000 that also counts for it.
class DifferenceOfLastYear : public testing::Test, protected ToolsDesktop {
protected:
    // The parameters and the company's period are read again after the relabelling, because
    // NextMonth must already work with 2024. The raise goes to every month but the closed one:
    // with 12, December keeps the old wage and January gets the new one, which is what makes a
    // difference for December.
    void CloseMonthAndRaise(int month) {
        Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"DEVIRTEKRARINDAPRMSAKLA"_s, {});
        BatchRun run({});
        RelabelMonth(run, {2024, month});
        Do("UPDATE TBLSIRKET SET IZINYIL = SIMDIKIYIL, IZINAY = SIMDIKIAY");
        ReloadCompanyPeriod();
        MirMainForm->ReadParametersAgain();
        NextMonth();
        Change(Sql(u"UPDATE TBLSICILAY SET UCRETI = UCRETI + 3000 WHERE SICILNO = '1009' AND AY <> %1", month));
    }
    // Returns tax base and tax so far as one text. With nothing but the merged difference of 3,000
    // this is 2550\|382.5, as 15 % of 2,550 is 382.50.
    QString January() { return Shown(u"SELECT GV_MAT, GV_KUM FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 1"_s); }
};

// 1007 earned 15,000 in January and left on the 15th. In February he gets a raise of 1,500 for that time, which is
// merged. Then he returns or goes to company 02. Both amounts are taxed, or exempt as research in a technology zone.
struct NextEmployment {
    bool isTransfer, isResearch;
    bool isExitEnteredLate = false;  // in February
};
// Has no constructor that closes the month, unlike Difference, since the test must be able to
// remove the exit date before January is closed.
class RaiseOfLeaver : public testing::TestWithParam<NextEmployment>, protected ToolsDesktop {};

}  // namespace

// The tax base of January and that of the raise must both follow him into the next employment: 85
// % of 15,000 + 1,500 is 14,025. If the wage is exempt as research, the same sum must appear in
// ARGE_GV_MAT and nothing in GV_MAT.
TEST_P(RaiseOfLeaver, CountsInYearOfNextEmployment) {
    if (GetParam().isResearch) Do("UPDATE TBLHESAPDET SET MADEN = 'A' WHERE TIP = 1");
    // Leaves just the wage lines, so that January's earnings are exactly 15,000.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 0, DEGER = 0 WHERE ISYERI = '01' AND SICILNO = '1007' AND TIP > 1");
    // The exit date is held both on the card and in the list of entries and exits, so both are set
    // together.
    const auto setExit = [&](const QString& exit) {
        for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
            Change(u"UPDATE %1 SET CIKISTAR = %2 WHERE SICILNO = '1007'"_s.arg(table, exit));
    };
    // Closing January without the exit date carries 1007 into February as if he were still
    // employed. The date is entered only afterwards.
    if (GetParam().isExitEnteredLate) setExit(u"NULL"_s);
    NextMonth();
    if (GetParam().isExitEnteredLate) setExit(u"'2025-01-15'"_s);
    // The new wage goes to the card and to the row of month 2, and his lines of February are
    // emptied, so that no pay of February gets into the expected 14,025.
    Do("UPDATE TBLSICIL SET SICUCRETI = 33000 WHERE SICILNO = '1007'; UPDATE TBLSICILAY SET UCRETI = 33000 WHERE "
       "SICILNO = '1007' AND AY = 2; UPDATE TBLPUANTAJ SET TUTAR = 0, DEGER = 0 WHERE SICILNO = '1007' AND AY = 2");
    RunTool(110, {});
    RunTool(117, {}, {mrYes, mrOk});
    if (GetParam().isTransfer)
        InWindow(131, [&](TForm& shown) {
            auto& form = dynamic_cast<TPersonelTransferForm&>(shown);
            form.sicilno->SetText(u"1007"_s);
            form.yeniisyeri->SetText(u"02"_s);
            form.ysicilno->SetText(u"2007"_s);
            form.giristar->SetText(u"10.02.2025"_s);
            // The answers have to be queued before the click, because the message boxes appear
            // while the click is being handled.
            User.Box(mrYes).Box(mrYes).Box(mrOk);
            ClickOn(*form.tamambn);
        });
    else
        InWindow(192, [](TForm&) {
            Fill({"1007", "10022025"});
            Press("F5");
        });
    // After a transfer he has a new number and so a row of his own. After a return the row of
    // February under his old number counts.
    const QString next = GetParam().isTransfer ? u"SICILNO = '2007'"_s : u"SICILNO = '1007' AND AY = 2"_s;
    EXPECT_EQ(Shown(u"SELECT ROUND(GV_MAT, 2), ROUND(COALESCE(ARGE_GV_MAT, 0), 2) FROM TBLSICILAY WHERE "_s + next),
              GetParam().isResearch ? u"0|14025"_s : u"14025|0"_s);
}
// The four pairs of transfer or return, taxed or exempt, and a fifth case for a transfer after an
// exit date entered late.
INSTANTIATE_TEST_SUITE_P(, RaiseOfLeaver,
                         testing::Values(NextEmployment{false, false}, NextEmployment{false, true},
                                         NextEmployment{true, false}, NextEmployment{true, true},
                                         NextEmployment{true, false, true}));

// For 1009, 3,000 less 450 premiums leaves 2,550. Less 382.50 income tax and 22.77 stamp tax,
// 2,144.73 is paid. 1003 has an agreed net, so the gross is found from the 2,000 net, hence the
// wider tolerance. 1001 got no raise and must have no difference.
TEST_F(Difference, PaysRaiseToCurrentAndFormerEmployees) {
    EXPECT_EQ(RunTool(116, {}), u"İşlem başarıyla tamamlandı.");
    EXPECT_NEAR(Total("TBRUT", "1009"), 3000, 0.001);
    EXPECT_NEAR(Total("TNET_UCRET", "1009"), 2144.73, 0.001);
    EXPECT_NEAR(Total("TNET_UCRET", "1003"), 2000, 0.021);
    // 1007 was employed for 15 days. His taxes are below the month's tax exemption, so only premiums are withheld.
    EXPECT_NEAR(Total("TBRUT", "1007"), 1500, 0.001);
    EXPECT_NEAR(Total("TNET_UCRET", "1007"), 1275, 0.001);
    EXPECT_EQ(Total("TBRUT", "1001"), 0);
}

// The old net of 25,000 is in the monthly row and the new one of 27,000 on the card. For 15 of 30
// days, half of the 2,000 is owed.
TEST_F(Difference, FormerEmployeeWithNetWageGetsAgreedNet) {
    Do("UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 25000 WHERE SICILNO = '1007'; UPDATE TBLSICIL SET SICNETTENGIT = "
       "'E', SICNETI = 27000 WHERE SICILNO = '1007'");
    // The fixture has already run 110 for January. A further run asks before it replaces those
    // lines, hence the two answers here and in other tests.
    RunTool(110, {}, {mrYes, mrOk});
    RunTool(116, {});
    EXPECT_NEAR(Total("TNET_UCRET", "1007"), 1000, 0.021);
}

TEST_F(Difference, RepeatedMergeCountsOnce) {
    // 1001 is owed nothing. The rounding remainder gives his row a value that a merge could lose,
    // and the comparison at the end shows that it stays.
    Do("UPDATE TBLSICILAY SET YUVARLAMAFARKI = 0.4 WHERE SICILNO = '1001' AND AY = 2");
    const std::vector<double> before = Bases();
    const QString other = Shown(u"SELECT * FROM TBLSICILAY WHERE ISYERI = '02' OR SICILNO = '1001'"_s);
    EXPECT_TRUE(Merge().contains(Done));
    ExpectBasesGrewBy(before, {2550, 3000, 1275});
    const QString merged = Shown(u"SELECT * FROM TBLFPUAN"_s);

    EXPECT_TRUE(Merge(true).contains(u"1/2025 ayına ait fark vergisi daha önce birleştirilmiş."));
    // Declining the second question must leave bases and totals as the first merge made them.
    RunTool(117, {}, {mrYes, mrNo});
    ExpectBasesGrewBy(before, {2550, 3000, 1275});
    EXPECT_EQ(Shown(u"SELECT * FROM TBLFPUAN"_s), merged);

    // After a further raise program 116 keeps the merged totals, and the next merge counts both raises.
    Do("UPDATE TBLSICILAY SET UCRETI = UCRETI + 3000 WHERE SICILNO = '1009' AND AY = 2");
    RunTool(110, {}, {mrYes, mrOk});
    EXPECT_TRUE(RunTool(116, {}).contains(u"toplamları değiştirilmedi"));
    Merge(true);
    // The amounts are counted from before the first merge: two raises of 3,000 make 6,000, and
    // 5,100 after premiums. Adding the second merge to the first instead of replacing it would
    // give 9,000.
    ExpectBasesGrewBy(before, {5100, 6000, 1275});
    EXPECT_EQ(Shown(u"SELECT * FROM TBLSICILAY WHERE ISYERI = '02' OR SICILNO = '1001'"_s), other);
}

// 1009 is now owed 4,500 instead of 3,000, but only the 3,000 are merged.
TEST_F(Difference, ChangeAfterMergeIsNotPaidUntilNextMerge) {
    Merge();
    TFarkPuantajForm& form = OpenForEmployee(u"1009"_s);
    // The lines of 1009 are 2,500, 400 and 100. Setting the first to 4,000 makes 4,500, of which
    // 675 premiums, 573.75 income tax and 34.16 stamp tax are withheld, so 3,217.09 is paid.
    form.sira_no->SetFocus();
    form.sira_no->SelectAll();
    Type(u"1"_s);
    Press("Tab");
    Press("Tab");
    Type(u"4000"_s);
    Press("F5");
    EXPECT_EQ(form.odenecek->AsFloat(), 3217.09);
    form.Close();

    const auto pay = [this] {
        const QString told = RunTool(115, u"Ay=1"_s);
        return told + Shown(u"SELECT TUTAR_1 FROM BANKA WHERE SICILNO = '1009'"_s);
    };
    const QString refusal = u"Ücret farkı, birleştirildikten sonra değişmiş: Ocak 2025 (sicil no: 1009)"_s;
    for (const int program : {112, 113}) {
        User.Box(mrOk);
        Print(program);
        EXPECT_TRUE(User.Shown.last().contains(refusal)) << program;
    }
    const QString unpaid = pay();
    EXPECT_TRUE(unpaid.contains(refusal));
    // The query returns only an amount, so the number can come from the message alone, which must
    // name the employee just once.
    EXPECT_EQ(unpaid.count(u"1009"), 1) << qPrintable(unpaid);
    BatchRun run(MonthTransferJob());
    // Closing February must fail with the same message, since the month would otherwise end with
    // bases that don't match the difference.
    try {
        SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, true);
        ADD_FAILURE() << "closed";
    } catch (const Exception& error) {
        EXPECT_TRUE(error.Message().contains(refusal)) << qPrintable(error.Message());
    }

    Merge(true);
    for (const int program : {112, 113}) EXPECT_TRUE(Print(program).contains(u"3.217,09")) << program;
    EXPECT_TRUE(pay().endsWith(u"3217.09"));

    // The same 4,500 for meals instead of wages also count as a change.
    Do("UPDATE TBLFPUANTAJ SET TUTAR = CASE WHEN TIP = 2 AND SIRA_NO = 1 THEN 4500 ELSE 0 END WHERE SICILNO = '1009'");
    EXPECT_TRUE(pay().contains(refusal));
    Merge(true);
    // The month can be closed again once the merge matches the lines.
    NextMonth();
}

// An amount moves from meals to fares. Both are allowances, so no total on the payslip changes.
TEST_F(Difference, AmountMovedToOtherItemNeedsNewMerge) {
    Do("UPDATE TBLFPUANTAJ SET TUTAR = 1000 WHERE SICILNO = '1009' AND TIP = 2 AND SIRA_NO = 1");
    Merge();
    const auto pay = [this] { return RunTool(115, u"Ay=1"_s); };
    EXPECT_EQ(pay(), Done);
    TFarkPuantajForm& form = OpenForEmployee(u"1009"_s);
    ClickOn(*form.KYKM_tur->Button(1));
    // Each F5 saves one line. The first round empties item 1 and the second puts its 1,000 on item
    // 2, so the sum is the same before and after.
    for (const auto& [item, amount] : {std::pair{u"1"_s, u"0"_s}, {u"2"_s, u"1000"_s}}) {
        form.sira_no->SetFocus();
        form.sira_no->SelectAll();
        Type(item);
        Press("Tab");
        form.tutar->SetFocus();
        Type(amount);
        Press("F5");
    }
    form.Close();
    EXPECT_EQ(Shown(u"SELECT SIRA_NO, TUTAR FROM TBLFPUANTAJ WHERE SICILNO = '1009' AND TIP = 2 AND TUTAR > 0"_s),
              u"2|1000");
    EXPECT_TRUE(pay().contains(u"birleştirildikten sonra değişmiş: Ocak 2025 (sicil no: 1009)"));
    Merge(true);
    EXPECT_EQ(pay(), Done);
}

// With the difference's 2,550 the tax base reaches 158,000, the end of the first bracket. Taxed on top of themselves,
// they would cost 20 %.
TEST_F(Difference, MergedDifferenceIsNotTaxedOnTopOfItself) {
    // 155,450 + 2,550 is exactly 158,000. If the second calculation started from the base that
    // already includes the difference, the 2,550 would be taxed at 20 % and 2,017.23 would be paid
    // instead of 2,144.73.
    Do("UPDATE TBLSICILAY SET GV_MAT = 155450, GV_KUM = 20000 WHERE AY = 2 AND SICILNO IN ('1003', '1009')");
    RunTool(110, {}, {mrYes, mrOk});
    Merge();
    TFarkPuantajForm& form = OpenForEmployee(u"1009"_s);
    EXPECT_EQ(form.odenecek->AsFloat(), 2144.73);
    EXPECT_EQ(form.kum_gv_mat->AsFloat(), 158000);
    form.Close();

    RunTool(110, {}, {mrYes, mrOk});
    Merge(true);
    // The agreed net of 1003 must come out at 2,000 also when the difference is calculated and
    // merged again.
    EXPECT_NEAR(Total("TNET_UCRET", "1003"), 2000, 0.021);
}

// January's raise fills the first tax bracket, so February is taxed at 20 %, and at less again when the raise is taken
// back. For an employee who leaves on the 14th, 14/30 of the monthly net are agreed.
TEST_F(Difference, MergeKeepsAgreedNetOfCurrentMonth) {
    const auto pays = [](double net) { EXPECT_NEAR(NetOf(u"1003"_s), net, 0.011); };
    Do("UPDATE TBLSICILAY SET GV_MAT = 155450, GV_KUM = 20000 WHERE AY = 2 AND SICILNO IN ('1003', '1009')");
    const QString grossWage = Line(u"1009"_s, 1, 1);
    // Brings the lines of 1003 to his agreed net before the merge. The merge then changes the tax
    // on February's wage, so it must adjust his gross to keep 37,000. 1009 has a gross wage, and
    // his line must stay as it is.
    RunTool(223, {});
    pays(37000);
    Merge();
    pays(37000);
    EXPECT_EQ(Line(u"1009"_s, 1, 1), grossWage);

    // With 35,000 the raise of 1003 is gone, so the next merge takes its tax base back out. For 14
    // days he gets 35,000 * 14 / 30 = 16,333.33.
    Do("UPDATE TBLSICILAY SET NETI = 35000 WHERE ISYERI = '01' AND SICILNO = '1003' AND AY = 2; UPDATE TBLSICIL SET "
       "CIKISTAR = '2025-02-14' WHERE ISYERI = '01' AND SICILNO = '1003'; UPDATE TBLPUANTAJ SET DEGER = CASE SIRA_NO "
       "WHEN 1 THEN 14 ELSE 0 END, TUTAR = 0, NETI = 0 WHERE ISYERI = '01' AND SICILNO = '1003' AND AY = 2 AND TIP = "
       "1");
    RunTool(223, {});
    pays(16333.33);
    RunTool(110, {}, {mrYes, mrOk});
    Merge(true);
    pays(16333.33);
}

// 1006 is owed no difference. 1003 is, but the first part of February paid 12 days by the gross wage, so the rest of
// the month must not be paid as 18 days of the net.
TEST_F(Difference, MergeKeepsLinesOfMonthPaidInParts) {
    // The 41,000 typed for 1006 don't fit his agreed net of 52,000. They must stay all the same,
    // as a merge may only adjust lines of employees whose tax it changes.
    Do("UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 52000 WHERE ISYERI = '01' AND SICILNO = '1006'; UPDATE "
       "TBLPUANTAJ SET TUTAR = 41000 WHERE ISYERI = '01' AND SICILNO = '1006' AND AY = 2 AND TIP = 1 AND SIRA_NO = 1");
    const QString typed = Line(u"1006"_s, 1, 1);
    Merge();
    EXPECT_EQ(Line(u"1006"_s, 1, 1), typed);

    Do("UPDATE TBLSICILAY SET UCRETI = 50000, NETI = 39000 WHERE ISYERI = '01' AND SICILNO = '1003' AND AY = 2; UPDATE "
       "TBLPUANTAJ SET DEGER = CASE SIRA_NO WHEN 1 THEN 12 ELSE 0 END, TUTAR = CASE SIRA_NO WHEN 1 THEN 20000 ELSE 0 "
       "END WHERE ISYERI = '01' AND SICILNO = '1003' AND AY = 2 AND TIP = 1");
    ClosePart();
    RunTool(110, {}, {mrYes, mrOk});
    Merge(true);
    // The 18 days left of 30 at a gross wage of 50,000 are 30,000, just as the 12 days of the
    // first part were 20,000. A line derived from the net of 39,000 would have another amount.
    EXPECT_EQ(Line(u"1003"_s, 1, 1).section(u'|', 0, 1), u"18|30000");
}

// The difference of January fills the first tax bracket, so that of February is taxed at 20 %.
TEST_F(Difference, SecondMergeInMonthIsTaxedOnTopOfFirst) {
    NextMonth();
    // The March wage is 6,000 above January's. January's difference adds 5,100 to the 152,900 and
    // ends exactly at 158,000, so 765 tax is withheld and 4,289.46 paid. February's 5,100 lie
    // above that and cost 1,020, which leaves 4,034.46.
    Do("UPDATE TBLSICILAY SET UCRETI = UCRETI + 3000, GV_MAT = 152900, GV_KUM = 20000 WHERE SICILNO = '1009' AND AY = "
       "3");
    RunTool(110, u"Ay=1"_s, {mrYes, mrOk});
    RunTool(117, u"Ay=1"_s, {mrYes, mrOk});
    RunTool(110, u"Ay=2"_s);
    RunTool(117, u"Ay=2"_s, {mrYes, mrOk});
    const QString owed = u"1|4289.46 2|4034.46"_s;
    const auto merged = [this] { return Shown(u"SELECT AY, TNET_UCRET FROM TBLFPUAN WHERE SICILNO = '1009'"_s); };
    EXPECT_EQ(merged(), owed);
    RunTool(115, u"Ay=1"_s);
    EXPECT_EQ(Number(u"SELECT TUTAR_1 FROM BANKA WHERE SICILNO = '1009'"_s), 4289.46);
    // The tax base includes both differences. Older merges didn't record their month in YEDEK16, so that is tested,
    // too.
    for (int look = 0; look < 2; ++look) {
        for (const int program : {112, 113}) EXPECT_TRUE(Print(program).contains(u"163.100,00")) << program;
        // Negating the column makes the second round read rows without a valid month. The negation
        // at the end of that round restores the values for the merge below.
        Do("UPDATE TBLFPUAN SET YEDEK16 = -YEDEK16");
    }

    // Merging January again while February's difference is merged too must change neither. The tax
    // stays at 20,000 + 765 + 1,020 = 21,785.
    RunTool(117, u"Ay=1"_s, {mrYes, mrYes, mrOk});
    EXPECT_EQ(merged(), owed);
    EXPECT_EQ(Shown(u"SELECT GV_MAT, GV_KUM FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 3"_s), u"163100|21785");
}

// The wage of February takes 1009 into the second tax bracket.
TEST_F(Difference, LaterPaymentKeepsMergedTax) {
    // After the merge the base is 152,550, still within the first bracket. The payment is made in
    // March, when the base is beyond it, but must use the 15 % of the merge; at 20 % it would be
    // 2,017.23.
    Do("UPDATE TBLSICILAY SET GV_MAT = 150000, GV_KUM = 20000 WHERE AY = 2 AND SICILNO = '1009'");
    Merge();
    NextMonth();
    RunTool(115, u"Ay=1"_s);
    EXPECT_EQ(
        Shown(
            u"SELECT SICILNO, TUTAR_1 + TUTAR_2 + TUTAR_3 + TUTAR_4 FROM BANKA WHERE SICILNO IN ('1007', '1009') ORDER BY 1"_s),
        u"1007|1275 1009|2144.73");
}

// In March 1009 is in the second tax bracket, so 20 % of the 2,550 are withheld.
TEST_F(Difference, GoingBackBeforeMergeKeepsMergedTax) {
    NextMonth();
    Do("UPDATE TBLSICILAY SET GV_MAT = 170000, GV_KUM = 23000 WHERE AY = 3 AND SICILNO = '1009'");
    RunTool(117, u"Ay=1"_s, {mrYes, mrOk});
    // February lies before the merge made in March. Payment and window must still show that
    // merge's tax: 3,000 less 450, 510 and 22.77 is 2,017.23.
    GoBackTo({2025, 2});
    RunTool(115, u"Ay=1"_s);
    EXPECT_EQ(Number(u"SELECT TUTAR_1 FROM BANKA WHERE SICILNO = '1009'"_s), 2017.23);
    TFarkPuantajForm& form = OpenForEmployee(u"1009"_s, u"1"_s);
    EXPECT_EQ(form.odenecek->AsFloat(), 2017.23);
}

// In March both 1009 and 1003 get a second raise for January.
TEST_F(Difference, SecondRaisePaysOnlyWhatFirstMergeDidNot) {
    const std::vector<double> before = Bases();
    Merge();
    NextMonth();
    Do("UPDATE TBLSICILAY SET UCRETI = UCRETI + 3000 WHERE SICILNO = '1009' AND AY = 3; UPDATE TBLSICILAY SET NETI = "
       "38000 WHERE ISYERI = '01' AND SICILNO = '1003' AND AY = 3");
    const QString base = u"SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 3"_s;
    const double carried = Number(base);
    // 1009's March row already carries the first merge, so its growth from here on is that of the
    // second merge alone.
    EXPECT_TRUE(RunTool(117, u"Ay=1"_s, {mrYes, mrYes, mrOk}).contains(u"önce 110 numaralı"));
    // A run that selects nobody doesn't count as a new calculation, so the window must still
    // refuse entry afterwards. Only the real run below opens it.
    EXPECT_TRUE(RunTool(110, u"Ay=1 Bashes=ZZZ"_s).contains(u"Seçiminize uyan personel yok; fark hesaplanmadı."));
    OpenForEmployee(u"1009"_s, u"1"_s, false).Close();
    // The second run must subtract only what was merged, not the result of the first run as well.
    for (int run = 0; run < 2; ++run) RunTool(110, u"Ay=1"_s, {mrYes, mrOk});
    TFarkPuantajForm& form = OpenForEmployee(u"1009"_s, u"1"_s, true);
    EXPECT_EQ(dynamic_cast<TZelEdit&>(*form.FindComponent(u"toplam_isci"_s)).AsFloat(), 31255.5 + 3000 + 3000);
    form.Close();
    RunTool(117, u"Ay=1"_s, {mrYes, mrOk});
    RunTool(115, u"Ay=1"_s);
    // Only the new part is paid: 1003 gets 38,000 - 37,000, 1009 the second 3,000 after
    // deductions, and 1007 nothing, as he got no second raise.
    EXPECT_EQ(
        Shown(u"SELECT SICILNO, ROUND(TUTAR_1, 1) FROM BANKA WHERE SICILNO IN ('1003', '1007', '1009') ORDER BY 1"_s),
        u"1003|1000 1007|0 1009|2144.7");
    EXPECT_NEAR(Number(base) - carried, 2550, 0.001);

    GoBackTo({2025, 1});
    User.Box(mrYes);  // asked since this month was closed before
    // Closing January and February again must bring back both merges once each: 2,550 on top of
    // the carried tax base and twice 3,000 in January's premium base.
    for (int month = 1; month < 3; ++month) NextMonth();
    EXPECT_NEAR(Number(base) - carried, 2550, 0.001);
    EXPECT_NEAR(Bases()[1] - before[1], 6000, 0.001);
}

// A server's own function sees only the month's lines, not the differences already paid. 1009 first got 100 a day more,
// and now 200.
TEST_F(Difference, PaidDifferenceIsSubtractedWithServerFunctionToo) {
    Merge();
    NextMonth();
    // Pays 200 per unit of line[9], the days. The lines of 1009 come to 5,000, 800 and 200, and
    // subtracting the 2,500, 400 and 100 already merged leaves the same amounts again.
    const auto raise = [](std::span<const Variant> line, EmbeddedReader&) {
        return Variant(line[1].ToText() == u"1009" ? 200 * line[9].ToDouble() : 0.0);
    };
    const auto own = SetPayrollFunction(u"TUTARHESAPLA", raise);
    RunTool(110, u"Ay=1"_s, {mrYes, mrOk});
    // The former function is put back before the check, so that a failure can't leave the
    // replacement in place for other tests.
    SetPayrollFunction(u"TUTARHESAPLA", own);
    EXPECT_EQ(
        Shown(
            u"SELECT SIRA_NO, TUTAR FROM TBLFPUANTAJ WHERE SICILNO = '1009' AND AYICI = 0 AND TUTAR > 0 ORDER BY 1"_s),
        u"1|2500 2|400 3|100");
}

TEST_F(Difference, MergeSurvivesReopeningAndClosingMonth) {
    const std::vector<double> before = Bases();
    // A bonus far above the premium ceiling, which the next two months still owe premiums on.
    Do("DELETE FROM TBLFPUANTAJ WHERE SICILNO = '1008' AND TIP = 2; INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, "
       "AYICI, TIP, SIRA_NO, TUTAR) VALUES ('01', '1008', 2025, 1, 0, 2, 5, 300000)");
    Merge();
    const auto carried = [this] { return Shown(u"SELECT * FROM TBLFK5510M80SARKAN"_s); };
    const QString excess = carried();
    EXPECT_FALSE(excess.isEmpty());
    // January is now open again, although its difference was merged in February. Another merge
    // must be refused with the name of that month. Closing January then has to restore the bases
    // and the carried premiums once, not twice.
    GoBackTo({2025, 1});
    EXPECT_TRUE(
        RunTool(117, u"Ay=1 Yil=2025"_s, {mrYes, mrYes, mrOk}).contains(u"Şubat 2025 döneminde birleştirilmiş"));
    User.Box(mrYes);  // asked since this month was closed before
    NextMonth();
    ExpectBasesGrewBy(before, {2550, 3000, 1275});
    EXPECT_EQ(carried(), excess);
}

// January of 1009 is corrected after the merge. Its tax base reaches a higher bracket, so the difference is taxed more.
TEST_F(Difference, CorrectedTaxBaseNeedsNewMerge) {
    const CompanyMonth january{{2025, 1}, u"01"_s};
    Merge();
    GoBackTo(january);
    Do("UPDATE TBLPUANTAJ SET TUTAR = 200000 WHERE SICILNO = '1009' AND AY = 1 AND TIP = 1 AND SIRA_NO = 5");
    User.Box(mrYes);  // asked since this month was closed before
    NextMonth();
    // The difference lines themselves are unchanged. The employee is listed because the correction
    // of January changes the tax on them, and a new merge clears the list.
    EXPECT_EQ(ChangedSinceMerge(january, january.Shifted(1)), QStringList{u"1009"_s});
    Merge(true);
    EXPECT_EQ(ChangedSinceMerge(january, january.Shifted(1)), QStringList());
}

// The difference of 1007, who left in January, is merged in March.
TEST_F(Difference, LaterMergeSurvivesClosingMonthOfExitAgain) {
    NextMonth();
    const std::vector<double> before = Bases();
    RunTool(117, u"Ay=1 Yil=2025"_s, {mrYes, mrOk});
    // Compared with itself rather than with a fixed amount: whatever the merge in March added to
    // the card must still be there after January is closed again.
    const double merged = Bases()[2] - before[2];
    EXPECT_GT(merged, 0);
    GoBackTo({2025, 1});
    User.Box(mrYes);  // asked since this month was closed before
    NextMonth();
    EXPECT_NEAR(Bases()[2] - before[2], merged, 0.001);
}

// Three merges must fail: one for a month without a calculation, one whose statement breaks
// midway, and one by a user whose rights start on 1 February. None may leave anything in the
// bases, in FARKDEVIR or in the totals.
TEST_F(Difference, FailedMergeChangesNothing) {
    const std::vector<double> before = Bases();
    EXPECT_TRUE(RunTool(117, u"Ay=2"_s, {mrYes, mrOk}).contains(u"Şubat 2025 için fark hesabı yapılmamış."));
    Break(u"INTO FARKDEVIR"_s);
    EXPECT_TRUE(Merge().contains(u"Fark vergisi birleştirilemedi; hiçbir kayıt değişmedi. Nedeni:"));
    Allow(117, {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'}, EncodeDate(2025, 2, 1));
    EXPECT_FALSE(Merge().contains(u"Disk dolu"));
    ExpectBasesGrewBy(before, {0, 0, 0});
    EXPECT_EQ(Shown(u"SELECT AY FROM FARKDEVIR UNION ALL SELECT AY FROM TBLFPUAN"_s), u"");
}

TEST_F(Difference, TaxGoesToCompanyThatEmployeeEnteredLast) {
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"FARKISLEMISICILNOKONTROL"_s, {});
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILAY"_s, u"TBLSICILEK"_s})
        CopyRows(Driver(), table, u"SICILNO"_s, u"'1007'"_s, u"ISYERI = '02' AND SICILNO = '1002'"_s);
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) VALUES ('02', '1007', '2025-01-16')");
    const std::vector<double> before = Bases();
    Merge();
    ExpectBasesGrewBy(before, {2550, 3000, 0});
    EXPECT_EQ(Number(u"SELECT GV_MAT FROM TBLSICILAY WHERE ISYERI = '02' AND SICILNO = '1007'"_s), 1275);
}

TEST_F(Difference, ReclosingMonthRestoresMergeInTaxingCompany) {
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"FARKISLEMISICILNOKONTROL"_s, {});
    Company->MerkezMi = true;
    Company->ZelSessionAyarla(true);
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILAY"_s, u"TBLSICILEK"_s})
        CopyRows(Driver(), table, u"SICILNO"_s, u"'1007'"_s, u"ISYERI = '02' AND SICILNO = '1002'"_s);
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) VALUES ('02', '1007', '2025-01-16')");
    // Sets the company back to January and closes it once more. The visit has to last until the
    // closing is done, since that must run within the given company.
    const auto closeJanuaryOf = [this](const QString& company) {
        Change(Sql(u"UPDATE TBLSIRKET SET SIMDIKIAY = 1, IZINAY = 1 WHERE ISYERI = %1", company));
        const InCompany visit(company);
        BatchRun run(MonthTransferJob());
        ASSERT_TRUE(SirketDevret(run, CompanyMonth::Current(company), NewLines::ThirtyDays, true));
    };
    // Company 02 must have reached February before the merge, because the merge writes to its row
    // for that month. Closing both companies again later rebuilds these rows, and the 1,275 must
    // be back in company 02.
    closeJanuaryOf(u"02"_s);
    const std::vector<double> before = Bases();
    Merge();
    for (const QString& company : {u"01"_s, u"02"_s}) closeJanuaryOf(company);
    ExpectBasesGrewBy(before, {2550, 3000, 0});
    EXPECT_EQ(Number(u"SELECT GV_MAT FROM TBLSICILAY WHERE ISYERI = '02' AND SICILNO = '1007' AND AY = 2"_s), 1275);
}

TEST_F(Difference, WindowPaysEnteredHoursByRaise) {
    TFarkPuantajForm& form = OpenForEmployee(u"1009"_s);
    EXPECT_EQ(form.UcretFarki->AsFloat(), 3000);
    EXPECT_EQ(form.odenecek->AsFloat(), 2144.73);
    const auto shown = [&](const QString& name) {
        return dynamic_cast<TZelEdit&>(*form.FindComponent(name)).AsFloat();
    };
    EXPECT_EQ(shown(u"toplam_isci"_s), 31255.5 + 3000);
    EXPECT_NEAR(form.kum_gv_mat->AsFloat(), 31255.5 * 0.85 + 2550, 0.011);

    // Leaving a line by Tab keeps its amount. Hours of overtime are paid by the raise alone, also when they are entered
    // again.
    for (int field = 0; field < 3; ++field) Press("Tab");
    // The 10 hours replace the 20. They are worth 200, or 20 an hour; adding them to the first
    // entry would give 600. January's own wage and overtime line must stay untouched.
    for (const char* hours : {"20", "10"}) {
        form.sira_no->SetFocus();
        form.sira_no->SelectAll();
        Type(u"5"_s);
        Press("Tab");
        Type(QString::fromUtf8(hours));
        Press("F5");
    }
    EXPECT_EQ(Shown(u"SELECT SIRA_NO, TUTAR FROM TBLFPUANTAJ WHERE SICILNO = '1009' AND TUTAR > 0"_s),
              u"1|2500 2|400 3|100 5|200");
    EXPECT_EQ(Number(u"SELECT UCRETI FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 1"_s), 26005.5);
    EXPECT_EQ(Line(u"1009"_s, 1, 5), u"0|0|0");
    KeepPicture(form, "difference_entry");
    form.Close();
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000 WHERE SICILNO = '1009'");
    EXPECT_EQ(OpenForEmployee(u"1009"_s).UcretFarki->AsFloat(), 0) << "a new exchange rate is no raise";
}

// Overtime that January missed can't be paid by a raise when there is none, so the clerk must enter the amount.
TEST_F(Difference, WindowAsksForAmountOfHoursWithoutRaise) {
    // Takes the fixture's raise back, so there is no hourly rate to pay the 8 hours by. Tab must
    // then lead to the amount box, with a note that asks for the amount.
    Do("UPDATE TBLSICILAY SET UCRETI = UCRETI - 3000 WHERE SICILNO = '1009' AND AY = 2");
    TFarkPuantajForm& form = OpenForEmployee(u"1009"_s);
    for (int field = 0; field < 3; ++field) Press("Tab");
    form.sira_no->SetFocus();
    form.sira_no->SelectAll();
    Type(u"5"_s);
    Press("Tab");
    Type(u"8"_s);
    Press("Tab");
    EXPECT_TRUE(form.tutar->Focused());
    EXPECT_TRUE(NoteAt(*form.tutar).contains(u"tutarı kendiniz yazınız"));
}

TEST_F(Difference, TaxBaseOfEmployeeWhoLeftLastYearIsReset) {
    // The date of 1900 must not count as an exit last year, so opening the window leaves the base
    // of 5 alone. After an exit on 31 December 2024 the old year's base is reset to 0 by opening
    // the window.
    Do("UPDATE TBLSICIL SET CIKISTAR = '1900-01-01', SICGV_MAT = 5 WHERE SICILNO = '1007'");
    OpenForEmployee(u"1007"_s).Close();
    EXPECT_EQ(Bases()[2], 5);
    Do("UPDATE TBLSICIL SET CIKISTAR = '2024-12-31', SICGV_MAT = 300000 WHERE SICILNO = '1007'");
    TFarkPuantajForm& form = OpenForEmployee(u"1007"_s);
    EXPECT_FALSE(form.tutar->Enabled());
    EXPECT_EQ(form.UcretFarki->AsFloat(), 3000);
    form.Close();
    EXPECT_EQ(Bases()[2], 0);
    Do("UPDATE TBLSICIL SET SICUCRETI = NULL WHERE SICILNO = '1007'");
    EXPECT_EQ(OpenForEmployee(u"1007"_s).UcretFarki->AsFloat(), 0) << "a card without a wage is no pay cut";

    Merge();
    // The base on the card now equals the merged difference, so it belongs to this year, and
    // opening the window must not reset it.
    Do("UPDATE TBLSICIL SET SICGV_MAT = 1275 WHERE SICILNO = '1007'; UPDATE TBLFPUAN SET TGV_MAT_HES = 1275");
    OpenForEmployee(u"1007"_s).Close();
    EXPECT_EQ(Bases()[2], 1275);
}

// The first bracket ended at 110,000 in 2024 and reaches to 158,000 in 2025.
TEST_F(DifferenceOfLastYear, IsTaxedByThisYearsBrackets) {
    CloseMonthAndRaise(12);
    // 120,000 is beyond the first bracket of 2024 but within that of 2025. The tax on 2,550 must
    // therefore be 382.50, also after a second merge.
    Do("UPDATE TBLSICILAY SET GV_MAT = 120000, GV_KUM = 18000 WHERE SICILNO = '1009' AND AY = 1");
    RunTool(110, {});
    RunTool(117, {}, {mrYes, mrOk});
    EXPECT_EQ(January(), u"122550|18382.5");
    RunTool(117, {}, {mrYes, mrYes, mrOk});
    EXPECT_EQ(January(), u"122550|18382.5");

    GoBackTo({2024, 12});
    User.Box(mrYes);  // asked since this month was closed before
    NextMonth();
    // Closing December again builds January's row anew, so the 120,000 set by hand are gone and
    // only the merged difference is left.
    EXPECT_EQ(January(), u"2550|382.5");
}

TEST_F(DifferenceOfLastYear, CountsInYearInWhichLeaverReturns) {
    for (const char* table : {"TBLSICIL", "TBLGIRCIK"})
        Change(Sql(u"UPDATE %1 SET CIKISTAR = '2024-12-15' WHERE SICILNO = '1007'", Raw(QString::fromLatin1(table))));
    CloseMonthAndRaise(12);
    Do("UPDATE TBLSICIL SET SICUCRETI = 33000 WHERE SICILNO = '1007'");
    RunTool(110, u"Ay=12 Yil=2024"_s);
    RunTool(117, u"Ay=12 Yil=2024"_s, {mrYes, mrOk});
    InWindow(192, [](TForm&) {
        Fill({"1007", "10012025"});
        Press("F5");
    });
    const double merged = Number(u"SELECT SUM(TGV_MAT_HES) FROM TBLFPUAN WHERE SICILNO = '1007'"_s);
    EXPECT_GT(merged, 0);
    // He left in 2024 and returns on 10 January 2025. His row for 2025 must start with the merged
    // base, although the difference is for December.
    EXPECT_NEAR(Number(u"SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '1007' AND YIL = 2025"_s), merged, 0.001);
}

TEST_F(DifferenceOfLastYear, CannotBeMergedAgainInNextYear) {
    CloseMonthAndRaise(11);
    // The merge is made in December, so it belongs to the tax base of 2024. In January it can't be
    // repeated, and neither base nor tax may be carried into the new year.
    Do("UPDATE TBLSICILAY SET GV_MAT = 300000, GV_KUM = 50000 WHERE SICILNO = '1009' AND AY = 12");
    RunTool(110, {});
    RunTool(117, {}, {mrYes, mrOk});
    NextMonth();
    EXPECT_THAT(RunTool(117, u"Ay=11 Yil=2024"_s, {mrYes, mrYes, mrOk}).toStdString(),
                testing::HasSubstr("Aralık 2024 döneminde birleştirilmiş"));
    EXPECT_EQ(January(), u"0|0");
}
