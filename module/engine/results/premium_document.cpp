/*
 * Builds an employee's line of the monthly premium document and adds it to the caller's buffers,
 * then turns the collected bases into premiums. Each line goes into the totals by kind of insured
 * person (mats) and into the bases by insurance branch (sskmat). ReadSGKPremiumRates multiplies
 * these bases by the rates, so it must run after the lines of its document have been filled. Kind
 * 'H' is the ordinary document. The other kinds take the part of the month that was worked
 * underground or in research, which the ordinary line leaves out.
 */
#include "module/engine/results/premium_document.h"

#include <algorithm>
#include <numeric>

#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/versions.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/puantaj_hesap.h"

namespace {

// Ties a remission's field in the line to its field in the month's results and to its column for
// earlier parts. Build and AddTo loop over these, so neither names a single law.
struct DocumentRemission {
    double rap_rec::*line;
    double puantaj_record::*month;
    const char* earlierPartsColumn;  // column of SICILAY for earlier parts of the month
};
// Each REMISSION entry of laws.inc becomes one element here. A law added there is filled and
// summed without a change in this file.
constexpr DocumentRemission DocumentRemissions[] = {
#define REMISSION(amount, carried, total, line, ...) {&rap_rec::line, &puantaj_record::amount, #carried},
#include "module/engine/incentives/laws.inc"
};

// AddTo sums only these fields and the remissions. A new field of rap_rec stays out of all totals
// until it is listed here.
constexpr double rap_rec::*SummedFields[] = {&rap_rec::once,   &rap_rec::giren,   &rap_rec::buay,    &rap_rec::cikan,
                                             &rap_rec::topgun, &rap_rec::izingun, &rap_rec::izinmat, &rap_rec::normmat,
                                             &rap_rec::ifark,  &rap_rec::topmat,  &rap_rec::iscipri, &rap_rec::isvrpri,
                                             &rap_rec::toppri, &rap_rec::taskes,  &rap_rec::aynak};

// With these values at 0, FillOrdinaryPart subtracts nothing for the open part, so its days and
// bases stay whole in the ordinary document.
void ClearResearch(puantaj_record& Pj) {
    Pj.IsFullTimeArge = false;
    Pj.maden_gun = Pj.maden_oran = Pj.UzakArgeGun = 0;
    Pj.maden_isci = Pj.maden_isvr = Pj.maden_isci_hes = Pj.maden_isvr_hes = 0;
}

// Keeps references to the caller's buffers, employee and results, so it must not outlive the call
// that creates it. Build may run only once for each object, because it adds the line to the
// running totals.
class DocumentLine {
public:
    DocumentLine(PremiumDocBuffers& buffers, const PayrollParameters& P, int year, int month,
                 const PremiumDocEmployee& employee, const puantaj_record& Pj, char kind, double totalBase, bool fark)
        : buffers_(buffers),
          P(P),
          year_(year),
          month_(month),
          E(employee),
          Pj(Pj),
          kind_(kind),
          totalBase_(totalBase),
          fark_(fark),
          art80_(TK5510M80::DoGetIsVersionOK(year, month)),
          oldCurrency_(IsOldCurrency()) {}

    // The order matters. CalculateLeaveBases needs the days of the filled line, AddToBranches
    // needs the leave bases and the amounts that AddToTotals may have rounded, and AddLeavePart
    // copies the finished line.
    rap_rec Build() {
        const bool included = IsIncluded();
        if (E.HesapSsk && included) CountPerson();
        if (kind_ == 'H')
            FillOrdinaryPart();
        else if (included)
            FillSpecialPart();
        line_.toppri = line_.iscipri + line_.isvrpri;
        for (const DocumentRemission& remission : DocumentRemissions)
            line_.*remission.line =
                AddEarlierParts(Pj.*remission.month, QString::fromLatin1(remission.earlierPartsColumn));
        line_.aynak = Pj.aynakbrut + GrossOfEarlierParts();

        CalculateLeaveBases();
        AddToTotals();
        AddToBranches();
        AddLeavePart();
        return line_;
    }

private:
    // Adds the column with the value of the month's earlier parts to `amount`. In a difference payroll `amount` stays
    // as it is.
    double AddEarlierParts(double amount, const QString& column) const {
        // With 12 days in the open part and 10 in the column, the result is 22, but 12 in a
        // difference payroll. Nested calls add several columns to one amount.
        return fark_ ? amount : amount + Amount(E.SicilAy, column);
    }

