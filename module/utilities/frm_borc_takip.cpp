/*
 * Edits the debts of one employee in BORCTAKIP together with the account in BORCTAKIPPH, which
 * belongs to the latest debt of a deduction. Leaving the employee number loads his debts, and
 * moving to another debt loads its account. Before a post or delete, the handlers check the input
 * and keep in members what is about to change. The handlers after it use these members to bring
 * the account in line, finish the save and offer to lower this month's instalment. The flag
 * correctsCollected_ switches the window from entering debts to correcting the collected amount.
 */
#include "module/utilities/frm_borc_takip.h"

#include <QScopeGuard>

#include "framework/data/unsaved_input.h"
#include "framework/foundation/amounts.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/questions.h"
#include "module/shell/item_names.h"
#include "module/shell/moved_period.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "module/utilities/payroll_lines.h"
#include "platform/controls/field_note.h"
#include "platform/runtime/number_text.h"

#include "module/utilities/frm_borc_takip.form.inc"

namespace {

const ProgramForm<TFRM_BorcTakip> registration;

constexpr int NoDeductionText = 1868;

// Works for rows of both BORCTAKIP and BORCTAKIPPH, since they share these three key columns.
DebtAccount AccountOf(const TDataSet& debt) {
    return {Text(debt, u"ISYERI"), Text(debt, u"SICILNO"), Count(debt, u"SIRA_NO")};
}

// Compares with the first day of the current month, so an employee who leaves in the course of
// this month can still be chosen.
QString StillEmployedCondition() {
    const CompanyMonth month = CompanyMonth::Current();
    return Sql(u"ISYERI = %1 AND %2", month.company, HasNotLeftBefore(month.FirstDay()));
}

}  // namespace

void TFRM_BorcTakip::FormCreate(TObject*) {
    // The condition 1 = 2 opens the table without rows. Debts appear once EDT_SicilExit has
    // accepted an employee.
    EditTable({.source = DS_BorcTakip,
               .select = u"SELECT * FROM BORCTAKIP WHERE 1 = 2"_s,
               .list = XG,
               .firstField = EDT_Kesinti});
    Row().AfterOpenOpr = aoInsert;
    Row().AfterInsertOpr = aiInsert;
    Row().AfterUpdateOpr = auNext;
    EnableFields();
}

void TFRM_BorcTakip::FormShow(TObject*) { EDT_Sicil->SetFocus(); }

void TFRM_BorcTakip::EnableFields() {
    const bool entersDebt = !employee_.isEmpty() && !correctsCollected_;
    // A repaid debt whose account has passed to a newer debt has no balance of its own, so its
    // amounts stay closed.
    const bool hasAmounts = IsNewRow() || HasAccount();
    for (TControl* field :
         std::initializer_list<TControl*>{EDT_Kesinti, BTN_RehKesinti, EDT_BorcTarih, EDT_OdemeYil, EDT_OdemeAy,
                                          EDT_Oncelik, cbSiraAmacli, Aciklama1, Aciklama2})
        field->SetEnabled(entersDebt);
    for (TControl* field : std::initializer_list<TControl*>{CBX_OdemeTipi_L, CBX_OdemeTipi, EDT_TopBorc_L, EDT_TopBorc,
                                                            EDT_OranTutar_L, EDT_OranTutar})
        field->SetEnabled(entersDebt && hasAmounts && !cbSiraAmacli->Checked());
    edtAlacakTutar->SetEnabled(correctsCollected_);
    btnTahsilat->SetEnabled(hasAmounts);
    btnTahsilat->SetCaption(correctsCollected_ ? u"Ta&hsilatı Kaydet"_s : u"Ta&hsilatı Düzelt"_s);
}

void TFRM_BorcTakip::cbSiraAmacliClick(TObject*) { EnableFields(); }

// --- The employee ---

