#include "module/sgk_online/premium/insured_month.h"

#include <cmath>

#include "module/common/payroll_settings.h"
#include "module/engine/incentives/incentive_service_year.h"
#include "module/engine/results/report_routines.h"
#include "module/engine/results/sicil_ay_bilgi.h"
#include "module/sgk_online/premium/law_codes.h"
#include "module/sgk_online/premium/premium_employees.h"

InsuredMonth::InsuredMonth(const PremiumOptions& options, const DeclaredCompany& company, const TDataSet& row)
    : options_(options),
      company_(company),
      row_(row),
      month_(company.Month.Employee(Text(row, u"SICILNO"))),
      status_(Letter(row, u"SSKDURUM", 'N')),
      registeredLaw_(PaddedLaw(Text(row, u"KANUN"))),
      printedLaw_(options.prints ? PaddedLaw(options.KanunNo) : QString()),
      law_(registeredLaw_) {
    ReadEntryExitOfMonth();
}

void InsuredMonth::ReadEntryExitOfMonth() {
    const Employments his = company_.EmploymentsOf(month_.employee);
    employment_ = his.LastExitIn(month_).value_or(Employment());
    if (const auto latest = his.LatestBegunBy(month_.LastDay())) employment_.entry = latest->entry;
}

// --- The calculated month ---

// False when nothing of the month belongs to the document.
bool InsuredMonth::ComputeEmployeeMonth(PremiumDocBuffers& totals) {
    const PayrollParameters P = company_.Results.Parameters();
    const PremiumDocEmployee employee{.SicilAy = row_,
                                      .SskDurum = status_,
                                      .Cinsiyet = Letter(row_, u"CINSIYETI", 'E'),
                                      .GirisTar = employment_.entry,
                                      .CikisTar = employment_.exit};
    const char kind = EngineLetterOf(options_.work);
    if (options_.isDifference) {
        PJ = company_.Results.OpenPart(month_.employee);
        FillFarkPremiumDocRecord(totals, P, month_, employee, PJ, kind);
        calculated_ = PJ;
        return !options_.prints || IsOnPrintedDocument();
    }

    PJ = company_.Results.OpenPart(month_.employee);
    KeepResearchOfEarlierParts();
    calculated_ = PJ;
    showsNormalDays_ = IsPremiumDocLawCode(options_.prints ? printedLaw_ : registeredLaw_);
    DetectRemissionMembership();
    const std::optional<double> base = DocumentBase();
    if (!base) return false;
    if (options_.work != WorkKind::Other && IsPartlyRemitted()) {
        // The document may show only part of the special work, such as mining, but `PJ` must keep the whole amount.
        puantaj_record part = PJ;
        part.maden_isvr_hes = *base - FromEarlierParts(u"DEV_MADEN_IMA");
        FillPremiumDocRecord(totals, P, employee, part, kind);
    } else if (options_.prints || (status_ == 'E' && PJ.Arge)) {
        // An e-declaration needs no totals, but this call also turns a pensioner's research into ordinary work.
        FillPremiumDocRecord(totals, P, employee, PJ, kind, *base);
    }
    DecideLawCode();
    return !options_.prints || IsOnPrintedDocument();
}

// The engine recognises a researcher only by the payroll lines of the open part. So research in earlier parts of the
// month is marked here.
void InsuredMonth::KeepResearchOfEarlierParts() {
    if (PJ.Arge || PJ.itibari || registeredLaw_ != ResearchLaw || GetDevMadenGun() <= 0) return;
    PJ.Arge = true;
    PJ.IsFullTimeArge = GetDevMadenGun() == PJ.ssk_norm_gun + FromEarlierParts(u"DEV_NORMAL_GUN");
}

