#pragma once

#include <functional>

#include "module/common/running_rights.h"
#include "platform/runtime/exceptions.h"

class TXQuery;

// The user has no right to start the run. Nothing has been done.
EXCEPTION_CLASS(EBatchNotAllowed, Exception);

// The settings of a run over many employees.
struct BatchJob {
    QString name;                       // name in the log; if it is empty, the window's caption
    QString logKind;                    // kind of log entry, as "PUANTAJ"; empty for a run that is not logged
    NeededRight right = EditOperation;  // needed in the running program, in each company that the run changes
    // Log entries in place of the usual ones, "… işlemine başlandı." and so on, for programs with their own words.
    QString startedEntry, doneEntry, failedEntry;
    static constexpr int NoClosingMessage = 0;  // for a run that shows its own message at the end
    int doneText = 713;
    int failedText = 392;
    bool movesPeriod = false;  // the run closes or reopens a month, or a part of one
};

// Call this first in a transaction. It waits until nobody else runs or saves something in these companies, and makes
// others wait until the transaction ends. Otherwise, on a server, a month could be closed without changes that are just
// being saved.
void LockCompanies(QStringList companies);
// Call this after LockCompanies. It raises a warning when another clerk has closed or reopened the month for which the
// work was prepared.
void DemandCurrentMonth(const CompanyMonth& month);

// A run over many employees, which needs no window. The code that does the work uses it to report its progress, and to
// have the work stored or undone as a whole. Windows start a run with RunBatch.
class BatchRun {
public:
    using Progress = std::function<void(const QString&)>;

    // Raises EBatchNotAllowed when the user lacks the right, so code that is given a run needn't check it.
    explicit BatchRun(BatchJob job, Progress progress = {});

    // Does the work in one transaction, between two log entries. After a failure nothing is changed, and the error is
    // passed on. Meanwhile other clerks wait in each company in which the right has been checked before, and in
    // `companies`, which the work may need later.
    void Together(const std::function<void()>& work, QStringList companies = {});
    // Does the work in one transaction for each company. The first failure ends the run; its error names that company
    // and those that are done.
    void ForEachCompany(const QStringList& companies, const std::function<void(const QString&)>& work);

    // Does the work in one transaction for each employee of the select. An employee whose work fails stays unchanged
    // and is named in the notes; the run goes on with the others.
    void ForEachEmployeeSeparately(const QString& select, const std::function<void(TXQuery&)>& work);

    // Does the work for each row, inside Together or ForEachCompany. The rows have ISYERI and SICILNO. An error names
    // the employee, and the progress shows his number after `step`.
    void ForEachEmployee(const QString& select, const std::function<void(TXQuery&)>& work, const QString& step = {});
    void ForEachEmployee(TXQuery& employees, const std::function<void(TXQuery&)>& work, const QString& step = {});
    // Raises a warning when the user may not work in this company. ForEachCompany and ForEachEmployee call it
    // themselves.
    void DemandRightInCompany(const QString& company);
    // The same for all companies in the ISYERI column of a select. Call it before a Together over several companies.
    void DemandRightInCompaniesOf(const QString& select);
    void Show(const QString& step) const;
    // Adds a line to the closing message, such as who was left out and why.
    void Note(const QString& text) { notes_.append(text); }

    // Raises a warning when another clerk has changed the company's period. It is called after a transaction has locked
    // its companies, since it may have waited there for that clerk.
    std::function<void()> CheckPeriodUnmoved = [] {};

    const BatchJob& Job() const { return job_; }
    const QStringList& Notes() const { return notes_; }
    bool HasStored() const { return hasStored_; }

private:
    void Transact(const QString& name, const QStringList& companies, const std::function<void()>& work);
    void LockAndCheckPeriod(const QStringList& companies) const;
    void Log(const QString& own, const QString& usual) const;

    BatchJob job_;
    Progress progress_;
    QStringList notes_;
    std::vector<CompanyMonth> companies_;  // companies in which the user's right has been checked
    bool hasStored_ = false;
};
