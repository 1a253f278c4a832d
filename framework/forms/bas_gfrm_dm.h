#pragma once

#include <array>

#include "framework/forms/bas_gfrm_dm.form.h"
#include "platform/components/data_module.h"
#include "platform/controls/keys.h"

class TBasisZelForm;
class TDataSource;
class TNavButton;
class TStatusBar;
class TToolButton;
class TXQuery;

// The buttons of the navigator. Messages contain these numbers.
enum NavigatorButton {
    NavFirst = 0,
    NavPrior = 1,
    NavNext = 2,
    NavLast = 3,
    NavInsert = 4,
    NavDelete = 5,
    NavPost = 6,
    NavCancel = 7,
    NavUser = 8,
    NavLastValue = 9,
    NavLog = 10,
    NavTag = 11,
    NavLink = 12,
    NavLock = 13,
    NavImport = 14,
    NavDataVis = 15,
    NavButtonCount = 16,
};

// Record operations. A message tells a form to run one of them, or that it was run.
enum TZelDS : quint8 {
    zdsFirst = 0,
    zdsLast = 1,
    zdsNext = 2,
    zdsPrior = 3,
    zdsInsert = 4,
    zdsCancel = 5,
    zdsPost = 6,
    zdsDelete = 7,
};

// The new states of the first eight buttons: disabled, enabled or unchanged.
enum class Nav : quint8 { Off, On, Keep };
using NavStates = std::array<Nav, 8>;

// What all forms of a module share: the program menu, the navigator with the data set that it moves through, and the
// list of open forms. The host sends its messages here. Each module derives its own class.
class TBasGFrmDM : public TDataModule, public TBasGFrmDMComponents {
    Q_OBJECT
    Q_PROPERTY(TStatusBar* StatusBar1 READ StatusBar1)
    Q_PROPERTY(TNavButton* IlkBtn READ IlkBtn)
    Q_PROPERTY(TNavButton* PriorBtn READ PriorBtn)
    Q_PROPERTY(TNavButton* NextBtn READ NextBtn)
    Q_PROPERTY(TNavButton* LastBtn READ LastBtn)
    Q_PROPERTY(TNavButton* InsertBtn READ InsertBtn)
    Q_PROPERTY(TNavButton* DeleteBtn READ DeleteBtn)
    Q_PROPERTY(TNavButton* PostBtn READ PostBtn)
    Q_PROPERTY(TNavButton* CancelBtn READ CancelBtn)
    Q_PROPERTY(TNavButton* UserInfoBtn READ UserInfoBtn)
    Q_PROPERTY(TNavButton* LinkBtn READ LinkBtn)
    Q_PROPERTY(TToolButton* parbtn MEMBER parbtn)
    Q_PROPERTY(TToolButton* OrtakRefRehBtn MEMBER OrtakRefRehBtn)
    Q_PROPERTY(TToolButton* AboutBtn MEMBER AboutBtn)
    Q_PROPERTY(TToolButton* F2RehberBtn MEMBER F2RehberBtn)
    Q_PROPERTY(TNotifyEvent OnRehber MEMBER OnRehber)

public:
    // With `ACreateForOnlyGetMenu` it is created only for its menu and has no forms.
    explicit TBasGFrmDM(int AModulno = -1, bool ACreateForOnlyGetMenu = false);
    ~TBasGFrmDM() override;

    int ZelvarModul() const { return module_; }
    virtual void SetZelvarModul(int module) { module_ = module; }
    bool CreateForOnlyGetMenu() const { return onlyMenu_; }
    bool FromRaporCalistir = false;  // a report template runs a form without showing it
    qint32 Handle();

    // --- Forms ---

    // Each form adds itself to this list while it is open.
    void AddOpenForm(TBasisZelForm& form);
    void RemoveOpenForm(TBasisZelForm& form);
    const std::vector<TBasisZelForm*>& OpenFormList() const { return openForms_; }
    TBasisZelForm* GetActiveForm() const;         // the form last reported to the host; null if it has been closed
    TBasisZelForm* GetActiveOnSorguForm() const;  // the form opened last; raises EListError if none is open
    bool CloseOpenedForm();
    void PostActiveZelvarModul();
    void PostActiveZelvarForm(qint32 form);

    TStatusBar* StatusBar1() const { return statusBar_; }
    // Shows a text in the status bar while work is being done. `Bitti` says that it is done.
    void Status_Yaz(const QString& text, bool Bitti);
    void YazStatusBar(const QString& text);
    void NotifyDataForPlugins(int eventId, const QString& data);
    // Opens the look-up of the shared library. The chosen value is stored as the thread's last value.
    TNotifyEvent OnRehber;
    void DoOnF2rehber(TObject* Asender);

