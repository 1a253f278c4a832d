#pragma once

#include "module/common/months.h"
#include "module/engine/lines/wage_scale.h"
#include "module/entry/zuvu_ucret_frm.form.h"
#include "module/shell/table_editor_form.h"

// The wages of the company's employees. Who has a row of the current month is changed there, the others on their card.
class TZuvuUcretFrm : public TTableEditorForm, public TZuvuUcretFrmComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SicilSourceDataChange(TObject* Sender, TField* Field);
    void SicilaySourceDataChange(TObject* Sender, TField* Field);
    void HRIntGrid_1WriteData(int Row);
    void SicRehBtnClick(TObject* Sender);
    void DOVIZ_CINSI__1Change(TObject* Sender);

    void UcretPopupPopup(TObject* Sender);
    void NetucretClick(TObject* Sender);

    void AsgariUcretliClick(TObject* Sender);
    void UcretNeviClick(TObject* Sender);
    void SicilQBeforePost(TObject* Sender);
    void SicilQAfterPost(TObject* Sender);
    void SicilayQAfterPost(TObject* Sender);

    bool SicilayVar = false;  // the employee has a row of the current month
    TUcret UcretSkala;
    // Of the save under way.
    bool PuantajUpdate = false;
    double EskiUcret = 0;
    QString EskiUcretNevi;

private:
    EmployeeMonth Month() const;
    TField& WageField(const QString& column) const;  // of the month, or its twin on the card
    void ShowWageGroup();
    double MinimumWage() const;  // in the unit of the wage's kind
    void ProposeMinimumWage();
    bool MayAgreeOnNet() const;
    void NotifyOfWageChange();

    double shownGross_ = 0;    // of the month
    double proposedWage_ = 0;  // of the employee who is shown, also when it is stored
};
