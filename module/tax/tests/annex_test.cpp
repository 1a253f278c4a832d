/*
 * Drives the tax annex programs through their forms and compares printed rows, stored tables and
 * written files with amounts worked out by hand. The fixtures set up a company in a known month,
 * change its payroll data with SQL, close parts or months, and then run programs 259 and 268 to
 * 271. Several tests run a report on an open month and again after closing it, because both must
 * give the same figures. Closing a month moves the company on, which changes both the month a form
 * proposes and the month its rows are stored under.
 */
#include <QTemporaryDir>
#include <QRegularExpression>

#include "framework/data/sql.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_combo_box.h"
#include "module/common/bordro_global_queries.h"
#include "module/engine/incentives/minimum_wage_support.h"
#include "module/tax/declaration/asg_ucr_tesvik6661_rap_form.h"
#include "module/tax/declaration/muhta_bey_rap_sorgu_form.h"
#include "module/tax/declaration/muhtasar_arge_gv_stopaj_sorgu_form.h"
#include "module/tax/declaration/muhtasar_gv_stopaj_sorgu_form.h"
#include "module/tax/declaration/muhtasar_isci.h"
#include "module/tax/declaration/write_off.h"
#include "module/tax/tests/tax_desktop.h"
#include "platform/controls/dialogs.h"
#include "platform/services/whole_file.h"
#include "platform/workbook/workbook_files.h"

namespace {

TEST(WriteOff, DependsOnTheRegionUnlessLessWasWithheld) {
    const struct {
        // The tax on three minimum wages of 1,000 is 3 × 1000 × 0.85 × 0.15 = 382.5. Region 1 may
        // waive all of it, region 2 80 per cent or 306, and region 3 nothing. The 60 comes off the
        // tax and not off the region's limit: 500 in region 2 still gives 306, 382.5 in region 1
        // leaves 322.5, 300 leaves 240, and 50 would fall below zero, so the amount is 0.
        int region;
        double withheld, highestAmount, amount;
    } cases[] = {{2, 500, 306, 306}, {1, 500, 382.5, 322.5}, {2, 300, 306, 240}, {2, 50, 306, 0}, {3, 500, 0, 0}};
    for (const auto& [region, withheld, highestAmount, amount] : cases) {
        const WriteOff writeOff(region, 3, 1000, withheld, 60);
        EXPECT_NEAR(writeOff.highestAmount, highestAmount, 1e-9) << region << ' ' << withheld;
        EXPECT_NEAR(writeOff.amount, amount, 1e-9) << region << ' ' << withheld;
    }
}

class Annexes : public TaxDesktop {
protected:
    // The doubled apostrophes store 12'3 and D'AĞ, and the address has Turkish letters, so the
    // expected rows also check quoting and text outside ASCII. SSK_IL and SSK_ILCE are printed
    // joined, as 03407. GV_TERKIN is the percentage behind the limit in program 271: 80 per cent
    // of 1,276.02 is 1,020.82.
    Annexes()
        : TaxDesktop({2023, 1},
                     u"UPDATE TBLSIRKET SET BOLGE = '2', SSK_IL = '034', SSK_ILCE = '07', VD_KODU = '034250', "
                     "TICARETSICNO = '12''3', CADDE = 'GÜL CAD.', SOKAK = 'D''AĞ SK.', KAPINO = '5', ILCE = 'ŞİŞLİ', "
                     "IL = 'İSTANBUL', ISYERI_TURU = '1', ISYERI_SUBE_KODU = '007', MULKIYET_DURUMU = '2', NACE_KODU = "
                     "'062010'; UPDATE TBLSICILAY SET GV_TERKIN = 80; "
                     "UPDATE TBLSICIL SET GV_TERKIN = 80"_s,
                     Recorded) {}

