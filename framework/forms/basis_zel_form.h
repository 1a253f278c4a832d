#pragma once

#include "framework/forms/focus_color.h"
#include "framework/forms/zel_form_data.h"
#include "framework/forms/zelvar_data_bridge.h"
#include "framework/grids/grid_form.h"
#include "platform/controls/form.h"
#include "platform/runtime/date_time.h"

class IZelvarScheduleTask;
class TBasGFrmDM;
class TMenuItem;
class TPopupMenu;
class TStringList;
class TZelvarFormNavigator;

// A record as it is printed with the user's designs: their kind, and what they find it by.
struct PrintDesign {
    int kind = 0;
    QString key;
};

// The commands of the window menu, as they come with WM_SYSCOMMAND. Some have no item: other libraries send them.
enum WindowCommand : int {
    wcSecurity = 1035,
    wcScriptDesigner = 1077,
    wcKeyControls = 1101,
    wcVoucher = 1104,
    wcLookupCondition = 1108,
    wcProgramOfModule = 1109,
    wcOperationType = 1113,
    wcCurrency = 1114,
    wcNavigator = 1115,
    wcPrintList = 1118,
    wcUnitName = 1119,
    wcTags = 1120,
    wcLookupWizard = 1121,
};

// As it comes with its message.
enum class ClipboardCommand { Cut, Copy, Paste, Undo };

// Every window of a module. It knows the program that it serves, stays above the host's window, is known to the data
// module of its module while it is open, and tells the host what becomes of it.
//
// Make it with CreateComponent<TMyForm>(owner, module, program). Without an owner it belongs to the thread's data
// module; a number of -1 is the one that the session works in.
class TBasisZelForm : public TForm, public IZelvarDataBridge, public IGridForm {
    Q_OBJECT
    Q_PROPERTY(bool CanDoSaveFormLayout MEMBER CanDoSaveFormLayout)
    Q_PROPERTY(bool CreateDesktopTaskBarButton MEMBER CreateDesktopTaskBarButton)
    Q_PROPERTY(bool EnableDragDropExcelImport READ EnableDragDropExcelImport WRITE SetEnableDragDropExcelImport)
    Q_PROPERTY(bool EnableDbNavigationMenu READ EnableDbNavigationMenu WRITE SetEnableDbNavigationMenu)
    Q_PROPERTY(TNotifyEvent OnZelScrSys_FormAcilis MEMBER OnZelScrSys_FormAcilis)
    Q_PROPERTY(TNotifyEvent OnZelScrSys_FormKapanis MEMBER OnZelScrSys_FormKapanis)
    Q_PROPERTY(TNotifyEvent OnZelFormIsReady MEMBER OnZelFormIsReady)
    Q_PROPERTY(TOnChangedFocus OnChangedFocus MEMBER OnChangedFocus)

public:
    using TOnChangedFocus = Event<TWinControl* /*old*/, TWinControl* /*new*/>;

    explicit TBasisZelForm(TComponent* AOwner = nullptr, int prmZelMdlNo = -1, int prmZelPrgNo = -1);
    ~TBasisZelForm() override;
    // Shows the texts of another module: that of this place in the suite's order.
    template <class Form>
    static Form* DilCreate(TComponent* AOwner, int FormLangNo, int prmZelPrgNo, int prmZelMdlNo) {
        auto form = std::make_unique<Form>(AOwner, prmZelMdlNo, prmZelPrgNo);
        form->UseTextsOf(FormLangNo);
        form->AfterConstruction();
        return form.release();
    }

    // --- Program ---

    int ZelMdlNo() const { return module_; }
    int ZelPrgNo() const { return program_; }
    void SetModAndPrgNo(int module, int program);
    bool IsLocalMdlPrgNo() const { return module_ != -1 && program_ != -1; }
    void SetLocalMPNoToGlobal() const;
    virtual int GetSessionModulNo() const;
    virtual int GetSessionProgramNo() const;
    int ZelvarModul() const { return textModule_; }  // whose texts it shows; -1 for the running one
    virtual void SetZelvarModul(int module) { textModule_ = module; }
    TBasGFrmDM* GetMainForm() const;
    bool IsFromRaporCalistir() const;

    // --- Look ---

    static constexpr int UntouchedTag = -9999;  // of a component that keeps its texts and its widths
    // Gives all components the texts whose numbers they carry in Tag, in the language of the session.
    void DilDegistir();
    // Of all controls below one, but for those that keep their own look.
    static void ChangeUIFont(TWinControl& WCtrl, const QString& PrmFontName);
    static void ApplyFontToControl(TControl& Control, const QString& FontName, int Charset = -1);
    void SetDesktopPropertyRules(TObject& AComponent) const;  // its caption in capitals, where those are wanted
    static void SetDesktopPropertyRules(TComponent& AComponent, QStringView APropName, const Variant& ANewValue);
    int GetColWithForDeskTop(const QString& Text, int Width) const;  // of a column, so that its title is seen whole
    bool ForceToUpperCase = false;
    bool DesktopTemaEnabled = false;  // the user chose a visual style
    bool CanDoFontChange = true;

