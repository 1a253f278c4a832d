// The days, bases and missing days of an InsuredMonth.

#include "framework/foundation/amounts.h"
#include "module/common/payroll_settings.h"
#include "module/engine/incentives/incentive_service_year.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/results/report_routines.h"
#include "module/sgk_online/premium/insured_month.h"
#include "module/sgk_online/premium/law_codes.h"

namespace {

// SGK's codes for the reason of missing days.
const QString SeveralReasonsCode = u"12"_s;
const QString OnOtherDocumentCode = u"25"_s;

// Codes 27 and 29 are kept. They already mean "short-time work and other reasons" and "pandemic leave and other
// reasons".
void SetMissingDayReason(MissingDays& missing, const QString& reason) {
    if (missing.reason != u"27" && missing.reason != u"29") missing.reason = reason;
}

}  // namespace

// --- Days and bases ---

void InsuredMonth::PrepareRowValues() {
    ComputeLeaveDaysAndBase();
    ComputeMadenDaysAndBases();
    Compute5763Split();
    maden_.UzakCalismaGunu = std::min(maden_.UzakCalismaGunu, maden_.Gun);
    if (PJ.IsFullTimeArge) {
        normal_.Gun -= leave_.Gun;
        maden_.Gun += leave_.Gun;
    }
    normal_.UzakCalismaGunu = std::min(normal_.UzakCalismaGunu, normal_.Gun);

    if (options_.work != WorkKind::Other) {
        const bool isOfKind = options_.work == WorkKind::Notional   ? PJ.itibari
                              : options_.work == WorkKind::Research ? IsArgeNotRetired()
                                                                    : !PJ.itibari && !IsArgeNotRetired();
        if (IsPartlyRemitted()) maden_ = SpecialOfPrintedLaw();
        std::swap(normal_, maden_);
        if (!isOfKind) normal_ = {};
    }
    normal_.Kazanc = RoundDecimal(normal_.Kazanc, 2);
}

InsuredPart InsuredMonth::ChooseNormalPart() const {
    const InsuredPart all{PJ.ssk_norm_gun + PJ.ssk_izin_gun, PJ.ssk_isvr_mat_hes,
                          PJ.ssk_isvr_ucret_hes + PJ.ssk_isci_taban_fark};
    if (!isUnder5921_ && !isUnder6111_) return all;
    if (PrintsRestOfRemission()) return IsPartlyRemitted() ? UnremittedPart() : all;

    const RemittedFigures remitted = RemittedPart();
    InsuredPart part{remitted.days, remitted.base, remitted.wage + PJ.ssk_isci_taban_fark};
    // Only a bonus was paid, in a month without work, so there are no premium days.
    if (!isUnder5921_ && part.Kazanc_Ucret == 0 && part.Gun == 30 && part.Kazanc > 0) part.Gun = 0;
    return part;
}

void InsuredMonth::ComputeNormalDaysAndBases() {
    normal_ = ChooseNormalPart();
    normal_.UzakCalismaGunu = PJ.UzakCalismaGun;
    normal_.Gun += FromEarlierPartsIfNotJoined(u"DEV_NORMAL_GUN") + FromEarlierPartsIfNotJoined(u"DEV_IZIN_GUN");
    normal_.UzakCalismaGunu += FromEarlierPartsIfNotJoined(u"DEVUZAKCALISMAGUN");
    normal_.Kazanc += FromEarlierPartsIfNotJoined(u"DEV_NORMAL_IMA") + FromEarlierPartsIfNotJoined(u"DEV_IZIN_IMA");
    normal_.Kazanc_Ucret += FromEarlierPartsIfNotJoined(u"DEV_SSK_ISVR_UCRET");
    // Special work is subtracted from the days that are remitted, not from the days that the remission doesn't cover.
    if (PrintsRestOfRemission() && !(printedLaw_ == FivePointsLaw && Is5763Ending())) return;
    if (PJ.ayicidahil_diger_tavanfazlasi_isvr_hes == 0) {
        normal_.Gun -= GetMadenGun() + GetDevMadenGun();
        if (IsSpecialWorker(PJ.UzakArgeGun))
            normal_.UzakCalismaGunu -= PJ.UzakArgeGun + FromEarlierParts(u"DEVARGEUZAKCALGUN");
    }
    const double special = GetMadenBase() + GetDevMadenBase();
    normal_.Kazanc -= special;
    normal_.Kazanc_Ucret -=
        (options_.isDifference ? IsArgeNotRetired() : PJ.Arge) ? special : MadenWage(normal_.Kazanc_Ucret);
    normal_.Kazanc_Ucret = RoundAmount(normal_.Kazanc_Ucret);  // a sum of cents may be slightly below zero
    if (normal_.Kazanc_Ucret > normal_.Kazanc || normal_.Kazanc_Ucret < 0) normal_.Kazanc_Ucret = normal_.Kazanc;
    if (IsRemittedPartSpecial()) normal_ = {};
}

