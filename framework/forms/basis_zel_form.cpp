/*
 * Runs the common life of a module window, from reading its form resource to reporting its end to
 * the host. Creation fixes the module and program numbers, looks for a visible host window, builds
 * the navigator where one is allowed and applies texts and fonts. Showing loads the saved layout
 * and then posts a message to the form itself. When WndProc handles that message, it checks the
 * user session and declares the form ready. Delayed focus changes and delayed calls take the same
 * message path. Closing asks about unsaved input, and destruction saves the layout of a form that
 * became ready.
 */
#include "framework/forms/basis_zel_form.h"

#include <QApplication>
#include <QDeadlineTimer>
#include <QWidget>
#include <algorithm>

#include "framework/controls/resource_images.h"
#include "framework/forms/form_status_line.h"
#include "framework/forms/program_forms.h"
#include "framework/data/record_locks.h"
#include "framework/data/unsaved_input.h"
#include "framework/forms/user_session.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "framework/data/xquery.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/form_layout.h"
#include "framework/forms/form_tools.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/nav_button.h"
#include "framework/forms/param_search_frame.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/module_numbers.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/foundation/zel_profiler.h"
#include "platform/components/form_reader.h"
#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/components/type_info.h"
#include "platform/controls/application.h"
#include "platform/controls/look.h"
#include "platform/controls/screen.h"
#include "platform/data/data_source.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int FrameworkTexts = 255;
constexpr int LockedText = 6199;

// Shared by all forms: CallLater fills it, and the form that handles the CallLater message takes
// it out and passes itself as the sender.
TNotifyEvent pendingCall;

// Brings the form to the front before a question about it, because the question appears above the active window. The
// window system needs a moment for that.
void BringToFrontForQuestion(TForm& form) {
    // A hidden form is not raised, and a form that is already active needs no waiting.
    if (!form.Visible() || QApplication::activeWindow() == form.Widget()) return;
    if (form.WindowState() == TForm::wsMinimized) form.SetWindowState(TForm::wsNormal);
    form.BringToFront();
    constexpr int patience = 1000;
    // The wait ends after 1000 ms even if the window system refuses the activation, so closing
    // cannot hang here. User input stays queued meanwhile, so no click reaches the form before the
    // question appears.
    const QDeadlineTimer end(patience);
    while (QApplication::activeWindow() != form.Widget() && !end.hasExpired())
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents, 20);
}

// Form resources name the standard controls. These classes of the suite replace them.
constexpr std::pair<QStringView, QStringView> FrameworkClasses[] = {
    {u"TMaskEdit", u"TZelMaskEdit"},
    {u"TLabel", u"TZelLabel"},
    {u"TStatusBar", u"TZelStatusBar"},
};

// Returns null if the class is not in the table or its replacement is not registered. The caller
// then has no substitute to offer for that name.
TComponent* MakeFrameworkControl(const QString& className, TComponent* owner) {
    for (const auto& [standard, own] : FrameworkClasses)
        if (SameName(className, standard) && ClassRegistry::Find(own))
            return dynamic_cast<TComponent*>(ClassRegistry::Create(own, owner));
    return nullptr;
}

void ShowStatus(const TBasisZelForm& form) {
    if (TFormStatusLine* line = TFormStatusLine::Of(form)) line->ShowState();
}

}  // namespace

// The numbers are resolved at once, so a later change of the session does not alter them. While
// this constructor runs, virtual calls reach only this class, so a derived GetSessionModulNo or
// GetSessionProgramNo has no influence here.
TBasisZelForm::TBasisZelForm(TComponent* AOwner, int prmZelMdlNo, int prmZelPrgNo)
    : TForm(AOwner ? AOwner : TZelvarMainFormDispatcher::GetBasGFrm(nullptr)),
      keyControls_(std::make_unique<TStringList>()) {
    SetModAndPrgNo(prmZelMdlNo, prmZelPrgNo);
}

TBasisZelForm::~TBasisZelForm() = default;

// DilCreate calls this between the constructor and AfterConstruction, because AfterConstruction
// already looks at textModule_. Clearing focusOk_ holds OnChangedFocus back until WndProc has
// handled a first Focus message.
void TBasisZelForm::UseTextsOf(int modulePosition) {
    textModule_ = GetModulNo(modulePosition);
    focusOk_ = false;
}

