/*
 * Computes the sums of a payslip and merges employees' payslips into a summary of the same
 * structure. Items are matched by kind and number, and amounts are rounded per employee before
 * they are added. Provisions are merged like other items, but Total leaves them out.
 */
#include "module/payslips/payslip.h"

#include "module/common/payroll_settings.h"

// An item with "PROV" or "PRV" in its name is a provision: payslips neither show it nor add it up.
bool PayslipItem::IsHidden() const {
    // The text may stand anywhere in the name and in either case, so "Prov. izin" is hidden too.
    const QString upper = UpperAscii(name);
    return upper.contains(u"PROV") || upper.contains(u"PRV");
}

double Payslip::Total(ItemKind kind) const {
    double total = 0;
    for (const PayslipItem& item : items[kind])
        if (!item.IsHidden()) total += item.amount;
    return total;
}

double Payslip::PaidAdvance(int deduction) const {
    // A negative number means that no deduction item is named, so the whole net pay counts as the
    // advance.
    if (deduction < 0) return tpj.net_ucret;
    const auto item = std::ranges::find(items[Deduction], deduction, &PayslipItem::number);
    return item == items[Deduction].end() ? 0 : item->amount;
}

// Counts one person per call, so `slip` must belong to a single employee and not be a summary.
void Payslip::AddEmployeeToGroupTotals(const Payslip& slip) {
    ++personel;
    AddInWholeCents(tpj, slip.tpj);
    // Rounding before adding makes the sum agree with the printed payslips: with two decimals,
    // 10.004 twice gives 20.00, not 20.01.
    for (const auto amount :
         {&Payslip::tersBakiye, &Payslip::issizlikmat, &Payslip::odenecekSSK, &Payslip::kumGvMat, &Payslip::kumGv,
          &Payslip::kumAsgUcrMat, &Payslip::negativeNets, &Payslip::currencyNet, &Payslip::supportAmount})
        this->*amount += RoundAmount(slip.*amount);
    supportDays += slip.supportDays;
    workedDays += slip.workedDays;
    // The summary's wage is the sum of the monthly wages, not of the slips' own Ucreti.
    Ucreti += slip.monthlyWage;
    hasCurrencyWage |= slip.hasCurrencyWage;
    showsSupport |= slip.showsSupport;
    showsKhk687 |= slip.showsKhk687;
    for (const auto days : {&Premiums::days, &Premiums::leaveDays}) {
        ordinaryPremiums.*days += slip.ordinaryPremiums.*days;
        retireePremiums.*days += slip.retireePremiums.*days;
    }
    for (const auto amount : {&Premiums::base, &Premiums::worker, &Premiums::employer}) {
        ordinaryPremiums.*amount += RoundAmount(slip.ordinaryPremiums.*amount);
        retireePremiums.*amount += RoundAmount(slip.retireePremiums.*amount);
    }
    for (const auto figure : {&Research::days, &Research::remoteDays, &Research::remoteResearchDays,
                              &Research::otherTaxBase, &Research::tax, &Research::exemptTax})
        research.*figure += slip.research.*figure;

    for (size_t kind = 0; kind < items.size(); ++kind)
        for (const PayslipItem& item : slip.items[kind]) {
            // lower_bound finds the item or the place where it belongs, so the list stays sorted
            // by number, which the next search relies on. A new item takes its name from the first
            // slip that has it.
            auto sum = std::ranges::lower_bound(items[kind], item.number, {}, &PayslipItem::number);
            if (sum == items[kind].end() || sum->number != item.number)
                sum = items[kind].insert(sum, {item.number, item.name});
            sum->quantity += item.quantity;
            sum->amount += item.amount;
            sum->net += item.net;
            sum->employeeCount += item.employeeCount;
        }
}
