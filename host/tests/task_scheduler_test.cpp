/*
 * Checks when scheduled tasks fall due, for whom they run and what they leave behind. The first
 * test only calculates times. The others work through the real desktop: they log a user in, save a
 * report's settings as a template, schedule it daily from 1 May 2025 08:00 and run due tasks under
 * a frozen clock. Results are read from the files in a temporary folder and from the task list.
 */
#include <gmock/gmock.h>

#include <QDir>
#include <QGuiApplication>
#include <QTemporaryDir>
#include <QWindow>

#include "framework/data/sql.h"
#include "framework/reports/templates/taslak_secim_form.h"
#include "host/desktop_form.h"
#include "host/host_library.h"
#include "host/host_session.h"
#include "host/task_form.h"
#include "host/tasks_form.h"
#include "platform/controls/standard.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/template_user.h"
#include "tests/support/temporary_home.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TDateTime TimeIn2025(int month, int day, int hour) { return EncodeDate(2025, month, day) + EncodeTime(hour, 0, 0); }

// The next time lies strictly after the given one: an hourly task asked at 09:00 answers 10:00,
// and a single task asked at its own start has no next time. Months are counted from the start and
// not from the previous run, so 31 January gives 28 February and then 31 March again.
TEST(TaskTimes, AreCountedFromTheStart) {
    const std::tuple<TNotificationRecurrenceType, TDateTime, std::optional<TDateTime>> cases[] = {
        {rtnone, TimeIn2025(1, 30, 8), TimeIn2025(1, 31, 8)},  {rtnone, TimeIn2025(1, 31, 8), std::nullopt},
        {rtHour, TimeIn2025(1, 31, 9), TimeIn2025(1, 31, 10)}, {rtDay, TimeIn2025(2, 9, 7), TimeIn2025(2, 9, 8)},
        {rtWeek, TimeIn2025(2, 9, 7), TimeIn2025(2, 14, 8)},   {rtMonth, TimeIn2025(2, 1, 0), TimeIn2025(2, 28, 8)},
        {rtMonth, TimeIn2025(2, 28, 8), TimeIn2025(3, 31, 8)}};
    for (TSchedulerTask task; const auto& [repetition, after, next] : cases) {
        task.FSTARTTIME = TimeIn2025(1, 31, 8);
        task.FRECURRENCETYPE = repetition;
        EXPECT_NEAR(NextTimeOf(task, after).value_or(0), next.value_or(0), 1e-6) << repetition;
    }
}

class ScheduledReports : public testing::Test {
protected:
    static constexpr int RegisterProgram = 140;

    ScheduledReports() : desktop_(CreateComponent<TDesktopForm>()) {
        OpenDatabase();
        desktop_->Show();
        LogIn(u"AYŞE"_s);
    }
    ~ScheduledReports() override { desktop_->CloseModule(); }

    void LogIn(const QString& user) {
        desktop_->CloseModule();
        session_.LogIn({ProposeLogin(ReadAccounts(), user)});
        desktop_->OpenModule(session_, u"libmodule.so"_s, 301);
        Settle();
    }
    TOnSorguForm& Open(int program) {
        desktop_->RunProgram(program);
        Settle();
        return dynamic_cast<TOnSorguForm&>(*Screen().ActiveForm());
    }
    // Prepares the answer to the next task form, so it must come before the click that shows the
    // form. The lambda runs after this method has returned, hence the copy of output. By the
    // expected file names, 0 gives an .xlsx and 1 a .pdf.
    void AnswerTaskForm(int output) {
        user_.Form([=, this](TForm& shown) {
            auto& form = dynamic_cast<TTaskForm&>(shown);
            for (TDateTimePicker* picker : {form.Gun, form.Saat}) picker->SetDateTime(TimeIn2025(5, 1, 8));
            form.Tekrar->SetText(u"Her Gün"_s);
            form.Cikti->SetItemIndex(output);
            form.Klasor->SetText(folder_.path());
            KeepPicture(form, "task");
            ClickOn(*form.Kaydet);
        });
    }
    void ScheduleRegister(int output = 0) {
        TOnSorguForm& form = Open(RegisterProgram);
        dynamic_cast<TZelEdit&>(*form.FindComponent(u"sicilno1")).SetText(u"1002"_s);
        form.EkranYazici->SetItemIndex(1);
        SaveTemplate(form, user_, u"Bordro"_s);
        AnswerTaskForm(output);
        form.mniZamanlanmisGorevEkleClick(nullptr);
        Settle();
    }
    // The clock stands still only during this call. The folder isn't emptied between calls, so a
    // size that stays at 1 means that this run wrote no new file.
    QStringList RunTasksAndListFiles(TDateTime now) {
        const FrozenClock clock(now);
        desktop_->Tasks().RunDueTasks();
        Settle();
        return QDir(folder_.path()).entryList(QDir::Files);
    }

