/*
 * Runs the data module behind one module of the suite: it builds the menus, navigator and status
 * bar, keeps the list of open forms and exchanges messages with the host's main form.
 * AfterConstruction prepares all this before the module becomes the current one of its thread, and
 * BeforeDestruction closes the forms before the module leaves that list. Modules, forms and
 * controls travel in messages as integer handles, which are turned back into objects on arrival. A
 * handle can outlive its object, so the result is checked before use.
 */
#include "framework/forms/bas_gfrm_dm.h"

#include <algorithm>

#include "framework/controls/control_text.h"
#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/nav_button.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/free_reports.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zdi_programs.h"
#include "framework/foundation/zel_profiler.h"
#include "framework/grids/grid_texts.h"
#include "framework/grids/host_tools.h"
#include "framework/services/exception_engine.h"
#include "platform/components/messages.h"
#include "platform/components/type_info.h"
#include "platform/controls/application.h"
#include "platform/controls/menu.h"
#include "platform/controls/screen.h"
#include "platform/controls/status_bar.h"
#include "platform/controls/tool_bar.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"

#include "framework/forms/bas_gfrm_dm.form.inc"

namespace {

// The list does not own the modules. Each thread has its own, so a thread does not see the modules
// of another one.
thread_local std::vector<TBasGFrmDM*> dataModules;  // the last one is the current one

constexpr int FreeReportsText = 6625;
constexpr int FrameworkTexts = 255;

void RunFreeReport(int key) {
    constexpr int noReportLibrary = -1482;
    // A smaller reply is taken as a failure to load the library, not as a handle.
    constexpr int firstHandle = 32;
    constexpr int codes[] = {12, 33, 46, 58, 0, 66};  // the host's report library has a code for each product line
    const size_t line = Session().ZelvarPrg();
    const qint64 library =
        SendTo(Session().MainFormHandle(), HostMessage::ReportLibrary, line < std::size(codes) ? codes[line] : 0);
    if (library < firstHandle) RaiseWarning(GetIdText(noReportLibrary));
    const auto run = FindExport<void(DataGlobal, int)>(LibraryHandle(library), "ExecuteZelvarSerbestReport");
    if (!run) RaiseWarning(GetIdText(noReportLibrary));
    CallLibrary(LibraryHandle(library), [&] { run(GetDataGlobal(), key); });
}

}  // namespace

// Prefers the module that directly owns the control, and otherwise takes the one created last in
// this thread. The result is null if there is none.
TBasGFrmDM* TZelvarMainFormDispatcher::GetBasGFrm(const TComponent* control) {
    if (control)
        if (auto* module = dynamic_cast<TBasGFrmDM*>(control->Owner())) return module;
    return dataModules.empty() ? nullptr : dataModules.back();
}

TBasGFrmDM::TBasGFrmDM(int AModulno, bool ACreateForOnlyGetMenu)
    : TDataModule(nullptr), module_(AModulno), onlyMenu_(ACreateForOnlyGetMenu) {}

// BeforeDestruction erases the pointer too. Erasing it again finds nothing and does no harm.
TBasGFrmDM::~TBasGFrmDM() { std::erase(dataModules, this); }

void TBasGFrmDM::AfterConstruction() {
    ApplyMachineDateFormat();
    TDataModule::AfterConstruction();
    DataModuleCreate();
    // Comes last, so that a module whose creation throws never gets into the list.
    dataModules.push_back(this);
}

void TBasGFrmDM::BeforeDestruction() {
    // The forms must go first, while the module and its components still exist.
    CloseOpenedForm();
    TDataModule::BeforeDestruction();
    std::erase(dataModules, this);
}

// Uses the date format that the machine's settings may contain for all programs of the suite.
void TBasGFrmDM::ApplyMachineDateFormat() const {
    if (ThreadSession && SameName(ThreadSession->LoginName(), u"SYSTEM")) return;
    const QString format = InstallationSetting(u"UIFormatSettings");
    if (format.isEmpty()) return;
    // This format belongs to the whole process, so the change also affects the other modules.
    MutableProcessFormat().shortDateFormat = format;
    MutableProcessFormat().dateSeparator = u'.';
}

void TBasGFrmDM::DataModuleCreate() {
    // Comes before the menus, so if the connection fails with an exception, none of them is built.
    TXQuery(nullptr).OpenForTestConnection();
    TZelProfiler::StartInstance();
    Application().OnException = {&ExceptionEngine(), &TZelExpEngine::CatchException};
    OnRehber = {this, &TBasGFrmDM::DoOnF2rehber};
    statusBar_ = new TStatusBar(this);
    statusBar_->Panels()->Add();
    statusBar_->Panels()->Add();
    CreateNavigator();
    if (Session().ZDIVarMi() && Session().CheckZDI(true)) AddDynamicProgramItems();
    AddFreeReportItems();
    // Must follow the steps that add items, because it also goes through their captions.
    ReplaceCaptions();
    LoadMappings();
    LocalizeGridTexts();
}

