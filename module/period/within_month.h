#pragma once

#include "module/common/batch_run.h"

// A month that is paid in several periods. Period 0 is the one that is worked on; an opening freezes it under the next
// number. Both work on the current company, in one transaction.

// What the lines hold after an opening.
enum class RestOfMonth { RemainingDays, Nothing };

// Calculates and stores what has been entered as the next period, and lets the month go on from there.
void ClosePartOfMonth(BatchRun& run, RestOfMonth rest);

inline constexpr QStringView NoClosedPartText = u"AY İÇİ DEVİR YAPILMAMIŞ !...";

// The last period becomes the one that is worked on; all that was entered since is dropped. There must be one.
void ReopenLastPart(BatchRun& run);
