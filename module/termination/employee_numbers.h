#pragma once

#include "platform/runtime/date_time.h"

class BatchRun;

// Gives an employee of the current company another number, in all data that is stored about him.
void RenumberEmployee(BatchRun& run, const QString& oldNumber, const QString& newNumber);
// Removes the second character from the numbers of all employees who haven't left by `day`.
void ShortenNumbers(BatchRun& run, TDateTime day);
