#pragma once

#include "platform/controls/panel.h"

class TDBNumber;
class TDataSource;
class TEdit;
class TRehberBtn;
class TXQuery;
class TZelBitButton;
class TZelLabel;

// Shows the business unit and the branch to which a record belongs; -1 stands for all of them. A user who works for the
// whole group can choose any of them. A user at the head office of a business unit can choose its branches. Others have
// only their own branch.
//
// The form says where the user works, calls IsletmeRehberiAyarla and SubeRehberiAyarla once, and passes on the events
// of its query.
class TSubeIsletme : public TPanel {
    Q_OBJECT
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataFieldIsletme READ DataFieldIsletme WRITE SetDataFieldIsletme)
    Q_PROPERTY(QString DataFieldSube READ DataFieldSube WRITE SetDataFieldSube)

public:
    explicit TSubeIsletme(TComponent* owner = nullptr);

    bool Holdingmi = false;  // the user works for the whole group
    bool Merkezmi = false;   // the user works at the head office of a business unit
    qint16 Isletme_Kodu = 0;
    qint16 Sube_Kodu = 0;
    bool Entegre = false;  // records belong to the user's business unit and all its branches

    TDataSource* DataSource() const;
    void SetDataSource(TDataSource* source);
    QString DataFieldIsletme() const;
    void SetDataFieldIsletme(const QString& name);
    QString DataFieldSube() const;
    void SetDataFieldSube(const QString& name);

    void IsletmeRehberiAyarla();
    void SubeRehberiAyarla();
    void AfterOpen() { UpdateBinding(true); }
    void AfterInsert(TXQuery& MainFormQ);
    void AfterDataChange();
    // Returns 0 if the codes are valid, 1 for a wrong business unit and 2 for a wrong branch.
    int BeforePost(const TXQuery& MainFormQ) const;

    TDBNumber* IsletmeKodu() const { return unit_.code; }
    TRehberBtn* IsletmeKoduRhb() const { return unit_.lookup; }
    TEdit* IsletmeKoduAck() const { return unit_.title; }
    TZelLabel* IsletmeKoduLbl() const { return unit_.label; }
    TZelBitButton* IsletmelerdeOrtakBtn() const { return unit_.shareButton; }
    TDBNumber* SubeKodu() const { return branch_.code; }
    TRehberBtn* SubeKoduRhb() const { return branch_.lookup; }
    TEdit* SubeKoduAck() const { return branch_.title; }
    TZelLabel* SubeKoduLbl() const { return branch_.label; }
    TZelBitButton* SubelerdeOrtakBtn() const { return branch_.shareButton; }
    TZelLabel* SubeHaricLbl() const { return exclusions_; }

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    struct CodeGroup {
        TZelLabel* label;
        TDBNumber* code;
        TRehberBtn* lookup;
        TEdit* title;
        TZelBitButton* shareButton;
        QString textOnEnter;  // the code when the edit got the focus

        void SetEnabled(bool enabled);
    };

    CodeGroup AddGroup(const QString& name, int caption);
    bool IsHeadOffice() const { return Holdingmi || Merkezmi; }
    void SetEditStates(bool businessUnit, bool branch);
    void UpdateBinding(bool opening);
    void Bind(TDataSource* source);
    void SetCode(const CodeGroup& group, int code);
    bool ShowBusinessUnit();
    bool ShowBranch();
    void BusinessUnitExit();
    void BranchExit();
    void PickBusinessUnit();
    void PickBranch();
    void ShareWithAllBranches();
    void ShareWithAllBusinessUnits();
    void IntegratedSetup();
    void ShowExclusionForm();

    CodeGroup unit_;
    CodeGroup branch_;
    TZelLabel* exclusions_;
    TDataSource* source_ = nullptr;  // the form's source; the edits get it when its query is open
    QString unitsSeen_;              // SQL conditions for the codes that may be looked up
    QString branchesSeen_;
};
