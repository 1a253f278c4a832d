#include "host/desktop_form.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QWidget>

#include "framework/data/sql.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/menu_images.h"
#include "framework/forms/menu_rights.h"
#include "framework/forms/program_menu.h"
#include "framework/foundation/catalogue.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/not_installed.h"
#include "framework/foundation/number_formats.h"
#include "host/host_session.h"
#include "host/login_form.h"
#include "host/tasks_form.h"
#include "module/common/months.h"
#include "module/shell/pchild_form.h"
#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/controls/image_list.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "platform/services/settings_registry.h"

#include "host/desktop_form.form.inc"

namespace {

// Messages that this window posts to itself, for work that must wait until the present menu command or module message
// has ended.
enum : int { PeriodMessage = 4001, WindowsMessage, CompanyMessage };

constexpr int TaskPanel = 3;  // index of the panel in the status bar

TMenuItem* AddItem(TMenuItem& parent, TComponent* owner, QString caption) {
    auto* item = new TMenuItem(owner);
    item->SetCaption(caption.replace(u'&', u"&&"_s));
    parent.Add(item);
    return item;
}

}  // namespace

void TDesktopForm::OpenModule(HostSession& session, const QString& library, int number) {
    session_ = &session;
    session.Session().SetMainFormHandle(HandleOf(this));
    module_ = std::make_unique<ModuleLibrary>(library, number);
    TZelvarMenuImageManager::FillImageList(*Resimler);
    formBridge_.Export<void(DataGlobal, int, int, QString)>(
        "DoExecuteZelvarForm", [this](DataGlobal, int module, int program, QString values) {
            Guarded([&] { OpenLinkedProgram(module, program, values); });
        });
    StartModule();
}

void TDesktopForm::StartModule() {
    MakeMenu();
    module_->Start(session_->Global());
    StartTasks();
    StartNotifications();
}

void TDesktopForm::StartNotifications() {
    notifications_ = std::make_unique<NotificationArea>();
    notifications_->OnCount = [this](int unread) {
        const QString text = unread > 0 ? u"%1 okunmamış bildiriminiz var."_s.arg(unread) : QString();
        if (text == Okunmamis->Caption()) return;
        Okunmamis->SetCaption(text);
        if (notificationList_ && notificationList_->Visible()) notificationList_->List();
    };
    notifications_->Refresh();
}

void TDesktopForm::EndNotifications() {
    notificationList_.reset();
    notifications_.reset();
}

void TDesktopForm::BildirimlerClick(TObject*) {
    notifications_->Refresh();
    if (!notificationList_) notificationList_.reset(CreateComponent<TNotificationsForm>(*notifications_));
    notificationList_->List();
    notificationList_->Show();
    notificationList_->Liste->SetFocus();
}

// Only reports can be scheduled. The programs of other menus change data, which must not happen while nobody is
// watching.
void TDesktopForm::StartTasks() {
    const auto isReport = [this](int number) {
        const auto program = std::ranges::find(programs_, number, &Program::number);
        return program != programs_.end() && program->menu.section(u' ', 0, 0).endsWith(u"Raporlar");
    };
    tasks_ = std::make_unique<TaskScheduler>(module_->Number(), isReport, [this](int number) { RunProgram(number); });
    tasks_->OnOutcome = [this](const QString& text) { Durum->Panels()->Item(TaskPanel)->SetText(text); };
    tasks_->OnOutcome({});
}

// Builds the menu. Its programs and their names depend on the company, its period and the user's rights there.
void TDesktopForm::MakeMenu() {
    menuPeriod_ = ShowCompany();
    TMainMenu* menu = module_->ProgramMenu(session_->Global(), nullptr);
    delete Menu();
    InsertComponent(menu);
    programs_.clear();
    for (TMenuItem* item : menu->Items()->Items()) item->SetVisible(KeepUsablePrograms(*item, {}));
    AddOwnMenus(*menu);
    menu->SetImages(Resimler);
    SetMenu(menu);
    ListPrograms(Ara->Text());
}

