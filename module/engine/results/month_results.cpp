/*
 * Works out an employee's results for a month's normal or difference payroll. The constructor
 * settles in which month the payroll is paid and whether its results are already stored, and
 * Calculate depends on both. Calculate runs the gross-to-net calculation and then reads stored
 * totals over it. OpenPart first refuses employees whose difference lines have changed,
 * OpenPartAsEntered calculates them anew instead, and Of adds the closed parts to the open one.
 */
#include "module/engine/results/month_results.h"

#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/results/merged_difference.h"

puantaj_record SumOfTotals(const RowsOf& totals) {
    puantaj_record sum;
    for (const TXQuery& row : totals) {
        puantaj_record part;
        ReadPuanTotals(part, row);
        part.yuv_borcu = 0;  // only the last part's rounding amount is still owed
        AddInWholeCents(sum, part);
    }
    return sum;
}

// The initializers rely on the order in which the members are declared: Row() reads `queries`, so
// `queries` must be constructed before paidIn_ and isStored_.
MonthResults::MonthResults(const CompanyMonth& of, bool isDifference)
    : month(of),
      queries(month),
      isDifference_(isDifference),
      paidIn_(isDifference ? CompanyMonth::Current(Row()) : month),
      isStored_(isDifference ? IsDifferenceMerged(month) : month < CompanyMonth::Current(Row())),
      totals_{isDifference ? u"FPUAN"_s : u"PUAN"_s} {
    // A difference for November 2023 that is paid in February 2024 needs the parameters of 2024.
    // Within one year `queries` serves both months.
    if (paidIn_.year != month.year) ofPayment_.emplace(paidIn_);
}

PayrollParameters MonthResults::Parameters() const {
    PayrollParameters parameters = (ofPayment_ ? *ofPayment_ : queries).Parameters();
    // Glob stays that of the month itself, even when the other parameters come from the year of
    // payment.
    parameters.Glob = &queries.Glob();
    return parameters;
}

puantaj_record MonthResults::OpenPart(const QString& employee, Brut2NetInputs* inputs) const {
    // The list is read once, at the first call, and then kept. Lines entered or merged later go
    // unnoticed by this object.
    if (!changed_) changed_ = isDifference_ ? ChangedSinceMerge(month, paidIn_) : QStringList();
    if (changed_->contains(employee)) RefuseChangedDifference(month, *changed_);
    return Calculate(employee, inputs, isStored_);
}

puantaj_record MonthResults::OpenPartAsEntered(const QString& employee) const {
    return Calculate(employee, nullptr, isStored_ && !HaveLinesChangedSinceMerge(month.Employee(employee)));
}

// Calculates the month even when its totals are stored, because these lack rates, research and what was carried into
// the month.
puantaj_record MonthResults::Calculate(const QString& employee, Brut2NetInputs* inputs, bool isAsStored) const {
    const InCompany inCompany(month.company);
    const YearMonth corrected = isDifference_ ? YearMonth(month) : YearMonth();
    const PayrollParameters parameters = Parameters();
    puantaj_record pj;
    if (!inputs ||
        LoadBrut2NetInputs(*inputs, Row(),
                           {employee, paidIn_.year, paidIn_.month, isDifference_, corrected.year, corrected.month}))
        CalculateBrut2Net(pj, parameters,
                          {.SicilNo = employee,
                           .Yil = paidIn_.year,
                           .Ay = paidIn_.month,
                           .Fark = isDifference_,
                           .FarkYil = corrected.year,
                           .FarkAy = corrected.month,
                           .Inputs = inputs});
    // Read after the calculation, so that the stored totals prevail and what the row lacks stays
    // as calculated.
    if (isAsStored)
        for (const TXQuery& totals :
             RowsOf(employee, Sql(u"SELECT * FROM %1 WHERE %2", totals_, month.Employee(employee).Condition())))
            ReadPuanTotals(pj, totals);
    return pj;
}

puantaj_record MonthResults::ClosedParts(const QString& employee) const {
    // Leaves out the open part, which Of adds itself and would otherwise count twice.
    return SumOfTotals(RowsOf(employee, Sql(u"SELECT * FROM %1 WHERE %2 AND AYICI > 0", totals_,
                                            month.Employee(employee).ConditionOfAllParts())));
}

puantaj_record MonthResults::Of(const QString& employee) const {
    puantaj_record sum = ClosedParts(employee);
    AddInWholeCents(sum, OpenPart(employee));
    return sum;
}

void MonthResults::AddRefundAtExit(const QString& employee, puantaj_record& pj) const {
    const EmployeeMonth last = paidIn_.Employee(employee);
    // Without the setting, or when the employment doesn't end in the month of payment, vi_mat
    // keeps the value it had.
    if (!MirvalenFlag("VERGIIADE") || !Employments::Of(last).EndIn(last)) return;
    for (const TXQuery& row : RowsOf(
             employee,
             Sql(u"SELECT SICILNO, FATTUT, OZELINDMAT, OZELINDGV, KALANIND FROM SICILAY WHERE %1", last.Condition())))
        pj.vi_mat =
            RefundOf(employee, {Amount(row, u"FATTUT"), Amount(row, u"OZELINDMAT"), Amount(row, u"OZELINDGV")}) -
            Amount(row, u"KALANIND");
}

double MonthResults::RefundOf(const QString& employee, const RefundReceipts& receipts) const {
    const InCompany inCompany(month.company);
    return CalculateTaxRefund(Parameters(), receipts, employee, paidIn_.year, paidIn_.month);
}

double MonthResults::TaxOn(double priorBase, double base) const {
    return CalculateIncomeTaxOnBase(TNormalPuantajHesap(paidIn_.year, paidIn_.month), IsYes(Row(), u"VESMARGV"),
                                    *Parameters().Gelir, priorBase, base);
}
