/*
 * Turns the payroll results of one employee into journal lines and passes them to the shared
 * staged journal. StageEmployee creates a short-lived EmployeeJournal, lets it build the costs,
 * the deductions and the liabilities, and then sends the collected lines. Cost lines keep their
 * sign, while deductions and liabilities are computed as positive amounts and negated just before
 * writing. The debit and credit tables use the same helpers for the employer's premium and the
 * minimum wage support, so a change in one helper reaches both sides and the employee's lines
 * still cancel out.
 */
#include "module/accounting/employee_journal.h"

#include "framework/foundation/settings.h"
#include "module/accounting/cost_lines.h"
#include "module/common/payroll_settings.h"
#include "module/engine/incentives/laws.h"

namespace {

using Pj = puantaj_record;

// The loop over the employer's costs must reach the highest fixed case in EmployerCostOf, 37, as
// well as the highest item in Remissions. An entry with item 40 would raise the bound to 40
// without a change here.
constexpr int EmployerItemCount = std::max(37, std::ranges::max(Remissions, {}, &Remission::item).item);
// LiabilityOf is asked for the numbers 1 to 22. A case added there above this bound would not be
// booked until the bound grows too.
constexpr int LiabilityItemCount = 22;
constexpr ItemKey NetPay{Liability, 10}, AllowanceNet{NetPart, 1}, WageNet{NetPart, 2};
constexpr int AllowanceAdvance = 1, WageAdvance = 2;

bool IsSettingOn(const char16_t* setting) { return ReadPrgParamFlag(u"ENTEGRASYON"_s, QString::fromUtf16(setting)); }

class EmployeeJournal {
public:
    EmployeeJournal(StagedJournal& journal, const TransferredPayroll& payroll, const TransferOptions& options,
                    const TransferredEmployee& employee)
        : journal_(journal), payroll_(payroll), options_(options), e_(employee), pj_(employee.month.pj) {}

    void BuildCostLines();
    void BuildDeductionLines();
    void BuildLiabilityLines();

private:
    double EmployerPremium() const;
    double MinimumWageSupportShare() const;
    double EmployerCostOf(int item) const;
    double LiabilityOf(int item) const;
    bool HasSeparateUnemployment() const;
    // Builds a complete credit line to find out, so an account set for this employee counts as
    // well as the one mapped to the item.
    bool HasAccount(int liability) const { return !journal_.CreditLine(&e_, {Liability, liability}).account.isEmpty(); }
    QString DeductionCreditAccount(const PaidItem& deduction) const;
    bool BookSplitNetPay(double net);
    void AddCreditLine(ItemKey item, double amount, const QString& currentAccount);

