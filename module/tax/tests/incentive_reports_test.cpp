/*
 * Runs the tax incentive reports on a small test company and compares cells of the results with
 * figures that can be recalculated by hand. A typical test changes the database by SQL, opens a
 * form by its program number, runs it and reads rows whose cells are separated by `|`. Research
 * prepares its employees in the constructor and adds helpers that read the workbook of program
 * 243. Steps within a test build on the data left by earlier ones, so their order matters.
 */
#include "framework/controls/zel_combo_box.h"
#include "module/tax/reports/arge_gv_rapor_form.h"
#include "module/tax/reports/arge_rapor_form.h"
#include "module/tax/reports/gv_fark_rapor_form.h"
#include "module/tax/reports/khk687_terkin_tutari_rap_form.h"
#include "module/tax/reports/khk687_ucret_tesvik_tutar_hes_rap_form.h"
#include "module/tax/tests/tax_desktop.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/opened_documents.h"

namespace {

using IncentiveReports = TaxDesktop;

// Columns count from 1 and `last` is included, so Cells(row, 7, 12) gives six cells.
// QString::section counts from 0.
QString Cells(const QString& row, int first, int last) { return row.section(u'|', first - 1, last - 1); }

TEST_F(IncentiveReports, Decree687RemitsTheTaxOfTheMinimumWageAtMost) {
    Write(u"UPDATE TBLSIRKET SET SSK_SUBE = '0102', SSK_IL = '034'");
    Grow(3);
    // Two employees must stay out of the list: 200002 lacks the mark for the remission, and 200001
    // has the mark, but neither days nor amounts.
    Write(
        u"UPDATE TBLSICILAY SET KHK687_GV_TERKIN = 'E' WHERE SICILNO <> '200002'; "
        "UPDATE TBLPUANTAJ SET TUTAR = 12000 WHERE SICILNO = '200000'; "
        "UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE SICILNO = '200001'");
    AddSecondCompany();
    auto& list = Open<TKHK687UcretTesvikTutarHesRapForm>(265);
    list.sirket2->SetText(u"02"_s);
    QStringList rows = Report(list, "265");
    EXPECT_THAT(rows.mid(2, 2), EqualRows({u"Yeni Şube Kodu|01"_s, u"Eski Şube Kodu|02"_s}));
    EXPECT_EQ(Cells(rows.value(9), 1, 5), u"1|AYŞE ÇAĞ|10000000146|01|01.09.2015");
    EXPECT_EQ(Cells(rows.value(9), 7, 12), u"30.000,00|25.500,00|2.548,98|1.276,02|0,00|1.276,02");
    EXPECT_EQ(Cells(rows.value(10), 8, 12), u"10.200,00|253,98|1.276,02|0,00|253,98");
    const QString totals = u"60.000,00|35.700,00|2.802,96|2.552,04|0,00|1.530,00"_s;
    EXPECT_EQ(rows.filter(u"Toplam"_s), QStringList(2, u"|||||Toplam|"_s + totals));

    Write(u"UPDATE TBLSIRKET SET GIZLI = 'E' WHERE ISYERI = '02'");
    auto& summary = Open<TKHK687TerkinTutariRapForm>(266);
    summary.sirket2->SetText(u"02"_s);
    EXPECT_THAT(Report(summary, "266").mid(8), EqualRows({u"01|4|2|"_s + totals, u"Toplam|4|2|"_s + totals}));

    Transfer();
    EXPECT_EQ(Read(u"SELECT ROUND(SUM(TKHK687_GV_TERKIN_TUTAR), 2) FROM TBLPUAN WHERE ISYERI = '01'").toDouble(), 1530);

    Write(u"DELETE FROM TBLAYORTASI");
    User.Box(mrOk);
    EXPECT_TRUE(RunReport(Open<TKHK687TerkinTutariRapForm>(266)).Failed);
    EXPECT_THAT(User.Shown, ElementsAre(u"01 iş yerine ait AyOrtasi parametre kaydı bulunamadı"_s));
}

// Ten days in a closed part and twenty in the open one must give the row of an undivided month,
// with the same 1,276.02.
TEST_F(IncentiveReports, Decree687RemitsTheTaxOfAllPartsOfTheMonth) {
    Write(
        u"UPDATE TBLSICILAY SET KHK687_GV_TERKIN = 'E'; "
        "UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 10000 WHERE TIP = 1 AND SIRA_NO = 1");
    ClosePart();
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 20, TUTAR = 20000 WHERE AYICI = 0 AND TIP = 1 AND SIRA_NO = 1");
    const QStringList rows = Report(Open<TKHK687UcretTesvikTutarHesRapForm>(265));
    EXPECT_EQ(Cells(rows.value(9), 6, 12), u"30,00|30.000,00|25.500,00|2.548,98|1.276,02|0,00|1.276,02");
}

// Employee 1001 does research on the company's own site. 200000 does it in a technology zone, without a remission of
// premiums. 200001 does none.
class Research : public TaxDesktop {
protected:
    Research() {
        // Settings written before Grow are shared by the added employees. The statements after it
        // set the three apart.
        Write(
            u"UPDATE TBLHESAPDET SET MADEN = 'A'; UPDATE TBLSICILAY SET ARGE_MUAF_ORAN = 95, YEDEK2_TERKIN = 50; "
            "UPDATE TBLSICIL SET SSK_NO = '0012', GOREVI = 'MÜHENDİS', KOD1 = 'P7'");
        Grow(2);
        Write(
            u"UPDATE TBLSICILAY SET KES_KUM_AY = 1 WHERE SICILNO = '1001'; UPDATE TBLSICILAY SET YEDEK2_TERKIN = 0 "
            "WHERE SICILNO = '200000'; UPDATE TBLPUANTAJ SET TUTAR = 0, DEGER = 0 WHERE SICILNO = '200001'");
    }

