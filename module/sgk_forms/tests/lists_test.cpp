/*
 * Tests the lists about missing days, the labour force, premiums, ledger cards, and entries and
 * exits. Each test changes the small company of FormsDesktop, opens a program by its number and
 * compares single fields of the printed pages, or lines of the report that LinesOf() or RowsOf()
 * returns. Many expected values follow by arithmetic from the days and amounts that the test
 * enters. Several tests print before and after Transfer() and expect the same values, so a list
 * must not depend on whether its month is still open.
 */
#include "framework/controls/zel_combo_box.h"
#include "framework/reports/rapor_yapisi.h"
#include "framework/reports/templates/template_run.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/period/within_month.h"
#include "module/sgk_forms/aylik_ssk_form.h"
#include "module/sgk_forms/diz_pus.h"
#include "module/sgk_forms/dort_aylik_eksik.h"
#include "module/sgk_forms/is_gi_cik.h"
#include "module/sgk_forms/ise_gir.h"
#include "module/sgk_forms/isgucu_ciz.h"
#include "module/sgk_forms/isgucu_ciz_top_mir_bil_form.h"
#include "module/sgk_forms/kartx_rap_form.h"
#include "module/sgk_forms/tests/forms_desktop.h"
#include "module/sgk_forms/xml_isgucu_cizelge.h"
#include "module/shell/program_table.h"
#include "platform/printing/frame_characters.h"
#include "platform/services/whole_file.h"
#include "tests/support/template_user.h"

using testing::ElementsAre;

namespace {

class Lists : public FormsDesktop {
protected:
    // Their employee numbers begin with 2001.
    void HireMany(int count, const QString& entry, const QString& exit = {}) {
        // SetEmployment() follows Hire() because Hire() copies the dates of 1001. The employees
        // have no payroll lines until a test calls Pay().
        for (int i = 1; i <= count; ++i) {
            Hire(QString::number(2000 + i));
            SetEmployment(QString::number(2000 + i), entry, exit);
        }
    }
    // With width 0 the lines are returned as the report has them. With another width, those that
    // begin with a frame character must have exactly that length, and the listed Turkish letters
    // are made readable.
    QStringList LinesOf(TOnSorguForm& form, const char* picture, int width = 0) {
        TRaporForm& report = RunReport(form);
        KeepPicture(report, picture);
        Sheets = report.RaporBook->PageCount();
        QStringList lines = RowsOf(report);
        for (QString& line : lines) {
            if (width == 0) break;
            if (line.startsWith(u'³')) EXPECT_EQ(line.size(), width) << line.toStdString();
            // Text forms have Turkish letters in the printer's code page, so they are converted back.
            for (const QChar letter : u"İŞşıÜ"_s) line.replace(TurkishToOemChars(letter), letter);
        }
        return lines;
    }
    // Counts columns from 1, while section() counts from 0.
    static QString Columns(const QString& row, int first, int last) { return row.section(u'|', first - 1, last - 1); }

