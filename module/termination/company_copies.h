#pragma once

#include <vector>

#include "module/common/months.h"
#include "module/common/payroll_items.h"

class BatchRun;

// Copies what the current company has defined in its month to other companies, or to another wage code of its own. Each
// call is one transaction. The run's notes name what was skipped, and why.

struct WageCodeCopy {
    QString source, target;
    bool overwritesExisting = false;   // replaces a wage code that the company already has
    bool includesOtherMonths = false;  // also copies to companies that work in another month
};
void CopyWageCode(BatchRun& run, const WageCodeCopy& copy, const std::vector<CompanyMonth>& companies);

struct ItemCopy {
    QString source, target;  // wage codes
    int kind = Earning;
    int sourceNumber = 0, targetNumber = 0;
    bool createsMissing = false;  // adds the item if the target wage code doesn't have it
};
void CopyItem(BatchRun& run, const ItemCopy& copy, const std::vector<CompanyMonth>& companies);

enum class ParameterKind { MidMonth, TaxBrackets, CompanySettings, ExpenseTable, Legal };
void CopyParameters(BatchRun& run, const std::vector<ParameterKind>& kinds, const std::vector<CompanyMonth>& companies);

bool HasWageCode(const CompanyMonth& month, const QString& code);
