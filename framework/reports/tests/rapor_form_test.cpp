/*
 * Runs whole reports from a selection form against a small staff table and compares the resulting
 * rows, files, print jobs, mails and messages with literal expectations. A test sets sorting and
 * output options on form_, clicks RaporBtn1, whose handler starts a report thread, and waits for
 * it to end before looking at the result. The fixture's maxRow_ and afterRow_ shape the next
 * report: the first limits the length of a sheet, the second is called in the worker after each
 * row. Answers to dialogs are queued in user_ before the step that opens them, because that step
 * does not return until the dialog closes. Rows are compared as text, with "|" between cells and
 * "/" between rows.
 */
#include <QDir>
#include <QProcess>
#include <QScopedValueRollback>
#include <QSemaphore>

#include "framework/controls/form_link.h"
#include "framework/data/user_rights.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/messaging/mail_results_window.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/hw_dlg.h"
#include "framework/reports/list_report_thread.h"
#include "framework/reports/page_setup_form.h"
#include "framework/reports/rap_save_form.h"
#include "framework/reports/rapor_posta_form.h"
#include "framework/reports/report_library.h"
#include "framework/reports/tests/people_selection.h"
#include "framework/controls/dbn_edit.h"
#include "platform/components/messages.h"
#include "platform/controls/dialogs.h"
#include "platform/services/folders.h"
#include "platform/services/settings_registry.h"
#include "platform/services/text_file.h"
#include "platform/services/whole_file.h"
#include "tests/support/local_smtp_server.h"
#include "tests/support/report_user.h"
#include "tests/support/spooled_jobs.h"
#include "tests/support/temporary_home.h"

