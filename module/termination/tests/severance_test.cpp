/*
 * Drives the severance and notice pay screens and reports through their controls and compares what
 * they show with amounts worked out by hand. Each test first shapes the database with SQL, then
 * opens a form by its program number, types into it, and reads back edit texts, report rows or
 * stored rows. The order matters: the data must stand before a form is opened or a report is run
 * on it. Most cases turn on employee 1001 leaving on 31 January 2025, so the expected figures can
 * be traced from start date and wage alone.
 */
#include "framework/forms/form_status_line.h"
#include "module/termination/f_kid_ihba.h"
#include "module/termination/kidem_hesap_kodu_form.h"
#include "module/termination/kidem_hesaplama_form.h"
#include "module/termination/kidem_par_form.h"
#include "module/termination/kidem_yuku_form.h"
#include "module/termination/tests/leaving_desktop.h"
#include "module/termination/ufrs_kidem_yuku_form.h"
#include "module/wagecodes/uc_hes_kod_tan_form.h"

namespace {

// Shared ground for the tests below: it sets the tax switches once per test and offers helpers to
// set up an employee, run a report for a range of employees and pick cells from its rows. Report
// cells are addressed by position, so a new column in a report shifts the indexes used in the
// tests.
class SeverancePrograms : public LeavingDesktop {
protected:
    // Turns off income tax and the exemptions of the minimum wage, which the engine's own tests cover.
    SeverancePrograms() {
        // With income tax off, net differs from gross by the stamp tax alone: 30,000 x (1 -
        // 0.00759) = 29,772.30. The test of the tax bracket sets this switch back to 'E' for
        // itself.
        Do("UPDATE KIDHESAP SET IHBARGVER = 'H'");
        Do("UPDATE TBLSICILAY SET S_YEDEK2 = 'H'");
    }