// The defaults are written before the base class continues, so code that runs from there on can
// read the flags. FormData values set under the same keys before this point are overwritten.
void TBasisZelForm::AfterConstruction() {
    InitFormData();
    // A form that shows another module's texts leaves a waiting call alone; other forms discard
    // it.
    if (textModule_ == -1) pendingCall.Clear();
    TForm::AfterConstruction();
    // Passing this as the context ends the connection when the form is destroyed, so the lambda is
    // not called with a dead form.
    connect(qApp, &QGuiApplication::applicationStateChanged, this,
            [this](Qt::ApplicationState state) { Guarded([&] { DoActivateApp(state == Qt::ApplicationActive); }); });
    // CreateWindowHandle has turned a child window into a normal one and noted that in wasChild_.
    // Such a form is shown here unless it is visible already.
    if (wasChild_ && !Visible()) Show();
}

// Derived forms can override this to add keys or change defaults. The accessors in the class, such
// as ZFDUygulanacak, read the same keys.
void TBasisZelForm::InitFormData() {
    FormData.SetData(u"ZFDUygulanacak"_s, true);
    FormData.SetData(u"ScriptUygulanacak"_s, true);
    FormData.SetData(u"ScriptSupportCustomMenu"_s, true);
    FormData.SetData(u"ApplyZelvarTheme"_s, true);
    FormData.SetData(u"OrtakIslemTipi"_s, QString());
    FormData.SetData(u"ImportDataFlag"_s, false);
}

void TBasisZelForm::ReadState(FormReader& reader) {
    // A hook that was installed earlier is kept and asked first; the suite's replacement is tried
    // only if that hook made nothing. Both must be in place before TForm::ReadState starts
    // reading.
    reader.OnCreateComponent = [before = reader.OnCreateComponent](const QString& className, TComponent* owner) {
        TComponent* made = before ? before(className, owner) : nullptr;
        return made ? made : MakeFrameworkControl(className, owner);
    };
    // The navigator is created first, so that it lies above what the resource puts at the top.
    if (CanCreateFormNavigator()) navigator_ = TZelvarFormNavigator::CreateInstance(this);
    // A saved layout may show the bar before the module has said which buttons are useful. Until then these are hidden,
    // because all buttons together would widen the window.
    for (int kind = NavInsert; navigator_ && kind < NavButtonCount; ++kind) navigator_->ShowButton(kind, false, true);
    TForm::ReadState(reader);
}

// --- Module and program ---

void TBasisZelForm::SetModAndPrgNo(int module, int program) {
    // Each number is replaced independently: in a session with module 19, the arguments -1 and 7
    // give 19 and 7. Without a thread session a -1 stays -1, and IsLocalMdlPrgNo then returns
    // false.
    module_ = module == -1 ? GetSessionModulNo() : module;
    program_ = program == -1 ? GetSessionProgramNo() : program;
}

int TBasisZelForm::GetSessionModulNo() const { return ThreadSession ? ThreadSession->Zelvar_Modul() : -1; }
int TBasisZelForm::GetSessionProgramNo() const { return ThreadSession ? ThreadSession->Zelvar_Program() : -1; }

// The opposite direction of SetModAndPrgNo: the form's own numbers become those of the session.
void TBasisZelForm::SetLocalMPNoToGlobal() const {
    Session().SetZelvar_Modul(module_);
    Session().SetZelvar_Program(program_);
}

TBasGFrmDM* TBasisZelForm::GetMainForm() const { return TZelvarMainFormDispatcher::GetBasGFrm(this); }

bool TBasisZelForm::IsFromRaporCalistir() const {
    const TBasGFrmDM* module = GetMainForm();
    return module && module->FromRaporCalistir;
}

// --- The window ---

void TBasisZelForm::CreateWnd() {
    // A window that is created again counts as not ready until the next AfterShow message has been
    // handled.
    ready_ = false;
    DesktopTemaEnabled = Look::ActiveStyle != Look::PlainStyle;
    // Set before the window is created, so that a form run for a report does not appear on the
    // screen.
    Widget()->setAttribute(Qt::WA_DontShowOnScreen, IsFromRaporCalistir());
    TForm::CreateWnd();
    AddToOpenForms();
    if (TBasGFrmDM* module = GetMainForm()) module->PostActiveZelvarModul();
}

