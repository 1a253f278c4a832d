#pragma once

#include "framework/foundation/sql_text.h"

// An amount as RoundAmount rounds it, in a statement: sums over employees and periods add what their payslips print.
// Totals are binary numbers, which may lie a hair below a half cent, as 57.3749999999999 does.
Raw InWholeCents(const QString& amount);

// What was calculated, as it is kept: with 8 decimals, so that a half cent stays one wherever it is shown.
SqlValue AmountToStore(double amount);