    // Neither update names a company, so where company 02 also has an employee 1001, both get the
    // same start and wage. The test of company rules relies on that.
    void SetStartAndWage(const char* since, double wage) {
        Change(Sql(u"UPDATE TBLSICIL SET BUNYE_GIRTAR=%1 WHERE SICILNO='1001'", QString::fromUtf8(since)));
        Change(Sql(u"UPDATE TBLSICILAY SET UCRETI=%1 WHERE SICILNO='1001'", wage));
    }
    // Works for several report forms because they share the names of the two employee fields. The
    // date field is passed in since its name differs between forms. The day is fixed at 31 January
    // 2025, the day on which the expected service days and amounts rest.
    template <class Form>
    QStringList Report(Form& form, TZelMaskEdit& date, const char* first = "1001", const char* last = "1001") {
        Enter(*form.sicilno1, first);
        Enter(*form.sicilno2, last);
        date.SetText(u"31.01.2025"_s);
        return RowsOf(RunReport(form));
    }
    // Finds a row by its first cell. The bar is part of the comparison, so 100 does not match
    // 1001.
    static QStringList Cells(const QStringList& rows, const QString& first) {
        for (const QString& row : rows)
            if (row.startsWith(first + u'|')) return row.split(u'|');
        // An employee who is not listed yields 24 empty cells, enough for the highest index used
        // here, 23. Tests can therefore index the result directly and compare cell 0 with an empty
        // text to prove absence.
        return QStringList(24);
    }
    // Moves step by step in the direction of the wanted page. The direction is worked out again
    // before the second step, and two steps are the limit, so a page further away fails the
    // assertion. That assertion ends this helper only, not the test that called it.
    static void TurnTo(TPageControl& pages, TTabSheet* page) {
        pages.SelectNextPage(page->PageIndex() > pages.ActivePageIndex());
        if (pages.ActivePage() != page) pages.SelectNextPage(page->PageIndex() > pages.ActivePageIndex());
        Settle();
        ASSERT_EQ(pages.ActivePage(), page);
    }
};

// Takes each career through the form, the liability report, the second report and the printed
// slip, and expects the same figures from them. The amount in the form's total field is read once
// and then serves as the expected value for the other two places that show it.
TEST_F(SeverancePrograms, FormSlipAndBothReportsAgreeWithTheLaw) {
    // The ceiling is 46,655.43 a month, the stamp tax 7.59 per mille.
    const struct {
        const char* since;
        double wage;
        QStringView service, noticeDays, gross, net, notice;
    } careers[] = {
        {"2024-08-02", 30000, u"183", u"14", u"0,00", u"0,00", u"13.893,74"},
        {"2024-08-01", 30000, u"184", u"28", u"0,00", u"0,00", u"27.787,48"},
        {"2024-07-31", 30000, u"185", u"28", u"0,00", u"0,00", u"27.787,48"},
        {"2024-02-02", 30000, u"365", u"28", u"30.000,00", u"29.772,30", u"27.787,48"},
        {"2023-07-31", 30000, u"551", u"42", u"45.287,67", u"44.943,94", u"41.681,22"},
        {"2024-02-02", 46650, u"365", u"28", u"46.650,00", u"46.295,93", u"43.209,53"},
        {"2022-02-01", 30000, u"1096", u"42", u"90.082,19", u"89.398,47", u"41.681,22"},
        {"2022-01-31", 60000, u"1097", u"56", u"140.221,94", u"139.157,66", u"111.149,92"},
    };
    // Taken before the loop and compared after it, to prove that looking at the form and running
    // the reports leaves these two tables as they were.
    const QStringList before = Tables(u"TBLKIDEMPUA KIDEMPUATMP"_s);
    for (const auto& career : careers) {
        SCOPED_TRACE(career.since);
        SetStartAndWage(career.since, career.wage);
        auto& form = Open<TKidemHesaplamaForm>(68);
        Enter(*form.CikisTar, "31012025");
        EXPECT_EQ(form.CalG->Text(), career.service);
        EXPECT_EQ(form.IhbG->Text(), career.noticeDays);
        EXPECT_EQ(form.Kbrut->Text(), career.gross);
        EXPECT_EQ(form.KNet->Text(), career.net);
        EXPECT_EQ(form.INet->Text(), career.notice);
        const QString total = form.ToplamTazminat->Text();
        form.Close();

        auto& liability = Open<TKidemYukuForm>(70);
        const QStringList row = Cells(Report(liability, *liability.CikisTar), u"1001"_s);
        EXPECT_EQ(row.value(14), career.net);
        EXPECT_EQ(row.value(22), career.notice);
        EXPECT_EQ(row.value(23), total);
        EXPECT_GT(liability.ActiveRaporForm()->RaporBook->PageCount(), 1) << "On one page nobody can read it";
        auto& standard = Open<TUFRSKidemYukuForm>(251);
        // No interest rate or probability is entered here, and the last amount of this report
        // equals the plain gross pay.
        EXPECT_EQ(Cells(Report(standard, *standard.CikisTar), u"1001"_s).value(18), career.gross);

        auto& slips = Open<TF_KidIhba>(69);
        const QStringList slip = Report(slips, *slips.f_tarih);
        // Must hold before the fixed line numbers below are used, as a shorter slip would be
        // indexed past its end.
        ASSERT_EQ(slip.size(), 43);
        for (const QString& line : slip) EXPECT_EQ(line.size(), 131) << line.toStdString();
        // The slip leaves the severance field blank when the amount is zero, where the form shows
        // 0,00. Values are cut out by character position, which is why the width of each line is
        // checked first.
        EXPECT_EQ(slip[32].mid(20, 16).trimmed(), career.net == u"0,00" ? u"" : career.net);
        EXPECT_EQ(slip[33].mid(56, 15).trimmed(), career.notice);
        EXPECT_EQ(slip[35].mid(29, 14).trimmed(), total);
    }
    EXPECT_EQ(Tables(u"TBLKIDEMPUA KIDEMPUATMP"_s), before);
}

TEST_F(SeverancePrograms, SlipOfFormerEmployeeCanBePrintedByNumber) {
    auto& slips = Open<TF_KidIhba>(69);
    // The same 43 lines as for one working employee, so exactly one slip is printed.
    EXPECT_EQ(Report(slips, *slips.f_tarih, "1014", "1014").size(), 43);
}

TEST_F(SeverancePrograms, NewWageCodeLeavesSeveranceUnchanged) {
    SetStartAndWage("2024-02-02", 30000);
    auto& codes = Open<TUcHesKodTanForm>(21);
    Enter(*codes.HesapKodu, "SAAT");
    codes.Sayfalar->SetActivePage(codes.KazSayfa);
    Settle();
    codes.Close();
    Do("UPDATE TBLSICILAY SET HESAPKODU='SAAT' WHERE ISYERI='01' AND SICILNO='1001'");
    auto& form = Open<TKidemHesaplamaForm>(68);
    Enter(*form.CikisTar, "31012025");
    // The employee now has the new code, yet the amounts are those of 365 days at 30,000: one full
    // month of severance and 28 days of notice.
    EXPECT_EQ(form.Kbrut->Text() + u' ' + form.IBrut->Text(), u"30.000,00 28.000,00");
}

TEST_F(SeverancePrograms, AllowancesCountForNoticePayOnlyWhenRulesSaySo) {
    SetStartAndWage("2024-02-02", 30000);
    // Amount times number of payments gives the yearly sum: 1825 x 2 = 3,650 is 10 a day and 7300
    // x 1 is 20 a day. Thirty days of both add 900 to the month, hence the 30,900 below.
    Do("INSERT INTO KIDEMDET VALUES ('01','AYLIK',2,1,'B',1825,0,2), ('01','AYLIK',2,2,'B',7300,0,1)");
    Do("INSERT INTO TBLKIDEMPUA VALUES ('01','1001',2,1,0), ('01','1001',2,2,0)");
    // Severance includes the allowances under either setting; only notice changes. With them it is
    // 30,900 / 30 x 28 = 28,840, without them 30,000 / 30 x 28 = 28,000.
    for (const auto& [withExtras, notice] : {std::pair{'E', u"28.840,00"_s}, {'H', u"28.000,00"_s}}) {
        Change(Sql(u"UPDATE KIDHESAP SET IHBAREK=%1", withExtras));
        auto& form = Open<TKidemHesaplamaForm>(68);
        Enter(*form.CikisTar, "31012025");
        EXPECT_EQ(form.Kbrut->Text(), u"30.900,00");
        EXPECT_EQ(form.IBrut->Text(), notice);
        form.Close();
    }
}

TEST_F(SeverancePrograms, NoticePayIsTaxedOnTopOfYearsTaxBase) {
    SetStartAndWage("2024-03-02", 30001);
    Do("UPDATE KIDHESAP SET IHBARGVER = 'E'");
    // The base so far already lies above 158,000, so no part of the notice pay falls into the
    // lower bracket, and 188,000.93 stays below 330,000.
    Do("UPDATE TBLSICILAY SET GV_MAT = 160000 WHERE SICILNO = '1001'");
    auto& form = Open<TKidemHesaplamaForm>(68);
    Enter(*form.CikisTar, "03022025");
    // 28 days give 28,000.93, all in the bracket of 20 % from 158,000 to 330,000; the stamp tax is 212.53.
    EXPECT_EQ(form.IGv->Text(), u"5.600,19");
    EXPECT_EQ(form.INet->Text(), u"22.188,21");
}

TEST_F(SeverancePrograms, LiabilityIsDiscountedFromRetirementDate) {
    SetStartAndWage("2022-01-31", 60000);
    // This day is 3,650 days after the reporting day, which makes exactly ten years of 365 days
    // and keeps the powers below whole.
    Do("UPDATE TBLSICIL SET EMEKLILIK_TARIHI = '2035-01-29' WHERE SICILNO = '1001'");
    Do("UPDATE TBLSICIL SET SIGORTA_ILK_GIR_TAR = '2000-03-01' WHERE SICILNO IN ('1002', '1003')");
    auto& form = Open<TUFRSKidemYukuForm>(251);
    form.neFaizOran->SetText(u"10"_s);
    form.neOlasilik->SetText(u"0,95"_s);
    const QStringList rows = Report(form, *form.CikisTar, "1001", "1003");
    // The gross pay of 140,221.936 is divided by 1.1^10, and then multiplied by 0.95^10.
    EXPECT_THAT(Cells(rows, u"1001"_s).mid(14),
                ElementsAre(u"3.650", u"0,38554", u"54.061,63", u"0,59874", u"32.368,69"));
    // The same first insurance day gives these two employees retirement dates five years apart,
    // one after the reporting day and one before it.
    EXPECT_EQ(Cells(rows, u"1002"_s).value(13), u"02.03.2025");
    EXPECT_EQ(Cells(rows, u"1003"_s).value(13), u"02.03.2020");
    // Whoever could have retired before the reporting day has no years left to discount, so the
    // final amount equals the undiscounted one.
    EXPECT_EQ(Cells(rows, u"1003"_s).value(18), Cells(rows, u"1003"_s).value(12));
}

TEST_F(SeverancePrograms, EachCompanyHasItsOwnRulesAndTotal) {
    BecomeHeadOffice();
    SetStartAndWage("2024-02-02", 30000);
    // Company 02 gets a ceiling below the wage of 30,000, so its employee 1001 counts with 15,000
    // while the one of company 01 keeps 30,000. A mix-up of the two rule sets would change the
    // sums.
    Do("UPDATE TBLGLOB SET KIDEM_TAV = 15000 WHERE ISYERI = '02'");
    for (const bool joined : {false, true}) {
        auto& form = Open<TKidemYukuForm>(70);
        form.sirket2->SetText(u"02"_s);
        form.sirkum->SetChecked(joined);
        QStringList totals;
        // Picks subtotals as well as the grand total, since both labels end in the same word.
        // Joined companies give one total; separate ones give a total each and a grand total.
        for (const QString& row : Report(form, *form.CikisTar))
            if (const QStringList cells = row.split(u'|'); cells[0].endsWith(u"TOPLAM"))
                totals.append(cells[0] + u' ' + cells[12]);
        EXPECT_EQ(totals,
                  (joined ? QStringList{u"TOPLAM 45.000,00"_s}
                          : QStringList{u"TOPLAM 30.000,00"_s, u"TOPLAM 15.000,00"_s, u"GENEL TOPLAM 45.000,00"_s}));
        form.Close();
    }
}

// January is opened again. Employee 1001 left at its end, and has come back since.
TEST_F(SeverancePrograms, ReopenedMonthListsEmployeeWhoReturnedLater) {
    Do("UPDATE KIDEMPAR SET YEDEK1 = 'G'");
    // Opens the form and runs the report anew on each call, so that every check sees the data as
    // just changed. The result is empty when 1001 is not listed.
    const auto listed = [this] {
        auto& form = Open<TKidemYukuForm>(70);
        return Cells(Report(form, *form.CikisTar), u"1001"_s)[0];
    };
    EXPECT_EQ(listed(), u"1001");
    // The current entry date now lies after the reporting day. Without a row in the history of
    // entries and exits, nothing shows that he worked in January, and he drops out of the list.
    Do("UPDATE TBLSICIL SET GIRISTAR='2025-03-03' WHERE ISYERI='01' AND SICILNO='1001'");
    Do("DELETE FROM TBLGIRCIK WHERE ISYERI='01' AND SICILNO='1001'");
    EXPECT_EQ(listed(), u"");
    // An exit on the reporting day itself still counts as working on that day.
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, KIDEME_TABI) VALUES ('01', '1001', '2020-01-01', "
       "'2025-01-31', 'E')");
    EXPECT_EQ(listed(), u"1001");
    // Nothing is owed yet on the day of entry.
    Do("UPDATE TBLGIRCIK SET GIRISTAR='2025-01-31', CIKISTAR='2025-02-14' WHERE ISYERI='01' AND SICILNO='1001'");
    EXPECT_EQ(listed(), u"");
}

