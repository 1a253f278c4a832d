#pragma once

#include "module/common/months.h"

// A wage code's first earning for normal days (N), weekly rest days (T) or public holidays (G). `number` is 0 if the
// code has no such earning.
struct DayItem {
    int number = 0;
    char multiplier = ' ';
};
DayItem FindDayItem(const CompanyMonth& month, const QString& HesapKodu, char dayKind);

// Creates an empty payroll line for each item of the employee's wage code that has none, and enters the month's days in
// the lines of normal days, weekly rest and public holidays. Does only what the user has the right to do in that month.
void CreateMissingPuantajRows(const EmployeeMonth& month, const QString& HesapKodu, double GunlukSaat, char UcretNevi);
