#include "module/sgk_online/employment/premium_months.h"

#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "platform/runtime/rounding.h"

namespace {

PremiumMonth AddMissingDays(PremiumMonth figures, const EmployeeMonth& month) {
    if (figures.days >= 30) return figures;
    MissingDays missing = GetMissingDayReason(month.company, month.employee, month.year, month.month);
    // Leave that was entered before the exit may last beyond it, or include days that were paid. So missing days can't
    // exceed the employed days without pay.
    if (const int employed = Employments::Of(month).DaysIn(month); employed > 0 && employed < month.Days())
        missing.days = std::min(missing.days, employed - figures.days);
    if (missing.days > 0) figures.missing = missing;
    return figures;
}

}  // namespace

std::optional<PremiumMonth> ReadClosedPremiumMonth(const EmployeeMonth& month) {
    TXQuery card(nullptr);
    if (!card.RecSQL(TXQuery::SQLWithNoLock(
            Sql(u"SELECT NORMAL_GUN, IZIN_GUN, NORMAL_MAT, IZIN_MAT, SSKISVRUCRET FROM KARTX WHERE %1",
                month.ConditionOfAllParts()))))
        return std::nullopt;
    return AddMissingDays({Amount(card, u"NORMAL_GUN") + Amount(card, u"IZIN_GUN"),
                           Amount(card, u"NORMAL_MAT") + Amount(card, u"IZIN_MAT"), Amount(card, u"SSKISVRUCRET")},
                          month);
}

QString DocumentKindOf(const EmployeeMonth& month) {
    return ReadText(
               Sql(u"SELECT COALESCE((SELECT M.SSKBELGE FROM SICILAY M WHERE %1), SICSSKBELGE) FROM SICIL WHERE %2",
                   month.Condition(u"M"), month.ConditionOfEmployee()))
        .value_or(QString());
}

std::optional<PremiumMonth> CalculatePremiumMonth(const MonthResults& month, const QString& employee, WageRule rule) {
    Brut2NetInputs inputs;
    const puantaj_record open = month.OpenPart(employee, &inputs), closed = month.ClosedParts(employee);
    // An employee who was paid in an earlier part of the month may have no payroll lines in the open part.
    if (inputs.lines.empty() && closed.toplam_gun == 0 && closed.ssk_isvr_mat_hes == 0) return std::nullopt;
    PremiumMonth figures{open.ssk_norm_gun + open.ssk_izin_gun + double(RoundHalfEven(closed.toplam_gun)),
                         open.ssk_isvr_mat_hes + closed.ssk_isvr_mat_hes,
                         open.ssk_isvr_ucret_hes + closed.ssk_isvr_ucret_hes};
    if (rule == WageRule::OfPortal) {
        figures.wage += open.ssk_isci_taban_fark;
    } else {
        if (figures.wage == 0 && figures.total > 0) figures.wage = figures.total;
        // A whole February counts as 30 premium days, but a daily wage pays only 28 or 29. So the wage is raised to at
        // least the minimum premium base.
        if (month.month.month == 2 && figures.days >= 30 && inputs.mas.ssk_durum != 'C')
            figures.wage = std::max(figures.wage, Amount(month.queries.Glob(), u"SSK_TAB"));
    }
    return AddMissingDays(figures, month.month.Employee(employee));
}
