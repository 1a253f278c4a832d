// A month in which the premium ceiling changed: the worker's base is capped by each part's own ceiling.

#include <algorithm>

#include "module/common/payroll_numbers.h"
#include "module/engine/calculation/premium_steps.h"

// Besides the two switches, the first part needs a ceiling and a number of days above zero.
// SplitCeilingMonthBases reads both without testing them again.
bool IsSplitCeilingMonth(const PayrollParameters& P) {
    return Text(*P.KodPrm, u"OZELAY") == u"E" && Text(*P.Ayortasi, u"SSKTAV") == u"E" &&
           Amount(*P.Ayortasi, u"ESSKTAV") > 0 && Amount(*P.Ayortasi, u"SSKKACGUN") > 0;
}

namespace {

// A value for each of the two parts of the month.
struct Parts {
    double first = 0;
    double second = 0;
    double Sum() const { return first + second; }
};

// A part without days thus gets a ceiling of zero instead of an infinite one.
double DividedBy(double value, double divisor) { return divisor == 0 ? 0 : value / divisor; }

// Counts on a month of 30 days. With 14 days in the first part, a start on the 10th gives 5 and 16
// days. A start on the 20th gives -5 and 16, and the shortfall moves over to make 0 and 11.
// Leaving on the 10th likewise turns 14 and -4 into 10 and 0.
Parts DaysOfParts(const Brut2NetMasR& Mas, double firstPartDays, int Yil, int Ay) {
    Parts days{firstPartDays, 30 - firstPartDays};
    if (FirstDayOfMonth(Yil, Ay) < Mas.giristar) days.first = firstPartDays - DecodeDate(Mas.giristar).day + 1;
    // Leaving on the 30th or 31st, or on the last day of February, counts as a full month.
    const TDateTime lastPayDay = EncodeDate(Yil, Ay, std::min(30, DaysInMonth(Yil, Ay)));
    if (Mas.Cikistar > 0 && Mas.Cikistar < lastPayDay) days.second = DecodeDate(Mas.Cikistar).day - firstPartDays;
    if (days.second < 0) days = {days.first + days.second, 0};
    if (days.first < 0) days = {0, days.second + days.first};
    return days;
}

// Reads the days of sickness or leave, which have a line of their own for each part, such as "1.DÖNEM RAPOR".
Parts DaysOfNamedLines(const Brut2NetInputs& Inputs, const QString& name, const Parts& days) {
    Parts found;
    for (const Brut2NetTraR& line : Inputs.lines) {
        // A line with more days than its part has is ignored. Of several matching lines the last
        // one counts; they aren't added up.
        if (line.kykm_adi.contains(u"1.DÖNEM "_s + name) && line.deger <= days.first) found.first = line.deger;
        if (line.kykm_adi.contains(u"2.DÖNEM "_s + name) && line.deger <= days.second) found.second = line.deger;
    }
    return found;
}

}  // namespace

