/*
 * Answers questions about one company month by passing its parameters and an employee number to
 * the payroll engine. Calls for an employee hold an InCompany object for that company until they
 * return, while TaxOn needs only the month and its query rows. No result is stored in the object.
 */
#include "module/engine/results/reported_payroll.h"

#include "module/common/payroll_settings.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/calculation/puantaj_hesap.h"

bool ReportedPayroll::HasLines(const QString& employee) const {
    const InCompany inCompany(month.company);
    Brut2NetInputs inputs;
    // Only the loader's answer counts here; the inputs it fills are dropped.
    return LoadBrut2NetInputs(inputs, Row(), {.SicilNo = employee});
}

puantaj_record ReportedPayroll::Calculate(const QString& employee) const {
    const InCompany inCompany(month.company);
    puantaj_record pj;
    CalculateBrut2Net(pj, queries.Parameters(), {.SicilNo = employee});
    return pj;
}

double ReportedPayroll::RefundOf(const QString& employee, const RefundReceipts& receipts) const {
    const InCompany inCompany(month.company);
    return CalculateTaxRefundForPeriod(queries.Parameters(), receipts, employee);
}

double ReportedPayroll::TaxOn(double priorBase, double base) const {
    return CalculateIncomeTaxOnBase(TNormalPuantajHesap(month.year, month.month), IsYes(Row(), u"VESMARGV"),
                                    queries.Gelir(), priorBase, base);
}