using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {

// The list report that most tests run: a header, one row per person and a total. It keeps its own
// copy of the callback, so changing the fixture's afterRow_ later does not affect a thread that
// already exists.
class TPeopleThread : public TListReportThread {
public:
    // `afterRow` runs in the report's thread, after each row.
    explicit TPeopleThread(TRaporForm& form, std::function<void(TRaporThread&)> afterRow = {})
        : TListReportThread(form), afterRow_(std::move(afterRow)) {}

private:
    void BuildReport() override {
        TXQuery people(nullptr);
        OpenSelected(people, PeopleSelect);
        WriteHeader({{Name}, AmountColumn(Wage)});
        ForEachRow(people, [&] {
            WriteRow(ValuesOf(people, {u"ADI", u"KUL_NUMERIC_1"}));
            // An exception thrown here leaves BuildReport before WriteTotals, so a failed report
            // ends with its last written row and has no total.
            if (afterRow_) afterRow_(*this);
        });
        WriteTotals(u"TOPLAM"_s);
    }

    std::function<void(TRaporThread&)> afterRow_;
};

// Writes cells with RaporBas, as older reports do, and records each step and whether it ran in the window thread.
class TStepThread : public TRaporThread {
public:
    TStepThread(TRaporForm& form, QStringList& steps) : TRaporThread(form), steps_(steps) {}

private:
    // Marks a step only when it runs outside the window thread, so the expected list shows both
    // order and thread. The list has no lock and relies on the steps following one another.
    void Note(const QString& step) { steps_.append(InWindowThread() ? step : step + u" (worker)"_s); }
    void ModifyColumns() override { Note(u"columns"_s); }
    void BuildReport() override {
        Note(u"build for "_s + Session().Zelvar_User_Name());
        TXQuery people(nullptr);
        people.SQL()->SetText(PeopleSelect);
        // The order chosen on the form must be in the SQL text before Open, otherwise the groups
        // would not arrive together.
        RapFrm->SetOrderByClause(people);
        people.Open();
        // The loop itself does not increment row; it relies on the two calls below to move it on
        // as they write.
        int row = 1;
        for (; !people.Eof(); people.Next()) {
            // The book belongs to the window, so the worker hands each write over and waits. The
            // query stays on its current record meanwhile, which lets RaporBas be given its
            // address.
            Synchronize([&] {
                RapFrm->RaporBas(0, u"1.000,25"_s, TRaporForm::NumberField, row, 1, 1, &people, zdstTutar);
                RapFrm->NewSheetControl(row);
            });
        }
    }
    void FinishReport() override {
        Note(u"finish"_s);
        // This override replaces the base step, so it has to call it for the report to be finished
        // as usual.
        TRaporThread::FinishReport();
    }
    void FreeReportObjects() override { Note(u"free"_s); }
    void ShowElapsedTime() override { Note(u"time"_s); }

    QStringList& steps_;
};

// Splits an expectation into rows at each slash, so no expected cell may itself contain one.
QStringList Lines(const char16_t* text) { return QString::fromUtf16(text).split(u'/'); }

// Fixture that connects the selection form to TPeopleThread. The button handler reads maxRow_ and
// afterRow_ at the click, so a test must set them before it runs the report. Tests that need
// another thread class, or build a new form, install their own handler and then these two members
// have no effect.
class Report : public PeopleSelection {
protected:
    Report() {
        form_->RaporBtn1->OnClick = [this](TObject*) {
            TRaporForm& report = form_->NewRaporForm();
            // Zero leaves the book's own limit in place. The limit has to be set before the thread
            // starts to write.
            if (maxRow_ > 0) report.RaporBook->SetMaxRow(maxRow_);
            TRaporThread::Run<TPeopleThread>(report, afterRow_);
        };
    }
    // For runs whose report form may close itself, as after printing: unlike RunReport, it gives
    // back no form to look at.
    void RunAndWait() {
        ClickOn(*form_->RaporBtn1);
        AwaitReports();
    }

    int maxRow_ = 0;
    std::function<void(TRaporThread&)> afterRow_;
    SpooledJobs paper_;
    const QTemporaryDir folder_;
};

// Pairs of SortField with true make a group; the others only sort. With cumulative on, the
// innermost group shrinks to one line with its sum and its people are left out: group A gives
// "A|300,50" from 100,00 and 200,50. An outer group still has a heading and a subtotal. Without
// any group, cumulative and counts change nothing, and only then does the last line carry the
// label TOPLAM.
TEST_F(Report, GroupsShowHeadingsSubtotalsAndCountsInBothBooks) {
    const struct {
        std::vector<SortField> sorting;
        bool counts, cumulative;
        const char16_t* rows;
    } cases[] = {
        {{{u"Sicil"_s}}, true, true, u"Ali|100,00/O'Neil|200,50/SANDAL|50,00/Işık|0,00/TOPLAM|350,50"},
        {{{Group, true}, {u"Sicil"_s}},
         false,
         false,
         u"A/Ali|100,00/O'Neil|200,50/|300,50/B/SANDAL|50,00/Işık|0,00/|50,00/|350,50"},
        {{{Group, true}}, true, true, u"A|300,50/Kayıt Sayısı : 2/B|50,00/Kayıt Sayısı : 2/|350,50"},
        {{{Group, true}, {Code, true}}, false, true, u"A/X|100,00/Y|200,50/|300,50/B/Y|50,00/|50,00/|350,50"},
    };
    for (const bool classic : {true, false}) {
        // Set before the report is created, since that is when its book is chosen, and put back at
        // the end of each round so that later tests are not affected.
        const QScopedValueRollback book(ThreadUsesClassicBook, classic);
        for (const auto& [sorting, counts, cumulative, rows] : cases) {
            SortBy(*form_, sorting);
            form_->KirKaySay->SetChecked(counts);
            form_->KumDokCB->SetChecked(cumulative);
            TRaporForm& report = RunReport(*form_);
            QString expected = QString::fromUtf16(rows);
            // For example, "350,50" becomes "350,5" and "100,00" becomes "100".
            if (!classic) expected.remove(u",00"_s).replace(u",50"_s, u",5"_s);  // this book returns unformatted values
            // The first row is the column header, which is the same in each case.
            EXPECT_EQ(RowsOf(report).mid(1).join(u'/'), expected);
            // The report is closed and pending events are handled before the next round, so that
            // each round starts without an open report.
            report.Close();
            Settle();
        }
    }
}

TEST_F(Report, EmptyReportSaysThatNoRecordMatches) {
    const QString nothing = u"Seçime uyan kayıt yok."_s;
    EXPECT_FALSE(RunReport(*form_).RaporStatus->SimpleText().endsWith(nothing));
    // The same form gives both answers, so the message must come from the query's result and not
    // from the form.
    Change(u"DELETE FROM TBLSICIL"_s);
    EXPECT_TRUE(RunReport(*form_).RaporStatus->SimpleText().endsWith(nothing));
}

TEST_F(Report, TotalAddsUpAmountsAsShown) {
    // Each of the four amounts is shown as 0,13, and 4 x 0,13 is 0,52. Adding the stored values
    // would give 0,504 and a total of 0,50, which would not match the column above it.
    Change(u"UPDATE TBLSICIL SET KUL_NUMERIC_1 = 0.126"_s);
    EXPECT_EQ(RowsOf(RunReport(*form_)).last(), u"TOPLAM|0,52"_s);
}

TEST_F(Report, EachOfSeveralListsHasItsOwnTotals) {
    // Writes two complete lists into one report, each with its own query, header, total and
    // closing line. Whatever WriteTotals has summed must start from zero for the second list.
    class TTwoListsThread : public TListReportThread {
        using TListReportThread::TListReportThread;
        void BuildReport() override {
            for (const QString& which : {u"SICILNO < '1003'"_s, u"SICILNO >= '1003'"_s}) {
                TXQuery people(nullptr);
                OpenSelected(people, PeopleSelect + u" WHERE "_s + which);
                WriteHeader({{Name}, AmountColumn(Wage)});
                ForEachRow(people, [&] { WriteRow(ValuesOf(people, {u"ADI", u"KUL_NUMERIC_1"})); });
                WriteTotals(u"TOPLAM"_s);
                WriteSummary({u"İmza"_s});
            }
        }
    };
    form_->RaporBtn1->OnClick = [&](TObject*) { form_->RunReport<TTwoListsThread>(); };
    SortBy(*form_, {{u"Sicil"_s}});
    // The lists split at number 1003: the first sums 100,00 and 200,50, the second 50,00 and 0,00.
    // A total carried over would show 350,50 in the second.
    EXPECT_EQ(RowsOf(RunReport(*form_)), Lines(u"Adı|Ücret/Ali|100,00/O'Neil|200,50/TOPLAM|300,50/İmza/"
                                               "Adı|Ücret/SANDAL|50,00/Işık|0,00/TOPLAM|50,00/İmza"));
    SortBy(*form_, {{Code, true}, {u"Sicil"_s}});  // group "y" is in both lists
    // The second list must open group Y again with a new heading and a subtotal of 50,00. If the
    // last group of the first list were remembered, the heading would be left out or the subtotal
    // would be 250,50.
    EXPECT_EQ(RowsOf(RunReport(*form_)), Lines(u"Adı|Ücret/X/Ali|100,00/|100,00/Y/O'Neil|200,50/|200,50/|300,50/İmza/"
                                               "Adı|Ücret/Y/SANDAL|50,00/Işık|0,00/|50,00/|50,00/İmza"));
}

TEST_F(Report, FullSheetContinuesOnNewSheetWithHeader) {
    // Five rows fit exactly one group: header, heading, two people and subtotal. The grand total
    // therefore falls on a third sheet, which needs a header of its own.
    maxRow_ = 5;
    SortBy(*form_, {{Group, true}, {u"Sicil"_s}});
    form_->BaslikSaha->SetItemIndex(0);
    // The 10 in this cell divides the amounts: 100,00 is shown as 10,00 and 200,50 as 20,05, and
    // the subtotals and the total follow, as in 35,05.
    form_->ncOlcek->SetCells(1, 3, u"10"_s);
    form_->TextDosya->SetText(folder_.filePath(u"liste"_s));
    EXPECT_EQ(RowsOf(RunReport(*form_)),
              Lines(u"Adı|Ücret/1001/Ali|10,00/O'Neil|20,05/|30,05/Adı|Ücret/1003/SANDAL|5,00/Işık|0,00/|5,00/"
                    "Adı|Ücret/|35,05"));
    // A text file holds one sheet, so three sheets give three numbered files.
    EXPECT_THAT(QDir(folder_.path()).entryList(QDir::Files),
                ElementsAre(u"liste.TXT_1.txt"_s, u"liste.TXT_2.txt"_s, u"liste.TXT_3.txt"_s));
}

TEST_F(Report, ChosenFilterDecidesTypeOfSavedFile) {
    SortBy(*form_, {{u"Sicil"_s}});
    const auto save = [&](bool classic, const QString& type) {
        const QScopedValueRollback book(ThreadUsesClassicBook, classic);
        user_.Dialog([&](TCommonDialog& dialog) {
            auto& target = dynamic_cast<TSaveDialog&>(dialog);
            target.FileName = folder_.filePath(type);
            // The filter alternates descriptions and patterns, and FilterIndex counts pairs from
            // 1. A pattern at position 3 belongs to the second pair: 3 / 2 + 1 = 2.
            target.FilterIndex = int(target.Filter.split(u'|').indexOf(u"*."_s + type)) / 2 + 1;
            return true;
        });
        RunReport(*form_).mnKaydet->Click();
        // The name was given without an extension, so the chosen filter must add it: "txt" is
        // saved as "txt.txt". Only the header and the first person are compared.
        return ReadTextFile(folder_.filePath(type + u'.' + type)).section(u"\r\n"_s, 0, 1);
    };
    EXPECT_EQ(save(true, u"txt"_s), u"Adı\tÜcret\r\nAli\t100,00");
    EXPECT_EQ(save(false, u"csv"_s), u"Adı;Ücret\r\nAli;100,00");
}

TEST_F(Report, ReportContinuesOnLastSheetAfterClerkSwitchesSheet) {
    // With the header, a sheet of three rows holds two people, so the fourth person is on a later
    // sheet than the first.
    maxRow_ = 3;
    std::vector<int> sheets;
    afterRow_ = [&](TRaporThread& thread) {
        // Two separate calls are needed: the first leaves the book on sheet 1, as a user might,
        // and the second shows whether the report has returned to its own sheet by its next turn
        // in the window thread.
        thread.Synchronize([&] { thread.RapFrm->RaporBook->SetSheet(1); });
        thread.Synchronize([&] { sheets.push_back(thread.RapFrm->RaporBook->Sheet()); });
    };
    RunReport(*form_);
    ASSERT_EQ(sheets.size(), 4);
    EXPECT_GT(sheets.back(), 1);
}

TEST_F(Report, ReportGetsPageOptionsAndSelectionFormIsCleared) {
    form_->StrSirkAdi = u"A&B"_s + QString(60, u'Z');
    form_->SirketAdi->SetItemIndex(1);
    form_->Baslik->SetText(u"Deneme"_s);
    form_->SayfaNo->SetChecked(true);
    form_->ExcelDosya->SetText(folder_.filePath(u"liste"_s));
    Restrict(*form_, {Name, IsEqual, {u"yok"_s}});
    SortBy(*form_, {{Group, true}});
    TRaporForm& report = RunReport(*form_);
    // The company name is cut to 40 characters before its ampersand is doubled: "A&B" and 37 of
    // the 60 letters make 40. A single "&" would be read as the start of a header code, like the
    // "&L" and "&C" here.
    EXPECT_EQ(report.RaporBook->PrintHeader(), u"&LA&&B"_s + QString(37, u'Z') + u"&CDeneme"_s);
    EXPECT_EQ(report.RaporBook->PrintFooter(), u"&R&P"_s);
    EXPECT_EQ(report.RaporBook->PrintTitles(), u"A1:IV1"_s);
    // The restriction matches nobody, so only the header and a zero total remain. The requested
    // group does not appear, and the total keeps its label.
    EXPECT_EQ(RowsOf(report), Lines(u"Adı|Ücret/TOPLAM|0,00"));
    EXPECT_TRUE(QFile::exists(folder_.filePath(u"liste.xlsx"_s)));
    EXPECT_EQ(form_->KisitLB->Items()->Count() + form_->OrderLB->Items()->Count(), 0);
    // The restriction has gone with the first report, so the second one has all four people
    // between header and total.
    EXPECT_EQ(RowsOf(RunReport(*form_)).size(), 6);
}

TEST_F(Report, ReportThreadRunsItsStepsInOrder) {
    QStringList steps;
    // The thread holds a reference to steps, which therefore has to outlive it; RunReport returns
    // only after the report has ended.
    form_->RaporBtn1->OnClick = [&](TObject*) { form_->RunReport<TStepThread>(steps); };
    SortBy(*form_, {{Code, true}});
    form_->KirKaySay->SetChecked(true);
    TRaporForm& report = RunReport(*form_);
    EXPECT_EQ(steps, Lines(u"columns/build for DENEME (worker)/finish/free/time"));
    // Code X has one person and Y has three, each with 1.000,25, so the subtotals are 1.000,25 and
    // 3.000,75 and the total is 4.001,00.
    EXPECT_EQ(RowsOf(report), Lines(u"X/1.000,25/1.000,25/Kayıt Sayısı : 1/Y/1.000,25/1.000,25/1.000,25/3.000,75/"
                                    "Kayıt Sayısı : 3/4.001,00"));
    EXPECT_EQ(report.Agg_Genel[1], 4001);
}

TEST_F(Report, FailedReportShowsOneErrorAndIsNotSavedOrPrinted) {
    // The first failure leaves the row loop at once; the second is thrown in work put off with
    // RunLater. Both must end the report after its first row and show a single message.
    const std::function<void(TRaporThread&)> failures[] = {
        [](TRaporThread&) { throw Exception(u"bozuk"_s); },
        [](TRaporThread& thread) { thread.RunLater([] { throw Exception(u"bozuk"_s); }); }};
    form_->EkranYazici->SetItemIndex(yiYaz);
    form_->ExcelDosya->SetText(folder_.filePath(u"liste"_s));
    for (const auto& failure : failures) {
        afterRow_ = failure;
        user_.Shown.clear();
        user_.Box(mrOk);
        // Sorting is chosen again in each round because a report clears it from the form. The
        // printer and file choices are set once, before the loop.
        SortBy(*form_, {{Group, true}, {Name}});
        TRaporForm& report = RunReport(*form_);
        EXPECT_EQ(user_.Shown.size(), 1);
        EXPECT_EQ(RowsOf(report), Lines(u"Adı|Ücret/A/Ali|100,00"));
        EXPECT_TRUE(report.RaporStatus->SimpleText().contains(u"eksik"_s));
        EXPECT_EQ(report.WindowState(), TForm::wsNormal);
    }
    // Printing and a file were both requested, so empty results here mean that the failure
    // suppressed them.
    EXPECT_TRUE(paper_.Jobs.empty());
    EXPECT_TRUE(QDir(folder_.path()).isEmpty());
}

TEST_F(Report, ClosedReportStopsWhileAnotherContinues) {
    QSemaphore goOn;
    // Each row needs a permit, so the report stands still after its first row, as it would during
    // a slow query.
    afterRow_ = [&](TRaporThread&) { goOn.acquire(); };
    form_->ExcelDosya->SetText(folder_.filePath(u"liste"_s));
    ClickOn(*form_->RaporBtn1);
    // The form is destroyed during the test, so it is remembered by handle: a stale handle gives
    // nullptr, while a pointer would dangle.
    const qint32 closed = HandleOf(form_->ActiveRaporForm());
    // The first thread has its own copy of the callback and still waits; only the second report
    // runs freely and without a file name.
    afterRow_ = {};
    form_->ExcelDosya->SetText({});
    form_->RaporBtn1->Click();
    TRaporForm& other = *form_->ActiveRaporForm();
    ObjectOf<TForm>(closed)->Close();
    EXPECT_FALSE(ObjectOf<TForm>(closed)->Visible()) << "without waiting for its query";
    // One permit lets the first thread past one row only. Had closing not stopped it, it would
    // wait again at the next row and AwaitReports would not end.
    goOn.release();
    AwaitReports();
    EXPECT_EQ(ObjectOf(closed), nullptr);
    EXPECT_EQ(RowsOf(other).size(), 6);
    EXPECT_TRUE(QDir(folder_.path()).isEmpty());
}

// This test is also for the thread sanitizer, so nothing in it makes the reports' threads wait for the window thread.
TEST_F(Report, RunningReportKeepsItsProgramAndRights) {
    TRightsTree rights;
    for (const int program : {140, 24}) {
        rights.FindRecord(MakeRightKey(301, program));
        // Only program 24 gets 'E' for editing, so the answer of CheckUserRight tells which
        // program a thread believes it is in.
        rights.AddRecord(MakeRightKey(301, program), {.view = u'E', .edit = program == 24 ? u'E' : u'H'});
        company_->PrgParam()->AddPrgItem(u"DENEME"_s, QString::number(program), QString::number(program));
    }
    company_->SetAdminMi(false);
    AttachHostSession(*MakeDataGlobal(&*company_, &rights, 0, nullptr));
    // True only if program number, edit right and parameter all belong to the same program, so a
    // mixture of old and new state counts as wrong. The mask and the title must merely be readable
    // while the window thread changes the title.
    const auto isIn = [](int program) {
        return Session().Zelvar_Program() == program &&
               CheckUserRight(-1, -1, EditOperation, 0, false, false, {}) == (program == 24) &&
               ReadPrgParamText(u"DENEME"_s, QString::number(program)) == QString::number(program) &&
               GetNumberFormatMask(zdstTutar) == u"#,##0.00" && !Session().Zelvar_Menu_Baslik().isEmpty();
    };
    constexpr int turns = 500;
    std::atomic<int> wrong = 0, started = 0;
    std::atomic<bool> hasLeft = false;
    afterRow_ = [&](TRaporThread&) {
        ++started;
        while (!hasLeft) std::this_thread::yield();
        for (int i = 0; i < turns; ++i)
            if (!isIn(140)) ++wrong;
    };
    for (int i = 0; i < 2; ++i) form_->RaporBtn1->Click();
    // Exactly 2 is reached and kept: each report counts its first row and then spins there until
    // hasLeft is set.
    WaitUntil([&] { return started == 2; });
    for (int i = 0; i < turns; ++i) {
        company_->SetZelvar_Program(24);
        company_->SetZelvar_Menu_Baslik(u"Puantaj "_s + QString::number(i));
        // Set only after the program has become 24, so that each comparison in the workers is made
        // after the window thread has moved on.
        if (i == 0) hasLeft = true;
        if (!isIn(24)) ++wrong;
    }
    AwaitReports();
    EXPECT_EQ(wrong, 0);
    // The session was given the address of the local rights tree, so the module has to go before
    // the tree does.
    module_.reset();
}

TEST_F(Report, ClosingModuleStopsRunningReport) {
    // The thread keeps asking for the window thread until it is terminated. Closing the module
    // must therefore go on serving such calls while it waits, or both threads would wait for each
    // other.
    afterRow_ = [](TRaporThread& thread) {
        while (!thread.Terminated()) thread.Synchronize([] {});
    };
    form_->RaporBtn1->Click();
    module_.reset();
    EXPECT_EQ(RunningRaporThreads(), 0);
}

TEST_F(Report, PrintedReportClosesAndFailedPrintKeepsItOpen) {
    company_->PrgParam()->AddPrgItem(u"RAPOR"_s, u"YAZICIAYARLARISORULMASIN"_s, {});
    form_->EkranYazici->SetItemIndex(yiYaz);
    form_->Kopya->SetText(u"2"_s);
    Change(u"UPDATE TBLLOGPARAM SET BASIMLOG = 'E'"_s);
    RunAndWait();
    // Two copies give two print jobs, and each is logged on its own with its one page.
    EXPECT_THAT(company_.Database.Rows(u"SELECT YAZICIADI, SAYFA_SAYISI FROM DZNBASIMLOG"_s),
                ElementsAre(u"Lazer|1"_s, u"Lazer|1"_s));
    EXPECT_EQ(paper_.Jobs.size(), 2u);
    EXPECT_EQ(form_->ActiveRaporForm(), nullptr);

    // A printer that refuses each job. Nothing hands it to the form, so creating it must be enough
    // to put it in the place of paper_.
    struct Jammed : SpooledJobs {
        void Submit(const PrintJob&) override { throw EOSError(u"Kağıt yok"_s); }
    } jammed;
    user_.Box(mrOk);
    // The form stays open, so the user still has the report after the message.
    EXPECT_EQ(RunReport(*form_).WindowState(), TForm::wsNormal);
    EXPECT_THAT(user_.Shown, ElementsAre(u"Rapor yazdırılamadı!\r\nKağıt yok"_s));
}

TEST_F(Report, PrintingEmptyReportShowsMessage) {
    TRaporForm& report = form_->NewRaporForm();
    report.RapFormat();
    // Three messages are expected but only one form, because only printing goes through the
    // printer dialog before it finds nothing to print. That is also why its message alone has a
    // second line.
    user_.Box(mrOk).Box(mrOk).Box(mrOk).Form([](TForm& form) { ClickOn(*dynamic_cast<TPrinterForm&>(form).PrintIt); });
    for (TMenuItem* item : {report.mnYaz, report.mnOnIzle, report.mnSayfaDuzeni}) item->Click();
    const QString nothing = u"Yazdırılacak bilgi yok!"_s;
    EXPECT_THAT(user_.Shown, ElementsAre(nothing + u"\r\nNothing to print"_s, nothing, nothing));
}

TEST_F(Report, WebDesktopOpensReportInBrowserInsteadOfPrinting) {
    const TemporaryHome home;
    const QScopedValueRollback choice(ThreadUsesClassicBook);
    company_->PrgParam()->AddPrgItem(u"INTERNAL_DESKTOP"_s, u"DESKTOP_WEB_STYLE"_s, {});
    QStringList handedOver;
    company_->OnWebAction = [&](const TWebActionData& action) {
        handedOver.append(u"%1 %2 %3"_s.arg(QString::number(action.WebActionType),
                                            QFileInfo(NativePath(action.LocalFileName)).fileName(),
                                            QString::fromLatin1(ReadWholeFile(action.LocalFileName).left(2))));
    };
    // The form is created anew after the parameter has been added, because its choice of visible
    // controls is under test. The fixture's click handler belonged to the old form, hence the new
    // one.
    form_ = TOnSorguForm::FormOlustur<TPeopleForm>({.module = 301, .program = 140});
    form_->RaporBtn1->OnClick = [this](TObject*) { form_->RunReport<TPeopleThread>(); };
    Settle();
    form_->OnSorguPCont->SetActivePage(form_->PrintTabSheet);
    KeepPicture(*form_, "pre_query_web");
    for (TControl* control : std::initializer_list<TControl*>{form_->EkranYazici->Button(yiSayfaGoster), form_->Kopya,
                                                              form_->YaziciAyar, form_->LandScape, form_->PdfDosya})
        EXPECT_FALSE(control->Widget()->isVisible()) << control->Name().toStdString();

    // The title becomes the file name, so its slash must be replaced: "../Liste" is saved as
    // ".._Liste" and cannot lead out of the folder.
    form_->Baslik->SetText(u"../Liste"_s);
    for (const TYaziciIslemi output : {yiYaz, yiDownload}) {
        form_->EkranYazici->SetItemIndex(output);
        RunAndWait();
        EXPECT_EQ(form_->ActiveRaporForm(), nullptr);
    }
    // The first two bytes show the real format: a PDF starts with "%P" and an xlsx file, being a
    // zip archive, with "PK".
    EXPECT_THAT(handedOver, ElementsAre(u"2 .._Liste.pdf %P"_s, u"0 .._Liste.xlsx PK"_s));
    EXPECT_TRUE(paper_.Jobs.empty());

    form_->EkranYazici->SetItemIndex(yiYazMa);
    TRaporForm& report = RunReport(*form_);
    KeepPicture(report, "report_web");
    report.RaporBook->SetActiveCell(2, 1);
    Press("Del");
    EXPECT_EQ(report.RaporBook->GetTextRC(2, 1), u"") << "the clerk may edit it as on any desktop";
}

TEST_F(Report, RightToLeftReportHasFirstColumnAtTheRight) {
    company_->SetRightToLeft(true);
    SortBy(*form_, {{Name}});
    TRaporForm& report = RunReport(*form_);
    EXPECT_TRUE(report.IsRightToLeft());
    // The columns themselves are written in reverse order, so the control must not be mirrored as
    // well: that would turn them back.
    EXPECT_FALSE(report.RaporBook->Control()->IsRightToLeft());
    const QStringList rows = RowsOf(report);
    EXPECT_EQ(rows.value(0), u"Ücret|Adı");
    EXPECT_EQ(rows.value(1), u"100,00|Ali");
    EXPECT_EQ(rows.last(), u"350,50|TOPLAM");
}

TEST_F(Report, DraftRepeatsHeaderOnEachPage) {
    form_->EkranYazici->SetItemIndex(yiYaz);
    form_->TaslakCB->SetChecked(true);
    form_->Perfore->SetText(u"9"_s);
    form_->SayfaNo->SetChecked(true);
    form_->Baslik->SetText(u"Mesâi"_s);
    SortBy(*form_, {{u"Sicil"_s}});
    RunAndWait();
    ASSERT_EQ(paper_.Jobs.size(), 1u);
    const QByteArray bytes = paper_.Jobs[0].content;
    // The job opens by setting the page length in lines, and octal 011 is the 9 from Perfore. It
    // ends with a form feed and sets the length to 'B', which is 66.
    EXPECT_TRUE(bytes.startsWith("\033C\011") && bytes.endsWith("\f\033CB"));
    // Removes the three bytes of each page length command; the last form feed stays and yields an
    // empty part that the split skips. The codes removed next only change the style of the print.
    QString text = Decode(bytes.sliced(3).chopped(3), CodePage::Dos857);
    for (const QString& code : {u"\033G"_s, u"\033H"_s, u"\022"_s}) text.remove(code);
    QStringList pages = text.split(u'\f', Qt::SkipEmptyParts);
    // Collapses the padding between columns and lines, so the comparison covers order and content
    // but not positions.
    for (QString& page : pages) page = page.simplified();
    EXPECT_THAT(pages, ElementsAre(u"Mesâi Adı Ücret Ali 100,00 O'Neil 200,50 SANDAL 50,00 1"_s,
                                   u"Mesâi Adı Ücret Işık 0,00 TOPLAM 350,50 2"_s));

    // The last page has no room for its page number, but the printer must eject it all the same.
    form_->Perfore->SetText(u"11"_s);
    RunAndWait();
    EXPECT_TRUE(paper_.Jobs.back().content.endsWith("\f\033CB"));

    form_->Perfore->SetText(u"66"_s);
    maxRow_ = 3;
    RunAndWait();
    // Three rows per sheet spread four people and the total over three sheets. The byte 8D is the
    // dotless i of code page 857, so this counts the heading "Adı" in the raw job.
    EXPECT_EQ(paper_.Jobs.back().content.count("Ad\x8d"), 3) << "each sheet has its headings";
    maxRow_ = 0;
    paper_.Jobs.clear();

    form_->Perfore->SetText(u"9"_s);
    // This choice only reports the number of pages: the same nine lines per page give 2 again, and
    // nothing goes to the printer.
    form_->EkranYazici->SetItemIndex(yiSayfaGoster);
    user_.Box(mrOk);
    RunAndWait();
    EXPECT_THAT(user_.Shown, ElementsAre(u"Toplam sayfa sayısı: 2"_s));
    EXPECT_TRUE(paper_.Jobs.empty());
}

TEST_F(Report, OnlyCommandsOfInstalledReportLibraryAreShown) {
    form_->TaslakCB->SetChecked(true);
    EXPECT_FALSE(form_->cbSakTas->Visible());
    EXPECT_FALSE(RunReport(*form_).mnOzelSakla->Visible());

    OfferedLibrary library(ReportLibraryName);
    QStringList called;
    for (const char* name : {"RaporSakla", "RaporOku", "TaslakGoster", "PrintDraftReport"})
        library.Export<ReportCommandExport>(name, [&called, name](DataGlobal, TBasisRaporForm* report) {
            called.append(QString::fromLatin1(name) + u' ' + report->ReportUnqId);
        });
    TRaporForm& report = RunReport(*form_);
    // An item that stayed hidden is not clicked and so shows up as a gap in the list of calls.
    for (TMenuItem* item : {report.mnOzelSakla, report.mnOzelOku, report.mnTaslakAyar})
        if (item->Visible()) item->Click();
    // The box was ticked before the library existed; turning it off and on gives it a fresh change
    // now that the commands can be found.
    for (const bool isDraft : {false, true}) form_->TaslakCB->SetChecked(isDraft);
    form_->cbSakTas->SetChecked(true);
    form_->EkranYazici->SetItemIndex(yiYaz);
    RunAndWait();
    EXPECT_THAT(called, ElementsAre(u"RaporSakla A7F8"_s, u"RaporOku A7F8"_s, u"TaslakGoster A7F8"_s,
                                    u"PrintDraftReport A7F8"_s));
    EXPECT_TRUE(paper_.Jobs.empty());

    // Once the library exports a page count, its answer replaces the one the report works out
    // itself.
    library.Export<NumberOfPageExport>("NumberOfPage", [](TBasisRaporForm*) { return 7; });
    form_->EkranYazici->SetItemIndex(yiSayfaGoster);
    user_.Box(mrOk);
    RunAndWait();
    EXPECT_THAT(user_.Shown, ElementsAre(u"Toplam sayfa sayısı: 7"_s));
}

TEST_F(Report, OtherFilesAreWrittenAndSignedWhenOneFails) {
    const TemporaryHome home;
    // Runs in the test's folder, so file names can be relative. Arguments are split at spaces, so
    // none may contain one.
    const auto openssl = [&](const QString& arguments) {
        QProcess process;
        process.setWorkingDirectory(folder_.path());
        process.start(u"openssl"_s, arguments.split(u' '));
        return process.waitForFinished() && process.exitCode() == 0;
    };
    // Makes a self-signed certificate with an unencrypted key, which the next call packs into the
    // single password-protected file that the settings refer to.
    ASSERT_TRUE(
        openssl(u"req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -subj /CN=a -keyout k -out c"_s));
    ASSERT_TRUE(openssl(u"pkcs12 -export -inkey k -in c -passout pass:gizli -out imza"_s));
    RegistryKey settings = RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString());
    settings.WriteText(u"ImzaDosyasi"_s, folder_.filePath(u"imza"_s));
    settings.WriteText(u"ImzaSifresi"_s, ScrambleTextDir(u"gizli"_s, true));
    form_->cbSignFiles->SetChecked(true);
    // The folder in this path does not exist, so the spreadsheet fails first; the PDF is refused
    // with its own message. The HTML file between them must still be written and signed.
    form_->ExcelDosya->SetText(folder_.filePath(u"yok/liste"_s));
    form_->HTMLDosya->SetText(folder_.filePath(u"liste"_s));
    form_->PdfDosya->SetText(folder_.filePath(u"liste"_s));
    user_.Box(mrOk).Box(mrOk);
    RunReport(*form_);
    ASSERT_EQ(user_.Shown.size(), 2);
    EXPECT_TRUE(user_.Shown[0].startsWith(u"Dosya kaydedilemedi"_s));
    EXPECT_TRUE(user_.Shown[1].startsWith(u"Bu rapor doğrudan PDF dosyasına yazılamaz."_s));
    // Verifies the detached signature against the file as it is on disk, with the test's own
    // certificate as the root.
    EXPECT_TRUE(openssl(u"cms -verify -binary -inform DER -in liste.HTM.p7s -content liste.HTM -CAfile c"_s));
}

