/*
 * Checks payslips and their summary at several levels, from single lines of text up to PDFs on
 * disk and mails received by a local server. The first tests build a Payslip by hand and compare
 * the laid-out lines or page texts. The later ones change the test database with SQL, open a form
 * by its program number, set its controls, run the report and compare the result with literal
 * values, another report or an earlier run. Answers to dialogs are queued in User before the
 * action that brings them up. Programs 141 and 142 give the payslips and the summary of a month,
 * 113 and 114 those of a difference.
 */
#include <QRegularExpression>

#include <gmock/gmock.h>

#include "framework/foundation/messages.h"
#include "framework/data/sql.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/scramblers.h"
#include "framework/messaging/dizayn_basim_obj.h"
#include "module/payslips/bordro_zarfi.h"
#include "module/payslips/payslip_design.h"
#include "module/payslips/payslip_text.h"
#include "module/common/payroll_settings.h"
#include "module/payslips/yatay_bordro.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/utilities/difference_merge.h"
#include "platform/components/messages.h"
#include "platform/printing/frame_characters.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/full_disk.h"
#include "tests/support/large_company.h"
#include "tests/support/local_smtp_server.h"
#include "tests/support/opened_documents.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"
#include "tests/support/report_user.h"
#include "tests/support/spooled_jobs.h"
#include "tests/support/template_user.h"
#include "tests/support/temporary_home.h"

using enum PayslipFormat;
using testing::ElementsAre;

namespace {

// The totals in tpj are set by hand and are not the sum of the items, so the layout tests need
// neither a database nor a calculation. Each call returns a new slip, which a test may extend
// without affecting the others.
Payslip Example() {
    Payslip slip{.company = {.title = u"ÖRNEK TEKSTİL A.Ş."_s, .sskNumber = u"214130101123456703412"_s},
                 .period = {2023, 5},
                 .paidIn = {2023, 5},
                 .employee = {u"00015"_s, u"AYŞE"_s, u"YILMAZ"_s, u"MÜH"_s, u"10000000146"_s, u"3401234567890"_s,
                              u"AYLIK"_s, u"IDARI"_s}};
    slip.items[Earning] = {{2, u"FAZLA MESAİ"_s, 12.5, 1250}};
    slip.items[Allowance] = {{1, u"YEMEK"_s, 0, 600}};
    slip.items[Deduction] = {{1, u"AVANS"_s, 0, 500}};
    slip.tpj.normal_kazanc = 20000;
    slip.tpj.gayri_safi_kazanc = 18572.5;
    return slip;
}

// Returns the amount after `label` from each line that contains it. Finished sheets are in the line printer's code
// page.
std::vector<double> Amounts(const QStringList& lines, const QString& label) {
    // The label is converted to the printer's code page because the lines already are; an
    // unconverted Turkish letter would not match. At least one blank must separate the label from
    // the amount, which needs two decimals and may be negative.
    const QRegularExpression figure(QRegularExpression::escape(TurkishToOemChars(label)) + uR"( +(-?[\d.]+,\d\d))"_s);
    std::vector<double> amounts;
    // Lines without the label are skipped, and a line gives at most one amount, so the size of the
    // result also tells how many lines matched. For example, "1.250,00" loses its dot, gets a
    // decimal point for the comma and becomes 1250.
    for (const QString& line : lines)
        if (const auto match = figure.match(line); match.hasMatch())
            amounts.push_back(match.captured(1).remove(u'.').replace(u',', u'.').toDouble());
    return amounts;
}

// PayrollDesktop supplies the database, the forms and the simulated user. The methods added here
// are the steps that many tests share: choosing a format, closing the month, preparing mail and
// reading the net amounts of a designed payslip.
class Payslips : public testing::Test, protected PayrollDesktop {
protected:
    // The format is passed on as an index of the selection box, so the order of PayslipFormat must
    // stay the same as the order of the entries in basimtip.
    TBordroZarfi& Choose(int program, PayslipFormat format) {
        auto& form = Open<TBordroZarfi>(program);
        form.basimtip->SetItemIndex(int(format));
        return form;
    }
    // Moves company 01 one month on by running the real month transfer. Two calls take the sample
    // company from January to March. The period is reloaded at the end because the database alone
    // has changed until then, and forms opened afterwards should start in the new month.
    void CloseMonth() {
        BatchRun run(MonthTransferJob());
        Change(u"UPDATE TBLSIRKET SET IZINYIL = 0"_s);
        SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, GirisCikisAyri());
        ReloadCompanyPeriod();
    }
    // The SMTP user name is left empty so that mails go out from the clerk's own address, which is
    // why TBLKULLANP gets one. A test that wants the company's account as sender sets the user
    // name later.
    void OpenMail(const LocalSmtpServer& server) {
        Company->SetEPosta_Uygulamasi(u'E');
        Company->SetSMTPServerName(server.Host());
        Company->SetSMTPUserName({});
        Change(u"UPDATE TBLKULLANP SET EMAIL = 'ik@ornek.example'"_s);
    }
    // Returns the amount at the end of each page of the design.
    static std::vector<double> PaidAmounts(TBordroZarfi& form, const QString& label = u"Net Ödenecek:"_s) {
        // With this flag set before the click, the HTML of the pages can be read from
        // ZikOpenXOutput afterwards.
        form.ZOXExists = true;
        ClickOn(*form.RaporBtn1);
        // Each page ends with an html end tag, so splitting there turns every page into one "line"
        // for Amounts, which gives one amount per page in page order. The text is converted first
        // because Amounts looks for a converted label.
        return Amounts(TurkishToOemChars(form.ZikOpenXOutput).split(u"</html>"_s), label);
    }
};