// The captions in the form resource only help developers. Users see the texts of the catalogue.
void TBasGFrmDM::ReplaceCaptions() {
    for (int i = 0; i < ComponentCount(); ++i) {
        auto* item = dynamic_cast<TMenuItem*>(Component(i));
        if (!item) continue;
        const int text = int(item->Tag);
        // The tag chooses the text: 0 keeps the caption, a negative number is looked up by
        // GetIdText, and a positive one by GetTextById for this module. Items added at run time
        // have no tag set here and keep their own caption, without the & of the shortcut key.
        QString caption = text == 0 ? item->Caption() : text < 0 ? GetIdText(text) : GetTextById(text, module_);
        item->SetCaption(caption.remove(u'&'));
    }
}

void TBasGFrmDM::AddDynamicProgramItems() {
    const TZDIPrgObj& programs = *Session().ZDIProgramObj();
    const auto add = [&](TMenuItem& parent, const QString& caption, int image) {
        auto* item = new TMenuItem(this);
        item->SetCaption(caption);
        item->ImageIndex = image;
        parent.Add(item);
        return item;
    };
    for (int i = 0; i < programs.Count(); ++i) {
        const TZDIProgramlari& program = programs.Items(i);
        // Skips lookups and the programs of other modules. A program with module number -1 belongs
        // to every module.
        if (program.NesneTipi == zntRehber || (program.ModulNo != module_ && program.ModulNo != -1)) continue;
        if (!CheckUserRight(Session().GetZDIPaketNo(), program.ProgNo, ViewOperation, 0, false, false, {})) continue;
        // Runs only for a program that passed both checks, so without one this code does not show
        // the menu.
        nmZDI_Mi->SetVisible(true);
        TMenuItem* parent = nmZDI_Mi;
        if (const QString group = program.GrupAdi.trimmed(); !group.isEmpty()) {
            // The first program of a group creates its submenu, and later ones find it by its
            // caption.
            parent = nmZDI_Mi->Find(group);
            if (!parent) parent = add(*nmZDI_Mi, group, 34);
        }
        TMenuItem* item = add(*parent, program.Baslik.trimmed().isEmpty() ? program.NesneKod : program.Baslik, 35);
        item->SetName(u"ZDI__%1__%2"_s.arg(programs.ZDIModulNo()).arg(program.ProgNo));
        // Captures a copy of the program, as the click comes long after the loop. The library is
        // also looked up at the click, so a missing one does not disturb the building of the menu.
        item->OnClick = [program](TObject*) {
            const LibraryHandle library = LibraryInSlot(LookupLibrarySlot, GetZorpDllPath());
            const auto open = FindExport<void(DataGlobal, TZDIProgramlari, int)>(library, "ZDINesneCagir");
            if (!open) RaiseWarning(Session().OrtakProgDir() + u"ZorpDB.DLL dosyası geçersiz."_s);
            CallLibrary(library, [&] { open(GetDataGlobal(), program, 0); });
        };
    }
}

// Adds the reports that users made, in a menu group of their own above the module's groups.
void TBasGFrmDM::AddFreeReportItems() {
    auto* group = new TMenuItem(this);
    group->SetCaption(GetTextById(FreeReportsText, FrameworkTexts));
    group->Hint = u"0213"_s;
    StandartRaporlar_Mi->Insert(0, group);
    auto reports = GetModulFreeReports(module_);
    for (const TModulSerbestRaporu& report : reports[module_]) {
        auto* item = new TMenuItem(this);
        item->SetName(u"S3RRAPOR%1__%2__%3"_s.arg(report.INCKEYNO).arg(report.MODUL_NO).arg(report.PROGRAM_NO));
        item->SetCaption(report.ACIKLAMA);
        // Captures only the key, because the list of reports is gone when the user clicks.
        item->OnClick = [key = report.INCKEYNO](TObject*) { RunFreeReport(key); };
        group->Add(item);
    }
}

qint32 TBasGFrmDM::Handle() { return HandleOf(this); }

// Adding a form twice has no effect. The order of opening is kept, and GetActiveOnSorguForm relies
// on it.
void TBasGFrmDM::AddOpenForm(TBasisZelForm& form) {
    if (std::find(openForms_.begin(), openForms_.end(), &form) == openForms_.end()) openForms_.push_back(&form);
}

void TBasGFrmDM::RemoveOpenForm(TBasisZelForm& form) { std::erase(openForms_, &form); }