    // In such months AddTo rounds the bases and CalculateLeaveBases applies a lower limit to the
    // leave bases.
    bool IsOldCurrency() const {
        return IsApprovedVersionAtLeast(3, 0, 2) && PayrollSession().YTLSirket() && year_ < 2005;
    }
    bool HasSeparateLeave() const { return !Pj.IsFullTimeArge; }
    double MiningDays() const { return AddEarlierParts(Pj.maden_gun, u"DEV_MADEN_GUN"_s); }
    double LeaveDays() const { return AddEarlierParts(Pj.ssk_izin_gun, u"DEV_IZIN_GUN"_s); }

    // Kind 'H' is included on every path, so an employee with mining days has an ordinary line
    // too. If 5 mining days come from closed parts and none from the open part, and neither Arge
    // nor itibari is set, both 'E' and 'A' include him.
    bool IsIncluded() const {
        if (kind_ == 'I') return Pj.itibari;
        // Only the lines of the open part show whether days were worked underground or in research. Days that come from
        // closed parts alone are included in the mining document and in the research document.
        if (MiningDays() > 0 && !Pj.Arge && !Pj.itibari) return kind_ != 'A' || Pj.maden_gun <= 0;
        return kind_ == 'A' ? Pj.Arge : kind_ == 'H';
    }

    void CountPerson() {
        const auto periodOf = [](TDateTime date) {
            const DateParts parts = DecodeDate(date);
            return PeriodNumber(parts.year, parts.month);
        };
        // Year and month are compared as one number, so that December 2010 comes before January
        // 2011. Somebody who starts after this month counts as neither `once` nor `giren`, and
        // `buay` stays 0.
        const int period = PeriodNumber(year_, month_);
        line_.once = periodOf(E.GirisTar) < period;
        line_.giren = periodOf(E.GirisTar) == period;
        line_.buay = line_.once + line_.giren;
        line_.cikan = IsInMonth(E.CikisTar, year_, month_);
    }

    // Takes the whole month and subtracts what FillSpecialPart reports. With 22 normal days, 10 of
    // them mining days, and 3 days of separate leave, topgun is 22 - 10 + 3 = 15.
    void FillOrdinaryPart() {
        line_.topgun = AddEarlierParts(Pj.ssk_norm_gun, u"DEV_NORMAL_GUN"_s) - MiningDays();
        if (HasSeparateLeave()) {
            line_.topgun += LeaveDays();
            line_.izingun = LeaveDays();
            line_.izinmat = AddEarlierParts(Pj.ssk_isci_izin_hes, u"DEV_IZIN_MAT"_s);
        }
        // Earlier parts keep normal pay and leave in two columns, so both are added before the
        // mining base is subtracted: 1000 + 400 + 100 - 300 = 1200.
        line_.normmat = AddEarlierParts(AddEarlierParts(Pj.ssk_isci_mat_hes, u"DEV_NORMAL_MAT"_s), u"DEV_IZIN_MAT"_s) -
                        AddEarlierParts(Pj.maden_isci_hes, u"DEV_MADEN_MAT"_s);
        const double employerBase =
            AddEarlierParts(AddEarlierParts(Pj.ssk_isvr_mat_hes, u"DEV_NORMAL_IMA"_s), u"DEV_IZIN_IMA"_s) -
            AddEarlierParts(Pj.maden_isvr_hes, u"DEV_MADEN_IMA"_s);
        line_.ifark = employerBase - line_.normmat;
        // A given total replaces only topmat, while ifark still comes from the employer's base.
        // With bases of 4800 and 5000 and a total of 5200, ifark is 200 and topmat 5200.
        line_.topmat = totalBase_ != 0 ? totalBase_ : employerBase;
        line_.iscipri = AddEarlierParts(AddEarlierParts(Pj.ssk_isci, u"DEV_SSK_ISCI_NORM"_s), u"DEV_SSK_ISCI_IZIN"_s) -
                        AddEarlierParts(Pj.maden_isci, u"DEV_MADEN_ISCI"_s);
        line_.isvrpri = AddEarlierParts(AddEarlierParts(Pj.ssk_isvr, u"DEV_SSK_ISVR_NORM"_s), u"DEV_SSK_ISVR_IZIN"_s) -
                        AddEarlierParts(Pj.maden_isvr, u"DEV_MADEN_ISVR"_s);
    }

