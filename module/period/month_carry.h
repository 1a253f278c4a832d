#pragma once

#include <QStringList>

class TDataSet;
struct EmployeeMonth;
struct puantaj_record;

// The assignments by which an employee-month takes over a period that has been paid, so that the rest of the month is
// calculated on top of it.
QStringList CarryOverAssignments(const TDataSet& SicilAy, const puantaj_record& Pj);

// Those of its columns that tell of earlier periods of this very month, and not of the year.
QStringList ColumnsOfEarlierParts();

// What the year has brought until that month goes to the employee's card, as when his last month is closed. Whose exit
// is recorded late may lose the month that has it, before it is closed.
void CopyYearSumsToCard(const EmployeeMonth& month);

// A leaver's card says of him what his last month does, so that he comes back as he was. When that month is closed once
// more, what a clerk has changed on the card since stays.
QString CopyPersonToCardSql(const EmployeeMonth& month);
