#pragma once

#include <vector>

#include "module/common/months.h"
#include "module/common/payroll_items.h"

class BatchRun;

// What the current company has set up in its month goes to other companies, or to another code of its own. Each copy is
// one transaction; the run's notes name the companies that were passed over, and why.

struct WageCodeCopy {
    QString source, target;
    bool overwritesExisting = false;   // a code that the company has already
    bool includesOtherMonths = false;  // also into companies that work in another month
};
void CopyWageCode(BatchRun& run, const WageCodeCopy& copy, const std::vector<CompanyMonth>& companies);

struct ItemCopy {
    QString source, target;  // wage codes
    int kind = Earning;
    int sourceNumber = 0, targetNumber = 0;
    bool createsMissing = false;  // an item that the target code lacks
};
void CopyItem(BatchRun& run, const ItemCopy& copy, const std::vector<CompanyMonth>& companies);

enum class ParameterKind { MidMonth, TaxBrackets, CompanySettings, ExpenseTable, Legal };
void CopyParameters(BatchRun& run, const std::vector<ParameterKind>& kinds, const std::vector<CompanyMonth>& companies);

bool HasWageCode(const CompanyMonth& month, const QString& code);
