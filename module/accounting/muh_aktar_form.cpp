/*
 * Lets a clerk choose what to transfer to accounting and then starts the transfer company by
 * company. FarkAktarimmi is the central switch: it decides which controls are visible, which
 * companies are taken and whether the options carry a difference month. The OK button checks the
 * input, then the vouchers to be replaced in all chosen companies, and only then transfers
 * anything. During the voucher check, replacedKey_ tells DoGetEntRefKey which voucher is meant.
 * Options reads the controls anew on each call, so the controls must stay filled until the run is
 * over.
 */
#include "module/accounting/muh_aktar_form.h"

#include <QScopedValueRollback>
#include <algorithm>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/accounting/company_books.h"
#include "module/accounting/voucher_transfer.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/running_rights.h"
#include "module/shell/batch_window.h"
#include "module/shell/company_list.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/page_control.h"
#include "platform/controls/standard.h"
#include "platform/controls/status_bar.h"

#include "module/accounting/muh_aktar_form.form.inc"

namespace {

const ProgramForm<TMuhAktar_Form> registration;

constexpr int DifferenceProgram = 234, MonthlyProgram = 5;
constexpr int OtherText = -1488;

}  // namespace

TMuhAktar_Form::TMuhAktar_Form(TComponent* owner, int ModulNo, int ProgNo, bool Farkmi)
    : TPFormChild(owner, ModulNo, ProgNo),
      program_(Farkmi ? DifferenceProgram : MonthlyProgram),
      FarkAktarimmi(Farkmi) {}

TMuhAktar_Form* TMuhAktar_Form::AlterCreate(TComponent* AOwner, int ModulNo, int ProgNo, bool Farkmi) {
    // Set before UserMay is asked and the form is created, because the rights that count are those
    // of this program.
    PayrollSession().SetZelvar_Program(Farkmi ? DifferenceProgram : MonthlyProgram);
    if (UserMay(EditOperation)) EnsureCostDistributionRows();
    return CreateComponent<TMuhAktar_Form>(AOwner, ModulNo, ProgNo, Farkmi);
}

TForm* TMuhAktar_Form::Open(const ProgramStart& start) {
    // The program number alone decides the mode in which the form opens.
    return AlterCreate(start.owner, start.module, start.program, start.program == DifferenceProgram);
}

void TMuhAktar_Form::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    Gider__1->Items()->Append({NameOfKind(Earning), NameOfKind(Allowance), GetIdText(OtherText)});
    Gelir__1->Items()->Append({NameOfKind(Deduction), GetIdText(OtherText)});
    // Needs the filled lists. Options uses the index of Gider__1 to read an array, so it must not
    // stay at -1.
    for (TComboBox* list : {cbAyici, Gider__1, Gelir__1}) list->SetItemIndex(0);
    // Brings the fields for the extra amount in line with the initial state of the check box.
    MasrafClick(Sender);

    const CompanyMonth current = CompanyMonth::Current();
    muhtar->SetText(DateToText(current.LastDay()));
    KulKod->SetText(QString::number(Session().Zelvar_User()));
    nedtFarkYil->SetText(QString::number(current.year));
    nedtFarkAy->SetText(QString::number(current.month));
    // The program for the monthly transfer belongs to another module. A clerk without that module can transfer the
    // current month here.
    Bordro->SetVisible(FarkAktarimmi);
    // The list is filled even if the form opens for a difference payroll, since the clerk can
    // switch to the monthly one with Bordro.
    if (PayrollSession().MerkezMi) ListCompanies(*SirketList, current);
    ShowMode();
}

void TMuhAktar_Form::BordroClick(TObject*) {
    // The first entry of Bordro is the difference payroll. Switching changes the mode but not
    // program_.
    FarkAktarimmi = Bordro->ItemIndex() == 0;
    ShowMode();
}

void TMuhAktar_Form::ShowMode() {
    GrpFark->SetVisible(FarkAktarimmi);
    cbAsgariUcret->SetVisible(!FarkAktarimmi);
    // Keep this condition the same as in SelectedCompanies, or the clerk would tick companies that
    // are not used, or not see those that are.
    GrpSirket->SetVisible(!FarkAktarimmi && PayrollSession().MerkezMi);
}

// Another window may have set its own program in the session meanwhile, so it is set again on each
// activation.
void TMuhAktar_Form::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(program_); }

void TMuhAktar_Form::MasrafClick(TObject*) {
    for (TControl* control : std::initializer_list<TControl*>{Gider__1, LblGider, gider__2, KyReh, Gelir__1, LblGelir,
                                                              Gelir__2, KesReh, DagitTutar, DagitTutar_L})
        control->SetEnabled(Masraf->Checked());
}

void TMuhAktar_Form::detay_rehberClick(TObject*) { PickInto(*HesKod1, WageCodeLookup(CompanyMonth::Current())); }

// Earnings and allowances have names to choose from, the other costs don't.
void TMuhAktar_Form::KyRehClick(TObject*) {
    // The item kind is the list index plus 1, so the second entry opens the lookup for kind 2.
    // This relies on the order in which FormCreate fills the list.
    if (Gider__1->ItemIndex() < Allowance) PickInto(*gider__2, ItemLookup(Gider__1->ItemIndex() + 1));
}

void TMuhAktar_Form::KesRehClick(TObject*) {
    if (Gelir__1->ItemIndex() == 0) PickInto(*Gelir__2, ItemLookup(Deduction));
}