    int Sheets = 0;  // pages of the report that LinesOf() read last
};

// --- Missing days ---

TEST_F(Lists, ClosingTheMonthKeepsItsMissingDays) {
    Write(u"DELETE FROM EKSIKKOD; INSERT INTO EKSIKKOD VALUES ('01', 'İstirahat'), ('21', 'Ücretsiz izin')");
    Hire(u"1002"_s);
    Pay(u"1002"_s, Wage, 21, 21000);
    Pay(u"1002"_s, PaidLeave, 5, 5000);
    AddUnpaidLeave(u"1002"_s, u"2024-03-04"_s, u"2024-03-07"_s, 3, u"01"_s);
    AddUnpaidLeave(u"1002"_s, u"2024-03-11"_s, u"2024-03-13"_s, 2, u"18"_s);
    Hire(u"1003"_s);  // absent for the whole month
    Pay(u"1003"_s, Wage, 0, 0);
    AddUnpaidLeave(u"1003"_s, u"2024-03-01"_s, u"2024-04-01"_s, 31, u"21"_s);
    Hire(u"1004"_s);  // leaves in March, so he has no row in April
    SetEmployment(u"1004"_s, u"2020-01-01"_s, u"2024-03-20"_s);
    Pay(u"1004"_s, Wage, 18, 18000);
    AddUnpaidLeave(u"1004"_s, u"2024-03-04"_s, u"2024-03-06"_s, 2, u"01"_s);
    Hire(u"1005"_s);  // absent for one of 31 days
    Pay(u"1005"_s, Wage, 30, 30000);
    AddUnpaidLeave(u"1005"_s, u"2024-03-04"_s, u"2024-03-05"_s, 1, u"01"_s);

    // The first pass reads the open month, the second the same month after it was closed. Both
    // must print the same.
    for (const bool isClosed : {false, true}) {
        if (isClosed) Transfer();
        auto& form = Open<TDortAylikEksik>(204);
        form.Ay__1->SetText(u"3"_s);
        form.Ay__2->SetText(u"3"_s);
        ExportTo(form, u"EksikGun"_s);
        ASSERT_EQ(Print(form, "EksikGun").size(), 1);
        // 1002 was away for 3 and 2 days for two reasons, so his line has 5 days and the combined
        // code 27. His daily base is (21,000 + 5,000) / 26 = 1,000. 1005 has no line, since 30
        // paid days and 1 absent day fill March. The total is 5 + 31 + 2 = 38.
        ExpectValues(Printed.Pages[0], {{"Adsoy1", "ALİ 1002"},
                                        {"gsay1", "5"},
                                        {"EksikN1", "27"},
                                        {"gpek1", "1.000,00"},
                                        {"eksikgun1", "KÇÖ ve Diğer Nedenler"},
                                        {"gsay2", "31"},
                                        {"eksikgun2", "Ücretsiz izin"},
                                        {"gsay3", "2"},
                                        {"EksikN3", "01"},
                                        {"Adsoy4", ""},
                                        {"TopGunSay", "38"}});
        EXPECT_THAT(Cells({{48, 61}, {68, 78}, {39, 107}}), ElementsAre(u"1.000,00", u"38", u"İl: İSTANBUL"));
        form.Close();
        Settle();
    }
}

// Only the part of a leave that lies in March counts. 1001 returns on 11 March, so 10 of his 15
// days do, and 21 + 10 = 31. 1002 is away from 25 March, which gives 7 days, and 24 + 7 = 31. 1003
// is away before, during and after March, so all 31 days are missing.
TEST_F(Lists, AbsenceOverSeveralMonthsIsMissingInEachWithItsOwnDays) {
    Write(u"UPDATE TBLSICILAY SET SSKKANUN = '00000', K5763_M24_TERKIN = 'H'");
    for (const char* number : {"1002", "1003"}) Hire(QString::fromLatin1(number));
    Pay(u"1001"_s, Wage, 21, 21000);
    AddUnpaidLeave(u"1001"_s, u"2024-02-25"_s, u"2024-03-11"_s, 15, u"01"_s);
    Pay(u"1002"_s, Wage, 24, 24000);
    AddUnpaidLeave(u"1002"_s, u"2024-03-25"_s, u"2024-07-15"_s, 112, u"01"_s);
    Pay(u"1003"_s, Wage, 0, 0);
    AddUnpaidLeave(u"1003"_s, u"2024-02-10"_s, u"2024-04-10"_s, 60, u"21"_s);
    ExpectValues(Print(Open<TOnSorguForm>(221)).at(0), {{"EksikGunSay[1]", "10"}, {"EksikGunSay[2]", "7"}});

    for (const bool isClosed : {false, true}) {
        if (isClosed) Transfer();
        auto& form = Open<TDortAylikEksik>(204);
        for (TZelEdit* month : {form.Ay__1, form.Ay__2}) month->SetText(u"3"_s);
        ExpectValues(Print(form).at(0),
                     {{"gsay1", "10"}, {"EksikN1", "01"}, {"gsay2", "7"}, {"gsay3", "31"}, {"EksikN3", "21"}});
        form.Close();
        Settle();
    }
}

// Both employees leave on 20 March, and their leave runs past that day. 1002 is away from the
// start of the month, which gives 20 days. 1003 is away from 6 March, which gives 15 days, and
// with his 5 paid days these make up the 20 days of his employment.
TEST_F(Lists, LeaveAfterAnExitGivesNoMissingDays) {
    Write(u"UPDATE TBLSICILAY SET SSKKANUN = '00000', K5763_M24_TERKIN = 'H'");
    for (const char* number : {"1002", "1003"}) {
        Hire(QString::fromLatin1(number));
        SetEmployment(QString::fromLatin1(number), u"2020-01-01"_s, u"2024-03-20"_s, u"03"_s);
    }
    Pay(u"1002"_s, Wage, 0, 0);
    AddUnpaidLeave(u"1002"_s, u"2024-02-10"_s, u"2024-04-10"_s, 60, u"21"_s);
    Pay(u"1003"_s, Wage, 5, 5000);
    AddUnpaidLeave(u"1003"_s, u"2024-03-06"_s, u"2024-03-30"_s, 24, u"21"_s);
    ExpectValues(Print(Open<TOnSorguForm>(221)).at(0), {{"EksikGunSay[2]", "20"}, {"EksikGunSay[3]", "15"}});
    Print(Open<TOnSorguForm>(199));
    ExpectValues(Printed.Pages.at(0), {{"EksikGunSay2", "20"}});
    ExpectValues(Printed.Pages.at(1), {{"EksikGunSay2", "15"}});
    for (const bool isClosed : {false, true}) {
        if (isClosed) Transfer();
        auto& form = Open<TDortAylikEksik>(204);
        for (TZelEdit* month : {form.Ay__1, form.Ay__2}) month->SetText(u"3"_s);
        ExpectValues(Print(form).at(0), {{"gsay1", "20"}, {"EksikN1", "21"}, {"gsay2", "15"}, {"gsay3", ""}});
        form.Close();
        Settle();
    }
}

// Employee 1002's card already has his entry in April, because March was closed and opened again.
TEST_F(Lists, RehiredEmployeeKeepsMissingDaysOfHisEarlierEmployment) {
    Hire(u"1002"_s);
    // This has to come before the INSERT, because it would overwrite the dates of the earlier
    // employment as well. That one ended on 20 February, and 15 paid and 5 absent days fill the
    // time until then.
    SetEmployment(u"1002"_s, u"2024-04-01"_s);
    Write(
        u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1002', '2020-01-01', "
        "'2024-02-20')");
    AddCard(u"1002"_s, {2024, 2}, u"NORMAL_GUN, NORMAL_MAT"_s, u"15, 15000"_s);
    AddUnpaidLeave(u"1002"_s, u"2024-02-05"_s, u"2024-02-10"_s, 5, u"01"_s);
    auto& form = Open<TDortAylikEksik>(204);
    form.Ay__1->SetText(u"2"_s);
    ExpectValues(Print(form).at(0), {{"Adsoy1", "ALİ 1002"}, {"gsay1", "5"}, {"Adsoy2", ""}});
}

TEST_F(Lists, EachCompanyHasItsOwnMissingDayPagesAndTotals) {
    // Comes before HireMany(), so company 02 has only employee 1001.
    AddCompany();
    HireMany(21, u"2020-01-01"_s);
    for (int i = 2001; i <= 2021; ++i) {
        AddCard(QString::number(i), {2023, 4}, u"NORMAL_GUN, IZIN_GUN, NORMAL_MAT, IZIN_MAT"_s,
                u"20, 5, 10000, 2500"_s);
        AddUnpaidLeave(QString::number(i), u"2023-04-03"_s, u"2023-04-08"_s, 5, u"01"_s);
    }
    // The base of company 02 is 2,900 / 29 = 100 a day, and its one day of leave gives the total
    // of 100,00 on the third page.
    AddCard(u"1001"_s, {2023, 4}, u"NORMAL_GUN, NORMAL_MAT"_s, u"29, 2900"_s, u"02"_s);
    Write(
        u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU) VALUES ('02', '1001', '2023-04-03', 1, "
        u"'E')");
    auto& form = OpenForBothCompanies<TDortAylikEksik>(204);
    form.yil->SetText(u"2023"_s);
    form.Ay__2->SetText(u"12"_s);
    const auto& pages = Print(form);
    ASSERT_EQ(pages.size(), 3);
    // Compared without trimming, to check the padding that aligns the amount.
    EXPECT_EQ(pages[0]["gpek1"], u"         500,00");
    // The first page holds 20 of the 21 employees. Each has a daily base of (10,000 + 2,500) / 25
    // = 500 and 5 missing days, so the page totals are 20 * 500 = 10,000 and 20 * 5 = 100. The
    // last employee's 5 days are on the second page.
    ExpectValues(
        pages[0],
        {{"TopPek", "10.000,00"}, {"TopGunSay", "100"}, {"TopSayfa", "2"}, {"unvan2", "NAYİ VE TİCARET A.Ş."}});
    ExpectValues(pages[1], {{"TopGunSay", "5"}, {"sno1", "2"}, {"TopSayfa", "2"}});
    ExpectValues(pages[2], {{"unvan", "İKİNCİ A.Ş."}, {"TopPek", "100,00"}, {"sno1", "1"}, {"TopSayfa", "1"}});
}

TEST_F(Lists, UndergroundDaysAreMissingOnTheOrdinaryDocumentAndViceVersa) {
    Pay(u"1001"_s, Wage, 20, 20000);
    Pay(u"1001"_s, Underground, 10, 10000);
    auto& form = Open<TDortAylikEksik>(204);
    // March has 31 days but only 30 are declared, so one more day is missing.
    ExpectValues(Print(form).at(0), {{"gsay1", "11"}, {"EksikN1", "25"}, {"gsay2", ""}});
    // Index 0 selects the underground document. It has 10 of the 31 days, so 21 are missing there,
    // while the ordinary document before had 20 days and lacked 11.
    form.CBMaden->SetItemIndex(0);
    ExpectValues(Print(form).at(0), {{"gsay1", "21"}, {"EksikN1", "25"}, {"gsay2", ""}});
}

TEST_F(Lists, NotionalServiceAndResearchHaveDocumentsOfTheirOwn) {
    enum { Notional = 1, Research, Ordinary };
    const struct {
        char work;
        int ordinaryDays, specialDays, absentDays, document;
        // Days on another document count as missing. With 19 ordinary, 10 special and 2 absent
        // days, the ordinary document lacks 12 days, shown as 10 with code 13 and 2 with code 01,
        // while the special one shows its 21 missing days on a single line. An employee without
        // days of the chosen kind gives no line. If all his days are on one document, only real
        // absence is listed there, so 30 paid days in March give none.
        const char* lines;  // expected lines, each as "days:code"
    } cases[] = {{'I', 20, 10, 0, Notional, "21:25"}, {'I', 20, 10, 0, Research, ""},
                 {'I', 19, 10, 2, Notional, "21:13"}, {'I', 19, 10, 2, Ordinary, "10:13 2:01"},
                 {'A', 20, 10, 0, Research, "21:25"}, {'A', 19, 10, 2, Ordinary, "10:13 2:01"},
                 {'A', 0, 29, 2, Research, "2:01"},   {'A', 0, 29, 2, Ordinary, ""},
                 {'A', 0, 30, 0, Research, ""}};
    auto& form = Open<TDortAylikEksik>(204);
    for (const auto& each : cases) {
        Change(Sql(u"UPDATE TBLHESAPDET SET MADEN = %1 WHERE SIRA_NO = 4; DELETE FROM TBLSICIZIN", each.work));
        Pay(u"1001"_s, Wage, each.ordinaryDays, each.ordinaryDays * 1000);
        Pay(u"1001"_s, Underground, each.specialDays, each.specialDays * 1000);
        if (each.absentDays > 0) AddUnpaidLeave(u"1001"_s, u"2024-03-04"_s, u"2024-03-06"_s, each.absentDays, u"01"_s);
        form.CBMaden->SetItemIndex(each.document);
        // Otherwise a case that prints nothing would find the pages of the case before it.
        Printed.Pages.clear();
        QStringList lines;
        for (const PrintedForms::SentPage& page : Print(form))
            for (const std::string line : {"1", "2", "3"})
                if (const QString days = page[("gsay" + line).c_str()].trimmed(); !days.isEmpty())
                    lines += days + u':' + page[("EksikN" + line).c_str()];
        // `each` is a reference into the array, so the subtraction gives the index of the case.
        EXPECT_EQ(lines.join(u' ').toStdString(), each.lines) << "case " << &each - cases;
    }
}

TEST_F(Lists, MissingDayTextFormNumbersItsPagesAndOmitsWholeMonths) {
    UseDatabaseVersion2();
    HireMany(26, u"2024-03-02"_s);
    for (int i = 2001; i <= 2026; ++i) Pay(QString::number(i), Wage, 28, 28000);
    const QStringList lines = LinesOf(Open<TDortAylikEksik>(204), "EksikGunMetin", 182);
    // A sheet has 9 lines of heading, 50 for employees and 2 at the end. 25 employees fit on it
    // with two lines each, so number 26 begins the second sheet.
    ASSERT_EQ(lines.size(), 2 * (9 + 50 + 2));
    EXPECT_EQ(Sheets, 2);
    // The first line is that of 2001: employee 1001 with his full month is left out. 2001 entered
    // on 2 March, so 30 days remain, of which 28 are paid and 2 are missing. His daily base is
    // 28,000 / 28 = 1,000.
    EXPECT_EQ(lines[10].mid(37, 8), u"ALİ 2001");
    EXPECT_EQ(lines[10].mid(96, 60).simplified(), u"1.000,00³ 2 ³Giriş 02.03.2024");
    EXPECT_TRUE(lines[61 + 3].contains(u" Sayfa : 2"));
    EXPECT_EQ(lines[61 + 10].left(8), u"³ 26   ³");
}

// The same month is read through four programs, which must agree. 1002 has 19 + 2 = 21 premium
// days and 4 missing ones until he leaves on 25 March. With the 30 days and 30,000 of 1001 the
// totals are 51 days and 30,000 + 21,000 + 3,500.55 = 54,500.55, of which 20% is 10,900.11. His
// daily base is 24,500.55 / 21 = 1,166.69.
TEST_F(Lists, AllFormsShowTheDaysAndBasesOfThePremiumDocument) {
    Write(u"UPDATE TBLSICILAY SET SSKKANUN = '00000', K5763_M24_TERKIN = 'H'");
    Hire(u"1002"_s);
    SetEmployment(u"1002"_s, u"2020-01-01"_s, u"2024-03-25"_s, u"03"_s);
    Pay(u"1002"_s, Wage, 19, 19000);
    Pay(u"1002"_s, PaidLeave, 2, 2000);
    Pay(u"1002"_s, Bonus, 0, 3500.55);
    AddUnpaidLeave(u"1002"_s, u"2024-03-04"_s, u"2024-03-08"_s, 4, u"01"_s);
    ExpectValues(Print(Open<TOnSorguForm>(221)).at(0), {{"GUNSAY[2]", "21"},
                                                        {"PrimEKaz_Ucret[2]", "21.000,00"},
                                                        {"PrimEKaz_Ikramiye[2]", "3.500,55"},
                                                        {"EksikGunSay[2]", "4"},
                                                        {"EksikGunNeden[2]", "1"},
                                                        {"PrimOdeSayi", "51"},
                                                        {"MalulMat", "54.500,55"},
                                                        {"Malul", "10.900,11"}});
    ExpectValues(
        Print(Open<TOnSorguForm>(199)).at(0),
        {{"CalismaGun2", "21"}, {"UcretTutar2", "21.000,00"}, {"IkramiyeTutar2", "3.500,55"}, {"EksikGunSay2", "4"}});
    ExpectValues(Print(Open<TOnSorguForm>(204)).at(0), {{"gsay1", "4"}, {"EksikN1", "01"}, {"gpek1", "1.166,69"}});
    const QStringList summary = RowsOf(RunReport(Open<TOnSorguForm>(155)));
    EXPECT_EQ(Columns(summary.at(7), 6, 7), u"51|2");
    EXPECT_EQ(Columns(summary.at(16), 12, 14), u"54.500,55|20,00|10.900,11");
}

// Part of March is closed with 10 days and 10,000, then 11 days and 13,100 are entered for the
// rest. The forms must add both parts: 21 days and 23,100, which is 1,100 a day. With 4 days of
// leave this fills the time until the exit on 25 March.
TEST_F(Lists, AllFormsIncludeTheClosedPartsOfTheMonth) {
    Write(u"UPDATE TBLSICILAY SET SSKKANUN = '00000', K5763_M24_TERKIN = 'H'");
    Pay(u"1001"_s, Wage, 10, 10000);
    BatchRun run(MonthTransferJob());
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    ReloadCompanyPeriod();
    SetEmployment(u"1001"_s, u"2020-01-01"_s, u"2024-03-25"_s, u"03"_s);
    Pay(u"1001"_s, Wage, 11, 13100);
    AddUnpaidLeave(u"1001"_s, u"2024-03-14"_s, u"2024-03-18"_s, 4, u"01"_s);
    ExpectValues(Print(Open<TOnSorguForm>(221)).at(0), {{"GUNSAY[1]", "21"}, {"MalulMat", "23.100,00"}});
    ExpectValues(Print(Open<TOnSorguForm>(199)).at(0), {{"CalismaGun2", "21"}, {"UcretTutar2", "23.100,00"}});
    ExpectValues(Print(Open<TOnSorguForm>(204)).at(0), {{"gsay1", "4"}, {"gpek1", "1.100,00"}, {"gsay2", ""}});
    Set(u"TBLSICILEK", u"1001"_s, u"C_YEDEK1 = 'P'"_s);
    // The wage codes get 0 hours a day, so the company's 7.5 apply: 21 * 7.5 = 157.5.
    Write(u"UPDATE TBLSIRKET SET GUNLUK_SAAT = 7.5; UPDATE TBLHESAP SET GUNLUK_SAAT = 0");
    ExpectValues(Print(Open<TOnSorguForm>(230)).at(0), {{"Calsaat", "157.5"}, {"Kiseay", "1"}});
    const QStringList summary = RowsOf(RunReport(Open<TOnSorguForm>(155)));
    EXPECT_EQ(Columns(summary.at(7), 6, 6), u"21");
    EXPECT_EQ(Columns(summary.at(16), 12, 12), u"23.100,00");
}

TEST_F(Lists, FailedCalculationStopsTheMissingDayForm) {
    Write(u"DELETE FROM TBLSICILEK");
    AddUnpaidLeave(u"1001"_s, u"2024-03-04"_s, u"2024-03-06"_s, 2, u"01"_s);
    // The handler is called directly instead of through Print(), so that its exception reaches
    // this check.
    EXPECT_THROW(Open<TDortAylikEksik>(204).RaporBtn1Click(nullptr), EPayrollError);
}

// --- Labour force reports ---

TEST_F(Lists, EmployeesAreCountedByCategoryAndSex) {
    for (const char* number : {"1002", "1003", "1004", "1005", "1006"}) Hire(QString::fromLatin1(number));
    Set(u"TBLSICILEK", u"1002"_s, u"ISTIHDAM = 'M'"_s);
    Set(u"TBLSICIL", u"1002"_s, u"CINSIYET = 'K', AYRILIS_NEDENI = 'İstifa'"_s);
    SetEmployment(u"1002"_s, u"2020-01-01"_s, u"2024-03-31"_s);
    Set(u"TBLSICILEK", u"1003"_s, u"C_YEDEK1 = 'P'"_s);
    Set(u"TBLSICILAY", u"1004"_s, u"SAKATLIK_DRC = 2, SSKBELGE = '04'"_s);
    // Copies the wage codes as 'YOK' with SSK = 'H' and gives that code to 1005, so that the count
    // also meets an employee whose wage code differs in SSK.
    CopyRows(Driver(), u"TBLHESAP"_s, u"HESAPKODU,SSK"_s, u"'YOK','H'"_s, u"1 = 1"_s);
    Set(u"TBLSICILAY", u"1005"_s, u"HESAPKODU = 'YOK'"_s);
    SetEmployment(u"1006"_s, u"2024-03-10"_s);
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLHESAP"_s})
        CopyRows(Driver(), table, u"AY"_s, u"2"_s, u"AY = 3"_s);
    AddCompany();
    // Leaves company 02 with one employee, so its counts on the last page are 1.
    Write(u"DELETE FROM TBLSICILAY WHERE ISYERI = '02' AND SICILNO <> '1001'");

    auto& form = OpenForBothCompanies<TfrmIsgucuCiz>(230);
    form.CBKisZaman->SetChecked(true);
    const auto& pages = Print(form, "IsgucuCiz");
    // Company 01 has a summary, a page of entries and a page of exits. Company 02 has no movements
    // in March and gets only the summary.
    ASSERT_EQ(pages.size(), 4);
    ExpectValues(pages[0], {{"Bsize", "2"},
                            {"Bsizeal", "1"},
                            {"Bsizecal", "3"},
                            {"Blik", "1"},
                            {"Blikay", "1"},
                            {"Blitopcal", "0"},
                            {"Kise", "1"},
                            {"Kisecal", "1"},
                            {"Oze", "1"},
                            {"Oztopcal", "1"},
                            {"Yertop", "1"},
                            {"Huktop", "0"}});
    ExpectValues(pages[1], {{"AdSoy1", "ALİ 1006"}, {"SosDurum1", "Normal"}, {"AdSoy2", ""}});
    ExpectValues(pages[2], {{"AdSoy111", "ALİ 1002"}, {"AlNeden111", "İstifa"}});
    ExpectValues(pages[3], {{"IsUnvan", "İKİNCİ A.Ş."}, {"Bsize", "1"}, {"Bsizecal", "1"}});

    TurnOn(u"AYLIKISGUCU"_s);
    form.CBAyHar->SetChecked(false);
    form.CBKisZaman->SetChecked(false);
    form.NEGorev->SetText(u"FIRINCI"_s);
    // Pay() replaces the line, so the hours do not add up. The expected counts fit 195 hours for
    // one person with halves rounded to the even number: 97.5 hours are 0.5 and give 0, 292.5 are
    // 1.5 and give 2, and 390 give 2.
    for (const auto& [hours, persons] : {std::pair{97.5, "0"}, {292.5, "2"}, {390, "2"}}) {
        Pay(u"1003"_s, Hours, hours, 1000);
        ASSERT_EQ(Print(form, "IsgucuCiz2").size(), 2);
        ExpectValues(Printed.Pages[0], {{"Kisecal", persons}, {"Blikcal", "1"}});
    }
    EXPECT_EQ(Printed.Pages[0]["Calsaat"], u"390.0");
}

TEST_F(Lists, LongAnnexesContinueOnFurtherPages) {
    Write(u"DELETE FROM CIKNEDEN; INSERT INTO CIKNEDEN VALUES ('03', 'İstifa')");
    HireMany(23, u"2024-03-02"_s, u"2024-03-20"_s);
    // 2018 is the 18th exit, the first one on the continuation page. Being the only one with a
    // reason, he shows that the reason moves to that page with his line.
    SetEmployment(u"2018"_s, u"2024-03-02"_s, u"2024-03-20"_s, u"03"_s);
    const auto& pages = Print(Open<TfrmIsgucuCiz>(230));
    QStringList names;
    for (const auto& page : pages) names += page.name + u' ' + page.cloneRef;
    // 22 entries fit on Page2 and 17 exits on Page3. The 23rd entry and the 18th exit therefore
    // begin the pages that are made as continuations of them.
    ASSERT_THAT(names, ElementsAre(u"Page1 ", u"Page2 ", u"PAGE4 Page2", u"Page3 ", u"PAGE5 Page3"));
    ExpectValues(pages[2], {{"Sira1", "23"}});
    ExpectValues(pages[4], {{"Sira111", "18"}, {"AlNeden111", "İstifa"}, {"AlNeden112", ""}});
}

TEST_F(Lists, AgencyFileHasEachMovementAndOmittedEmployeesAreReported) {
    Write(u"DELETE FROM CIKNEDEN; INSERT INTO CIKNEDEN VALUES ('15', 'Toplu çıkarma')");
    Hire(u"1002"_s, u"KUL_STRING_1 = 'Yeni iş', MESLEGI = '2411.02'"_s);
    SetEmployment(u"1002"_s, u"2024-03-03"_s, u"2024-03-31"_s, u"15"_s);
    Set(u"TBLSICILEK", u"1002"_s, u"B_YEDEK1 = 1"_s);
    Hire(u"1003"_s);
    Set(u"TBLSICIL", u"1003"_s, u"GIRISTAR = NULL"_s);
    // The employees hired here now have no row in TBLGIRCIK, so their dates can only come from the
    // card.
    Write(u"DELETE FROM TBLGIRCIK WHERE SICILNO > '1001'");
    auto& form = Open<TIsgucuCizTopMirBilForm>(244);
    Print(form);
    // Without a file name the form moves the focus to that field.
    EXPECT_EQ(form.ActiveControl(), form.txtFileName);

    form.txtFileName->SetText(Path(u"isgucu.xml"_s));
    form.cbPersonelIseAlinmaNedeni->SetItemIndex(5);
    // The answer to the message box has to be prepared before Print(), which shows it.
    User.Box(mrOk);
    Print(form);
    // 1003 has no entry date, so he is left out of the file and named in the message.
    EXPECT_TRUE(User.Shown.back().endsWith(u"1003 ALİ 1003"));
    const QByteArray bytes = ReadWholeFile(Path(u"isgucu.xml"_s));
    EXPECT_TRUE(bytes.startsWith(R"(<?xml version="1.0" encoding="ISO-8859-9"?>)"));
    // These are 1001, who has no movement, and 1002 twice, once for his entry and once for his
    // exit.
    EXPECT_EQ(bytes.count("<KISI "), 3);
    EXPECT_TRUE(
        bytes.contains("<KISI SIRA=\"2\" TCKNO=\"10000000146\" AD=\"AL\xDD\" SOYAD=\"1002\" SOSYALDURUM=\"13\" "
                       "ISTIHDAMDURUMU=\"0\" MESLEKKODU=\"2411.02\" ALINMAAYRILMATAR=\"2024-03-03T00:00:00.000\" "
                       "ALINMAAYRILMADUR=\"Yeni i\xFE\" ISTENCIKARMADUR=\"\""))
        << bytes.toStdString();
    EXPECT_TRUE(
        bytes.contains("\"2024-03-31T00:00:00.000\" ALINMAAYRILMADUR=\"Toplu \xE7\xFDkarma\" ISTENCIKARMADUR=\"0\""));

    form.cbSadeceGirenCikanEklensin->SetChecked(true);
    User.Box(mrOk);
    Print(form);
    // With only the movements, 1001 drops out and the entry and exit of 1002 remain.
    EXPECT_EQ(ReadWholeFile(Path(u"isgucu.xml"_s)).count("<KISI "), 2);

    // 1002 now has two employments that meet in March: one ended on the 8th and the next began on
    // the 18th. The file needs the exit of the first and the entry of the second.
    SetEmployment(u"1002"_s, u"2024-03-18"_s);
    Write(
        u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU) "
        "VALUES ('01', '1002', '2020-01-01', '2024-03-08', '15')");
    User.Box(mrOk);
    Print(form);
    const QByteArray back = ReadWholeFile(Path(u"isgucu.xml"_s));
    EXPECT_EQ(back.count("<KISI "), 2);
    EXPECT_TRUE(back.contains("\"2024-03-08T") && back.contains("\"2024-03-18T"));

