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
    for (const Employment& period : company_.EmploymentsOf(month_.employee)) {
        employment_.entry = period.entry;
        if (!month_.Contains(period.exit)) continue;
        employment_.exit = period.exit;
        employment_.exitReason = period.exitReason;
    }
}

// --- The calculated month ---

// False when nothing of the month belongs to the document.
bool InsuredMonth::ComputeEmployeeMonth(PremiumDocBuffers& totals) {
    const PayrollParameters P = company_.Queries.Parameters();
    const PremiumDocEmployee employee{.SicilAy = row_,
                                      .SskDurum = status_,
                                      .Cinsiyet = Letter(row_, u"CINSIYETI", 'E'),
                                      .GirisTar = employment_.entry,
                                      .CikisTar = employment_.exit};
    const char kind = LetterOf(options_.work);
    if (options_.isDifference) {
        FillFarkPremiumDocRecord(totals, P, month_.year, month_.month, employee, PJ, kind);
        calculated_ = PJ;
        return true;
    }

    CalculateBrut2Net(PJ, P, {.SicilNo = month_.employee, .SimdikiAyIci = company_.PartsOfMonth()});
    calculated_ = PJ;
    showsNormalDays_ = IsPremiumDocLawCode(options_.prints ? printedLaw_ : registeredLaw_);
    DetectRemissionMembership();
    const std::optional<double> base = DocumentBase();
    if (!base) return false;
    // An e-declaration has no totals; but this is also where a pensioner's research becomes ordinary work.
    if (options_.prints || (status_ == 'E' && PJ.Arge)) FillPremiumDocRecord(totals, P, employee, PJ, kind, *base);
    DecideLawCode();
    return !options_.prints || IsOnPrintedDocument();
}

// A member stands with his normal days on the remission's document, and with his paid leave on another.
void InsuredMonth::DetectRemissionMembership() {
    of5763_ = IsYes(row_, u"K5763_M20_TERKIN");
    of5921_ = IsYes(row_, u"K5921_GM9_TERKIN");
    of6111_ = IsYes(row_, u"K6111_GM10_TERKIN") &&
              TSicilAyBilgi::BelongsToK6111GM10(month_.employee, month_.company, month_.year, month_.month);
    if (!IsRemissionMember()) return;

    const double leaveDays = Carried(u"DEV_IZIN_GUN") + PJ.ssk_izin_gun;
    const bool fillsMonth = Carried(u"DEV_NORMAL_GUN") + PJ.ssk_norm_gun + leaveDays >= 30;
    missesOtherDocument_ = IsPartial() || (leaveDays > 0 && fillsMonth && !company_.CountsActualLeave());
    if (!showsNormalDays_) return KeepLeavePartOnly(PJ);
    if (!company_.CountsActualLeave()) RemoveLeavePart(PJ);
    Apply5763PartForPrint();
}

void InsuredMonth::Apply5763PartForPrint() {
    if (!of5763_ || !options_.prints || PJ.TK5763M20_TERKIN_GUN2 <= 0) return;
    Compute5763Split();
    const bool isFirst = printedLaw_ == registeredLaw_;
    const double days = isFirst ? PJ.TK5763M20_TERKIN_GUN1 : PJ.TK5763M20_TERKIN_GUN2;
    PJ.ssk_norm_gun = days;
    PJ.ssk_isvr_mat_hes = isFirst ? PJ.K5763M20_TERKIN_MATRAH1 : PJ.K5763M20_TERKIN_MATRAH2;
    PJ.ssk_isvr_ucret_hes = isFirst ? firstYearWage_ : secondYearWage_;
    if (company_.CountsActualLeave()) PJ.ssk_izin_gun = PJ.ssk_isvr_izin_hes = PJ.ssk_isci_izin_hes = 0;
}

// The base that the branches' premiums are taken of: 0 for the month's own, none when the document has nothing of him.
std::optional<double> InsuredMonth::DocumentBase() {
    if (printedLaw_ == NoLaw && IsMemberUnderOwnCode()) {
        if (IsPartial()) {
            RestoreDayAndBaseFields(PJ, calculated_);
            return UnremittedPart().Kazanc;
        }
        return PJ.ssk_isvr_izin_hes == 0 ? std::nullopt : std::optional(PJ.ssk_isvr_izin_hes);
    }
    if (printedLaw_ == FivePointsLaw && options_.work == WorkKind::Other) return FivePointsDocumentBase();
    if (printedLaw_ == Law5921) return PJ.K5921GM9_TERKIN_MATRAH;
    if (printedLaw_ == Law6111) {
        if (PJ.K6111GM10_TERKIN_MATRAH == 0 && PJ.toplam_gun > 0) return {};
        return PJ.K6111GM10_TERKIN_MATRAH - (PJ.itibari && options_.work == WorkKind::Other ? PJ.maden_isvr_hes : 0);
    }
    if (ServiceYearOfLaw(printedLaw_) > 0 && printedLaw_ == registeredLaw_) return PJ.K5763M20_TERKIN_MATRAH1;
    if (IsLawOfNextServiceYear(registeredLaw_, printedLaw_))
        return PJ.K5763M20_TERKIN_MATRAH2 == 0 ? std::nullopt : std::optional(PJ.K5763M20_TERKIN_MATRAH2);
    return 0;
}

