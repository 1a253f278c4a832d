#pragma once

#include "module/common/batch_run.h"

// A month can be paid in several parts. Part 0 is the one that is being worked on; closing it stores a copy under the
// next number. Both functions work on the current company, in one transaction.

// What the payroll lines hold after a part was closed.
enum class RestOfMonth { RemainingDays, Nothing };

// Calculates what has been entered, stores it as the next part of the month and opens the rest of the month.
void ClosePartOfMonth(BatchRun& run, RestOfMonth rest);

inline constexpr QStringView NoClosedPartText = u"AY İÇİ DEVİR YAPILMAMIŞ !...";

// Makes the part that was closed last the one that is worked on again, and deletes what was entered since. Raises a
// warning when no part was closed.
void ReopenLastPart(BatchRun& run);