    // Now 1002 comes back only in April, and March is opened again.
    for (const QStringView table : {u"TBLSICIL", u"TBLGIRCIK"})
        Change(Sql(u"UPDATE %1 SET GIRISTAR = '2024-04-01' WHERE SICILNO = '1002' AND GIRISTAR = '2024-03-18'",
                   Raw(table.toString())));
    User.Box(mrOk);
    Print(form);
    const QByteArray again = ReadWholeFile(Path(u"isgucu.xml"_s));
    // The new entry is outside March, so only the exit on 8 March is left.
    EXPECT_EQ(again.count("<KISI "), 1);
    EXPECT_TRUE(again.contains("\"2024-03-08T"));
}

TEST_F(Lists, EachCompanyGetsItsOwnAgencyFile) {
    AddCompany();
    // Hired after AddCompany(), so company 01 has two persons and company 02 has one.
    Hire(u"1002"_s);
    auto& form = OpenForBothCompanies<TIsgucuCizTopMirBilForm>(244);
    const auto write = [&](const QString& first, const QString& last, const QString& file) {
        form.sirket1->SetText(first);
        form.sirket2->SetText(last);
        form.txtFileName->SetText(Path(file));
        User.Box(mrOk);
        Print(form);
    };
    write(u"01"_s, u"02"_s, u"iki.xml"_s);
    // With several companies the company's code is put before the file name. With a single
    // company, as in the loop below, the name stays as entered, and the content must be the same.
    EXPECT_TRUE(User.Shown.last().endsWith(Path(u"01iki.xml"_s) + u"\r\nDosya : "_s + Path(u"02iki.xml"_s)));
    for (const auto& [company, persons] : {std::pair{u"01"_s, 2}, {u"02"_s, 1}}) {
        write(company, company, u"tek.xml"_s);
        const QByteArray alone = ReadWholeFile(Path(u"tek.xml"_s));
        EXPECT_EQ(alone.count("<KISI "), persons);
        EXPECT_EQ(ReadWholeFile(Path(company + u"iki.xml"_s)), alone);
    }
}

