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

// Copies the employee's personal data and the year's sums before `month` to his card, as closing his last month does.
// When an exit is recorded late, the employee month that holds them may be deleted before it is closed.
void CopyLastMonthToCard(const EmployeeMonth& month);

// A researcher's sums of the year, up to his closed last month and with the differences that were merged since. His
// card has no columns for them.
struct ResearchSums {
    double taxBase = 0, exemption = 0;
};
ResearchSums ResearchSumsUntil(const EmployeeMonth& lastMonth);

// Copies the personal data of the employee month to the card.
void CopyPersonToCard(const EmployeeMonth& month);

// The UPDATE that copies the personal data of a leaver's last month to his card, so that he re-enters with the same
// data. When that month is closed again, what a clerk has changed on the card since then stays.
QString CopyPersonToCardSql(const EmployeeMonth& month);

// An employee who returns or comes from another company is who he was in his last month, except for what a clerk has
// changed on his card since. Copies these changes to `month`, which was copied from `lastMonth`. A card that was saved
// earlier may still show what was entered with the hire.
void CopyChangesFromCard(const EmployeeMonth& month, const EmployeeMonth& lastMonth);

// Creates `month` with the data of the employee's `card`. Needed when he has no earlier month to copy, because he left
// before the company had this system.
void CreateMonthFromCard(const EmployeeMonth& month, const EmployeeMonth& card);
