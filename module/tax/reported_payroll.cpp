/*
 * Runs the payroll engine for reports, on the current month of an employee's company, and joins
 * columns of a row into names and addresses. A report asks ReportedPayrolls for the company at
 * each employee and then calculates with the result.
 */
#include "module/tax/reported_payroll.h"

#include "module/common/payroll_settings.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/calculation/puantaj_hesap.h"

puantaj_record ReportedPayroll::Calculate(const QString& employee) const {
    // Must live until the calculation has returned, since the engine works for this company
    // meanwhile.
    const InCompany inCompany(month.company);
    puantaj_record pj;
    CalculateBrut2Net(pj, queries.Parameters(), {.SicilNo = employee, .SimdikiAyIci = Count(Row(), u"KACAYICI")});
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

const ReportedPayroll& ReportedPayrolls::Of(const QString& company) {
    constexpr int employeesAtOnce = 250;
    const ReportedPayroll& payroll = companies_.try_emplace(company, company).first->second;
    // Replaces the guard at a change of company, or else at every 250th call that stays with the
    // same company, which limits what the engine keeps. The count doesn't rise at a change,
    // because || then skips it.
    if (std::exchange(last_, &payroll) != &payroll || ++employees_ % employeesAtOnce == 0) unchanged_.emplace();
    return payroll;
}

QString JoinedColumns(const TDataSet& row, std::initializer_list<QStringView> columns, const QString& between) {
    QStringList texts;
    for (const QStringView column : columns) texts.append(Text(row, column));
    // An empty column still gets its separator, so a missing street leaves two blanks in an
    // address.
    return texts.join(between);
}

QString NameOf(const TDataSet& employee) { return JoinedColumns(employee, {u"ADI", u"SOYADI"}, u" "_s); }

QString AddressOf(const TDataSet& company) {
    return JoinedColumns(company, {u"CADDE", u"SOKAK", u"KAPINO", u"ILCE", u"IL"}, u" "_s);
}
