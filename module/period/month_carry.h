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

// Copies the employee's personal data, and his sums of the year up to the month before, from his row of `month` to his
// card. Call this if his exit is recorded after his last month was closed. He then still has a row in the open month,
// which may be deleted before that month is closed.
void CopyLastMonthToCard(const EmployeeMonth& month);

// A researcher's sums of the year: those up to his last month, and those of raises for past months that were paid to
// him later. They are added up from other tables, because his card has no columns for them.
struct ResearchSums {
    double taxBase = 0, exemption = 0;
};
ResearchSums ResearchSumsUntil(const EmployeeMonth& lastMonth);

// Copies the personal data of the employee month to the card.
void CopyPersonToCard(const EmployeeMonth& month);

// Returns an UPDATE for closing the last month of an employee who leaves. It copies his personal data of that month to
// his card, so that he has the same data if he returns. If the month was closed with his exit before, the UPDATE
// changes nothing, because a clerk may have changed the card since then.
QString CopyPersonToCardSql(const EmployeeMonth& month);

// Copies the personal data on the employee's card to `month`, which was copied from `lastMonth`. Call this when he
// returns or comes from another company, because a clerk may have changed the card since his last month. A card that
// was last changed before `lastMonth` is ignored, since it may still have the data of his hire.
void CopyChangesFromCard(const EmployeeMonth& month, const EmployeeMonth& lastMonth);

// Creates `month` with the data of the employee's `card`. Needed when he has no earlier month to copy, for example
// because he left before the company had this system.
void CreateMonthFromCard(const EmployeeMonth& month, const EmployeeMonth& card);
