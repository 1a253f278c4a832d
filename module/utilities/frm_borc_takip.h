#pragma once

#include <functional>

#include "module/common/months.h"
#include "module/entry/debts.h"
#include "module/shell/table_editor_form.h"
#include "module/utilities/frm_borc_takip.form.h"

// Program 224: what an employee owes the company, and by which instalments the payroll takes it back.
class TFRM_BorcTakip : public TTableEditorForm, public TFRM_BorcTakipComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void cbSiraAmacliClick(TObject* Sender);
    void BTN_RehSicilClick(TObject* Sender);
    void EDT_SicilChange(TObject* Sender);
    void EDT_SicilExit(TObject* Sender);
    void DS_BorcTakipDataChange(TObject* Sender, TField* Field);
    void EDT_KesintiExit(TObject* Sender);
    void EDT_BorcTarihExit(TObject* Sender);
    void EDT_OdemeAyExit(TObject* Sender);
    void XQ_BorcTakipBeforePost(TObject* Sender);
    void XQ_BorcTakipAfterPost(TObject* Sender);
    void XQ_BorcTakipBeforeDelete(TObject* Sender);
    void XQ_BorcTakipAfterDelete(TObject* Sender);
    void XGWriteData(int Row);
    void XGDblClick(TObject* Sender);
    void btnTahsilatClick(TObject* Sender);
    void EDT_GolgeEnter(TObject* Sender);

private:
    void EnableFields();
    void ShowDebtBalance();
    void ShowStoredDebt();
    YearMonth MonthOfDebt() const;
    void SetFirstPayment(YearMonth month);
    bool HasAccount() const;
    void FinishChange(const DebtAccount& account, const std::function<void()>& change);
    void RefusePostponement(const TDataSet& stored);
    void SaveCollected();
    void OfferLowerInstalment(const DebtAccount& account, double owedBefore);

    QString employee_;  // whose debts are shown
    bool correctsCollected_ = false;
    int storedDeduction_ = 0;     // of the debt that is shown; 0 for a new one
    DebtAccount changedAccount_;  // of the debt that is being stored or deleted
    int previousDeduction_ = 0;   // deduction that this debt had before; 0 if it stays the same
    bool changesAccount_ = false;
    bool changesAmount_ = false;
    double owedBefore_ = 0;
};