void TDesktopForm::AddOwnMenus(TMainMenu& menu) {
    TMenuItem* const companies = AddItem(*menu.Items(), &menu, u"İşyeri"_s);
    for (const Account& account : session_->OwnAccounts()) {
        TMenuItem* const item = AddItem(*companies, &menu, account.company + u"  "_s + account.companyTitle);
        item->RadioItem = true;
        item->SetChecked(account.company == session_->CurrentLogin().account.company);
        item->Hint = account.company;
        item->OnClick = [this, item](TObject*) { Post(CompanyMessage, HandleOf(item)); };
    }
    TMenuItem* const tasks = AddItem(*menu.Items(), &menu, u"Görevler"_s);
    AddItem(*tasks, &menu, u"Zamanlanmış Görevler"_s)->OnClick = [this](TObject*) { TTasksForm::Run(*tasks_); };
    windows_ = AddItem(*menu.Items(), &menu, u"Pencereler"_s);
    ListWindows();
}

// Returns the open program windows, the one in front first.
std::vector<TForm*> TDesktopForm::ProgramWindows() const {
    std::vector<TForm*> windows = Screen().Forms();
    std::erase_if(windows, [this](const TForm* form) { return form == this || !form->Visible() || form->IsModal(); });
    return windows;
}

// Tiles the windows. A window that needs more than its share keeps its minimum size, but stays on the screen.
void TDesktopForm::TileWindows(bool sideBySide) {
    std::vector<TForm*> windows = ProgramWindows();
    std::erase_if(windows, [](const TForm* form) { return form->WindowState() == wsMinimized; });
    if (windows.empty()) return;
    const QRect area = Screen().WorkAreaRect(*windows.front());
    const int count = int(windows.size());
    const QSize share(area.width() / (sideBySide ? count : 1), area.height() / (sideBySide ? 1 : count));
    QPoint corner = area.topLeft();
    for (TForm* form : windows) {
        form->SetWindowState(wsNormal);
        const QSize frame = form->Widget()->frameSize() - form->Widget()->size();  // title bar and borders
        const QSize room = share - frame;
        form->SetBounds(corner.x(), corner.y(), room.width(), room.height());
        const int left = std::min(corner.x(), area.x() + std::max(0, area.width() - frame.width() - form->Width()));
        const int top = std::min(corner.y(), area.y() + std::max(0, area.height() - frame.height() - form->Height()));
        form->SetBounds(left, top, form->Width(), form->Height());
        corner += sideBySide ? QPoint(share.width(), 0) : QPoint(0, share.height());
    }
}

void TDesktopForm::ListWindows() {
    windows_->Clear();
    for (TForm* form : ProgramWindows()) {
        AddItem(*windows_, windows_->Owner(), form->Caption())->OnClick = [handle = HandleOf(form)](TObject*) {
            auto* const window = ObjectOf<TForm>(handle);
            if (!window) return;
            if (window->WindowState() == wsMinimized) window->SetWindowState(wsNormal);
            window->BringToFront();
        };
    }
    if (windows_->Count() == 0) AddItem(*windows_, windows_->Owner(), u"Açık pencere yok"_s)->SetEnabled(false);
}

// Returns false if the user stays in his present company after all.
bool TDesktopForm::ChangeCompany(const QString& company) {
    const std::vector<Account> accounts = session_->OwnAccounts();
    const auto account = std::ranges::find_if(
        accounts, [&](const Account& own) { return UpperTurkish(own.company) == UpperTurkish(company.trimmed()); });
    if (account == accounts.end())
        RaiseWarning(u"%1 işyerinde çalışma yetkiniz yok. Sistem yöneticinize başvurunuz."_s.arg(company));
    std::optional<Login> login = Login{*account, session_->CurrentLogin().password};
    if (!account->Accepts(login->password)) login = TLoginForm::Ask({*account}, *account);
    if (!login || !ProgramsMayClose()) return false;
    module_->Close();
    EndNotifications();
    try {
        session_->LogIn(*login);
    } catch (const Exception&) {
        StartModule();
        throw;
    }
    StartModule();
    return true;
}

void TDesktopForm::UpdateMenuForPeriod() {
    if (ShowCompany() != menuPeriod_) MakeMenu();
}

// Opens a program and returns its new window, or null if there is none. Waits up to three seconds until the window is
// in front, because the window system needs a moment for that.
TForm* TDesktopForm::OpenProgram(int program) {
    const std::vector<TForm*> before = Screen().Forms();
    RunProgram(program);
    const std::vector<TForm*> now = Screen().Forms();
    const auto opened = std::ranges::find_if(
        now, [&](TForm* form) { return form->Visible() && std::ranges::find(before, form) == before.end(); });
    if (opened == now.end()) return nullptr;
    const qint32 window = HandleOf(*opened);
    constexpr int patience = 3000;
    const QDeadlineTimer end(patience);
    while (ObjectOf<TForm>(window) && Screen().ActiveForm() != *opened && !end.hasExpired())
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents, 20);
    Application().ProcessMessages();  // work that the window does once it is shown
    return ObjectOf<TForm>(window);
}