void TBasisZelForm::CreateParams() {
    TForm::CreateParams();
    moduleVersion_ = GetFileVersionText();
    // The session's main form is preferred. The application's main form takes its place if the
    // session has none or if it is hidden.
    TForm* window = ThreadSession ? ObjectOf<TForm>(ThreadSession->MainFormHandle()) : nullptr;
    if (!window || !window->Visible()) window = Application().MainForm();
    if (window && window->Visible() && window != this) {
        // The host is remembered even for an independent window, because desktop events and modal
        // notices are sent to it. Only the stacking above the host depends on ByPassCreateParams.
        hostWindow_ = HandleOf(window);
        if (!ByPassCreateParams) SetPopupParent(window);
    }
    ApplyHostConstraints();
}

void TBasisZelForm::CreateWindowHandle() {
    if (!ByPassCreateParams)
        SetIcon(ZelvarResourceObj().GetIcon(IsWebDesktopStyle() ? u"ZFORMICONENTERPW"_s : u"ZFORMICONENTERP"_s));
    // Must be read before the style is overwritten below; AfterConstruction uses it to decide
    // whether to show the form.
    wasChild_ = !ByPassCreateParams && FormStyle() == fsMDIChild;
    if (wasChild_) {
        SetFormStyle(fsNormal);
        SetBorderStyle(bsSingle);
    }
    TForm::CreateWindowHandle();
}

void TBasisZelForm::DoCreate() {
    // Ordinary forms get their texts before the base class runs its creation step. The main form
    // gets them after it, at the second call below.
    if (!ZelvarMainForm) DilDegistir();
    AdaptDateMasks();
    TForm::DoCreate();
    KeyPreview = true;
    if (ZelvarMainForm) DilDegistir();
    DoAfterCreate();
    ChangeUIFontForDesktop();
    OnZelScrSys_FormAcilis(this);
    AttachLocalDateInputs();
    // Keeps the designed border before the form is made sizeable, because DoShow gives it back to
    // a form that is shown modally.
    resourceBorder_ = BorderStyle();
    SetBorderStyle(bsSizeable);
    RegisterAtTaskBar();
}

// Parameter forms have no navigator, nor does a form without a thread session. ReadState asks this
// while the form is being loaded, so an override cannot rely on components from the resource.
bool TBasisZelForm::CanCreateFormNavigator() const {
    if (dynamic_cast<const IParameterForm*>(this)) return false;
    return ThreadSession && (ThreadSession->ZelvarPrg() < npIsletme || ThreadSession->ZelvarPrg() == npZDI);
}

void TBasisZelForm::SetEnableDbNavigationMenu(bool show) {
    // Records what the form wants, separately from what is visible now: SetNavigatorVisible can
    // change the latter without touching this flag.
    navigatorShown_ = show;
    SetNavigatorVisible(show);
}

// Visibility belongs to the navigator's parent, so the surrounding area disappears together with
// the buttons.
bool TBasisZelForm::IsNavigatorVisible() const { return navigator_ && navigator_->Parent()->Visible(); }

void TBasisZelForm::SetNavigatorVisible(bool visible) {
    if (navigator_) navigator_->Parent()->SetVisible(visible);
}

void TBasisZelForm::ShowNavigatorState(const TBasGFrmDM& module) {
    if (!navigator_) return;
    // Holds back drawing while the buttons change one by one.
    const DrawingLock lock(*this);
    for (int kind = 0; kind < NavButtonCount; ++kind)
        navigator_->ShowButton(kind, module.GetButton(kind)->Enabled(), module.GetButton(kind)->Visible());
    ShowStatus(*this);
}

// Only a main form marked with ZelvarMainForm is told, and a form does not register with itself.
// The message carries this form's handle if the session runs this very program for the host,
// otherwise 0.
void TBasisZelForm::RegisterAtTaskBar() {
    auto* main = dynamic_cast<TBasisZelForm*>(Application().MainForm());
    if (!main || !main->ZelvarMainForm || main == this) return;
    const bool runsForHost = ThreadSession && ThreadSession->ZPM.ZPMExecProgNo == program_;
    main->Perform(HostMessage::TaskButton, 1, runsForHost ? HandleOf(this) : 0);
}

