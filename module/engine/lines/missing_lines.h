#pragma once

#include "module/common/months.h"

// A wage code's first earning for days of one kind (`dayKind`): N for normal days, T for weekly rest, G for public
// holidays. `number` is 0 when the code has no such earning.
struct DayItem {
    int number = 0;
    char multiplier = ' ';
};
DayItem FindDayItem(const CompanyMonth& month, const QString& HesapKodu, char dayKind);

// Creates an empty payroll line for each item of the employee's wage code that has none, and enters the month's days in
// the lines of normal days, weekly rest and public holidays. Does only what the user has the right to do in that month.
void CreateMissingPuantajRows(const EmployeeMonth& month, const QString& HesapKodu, double GunlukSaat, char UcretNevi);