// The clerk has chosen an employee of another company. Changes to that company and opens the same program there, with
// that employee.
void TDesktopForm::OpenChosenEmployee() {
    const auto wish = RegistryKey::Open(RegistryRoot::User, CompanyChangeKey());
    if (!wish || !ChangeCompany(wish->ReadText(u"Sirket"))) return;
    TForm* const form = OpenProgram(wish->ReadInteger(u"ProgramNo"));
    TStringList number;
    number.Add(wish->ReadText(u"PerKod"));
    if (form) form->Perform(EmployeeNumberMessage, HandleOf(&number));
}

// Opens the program that a link names, if it is in the user's own menu.
void TDesktopForm::OpenLinkedProgram(int module, int program, const QString& values) {
    if (!module_ || module != module_->Number()) {
        const QString name = GetProgramCaption(module, program);
        return ShowNotInstalled(name.isEmpty() ? u"Modül %1, program %2"_s.arg(module).arg(program) : name);
    }
    if (std::ranges::find(programs_, program, &Program::number) == programs_.end())
        RaiseWarning(u"%1 numaralı programı çalıştırma yetkiniz yok. Sistem yöneticinize başvurunuz."_s.arg(program));
    if (auto* const form = dynamic_cast<TBasisZelForm*>(OpenProgram(program))) form->FillFromLink(values);
}

void TDesktopForm::CloseModule() {
    tasks_.reset();
    if (module_) module_->Close();
    EndNotifications();
    module_.reset();
}

// Programs that aren't in the menu are refused here, because the module's own message would name a missing menu item.
void TDesktopForm::RunProgram(int program) {
    if (const auto found = std::ranges::find(programs_, program, &Program::number); found != programs_.end())
        return found->item->Click();
    const QString why =
        u"%1 numaralı program menünüzde yok: çalıştırma yetkiniz yok ya da bu işyerinde, bu ay "
        "kullanılmıyor."_s;
    ShowMessageBox(why.arg(program), InformationMessage);
}

// Hides menu items that can't be opened here and collects the programs of the others. Returns false if nothing is left
// in this menu.
bool TDesktopForm::KeepUsablePrograms(TMenuItem& parent, const QString& path) {
    if (!parent.Visible()) return false;
    const QString menu = path.isEmpty() ? parent.Caption() : path + u" › "_s + parent.Caption();
    bool any = false;
    for (TMenuItem* item : parent.Items()) {
        if (item->Count() > 0) {
            item->SetVisible(KeepUsablePrograms(*item, menu));
        } else {
            const bool runs = IsMenuItemUsable(*item) && GetMenuItemKind(item->Name()) == ProgramItem;
            item->SetVisible(runs);
            if (runs) {
                const int number = GetMenuItemProgram(item->Name());
                item->ImageIndex = TZelvarMenuImageManager::GetImageIndex(
                    TZelvarMenuImageManager::GetImageKod(module_->Number(), number, item->Hint, false));
                programs_.push_back({number, item->Caption(), menu, item});
                const bool isCompanysOwn = GetMenuItemModul(item->Name()) != module_->Number();
                item->OnClick = [this, number, isCompanysOwn](TObject*) {
                    module_->Run(session_->Global(), number, isCompanysOwn);
                };
            }
        }
        any = any || item->Visible();
    }
    return any;
}

void TDesktopForm::ListPrograms(const QString& wanted) {
    const QString part = UpperTurkish(wanted.trimmed());
    Programlar->Clear();
    std::vector<Program> ordered = programs_;
    // The difference payroll has programs with the same names, which are seldom wanted, so they come last.
    if (!part.isEmpty())
        std::ranges::stable_partition(ordered,
                                      [](const Program& program) { return !program.menu.endsWith(u"Fark İşlemleri"); });
    std::ranges::stable_partition(ordered,
                                  [&](const Program& program) { return QString::number(program.number) == part; });
    for (const Program& program : ordered) {
        const QString number = QString::number(program.number);
        if (!number.startsWith(part) && !UpperTurkish(program.caption).contains(part)) continue;
        TListItem* line = Programlar->Add(number);
        line->SetImage(program.item->ImageIndex);
        line->Data = program.item;
        line->SetSubItem(0, program.caption);
        line->SetSubItem(1, program.menu);
    }
    if (Programlar->Count() > 0) Programlar->Item(0)->SetSelected(true);
    Ac->SetEnabled(Programlar->Count() > 0);
}