    // January is paid in two parts: 30,000, and then 10,000 with a tax of 1,275, for which no exemption is left. In
    // March 15,000 of the tax base reach the second bracket: a tax of 4,575, less the exemption of 1,276.02.
    void CloseQuarter() {
        // The part has to be closed before the update. The 30,000 then belong to a finished part,
        // and the condition AYICI = 0 reaches only the part that is still open.
        ClosePart();
        Write(u"UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 10000 WHERE AYICI = 0 AND TIP = 1 AND SIRA_NO = 1");
        // These steps close January, February and March and leave April as the current month. The
        // forms then propose March, and their rows are stored with ISLEMAYI 4.
        for (int month = 1; month <= 3; ++month) NextMonth();
    }
    // Turns a copy of the first pay account into a deduction of type 3 and books 12,250 of it for
    // employee 1001 in January. A test that sets MADEN = 'A' on all accounts must do so before
    // calling this. Otherwise the deduction itself would be marked as research pay.
    void AddUntaxedDeduction() {
        CopyRows(Driver(), u"TBLHESAPDET"_s, u"TIP"_s, u"3"_s, u"TIP = 1 AND SIRA_NO = 1"_s);
        Write(
            u"UPDATE TBLHESAPDET SET MADEN = 'H', SSK_GUN = 'H', GV = 'H' WHERE TIP = 3; INSERT INTO KYKM_AD (TIP, "
            "SIRA_NO, KYKM_ADI) VALUES (3, 1, 'KESİNTİ'); INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, "
            "TIP, SIRA_NO, TUTAR) VALUES ('01', '1001', 2023, 1, 0, 3, 1, 12250)");
    }
    // Opens the form and fills in the period and the end of the company range. isQuarter serves as
    // the item index, 0 for a month and 1 for a quarter. Where only company 01 exists, a range up
    // to 02 still gives just that company.
    template <class Form>
    Form& Ask(int program, YearMonth month, bool isQuarter) {
        auto& form = Open<Form>(program);
        form.cbBasAy->SetItemIndex(month.month - 1);
        form.basyil->SetText(QString::number(month.year));
        form.donemTipRb->SetItemIndex(isQuarter);
        form.sirket2->SetText(u"02"_s);
        return form;
    }
};

TEST_F(Annexes, CannotBeOpenedWithoutTheRight) {
    Allow(4, {.view = u'E'});
    // Program 4 is the only one granted. It runs before the forms are counted, so the count is the
    // base that the five refused programs must leave unchanged, each after one message.
    PayrollDesktop::Run(4);
    const int forms = Screen().FormCount();
    for (const int program : {259, 268, 269, 270, 271}) {
        User.Box(mrOk);
        MirMainForm->RunProgram(*FindProgram(program));
        EXPECT_EQ(Screen().FormCount(), forms) << program;
    }
}

TEST_F(Annexes, ReportOmittedCompaniesOnce) {
    AddSecondCompany();
    Allow(271, {.view = u'E'});
    Write(u"INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO) VALUES ('02', 77)");  // only another user has an account
    User.Box(mrOk);
    Report(Ask<TMuhtasarGVStopajSorguForm>(271, {2023, 1}, false));
    // The comparison covers the whole list of messages, so a second message about company 02 would
    // fail the test.
    EXPECT_THAT(User.Shown, EqualRows({u"Yetkiniz olmadığı için şu işyerleri işleme alınmadı: 02"_s}));
}

TEST_F(Annexes, ClosedQuarterHasTheIncomeTaxOfItsPayslips) {
    CloseQuarter();
    // The period isn't filled in by Ask here, because the next check is about what the form
    // proposes: the month before the current April.
    auto& form = Open<TMuhtasarGVStopajSorguForm>(271);
    EXPECT_EQ(form.cbBasAy->Text() + form.basyil->Text(), u"Mart2023");
    form.donemTipRb->SetItemIndex(1);
    form.tebligTipRb->SetItemIndex(1);
    const QStringList rows = Report(form, "271");
    EXPECT_THAT(rows.mid(0, 3),
                EqualRows({u"Dönem Tipi :|Üç Aylık"_s, u"Başlangıç Ay/Yıl :|3|2023"_s, u"İşyeri :|01|DENEME A.Ş."_s}));
    EXPECT_EQ(rows.value(5), u"4|03407|034250|1|12'3|1|GÜL CAD. D'AĞ SK. 5 ŞİŞLİ/İSTANBUL");
    // The rows are January to March. January adds the taxes of both parts, 2,548.98 and 1,275. In
    // each month more than 1,276.02 was withheld, so the limit of region 2 applies and 1,020.82 is
    // waived.
    EXPECT_THAT(rows.mid(13), EqualRows({u"2|1|3823,98|1276,02|80,00|1020,82|0,00|1020,82"_s,
                                         u"2|1|2548,98|1276,02|80,00|1020,82|0,00|1020,82"_s,
                                         u"2|1|3298,98|1276,02|80,00|1020,82|0,00|1020,82"_s}));

    const auto stored = [this] {
        return Read(
            u"SELECT ISLEMAYI, DONEMTIPI, AY, ROUND(UCRETUZERINDENVERGI, 2) FROM TBLMUHTASARGVSTOPAJ "
            "ORDER BY DONEMTIPI, AY");
    };
    Report(form);
    // The quarter has now been reported twice and still has one row for each month, so a new run
    // replaces the rows of the one before.
    EXPECT_EQ(stored(), u"4|1|1|3823.98 4|1|2|2548.98 4|1|3|3298.98");
    form.donemTipRb->SetItemIndex(0);
    Report(form);
    // A single month is stored with DONEMTIPI 0 beside the rows of the quarter. March therefore
    // appears twice, and neither report removes the other's rows.
    EXPECT_EQ(stored(), u"4|0|3|3298.98 4|1|1|3823.98 4|1|2|2548.98 4|1|3|3298.98");

    // Now employee 1001 has left in March and come back in April.
    Write(
        u"DELETE FROM TBLGIRCIK; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1001', "
        "'2015-09-01', '2023-03-20'), ('01', '1001', '2023-04-03', NULL); UPDATE TBLSICIL SET GIRISTAR = '2023-04-03'");
    form.donemTipRb->SetItemIndex(1);
    // GIRISTAR now lies after the quarter. The rows stay the same only if the earlier employment
    // in TBLGIRCIK is considered too. Going by TBLSICIL alone, employee 1001 would drop out of all
    // three months.
    EXPECT_EQ(Report(form), rows);
}

TEST_F(Annexes, EachWorkplaceIsCalculatedInItsOwnMonth) {
    // Company 02 is added while company 01 is in February. The later NextMonth takes company 01 on
    // to March, while company 02 stays in February, where its pay can still be changed. The same
    // report thus reads a closed month for one company and an open month for the other.
    NextMonth();
    AddSecondCompany();
    ClosePart();
    NextMonth();
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 20000 WHERE ISYERI = '02' AND AY = 2");
    auto& form = Ask<TMuhtasarGVStopajSorguForm>(271, {2023, 2}, false);
    QStringList rows = Report(form, "271-two");
    EXPECT_EQ(rows.value(10), u"İşyeri :|02|İKİNCİ LTD.");
    // Company 02 has withheld 15 per cent of 17,000, less the exemption. This is less than the tax on the minimum wage,
    // so all of it is waived.
    EXPECT_EQ(rows.last(), u"2|1|1273,98|1276,02|80,00|1020,82|0,00|1273,98");
    // With sirkum the two companies share one list: both are named in the heading, with a blank
    // row after them. The table still gets a separate row for each company, as the query below
    // shows.
    form.sirkum->SetChecked(true);
    rows = Report(form);
    EXPECT_THAT(rows.mid(2, 3), EqualRows({u"İşyeri :|01|DENEME A.Ş."_s, u"|02|İKİNCİ LTD."_s, {}}));
    EXPECT_THAT(rows, SizeIs(8 + 7));
    EXPECT_EQ(Read(u"SELECT ISYERI, ROUND(UCRETUZERINDENVERGI, 2) FROM TBLMUHTASARGVSTOPAJ ORDER BY 1"),
              u"01|2548.98 02|1273.98");
}

TEST_F(Annexes, FailedStoringKeepsEarlierRowsAndIsReported) {
    CloseQuarter();
    auto& form = Ask<TMuhtasarIsci>(269, {2023, 1}, true);
    Report(form);
    const QStringList before = Rows(u"SELECT * FROM TBLMUHTASARISCI"_s);
    // The payslips have to change before the second run. If they didn't, rows replaced by the
    // failed run would look like the earlier ones, and the last comparison would prove nothing.
    Write(u"UPDATE TBLPUAN SET TGV_TUT = 1");
    Break(u"2023, 3, 0, 1"_s);  // storing fails at the last row
    User.Box(mrOk);
    EXPECT_TRUE(RunReport(form).Failed);
    EXPECT_THAT(User.Shown.join(u' ').toStdString(), testing::HasSubstr("Beyanname bilgileri kaydedilemedi"));
    // The failure comes at the last row, after earlier rows of the quarter have been dealt with.
    // The table must be as it was before the run, so storing either succeeds as a whole or leaves
    // no trace.
    EXPECT_EQ(Rows(u"SELECT * FROM TBLMUHTASARISCI"_s), before);
}

TEST_F(Annexes, WorkerPaidInPartsIsCountedOnce) {
    Grow(2);
    CloseQuarter();
    // The CASE has no ELSE, so employee 200001 gets NULL. The reports count him with 200000 among
    // the other employees, which makes two of them.
    Write(u"UPDATE TBLSICILAY SET ASGARI_UCRETLI = CASE SICILNO WHEN '1001' THEN 'E' WHEN '200000' THEN 'H' END");
    // Only January loses its social insurance. Its rows therefore show the employees as exempt in
    // the third figure, while the row of March has 0 there.
    Write(u"UPDATE TBLHESAP SET SSK = 'H' WHERE AY = 1");
    AddSecondCompany();
    // Company 02 keeps only employee 1001, who is paid the minimum wage. Its row for other
    // employees is printed with zeros.
    Write(u"DELETE FROM TBLSICILAY WHERE ISYERI = '02' AND SICILNO <> '1001'");
    auto& form = Ask<TMuhtasarIsci>(269, {2023, 1}, true);
    QStringList rows = Report(form, "269");
    // Employee 1001 has a payslip in each part of January but counts as one. The amounts are
    // added: 25,500 and 8,500 give a base of 34,000. The stamp tax is 0.759 per cent of 40,000, or
    // 303.60, less the exemption of 75.96, which leaves 227.64. The second row has twice these
    // amounts for its two employees.
    EXPECT_THAT(rows.mid(5, 2), EqualRows({u"1. Ay Asgari Ücretli|1|0|1|34.000,00|1.276,02|3.823,98|75,96|227,64"_s,
                                           u"1. Ay Diğer Ücretli|2|0|2|68.000,00|2.552,04|7.647,96|151,92|455,28"_s}));
    EXPECT_EQ(rows.value(9), u"3. Ay Asgari Ücretli|1|0|0|25.500,00|1.276,02|3.298,98|75,96|151,74");
    EXPECT_EQ(rows.value(15), u"İşyeri :|02|İKİNCİ LTD.");
    EXPECT_EQ(rows.value(19), u"1. Ay Diğer Ücretli|0|0|0|0,00|0,00|0,00|0,00|0,00");

    form.sirkum->SetChecked(true);
    rows = Report(form);
    // The cumulated list adds employee 1001 of both companies, so the count is 2 and the base 2 ×
    // 34,000 = 68,000.
    EXPECT_EQ(rows.value(7), u"1. Ay Asgari Ücretli|2|0|2|68.000,00|2.552,04|7.647,96|151,92|455,28");
    // The stored rows stay separate for each company. The zero row of company 02 for other
    // employees, TIPI 012, is printed but not stored.
    EXPECT_EQ(Read(u"SELECT ISYERI, ISLEMAYI, TIPI, ASGUCRPERSAY, DIGERUCRPERSAY, TOPPERSAY, SGKMUAFPERSAY, "
                   "GVMUAFPERSAY FROM TBLMUHTASARISCI WHERE AY = 1 ORDER BY 1, 3"),
              u"01|1|011|1|0|1|1|0 01|1|012|0|2|2|2|0 02|1|011|1|0|1|1|0");
}

// Employee 200000 has 20,000 in the first part and nothing in the second. His income tax is 2,550 and his stamp tax
// 151.80, less the exemptions.
TEST_F(Annexes, OpenMonthIncludesTheTaxesOfAllParts) {
    Grow(1);
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 20000 WHERE SICILNO <> '1001' AND TIP = 1 AND SIRA_NO = 1");
    ClosePart();
    Write(
        u"UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = CASE SICILNO WHEN '1001' THEN 10000 ELSE 0 END WHERE AYICI = 0 AND "
        "TIP = 1 AND SIRA_NO = 1");
    // The first pass reads January while its second part is still open, the second pass after the
    // month is closed. The row must be the same: the base is 25,500 + 8,500 + 17,000 = 51,000, and
    // the tax is 3,823.98 + 1,273.98 = 5,097.96.
    for (const bool isClosed : {false, true}) {
        if (isClosed) NextMonth();
        EXPECT_EQ(Report(Ask<TMuhtasarIsci>(269, {2023, 1}, false)).value(6),
                  u"1. Ay Diğer Ücretli|2|0|0|51.000,00|2.552,04|5.097,96|151,92|303,48");
    }
}

// Employee 200000 is hired in February, though January already has an amount for him. 200001 left on 10 January and
// comes back in February.
TEST_F(Annexes, WorkerHiredLaterIsNotCounted) {
    Grow(2);
    // Both added employees have a GIRISTAR in February, but only 200001 has an earlier employment
    // in TBLGIRCIK that reaches into January. That row alone makes him count.
    Write(
        u"UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = CASE SICILNO WHEN '200000' THEN 5000 ELSE 0 END WHERE SICILNO <> "
        u"'1001'; UPDATE TBLSICIL SET GIRISTAR = "
        "'2023-02-01' WHERE SICILNO <> '1001'; DELETE FROM TBLGIRCIK; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, "
        "GIRISTAR, CIKISTAR) VALUES ('01', '200001', '2015-09-01', '2023-01-10')");
    NextMonth();
    const auto workers = [this] { return Report(Ask<TMuhtasarIsci>(269, {2023, 1}, false)).value(6); };
    // The two employees are 1001 and 200001. The latter has no pay, so the base is the 25,500 of
    // employee 1001, with one exemption. The 5,000 of employee 200000 are left out along with him.
    EXPECT_EQ(workers(), u"1. Ay Diğer Ücretli|2|0|0|25.500,00|1.276,02|2.548,98|75,96|151,74");
    // This exit lies before January, although January has a payslip for him. The payslip decides,
    // so the row doesn't change.
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '2022-12-31' WHERE SICILNO = '1001'");
    EXPECT_EQ(workers(), u"1. Ay Diğer Ücretli|2|0|0|25.500,00|1.276,02|2.548,98|75,96|151,74")
        << "he had been paid when his exit was recorded";
}

// The total is 57.375, which is stored as slightly less. The payslip prints it as 57.38.
TEST_F(Annexes, HalfCentsAreRoundedAsOnPayslips) {
    NextMonth();
    // Rounding the stored value directly would give 57.37. The report has to allow for the tiny
    // error of a binary fraction before it rounds the half cent up. Section 5 of the row is the
    // exemption, counted from 0.
    Write(u"UPDATE TBLPUAN SET TASGUCRGV_IND = 57.3749999999999");
    EXPECT_EQ(Report(Ask<TMuhtasarIsci>(269, {2023, 1}, false)).value(6).section(u'|', 5, 5), u"57,38");
}

TEST_F(Annexes, ResearchPayIsTheSameInOpenAndClosedMonths) {
    // These settings come before Grow and NextMonth, so the closed January is already calculated
    // with them.
    Write(
        u"UPDATE TBLHESAPDET SET MADEN = 'A'; UPDATE TBLSICIL SET TAHSILI = 'D'; "
        "UPDATE TBLSICILAY SET KES_KUM_AY = 1, ARGE_MUAF_ORAN = 95");
    Grow(1);
    NextMonth();
    // The update has no condition on the month, so employee 200000 has no pay in January or
    // February, and neither month lists him.
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE SICILNO <> '1001'");
    // February is given as the month, but the quarter starts with January. The rows are the closed
    // January and the open February. March has no payroll yet and adds none.
    const QStringList rows = Report(Ask<TMuhtasarArgeGVStopajSorguForm>(270, {2023, 2}, true), "270");
    // The base is 30,000 less 15 per cent, or 25,500. Of the tax of 2,548.98, 95 per cent or
    // 2,421.53 is waived.
    const QString worker = u"1|AYŞE ÇAĞ|10000000146|01/09/2015|30000,00|25500,00|2548,98|95|2421,53"_s;
    EXPECT_EQ(rows.value(5), u"03407|034250|1|12'3|GÜL CAD. D'AĞ SK. 5 ŞİŞLİ/İSTANBUL");
    EXPECT_THAT(rows.mid(8), ElementsAre(worker, worker));
    EXPECT_EQ(Read(u"SELECT AY, SICILNO, ISCISAYISI, TAHSILI, YEAR(GIRISTARIHI), ROUND(TERKINTUTARI, 2) FROM "
                   "TBLMUHTASARARGEGVSTOPAJ ORDER BY AY"),
              u"1|1001|1|1|2015|2421.53 2|1001|1|1|2015|2421.53");

    // Now employee 1001 has left in January and come back in February.
    Write(
        u"DELETE FROM TBLGIRCIK; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1001', "
        "'2015-09-01', '2023-01-31'), ('01', '1001', '2023-02-03', NULL); UPDATE TBLSICIL SET GIRISTAR = '2023-02-03'");
    // The date of hire must still be 01/09/2015, from the employment that covers January, and not
    // the newer date in TBLSICIL.
    EXPECT_EQ(Report(Ask<TMuhtasarArgeGVStopajSorguForm>(270, {2023, 1}, false)).last(), worker);
}

// The state waives 95 per cent of 2,548.98 and of 1,275, the taxes of the two parts.
TEST_F(Annexes, ResearchPayIncludesAllPartsAndIsDeletedWithoutResearchers) {
    Write(u"UPDATE TBLHESAPDET SET MADEN = 'A'; UPDATE TBLSICILAY SET KES_KUM_AY = 1, ARGE_MUAF_ORAN = 95");
    // Each part gets 15 days, so that the two together make up a month of 30 days.
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 15 WHERE TIP = 1 AND SIRA_NO = 1");
    ClosePart();
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 15, TUTAR = 10000 WHERE AYICI = 0 AND TIP = 1 AND SIRA_NO = 1");
    const auto report = [this](int month) {
        return Report(Ask<TMuhtasarArgeGVStopajSorguForm>(270, {2023, month}, false)).last().section(u'|', 4);
    };
    const auto stored = [this] { return Read(u"SELECT COUNT(*) FROM TBLMUHTASARARGEGVSTOPAJ WHERE ISLEMAYI = 2"); };
    // The pay is 30,000 + 10,000, the base 34,000 and the tax 2,548.98 + 1,275 = 3,823.98, of
    // which 95 per cent is 3,632.78.
    const QString figures = u"40000,00|34000,00|3823,98|95|3632,78"_s;
    EXPECT_EQ(report(1), figures);
    Transfer();
    EXPECT_EQ(report(1), figures);

    Write(u"UPDATE TBLHESAPDET SET MADEN = NULL");
    // Without research accounts a report has nothing to store, but it still deletes the earlier
    // rows of its own month. The report for February leaves the row of January alone, so the count
    // stays 1 until January is reported again.
    report(2);
    EXPECT_EQ(stored(), u"1");
    report(1);
    EXPECT_EQ(stored(), u"0");
}

// The premium is 5,625 of 37,500. The other deduction reduces only the tax, not the declared pay.
TEST_F(Annexes, ResearchPayIsReducedOnlyByItsPremium) {
    Write(
        u"UPDATE TBLHESAPDET SET MADEN = 'A'; UPDATE TBLSICILAY SET KES_KUM_AY = 1, ARGE_MUAF_ORAN = 95; "
        "UPDATE TBLPUANTAJ SET TUTAR = 37500 WHERE TIP = 1 AND SIRA_NO = 1");
    AddUntaxedDeduction();
    const auto pay = [this] {
        return Report(Ask<TMuhtasarArgeGVStopajSorguForm>(270, {2023, 1}, false)).last().section(u'|', 4, 5);
    };
    // The declared pay is 37,500 - 5,625 = 31,875. If the deduction of 12,250 counted too, it
    // would be 19,625.
    EXPECT_EQ(pay(), u"37500,00|31875,00");
    Transfer();
    EXPECT_EQ(pay(), u"37500,00|31875,00");
}

// One day of research is paid 1,000, with a premium of 150. In February it is paid 10,000, with a premium of 15 per
// cent of a thirtieth of the ceiling of 75,060. Neither is enough for the deduction of 12,250.
TEST_F(Annexes, DeductionAboveResearchPayIsNotAddedToIt) {
    // The second pay account and its amounts are copies of the first. MADEN = 'A' is then set only
    // on the copy, so the month has ordinary and research pay side by side.
    CopyRows(Driver(), u"TBLHESAPDET"_s, u"SIRA_NO"_s, u"2"_s, u"TIP = 1 AND SIRA_NO = 1"_s);
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"SIRA_NO"_s, u"2"_s, u"TIP = 1 AND SIRA_NO = 1"_s);
    AddUntaxedDeduction();
    Write(
        u"UPDATE TBLHESAPDET SET MADEN = 'A' WHERE TIP = 1 AND SIRA_NO = 2; UPDATE TBLSICILAY SET KES_KUM_AY = 1, "
        "ARGE_MUAF_ORAN = 95; INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (1, 2, 'ARAŞTIRMA')");
    const auto pay = [this](int month) {
        return Report(Ask<TMuhtasarArgeGVStopajSorguForm>(270, {2023, month}, false)).last().section(u'|', 4, 5);
    };
    // The months must come in this order, because Transfer at the end of the first pass makes
    // February the current month. Each is checked while open and again when closed. January
    // declares 1,000 - 150 = 850. In February a thirtieth of the ceiling is 2,502, its premium is
    // 375.30, and 9,624.70 remain.
    for (const auto& [month, ofDay, declared] :
         {std::tuple{1, 1000, u"30000,00|850,00"_s}, {2, 10000, u"300000,00|9624,70"_s}}) {
        Change(Sql(u"UPDATE TBLPUANTAJ SET DEGER = 29, TUTAR = 29 * %1 WHERE TIP = 1 AND SIRA_NO = 1", ofDay));
        Change(Sql(u"UPDATE TBLPUANTAJ SET DEGER = 1, TUTAR = %1 WHERE TIP = 1 AND SIRA_NO = 2", ofDay));
        Write(u"UPDATE TBLPUANTAJ SET TUTAR = 12250 WHERE TIP = 3");
        EXPECT_EQ(pay(month), declared);
        Transfer();
        EXPECT_EQ(pay(month), declared);
    }
}

