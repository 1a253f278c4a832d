#pragma once

#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/selected_employees.h"

// Lists employees who were declared with fewer days than the month has. Closed months are read from ledger cards, the
// current month is calculated.

struct MonthRange {
    int year = 0;
    int first = 1;
    int last = 12;
};

struct MissingDayLine {
    QString identityNumber, name;
    double dailyEarnings = 0;
    int days = 0;
    QString code, reason;
};

struct MissingDayList {
    CompanyMonth month;
    std::vector<MissingDayLine> lines;
};

// Returns a list for each month and company. `document` is the letter of the document kind that is checked for missing
// days. A list may be empty.
std::vector<MissingDayList> ListMissingDays(CompanyPayrolls& payrolls, const SelectionOf& selection, MonthRange range,
                                            char document);

// Selects closed months in the range that have fewer than 30 days or have mining days. The rows have the columns of
// SICILAYOTR and, from the ledger card, KARTAY (month), TOPGUN (days), TOPMAT (premium base) and MADEN_GUN.
void OpenPastMonths(TXQuery& rows, const SelectionOf& selection, MonthRange range);
// Selects the employees of companies whose current month is in the range.
void OpenCurrentMonth(TXQuery& rows, const SelectionOf& selection, MonthRange range);

// A condition for SICIZIN: absences with missing days that fall at least partly in the month.
Raw MissingDaysCondition(YearMonth month);
// Returns the missing days of a recorded absence within the month. If the absence extends beyond the month or the
// employment, calendar days are counted, as on the premium document. Its end date is the day of return.
double CountMissingDaysWithin(const TDataSet& entry, const Employments& works, YearMonth month);

// Returns the calendar days of employment in the month. If the employee's dates were corrected since and no longer
// touch the month, the whole month counts.
int DaysEmployedInMonth(const Employments& works, YearMonth month);
// Returns "Giriş 03.05.2024" and "Çıkış 20.05.2024" for the first entry and the first exit between the two days, if
// there are any.
QStringList EntryAndExitNotes(const Employments& works, TDateTime first, TDateTime last);
