#pragma once

#include "platform/runtime/date_time.h"

class BatchRun;

// Gives an employee of the current company another number, in everything that is kept of him.
void RenumberEmployee(BatchRun& run, const QString& oldNumber, const QString& newNumber);
// Takes the second letter out of the numbers of all who have not left by that day.
void ShortenNumbers(BatchRun& run, TDateTime day);
