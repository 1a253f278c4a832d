#pragma once

#include <QStringList>

class TDataSet;
struct EmployeeMonth;
struct puantaj_record;

// The assignments by which the employee month takes over the sums of a part that has been paid, so that the rest of the
// month is calculated on top of them.
QStringList CarryOverAssignments(const TDataSet& SicilAy, const puantaj_record& Pj);

// The columns of CarryOverAssignments that hold sums of earlier parts of this month, not of the year.
QStringList ColumnsOfEarlierParts();

// Copies the employee's personal data and sums of the year from `month` to his card. Call this when an exit before
// `month` is recorded late, since his row of `month` may be deleted afterwards.
void CopyLastMonthToCard(const EmployeeMonth& month);

// Research is exempt from part or all of the income tax. So a researcher's tax base from research and the exemption are
// summed up since January, too. The card has no columns for these sums, so they are read from his latest month in the
// company. Retroactive raises that were paid after that month are added.
struct ResearchSums {
    double taxBase = 0, exemption = 0;
};
ResearchSums ResearchSumsUntil(const EmployeeMonth& lastMonth);

void CopyPersonToCard(const EmployeeMonth& month);

// Returns the UPDATE of CopyPersonToCard for closing an employee's last month. It changes nothing if an earlier closing
// has already copied the data, because a clerk may have changed the card since then.
QString CopyPersonToCardSql(const EmployeeMonth& month);

// Copies the card's personal data to `month`, because a clerk may have changed the card since `lastMonth`. A card that
// was last changed before `lastMonth` is ignored, since its data may be as old as the employee's entry.
void CopyChangesFromCard(const EmployeeMonth& month, const EmployeeMonth& lastMonth);

// Creates `month` from the employee's `card`. Call this if he has no earlier month to copy.
void CreateMonthFromCard(const EmployeeMonth& month, const EmployeeMonth& card);
