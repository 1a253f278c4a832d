/*
 * Loads the employments of the whole company at the first request and answers later ones from the
 * hash it keeps.
 */
#include "module/sgk_forms/company_payroll.h"

#include "framework/data/sql.h"
#include "module/sgk_forms/form_texts.h"

Employments CompanyPayroll::EmploymentsOf(const QString& employee) {
    if (!employments_) {
        employments_ = Employments::OfCompany(month.company);
        const QHash<QString, QString> reasons = ReadCodeNames(u"CIKNEDEN"_s);
        for (Employments& his : *employments_)
            for (Employment& work : his)
                if (work.reason.isEmpty()) work.reason = reasons.value(work.reasonCode);
    }
    // An employee who is not in the hash gets an empty Employments.
    return employments_->value(DatabaseKey(employee));
}
