/*
 * Builds the payment run in BANKA, marks it if it pays a difference payroll, and copies it to the
 * archive in BANKABCK. Each kind of payment supplies a SELECT of employees and a function that
 * gives an employee's amount, and Pay turns the two into rows. Both ways of creating a run make
 * their checks first, then delete the last run, then insert, all within one Together call. The
 * mark in TBLPRGPRM is deleted with every run and written again only for a difference payroll.
 */
#include "module/banks/runs/payment_run.h"

#include <unordered_map>

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "module/banks/runs/bank_payments.h"
#include "module/common/employments.h"
#include "module/common/outdated_wages.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/results/merged_difference.h"
#include "module/engine/results/month_results.h"

namespace {

// One limit alone leaves the range open on the other side: with only a first company of 10, the
// condition is ISYERI >= 10.
Raw CompanyRangeCondition(const PaymentRunOptions& options) {
    QStringList limits;
    if (!options.firstCompany.isEmpty()) limits.append(Sql(u"ISYERI >= %1", options.firstCompany));
    if (!options.lastCompany.isEmpty()) limits.append(Sql(u"ISYERI <= %1", options.lastCompany));
    return {limits.isEmpty() ? BuildWorkplaceFilter() : limits.join(u" AND ")};
}

// The year and month are read for CompanyMonth::Current, and KACAYICI for the advances of earlier
// parts.
QString CompaniesSql(const Raw& condition) {
    return Sql(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY, KACAYICI FROM SIRKET WHERE %1 ORDER BY ISYERI", condition);
}

// Finds the entry that marks a company's run as one of a difference payroll. The run's own table has no column for
// that.
const Raw DifferenceRunCondition{u"PRGID = 301 AND ANAHTAR = 'FARKODEMESI'"_s};

// Call it only after the last check that can refuse the new run, since it also removes the
// archived copies.
void DeleteLastRun(const Raw& companies) {
    TXQuery statement(nullptr);
    statement.SetLog(false);
    statement.Execute(Sql(u"DELETE FROM TBLPRGPRM WHERE %1 AND ISYERI IN (SELECT ISYERI FROM TBLSIRKET WHERE %2)",
                          DifferenceRunCondition, companies));
    statement.Execute(Sql(u"DELETE FROM BANKABCK WHERE %1", companies));
    statement.Execute(Sql(u"DELETE FROM BANKA WHERE %1", companies));
}

// The IBAN columns are named only from database version 4014 on. PaySavingsInterest also groups by
// this list, so it must hold plain columns.
Raw AccountColumns() {
    QStringList columns;
    for (int slot = 1; slot <= BankSlotCount; ++slot) {
        columns.append(SlotColumn(u"SICIL.HESAP", slot));
        if (IsVersionAtLeast4014()) columns.append(SlotColumn(u"SICIL.IBAN", slot));
    }
    return {columns.join(u", ")};
}

QString EmployeesOfMonthSql(const CompanyMonth& month) {
    return Sql(
        u"SELECT SICILAY.ISYERI, SICILAY.SICILNO, %1 FROM SICILAY INNER JOIN SICIL ON (SICIL.ISYERI=SICILAY.ISYERI AND "
        "SICIL.SICILNO=SICILAY.SICILNO) WHERE %2 AND %3",
        AccountColumns(), month.Condition(u"SICILAY"), WorksIn(u"SICILAY"_s, month));
}

// Prefers the first account that has a number. Without any, the first account that only has an IBAN is used.
int FirstSlotWithAccount(const TDataSet& employee) {
    for (QString BankAccount::*const number : {&BankAccount::number, &BankAccount::iban})
        for (int slot = 1; slot <= BankSlotCount; ++slot)
            if (!(AccountOf(employee, slot).*number).isEmpty()) return slot;
    return 1;
}

const QString WorkingText = u"ÇALIŞIYOR !..."_s;

QString WorkingInCompanyText(const QString& company) { return WorkingText + u' ' + company; }

// Writes the payment run's row for each employee of the SELECT. Nothing of their payroll may be written meanwhile,
// since UnchangedPayroll relies on that.
void Pay(BatchRun& run, const QString& step, const QString& employeesSql, ChosenSlot chosenSlot,
         const std::function<double(const TDataSet&)>& amountOf) {
    TXQuery statement(nullptr), rows(nullptr);
    rows.RecSQL(employeesSql);
    // Created before the first row is written and kept until the last one, so it covers the whole
    // loop.
    const UnchangedPayroll unchanged(rows);
    run.ForEachEmployee(
        rows,
        [&](TXQuery& employee) {
            std::array<double, BankSlotCount> amounts{};
            // Only one of the four amounts is filled and the others stay 0. For slot 3 and
            // 1234.567, amounts[2] becomes 1234.57. An employee whose amount is 0 gets a row too.
            amounts.at(size_t((chosenSlot ? *chosenSlot : FirstSlotWithAccount(employee)) - 1)) =
                RoundDecimal(amountOf(employee), 2);
            statement.Execute(Sql(
                u"INSERT INTO BANKA (ISYERI, SICILNO, TUTAR_1, TUTAR_2, TUTAR_3, TUTAR_4) VALUES (%1,%2,%3,%4,%5,%6)",
                Text(employee, u"ISYERI"), Text(employee, u"SICILNO"), amounts[0], amounts[1], amounts[2], amounts[3]));
        },
        step + u' ');
}

// Sums amounts for each employee of one company.
class SumsByEmployee {
public:
    void Add(const TDataSet& row, double amount) { sums_[KeyOf(row)] += amount; }
    // An employee without an entry gets 0, not an error, since the SELECT of employees also
    // returns those who have nothing to sum.
    double Of(const TDataSet& row) const {
        const auto found = sums_.find(KeyOf(row));
        return found == sums_.end() ? 0 : found->second;
    }

private:
    // Add and Of must build the key in the same way. The company isn't part of it, so sums of two
    // companies in one object would mix.
    static QString KeyOf(const TDataSet& row) { return DatabaseKey(Text(row, u"SICILNO")); }
    std::unordered_map<QString, double> sums_;
};

// The employees come from NEMA itself, not from the month's list, so somebody without a row there
// gets none in the run. Several NEMA rows of one employee are added up to one payment. The account
// columns are in GROUP BY because they are selected without a sum.
void PaySavingsInterest(BatchRun& run, const PaymentRunOptions& options, const QString& company) {
    Pay(run, WorkingInCompanyText(company),
        Sql(u"SELECT NEMA.ISYERI, NEMA.SICILNO, %1, SUM(NEMA.ODENECEK) ODENECEK FROM NEMA INNER JOIN SICIL ON "
            "(SICIL.ISYERI=NEMA.ISYERI AND SICIL.SICILNO=NEMA.SICILNO) WHERE NEMA.ISYERI=%2 "
            "GROUP BY NEMA.ISYERI, NEMA.SICILNO, %1",
            AccountColumns(), company),
        options.slot, [](const TDataSet& row) { return Amount(row, u"ODENECEK"); });
}

// An advance is a deduction whose name contains "AVANS".
void PayAdvances(BatchRun& run, const PaymentRunOptions& options, const CompanyMonth& month, int lastPart) {
    // Without a chosen item the text is empty, and the deductions of every SIRA_NO are searched.
    const Raw item{options.advanceItem ? Sql(u" AND PUANTAJ.SIRA_NO = %1", *options.advanceItem) : QString()};
    SumsByEmployee advances;
    for (const TXQuery& line : Rows(
             Sql(u"SELECT SICILNO, KYKM_ADI, TUTAR FROM PUANTAJ LEFT OUTER JOIN KYKM_AD ON (KYKM_AD.TIP = PUANTAJ.TIP "
                 "AND KYKM_AD.SIRA_NO = PUANTAJ.SIRA_NO) WHERE %1 AND PUANTAJ.TIP = 3 AND TUTAR <> 0 AND AYICI <= %2%3",
                 month.ConditionOfAllParts(), lastPart, item)))
        if (UpperTurkish(Text(line, u"KYKM_ADI")).contains(u"AVANS")) advances.Add(line, Amount(line, u"TUTAR"));
    // Every employee of the month gets a row, with 0 if he had no advance.
    Pay(run, WorkingInCompanyText(month.company), EmployeesOfMonthSql(month), options.slot,
        [&](const TDataSet& employee) { return advances.Of(employee); });
}

// With a net_ucret of 10000, a vi_mat of 900 and a vidvtut of 300, the refund is 600.
// ExpenseRefund then pays 600, and NetWage pays 10000, or 9400 if the refund is excluded. A
// negative tax difference is paid as 0.
double AmountToPay(const puantaj_record& pj, const PaymentRunOptions& options) {
    if (options.kind == PaymentKind::TaxDifference) return std::max(pj.gv_fark_tut, 0.0);
    const double refund = pj.vi_mat - pj.vidvtut;
    if (options.kind == PaymentKind::ExpenseRefund) return refund;
    return options.excludesRefund ? pj.net_ucret - refund : pj.net_ucret;
}

void PayCalculatedAmounts(BatchRun& run, const PaymentRunOptions& options, const CompanyMonth& month) {
    // Declared before the results, so the company stays selected for as long as they are in use.
    const InCompany company(month.company);
    const MonthResults results(month);
    Pay(run, WorkingInCompanyText(month.company), EmployeesOfMonthSql(month), options.slot,
        [&](const TDataSet& employee) {
            const QString number = Text(employee, u"SICILNO");
            puantaj_record pj = results.OpenPart(number);
            // Must come before AmountToPay, which reads the refund from the record. It is added to
            // the open part only.
            results.AddRefundAtExit(number, pj);
            // The amount is worked out for the open and the closed parts separately. With tax
            // differences of -50 and 80 the employee gets 80, not 30, because the negative one
            // counts as 0 by itself.
            return AmountToPay(pj, options) +
                   (options.addsEarlierParts ? AmountToPay(results.ClosedParts(number), options) : 0);
        });
}

}  // namespace

BatchJob PaymentRunJob() { return {.logKind = u"BANKA"_s, .right = InsertOperation}; }

void CreatePaymentRun(BatchRun& run, const PaymentRunOptions& options) {
    const YearMonth paid = CompanyMonth::Current();
    // If a range without companies were reported as done, the clerk would send the previous run to the bank again.
    if (!HasRow(Sql(u"SELECT ISYERI FROM SIRKET WHERE %1", CompanyRangeCondition(options))))
        RaiseWarning(u"Ödeme oluşturulmadı: girdiğiniz kod aralığında işyeri yok."_s);
    // The right is demanded for all the companies before anything is deleted.
    run.DemandRightInCompaniesOf(Sql(u"SELECT ISYERI FROM SIRKET WHERE %1", CompanyRangeCondition(options)));
    run.Together([&] {
        run.Show(WorkingText);
        // This loop only checks. It must see every company before the deletion, so that one
        // company that is behind stops the run for all of them.
        for (const TXQuery& company : Rows(CompaniesSql(CompanyRangeCondition(options)))) {
            const CompanyMonth own = CompanyMonth::Current(company);
            // This company hasn't reached the month yet, so its last run would be deleted without getting a new one.
            if (own < paid)
                RaiseWarning(
                    u"Hiçbir ödeme oluşturulmadı: %1 işyerinin açık ayı henüz %2. %3 ödemesi için önce bu "
                    "işyerinin ayını 49 numaralı programda devrediniz."_s.arg(own.company, own.Caption(),
                                                                              paid.Caption()));
        }
        DeleteLastRun(CompanyRangeCondition(options));
        for (const TXQuery& company : Rows(CompaniesSql(CompanyRangeCondition(options)))) {
            const CompanyMonth own = CompanyMonth::Current(company);
            // The month that is paid is the same for all companies. If March is paid and a company
            // is already in April, it still gets its March payment, with a note.
            const CompanyMonth month{paid, own.company};
            if (own != month)
                run.Note(
                    u"%1 işyerinin açık ayı %2, ama %3 ödemesi oluşturuldu. %2 ödemesi gerekiyorsa 78 numaralı "
                    "programı o işyerinde çalıştırınız."_s.arg(own.company, own.Caption(), paid.Caption()));
            // The clerk is told about missing wages only for a net wage run, and the run is made
            // all the same.
            if (const QStringList unpaid = EmployeesWithoutWage(month);
                options.kind == PaymentKind::NetWage && !unpaid.isEmpty())
                run.Note(MissingWagesText(unpaid));
            const int closedParts = Count(company, u"KACAYICI");
            if (options.kind == PaymentKind::SavingsInterest)
                PaySavingsInterest(run, options, month.company);
            else if (options.kind == PaymentKind::Advance)
                PayAdvances(run, options, month, options.addsEarlierParts ? closedParts : 0);
            else
                PayCalculatedAmounts(run, options, month);
        }
    });
}

void CreateDifferencePaymentRun(BatchRun& run, YearMonth month, ChosenSlot slot) {
    run.Together([&] {
        run.Show(WorkingText);
        const MonthResults results({month, CurrentCompany()}, true);
        // Stands before the deletion, so a refusal leaves the previous run as it was.
        RefuseRunOverChangedDifferences(month, EmployeesOfMonthSql(results.month));
        DeleteLastRun({BuildWorkplaceFilter()});
        // Pays net_ucret of the open part alone, without the options that a normal run has.
        Pay(run, WorkingText, EmployeesOfMonthSql(results.month), slot,
            [&](const TDataSet& employee) { return results.OpenPart(Text(employee, u"SICILNO")).net_ucret; });
        // Must follow DeleteLastRun, which would remove this entry again. LastRunPaysDifference
        // looks for it.
        ExecuteSql(Sql(u"INSERT INTO TBLPRGPRM (ISYERI, PRGID, ANAHTAR, DEGER) VALUES (%1, 301, 'FARKODEMESI', 'E')",
                       CurrentCompany()));
    });
}

bool LastRunPaysDifference() {
    return HasRow(
        Sql(u"SELECT ISYERI FROM TBLPRGPRM WHERE %1 AND %2", DifferenceRunCondition, Raw(BuildWorkplaceFilter())));
}

bool IsArchiveNumberUsed(const QString& number) {
    // Read without locks, so the form needn't wait while somebody else writes to the archive.
    return HasRow(TXQuery::SQLWithNoLock(
        Sql(u"SELECT BCKNO FROM BANKABCK WHERE %1 AND BCKNO=%2", Raw(BuildWorkplaceFilter()), number)));
}

void ArchivePaymentRun(const QString& number) {
    // An INSERT from an empty SELECT would succeed without storing anything, and the clerk would
    // be told that the archive was made.
    if (!HasRow(Sql(u"SELECT SICILNO FROM BANKA WHERE %1", Raw(BuildWorkplaceFilter()))))
        RaiseWarning(u"Arşivlenecek ödeme yok: önce 78 numaralı programda oluşturunuz."_s);
    QStringList columns{u"BANKA.ESAS_TUTAR"_s};
    for (int slot = 1; slot <= BankSlotCount; ++slot) {
        for (const QString& name : {u"BANKA.TUTAR"_s, u"SICIL.BANKA"_s, u"SICIL.SUBE"_s, u"SICIL.HESAP"_s})
            columns.append(SlotColumn(name, slot));
        if (IsVersionAtLeast4014()) columns.append(SlotColumn(u"SICIL.IBAN", slot));
    }
    // The list serves twice, so the order of sources and targets can't differ. As it stands it is
    // the SELECT list, and without the table names it is the list of target columns: BANKA.TUTAR_1
    // is stored in TUTAR_1.
    const QString sources = columns.join(u", ");
    // The copy is filed under the month that is open now.
    const CompanyMonth month = CompanyMonth::Current();
    ExecuteSql(
        Sql(u"INSERT INTO BANKABCK (BCKNO, ISYERI, SICILNO, YIL, AY, %1) SELECT %2, SICIL.ISYERI, BANKA.SICILNO, "
            "%3, %4, %5 FROM BANKA, SICIL WHERE BANKA.SICILNO=SICIL.SICILNO AND SICIL.ISYERI=BANKA.ISYERI AND "
            "SICIL.ISYERI=%6",
            Raw(QString(sources).remove(u"BANKA."_s).remove(u"SICIL."_s)), number, month.year, month.month,
            Raw(sources), month.company));
}
