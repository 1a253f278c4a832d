#pragma once

#include "platform/controls/control.h"

class Exception;

using TExceptionEvent = Event<TObject*, const Exception&>;

// The running program. Application() returns the only object of this class; a QApplication must exist by then.
class TApplication : public TComponent {
    Q_OBJECT

public:
    enum TMessageKind { Information, Warning, Error, Question };
    enum TMessageButtons { Ok, OkCancel, YesNo, YesNoCancel };

    QString Title() const;
    void SetTitle(const QString& title);
    QString HelpFile;

    // Closing this form ends the program. Null unless SetMainForm was called.
    TForm* MainForm() const { return mainForm_; }
    void SetMainForm(TForm* form);
    bool ShowMainForm = true;

    void Run();
    void Terminate();
    // Handles the events that are waiting. For long work in the window thread.
    void ProcessMessages();

    // Fired for an exception that nobody caught, but not for a silent abort. Without a handler the exception is shown.
    TExceptionEvent OnException;
    void ShowException(const Exception& error);

    // Returns the button that was pressed: mrOk, mrCancel, mrYes or mrNo.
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
