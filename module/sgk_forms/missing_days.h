#pragma once

#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/selected_employees.h"

// Who was declared with fewer days than his month has: closed months by their cards, the current one by its payroll.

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

// For the document of that letter, month by month and company by company. A list may be empty.
std::vector<MissingDayList> ListMissingDays(CompanyPayrolls& payrolls, const SelectionOf& selection, MonthRange range,
                                            char document);

// SICILAYOTR with each closed month of the range that is short or has mining days: KARTAY, TOPGUN, TOPMAT, MADEN_GUN.
void OpenPastMonths(TXQuery& rows, const SelectionOf& selection, MonthRange range);
// SICILAYOTR of the companies whose current month lies in the range.
void OpenCurrentMonth(TXQuery& rows, const SelectionOf& selection, MonthRange range);

// Of SICIZIN: the missing-day entries that lie in the month at least in part.
Raw MissingDaysCondition(YearMonth month);
// An entry that runs over the month's bounds or the employment's end counts by the calendar, as on the premium
// document. It ends with the day of return.
double CountMissingDaysWithin(const TDataSet& entry, const Employments& works, YearMonth month);

// By the calendar; the whole month where his dates, as they were corrected since, don't tell of it.
int DaysEmployedInMonth(const Employments& works, YearMonth month);
// "Giriş 03.05.2024" and "Çıkış 20.05.2024", as far as they lie between the days.
QStringList EntryAndExitNotes(const Employments& works, TDateTime first, TDateTime last);
