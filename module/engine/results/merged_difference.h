#pragma once

#include <vector>

#include "module/common/months.h"

// What the totals of a difference payroll, an employee's row of FPUAN, add to his year and his ledger card. The row's
// spare column YEDEK16 keeps the month in which that was done, by its number, and YEDEK17 the place among that month's
// merges: a whole number, until his lines are entered again.

enum class MergeWay { Subtract = -1, Add = 1 };

// Into his month there, or onto his card when he has left.
void MergeTax(const TDataSet& totals, const CompanyMonth& taxedIn, MergeWay way);
void MergePremiums(const TDataSet& totals, MergeWay way);

// Those of the month's totals that hold a difference. The others would wipe out what rounding owes their employee.
Raw TotalsToMergeCondition(const CompanyMonth& difference);
void RecordMerge(const CompanyMonth& difference, YearMonth current);

// What was merged in an earlier month has been paid, declared and booked.
bool IsSettled(const CompanyMonth& difference, YearMonth current);
// Its lines and totals step aside into a part of their own, so that the next difference owes what comes on top of them.
void MoveSettledDifferenceAside(const CompanyMonth& difference);
int SettledDifferenceCount(const CompanyMonth& difference);  // of the month, so far
// Of a merged month.
YearMonth MonthOfMerge(const CompanyMonth& difference, YearMonth current);
// The merged month and those that were merged after it in the current month, and so taxed on top of it.
std::vector<CompanyMonth> MergedSince(const CompanyMonth& difference, YearMonth current);

// What his carried values hold of this very difference, which must not be calculated on top of itself, and of those
// that were merged on top of it in the same month.
struct MergedTax {
    double base = 0;
    double tax = 0;
    double allowance = 0;
    double rounding = 0;
};
MergedTax MergedTaxOf(const EmployeeMonth& difference, YearMonth current);

// What was merged stands: the tax bases and the declared taxes hold it. Who has got other lines since, in the month of
// the merge, needs a new one, and until then nobody pays, prints or declares his difference.
QStringList ChangedSinceMerge(const CompanyMonth& difference, YearMonth current);
bool HaveLinesChangedSinceMerge(const EmployeeMonth& difference);
// His lines were entered anew: the totals can't tell an amount that has moved to another item.
void MarkLinesAsEntered(const EmployeeMonth& difference);
[[noreturn]] void RefuseChangedDifference(const CompanyMonth& difference, const QStringList& employees);
// Before a run over these employees, a select with ISYERI and SICILNO: half-way others would have been paid or mailed.
void RefuseRunOverChangedDifferences(YearMonth difference, const QString& employees);
// Before a month is closed: afterwards they can't be merged any more.
void RefuseChangedDifferences(const CompanyMonth& current);

// A month that is closed again writes its ledger cards, the next month's tax bases and what goes over the premium
// ceiling anew, without what was merged.
void RestoreMergedDifferences(const CompanyMonth& closed);
