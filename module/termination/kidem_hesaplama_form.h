#pragma once

#include "module/shell/table_editor_form.h"
#include "module/termination/company_severance.h"
#include "module/termination/kidem_hesaplama_form.form.h"
#include "module/termination/severance_item_page.h"

// Program 68: an employee's severance and notice pay, and the items of his severance wage. The results are not stored,
// only what the clerk sets in their place.
class TKidemHesaplamaForm : public TTableEditorForm, public TKidemHesaplamaFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void KidemHesPageChanging(TObject* Sender, bool& AllowChange);
    void KidemHesPageChange(TObject* Sender);
    void SicilRehClick(TObject* Sender);
    void Kidem_dsDataChange(TObject* Sender, TField* Field);
    void CikisTarExit(TObject* Sender);
    void KidemGridWriteData(int Row);
    void DaysChange(TObject* Sender);
    void DaysExit(TObject* Sender);
    void ChoiceChange(TObject* Sender);
    void KidemBeforePost(TObject* Sender);
    void KidemAfterPost(TObject* Sender);
    void KidemPua_dsStateChange(TObject* Sender);
    void KidemPua_dsDataChange(TObject* Sender, TField* Field);
    void ShareChange(TObject* Sender);
    void TipClick(TObject* Sender);
    void KidemPuaGridWriteData(int Row);
    void KidemPuaBeforePost(TObject* Sender);
    void KidemPuaAfterChange(TObject* Sender);
    void KalemMenuPopup(TObject* Sender);
    void YllkTutarHesapla1Click(TObject* Sender);
    void MenuItem1Click(TObject* Sender);

protected:
    void Activate() override;

private:
    QString Employee() const;
    void Navigate();
    void ReloadList();
    void Calculate();

    std::optional<CompanySeverance> rules_;
    QString shown_;  // number of the employee whose figures are shown
    TDateTime exit_ = 0;
    bool dateWasGiven_ = false;
    Severance pay_;

    std::optional<SeveranceItemPage> items_;
    double YilKacGun = 0;               // days in a year, for the item that is shown
    std::pair<double, double> shares_;  // monthly and daily amount of the item, as they are shown
    bool itemsChanged_ = false;

    bool isShowing_ = false;  // the form fills its controls itself, so their changes are no input
};
