#pragma once

#include "platform/runtime/date_time.h"

class TZelMaskEdit;

// Refuses what is no date.
TDateTime EnteredDate(TZelMaskEdit& edit);
// Today's, which is then shown, in the place of what is no date.
TDateTime DateOrToday(TZelMaskEdit& edit);