TEST_F(Payslips, EnvelopeAndA4LinesHaveExactLayout) {
    const QStringList plain = EnvelopeLines(Example(), {.Basimtip = Plain});
    EXPECT_EQ(plain.size(), 31);
    // The title has room for 15 characters here, so "ÖRNEK TEKSTİL A.Ş." ends after the "A". The
    // period {2023, 5} is printed as 05/2023.
    EXPECT_EQ(plain[1],
              u"³ ÖRNEK TEKSTİL A³214130101123456703412³00015   ³AYŞE YILMAZ           MÜH  ³10000000146³AYLIK   "
              u"³IDARI   ³3401234567890  ³05/2023³"_s);
    // Earnings, allowances, deductions and totals share a line. The quantity 12.5 becomes 12,50,
    // while the zero quantities of YEMEK and AVANS stay blank.
    EXPECT_EQ(plain[3],
              u"FAZLA MESAİ      12,50    1.250,00 YEMEK               600,00 AVANS              500,00 NORM.KZ  "
              u"   20.000,00 G.SAFİ      18.572,50"_s);
    const QStringList prePrinted = EnvelopeLines(Example(), {});
    EXPECT_EQ(prePrinted.size(), 33);
    EXPECT_EQ(prePrinted[3], u"");

    const auto blanks = [](int count) { return QString(count, u' '); };
    // QStringList::contains compares whole elements, so one line must match up to its last blank.
    // This fixes the position of all three amounts.
    EXPECT_TRUE(A4Lines(Example(), {})
                    .contains(blanks(23) + u"       1.250,00"_s + blanks(16) + u"        600,00"_s + blanks(16) +
                              u"        500,00"_s + blanks(30)));
    // A title of 90 characters doesn't fit beside the insurance number. The number must survive in
    // full, so the title is the part that gets cut.
    Payslip ofLongTitle = Example();
    ofLongTitle.company.title = QString(90, u'A');
    EXPECT_TRUE(A4Lines(ofLongTitle, {})[1].contains(u" (214130101123456703412) ")) << "the title gives way";
    // The example has no value for HESAPNO_2, so that placeholder disappears and only the blank
    // before it and the slash after it remain.
    EXPECT_EQ(ExpandFooterNote(u"*adi* *HESAPNO_2*/*DONEM*"_s, Example()), u"AYŞE /Mayıs-2023");
}

TEST_F(Payslips, FortyItemsAllFitOnPage) {
    Payslip slip = Example();
    // The numbers 3 to 41 give 39 more earnings, which makes 40 together with the one that the
    // example already has.
    for (int i = 3; i < 42; ++i) slip.items[Earning].push_back({i, u"KAZANÇ %1"_s.arg(i), 1, 1234567.89});
    // This item comes on top of the forty and must not be printed at all, which the search for
    // PROV checks in both text layouts.
    slip.items[Earning].push_back({50, u"KIDEM PROV."_s, 0, 99});
    for (const QStringList& lines : {EnvelopeLines(slip, {.Basimtip = Plain}), A4Lines(slip, {})}) {
        EXPECT_EQ(lines.filter(QRegularExpression(uR"(^KAZANÇ \d)"_s)).size(), 39);
        EXPECT_TRUE(lines.filter(u"PROV"_s).isEmpty());
    }
    const Page page = PayslipDesign(slip, {}).ToPage();
    // The amounts 1234567.89 are counted as complete texts. Finding 39 of them shows that no item
    // was dropped or shortened to make room on the single page.
    EXPECT_EQ(std::ranges::count(page.texts, u"1.234.567,89"_s, &PageText::text), 39);
    // The lowest 30 units of the page must stay free, so no text may reach down into them even
    // with this many items.
    for (const PageText& text : page.texts)
        EXPECT_LT(text.place.bottom(), page.size.height() - 30) << text.text.toStdString();
}

TEST_F(Payslips, EachPageOfLongDocumentShowsItsOwnEmployee) {
    constexpr int count = 70;
    const auto numberOf = [](int index) { return u"P%1"_s.arg(index); };
    // True if the employee number is a complete text of the page exactly once. Comparing complete
    // texts keeps P1 from being found in P10.
    const auto names = [&](const Page& page, int index) {
        return std::ranges::count(page.texts, numberOf(index), &PageText::text) == 1;
    };
    PayslipDocument document;
    std::vector<int> backwards;
    for (int index = 0; index < count; ++index) {
        Payslip slip = Example();
        slip.employee.number = numberOf(index);
        document.Add({slip, {}});
        // Holds 69, 68 and so on down to 0, so page 0 of the copy must show P69. An order that
        // differs from the original reveals a copy that ignores the requested indices.
        backwards.push_back(count - 1 - index);
    }
    const PayslipDocument part = document.CopyPages(backwards);
    // Both counts are asserted because the loop below asks for each page by its index.
    ASSERT_EQ(document.PageCount(), count);
    ASSERT_EQ(part.PageCount(), count);
    for (int index = 0; index < count; ++index) {
        EXPECT_TRUE(names(document.PageAt(index), index)) << index;
        EXPECT_TRUE(names(part.PageAt(index), backwards[size_t(index)])) << index;
    }
}

