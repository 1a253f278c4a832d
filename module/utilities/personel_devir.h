#pragma once

#include "framework/data/unsaved_input.h"
#include "module/utilities/ledger_form.h"
#include "module/utilities/personel_devir.form.h"

// Program 25: values that this payroll didn't calculate itself: the premium days of earlier months, and the year's tax
// so far.
class TPersonelDevir : public TLedgerForm, public TPersonelDevirComponents, public FollowingRecords {
    Q_OBJECT

public:
    using TLedgerForm::TLedgerForm;
    bool LoseInputWith(const TXQuery& moved) override;

    void FormCreate(TObject* Sender);
    void sicilay_dsDataChange(TObject* Sender, TField* Field);
    void PlaceChange(TObject* Sender);
    void SayfalarChange(TObject* Sender);
    void CarriedBeforePost(TObject* Sender);
    void CarriedBeforeDelete(TObject* Sender);
    void MonthBeforePost(TObject* Sender);
    void MonthAfterPost(TObject* Sender);
    void golge2Enter(TObject* Sender);

protected:
    void ShowOpenedLedger() override;
    void BindNavigator() override;

private:
    void BindCarriedValues();

    bool findsicilay = false;   // the employee has a row in the shown month
    bool isFollowing_ = false;  // one query is being moved to the other's employee
};
