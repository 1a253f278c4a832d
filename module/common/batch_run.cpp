/*
 * Runs payroll work over many employees in transactions. The constructor and DemandCompany check
 * the user's right in a company and remember its open month in companies_; Transact then logs the
 * start, locks the company rows, does the work and commits. Together uses one transaction for the
 * whole work and ForEachCompany one for each company, while EachByHimself opens one for each
 * employee and goes on after a failure. hasStored_ tells later transactions that this run may have
 * moved a period itself.
 */
#include "module/common/batch_run.h"

#include <QElapsedTimer>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"

namespace {

const QString Working = u"ÇALIŞIYOR..."_s;
// Drawing a number takes longer than most employees do.
constexpr int MillisecondsBetweenNumbers = 100;

// The error keeps its class, by which callers tell a warning from a failure, and the employee whom it names already.
void Blaming(const std::function<QString()>& whom, const std::function<void()>& work) {
    try {
        work();
    } catch (Exception& error) {
        // Asked for only after a failure, so the text can tell what was done by then. The parts
        // before the first colon are compared: an error that begins with "Personel:" gets no
        // second such line, but "İşyeri:" is still put above it.
        const QString blamed = whom();
        if (blamed.section(u':', 0, 0) != error.Message().section(u':', 0, 0))
            error.SetMessage(blamed + u"\r\n"_s + error.Message());
        throw;
    }
}

}  // namespace

// In the order of their codes: so no two ever wait for each other.
void HoldCompanies(QStringList companies) {
    companies.sort();
    companies.removeDuplicates();
    // Setting the column to itself changes no value, but the update holds the row until the
    // transaction ends. Outside a transaction it would hold nobody back.
    for (const QString& company : companies)
        ExecuteSql(Sql(u"UPDATE TBLSIRKET SET KACAYICI = KACAYICI WHERE ISYERI = %1", company));
}

// Useful only once the company is locked, since until then the month could still change after the
// check.
void DemandCurrent(const CompanyMonth& month) {
    if (CompanyMonth::Current(month.company) != month)
        RaiseWarning(
            u"Hiçbir şey kaydedilmedi: başka bir kullanıcı %1 işyerinin dönemini değiştirdi, açık ayı "
            "artık %2 değil. Pencereyi kapatıp yeniden açınız."_s.arg(month.company, month.Caption()));
}

BatchRun::BatchRun(BatchJob job, Progress progress) : job_(std::move(job)), progress_(std::move(progress)) {
    const QString company = CurrentCompany();
    if (const QString refusal = WhyNoWorkIn(company, job_.right); !refusal.isEmpty()) throw EBatchNotAllowed(refusal);
    companies_.push_back(CompanyMonth::Current(company));
}

void BatchRun::DemandCompany(const QString& company) {
    // The month is remembered at the first check only. Reading it again would make DemandCurrent
    // compare with a month that another clerk has already moved.
    if (std::ranges::find(companies_, company, &CompanyMonth::company) != companies_.end()) return;
    DemandWorkIn(company, job_.right);
    companies_.push_back(CompanyMonth::Current(company));
}

void BatchRun::DemandCompaniesOf(const QString& select) {
    for (const TXQuery& company : Rows(Sql(u"SELECT DISTINCT ISYERI FROM (%1) R", Raw(select))))
        DemandCompany(Text(company, u"ISYERI"));
}

void BatchRun::Show(const QString& step) const {
    if (progress_) progress_(step);
}

void BatchRun::Log(const QString& own, const QString& usual) const {
    if (!job_.logKind.isEmpty()) WriteInternalLog(job_.logKind, own.isEmpty() ? usual : own);
}

void BatchRun::Hold(const QStringList& companies) const {
    HoldCompanies(companies);
    // What this run has moved couldn't be told from another clerk's move.
    if (!job_.movesPeriod || !hasStored_) DemandPeriod();
}

// "Done" is logged inside the transaction: it stands exactly when the work does.
void BatchRun::Transact(const QString& name, const QStringList& companies, const std::function<void()>& work) {
    Show(Working);
    Log(job_.startedEntry, name + u" işlemine başlandı."_s);
    try {
        ConnTransaction transaction;
        Hold(companies);
        work();
        Log(job_.doneEntry, name + u" işlemi tamamlandı."_s);
        transaction.Commit();
    } catch (...) {
        // The transaction object no longer exists here, so the failure entry isn't part of what it
        // undoes.
        try {
            Log(job_.failedEntry, name + u" işlemi tamamlanamadı."_s);
        } catch (const Exception&) {
            // The first error is the one to tell.
        }
        throw;
    }
    hasStored_ = true;
}

void BatchRun::Together(const std::function<void()>& work, QStringList companies) {
    // A company that the work first meets later isn't locked here unless the argument names it or
    // DemandCompaniesOf was called before.
    for (const CompanyMonth& month : companies_) companies.append(month.company);
    Transact(job_.name, companies, [&] {
        // After the first stored work the open month may differ because this run has moved it, so
        // it is no longer compared.
        if (!hasStored_) std::ranges::for_each(companies_, DemandCurrent);
        work();
    });
}

void BatchRun::ForEachCompany(const QStringList& companies, const std::function<void(const QString&)>& work) {
    QStringList done;
    for (const QString& company : companies) {
        const auto whom = [&] {
            // With 01 done and 02 failing, the error begins with "İşyeri: 02 (tamamlananlar: 01)".
            const QString before = done.isEmpty() ? QString() : u" (tamamlananlar: %1)"_s.arg(done.join(u", "));
            return u"İşyeri: "_s + company + before;
        };
        Blaming(whom, [&] {
            DemandCompany(company);
            Transact(job_.name + u'(' + company + u')', {company}, [&] { work(company); });
        });
        done.append(company);
    }
}

void BatchRun::EachByHimself(const QString& select, const std::function<void(TXQuery&)>& work) {
    Show(Working);
    Log(job_.startedEntry, job_.name + u" işlemine başlandı."_s);
    ForEachEmployee(select, [&](TXQuery& row) {
        // Only failures inside this block become notes. A company in which the user may not work
        // raises its warning earlier, in ForEachEmployee, and ends the run.
        try {
            ConnTransaction transaction;
            Hold({Text(row, u"ISYERI")});
            work(row);
            transaction.Commit();
        } catch (const Exception& error) {
            DemandPeriod();  // that is not this employee's fault, and ends the run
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
        DemandCompany(company);
        // The first row is shown at once, as the timer isn't valid yet; later ones only when the
        // interval has passed.
        if (!sinceShown.isValid() || sinceShown.hasExpired(MillisecondsBetweenNumbers)) {
            Show((step.isEmpty() ? Working : step) + number);
            sinceShown.start();
        }
        Blaming([&] { return u"Personel: %1 (işyeri %2)"_s.arg(number, company); }, [&] { work(row); });
    }
}