// On 31 January, employee 1001 works here until 5 February, 1006 is away until 3 February, and 1008 has his last day
// before company 02 takes him over.
TEST_F(SeverancePrograms, LiabilityOfPastDayListsWhoWorkedThen) {
    BecomeHeadOffice();
    // The transfer is made before the months move on. The two later calls of NextMonth turn 31
    // January into a past day, so the report has to go by the dates of entry and exit.
    ASSERT_TRUE(PrepareTransfer(u"1008"_s, u"1008"_s, 31).Transfer(true));
    Do("UPDATE TBLGIRCIK SET CIKISTAR='2025-01-20' WHERE ISYERI='01' AND SICILNO='1006'; INSERT INTO TBLGIRCIK "
       "(ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1006', '2025-02-03'); UPDATE TBLSICIL SET GIRISTAR='2025-02-03' "
       "WHERE ISYERI='01' AND SICILNO='1006'");
    NextMonth();
    for (const char* table : {"TBLSICIL", "TBLGIRCIK"})
        Change(Sql(u"UPDATE %1 SET CIKISTAR='2025-02-05' WHERE ISYERI='01' AND SICILNO='1001'",
                   Raw(QString::fromUtf8(table))));
    Do("UPDATE TBLKIDEM SET CALG=4321 WHERE ISYERI='01' AND SICILNO='1001'");
    NextMonth();
    const auto listed = [&](auto& form) {
        form.sirket2->SetText(u"02"_s);
        QStringList numbers;
        for (const QString& row : Report(form, *form.CikisTar, "1001", "1008"))
            if (row.startsWith(u"100"))
                numbers.append(row.section(u'|', 0, 0));
            else if (row.contains(u"4321"))
                numbers.append(u"typed days"_s);
        return numbers.join(u' ');
    };
    // 1006 is absent because of the gap between his two periods. 1008 stands under company 01
    // only, although he has since been taken over.
    const QString expected = u"1001 1002 1003 1004 1005 1008 1001 1002 1003"_s;  // the last three are of company 02
    EXPECT_EQ(listed(Open<TKidemYukuForm>(70)), expected);
    EXPECT_EQ(listed(Open<TUFRSKidemYukuForm>(251)), expected);
}

