#pragma once

#include "module/common/months.h"

// Creates an empty payroll line for each item of the employee's wage code that has none, and enters the month's days in
// the lines of normal days, weekly rest and public holidays. Does only what the user has the right to do in that month.
void CreateMissingPuantajRows(const EmployeeMonth& month, const QString& HesapKodu, double GunlukSaat, char UcretNevi);
