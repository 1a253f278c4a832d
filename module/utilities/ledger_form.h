#pragma once

#include "framework/foundation/sql_text.h"
#include "module/shell/table_editor_form.h"
#include "module/utilities/ledger_form.form.h"

// A window over one employee's ledger cards of one year: a row for each month.
class TLedgerForm : public TTableEditorForm, public TLedgerFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormShow(TObject* Sender);
    void kartxBeforePost(TObject* Sender);
    void sicil_dsDataChange(TObject* Sender, TField* Field);
    void SicilNo_RehClick(TObject* Sender);
    void SicilNoExit(TObject* Sender);
    void YilExit(TObject* Sender);

protected:
    // For FormCreate, in place of EditTable.
    void EditLedger(TKeyEdit& month, TZelvarGrid& list);
    virtual void ShowOpenedLedger() {}  // for another employee or year
    virtual void BindNavigator() {}
    void Navigate(TDataSource& source, bool addsRows = true) const;

    const QString& Employee() const { return employee_; }
    int Year() const { return year_; }
    Raw OfEmployee() const;
    QString CardsOfYearSql() const;
    void Activate() override;

private:
    static void CheckMonth(TKeyEdit& edit, const QString& month);
    void KartxAndSicilay();

    TKeyEdit* month_ = nullptr;
    QString employee_;
    int year_ = 0;
};

// Both shares of each branch of the insurance, in the form's edits named like SGDP_Toplam. Empty where one share is.
void ShowPremiumTotals(TComponent& form, const TDataSet& card);