TEST_F(SeverancePrograms, TransferredEmployeeIsListedOnceInOpenMonth) {
    BecomeHeadOffice();
    // The employee gets a new number in company 02 here, so the old and the new one can be told
    // apart in a single report over the range 1008 to 2008.
    ASSERT_TRUE(PrepareTransfer(u"1008"_s, u"2008"_s).Transfer(true));
    auto& form = Open<TKidemYukuForm>(70);
    form.sirket2->SetText(u"02"_s);
    const QStringList rows = Report(form, *form.CikisTar, "1008", "2008");
    EXPECT_EQ(Cells(rows, u"1008"_s)[0], u"");
    EXPECT_EQ(Cells(rows, u"2008"_s)[0], u"2008");
}

// Types the same changes twice and ends the first round with F6 and the second with F5. The checks
// at the head of the second round prove that F6 brought back both the stored row and the shown
// notice days.
TEST_F(SeverancePrograms, TypedDaysAndNoticeChoiceAreStoredOnlyOnSave) {
    auto& form = Open<TKidemHesaplamaForm>(68);
    Enter(*form.SicilNo, "1007");
    const char* stored = "SELECT CALG, IHBAR_VAR FROM KIDEM WHERE ISYERI='01' AND SICILNO='1007'";
    for (const char* key : {"F6", "F5"}) {
        EXPECT_EQ(One(stored), u"0|E");
        EXPECT_EQ(form.IhbG->Text(), u"42");
        Enter(*form.CalG, "730");
        ClickOn(*form.Ihbar);
        // 730 typed days are two years of 365, so two months of 30,000 are owed.
        EXPECT_EQ(form.Kbrut->Text(), u"60.000,00");
        EXPECT_EQ(form.INet->Text(), u"0,00");
        Press(key);
    }
    EXPECT_EQ(One(stored), u"730|H");
    // With notice switched off, the total is the severance alone less stamp tax: 60,000 x 0.99241
    // = 59,544.60.
    EXPECT_EQ(form.ToplamTazminat->Text(), u"59.544,60");
}