// Pay above the ceiling has the same premium as the ceiling itself: 15 per cent of 75,060.
TEST_F(Annexes, PremiumOnResearchPayEndsAtTheCeiling) {
    Write(
        u"UPDATE TBLHESAPDET SET MADEN = 'A'; UPDATE TBLSICILAY SET KES_KUM_AY = 1, ARGE_MUAF_ORAN = 95; "
        "UPDATE TBLPUANTAJ SET TUTAR = 200000 WHERE TIP = 1 AND SIRA_NO = 1");
    AddUntaxedDeduction();
    const auto pay = [this] {
        return Report(Ask<TMuhtasarArgeGVStopajSorguForm>(270, {2023, 1}, false)).last().section(u'|', 4, 5);
    };
    // The premium is 15 per cent of 75,060, or 11,259, which leaves 188,741. On the full 200,000
    // it would be 30,000. The deduction of 12,250 again has no effect.
    EXPECT_EQ(pay(), u"200000,00|188741,00");
    Transfer();
    EXPECT_EQ(pay(), u"200000,00|188741,00");
}

TEST_F(Annexes, WorkplaceInformationIsWrittenToFileAndTable) {
    NextMonth();
    const QTemporaryDir folder;
    auto& form = Open<TMuhtaBeyRapSorguForm>(268);
    KeepPicture(form, "268");
    EXPECT_EQ(form.edtay->Text() + u'/' + form.edtyil->Text(), u"1/2023");
    // An empty year stops the report without a message and moves the focus to that field. Month 13
    // shows a message first. The folder in the file name doesn't exist, so the third click gets
    // past the checks and fails at writing.
    form.edtyil->SetText({});
    form.edtDosyaAdi->SetText(folder.filePath(u"yok/a.xlsx"_s));
    ClickOn(*form.RaporBtn1);
    EXPECT_EQ(form.ActiveControl(), form.edtyil);
    form.edtyil->SetText(u"2023"_s);
    form.edtay->SetText(u"13"_s);
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_EQ(form.ActiveControl(), form.edtay);
    form.edtay->SetText(u"1"_s);
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_TRUE(User.Shown.last().contains(u"yazılamadı"));
    // A file that can't be written leaves the table empty too, so the table never claims a report
    // the user didn't get.
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM MUHTABEY"), u"0");

    // The dialog returns the name without an ending, and the chosen filter supplies it: 1 gives
    // a.txt and 2 gives a.xlsx.
    for (const int filter : {2, 1}) {
        User.Dialog([&](TCommonDialog& dialog) {
            dynamic_cast<TSaveDialog&>(dialog).FileName = folder.filePath(u"a"_s);
            dynamic_cast<TSaveDialog&>(dialog).FilterIndex = filter;
            return true;
        });
        ClickOn(*form.btnBrowseBtn);
        User.Box(mrOk);
        ClickOn(*form.RaporBtn1);
        EXPECT_EQ(User.Shown.last(),
                  u"İşlem tamamlandı.\r\nDosya : "_s + folder.filePath(filter == 1 ? u"a.txt"_s : u"a.xlsx"_s));
    }
    QFile text(folder.filePath(u"a.txt"_s));
    ASSERT_TRUE(text.open(QFile::ReadOnly));
    // The text has tabs between the fields and a Windows line end. Ş is the single byte DE, as in
    // the Turkish 8-bit code page, and not UTF-8. Empty fields keep their tabs.
    EXPECT_THAT(text.readAll().toStdString(), "1\t007\t12'3\t\t062010\tDENEME A.\xDE.\t\t2\r\n");
    Keep(folder.filePath(u"a.xlsx"_s), "268.xlsx");
    Workbook book;
    ReadWorkbook(folder.filePath(u"a.xlsx"_s), book);
    // Cell 4 of the first row holds the fifth field, so the sheet has no heading row. The code has
    // to stay text, or its leading zero would be lost.
    EXPECT_EQ(book.Sheet(0).Value({0, 4}).AsText(), u"062010");
    // Both files were written for the same month, but the table has one row, so the second run
    // replaced the first.
    EXPECT_EQ(Read(u"SELECT ISYERI, YIL, AY, TICARETSICNO, UNVAN FROM MUHTABEY"), u"01|2023|1|12'3|DENEME A.Ş.");

    // A typed ending decides on the format, whichever one was chosen in the file dialog before.
    for (const auto& [name, format] : {std::pair{u"b.txt"_s, "1\t"}, {u"b.xlsx"_s, "PK"}}) {
        // The last filter chosen was the one for text, yet b.xlsx must start with PK, the mark of
        // the ZIP container that a workbook is.
        form.edtDosyaAdi->SetText(folder.filePath(name));
        User.Box(mrOk);
        ClickOn(*form.RaporBtn1);
        EXPECT_EQ(ReadWholeFile(folder.filePath(name)).left(2), format) << name.toStdString();
    }
}

