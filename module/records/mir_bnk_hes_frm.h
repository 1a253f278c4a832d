#pragma once

#include "module/records/mir_bnk_hes_frm.form.h"
#include "module/shell/table_editor_form.h"

// Program 75: the accounts to which an employee is paid, up to four. Employees can't be added or deleted here.
class TMirBnkHesFrm : public TTableEditorForm, public TMirBnkHesFrmComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SicNo_RehClick(TObject* Sender);
    void Sicil_dsDataChange(TObject* Sender, TField* Field);
    void BnkKodExit(TObject* Sender);
    void SubKodExit(TObject* Sender);
    void SubKod_RehClick(TObject* Sender);
    void Qu_SicilBeforePost(TObject* Sender);

private:
    struct Account {
        TDBNEdit* bank;
        TZelEdit* bankName;
        TDBNEdit* branch;
        TRehberBtn* branchLookup;
        TZelEdit* branchName;
        TDBIBANEdit* iban;
        TLabel* ibanLabel;

        // Both return an empty text when there is no code, and nullopt when the code is unknown.
        std::optional<QString> BankName() const;
        std::optional<QString> BranchName() const;
        void CheckBank() const;
        void CheckBranch() const;
    };
    std::array<Account, 4> Accounts() const;
    Account AccountOf(const TObject* control) const;
};