void TDesktopForm::AraChange(TObject*) { ListPrograms(Ara->Text()); }

// The down key moves from the search field to the programs found, and Escape clears the search.
void TDesktopForm::AraKeyDown(TObject*, quint16& Key, TShiftState) {
    if (Key == Key::Down) Programlar->SetFocus();
    if (Key == Key::Escape) Ara->Clear();
}

void TDesktopForm::AcClick(TObject*) {
    Ara->SelectAll();  // so that the next text typed replaces this one
    if (const TListItem* line = Programlar->Selected()) static_cast<TMenuItem*>(line->Data)->Click();
}

// Asks all open windows whether they may close. A window with unsaved input may refuse.
bool TDesktopForm::ProgramsMayClose() {
    return std::ranges::all_of(std::vector(Screen().Forms()),
                               [this](TForm* form) { return form == this || !form->Visible() || form->CloseQuery(); });
}

void TDesktopForm::FormCloseQuery(TObject*, bool& CanClose) { CanClose = ProgramsMayClose(); }

// Shows the company, its period and the user in the status bar. Returns the period.
QString TDesktopForm::ShowCompany() {
    TXQuery company(nullptr);
    const TPG_VClass& session = session_->Session();
    if (!company.RecSQL(
            Sql(u"SELECT UNVAN,SIMDIKIYIL,SIMDIKIAY,KACAYICI FROM TBLSIRKET WHERE ISYERI=%1", session.IsYeri())))
        return {};
    const QString period = CurrentPeriodCaption(company);
    const QStringList shown = {company.FieldByName(u"UNVAN")->AsString(), period,
                               u"Kullanıcı: "_s + session.Zelvar_User_Name()};
    for (int i = 0; i < shown.size(); ++i) Durum->Panels()->Item(i)->SetText(shown[i]);
    return period;
}

int TDesktopForm::ReadWindowMeasure(int what) const {
    switch (what) {
        case HostHeight: return ClientHeight();
        case HostWidth: return ClientWidth();
        case HostWindowState: return WindowState();
        default: return 0;
    }
}

void TDesktopForm::WndProc(TMessage& message) {
    TForm::WndProc(message);
    if (!module_) return;
    switch (message.Msg) {
        case HostMessage::WindowMeasure: message.Result = ReadWindowMeasure(int(message.WParam)); return;
        case HostMessage::PeriodChanged:
            if (message.WParam != 0) menuPeriod_ = {};  // new menu: the company's programs have changed
            return Post(PeriodMessage);
        case PeriodMessage: return UpdateMenuForPeriod();
        case HostMessage::DesktopEvent: return Post(WindowsMessage);
        case WindowsMessage: return ListWindows();
        case CompanyMessage:
            if (const auto* item = ObjectOf<TMenuItem>(qint32(message.WParam)); item && !item->Checked())
                ChangeCompany(QString(item->Hint));
            return;
        case HostMessage::ActiveForm:  // rights and logs use the program of the front window
            return session_->Session().SetZelvar_Program(
                int(SendTo(qint32(message.LParam), NumberFormatMessage, AsksForProgram)));
        case HostMessage::Notification:
            if (auto* notification = ObjectOf<TNotificationMessage>(qint32(message.LParam));
                notification && notifications_)
                notifications_->Accept(*notification);
            return;
        case HostMessage::ScheduledTask:
            if (const auto* task = ObjectOf<TSchedulerTask>(qint32(message.LParam)))
                message.Result = tasks_->Plan(task->Clone());
            return;
        case HostMessage::TileWindows: return TileWindows(message.WParam == 1);
        case HostMessage::ChangeCompany: return OpenChosenEmployee();
        case HostMessage::Search: BringToFront(); return Ara->SetFocus();
        default: return;  // the answer stays 0: no report library, and forms may use the whole screen
    }
}

#include "moc_desktop_form.cpp"