TEST(AnnexesOfTheSampleCompany, DeclareTheTaxOfItsLedgerCards) {
    TransferDesktop desktop;
    desktop.Write(u"UPDATE TBLSICILAY SET GV_TERKIN = 80; UPDATE TBLSICIL SET GV_TERKIN = 80");
    for (int month = 1; month <= 3; ++month) desktop.Transfer();
    auto& withholding = desktop.Open<TMuhtasarGVStopajSorguForm>(271);
    withholding.donemTipRb->SetItemIndex(1);
    RunReport(withholding);
    auto& workers = desktop.Open<TMuhtasarIsci>(269);
    workers.cbBasAy->SetItemIndex(0);
    workers.donemTipRb->SetItemIndex(1);
    RunReport(workers);

    // Gives one row per month with a count and a tax total, in the same form for all three tables,
    // so the lists can be compared directly. Raw puts in the column and table names as SQL and not
    // as quoted text.
    const auto byMonth = [&](const QString& count, const QString& tax, const QString& table) {
        return desktop.Rows(
            Sql(u"SELECT AY, %1, ROUND(SUM(%2), 2) FROM %3 WHERE ISYERI = '01' AND YIL = 2025 GROUP BY "
                "AY ORDER BY AY",
                Raw(count), Raw(tax), Raw(table)));
    };
    const QStringList cards = byMonth(u"COUNT(*)"_s, u"GV"_s, u"TBLKARTX"_s);
    // Without this check, three empty lists would count as equal.
    ASSERT_THAT(cards, SizeIs(3));
    EXPECT_EQ(byMonth(u"SUM(ISCISAYISI)"_s, u"UCRETUZERINDENVERGI"_s, u"TBLMUHTASARGVSTOPAJ"_s), cards);
    EXPECT_EQ(byMonth(u"SUM(TOPPERSAY)"_s, u"GVKESTOP"_s, u"TBLMUHTASARISCI"_s), cards);
}

