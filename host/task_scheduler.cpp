#include "host/task_scheduler.h"

#include <QDir>
#include <QGuiApplication>
#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/data/xquery.h"
#include "framework/foundation/error_text.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/reports/rapor_thread.h"
#include "framework/reports/templates/template_run.h"
#include "host/task_form.h"
#include "host/task_list.h"
#include "module/common/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/dialog_answers.h"
#include "platform/controls/standard.h"
#include "platform/data/ado.h"
#include "platform/runtime/handles.h"

namespace {

constexpr int CheckIntervalMs = 15'000;

// Answers dialogs while a task runs, because nobody is there to do it. Questions are declined, and the messages are
// kept for the task's owner.
class UnattendedAnswers : public DialogAnswers {
public:
    QStringList ShownMessages;

private:
    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) override {
        ShownMessages += text;
        return buttons == TApplication::YesNo ? mrNo : mrCancel;
    }
    bool Execute(TCommonDialog&) override { return false; }
    void ShowModal(TForm& form) override { form.ModalResult = mrCancel; }
    void Note(const QString& text) override { ShownMessages += text; }
};

// Long operations let timers run between their steps, so a task could otherwise begin in the middle of one.
bool IsUserBusy() {
    if (RunningRaporThreads() > 0 || QGuiApplication::overrideCursor()) return true;
    if (std::ranges::any_of(Screen().Forms(), &TForm::IsModal)) return true;
    TXQuery login(nullptr);
    return login.OpenForTestConnection() && login.DataBase()->InTransaction();
}

QString NewFileNameFor(const TSchedulerTask& task, TRaporTaslakSonucuCiktiTipi output) {
    const QString ending = output == SpreadsheetOutput ? u".xlsx"_s : output == PdfOutput ? u".pdf"_s : u".json"_s;
    const QString name =
        QDir(task.FSETTINGS.FFILENAME)
            .filePath(MakeValidFileName(task.FTITLE, u"_"_s) + FormatDateTime(u" yyyy-mm-dd hhnn"_s, Now()));
    QString file = name + ending;
    for (int copy = 2; QFile::exists(file); ++copy) file = u"%1 (%2)%3"_s.arg(name, QString::number(copy), ending);
    return file;
}

}  // namespace

TaskScheduler::TaskScheduler(int module, std::function<bool(int)> isUsersReport, std::function<void(int)> open)
    : IsReportInUsersMenu(std::move(isUsersReport)), module_(module), open_(std::move(open)) {
    timer_.SetInterval(CheckIntervalMs);
    timer_.OnTimer = [this](TObject*) {
        try {
            RunDueTasks();
        } catch (const Exception&) {  // no message box every 15 seconds while the database is unavailable
            OnOutcome(u"Zamanlanmış görevler okunamadı; program yeniden deneyecek."_s);
        }
    };
}

bool TaskScheduler::Plan(std::shared_ptr<TSchedulerTask> task) {
    if (task->FTASKTYPE != sttRunReport || TaskParameter(*task, u"ModulNo") != module_ ||
        !IsReportInUsersMenu(TaskParameter(*task, u"ProgramNo")))
        RaiseWarning(u"Yalnız Raporlar menünüzdeki programlar için görev girilebilir."_s);
    if (!TTaskForm::Edit(*task)) return false;
    task->FCOMPANYNAME = PayrollSession().IsYeri();
    task->FSETTINGS.FZELVARSESSION = {};
    TaskList list;
    list.Put(std::move(task));
    list.Save();
    nextDue_ = 0;
    return true;
}

void TaskScheduler::RunDueTasks() {
    if (isRunning_ || Now() < nextDue_ || IsUserBusy()) return;
    const QScopedValueRollback running(isRunning_, true);
    const auto store = [](const std::shared_ptr<TSchedulerTask>& task) {
        TaskList list;
        list.Put(task);
        list.Save();
    };
    TDateTime nextDue = Now() + EncodeTime(1, 0, 0);  // by then the user may have added one on another computer
    for (const auto& task : TaskList().Tasks) {
        if (!IsDue(*task)) {
            if (task->FACTIVE && !task->FCOMPLETED) nextDue = std::min(nextDue, task->FNEXTTIME);
            continue;
        }
        // The next time is stored before the task runs. Otherwise a task that crashes the program would do so again at
        // each start.
        const auto next = NextTimeOf(*task, Now());
        task->FNEXTTIME = next.value_or(NoTaskDate);
        task->FCOMPLETED = !next;
        task->FLASTEXECUTIONDATE = Now();
        task->FSTATUS = TaskRuns;
        store(task);
        Run(*task);
        store(task);
        OnOutcome(task->FTITLE + u": "_s + task->STATUSDESC());
        nextDue = 0;  // the list may have changed meanwhile
    }
    nextDue_ = nextDue;
}

void TaskScheduler::Run(TSchedulerTask& task) {
    UnattendedAnswers answers;
    task.FMESSAGE.clear();
    try {
        task.FMESSAGE = RunTemplate(task);
        if (task.FMESSAGE.isEmpty())
            answers.ShownMessages += u"Rapor, rapor sunucusuna gönderilemedi. Sistem yöneticinize başvurunuz."_s;
    } catch (const EAbort&) {  // the window has shown the reason
    } catch (const Exception& error) {
        answers.ShownMessages += SplitErrorText(error.Message()).plain;
    }
    task.FSTATUS = task.FMESSAGE.isEmpty() ? TaskFailed : TaskDone;
    task.FLASTERROR = answers.ShownMessages.join(u"\r\n"_s);
}

QString TaskScheduler::RunTemplate(const TSchedulerTask& task) {
    const int program = TaskParameter(task, u"ProgramNo");
    if (!IsReportInUsersMenu(program)) RaiseWarning(u"%1 numaralı programı çalıştırma yetkiniz yok."_s.arg(program));

    const std::vector<TForm*> open = Screen().Forms();
    const auto leaveAllAsItWas =
        qScopeGuard([&open, active = HandleOf(Screen().ActiveForm()), current = Session().Zelvar_Program()] {
            std::vector<qint32> opened;
            for (TForm* form : Screen().Forms())
                if (std::ranges::count(open, form) == 0) opened.push_back(HandleOf(form));
            for (const qint32 form : opened) delete ObjectOf<TForm>(form);
            if (auto* const form = ObjectOf<TForm>(active)) form->BringToFront();
            Session().SetZelvar_Program(current);
        });
    const QScopedValueRollback unseen(MirMainForm->FromRaporCalistir, true);
    const std::vector<TBasisZelForm*> before = MirMainForm->OpenFormList();
    open_(program);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);  // typed keys belong to the user's window
    // Without a new window, the template would be loaded into a window that the user has open.
    if (MirMainForm->OpenFormList() == before) RaiseWarning(u"Rapor bulunamadı"_s);
    const auto output = TRaporTaslakSonucuCiktiTipi(TaskParameter(task, u"CiktiTipi"));
    return RaporTaslagiCalistir(*MirMainForm, TaskParameter(task, u"TaslakNo"), output, NewFileNameFor(task, output));
}