void InsuredMonth::ComputeLeaveDaysAndBase() {
    const bool hasFivePoints = IsRemissionMember() && HasK5763M24Terkin();
    const double days =
        (hasFivePoints ? PJ.TK5763M24_TERKIN_GUN : PJ.ssk_izin_gun) + FromEarlierPartsIfNotJoined(u"DEV_IZIN_GUN");
    const double base = (hasFivePoints ? PJ.K5763M24_TERKIN_MATRAH : PJ.ssk_isvr_izin_hes) +
                        FromEarlierPartsIfNotJoined(u"DEV_IZIN_IMA");
    leave_ = options_.isDifference || days >= 1 ? InsuredPart{days, base, base} : InsuredPart();
}

void InsuredMonth::ComputeMadenDaysAndBases() {
    maden_ = {.Kazanc = GetMadenBase() + GetDevMadenBase()};
    if (!IsArgeNotRetired() || PJ.ayicidahil_diger_tavanfazlasi_isvr_hes == 0) {
        maden_.Gun = PJ.maden_gun + FromEarlierParts(u"DEV_MADEN_GUN");
        maden_.UzakCalismaGunu = PJ.UzakArgeGun + FromEarlierParts(u"DEVARGEUZAKCALGUN");
    }
    maden_.Kazanc_Ucret = IsArgeNotRetired()
                              ? maden_.Kazanc
                              : MadenWage(FromEarlierPartsIfNotJoined(u"DEV_SSK_ISVR_UCRET") + PJ.ssk_isvr_ucret_hes);
}

double InsuredMonth::MadenWage(double wage) const {
    // The wage for special work is a share of the whole month's wage, even if the remission covers only a part of the
    // month.
    if (IsRemissionMember()) wage = whole_.ssk_isvr_ucret_hes;
    return TK5510M80::DoGetMadenUcret(wage, calculated_, row_, company_.Results.Row(), options_.isDifference);
}

// The engine's days under law 5763 include special work. Special work has no dates, so it is counted in the earlier
// year of service first.
double InsuredMonth::SpecialDaysOfServiceYear(bool isFirst) const {
    const double all = GetMadenGun() + GetDevMadenGun();
    const double ofFirst = std::min<double>(all, PJ.TK5763M20_TERKIN_GUN1);
    return isFirst ? ofFirst : all - ofFirst;
}

// Leaves out special work, for whose days other premium rates apply.
InsuredPart InsuredMonth::OrdinaryPartOfServiceYear(bool isFirst) const {
    const double all = GetMadenGun() + GetDevMadenGun();
    const double days = isFirst ? PJ.TK5763M20_TERKIN_GUN1 : PJ.TK5763M20_TERKIN_GUN2;
    const double wage = isFirst ? firstYearWage_ : secondYearWage_;
    if (all <= 0) return {days, isFirst ? PJ.K5763M20_TERKIN_MATRAH1 : PJ.K5763M20_TERKIN_MATRAH2, wage};
    const double ordinary = days - SpecialDaysOfServiceYear(isFirst);
    const double ofBoth = PJ.TK5763M20_TERKIN_GUN1 + PJ.TK5763M20_TERKIN_GUN2 - all;
    const double base = PJ.K5763M20_TERKIN_MATRAH1 + PJ.K5763M20_TERKIN_MATRAH2 - GetMadenBase() - GetDevMadenBase();
    return ofBoth > 0 ? InsuredPart{ordinary, base * ordinary / ofBoth, wage} : InsuredPart{0, isFirst ? base : 0, 0};
}

// Each year of service has a law of its own. If a year of service ends within the month, its days and wage are split at
// that date.
void InsuredMonth::Compute5763Split() {
    ComputeNormalDaysAndBases();
    if (!isUnder5763_) return;
    double days = normal_.Gun, before = 0, after = 0;
    const int year = GetIncentiveServiceYear(month_.company, month_.employee, days, StartOfService(), before, after,
                                             normal_.Kazanc, month_.year, month_.month);
    const double dailyWage = days > 0 ? normal_.Kazanc_Ucret / days : 0;
    firstYearWage_ = dailyWage * (PJ.TK5763M20_TERKIN_GUN1 - SpecialDaysOfServiceYear(true));
    secondYearWage_ = dailyWage * (PJ.TK5763M20_TERKIN_GUN2 - SpecialDaysOfServiceYear(false));
    secondYearLaw_ = (year < std::ssize(ServiceYearLaws) ? ServiceYearLaws[year] : FivePointsLaw).toString();
}

// The date from which the engine counts the years of service.
TDateTime InsuredMonth::StartOfService() const {
    return row_.FieldByName(GetSetting_K5763M20GIRISTARKONTROL() ? u"GIRISTARIHI"_s : u"BUNYE_GIRTAR"_s)->AsDateTime();
}

// --- Missing days ---