// One of the two employees leaves at the end of January. In February, both are supported for their 60 days of January.
TEST_F(Annexes, SupportEqualsThatOfThePayslipsAfterAnExit) {
    Grow(1);
    Write(
        u"UPDATE TBLKODPRM SET ASGARIUCRETBAZYIL = 2023, ASGARIUCRETBAZAY = 1, YEDEK16 = 13.33; "
        "UPDATE TBLSICILAY SET SSKBELGE = '01'; UPDATE TBLSICIL SET CIKISTAR = '2023-01-31' WHERE SICILNO = '200000'");
    // The report run in February is about January. Two employees with 30 days each, at 13.33 a
    // day, give 60 × 13.33 = 799.80. The employee who has left must still count, and the
    // calculation for the payslips of February must agree.
    ClosePart();
    NextMonth();
    EXPECT_THAT(Report(Open<TAsgUcrTesvik6661RapForm>(259)), testing::Contains(u"2023/1 Yılı Destek Tutarı|799,80"_s));
    const TBordroGlobalQueries february(CompanyMonth::Current());
    EXPECT_DOUBLE_EQ(CalculateMinimumWageSupport(february.Parameters(), 2023, 2, false).Tutar, 799.8);
}

// The company's current month is June 2023. The support for May is limited by the days of May 2022.
class Support : public TaxDesktop {
protected:
    // YEDEK15 is the highest daily pay of last year that still counts, and YEDEK16 the support for
    // a day. Employee 1001 earned 2,550 in 30 days in May 2022, exactly the 85 allowed.
    Support()
        : TaxDesktop({2023, 6},
                     u"UPDATE TBLKODPRM SET ASGARIUCRETBAZYIL = 2022, ASGARIUCRETBAZAY = 1, YEDEK15 = 85, "
                     "YEDEK16 = 3.33; UPDATE TBLSICILAY SET SSKBELGE = '01'"_s) {
        AddMonth(2022, 30, 2550);
        AddMonth(2023, 25, 9000);
    }
    // Adds a May for employee 1001: the monthly record is copied from June, and the payslip is
    // written directly, with 10 mining days, an employer's premium of 540 and 40 of it already
    // covered by YEDEK13.
    void AddMonth(int year, int days, double base) {
        CopyRows(Driver(), u"TBLSICILAY"_s, u"YIL,AY"_s, Sql(u"%1,5", year), u"AY = 6"_s);
        Change(
            Sql(u"INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TSSK_NORM_GUN, TSSK_IZIN_GUN, TMADEN_GUN, "
                "TSSK_ISVR_MAT_HES, TSSK_ISVR, YEDEK13) VALUES ('01', '1001', %1, 5, 0, %2, 0, 10, %3, 540, 40)",
                year, days, base));
    }
    // Returns the summary rows of program 259, without decimals that are only zeros.
    QStringList Summary() {
        // For example, "25,00" becomes "25", but "266,40" stays as it is, because its decimals
        // aren't only zeros.
        QStringList rows = Report(Open<TAsgUcrTesvik6661RapForm>(259)).filter(u" Yılı "_s);
        return rows.replaceInStrings(QRegularExpression(u",0+$"_s), {});
    }
};