void TFRM_BorcTakip::BTN_RehSicilClick(TObject*) {
    TLookup employees = EmployeeLookup();
    // This relies on the exit date being the last column that EmployeeLookup returns.
    employees.columns.pop_back();  // without the exit date
    employees.title = GetIdText(1864);
    employees.restriction = StillEmployedCondition();
    // A picked number takes the same path as a typed one, with the same check and the same loading
    // of debts.
    if (PickInto(*EDT_Sicil, employees)) EDT_SicilExit(EDT_Sicil);
}

void TFRM_BorcTakip::EDT_SicilChange(TObject*) { EDT_MirName->SetText({}); }

void TFRM_BorcTakip::EDT_SicilExit(TObject*) {
    TXQuery card(nullptr);
    if (!card.RecSQL(Sql(u"SELECT SICILNO, ADI, SOYADI FROM SICIL WHERE %1 AND SICILNO = %2",
                         Raw(StillEmployedCondition()), EDT_Sicil->Text().trimmed())))
        RefuseQuietly(*EDT_Sicil, u"Bu sicil numarasıyla çalışan bir personel yok."_s);
    EDT_MirName->SetText(NameOf(card));
    // Leaving the field with the same number must not reload the rows, or a half-entered debt
    // would be lost. While the collected amount is being corrected the reload does take place,
    // because it leads back to entering debts.
    if (Text(card, u"SICILNO") == employee_ && !correctsCollected_) return;
    if (HasUnsavedInput() && !ConfirmDiscardingInput()) {
        // The window still shows the debts of the former employee, so his number is put back
        // before the handler is left.
        EDT_Sicil->SetText(employee_);
        Abort();
    }

    // Both members are set before the rows are shown, because the handler for a row change calls
    // EnableFields, which reads them.
    employee_ = Text(card, u"SICILNO");
    correctsCollected_ = false;
    const EmployeeMonth month = CompanyMonth::Current().Employee(employee_);
    ShowRows(Sql(u"SELECT * FROM BORCTAKIP WHERE %1", month.ConditionOfEmployee()), {{u"ISYERI"_s, month.company},
                                                                                     {u"SICILNO"_s, employee_},
                                                                                     {u"YIL"_s, month.year},
                                                                                     {u"AY"_s, month.month},
                                                                                     {u"ODEMEORTUT"_s, u"O"_s},
                                                                                     {u"TOPBORCTUTAR"_s, 0},
                                                                                     {u"BORCTAK"_s, 0},
                                                                                     {u"ONCELIK"_s, 0},
                                                                                     {u"BORCFAIZ"_s, 0}});
    ShowDebtBalance();
    // Offers the deductions that the employee's account code defines for the current month.
    // Deductions of other account codes don't appear.
    BTN_RehKesinti->LURestriction =
        Sql(u"TIP = 3 AND SIRA_NO IN (SELECT D.SIRA_NO FROM HESAPDET D, SICILAY M WHERE %1 AND %2 AND D.HESAPKODU = "
            "M.HESAPKODU AND D.TIP = 3)",
            month.Condition(u"M"), month.CompanyMonth::Condition(u"D"));
    EnableFields();
    EDT_Kesinti->SetFocus();
}

void TFRM_BorcTakip::ShowDebtBalance() {
    // The field is numeric for the balance and becomes a text field if the query fails, so that it
    // can show the error mark. The type is therefore set again at each call.
    EDT_Bakiye->TypeOfField = TZelEdit::taDouble;
    try {
        EDT_Bakiye->SetText(FloatToText(
            RoundAmount(ReadNumber(Sql(u"SELECT SUM(%1) FROM BORCTAKIPPH WHERE ISYERI = %2 AND SICILNO = %3",
                                       Raw(RestOfDebtSql), CurrentCompany(), employee_)))));
    } catch (const Exception&) {
        EDT_Bakiye->TypeOfField = TZelEdit::taString;
        EDT_Bakiye->SetText(u"!HATA!"_s);
    }
}

// --- A debt ---

