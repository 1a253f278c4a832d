#pragma once

#include "module/common/months.h"

// The first earning of a wage code that counts one kind of days: N for normal days, T for weekly rest, G for public
// holidays. Its number is 0 when the code has none.
struct DayItem {
    int number = 0;
    char multiplier = ' ';
};
DayItem FindDayItem(const CompanyMonth& month, const QString& HesapKodu, char dayKind);

// Creates an empty payroll line for each item of the employee's wage code that has none, and enters the month's days in
// the lines of normal days, weekly rest and public holidays. Does only what the user has the right to do in that month.
void CreateMissingPuantajRows(const EmployeeMonth& month, const QString& HesapKodu, double GunlukSaat, char UcretNevi);