TEST_F(SeverancePrograms, ItemAmountIsTypedOrCopiedFromPayroll) {
    Do("INSERT INTO KIDEMDET VALUES ('01', 'AYLIK', 2, 1, 'B', 0, 0, 12)");
    Do("UPDATE TBLPUANTAJ SET TUTAR = 730 WHERE SICILNO = '1001' AND TIP = 2 AND SIRA_NO = 1");
    const char* amounts = "SELECT TUTAR FROM TBLKIDEMPUA WHERE ISYERI='01' AND SICILNO='1001' ORDER BY TIP";
    auto& form = Open<TKidemHesaplamaForm>(68);
    TurnTo(*form.KidemHesPage, form.Detaylar);
    Enter(*form.AylikT, "600");
    // The monthly amount fills the daily one: 600 / 30 = 20.
    EXPECT_EQ(form.GunlukT->AsFloat(), 20);
    Press("F5");
    ClickOn(*form.Tip->Button(1));
    Enter(*form.SiraNo, "1");
    Enter(*form.GunlukT, "10");
    // What is stored is a yearly sum. A monthly 600 counts twelve times, giving 7,200; a daily 10
    // counts 365 times, giving 3,650.
    EXPECT_THAT(Select(amounts), ElementsAre(u"7200", u"3650"));

    // The month is paid in two parts.
    Do("INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES ('01', '1001', 2025, 1, "
       "1, "
       "2, 1, 70)");
    // The answers to the question and to the message are set up before the click that brings them
    // up.
    User.Box(mrYes).Box(mrOk);
    form.MenuItem1->Click();
    // The copy adds both parts of the month, 730 + 70 = 800, and replaces the typed amount of that
    // item. The other item keeps its 7,200.
    EXPECT_THAT(Select(amounts), ElementsAre(u"7200", u"800"));
}

