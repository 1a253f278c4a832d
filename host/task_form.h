#pragma once

#include "host/task_form.form.h"
#include "platform/controls/form.h"

class TSchedulerTask;

// Edits when a scheduled report runs, and where its file is saved.
class TTaskForm : public TForm, public TTaskFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;
    static bool Edit(TSchedulerTask& task);  // false when the user cancels

    void KlasorSecClick(TObject* Sender);
    void KaydetClick(TObject* Sender);

private:
    void ShowTask(const TSchedulerTask& task);
    void WriteTask(TSchedulerTask& task) const;
};
