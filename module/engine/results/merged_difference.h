#pragma once

#include <QHash>

#include "module/common/months.h"
#include "module/engine/calculation/puantaj_record.h"

// What the totals of a difference payroll, an employee's row of FPUAN, add to his year and his ledger card. The row's
// spare column YEDEK16 keeps the month in which that was done, by its number.

enum class MergeWay { TakeBack = -1, Add = 1 };

// Into his month there, or onto his card when he has left.
void MergeTax(const TDataSet& totals, const CompanyMonth& taxedIn, MergeWay way);
void MergePremiums(const TDataSet& totals, MergeWay way);

// Those of the month's totals that hold a difference. The others would wipe out what rounding owes their employee.
Raw TotalsToMerge(const CompanyMonth& difference);
void RecordMerge(const CompanyMonth& difference, YearMonth current);
// Of a merged month.
YearMonth MonthOfMerge(const CompanyMonth& difference, YearMonth current);
// Whether the tax bases of the current month hold what was merged then: not after the year's end, nor after going back.
bool HoldsMergeOf(YearMonth merge, YearMonth current);

// What his carried values hold of this very difference, which must not be calculated on top of itself.
struct MergedTax {
    double base = 0;
    double tax = 0;
    double allowance = 0;
    double rounding = 0;
};
MergedTax MergedTaxOf(const EmployeeMonth& difference, YearMonth current);

// A difference is calculated on the tax base of the day. Once the month of its merge is over, that would withhold
// another tax than was merged and declared.
class DifferenceAsMerged {
public:
    DifferenceAsMerged(const CompanyMonth& difference, YearMonth current);
    // Leaves a calculation as it is whose lines have changed since: that waits for the next merge.
    void Restore(const QString& employee, puantaj_record& Pj) const;

private:
    QHash<QString, puantaj_record> totals_;
};

// A month that is closed again writes its ledger cards and the next month's tax bases anew, without what was merged.
void RestoreMerges(const CompanyMonth& closed);
