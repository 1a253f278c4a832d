#pragma once

#include "platform/controls/control.h"

class Exception;

using TExceptionEvent = Event<TObject*, const Exception&>;

// The running program. There is one, Application(), once there is a QApplication.
class TApplication : public TComponent {
    Q_OBJECT

public:
    enum TMessageKind { Information, Warning, Error, Question };
    enum TMessageButtons { Ok, OkCancel, YesNo, YesNoCancel };

    QString Title() const;
    void SetTitle(const QString& title);
    QString HelpFile;

    // Its end is the end of the program. The first form that is shown, unless another one was set.
    TForm* MainForm() const { return mainForm_; }
    void SetMainForm(TForm* form);
    bool ShowMainForm = true;

    void Run();
    void Terminate();
    // Handles what waits in the event queue: for long work in the window thread.
    void ProcessMessages();

    // What a handler raised and nobody caught; a silent abort never comes here. Without a handler it is shown.
    TExceptionEvent OnException;
    void ShowException(const Exception& error);

    // Answers with the button that was pressed: mrOk, mrCancel, mrYes or mrNo.
    TModalResult MessageBox(const QString& text, const QString& caption = {}, TMessageKind kind = Information,
                            TMessageButtons buttons = Ok);
    void Beep();

    TNotifyEvent OnActivate, OnDeactivate;

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    friend TApplication& Application();
    TApplication();

    TForm* mainForm_ = nullptr;
    bool terminated_ = false;
};

TApplication& Application();
