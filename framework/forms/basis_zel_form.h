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

// What the user's print designs need for a record: the kind of design, and the key by which it finds the record.
struct PrintDesign {
    int kind = 0;
    QString key;
};

// The commands of the window menu, as they are sent with WM_SYSCOMMAND. Those without a menu item come from other
// libraries.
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

// The values that are sent with FormMessage::Clipboard.
enum class ClipboardCommand { Cut, Copy, Paste, Undo };

// The base class of all windows of a module. A form knows its program and stays above the host's window. While it is
// open, the module's data module lists it. It reports to the host when it is shown, activated, minimised or closed.
//
// Create it with CreateComponent<TMyForm>(owner, module, program). Without an owner it belongs to the thread's data
// module. The number -1 stands for the session's current module or program.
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
    // Creates a form that shows the texts of another module. `FormLangNo` is the position of that module in the suite's
    // order.
    template <class Form>
    static Form* DilCreate(TComponent* AOwner, int FormLangNo, int prmZelPrgNo, int prmZelMdlNo) {
        auto form = std::make_unique<Form>(AOwner, prmZelMdlNo, prmZelPrgNo);
        form->UseTextsOf(FormLangNo);
        form->AfterConstruction();
        return form.release();
    }

    // --- Module and program ---

    int ZelMdlNo() const { return module_; }
    int ZelPrgNo() const { return program_; }
    void SetModAndPrgNo(int module, int program);
    bool IsLocalMdlPrgNo() const { return module_ != -1 && program_ != -1; }
    void SetLocalMPNoToGlobal() const;
    virtual int GetSessionModulNo() const;
    virtual int GetSessionProgramNo() const;
    int ZelvarModul() const { return textModule_; }  // the module whose texts are shown; -1 for the running one
    virtual void SetZelvarModul(int module) { textModule_ = module; }
    TBasGFrmDM* GetMainForm() const;
    bool IsFromRaporCalistir() const;

    // --- Appearance ---

    static constexpr int UntouchedTag = -9999;  // Tag of a component that keeps its texts and column widths
    // Shows the texts of all components in the session's language. The Tag of a component is the number of its text.
    void DilDegistir();
    // Sets the font of all controls below `WCtrl`, except for those that keep their own look.
    static void ChangeUIFont(TWinControl& WCtrl, const QString& PrmFontName);
    static void ApplyFontToControl(TControl& Control, const QString& FontName, int Charset = -1);
    void SetDesktopPropertyRules(TObject& AComponent) const;  // writes its caption in capitals if ForceToUpperCase
    static void SetDesktopPropertyRules(TComponent& AComponent, QStringView APropName, const Variant& ANewValue);
    int GetColWithForDeskTop(const QString& Text, int Width) const;  // a column width at which the title fits
    bool ForceToUpperCase = false;
    bool DesktopTemaEnabled = false;  // the user chose a visual style
    bool CanDoFontChange = true;

    // --- Host ---

    qint32 HostExeMainFormHandle() const { return hostWindow_; }
    int MainFormHEIGHT() const;
    int MainFormWidth() const;
    TWindowState MainFormWindowsState() const;
    QSize HostConstraints() const { return hostConstraints_; }  // space in the host when the form was created
    void CallDesktopEvent(int eventType);
    void MasterFieldValuesChanged();
    bool isSchedulerForm() const;
    // Hands a task to the host. The form closes if the host wants that.
    void GenerateSchedulerTask(TObject* ASchedulerTask);
    static bool isCntrlPressed() { return CurrentShiftState().ctrl; }
    virtual void NotifyHostModalState(bool begins);
    TModalResult ShowModal() override;

    // --- Commands ---

    virtual void DoClipboardCommand(ClipboardCommand Kind);  // for the active edit
    void DrawZelvarSystemMenu();
    virtual bool IsScriptEnabled() const;

    // --- Messages to the form ---

    void ZelFormFocus(TWinControl* control);  // sets the focus after the current events
    // Calls `CallProc` after the current events. The whole program keeps only one such call: a later one replaces it.
    void CallLater(TNotifyEvent CallProc);
    // Tells this form about a record operation (TZelDS). Nothing happens without `IsSelf`.
    void ZelDSMes(int ZelDS, bool IsSelf);

    // --- Components and their values ---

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
    // While data is imported, the form cannot be closed. The navigator's query gets this flag, too.
    bool ImportDataFlag() const override { return FormData.GetData(u"ImportDataFlag"_s).ToBool(); }
    void SetImportDataFlag(bool value);

    // Adds a rule for a control that the form enables and disables itself. Only the first rule for a control counts.
    void AddControlRule(const TZFDRule& rule);
    // Returns whether a control will be enabled if the form wants the state `active`. A rule for the control overrides
    // the form.
    bool SetZelvarVCLEnabled(const TControl& control, bool active) const;

    Variant GetFormReference() override;
    Variant GetData(int key) const override;
    void SetData(int /*key*/, const Variant& /*value*/) override {}
    QString GetComponentDisplayName(const TComponent& component) const override;
    QString GetControlDisplayText(const TComponent& control) const override;
    TComponent* FindFormComponent(const QString& name) override;
    Variant GetChildComponentDispatch(const QString& name) override;
    Variant GetComponentDispatch(TComponent* component) override;
    static inline Variant (*WrapForScripts)(TComponent*) = nullptr;  // set by the script host, which is a layer above
    bool InheritsFromClassOf(const TComponent& component, const TComponent& other) const override;
    // Adds the user's own operations, given as lines of name=caption, to the form's popup menu. With `DontAttach` the
    // caller shows them.
    void BuildCustomMenu(bool DontAttach, const QString& Lines) override;
    void RemoveCustomMenu() override;
    // Finds a component by its name or by a path of names such as "Frame1.Edit1".
    TComponent* GetComponentByNameEx(const QString& ACntrlName);
    std::vector<TComponent*> GetComponents() const;  // also those owned by components, sorted by class

    // Enters values as the user would: {"Controls":[{"Name":…,"Value":…,"PropName":…}]}. Controls that are missing,
    // disabled, hidden or read-only are skipped. A value that the user could not enter raises EDataImportException.
    virtual void SetControlValues(const QString& Json, bool StopAtEmpty);
    // Fills the form with the values of a link. The suite's form bridge calls this after it has opened the form. It
    // cannot be called by a message.
    void FillFromLink(const QString& json);
    bool isOnAfterLinkExecute = false;

    // --- Records ---

    // Whether a query that the form shows has unsaved input. If so, the user is asked before the form closes.
    virtual bool HasUnsavedInput();
    // Returns the values that identify the current record, from the columns by which the program's records are locked.
    // Without them it returns one empty text.
    virtual QStringList GetLogKeyData() const;
    virtual bool ValidateLogKeyData() const { return true; }
    // Whether the user may lock or unlock the record. Also updates the caption, which shows that a record is locked.
    virtual bool CheckLockBtnEnable();
    void ChangeCaptionForLock(bool pLocked);
    virtual void DataImportWizardShow(const QString& /*Afilename*/) {}  // the name is empty if no file was dropped
    // Returns what the list of print designs needs, or nothing if the form's record is not printed with designs.
    virtual std::optional<PrintDesign> BasimListesi() const { return {}; }

    bool CanDoSaveFormLayout = true;
    bool CreateDesktopTaskBarButton = true;
    bool ByPassCreateParams = false;  // an independent window, not above the host's
    bool EnableDragDropExcelImport() const { return takesImportFiles_; }
    void SetEnableDragDropExcelImport(bool enable);
    bool ZelvarMainForm = false;
    bool AutoClosed = false;
    bool EnableDbNavigationMenu() const { return navigatorShown_; }
    void SetEnableDbNavigationMenu(bool show);
    TZelvarFormNavigator* FormNavigator() const { return navigator_; }  // null for forms without records
    // The user may hide the navigator although the form uses it.
    bool IsNavigatorVisible() const;
    void SetNavigatorVisible(bool visible);
    void ShowNavigatorState(const TBasGFrmDM& module);
    bool ZelFormIsReady() const override { return ready_; }
    const QString& ModulVersion() const { return moduleVersion_; }
    bool ShiftPressed() const { return shiftPressed_; }  // whether Shift was held when the form was closed

    TNotifyEvent OnZelScrSys_FormAcilis, OnZelScrSys_FormKapanis;
    TOnChangedFocus OnChangedFocus;

    void AfterConstruction() override;
    void BeforeDestruction() override;
    bool CloseQuery() override;
    void WndProc(TMessage& message) override;

protected:
    virtual void InitFormData();
    virtual void DoAfterCreate() {}
    virtual void DoActivateApp(bool /*active*/) {}  // called when the user switches to this program or away from it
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

    std::map<QString, bool> controlRules_;  // whether a control is enabled, by its name in capitals
    int textModule_ = -1;
    int module_ = -1;
    int program_ = -1;
    qint32 hostWindow_ = 0;
    std::unique_ptr<TStringList> keyControls_;
    TBorderStyle resourceBorder_ = bsSizeable;
    QString moduleVersion_;
    FocusColor focusColor_;
    bool focusOk_ = true;
    bool wasChild_ = false;  // designed as a window inside the desktop's window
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
    int scriptEngine_ = 0;  // its number in the script library
    QSize hostConstraints_;
};