// Called when the window is created and again at each showing, so a form that was hidden by
// closing returns to the list. Forms whose owner is not the data module are not listed.
void TBasisZelForm::AddToOpenForms() {
    if (auto* module = dynamic_cast<TBasGFrmDM*>(Owner()); module && ThreadSession) module->AddOpenForm(*this);
}

// Needs no session, unlike adding, so a form can still leave the list after the session has ended.
void TBasisZelForm::RemoveFromOpenForms() {
    if (auto* module = dynamic_cast<TBasGFrmDM*>(Owner())) module->RemoveOpenForm(*this);
}

void TBasisZelForm::DoShow() {
    const ProfiledSection section(u"TBasisZelForm.DoShow");
    AddToOpenForms();
    TForm::DoShow();
    // A modal form gets back the border from its resource, and its icons are reduced to the system
    // menu and maximise.
    if (IsModal()) {
        SetBorderStyle(resourceBorder_);
        SetBorderIcons({biSystemMenu, biMaximize});
    }
    DrawZelvarSystemMenu();
    if (ProgramForms::Find(ClassName()) && !TFormStatusLine::Of(*this)) new TFormStatusLine(*this);
    // Runs at the first showing only; styled_ stays true afterwards.
    if (!std::exchange(styled_, true)) DoMakeUpperCase();
    // The layout comes first, so that the limit below also applies to a size or position that was
    // restored.
    LoadFormLayout(*this);
    LimitToHostDesktop();
    SendDesktopEvent(FormShown);
    // Posted rather than called, so the session check and the ready event run after the current
    // showing has finished.
    Post(FormMessage::AfterShow);
}

void TBasisZelForm::DoFormReady() {
    // Set before the event, so a handler that asks ZelFormIsReady gets true.
    ready_ = true;
    OnZelFormIsReady(this);
    AttachParamSearchPanel(*this);
}

TModalResult TBasisZelForm::ShowModal() {
    if (ThreadSession && ThreadSession->ZelvarAppEnv() != naeWindows)
        RaiseWarning(
            u"Gosterilmek istenen form nesnesi aktif ortam için uygun değil. (%1 %2)"_s.arg(ClassName(), Caption()));
    // The destructor tells the host that the modal state has ended, even if showing the form
    // raises an exception.
    struct ModalState {
        TBasisZelForm& form;
        explicit ModalState(TBasisZelForm& shown) : form(shown) { form.NotifyHostModalState(true); }
        ~ModalState() { form.NotifyHostModalState(false); }
    };
    const ModalState state(*this);
    const TForm* before = Screen().ActiveForm();
    const TModalResult result = TForm::ShowModal();
    TForm* main = Application().MainForm();
    // If the active form is the same as before the dialog, the main form is sent a message of its
    // own.
    if (main && Screen().ActiveForm() == before) main->Post(HostMessage::AfterModal);
    return result;
}

// The value is inverted: 0 is sent when the modal state begins and 1 when it ends.
void TBasisZelForm::NotifyHostModalState(bool begins) { SendTo(hostWindow_, HostMessage::ModalState, begins ? 0 : 1); }

void TBasisZelForm::Activate() {
    // This part runs at every activation, even a repeated one, so that the host and the session
    // follow the module of the active window.
    if (TBasGFrmDM* module = GetMainForm(); module && ThreadSession) {
        module->PostActiveZelvarModul();
        module->PostActiveZelvarForm(HandleOf(this));
        if (ThreadSession->Zelvar_Modul() != module->ZelvarModul())
            ThreadSession->SetZelvar_Modul(module->ZelvarModul());
    }
    // The rest runs once per activation; Deactivate clears the flag again.
    if (std::exchange(activated_, true)) return;
    TForm::Activate();
    ShowStatus(*this);
    if (ThreadSession) ThreadSession->SetZelvar_Menu_Baslik(Caption());
    SendDesktopEvent(FormActivated);
}

void TBasisZelForm::Deactivate() {
    TForm::Deactivate();
    activated_ = false;
}