void TFRM_BorcTakip::DS_BorcTakipDataChange(TObject* Sender, TField* Field) {
    // A field is passed when a single value changes. The account has to be loaded only when the
    // row as a whole changes.
    if (Field) return;
    // Sender isn't EDT_Kesinti here, so this refreshes the name of the deduction without jumping
    // to a stored debt.
    EDT_KesintiExit(Sender);
    const DebtAccount account = AccountOf(*XQ_BorcTakip);
    // With 0 for a new row, XQ_BorcTakipBeforePost sees whatever deduction is entered as a new
    // account.
    storedDeduction_ = XQ_BorcTakip->State() == TDataSetState::Insert ? 0 : account.deduction;
    // The second condition compares two constants, the key of this debt and that of the latest
    // debt of the deduction. If debts 7 and 12 share a deduction, the query for debt 7 contains 7
    // = 12 and finds nothing, so HasAccount returns false. For debt 12 it finds the account.
    XqBorcTakipPh->RecSQL(Sql(u"SELECT * FROM BORCTAKIPPH WHERE %1 AND %2 = %3", account.Condition(),
                              Count(*XQ_BorcTakip, u"INCKEYNO"), account.LatestDebtKey()));
    // A new debt has no collected amount to correct, so moving to a new row ends the correction.
    correctsCollected_ &= storedDeduction_ != 0;
    EnableFields();
}

void TFRM_BorcTakip::EDT_KesintiExit(TObject* Sender) {
    if (Sender == EDT_Kesinti) ShowStoredDebt();
    EDT_KykmAd->SetText(ItemKey{Deduction, Count(*XQ_BorcTakip, u"SIRA_NO")}.Name().value_or(QString()));
    EDT_KykmAd->Hint = EDT_KykmAd->Text();
}

// A deduction collects one debt at a time. So when the clerk enters the deduction of an open debt, the window shows
// that debt, unless he has already entered an amount for a new one.
void TFRM_BorcTakip::ShowStoredDebt() {
    const DebtAccount account = AccountOf(Row());
    if (!IsNewRow() || account.deduction == 0 || Amount(Row(), u"TOPBORCTUTAR") != 0 || !account.HasOpenDebt()) return;
    // The new row is dropped before the jump, so it can't stay behind as a second debt of this
    // deduction.
    Row().Cancel();
    Row().FindKey({account.LatestDebtKey()});
}

// Returns the month of the debt's date, or the current month for a debt without a date.
YearMonth TFRM_BorcTakip::MonthOfDebt() const {
    const TDateTime date = Row().FieldByName(u"BORCTARIH")->AsDateTime();
    return IsDateSet(date) ? YearMonth::Of(date) : YearMonth(CompanyMonth::Current());
}

void TFRM_BorcTakip::SetFirstPayment(YearMonth month) {
    Row().FieldByName(u"YIL")->SetAsInteger(month.year);
    Row().FieldByName(u"AY")->SetAsInteger(month.month);
}

void TFRM_BorcTakip::EDT_BorcTarihExit(TObject*) {
    // A stored debt keeps its first payment when its date is corrected. For a new debt dated 15
    // March 2024 the first payment becomes 2024/3.
    if (IsNewRow() && IsDateSet(Row().FieldByName(u"BORCTARIH")->AsDateTime())) SetFirstPayment(MonthOfDebt());
}

void TFRM_BorcTakip::EDT_OdemeAyExit(TObject*) {
    // A month such as 0 or 13 is replaced by the month of the debt. The test for unsaved input
    // keeps a mere pass through the field from changing an untouched row.
    if (const int month = Count(Row(), u"AY"); (month < 1 || month > 12) && ::HasUnsavedInput(Row()))
        SetFirstPayment(MonthOfDebt());
}

// The paid-back amount of a debt is added up from the month of the first payment on. So if the first payment moved to a
// later month, an instalment that the current month deducts would be lost.
void TFRM_BorcTakip::RefusePostponement(const TDataSet& stored) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(employee_);
    const auto isDue = [&](const TDataSet& debt) {
        return YearMonth{Count(debt, u"YIL"), Count(debt, u"AY")} <= month;
    };
    // Only a move from a due month to a later one matters. With 2024/5 as the current month, a
    // change from 2024/4 to 2024/6 is checked, but one from 2024/4 to 2024/5 isn't.
    if (!isDue(stored) || isDue(Row())) return;
    const ItemKey item{Deduction, Count(Row(), u"SIRA_NO")};
    // Counts what the current payroll line takes and what earlier parts of the same month have
    // taken.
    const double deducted = ReadLine(month, item).tutar + ReadEarlierParts(month, item).tutar;
    if (deducted > 0)
        Refuse(*EDT_OdemeAy,
               u"Bu ayın puantajında bu borç için %1 kesiliyor. Ödemeyi ertelemeden önce bu kesintiyi 24 "
               "numaralı programda siliniz."_s.arg(FormatFloatText(deducted, AmountDecimals())));
}