    // --- Navigator ---

    // Connects the navigator's buttons to the records of a form. The source's data set must be a TXQuery. The names say
    // which operations the form does not allow.
    void SetDS(TDataSource* DSName);
    void SetDSNotDelete(TDataSource* DSName);
    void SetDSNotInsert(TDataSource* DSName);
    void SetDSOnlyIzle(TDataSource* DSName);
    void SetParamDS(TDataSource* DSName);
    // For a form that handles the buttons itself.
    void SetCustomDS(TComponent* Aowner, const std::vector<int>& ButtonEnabledValue = {});
    void ResetDS();

    // Enable and disable the buttons after the state of the data set has changed.
    void ZelButonSet();
    void ZelButonSetNotDelete();
    void ZelButonSetOnlyPost();
    void ZelButonSetParam();
    void ZelButonSetNotInsert();
    void ZelButonSetOnlyIzle();
    void DBButonlari(const NavStates& states);

    TNavButton* GetButton(int kind) const { return buttons_.at(size_t(kind)); }
    TNavButton* IlkBtn() const { return GetButton(NavFirst); }
    TNavButton* PriorBtn() const { return GetButton(NavPrior); }
    TNavButton* NextBtn() const { return GetButton(NavNext); }
    TNavButton* LastBtn() const { return GetButton(NavLast); }
    TNavButton* InsertBtn() const { return GetButton(NavInsert); }
    TNavButton* DeleteBtn() const { return GetButton(NavDelete); }
    TNavButton* PostBtn() const { return GetButton(NavPost); }
    TNavButton* CancelBtn() const { return GetButton(NavCancel); }
    TNavButton* UserInfoBtn() const { return GetButton(NavUser); }
    TNavButton* LinkBtn() const { return GetButton(NavLink); }
    // The module, or the host that shows these buttons, decides what they do.
    TToolButton* parbtn = nullptr;
    TToolButton* OrtakRefRehBtn = nullptr;
    TToolButton* AboutBtn = nullptr;
    TToolButton* F2RehberBtn = nullptr;
    TXQuery* GlobInQ() const { return query_; }
    bool IsCustomDsUsage() const { return customDs_; }
    void UpdateLockButtonEnabled();
    bool CheckAndGetLogButtonEnabled() const;
    bool CheckAndGetTagButtonEnabled() const;
    bool CheckAndGetLockButtonEnabled(TBasisZelForm* form) const;
    bool CheckAndGetDataImportButtonEnabled(const TBasisZelForm* form) const;
    void NavButtonClick(TObject* sender);
    // Handles the keys that all forms of the module share.
    void OnChildFormKeyDown(quint16& key, TShiftState shift, TBasisZelForm& form);

    void AfterConstruction() override;
    void BeforeDestruction() override;
    void WndProc(TMessage& message) override;

protected:
    // Called after the components have been created. Derived modules add their own steps.
    virtual void DataModuleCreate();
    void Notification(TComponent* component, Operation operation) override;

private:
    void ApplyMachineDateFormat() const;
    void ReplaceCaptions();
    void AddDynamicProgramItems();
    void AddFreeReportItems();
    void OpenSpecialLookup(int number, TComponent* form) const;

    void CreateNavigator();
    void LoadMappings();
    void Bind(TDataSource* source);
    void SetQuery(TXQuery* query);
    bool HasAuditFields() const;
    void ShowAuditFields() const;
    bool IsOpen() const;
    bool IsBrowsing() const;
    bool IsEditing() const;
    void ShowNavigatorOf(TComponent* owner) const;
    void RunRecordCommand(int kind, TBasisZelForm* form, bool actsOnQuery = true);
    bool NavigatesRecordsOf(const TBasisZelForm& form) const;
    void RequestSearch(bool withAlt) const;
    void PluginNotify(TXQuery* query, int eventId);
    void MasterValuesChanged(TObject* sender);

    int module_;
    bool onlyMenu_;
    std::vector<TBasisZelForm*> openForms_;  // in the order in which they were opened
    qint32 activeForm_ = 0;
    TStatusBar* statusBar_ = nullptr;

    std::array<TNavButton*, NavButtonCount> buttons_{};
    TXQuery* query_ = nullptr;  // not owned
    bool customDs_ = false;
    QStringList logMapping_, tagMapping_, lockMapping_;  // programs that have the log, tag or lock button
};

// Finds the data module of a form.
class TZelvarMainFormDispatcher {
public:
    // Returns the control's owner if that is a data module, else the one that this thread created last. Null if there
    // is none.
    static TBasGFrmDM* GetBasGFrm(const TComponent* control);
};