TEST_F(Report, ReportIsMailedAsSpreadsheet) {
    const LocalSmtpServer server;
    company_->SetEPosta_Uygulamasi(u'E');
    company_->SetSMTPServerName(server.Host());
    Change(u"DELETE FROM TBLKULLANP"_s);
    Change(u"INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO, EMAIL) VALUES ('01', 1, 'ben@x')"_s);
    // The first attempt fails on the second address field and must leave the form open with the
    // typed recipient, because the second attempt only clears that field and sends again.
    user_.Form([](TForm& form) {
        KeepPicture(form, "report_mail");
        auto& mail = dynamic_cast<TRaporPostaForm&>(form);
        Type(u"ayse@x"_s);
        mail.Bilgi->SetText(u"adres değil"_s);
        ClickOn(*mail.Gonder);
        mail.Bilgi->SetText({});
        ClickOn(*mail.Gonder);
    });
    QStringList results;
    // One results window is expected for each attempt, the failed one first.
    for (int i = 0; i < 2; ++i) {
        user_.Form([&](TForm& form) {
            results.append(dynamic_cast<TMailResultsWindow&>(form).Ayrinti->Text());
            form.Close();
        });
    }
    RunReport(*form_).mnEPosta->Click();
    ASSERT_EQ(results.size(), 2);
    EXPECT_TRUE(results[0].startsWith(u"Hata: "_s)) << "the clerk is told why, and keeps what he typed";
    EXPECT_TRUE(results[1].startsWith(u"Kime: "_s));
    // A single mail on the server shows that the failed attempt did not reach the valid recipient
    // either.
    ASSERT_EQ(server.Mails().size(), 1u);
    EXPECT_THAT(server.Mails()[0].Recipients, ElementsAre(u"ayse@x"_s));
    EXPECT_TRUE(server.Mails()[0].Attachments.at(u"Personel.xlsx"_s).startsWith("PK"));
}

