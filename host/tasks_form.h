#pragma once

#include "host/task_list.h"
#include "host/tasks_form.form.h"
#include "platform/controls/form.h"

class TaskScheduler;

// The user's scheduled tasks, and how their last runs ended.
class TTasksForm : public TForm, public TTasksFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;
    static void Run(TaskScheduler& scheduler);

    void ListeChange(TObject* Sender);
    void YeniClick(TObject* Sender);
    void DegistirClick(TObject* Sender);
    void SilClick(TObject* Sender);

private:
    void ShowTasks();
    std::shared_ptr<TSchedulerTask> ChosenTask() const;

    TaskScheduler* scheduler_ = nullptr;
    std::vector<std::shared_ptr<TSchedulerTask>> shown_;
};
