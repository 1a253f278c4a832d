#pragma once

#include "platform/runtime/date_time.h"

enum class MissingLines { RowsOnly, WithDays };

// Gives every item of the employee's wage code that has no payroll line an empty one; the lines of normal, weekly
// rest and public holidays get the month's days. Each statement needs the user's right for that month.
void CreateMissingPuantajRows(int Yil, int Ay, const QString& Isyeri, TDateTime GirisTar, double GunlukSaat,
                              MissingLines Mode, TDateTime CikisTar, char UcretNevi, const QString& HesapKodu,
                              const QString& SicilNo);
