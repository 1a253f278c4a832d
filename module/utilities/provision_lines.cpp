/*
 * Works out a provision amount for each employee and writes it to an accrual line and a deduction
 * line. Both entry points build a LinePair for the company and skip employees who lack one of the
 * two lines. AccrueByDays counts days and prices them by the agreed net or the gross wage, while
 * AccrueDifferences gets its two sums from a single query.
 */
#include "module/utilities/provision_lines.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/payroll_settings.h"

namespace {

// Loads the lines of both items once, before the loop over the employees. It keeps a reference to
// the company run and must not outlive it.
class LinePair {
public:
    LinePair(const CompanyRun& company, ItemKey accrual, ItemKey deduction)
        : company_(company),
          accrual_(accrual),
          deduction_(deduction),
          accruals_(company.month, accrual),
          deductions_(company.month, deduction) {}

    bool LeaveOutIfIncomplete(const QString& employee) const {
        if (accruals_.Of(employee) && deductions_.Of(employee)) return false;
        // If both lines are missing, the note names only the accrual item.
        company_.LeaveOut(employee, NotInPayrollText(accruals_.Of(employee) ? deduction_ : accrual_));
        return true;
    }

    // Call this only after LeaveOutIfIncomplete returned false; with one line missing, the two
    // amounts would no longer balance.
    void Write(const EmployeeMonth& month, double amount) const {
        for (const ItemKey item : {accrual_, deduction_})
            ExecuteSql(LineUpdate(month, item, Sql(u"TUTAR = %1", amount)));
    }

private:
    const CompanyRun& company_;
    const ItemKey accrual_, deduction_;
    const ItemLines accruals_, deductions_;
};

double CountDays(const TDataSet& SicilAy, const puantaj_record& Pj, bool ofMiningDays) {
    const double carriedMiningDays = Amount(SicilAy, u"DEV_MADEN_GUN");
    // With 8 calculated mining days, 3 of them carried, 5 count.
    if (ofMiningDays) return Pj.maden_gun - carriedMiningDays;
    return Amount(SicilAy, u"DEV_NORMAL_GUN") + Pj.ssk_norm_gun + Pj.ssk_izin_gun + Amount(SicilAy, u"DEV_IZIN_GUN") -
           Pj.maden_gun - carriedMiningDays;
}

double CalculateByNetWage(const TDataSet& SicilAy, ItemKey payment, double days, const TBordroGlobalQueries& queries) {
    const auto definition = DefinitionOf(SicilAy, payment);
    // The 0 is still written to both lines, so an earlier amount doesn't remain.
    if (!definition || days == 0) return 0;
    // Two steps: the days are priced by the agreed net wage, then that net amount is turned into
    // the gross that the lines store.
    const double net = CalculateAmounts(SicilAy, *definition, {.deger = days}, Wage::Net, queries.xqPerGenel()).tutar;
    return GrossOfLine(SicilAy, queries.Parameters(), payment, {.tutar = net});
}

// The provision's line only supplies the key columns for the database function; the item that gets
// priced is the payment. LeaveOutIfIncomplete has already found this line.
double CalculateByGrossWage(const EmployeeMonth& month, const ProvisionItems& items, double days) {
    return ReadNumber(Sql(
        u"SELECT %1TUTARHESAPLA(ISYERI, SICILNO, YIL, AY, AYICI, %2, %3, 0, 1, %4, 'H', %5, 'H') FROM PUANTAJ WHERE "
        "%6 AND %7",
        Raw(GetDboPrefix()), items.payment.kind, items.payment.number, days, AmountDecimals(), month.Condition(),
        items.provision.Condition()));
}

}  // namespace

void AccrueByDays(const CompanyRun& company, const ProvisionItems& items, bool ofMiningDays) {
    const LinePair lines(company, items.provision, items.deduction);
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        if (lines.LeaveOutIfIncomplete(month.employee)) return;
        const double days = CountDays(SicilAy, CalculateEmployeeMonth(SicilAy, company.queries), ofMiningDays);
        // The days are stored and the old amount is cleared before the pricing, so a calculation
        // that reads this line doesn't meet the result of an earlier run. Write then sets the
        // final amount.
        ExecuteSql(LineUpdate(month, items.provision, Sql(u"DEGER = %1, TUTAR = 0", days)));
        lines.Write(month, HasNetWage(SicilAy) ? CalculateByNetWage(SicilAy, items.payment, days, company.queries)
                                               : CalculateByGrossWage(month, items, days));
    });
}

void AccrueDifferences(const CompanyRun& company, const ProvisionItems& items, ItemKey differenceItem,
                       YearMonth firstMonth) {
    const CompanyMonth& now = company.month;
    const LinePair lines(company, differenceItem, items.deduction);
    // Months are compared as year * 12 + month, so a span may cross a year's end: November 2023 to
    // February 2024 is 24287 to 24290. The payment is summed over all parts of the current month.
    company.run.ForEachEmployee(
        Sql(u"SELECT ISYERI, SICILNO, (SELECT SUM(P.TUTAR) FROM PUANTAJ P WHERE %1 AND P.SICILNO = SICILAY.SICILNO AND "
            "%2) ODENEN, (SELECT SUM(P.TUTAR) FROM PUANTAJ P WHERE P.ISYERI = SICILAY.ISYERI AND P.SICILNO = "
            "SICILAY.SICILNO AND P.YIL BETWEEN %3 AND %4 AND P.YIL * 12 + P.AY BETWEEN %5 AND %6 AND %7) AYRILAN FROM "
            "SICILAY WHERE %8 ORDER BY SICILNO",
            now.ConditionOfAllParts(u"P"), items.payment.Condition(u"P"), firstMonth.year, now.year,
            firstMonth.Number(), now.Number(), items.provision.Condition(u"P"), company.Condition()),
        [&](const TXQuery& sums) {
            const EmployeeMonth month = now.Employee(Text(sums, u"SICILNO"));
            // The difference may be negative: 900 paid against 1000 accrued writes -100 to both
            // lines.
            if (!lines.LeaveOutIfIncomplete(month.employee))
                lines.Write(month, RoundAmount(Amount(sums, u"ODENEN") - Amount(sums, u"AYRILAN")));
        });
}
