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

// Copies the employee's personal data, and the year's sums up to the month before, from his row of `month` to his card.
// Closing his last month also fills the card. But when his exit is recorded late, the row may be deleted before it is
// closed, so call this then.
void CopyLastMonthToCard(const EmployeeMonth& month);

// A researcher's sums of the year: those of his closed months, and the differences that were merged since. They are
// added up from other tables, because his card has no columns for them.
struct ResearchSums {
    double taxBase = 0, exemption = 0;
};
ResearchSums ResearchSumsUntil(const EmployeeMonth& lastMonth);

// Copies the personal data of the employee month to the card.
void CopyPersonToCard(const EmployeeMonth& month);

// The UPDATE that copies the personal data of a leaver's last month to his card, so that he re-enters with the same
// data. Once the month was closed with his exit, it changes nothing, so later changes by a clerk stay.
QString CopyPersonToCardSql(const EmployeeMonth& month);

// Copies the personal data on the employee's card to `month`, which was copied from `lastMonth`. Call this when he
// returns or comes from another company, because a clerk may have changed the card since his last month. A card that
// was last changed before `lastMonth` is ignored, since it may still have the data of his hire.
void CopyChangesFromCard(const EmployeeMonth& month, const EmployeeMonth& lastMonth);

// Creates `month` with the data of the employee's `card`. Needed when he has no earlier month to copy, for example
// because he left before the company had this system.
void CreateMonthFromCard(const EmployeeMonth& month, const EmployeeMonth& card);
