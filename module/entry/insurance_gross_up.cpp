/*
 * Splits an employee's insurance premiums of one month into an exempt and a taxed part and writes
 * both back as grossed-up allowances. The constructor reads the premiums, summed by rate. Run
 * clears the allowances, calculates the month, lets SplitPremiums apply the limits, writes the
 * lines and calculates again to find what is still missing from the net. These steps depend on
 * each other through the stored PUANTAJ lines, so their order must stay.
 */
#include "module/entry/insurance_gross_up.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/company_parameters.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/insurance_limits.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"

namespace {

// What the calculation has already exempted of the premiums with this rate.
double AmountExemptedAtRate(const std::vector<InsuranceExemption>& exemptions, double rate) {
    double amount = 0;
    // An amount is taken over, not added up: the last entry with the rate counts, and without one
    // the result is 0.
    for (const InsuranceExemption& exemption : exemptions)
        if (exemption.ratio == rate) amount = exemption.amount;
    return amount;
}

}  // namespace

// Both references are kept, so the row and the queries must outlive this object. The premiums are
// read only here; lines changed later go unnoticed.
InsuranceGrossUp::InsuranceGrossUp(const TDataSet& SicilAy, const TBordroGlobalQueries& queries,
                                   const InsuranceItems& items)
    : SicilAy_(SicilAy), queries_(queries), items_(items), month_(EmployeeMonth::OfRow(SicilAy)) {
    for (const TXQuery& group : Rows(Sql(
             u"SELECT SUM(TUTAR) TOPLAM, FYEDEK2 ORAN, MIN(SIRA_NO) KALEM, SUM(CASE WHEN %1(CYEDEK2, 'H') = 'E' THEN "
             "TUTAR ELSE 0 END) SIGSSKMUAFDEGIL FROM PUANTAJHESAPDET WHERE %2 AND FYEDEK2 > 0 AND TUTAR > 0 AND TIP = "
             "3 GROUP BY FYEDEK2 ORDER BY FYEDEK2",
             Raw(GetIsNullFunc()), month_.Condition())))
        premiums_.push_back({.rate = Amount(group, u"ORAN"),
                             .total = Amount(group, u"TOPLAM"),
                             .sgkLiable = Amount(group, u"SIGSSKMUAFDEGIL"),
                             .item = Count(group, u"KALEM")});
}

// The exempt part of each premium is limited by its rate. All exempt parts together are limited by a monthly or yearly
// amount and by a share of what the employee earns.
InsuranceGrossUp::Split InsuranceGrossUp::SplitPremiums(const puantaj_record& month,
                                                        const std::vector<InsuranceExemption>& exemptions) const {
    Split split;
    for (const Premium& premium : premiums_) {
        const double exempted = AmountExemptedAtRate(exemptions, premium.rate);
        const double limit = month.SigortaMuafMat * premium.rate / 100;
        // With a base of 20000 and a rate of 5 the limit is 1000. If 300 are exempted already, a
        // premium of 600 is exempt in full, while one of 1200 gets only 700.
        split.exempt += limit >= premium.total + exempted ? premium.total : limit - exempted;
        split.sgkLiable += premium.sgkLiable;
    }
    const TXQuery& company = queries_.xqPerGenel();
    const TXQuery& legal = queries_.Glob();
    double limit = Amount(legal, u"MUAFASUCRET") > 0 ? Amount(legal, u"MUAFASUCRET") : Amount(legal, u"ASG_UCRET");
    double spent = month.SigortaMuaf;
    // Without the monthly limit, the yearly one takes its place, and the direct expenses of the
    // year count as spent besides this month's exemption.
    if (!LimitsInsuranceByMonth(company)) {
        TXQuery year(nullptr);
        limit = GetYearlyInsuranceExemptionLimit(year, month_.company);
        spent += SumDirectExpensesOfYear(year, month_.company, month_.employee);
    }
    // Without an item for the SGK part it stays within the exempt allowance.
    if (items_.sgkLiable == 0) split.sgkLiable = 0;
    split.sgkLiable = std::min(split.sgkLiable, split.exempt);
    if (split.exempt + spent - split.sgkLiable > limit) split.exempt = limit - spent;
    split.exempt = std::max(split.exempt, 0.0);
    const double share = Amount(legal, u"MAXSIGORTAMUAF") > 0 ? Amount(legal, u"MAXSIGORTAMUAF") : 10;
    const double maxExempt = month.SigortaMuafMat * share / 100;
    // With a base of 20000 and a share of 10 percent at most 2000 are exempt. If the month has
    // used 500, 1500 remain.
    if (split.exempt + month.SigortaMuaf > maxExempt) split.exempt = std::max(maxExempt - month.SigortaMuaf, 0.0);
    split.exempt = RoundAmount(split.exempt);
    // Repeated because the limits above may have lowered the exempt part since the first
    // comparison.
    split.sgkLiable = std::min(split.sgkLiable, split.exempt);
    return split;
}