// Checks and completes the debt, then records for XQ_BorcTakipAfterPost what the save changes. The
// refusals come before BeginSave, so a refused debt leaves the accounts untouched. The order of
// the corrections matters too, since the later comparisons need a valid first payment.
void TFRM_BorcTakip::XQ_BorcTakipBeforePost(TObject*) {
    if (employee_.isEmpty()) RefuseQuietly(*EDT_Sicil, u"Önce bir sicil numarası giriniz."_s);
    Row().FieldByName(u"BORCFAIZ")->SetAsFloat(0);
    const YearMonth first{Count(Row(), u"YIL"), Count(Row(), u"AY")};
    const bool isDated = IsDateSet(Row().FieldByName(u"BORCTARIH")->AsDateTime());
    // The first payment can't lie before the debt. For a debt of 20 May 2024 with 2024/3 as the
    // first payment, it is moved to 2024/5 without a question.
    if (!IsValidDate(first.year, first.month, 1) || (isDated && first < MonthOfDebt())) SetFirstPayment(MonthOfDebt());
    const DebtAccount account = AccountOf(Row());
    if (account.deduction == 0) Refuse(*EDT_Kesinti, NoDeductionText);
    // Two open debts of one deduction would share one balance. A stored debt can't move to a deduction that has had
    // another debt either, since the balance belongs to the latest debt.
    const bool isNewAccount = account.deduction != storedDeduction_;
    const bool hasEarlierDebt = isNewAccount && account.LatestDebtKey() != 0;
    // A new debt may reuse a deduction whose earlier debt is repaid. A stored debt may move from
    // deduction 5 to 7 only if 7 has never had a debt.
    if (isNewAccount && (account.HasOpenDebt() || (storedDeduction_ != 0 && hasEarlierDebt)))
        Refuse(*EDT_Kesinti,
               u"Personelin bu kesintiyle izlenen bir borcu zaten var. O borcun tutarını artırınız ya "
               "da başka bir kesinti seçiniz."_s);
    // With the letter O the instalment is a percentage, so the limit of 100 doesn't apply to fixed
    // amounts.
    if (Text(Row(), u"ODEMEORTUT") == u"O" && Amount(Row(), u"BORCTAK") > 100)
        Refuse(*EDT_OranTutar, u"Oran 100'den büyük olamaz."_s);
    // What the deduction collected in earlier months repaid the previous debt, so the new one starts in the current
    // month at the earliest.
    const YearMonth current = CompanyMonth::Current();
    if (hasEarlierDebt && YearMonth{Count(Row(), u"YIL"), Count(Row(), u"AY")} < current) SetFirstPayment(current);
    TXQuery stored(nullptr);
    // Row() already holds the new values, so the old ones are read from the table for the
    // comparison. A new debt has no stored row, and the tests of isNewAccount below keep its empty
    // values from being used.
    stored.RecSQL(Sql(u"SELECT * FROM BORCTAKIP WHERE INCKEYNO = %1", Count(Row(), u"INCKEYNO")));
    if (!isNewAccount && HasAccount()) RefusePostponement(stored);
    changesAmount_ = isNewAccount || Amount(stored, u"TOPBORCTUTAR") != Amount(Row(), u"TOPBORCTUTAR") ||
                     IsYes(stored, u"SIRA_AMACLI") != IsYes(Row(), u"SIRA_AMACLI");
    changedAccount_ = account;
    // Stays 0 for a new debt too. It is set only when a stored debt moves to another deduction.
    previousDeduction_ = isNewAccount ? storedDeduction_ : 0;
    // Changes to a repaid debt that has lost its account to a newer one must not touch the
    // account, which now describes the newer debt.
    changesAccount_ = IsNewRow() || HasAccount();
    // Read under the old deduction and before the save, because afterwards the former balance
    // can't be found any more.
    owedBefore_ = DebtAccount{account.company, account.employee, storedDeduction_}.Balance();
    BeginSave(Row(), [&] {
        // The new debt must not take over figures that an earlier, repaid debt left under this
        // deduction.
        if (isNewAccount) account.Clear();
    });
}

