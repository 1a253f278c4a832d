/*
 * Divides the taxes of a payroll month among the rows that declare it. The constructor adds up the
 * closed parts, the current payroll and the chosen differences into month_. ShareOut then asks
 * TaxesClaimedBy for each row in order, cuts the claim to what earlier rows have left, and gives
 * the remainder to the row with the largest base. The flags set by one row decide what the next
 * may claim, so the order of rows matters and an object serves one ShareOut call.
 */
#include "module/sgk_online/premium/row_taxes.h"

#include <cmath>

#include "module/common/payroll_settings.h"
#include "module/sgk_online/premium/law_codes.h"

namespace {

// ShareOut caps and settles only the figures listed here. A figure that is added to month_ must be
// added here too, or each row that claims the month would declare it in full.
constexpr double WithheldTaxes::*TaxFields[] = {
    &WithheldTaxes::ASGARIGECIMINDIRIMI,     &WithheldTaxes::GELIRVERGIMATRAH,
    &WithheldTaxes::GELIRVERGIKESINTI,       &WithheldTaxes::HESAPLANANGV,
    &WithheldTaxes::ASGARIUCRETISTISNAGVTUT, &WithheldTaxes::ASGARIUCRETISTISNADVTUT,
    &WithheldTaxes::DAMGAVERGIKESINTI};

bool Is5510Group(QStringView law) { return IsLawAmong(law, {FivePointsLaw, u"46486"}); }
bool Is7103Group(QStringView law) { return IsLawAmong(law, {u"17103", u"27103"}); }
bool IsSpecialGroup(QStringView law) {
    return IsDisabilityLaw(law) || IsLawAmong(law, {u"16322", u"26322", u"24447", u"15746", u"06486"});
}

}  // namespace

// Degrees 1, 2 and 3 give 80, 60 and 40; other degrees give 0.
int DisabilityRate(int degree) { return degree >= 1 && degree <= 3 ? 100 - 20 * degree : 0; }

// The object keeps a reference to PJ, so the record must outlive it.
MonthTaxes::MonthTaxes(const DeclaredCompany& company, const QString& employee, const puantaj_record& PJ)
    : PJ(PJ), isPaidInParts_(company.PartCountOfMonth() != 0) {
    // A difference payroll belongs to a past month. The taxes of that month's parts have been declared with it.
    puantaj_record all = company.IsDifference() ? puantaj_record() : company.Results.ClosedParts(employee);
    AddInWholeCents(all, PJ);
    // The research base and the two day counts are read before the differences are added, so that
    // differences change only the amounts.
    researchBase_ = PJ.arge_gv_mat_hes > PJ.gv_mat_hes ? PJ.gv_mat_hes : all.arge_gv_mat_hes;
    specialDays_ = all.maden_gun;
    actualDays_ = all.fiili_gun;
    AddInWholeCents(all, company.SumOfChosenDifferences(employee));
    month_ = {.ASGARIGECIMINDIRIMI = RoundAmount(all.vi_mat),
              .GELIRVERGIMATRAH = RoundAmount(all.gv_mat_hes),
              .GELIRVERGIKESINTI = RoundAmount(all.gv_tut),
              .HESAPLANANGV = RoundAmount(all.gv_tut + all.ASGUCRGV_IND),
              .ASGARIUCRETISTISNAGVTUT = RoundAmount(all.ASGUCRGV_IND),
              .ASGARIUCRETISTISNADVTUT = RoundAmount(all.ASGUCRDV_IND),
              .DAMGAVERGIKESINTI = RoundAmount(all.dv_tut)};
    // Without calculated tax the month declares no base either. It counts as exempt only if the
    // current payroll has days.
    if (month_.HESAPLANANGV != 0) return;
    isExempt_ = PJ.ssk_norm_gun != 0;
    month_.GELIRVERGIMATRAH = 0;
}

std::vector<WithheldTaxes> MonthTaxes::ShareOut(const std::vector<InsuredLine>& rows) {
    std::vector<WithheldTaxes> shares;
    WithheldTaxes left = month_;
    for (const InsuredLine& row : rows) {
        WithheldTaxes& share = shares.emplace_back(TaxesClaimedBy(row));
        for (const auto figure : TaxFields) {
            // A claim of the whole month therefore means "all that is left": if the first row took
            // a tax of 100, the second also claims 100 and gets 0. Absolute values let negative
            // figures be capped as well.
            if (std::fabs(share.*figure) > std::fabs(left.*figure)) share.*figure = left.*figure;
            left.*figure = RoundAmount(left.*figure - share.*figure);
        }
    }
    if (shares.empty()) return shares;
    // On equal bases the first row gets the remainder, also when all bases are 0.
    WithheldTaxes& largest = *std::ranges::max_element(shares, {}, &WithheldTaxes::GELIRVERGIMATRAH);
    for (const auto figure : TaxFields) largest.*figure = RoundAmount(largest.*figure + left.*figure);
    // Tax and exemption were capped and rounded separately, so their sum is formed again from the
    // final figures.
    for (WithheldTaxes& share : shares)
        share.HESAPLANANGV = RoundAmount(share.GELIRVERGIKESINTI + share.ASGARIUCRETISTISNAGVTUT);
    return shares;
}