    // Fills the caller's workbook instead of returning one, because GoogleTest's ASSERT macros
    // need a function that returns void. A failed ASSERT leaves only this function, so the caller
    // still goes on.
    void ReadForm(Workbook& book) {
        OpenedDocuments opened;
        auto& form = Open<TArgeGVRaporForm>(243);
        ClickOn(*form.RaporBtn1);
        // Without the zone's name the first click opens nothing and moves the focus to the missing
        // field, into which Type then writes.
        EXPECT_EQ(form.ActiveControl(), form.txtTeknolojiGelistirmeBolge);
        EXPECT_THAT(opened.targets, IsEmpty());
        Type(u"Bilişim Vadisi"_s);
        KeepPicture(form, "243");
        form.cbPersonelProjeKoduSaha->SetItemIndex(1);
        ClickOn(*form.RaporBtn1);
        ASSERT_THAT(opened.targets, SizeIs(1));
        ReadWorkbook(opened.targets[0], book);
        Keep(opened.targets[0], "243.xlsx");
    }
    static QString Row(Workbook& book, int sheet, int row, int first, int last) {
        QStringList cells;
        for (int col = first; col <= last; ++col)
            cells.append(book.Sheet(sheet - 1).Value({row - 1, col - 1}).AsText().trimmed());
        return cells.join(u'|');
    }
    // Returns the rows of the researcher in the zone, one from each sheet.
    std::vector<QString> RowsOfResearcher() {
        Workbook book;
        ReadForm(book);
        return {Row(book, 1, 19, 2, 9), Row(book, 2, 3, 2, 16), Row(book, 3, 3, 2, 32)};
    }
};

// The premiums on 30,000 are 300 and 4,200. They stand in the first column of each group for 1001,
// and in the second for 200000, who has no remission of premiums. Of the tax of 1001, 95 per cent
// are remitted: 2,548.98 - 127.45 = 2,421.53.
TEST_F(Research, ReportDividesPremiumsAndTaxes) {
    const QStringList rows = Report(Open<TArgeRaporForm>(246), "246");
    ASSERT_THAT(rows, SizeIs(5));
    EXPECT_EQ(Cells(rows[2], 8, 17), u"30.000,00|0,00|30.000,00|300,00|0,00|300,00|4.200,00|0,00|4.200,00|4.500,00");
    EXPECT_EQ(Cells(rows[2], 25, 30), u"25.500,00|0,00|25.500,00|2.548,98|127,45|2.421,53");
    EXPECT_EQ(Cells(rows[3], 8, 17), u"0,00|30.000,00|30.000,00|0,00|300,00|300,00|0,00|4.200,00|4.200,00|4.500,00");
    EXPECT_EQ(Cells(rows[3], 25, 30), u"25.500,00|0,00|25.500,00|3.825,00|0,00|3.825,00");
    EXPECT_EQ(Cells(rows[4], 25, 30), u"51.000,00|0,00|51.000,00|6.373,98|127,45|6.246,53");
}

TEST_F(Research, ReportsIncludeClosedPartsOfTheMonth) {
    for (const char16_t* bearsStampTax : {u"E", u"H"}) {
        Write(Sql(u"UPDATE TBLHESAPDET SET DV = %1", bearsStampTax));
        const QStringList whole = Report(Open<TArgeRaporForm>(246));
        const std::vector<QString> wholeForm = RowsOfResearcher();
        ClosePart();
        // This empties the open part, so the reports can get the figures only from the closed one.
        Write(u"UPDATE TBLPUANTAJ SET TUTAR = 0, DEGER = 0 WHERE AYICI = 0");
        EXPECT_EQ(Report(Open<TArgeRaporForm>(246)), whole);
        EXPECT_EQ(RowsOfResearcher(), wholeForm);
        // Undoes the division, so that the second round starts from a whole month again.
        BatchRun run({});
        ReopenLastPart(run);
        ReloadCompanyPeriod();
    }
}

// The tax on 60,000 + 25,500 = 85,500 is 70,000 at 15 per cent and 15,500 at 20, together 13,600.
// Less the 9,000 on the earlier 60,000 this leaves 4,600. With the other researcher's 3,825 the
// total is 8,425.
TEST_F(Research, ZoneFormListsResearchersInTheZone) {
    Write(u"UPDATE TBLSICILAY SET KES_KUM_AY = 0, ARGE_GV_MAT = 60000 WHERE SICILNO = '1001'");
    Workbook book;
    ReadForm(book);
    EXPECT_EQ(Row(book, 1, 2, 1, 1), u"DENEME A.Ş. FİRMASININ BİLİŞİM VADİSİ BÜNYESİNDE");
    EXPECT_EQ(Row(book, 1, 20, 1, 9), u"2|AYŞE ÇAĞ|0012|MÜHENDİS|MÜHENDİS|P7|MÜHENDİS|30|30");
    EXPECT_TRUE(Row(book, 1, 22, 1, 1).startsWith(u"Yukarıda"));
    // Only 10,000 of the month's tax base of 25,500 are still in the first bracket.
    EXPECT_EQ(Row(book, 2, 3, 9, 16), u"85.500,00|85.500,00|13.600,00|0,00|9.000,00|4.600,00|4.600,00|0,00");
    EXPECT_EQ(Row(book, 2, 5, 3, 7), u"Toplam|0,00|60.000,00|0,00|51.000,00");
    EXPECT_EQ(Row(book, 3, 5, 4, 8), u"60,00|60.000,00|60.000,00|600,00|8.400,00");
    EXPECT_EQ(Row(book, 3, 5, 27, 30), u"51.000,00|8.425,00|8.425,00|0,00");
}

TEST_F(Research, ReportsHaveNoRowsWithoutResearchers) {
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE SICILNO = '200000'");
    Workbook book;
    ReadForm(book);
    EXPECT_TRUE(Row(book, 1, 20, 1, 1).startsWith(u"Yukarıda"));
    EXPECT_EQ(Row(book, 2, 3, 3, 3) + Row(book, 3, 3, 3, 3), QString());

    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 0");
    EXPECT_EQ(Cells(Report(Open<TArgeRaporForm>(246)).value(2), 35, 36), u"0,00|0,00");
}

TEST_F(IncentiveReports, OnlyChangedBracketsGiveATaxDifference) {
    EXPECT_EQ(Report(Open<TGVFarkRaporForm>(240)).last(), u"|0,00|0,00|0,00");
    Grow(1);
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '2023-01-31' WHERE SICILNO = '200000'");
    for (int month = 1; month <= 3; ++month) NextMonth();
    auto& form = Open<TGVFarkRaporForm>(240);
    // Three months make a base of 76,500. 70,000 at 15 per cent and 6,500 at 20 are 11,800, less
    // three exemptions of 1,276.02. The employee who left in January is not included yet.
    EXPECT_EQ(Report(form).last(), u"|7.971,94|7.971,94|0,00");

    // In March 6,500 were taxed in the second bracket, which now begins later.
    Write(u"UPDATE TBLGELIR SET DEGER1 = 80000 WHERE YIL = 2023");
    form.cbIstenCikanlarDahil->SetChecked(true);
    const QStringList rows = Report(form, "240");
    // The 6,500 now cost 15 instead of 20 per cent, which is 325 less, all of it in March.
    EXPECT_EQ(Cells(rows.value(3), 12, 15), u"2.873,98|2.548,98|325,00|0,00");
    EXPECT_EQ(Cells(rows.value(4), 2, 9), u"200000|AYŞE|ÇAĞ|10000000146|2.548,98|2.548,98|0,00|0,00");
    EXPECT_EQ(rows.value(7), u"Ocak|5.097,96|5.097,96|0,00");
    EXPECT_EQ(rows.last(), u"|10.520,92|10.195,92|325,00");
}

// When the months were paid, more of the minimum wage was above the first bracket, too.
TEST_F(IncentiveReports, NewTaxHasTheExemptionByTheNewBrackets) {
    Write(u"UPDATE TBLGELIR SET DEGER1 = 10000 WHERE YIL = 2023");
    for (int month = 1; month <= 3; ++month) NextMonth();
    Write(u"UPDATE TBLGELIR SET DEGER1 = 70000 WHERE YIL = 2023");
    // The result must be the same as if the bracket had ended at 70,000 when the months were paid.
    EXPECT_EQ(Cells(Report(Open<TGVFarkRaporForm>(240)).last(), 3, 3), u"7.971,94");
}

TEST(TaxDifferenceOfTheSampleCompany, IsZeroWithUnchangedBrackets) {
    TransferDesktop desktop;
    for (int month = 1; month <= 3; ++month) desktop.Transfer();
    const QStringList rows = RowsOf(RunReport(desktop.Open<TGVFarkRaporForm>(240)));
    // Without this check, a report that found no tax would pass as well.
    EXPECT_NE(Cells(rows.last(), 2, 2), u"0,00");
    for (const QString& row : rows.last(13)) EXPECT_EQ(Cells(row, 4, 4), u"0,00") << row.toStdString();
}

}  // namespace
