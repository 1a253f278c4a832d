#pragma once

#include <functional>

#include "module/sgk_online/employment/employment_records.h"

// Whose entries or exits are declared.
struct EmploymentSelection {
    // The cards. It ends in a condition, to which the clerk's own restrictions are added.
    static QString CardsSql();

    QString cardsSql;  // with those restrictions
    YearMonth month;
    int sorting = 0;  // as the selection form numbers it
    std::function<void(const QString&)> show;
};

// Company by company. Each record has its own company's number and credentials.
std::vector<zelSrvEmpInRec> ReadEntries(const EmploymentSelection& selection);
// Only of the companies that work in the selection's month: the amounts are that month's.
std::vector<zelSrvEmpOutRec> ReadExits(const EmploymentSelection& selection);
