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

// Copies the year's sums before `month` to the employee's card, as closing his last month does. When an exit is
// recorded late, the employee month that holds these sums may be deleted before it is closed.
void CopyYearSumsToCard(const EmployeeMonth& month);

// The UPDATE that copies a leaver's personal data from his last month to his card, so that he re-enters with the same
// data. When that month is closed again, what a clerk has changed on the card since then stays.
QString CopyPersonToCardSql(const EmployeeMonth& month);
