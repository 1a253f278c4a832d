#pragma once

#include "module/common/batch_run.h"
#include "module/common/bordro_global_queries.h"

// The part of a run over many employees that concerns one company.
struct CompanyRun {
    BatchRun& run;
    const CompanyMonth month;
    const Raw numbersSql;  // a SELECT of the chosen employees' numbers
    const TBordroGlobalQueries& queries;

    // The condition for these employees in a table of employee months or payroll lines.
    Raw Condition() const;
    // Calls `work` with each employee's row of SICILAYEKR, which joins his month and his card.
    void ForEachEmployee(const std::function<void(const TXQuery&)>& work, const QString& step = {}) const;
    // Notes for the closing message why an employee was left out.
    void LeaveOut(const QString& number, const QString& why) const;
};

// The employees whom the clerk has chosen for a run.
struct SelectedEmployees {
    QString select;  // SELECT SICILNO FROM SICILAYOTR WHERE ...
    // Companies that work in another month are left out and named. Without a month, each company is processed in its
    // current one.
    std::optional<YearMonth> month;

    static SelectedEmployees AllOf(const CompanyMonth& month);

    Raw WorkingNumbersSql(const CompanyMonth& current) const;  // SELECT of those who work in that month
    // Whether one of these employees has a line that meets `condition` (on the view PUANTAJHESAPDET) in his company's
    // current month.
    bool HasMatchingLine(const Raw& condition) const;
    // Returns how many of the employees that `Together` processes have a line that meets `condition` (on PUANTAJ) and
    // isn't empty.
    int CountWithFilledLine(const Raw& condition) const;
    // Calls `work` for each company, all in one transaction. It may write payroll lines and data of the employee at
    // hand, but no definitions, since the engine reads those only once.
    void Together(BatchRun& run, const std::function<void(const CompanyRun&)>& work) const;

private:
    std::vector<CompanyMonth> Companies() const;  // those with chosen employees
};