TEST_F(Report, UserWithoutEditRightCannotChangeOrCopyReport) {
    TRightsTree rights;
    rights.FindRecord(MakeRightKey(301, 140));
    rights.AddRecord(MakeRightKey(301, 140), {.view = u'E'});
    company_->SetAdminMi(false);
    AttachHostSession(*MakeDataGlobal(&*company_, &rights, 0, nullptr));
    TRaporForm& report = RunReport(*form_);
    const QStringList before = RowsOf(report);
    // A known text on the clipboard reveals any copy or cut, while pasting it would change the
    // rows.
    Clipboard().SetAsText(u"pano"_s);
    for (const char* keys : {"Ctrl+C", "Ctrl+X", "Ctrl+V", "Ctrl+P", "Del", "5", "Return"}) Press(keys);
    EXPECT_EQ(RowsOf(report), before);
    EXPECT_EQ(Clipboard().AsText(), u"pano"_s);
    EXPECT_FALSE(report.mnHucreBic->Visible());
    module_.reset();
}

TEST_F(Report, CtrlSpaceFollowsLinkOfCell) {
    TRaporForm& report = RunReport(*form_);
    auto link = std::make_unique<TZelFormLink>();
    link->ModulNo = 301;
    link->ProgramNo = 21;
    link->AddControl(u"SicNo"_s, u"1001"_s);
    int followed = 0;
    link->SelfExecute = [&](TZelFormLink*) { ++followed; };
    report.AddLink(2, 1, std::move(link));
    // The cursor starts on the header, which has no link, so the first Ctrl+Space does nothing.
    // Down reaches row 2, where the link is, and the second one follows it.
    for (const char* keys : {"Ctrl+Space", "Down", "Ctrl+Space"}) Press(keys);
    EXPECT_EQ(followed, 1);
    // Back on the header, copying must give its text: following a link has not moved the cursor
    // elsewhere.
    Press("Up"), Press("Ctrl+C");
    EXPECT_EQ(Clipboard().AsText().trimmed(), u"Adı"_s);

    user_.Form([](TForm& form) {
        KeepPicture(form, "report_width");
        dynamic_cast<THWDlg&>(form).SayiEdit->SetText(u"5000"_s);
        Press("Return");
    });
    report.mnGenislik->Click();
    EXPECT_EQ(report.RaporBook->GetColWidth(1), 5000);
}