// With an agreed net wage, the minimum living allowance may be paid on top.
double InsuranceGrossUp::Entitlement(const puantaj_record& month) const {
    const bool addsAllowance = IsYes(SicilAy_, u"NETTENGIT") && IsYes(queries_.Glob(), u"C_YEDEK2");
    return month.istihkak + (addsAllowance ? month.vi_mat : 0);
}

double InsuranceGrossUp::Run(bool keepsPetition) const {
    // Amounts of an earlier run must be gone before the first calculation, or they would count as
    // pay that the employee has anyway.
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET TUTAR = 0, NETI = 0 WHERE %1 AND TIP = 2 AND SIRA_NO IN (%2, %3, %4, %5)",
                   month_.Condition(), items_.exempt, items_.taxed, items_.gross, items_.sgkLiable));
    // A NETI below 1 is the rate of a pension contribution and stays.
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET NETI = 0 WHERE %1 AND TIP = 3 AND NETI >= 1", month_.Condition()));
    // Comes after the clearing, so that old allowances also vanish when the last premium was
    // removed.
    if (!HasPremiums()) return 0;
    const double taxedDeduction = ReadLine(month_, {Deduction, items_.taxedDeduction}).tutar;

    puantaj_record before;
    std::vector<InsuranceExemption> exemptions;
    CalculateBrut2Net(before, queries_.Parameters(), {.SicilNo = month_.employee, .SigortaMuafList = &exemptions});
    const Split split = SplitPremiums(before, exemptions);
    double total = 0;
    for (const Premium& premium : premiums_) total += premium.total;

    // With premiums of 2100, 1500 of them exempt, 300 of these liable to SGK and a taxed deduction
    // of 200, the three lines get nets of 300, 1200 and 800.
    WriteAllowance(items_.sgkLiable, split.sgkLiable);
    WriteAllowance(items_.exempt, split.exempt - split.sgkLiable);
    WriteAllowance(items_.taxed, total - split.exempt + taxedDeduction);

    // Stores in NETI of each premium's line how much of it is exempt.
    double left = split.exempt;
    // The premiums are sorted by rate, so the lowest rate uses up the exempt amount first.
    for (const Premium& premium : premiums_) {
        if (left <= 0) break;
        const double part = std::min({left, premium.rate * before.SigortaMuafMat / 100, premium.total});
        Update({Deduction, premium.item}, Sql(u"NETI = %1", part));
        left -= part;
    }
    // Takes back the gross-up of the exempt allowance. What it then lacks in net shows up in the
    // second calculation and goes into the gross item.
    Update({Allowance, items_.exempt}, u"TUTAR = NETI"_s);

    puantaj_record after;
    CalculateBrut2Net(after, queries_.Parameters(), {.SicilNo = month_.employee});
    // If the entitlement was 30000 before and is 32250 now, with premiums of 2100 and a deduction
    // of 200, then 30200 - 30150 = 50 are missing.
    const double missing = RoundAmount(Entitlement(before) + taxedDeduction - (Entitlement(after) - total));
    // WriteAllowance skips amounts of zero or less, so NETI is stored here for those cases too.
    Update({Allowance, items_.gross}, Sql(u"NETI = %1", missing));
    WriteAllowance(items_.gross, missing, keepsPetition);
    return split.exempt;
}

// Grosses up on a scratch line and stores only the result. With nothing to pay, the line keeps the
// zeros from the start of Run.
void InsuranceGrossUp::WriteAllowance(int item, double net, bool keepsPetition) const {
    if (net <= 0) return;
    const std::unique_ptr<TDataSet> line = MakeScratchLine(month_.company, month_.employee, {Allowance, item});
    line->FieldByName(u"NETI")->SetAsFloat(net);
    GrossUpKYKLine(*line, SicilAy_, queries_.Parameters(), keepsPetition);
    Update({Allowance, item}, Sql(u"TUTAR = %1, NETI = %2", Amount(*line, u"TUTAR"), net));
}

void InsuranceGrossUp::Update(ItemKey item, const QString& values) const {
    ExecuteSql(LineUpdate(month_, item, values));
}
