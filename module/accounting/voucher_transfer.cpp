#include "module/accounting/voucher_transfer.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "module/accounting/employee_journal.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"

namespace {

constexpr int PayrollTexts = 301;
constexpr int LongestKey = 50;

// Empty when he can be transferred.
QString WhyLeftOut(const TransferredEmployee& employee) {
    constexpr int noProject = 14612;
    if (employee.centre.isEmpty()) return u"Detay kodu olmayan personel aktarılmadı."_s;
    const bool lacksProject = employee.project.isEmpty() && Session().Proje_Uygulamasi() == u'E';
    return lacksProject ? GetTextById(noProject, PayrollTexts) : QString();
}

}  // namespace

QString IntegrationRefKey(const TDataSet& Sirket, const TransferOptions& options) {
    const CompanyMonth current = CompanyMonth::Current(Sirket);
    const YearMonth month = options.difference.value_or(current);
    return (options.difference ? u"ZPPFARK"_s : u"ZPP"_s) + QString::number(month.year) +
           PadLeft(QString::number(month.month), 2, u'0') + QString::number(Count(Sirket, u"AYICI")) +
           current.company.trimmed() + options.wageCode.trimmed();
}

BatchJob VoucherTransferJob() {
    constexpr int failed = 1733, done = 1735;
    return {.name = u"Muhasebe aktarımı"_s,
            .logKind = u"MIRVALEN"_s,
            .failedEntry = GetTextById(failed, PayrollTexts),
            .doneText = done,
            .failedText = failed};
}

void MuhasebeAktar(BatchRun& run, const QString& company, const TransferOptions& options) {
    const InCompany inCompany(company);
    const UnchangedPayroll unchanged;
    const TransferredPayroll payroll(company, options);
    const QString key = IntegrationRefKey(payroll.Sirket(), options).left(LongestKey);
    run.Show(u"ÇALIŞIYOR !... MUHASEBEYE BAĞLANIYOR."_s);
    CompanyBooks books(payroll.Sirket(), key, options.date);
    StagedJournal journal(run, payroll, options, books, key);

    const auto stage = [&](const TXQuery& row) {
        std::optional<TransferredEmployee> employee = payroll.Employee(row);
        if (!employee) return;
        if (employee->project.isEmpty()) employee->project = journal.Mappings().ProjectOf(employee->centre);
        if (const QString why = WhyLeftOut(*employee); !why.isEmpty()) return journal.LeaveOut(*employee, why);
        StageEmployee(journal, payroll, options, *employee);
    };
    run.ForEachEmployee(payroll.EmployeesSql(), stage, u"ÇALIŞIYOR ... "_s);
    journal.Finish();
    journal.PostStagedLines();
}
