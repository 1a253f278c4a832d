// The lines and rows of an InsuredMonth, and the document that each belongs to.

#include "module/common/payroll_settings.h"
#include "module/engine/results/report_routines.h"
#include "module/sgk_online/premium/insured_month.h"
#include "module/sgk_online/premium/law_codes.h"
#include "module/sgk_online/premium/premium_employees.h"

namespace {

const QString UndergroundDocumentKind = u"05"_s;

void SetEntryAndExit(InsuredLine& line, const Employment& period, const YearMonth& month) {
    line.GirGun = month.Contains(period.entry) ? DecodeDate(period.entry).day : 0;
    line.CikGun = month.Contains(period.exit) ? DecodeDate(period.exit).day : 0;
    line.CikNeden = line.CikGun > 0 ? period.reasonCode : QString();
}

}  // namespace

std::vector<InsuredLine> InsuredMonth::PrintedLines(PremiumDocBuffers& totals) {
    PremiumDocBuffers newTotals = totals;
    if (!ComputeEmployeeMonth(newTotals)) return {};
    PrepareRowValues();
    if (options_.isDifference && normal_.Kazanc + maden_.Kazanc == 0) return {};
    // An employee with neither days nor earnings is still listed, but only on the document for ordinary work.
    const bool isEmpty = !IsPositiveDays(normal_.Gun) && normal_.Kazanc + normal_.Kazanc_Ucret <= 0;
    if (isEmpty && options_.work != WorkKind::Other) return {};
    AddNormalLines();
    totals = newTotals;
    return std::move(lines_);
}

std::vector<InsuredLine> InsuredMonth::DeclaredRows() {
    PremiumDocBuffers unused;
    if (!ComputeEmployeeMonth(unused)) return {};
    PrepareRowValues();
    if (options_.isDifference && normal_.Kazanc + maden_.Kazanc == 0) return {};
    AddInsuredRowsOfEmployee();
    if (lines_.empty()) AddNormalLines();
    return std::move(lines_);
}

void InsuredMonth::AddInsuredRowsOfEmployee() {
    // Each year of service has a law of its own. If an employee left and came back within the month, he gets a row for
    // each employment instead of one for each year of service.
    if (isUnder5763_ && EmploymentsBeginningOrEnding().size() < 2)
        AddServiceYearRows();
    else if (HasDaysOrBase(normal_))
        AddNormalLines();
    if (HasDaysOrBase(maden_)) AddSpecialRows();
    if (HasRestRow()) AddRestRow();
}

void InsuredMonth::AddServiceYearRows() {
    InsuredPart first = OrdinaryPartOfServiceYear(true), second = OrdinaryPartOfServiceYear(false);
    first.UzakCalismaGunu = second.UzakCalismaGunu = normal_.UzakCalismaGunu;
    if (HasDaysOrBase(first)) AddInsuredRow(first, RowKind::FirstServiceYear);
    if (HasDaysOrBase(second)) AddInsuredRow(second, RowKind::SecondServiceYear);
    if (PJ.TK5763M20_TERKIN_GUN1 + PJ.TK5763M20_TERKIN_GUN2 == 0 && normal_.Kazanc > 0)
        AddInsuredRow(normal_, RowKind::Rest);
}

void InsuredMonth::AddSpecialRows() {
    const InsuredPart rest = UnremittedSpecialPart(), remitted = maden_ - rest;
    if (HasDaysOrBase(remitted)) AddLines(remitted, RowKind::Special, normal_.Gun);
    if (!HasDaysOrBase(rest)) return;
    const size_t before = lines_.size();
    AddLines(rest, RowKind::Special, normal_.Gun + remitted.Gun);
    for (size_t i = before; i < lines_.size(); ++i) lines_[i].Kanun = LawOfRest();
}

bool InsuredMonth::HasRestRow() const {
    return IsRemissionMember() && (!company_.CountsActualLeave() || IsPartlyRemitted());
}

// Adds a row for the days that a remission doesn't cover: those outside its term, or otherwise the paid leave.
void InsuredMonth::AddRestRow() {
    RestoreDayAndBaseFields(PJ, whole_);
    InsuredPart rest;
    if (IsPartlyRemitted()) {
        rest = UnremittedPart();
        if (!HasDaysOrBase(rest)) return;
    } else {
        KeepLeavePartOnly(PJ);
        if (HasK5763M24Terkin()) {
            const double remitted = isUnder5921_ || isUnder6111_ ? RemittedPart().days
                                                                 : PJ.TK5763M20_TERKIN_GUN1 + PJ.TK5763M20_TERKIN_GUN2;
            if (PJ.isci_gun == remitted) return;
        } else if (PJ.ssk_izin_gun <= 0) {
            return;
        }
        ComputeLeaveDaysAndBase();
        if (leave_.Gun <= 0) return;
        rest = leave_;
    }
    // If the fifth year of service ends in this month, the employee may already have a row under the same law. Both are
    // merged into one.
    const auto after = std::ranges::find(lines_, LawOfRest(), &InsuredLine::Kanun);
    if (Is5763Ending() && after != lines_.end()) {
        rest = {rest.Gun + after->Gun, rest.Kazanc + after->Kazanc, rest.Kazanc_Ucret + after->Kazanc_Ucret};
        lines_.erase(after);
    }
    rest.UzakCalismaGunu = normal_.UzakCalismaGunu;
    AddInsuredRow(rest, RowKind::Rest);
}

void InsuredMonth::AddNormalLines() {
    AddLines(normal_, options_.prints ? KindOfPrintedLine() : RowKind::Normal, maden_.Gun);
}

