#include "module/sgk_forms/company_payroll.h"

#include "framework/data/sql.h"
#include "module/sgk_forms/form_texts.h"

Employments CompanyPayroll::EmploymentsOf(const QString& employee) {
    if (!employments_) {
        employments_ = Employments::OfCompany(month.company);
        const QHash<QString, QString> reasons = CodeNames(u"CIKNEDEN"_s);
        for (Employments& his : *employments_)
            for (Employment& work : his)
                if (work.reason.isEmpty()) work.reason = reasons.value(work.reasonCode);
    }
    return employments_->value(DatabaseKey(employee));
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