TEST_F(Support, IsLimitedByLastYearsDaysAndByThePremium) {
    EXPECT_THAT(
        Report(Open<TAsgUcrTesvik6661RapForm>(259), "259").value(1).toStdString(),
        testing::MatchesRegex(
            R"(1001\|10000000146\|AYŞE ÇAĞ\|01.09.2015\|\|A \(Aylık\)\|30.000,00\|30,0*\|2.550,00\|85,00\|2022/05)"));
    // The 25 days of 2023 are fewer than the 30 of 2022, so they are the limit: 25 × 3.33 = 83.25.
    // With a premium of 100, of which 40 is covered, only 60 is paid, and the support stops there.
    EXPECT_THAT(Summary(), EqualRows({u"2022/5 Yılı Top.SGK Günü|30"_s, u"2023/5 Yılı Top.SGK Günü|25"_s,
                                      u"2023/5 Yılı Desteğe Esas Gün|25"_s, u"2023/5 Yılı Destek Tutarı|83,25"_s}));
    Write(u"UPDATE TBLPUAN SET TSSK_ISVR = 100");
    EXPECT_THAT(Summary().mid(3),
                EqualRows({u"2023/5 Yılı Destek Tutarı|60"_s, u"2023/5 Yılı Ödenen İşveren Primi|60"_s}));
    // 2,551 over 30 days is just above 85 a day, so last year gives no days at all.
    Write(u"UPDATE TBLPUAN SET TSSK_ISVR_MAT_HES = 2551 WHERE YIL = 2022");
    EXPECT_EQ(Summary().value(2), u"2023/5 Yılı Desteğe Esas Gün|0");
    // With 2023 as the base year, the days of 2022 no longer limit the support. Their row
    // disappears, so the supported days move from index 2 to 1.
    Write(u"UPDATE TBLKODPRM SET ASGARIUCRETBAZYIL = 2023");
    EXPECT_EQ(Summary().value(1), u"2023/5 Yılı Desteğe Esas Gün|25");
}