TEST_F(SeverancePrograms, ItemsOfFormerWageCodeDoNotCount) {
    // Reads the employee's row again on each call and builds the company rules anew, so no result
    // is carried over from before a change.
    const auto monthly = [] {
        TXQuery Kidem(nullptr);
        Kidem.RecSQL(u"SELECT * FROM KIDEM WHERE ISYERI='01' AND SICILNO='1001'"_s);
        return CompanySeverance(u"01"_s).Of(Kidem, EncodeDate(2025, 1, 31), CompanySeverance::Stored).atot;
    };
    Do("DELETE FROM TBLPUANTAJ WHERE TIP = 2");
    // A yearly 12,000 adds 1,000 to the month, which explains the difference between 43,000 and
    // 42,000.
    Do("INSERT INTO TBLKIDEMPUA (ISYERI, SICILNO, TIP, SIRA_NO, TUTAR) VALUES ('01', '1001', 2, 1, 12000)");
    EXPECT_EQ(monthly(), 43000);  // an item that no wage code has any more still counts
    Do("INSERT INTO KIDEMDET VALUES ('01', 'AYLIK', 2, 1, 'B', 1000, 1000, 12)");
    EXPECT_EQ(monthly(), 43000);
    // The item is now defined for AYLIK but not for the employee's new code. Its stored amount
    // remains in the table and no longer counts.
    Do("UPDATE TBLSICILAY SET HESAPKODU = 'YONETIM' WHERE ISYERI = '01' AND SICILNO = '1001'");
    EXPECT_EQ(monthly(), 42000);
}

