#pragma once

#include <functional>

#include "module/sgk_online/employment/employment_records.h"

// The employees whose entries or exits are declared.
struct EmploymentSelection {
    // Selects the employees' cards. The statement ends in a condition, so the clerk's own restrictions can be appended.
    static QString CardsSql();

    QString cardsSql;  // CardsSql() with the clerk's restrictions
    YearMonth month;
    int sorting = 0;  // index of the sorting chosen in the selection form
    std::function<void(const QString&)> show;
};

// Reads the entries, grouped by company. Each record has the SGK number and credentials of its own company.
std::vector<zelSrvEmpInRec> ReadEntries(const EmploymentSelection& selection);
// Reads the exits in the same way, but only of companies whose current month is `selection.month`, since the earnings
// are calculated for that month.
std::vector<zelSrvEmpOutRec> ReadExits(const EmploymentSelection& selection);