// The days of last year, counted by hand: 30 of employee 1001, 20 of one who has left since, and 30 of one who was paid
// in two parts, each with 85 a day. Employees who earned more a day, were hired this year or are pensioners don't
// count.
TEST_F(Support, EqualsThatOfThePayslipsForDifferentEmployees) {
    Grow(5);
    // Employee 200000 has 20 days at 85. Employee 200001 earned 85.01 a day and is over the limit.
    // 200002 has no payslip in 2022, and 200003 is the pensioner. Employee 200004 gets the first
    // of his two parts here.
    Write(
        u"UPDATE TBLPUAN SET TSSK_NORM_GUN = 20, TSSK_ISVR_MAT_HES = 1700 WHERE SICILNO = '200000' AND YIL = 2022; "
        "UPDATE TBLPUAN SET TSSK_ISVR_MAT_HES = 2550.3 WHERE SICILNO = '200001' AND YIL = 2022; "
        "DELETE FROM TBLPUAN WHERE SICILNO = '200002' AND YIL = 2022; "
        "UPDATE TBLSICIL SET CIKISTAR = '2022-05-20' WHERE SICILNO = '200000'; "
        "DELETE FROM TBLPUAN WHERE SICILNO = '200000' AND YIL = 2023; "
        "DELETE FROM TBLSICILAY WHERE SICILNO = '200000' AND YIL = 2023; "
        "UPDATE TBLSICILAY SET SSKBELGE = '02' WHERE SICILNO = '200003'; "
        "UPDATE TBLPUAN SET TSSK_NORM_GUN = 10, TSSK_ISVR_MAT_HES = 800 WHERE SICILNO = '200004' AND YIL = 2022");
    const QString part = u"SICILNO = '200004' AND YIL = 2022 AND AY = 5 AND AYICI = 0"_s;
    CopyRows(Driver(), u"TBLSICILAY"_s, u"AYICI"_s, u"1"_s, part);
    CopyRows(Driver(), u"TBLPUAN"_s, u"AYICI"_s, u"1"_s, part);
    // The parts of employee 200004 have 80 and 87.50 a day. Judged alone, the second would be over
    // the limit. Together they are 2,550 for 30 days, exactly 85, so all 30 days count.
    Write(u"UPDATE TBLPUAN SET TSSK_NORM_GUN = 20, TSSK_ISVR_MAT_HES = 1750 WHERE AYICI = 1");

    // In 2023 four employees have 25 days each, which makes 100. Last year's 30 + 20 + 30 = 80 is
    // less, so the support is 80 × 3.33 = 266.40.
    EXPECT_THAT(Summary(), EqualRows({u"2022/5 Yılı Top.SGK Günü|80"_s, u"2023/5 Yılı Top.SGK Günü|100"_s,
                                      u"2023/5 Yılı Desteğe Esas Gün|80"_s, u"2023/5 Yılı Destek Tutarı|266,40"_s}));
    const TBordroGlobalQueries june(CompanyMonth::Current());
    const MinimumWageSupport support = CalculateMinimumWageSupport(june.Parameters(), 2023, 6, false);
    EXPECT_EQ(support.Gun, 80);
    EXPECT_DOUBLE_EQ(support.Tutar, 266.4);
}