TEST(LabourForceFile, HasNoPersonListWhenEmptyAndReadsDatesItWrote) {
    TXMLIsgucuCizelgeType schedule = NewIsgucuCizelge();
    // The person list is only created by the first Add().
    EXPECT_FALSE(schedule.OwnerDocument.Root().Find(u"KISILER"));
    schedule.Add({.ALINMAAYRILMATAR = EncodeDate(2024, 5, 31)});
    EXPECT_EQ(schedule.Kisi(0).ALINMAAYRILMATAR, EncodeDate(2024, 5, 31));
    // A value that was not given reads as -1, which keeps it apart from a real 0.
    EXPECT_EQ(schedule.Kisi(0).ISTENCIKARMADUR, -1);
}

// --- Premium summary and ledger cards ---

TEST_F(Lists, SummaryGroupsInsuredWithoutUsingApprenticeRates) {
    AddCompany();
    Hire(u"1002"_s, u"CINSIYET = 'K'"_s);
    Set(u"TBLSICILAY", u"1002"_s, u"SSK_DURUM = 'E', SSKBELGE = '02'"_s);
    SetEmployment(u"1002"_s, u"2020-01-01"_s, u"2024-03-31"_s);
    Pay(u"1002"_s, Wage, 30, 25000);
    Hire(u"1003"_s);
    Set(u"TBLSICILAY", u"1003"_s, u"SSK_DURUM = 'C', SSKBELGE = '07'"_s);
    SetEmployment(u"1003"_s, u"2024-03-01"_s);
    Pay(u"1003"_s, Wage, 30, 21000);
    auto& form = OpenForBothCompanies<TAylikSskForm>(155);
    QStringList rows = LinesOf(form, "SigortaIcmali");
    ASSERT_EQ(rows.size(), 2 * 21);
    QStringList heads;
    for (int i = 2; i < 9; ++i) heads += Columns(rows[i], 1, 6);
    // The columns after the name are those employed before the month, entered, total, left, and
    // days. The first "Toplam" adds the three rows above it, and the second adds "Emekli" to that:
    // 60 + 30 = 90 days. "Kadın" counts 1002 a second time and is in no total.
    EXPECT_THAT(heads,
                ElementsAre(u"Normal|1|0|1|0|30", u"Çırak|0|1|1|0|30", u"Yabancı|0|0|0|0|0", u"Toplam|1|1|2|0|60",
                            u"Emekli|1|0|1|1|30", u"Toplam|2|1|3|1|90", u"Kadın|1|0|1|1|30"));
    EXPECT_EQ(Columns(rows[5], 11, 11), u"30.000,00");
    // Only the 30,000 of 1001 are in this base. The amounts of the apprentice 1003 and of 1002,
    // who is listed under "Emekli", are not. 20% of it is 6,000.
    EXPECT_EQ(Columns(rows[16], 11, 14), u"Malullük, Yaşlılık ve Ölüm|30.000,00|20,00|6.000,00");
    EXPECT_EQ(Columns(rows[21 + 16], 12, 14), u"40.000,00|20,00|8.000,00");
    QStringList headings = rows[1].split(u'|').mid(14);
    // removeDuplicates() returns how many it removed, so 0 means that all these headings differ.
    EXPECT_EQ(headings.removeDuplicates(), 0);

    form.sirkum->SetChecked(true);
    rows = RowsOf(RunReport(form));
    ASSERT_EQ(rows.size(), 21);
    // The companies are added up in one block: 30,000 + 40,000 = 70,000, of which 20% is 14,000.
    EXPECT_EQ(Columns(rows[16], 12, 14), u"70.000,00|20,00|14.000,00");

    Transfer();  // closes the month of 01 only, so 02 is a month behind
    rows = RowsOf(RunReport(form));
    // Although `sirkum` is still checked, companies in different months are not added up. The
    // block for March, which has the 40,000 of company 02, comes first.
    ASSERT_EQ(rows.size(), 2 * 21);
    EXPECT_EQ(Columns(rows[1], 1, 1), u"Mart 2024");
    EXPECT_EQ(Columns(rows[16], 12, 12), u"40.000,00");
}

