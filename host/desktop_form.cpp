#include "host/desktop_form.h"

#include "framework/data/xquery.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/menu_rights.h"
#include "framework/forms/program_menu.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "host/host_session.h"
#include "module/shell/pchild_form.h"
#include "platform/components/messages.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "platform/services/settings_registry.h"

#include "host/desktop_form.form.inc"

void TDesktopForm::OpenModule(HostSession& session, const QString& library, int number) {
    session_ = &session;
    session.Session().SetMainFormHandle(HandleOf(this));
    module_ = std::make_unique<ModuleLibrary>(library, number);
    StartModule();
}

// Which programs there are depends on the company and on the user's rights in it.
void TDesktopForm::StartModule() {
    delete Menu();
    programs_.clear();
    TMainMenu* menu = module_->ProgramMenu(session_->Global(), this);
    for (TMenuItem* item : menu->Items()->Items()) item->SetVisible(TakePrograms(*item, {}));
    SetMenu(menu);
    ListPrograms(Ara->Text());
    module_->Start(session_->Global());
}

// The clerk chose an employee of another company: the program that he was in opens there, with that employee.
void TDesktopForm::FollowEmployee() {
    const auto wish = RegistryKey::Open(RegistryRoot::User, CompanyChangeKey());
    if (!wish) return;
    const QString company = wish->ReadText(u"Sirket");
    if (!session_->WorksFor(company)) RaiseWarning(u"%1 işyerinde çalışma yetkiniz yok."_s.arg(company));
    if (!ProgramsMayClose()) return;
    module_->Close();
    try {
        session_->ChangeCompany(company);
    } catch (const Exception&) {
        StartModule();
        throw;
    }
    StartModule();
    RunProgram(wish->ReadInteger(u"ProgramNo"));
    Application().ProcessMessages();
    TStringList number;
    number.Add(wish->ReadText(u"PerKod"));
    if (TForm* form = Screen().ActiveForm()) form->Perform(EmployeeNumberMessage, HandleOf(&number));
}

void TDesktopForm::CloseModule() {
    if (module_) module_->Close();
    module_.reset();
}

void TDesktopForm::RunProgram(int program) { module_->Run(session_->Global(), program); }

// Keeps of the published menu what can be opened from here; false when nothing is left.
bool TDesktopForm::TakePrograms(TMenuItem& parent, const QString& path) {
    if (!parent.Visible()) return false;
    const QString menu = path.isEmpty() ? parent.Caption() : path + u" › "_s + parent.Caption();
    bool any = false;
    for (TMenuItem* item : parent.Items()) {
        if (item->Count() > 0) {
            item->SetVisible(TakePrograms(*item, menu));
        } else {
            const bool runs = IsMenuItemUsable(*item) && GetMenuItemKind(item->Name()) == ProgramItem;
            item->SetVisible(runs);
            if (runs) {
                const int number = GetMenuItemProgram(item->Name());
                programs_.push_back({number, item->Caption(), menu});
                item->OnClick = [this, number](TObject*) { RunProgram(number); };
            }
        }
        any = any || item->Visible();
    }
    return any;
}

void TDesktopForm::ListPrograms(const QString& wanted) {
    const QString part = UpperTurkish(wanted.trimmed());
    Programlar->Clear();
    for (const Program& program : programs_) {
        const QString number = QString::number(program.number);
        if (!number.startsWith(part) && !UpperTurkish(program.caption).contains(part)) continue;
        TListItem* line = Programlar->Add(number);
        line->SetSubItem(0, program.caption);
        line->SetSubItem(1, program.menu);
    }
    if (Programlar->Count() > 0) Programlar->Item(0)->SetSelected(true);
    Ac->SetEnabled(Programlar->Count() > 0);
}

void TDesktopForm::AraChange(TObject*) { ListPrograms(Ara->Text()); }

// From what was typed straight into what was found.
void TDesktopForm::AraKeyDown(TObject*, quint16& Key, TShiftState) {
    if (Key == Key::Down) Programlar->SetFocus();
    if (Key == Key::Escape) Ara->Clear();
}

void TDesktopForm::AcClick(TObject*) {
    if (const TListItem* line = Programlar->Selected()) RunProgram(line->Caption().toInt());
}

// A window that still has something to save may refuse.
bool TDesktopForm::ProgramsMayClose() {
    return std::ranges::all_of(std::vector(Screen().Forms()),
                               [this](TForm* form) { return form == this || !form->Visible() || form->CloseQuery(); });
}

void TDesktopForm::FormCloseQuery(TObject*, bool& CanClose) { CanClose = ProgramsMayClose(); }

void TDesktopForm::ShowCompany() {
    TXQuery company(nullptr);
    const TPG_VClass& session = session_->Session();
    if (!company.RecSQL(u"SELECT UNVAN,SIMDIKIYIL,SIMDIKIAY FROM PERGENEL"_s)) return;
    const auto text = [&](QStringView field) { return company.FieldByName(field)->AsString(); };
    const QStringList shown = {text(u"UNVAN"), u"Dönem: %1/%2"_s.arg(text(u"SIMDIKIAY"), text(u"SIMDIKIYIL")),
                               u"Kullanıcı: "_s + session.Zelvar_User_Name()};
    for (int i = 0; i < shown.size(); ++i) Durum->Panels()->Item(i)->SetText(shown[i]);
}

int TDesktopForm::Measure(int what) const {
    switch (what) {
        case HostHeight: return ClientHeight();
        case HostWidth: return ClientWidth();
        case HostWindowState: return WindowState();
        default: return 0;
    }
}

void TDesktopForm::WndProc(TMessage& message) {
    TForm::WndProc(message);
    switch (message.Msg) {
        case HostMessage::WindowMeasure: message.Result = Measure(int(message.WParam)); return;
        case HostMessage::PeriodChanged: return ShowCompany();
        case HostMessage::ActiveForm:  // rights and logs go by the program that the clerk looks at
            return session_->Session().SetZelvar_Program(
                int(SendTo(qint32(message.LParam), NumberFormatMessage, AsksForProgram)));
        case HostMessage::ChangeCompany: return FollowEmployee();
        case HostMessage::Search: BringToFront(); return Ara->SetFocus();
        default: return;  // no report library, no scheduled tasks, and forms have the whole screen
    }
}

#include "moc_desktop_form.cpp"