// Returns the taxes that this row claims. They belong to the first row under an ordinary law; a research row claims
// those on the research part of the base.
WithheldTaxes MonthTaxes::TaxesClaimedBy(const InsuredLine& row) {
    // The deductions count too, so a month whose tax they reduce to 0 is still taxed.
    const bool isTaxed = isPaidInParts_ ? month_.GELIRVERGIKESINTI > 0 : PJ.gv_tut + PJ.ASGGV_IND + PJ.ASGUCRGV_IND > 0;
    if (!isTaxed) return month_;
    const QString& law = row.Kanun;
    // Must run before the returns below, because it also records the law of the row.
    const bool yields = YieldsToLaterRow(row);
    if (law == ResearchLaw) {
        if (!(GVBilgiYazildi5510 || isPaidInParts_) || !HasResearchShare(row)) return month_;
        WithheldTaxes share = ShareOfBase(researchBase_);
        // ShareOfBase copies these three undivided. They are left to the other rows.
        share.ASGARIGECIMINDIRIMI = share.ASGARIUCRETISTISNADVTUT = share.DAMGAVERGIKESINTI = 0;
        return share;
    }

    const bool isOrdinary =
        Is5510Group(law) || Is7103Group(law) || IsSpecialGroup(law) || law == Law6111 || law == NoLaw;
    if (isOrdinary && GVBilgiYazildi5510) return {};
    const bool takes = Is5510Group(law) || IsDisabilityLaw(law) || (isOrdinary && actualDays_ > 0) ||
                       (law == NoLaw && specialDays_ > 0 && researchBase_ > 0);
    GVBilgiYazildi5510 |= takes;
    if (yields) return {};
    // With a base of 1000, a research base of 300 and a tax of 150, this row claims 700 and 105,
    // and the research row 300 and 45.
    if (takes && researchBase_ > 0 && HasResearchShare(row))
        return ShareOfBase(month_.GELIRVERGIMATRAH - researchBase_);
    return month_;
}

// Whether the taxes are left to a later row, because this is the first row of a remission that covers only part of the
// month.
bool MonthTaxes::YieldsToLaterRow(const InsuredLine& row) {
    const QString& law = row.Kanun;
    const double days = row.ordinaryDays;
    const bool isPart = days < PJ.ssk_norm_gun;
    // The exchange comes first in the condition, so the flag is set even if the row doesn't yield.
    // Only the first row of a group can yield.
    if (law == Law6111)
        return !std::exchange(GVBilgiYazildi6111, true) && isPart && PJ.fiili_gun == 0 &&
               (isPaidInParts_ || days != 0 || row.Gun < 1);
    if (Is7103Group(law))
        return !std::exchange(GVBilgiYazildi7103, true) && isPart && (isPaidInParts_ || PJ.fiili_gun == 0);
    if (law == ResearchLaw || Is5510Group(law) || IsDisabilityLaw(law)) return false;
    if (std::exchange(GVBilgiYazildi, true) || !isPart) return false;
    const bool isAllNotional = days == 0 && PJ.ssk_norm_gun >= 30 && row.belge == u"29";
    return isPaidInParts_ || (law != NoLaw && !IsSpecialGroup(law) && !isAllNotional);
}

bool MonthTaxes::HasResearchShare(const InsuredLine& row) const {
    const bool isPart = row.ordinaryDays < PJ.ssk_norm_gun;
    if (isPaidInParts_) return isPart || specialDays_ > 0;
    return (isPart || (PJ.maden_gun > 0 && row.ordinaryDays == PJ.ssk_norm_gun)) && PJ.arge_muaf_oran <= 100;
}

// Scales only the base, the tax and its exemption; the other figures stay those of the whole
// month. A month without a base gives a ratio of 0 instead of a division by zero.
WithheldTaxes MonthTaxes::ShareOfBase(double base) const {
    const double ratio = month_.GELIRVERGIMATRAH == 0 ? 0 : base / month_.GELIRVERGIMATRAH;
    WithheldTaxes share = month_;
    share.GELIRVERGIMATRAH = RoundAmount(base);
    share.GELIRVERGIKESINTI = RoundAmount(month_.GELIRVERGIKESINTI * ratio);
    share.ASGARIUCRETISTISNAGVTUT = RoundAmount(month_.ASGARIUCRETISTISNAGVTUT * ratio);
    return share;
}