// A row with fewer than 30 days must explain the missing ones: either by recorded leave, or by saying that they are on
// another document.
MissingDays InsuredMonth::ComputeMissingDays(const InsuredLine& line, const QString& law, RowKind kind) const {
    const double days = line.Gun;
    if (days >= 30) return {};
    MissingDays missing;
    if (company_.HasUnpaidLeave(month_.employee))
        missing = GetMissingDayReason(month_.company, month_.employee, month_.year, month_.month);
    if (missing.reason.startsWith(u'0')) missing.reason.remove(0, 1);

    const double declared =
        FromEarlierParts(u"DEV_NORMAL_GUN") + PJ.toplam_gun + FromEarlierParts(u"DEV_IZIN_GUN") + missing.days;
    const double daysOfMonth = DeclaredDaysOfMonth(declared);
    const auto restIsElsewhere = [&] {
        missing.days = daysOfMonth - days;
        SetMissingDayReason(missing, OnOtherDocumentCode);
    };
    if (PJ.K5763M20_TERKIN_MATRAH2 > 0) {
        if (kind == RowKind::FirstServiceYear || kind == RowKind::SecondServiceYear)
            missing = Compute5763PartMissingDays(kind == RowKind::FirstServiceYear, daysOfMonth);
        else if (PJ.ssk_isvr_izin_hes > 0)
            restIsElsewhere();
    }

    if (kind == RowKind::Special) {
        if (days < daysOfMonth && daysOfMonth != missing.days + days) restIsElsewhere();
    } else if (maden_.Gun <= 0) {
        AddDaysOfOtherDocuments(missing, days, daysOfMonth, law);
    } else {
        if (missing.days == 0) {
            SetMissingDayReason(missing, OnOtherDocumentCode);
            if (daysOfMonth > 30 && month_.Days() > 30) missing.days = 1;
        }
        missing.days = days >= daysOfMonth || PJ.IsFullTimeArge ? missing.days + maden_.Gun : daysOfMonth - days;
    }
    ExtendMissingDaysToEmployment(missing, days, declared);
    return missing;
}

// Returns the days from which missing days are counted. A whole month may count with its calendar days, though it is
// paid as 30 days.
double InsuredMonth::DeclaredDaysOfMonth(double declared) const {
    const bool enters = month_.Contains(employment_.entry);
    const bool isWholeMonth = !enters && !month_.Contains(employment_.exit);
    const double special = GetMadenGun() + GetDevMadenGun();
    const bool isPartlySpecial = special > 0 && special < declared && !PJ.IsFullTimeArge;
    if (isPartlySpecial && (isWholeMonth || employment_.entry == month_.FirstDay())) return month_.Days();
    return declared == 30 && month_.Days() == 31 && isWholeMonth ? 31 : declared;
}

void InsuredMonth::AddDaysOfOtherDocuments(MissingDays& missing, double days, double daysOfMonth,
                                           const QString& law) const {
    if (isUnder5763_ && HasK5763M24Terkin() &&
        PJ.TK5763M20_TERKIN_GUN1 + PJ.TK5763M20_TERKIN_GUN2 + PJ.TK5763M24_TERKIN_GUN > 0) {
        if (daysOfMonth > 30 && missing.days == 1 && month_.Days() == 31) missing = {};
        if (PJ.TK5763M24_TERKIN_GUN <= 0) return;
        SetMissingDayReason(missing,
                            law != FivePointsLaw || missing.days == 0 ? OnOtherDocumentCode : SeveralReasonsCode);
        missing.days = daysOfMonth - days;
    } else if (missesOtherDocument_) {
        if (!IsLawAmong(law, {Law5921, Law6111}))
            missing.days = daysOfMonth - days;
        else if (IsPartlyRemitted())
            missing.days = daysOfMonth - RemittedPart().days;
        else if (!company_.CountsActualLeave())
            missing.days = whole_.ssk_izin_gun;
        SetMissingDayReason(missing, OnOtherDocumentCode);
    }
}

MissingDays InsuredMonth::Compute5763PartMissingDays(bool isFirst, double daysOfMonth) const {
    const TDateTime anniversary =
        month_.FirstDay() + std::min(int(DecodeDate(StartOfService()).day), month_.Days()) - 1;
    const MissingDays leave =
        isFirst ? GetLeaveReasonCode(month_.company, month_.employee, month_.FirstDay(), anniversary - 1)
                : GetLeaveReasonCode(month_.company, month_.employee, anniversary, month_.LastDay());
    return {daysOfMonth - OrdinaryPartOfServiceYear(isFirst).Gun,
            leave.days != 0 ? SeveralReasonsCode : OnOtherDocumentCode};
}

// SGK accepts a row only if its days and missing days add up to the days of employment.
void InsuredMonth::ExtendMissingDaysToEmployment(MissingDays& missing, double days, double declared) const {
    const double accounted = days + missing.days;
    if (accounted >= month_.Days()) return;
    double employed = month_.Days();
    const Employments periods = EmploymentsBeginningOrEnding();
    if (!periods.empty()) {
        const Employment& stated = periods.back();  // its dates are shown on the row
        employed = (month_.Contains(stated.exit) ? stated.exit : month_.LastDay()) + 1 -
                   std::max(stated.entry, month_.FirstDay());
        if (employed <= 0) employed = declared;
        if (accounted >= employed) return;
    }
    missing.days = employed - days;
    if (periods.empty() || accounted < 30)
        SetMissingDayReason(missing, missing.reason.isEmpty() ? OnOtherDocumentCode : SeveralReasonsCode);
}