TEST_F(Report, ColumnIsFittedToUsualTextOrWithoutLongHeading) {
    TRaporForm& report = RunReport(*form_);
    IRaporBook& book = *report.RaporBook;
    for (const int row : {1, 2}) book.SetTextRC(row, 3, u"abcd"_s);
    // Measures rows 1 and 2 only, which gives the width that fits "abcd" for comparison below.
    book.SetColWidthAuto(1, 3, 2, 3, false);
    const int fitted = book.GetColWidth(3);
    book.SetTextRC(3, 3, QString(200, u'W'));
    report.GenislikAyari(3, false);
    // Two of the three filled cells hold four characters and one holds 200. The expected 5 * 292 =
    // 1460 follows the usual length, so the long text does not widen the column.
    EXPECT_EQ(book.GetColWidth(3), 5 * 292) << "the empty cells are the most, and do not count";
    // Row 3 is named as one to leave out, so the column is fitted to "abcd" alone.
    report.GenislikAyari(3, std::vector{3});
    EXPECT_EQ(book.GetColWidth(3), fitted);
    report.ZelSetColWidth(0, 3, 0, 3);
    EXPECT_EQ(book.GetColWidth(3), 17500);
}

TEST_F(Report, ColumnFittedForNextCompanyStaysWideEnoughForFirst) {
    TRaporForm& report = RunReport(*form_);
    IRaporBook& book = *report.RaporBook;
    book.SetTextRC(10, 3, QString(50, u'W'));
    book.SetNumberRC(11, 3, 123'456'789);
    book.SetNumberRC(12, 3, 1);
    std::vector<int> widths;
    // Each row is formatted on its own, as if it were the part of the next company. The long title
    // may be cut back to the width of the large number, but the 1 in row 12 must not narrow the
    // column again, since a number cannot run over into its neighbour.
    for (const int row : {10, 11, 12}) {
        report.RapFormat_Kisitli(3, row, 3, row);
        widths.push_back(book.GetColWidth(3));
    }
    EXPECT_LT(widths[1], widths[0]) << "a title may run into the next column";
    EXPECT_EQ(widths[2], widths[1]);
}