    // --- Host ---

    qint32 HostExeMainFormHandle() const { return hostWindow_; }
    int MainFormHEIGHT() const;
    int MainFormWidth() const;
    TWindowState MainFormWindowsState() const;
    QSize HostConstraints() const { return hostConstraints_; }  // the room that the host had when the form came
    void CallDesktopEvent(int eventType);
    void MasterFieldValuesChanged();
    bool isSchedulerForm() const;
    // Hands a task to the host, which may want the form closed then.
    void GenerateSchedulerTask(TObject* ASchedulerTask);
    static bool isCntrlPressed() { return CurrentShiftState().ctrl; }
    virtual void NotifyHostModalState(bool begins);
    TModalResult ShowModal() override;

    // --- Commands ---

    virtual void DoClipboardCommand(ClipboardCommand Kind);  // in the active control
    void DrawZelvarSystemMenu();
    virtual bool IsScriptEnabled() const;

    // --- Work for later ---

    void ZelFormFocus(TWinControl* control);  // when the events under way are done
    // One call is kept for the whole program; a later one takes its place.
    void CallLater(TNotifyEvent CallProc);
    // Asks this form, or the active one, to act on its records, or tells it that it was done.
    void ZelDSMes(int ZelDS, bool IsSelf);

    // --- Values ---

    TZelFormData FormData;
    TStringList& FormKeyControls() const { return *keyControls_; }  // names of controls
    bool ZFDUygulanacak() const { return FormData.GetData(u"ZFDUygulanacak"_s).ToBool(); }
    void SetZFDUygulanacak(bool value) { FormData.SetData(u"ZFDUygulanacak"_s, value); }
    bool ScriptUygulanacak() const { return FormData.GetData(u"ScriptUygulanacak"_s).ToBool(); }
    void SetScriptUygulanacak(bool value) { FormData.SetData(u"ScriptUygulanacak"_s, value); }
    bool SupportCustomMenu() const { return FormData.GetData(u"ScriptSupportCustomMenu"_s).ToBool(); }
    void SetSupportCustomMenu(bool value) { FormData.SetData(u"ScriptSupportCustomMenu"_s, value); }
    bool ApplyZelvarTheme() const { return FormData.GetData(u"ApplyZelvarTheme"_s).ToBool(); }
    void SetApplyZelvarTheme(bool value) { FormData.SetData(u"ApplyZelvarTheme"_s, value); }
    QString OrtakIslemTipi() const { return FormData.GetData(u"OrtakIslemTipi"_s).ToText(); }
    void SetOrtakIslemTipi(const QString& value) { FormData.SetData(u"OrtakIslemTipi"_s, value); }
    // While data is imported the form cannot be closed, and its query knows.
    bool ImportDataFlag() const override { return FormData.GetData(u"ImportDataFlag"_s).ToBool(); }
    void SetImportDataFlag(bool value);

    // Rules for controls that the form enables and disables itself; the first one for a control holds.
    void AddControlRule(const TZFDRule& rule);
    // Whether a control that the form wants to enable or disable will be enabled.
    bool SetZelvarVCLEnabled(const TControl& control, bool active) const;

    Variant GetFormReference() override;
    Variant GetData(int key) const override;
    void SetData(int /*key*/, const Variant& /*value*/) override {}
    QString GetComponentDisplayName(const TComponent& component) const override;
    QString GetControlDisplayText(const TComponent& control) const override;
    TComponent* FindFormComponent(const QString& name) override;
    Variant GetChildComponentDispatch(const QString& name) override;
    Variant GetComponentDispatch(TComponent* component) override;
    static inline Variant (*WrapForScripts)(TComponent*) = nullptr;  // the script host, which stands above, sets it
    bool InheritsFromClassOf(const TComponent& component, const TComponent& other) const override;
    // The user's own operations, in lines of name=caption. They hang in the form's menu unless the caller shows them.
    void BuildCustomMenu(bool DontAttach, const QString& Lines) override;
    void RemoveCustomMenu() override;
    // By a path of names with dots.
    TComponent* GetComponentByNameEx(const QString& ACntrlName);
    std::vector<TComponent*> GetComponents() const;  // with those that they own, by class

    // Enters values as the user would: {"Controls":[{"Name":…,"Value":…,"PropName":…}]}. Controls that are missing,
    // disabled, hidden or read-only are passed over; what is no entered value raises EDataImportException.
    virtual void SetControlValues(const QString& Json, bool StopAtEmpty);
    // For the suite's form bridge, once it has opened the form for a link. No message leads here.
    void FillFromLink(const QString& json);
    bool isOnAfterLinkExecute = false;

    // --- Records ---

