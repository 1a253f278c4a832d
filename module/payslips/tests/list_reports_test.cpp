/*
 * Tests the forms that print payroll lists by running them against a small test database. A test
 * writes the rows it needs, opens a form by its program number, fills in the controls, runs the
 * report and compares its rows as text, with the cells of a row joined by a bar. The fixture adds
 * helpers for cards, monthly lines, item names and a second company. Answers to message boxes are
 * set with User.Box before the click that brings them up. Rows that must not be counted are often
 * added on purpose, with amounts that would change the expected sums.
 */
#include <gmock/gmock.h>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/reports/rapor_yapisi.h"
#include "module/payslips/avans_zarfi.h"
#include "module/payslips/bos_puantaj.h"
#include "module/payslips/kars_rap.h"
#include "module/payslips/kyk_sabit_liste.h"
#include "module/payslips/tasarruf_bildirim.h"
#include "module/payslips/tasarruf_icmal.h"
#include "module/payslips/yatay_kart.h"
#include "module/period/tests/transfer_desktop.h"
#include "module/period/within_month.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/standard.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace {

QString Blanks(int count) { return QString(count, u' '); }

// 1001 earns 30,000 in January 2023.
class ListReports : public testing::Test, protected TransferDesktop {
protected:
    // Turkish letters in the name make the tests notice when a report converts its text wrongly.
    // The update has no condition, so it applies to whoever is in the table at this point;
    // employees copied later take the name along.
    ListReports() : TransferDesktop(Small(2023, 1)) { Write(u"UPDATE TBLSICIL SET ADI = 'AYŞE', SOYADI = 'ÇAĞ'"); }

