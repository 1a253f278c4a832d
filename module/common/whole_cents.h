#pragma once

#include "framework/foundation/sql_text.h"

// Rounds an amount in an SQL statement as RoundAmount does, so that sums over employees and periods equal the sum of
// their payslips. Totals are binary numbers, which may lie a hair below a half cent, as 57.3749999999999 does.
Raw InWholeCents(const QString& amount);

// A calculated amount as it is stored: with 8 decimals, so that a half cent is rounded the same way wherever it is
// shown.
SqlValue AmountToStore(double amount);