TEST_F(SeverancePrograms, StatusLineExplainsWhyNoSeveranceIsOwed) {
    // Removes the items of 1002 alone, so that paging from 1001 over 1002 to the next employee
    // shows the message come and go.
    Change(u"DELETE FROM TBLKIDEMPUA WHERE SICILNO = '1002'"_s);
    auto& form = Open<TKidemHesaplamaForm>(68);
    // Fetches the text on each call, as it changes with the employee on the screen.
    const auto told = [&] { return TFormStatusLine::Of(form)->Text(TFormStatusLine::Keys); };
    EXPECT_FALSE(told().contains(u"Kıdem tazminatı 0 çıktı"));
    Press("PgDown");
    EXPECT_EQ(form.SicilNo->Text(), u"1002");
    EXPECT_TRUE(told().startsWith(u"Kıdem tazminatı 0 çıktı")) << told().toStdString();
    Press("PgDown");
    EXPECT_FALSE(told().contains(u"Kıdem tazminatı 0 çıktı"));
}

TEST_F(SeverancePrograms, ChangedItemUpdatesAmountsOfItsEmployees) {
    auto& form = Open<TKidemHesapKoduForm>(67);
    Enter(*form.HesKod, "AYLIK");
    TurnTo(*form.TanimPControl, form.YardimTabSheet);
    Enter(*form.SiraNo2, "1");
    Enter(*form.YardimIsci, "500");
    Enter(*form.YardimAy, "4");
    const char* amounts = "SELECT ISYERI, TUTAR, COUNT(*) FROM TBLKIDEMPUA WHERE TIP=2 GROUP BY ISYERI, TUTAR";
    // There must be a single group: 500 x 4 = 2,000 for each employee of company 01 with this
    // code, and no row elsewhere.
    EXPECT_EQ(One(amounts),
              u"01|2000|"_s + One("SELECT COUNT(*) FROM TBLSICILAY WHERE ISYERI='01' AND HESAPKODU='AYLIK'"));

    const char* two = "SELECT TUTAR FROM TBLKIDEMPUA WHERE TIP=2 AND SICILNO IN ('1001','1006') ORDER BY SICILNO";
    // Gives 1006 an amount that does not come from the item, to see which of the next changes
    // overwrite it.
    Do("UPDATE TBLKIDEMPUA SET TUTAR=777 WHERE TIP=2 AND SICILNO='1006'");
    Enter(*form.SiraNo2, "1");
    Enter(*form.YardimAy, "12");
    // Raising the payments from 4 to 12 leaves both stored amounts alone at this point, although
    // 500 x 12 would be 6,000.
    EXPECT_THAT(Select(two), ElementsAre(u"2000", u"777"));
    Enter(*form.SiraNo2, "1");
    Enter(*form.YardimIsci, "0");
    Press("F5");
    // The amount of 0 reaches both employees once saved, and replaces even the differing 777.
    EXPECT_THAT(Select(two), ElementsAre(u"0", u"0"));

    form.YardimIsci->SetFocus();
    Press("F8");
    EXPECT_TRUE(form.SiraNo2->Focused()) << "a new item begins with its number, which is no amount";
    Enter(*form.SiraNo2, "1");
    User.Box(mrYes);
    form.Qu_Yardimlar->Delete();
    // Deleting the item also removes the employees' amounts that belong to it.
    EXPECT_THAT(Select(amounts), IsEmpty());
}

