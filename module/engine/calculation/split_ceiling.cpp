// A month in which the premium ceiling changed: the worker's base is capped by each part's own ceiling.

#include <algorithm>

#include "module/common/payroll_numbers.h"
#include "module/engine/calculation/premium_steps.h"

bool IsSplitCeilingMonth(const PayrollParameters& P) {
    return Text(*P.KodPrm, u"OZELAY") == u"E" && Text(*P.Ayortasi, u"SSKTAV") == u"E" &&
           Amount(*P.Ayortasi, u"ESSKTAV") > 0 && Amount(*P.Ayortasi, u"SSKKACGUN") > 0;
}

namespace {

// A value of the first and of the second part of the month.
struct Parts {
    double first = 0;
    double second = 0;
    double Sum() const { return first + second; }
};

double DividedBy(double value, double divisor) { return divisor == 0 ? 0 : value / divisor; }

Parts DaysOfParts(const Brut2NetMasR& Mas, double firstPartDays, int Yil, int Ay) {
    Parts days{firstPartDays, 30 - firstPartDays};
    if (FirstDayOfMonth(Yil, Ay) < Mas.giristar) days.first = firstPartDays - DecodeDate(Mas.giristar).day + 1;
    const TDateTime lastPayDay = EncodeDate(Yil, Ay, std::min(30, DaysInMonth(Yil, Ay)));
    if (Mas.Cikistar > 0 && Mas.Cikistar < lastPayDay) days.second = DecodeDate(Mas.Cikistar).day - firstPartDays;
    if (days.second < 0) days = {days.first + days.second, 0};
    if (days.first < 0) days = {0, days.second + days.first};
    return days;
}

// Report and leave days stand on lines of their own, named after the part that they belong to.
Parts DaysOfLines(const Brut2NetInputs& Inputs, const QString& name, const Parts& days) {
    Parts found;
    for (const Brut2NetTraR& line : Inputs.lines) {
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
    const double own = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    const double counted = Mas.dev_normal_gun + Mas.Dev_izin_gun;
    const double countedBase = Mas.dev_normal_mat + Mas.dev_izin_mat;

    // Items are told apart by their names here: "RAPOR" is sickness, whose days bear no premiums, and "İZİN" is leave.
    Parts days = DaysOfParts(Mas, firstPartDays, Yil, Ay);
    const Parts reported = DaysOfLines(Inputs, u"RAPOR"_s, days);
    Parts leave = DaysOfLines(Inputs, u"İZİN"_s, days);
    days.first -= reported.first;
    days.second -= reported.second;

    Parts cap{firstCeiling * days.first / 30, secondCeiling * days.second / 30};
    if (counted > days.first && counted > 0)
        cap = {0, cap.second - (countedBase - cap.first)};
    else if (counted > 0)
        cap.first -= countedBase;
    cap = {ZeroIfNegative(cap.first), ZeroIfNegative(cap.second)};

    if (own <= 0) {
        if (cap.Sum() < Pj.ssk_isci_mat_hes + countedBase) {
            cap.first = ZeroIfNegative(cap.first - countedBase);
            if (Text(*P.KodPrm, u"VESMAR") == u"E" && !Raporlu) cap = {};
        }
    } else if (counted == 0) {
        if (days.first > 0 && own <= days.first)
            cap = {cap.first / days.first * own, 0};
        else
            cap.second = DividedBy(cap.second, days.second) * (own - days.first);
    } else if (counted > days.first) {
        cap.second = DividedBy(cap.second, days.second - (counted - days.first)) * own;
    } else if (days.first > 0 && own + counted < days.first) {
        cap = {DividedBy(cap.first, days.first - counted) * own, 0};
    } else {
        cap.second = DividedBy(cap.second, days.second) * (own + counted - days.first);
    }

    const double all = own + counted;
    if (firstPartDays <= days.first && 30 - firstPartDays <= days.second && all < 30 && reported.Sum() == 0) {
        if (all > days.first)
            days.second = all - days.first;
        else
            days = {all, 0};
    }
    if (own > 0) {
        if (counted > days.first)
            days = {0, own};
        else if (counted <= 0)
            days.second = ZeroIfNegative(own - days.first);
        else
            days = {days.first - counted, own - (days.first - counted)};
    }

    Parts base{Pj.ssk_isci_mat_hes, 0};
    if (all != 0) {
        const double daily = days.Sum() <= 0 ? 0 : Pj.ssk_isci_mat_hes / days.Sum();
        base = {days.first * daily, days.second * daily};
    }
    Pj.ssk_isci_mat_hes = std::min(base.first, cap.first) + std::min(base.second, cap.second);

    if (Pj.ssk_izin_gun <= 0) return;
    Parts leaveBase{Pj.ssk_isci_izin_hes, 0};
    if (leave.Sum() > 0) {
        leaveBase = {leave.first * Pj.ssk_isci_izin_hes / leave.Sum(),
                     leave.second * Pj.ssk_isci_izin_hes / leave.Sum()};
    } else if (Pj.ssk_izin_gun > days.first) {
        leave = {days.first, Pj.ssk_izin_gun - days.first};
        leaveBase = {leave.first * Pj.ssk_isci_izin_hes / Pj.ssk_izin_gun,
                     leave.second * Pj.ssk_isci_izin_hes / Pj.ssk_izin_gun};
    } else {
        leave = {Pj.ssk_izin_gun, 0};
    }
    Pj.ssk_isci_izin_hes = std::min(leaveBase.first, firstCeiling / 30 * leave.first) +
                           std::min(leaveBase.second, secondCeiling / 30 * leave.second);
}