    // In a query that the form shows. It is asked about before the form closes.
    virtual bool HasUnsavedInput();
    // What names the current record: the columns by which the program's records are locked, else one empty text.
    virtual QStringList GetLogKeyData() const;
    virtual bool ValidateLogKeyData() const { return true; }
    // Whether the user may lock or unlock the record; the caption shows that it is locked.
    virtual bool CheckLockBtnEnable();
    void ChangeCaptionForLock(bool pLocked);
    virtual void DataImportWizardShow(const QString& /*Afilename*/) {}  // empty when no file was dropped
    // What the list of designs is opened for; nothing for forms whose record is not printed so.
    virtual std::optional<PrintDesign> BasimListesi() const { return {}; }

    bool CanDoSaveFormLayout = true;
    bool CreateDesktopTaskBarButton = true;
    bool ByPassCreateParams = false;  // stands for itself, not above the host
    bool EnableDragDropExcelImport() const { return takesImportFiles_; }
    void SetEnableDragDropExcelImport(bool enable);
    bool ZelvarMainForm = false;
    bool AutoClosed = false;
    bool EnableDbNavigationMenu() const { return navigatorShown_; }
    void SetEnableDbNavigationMenu(bool show);
    TZelvarFormNavigator* FormNavigator() const { return navigator_; }  // null for forms without records
    // The user may put it away although the form has use for it.
    bool IsNavigatorVisible() const;
    void SetNavigatorVisible(bool visible);
    void ShowNavigatorState(const TBasGFrmDM& module);
    bool ZelFormIsReady() const override { return ready_; }
    const QString& ModulVersion() const { return moduleVersion_; }
    bool ShiftPressed() const { return shiftPressed_; }  // when it was closed

    TNotifyEvent OnZelScrSys_FormAcilis, OnZelScrSys_FormKapanis;
    TOnChangedFocus OnChangedFocus;

    void AfterConstruction() override;
    void BeforeDestruction() override;
    bool CloseQuery() override;
    void WndProc(TMessage& message) override;

protected:
    virtual void InitFormData();
    virtual void DoAfterCreate() {}
    virtual void DoActivateApp(bool /*active*/) {}  // the user came to the program, or left it
    virtual bool CanCreateFormNavigator() const;
    virtual void DoFormReady();
    using LinkValues = std::vector<std::pair<QString, QString>>;  // names of controls, and their values
    virtual void AfterLinkExecute(const LinkValues& /*Values*/) { isOnAfterLinkExecute = true; }
    void FilesDropped(const QStringList& files) override;
    virtual void DoRightToLeft(int InitLevel);

    void ReadState(FormReader& reader) override;
    void CreateWnd() override;
    void CreateParams() override;
    void CreateWindowHandle() override;
    void DoCreate() override;
    void DoShow() override;
    void DoClose(TCloseAction& action) override;
    void Activate() override;
    void Deactivate() override;
    void WindowStateChanged() override;
    void FocusChanged(TWinControl* previous, TWinControl* next) override;
    std::optional<QRect> MaximizedBounds() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;

private:
    void UseTextsOf(int modulePosition);
    void SendDesktopEvent(int kind) const;
    void RegisterAtTaskBar();
    void AddToOpenForms();
    void RemoveFromOpenForms();
    void CheckActiveControl(TWinControl& Control);

    // basis_zel_form_bounds.cpp
    void ApplyHostConstraints();
    void CenterInHost(int margin);
    void StayInsideHost();
    void LimitToHostDesktop();

    // basis_zel_form_look.cpp
    void AdaptDateMasks();
    void AttachLocalDateInputs();
    void ChangeUIFontForDesktop();
    void DoMakeUpperCase();
    void StyleForDesktop(TComponent& component);

    // basis_zel_form_keys.cpp
    void HandleKey(quint16& key, TShiftState shift);
    void HandleControlKey(quint16& key);

    // basis_zel_form_menu.cpp
    void AddWindowCommands();
    void AddNavigatorTools();
    TMenuItem* AddWindowCommand(WindowCommand command, const QString& caption, const QString& image = {});
    void UpdateOperationTypeCaption();
    void RunWindowCommand(int command);

    std::map<QString, bool> controlRules_;  // by names in capitals
    int textModule_ = -1;
    int module_ = -1;
    int program_ = -1;
    qint32 hostWindow_ = 0;
    std::unique_ptr<TStringList> keyControls_;
    TBorderStyle resourceBorder_ = bsSizeable;
    QString moduleVersion_;
    FocusColor focusColor_;
    bool focusOk_ = true;
    bool wasChild_ = false;  // of a desktop whose windows lay inside it
    bool ready_ = false;
    bool activated_ = false;
    bool shiftPressed_ = false;
    TPopupMenu* customMenu_ = nullptr;
    TZelvarFormNavigator* navigator_ = nullptr;
    bool navigatorShown_ = false;
    bool styled_ = false;
    bool takesImportFiles_ = false;
    bool hasWindowCommands_ = false;
    TMenuItem* operationTypeItem_ = nullptr;
    int scriptEngine_ = 0;  // as the script library knows it
    QSize hostConstraints_;
};