    void FillSpecialPart() {
        // Leave that isn't separate is reported here, because the ordinary line then omits it.
        // Either way the two lines together hold the normal days and the leave days once.
        line_.topgun = MiningDays() + (HasSeparateLeave() ? 0 : LeaveDays());
        line_.normmat = AddEarlierParts(Pj.maden_isci_hes, u"DEV_MADEN_MAT"_s);
        line_.topmat = AddEarlierParts(Pj.maden_isvr_hes, u"DEV_MADEN_IMA"_s);
        line_.ifark = line_.topmat - line_.normmat;
        line_.iscipri = AddEarlierParts(Pj.maden_isci, u"DEV_MADEN_ISCI"_s);
        line_.isvrpri = AddEarlierParts(Pj.maden_isvr, u"DEV_MADEN_ISVR"_s);
    }

    double GrossOfEarlierParts() const {
        const EmployeeMonth his{{{year_, month_}, Text(*P.Sirket, u"ISYERI")}, Text(E.SicilAy, u"SICILNO")};
        return RowsOf(his.employee, Sql(u"SELECT SUM(TAYNAKBRUT), SICILNO FROM PUAN WHERE %1 AND AYICI <> 0 GROUP BY "
                                        "SICILNO",
                                        his.ConditionOfAllParts()))
            .Number();
    }

    // Sets the leave bases that AddToBranches and AddLeavePart use. In old currency, with fewer
    // than 30 days on the line, they are raised to a daily minimum: a monthly amount of 300 gives
    // 10 a day, so 4 days of leave count for at least 40. Without leave days the minimum is 0.
    void CalculateLeaveBases() {
        workerLeaveBase_ = AddEarlierParts(Pj.ssk_isci_izin_hes, u"DEV_IZIN_MAT"_s);
        employerLeaveBase_ = AddEarlierParts(Pj.ssk_isvr_izin_hes, u"DEV_IZIN_IMA"_s);
        if (!oldCurrency_ || line_.topgun >= 30) return;
        const double monthly = std::max(Amount(*P.Glob, u"ASG_UCRET"), Amount(*P.Glob, u"SSK_TAB"));
        const double least = RoundDecimal(monthly / 30, 2) * LeaveDays();
        workerLeaveBase_ = std::max(workerLeaveBase_, least);
        employerLeaveBase_ = std::max(employerLeaveBase_, least);
    }

    // Changes `line` as well as `total`. In old currency the bases are rounded before they are
    // summed, so the total equals the sum of the rounded lines, and later steps use the rounded
    // values too.
    void AddTo(rap_rec& total, rap_rec& line) const {
        if (oldCurrency_)
            for (double rap_rec::*base : {&rap_rec::topmat, &rap_rec::izinmat, &rap_rec::normmat})
                line.*base = RoundAmount(line.*base);
        for (double rap_rec::*field : SummedFields) total.*field += line.*field;
        for (const DocumentRemission& remission : DocumentRemissions) total.*remission.line += line.*remission.line;
    }

    // The totals overlap and must not be added together. An employee with SskDurum 'N' and
    // Cinsiyet 'K' goes into 0, 3, 5 and 6. Number 5 takes every line, and number 3 every line
    // except those of 'E'.
    void AddToTotals() {
        mats_rec& totals = buffers_.mats;
        switch (E.SskDurum) {
            case 'C': AddTo(totals[1], line_); break;
            case 'E': AddTo(totals[4], line_); break;
            case 'Y': AddTo(totals[Amount(*P.Glob, u"ISVR_MAL_YAB") > 0 ? 0 : 2], line_); break;
            default: AddTo(totals[0], line_);
        }
        if (E.SskDurum != 'E') AddTo(totals[3], line_);
        AddTo(totals[5], line_);
        const bool insured = E.SskDurum == 'E' || E.SskDurum == 'N' || E.SskDurum == 'Y';
        if (E.Cinsiyet == 'K' && insured) AddTo(totals[6], line_);
    }

    // The same rules as in the payroll. Before March 2011 the state insured apprentices.
    bool IsInsuredAgainstAccidents() const {
        if (E.SskDurum == 'C') return PeriodNumber(year_, month_) >= PeriodNumber(2011, 3);
        return E.SskDurum != 'E' || art80_;
    }