// A remission member is an employee whose normal days are declared on the remission's own document. His paid leave is
// on another one, unless the company counts it among the remitted days.
void InsuredMonth::DetectRemissionMembership() {
    const bool isMarked6111 = IsYes(row_, u"K6111_GM10_TERKIN");
    has6111Ended_ =
        isMarked6111 && !TSicilAyBilgi::BelongsToK6111GM10(month_.employee, month_.company, month_.year, month_.month);
    // Under other law codes, paid leave is on the same document as the normal days.
    if (!IsPremiumDocLawCode(registeredLaw_)) return;
    isUnder5763_ = IsYes(row_, u"K5763_M20_TERKIN") && !Is5763Exhausted();
    isUnder5921_ = IsYes(row_, u"K5921_GM9_TERKIN");
    isUnder6111_ = isMarked6111 && !has6111Ended_;
    if (!IsRemissionMember()) return;

    JoinEarlierParts();
    const bool fillsMonth = PJ.ssk_norm_gun + PJ.ssk_izin_gun >= 30;
    missesOtherDocument_ = IsPartlyRemitted() || (PJ.ssk_izin_gun > 0 && fillsMonth && !company_.CountsActualLeave());
    if (printedLaw_ == FivePointsLaw && Is5763Ending()) return KeepPartAfterFifthYear();
    if (!showsNormalDays_) return KeepLeavePartOnly(PJ);
    if (!company_.CountsActualLeave()) RemoveLeavePart(PJ);
    Apply5763PartForPrint();
}

// The engine's remitted days and bases are those of the whole month. So earlier parts must be added before the
// remainder is calculated.
void InsuredMonth::JoinEarlierParts() {
    PJ.ssk_norm_gun += FromEarlierParts(u"DEV_NORMAL_GUN");
    PJ.ssk_izin_gun += FromEarlierParts(u"DEV_IZIN_GUN");
    PJ.ssk_isvr_mat_hes += FromEarlierParts(u"DEV_NORMAL_IMA") + FromEarlierParts(u"DEV_IZIN_IMA");
    PJ.ssk_isvr_izin_hes += FromEarlierParts(u"DEV_IZIN_IMA");
    PJ.ssk_isvr_ucret_hes += FromEarlierParts(u"DEV_SSK_ISVR_UCRET");
    PJ.UzakCalismaGun += FromEarlierParts(u"DEVUZAKCALISMAGUN");
    whole_ = PJ;
}

void InsuredMonth::Apply5763PartForPrint() {
    if (!isUnder5763_ || !options_.prints || PJ.TK5763M20_TERKIN_GUN2 <= 0) return;
    Compute5763Split();
    const InsuredPart part = OrdinaryPartOfServiceYear(printedLaw_ == registeredLaw_);
    // Special work is added here, because ComputeNormalDaysAndBases subtracts it again.
    PJ.ssk_norm_gun = part.Gun + GetMadenGun() + GetDevMadenGun();
    PJ.ssk_isvr_mat_hes = part.Kazanc + GetMadenBase() + GetDevMadenBase();
    PJ.ssk_isvr_ucret_hes = part.Kazanc_Ucret + MadenWage(PJ.ssk_isvr_ucret_hes);
    if (company_.CountsActualLeave()) PJ.ssk_izin_gun = PJ.ssk_isvr_izin_hes = PJ.ssk_isci_izin_hes = 0;
}

// Keeps the days after the fifth year of service ends. Paid leave is kept, too, if it is also declared under the
// five-points law.
void InsuredMonth::KeepPartAfterFifthYear() {
    if (company_.CountsActualLeave()) return Apply5763PartForPrint();
    RemoveLeavePart(PJ);
    Apply5763PartForPrint();
    if (LawOfRest() != FivePointsLaw) return;
    PJ.ssk_izin_gun = whole_.ssk_izin_gun;
    PJ.ssk_isvr_mat_hes += whole_.ssk_isvr_izin_hes;
    PJ.ssk_isvr_ucret_hes += whole_.ssk_isvr_izin_hes;
}

