#pragma once

#include <vector>

#include "module/common/months.h"

// Merging a difference payroll adds its totals, a row of FPUAN for each employee, to the employee's tax base of the
// year and to his ledger card. The row's spare column YEDEK16 holds the number of the month in which this was done, and
// YEDEK17 the position among that month's merges: a whole number, until the employee's lines are entered again.

enum class MergeWay { Subtract = -1, Add = 1 };

// Adds the taxes of a difference to the employee's month `taxedIn`, or to his card when he has left. MergeWay::Subtract
// takes them out again.
void MergeTax(const TDataSet& totals, const CompanyMonth& taxedIn, MergeWay way);
void MergePremiums(const TDataSet& totals, MergeWay way);

// Selects the month's totals that contain a difference. Merging an empty row would overwrite the rounding amount that
// is carried for its employee.
Raw TotalsToMergeCondition(const CompanyMonth& difference);
void RecordMerge(const CompanyMonth& difference, YearMonth current);

// Whether the difference was merged in an earlier month than `current`, so that it has been paid, declared and booked.
bool IsSettled(const CompanyMonth& difference, YearMonth current);
// Moves the lines and totals of a settled difference to a part (AYICI) of their own. The next difference of that month
// then pays only what is owed beyond them.
void MoveSettledDifferenceAside(const CompanyMonth& difference);
int SettledDifferenceCount(const CompanyMonth& difference);
// The month in which a merged difference was merged.
YearMonth MonthOfMerge(const CompanyMonth& difference, YearMonth current);
// `difference` and the differences that were merged after it in the current month. Their tax was calculated on top of
// its tax.
std::vector<CompanyMonth> MergedSince(const CompanyMonth& difference, YearMonth current);

// The part of an employee's carried tax values that comes from this difference and from those merged after it in the
// same month. It is left out when the difference is calculated again, which would otherwise be taxed on top of itself.
struct MergedTax {
    double base = 0;
    double tax = 0;
    double allowance = 0;
    double rounding = 0;
};
MergedTax MergedTaxOf(const EmployeeMonth& difference, YearMonth current);

// Returns the employees whose difference lines have changed since they were merged in the current month. The tax bases
// still contain the old lines, so their difference is not paid, printed or declared until it is merged again.
QStringList ChangedSinceMerge(const CompanyMonth& difference, YearMonth current);
bool HaveLinesChangedSinceMerge(const EmployeeMonth& difference);
// Marks that the employee's lines were entered again. The totals alone don't show that an amount has moved to another
// item.
void MarkLinesAsEntered(const EmployeeMonth& difference);
[[noreturn]] void RefuseChangedDifference(const CompanyMonth& difference, const QStringList& employees);
// Refuses a run over employees whose difference has changed since the merge. Call it before the run, because a stop
// halfway would come after others were paid or mailed. `employees` is a SELECT with ISYERI and SICILNO.
void RefuseRunOverChangedDifferences(YearMonth difference, const QString& employees);
// Refuses to close the month when a difference has changed since the merge, because afterwards it can't be merged
// again.
void RefuseChangedDifferences(const CompanyMonth& current);

// Adds merged differences once more after a month was closed again. Closing it has rewritten the ledger cards, the next
// month's tax bases and the carried excess over the premium ceiling without them.
void RestoreMergedDifferences(const CompanyMonth& closed);
// Marks the employees whose difference payroll was merged into the current month, but would now be taxed differently,
// because earlier pay was corrected. The clerk must merge it again (program 117) before he can close the month.
void MarkDifferencesWithOtherTax(const CompanyMonth& current);