// Employee 1001 left in March and came back in May. March was opened again.
TEST_F(Lists, SummaryCountsRehiredEmployeeAsEmployedBeforeTheMonth) {
    SetEmployment(u"1001"_s, u"2020-01-01"_s, u"2024-03-15"_s, u"03"_s);
    // The card now only shows the new employment, and the one that ended in March is left in
    // TBLGIRCIK. The summary must use the latter: employed before the month, not entered, and left
    // after 15 days.
    Set(u"TBLSICIL", u"1001"_s, u"GIRISTAR = '2024-05-02', CIKISTAR = NULL"_s);
    Write(u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1001', '2024-05-02')");
    Pay(u"1001"_s, Wage, 15, 15000);
    EXPECT_EQ(Columns(RowsOf(RunReport(Open<TAylikSskForm>(155))).at(2), 1, 6), u"Normal|1|0|1|1|15");
}

TEST_F(Lists, UndergroundDaysAreOnlyInTheUndergroundSummary) {
    Pay(u"1001"_s, Wage, 20, 20000);
    Pay(u"1001"_s, Underground, 10, 10000);
    auto& form = Open<TAylikSskForm>(155);
    QStringList days;
    // The documents are underground, research and ordinary. The 10 and 20 days must each appear on
    // their own document only, and research has none.
    for (const int document : {0, 2, 3}) {
        form.CBMaden->SetItemIndex(document);
        days += Columns(RowsOf(RunReport(form)).at(7), 6, 6);
    }
    EXPECT_EQ(days.join(u' '), u"10 0 20");
}

TEST_F(Lists, LedgerCardListsMonthsOfItsEmploymentInOrder) {
    AddCompany();
    Write(u"UPDATE TBLGIRCIK SET GIRISTAR = '2001-02-01', CIKISTAR = '2003-03-10' WHERE ISYERI = '02'");
    // The months are entered out of order to check the sorting. August 2005 is before the entry on
    // 1 September 2005, so it must not be listed. The card with year 0 and month 0 becomes the
    // "ÖNCEKİ" line.
    for (const auto& [month, values] : {std::pair{YearMonth{2023, 2}, u"20, 300"_s},
                                        {{2023, 1}, u"10, 100"_s},
                                        {{2005, 8}, u"1, 1"_s},
                                        {{2022, 12}, u"5, 900"_s},
                                        {{0, 0}, u"7, 0"_s}})
        AddCard(u"1001"_s, month, u"NET, KUMGVMAT"_s, values);
    // Company 02's employment ends on 10 March 2003, so only the March card belongs to it, and its
    // year shows 3,00 instead of 6,00.
    for (const int month : {3, 4}) AddCard(u"1001"_s, {2003, month}, u"NET"_s, u"3"_s, u"02"_s);
    auto& form = Open<TKartxRapForm>(59);
    // Keeps the company headings and the table rows, which are recognised by having more than 10
    // separators. `net` is the column of the net pay, and the one after it is also shown. The
    // column differs between the two layouts.
    const auto cards = [&](int net) {
        QStringList lines;
        for (const QString& row : LinesOf(form, "Kartoteks").mid(1))
            if (row.count(u'|') > 10 || row.startsWith(u"İŞYERİ"))
                lines += (Columns(row, 1, 2) + u' ' + Columns(row, net, net + 1)).trimmed();
        return lines;
    };
    EXPECT_THAT(cards(17), ElementsAre(u"İŞYERİ|01", u"ÖNCEKİ| 7,00|0,00", u"2022|ARALIK 5,00|900,00",
                                       u"2023|OCAK 10,00|100,00", u"|SUBAT 20,00|300,00"));
    form.yiltop->SetChecked(true);
    form.rapsekli->SetItemIndex(0);
    // In the yearly rows the net pay is added up, 10 + 20 = 30 for 2023, while the second amount
    // is that of the last month, 300.
    EXPECT_THAT(cards(16), ElementsAre(u"İŞYERİ|02", u"2003|0,00 3,00|0,00", u"İŞYERİ|01", u"ÖNCEKİ|0,00 7,00|0,00",
                                       u"2022|0,00 5,00|900,00", u"2023|0,00 30,00|300,00"));
    form.basyil->SetText(u"2023"_s);
    EXPECT_EQ(cards(16).size(), 4);

    // A month 13 cannot be listed. The report is cut short, and the message names the company and
    // the employee.
    AddCard(u"1001"_s, {2023, 13}, u"NET"_s, u"1"_s);
    form.yiltop->SetChecked(false);
    User.Box(mrOk);
    RunReport(form);
    EXPECT_TRUE(User.Shown.back().contains(u"RAPOR HATALI OLARAK KESİLDİ !... 01 1001"));
}

// --- Text forms of entries and exits ---

TEST_F(Lists, CoverListShowsFirstAndRepeatedEntriesSideBySide) {
    HireMany(24, u"2024-03-05"_s);
    Write(u"UPDATE TBLSICIL SET SSK_NO = NULL WHERE SICILNO > '2003'");
    const QStringList lines = LinesOf(Open<TF_DizPus>(180), "DiziPusulasi", 131);
    // A sheet has 17 lines of heading, 20 rows and 9 lines at the end. The 21 employees on the
    // left need a second sheet, where 2024 is numbered from 1 again.
    ASSERT_EQ(lines.size(), 2 * (17 + 20 + 9));
    EXPECT_EQ(Sheets, 2);
    EXPECT_EQ(lines[9].mid(82), u"³2³4³7³1³1³0³1³1³2³3³4³5³6³7³ ³3³4³ ³1³6³ ³8³9³ ³");
    EXPECT_EQ(lines[19].simplified(), u"³3 ³ ³ALİ 2006 ³3 ³3401234567890 ³ALİ 2003 ³");
    EXPECT_EQ(lines[46 + 17].simplified(), u"³1 ³ ³ALİ 2024 ³ ³ ³ ³");
}

// Only the classic report book draws frames. The other one would show the letters that the frames are stored as:
// "ÚÄÄÄ".
TEST_F(Lists, ScheduledListKeepsItsFrameCharacters) {
    HireMany(1, u"2024-03-05"_s);
    const int report = SaveTemplate(Open<TF_DizPus>(180), User, u"Dizi pusulası"_s);
    // The report is created from a saved template, as a scheduled run has no open form to take it
    // from.
    EXPECT_TRUE(CreateTemplateReportForm(*MirMainForm, report)->RaporBook->IsClassic());
    AwaitReports();
}

TEST_F(Lists, MinistryListsHaveFourteenRowsPerPage) {
    Write(u"DELETE FROM CIKNEDEN; INSERT INTO CIKNEDEN VALUES ('03', 'İstifa')");
    HireMany(15, u"2024-03-05"_s);
    SetEmployment(u"2002"_s, u"2024-03-05"_s, u"2024-03-20"_s, u"03"_s);
    Write(u"DELETE FROM TBLGIRCIK WHERE SICILNO = '2002'");  // imported employees have no row in it
    // Employee 2003 left and came back in the same month. His name has an Â, which has the same code as a corner of the
    // frame.
    Set(u"TBLSICIL", u"2003"_s, u"ADI = 'KÂMİL'"_s);
    Write(
        u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU) "
        "VALUES ('01', '2003', '2020-01-01', '2024-03-01', '03')");
    const auto lines = [&](int program, const char* picture) {
        // Both programs open a TF_IsGiCik, so the menu item has to be clicked to get the right
        // list. The form is then the active one.
        dynamic_cast<TMenuItem&>(*MirMainForm->FindComponent(FindProgram(program)->ItemName())).OnClick(nullptr);
        Settle();
        return LinesOf(dynamic_cast<TF_IsGiCik&>(*Screen().ActiveForm()), picture, 131);
    };
    const QStringList entries = lines(178, "GirisListesi");
    // Each page has 56 lines and 14 employees, so the 15th entry, 2015, is in the first row of the
    // second page. The two exits fit on one page.
    ASSERT_EQ(entries.size(), 2 * 56);
    EXPECT_EQ(Sheets, 2);
    EXPECT_EQ(entries[56 + 20].simplified(),
              u"³ALİ 2015 ³HASAN ³01.01.1990³E ³ ³05.03.2024³ 1 ³3³4³0³1³2³3³4³5³6³7³8³9³0³");
    const QStringList exits = lines(179, "CikisListesi");
    ASSERT_EQ(exits.size(), 56);
    EXPECT_EQ(exits[20].left(96).simplified(), u"³ALİ 2002 ³HASAN ³01.01.1990³20.03.2024 ³İstifa ³");
    // LinesOf() does not convert Â. Here the whole row is converted, so the frame becomes │ while
    // the Â in the name must stay a letter.
    EXPECT_EQ(FromOem(exits[22].left(96)).simplified(), u"│KÂMİL 2003 │HASAN │01.01.1990│01.03.2024 │İstifa │");
}