TEST_F(Payslips, AgreeWithTheRegisterAndAddUpToTheSummary) {
    auto& registerForm = Open<TYatay_bordro>(140);
    registerForm.BitBtn2->Click();
    // The net amount comes before tImza in the list of columns, so it is the first field of each
    // row below.
    for (const auto kind : {tImza, tNetOde}) registerForm.cblbAlanlar->SetChecked(kind, true);
    std::vector<double> nets;
    // The rows begin at index 7, after the headings. The 14 rows are 13 employees and the total,
    // which makes nets.back() the total of the company.
    for (const QString& row : RowsOf(RunReport(registerForm)).mid(7, 14))
        nets.push_back(row.section(u'|', 0, 0).remove(u'.').replace(u',', u'.').toDouble());

    Change(u"UPDATE TBLSICIL SET SOYADI = 'KÂMİL' WHERE SICILNO = '1002'"_s);  // Â has the code of a frame character
    auto& envelopes = Choose(141, Plain);
    // Adds the summary after the payslips. Its net is the 14th amount and has to equal the total
    // row of the register.
    envelopes.icmalbas->SetChecked(true);
    TRaporForm& report = RunReport(envelopes);
    EXPECT_EQ(Amounts(RowsOf(report), u"NET ÖDE"_s), nets);
    // Each sheet takes 33 rows, so row 33 opens the sheet of the second employee and row 34 shows
    // his name. If the sheets drifted by a line, both checks would fail.
    EXPECT_TRUE(RowsOf(report).value(33).startsWith(TurkishToOemChars(u"³ İŞ YERİ ÜNVANI"_s)));
    EXPECT_TRUE(FromOem(RowsOf(report).value(34)).contains(u" KÂMİL "_s));

    // The summary alone is a single sheet, so there is exactly one net, and it is the total of the
    // register.
    EXPECT_THAT(Amounts(RowsOf(RunReport(Choose(142, A4))), GetTextById(629, 301)), ElementsAre(nets.back()));
    auto& byGroup = Choose(142, A4);
    // Sorting with the flag set gives one summary for each group. Their nets must add up to the
    // same total, apart from floating-point error.
    SortBy(byGroup, {{u"Grup Kodu"_s, true}});
    const std::vector<double> groups = Amounts(RowsOf(RunReport(byGroup)), GetTextById(629, 301));
    EXPECT_GT(groups.size(), 2u);
    EXPECT_NEAR(std::accumulate(groups.begin(), groups.end(), 0.0), nets.back(), 0.001);
}

TEST_F(Payslips, EachA4PayslipIsOnePortraitPage) {
    auto& form = Choose(141, A4);
    form.icmalbas->SetChecked(true);
    IRaporBook& book = *RunReport(form).RaporBook;
    EXPECT_FALSE(book.PrintLandscape());
    // There are 13 payslips and one summary. More pages would mean that a payslip ran over its
    // page.
    EXPECT_EQ(book.PageCount(), 14);
}

// 1001 earns more than the premium floor, so the employer owes no more than his own share.
TEST_F(Payslips, PayableEmployerPremiumIncludesUnemployment) {
    auto& form = Choose(141, A4);
    form.TabanHesap->SetChecked(true);
    form.sicilno1->SetText(u"1001"_s);
    form.sicilno2->SetText(u"1001"_s);
    const QStringList lines = RowsOf(RunReport(form));
    // A missing label makes at(0) throw, so the test fails instead of comparing amounts that were
    // not found.
    const auto amount = [&](const QString& label) { return Amounts(lines, label).at(0); };
    EXPECT_NEAR(amount(u"Ödenecek SGK İşvr."_s), amount(GetIdText(608)) + amount(GetIdText(1354)), 0.001);
}