void TFRM_BorcTakip::XQ_BorcTakipAfterPost(TObject*) {
    // For a debt that moved from deduction 5 to 7 this is the account of 5. FinishChange then
    // offers to correct the line of deduction 5, which the current month may still contain
    // although the debt has left it.
    const DebtAccount before{changedAccount_.company, changedAccount_.employee,
                             previousDeduction_ != 0 ? previousDeduction_ : changedAccount_.deduction};
    FinishChange(before, [&] {
        if (previousDeduction_ != 0) before.MoveTo(changedAccount_.deduction);
        // A transferred employee owes the rest of his debt in the other company, so the account on his old card has a
        // lower amount than the debt. This amount must stay if the clerk changes only other data, such as the
        // instalment.
        if (changesAmount_) changedAccount_.UpdateOwedAmount();
    });
}

// Shared end of a post and a delete. The change to the account is part of completing the save,
// while the balance and the question come afterwards and so use the stored result.
void TFRM_BorcTakip::FinishChange(const DebtAccount& account, const std::function<void()>& change) {
    CompleteSave(Row(), [&] {
        if (changesAccount_) change();
    });
    ShowDebtBalance();
    if (changesAccount_) OfferLowerInstalment(account, owedBefore_);
}

// The current month may now deduct more than is still owed. The clerk is asked before this is lowered, since the month
// may have been paid out already.
void TFRM_BorcTakip::OfferLowerInstalment(const DebtAccount& account, double owedBefore) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(account.employee);
    const ItemKey item{Deduction, account.deduction};
    const double deducted = ReadLine(month, item).tutar;
    // What earlier parts of this month deducted is no longer available for this line. With a
    // balance of 1000, earlier parts of 300 and a line of 800, 700 is left, so the clerk is asked
    // whether to lower 800 to 700. A negative rest counts as 0.
    const double owed = ZeroIfNegative(RoundAmount(account.Balance() - ReadEarlierParts(month, item).tutar));
    // If nothing was owed before, the line can't have become too high through this change, so no
    // question is asked.
    if (owedBefore <= 0 || deducted <= owed) return;
    const QString question =
        u"Bu ayın puantajında bu borç için %1 kesiliyor, ancak borçtan %2 kaldı. Bu ayın kesintisi %2 olarak "
        "düzeltilsin mi?"_s;
    if (Agrees(question.arg(FormatFloatText(deducted, AmountDecimals()), FormatFloatText(owed, AmountDecimals()))))
        StoreInUnmovedPeriod(InsertOrEdit, [&] { ExecuteSql(LineUpdate(month, item, Sql(u"TUTAR = %1", owed))); });
}

void TFRM_BorcTakip::XQ_BorcTakipBeforeDelete(TObject*) {
    // After the delete the row is gone, so its account and balance are kept now for
    // XQ_BorcTakipAfterDelete.
    changedAccount_ = AccountOf(Row());
    changesAccount_ = HasAccount();
    owedBefore_ = changedAccount_.Balance();
    BeginSave(Row());
}

void TFRM_BorcTakip::XQ_BorcTakipAfterDelete(TObject*) {
    FinishChange(changedAccount_, [this] {
        // The account is cleared first and then given back to an earlier debt. In the reverse
        // order the clearing would wipe out what was just restored.
        changedAccount_.Clear();
        changedAccount_.ReturnToEarlierDebt();
    });
}