    // Collects the bases that ReadSGKPremiumRates later multiplies by the rates. After the
    // accident branch, a base is added only where the employer's rate is above 0.
    void AddToBranches() {
        sskmat_rec& bases = buffers_.sskmat;
        const auto isPaid = [this](const QString& rate) { return Amount(*P.Glob, u"ISVR_"_s + rate) > 0; };
        if (IsInsuredAgainstAccidents())
            bases[0] += kind_ == 'H' ? TPuantajHesap::DoGetIsKazalariMatrahi(line_.topmat, employerLeaveBase_, art80_)
                                     : line_.topmat;
        // Employees with 'E' have just this one branch besides accidents, so the return keeps them
        // out of the branches below.
        if (E.SskDurum == 'E') {
            if (isPaid(u"SGDP_EME"_s)) bases[6] += line_.topmat;
            return;
        }
        const QString group = E.SskDurum == 'C' ? u"CIR"_s : E.SskDurum == 'Y' ? u"YAB"_s : u"NOR"_s;
        if (isPaid(u"ANA_"_s + group)) bases[1] += line_.topmat;
        if (isPaid(u"HAS_"_s + group)) bases[2] += line_.topmat;
        if (E.SskDurum == 'C' && isPaid(u"HAS_CIR"_s)) bases[3] += line_.topmat;
        if (isPaid(u"MAL_"_s + group)) bases[4] += line_.topmat;
        if (isPaid(u"ISZ_"_s + group)) bases[5] += line_.topmat;
    }

    // Adds the leave once more, to a total of its own. These amounts are already in the ordinary
    // line, so mats[7] is a share of the other totals and not an addition to them.
    void AddLeavePart() {
        const bool hasLeave = kind_ == 'H' && HasSeparateLeave() && LeaveDays() > 0;
        if (!hasLeave || (E.SskDurum != 'N' && E.SskDurum != 'Y')) return;
        // The copy keeps the person counts and remissions of the whole line. Only days, bases and
        // premiums are replaced by those of the leave.
        rap_rec leave = line_;
        leave.topgun = leave.izingun;
        leave.normmat = 0;
        // Here topmat holds the worker's base and ifark the employer's excess: bases of 400 and
        // 450 give 400 and 50.
        leave.topmat = workerLeaveBase_;
        leave.ifark = employerLeaveBase_ - workerLeaveBase_;
        leave.iscipri = AddEarlierParts(Pj.ssk_isci_izin, u"DEV_SSK_ISCI_IZIN"_s);
        leave.isvrpri = AddEarlierParts(Pj.ssk_isvr_izin, u"DEV_SSK_ISVR_IZIN"_s);
        leave.toppri = leave.iscipri + leave.isvrpri;
        AddTo(buffers_.mats[7], leave);
    }

    PremiumDocBuffers& buffers_;
    const PayrollParameters& P;
    const int year_;
    const int month_;
    const PremiumDocEmployee& E;
    const puantaj_record& Pj;
    const char kind_;
    const double totalBase_;
    const bool fark_;
    const bool art80_;
    const bool oldCurrency_;
    rap_rec line_;
    double workerLeaveBase_ = 0;
    double employerLeaveBase_ = 0;
};

rap_rec BuildDocumentLine(PremiumDocBuffers& buffers, const PayrollParameters& P, int year, int month,
                          const PremiumDocEmployee& employee, puantaj_record& Pj, char kind, double totalBase,
                          bool fark) {
    // This changes the caller's record, which stays cleared after the call. Pj.Arge itself remains
    // set.
    if (employee.SskDurum == 'E' && Pj.Arge) ClearResearch(Pj);
    return DocumentLine(buffers, P, year, month, employee, Pj, kind, totalBase, fark).Build();
}

// A mine's own rate comes first, then the company's fixed rate when SINIF_ORAN is 'O', and
// otherwise a rate derived from its class: class 3 gives 3 / 2 + 1 = 2.5. The result is rounded to
// two decimals.
double AccidentRate(const TDataSet& Sirket, char BelgeTur) {
    const double ofMines = BelgeTur == 'E' ? Amount(Sirket, u"MADENISKAZAORAN") : 0;
    const double rate = ofMines != 0                                ? ofMines
                        : Letter(Sirket, u"SINIF_ORAN", 'S') == 'O' ? Amount(Sirket, u"TEH_ORANI")
                                                                    : Amount(Sirket, u"SINIF") / 2 + 1;
    return RoundDecimal(rate * 100, 0) / 100;
}

}  // namespace

rap_rec FillPremiumDocRecord(PremiumDocBuffers& Buffers, const PayrollParameters& P, const PremiumDocEmployee& Employee,
                             puantaj_record& Pj, char BelgeTur, double ToplamMatrah) {
    return BuildDocumentLine(Buffers, P, Count(*P.Sirket, u"SIMDIKIYIL"), Count(*P.Sirket, u"SIMDIKIAY"), Employee, Pj,
                             BelgeTur, ToplamMatrah, false);
}