void TBasisZelForm::WindowStateChanged() {
    TForm::WindowStateChanged();
    if (WindowState() == wsMinimized) SendDesktopEvent(FormMinimized);
}

void TBasisZelForm::FocusChanged(TWinControl* previous, TWinControl* next) {
    TForm::FocusChanged(previous, next);
    ShowStatus(*this);
    // If nothing had the focus before, the new control stands in for the old one: a first focus on
    // Edit1 reports Edit1 twice. The focus colour below moves even while the event is held back.
    if (focusOk_) OnChangedFocus(previous ? previous : next, next);
    focusColor_.MoveTo(next, ThreadSession ? ThreadSession->FocusColor() : clActiveCaption);
}

bool TBasisZelForm::CloseQuery() {
    // A running import refuses to close before the base class is asked, so no question appears in
    // that case.
    if (ImportDataFlag() || !TForm::CloseQuery()) return false;
    if (!HasUnsavedInput()) return true;
    BringToFrontForQuestion(*this);  // the host may be closing all its windows
    return ConfirmDiscardingInput();
}

void TBasisZelForm::DoClose(TCloseAction& action) {
    // Read first, because the user may release the key while the base class handles the closing.
    shiftPressed_ = CurrentShiftState().shift;
    TForm::DoClose(action);
    if (TZelProfiler::IsOn()) Guarded([] { TZelProfiler::SaveInstance(); });
    // Checked after the base class, which receives the action by reference and may change it. A
    // form that is only minimised or stays open remains in the list and is not reported as closed.
    if (action != caHide && action != caFree) return;
    SendDesktopEvent(FormClosed);
    RemoveFromOpenForms();
}

// Each step is guarded separately, so a failing script or layout does not prevent the form from
// leaving the open list. The layout is saved only if the form became ready; otherwise an
// unfinished form could overwrite the user's settings. FormClosed is sent here too, for forms that
// are freed without being closed.
void TBasisZelForm::BeforeDestruction() {
    if (ready_) Guarded([this] { SaveFormLayout(*this); });
    Guarded([this] { OnZelScrSys_FormKapanis(this); });
    if (scriptEngine_) Guarded([this] { DetachScriptEngine(scriptEngine_); });
    Guarded([this] { SendDesktopEvent(FormClosed); });
    RemoveFromOpenForms();
    TForm::BeforeDestruction();
}

// --- Host ---

void TBasisZelForm::CallDesktopEvent(int eventType) { SendDesktopEvent(eventType); }

void TBasisZelForm::SendDesktopEvent(int kind) const {
    // Forms without a task bar button send no desktop events at all. The host handle stays 0 if
    // CreateParams found no visible host.
    if (CreateDesktopTaskBarButton)
        SendTo(hostWindow_, HostMessage::DesktopEvent, HandleOf(const_cast<TBasisZelForm*>(this)), kind);
}

void TBasisZelForm::MasterFieldValuesChanged() {
    SendTo(Session().MainFormHandle(), HostMessage::MasterFieldsChanged, HandleOf(this));
}

// --- Rules for controls ---

void TBasisZelForm::AddControlRule(const TZFDRule& rule) {
    // The name is trimmed and put in capitals, so a rule for " Edit1 " is stored as EDIT1 and also
    // matches a control named edit1. An existing entry is left unchanged.
    controlRules_.emplace(UpperAscii(rule.ControlName.trimmed()), rule.Enabled);
}

bool TBasisZelForm::SetZelvarVCLEnabled(const TControl& control, bool active) const {
    const auto rule = controlRules_.find(UpperAscii(control.Name()));
    // Rules count only while ZFDUygulanacak is on; otherwise the form's own wish is returned.
    return rule != controlRules_.end() && ZFDUygulanacak() ? rule->second : active;
}

// --- Messages ---

void TBasisZelForm::ZelFormFocus(TWinControl* control) { Post(FormMessage::Focus, HandleOf(control)); }

void TBasisZelForm::CallLater(TNotifyEvent CallProc) {
    pendingCall = std::move(CallProc);
    Post(FormMessage::CallLater);
}

void TBasisZelForm::ZelDSMes(int ZelDS, bool IsSelf) {
    // Perform delivers the message before this method returns, unlike the posted messages above.
    if (IsSelf) Perform(FormMessage::Record, ZelDS);
}