void TFRM_BorcTakip::XGWriteData(int Row) {
    // These numbers must match the order of the columns in the grid XG.
    constexpr int collectedColumn = 8, orderColumn = 9;
    const TXQuery& debt = *XG->GridQuery();
    const int key = Count(debt, u"INCKEYNO");
    if (key <= 0) return;
    XG->SetCells(orderColumn, Row, IsYes(debt, u"SIRA_AMACLI") ? u"Evet"_s : u"Hayır"_s);
    const DebtAccount account = AccountOf(debt);
    TXQuery collected(nullptr);
    const bool isKept = collected.RecSQL(Sql(u"SELECT ALACAKTUT FROM BORCTAKIPPH WHERE %1", account.Condition()));
    // An older debt was repaid before a newer one could take its account, so its full amount
    // counts as collected. If debt 7 of 500 and debt 12 share a deduction and the account holds
    // 200 as collected, row 7 shows 500 and row 12 shows 200.
    const double amount = key == account.LatestDebtKey() ? ZeroIfNegative(Amount(collected, u"ALACAKTUT"))
                                                         : Amount(debt, u"TOPBORCTUTAR");
    XG->SetCells(collectedColumn, Row, isKept ? FormatFloatText(amount, AmountDecimals()) : QString());
}

// --- The collected amount ---

// False for a repaid debt whose account a newer debt of the same deduction has taken over.
bool TFRM_BorcTakip::HasAccount() const { return XqBorcTakipPh->State() != TDataSetState::Insert; }

void TFRM_BorcTakip::XGDblClick(TObject*) {
    // The correction starts only from a stored row that isn't being edited, so it can't mix with
    // an unsaved debt.
    if (Row().State() != TDataSetState::Browse || !HasAccount()) return;
    correctsCollected_ = true;
    EnableFields();
    edtAlacakTutar->SetFocus();
}

void TFRM_BorcTakip::btnTahsilatClick(TObject* Sender) {
    // The button has two roles. The first click starts the correction, and the next one saves it.
    // If the start was refused because no suitable debt is selected, the note says so.
    if (correctsCollected_) return SaveCollected();
    XGDblClick(Sender);
    if (!correctsCollected_) ShowNoteAt(*XG, u"Önce listeden kayıtlı bir borç seçiniz."_s);
}

void TFRM_BorcTakip::SaveCollected() {
    // Brings text still standing in the edit field into the record, since both the state test and
    // the question depend on it.
    XqBorcTakipPh->UpdateRecord();
    if (XqBorcTakipPh->State() != TDataSetState::Edit) return;
    const QString question =
        u"Üzerinde bulunduğunuz borç ile ilgili tahsilat tutarı %1 olarak değiştirilecektir.\r\nEmin Misiniz?"_s.arg(
            Text(*XqBorcTakipPh, u"ALACAKTUT"));
    if (!Agrees(question)) return;
    const DebtAccount account = AccountOf(*XqBorcTakipPh);
    // Must be read before the post, because OfferLowerInstalment needs the balance from before the
    // correction.
    const double owedBefore = account.Balance();
    XqBorcTakipPh->Post();
    // Reopening the grid makes XGWriteData fill the column of collected amounts again.
    XG->SetActive(false);
    XG->SetActive(true);
    ShowDebtBalance();
    OfferLowerInstalment(account, owedBefore);
}

void TFRM_BorcTakip::EDT_GolgeEnter(TObject* Sender) {
    // Entering this field saves, so the focus has to leave it again, even if the save fails with
    // an exception. Otherwise the field couldn't be entered a second time. If a refusal has
    // already put the focus on the wrong field, it stays there.
    const auto leaves = qScopeGuard([&] {
        if (ActiveControl() != Sender) return;
        for (TWinControl* next : std::initializer_list<TWinControl*>{EDT_Kesinti, edtAlacakTutar, EDT_Sicil})
            if (next->CanFocus()) return next->SetFocus();
    });
    if (correctsCollected_)
        SaveCollected();
    else if (!employee_.isEmpty())
        Row().Post();
}

#include "moc_frm_borc_takip.cpp"