TEST_F(SeverancePrograms, EmptyNewItemDoesNotBlockListOrPageChange) {
    // Starts an item and leaves it empty, once by clicking a row of the list and once by changing
    // the page. It takes the controls as parameters, since two forms have to behave alike.
    const auto beginAndLeave = [](TPageControl& pages, TTabSheet* other, TKeyEdit& number, TZelvarGrid& list) {
        const auto begin = [&] {
            number.SetFocus();
            Press("F8");
            EXPECT_EQ(number.Text(), u"0");
        };
        begin();
        const QPoint first = list.CellRect(2, 1).center();
        ClickAt(list, first.x(), first.y());
        // Number 1 instead of 0 shows that the click reached the existing item and the empty one
        // did not hold the focus.
        EXPECT_EQ(number.Text(), u"1");
        begin();
        TurnTo(pages, other);
    };
    auto& rules = Open<TKidemHesapKoduForm>(67);
    Enter(*rules.HesKod, "AYLIK");
    TurnTo(*rules.TanimPControl, rules.KazancTabSheet);
    beginAndLeave(*rules.TanimPControl, rules.YardimTabSheet, *rules.SirNo, *rules.KazancGrid);
    auto& form = Open<TKidemHesaplamaForm>(68);
    TurnTo(*form.KidemHesPage, form.Detaylar);
    beginAndLeave(*form.KidemHesPage, form.Bilgiler, *form.SiraNo, *form.KidemPuaGrid);
}

TEST_F(SeverancePrograms, NewWageCodePaysThirtyDaysPerYearByDefault) {
    SetStartAndWage("2024-02-02", 30000);
    // With no wage code rules left, the code typed below starts as a new row. Only its days in a
    // year are entered, so the days of pay per year must come from the default.
    Do("DELETE FROM KIDHESAP");
    auto& rules = Open<TKidemHesapKoduForm>(67);
    Enter(*rules.HesKod, "AYLIK");
    Enter(*rules.YilKacGun, "365");
    Press("F5");
    Press("PgUp");
    EXPECT_EQ(rules.HesKod->Text(), u"AYLIK") << "the new row stays when there is none before it";
    rules.Close();
    auto& form = Open<TKidemHesaplamaForm>(68);
    Enter(*form.CikisTar, "31012025");
    // 365 days of service give one full month, which is right only if the default is 30 days.
    EXPECT_EQ(form.Kbrut->Text(), u"30.000,00");
}

TEST_F(SeverancePrograms, ServiceBandsSetDaysPerYearAndEmptyCodeUsesCompanyRules) {
    SetStartAndWage("2022-01-31", 30000);
    // The bands are in months of service and meet between 36 and 37.
    Do("UPDATE KIDHESAP SET KIDGUNHES='E', KIDEMGUNUDETAYLI='E', HIZMET_SURE_BAS_K_1=0, HIZMET_SURE_BIT_K_1=36, "
       "KIDEM_SURE1=30, "
       "HIZMET_SURE_BAS_K_2=37, HIZMET_SURE_BIT_K_2=999, KIDEM_SURE2=45");
    TXQuery Kidem(nullptr);
    Kidem.RecSQL(u"SELECT * FROM KIDEM WHERE ISYERI='01' AND SICILNO='1001'"_s);
    CompanySeverance rules(u"01"_s);
    // Up to 29 January it is 1,095 days, exactly three years of 365 or 36 months. One day more
    // begins month 37 and so falls into the second band.
    EXPECT_EQ(rules.Of(Kidem, EncodeDate(2025, 1, 29), CompanySeverance::Stored).KidG, 30);
    EXPECT_EQ(rules.Of(Kidem, EncodeDate(2025, 1, 30), CompanySeverance::Stored).KidG, 45);

    Do("DELETE FROM KIDEMPAR");
    Do("DELETE FROM KIDHESAP");
    // The rule row is written without days in a year, so the 360 entered for the company below has
    // to take their place.
    Do("INSERT INTO KIDHESAP (ISYERI, HESAPKODU, KIDG) VALUES ('01', 'AYLIK', 30)");
    Enter(*Open<TKidemParForm>(71).YilKacGun, "360");
    Press("F5");
    // From 31 January 2022 to 31 January 2025, both included, is three years and one day, counted
    // here with 360 days to the year.
    EXPECT_EQ(ServiceDaysOf("1001", EncodeDate(2025, 1, 31)), 3 * 360 + 1);
}

}  // namespace