std::optional<double> InsuredMonth::FivePointsDocumentBase() const {
    if (PJ.itibari) {
        const double ordinary = PJ.ssk_isvr_mat_hes - GetMadenBase();
        const bool isAllNotional = GetMadenGun() == PJ.toplam_gun ||
                                   (std::fabs(ordinary) < 1 && GetMadenGun() == 30 && month_.Days() == PJ.toplam_gun);
        return isAllNotional ? std::nullopt : std::optional(ordinary);
    }
    if (!HasK5763M24Terkin()) return 0;
    if (RoundAmount(PJ.K5763M24_TERKIN_MATRAH) == 0 && PJ.toplam_gun > 0) return {};
    // The five points are also granted on the days underground, but those have a document of their own.
    return PJ.K5763M24_TERKIN_MATRAH - (PJ.Arge ? 0 : GetMadenBase() + GetDevMadenBase());
}

// --- The law ---

// A remission that has run out leaves the five points, or nothing.
void InsuredMonth::DecideLawCode() {
    if ((IsYes(row_, u"K6111_GM10_TERKIN") && !of6111_) || Is5763Exhausted())
        law_ = (HasK5763M24Terkin() ? FivePointsLaw : NoLaw).toString();
    if (law_ == ResearchLaw && GetMadenGun() == 0 && PJ.arge_brut == 0) law_ = FivePointsLaw.toString();
}

bool InsuredMonth::IsOnPrintedDocument() const {
    if (law_ == printedLaw_ || ServiceYearOfLaw(printedLaw_) > 0) return true;
    // What his own law leaves of the month.
    const bool hasRest = IsLawAmong(law_, {ResearchLaw, Law6111}) || IsMemberUnderOwnCode();
    return hasRest && options_.work == WorkKind::Other && IsLawAmong(printedLaw_, {FivePointsLaw, NoLaw});
}

bool InsuredMonth::IsMemberUnderOwnCode() const {
    return (of5763_ && ServiceYearOfLaw(law_) > 0) || (of5921_ && law_ == Law5921) || (of6111_ && law_ == Law6111);
}

bool InsuredMonth::Is5763Exhausted() const { return of5763_ && PJ.K5763M20_TERKIN_TUTAR == 0 && PJ.ssk_isvr > 0; }

bool InsuredMonth::HasK5763M24Terkin() const { return IsYes(row_, u"K5763_M24_TERKIN"); }

// --- Laws 5921 and 6111, which may begin or end within the month ---

bool InsuredMonth::Is5921Partial() const {
    const double leave = company_.CountsActualLeave() ? PJ.toplam_izin_gun : 0;
    return of5921_ && Carried(u"DEV_NORMAL_GUN") + calculated_.ssk_norm_gun != PJ.TK5921GM9_TERKIN_GUN - leave;
}

bool InsuredMonth::Is6111Partial() const {
    if (!of6111_) return false;
    const double leave = company_.CountsActualLeave() ? PJ.toplam_izin_gun : 0;
    const double days = Carried(u"DEV_NORMAL_GUN") + calculated_.ssk_norm_gun;
    return days > 0 && days != PJ.TK6111GM10_TERKIN_GUN - leave;
}

InsuredMonth::Remitted InsuredMonth::RemittedPart() const {
    if (of5921_) return {double(PJ.TK5921GM9_TERKIN_GUN), PJ.K5921GM9_TERKIN_MATRAH, PJ.K5921GM9_TERKIN_UCRET};
    return {double(PJ.TK6111GM10_TERKIN_GUN), PJ.K6111GM10_TERKIN_MATRAH, PJ.K6111GM10_TERKIN_UCRET};
}

InsuredPart InsuredMonth::UnremittedPart() const {
    const Remitted remitted = RemittedPart();
    const puantaj_record& whole = calculated_;
    return {.Gun = whole.ssk_norm_gun + whole.ssk_izin_gun - remitted.days,
            .Kazanc = whole.ssk_isvr_mat_hes - RoundAmount(remitted.base),
            .Kazanc_Ucret = whole.ssk_isvr_ucret_hes + whole.ssk_isci_taban_fark - RoundAmount(remitted.wage)};
}