void TMuhAktar_Form::BitBtn1Click(TObject*) { SirketList->CheckAll(true); }
void TMuhAktar_Form::BitBtn2Click(TObject*) { SirketList->CheckAll(false); }
void TMuhAktar_Form::IptalBnClick(TObject*) { Close(); }

QStringList TMuhAktar_Form::SelectedCompanies() const {
    // In difference mode, ticks that were set before the switch are ignored and the current
    // company is the only one.
    return !FarkAktarimmi && PayrollSession().MerkezMi ? CheckedCompanies(*SirketList) : QStringList{CurrentCompany()};
}

TransferOptions TMuhAktar_Form::Options() const {
    // Must have the same order as the entries that FormCreate appends to Gider__1.
    constexpr int expenses[] = {Earning, Allowance, EmployerCost};
    // An unreadable date becomes 0 here instead of failing, so that CheckInput can compare it with
    // NoBookDate.
    TransferOptions options{.wageCode = HesKod1->Text().trimmed(),
                            .date = ParseDate(muhtar->Text()).value_or(0),
                            .maxRounding = yuvbazi->AsFloat(),
                            .usesWorkersPremiumBase = TabanHesap->Checked(),
                            .currentPartOnly = cbAyici->ItemIndex() == 1,
                            .includesMinimumWageSupport = cbAsgariUcret->Checked(),
                            .booksProvisionsSeparately = ProvAyri->Checked()};
    // Stays unset for the monthly transfer, which also skips the month checks in CheckInput. Text
    // that is no number becomes 0, which is refused there as a year before 1900 or a month below
    // 1.
    if (FarkAktarimmi) options.difference = YearMonth{nedtFarkYil->Text().toInt(), nedtFarkAy->Text().toInt()};
    if (!KulKod->Text().trimmed().isEmpty()) options.user = KulKod->AsInteger();
    // Without the tick, the extra amount keeps its default, whatever the disabled fields contain.
    if (Masraf->Checked())
        options.extra = {DagitTutar->AsFloat(),
                         {expenses[Gider__1->ItemIndex()], gider__2->AsInteger()},
                         {Gelir__1->ItemIndex() == 0 ? Deduction : Liability, Gelir__2->AsInteger()}};
    return options;
}

QString TMuhAktar_Form::DoGetEntRefKey() {
    // Set only while MayReplaceVoucherOf asks about a voucher. At other times, the last of the
    // possible keys is used.
    if (!replacedKey_.isEmpty()) return replacedKey_;
    return ReplacedRefKeys(TBordroGlobalQueries(CompanyMonth::Current()).xqPerGenel(), Options()).last();
}

void TMuhAktar_Form::CheckInput() {
    constexpr int wrongYear = 1653, wrongMonth = 1654, wrongDate = 1748;
    const TransferOptions options = Options();
    if (const auto month = options.difference) {
        if (month->year < 1900) Refuse(*nedtFarkYil, wrongYear);
        if (month->month < 1 || month->month > 12) Refuse(*nedtFarkAy, wrongMonth);
    }
    if (options.date <= NoBookDate) Refuse(*muhtar, wrongDate);
    // Without an extra amount, the item numbers don't matter and may stay empty.
    if (options.extra.amount == 0) return;
    // Without the counterpart's item, the extra amount would be booked on the rounding account.
    for (TZelEdit* number : {gider__2, Gelir__2})
        if (number->AsInteger() == 0) Refuse(*number, EmptyFieldText);
}

bool TMuhAktar_Form::MayReplaceVoucherOf(const QString& company) {
    // Lives until the method returns, so the lock check at the end still runs within this company.
    const InCompany inCompany(company);
    const TBordroGlobalQueries parameters(CompanyMonth::Current(company));
    const PConnect_Rec books = CompanyBooks::LoginOf(parameters.xqPerGenel());
    // Without a login there is no voucher to look for, and the company may still take part: its
    // lines are staged even if they can't be posted.
    if (!books) return true;
    // The same right applies to all vouchers that are replaced, so it is checked for one of them, and the clerk is
    // asked once.
    const QStringList keys = ReplacedRefKeys(parameters.xqPerGenel(), Options());
    const auto found =
        std::ranges::find_if(keys, [&](const QString& key) { return FindMuhFisByEntRefKey(key, books).has_value(); });
    // CheckTransferVoucherLock receives the form, not the key, and the form answers with
    // replacedKey_. The rollback clears it again on return, also after an exception. If no voucher
    // exists yet, the last key is checked.
    const QScopedValueRollback asked(replacedKey_, found == keys.end() ? keys.last() : *found);
    return CheckTransferVoucherLock(*this, true, books);
}

void TMuhAktar_Form::TamamBnClick(TObject*) {
    FormActivate(this);
    const BatchEnd end = RunBatch(*this, VoucherTransferJob(), [this](BatchRun& run) {
        CheckInput();
        // The clerk answers all questions before the run begins, so that no other user waits for a lock meanwhile.
        const QStringList companies = SelectedCompanies();
        // A refusal for the third company stops the run before the first two are transferred.
        for (const QString& company : companies)
            if (!MayReplaceVoucherOf(company)) Abort();
        run.ForEachCompany(companies, [&](const QString& company) { MuhasebeAktar(run, company, Options()); });
    });
    // The form stays open if nothing was run, so the clerk can correct the input and try again.
    if (end == BatchEnd::NotRun) return;
    ModalResult = mrOk;
    Close();
}

#include "moc_muh_aktar_form.cpp"