void InsuredMonth::AddLines(const InsuredPart& part, RowKind kind, double otherDays) {
    const Employments periods = EmploymentsBeginningOrEnding();
    if (periods.size() > 1)
        EmitRowsPerEmploymentPeriod(periods, part, kind, otherDays);
    else
        AddInsuredRow(part, kind);
}

InsuredMonth::RowKind InsuredMonth::KindOfPrintedLine() const {
    if (options_.work != WorkKind::Other) return RowKind::Special;
    if (ServiceYearOfLaw(printedLaw_) > 0 && printedLaw_ == registeredLaw_) return RowKind::FirstServiceYear;
    return IsLawOfNextServiceYear(registeredLaw_, printedLaw_) ? RowKind::SecondServiceYear : RowKind::Normal;
}

void InsuredMonth::AddInsuredRow(const InsuredPart& part, RowKind kind) {
    InsuredLine line{part};
    line.UzakCalismaGunu = std::min(part.UzakCalismaGunu, part.Gun);
    line.ordinaryDays = kind == RowKind::Special ? normal_.Gun : part.Gun;
    SetEntryAndExit(line, employment_, month_);
    SelectRowDocument(line, kind);
    if (!options_.isDifference) line.missing = ComputeMissingDays(line, line.Kanun, kind);
    lines_.push_back(line);
}

bool InsuredMonth::HasNotionalService() const {
    return calculated_.maden_gun + GetDevMadenGun() > 0 && (calculated_.itibari || MirvalenFlag("ITIBARICALISMA"));
}

// Returns the document kind for ordinary days. The card's kind may be one for notional service, whose additional
// service time ordinary days don't earn. They are then declared as kind 01.
QString InsuredMonth::OrdinaryDocumentKind() const {
    const QString kind = Text(row_, u"BELGE").left(2);
    const bool isOfService = Text(row_, u"TASARRUFNO").isEmpty() && NotionalServiceDocumentKinds.contains(kind);
    return isOfService && HasNotionalService() ? u"01"_s : kind;
}

void InsuredMonth::SelectRowDocument(InsuredLine& line, RowKind kind) const {
    line.belge = OrdinaryDocumentKind();
    if (options_.prints) {
        line.Kanun = printedLaw_;
    } else if (kind == RowKind::Special) {
        line.Kanun = law_;
        if (HasNotionalService())
            line.belge = Text(row_, Text(row_, u"TASARRUFNO").isEmpty() ? u"BELGE"_s : u"TASARRUFNO"_s).left(2);
        else if (!IsArgeNotRetired())
            line.belge = UndergroundDocumentKind;
    } else if (kind == RowKind::Rest || IsArgeNotRetired()) {
        line.Kanun = LawOfRest();
    } else {
        line.Kanun = kind == RowKind::SecondServiceYear ? secondYearLaw_ : law_;
    }
}

QString InsuredMonth::LawOfRest() const {
    if (IsArgeNotRetired() && law_ == ResearchLaw) {
        const double remittedForDisability = Amount(row_, u"YEDEK1_TERKIN");
        if (remittedForDisability == 100) return u"14857"_s;
        if (remittedForDisability == 50) return u"54857"_s;
    }
    return (PJ.K5763M24_TERKIN_TUTAR > 0 ? FivePointsLaw : NoLaw).toString();
}

// --- Several employments in one month ---

Employments InsuredMonth::EmploymentsBeginningOrEnding() const {
    Employments periods = company_.EmploymentsOf(month_.employee);
    std::erase_if(periods,
                  [&](const Employment& one) { return !month_.Contains(one.entry) && !month_.Contains(one.exit); });
    return periods;
}

// Divides the base among the employments by their days; the last one gets the remainder from rounding. Special work has
// no dates, so the earlier employments get the ordinary days first.
void InsuredMonth::EmitRowsPerEmploymentPeriod(const Employments& periods, const InsuredPart& part, RowKind kind,
                                               double otherDays) {
    const bool isSpecial = kind == RowKind::Special;
    InsuredPart left = part;
    for (const Employment& period : periods) {
        const TDateTime start = std::max(period.entry, month_.FirstDay());
        const TDateTime end = month_.Contains(period.exit) ? period.exit : month_.LastDay();
        const double employed = end + 1 - start;
        InsuredLine line{left};
        line.countsPerson = &period == &periods.back();
        line.missing = GetLeaveReasonCode(month_.company, month_.employee, start, end + 1, IsRemissionMember());
        if (line.missing.days > 0 && line.missing.reason.isEmpty()) line.missing.reason = u"25"_s;
        if (line.missing.reason.startsWith(u'0')) line.missing.reason.remove(0, 1);  // no row has the leading zero
        if (!line.countsPerson) {
            const double worked = employed - line.missing.days;
            const double days = worked > left.Gun + otherDays ? 0 : worked;
            line.Gun = isSpecial ? std::max(days - otherDays, 0.0) : std::min(days, left.Gun);
            otherDays -= days - line.Gun;
            if (isSpecial && line.Gun == 0) continue;
            if (part.Gun != 0) {
                line.Kazanc = RoundAmount(part.Kazanc * line.Gun / part.Gun);
                line.Kazanc_Ucret = RoundAmount(part.Kazanc_Ucret * line.Gun / part.Gun);
            }
            line.UzakCalismaGunu = std::min(left.UzakCalismaGunu, line.Gun);
            left = left - line;
        }
        if (employed > line.Gun + line.missing.days)
            line.missing = {employed - line.Gun, line.missing.reason.isEmpty() ? u"25"_s : u"12"_s};
        line.ordinaryDays = isSpecial ? normal_.Gun : line.Gun;
        SetEntryAndExit(line, period, month_);
        SelectRowDocument(line, kind);
        lines_.push_back(line);
    }
}
