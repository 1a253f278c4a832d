#pragma once

#include "module/common/months.h"

// Gives every item of the employee's wage code that has no payroll line an empty one; the lines of normal, weekly
// rest and public holidays get the month's days. Each statement needs the user's right for that month.
void CreateMissingPuantajRows(const EmployeeMonth& month, const QString& HesapKodu, double GunlukSaat, char UcretNevi);