// The base for the premiums of the insurance branches. 0 stands for the base of the whole month; nothing is returned if
// the employee isn't on the document.
std::optional<double> InsuredMonth::DocumentBase() {
    if (IsPartlyRemitted()) {
        if (PrintsRestOfRemission()) RestoreDayAndBaseFields(PJ, whole_);
        ComputeMadenDaysAndBases();
    }
    if (options_.work != WorkKind::Other) {
        const InsuredPart special = SpecialOfPrintedLaw();
        return IsPartlyRemitted() && special.Gun <= 0 ? std::nullopt : std::optional(special.Kazanc);
    }
    if (printedLaw_ == FivePointsLaw && Is5763Ending()) return PJ.ssk_isvr_mat_hes - GetMadenBase() - GetDevMadenBase();
    if (PrintsRestOfRemission()) {
        if (IsPartlyRemitted())
            return HasDaysOrBase(UnremittedPart()) ? std::optional(UnremittedPart().Kazanc) : std::nullopt;
        if (PJ.ssk_isvr_izin_hes == 0 || company_.CountsActualLeave()) return {};
        return PJ.ssk_isvr_izin_hes;
    }
    if (printedLaw_ == FivePointsLaw) return FivePointsDocumentBase();
    if ((printedLaw_ == Law5921 && isUnder5921_) || (printedLaw_ == Law6111 && isUnder6111_)) {
        const double remitted = RemittedPart().base;
        if (remitted == 0 && PJ.ssk_norm_gun + PJ.toplam_gun > 0) return {};
        if (IsRemittedPartSpecial()) return {};
        return remitted - GetMadenBase() - GetDevMadenBase();
    }
    if (ServiceYearOfLaw(printedLaw_) > 0 && printedLaw_ == registeredLaw_) {
        const InsuredPart part = OrdinaryPartOfServiceYear(true);
        const bool isAllSpecial = part.Kazanc == 0 && SpecialDaysOfServiceYear(true) > 0;
        return isAllSpecial ? std::nullopt : std::optional(part.Kazanc);
    }
    if (IsLawOfNextServiceYear(registeredLaw_, printedLaw_))
        return PJ.K5763M20_TERKIN_MATRAH2 == 0 ? std::nullopt : std::optional(OrdinaryPartOfServiceYear(false).Kazanc);
    return 0;
}

std::optional<double> InsuredMonth::FivePointsDocumentBase() const {
    if (PJ.itibari) {
        const double ordinary = PJ.ssk_isvr_mat_hes - GetMadenBase();
        const bool isAllNotional = GetMadenGun() == PJ.toplam_gun ||
                                   (std::fabs(ordinary) < 1 && GetMadenGun() == 30 && month_.Days() == PJ.toplam_gun);
        return isAllNotional ? std::nullopt : std::optional(ordinary);
    }
    // If a researcher's whole month was research, nothing is left for this document.
    const bool hasNoRest = PJ.Arge && HasK5763M24Terkin() && RoundAmount(PJ.K5763M24_TERKIN_MATRAH) == 0;
    return hasNoRest && PJ.toplam_gun > 0 ? std::nullopt : std::optional(0.0);
}

// --- The law under which the employee is declared ---

// After a remission has run out, the employee is declared under the five-points law if he is entitled to it, otherwise
// under no law.
void InsuredMonth::DecideLawCode() {
    if (has6111Ended_ || Is5763Exhausted()) law_ = (HasK5763M24Terkin() ? FivePointsLaw : NoLaw).toString();
    if (law_ == ResearchLaw && GetMadenGun() + GetDevMadenGun() == 0 && PJ.arge_brut == 0)
        law_ = FivePointsLaw.toString();
}

bool InsuredMonth::IsOnPrintedDocument() const {
    const bool isOrdinary = options_.work == WorkKind::Other;
    if (isOrdinary && !options_.documentKind.isEmpty() && options_.documentKind != OrdinaryDocumentKind()) return false;
    if (isOrdinary && registeredLaw_ == ResearchLaw && IsArgeNotRetired()) return printedLaw_ == LawOfRest();
    if (law_ == printedLaw_) return true;
    if (!isOrdinary) return IsPartlyRemitted() && printedLaw_ == LawOfRest();
    if (isUnder5763_ && ServiceYearOfLaw(printedLaw_) > 0) return true;
    // The printed document may be the one for the days that the employee's own remission doesn't cover.
    return (IsDeclaredUnderRemissionLaw() && printedLaw_ == LawOfRest()) ||
           (Is5763Ending() && printedLaw_ == FivePointsLaw);
}