    const TemporaryHome home_;
    const QTemporaryDir folder_;
    Answers user_;
    const HostLibrary library_;
    HostSession session_;
    const std::unique_ptr<TDesktopForm> desktop_;
};

TEST_F(ScheduledReports, RunOnceWhenDueAndOnlyForTheirOwner) {
    ScheduleRegister();
    EXPECT_EQ(Screen().FormCount(), 1);
    EXPECT_THAT(RunTasksAndListFiles(TimeIn2025(5, 1, 7)), IsEmpty());
    LogIn(u"YÖNETİCİ"_s);
    EXPECT_THAT(RunTasksAndListFiles(TimeIn2025(5, 3, 9)), IsEmpty());

    LogIn(u"AYŞE"_s);
    TOnSorguForm& hers = Open(RegisterProgram);
    int changesOfFocus = 0;
    // The connection has no receiver whose end would cut it, so it must be disconnected before the
    // captured counter goes out of scope.
    const auto watch =
        QObject::connect(qGuiApp, &QGuiApplication::focusWindowChanged, [&changesOfFocus] { ++changesOfFocus; });
    // The runs of 1, 2 and 3 May were all missed while another user was logged in, yet a single
    // file makes up for them. Its name carries the time of the run, 09:00, and not the 08:00 at
    // which it was due.
    EXPECT_THAT(RunTasksAndListFiles(TimeIn2025(5, 3, 9)), ElementsAre(u"Bordro 2025-05-03 0900.xlsx"_s))
        << TaskList().Tasks.at(0)->FLASTERROR.toStdString();
    QObject::disconnect(watch);
    EXPECT_EQ(changesOfFocus, 0) << "what she types is for her own window";
    EXPECT_EQ(RunTasksAndListFiles(TimeIn2025(5, 3, 10)).size(), 1);
    EXPECT_EQ(Screen().FormCount(), 2);
    EXPECT_EQ(Screen().ActiveForm(), &hers);
    EXPECT_EQ(hers.ReportIncKeyNo, -1);

    Workbook book;
    ReadWorkbook(folder_.filePath(u"Bordro 2025-05-03 0900.xlsx"_s), book);
    QStringList numbers;
    // Searches a block of cells instead of fixed positions. ScheduleRegister saved 1002 in the
    // template, so finding it without 1001 shows that the run applied this filter.
    for (int row = 0; row < 40; ++row)
        for (int column = 0; column < 3; ++column) numbers += book.Sheet(0).Value({row, column}).AsText();
    EXPECT_TRUE(numbers.contains(u"1002") && !numbers.contains(u"1001")) << numbers.join(u'|').toStdString();
}

TEST_F(ScheduledReports, AreReadWhenTheNextIsDueAndEveryHour) {
    ScheduleRegister();
    EXPECT_EQ(RunTasksAndListFiles(TimeIn2025(5, 1, 7) + EncodeTime(0, 30, 0)).size(), 0);
    EXPECT_EQ(RunTasksAndListFiles(TimeIn2025(5, 1, 8)).size(), 1);
    RunTasksAndListFiles(TimeIn2025(5, 1, 9));
    // Makes the stored tasks unreadable, so that the next reading shows itself as an exception. At
    // 09:59 the list read at 09:00 still serves, at 10:00 an hour has passed. The next run is due
    // only on 2 May and can't be the cause.
    ExecuteSql(u"UPDATE ZELVAR..ZELVARREGISTRY SET REGBLOBVAL = 'x' WHERE REGNAME LIKE 'ZAMANLANMISGOREVLER%'"_s);
    EXPECT_NO_THROW(RunTasksAndListFiles(TimeIn2025(5, 1, 9) + EncodeTime(0, 59, 0)));
    EXPECT_THROW(RunTasksAndListFiles(TimeIn2025(5, 1, 10)), EConvertError);
}

