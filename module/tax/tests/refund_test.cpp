/*
 * Checks the refunds for expense receipts under the rules of two years: 2004, with a deduction
 * from the tax base, and 2007, with a table of rates. Refunds moves the parameters to the wanted
 * year, and the derived fixtures enter one employee's receipts and the refunds already settled.
 * The tests then run payrolls, summaries and envelopes on these figures. What was settled before
 * is stored in TBLPUAN, while the open part's share follows from her tax, so a changed wage also
 * changes the expected refund.
 */
#include "framework/controls/dbn_edit.h"
#include "framework/controls/db_number.h"
#include "module/tax/refund/f_ay_mah.h"
#include "module/tax/refund/f_cal_odm.h"
#include "module/tax/refund/f_gen_ind_bord.h"
#include "module/tax/refund/f_top_kalid.h"
#include "module/tax/refund/frm_gid_ind_zarf_new.h"
#include "module/tax/refund/frm_rv_iade.h"
#include "module/tax/refund/ozel_gider_par.h"
#include "module/tax/tests/tax_desktop.h"

namespace {

// Refunds are offset against the income tax from February on. This tax is always 15 per cent.
QString SetLawOfYearSql(int year) {
    // The first bracket ends at 1,000,000, far above the wages used here, which keeps the tax at
    // 15 per cent. The text ends with a semicolon, because the constructor appends each fixture's
    // own statements to it.
    return Sql(
        u"UPDATE TBLGLOB SET YIL = %1, OZIND_MAHSUP_YIL = %1, OZIND_MAHSUP_AY = 2, OZELINDORAN = 35, "
        "OZIND_DAMGA = 'E', OZIND_DAMGA_ORAN = 6, ASG_UCRET = 100, SSK_TAB = 100 WHERE YIL = 2021; "
        "UPDATE TBLGELIR SET YIL = %1, DEGER1 = 1000000 WHERE YIL = 2021; "
        "UPDATE TBLOZGELIR SET YIL = %1, DEGER1 = 1000000 WHERE YIL = 2022; "
        "UPDATE TBLVERGIIADE SET YIL = %1, DEGER1 = 3300, ORAN1 = 8, DEGER2 = 6600, ORAN2 = 6 WHERE YIL = 2021; "
        "UPDATE TBLSICIL SET GIRISTAR = '2000-01-01', GOREVI = 'USTA'; ",
        year);
}

class Refunds : public TaxDesktop {
protected:
    // The base class is constructed before `year_` is set, so its arguments must use the parameter
    // `year`.
    Refunds(int year, const QString& values) : TaxDesktop({year, 3}, SetLawOfYearSql(year) + values), year_(year) {}

    void AddStoredRefund(int month, int part, double refund, double stamp) {
        // A `part` of 0 stands for the last part of the month, a higher number for an earlier,
        // closed one.
        Change(
            Sql(u"INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TVI_MAT, TVIDVTUT) VALUES ('01', '1001', %1, "
                "%2, %3, %4, %5)",
                year_, month, part, refund, stamp));
    }
    void SetExit(const QString& day) { Change(Sql(u"UPDATE TBLSICIL SET CIKISTAR = %1", day)); }

