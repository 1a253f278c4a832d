/*
 * Declares the main window, which ties a session to one module library and runs the programs of
 * that module. Start-up shows the window, calls OpenModule, then RunProgram if a program was asked
 * for, and calls CloseModule before the window is destroyed. The scheduler and the notification
 * area start out empty, so their accessors depend on this order.
 */
#pragma once

#include "host/desktop_form.form.h"
#include "host/module_library.h"
#include "host/notification_area.h"
#include "host/notifications_form.h"
#include "host/task_scheduler.h"
#include "platform/controls/form.h"

class HostSession;
class TMenuItem;
struct Account;

// The main window. It lists all programs that the clerk may open, by their menus or by a part of their name.
class TDesktopForm : public TForm, public TDesktopFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    void OpenModule(HostSession& session, const QString& library, int number);
    void CloseModule();
    void RunProgram(int program);
    // Dereferences the pointer without a check, so it may be called only while a scheduler exists.
    // The same holds for Notifications().
    TaskScheduler& Tasks() { return *tasks_; }
    NotificationArea& Notifications() { return *notifications_; }

    void AcClick(TObject* Sender);
    void AraChange(TObject* Sender);
    void AraKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void BildirimlerClick(TObject* Sender);
    void FormCloseQuery(TObject* Sender, bool& CanClose);

    void WndProc(TMessage& message) override;

private:
    struct Program {
        int number;
        QString caption;
        QString menu;
        // A plain pointer: destroying a Program leaves the menu item alone, and the record must
        // not be used for its item once that item is gone.
        TMenuItem* item;
    };
    void StartModule();
    void StartTasks();
    void StartNotifications();
    void EndNotifications();
    void MakeMenu();
    void AddOwnMenus(TMainMenu& menu);
    std::vector<TForm*> ProgramWindows() const;
    void ListWindows();
    void TileWindows(bool sideBySide);
    bool ChangeCompany(const QString& company);
    TForm* OpenProgram(int program);
    void OpenChosenEmployee();
    void UpdateMenuForPeriod();
    void OpenLinkedProgram(int module, int program, const QString& values);
    bool ProgramsMayClose();
    bool KeepUsablePrograms(TMenuItem& parent, const QString& path);
    void ListPrograms(const QString& wanted);
    QString ShowCompany();
    int ReadWindowMeasure(int what) const;

    // Not owned. Start-up creates the session before the window, so it is destroyed after it.
    HostSession* session_ = nullptr;
    // Declared before the scheduler and the notification members. Members are destroyed in reverse
    // order, so those objects go first and the library goes after them.
    std::unique_ptr<ModuleLibrary> module_;
    std::unique_ptr<TaskScheduler> tasks_;
    std::unique_ptr<NotificationArea> notifications_;
    std::unique_ptr<TNotificationsForm> notificationList_;
    OfferedLibrary formBridge_{u"ZelvarFormBridge.dll"_s};
    std::vector<Program> programs_;
    TMenuItem* windows_ = nullptr;
    QString menuPeriod_;  // period for which the menu was made
};
