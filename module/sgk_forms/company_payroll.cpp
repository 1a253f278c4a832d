#include "module/sgk_forms/company_payroll.h"

#include "framework/data/sql.h"
#include "module/sgk_forms/form_texts.h"

const InsuredSpell* InsuredSpells::LatestBegunBy(TDateTime day) const {
    const auto found = std::find_if(rbegin(), rend(), [=](const InsuredSpell& each) { return each.entry <= day; });
    return found == rend() ? nullptr : &*found;
}

const InsuredSpell* InsuredSpells::LastEntryIn(YearMonth month) const {
    const InsuredSpell* latest = LatestBegunBy(month.LastDay());
    return latest && month.Contains(latest->entry) ? latest : nullptr;
}

const InsuredSpell* InsuredSpells::LastExitIn(YearMonth month) const {
    const InsuredSpell* last = nullptr;
    for (const InsuredSpell& each : *this)
        if (month.Contains(each.exit) && (!last || each.exit >= last->exit)) last = &each;
    return last;
}

const InsuredSpells& CompanyPayroll::EmploymentsOf(const QString& employee) {
    static const InsuredSpells none;
    if (!employments_) {
        employments_.emplace();
        const QHash<QString, QString> reasons = CodeNames(u"CIKNEDEN"_s);
        for (const TXQuery& row :
             Rows(Sql(u"SELECT * FROM GIRCIK WHERE ISYERI = %1 ORDER BY GIRISTAR", month.company))) {
            InsuredSpell work{DateOf(row, u"GIRISTAR"), DateOf(row, u"CIKISTAR"), Text(row, u"AYRILIS_KODU"),
                              Text(row, u"AYRILIS_NEDENI"), Text(row, u"CALAYRIL_KODU")};
            if (work.reason.isEmpty()) work.reason = reasons.value(work.reasonCode.trimmed());
            (*employments_)[Text(row, u"SICILNO")].push_back(work);
        }
    }
    const auto found = employments_->constFind(employee);
    return found == employments_->cend() ? none : *found;
}

ClosedPeriods CompanyPayroll::ClosedPeriodsOf(const QString& employee) {
    if (!closedPeriods_) {
        closedPeriods_.emplace();
        for (const TXQuery& row :
             Rows(Sql(u"SELECT * FROM PUAN WHERE %1 AND AYICI <> 0", month.ConditionOfAllParts()))) {
            ClosedPeriods& sums = (*closedPeriods_)[Text(row, u"SICILNO")];
            sums.days += Amount(row, u"TSSK_NORM_GUN") + Amount(row, u"TSSK_IZIN_GUN");
            sums.leaveDays += Amount(row, u"TSSK_IZIN_GUN");
            sums.base += Amount(row, u"TSSK_ISVR_MAT_HES");
            sums.wage += Amount(row, u"TSSK_ISVR_UCRET");
            sums.bonus += Amount(row, u"TSSK_ISVR_IKRAMIYE");
            sums.miningDays += Amount(row, u"TMADEN_GUN");
        }
    }
    return closedPeriods_->value(employee);
}
