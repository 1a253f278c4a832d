#pragma once

#include "module/records/ozelpar_form.form.h"
#include "module/shell/table_editor_form.h"

// The settings of the company's calculation. Most are in its row of KODPRM, on which the navigator works. Settings that
// change from month to month are stored with the month's legal parameters, and the amounts of the minimum wage support
// in the company's row of the month. One save stores all three.
class TOzelparForm : public TTableEditorForm, public TOzelparFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void OzPar_dsDataChange(TObject* Sender, TField* Field);
    void MonthlySwitchChange(TObject* Sender);
    void YEDEK6Click(TObject* Sender);

    void GolgeTextEnter(TObject* Sender);
    void BtnTamamClick(TObject* Sender);
    void BtnIptalClick(TObject* Sender);
    void Qu_OzParBeforePost(TObject* Sender);
    void Qu_OzParAfterPost(TObject* Sender);

private:
    std::vector<std::pair<TCheckBox*, QString>> MonthlyBoxes() const;  // with their columns
    void ShowMonthlySwitches();
    void CompleteValue(const TField& field, Variant& value) const;
    void EnableSixthDay();

    void Save();
    QString CheckedMonthlyAssignments();
    void StoreMonthlySwitches();

    QString monthlyAssignments_;  // for the save that is running; empty without the right for the month
    bool hasMonthRow_ = false;
    bool keepsLeaveItself_ = true;
    bool isShowingSwitches_ = false;
};
