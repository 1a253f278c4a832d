/*
 * Edits the bank, branch and IBAN of four accounts on an employee's row in SICIL. Accounts()
 * groups the controls of each account, so that the handlers can treat all four alike, and
 * AccountOf finds the group of the control that raised an event. Codes are looked up in BANKA_ISIM
 * and BANKA_SUBE to show names and to refuse unknown codes, on leaving a field and again for all
 * accounts before posting.
 */
#include "module/records/mir_bnk_hes_frm.h"

#include "module/common/employments.h"
#include "module/shell/iban_edits.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/mir_bnk_hes_frm.form.inc"

namespace {

const ProgramForm<TMirBnkHesFrm> registration;

// Reads the row's field, not the text being typed. An edit without a field gives an empty code.
QString CodeIn(const TDBNEdit* edit) { return edit->Field() ? edit->Field()->AsString().trimmed() : QString(); }

}  // namespace

std::array<TMirBnkHesFrm::Account, 4> TMirBnkHesFrm::Accounts() const {
    // The controls are matched to the members of Account by position, so both orders must stay the
    // same.
    return {{{BnkKod1, BnkKod1_Adi, SubKod1, SubKod1_Reh, SubKod1_Adi, DBIBANEdit1, DBIBANEdit1_L},
             {BnkKod2, BnkKod2_Adi, SubKod2, SubKod2_Reh, SubKod2_Adi, DBIBANEdit2, DBIBANEdit2_L},
             {BnkKod3, BnkKod3_Adi, SubKod3, SubKod3_Reh, SubKod3_Adi, DBIBANEdit3, DBIBANEdit3_L},
             {BnkKod4, BnkKod4_Adi, SubKod4, SubKod4_Reh, SubKod4_Adi, DBIBANEdit4, DBIBANEdit4_L}}};
}

TMirBnkHesFrm::Account TMirBnkHesFrm::AccountOf(const TObject* control) const {
    const std::array<Account, 4> accounts = Accounts();
    // The control must be a bank code, a branch code or a branch button of one of the accounts,
    // because the result is dereferenced. The IBAN edits aren't searched.
    return *std::ranges::find_if(accounts, [&](const Account& account) {
        return control == account.bank || control == account.branch || control == account.branchLookup;
    });
}

std::optional<QString> TMirBnkHesFrm::Account::BankName() const {
    if (CodeIn(bank).isEmpty()) return QString();
    return ReadText(Sql(u"select Bankaisim From BANKA_ISIM Where bankakodu=%1", CodeIn(bank)));
}

std::optional<QString> TMirBnkHesFrm::Account::BranchName() const {
    if (CodeIn(branch).isEmpty()) return QString();
    return ReadText(
        Sql(u"Select SUBEISIM from BANKA_SUBE where bankakodu=%1 and subekodu=%2", CodeIn(bank), CodeIn(branch)));
}

void TMirBnkHesFrm::Account::CheckBank() const {
    // An empty code passes, since BankName then holds an empty text and not nullopt. So an account
    // can stay blank.
    if (!BankName())
        RefuseQuietly(*bank,
                      u"%1 kodlu banka tanımlı değil. Listeden seçiniz ya da 9 numaralı programda tanımlayınız."_s.arg(
                          CodeIn(bank)));
}

void TMirBnkHesFrm::Account::CheckBranch() const {
    if (!BranchName())
        RefuseQuietly(*branch,
                      u"%1 kodlu şube bu bankada yok. Banka kodunu kontrol ediniz ya da şubeyi 10 numaralı programda "
                      "tanımlayınız."_s.arg(CodeIn(branch)));
}

void TMirBnkHesFrm::FormCreate(TObject*) {
    constexpr int ibanText = -4390;
    const bool hasIbans = IsVersionAtLeast4014();
    for (const Account& account : Accounts()) {
        account.ibanLabel->SetCaption(GetIdText(ibanText));
        account.ibanLabel->SetVisible(hasIbans);
        account.iban->SetVisible(hasIbans);
        // The hidden edit is also detached from its field, so that it doesn't refer to an IBAN
        // column.
        if (!hasIbans) account.iban->SetDataField({});
    }
    TStrColumns& columns = *Bank_Grid->StrColumns();
    // Runs backwards, because deleting a column moves the later ones down by one index.
    for (int i = columns.Count() - 1; !hasIbans && i >= 0; --i)
        if (columns.Item(i)->DataField.startsWith(u"IBAN")) columns.Delete(i);
    EditTable({.source = Sicil_ds,
               .select = Sql(u"Select * from SICIL Where ISYERI = %1", CurrentCompany()),
               .list = Bank_Grid,
               .newRow = {{u"ISYERI"_s, CurrentCompany()}},
               .addsRows = false});
}

void TMirBnkHesFrm::SicNo_RehClick(TObject*) {
    constexpr int title = 391;
    TLookup employees = EmployeeLookup();
    employees.columns.pop_back();  // the exit date
    employees.title = GetIdText(title);
    // Leaves out employees whose exit was before the first day of the company's current month.
    employees.restriction =
        Sql(u"ISYERI = %1 AND %2", CurrentCompany(), HasNotLeftBefore(CompanyMonth::Current().FirstDay()));
    PickInto(*SicNo, employees);
}

void TMirBnkHesFrm::Sicil_dsDataChange(TObject*, TField*) {
    Adi->SetText(Text(*Qu_Sicil, u"ADI"));
    Soyadi->SetText(Text(*Qu_Sicil, u"SOYADI"));
    for (const Account& account : Accounts()) {
        // An unknown code shows a blank name, just like an empty one; only the checks tell them
        // apart.
        account.bankName->SetText(account.BankName().value_or(QString()));
        account.branchName->SetText(account.BranchName().value_or(QString()));
    }
}

void TMirBnkHesFrm::BnkKodExit(TObject* Sender) { AccountOf(Sender).CheckBank(); }

// With an unknown branch the user may still go back to the bank, since the bank may be the wrong one.
void TMirBnkHesFrm::SubKodExit(TObject* Sender) {
    if (const Account account = AccountOf(Sender); ActiveControl() != account.bank) account.CheckBranch();
}

void TMirBnkHesFrm::SubKod_RehClick(TObject* Sender) {
    const Account account = AccountOf(Sender);
    // Brings a bank code that is still being typed into the row, where CodeIn reads it for the
    // restriction below.
    Row().UpdateRecord();
    PickInto(*account.branch, {.table = u"BANKA_SUBE"_s,
                               .columns = {{u"SUBEKODU"_s, GetIdText(188)}, {u"SUBEISIM"_s, GetIdText(189)}},
                               .title = GetIdText(191),
                               .restriction = Sql(u"BANKAKODU = %1", CodeIn(account.bank))});
}

// Everything is checked again: the old branch may not belong to a new bank, and an IBAN may have been pasted without
// leaving its field.
void TMirBnkHesFrm::Qu_SicilBeforePost(TObject*) {
    for (const Account& account : Accounts()) {
        // The bank comes before the branch, because a branch code has a meaning only within its
        // bank.
        account.CheckBank();
        account.CheckBranch();
        account.iban->CheckIBANBeforeExit();
    }
}

#include "moc_mir_bnk_hes_frm.cpp"
