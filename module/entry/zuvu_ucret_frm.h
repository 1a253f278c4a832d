#pragma once

#include "module/engine/lines/changed_month.h"
#include "module/engine/lines/wage_scale.h"
#include "module/entry/zuvu_ucret_frm.form.h"
#include "module/shell/table_editor_form.h"

// Edits the wages of the company's employees: in the employee's row of the current month or, without one, on his card.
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
    // The wage and wage kind before the save that is running, for the e-mail about the change.
    double EskiUcret = 0;
    QString EskiUcretNevi;

private:
    EmployeeMonth Month() const;
    TField& WageField(const QString& column) const;  // of the month or, without one, of the card
    void ShowWageGroup();
    double MinimumWage() const;  // per month, day or hour, as the wage kind says
    void ProposeMinimumWage();
    bool MayAgreeOnNet() const;
    void NotifyOfWageChange();

    std::optional<ChangedMonth> changed_;  // the month that is being saved
    double shownGross_ = 0;
    // The minimum wage, if the window filled it in or the employee is marked as earning it; otherwise 0. If the wage
    // field still holds it when the wage kind changes, it is replaced by the minimum wage of the new kind.
    double proposedWage_ = 0;
};