// 1004 is paid in another currency, and 1005 in liras again. The currency 0 stands for all.
TEST_F(Payslips, OnlyWageInChosenCurrencyShowsNetInCurrency) {
    Change(u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1500 WHERE SICILNO = '1001'"_s);
    Change(u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 2, DOVIZ_MAAS = 1500 WHERE SICILNO = '1004'"_s);
    // Only the card of 1005 gets a currency, not the row of the month. The payslip has to go by
    // the month, so 1005 is counted in neither run.
    Change(u"UPDATE TBLSICIL SET SICDOVIZ_CINSI = 1, SICDOVIZ_MAAS = 1500 WHERE SICILNO = '1005'"_s);
    auto& form = Choose(141, A4);
    form.DovBas->SetChecked(true);
    form.Kur->SetText(u"36,5"_s);
    // Currency 1 matches only 1001. Currency 0 matches 1001 and 1004, which gives two lines with a
    // rate.
    for (const auto& [currency, payslips] : {std::pair{1, 1}, {0, 2}}) {
        form.DovTip->SetText(QString::number(currency));
        EXPECT_EQ(RowsOf(RunReport(form)).filter(u"Kur:"_s).size(), payslips) << currency;
    }
}

TEST_F(Payslips, EachDraftPayslipIsPrintedOnItsOwnForm) {
    for (const PayslipFormat format : {PrePrinted, Plain}) {
        auto& form = Choose(141, format);
        form.TaslakCB->SetChecked(true);
        TRaporForm& report = RunReport(form);
        // The job is caught by this object, so it must exist before the print command is clicked.
        SpooledJobs paper;
        report.mnYaz->Click();
        ASSERT_EQ(paper.Jobs.size(), 1u);
        // Everything goes to the printer as one job with a form feed for each of the 13 employees,
        // so the next payslip starts on a new form.
        EXPECT_EQ(paper.Jobs[0].content.count('\f'), 13);
    }
}

TEST_F(Payslips, BatchWritesOnePdfPerEmployeeAndOneForAll) {
    OpenedDocuments opened;
    auto& form = Choose(141, Design);
    form.cbTopluBasim->SetChecked(true);
    RunReport(form);
    // One document is opened for the user, and its folder holds the whole batch: 13 payslips and
    // the PDF of all. The list must not be empty when first() is called.
    ASSERT_EQ(opened.targets.size(), 1);
    const QStringList files = QFileInfo(opened.targets.first()).dir().entryList(QDir::Files);
    EXPECT_EQ(files.size(), 14);
    // The name consists of company 01, ENV, employee 1001, and year and month as 202501.
    EXPECT_TRUE(files.contains(u"01_ENV_1001_202501.Pdf"));
}

TEST_F(Payslips, EmployeeNumbersWithSameFileNameGetSeparateFiles) {
    // A slash can't be part of a file name, so A/1 and A_1 lead to the same name. Both are made
    // from the rows of 1001 in the four tables, so that each gets a payslip.
    for (const QString& number : {u"A/1"_s, u"A_1"_s})
        for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILAY"_s, u"TBLGIRCIK"_s, u"TBLPUANTAJ"_s})
            CopyRows(Driver(), table, u"SICILNO"_s, Sql(u"%1", number), u"ISYERI = '01' AND SICILNO = '1001'"_s);
    OpenedDocuments opened;
    auto& form = Choose(141, Design);
    form.cbTopluBasim->SetChecked(true);
    RunReport(form);
    // If both payslips used the same name, one would replace the other and only one file would
    // match.
    EXPECT_EQ(QFileInfo(opened.targets.value(0)).dir().entryList({u"*_A_1_*"_s}).size(), 2);
}

TEST_F(Payslips, FullDiskLeavesNoPartOfBatch) {
    const TemporaryHome home;
    OpenedDocuments opened;
    auto& form = Choose(141, Design);
    form.cbTopluBasim->SetChecked(true);
    RunReport(form);
    // The first run has enough room and shows how large the PDF of all employees is and where
    // batches are stored. Taking the entry out leaves the list empty, so the last check can tell
    // whether a failed run opened anything.
    const QFileInfo all(opened.targets.takeFirst());
    QDir batches = all.dir();
    batches.cdUp();
    // First there is no room for any file, then there is room for all except the PDF of all employees.
    for (const qint64 room : {qint64(1000), all.size() - 1000}) {
        User.Box(mrOk);
        // The optional lets the test give the space back right after the run, before it reads
        // messages and folders.
        std::optional<FullDisk> disk(room);
        const bool failed = RunReport(form).Failed;
        disk.reset();
        EXPECT_TRUE(failed);
        EXPECT_TRUE(User.Shown.last().startsWith(u"Dosya yazılamadı"_s)) << User.Shown.last().toStdString();
        // Only the folder of the successful batch may remain. A failed batch has to remove its own
        // folder, including the payslips that were already written.
        EXPECT_THAT(batches.entryList({u"BordroPdf*"_s}), ElementsAre(all.dir().dirName()));
    }
    EXPECT_TRUE(opened.targets.isEmpty());
}

// The state's support began this year, so all 30 days of each employee who was insured in January count.
TEST_F(Payslips, GroupsOfSummaryShareMinimumWageSupport) {
    // Three employees get document type 01 and the others 02. The support expected below is that
    // of these three alone: 3 times 30 days are 90 days, and 90 times 33.33 is 2,999.70.
    Change(u"UPDATE TBLSICILAY SET SSKBELGE = CASE WHEN SICILNO IN ('1001', '1002', '1004') THEN '01' ELSE '02' END"_s);
    CloseMonth();
    Change(
        u"UPDATE TBLKODPRM SET ASGARIUCRETBAZYIL = 2025, ASGARIUCRETBAZAY = 1, YEDEK16 = 33.33; UPDATE TBLSICILAY SET "
        "K6322_TERKIN_ISVEREN = 'E', K6322_TERKIN_ISCI = 'E' WHERE AY = 2 AND SICILNO = '1002'"_s);
    // Opens the summary anew for each case, so that a sort order or restriction from one case
    // can't affect the next.
    const auto summary = [&](const std::function<void(TBordroZarfi&)>& choose) {
        auto& form = Choose(142, A4);
        choose(form);
        return RowsOf(RunReport(form));
    };
    const QString support = u"Asgari Ücret Desteği Tutarı"_s;
    const QStringList whole = summary([](TBordroZarfi&) {});
    EXPECT_THAT(Amounts(whole, support), ElementsAre(2999.70));
    EXPECT_EQ(whole.filter(QRegularExpression(TurkishToOemChars(u"Desteği Gün Sayısı +90 "_s))).size(), 1);

    // With one summary per group, at least two groups must have a share. Each share is rounded by
    // itself, so the sum may be off by a cent.
    const std::vector<double> shares = Amounts(summary([](TBordroZarfi& form) {
                                                   SortBy(form, {{u"Grup Kodu"_s, true}});
                                               }),
                                               support);
    EXPECT_GT(std::ranges::count_if(shares, [](double share) { return share > 0; }), 1);
    EXPECT_NEAR(std::accumulate(shares.begin(), shares.end(), 0.0), 2999.70, 0.011);

    // When the summary is restricted by group, the line with the support has no amount at all, not
    // even a part of it.
    EXPECT_THAT(Amounts(summary([](TBordroZarfi& form) {
                            Restrict(form, {u"Grup Kodu"_s, IsNotEqual, {u"-"_s}});
                        }),
                        support),
                ElementsAre());

    // Without a base year there is no support. The premium payable and the cost of the employer
    // must then both be higher by exactly the 2,999.70.
    Change(u"UPDATE TBLKODPRM SET ASGARIUCRETBAZYIL = 0"_s);
    const QStringList without = summary([](TBordroZarfi&) {});
    for (const QString& label : {u"Ödenecek SGK Primi"_s, u"İşveren Maliyeti"_s})
        EXPECT_NEAR(Amounts(without, label).at(0) - Amounts(whole, label).at(0), 2999.70, 0.001);
}

TEST_F(Payslips, PayslipOfPastMonthShowsWhatWasPaid) {
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(Sql(u"UPDATE %1 SET CIKISTAR = '2025-01-31' WHERE ISYERI = '01' AND SICILNO = '1002'", Raw(table)));
    CloseMonth();
    CloseMonth();
    // The higher wage of March must not show up in the payslips of January and February, which are
    // compared with the stored totals.
    Change(u"UPDATE TBLSICILAY SET UCRETI = 2 * UCRETI WHERE AY = 3"_s);
    // The exit was only recorded in February, so 1002 still has a row for that month.
    CopyRows(Driver(), u"TBLSICILAY"_s, u"AY"_s, u"2"_s, u"ISYERI = '01' AND SICILNO = '1002' AND AY = 1"_s);
    // 1002 was hired again in March.
    Change(u"UPDATE TBLSICIL SET GIRISTAR = '2025-03-03', CIKISTAR = NULL WHERE ISYERI = '01' AND SICILNO = '1002'"_s);
    Change(u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1002', '2025-03-03')"_s);
    std::vector<double> stored;
    // The stored nets are sorted by month and then by employee, the order in which the payslips
    // come out, so both lists can be compared pair by pair.
    for (const QString& net : Rows(u"SELECT TNET_UCRET FROM PUAN WHERE ISYERI = '01' AND YIL = 2025 AND AY < 3 AND "
                                   "AYICI = 0 ORDER BY AY, SICILNO"_s))
        stored.push_back(net.toDouble());
    auto& form = Choose(141, OwnDesign);
    form.neAy->SetText(u"1"_s);
    form.neBitAy->SetText(u"2"_s);
    {
        OpenedDocuments opened;
        form.cbTopluBasim->SetChecked(true);
        RunReport(form);
        const QStringList files = QFileInfo(opened.targets.value(0)).dir().entryList({u"*_1002_*"_s, u"*_1001_*"_s});
        // 1001 has a payslip for both months, but 1002 only for January. His left-over row for
        // February must not produce one.
        EXPECT_THAT(files,
                    ElementsAre(u"01_ENV_1001_202501.Pdf"_s, u"01_ENV_1001_202502.Pdf"_s, u"01_ENV_1002_202501.Pdf"_s));
    }
    // Pointwise also requires the same number of amounts. The tolerance stays below half a cent.
    EXPECT_THAT(PaidAmounts(form), testing::Pointwise(testing::DoubleNear(0.004), stored));
    // The payslip of January needs the exit date of that employment, although the card now shows
    // only the new entry in March.
    EXPECT_TRUE(form.ZikOpenXOutput.contains(u"31.01.2025") && !form.ZikOpenXOutput.contains(u"03.03.2025"));

    Change(u"UPDATE TBLSICIL SET BUNYE_GIRTAR = '2010-05-17' WHERE ISYERI = '01' AND SICILNO = '1002'"_s);
    form.cbGircikTarBas->SetChecked(true);
    form.cbBunyeGirTarBas->SetChecked(true);
    PaidAmounts(form);
    EXPECT_TRUE(form.ZikOpenXOutput.contains(u"17.05.2010")) << "the group's date was asked for";
}

// 1002 is paid by the hour.
TEST_F(Payslips, DesignedSummaryCountsHoursAsDays) {
    const auto daysPaid = [&](bool inDays) {
        auto& form = Choose(142, Design);
        form.saatgun->SetChecked(inDays);
        PaidAmounts(form);
        // Finds the first element after the word NORMAL whose content is just an amount, which is
        // the quantity of the normal wage.
        static const QRegularExpression quantity(uR"(NORMAL[^<]*<.*?>([\d.]+,\d\d)<)"_s);
        return quantity.match(form.ZikOpenXOutput).captured(1);
    };
    // A failed match gives an empty string. Without this check, two failures would count as equal
    // in the next one.
    EXPECT_NE(daysPaid(true), u"");
    EXPECT_EQ(daysPaid(false), daysPaid(true));
}

TEST_F(Payslips, CallerGetsTheMonthThatHeAsksFor) {
    const std::vector<double> january = PaidAmounts(Choose(141, Design));
    CloseMonth();
    // Doubling the earnings of February makes its nets differ from those of January. Otherwise a
    // form that ignored the requested month would pass.
    Change(u"UPDATE TBLPUANTAJ SET TUTAR = 2 * TUTAR WHERE AY = 2 AND TIP = 1"_s);
    for (const PayslipFormat format : {Design, OwnDesign}) {
        auto& form = Choose(141, format);
        EXPECT_EQ(form.property("SimdikiAy"), 2);
        EXPECT_NE(PaidAmounts(form), january);
        // setProperty returns true only for a property that the class declares, so a renamed
        // property fails here. The month is set after opening, because the form starts with the
        // current one.
        EXPECT_TRUE(form.setProperty("SimdikiYil", 2025) && form.setProperty("SimdikiAy", 1));
        EXPECT_EQ(PaidAmounts(form), january);
    }
}

TEST_F(Payslips, ReopenedMonthShowsDatesOfItsEmployment) {
    // The exit date is written before the new employment is inserted, so it reaches only the old
    // one. The card then shows March, and the payslip of January has to take its dates from the
    // employment list.
    Change(
        u"UPDATE TBLGIRCIK SET CIKISTAR = '2025-01-17' WHERE ISYERI = '01' AND SICILNO = '1002'; INSERT INTO TBLGIRCIK "
        "(ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1002', '2025-03-03'); UPDATE TBLSICIL SET GIRISTAR = '2025-03-03' "
        "WHERE ISYERI = '01' AND SICILNO = '1002'"_s);
    auto& form = Choose(141, OwnDesign);
    PaidAmounts(form);
    EXPECT_TRUE(form.ZikOpenXOutput.contains(u"17.01.2025") && !form.ZikOpenXOutput.contains(u"03.03.2025"));
}

TEST_F(Payslips, EmployeeWithFutureEntryGetsNoPayslip) {
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(Sql(u"UPDATE %1 SET GIRISTAR = '2025-02-03' WHERE ISYERI = '01' AND SICILNO = '1011'", Raw(table)));
    auto& form = Choose(141, OwnDesign);
    PaidAmounts(form);
    // DAĞDELEN must still be listed, which shows that the run was not simply empty.
    EXPECT_TRUE(form.ZikOpenXOutput.contains(u"DAĞDELEN") && !form.ZikOpenXOutput.contains(u"ZEYNEP"));
    const QString listed = RowsOf(RunReport(Open<TYatay_bordro>(140))).join(u'\n');
    EXPECT_TRUE(listed.contains(u"DAĞDELEN") && !listed.contains(u"ZEYNEP"));
}

TEST_F(Payslips, FormerEmployeeGetsNoPayslipAfterExitMonth) {
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(Sql(u"UPDATE %1 SET CIKISTAR = '2025-01-31' WHERE ISYERI = '01' AND SICILNO = '1002'", Raw(table)));
    CloseMonth();
    auto& form = Choose(141, OwnDesign);
    // Only the first month is changed, so the range runs from January to the current February.
    form.neAy->SetText(u"1"_s);
    const auto sheets = PaidAmounts(form);
    // One exit date means one payslip for 1002. No payslip with a net of zero may stand in for the
    // month after the exit.
    EXPECT_EQ(form.ZikOpenXOutput.count(u"31.01.2025"), 1);
    EXPECT_EQ(std::ranges::count(sheets, 0), 0);
}

TEST_F(Payslips, TemplateOfCurrentMonthFollowsToNextMonth) {
    const int number = SaveTemplate(Choose(141, OwnDesign), User, u"Aylık"_s);
    MirMainForm->CloseOpenedForm();
    CloseMonth();
    auto& form = Open<TBordroZarfi>(141);
    form.TaslakIDForRaporCalistir(number);
    // Both month fields must have moved on from 1 to 2, since the template was saved while January
    // was current. The joined text "22" checks the first and the last month at once.
    EXPECT_EQ(form.neAy->Text() + form.neBitAy->Text(), u"22");
}

TEST_F(Payslips, MonthPaidInPartsHasSamePayslipAsWholeMonth) {
    Change(u"UPDATE TBLSICILAY SET TERSBAKIYE = 100 WHERE SICILNO = '1001'"_s);
    auto& whole = Choose(141, Design);
    PaidAmounts(whole);
    BatchRun run({});
    // The part that is closed contains the whole month and nothing is left for the rest, so adding
    // the parts must give the figures from before.
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    ReloadCompanyPeriod();
    // The rest of the month has a wage code without allowances.
    const Raw without(u"ISYERI = '01' AND HESAPKODU = 'AYLIK' AND AYICI = 0"_s);
    CopyRows(Driver(), u"TBLHESAP"_s, u"HESAPKODU"_s, u"'YENİ'"_s, without.text);
    // TIP 2 is left out, so the new wage code has no allowances. The payslip must still show those
    // of the closed part, whose wage code had them.
    CopyRows(Driver(), u"TBLHESAPDET"_s, u"HESAPKODU"_s, u"'YENİ'"_s, without.text + u" AND TIP <> 2"_s);
    Change(u"UPDATE TBLSICILAY SET HESAPKODU = 'YENİ' WHERE ISYERI = '01' AND HESAPKODU = 'AYLIK' AND AYICI = 0"_s);
    auto& parts = Choose(141, Design);
    parts.ayici->SetChecked(true);
    PaidAmounts(parts);
    // Splitting at the table rows makes a failure point to the row that differs. The assertion on
    // more than 390 pieces, or 30 for each of 13 employees, rules out that two nearly empty
    // outputs are equal.
    const QStringList expected = whole.ZikOpenXOutput.split(u"<tr"_s), printed = parts.ZikOpenXOutput.split(u"<tr"_s);
    ASSERT_GT(expected.size(), 13 * 30);
    EXPECT_EQ(printed, expected);
}

// Company 01 pays the month as a whole, company 02 in two parts.
TEST_F(Payslips, HeadOfficeAddsPartsOfOtherCompanies) {
    Company.Database.LogIn(u"01"_s, true);
    Company->MerkezMi = true;
    const auto paid = [&] {
        auto& form = Choose(141, Design);
        form.sirket1->SetText(u"02"_s);
        form.sirket2->SetText(u"02"_s);
        // The box can be ticked only where the form allows it, so the same steps serve before and
        // after the month was split.
        if (form.ayici->Enabled()) form.ayici->SetChecked(true);
        return PaidAmounts(form);
    };
    const std::vector<double> ofWholeMonth = paid();
    EXPECT_FALSE(ofWholeMonth.empty());
    {
        // Company 02 is active only inside this block. The second call of paid() again works from
        // company 01, the head office.
        const InCompany other(u"02"_s);
        BatchRun run({});
        ClosePartOfMonth(run, RestOfMonth::Nothing);
    }
    EXPECT_EQ(paid(), ofWholeMonth);
    // The programs for differences have no use for closed parts, so their box stays disabled even
    // now that a closed part exists.
    for (const int program : {113, 114}) EXPECT_FALSE(Choose(program, A4).ayici->Enabled()) << program;
    EXPECT_FALSE(Open<TYatay_bordro>(112).ayici->Enabled());
}

TEST_F(Payslips, ResearchFiguresOfMonthInPartsIncludeAllParts) {
    const QString hers = u" WHERE ISYERI = '01' AND SICILNO = '1001' AND YIL = 2025 AND AY = %1"_s.arg(
        CompanyMonth::Current(u"01"_s).month);
    const auto research = [this](bool ofAllParts) {
        auto& form = Choose(141, Design);
        form.sicilno1->SetText(u"1001"_s);
        form.sicilno2->SetText(u"1001"_s);
        form.ayici->SetChecked(ofAllParts);
        PaidAmounts(form);
        // Keeps the text between the research heading and the employer's share, so that other
        // parts of the payslip, which may differ, are not compared.
        const QString page = form.ZikOpenXOutput.section(u"Ar-Ge<"_s, 1);
        return page.left(page.indexOf(u"İşveren Payı"));
    };
    Change(u"UPDATE TBLHESAPDET SET MADEN = 'A' WHERE TIP = 1 AND SIRA_NO = 1"_s);
    // All figures are cleared first, so only the two earnings set below count. The first one is
    // marked as research by MADEN, the second is not.
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0"_s + hers);
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 20, TUTAR = 40000"_s + hers + u" AND TIP = 1 AND SIRA_NO = 1"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 20000"_s + hers + u" AND TIP = 1 AND SIRA_NO = 2"_s);
    const QString whole = research(false);
    // The 20 days and 40,000 of the marked earning appear without the 10 days and 20,000 of the
    // other. The 34.000,00 equals the 40,000 less 15 percent, or 6,000.
    EXPECT_TRUE(whole.contains(u"20,00") && whole.contains(u"40.000,00") && whole.contains(u"34.000,00"));

    // The closed part and the rest each get half, so for the marked earning 10 days and 20,000 are
    // stored twice. Added together they must give the section printed for the whole month.
    Change(u"UPDATE TBLPUANTAJ SET DEGER = DEGER / 2, TUTAR = TUTAR / 2"_s + hers);
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    ReloadCompanyPeriod();
    Change(u"DELETE FROM TBLPUANTAJ"_s + hers + u" AND AYICI = 0"_s);
    // CopyRows takes a bare condition, so mid(7) cuts the leading " WHERE " off the text.
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI"_s, u"0"_s, hers.mid(7) + u" AND AYICI = 1"_s);
    EXPECT_EQ(research(true), whole);
}

TEST_F(Payslips, AdvancePayslipShowsOnlyAdvance) {
    auto& form = Choose(141, OwnDesign);
    // Existing rows of deduction 1 are removed, so 1001 is the only one with an advance and the
    // list has just one amount.
    Change(u"DELETE FROM TBLPUANTAJ WHERE TIP = 3 AND SIRA_NO = 1"_s);
    Change(
        u"INSERT INTO PUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
        "('01', '1001', 2025, 1, 0, 3, 1, 0, 750)"_s);
    form.cbAvansBordro->SetChecked(true);
    form.neKesinti->SetText(u"1"_s);
    EXPECT_THAT(PaidAmounts(form, u"Ödenen Avans:"_s), ElementsAre(750));

    CopyRows(Driver(), u"TBLSICILAY"_s, u"AYICI"_s, u"1"_s, u"AYICI = 0"_s);
    // Without a deduction number and with closed parts included, the slip shows the net stored for
    // the part. Only 1001 has such totals, so 700 is the only amount.
    StoreTotals(Driver(), u"1001"_s, 2025, 1, {.net_ucret = 700}, 1);
    form.neKesinti->SetText({});
    form.ayici->SetChecked(true);
    EXPECT_THAT(PaidAmounts(form), ElementsAre(700));
}

TEST_F(Payslips, CardOpensPayslipOfMonth) {
    const auto show = [](const QString& number) {
        ShowPrintList(1, u"<NO>%1</NO><YERKODU>01</YERKODU><YIL>2025</YIL><AY>1</AY>"_s.arg(number));
    };
    QString preview;
    // The preview is known only by its caption, which is stored while the form is open and checked
    // afterwards.
    User.Form([&](TForm& form) { preview = form.Caption(); });
    show(u"1001"_s);
    EXPECT_TRUE(preview.contains(u"Ücret Bordrosu"_s)) << preview.toStdString();
    User.Box(mrOk);
    show(u"1999"_s);
    EXPECT_THAT(User.Shown, ElementsAre(u"Bu personelin Ocak 2025 bordrosu yok."_s));
}

TEST_F(Payslips, ProgramsDoNotOpenWithoutRight) {
    // The user may view program 183 and gets no right for the programs below. Each attempt has to
    // end in a message, which the queued answer closes, and not in an open form.
    Allow(183, {.view = u'E'});
    for (const int program : {112, 113, 114, 140, 141, 142}) {
        User.Box(mrOk);
        PayrollDesktop::Run(program);
        EXPECT_FALSE(dynamic_cast<TOnSorguForm*>(Screen().ActiveForm())) << program;
    }
}

TEST_F(Payslips, DifferencePayslipIsMailedOnlyToEmployeesWithDifference) {
    const LocalSmtpServer server(LocalSmtpServer::OffersTls);
    // The server's certificate is accepted for the length of the test; it has to be in place
    // before the first mail is sent over TLS.
    const TrustedCertificate trusted(LocalServer::Certificate());
    OpenMail(server);
    Change(u"UPDATE TBLSICIL SET KISISELMAIL = SICILNO + '@ev.example'"_s);
    CloseMonth();
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
        "('01', '1004', 2025, 1, 0, 1, 1, 0, 8000)"_s);
    auto& form = Choose(113, Mail);
    form.f_yil->SetText(u"2025"_s);
    form.f_ay->SetText(u"1"_s);
    User.Form([](TForm&) { Press("Return"); });
    RunReport(form);
    const std::vector<HeardMail> mails = server.Mails();
    ASSERT_EQ(mails.size(), 1u);
    EXPECT_THAT(mails[0].Recipients, ElementsAre(u"1004@ev.example"_s));

    // The difference of 1008 must be merged again, so nobody gets a mail now. Otherwise the employees before him would
    // get theirs twice.
    BatchRun run({});
    MergeDifference(run, {{2025, 1}, u"01"_s});
    // This row is added after the merge, so 1008 has a difference that the merge didn't include.
    CopyRows(Driver(), u"TBLFPUANTAJ"_s, u"SICILNO"_s, u"'1008'"_s, u"SICILNO = '1004'"_s);
    User.Form([](TForm&) { Press("Return"); }).Box(mrOk);
    RunReport(form);
    EXPECT_TRUE(User.Shown.last().contains(u"Ocak 2025 (sicil no: 1008)")) << qPrintable(User.Shown.last());
    EXPECT_EQ(server.Mails().size(), 1u);
}

TEST_F(Payslips, EachEmployeeGetsHisOwnMailAndFailuresAreReported) {
    const LocalSmtpServer server(LocalSmtpServer::OffersTls);
    const TrustedCertificate trusted(LocalServer::Certificate());
    OpenMail(server);
    // Of the four employees chosen below, 1002 has an address that the server rejects and 1003 has
    // none. The other two can receive mail, so both kinds of failure occur in one run.
    Change(
        u"UPDATE TBLSICIL SET KISISELMAIL = CASE SICILNO WHEN '1002' THEN 'yok@ev.example' WHEN '1003' THEN NULL "
        "ELSE SICILNO + '@ev.example' END"_s);
    // The password is stored scrambled. It makes the payslip of 1004 go out as an encrypted PDF
    // instead of as text in the mail.
    Change(Sql(u"UPDATE TBLSICILAY SET BORDRO_SIFRE = %1 WHERE SICILNO = '1004'", ScrambleTextDir(u"gizli"_s, true)));
    auto& form = Choose(141, Mail);
    form.sicilno1->SetText(u"1001"_s);
    form.OnSorguPCont->SetActivePage(form.genel_kisit);
    form.sicilno2->SetText(u"1004"_s);
    form.KolayKisitlar();
    User.Form([](TForm&) { Press("Return"); }).Box(mrOk);
    const QStringList sheet = RowsOf(RunReport(form));

    EXPECT_TRUE(sheet.value(1).contains(u"550 <yok@ev.example> unknown")) << sheet.value(1).toStdString();
    EXPECT_EQ(User.Shown.last().simplified(),
              u"2 bordro gönderildi. 2 bordro gönderilemedi: 1002 MEHMET ŞAHİN 1003 ÇİĞDEM GÜNEŞ");
    const std::vector<HeardMail> mails = server.Mails();
    ASSERT_EQ(mails.size(), 2u);
    EXPECT_THAT(mails[0].Recipients, ElementsAre(u"1001@ev.example"_s));
    EXPECT_TRUE(mails[0].Body.contains(u"AYŞE YILMAZ") && mails[0].Attachments.empty());
    EXPECT_THAT(mails[1].Recipients, ElementsAre(u"1004@ev.example"_s));
    EXPECT_FALSE(mails[1].Body.contains(u"BRIEN"));
    ASSERT_EQ(mails[1].Attachments.size(), 1u);
    const auto& [name, pdf] = *mails[1].Attachments.begin();
    EXPECT_EQ(name, u"ENV_1004_202501.Pdf");
    EXPECT_TRUE(pdf.contains("/Encrypt"));
    // Each run of unsuitable characters becomes a single underscore, so ": " and " ?" count once
    // each, like the slash.
    EXPECT_EQ(GetSafeFileName(u"Bordro: Mayıs/2023 ?"_s), u"Bordro_Mayıs_2023_");

    // A second run, with a PDF for everybody.
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"GORSELDIZAYNEPOSTA"_s, {});
    User.Box(mrOk).Box(mrOk);
    RunReport(form);
    const std::vector<HeardMail> all = server.Mails();
    // The server keeps the mails of the first run, so the new ones are at index 2 and 3.
    ASSERT_EQ(all.size(), 4u);
    for (const HeardMail& mail : {all[2], all[3]}) {
        const QString number = mail.Recipients.first().left(4);
        ASSERT_EQ(mail.Attachments.size(), 1u);
        EXPECT_EQ(mail.Attachments.begin()->first, u"ENV_%1_202501.Pdf"_s.arg(number));
        // Everybody now gets a PDF, but only the one for the employee with a password may be
        // encrypted.
        EXPECT_EQ(mail.Attachments.begin()->second.contains("/Encrypt"), number == u"1004");
    }

    // A clerk without an e-mail address gets one message, or the mails are sent from the company's account.
    Change(u"UPDATE TBLKULLANP SET EMAIL = NULL"_s);
    User.Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_EQ(
        User.Shown.last(),
        u"Hiçbir bordro gönderilmedi, çünkü sizin e-posta adresiniz tanımlı değil. Sistem yöneticinize başvurunuz.");
    Company->SetSMTPUserName(u"bordro@ornek.example"_s);
    User.Box(mrOk).Box(mrOk);
    RunReport(form);
    EXPECT_EQ(server.Mails().size(), 6u);
    EXPECT_EQ(server.Mails().back().Sender, u"bordro@ornek.example");
}

TEST_F(Payslips, ClosingReportDuringMailingNamesLastRecipient) {
    const LocalSmtpServer server;
    OpenMail(server);
    Change(u"UPDATE TBLSICIL SET KISISELMAIL = SICILNO + '@ev.example'"_s);
    auto& form = Choose(141, Mail);
    User.Form([](TForm&) { Press("Return"); }).Box(mrOk);
    ClickOn(*form.RaporBtn1);
    // The report is closed only after the first mail has arrived, so the mailing is certainly
    // under way and at least one recipient can be named.
    WaitUntil([&] { return !server.Mails().empty(); }, Serving::Everything);
    form.ActiveRaporForm()->Close();
    AwaitReports();
    const std::vector<HeardMail> mails = server.Mails();
    EXPECT_LT(mails.size(), 4u);
    // The message must agree with what the server received. The first four characters of the last
    // address are the employee number that it names.
    EXPECT_TRUE(User.Shown.last().startsWith(
        u"Gönderim yarıda kesildi. %1 bordro gönderildi. Son gönderilen: %2 "_s.arg(mails.size())
            .arg(mails.back().Recipients.first().left(4))))
        << User.Shown.last().toStdString();
}

}  // namespace