void SplitCeilingMonthBases(puantaj_record& Pj, const Brut2NetInputs& Inputs, const PayrollParameters& P, bool Raporlu,
                            int Yil, int Ay) {
    const Brut2NetMasR& Mas = Inputs.mas;
    const double firstPartDays = Amount(*P.Ayortasi, u"SSKKACGUN");
    const double firstCeiling = Amount(*P.Ayortasi, u"ESSKTAV");
    const double secondCeiling = Amount(*P.Glob, u"SSK_TAV");
    const double ownDays = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    const double earlierDays = Mas.dev_normal_gun + Mas.Dev_izin_gun;
    const double earlierBase = Mas.dev_normal_mat + Mas.dev_izin_mat;

    // Items are told apart by their names here: "RAPOR" is sickness, whose days bear no premiums, and "İZİN" is leave.
    Parts days = DaysOfParts(Mas, firstPartDays, Yil, Ay);
    const Parts sickDays = DaysOfNamedLines(Inputs, u"RAPOR"_s, days);
    Parts leaveDays = DaysOfNamedLines(Inputs, u"İZİN"_s, days);
    days.first -= sickDays.first;
    days.second -= sickDays.second;

    // Ceilings of 9000 and 12000 with 14 and 16 days give 4200 and 6400. The examples below
    // continue with these numbers.
    Parts ceiling{firstCeiling * days.first / 30, secondCeiling * days.second / 30};
    // Earlier days that reach into the second part use up the first ceiling, and the rest of their
    // base comes off the second. 20 earlier days with a base of 6000 leave 6400 - (6000 - 4200) =
    // 4600.
    if (earlierDays > days.first && earlierDays > 0)
        ceiling = {0, ceiling.second - (earlierBase - ceiling.first)};
    else if (earlierDays > 0)
        ceiling.first -= earlierBase;
    ceiling = {ZeroIfNegative(ceiling.first), ZeroIfNegative(ceiling.second)};

    if (ownDays <= 0) {
        if (ceiling.Sum() < Pj.ssk_isci_mat_hes + earlierBase) {
            ceiling.first = ZeroIfNegative(ceiling.first - earlierBase);
            if (Text(*P.KodPrm, u"VESMAR") == u"E" && !Raporlu) ceiling = {};
        }
    } else if (earlierDays == 0) {
        // 10 own days get 4200 / 14 * 10 = 3000. 20 own days get the full 4200 and 6400 / 16 * 6 =
        // 2400.
        if (days.first > 0 && ownDays <= days.first)
            ceiling = {ceiling.first / days.first * ownDays, 0};
        else
            ceiling.second = DividedBy(ceiling.second, days.second) * (ownDays - days.first);
    } else if (earlierDays > days.first) {
        // After 20 earlier days, 10 days of the second part remain, so 5 own days get 4600 / 10 *
        // 5 = 2300.
        ceiling.second = DividedBy(ceiling.second, days.second - (earlierDays - days.first)) * ownDays;
    } else if (days.first > 0 && ownDays + earlierDays < days.first) {
        ceiling = {DividedBy(ceiling.first, days.first - earlierDays) * ownDays, 0};
    } else {
        ceiling.second = DividedBy(ceiling.second, days.second) * (ownDays + earlierDays - days.first);
    }

    const double allDays = ownDays + earlierDays;
    // Neither part is shortened, yet fewer than 30 days are counted. They fill the first part
    // before the second: 20 days become 14 and 6.
    if (firstPartDays <= days.first && 30 - firstPartDays <= days.second && allDays < 30 && sickDays.Sum() == 0) {
        if (allDays > days.first)
            days.second = allDays - days.first;
        else
            days = {allDays, 0};
    }
    // From here on `days` holds this calculation's own days. 10 earlier and 10 own days leave 4 in
    // the first part and 6 in the second.
    if (ownDays > 0) {
        if (earlierDays > days.first)
            days = {0, ownDays};
        else if (earlierDays <= 0)
            days.second = ZeroIfNegative(ownDays - days.first);
        else
            days = {days.first - earlierDays, ownDays - (days.first - earlierDays)};
    }

    Parts base{Pj.ssk_isci_mat_hes, 0};
    if (allDays != 0) {
        const double daily = days.Sum() <= 0 ? 0 : Pj.ssk_isci_mat_hes / days.Sum();
        base = {days.first * daily, days.second * daily};
    }
    // A base of 12000 over 14 and 16 days splits into 5600 and 6400 and is capped at 4200 + 6400 =
    // 10600. Room left in one part can't take up the excess of the other.
    Pj.ssk_isci_mat_hes = std::min(base.first, ceiling.first) + std::min(base.second, ceiling.second);

    if (Pj.ssk_izin_gun <= 0) return;
    Parts leaveBase{Pj.ssk_isci_izin_hes, 0};
    if (leaveDays.Sum() > 0) {
        leaveBase = {leaveDays.first * Pj.ssk_isci_izin_hes / leaveDays.Sum(),
                     leaveDays.second * Pj.ssk_isci_izin_hes / leaveDays.Sum()};
    } else if (Pj.ssk_izin_gun > days.first) {
        // Without lines that name the part, leave is taken to fill the first part's own days
        // before the second's.
        leaveDays = {days.first, Pj.ssk_izin_gun - days.first};
        leaveBase = {leaveDays.first * Pj.ssk_isci_izin_hes / Pj.ssk_izin_gun,
                     leaveDays.second * Pj.ssk_isci_izin_hes / Pj.ssk_izin_gun};
    } else {
        leaveDays = {Pj.ssk_izin_gun, 0};
    }
    Pj.ssk_isci_izin_hes = std::min(leaveBase.first, firstCeiling / 30 * leaveDays.first) +
                           std::min(leaveBase.second, secondCeiling / 30 * leaveDays.second);
}