// The base class sees each message first. Results set below therefore replace what it left in
// message.Result.
void TBasisZelForm::WndProc(TMessage& message) {
    TForm::WndProc(message);
    switch (message.Msg) {
        case FormMessage::Focus: {
            // The message carries a handle instead of a pointer, because the control may be gone
            // by the time the message arrives.
            auto* control = ObjectOf<TWinControl>(qint32(message.WParam));
            // A focus change made by the program does not raise OnChangedFocus. Setting the flag
            // to true afterwards also switches the event on for forms made with DilCreate.
            focusOk_ = false;
            if (control && control->CanFocus() && !control->Focused()) control->SetFocus();
            focusOk_ = true;
            return;
        }
        // The slot is emptied before the call, so the called procedure can itself use CallLater
        // without its new request being lost.
        case FormMessage::CallLater: return std::exchange(pendingCall, {})(this);
        case FormMessage::AfterShow:
            // Without a valid session a modal form is cancelled through ModalResult, so that
            // ShowModal returns to its caller; other forms are released. Report runs skip the
            // check.
            if (!IsFromRaporCalistir() && !CheckUserSession())
                return IsModal() ? void(ModalResult = mrCancel) : Release();
            if (IsWebDesktopStyle() && BorderStyle() != bsNone) StayInsideHost();
            BringToFront();
            DoFormReady();
            if (Showing()) WriteDebugInfo(u"Open Form"_s, Caption());
            return;
        case FormMessage::WindowMenu: return AddWindowCommands();
        case WM_SYSCOMMAND: return RunWindowCommand(int(message.WParam));
        case FormMessage::Clipboard: return DoClipboardCommand(ClipboardCommand(message.WParam));
        case FormMessage::Reference: message.Result = HandleOf(this); return;
        // WParam selects the question. For an unknown one the result stays as the base class left
        // it.
        case NumberFormatMessage:
            if (message.WParam == AsksWhetherProgramIsSet) message.Result = IsLocalMdlPrgNo();
            if (message.WParam == AsksForProgram) message.Result = program_;
            if (message.WParam == AsksForModule) message.Result = module_;
            return;
        default: return;
    }
}

// --- Components and their values ---

void TBasisZelForm::SetImportDataFlag(bool value) {
    FormData.SetData(u"ImportDataFlag"_s, value);
    const TBasGFrmDM* module = GetMainForm();
    if (module && module->GlobInQ()) module->GlobInQ()->isDataImporting = value;
}

Variant TBasisZelForm::GetFormReference() { return HandleOf(this); }

Variant TBasisZelForm::GetData(int key) const {
    constexpr int captionKey = 12;
    constexpr int customMenuKey = 13;
    // This key is answered with an explicit false, while an unknown key gets an empty Variant.
    constexpr int noKey = 15;
    switch (key) {
        case captionKey: return Caption();
        case customMenuKey: return SupportCustomMenu();
        case noKey: return false;
        default: return {};
    }
}

QString TBasisZelForm::GetComponentDisplayName(const TComponent& component) const {
    // A form goes by its class name, which FindFormComponent accepts in turn, so the returned name
    // leads back to the form.
    return dynamic_cast<const TForm*>(&component) ? component.ClassName() : component.Name();
}

// Text is used only if the caption is missing or blank. A TButton with the caption "&Save" gives
// "Save(TButton)"; a control with neither text gives an empty string.
QString TBasisZelForm::GetControlDisplayText(const TComponent& control) const {
    QString text;
    for (const QStringView property : {u"Caption", u"Text"})
        if (text.trimmed().isEmpty() && IsPublished(&control, property))
            text = PropertyValue(&control, property).ToText();
    if (text.trimmed().isEmpty()) return {};
    return text.remove(u'&') + u'(' + control.ClassName() + u')';
}

TComponent* TBasisZelForm::FindFormComponent(const QString& name) {
    return SameName(name, ClassName()) ? this : FindComponent(name);
}

