#pragma once

#include <functional>

#include "module/common/running_rights.h"
#include "platform/runtime/exceptions.h"

class TXQuery;

// The user has no right to the run; nothing has been done.
EXCEPTION_CLASS(EBatchNotAllowed, Exception);

// What sets one run over many employees apart from the others.
struct BatchJob {
    QString name;                       // in the log; a window's caption when it is empty
    QString logKind;                    // "PUANTAJ"; empty for a run that is not logged
    NeededRight right = EditOperation;  // in the program that is running, and in each company that it changes
    // For a program whose log has words of its own in place of "… işlemine başlandı." and the other two.
    QString startedEntry, doneEntry, failedEntry;
    static constexpr int NoClosingMessage = 0;  // the steps say themselves that they are done
    int doneText = 713;
    int failedText = 392;
    bool movesPeriod = false;  // of the company: it closes or reopens a month, or a part of one
};

// Inside a transaction, before anything else: waits for those who are running or saving something in these companies,
// and lets others wait until it ends. Otherwise a server would have a month closed without what is saved meanwhile.
void LockCompanies(QStringList companies);
// After that: raises when a colleague has meanwhile closed or reopened the month that the work was prepared for.
void DemandCurrentMonth(const CompanyMonth& month);

// A run that needs no window: a rule takes it to tell how far it is, and to be kept or undone as a whole. Windows start
// one with RunBatch.
class BatchRun {
public:
    using Progress = std::function<void(const QString&)>;

    // Raises EBatchNotAllowed, so that whoever has a run has the right.
    explicit BatchRun(BatchJob job, Progress progress = {});

    // One transaction, between two entries of the log. After a failure all is as it was, and the cause goes on up.
    // Others wait in each company that has been demanded before, and in those that the work may yet demand.
    void Together(const std::function<void()>& work, QStringList companies = {});
    // One for each company. The first that fails ends the run; its error names it and those that are done.
    void ForEachCompany(const QStringList& companies, const std::function<void(const QString&)>& work);

    // One for each employee of the select. Who fails stays as he was and is named in the notes; the others go on.
    void ForEachEmployeeSeparately(const QString& select, const std::function<void(TXQuery&)>& work);

    // Inside the first two. The rows have ISYERI and SICILNO; an error names the employee. His number is shown behind
    // the step.
    void ForEachEmployee(const QString& select, const std::function<void(TXQuery&)>& work, const QString& step = {});
    void ForEachEmployee(TXQuery& employees, const std::function<void(TXQuery&)>& work, const QString& step = {});
    // Raises where the user may not work. Asked for each of the rows above and for each company.
    void DemandRightInCompany(const QString& company);
    // For a run together over several companies, before it: of rows with ISYERI.
    void DemandRightInCompaniesOf(const QString& select);
    void Show(const QString& step) const;
    // For the closing message: who was left out, and why.
    void Note(const QString& text) { notes_.append(text); }

    // Raises when another clerk has moved the company's period. Asked when a transaction holds its companies: it may
    // have waited there for his transfer.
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
    std::vector<CompanyMonth> companies_;  // in which the user may do it, as has been asked
    bool hasStored_ = false;
};
