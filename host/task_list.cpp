#include "host/task_list.h"

#include "framework/forms/desktop_settings.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "platform/services/json.h"

namespace {

std::unique_ptr<TDesktopSettingItem> ReadTaskSetting() {
    return TDesktopSettingItem::GetSettingItem(u"ZamanlanmisGorevler_"_s + PayrollSession().IsYeri(), true);
}

}  // namespace

TaskList::TaskList() {
    if (const QString stored = ReadTaskSetting()->RegData; !stored.isEmpty())
        for (const Json& task : ParseJson(stored)) Tasks.push_back(TSchedulerTask::Deserialize(JsonText(task)));
}

void TaskList::Save() const {
    Json all = Json::array();
    for (const auto& task : Tasks) {
        Json& json = all.emplace_back(task->ToJson());
        json["STATUS"] = task->FSTATUS;
        json["LASTERROR"] = task->FLASTERROR;
        WriteTaskDate(json, "NEXTTIME", task->FNEXTTIME);
        WriteTaskDate(json, "LASTEXECUTIONDATE", task->FLASTEXECUTIONDATE);
    }
    const auto setting = ReadTaskSetting();
    setting->RegData = JsonText(all);
    if (!setting->SaveSettingItem())
        RaiseWarning(u"Zamanlanmış görevlerdeki değişiklik saklanamadı. Yeniden deneyiniz."_s);
}

std::shared_ptr<TSchedulerTask> TaskList::Find(int id) const {
    const auto found = std::ranges::find(Tasks, id, &TSchedulerTask::FID);
    return found == Tasks.end() ? nullptr : *found;
}

void TaskList::Put(std::shared_ptr<TSchedulerTask> task) {
    if (task->FID < 1) task->FID = Tasks.empty() ? 1 : Tasks.back()->FID + 1;
    const auto place = std::ranges::find(Tasks, task->FID, &TSchedulerTask::FID);
    (place == Tasks.end() ? Tasks.emplace_back() : *place) = std::move(task);
}

// Always counts from the start time, so a task of the 31st runs on the 31st again after a February.
std::optional<TDateTime> NextTimeOf(const TSchedulerTask& task, TDateTime after) {
    const TDateTime halfSecond = EncodeTime(0, 0, 0, 500);  // times are stored to the second
    const int step = std::max(task.FRECURRENCE, 1);
    TDateTime time = task.FSTARTTIME;
    for (int steps = step; time <= after + halfSecond; steps += step) {
        switch (task.FRECURRENCETYPE) {
            case rtHour: time = task.FSTARTTIME + steps / 24.0; break;
            case rtDay: time = task.FSTARTTIME + steps; break;
            case rtWeek: time = task.FSTARTTIME + steps * 7; break;
            case rtMonth: time = AddMonths(task.FSTARTTIME, steps); break;
            default: return std::nullopt;
        }
    }
    return time;
}

bool IsDue(const TSchedulerTask& task) { return task.FACTIVE && !task.FCOMPLETED && task.FNEXTTIME <= Now(); }

int TaskParameter(const TSchedulerTask& task, QStringView key) {
    for (const auto& parameter : task.FSETTINGS.FPARAMS)
        if (parameter->FKEY == key) return parameter->FVALUE.toInt();
    return 0;
}