    // The key is SQL text for the first four columns, such as '01', '1001', 1999, 1. It goes into
    // the statement as it is, like the columns and values, so texts need their own quotes and both
    // lists must have the same length.
    void AddCard(const QString& key, const QString& columns, const QString& values) {
        Change(Sql(u"INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, %1) VALUES (%2, %3)", Raw(columns), Raw(key),
                   Raw(values)));
    }
    // The line is for company 01 in January 2023, with a fixed DEGER of 2, so that tests differ
    // just in type, number and amount.
    void AddLine(const QString& employee, int type, int number, double amount) {
        Change(
            Sql(u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
                "('01', %1, 2023, 1, 0, %2, %3, 2, %4)",
                employee, type, number, amount));
    }
    // Deletes first, so it works whether or not the item already has a name and never leaves two
    // names for one item.
    void SetItemName(int type, int number, const QString& name) {
        Change(Sql(u"DELETE FROM KYKM_AD WHERE TIP = %1 AND SIRA_NO = %2", type, number));
        Change(Sql(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (%1, %2, %3)", type, number, name));
    }
    // Copies what company 01 has at the time of the call. Lines both companies should share must
    // be added before it, and differences after it. TBLKARTX is not among the tables, so cards for
    // company 02 have to be added separately.
    void AddSecondCompany() {
        for (const QString& table : {u"TBLSIRKET"_s, u"TBLSICIL"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
            CopyRows(Driver(), table, u"ISYERI"_s, u"'02'"_s, u"ISYERI = '01'"_s);
    }
    static TMenuItem& MenuItemOf(int program) {
        return dynamic_cast<TMenuItem&>(*MirMainForm->FindComponent(FindProgram(program)->ItemName()));
    }
    // Opens a form through the click handler of its menu item.
    template <class Form>
    Form& OpenByHandler(int program) {
        // The parent of the item has no parent itself, so the item hangs directly below the root
        // of the menu.
        EXPECT_FALSE(MenuItemOf(program).Parent()->Parent());
        MenuItemOf(program).OnClick(nullptr);
        Settle();
        // A cast to a reference throws if another type of form is active, so a wrong program fails
        // here and not at some later control.
        return dynamic_cast<Form&>(*Screen().ActiveForm());
    }
    // The text must be in the list, as an index of -1 would choose nothing. A failed ASSERT leaves
    // just this function; the test goes on, but counts as failed.
    static void Choose(TComboBox& list, const QString& text) {
        ASSERT_GE(list.Items()->IndexOf(text), 0);
        list.SetItemIndex(list.Items()->IndexOf(text));
    }
    // The month lists count from 0, so January is item 0.
    static void EnterPeriods(TF_KarsRap& form, int months, YearMonth one, YearMonth two) {
        form.AySay->SetText(QString::number(months));
        form.F_Ay1->SetItemIndex(one.month - 1);
        form.F_Ay2->SetItemIndex(two.month - 1);
        form.F_Yil1->SetText(QString::number(one.year));
        form.F_Yil2->SetText(QString::number(two.year));
        // Called last, when months and years are in place, so the handler sees the complete
        // periods.
        form.F_Yil2Change(nullptr);
    }
};

// The user gets the right to view program 4 and nothing else. The forms are counted after that
// program has run, so a higher count in the loop can come just from the menu click.
TEST_F(ListReports, OpenOnlyWithTheRight) {
    Allow(4, {.view = u'E'});
    PayrollDesktop::Run(4);
    const int forms = Screen().FormCount();
    for (const int program : {61, 62, 63, 64, 143, 184, 185}) {
        // Queued anew for each program, as an answer to the message that takes the place of the
        // form.
        User.Box(mrOk);
        MenuItemOf(program).OnClick(nullptr);
        EXPECT_EQ(Screen().FormCount(), forms) << program;
    }
}

TEST_F(ListReports, FixedItemListNamesEachEmployeeOnce) {
    Grow(2);
    SetItemName(1, 9, u"PRİM"_s);
    SetItemName(3, 9, u"İCRA"_s);
    // The rows are out of order on purpose: the report must list types 1, 2 and 3 in this order.
    // The row of type 4 and the one of company 02 must not appear.
    Write(
        u"INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01','1001',3,9,NULL,200), "
        "('01','1001',1,9,2.5,1000.5), ('01','1001',2,99,1,50), ('01','1001',4,9,1,7), ('02','1001',1,9,1,7)");
    auto& form = Open<TKYKSabit_liste>(184);
    form.kykg->SetItemIndex(3);
    TRaporForm& report = RunReport(form);
    const int width = report.RaporBook->GetColWidth(2);
    QStringList rows = RowsOf(report);
    EXPECT_EQ(rows.value(4), u"Dönemi|1 / 2023");
    // Number and name stand in the first row of the employee alone. Item 2,99 appears without a
    // name, and the missing DEGER of type 3 prints as 0.
    EXPECT_THAT(rows.mid(7, 3), ElementsAre(u"1001|AYŞE ÇAĞ|PRİM|2,5|1000,5"_s, u"|||1|50"_s, u"||İCRA|0|200"_s));
    // 2.5 + 1 + 0 gives 3.5, and 1,000.5 + 50 + 200 gives 1,250.50.
    EXPECT_THAT(rows.value(10).toStdString(), testing::MatchesRegex(R"(Toplam\|\|\|3,50*\|1\.250,50)"));

    // Index 2 restricts the list to type 3, whereas index 3 above let types 1 to 3 through. With
    // number 9 one item is left.
    form.kykg->SetItemIndex(2);
    form.kyk_no->SetText(u"9"_s);
    rows = RowsOf(RunReport(form));
    EXPECT_EQ(rows.value(7), u"1001|AYŞE ÇAĞ|İCRA|0|200");
    // Seven rows of heading, one item and the total.
    EXPECT_THAT(rows, SizeIs(9));

    // A name far longer than the column must leave the width as measured with the first report.
    Write(u"UPDATE TBLSIRKET SET UNVAN = 'ÖRNEK GIDA SANAYİ VE DIŞ TİCARET LİMİTED ŞİRKETİ'");
    ReloadCompanyPeriod();
    EXPECT_EQ(RunReport(form).RaporBook->GetColWidth(2), width) << "the company's name runs on over the columns";
}

TEST_F(ListReports, BlankSheetHasItemsOfWageCode) {
    Grow(3);
    // Leaves one item and copies it as number 99, so the sheet has exactly two items with two
    // columns each.
    Write(u"DELETE FROM TBLHESAPDET WHERE NOT (TIP = 1 AND SIRA_NO = 1)");
    CopyRows(Driver(), u"TBLHESAPDET"_s, u"SIRA_NO"_s, u"99"_s, u"SIRA_NO = 1"_s);
    SetItemName(1, 1, u"NORMAL ÇALIŞMA SAATİ"_s);
    auto& form = Open<TBospuantaj>(143);
    // No employee has this wage code, so a message appears and no report form is created.
    form.heskod->SetText(u"YOK"_s);
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_THAT(User.Shown, ElementsAre(u"Kayıt bulunamadı!"_s));
    EXPECT_FALSE(form.ActiveRaporForm());

    form.heskod->SetText(Read(u"SELECT HESAPKODU FROM TBLSICILAY WHERE SICILNO = '1001'"));
    // Grow has added employees with the same data. The upper limit keeps them out, and the exact
    // match below proves that no row follows 1001.
    form.sicilno2->SetText(u"1001"_s);
    form.tutarbas->SetChecked(true);
    KeepPicture(form, "blank_sheet_form");
    // The item name is cut after 15 characters, which drops SAATİ and keeps the blank before it.
    // Empty cells at the end of a row do not show up in the text, so the untitled item 99 is seen
    // just by its Değer and Tutar.
    EXPECT_THAT(RowsOf(RunReport(form)).mid(7),
                ElementsAre(u"|||NORMAL ÇALIŞMA |NORMAL ÇALIŞMA "_s, u"Sicil No|Adı|Soyadı|Değer|Tutar|Değer|Tutar"_s,
                            u"1001|AYŞE|ÇAĞ"_s));
}

TEST_F(ListReports, WideBlankSheetRepeatsTitlesOnEachPage) {
    // Fifteen more items make the sheet too wide for one page.
    for (int number = 50; number < 65; ++number)
        CopyRows(Driver(), u"TBLHESAPDET"_s, u"SIRA_NO"_s, QString::number(number), u"TIP = 1 AND SIRA_NO = 1"_s);
    auto& form = Open<TBospuantaj>(143);
    form.heskod->SetText(Read(u"SELECT HESAPKODU FROM TBLSICILAY WHERE SICILNO = '1001'"));
    form.tutarbas->SetChecked(true);
    IRaporBook& book = *RunReport(form).RaporBook;
    EXPECT_GT(book.PageCount(), 1);
    // The first range repeats rows 1 to 9, down to the column titles; the second repeats columns A
    // to C with number, name and surname.
    EXPECT_EQ(book.PrintTitles(), u"A1:IV9,A1:C16384");
}

// Three years need two pages, the second half empty. This covers the padding as well as the sums
// carried over.
TEST_F(ListReports, SavingsSummaryCarriesEarlierYearsToTheNextPage) {
    for (int year = 1997; year <= 1999; ++year)
        for (int month = 1; month <= 12; ++month)
            AddCard(Sql(u"'01', '1001', %1, %2", year, month), u"TASISCI, TASISVR"_s,
                    Sql(u"40, %1", (year - 1996) * 100 - 40));
    // Neither this card with year 0 nor the one of company 02 may be read. The latter would also
    // put 1996 in front and shift the pairs of years.
    AddCard(u"'01', '1001', 0, 0"_s, u"TASISCI"_s, u"9"_s);
    AddCard(u"'02', '1001', 1996, 1"_s, u"TASISCI"_s, u"9"_s);
    Write(
        u"INSERT INTO KART3X (ISYERI, KART_YIL, KART_AY, TBANKA, TTARIH) VALUES ('01', 1998, 1, 'ULUS', '1998-02-20')");
    auto& form = OpenByHandler<TF_TKSIcB>(61);
    form.F_sicilno->SetText(u"1001"_s);
    // The third item becomes reason 3, whose box has its X at place 89 of the row.
    form.F_neden->SetItemIndex(2);
    KeepPicture(form, "savings_summary_form");
    form.RaporBtn1Click(nullptr);
    // The report form exists as soon as the handler returns, but its rows are complete only after
    // AwaitReports.
    TRaporForm& report = *form.ActiveRaporForm();
    AwaitReports();
    KeepPicture(report, "savings_summary");
    const QStringList rows = RowsOf(report);
    // Two pages of 63 rows, so the second page starts at row 64.
    ASSERT_THAT(rows, SizeIs(126));
    for (const QString& row : rows) EXPECT_EQ(row.size(), 131);
    EXPECT_EQ(report.RaporBook->NextRowPageBreak(1), 64);
    EXPECT_EQ(report.RaporBook->PageCount(), 2);
    EXPECT_EQ(rows[19].indexOf(u'X') + 1, 89);
    // Both halves show January, but just 1998 has a row in KART3X. The date and bank of 1997 stay
    // blank.
    EXPECT_EQ(rows[26],
              u"³³Ocak         ³         100,00 ³          ³                    ³ ³Ocak         ³         200,00 "
              u"³20.02.1998³ULUS                ³³");
    EXPECT_TRUE(rows[63 + 22].contains(u"YIL:1999³") && rows[63 + 22].contains(u"YIL:0   ³"));
    // Page two starts from 1,200 + 2,400 = 3,600. Its right half also counts 1999 as earlier and
    // shows 7,200.
    EXPECT_EQ(rows[63 + 52],
              u"³³ONCEKI YILLAR³       3.600,00 ³       Daire Amiri               ³ONCEKI YILLAR³       7.200,00 ³"_s +
                  Blanks(32) + u'³');
    // The grand totals in words, 3,600 and 7,200, stand in the text in the OEM character set, so
    // the expected words are converted too.
    EXPECT_TRUE(rows[56].contains(TurkishToOemChars(u"³ÜÇBİNALTIYÜZ "_s)));
    EXPECT_TRUE(rows[63 + 56].contains(TurkishToOemChars(u"³YEDİBİNİKİYÜZ "_s)));
}

TEST_F(ListReports, SavingsNoticeLeavesOutWhatEarlierWorkplacesPaid) {
    Write(u"UPDATE TBLSICIL SET GIRISTAR = '1995-03-10', SICKES_KUM_ISCI = 1000, SICKES_KUM_ISVR = 1500");
    // Comes after the update and before the cards, so the second employee has the same start date
    // and sums but no cards and no row in TBLNEMA.
    Grow(2);
    Write(u"INSERT INTO TBLNEMA VALUES ('01', '1001', 120, 30)");
    // The card with year and month 0 holds what must be taken off: 1,000 + 1,500 - 400 - 600
    // leaves 1,500, and 120 + 30 - 50 leaves 100.
    AddCard(u"'01', '1001', 0, 0"_s, u"TASISCI, TASISVR, OINEMA"_s, u"400, 600, 50"_s);
    for (const QString& month : {u"1995, 6"_s, u"2000, 5"_s, u"2000, 6"_s})
        AddCard(u"'01', '1001', "_s + month, u"TASISVR"_s, u"1"_s);
    AddCard(u"'01', '1001', 1999, 1"_s, u"TASISVR"_s, u"0"_s);
    auto& form = OpenByHandler<TF_IsDegTB>(62);
    const QStringList rows = RowsOf(RunReport(form));
    ASSERT_GE(rows.size(), 104);
    EXPECT_EQ(form.ActiveRaporForm()->RaporBook->PageCount(), rows.size() / 52);
    // Rows count from 1 here. Place is the piece after that many frame characters, and a place
    // that does not exist gives an empty text.
    const auto box = [&](int row, int place) { return rows[row - 1].split(u'³').value(place).trimmed(); };
    EXPECT_THAT((QStringList{box(15, 2), box(23, 2), box(26, 2), box(29, 2), box(29, 4)}),
                ElementsAre(TurkishToOemChars(u"AYŞE"_s), u"6/1995"_s, u"2"_s, u"1.500,00"_s, u"100,00"_s));
    // The second notice begins 52 rows further down. Without cards it starts from the month of
    // entry, March 1995, counts 0 months and takes nothing off the 2,500.
    EXPECT_THAT((QStringList{box(52 + 23, 2), box(52 + 26, 2), box(52 + 29, 2), box(52 + 29, 4)}),
                ElementsAre(u"3/1995"_s, u"0"_s, u"2.500,00"_s, QString()));
}

TEST_F(ListReports, ComparisonEndsWithTheYearAndSkipsEqualSums) {
    Grow(2);
    const QString other = QString::number(FirstCopy);
    AddCard(u"'01', '1001', 2021, 11"_s, u"TASISCI, TASISVR"_s, u"10, 15"_s);
    AddCard(u"'01', '1001', 2022, 6"_s, u"TASISCI"_s, u"40"_s);
    // July lies beyond the two months compared, so 999 would stand out in the sums.
    AddCard(u"'01', '1001', 2022, 7"_s, u"TASISCI"_s, u"999"_s);
    // The second employee has 5 in each period but in months that are not opposite each other. The
    // single months differ, the sums do not, and so the row is left out.
    AddCard(Sql(u"'01', %1, 2021, 11", other), u"TASISCI"_s, u"5"_s);
    AddCard(Sql(u"'01', %1, 2022, 6", other), u"TASISCI"_s, u"5"_s);
    auto& form = Open<TF_KarsRap>(63);
    EXPECT_EQ(form.F_Ay1->Text() + u'/' + form.F_Yil2->Text(), u"12/2022");
    // Four months from November would run into the next year. The first period stops at December,
    // which leaves two pairs: 11/2021 with 5/2022 and 12/2021 with 6/2022.
    EnterPeriods(form, 4, {2021, 11}, {2022, 5});
    Choose(*form.F_alan, u"4-Tasarruf Toplam"_s);
    EXPECT_EQ(form.Baslik->Text(), u"Karşılaştırmalı Rapor");
    EXPECT_THAT(
        RowsOf(RunReport(form)),
        ElementsAre(
            u"Sicil No|Adı Soyadı|11/2021|5/2022|Fark|12/2021|6/2022|Fark|11-12.Ay Toplam|5-6.Ay Toplam|Fark Toplam"_s,
            u"1001|AYŞE ÇAĞ|25,00|0,00|-25,00|0,00|40,00|40,00|25,00|40,00|15,00"_s,
            u"Toplam||25,00|0,00|-25,00|0,00|40,00|40,00|25,00|40,00|15,00"_s));
}

TEST_F(ListReports, OpenMonthHasSameFiguresAsItsLaterCard) {
    // January becomes a card and February the open month. February then gets January's lines, so a
    // difference between the two can come just from the way they are read.
    Transfer(NewLines::Empty);
    Write(u"DELETE FROM TBLPUANTAJ WHERE AY = 2");
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AY"_s, u"2"_s, u"AY = 1"_s);
    auto& form = Open<TF_KarsRap>(63);
    EnterPeriods(form, 1, {2023, 1}, {2023, 2});
    // Equal sums would otherwise be skipped, and most rows expected here have a difference of 0.
    form.F_fark->SetChecked(false);
    // With the answer no, the report is not started at all.
    User.Box(mrNo);
    ClickOn(*form.RaporBtn1);
    EXPECT_FALSE(form.ActiveRaporForm());

    Write(u"DELETE FROM TKYKM_TMP");
    Write(u"INSERT INTO TKYKM_TMP VALUES (1, 1, 'T')");
    form.Analiz->SetChecked(true);
    form.OnSorguPCont->SetActivePage(form.genel_kisit);
    KeepPicture(form, "comparison_form");
    // January comes from the card and February from the open month. The tax base is 85% of 30,000,
    // or 25,500; the cumulative figure doubles to 51,000, while the monthly ones stay the same.
    for (const auto& [information, figures] : {std::pair{u"4-Tasarruf Toplam", u"0,00|0,00|0,00"},
                                               {u"10-Aylık Ücret", u"30.000,00|30.000,00|0,00"},
                                               {u"14-Kümüle Vergi Matrahı", u"25.500,00|51.000,00|25.500,00"},
                                               {u"15-Aylık Vergi Matrahı", u"25.500,00|25.500,00|0,00"},
                                               {u"16-İşveren Maliyeti", u"36.750,00|36.750,00|0,00"},
                                               {u"17-İşsizlik İşçi", u"300,00|300,00|0,00"}}) {
        Choose(*form.F_alan, QString::fromUtf16(information));
        EXPECT_EQ(RowsOf(RunReport(form)).value(1), u"1001|AYŞE ÇAĞ|"_s + QString::fromUtf16(figures));
    }
    // The report fills only TKYKM_ANALIZ. The other item analysis, KYKM_ANALIZ, has a list of items of its own.
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM TKYKM_ANALIZ WHERE AY = 2"), u"1");
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM KYKM_ANALIZ WHERE AY = 2"), u"0");

    // The whole month was paid in its first part, which is now closed.
    BatchRun run({});
    // February must show the same figures as before the closing: the closed part may be neither
    // lost nor counted twice.
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    // The database has changed behind the running desktop, so period and parameters are read again
    // before the next report.
    ReloadCompanyPeriod();
    MirMainForm->ReadParametersAgain();
    for (const QString& information : {u"14-Kümüle Vergi Matrahı"_s, u"15-Aylık Vergi Matrahı"_s}) {
        Choose(*form.F_alan, information);
        const QString february = information.startsWith(u"14") ? u"51.000,00|25.500,00"_s : u"25.500,00|0,00"_s;
        EXPECT_EQ(RowsOf(RunReport(form)).value(1), u"1001|AYŞE ÇAĞ|25.500,00|"_s + february);
    }
}

TEST_F(ListReports, UserWithoutAnalysisRightGetsNoComparison) {
    // The right to view program 63 opens the form but does not cover the analysis, so the click
    // ends with one message and no report.
    Allow(63, {.view = u'E'});
    auto& form = Open<TF_KarsRap>(63);
    EnterPeriods(form, 1, {2023, 1}, {2023, 1});
    form.Analiz->SetChecked(true);
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_EQ(User.Shown.size(), 1);
    EXPECT_FALSE(form.ActiveRaporForm());
}

TEST_F(ListReports, ComparisonReadsTheOtherCompanysOwnLines) {
    SetItemName(3, 12, u"İCRA"_s);
    // Added before the company is copied, so both have the line. Changing the amount in company 02
    // to 250 then shows which company a figure was read from.
    AddLine(u"1001"_s, 3, 12, 100);
    AddSecondCompany();
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 250 WHERE ISYERI = '02' AND TIP = 3");
    auto& form = Open<TF_KarsRap>(63);
    EnterPeriods(form, 1, {2023, 1}, {2023, 1});
    Choose(*form.F_alan, u"(3,12 Tutar) İCRA"_s);
    form.hedefsirket->SetText(u"02"_s);
    // Comparing with another company is refused until the user's company is the head office.
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_FALSE(form.ActiveRaporForm());

    BeHeadOffice();
    // The same entries now lead to a question, and yes starts the report: 250 in company 02 less
    // 100 in company 01 gives 150.
    User.Box(mrYes);
    EXPECT_EQ(RowsOf(RunReport(form)).value(1), u"1001|AYŞE ÇAĞ|100,00|250,00|150,00");

    Allow(63, {.view = u'E'});
    Write(u"INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO) VALUES ('02', 99)");  // another user works there
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_TRUE(User.Shown.last().startsWith(u"İşyeri 02: "_s)) << User.Shown.last().toStdString();
}

TEST_F(ListReports, YearlyCardTotalsEmployeesAndCompanies) {
    AddSecondCompany();
    BeHeadOffice();
    AddCard(u"'01', '1001', 2022, 1"_s, u"BRUT, SSKISVR"_s, u"800, 200"_s);
    AddCard(u"'01', '1001', 2023, 1"_s, u"BRUT"_s, u"5"_s);
    AddCard(u"'02', '1001', 2022, 1"_s, u"BRUT"_s, u"70"_s);
    // Two parts of the same month, both of which lower the employer's cost: 800 + 200 - 20 - 30 -
    // 30 gives the 920 expected for January 2022.
    Write(
        u"INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI, YEDEK19, TK4447_GM26_SGK_TUTAR) VALUES ('01', '1001', "
        u"2022, 1, 0, 20, 30), ('01', '1001', 2022, 1, 1, 30, 0)");
    auto& form = Open<TF_YatKart>(64);
    form.sirket1->SetText(u"01"_s);
    form.sirket2->SetText(u"02"_s);
    form.sirkum->SetChecked(false);
    form.f_yil1->SetText(u"2022"_s);
    Choose(*form.F_alan, u"16-İşveren Maliyeti"_s);
    TRaporForm& report = RunReport(form);
    KeepPicture(report, "yearly_card");
    EXPECT_TRUE(report.RaporBook->PrintHeader().contains(form.Caption())) << "a page tells what it is";
    QStringList rows = RowsOf(report);
    // Keeps the first three cells, which end with January; the other months would just make the
    // expected text longer.
    for (QString& row : rows) row = row.section(u'|', 0, 2);
    // Company 01 has 920 + 5 = 925 and company 02 has 70, which gives 995 in the grand total.
    EXPECT_EQ(rows.join(u'\n'),
              u"İşyeri  :  01\nYıl||Ocak\nSicil No|Adı Soyadı\n\n1001|AYŞE "
              u"ÇAĞ\n2022||920,00\n2023||5,00\n||925,00\nToplam||925,00\n\n\n"
              "İşyeri  :  02\nYıl||Ocak\nSicil No|Adı Soyadı\n\n1001|AYŞE "
              "ÇAĞ\n2022||70,00\n2023||0,00\n||70,00\nToplam||70,00\n\n"
              "Genel Toplam||995,00");

    // Without a first year the report shows 2023 alone, on one row per employee: 5 in January and
    // eleven months of 0.
    form.f_yil1->SetText({});
    EXPECT_EQ(RowsOf(RunReport(form)).value(2), u"1001|AYŞE ÇAĞ|2023|5,00"_s + u"|0,00"_s.repeated(11));
}

TEST_F(ListReports, OnlyEmployeesWithAdvanceGetEnvelope) {
    AddEmployees(Driver(), 2);
    // Renames every item, so that just the items named below have the word for advance in their
    // names.
    Write(u"UPDATE KYKM_AD SET KYKM_ADI = 'DİĞER'");
    SetItemName(3, 7, u"Maaş avansı"_s);
    AddLine(u"1001"_s, 3, 7, 1500);
    // Goes to the last of the three employees. The one in between has no advance and must get no
    // envelope.
    AddLine(QString::number(FirstCopy + 1), 3, 7, 200);
    auto& form = Open<TF_AvansZ>(185);
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_THAT(User.Shown, ElementsAre(u"Kazanç/Yardım numarasını Giriniz! "_s));

    const auto amountLine = [](const QString& amount) -> QString {
        return u"AVANS TUTARI    : "_s + amount.rightJustified(16) + Blanks(6);
    };
    ClickOn(*form.sec2->Button(2));
    // Confirms the look-up without choosing, which takes the row it stands on.
    User.Form([](TForm& items) { items.ModalResult = mrOk; });
    ClickOn(*form.kykm_rehber);
    EXPECT_EQ(form.kyno->Text(), u"7") << "the only deduction";
    TRaporForm& narrow = RunReport(form);
    EXPECT_EQ(RowsOf(narrow).value(6), Blanks(17) + amountLine(u"1.500,00"_s));
    // An envelope has 13 rows, so the same line of the next one is 13 rows further down and the
    // page breaks at row 14.
    EXPECT_EQ(RowsOf(narrow).value(13 + 6), Blanks(17) + amountLine(u"200,00"_s));
    EXPECT_EQ(narrow.RaporBook->NextRowPageBreak(1), 14);
    EXPECT_EQ(narrow.RaporBook->PageCount(), 2);

    SetItemName(3, 8, u"Bayram avansı"_s);
    AddLine(u"1001"_s, 3, 8, 250);
    form.sec1->SetItemIndex(1);
    form.sec2->SetItemIndex(3);
    const QStringList wide = RowsOf(RunReport(form));
    // Both advances are added up, 1,500 + 250 = 1,750. The wide form repeats the line on its right
    // half, where the amount stays blank.
    EXPECT_EQ(wide.value(6), Blanks(17) + amountLine(u"1.750,00"_s) + Blanks(65) + amountLine({}));
    EXPECT_EQ(form.ActiveRaporForm()->RaporBook->PageCount(), 2);
    EXPECT_EQ(wide.value(11), Blanks(39) + QString(18, u'-') + Blanks(92) + QString(20, u'-'));
    EXPECT_EQ(wide.value(13 + 6), Blanks(17) + amountLine(u"200,00"_s));

    // The last report has used up its restrictions, so the new one needs its own.
    form.sicilno2->SetText(u"1001"_s);
    form.OnSorguPCont->SetActivePage(form.genel_kisit);
    // With 1001 as the upper limit the other employee with an advance drops out, and one page is
    // left.
    EXPECT_EQ(RunReport(form).RaporBook->PageCount(), 1);

    Write(u"DELETE FROM TBLPUANTAJ WHERE TIP = 3");
    SetItemName(1, 9, u"avans"_s);
    form.sec1->SetItemIndex(0);
    EXPECT_EQ(RowsOf(RunReport(form)).value(6), Blanks(17) + amountLine(u"22.799,28"_s));
}

}  // namespace
