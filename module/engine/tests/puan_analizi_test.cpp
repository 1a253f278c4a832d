/*
 * Rebuilds the stored payroll totals of a month and its differences, and spreads payroll lines
 * over the columns of analysis tables. The tests change rows of a shared sample database, run the
 * rebuild and read the tables back as text. Many run it twice, since a repeated run must replace
 * its earlier result and not add to it. Answers to message boxes have to be queued before the call
 * that shows them.
 */
#include "framework/data/sql.h"
#include "module/engine/results/puan_analizi.h"

#include "framework/foundation/custom_prm.h"
#include "module/engine/results/merged_difference.h"
#include "tests/support/payroll_desktop.h"

namespace {

class MonthAnalysis : public testing::Test, protected PayrollDesktop {
protected:
    static bool Rebuild(YearMonth month = {2025, 1}) { return PuanAnaliziOlustur({}, false, month, {}, false); }
    // Columns come back separated by a bar and rows by a space, so one string comparison covers a
    // whole result.
    QString Read(QStringView select) { return Rows(select.toString()).join(u' '); }
    QString Totals() { return Read(u"SELECT ISYERI, COUNT(*) FROM TBLPUAN GROUP BY ISYERI ORDER BY ISYERI"); }
    void BeHeadOffice() {
        Company->MerkezMi = true;
        Company->ZelSessionAyarla(true);
    }
};

TEST_F(MonthAnalysis, RebuildsTotalsOfCompaniesWhoseCurrentMonthItIs) {
    BeHeadOffice();
    ASSERT_TRUE(Rebuild());
    // Employee 1012 earns 249,999.99 and pays premiums of 29,256.21 on the ceiling. The tax on the rest is 36,248.756,
    // of which 3,315.701 are exempt.
    EXPECT_EQ(Read(u"SELECT TGV_MAT_HES, TGV_TUT, ROUND(TTAS_ISCI, 2) FROM TBLPUAN WHERE SICILNO = '1012'"),
              u"220743.78|32933.05|32933.05");
    // Company 02 is now in February, so rebuilding January must leave its 3 totals as they are.
    Change(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'"_s);
    ASSERT_TRUE(Rebuild());
    EXPECT_EQ(Totals(), u"01|13 02|3");
}

TEST_F(MonthAnalysis, FailureForOneEmployeeKeepsAllOldTotals) {
    BeHeadOffice();
    ASSERT_TRUE(Rebuild());
    // One employee gets a negative wage and company 02 loses its TBLOZGELIR rows. The message must
    // list both problems, so the run can't stop at the first one.
    Change(u"UPDATE TBLSICILAY SET UCRETI = -1 WHERE SICILNO = '1004'; DELETE FROM TBLOZGELIR WHERE ISYERI = '02'"_s);
    User.Box(mrOk);
    EXPECT_FALSE(Rebuild());
    EXPECT_TRUE(User.Shown.value(0).contains(u"emin olunuz.\r\n02\r\n01/1004: ")) << qPrintable(User.Shown.value(0));
    EXPECT_EQ(Totals(), u"01|13 02|3");

    Company->SetZelvar_Program(111);
    // The rights granted here are only to view and to remove. The rebuild must give up before it
    // has removed the old totals.
    Allow(111, {.view = u'E', .remove = u'E', .from = EncodeDate(2000, 1, 1), .to = EncodeDate(2099, 1, 1)});
    User.Box(mrOk);
    EXPECT_THROW(Rebuild(), EAbort);
    EXPECT_EQ(Totals(), u"01|13 02|3");
}

TEST_F(MonthAnalysis, ExcessOfADifferenceIsAlsoCarriedToTheNextCompany) {
    ASSERT_TRUE(Rebuild());
    // Up to a tenth of the minimum wage the bonus bears no premium. The first difference uses up this exemption.
    Change(u"UPDATE TBLHESAPDET SET CARPAN = 'B', CYEDEK1 = 'A', FYEDEK1 = 10 WHERE TIP = 2 AND SIRA_NO = 5"_s);
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES ('01','1008',2025,1,0,2,5,300000)"_s);
    const auto carried = [&] {
        EXPECT_TRUE(PuanAnaliziOlustur(u"01"_s, true, {2025, 1}, {}, true));
        return Read(u"SELECT ISYERI, FARKAY, REFAY FROM TBLFK5510M80SARKAN WHERE TUTAR > 0 ORDER BY ISYERI");
    };
    EXPECT_EQ(carried(), u"01|1|1");
    // The second run must find the same excess and, as the next check shows, leave a single gross
    // of 300,000.
    EXPECT_EQ(carried(), u"01|1|1");
    EXPECT_EQ(Read(u"SELECT TBRUT FROM TBLFPUAN WHERE SICILNO = '1008'"), u"300000");
    EXPECT_EQ(Read(u"SELECT FARKYIL, FARKAY FROM TBLKODPRM WHERE ISYERI = '01'"), u"2025|1");

    // The second difference adds to the excess that the first one has carried, and doesn't replace it.
    const QString excess = u"SELECT ROUND(TUTAR, 2) FROM TBLFK5510M80SARKAN WHERE REFAY = 1"_s;
    const double ofFirst = Read(excess).toDouble();
    // The settled difference has to make way first, so that the rows inserted next count as a
    // second difference. Its 1,000 finds no exemption left and adds to the excess in full.
    MoveSettledDifferenceAside({{2025, 1}, u"01"_s});
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES ('01','1008',2025,1,0,2,5,1000)"_s);
    for (int run = 0; run < 2; ++run) {
        carried();
        EXPECT_NEAR(Read(excess).toDouble(), ofFirst + 1000, 0.001);
    }

    BeHeadOffice();
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"FARKISLEMISICILNOKONTROL"_s, {});
    // The same SICILNO now exists in company 02 too, with an entry on 31 March 2025, so the excess
    // must appear for both companies.
    CopyRows(Driver(), u"TBLSICIL"_s, u"ISYERI"_s, u"'02'"_s, u"SICILNO = '1008'"_s);
    Change(u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) VALUES ('02', '1008', '2025-03-31')"_s);
    EXPECT_EQ(carried(), u"01|1|1 02|1|1");
}

TEST_F(MonthAnalysis, SpreadsItemsOverColumns) {
    Change(u"DELETE FROM TKYKM_TMP; INSERT INTO TKYKM_TMP VALUES (1, 1, 'D'), (1, 1, 'T'), (9, 9, 'N')"_s);
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI"_s, u"1"_s, u"SICILNO = '1001'"_s);
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01','1001',2025,1,0,1,1,3,500)"_s);
    TXQuery items(nullptr);
    items.RecSQL(u"SELECT * FROM TKYKM_TMP ORDER BY TIP, D_T"_s);
    // The three items become columns 1 to 3 in the sorted order of the query, and item 9/9, which
    // has no lines, gives 0. The copied part doubles 25 and 35,000. The cumulative table adds the
    // difference's 500 to the amount, but not its 3 to the days.
    const std::tuple<KykmAnalysis, QString, QString> cases[] = {
        {{}, u"KYKM_ANALIZ"_s, u"25|35000|0"_s},
        {{.TumAyIci = true}, u"TKYKM_ANALIZ"_s, u"50|70000|0"_s},
        {{.Fark = true}, u"FKYKM_ANALIZ"_s, u"3|500|0"_s},
        {{.Kumule = true}, u"KUMULE_KYKM_ANALIZ"_s, u"50|70500|0"_s},
    };
    for (const auto& [kind, table, row] : cases) {
        for (int run = 0; run < 2; ++run) KykmAnaliziOlustur(items, kind, {2025, 1}, u"01"_s);
        EXPECT_EQ(
            Read(Sql(u"SELECT KYKM_1_DEGER, KYKM_2_DEGER, KYKM_3_DEGER FROM %1 WHERE SICILNO = '1001'", Raw(table))),
            row);
    }
}

}  // namespace
