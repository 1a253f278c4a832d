/*
 * Turns one company's monthly payroll into journal lines and posts them under a reference key made
 * of month, number of closed parts, company and wage code. The same list of keys goes to the
 * deletion of staged rows, to the company's books and to the journal, so all three work on the
 * same vouchers. Employees are then staged one by one or left out with a reason, and posting comes
 * last, once the journal is finished.
 */
#include "module/accounting/voucher_transfer.h"

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "module/accounting/employee_journal.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/results/merged_difference.h"

namespace {

// A difference key with a one-digit part count leaves 36 characters for company and wage code: 50
// less 7 for the prefix, 4 for the year, 2 for the month and 1 for the count.
constexpr int MaxKeyLength = 50;

// Returns why the employee can't be transferred, or an empty text if he can.
QString ReasonToLeaveOut(const TransferredEmployee& employee) {
    constexpr int noProject = 14612;
    if (employee.centre.isEmpty())
        return u"Detay kodu girilmemiş personel muhasebeye aktarılmadı. Kodunu 22 numaralı programda giriniz."_s;
    // A missing project matters only where the setting is 'E'. An employee who lacks both codes
    // gets the message about the centre, which is tested first.
    const bool lacksProject = employee.project.isEmpty() && Session().Proje_Uygulamasi() == u'E';
    return lacksProject ? PayrollText(noProject) : QString();
}

// Year 2024, month 3, no closed part, company 11 and wage code 1 give ZPP2024030111. A difference
// takes its own month and the prefix ZPPFARK, but still the company of the current record.
QString KeyWithClosedParts(int closedParts, const TDataSet& Sirket, const TransferOptions& options) {
    const CompanyMonth current = CompanyMonth::Current(Sirket);
    const YearMonth month = options.difference.value_or(current);
    const QString key = (options.difference ? u"ZPPFARK"_s : u"ZPP"_s) + QString::number(month.year) +
                        PadLeft(QString::number(month.month), 2, u'0') + QString::number(closedParts) +
                        current.company.trimmed() + options.wageCode.trimmed();
    return key.left(MaxKeyLength);
}

QStringList KeysWithClosedParts(int first, int last, const TDataSet& Sirket, const TransferOptions& options) {
    QStringList keys;
    for (int closedParts = first; closedParts <= last; ++closedParts)
        keys.append(KeyWithClosedParts(closedParts, Sirket, options));
    return keys;
}

}  // namespace

// With 2 closed parts, the list has the keys for 3 to 9, then 0 and 1, and finally 2. With
// currentPartOnly, 0 and 1 are missing.
QStringList ReplacedRefKeys(const TDataSet& Sirket, const TransferOptions& options) {
    constexpr int mostParts = 9;
    const int closedParts = options.difference ? SettledDifferenceCount({*options.difference, Text(Sirket, u"ISYERI")})
                                               : Count(Sirket, u"KACAYICI");
    QStringList keys = KeysWithClosedParts(closedParts + 1, mostParts, Sirket, options);  // of parts that were reopened
    // Without closed parts, the range is 0 to -1 and adds nothing.
    if (!options.currentPartOnly) keys += KeysWithClosedParts(0, closedParts - 1, Sirket, options);
    return keys << KeyWithClosedParts(closedParts, Sirket, options);
}

namespace {

// Refuses a wage code whose voucher would have the key of another company's. A key has no separator, so the voucher of
// wage code 1 of company 1 would replace that of company 11.
void RefuseAmbiguousKey(const QString& company, const QString& wageCode) {
    if (wageCode.isEmpty()) return;
    const QString own = company.trimmed() + wageCode;
    for (const TXQuery& other : Rows(Sql(u"SELECT ISYERI FROM TBLSIRKET WHERE ISYERI <> %1", company))) {
        // `rest` is also empty when the other code is longer than `own`, so the prefix must be
        // tested before `rest` is judged.
        const QString code = Text(other, u"ISYERI").trimmed(), rest = own.mid(code.size());
        if (!own.startsWith(code, Qt::CaseInsensitive)) continue;
        // `rest` is the wage code with which the other company would get the same key. For company
        // 11 with wage code 1, company 1 would need wage code 11, so it only conflicts if it has
        // that account.
        if (!rest.isEmpty() &&
            !HasRow(Sql(u"SELECT HESAPKODU FROM TBLHESAP WHERE ISYERI = %1 AND HESAPKODU = %2", code, rest)))
            continue;
        RaiseWarning(
            u"%1 işyeri aktarılmadı, çünkü muhasebe fişi %3 işyerinin fişiyle karışacaktı. \"Ücret Hesap "
            "Kodu\" alanını (%2) boş bırakıp yeniden aktarınız."_s.arg(company, wageCode, code));
    }
}

}  // namespace

BatchJob VoucherTransferJob() {
    constexpr int failed = 1733, done = 1735;
    return {.name = u"Muhasebe aktarımı"_s,
            .logKind = u"MIRVALEN"_s,
            .failedEntry = PayrollText(failed),
            .doneText = done,
            .failedText = failed};
}

void MuhasebeAktar(BatchRun& run, const QString& company, const TransferOptions& options) {
    // Comes before the first write, so a refused company keeps its staged rows.
    RefuseAmbiguousKey(company, options.wageCode);
    const InCompany inCompany(company);
    const QStringList keys =
        ReplacedRefKeys(TBordroGlobalQueries(CompanyMonth::Current(company)).xqPerGenel(), options);
    // This first write waits until a colleague has finished saving, and blocks further saves. So the payroll can't
    // change between reading its lines and calculating the rest from them.
    StagedJournal::DeleteStagedRows(keys);
    const UnchangedPayroll unchanged;
    const TransferredPayroll payroll(company, options);
    if (options.difference) RefuseRunOverChangedDifferences(*options.difference, payroll.EmployeesSql());
    run.Show(u"ÇALIŞIYOR !... MUHASEBEYE BAĞLANIYOR."_s);
    CompanyBooks books(payroll.Sirket(), keys, options.date);
    StagedJournal journal(run, payroll, options, books, keys);

    const auto stage = [&](const TXQuery& row) {
        std::optional<TransferredEmployee> employee = payroll.Employee(row);
        if (!employee) return;
        // Must precede the check below, or employees whose project follows from their centre would
        // be left out.
        if (employee->project.isEmpty()) employee->project = journal.Mappings().ProjectOf(employee->centre);
        if (const QString why = ReasonToLeaveOut(*employee); !why.isEmpty()) return journal.LeaveOut(*employee, why);
        StageEmployee(journal, payroll, options, *employee);
    };
    TXQuery employees(nullptr);
    employees.RecSQL(payroll.EmployeesSql());
    const UnchangedPayroll withEmployees(employees);
    run.ForEachEmployee(employees, stage, u"ÇALIŞIYOR ... "_s);
    journal.Finish();
    journal.PostStagedLines();
}
