#pragma once

#include "module/common/batch_run.h"
#include "module/common/bordro_global_queries.h"

// One company's share of a run over many employees.
struct CompanyRun {
    BatchRun& run;
    const CompanyMonth month;
    const Raw numbersSql;  // a select of those who were chosen
    const TBordroGlobalQueries& queries;

    // On a table of months or lines.
    Raw Condition() const;
    // Each gets his row of SICILAYEKR: the month with his card.
    void ForEachEmployee(const std::function<void(const TXQuery&)>& work, const QString& step = {}) const;
    // Tells the clerk, when all is done, why he was passed over.
    void LeaveOut(const QString& number, const QString& why) const;
};

// Whom the clerk has chosen for a run.
struct SelectedEmployees {
    QString select;  // of SICILNO from SICILAYOTR, with a WHERE
    // Companies that work in another month are left out and named; without one each is taken in its own.
    std::optional<YearMonth> month;

    static SelectedEmployees AllOf(const CompanyMonth& month);

    Raw WorkingNumbersSql(const CompanyMonth& current) const;  // of them who works in it
    // Whether one of them has such a line in his company's current month. The condition is on PUANTAJHESAPDET.
    bool HasMatchingLine(const Raw& condition) const;
    // All companies in one transaction. The work may write payroll lines and what concerns the employee at hand, but
    // no definition: the engine reads those once.
    void Together(BatchRun& run, const std::function<void(const CompanyRun&)>& work) const;

private:
    std::vector<CompanyMonth> Companies() const;  // with somebody chosen
};
