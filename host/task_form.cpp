#include "host/task_form.h"

#include <QDir>

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/messages.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "host/task_list.h"
#include "platform/controls/standard.h"
#include "platform/services/folders.h"

#include "host/task_form.form.inc"

namespace {

constexpr TNotificationRecurrenceType Repetitions[] = {rtnone, rtHour, rtDay, rtWeek, rtMonth};

}  // namespace

bool TTaskForm::Edit(TSchedulerTask& task) {
    const std::unique_ptr<TTaskForm> form(CreateComponent<TTaskForm>());
    form->ShowTask(task);
    if (form->ShowModal() != mrOk) return false;
    form->WriteTask(task);
    return true;
}

void TTaskForm::ShowTask(const TSchedulerTask& task) {
    const RaporTaslak taslak = TRaporTaslakEngine::FindTemplateForUser(TaskParameter(task, u"TaslakNo"));
    Ad->SetText(task.FTITLE.isEmpty() && taslak ? taslak->RapForDataAciklama : task.FTITLE);
    for (TDateTimePicker* picker : {Gun, Saat}) picker->SetDateTime(task.FSTARTTIME);
    for (TSchedulerTask sample; const auto repetition : Repetitions) {
        sample.FRECURRENCETYPE = repetition;
        Tekrar->Items()->Add(sample.RECURRENCETYPEDESC());
    }
    Tekrar->SetText(task.RECURRENCETYPEDESC());
    if (taslak && taslak->WebNavigatorReport()) Cikti->Items()->Add(u"Rapor Sunucusu"_s);
    Cikti->SetItemIndex(std::min(TaskParameter(task, u"CiktiTipi"), Cikti->Items()->Count() - 1));
    const QString& folder = task.FSETTINGS.FFILENAME;
    Klasor->SetText(folder.isEmpty() ? DocumentsFolder() : folder);
    Etkin->SetChecked(task.FACTIVE);
}

void TTaskForm::WriteTask(TSchedulerTask& task) const {
    const TDateTime start = Gun->Date() + Saat->Time();
    const TNotificationRecurrenceType repetition = Repetitions[std::max(Tekrar->ItemIndex(), 0)];
    const bool keepsItsTimes =
        task.FID > 0 && std::abs(start - task.FSTARTTIME) < EncodeTime(0, 0, 1) && repetition == task.FRECURRENCETYPE;
    task.FTITLE = Ad->Text().trimmed();
    task.FACTIVE = Etkin->Checked();
    task.FSETTINGS.FFILENAME = Klasor->Text().trimmed();
    for (const auto& parameter : task.FSETTINGS.FPARAMS)
        if (parameter->FKEY == u"CiktiTipi") parameter->FVALUE = QString::number(Cikti->ItemIndex());
    if (keepsItsTimes) return;
    task.FSTARTTIME = task.FENDTIME = task.FNEXTTIME = start;
    task.FRECURRENCETYPE = repetition;
    task.FCOMPLETED = false;
    task.FSTATUS = TaskWaits;
}

void TTaskForm::KlasorSecClick(TObject*) {
    TFolderDialog dialog;
    dialog.Title = u"Raporun Yazılacağı Klasör"_s;
    if (dialog.Execute()) Klasor->SetText(dialog.Folder);
}

void TTaskForm::KaydetClick(TObject*) {
    if (Ad->Text().trimmed().isEmpty()) {
        Ad->SetFocus();
        RaiseWarning(u"Görevin adını giriniz."_s);
    }
    if (const QDir folder(Klasor->Text().trimmed()); !folder.isAbsolute() || !folder.exists()) {
        Klasor->SetFocus();
        RaiseWarning(u"Raporun yazılacağı klasör bulunamadı. Başka bir klasör seçiniz."_s);
    }
    ModalResult = mrOk;
}

#include "moc_task_form.cpp"