bool InsuredMonth::IsDeclaredUnderRemissionLaw() const {
    return (isUnder5763_ && ServiceYearOfLaw(law_) > 0) || (isUnder5921_ && law_ == Law5921) ||
           (isUnder6111_ && law_ == Law6111);
}

bool InsuredMonth::PrintsRestOfRemission() const {
    return IsDeclaredUnderRemissionLaw() && IsLawAmong(printedLaw_, {FivePointsLaw, NoLaw});
}

// Whether the employee's row still names law 5763, but nothing is remitted by it any more. He is then declared like
// other employees.
bool InsuredMonth::Is5763Exhausted() const {
    return IsYes(row_, u"K5763_M20_TERKIN") && PJ.K5763M20_TERKIN_TUTAR == 0 && PJ.ssk_isvr > 0;
}

// Whether the employee's fifth year of service, the last one with this remission, ends within the month.
bool InsuredMonth::Is5763Ending() const {
    return isUnder5763_ && registeredLaw_ == LastServiceYearLaw && PJ.TK5763M20_TERKIN_GUN2 > 0;
}

bool InsuredMonth::HasK5763M24Terkin() const { return IsYes(row_, u"K5763_M24_TERKIN"); }

// --- Laws 5921 and 6111, which may begin or end within the month ---

double InsuredMonth::RemissibleDays() const {
    return whole_.ssk_norm_gun + (company_.CountsActualLeave() ? whole_.ssk_izin_gun : 0);
}

bool InsuredMonth::Is5921Partial() const { return isUnder5921_ && RemissibleDays() != PJ.TK5921GM9_TERKIN_GUN; }

bool InsuredMonth::Is6111Partial() const {
    return isUnder6111_ && whole_.ssk_norm_gun > 0 && RemissibleDays() != PJ.TK6111GM10_TERKIN_GUN;
}

InsuredMonth::RemittedFigures InsuredMonth::RemittedPart() const {
    return isUnder5921_
               ? RemittedFigures{double(PJ.TK5921GM9_TERKIN_GUN), PJ.K5921GM9_TERKIN_MATRAH, PJ.K5921GM9_TERKIN_UCRET}
               : RemittedFigures{double(PJ.TK6111GM10_TERKIN_GUN), PJ.K6111GM10_TERKIN_MATRAH,
                                 PJ.K6111GM10_TERKIN_UCRET};
}

// Whether the part of the month for which premiums are waived consists only of special work, such as mining or
// research. The payroll doesn't say on which days this work was done, so it is counted in the waived part first.
bool InsuredMonth::IsRemittedPartSpecial() const {
    const RemittedFigures remitted = RemittedPart();
    return IsPartlyRemitted() && maden_.Gun > 0 && (maden_.Gun >= remitted.days || maden_.Kazanc >= remitted.base);
}

InsuredPart InsuredMonth::UnremittedSpecialPart() const {
    const double days = maden_.Gun - RemittedPart().days;
    if (!IsPartlyRemitted() || days <= 0) return {};
    const double share = days / maden_.Gun;
    return {days, RoundAmount(maden_.Kazanc * share), RoundAmount(maden_.Kazanc_Ucret * share),
            std::min(maden_.UzakCalismaGunu, days)};
}

InsuredPart InsuredMonth::SpecialOfPrintedLaw() const {
    return printedLaw_ == registeredLaw_ ? maden_ - UnremittedSpecialPart() : UnremittedSpecialPart();
}

// Returns the part of the month for which law 5921 or 6111 waives no premiums. Paid leave can be in it. Special work,
// such as mining or research, is left out, because it is declared in rows of its own.
InsuredPart InsuredMonth::UnremittedPart() const {
    const RemittedFigures remitted = RemittedPart();
    const InsuredPart all{whole_.ssk_norm_gun + whole_.ssk_izin_gun, whole_.ssk_isvr_mat_hes,
                          whole_.ssk_isvr_ucret_hes + whole_.ssk_isci_taban_fark};
    return all - (IsRemittedPartSpecial()
                      ? maden_
                      : InsuredPart{remitted.days, RoundAmount(remitted.base), RoundAmount(remitted.wage)});
}