// The stored handle may belong to a form that is already deleted. The pointer is therefore only
// compared with the open forms, and null is returned if it is not among them.
TBasisZelForm* TBasGFrmDM::GetActiveForm() const {
    auto* form = ObjectOf<TBasisZelForm>(activeForm_);
    return std::find(openForms_.begin(), openForms_.end(), form) == openForms_.end() ? nullptr : form;
}

// Returns the form opened last. Unlike GetActiveForm, it throws when no form is open.
TBasisZelForm* TBasGFrmDM::GetActiveOnSorguForm() const {
    if (openForms_.empty()) throw EListError(u"List index out of bounds (-1)"_s);
    return openForms_.back();
}

bool TBasGFrmDM::CloseOpenedForm() {
    while (!openForms_.empty()) {
        TBasisZelForm* form = openForms_.front();
        delete form;
        // The form may already have left the list through RemoveOpenForm while it was deleted.
        // Erasing its pointer here makes sure that the loop ends in either case. Only the
        // pointer's value is compared.
        std::erase(openForms_, form);
    }
    return true;
}

void TBasGFrmDM::PostActiveZelvarModul() {
    if (ThreadSession) PostTo(ThreadSession->MainFormHandle(), HostMessage::ActiveModule, module_, Handle());
}

void TBasGFrmDM::PostActiveZelvarForm(qint32 form) {
    if (ThreadSession) PostTo(ThreadSession->MainFormHandle(), HostMessage::ActiveForm, module_, form);
    // The handle is stored even without a session, because GetActiveForm depends on it.
    activeForm_ = form;
}

void TBasGFrmDM::Status_Yaz(const QString& text, bool Bitti) {
    statusBar_->SetSimplePanel(true);
    statusBar_->SetSimpleText(text);
    // With Bitti the bar returns to its normal panels, otherwise the text stays visible.
    if (Bitti) statusBar_->SetSimplePanel(false);
}

void TBasGFrmDM::YazStatusBar(const QString& text) {
    if (const TBasisZelForm* form = GetActiveForm())
        if (auto* info = dynamic_cast<TStatusBar*>(form->FindComponent(u"StatusBarInfo"))) {
            info->SetSimpleText(text);
            // Draws the text at once, even if long work keeps the program from handling paint
            // messages.
            info->Repaint();
        }
    statusBar_->SetSimpleText(text);
}

void TBasGFrmDM::NotifyDataForPlugins(int eventId, const QString& data) {
    if (!dynamic_cast<TBasisZelForm*>(Screen().ActiveForm())) return;
    TStringList text;
    text.SetText(data);
    // The host gets a handle to a local list. The message must be sent and not posted, or the list
    // would be gone before the host reads it.
    SendTo(Session().MainFormHandle(), HostMessage::RecordForPlugins, eventId, HandleOf(&text));
}

// An event handler returns nothing, so the chosen value is passed on in ThreadLastValue.
void TBasGFrmDM::DoOnF2rehber(TObject*) { ThreadLastValue = ShowF2Lookup(); }

void TBasGFrmDM::WndProc(TMessage& message) {
    TDataModule::WndProc(message);
    // The number arrives as a character: '3' - '0' gives 3.
    if (message.Msg == HostMessage::SpecialLookup)
        OpenSpecialLookup(int(message.WParam) - '0', ObjectOf<TComponent>(qint32(message.LParam)));
    else if (message.Msg == HostMessage::NavigatorClick) {
        auto* pressed = ObjectOf<TControl>(qint32(message.WParam));
        // The tag serves as the button's index, so values outside 0 to NavButtonCount - 1 are
        // ignored, as is a handle without a control.
        if (!pressed || pressed->Tag < 0 || pressed->Tag >= NavButtonCount) return;
        TNavButton* button = GetButton(int(pressed->Tag));
        // The module's own button takes over the state of the pressed one before the click is
        // handled.
        button->SetEnabled(pressed->Enabled());
        NavButtonClick(button);
    }
}

void TBasGFrmDM::OpenSpecialLookup(int number, TComponent* form) const {
    if (Session().ZelvarPrg() >= npIsletme) return;
    const LibraryHandle library = LibraryInSlot(LookupLibrarySlot, GetZorpDllPath());
    const auto open = FindExport<bool(DataGlobal, int, QString&)>(library, "OzelRehberCagir");
    QString chosen;
    // Leaves the control unchanged if the function is missing or returns false.
    if (!open || !CallLibrary(library, [&] { return open(GetDataGlobal(), number, chosen); })) return;
    auto* window = dynamic_cast<TForm*>(form);
    // The text goes to the control that has the focus in the given form once the lookup has
    // closed.
    if (window) SetControlText(window->ActiveControl(), chosen.trimmed());
}

#include "moc_bas_gfrm_dm.cpp"
