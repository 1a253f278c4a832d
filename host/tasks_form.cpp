#include "host/tasks_form.h"

#include "framework/foundation/messages.h"
#include "framework/reports/templates/report_templates.h"
#include "framework/reports/templates/taslak_secim_form.h"
#include "host/task_scheduler.h"
#include "platform/controls/standard.h"

#include "host/tasks_form.form.inc"

namespace {

QString TimeText(TDateTime time) {
    return time > NoTaskDate ? DateToText(time) + FormatDateTime(u" hh:nn"_s, time) : QString();
}

}  // namespace

void TTasksForm::Run(TaskScheduler& scheduler) {
    const std::unique_ptr<TTasksForm> form(CreateComponent<TTasksForm>());
    form->scheduler_ = &scheduler;
    form->ShowTasks();
    form->ShowModal();
}

void TTasksForm::ShowTasks() {
    Liste->Clear();
    shown_ = TaskList().Tasks;
    for (const auto& task : shown_) {
        const QString next = !task->FACTIVE     ? u"Etkin değil"_s
                             : task->FCOMPLETED ? QString()
                                                : TimeText(task->FNEXTTIME);
        TListItem* const line = Liste->Add(task->FTITLE);
        for (int column = 0; const QString& text : {task->FDESCRIPTION, task->RECURRENCETYPEDESC(), next,
                                                    TimeText(task->FLASTEXECUTIONDATE), task->STATUSDESC()})
            line->SetSubItem(column++, text);
    }
    if (Liste->Count() > 0) Liste->Item(0)->SetSelected(true);
    ListeChange(nullptr);
}

std::shared_ptr<TSchedulerTask> TTasksForm::ChosenTask() const {
    return Liste->Selected() ? shown_.at(size_t(Liste->Selected()->Index())) : nullptr;
}

void TTasksForm::ListeChange(TObject*) {
    const auto task = ChosenTask();
    for (TButton* button : {Degistir, Sil}) button->SetEnabled(task != nullptr);
    QStringList outcome;
    if (task && !task->FMESSAGE.isEmpty()) outcome += u"Yazılan dosya: "_s + task->FMESSAGE;
    if (task && !task->FLASTERROR.isEmpty()) outcome += task->FLASTERROR;
    Sonuc->SetText(outcome.join(u"\r\n"_s));
}

void TTasksForm::YeniClick(TObject*) {
    TRaporTaslakEngine engine;
    engine.FillUserRaporTaslakBilgiListForJustModulNoProgNo(scheduler_->Module(), 0, true);
    std::erase_if(engine.UserRaporTaslakBilgiList,
                  [this](const RaporTaslak& taslak) { return !scheduler_->IsReportInUsersMenu(taslak->ProgramNo); });
    if (engine.UserRaporTaslakBilgiList.empty())
        RaiseWarning(
            u"Zamanlanacak taslak yok. Önce Raporlar menüsündeki bir raporun penceresinde Sakla düğmesiyle bir taslak "
            "saklayınız."_s);
    const RaporTaslak taslak = TTaslakSecimForm::Choose(engine);
    if (!taslak) return;
    scheduler_->Plan(MakeReportTask(taslak->ModulNo, taslak->ProgramNo, taslak->RapForDataSirano, taslak->ProgramAd));
    ShowTasks();
}

void TTasksForm::DegistirClick(TObject*) {
    if (const auto task = ChosenTask(); task && scheduler_->Plan(task)) ShowTasks();
}

void TTasksForm::SilClick(TObject*) {
    const auto task = ChosenTask();
    if (ShowMessageBox(u"\"%1\" görevi silinsin mi?"_s.arg(task->FTITLE), ConfirmationMessage) != mrYes) return;
    TaskList list;
    std::erase(list.Tasks, list.Find(task->FID));
    list.Save();
    ShowTasks();
}

#include "moc_tasks_form.cpp"
