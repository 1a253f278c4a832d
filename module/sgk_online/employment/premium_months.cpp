#include "module/sgk_online/employment/premium_months.h"

#include "framework/data/sql.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "platform/runtime/rounding.h"

namespace {

PremiumMonth WithMissingDays(PremiumMonth figures, const EmployeeMonth& month) {
    if (figures.days >= 30) return figures;
    const MissingDays missing = GetMissingDayReason(month.company, month.employee, month.year, month.month);
    if (missing.days > 0) figures.missing = missing;
    return figures;
}

std::optional<PremiumMonth> CalculateCurrentPart(const TBordroGlobalQueries& queries, const EmployeeMonth& month,
                                                 WageRule rule) {
    Brut2NetInputs inputs;
    if (!LoadBrut2NetInputs(inputs, queries.xqPerGenel(), {.SicilNo = month.employee})) return std::nullopt;
    puantaj_record Pj;
    CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = month.employee, .Inputs = &inputs});
    PremiumMonth figures{double(Pj.ssk_norm_gun + Pj.ssk_izin_gun), Pj.ssk_isvr_mat_hes, Pj.ssk_isvr_ucret_hes};
    if (rule == WageRule::OfPortal) {
        figures.wage += Pj.ssk_isci_taban_fark;
    } else {
        if (figures.wage == 0 && figures.total > 0) figures.wage = figures.total;
        // A whole February counts 30 days, though a daily wage pays for fewer.
        if (month.month == 2 && figures.days >= 30 && inputs.mas.ssk_durum != 'C')
            figures.wage = std::max(figures.wage, Amount(queries.Glob(), u"SSK_TAB"));
    }
    return figures;
}

}  // namespace

std::optional<PremiumMonth> PremiumMonthOfCard(const EmployeeMonth& month) {
    TXQuery card(nullptr);
    if (!card.RecSQL(TXQuery::SQLWithNoLock(
            Sql(u"SELECT NORMAL_GUN, IZIN_GUN, NORMAL_MAT, IZIN_MAT, SSKISVRUCRET FROM KARTX WHERE %1",
                month.ConditionOfAllParts()))))
        return std::nullopt;
    return WithMissingDays({Amount(card, u"NORMAL_GUN") + Amount(card, u"IZIN_GUN"),
                            Amount(card, u"NORMAL_MAT") + Amount(card, u"IZIN_MAT"), Amount(card, u"SSKISVRUCRET")},
                           month);
}

std::optional<PremiumMonth> CalculatePremiumMonth(const TBordroGlobalQueries& queries, const EmployeeMonth& month,
                                                  WageRule rule) {
    std::optional<PremiumMonth> current = CalculateCurrentPart(queries, month, rule);
    TXQuery parts(nullptr);
    parts.RecSQL(TXQuery::SQLWithNoLock(Sql(
        u"SELECT SUM(TSSK_ISVR_MAT_HES), SUM(TSSK_NORM_GUN + TSSK_IZIN_GUN), SUM(TSSK_ISVR_UCRET) FROM PUAN WHERE %1 "
        "AND AYICI <> 0",
        month.ConditionOfAllParts())));
    // Who was paid in an earlier part needs no lines in this one.
    if (!current && parts.Field(0)->IsNull()) return std::nullopt;
    PremiumMonth figures = current.value_or(PremiumMonth());
    figures.total += parts.Field(0)->AsFloat();
    figures.days += double(RoundHalfEven(parts.Field(1)->AsFloat()));
    figures.wage += parts.Field(2)->AsFloat();
    return WithMissingDays(figures, month);
}