TEST_F(Report, TooManyPageBreaksForXlsxAreReportedToUser) {
    IRaporBook& book = *RunReport(*form_).RaporBook;
    const QString header = u"&C"_s + QString(300, u'Ş');
    book.SetPrintHeader(header);
    // Breaks lie at rows 10, 20 and so on up to 15,000, more than the 1023 that the message says
    // are kept.
    for (int page = 1; page <= 1500; ++page) book.AddRowPageBreak(page * 10);
    user_.Box(mrOk);
    book.Write(folder_.filePath(u"pusula.xlsx"_s), IRaporBook::SpreadsheetFile);
    ASSERT_EQ(user_.Shown.size(), 1);
    // One message covers both losses, the dropped breaks and the shortened header.
    EXPECT_TRUE(user_.Shown[0].contains(u"1500 sayfa sonunun yalnızca ilk 1023") &&
                user_.Shown[0].contains(u"kısaltıldı"));

    book.SaveToFile(folder_.filePath(u"pusula"_s));
    IRaporBook& kept = *RunReport(*form_).RaporBook;
    kept.LoadFromFile(folder_.filePath(u"pusula"_s));
    // 14,991 lies just after the break at 14,990, so the next is the last of the 1500. The book's
    // own format thus keeps all the breaks and the full header, and gives no further message.
    EXPECT_EQ(kept.NextRowPageBreak(14'991), 15'000);
    EXPECT_EQ(kept.PrintHeader(), header);
    EXPECT_EQ(user_.Shown.size(), 1);
}

TEST_F(Report, FilesAreSavedInUsersReportFolder) {
    Change(u"DELETE FROM TBLKULLANP"_s);
    Change(u"INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO) VALUES ('01', 1)"_s);
    RunReport(*form_).mnDizinler->Click();
    Settle();
    // This form does not block the click that opens it, so it is fetched as the active form once
    // events have settled.
    auto& folders = dynamic_cast<TRapSaveForm&>(*Screen().ActiveForm());
    ClickOn(*folders.EkleBtn);
    folders.Dizin->SetFocus();
    Type(folder_.filePath(u"yok"_s));
    user_.Box(mrOk);
    ClickOn(*folders.OkBtn);
    EXPECT_TRUE(user_.Shown.value(0).startsWith(u"Böyle bir klasör yok."_s));
    // Four characters, "/yok", are removed, which leaves the existing folder. The form must have
    // stayed open after the message for this to work.
    for (int i = 0; i < 4; ++i) Press("End"), Press("Backspace");
    ClickOn(*folders.OkBtn);
    KeepPicture(folders, "report_folders");

    // A new form is needed to take up the folder that has just been saved.
    form_ = TOnSorguForm::FormOlustur<TPeopleForm>({.module = 301, .program = 140});
    form_->RaporBtn1->OnClick = [this](TObject*) { form_->RunReport<TPeopleThread>(); };
    Settle();
    form_->HTMLDosya->SetText(u"liste.htm"_s);
    // The field already holds the folder, so only the name is appended, while the HTML field gets
    // a bare name. Both files must end up in the same folder.
    form_->TextDosya->SetText(form_->TextDosya->Text() + u"liste.txt"_s);
    RunReport(*form_);
    EXPECT_THAT(QDir(folder_.path()).entryList(QDir::Files), ElementsAre(u"liste.htm"_s, u"liste.txt"_s));
}

}  // namespace
