#pragma once

#include "module/utilities/kartoteks.form.h"
#include "module/utilities/ledger_form.h"

// Program 57: an employee's ledger cards of closed months, and his earnings above the premium ceiling that were carried
// to later months.
class TKartoteks : public TLedgerForm, public TKartoteksComponents {
    Q_OBJECT

public:
    using TLedgerForm::TLedgerForm;

    void FormCreate(TObject* Sender);
    void SayfalarChange(TObject* Sender);
    void kartx_dsDataChange(TObject* Sender, TField* Field);
    void kartxAfterChange(TObject* Sender);
    void xqK5510M80SarkanAfterInsert(TObject* Sender);
    void SarkanKeyExit(TObject* Sender);
    void xqK5510M80SarkanBeforePost(TObject* Sender);
    void golge3Enter(TObject* Sender);

protected:
    void ShowOpenedLedger() override;
    void BindNavigator() override;

private:
    void Toplam_bul();
    void LoadCarriedAmounts();

    std::map<QString, int> newCarriedKey_;  // key of the carried amount that is being added
};