rap_rec FillFarkPremiumDocRecord(PremiumDocBuffers& Buffers, const PayrollParameters& P, YearMonth Difference,
                                 const PremiumDocEmployee& Employee, puantaj_record& Pj, char BelgeTur) {
    // Replaces the month's days in the caller's record by those of the difference, because the
    // line is built from these fields. The earlier values are lost to the caller.
    Pj.ssk_norm_gun = Pj.FarkNormalGun;
    Pj.ssk_izin_gun = Pj.FarkIzinGun;
    Pj.maden_gun = Pj.FarkMadenGun;
    Pj.UzakCalismaGun = Pj.FarkUzakCalGun;
    Pj.UzakArgeGun = Pj.FarkUzakArgeGun;
    return BuildDocumentLine(Buffers, P, Difference.year, Difference.month, Employee, Pj, BelgeTur, 0, true);
}

// Overwrites the rates in the buffers but adds to the premiums. A second call with the same bases
// would therefore count their premiums twice.
WageSupportPerDay ReadSGKPremiumRates(PremiumDocBuffers& Buffers, const PayrollParameters& P, char BelgeTur,
                                      QStringView SskDurum, QStringView SskBelge, bool TerorleMucadele) {
    const TDataSet& Sirket = *P.Sirket;
    const int period = PeriodNumber(Count(Sirket, u"SIMDIKIYIL"), Count(Sirket, u"SIMDIKIAY"));
    const bool apprentice = SskDurum == u"C";
    const QString group = apprentice ? u"_CIR"_s : u"_NOR"_s;
    const auto worker = [&](const QString& name) { return Amount(*P.Glob, u"ISCI_"_s + name); };
    const auto employer = [&](const QString& name) { return Amount(*P.Glob, u"ISVR_"_s + name); };
    const auto both = [&](const QString& name) { return worker(name) + employer(name); };

    sskora_rec& rates = Buffers.sskora;
    rates[0] = AccidentRate(Sirket, BelgeTur);
    rates[1] = both(u"ANA"_s + group);
    // Since March 2011 apprentices have sickness insurance only on the documents 42 and 43.
    const bool withoutSickness =
        TerorleMucadele || (apprentice && SskBelge != u"42" && SskBelge != u"43" && period >= PeriodNumber(2011, 3));
    rates[2] = withoutSickness ? 0 : both(u"HAS"_s + group);
    rates[3] = withoutSickness ? 0 : both(u"HAS_CIR"_s);
    const double special = BelgeTur == 'E'   ? Amount(Sirket, u"MADENMALULORAN")
                           : BelgeTur == 'I' ? Amount(Sirket, u"MALULORAN")
                                             : 0;
    // A special rate replaces only the employer's share, and the worker's share is added in either
    // case. A special rate of 0 means that the general one applies.
    rates[4] = worker(u"MAL"_s + group) + (special != 0 ? special : employer(u"MAL"_s + group));
    // For months before June 2000 this element keeps whatever the caller's buffer holds.
    if (period >= PeriodNumber(2000, 6)) rates[5] = TerorleMucadele ? 0 : both(u"ISZ"_s + group);
    rates[6] = both(u"SGDP_EME"_s);

    // Rates are percentages: 20 on a base of 1000 gives 200.
    const auto premium = [&](size_t branch) {
        return rates[branch] > 0 ? rates[branch] / 100 * Buffers.sskmat[branch] : 0;
    };
    sskpri_rec premiums{};
    for (size_t branch = 0; branch < 5; ++branch) premiums[branch] = premium(branch);
    // Element 5 sums the first five branches, 6 is the premium of branch 5, and 7 is the sum of
    // both. Element 8, for the employees with 'E', stays outside that total.
    premiums[5] = std::accumulate(premiums.begin(), premiums.begin() + 5, 0.0);
    premiums[6] = premium(5);
    premiums[7] = premiums[5] + premiums[6];
    premiums[8] = premium(6);
    for (double& amount : premiums) amount = RoundAmount(amount);
    // The rounding difference goes to the old-age branch, so that the branches add up to the total.
    premiums[4] = premiums[7] - (premiums[0] + premiums[1] + premiums[2] + premiums[3] + premiums[6]);
    for (size_t i = 0; i < premiums.size(); ++i) Buffers.sskpri[i] += premiums[i];

    return {Amount(Sirket, u"K7166M8GUNTUTAR"), Amount(Sirket, u"K7256M28GUNTUTAR")};
}