    const int year_;
};

// A third of the receipts of 60,000 is less than 35 per cent of 100,000. So the tax on 20,000 is refunded: 3,000. Of
// this 1,000 are settled, 200 of them in an earlier part of March. The open part offsets another 1,275, as much as her
// tax.
class Refunds2004 : public Refunds {
protected:
    Refunds2004()
        : Refunds(2004,
                  u"UPDATE TBLSICILAY SET FATTUT = 60000, OZELINDMAT = 100000, OZELINDGV = 15000, KALANIND = "
                  "1000; UPDATE TBLPUANTAJ SET TUTAR = 10000; UPDATE TBLSIRKET SET AYFLAG = 0"_s) {
        AddStoredRefund(2, 0, 800, 5);
        AddStoredRefund(3, 1, 200, 1);
    }
};

// March shows the stored 200 and the open part's 1,275, together 1,475. The stamp tax of 6 per
// thousand on it is 8.85, rounded to 9, so 1,466 are paid out. 3,000 - 800 - 1,475 = 725 remain.
TEST_F(Refunds2004, PayrollsShowTheDeductionAndThePaidRefund) {
    const QString deduction = u"1|AYŞE ÇAĞ|100.000|15.000|60.000|20.000|35.000|20.000|80.000|12.000|3.000"_s;
    auto& form = Open<TF_GenIndBord>(164);
    QStringList rows = Report(form, "164-2004");
    EXPECT_EQ(rows.value(4), u"Dönemi : 3 / 2004");
    EXPECT_EQ(rows.value(11), deduction + u"|800|1.475|9|1.466|725"_s);
    // The first ten characters are the number, the name and the separator between them. With a
    // single employee the rest of her row is also the total.
    EXPECT_EQ(rows.value(12), u"|Toplam"_s + rows.value(11).mid(10));
    form.C_Odm->SetChecked(false);
    EXPECT_EQ(Report(form).value(11), deduction);

    EXPECT_THAT(Report(Open<TF_GenIndBord>(165)), SizeIs(12));
    // She now leaves in the open month, so the remaining 725 are paid out at once, less 4 of stamp
    // tax.
    SetExit(u"2004-03-31"_s);
    auto& leavers = Open<TF_GenIndBord>(165);
    EXPECT_EQ(leavers.Baslik->Text(), u"Ölen/Emekli/Çıkan Bordrosu");
    EXPECT_EQ(Report(leavers, "165-2004").value(11), deduction + u"|2.275|725|4|721"_s);
}

// Each summary shows another section of the same 3,000. Once she leaves in March, that month takes
// the whole remainder of 2,200 instead of 1,475. Of this, program 169 shows only the 725 that go
// beyond the offset.
TEST_F(Refunds2004, SummariesAddUpToTheRefund) {
    EXPECT_EQ(Report(Open<TF_TopKalid>(166), "166").value(9), u"1001|AYŞE ÇAĞ|3.000|800|2.200|1.475|725");
    QStringList rows = Report(Open<TF_AyMah>(167), "167");
    EXPECT_THAT(rows.mid(8),
                EqualRows({u"Sicil No|Adı Soyadı|Toplam İade|Şubat|Mart|Mahsup Edilen|Kalan İade"_s,
                           u"1001|AYŞE ÇAĞ|3.000|800|1.475|2.275|725"_s, u"Toplam||3.000|800|1.475|2.275|725"_s}));
    EXPECT_EQ(Report(Open<TF_CalOdm>(168), "168").value(9), u"1001|AYŞE ÇAĞ|1.475|9|1.466");
    EXPECT_EQ(Report(Open<TF_CalOdm>(169)).value(9), u"Toplam||0|0|0");

    SetExit(u"2004-03-31"_s);
    EXPECT_EQ(Report(Open<TF_TopKalid>(166)).value(9), u"1001|AYŞE ÇAĞ|3.000|800|2.200|2.200|0");
    EXPECT_EQ(Report(Open<TF_AyMah>(167)).value(9), u"1001|AYŞE ÇAĞ|3.000|800|2.200|3.000|0");
    EXPECT_EQ(Report(Open<TF_CalOdm>(169), "169").value(9), u"1001|AYŞE ÇAĞ|725|4|721");
    Write(u"UPDATE TBLGLOB SET OZIND_DAMGA = 'H'");
    EXPECT_EQ(Report(Open<TF_CalOdm>(169)).value(9), u"1001|AYŞE ÇAĞ|725|0|725");
    // An exit in the same month of another year must not count as one in the open month.
    SetExit(u"2005-03-31"_s);
    EXPECT_EQ(Report(Open<TF_CalOdm>(169)).value(9), u"Toplam||0|0|0");
}

// Ten per cent of 100,000 is less than a third of the receipts, so the refund drops to 15 per cent
// of 10,000. Offsetting now starts in April, so March adds nothing to the 1,000 already settled.
TEST_F(Refunds2004, ChangedParametersApplyAtOnce) {
    auto& form = Open<TOzel_gider_par>(27);
    KeepPicture(form, "27");
    for (const QString& value : {u"10"_s, u"4"_s}) {
        Type(value);
        Press("Tab");
    }
    form.ozind_damga_oran->SetFocus();
    Press("Tab");
    EXPECT_EQ(form.ActiveControl(), form.OzGidInd);
    EXPECT_EQ(Read(u"SELECT AY, OZIND_MAHSUP_AY FROM TBLGLOB WHERE OZELINDORAN = 10"), u"3|4");
    // The parameters held in memory must have changed as well, not only the row in the database.
    EXPECT_EQ(Amount(MirMainForm->GetGlobalQueries().Glob(), u"OZELINDORAN"), 10);
    EXPECT_EQ(Report(Open<TF_AyMah>(167)).value(9), u"1001|AYŞE ÇAĞ|1.500|1.000|500");
}

// The month is taxed by this year's brackets, but the refund is calculated by last year's.
TEST_F(Refunds2004, PaymentIsLimitedToTheRemainingRefund) {
    // KALANIND includes the 200 of the earlier part of March, so 2,700 were settled before this
    // month. The tax would allow 1,275, but only 100 are left for the open part.
    Write(u"UPDATE TBLGELIR SET DEGER1 = 50000; UPDATE TBLSICILAY SET KALANIND = 2900");
    EXPECT_EQ(Report(Open<TF_TopKalid>(166)).value(9), u"1001|AYŞE ÇAĞ|3.000|2.700|300|300|0");
}

// The parameters still name the year before, for which they were entered.
TEST_F(Refunds2004, RefundsOfEarlierYearsAreNotCounted) {
    // Offsetting from an earlier year on adds a column for January. The 999 stored for 2003 must
    // not appear in it or in February.
    Write(u"UPDATE TBLGLOB SET OZIND_MAHSUP_YIL = 2003");
    Write(u"INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TVI_MAT) VALUES ('01', '1001', 2003, 2, 0, 999)");
    EXPECT_EQ(Report(Open<TF_AyMah>(167)).value(9), u"1001|AYŞE ÇAĞ|3.000|0|800|1.475|2.275|725");
}

TEST_F(Refunds2004, ParameterWindowReopensWithItsWidth) {
    auto& first = Open<TOzel_gider_par>(27);
    const int width = first.Width();
    first.Close();
    Settle();
    EXPECT_EQ(Open<TOzel_gider_par>(27).Width(), width);
}

// The refund is 8 per cent of 3,300 and 6 per cent of 1,700, together 366. Of this 100 are settled, 20 of them in an
// earlier part of March. Her tax in the open part is 30.60.
class Refunds2007 : public Refunds {
protected:
    Refunds2007()
        : Refunds(2007,
                  u"UPDATE TBLSICILAY SET FATTUT = 5000, OZELINDMAT = 8000, OZELINDGV = 1200, KALANIND = 100; "
                  "UPDATE TBLPUANTAJ SET TUTAR = 240"_s) {
        AddStoredRefund(1, 0, 50, 0);
        AddStoredRefund(2, 0, 30, 0);
        AddStoredRefund(3, 1, 20, 0);
    }
};

// March is 20 + 30.60 = 50.60, which leaves 366 - 50 - 30 - 50.60 = 235.40. Company 02 is still in
// February and therefore has no column for March.
TEST_F(Refunds2007, PayrollHasEachCompanyInItsOwnMonth) {
    Grow(1);
    Write(u"UPDATE TBLSICILAY SET FATTUT = 0 WHERE SICILNO <> '1001'");
    AddSecondCompany();
    Write(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'; UPDATE TBLSICILAY SET AY = 2 WHERE ISYERI = '02'");
    auto& form = Open<TfrmRVIade>(164);
    form.sirket2->SetText(u"02"_s);
    form.CB_Gov->SetChecked(true);
    const QStringList rows = Report(form, "164-2007");
    const QString figures = u"8.000,00|5.000,00|5.000,00|366,00|50,00|30,00|50,60|235,40"_s;
    EXPECT_THAT(
        rows.mid(10, 5),
        EqualRows({u"1|AYŞE ÇAĞ|USTA|"_s + figures, u"|Toplam||"_s + figures, {}, {}, u"Ünvanı : İKİNCİ LTD."_s}));
    EXPECT_EQ(rows.last(), u"|Toplam||8.000,00|5.000,00|5.000,00|366,00|50,00|0,00|266,00");

    form.sicilno1->SetText(u"YOK"_s);
    EXPECT_THAT(Report(form), IsEmpty());
}

// Closing the part stores 30.60, the tax on the fixture's wage of 240. The tax on 30,000 then
// exceeds what is left, so the open part pays only 255.40. Together these are the 286 shown for
// March.
TEST_F(Refunds2007, SecondPartOfMonthPaysTheRemainingRefund) {
    Write(u"DELETE FROM TBLPUAN WHERE AY = 3; UPDATE TBLSICILAY SET KALANIND = 80");
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    ReloadCompanyPeriod();
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 30000 WHERE AYICI = 0 AND SIRA_NO = 1");
    EXPECT_EQ(Report(Open<TfrmRVIade>(164)).value(10),
              u"1|AYŞE ÇAĞ|8.000,00|5.000,00|5.000,00|366,00|50,00|30,00|286,00|0,00");
    EXPECT_EQ(Read(u"SELECT TVI_MAT FROM TBLPUAN WHERE AY = 3 AND AYICI = 1"), u"30.6");
}

// The program is run by its number, because the menu offers it only until 2004.
TEST_F(Refunds2007, RefundIsCalculatedByTheRefundTable) {
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 235.29");  // the tax on it is 30
    MirMainForm->RunProgram(*FindProgram(166));
    Settle();
    EXPECT_EQ(Report(dynamic_cast<TF_TopKalid&>(*Screen().ActiveForm())).value(9),
              u"1001|AYŞE ÇAĞ|366,00|80,00|286,00|50,00|236,00");
}

// She left before the open month and has no monthly record, so the receipts come from her master
// record in TBLSICIL. February takes 366 - 50 = 316.
TEST_F(Refunds2007, LeaverGotTheRemainingRefundInHisLastMonth) {
    SetExit(u"2007-02-15"_s);
    Write(u"DELETE FROM TBLSICILAY; UPDATE TBLSICIL SET SICFATTUT = 5000, SICOZELINDMAT = 8000");
    EXPECT_THAT(Report(Open<TfrmRVIade>(164)), IsEmpty());
    EXPECT_EQ(Report(Open<TfrmRVIade>(165), "165-2007").value(10),
              u"1|AYŞE ÇAĞ|8.000,00|5.000,00|5.000,00|366,00|50,00|316,00|0,00");
}

// One employee in each company keeps her receipts, which gives two envelopes of seven lines. In
// company 02 a fifth of 5,000 is left, and 8 per cent of 1,000 are 80.
TEST_F(Refunds2007, OnlyEmployeesWithReceiptsGetEnvelopes) {
    Grow(1);
    AddSecondCompany();
    Write(
        u"UPDATE TBLSICILAY SET FATTUT = 0 WHERE SICILNO <> '1001'; UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = "
        "'02'; UPDATE TBLSICILAY SET AY = 2, FATTUT = FATTUT / 5 WHERE ISYERI = '02'");
    auto& form = Open<TfrmGidIndZarfNew>(205);
    form.sirket2->SetText(u"02"_s);
    QStringList lines = Report(form, "205");
    for (QString& line : lines) line = line.simplified();
    ASSERT_THAT(lines, SizeIs(14));
    EXPECT_THAT(lines.mid(0, 7),
                EqualRows({u"DENEME A.Ş."_s, u"Sicil No : 1001"_s, u"Adı Soyadı : AYŞE ÇAĞ"_s,
                           u"2006 Yılı Özel İndirim Matrahı 8.000,00"_s, u"2006 Yılı Özel İndirim Vergisi 1.200,00"_s,
                           u"Harcama Belgeleri Toplamı 5.000,00"_s, u"Özel Gider İndirimi 366,00"_s}));
    EXPECT_EQ(lines.last(), u"Özel Gider İndirimi 80,00");
}

}  // namespace
