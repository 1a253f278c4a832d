#include "module/common/batch_run.h"

#include <QElapsedTimer>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"

namespace {

const QString WorkingText = u"ÇALIŞIYOR..."_s;
// Drawing an employee's number takes longer than processing most employees, so not every number is shown.
constexpr int MillisecondsBetweenNumbers = 100;

// Runs `work` and puts `whom` before the message of an error, unless the message names him already. The error keeps its
// class, by which callers tell a warning from a failure.
void RunWithErrorPrefix(const std::function<QString()>& whom, const std::function<void()>& work) {
    try {
        work();
    } catch (Exception& error) {
        const QString blamed = whom();
        if (blamed.section(u':', 0, 0) != error.Message().section(u':', 0, 0))
            error.SetMessage(blamed + u"\r\n"_s + error.Message());
        throw;
    }
}

}  // namespace

// Locks the companies in the order of their codes, so that no two runs ever wait for each other.
void LockCompanies(QStringList companies) {
    companies.sort();
    companies.removeDuplicates();
    for (const QString& company : companies)
        ExecuteSql(Sql(u"UPDATE TBLSIRKET SET KACAYICI = KACAYICI WHERE ISYERI = %1", company));
}

void DemandCurrentMonth(const CompanyMonth& month) {
    if (CompanyMonth::Current(month.company) != month)
        RaiseWarning(
            u"Hiçbir şey kaydedilmedi: başka bir kullanıcı %1 işyerinin dönemini değiştirdi, açık ayı "
            "artık %2 değil. Pencereyi kapatıp yeniden açınız."_s.arg(month.company, month.Caption()));
}

BatchRun::BatchRun(BatchJob job, Progress progress) : job_(std::move(job)), progress_(std::move(progress)) {
    const QString company = CurrentCompany();
    if (const QString refusal = WhyUserMayNotWorkIn(company, job_.right); !refusal.isEmpty())
        throw EBatchNotAllowed(refusal);
    companies_.push_back(CompanyMonth::Current(company));
}

void BatchRun::DemandRightInCompany(const QString& company) {
    if (std::ranges::find(companies_, company, &CompanyMonth::company) != companies_.end()) return;
    DemandRightToWorkIn(company, job_.right);
    companies_.push_back(CompanyMonth::Current(company));
}

void BatchRun::DemandRightInCompaniesOf(const QString& select) {
    for (const TXQuery& company : Rows(Sql(u"SELECT DISTINCT ISYERI FROM (%1) R", Raw(select))))
        DemandRightInCompany(Text(company, u"ISYERI"));
}

void BatchRun::Show(const QString& step) const {
    if (progress_) progress_(step);
}

void BatchRun::Log(const QString& own, const QString& usual) const {
    if (!job_.logKind.isEmpty()) WriteInternalLog(job_.logKind, own.isEmpty() ? usual : own);
}

void BatchRun::LockAndCheckPeriod(const QStringList& companies) const {
    LockCompanies(companies);
    // Once a run that changes the period has stored something, its own change would look like another clerk's.
    if (!job_.movesPeriod || !hasStored_) CheckPeriodUnmoved();
}

// The log entry for success is written inside the transaction, so it exists exactly when the work was stored.
void BatchRun::Transact(const QString& name, const QStringList& companies, const std::function<void()>& work) {
    Show(WorkingText);
    Log(job_.startedEntry, name + u" işlemine başlandı."_s);
    try {
        ConnTransaction transaction;
        LockAndCheckPeriod(companies);
        work();
        Log(job_.doneEntry, name + u" işlemi tamamlandı."_s);
        transaction.Commit();
    } catch (...) {
        try {
            Log(job_.failedEntry, name + u" işlemi tamamlanamadı."_s);
        } catch (const Exception&) {
            // The error of the work is passed on, not that of the log.
        }
        throw;
    }
    hasStored_ = true;
}

void BatchRun::Together(const std::function<void()>& work, QStringList companies) {
    for (const CompanyMonth& month : companies_) companies.append(month.company);
    Transact(job_.name, companies, [&] {
        if (!hasStored_) std::ranges::for_each(companies_, DemandCurrentMonth);
        work();
    });
}

void BatchRun::ForEachCompany(const QStringList& companies, const std::function<void(const QString&)>& work) {
    QStringList done;
    for (const QString& company : companies) {
        const auto whom = [&] {
            const QString before = done.isEmpty() ? QString() : u" (tamamlananlar: %1)"_s.arg(done.join(u", "));
            return u"İşyeri: "_s + company + before;
        };
        RunWithErrorPrefix(whom, [&] {
            DemandRightInCompany(company);
            Transact(job_.name + u'(' + company + u')', {company}, [&] { work(company); });
        });
        done.append(company);
    }
}

void BatchRun::ForEachEmployeeSeparately(const QString& select, const std::function<void(TXQuery&)>& work) {
    Show(WorkingText);
    Log(job_.startedEntry, job_.name + u" işlemine başlandı."_s);
    ForEachEmployee(select, [&](TXQuery& row) {
        try {
            ConnTransaction transaction;
            LockAndCheckPeriod({Text(row, u"ISYERI")});
            work(row);
            transaction.Commit();
        } catch (const Exception& error) {
            CheckPeriodUnmoved();  // a moved period isn't this employee's fault, and ends the run
            const QString failed = u"SİCİL NO : %1 AKTARILAMADI."_s.arg(Text(row, u"SICILNO"));
            Show(failed);
            Note(failed + u' ' + error.Message());
        }
    });
    hasStored_ = true;
    Log(job_.doneEntry, job_.name + u" işlemi tamamlandı."_s);
}

void BatchRun::ForEachEmployee(const QString& select, const std::function<void(TXQuery&)>& work, const QString& step) {
    TXQuery employees(nullptr);
    employees.RecSQL(select);
    ForEachEmployee(employees, work, step);
}

void BatchRun::ForEachEmployee(TXQuery& employees, const std::function<void(TXQuery&)>& work, const QString& step) {
    QElapsedTimer sinceShown;
    for (TXQuery& row : Rows(employees)) {
        const QString company = Text(row, u"ISYERI");
        const QString number = Text(row, u"SICILNO");
        DemandRightInCompany(company);
        if (!sinceShown.isValid() || sinceShown.hasExpired(MillisecondsBetweenNumbers)) {
            Show((step.isEmpty() ? WorkingText : step) + number);
            sinceShown.start();
        }
        RunWithErrorPrefix([&] { return u"Personel: %1 (işyeri %2)"_s.arg(number, company); }, [&] { work(row); });
    }
}