TEST_F(ScheduledReports, FailWhenTheOwnerHasLostTheRightOrTheTemplate) {
    ScheduleRegister(1);
    EXPECT_THAT(RunTasksAndListFiles(TimeIn2025(5, 1, 8)), ElementsAre(u"Bordro 2025-05-01 0800.pdf"_s));
    const auto expectFailure = [&](int day, QStringView reason) {
        EXPECT_EQ(RunTasksAndListFiles(TimeIn2025(5, day, 8)).size(), 1);
        const auto task = TaskList().Tasks.at(0);
        EXPECT_EQ(task->FSTATUS, TaskFailed);
        EXPECT_TRUE(task->FLASTERROR.contains(reason)) << task->FLASTERROR.toStdString();
        EXPECT_EQ(Screen().FormCount(), 1);
    };
    ExecuteSql(u"UPDATE TBLRAPORTASLAK SET KULNO = 1"_s);
    expectFailure(2, u"Rapor taslağı");
    // Gives the template back, so that the deleted right is the only reason left for the failure
    // on 3 May.
    ExecuteSql(u"UPDATE TBLRAPORTASLAK SET KULNO = 2"_s);
    ExecuteSql(Sql(u"DELETE FROM TBLKULLANPROGP WHERE PROGRAM_NO = %1", RegisterProgram));
    LogIn(u"AYŞE"_s);
    expectFailure(3, u"yetkiniz yok");
}

TEST_F(ScheduledReports, CannotDeclareOrPrintPayslipsAndStoreTheReason) {
    constexpr int entryDeclarations = 260, visitPapers = 172, payslips = 141;
    for (const int program : {entryDeclarations, visitPapers, payslips}) {
        TOnSorguForm& form = Open(program);
        SaveTemplate(form, user_, QString::number(program));
        EXPECT_TRUE(form.HelpBtn1->Enabled());
        AnswerTaskForm(0);
        form.mniZamanlanmisGorevEkleClick(nullptr);
        Settle();
    }
    // One call runs all three tasks. They are listed in the order of the loop and each keeps its
    // own error, so one refusal doesn't stop the others.
    EXPECT_THAT(RunTasksAndListFiles(TimeIn2025(5, 1, 8)), IsEmpty());
    EXPECT_EQ(TaskList().Tasks.at(0)->FLASTERROR,
              u"SGK bildirgesi zamanlanmış görevle verilemez. Bildirgeyi menüden açıp kendiniz veriniz."_s);
    EXPECT_NE(TaskList().Tasks.at(1)->FLASTERROR, QString());
    EXPECT_EQ(TaskList().Tasks.at(2)->FLASTERROR,
              u"Bordro zarfı ve icmal zarfı zamanlanmış görevle alınamaz. Raporlar menüsünden kendiniz alınız."_s);
}

TEST_F(ScheduledReports, CanOnlyBeScheduledFromTemplatesOfReports) {
    constexpr int companies = 183, bankFile = 79;
    for (const int program : {bankFile, companies}) SaveTemplate(Open(program), user_, QString::number(program));
    // The answers nest: the menu click below opens the tasks form, whose Yeni button asks for a
    // template and then for the task's data. Both inner answers must therefore be prepared before
    // Yeni is clicked.
    user_.Form([&](TForm& shown) {
        auto& tasks = dynamic_cast<TTasksForm&>(shown);
        user_.Form([](TForm& list) {
            auto& templates = dynamic_cast<TTaslakSecimForm&>(list);
            EXPECT_EQ(templates.Taslaklar->Count(), 1);
            ClickOn(*templates.Sec);
        });
        AnswerTaskForm(0);
        ClickOn(*tasks.Yeni);
        KeepPicture(tasks, "tasks");
        EXPECT_THAT(RunTasksAndListFiles(TimeIn2025(5, 1, 8)), IsEmpty());  // no task runs while a dialog is open
    });
    desktop_->Menu()->Items()->Find(u"Görevler")->Item(0)->Click();
    // The same moment as inside the dialog: the run held back there takes place once the dialog is
    // closed.
    EXPECT_THAT(RunTasksAndListFiles(TimeIn2025(5, 1, 8)), ElementsAre(u"183 2025-05-01 0800.xlsx"_s));
}

}  // namespace