// The whole name is tried first. For "Frame1.Edit1" the loop then runs once: it finds Frame1 on
// the form and looks for Edit1 among its components. A name without a dot skips the loop and gives
// null.
TComponent* TBasisZelForm::GetComponentByNameEx(const QString& ACntrlName) {
    if (TComponent* whole = FindFormComponent(ACntrlName)) return whole;
    const QStringList parts = ACntrlName.split(u'.');
    for (qsizetype i = 0; i + 1 < parts.size(); ++i)
        if (const auto* holder = dynamic_cast<TWinControl*>(FindFormComponent(parts[i])))
            if (TComponent* found = holder->FindComponent(parts[i + 1])) return found;
    return nullptr;
}

std::vector<TComponent*> TBasisZelForm::GetComponents() const {
    std::vector<TComponent*> components;
    // The lambda receives itself as an argument in order to recurse, and it lists an owner before
    // the components it owns.
    const auto add = [&](const auto& self, const TComponent& owner) -> void {
        for (int i = 0; i < owner.ComponentCount(); ++i) {
            components.push_back(owner.Component(i));
            self(self, *owner.Component(i));
        }
    };
    add(add, *this);
    // The stable sort keeps components of the same class in the order in which they were
    // collected.
    std::stable_sort(components.begin(), components.end(), [](const TComponent* a, const TComponent* b) {
        return QString::localeAwareCompare(a->ClassName(), b->ClassName()) < 0;
    });
    return components;
}

// --- Records ---

bool TBasisZelForm::HasUnsavedInput() {
    // Looks at queries through the data sources, including those inside frames, because
    // GetComponents also goes through nested owners.
    return std::ranges::any_of(GetComponents(), [this](TComponent* component) {
        const auto* source = dynamic_cast<TDataSource*>(component);
        auto* query = source ? dynamic_cast<TXQuery*>(source->DataSet()) : nullptr;
        // If a dialog edits the record of another form, that form asks about unsaved input.
        const bool isOwn = query && (query->Owner() == this || query->Owner() == source->Owner());
        // The leading colons select the free function for one query; without them the name would
        // mean this method.
        return isOwn && ::HasUnsavedInput(*query);
    });
}

QStringList TBasisZelForm::GetLogKeyData() const {
    const std::optional<LockMapping> mapping = FindLockMapping(module_, program_);
    // Only components owned directly by the form are searched. The first query whose table the
    // mapping covers decides: if it is closed, empty or inserting, the search ends without a key.
    // With two columns holding "A01 " and "5", the result is "A01" and "5".
    for (int i = 0; mapping && i < ComponentCount(); ++i) {
        const auto* const query = dynamic_cast<TXQuery*>(Component(i));
        if (!query || !mapping->Covers(query->TableName)) continue;
        if (!query->Active() || query->State() == TDataSetState::Insert || query->IsEmpty()) break;
        QStringList key;
        for (const QString& column : mapping->columns) key.append(query->FieldByName(column)->AsString().trimmed());
        return key;
    }
    return {QString()};
}

bool TBasisZelForm::CheckLockBtnEnable() {
    const QString key = JoinLinkData(GetLogKeyData());
    TXQuery query(nullptr);
    // An empty key counts as not locked, and the database is not asked.
    const bool locked =
        !key.isEmpty() &&
        query.RecSQL(Sql(u"SELECT USERID FROM LOCKEDDATAMAS WHERE MODUL_NO=%1 AND PROGRAM_NO=%2 AND KEYDATA=%3",
                         GetSessionModulNo(), GetSessionProgramNo(), key));
    ChangeCaptionForLock(locked);
    // The query is read only if a lock was found, since otherwise it holds no record. If user 7
    // holds the lock, user 7 gets true and another user gets false.
    return !locked || query.FieldByName(u"USERID")->AsInteger() == Session().Zelvar_User();
}

void TBasisZelForm::ChangeCaptionForLock(bool pLocked) {
    const QString mark = u' ' + GetTextById(LockedText, FrameworkTexts);
    // The old mark is removed before a new one is added, so repeated calls do not pile up marks.
    // With the mark " X", a locked "Order X" becomes "Order" and then "Order X" again, and the
    // caption is not set anew.
    const QString caption = RemoveText(mark, Caption()) + (pLocked ? mark : QString());
    if (caption != Caption()) SetCaption(caption);
}

#include "moc_basis_zel_form.cpp"