TEST_F(Lists, OldDatabasePrintsEntryDeclarationAsText) {
    UseDatabaseVersion2();
    HireMany(2, u"2024-03-05"_s);
    Set(u"TBLSICIL", u"2002"_s, u"SSK_NO = NULL, SAKATLIK_DRC = 1"_s);
    Write(u"UPDATE TBLSIRKET SET IZINYIL = 2024, IZINAY = 2");  // the leave month is earlier than the current month
    auto& form = Open<TF_IseGir>(177);
    form.Eunvan->SetText(u"ESKİ A.Ş."_s);
    const QStringList lines = LinesOf(form, "IseGirisMetin", 131);
    // Each of the two new employees has a page of 58 lines. 1001 did not enter in March and has
    // none.
    ASSERT_EQ(lines.size(), 2 * 58);
    EXPECT_EQ(Sheets, 2);
    EXPECT_EQ(lines[3].mid(66), u"³X³ ³ 3 ³ 4 ³ 0 ³ 1 ³ 2 ³ 3 ³ 4 ³ 5 ³ 6 ³ 7 ³ 8 ³ 9 ³ 0 ³³   ³  ³");
    EXPECT_TRUE(lines[28].contains(u"³ÜnvanıESKİ A.Ş."));
    // Without frames and spaces, the workplace number consists of the values set in Fill(): 2,
    // 4711, 01, 1234567, 34, 16 and 89. The branch 0102 gives 01, and the province 034 gives 34.
    EXPECT_EQ(QString(lines[46].mid(52)).remove(u' ').remove(u'³'), u"24711011234567341689");
    // Compares two boxes on both pages. 2001 has neither marked. 2002 has no SSK number and has a
    // disability degree, so both of his are marked.
    EXPECT_EQ(QString() + lines[1][67] + lines[58 + 1][67] + lines[38][120] + lines[58 + 38][120], u" X X");
}

}  // namespace