TEST_F(Support, CountsMiningDaysOneAndAHalfTimes) {
    Write(
        u"UPDATE TBLSIRKET SET SSK_MESLEK = '0510'; UPDATE TBLSICILAY SET SSKBELGE = '04'; "
        "UPDATE TBLPUAN SET TSSK_ISVR_MAT_HES = 14310");
    // Ten of the days are mining days and count as 15. May 2022 has 20 + 15 = 35 days and May 2023
    // has 15 + 15 = 30. The pay of 14,310 is 477 a day, far above the 85 in YEDEK15, and still
    // counts for a mine.
    EXPECT_THAT(Summary().mid(0, 4),
                EqualRows({u"2022/5 Yılı Top.SGK Günü|35"_s, u"2022/5 Yılı Top.Maden SGK Günü|15"_s,
                           u"2023/5 Yılı Top.SGK Günü|30"_s, u"2023/5 Yılı Desteğe Esas Gün|30"_s}));

    // 30,000 over 30 days is 1,000 a day, twice the 500 in YEDEK15, and is the last amount that
    // counts. One lira more removes all days.
    Write(u"UPDATE TBLKODPRM SET YEDEK15 = 500; UPDATE TBLPUAN SET TSSK_ISVR_MAT_HES = 30000");
    EXPECT_EQ(Summary().value(0), u"2022/5 Yılı Top.SGK Günü|35");
    Write(u"UPDATE TBLPUAN SET TSSK_ISVR_MAT_HES = 30001");
    EXPECT_EQ(Summary().value(0), u"2022/5 Yılı Top.SGK Günü|0");
}

TEST_F(Support, CountsEachPremiumOnceInACumulatedList) {
    Write(u"UPDATE TBLPUAN SET TSSK_ISVR = 50");
    Grow(1);
    AddSecondCompany();
    auto& form = Open<TAsgUcrTesvik6661RapForm>(259);
    form.sirket2->SetText(u"02"_s);
    form.sirkum->SetChecked(true);
    form.Siralama->SetItemIndex(1);
    // Each payslip has a premium of 50 less the 40 covered. Two employees in each of two companies
    // give 4 × 10 = 40, in a single row.
    EXPECT_EQ(Report(form).filter(u"Primi"_s), QStringList{u"2023/5 Yılı Ödenen İşveren Primi|40,00"_s});
}

}  // namespace