    // The members below are references into the constructor's arguments, so those must outlive
    // this object.
    StagedJournal& journal_;
    const TransferredPayroll& payroll_;
    const TransferOptions& options_;
    const TransferredEmployee& e_;
    const Pj& pj_;
    // Read once per object, so that liabilities 5 and 6 agree with 21 and 22. Two different
    // answers would book an exemption twice or drop it.
    const bool booksExemptionsSeparately_ = IsSettingOn(u"ASGUCRETINDENTEGRASYON");
};

// --- Amounts that debit and credit share ---

// The employer's premium, including the one for unemployment.
double EmployeeJournal::EmployerPremium() const {
    if (!options_.usesWorkersPremiumBase) return RoundAmount(pj_.ssk_isvr);
    // Leave has its own rate, so both parts are computed apart with the worker's and the
    // employer's rates added, and the worker's premium is taken off at the end. With a base of
    // 1000 of which 200 is leave, rates of 14 and 20, a leave rate of 18 and a worker's premium of
    // 140: 800 * 34% = 272, 200 * 32% = 64, and 272 + 64 - 140 = 196.
    const double ofWork =
        (pj_.ssk_isci_mat_hes - pj_.ssk_isci_izin_hes) * (pj_.ssk_isci_oran + pj_.ssk_isvr_oran) / 100;
    const double ofLeave = pj_.ssk_isci_izin_hes * (e_.month.leaveRate + pj_.ssk_isci_oran) / 100;
    return RoundAmount(ofWork + ofLeave - pj_.ssk_isci);
}

double EmployeeJournal::MinimumWageSupportShare() const {
    const MinimumWageSupport& support = payroll_.Support();
    // IsverenPrimi is the divisor below, so 0 must end the method here. Otherwise the employee
    // gets the part of Tutar that matches his part of that premium: 300 of 3000 with a Tutar of
    // 500 gives 50.
    if (support.IsverenPrimi == 0 || payroll_.IsSupportBooked() || !IsSupportedDocument(e_.documentKind)) return 0;
    return RoundAmount(PremiumForSupport(pj_, SumOfRemissions(pj_, Debt::Premium)) / support.IsverenPrimi *
                       support.Tutar);
}

// --- Debit ---

void EmployeeJournal::BuildCostLines() {
    CostLines costs(journal_, e_);
    costs.BuildEarningLines();
    // Numbers without a rule are asked for too; EmployerCostOf answers 0 for them.
    for (int item = 1; item <= EmployerItemCount; ++item)
        costs.DistributeItem({EmployerCost, item}, 0, EmployerCostOf(item));
}

bool EmployeeJournal::HasSeparateUnemployment() const {
    constexpr ItemKey unemployment{EmployerCost, 5};
    const CostRule& rule = journal_.Mappings().Rule(unemployment);
    const ItemAccount* mapping = journal_.Mappings().DebitAccount(unemployment, e_.centre);
    // An account in the rule decides at once. Failing that, the mapping for the employee's centre
    // counts, unless the rule prescribes a fixed centre. The mapping may be null.
    return !rule.account.isEmpty() || (rule.kind != CostRule::FixedCentre && mapping && !mapping->account.isEmpty());
}

double EmployeeJournal::EmployerCostOf(int item) const {
    // What item 5 receives is taken out of item 1 or 4, so the total stays the same. A premium of
    // 200 with 20 for unemployment becomes 180 and 20, or 200 and 0 if unemployment isn't
    // separate.
    const auto unemployment = [this] { return HasSeparateUnemployment() ? pj_.isz_isvr : 0; };
    switch (item) {
        case 1:
        // The comparison picks one of the two items: item 1 for pensioners, item 4 for the others.
        case 4: return e_.isPensioner == (item == 1) ? EmployerPremium() - unemployment() : 0;
        case 3: return pj_.konut_fonu_tut;
        case 5: return unemployment();
        // If the employee gets the remitted tax, it doesn't reduce the employer's cost.
        case 6: return e_.getsTaxRemission ? 0 : -pj_.gv_terkin;
        case 21: return -MinimumWageSupportShare();
        // Items 36 and 37 are debited whether or not exemptions are booked separately; that
        // setting only moves the credit between items in LiabilityOf.
        case 36: return pj_.ASGUCRGV_IND;
        case 37: return pj_.ASGUCRDV_IND;
        default: break;
    }
    // The switch goes first, so a remission with a number handled there would not be looked up.
    // The sign is negative because a remission lowers the cost.
    const auto remission = std::ranges::find(Remissions, item, &Remission::item);
    return remission == std::end(Remissions) ? 0 : -(pj_.*remission->amount);
}

// --- Credit ---

// `currentAccount` may be the code of a current account or of an account in the chart.
void EmployeeJournal::AddCreditLine(ItemKey item, double amount, const QString& currentAccount) {
    StagingLine line = journal_.CreditLine(&e_, item);
    // Must be set before CreditCurrentAccount, which posts the negated amount: 100 is -100 on the
    // line and 100 on the current account.
    line.amount = -amount;
    if (!currentAccount.isEmpty()) {
        if (!journal_.CreditCurrentAccount(line, currentAccount)) line.account = currentAccount;
        // An account given by the caller replaces the flag of the mapping too. With an empty code,
        // both stay as CreditLine set them.
        line.summedFlag = u"H"_s;
    }
    journal_.WriteStagingLine(&e_, line);
}

QString EmployeeJournal::DeductionCreditAccount(const PaidItem& deduction) const {
    // This setting outranks an account set for the deduction itself.
    if (IsSettingOn(u"TUMKESINTI")) return e_.currentAccount;
    const QString& special = journal_.Mappings().OwnAccountOf(deduction.item, e_.number).account;
    const int kind = deduction.advanceKind;
    // Deductions other than the two advances end here. An empty result leaves the line on the
    // account that CreditLine finds.
    if (!special.isEmpty() || (kind != AllowanceAdvance && kind != WageAdvance)) return special;
    const QString& advances = kind == AllowanceAdvance ? e_.allowanceAdvanceAccount : e_.wageAdvanceAccount;
    const bool staysOffCurrentAccount = ReadPrgParamText(u"ENTEGRASYON"_s, u"NETODENEN"_s) == u"1";
    // An advance without an account of its own falls back to the current account, unless the
    // setting forbids it.
    return advances.isEmpty() && !staysOffCurrentAccount ? e_.currentAccount : advances;
}

void EmployeeJournal::BuildDeductionLines() {
    for (const PaidItem& paid : e_.items)
        if (paid.item.kind == Deduction) AddCreditLine(paid.item, paid.amount, DeductionCreditAccount(paid));
}

// The unemployment premiums and the living allowance are only booked separately if their items have an account.
// Otherwise they are part of the SGK premium or the net pay.
double EmployeeJournal::LiabilityOf(int item) const {
    const auto workersUnemployment = [this] { return HasAccount(12) ? pj_.isz_isci : 0; };
    const auto employersUnemployment = [this] { return HasAccount(13) ? pj_.isz_isvr : 0; };
    const auto allowance = [this] {
        // The allowance leaves the net pay by the same amount that item 18 gets: a net pay of 1000
        // with an allowance of 150 is booked as 850 and 150.
        return pj_.vi_mat != 0 && HasAccount(18) && payroll_.PaysAllowanceWithNet() ? pj_.vi_mat : 0;
    };
    switch (item) {
        case 1:
        case 8: return e_.isPensioner == (item == 1) ? EmployerPremium() - employersUnemployment() : 0;
        case 2:
        case 9: return e_.isPensioner == (item == 2) ? pj_.ssk_isci - workersUnemployment() : 0;
        // The total is the same either way: 90 of tax and 10 of exemption give 100 here, or 90
        // here and 10 under item 21. That matches the debit of item 36.
        case 5: return pj_.gv_tut + (booksExemptionsSeparately_ ? 0 : pj_.ASGUCRGV_IND);
        case 6: return pj_.dv_tut + (booksExemptionsSeparately_ ? 0 : pj_.ASGUCRDV_IND);
        case 7: return pj_.konut_fonu_tut;
        case 10: return pj_.net_ucret - allowance();
        case 11:
            return -(pj_.yuv_miktari + (e_.month.roundingCents != 0 && HasAccount(11) ? e_.month.roundingCents : 0));
        case 12: return workersUnemployment();
        case 13: return employersUnemployment();
        case 14: return e_.carriedDebt;
        // Cost item 21 falls by the same support share, so debit and credit shrink together.
        case int(Debt::Premium): return -(SumOfRemissions(pj_, Debt::Premium) + MinimumWageSupportShare());
        case int(Debt::IncomeTax):
        case int(Debt::StampTax):
        case int(Debt::Wages): return -SumOfRemissions(pj_, Debt(item));
        // The minus turns this into a debit. It is booked even if the allowance stays within the
        // net pay.
        case 17: return -pj_.vi_mat;
        case 18: return allowance();
        case 21: return booksExemptionsSeparately_ ? pj_.ASGUCRGV_IND : 0;
        case 22: return booksExemptionsSeparately_ ? pj_.ASGUCRDV_IND : 0;
        default: return 0;
    }
}

// Books the net pay on the employee's own accounts. Returns false if it must stay a single line on the item's account.
bool EmployeeJournal::BookSplitNetPay(double net) {
    if (IsSettingOn(u"NETODENEN")) {
        AddCreditLine(NetPay, net, e_.currentAccount);
        return true;
    }
    if (e_.allowanceNetAccount.isEmpty()) return false;
    double ofAllowances = 0;
    for (const PaidItem& paid : e_.items)
        if (paid.item.kind < Deduction) ofAllowances += paid.netWithoutDays;
    AddCreditLine(AllowanceNet, ofAllowances, e_.allowanceNetAccount);
    // The wages are the remainder, not a second sum, so both lines add up to the net pay: 5000
    // with 1200 of allowances leaves 3800.
    AddCreditLine(WageNet, net - ofAllowances, e_.currentAccount);
    return true;
}

void EmployeeJournal::BuildLiabilityLines() {
    for (int number = 1; number <= LiabilityItemCount; ++number) {
        const ItemKey item{Liability, number};
        const double amount = LiabilityOf(number);
        if (amount == 0) continue;
        const QString& special = journal_.Mappings().OwnAccountOf(item, e_.number).account;
        // BookSplitNetPay writes lines, so it must come last in the condition. An account set for
        // this employee's net pay prevents the split.
        if (item == NetPay && special.isEmpty() && BookSplitNetPay(amount)) continue;
        StagingLine line = journal_.CreditLine(&e_, item);
        line.amount = -amount;
        // The result can be ignored: if the code isn't a current account, the line keeps it as its
        // account, because CreditLine already chose it.
        if (!special.isEmpty()) journal_.CreditCurrentAccount(line, special);
        journal_.WriteStagingLine(&e_, line);
    }
}

}  // namespace

void StageEmployee(StagedJournal& journal, const TransferredPayroll& payroll, const TransferOptions& options,
                   const TransferredEmployee& employee) {
    EmployeeJournal lines(journal, payroll, options, employee);
    lines.BuildCostLines();
    lines.BuildDeductionLines();
    lines.BuildLiabilityLines();
    // The lines written above are only collected until this call.
    journal.SendLines();
}
