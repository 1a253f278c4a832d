#pragma once

#include "framework/foundation/sql_text.h"
#include "module/shell/table_editor_form.h"
#include "module/utilities/ledger_form.form.h"

// Base of the windows that edit an employee's ledger cards of one year, a row for each month.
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
    // Derived windows call this in FormCreate instead of EditTable.
    void EditLedger(TKeyEdit& month, TZelvarGrid& list);
    virtual void ShowOpenedLedger() {}  // called when another employee or year is opened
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

// Shows the sum of the worker's and the employer's premium for each insurance branch, in edits named like SGDP_Toplam.
// An edit stays empty when one of the two is missing.
void ShowPremiumTotals(TComponent& form, const TDataSet& card);
