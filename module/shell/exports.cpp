// The functions of the module that the host calls.

#include "framework/forms/desktop_settings.h"
#include "framework/forms/menu_rights.h"
#include "framework/forms/program_menu.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "framework/foundation/zel_profiler.h"
#include "module/common/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "platform/components/form_writer.h"
#include "platform/controls/application.h"
#include "platform/controls/form.h"
#include "platform/controls/menu.h"
#include "platform/runtime/handles.h"

namespace {

constexpr int DynamicProgramModule = 5002;
constexpr int FrameworkTexts = 255;
constexpr int ItemDisabledText = 304;

// Holds the forms this thread started, oldest first, and ModulKapat deletes them. MirMainForm is
// one pointer for all threads, so ProgramCalistir sets it back to this thread's form before using
// it.
thread_local std::vector<TMirMainForm*> modules;  // the thread uses the last one

void StartModule(int module) {
    modules.push_back(CreateComponent<TMirMainForm>(module, false));
    MirMainForm = modules.back();
}

// The file version is stored beside the menu, under a key of its own, so that a stored menu can be
// matched with the version it was written by.
void PublishProgramMenu(TMainMenu& menu, int module) {
    SaveDesktopSetting(BuildDesktopMenuKey(module), WriteComponent(menu), DesktopMenu);
    SaveDesktopSetting(BuildDesktopHashKey(module), GetFileVersionText(), DesktopHash);
}

void ListPrograms(const TMenuItem& parent, QString& list) {
    for (const TMenuItem* item : parent.Items()) {
        if (IsMenuItemUsable(*item) && GetMenuItemKind(item->Name()) == ProgramItem)
            list += item->Name() + u'=' + item->Caption() + u"\r\n"_s;
        // Descends whether or not the item itself was listed, since a submenu that is no program
        // can still hold programs.
        ListPrograms(*item, list);
    }
}

}  // namespace

extern "C" {

void InitDll(DataGlobal host, int module) {
    // The session has to be attached first, because the form works with it while it is being set
    // up.
    AttachHostSession(*host);
    StartModule(module);
}

void ProgramCalistir(DataGlobal host, int module, int program, bool dynamic) {
    AttachHostSession(*host);
    Session().SetZelvar_Modul(module);
    // A host may call this without InitDll in this thread; the form is then started here, and
    // later calls reuse it.
    if (modules.empty()) StartModule(module);
    MirMainForm = modules.back();
    RunProgramMenuItem(*MirMainForm->ZorpMenu, dynamic ? DynamicProgramModule : module, program);
}

int GetProgramList(DataGlobal host, int module) {
    AttachHostSession(*host);
    // This form is created just to write out its menu. It does not enter the list and is deleted
    // on return, while MirMainForm keeps pointing to the running form.
    const std::unique_ptr<TMirMainForm> published(CreateComponent<TMirMainForm>(module, true));
    PublishProgramMenu(*published->ZorpMenu, module);
    return 1;
}

void ModulKapat() {
    // Deletes the newest form first. The destructor also clears MirMainForm if it points to the
    // form being deleted.
    while (!modules.empty()) {
        delete modules.back();
        modules.pop_back();
    }
    TZelProfiler::EndInstance();
}

void ModulCalistir() {}

// The remaining functions are for hosts whose main form holds the program menu.

void OpenModulProgram(QString name) {
    TForm* main = Application().MainForm();
    TComponent* found = main ? main->FindComponent(name) : nullptr;
    if (!found && main && main->Menu()) found = main->Menu()->FindComponent(name);
    auto* item = dynamic_cast<TMenuItem*>(found);
    // Covers a missing main form, an unknown name and a component that is not a menu item. The
    // lines below rely on RaiseWarning not returning, as they dereference the item.
    if (!item) RaiseWarning(name + u" programı için geçersiz nesne tipi kullanıldı"_s);
    if (!IsMenuItemUsable(*item))
        RaiseWarning(item->Caption() + u"\r\n\r\n"_s + GetTextById(ItemDisabledText, FrameworkTexts));
    if (!item->OnClick) RaiseWarning(item->Caption() + u" program menüsü çalıştırılamadı"_s);
    item->OnClick(item);
    main->BringToFront();
}

QString GetActiveProgramList() {
    constexpr int records = 4;
    constexpr int reports = 6;
    const TForm* main = Application().MainForm();
    const TMainMenu* menu = main ? main->Menu() : nullptr;
    QString list;
    // Positions count from 0. With six top menus, 4 and 5 are read and the loop stops before 6;
    // without a menu the list stays empty.
    for (int i = records; menu && i <= reports && i < menu->Items()->Count(); ++i)
        ListPrograms(*menu->Items()->Item(i), list);
    return list;
}

void CloseActiveModulForm() {
    if (TForm* main = Application().MainForm()) main->Close();
}

qint32 GetMainformHandle() { return HandleOf(Application().MainForm()); }

void DoNotShowMainForm() { Application().ShowMainForm = false; }
}
